import { setVectorOption, type VectorSource } from "../../core/math";
import type { ParticleArrays, ParticleComponentName } from "./particle-arrays";
import type { ParticleComponentDefinition, ParticleSystemDefinition } from "./particle-system";

/** Changes a parameter while the system runs. Numbers take x alone, vectors all three. */
export type SetParameter = (key: string, x: number, y?: number, z?: number) => void;

export interface ParticleComponent {
  /** The arrays that it works on besides position and velocity. */
  components: readonly ParticleComponentName[];
  /** Works on the particles from `first` to before `end`; `dt` is in seconds. */
  update(arrays: ParticleArrays, first: number, end: number, dt: number): void;
  set?: SetParameter;
}

/** A node of the path that particles follow, with the segment that leads to it. */
export interface PathNode {
  position: readonly number[];
  radius: number;
  forceAverage: number;
  forceVariance: number;
  /** Length and direction of the segment from the node before. */
  length: number;
  direction: readonly number[];
}

/** What the components of one system share while they are built. */
export interface ComponentContext {
  path: readonly PathNode[];
  /** The next free bit for a constraint that traps. */
  trapId: number;
}

export type ParticleComponentFactory = (
  record: ParticleComponentDefinition,
  context: ComponentContext,
  definition: ParticleSystemDefinition,
) => ParticleComponent;

export type ParticleKinds = Readonly<Record<string, ParticleComponentFactory>>;

export function numberOf(record: ParticleComponentDefinition, name: string, fallback = 0): number {
  const value = record[name];
  return typeof value === "number" ? value : fallback;
}

export function vectorOf(value: unknown, fallback: readonly number[] = [0, 0, 0]): number[] {
  const vector = [...fallback];
  setVectorOption(vector as [number, number, number], value as VectorSource | undefined);
  return vector;
}

/** Writes into those members that a record of parameters has; other keys change nothing. */
export function settable(parameters: object): SetParameter {
  const values = parameters as Record<string, number | number[]>;
  return (key, x, y, z) => {
    if (!Object.hasOwn(values, key)) return;
    const vector = values[key];
    if (Array.isArray(vector)) setVector(vector, x, y, z);
    else values[key] = x;
  };
}

export function setVector(vector: number[], x: number, y = vector[1], z = vector[2]): void {
  vector[0] = x;
  vector[1] = y;
  vector[2] = z;
}

/** A number spread evenly around an average. */
export function spread(average: number, variance: number): number {
  return average + (2 * Math.random() - 1) * variance;
}

/** Like `spread`, but never negative: a variance above the average moves both to their mean. */
export function positiveSpread(average: number, variance: number): number {
  if (variance <= average) return spread(average, variance);
  const mean = (average + variance) / 2;
  return spread(mean, mean);
}

/** Fills a vector with a unit vector near a direction; without one, any direction. */
export function spreadDirection(out: number[], direction: readonly number[] | undefined, variance: number): void {
  for (let axis = 0; axis < 3; axis++) out[axis] = spread(direction ? direction[axis] : 0, variance);
  normalize(out);
}

/** The length of the vector at an offset. `Math.hypot` would take several times as long. */
export function lengthOf(values: ArrayLike<number>, offset = 0): number {
  const x = values[offset];
  const y = values[offset + 1];
  const z = values[offset + 2];
  return Math.sqrt(x * x + y * y + z * z);
}

/** Gives a vector the length 1; the zero vector stays as it is. Returns the length that it had. */
export function normalize(vector: number[]): number {
  const length = lengthOf(vector);
  if (length > 0) for (let axis = 0; axis < 3; axis++) vector[axis] /= length;
  return length;
}
