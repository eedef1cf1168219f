import type { ReadonlyVec3, ReadonlyVec4 } from "gl-matrix";
import type { ReadonlyBox } from "../scene/aabb";

/** The distance from the plane to the corner that lies farthest along its normal; to the nearest with swapped corners. */
function cornerDistance(plane: ReadonlyVec4, min: ReadonlyVec3, max: ReadonlyVec3): number {
  const x = plane[0];
  const y = plane[1];
  const z = plane[2];
  return x * (x > 0 ? max : min)[0] + y * (y > 0 ? max : min)[1] + z * (z > 0 ? max : min)[2] + plane[3];
}

/** False when the box lies wholly outside one of the planes; touching counts as inside. */
export function boxIntersectsPlaneBounds(planes: readonly ReadonlyVec4[], { min, max }: ReadonlyBox): boolean {
  for (let i = 0; i < planes.length; i++) if (cornerDistance(planes[i], min, max) < 0) return false;
  return true;
}

/** Whether none of the planes cuts anything off the box. */
export function boxInsidePlaneBounds(planes: readonly ReadonlyVec4[], { min, max }: ReadonlyBox): boolean {
  for (let i = 0; i < planes.length; i++) if (!(cornerDistance(planes[i], max, min) >= 0)) return false;
  return true;
}
