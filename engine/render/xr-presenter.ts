/*
 * Draws the scene into a headset's framebuffer, for both eyes. An XRPresenter must have finished
 * setUpXRLayer before draw is called, and release drops what the session needed. Each frame places
 * the scene by the first eye, prepares the target, then draws opaque and transparent items through
 * functions wrapped by makeXRItemDraw. With multiview, both eyes' matrices are uploaded together
 * and one draw fills two texture layers. Without it, each item is drawn once per eye into that
 * eye's part of a common framebuffer.
 */
import { mat4 } from "gl-matrix";
import { makeTwoViewUniforms, setTwoViewUniforms, setViewUniforms } from "./uniforms/camera-uniforms";
import { drawItemRange, makeDrawFunction, type DrawFunction, type ItemDraw } from "./draw-function";
import { prepareClipping, setBlendFunction, type DrawUniforms } from "./prepare-item-draw";
import { TextureUnits, type UniformRecord } from "./uniforms/program-uniforms";
import type { RenderItem } from "./render-item";
import { beginOpaquePass, beginTransparentPass, type RendererCore } from "./renderer-core";
import type { RendererStats } from "./renderer-types";
import type { GLStateTracker } from "./gpu/gl-state-tracker";

type Views = readonly XRView[];
type XRItemDraw = ItemDraw<RenderItem, XRWebGLLayer | null, Views>;
type XRDrawFunction = DrawFunction<RenderItem, XRWebGLLayer | null, Views>;

/** Attaches both layers of a texture array as one multisampled target. */
interface MultiviewExtension {
  framebufferTextureMultisampleMultiviewOVR(
    target: number,
    attachment: number,
    texture: WebGLTexture | null,
    level: number,
    samples: number,
    baseView: number,
    views: number,
  ): void;
}

/** Draws an item for both eyes: at once where the device can, else one after the other. */
export function makeXRItemDraw(
  drawUniforms: DrawUniforms,
  stats: RendererStats,
  multiView: boolean,
  glState: GLStateTracker,
  drawItem: XRItemDraw,
): XRItemDraw {
  // One record serves every item and eye, refilled before each use, so drawing creates no new
  // record.
  const viewUniforms: UniformRecord = {};
  const units = new TextureUnits(glState.gl); // the camera's values hold no textures
  return (item, program, buffers, layer, views) => {
    // Returning here leaves the GL state alone and keeps empty items out of the statistics.
    if (item.drawCount === 0) return;
    const { uniforms } = program;
    const matrices = drawUniforms.modelViewMatrix;
    setBlendFunction(glState, item.additive);
    // ProgramUniforms keeps this uniform and modelViewMatrix out of its lists, so applying records
    // never reaches them and they are set by hand. A value equal to the last one isn't uploaded
    // again.
    uniforms.discardOpaque?.setNumber(drawUniforms.discardOpaque ? 1 : 0);
    if (multiView) {
      if (uniforms.modelViewMatrix) {
        // Eye i owns the floats from 16 * i on: 0 to 15 for the first, 16 to 31 for the second. A
        // subarray shares its memory with the whole, so the products land directly in the list
        // uploaded below.
        views.forEach((view, i) =>
          mat4.multiply(
            matrices.subarray(i * 16, i * 16 + 16) as mat4,
            view.transform.inverse.matrix,
            item.worldMatrix,
          ),
        );
        uniforms.modelViewMatrix.setList(matrices);
      }
      drawItem(item, program, buffers, layer, views);
    } else {
      // The previous item left the program with the last eye's camera, so the camera's values are
      // applied again for each item and eye. Uniform skips those that didn't change.
      for (const view of views) {
        // Both eyes share one framebuffer, and the viewport confines the drawing to this eye's
        // part. The layer is set whenever multiview is off.
        const { x, y, width, height } = layer!.getViewport(view)!;
        glState.viewport(x, y, width, height);
        setViewUniforms(viewUniforms, view);
        uniforms.applyRecord(viewUniforms, units);
        if (uniforms.modelViewMatrix) {
          mat4.multiply(matrices as mat4, view.transform.inverse.matrix, item.worldMatrix);
          uniforms.modelViewMatrix.setList(matrices);
        }
        drawItem(item, program, buffers, layer, views);
      }
    }
    // Counted once per item even when the loop drew twice, while vertices count for both eyes: an
    // item of 4 adds 8.
    stats.drawCalls++;
    stats.drawVertices += 2 * item.vertexCount;
  };
}

