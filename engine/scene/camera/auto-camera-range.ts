import type { ReadonlyBox } from "../picking/aabb";
import type { CameraNode } from "../cameras";
import { EPSILON } from "../../core/constants";

/** Share of the farthest depth by which rounding may put a surface before the near plane. */
const MARGIN = 1e-5;

/** Fits a camera's near and far planes to the box of what is visible. */
export function autoCameraRange(camera: CameraNode, { min, max }: ReadonlyBox, minNear = EPSILON): void {
  const view = camera.worldMatrixInverse;
  let nearest = -Infinity;
  for (let corner = 0; corner < 8; corner++) {
    const x = corner & 1 ? max[0] : min[0];
    const y = corner & 2 ? max[1] : min[1];
    const z = corner & 4 ? max[2] : min[2];
    const depth = x * view[2] + y * view[6] + z * view[10] + view[14];
    if (!Number.isFinite(depth)) return;
    nearest = Math.max(nearest, depth);
  }
  const diagonal = Math.hypot(max[0] - min[0], max[1] - min[1], max[2] - min[2]);
  const depth = diagonal - nearest;
  const near = Math.max(-nearest - depth * MARGIN, minNear);
  const far = Math.max(depth, near + minNear);
  if (near === camera.near && far === camera.far) return;
  camera.near = near;
  camera.far = far;
  camera.dirtyProjection();
}
