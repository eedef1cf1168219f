import { mat4, vec3, type ReadonlyVec3 } from "gl-matrix";
import type { Geometry } from "../geometry";
import type { MeshNode } from "../mesh-node";
import { positionFromArray, positionsOf } from "../picking/triangles";

/** An object's loaded meshes, each with its place at that moment. */
export type ObjectOutline = readonly { geometry: Geometry; worldMatrix: mat4 }[];

/** A camera's place in world units, with its vertical field of view in radians. */
export interface FramingView {
  position: ReadonlyVec3;
  target: ReadonlyVec3;
  up: ReadonlyVec3;
  fov: number;
}

/** Vertices of a mesh that are looked at: enough to know its outline. */
const SAMPLES = 256;
/** The share of the canvas's width that may be filled. */
const FILLED = 0.96;

const view = mat4.create();
const toCamera = mat4.create();
const point = vec3.create();

export function getObjectOutline({ renderables }: { renderables: readonly { meshNode?: MeshNode }[] }): ObjectOutline {
  return renderables.flatMap(({ meshNode }) => {
    if (!meshNode?.geometry) return [];
    meshNode.updateWorldMatrix();
    return { geometry: meshNode.geometry, worldMatrix: mat4.clone(meshNode.worldMatrix) };
  });
}

/**
 * How far a camera must step back so that a canvas narrower than high holds every object that a square one would hold
 * whole. `aspect` is the canvas's width by its height.
 */
export function getStepBack(
  objects: Iterable<ObjectOutline>,
  { position, target, up, fov }: FramingView,
  aspect: number,
): number {
  let step = 0;
  if (aspect >= 1) return step;
  mat4.lookAt(view, position, target, up);
  const height = Math.tan(fov / 2);
  for (const object of objects) step = Math.max(step, getObjectStep(object, height, height * aspect * FILLED));
  return step;
}

/** `height` and `width` are half the canvas's at a distance of 1. */
function getObjectStep(object: ObjectOutline, height: number, width: number): number {
  let step = 0;
  for (const { geometry, worldMatrix } of object) {
    mat4.multiply(toCamera, view, worldMatrix);
    const { data, decodeMat } = positionsOf(geometry);
    const stride = 3 * Math.ceil(data.length / 3 / SAMPLES);
    for (let offset = 0; offset < data.length; offset += stride) {
      vec3.transformMat4(point, positionFromArray(point, data, offset, decodeMat as mat4), toCamera);
      const side = Math.abs(point[0]);
      const depth = -point[2];
      if (Math.max(side, Math.abs(point[1])) > height * depth) return 0;
      step = Math.max(step, side / width - depth);
    }
  }
  return step;
}