/** Draws the scene into a headset's framebuffer. */
export class XRPresenter {
  /** The session's "local" reference space, used when the application sets none. */
  ownSpace: XRReferenceSpace | null = null;
  clearColor = [0, 0, 0, 0];
  private session: XRSession | null = null;
  /** The session whose layer is being made. */
  private pending: XRSession | null = null;
  /**
   * Made here with multiview, otherwise borrowed from the XRWebGLLayer; release depends on that
   * difference.
   */
  private framebuffer: WebGLFramebuffer | null = null;
  /**
   * Set without multiview; with it, the binding below is set instead and this stays null.
   */
  private layer: XRWebGLLayer | null = null;
  private binding: XRWebGLBinding | null = null;
  private depthTexture: WebGLTexture | null = null;
  private depthWidth = 0;
  private depthHeight = 0;
  private readonly multiView: boolean;
  private readonly cameraUniforms: UniformRecord;
  /**
   * Size of one eye's image in pixels, not of the whole framebuffer.
   */
  private readonly screenResolution = new Float32Array(2);
  private readonly records: UniformRecord[];
  private readonly drawOpaque: XRDrawFunction;
  private readonly drawTransparent: XRDrawFunction;

  constructor(
    private readonly core: RendererCore,
    private readonly sampleCount: number,
  ) {
    const { gl, glState, drawUniforms, stats, capabilities, alphaModeOptions } = core;
    const { itemUniforms } = core.resources;
    this.multiView = capabilities.multiView;
    this.cameraUniforms = this.multiView ? makeTwoViewUniforms() : {};
    // The record holds the array itself, so writing new numbers into it each frame is enough.
    this.cameraUniforms["screenResolution"] = this.screenResolution;
    // ProgramUniforms searches records from the end, so a camera value wins over a scene value of
    // the same name.
    this.records = [core.sceneUniforms, this.cameraUniforms];
    // The number of clipping planes is read at each call, so a change needs no new draw functions.
    const beforeRender: XRItemDraw = (item) =>
      prepareClipping(glState, item, core.clippingPlanes.length, capabilities.maxClipDistances);
    const make = (draw: XRItemDraw): XRDrawFunction =>
      makeDrawFunction(gl, makeXRItemDraw(drawUniforms, stats, this.multiView, glState, draw), {
        glState,
        itemUniforms,
        beforeRender,
      });
    this.drawOpaque = make((item, _program, buffers) => drawItemRange(gl, item, buffers));
    this.drawTransparent = make((item, _program, buffers) => {
      // A transparent item writes depth when it asks for it and the renderer's option doesn't
      // forbid it.
      glState.depthMask(!alphaModeOptions.noDepthMask && item.depthMask);
      glState.cullFace(gl.BACK);
      drawItemRange(gl, item, buffers);
    });
  }

  /** Creates the session's framebuffer. A platform that refuses the reference space still gets one. */
  async setUpXRLayer(session: XRSession): Promise<void> {
    const { gl } = this.core;
    if (gl.isContextLost()) return;
    // Set before the wait, so that a release or a newer session can be noticed after it.
    this.pending = session;
    // Both requests run side by side, and a refusal of either is swallowed. An error from making
    // the layer further down does reject the returned promise.
    const [space] = await Promise.all([
      session.requestReferenceSpace("local").catch(() => null),
      (gl as WebGL2RenderingContext).makeXRCompatible().catch(() => undefined),
    ]);
    // If session B was set up while A waited, pending is B and A stops here without having changed
    // any field but pending.
    if (gl.isContextLost() || session !== this.pending) return;
    this.ownSpace = space;
    this.session = session;
    if (this.multiView) {
      this.framebuffer = gl.createFramebuffer();
      this.binding = new XRWebGLBinding(session, gl);
      const layer = this.binding.createProjectionLayer({ textureType: "texture-array", depthFormat: 0x81a6 });
      void session.updateRenderState({ layers: [layer] });
    } else {
      this.layer = new XRWebGLLayer(session, gl);
      void session.updateRenderState({ baseLayer: this.layer });
      this.framebuffer = this.layer.framebuffer;
    }
  }

