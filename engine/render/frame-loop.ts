import { mat4 } from "gl-matrix";
import type { CameraNode, PerspectiveCameraNode } from "../scene/cameras";
import { PagePass } from "./page-pass";
import type { PostProcessingPipeline } from "./post-processing/post-processing-pipeline";
import type { UniformRecord } from "./uniforms/program-uniforms";
import type { KestrovaneRenderer } from "./renderer";
import type { RendererCore } from "./renderer-core";
import { resizeCanvas } from "./resize-canvas";
import type { SceneLighting } from "./scene-lighting";
import type { Supersampler } from "./supersampler";
import { isWebGL2 } from "./gpu/webgl-context";
import { XRPresenter } from "./xr-presenter";

/** In milliseconds: a frame sooner than this after the last one is skipped if nothing changed. */
const SHORTEST_INTERVAL = 6;
/** In milliseconds: a picture that hasn't changed for so long is drawn once more with smooth edges. */
const REST_TIME = 250;

/**
 * Decides when a frame is drawn: on the page's animation frames, or on those of a headset's session while one is set.
 */
export class FrameLoop {
  running = false;
  cameraDirty = true;
  /** Whether shader programs draw both views of a headset at once. */
  twoViews = false;
  private currentSession: XRSession | null = null;
  private sessionReady = false;
  /** Ids of the pending animation frame: only one of the two is set. */
  private pageRequest = 0;
  private sessionRequest = 0;
  private requestedSession: XRSession | null = null;
  private fresh = false;
  /** Whether the canvas is transparent since no mesh has been drawn yet. */
  private blank = false;
  private lastTime = -Infinity;
  /** When the picture on the canvas counts as resting; infinite where its edges are as smooth as they get. */
  private restsFrom = Infinity;
  private readonly pass: PagePass;
  private readonly presenter: XRPresenter;
  private readonly screenResolution: Float32Array;

  constructor(
    private readonly renderer: KestrovaneRenderer,
    private readonly core: RendererCore,
    private readonly postProcessing: PostProcessingPipeline,
    cameraUniforms: UniformRecord,
    private readonly lighting: SceneLighting,
    /** Draws resting pictures and those that are asked for, where the context has no smooth edges. */
    private readonly supersampler: Supersampler | undefined,
  ) {
    const { gl } = core;
    this.pass = new PagePass(core, cameraUniforms);
    this.presenter = new XRPresenter(core, isWebGL2(gl) ? (gl.getParameter(gl.MAX_SAMPLES) as number) : 1);
    this.screenResolution = cameraUniforms["screenResolution"] as Float32Array;
    this.setBlank(true);
  }

  start(): void {
    if (this.running) return;
    this.running = true;
    this.requestFrame();
    this.renderer.emit("start");
  }

  stop(): void {
    if (!this.running) return;
    this.running = false;
    this.cancelFrame();
    this.renderer.emit("stop");
  }

  cancelFrame(): void {
    cancelAnimationFrame(this.pageRequest);
    if (this.sessionRequest) this.requestedSession?.cancelAnimationFrame(this.sessionRequest);
    this.pageRequest = this.sessionRequest = 0;
  }

  /** Resumes the loop after a context restoration. */
  async resume(): Promise<void> {
    const session = this.currentSession;
    if (session) await this.enterSession(session);
    else if (this.running) this.requestFrame();
  }

  setXRClearColor(...color: [number, number, number, number]): void {
    this.presenter.clearColor = color;
  }

  get session(): XRSession | null {
    return this.currentSession;
  }

  /** The page goes on drawing until a new session is ready. */
  set session(session: XRSession | null) {
    const previous = this.currentSession;
    if (session === previous) return;
    if (previous) {
      if (this.sessionReady) this.cancelFrame();
      previous.removeEventListener("end", this.onSessionEnd);
      this.presenter.release();
    }
    this.sessionReady = false;
    this.currentSession = session;
    if (session) {
      session.addEventListener("end", this.onSessionEnd);
      void this.enterSession(session);
    } else {
      this.returnToPage();
    }
  }

  /** One frame on the page; without `force` it draws only what changed. */
  renderFrame(force: boolean): void {
    const { renderer, core } = this;
    const { gl, scene, stats } = core;
    const { camera, canvas } = renderer;
    if (gl.isContextLost() || !camera) return;
    const now = performance.now();
    const ratio = Math.min(window.devicePixelRatio, renderer.maxDevicePixelRatio);
    if (resizeCanvas(canvas, ratio, renderer.maxCanvasDimension, renderer.minDevicePixelRatio)) {
      scene.dirty = true;
      renderer.emit("resize");
    }
    if (!scene.dirty && !force && this.fresh && now - this.lastTime < SHORTEST_INTERVAL) return;
    this.fresh = true;
    this.lastTime = now;
    renderer.emit("begin", now);
    stats.drawCalls = stats.drawVertices = 0;
    renderer.emit("animate", now);
    fitAspect(camera as PerspectiveCameraNode, canvas);
    const isAtRest = !scene.dirty && now >= this.restsFrom && !core.resources.geometryBufferCache.preloading;
    if (force || isAtRest || scene.dirty) this.drawPage(camera, force || isAtRest);
    stats.cpuTime = performance.now() - now;
    renderer.emit("end");
  }

