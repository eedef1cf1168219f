import type { BoundaryModel } from "./camera.records";

export type Vector3 = [number, number, number];

export interface BoundaryBox {
  min: Vector3;
  max: Vector3;
}

export function boundaryToBox({ xmin, ymin, zmin, xmax, ymax, zmax }: BoundaryModel): BoundaryBox {
  return { min: [xmin, ymin, zmin], max: [xmax, ymax, zmax] };
}

/** False for objects without a loaded mesh: their box has no finite corner. */
export function isBoundaryValid(boundary: BoundaryModel | null | undefined): boundary is BoundaryModel {
  const values = Object.values(boundary ?? {});
  return values.length === 6 && values.every(Number.isFinite);
}

export function vectorDistance(a: readonly number[], b: readonly number[]): number {
  return Math.hypot(b[0] - a[0], b[1] - a[1], b[2] - a[2]);
}

export function vectorMidpoint(a: readonly number[], b: readonly number[]): Vector3 {
  return [(a[0] + b[0]) * 0.5, (a[1] + b[1]) * 0.5, (a[2] + b[2]) * 0.5];
}

/** The point between a and b at which `value` lies between `from` and `to`. */
export function remapVector(
  value: number,
  from: number,
  to: number,
  a: readonly number[],
  b: readonly number[],
  out: Vector3 = [0, 0, 0],
): Vector3 {
  const share = (value - from) / (to - from);
  for (let axis = 0; axis < 3; axis++) out[axis] = a[axis] + share * (b[axis] - a[axis]);
  return out;
}

export function easeOutQuart(t: number, start: number, change: number): number {
  return start + change * (1 - (1 - t) ** 4);
}
