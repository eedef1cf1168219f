import type { ClippingPlane } from "./clipping-planes";
import type { GLStateTracker } from "./gpu/gl-state-tracker";
import type { GPUResources } from "./gpu/gpu-resources";
import type { DrawUniforms } from "./prepare-item-draw";
import type { UniformRecord } from "./uniforms/program-uniforms";
import type { RenderScene } from "./render-scene";
import type { RendererCapabilities, RendererStats } from "./renderer-types";
import type { AlphaModeOptions } from "./shaders/mesh-alpha-mode";
import type { GLContext } from "./gpu/webgl-context";

/** State shared by page frames and XR frames. */
export interface RendererCore {
  readonly gl: GLContext;
  readonly glState: GLStateTracker;
  readonly capabilities: RendererCapabilities;
  readonly stats: RendererStats;
  readonly resources: GPUResources;
  readonly scene: RenderScene;
  /** Lights, fog, clipping planes and environment. */
  readonly sceneUniforms: UniformRecord;
  readonly drawUniforms: DrawUniforms;
  readonly alphaModeOptions: AlphaModeOptions;
  readonly clippingPlanes: readonly ClippingPlane[];
}

/** Begins a pass over all pixels: everything is drawn opaque until the transparent list comes. */
export function beginOpaquePass({ gl, glState, drawUniforms }: RendererCore, clearColor: readonly number[]): void {
  glState.depthMask(true); // clearing the depth needs it
  glState.clearColor(clearColor[0], clearColor[1], clearColor[2], clearColor[3]);
  gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
  glState.enable(gl.DEPTH_TEST);
  glState.enable(gl.CULL_FACE);
  glState.disable(gl.BLEND);
  drawUniforms.discardOpaque = false;
}

export function beginTransparentPass({ gl, glState, drawUniforms }: RendererCore): void {
  glState.enable(gl.BLEND);
  drawUniforms.discardOpaque = true;
}
