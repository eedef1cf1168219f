/**
 * Converts points between objects and arrays in x, y, z order, making a new value each time.
 */
export interface Vector3 {
  x: number;
  y: number;
  z: number;
}

export type Vector3Array = [x: number, y: number, z: number];

export const Vector3Utils = {
  toArray: ({ x, y, z }: Vector3): Vector3Array => [x, y, z],
  fromArray: ([x, y, z]: ArrayLike<number> & Iterable<number>): Vector3 => ({ x, y, z }),
};
