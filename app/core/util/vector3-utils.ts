/**
 * Converts points between named coordinates and plain triples; a short input such as [5] gives y
 * and z as 0.
 */
export interface Vector3 {
  x: number;
  y: number;
  z: number;
}

export type Vector3Array = [x: number, y: number, z: number];

export const Vector3Utils = {
  toArray: ({ x, y, z }: Vector3): Vector3Array => [x, y, z],
  fromArray: ([x = 0, y = 0, z = 0]: ArrayLike<number> & Iterable<number>): Vector3 => ({ x, y, z }),
};
