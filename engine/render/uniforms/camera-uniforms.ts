/*
 * Fills the uniforms that describe the point of view, from a scene camera or from the views of an
 * XR session. A camera and a single view put references to their matrices into the record, whereas
 * two views drawn together are copied into arrays that `makeTwoViewUniforms` must have made first.
 */
import { mat4, vec3 } from "gl-matrix";
import type { CameraNode } from "../../scene/cameras";
import type { UniformRecord } from "./program-uniforms";

const CAMERA_ENTRIES = ["projectionMatrix", "viewMatrixInverse", "viewMatrix", "cameraPosition"];

/** Makes the entries refer to the camera's own matrices, so that they follow it. Null removes them. */
export function setCameraUniforms(uniforms: UniformRecord, camera: CameraNode | null): void {
  if (!camera) {
    for (const name of CAMERA_ENTRIES) uniforms[name] = undefined;
    return;
  }
  const { worldMatrix } = camera;
  uniforms["projectionMatrix"] = camera.projectionMatrix;
  uniforms["viewMatrixInverse"] = worldMatrix;
  uniforms["viewMatrix"] = camera.worldMatrixInverse;
  // In a column-major matrix the elements 12 to 14 are the translation. `subarray` shares the
  // matrix's memory, so the position follows the camera without another call.
  uniforms["cameraPosition"] = worldMatrix instanceof Float32Array ? worldMatrix.subarray(12, 15) : vec3.create();
}

/** Entries for both eyes, one after the other in each list. */
export function makeTwoViewUniforms(): UniformRecord {
  const matrices = () => {
    const pair = new Float32Array(32);
    // Both halves start as identity matrices, the first eye's at 0 and the second's at 16.
    for (const start of [0, 16]) pair.set(mat4.create(), start);
    return pair;
  };
  return {
    projectionMatrix: matrices(),
    viewMatrixInverse: matrices(),
    viewMatrix: matrices(),
    cameraPosition: new Float32Array(6),
  };
}

export function setTwoViewUniforms(uniforms: UniformRecord, index: number, view: XRView): void {
  (uniforms["projectionMatrix"] as Float32Array).set(view.projectionMatrix, index * 16);
  setTransform(uniforms, index, view.transform);
}

/** One eye's entries, for drawing the views one after the other. */
export function setViewUniforms(uniforms: UniformRecord, view: XRView): void {
  const { position, matrix, inverse } = view.transform;
  uniforms["projectionMatrix"] = view.projectionMatrix;
  uniforms["viewMatrixInverse"] = matrix;
  uniforms["viewMatrix"] = inverse.matrix;
  // The vector is made once and then overwritten, while the matrices above are replaced by
  // reference.
  const cameraPosition = (uniforms["cameraPosition"] ??= vec3.create()) as vec3;
  vec3.set(cameraPosition, position.x, position.y, position.z);
}

/**
 * Each eye writes only its own part: index 1 fills floats 16 to 31 of the matrices and 3 to 5 of
 * the positions.
 */
function setTransform(uniforms: UniformRecord, index: number, { matrix, inverse, position }: XRRigidTransform): void {
  (uniforms["viewMatrixInverse"] as Float32Array).set(matrix, index * 16);
  (uniforms["viewMatrix"] as Float32Array).set(inverse.matrix, index * 16);
  const positions = uniforms["cameraPosition"] as Float32Array;
  positions[index * 3] = position.x;
  positions[index * 3 + 1] = position.y;
  positions[index * 3 + 2] = position.z;
}
