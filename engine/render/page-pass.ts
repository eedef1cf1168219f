/*
 * Builds two draw functions once and runs them in a fixed order: opaque items first, then the
 * transparent ones, which blend over what is already there. Both share the item preparation, the
 * state tracker and the same two uniform records. The records are held by reference, so values
 * written into them between frames reach the next draw.
 */
import type { CameraNode } from "../scene/cameras";
import { drawItemRange, makeBufferDrawFunction, makeDrawFunction, type DrawFunction } from "./draw-function";
import { prepareItemDraw } from "./prepare-item-draw";
import type { UniformRecord } from "./uniforms/program-uniforms";
import type { RenderItem } from "./render-item";
import { beginOpaquePass, beginTransparentPass, type RendererCore } from "./renderer-core";

const TRANSPARENT_BLACK = [0, 0, 0, 0];

/** Draws the scene's two lists into the bound framebuffer as the page's camera sees them. */
export class PagePass {
  private readonly drawOpaque: DrawFunction<RenderItem, CameraNode>;
  private readonly drawTransparent: DrawFunction<RenderItem, CameraNode>;
  private readonly records: UniformRecord[];

  constructor(
    private readonly core: RendererCore,
    cameraUniforms: UniformRecord,
  ) {
    const { gl, glState, drawUniforms, stats, capabilities, clippingPlanes, alphaModeOptions } = core;
    const { itemUniforms } = core.resources;
    const beforeRender = prepareItemDraw(drawUniforms, stats, capabilities, clippingPlanes, glState);
    this.records = [core.sceneUniforms, cameraUniforms];
    this.drawOpaque = makeBufferDrawFunction<RenderItem, CameraNode>(gl, { glState, beforeRender, itemUniforms });
    this.drawTransparent = makeDrawFunction<RenderItem, CameraNode>(
      gl,
      (item, _program, buffers) => {
        // An empty item leaves before it changes any state.
        if (item.drawCount === 0) return;
        // Read anew for each item: depth is written only if the item asks for it and the global
        // option does not forbid it.
        glState.depthMask(!alphaModeOptions.noDepthMask && item.depthMask);
        glState.cullFace(gl.BACK);
        drawItemRange(gl, item, buffers);
      },
      { glState, beforeRender, itemUniforms },
    );
  }

  draw(camera: CameraNode): void {
    const { scene } = this.core;
    beginOpaquePass(this.core, TRANSPARENT_BLACK);
    this.drawOpaque(scene.opaque.items(), this.records, camera);
    // Returns before the transparent pass begins, so its state is not set up for an empty list.
    if (scene.transparent.filteredSize === 0) return;
    beginTransparentPass(this.core);
    this.drawTransparent(scene.transparent.items(), this.records, camera);
  }
}
