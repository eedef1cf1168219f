import { mat4 } from "gl-matrix";
import type { CameraNode } from "../scene/cameras";
import type { ClippingPlane } from "./clipping-planes";
import type { ItemDraw } from "./draw-function";
import type { GLStateTracker } from "./gpu/gl-state-tracker";
import type { RenderItem } from "./render-item";
import type { RendererCapabilities, RendererStats } from "./renderer-types";

export interface DrawUniforms {
  /** One matrix, or one for each of two views. */
  modelViewMatrix: Float32Array;
  /** Whether a mesh that is drawn in both passes discards its opaque fragments; true for the transparent list. */
  discardOpaque: boolean;
}

const ONE = 1;
const ONE_MINUS_SRC_ALPHA = 0x0303;

/** Clip distances that a shader doesn't write are undefined, so they are on only for meshes that are cut. */
export function prepareClipping(
  glState: GLStateTracker,
  item: RenderItem,
  planeCount: number,
  maxClipDistances: number,
): void {
  const cut = planeCount > 0 && item.mesh.clippable;
  glState.enableClipDistances(cut ? Math.min(maxClipDistances, planeCount) : 0);
}

/** Colours come multiplied by alpha. */
export function setBlendFunction(glState: GLStateTracker, additive: boolean): void {
  glState.blendFunc(ONE, additive ? ONE : ONE_MINUS_SRC_ALPHA);
}

/** What the renderer sets before it draws an item on the page. */
export function prepareItemDraw(
  drawUniforms: DrawUniforms,
  stats: RendererStats,
  { maxClipDistances }: RendererCapabilities,
  clippingPlanes: readonly ClippingPlane[],
  glState: GLStateTracker,
): ItemDraw<RenderItem, CameraNode, undefined> {
  return (item, { uniforms }, _buffers, camera) => {
    if (uniforms.modelViewMatrix) {
      mat4.multiply(drawUniforms.modelViewMatrix as mat4, camera.worldMatrixInverse, item.worldMatrix);
      uniforms.modelViewMatrix.setList(drawUniforms.modelViewMatrix);
    }
    uniforms.discardOpaque?.setNumber(drawUniforms.discardOpaque ? 1 : 0);
    prepareClipping(glState, item, clippingPlanes.length, maxClipDistances);
    setBlendFunction(glState, item.additive);
    stats.drawCalls++;
    stats.drawVertices += item.vertexCount;
  };
}
