import { vec3, type ReadonlyMat4, type ReadonlyVec3 } from "gl-matrix";

/** What projecting needs of a camera node. */
export interface ProjectingCamera {
  readonly worldMatrixInverse: ReadonlyMat4;
  readonly projectionMatrix: ReadonlyMat4;
  updateWorldMatrix(): void;
  updateProjectionMatrix(): void;
}

/** Carries a world point to normalised device coordinates: x and y within −1 and 1 when on screen. */
export function projectScreenSpace(out: vec3, camera: ProjectingCamera, point: ReadonlyVec3): vec3 {
  camera.updateWorldMatrix();
  camera.updateProjectionMatrix();
  // vec3.transformMat4 divides by w, and takes 1 for a w of 0.
  vec3.transformMat4(out, point, camera.worldMatrixInverse);
  return vec3.transformMat4(out, out, camera.projectionMatrix);
}

/** Carries normalised device coordinates to CSS pixels from an element's top left corner. */
export function canvasSpace<T extends Record<number, number>>(
  out: T,
  element: { clientWidth: number; clientHeight: number },
  ndc: Readonly<Record<number, number>>,
): T {
  const { clientWidth: width, clientHeight: height } = element;
  out[0] = (ndc[0] * width + width) / 2;
  out[1] = (-ndc[1] * height + height) / 2;
  return out;
}
