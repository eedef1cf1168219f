import type { ReadonlyMat4, ReadonlyVec4, vec4 } from "gl-matrix";
import type { ReadonlyBox } from "../scene/aabb";
import { normalizePlane } from "../scene/math";

/** Row and sign of each plane: right, left, bottom, top, far, near. */
const SIDES = [[0, -1], [0, 1], [1, 1], [1, -1], [2, -1], [2, 1]] as const;

/** Fills six planes whose normals point into the frustum of a view-projection matrix. */
export function setFrustumPlanesFromMatrix(planes: readonly vec4[], matrix: ReadonlyMat4): void {
  for (let i = 0; i < SIDES.length; i++) {
    const [row, sign] = SIDES[i];
    const plane = planes[i];
    for (let column = 0; column < 4; column++) plane[column] = matrix[column * 4 + 3] + sign * matrix[column * 4 + row];
    normalizePlane(plane);
  }
}

/** False when the box lies wholly outside one of the planes; touching counts as inside. */
export function boxIntersectsPlaneBounds(planes: readonly ReadonlyVec4[], { min, max }: ReadonlyBox): boolean {
  for (let i = 0; i < planes.length; i++) {
    const plane = planes[i];
    const x = plane[0], y = plane[1], z = plane[2];
    const distance = x * (x > 0 ? max : min)[0] + y * (y > 0 ? max : min)[1] + z * (z > 0 ? max : min)[2] + plane[3];
    if (distance < 0) return false;
  }
  return true;
}
