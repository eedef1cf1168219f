import type { ReadonlyMat4, vec4 } from "gl-matrix";
import { normalizePlane } from "../../core/math";

/** Row of the matrix that each plane takes from or adds to the last one: right, left, bottom, top, far, near. */
const PLANES = [
  [0, -1],
  [0, 1],
  [1, 1],
  [1, -1],
  [2, -1],
  [2, 1],
] as const;

/** Fills six planes, facing inwards, from a projection × view matrix (Gribb and Hartmann). */
export function setFrustumPlanesFromMatrix(planes: readonly vec4[], matrix: ReadonlyMat4): void {
  for (let i = 0; i < PLANES.length; i++) {
    const row = PLANES[i][0];
    const sign = PLANES[i][1];
    const plane = planes[i];
    for (let column = 0; column < 4; column++) {
      plane[column] = matrix[4 * column + 3] + sign * matrix[4 * column + row];
    }
    normalizePlane(plane);
  }
}
