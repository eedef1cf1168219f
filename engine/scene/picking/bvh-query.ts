import type { ReadonlyVec3 } from "gl-matrix";

/** A ray, or without a direction a sphere, that looks for the nearest object. */
export interface BVHQuery<T, H extends BVHHit<T> = BVHHit<T>> {
  origin: ReadonlyVec3;
  /** Unit vector of a ray. */
  direction?: ReadonlyVec3 | null;
  /** Smallest accepted distance; default 0. */
  near?: number;
  /** Largest accepted distance; without a limit when absent. */
  radius?: number;
  filter?: (object: T) => boolean;
  /** Exact test; without it an object is hit at its box. */
  inspect?: InspectCallback<T, H>;
}

export interface BVHHit<T> {
  object: T;
  distance: number;
  /** World point. */
  intersection?: number[];
  /** Position in the index list of the triangle's first index, so a multiple of 3. */
  triIndex?: number;
}

export type InspectCallback<T, H extends BVHHit<T> = BVHHit<T>> = (
  object: T,
  origin: ReadonlyVec3,
  boxDistance: number,
  maxDistance: number,
  query: BVHQuery<T, H>,
  ...extra: never[]
) => H | null | undefined;

export function queryLimit({ radius }: { radius?: number }): number {
  return typeof radius === "number" && !Number.isNaN(radius) ? radius : Infinity;
}
