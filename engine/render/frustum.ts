import type { ReadonlyVec3, ReadonlyVec4 } from "gl-matrix";
import type { ReadonlyBox } from "../scene/picking/aabb";

/** Whether the corner that lies farthest along the plane's normal is behind it; with swapped corners, the nearest. */
function isBehind(plane: ReadonlyVec4, min: ReadonlyVec3, max: ReadonlyVec3): boolean {
  const x = plane[0];
  const y = plane[1];
  const z = plane[2];
  return x * (x > 0 ? max : min)[0] + y * (y > 0 ? max : min)[1] + z * (z > 0 ? max : min)[2] + plane[3] < 0;
}

/** False when the box lies wholly outside one of the planes; touching counts as inside. */
export function boxIntersectsPlaneBounds(planes: readonly ReadonlyVec4[], { min, max }: ReadonlyBox): boolean {
  for (let i = 0; i < planes.length; i++) if (isBehind(planes[i], min, max)) return false;
  return true;
}

/** Whether none of the planes cuts anything off the box. */
export function boxInsidePlaneBounds(planes: readonly ReadonlyVec4[], { min, max }: ReadonlyBox): boolean {
  for (let i = 0; i < planes.length; i++) if (isBehind(planes[i], max, min)) return false;
  return true;
}