  private drawPage(camera: CameraNode, smooth: boolean): void {
    const { core, postProcessing } = this;
    const { gl, glState, scene } = core;
    scene.updateBounds();
    updateCamera(camera);
    this.renderer.emit("update");
    scene.updateBounds(); // listeners may have moved something
    if (this.cameraDirty || camera.dirty) {
      updateCamera(camera);
      mat4.multiply(scene.viewProjection, camera.projectionMatrix, camera.worldMatrixInverse);
      scene.setView(scene.viewProjection);
    }
    this.lighting.update();
    scene.placeItems();
    this.cameraDirty = false;
    if (this.blank && scene.items.size === 0) {
      scene.dirty = false;
      return;
    }
    this.setBlank(false);
    postProcessing.begin();
    // Post-processing draws the scene with smooth edges anyway.
    const supersampler = postProcessing.active ? undefined : this.supersampler;
    const target = smooth ? supersampler : undefined;
    target?.begin();
    // The drawing buffer is smaller than a canvas that exceeds the device's limits.
    const width = target?.width ?? gl.drawingBufferWidth;
    const height = target?.height ?? gl.drawingBufferHeight;
    glState.viewport(0, 0, width, height);
    this.screenResolution[0] = width;
    this.screenResolution[1] = height;
    this.pass.draw(camera);
    target?.end();
    postProcessing.render(camera);
    this.restsFrom = supersampler && !smooth ? this.lastTime + REST_TIME : Infinity;
    scene.dirty = false;
  }

  /** Browsers that draw by software read a visible canvas, and so wait for all that the GPU still prepares. */
  private setBlank(blank: boolean): void {
    if (blank === this.blank) return;
    this.blank = blank;
    this.renderer.canvas.style.opacity = blank ? "0" : "";
  }

  private requestFrame(): void {
    this.cancelFrame();
    this.requestedSession = this.sessionReady ? this.currentSession : null;
    if (this.requestedSession) this.sessionRequest = this.requestedSession.requestAnimationFrame(this.onSessionFrame);
    else this.pageRequest = requestAnimationFrame(this.onPageFrame);
  }

  private get requested(): boolean {
    return this.pageRequest !== 0 || this.sessionRequest !== 0;
  }

  private readonly onPageFrame = (): void => {
    this.pageRequest = 0;
    try {
      this.renderFrame(false);
    } finally {
      // Also after a listener threw: without another request the view would freeze.
      this.fresh = this.core.capabilities.preserveDrawingBuffer;
      if (this.running && !this.requested) this.requestFrame();
    }
  };

  private async enterSession(session: XRSession): Promise<void> {
    const { core, presenter } = this;
    this.sessionReady = false;
    try {
      await presenter.setUpXRLayer(session);
    } catch (error) {
      console.error("The headset's session is ended: its picture can't be set up.", error);
      await session.end().catch(() => undefined); // it may have ended by itself
      if (session === this.currentSession) this.session = null;
      return;
    }
    if (session !== this.currentSession || core.gl.isContextLost()) return;
    this.sessionReady = true;
    this.setTwoViews(core.capabilities.multiView);
    this.cancelFrame();
    if (this.running) this.requestFrame();
    core.scene.dirty = true;
  }

  private returnToPage(): void {
    const { renderer, core } = this;
    const { gl, scene } = core;
    renderer.xrRefSpace = null;
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    renderer.camera?.dirtyMatrix();
    this.setTwoViews(false);
    this.cameraDirty = true;
    scene.dirty = true;
    if (this.running) this.requestFrame();
  }

  private setTwoViews(twoViews: boolean): void {
    if (twoViews === this.twoViews) return;
    this.twoViews = twoViews;
    this.core.resources.shaderResourceCache.forgetKeys();
    this.core.scene.markItems("shader");
  }

  private readonly onSessionEnd = (event: Event): void => {
    if (event.target === this.currentSession) this.session = null;
  };

  private readonly onSessionFrame = (time: number, frame: XRFrame): void => {
    this.sessionRequest = 0;
    try {
      this.renderXRFrame(time, frame);
    } finally {
      if (this.running && !this.requested) this.requestFrame();
    }
  };

  /** Draws a frame of an XR session. It is always drawn, because the head never rests. */
  private renderXRFrame(time: number, frame: XRFrame): void {
    const { renderer, core, presenter } = this;
    renderer.emit("begin", performance.now());
    core.stats.drawCalls = core.stats.drawVertices = 0;
    const space = renderer.xrRefSpace ?? presenter.ownSpace;
    const viewerPose = space && frame.getViewerPose(space);
    renderer.emit("xrframe", { frame, viewerPose });
    renderer.emit("animate", frame.predictedDisplayTime || time);
    this.lighting.update();
    renderer.emit("update");
    if (this.running && !this.requested) this.requestFrame();
    if (viewerPose?.views.length && this.sessionReady) presenter.draw(viewerPose.views);
    renderer.emit("end");
  }
}

function updateCamera(camera: CameraNode): void {
  camera.updateWorldMatrix();
  camera.updateProjectionMatrix();
}

/** Keeps the last aspect for a canvas of zero size: NaN never equals itself and would redraw for ever. */
function fitAspect(camera: PerspectiveCameraNode, { clientWidth, clientHeight }: HTMLCanvasElement): void {
  if (!clientWidth || !clientHeight) return;
  const aspect = clientWidth / clientHeight;
  if (aspect === camera.aspect) return;
  camera.aspect = aspect;
  camera.dirtyProjection();
}
