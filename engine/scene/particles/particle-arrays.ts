import type { ParticleSystemDefinition } from "./particle-system";

export type ParticleArray = Float32Array | Float64Array | Uint8Array;

interface FloatArrays {
  position: Float32Array;
  velocity: Float32Array;
  scale: Float32Array;
  /** Radians. */
  uvRotate: Float32Array;
  uvTranslate: Float32Array;
}

interface ByteArrays {
  /** RGBA. */
  color: Uint8Array;
  dead: Uint8Array;
  stopped: Uint8Array;
}

interface NumberArrays {
  /** Seconds since birth. */
  age: Float64Array;
  lifetime: Float64Array;
  rotationSpeed: Float64Array;
  /** The path node that a particle heads for. */
  pathIndex: Float64Array;
  /** One bit for each trapping constraint. */
  trap: Float64Array;
  spriteFrameDuration: Float64Array;
  spriteCurrentTime: Float64Array;
}

export type ParticleComponentName = keyof FloatArrays | keyof ByteArrays | keyof NumberArrays;

/**
 * Every quantity of all particles, one array each. Position and velocity always exist,
 * the others where a component of the system names them.
 */
export type ParticleArrays = FloatArrays & ByteArrays & NumberArrays;

interface ComponentLayout {
  width: number;
  make: (length: number) => ParticleArray;
  /** What a newborn particle starts with; zeros when absent. */
  newborn?: (definition: ParticleSystemDefinition) => readonly number[];
  /** Whether it is a vertex attribute. */
  drawn?: boolean;
}

const floats = (length: number) => new Float32Array(length);
const bytes = (length: number) => new Uint8Array(length);

/** The layout of the quantities that aren't plain numbers. */
export const particleComponents: Readonly<Partial<Record<ParticleComponentName, ComponentLayout>>> = {
  position: { width: 3, make: floats, drawn: true },
  velocity: { width: 3, make: floats },
  color: { width: 4, make: bytes, drawn: true },
  scale: { width: 1, make: floats, newborn: () => [1], drawn: true },
  uvRotate: { width: 1, make: floats, drawn: true },
  uvTranslate: { width: 2, make: floats, newborn: startCell, drawn: true },
  dead: { width: 1, make: bytes },
  stopped: { width: 1, make: bytes },
};

const PLAIN_NUMBER: ComponentLayout = { width: 1, make: (length) => new Float64Array(length) };

export function particleComponentLayout(name: ParticleComponentName): ComponentLayout {
  return particleComponents[name] ?? PLAIN_NUMBER;
}

export interface SpriteSheet {
  rows: number;
  columns: number;
  startFrame: number;
  endFrame: number;
}

/** A sheet without rows or columns counts as having one. */
export function spriteSheet(definition: ParticleSystemDefinition): SpriteSheet {
  const rows = definition.spriteRows || 1;
  const columns = definition.spriteCols || 1;
  return {
    rows,
    columns,
    startFrame: definition.spriteStartFrame ?? 0,
    endFrame: definition.spriteEndFrame ?? rows * columns - 1,
  };
}

function startCell(definition: ParticleSystemDefinition): readonly number[] {
  const { rows, columns, startFrame } = spriteSheet(definition);
  return [(startFrame % columns) / columns, (rows - 1 - Math.floor(startFrame / columns)) / rows];
}
