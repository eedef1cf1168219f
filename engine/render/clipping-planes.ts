import { vec4, type ReadonlyMat4 } from "gl-matrix";
import { normalizePlane } from "../core/math";
import type { UniformRecord } from "./uniforms/program-uniforms";

/** Keeps what lies on the side where a·x + b·y + c·z + d ≥ 0. */
export interface ClippingPlane {
  plane: vec4;
  /** Distance over which the surface fades in on the kept side; 0 cuts sharply. */
  fade: number;
}

/** Copies world-space planes into the renderer's list and the scene's uniforms; tells whether their number changed. */
export function setClippingPlaneUniforms(
  uniforms: UniformRecord,
  list: ClippingPlane[],
  planes: readonly { plane: ArrayLike<number>; fade: number }[],
): boolean {
  const changed = list.length !== planes.length;
  for (let i = planes.length; i < list.length; i++) {
    delete uniforms[`clippingPlane${i}.plane`];
    delete uniforms[`clippingPlane${i}.fade`];
  }
  list.length = Math.min(list.length, planes.length);
  planes.forEach(({ plane, fade }, i) => {
    const entry = (list[i] ??= { plane: vec4.create(), fade: 0 });
    vec4.set(entry.plane, plane[0], plane[1], plane[2], plane[3]);
    entry.fade = fade;
    uniforms[`clippingPlane${i}.plane`] = entry.plane;
    uniforms[`clippingPlane${i}.fade`] = fade;
  });
  return changed;
}

const shifted = vec4.create();

/** Carries a plane by a matrix for plane coefficients: the inverse transpose of the one for points. */
export function transformClippingPlane(target: ClippingPlane, source: ClippingPlane, matrix: ReadonlyMat4): void {
  vec4.copy(shifted, source.plane);
  shifted[3] += source.fade;
  vec4.transformMat4(target.plane, source.plane, matrix);
  normalizePlane(target.plane);
  if (source.fade === 0) {
    target.fade = 0;
    return;
  }
  vec4.transformMat4(shifted, shifted, matrix);
  normalizePlane(shifted);
  target.fade = shifted[3] - target.plane[3];
}