  /** Deletes the GPU objects made for the session, but not those that belong to the platform. */
  release(): void {
    const { gl } = this.core;
    // WebGL ignores a null here, so this also works when no depth texture was ever made.
    gl.deleteTexture(this.depthTexture);
    if (this.multiView) gl.deleteFramebuffer(this.framebuffer);
    this.framebuffer = this.depthTexture = this.layer = this.binding = this.ownSpace = null;
    // Clearing pending also stops a setUpXRLayer that is still waiting.
    this.session = this.pending = null;
  }

  draw(views: Views): void {
    const { core, multiView, layer } = this;
    const { gl, glState, scene } = core;
    // There must be at least one view. The scene receives the first eye's view-projection alone;
    // each eye's own matrices come in when the items are drawn.
    const [first] = views;
    mat4.multiply(scene.viewProjection, first.projectionMatrix, first.transform.inverse.matrix);
    scene.updateBounds();
    scene.setView(scene.viewProjection);
    scene.placeItems();
    gl.bindFramebuffer(gl.FRAMEBUFFER, this.framebuffer);
    if (multiView) this.beginTwoViews(views);
    else this.beginSingleViews(first);
    // An enabled scissor rectangle would also limit the clearing of the framebuffer.
    glState.disable(gl.SCISSOR_TEST);
    beginOpaquePass(core, this.clearColor);
    this.drawOpaque(scene.opaque.items(), this.records, layer, views);
    if (scene.transparent.filteredSize === 0) return;
    beginTransparentPass(core);
    this.drawTransparent(scene.transparent.items(), this.records, layer, views);
  }

  private beginSingleViews(first: XRView): void {
    const layer = this.layer!;
    const { width, height } = layer.getViewport(first)!;
    // Covers both eyes, so the pass begins on the whole framebuffer; each item draw then narrows
    // the viewport to one eye.
    this.core.glState.viewport(0, 0, layer.framebufferWidth, layer.framebufferHeight);
    this.screenResolution.set([width, height]);
  }

  private beginTwoViews(views: Views): void {
    const gl = this.core.gl as WebGL2RenderingContext;
    const layer = this.session!.renderState.layers![0] as XRProjectionLayer;
    // The platform may hand out another texture for each frame, so the attachments are made anew
    // every time.
    const image = this.binding!.getViewSubImage(layer, views[0]);
    const { x, y, width, height } = image.viewport;
    gl.bindFramebuffer(gl.FRAMEBUFFER, this.framebuffer);
    const extension = gl.getExtension("OCULUS_multiview") as MultiviewExtension;
    const attach = (attachment: number, texture: WebGLTexture) =>
      extension.framebufferTextureMultisampleMultiviewOVR(
        gl.DRAW_FRAMEBUFFER,
        attachment,
        texture,
        0,
        this.sampleCount,
        0,
        2,
      );
    attach(gl.COLOR_ATTACHMENT0, image.colorTexture);
    attach(gl.DEPTH_ATTACHMENT, image.depthStencilTexture ?? this.depthTextureFor(width, height));
    // Eye i fills slot i of the camera values, in the same order as the matrices in
    // makeXRItemDraw.
    views.forEach((view, i) => setTwoViewUniforms(this.cameraUniforms, i, view));
    // One viewport applies to both layers, so the first eye's image size holds for the second as
    // well.
    this.core.glState.viewport(x, y, width, height);
    this.screenResolution.set([width, height]);
  }

  /** Depth texture for platforms that provide none; created again when the headset's resolution changes. */
  private depthTextureFor(width: number, height: number): WebGLTexture {
    const gl = this.core.gl as WebGL2RenderingContext;
    if (this.depthTexture && width === this.depthWidth && height === this.depthHeight) return this.depthTexture;
    gl.deleteTexture(this.depthTexture);
    this.depthTexture = gl.createTexture();
    this.depthWidth = width;
    this.depthHeight = height;
    gl.bindTexture(gl.TEXTURE_2D_ARRAY, this.depthTexture);
    // Storage made this way can't be resized, hence a new texture for a new size. It has two
    // layers, one per eye.
    gl.texStorage3D(gl.TEXTURE_2D_ARRAY, 1, gl.DEPTH_COMPONENT24, width, height, 2);
    gl.bindTexture(gl.TEXTURE_2D_ARRAY, null);
    return this.depthTexture;
  }
}
