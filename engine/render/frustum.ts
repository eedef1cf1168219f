import type { ReadonlyVec4 } from "gl-matrix";
import type { ReadonlyBox } from "../scene/aabb";

/** False when the box lies wholly outside one of the planes; touching counts as inside. */
export function boxIntersectsPlaneBounds(planes: readonly ReadonlyVec4[], { min, max }: ReadonlyBox): boolean {
  for (const plane of planes) {
    const x = plane[0],
      y = plane[1],
      z = plane[2];
    const distance = x * (x > 0 ? max : min)[0] + y * (y > 0 ? max : min)[1] + z * (z > 0 ? max : min)[2] + plane[3];
    if (distance < 0) return false;
  }
  return true;
}
