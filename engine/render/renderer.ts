/*
 * Ties one WebGL context and its canvas to a scene graph, a camera and a frame loop, and keeps the
 * GPU side in step with them. Nodes under the root arrive and leave through the monitor's events,
 * which pass them on to the render scene and the lighting. Setters and handlers mostly just mark
 * the scene or its items as dirty, and the frame loop draws later. The lighting and the loop share
 * one core object, so the constructor has to build things in order. A lost WebGL 2 context gives
 * up its GPU resources but keeps the set of meshes, from which the restore handler builds the
 * render items again.
 */
import type { CameraNode } from "../scene/cameras";
import { EventEmitter } from "../core/event-emitter";
import type { ImageLight } from "../scene/image-light";
import type { KestrovaneGeometry } from "../scene/geometry";
import { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import { SceneGraphMonitor } from "../scene/scene-graph-monitor";
import type { SceneNode } from "../scene/scene-node";
import { setCameraUniforms } from "./uniforms/camera-uniforms";
import { floatBuffersExtension, readCapabilities, supportedTextureFormats } from "./gpu/capabilities";
import { setClippingPlaneUniforms, type ClippingPlane } from "./clipping-planes";
import type { RendererEnvironment } from "./environment";
import { FrameLoop } from "./frame-loop";
import { GLStateTracker } from "./gpu/gl-state-tracker";
import { probeGPUCapabilities, type GPUCapabilities } from "./gpu/gpu-capabilities";
import type { ProgramRecipe } from "./gpu/program-rehearsal";
import { GPUResources } from "./gpu/gpu-resources";
import type { PostProcessEntry } from "./post-processing/effects";
import { PostProcessingPipeline } from "./post-processing/post-processing-pipeline";
import type { UniformRecord } from "./uniforms/program-uniforms";
import { RenderScene } from "./render-scene";
import type { RendererCore } from "./renderer-core";
import { makeStats, type RendererOptions, type RendererStats } from "./renderer-types";
import type { AlphaModeOptions } from "./shaders/mesh-alpha-mode";
import type { OptionExtender } from "./gpu/shader-resource-cache";
import { applyTransparencyMode, TRANSPARENCY_MODE_OPTIONS } from "./transparency-modes";
import {
  enableExtensions,
  hasPerformanceCaveat,
  isDrawnBySoftware,
  isWebGL2,
  openContext,
  pageCanvas,
} from "./gpu/webgl-context";
import { SceneLighting } from "./scene-lighting";
import { Supersampler } from "./supersampler";

/** A browser that gives a lost context back does so within a second or two. */
const LOSS_LIMIT = 10_000;

/**
 * Draws the scene under `root` as `camera` sees it, on one canvas. Events: "add" and "remove" (a scene node),
 * "resize", "begin" (time), "animate" (time), "update", "end", "start", "stop", "xrframe" ({frame, viewerPose}).
 */
export class KestrovaneRenderer extends EventEmitter {
  readonly canvas: HTMLCanvasElement;
  /** Names of the context's extensions. */
  readonly extensions: readonly string[];
  /** Pixel formats that this device can sample. */
  readonly textureFormats: readonly string[];
  /**
   * The core, the render scene and the resource counters hold this same object, so it must be
   * changed in place.
   */
  readonly stats: RendererStats = makeStats();
  maxDevicePixelRatio = 1;
  /**
   * Infinity sets no limit. In resizeCanvas such a limit yields to the minimum ratio: 2000 CSS
   * pixels at ratio 2, with a limit of 1500 and a minimum ratio of 1, give 2000 pixels, not 1500.
   */
  maxCanvasDimension = Infinity;
  minDevicePixelRatio = 1;
  /** Where viewer poses are measured from, when the application has a space of its own. */
  xrRefSpace: XRReferenceSpace | null = null;

  private readonly core: RendererCore;
  private readonly ownsContext: boolean;
  private readonly monitor = new SceneGraphMonitor();
  private readonly lighting: SceneLighting;
  /**
   * Shared by reference with the core and the render scene, so planes are updated inside this
   * array and it is not replaced. Its length becomes the `clips` option of programs.
   */
  private readonly planes: ClippingPlane[] = [];
  private readonly cameraUniforms: UniformRecord = { screenResolution: new Float32Array([1024, 1024]) };
  private readonly postProcessing: PostProcessingPipeline;
  private readonly loop: FrameLoop;
  private cameraNode: CameraNode | null = null;
  private mode = "alpha";
  private toneMap = "linear";
  private lossTimer: ReturnType<typeof setTimeout> | undefined;
  private capabilityReport: Promise<GPUCapabilities> | undefined;

  /**
   * The resources come before the lighting, whose constructor reads the cube texture cache from
   * the core. `extendOptions` reads `lighting` and `loop`, which are assigned last, so no program
   * may be requested until the constructor is done.
   */
  constructor(options: RendererOptions = {}) {
    super();
    const { gl: given, canvas, optimizations = {}, ...contextOptions } = options;
    const gl = given ?? openContext(canvas, contextOptions);
    // A context that was passed in belongs to the caller, and `destroy` leaves it alive.
    this.ownsContext = !given;
    const glState = new GLStateTracker(gl);
    this.canvas = pageCanvas(gl);
    Object.assign(this.canvas.style, { width: "100%", height: "100%", position: "absolute" });

    const capabilities = readCapabilities(gl, optimizations);
    const alphaModeOptions: AlphaModeOptions = { maxClipDistances: capabilities.maxClipDistances };
    // The core and the render scene both hold this options object. A later mode change is written
    // into it and so reaches both.
    applyTransparencyMode(alphaModeOptions, this.mode);
    const resources = new GPUResources(gl, glState, this.extendOptions, capabilities.vaoSupported);
    // The arrow function puts off reading `lighting`, which is assigned further down.
    resources.count(this.stats, () => this.lighting.updateBRDFLookUpTexture());
    const { planes: clippingPlanes, stats } = this;
    const itemResources = { ...resources, alphaModeOptions, clippingPlanes, dirtyItems: [] };
    this.core = {
      gl,
      glState,
      capabilities,
      stats,
      resources,
      alphaModeOptions,
      clippingPlanes,
      scene: new RenderScene(itemResources, stats),
      sceneUniforms: {
        ambientLightColor: new Float32Array(3).fill(0.1),
        legacyAmbientLightColor: new Float32Array(3).fill(0.1),
      },
      drawUniforms: { modelViewMatrix: new Float32Array(capabilities.multiView ? 32 : 16), discardOpaque: false },
    };
    this.postProcessing = new PostProcessingPipeline(gl, { glState });
    // A software renderer would take seconds to compute the BRDF lookup texture.
    const computeBRDF =
      optimizations.computeBRDF ?? (gl.getExtension(floatBuffersExtension(gl)) === null || hasPerformanceCaveat(gl));
    this.lighting = new SceneLighting(this.core, computeBRDF, () => this.invalidateRenderItems());
    // Registered directly, unlike the lighting's callback above, so that the change object arrives
    // and a fog change can take the short path.
    this.environment.on("change", this.invalidateRenderItems);
    this.monitor.on("add", this.onAdd);
    this.monitor.on("remove", this.onRemove);
    // The attributes are null while the context is lost, which counts as not multisampled.
    const isMultisampled = gl.getContextAttributes()?.antialias ?? false;
    // Supersampling needs a context without antialiasing, drawing by software and a caller who did
    // not refuse it. Leaving `antialias` undefined is no refusal; passing false is.
    const isSupersampled = !isMultisampled && contextOptions.antialias !== false && isDrawnBySoftware(gl);
    const supersampler = isSupersampled && isWebGL2(gl) ? new Supersampler(gl) : undefined;
    this.loop = new FrameLoop(this, this.core, this.postProcessing, this.cameraUniforms, this.lighting, supersampler);
    this.canvas.addEventListener("webglcontextlost", this.onContextLost);
    this.canvas.addEventListener("webglcontextrestored", this.onContextRestored);
    this.extensions = Object.freeze(gl.getSupportedExtensions() ?? []);
    this.textureFormats = supportedTextureFormats(gl, this.extensions);
  }

  /** Fog, light map and reflection map. */
  get environment(): RendererEnvironment {
    return this.lighting.environment;
  }

  get root(): SceneNode | null {
    return this.monitor.root;
  }

  set root(root: SceneNode | null) {
    this.monitor.root = root;
  }

  get camera(): CameraNode | null {
    return this.cameraNode;
  }

  /**
   * The uniforms are written at once, also for null, and the old camera is unsubscribed first so
   * that its later moves no longer cause redraws.
   */
  set camera(camera: CameraNode | null) {
    if (camera === this.cameraNode) return;
    this.cameraNode?.off("dirty", this.onCameraDirty);
    this.cameraNode = camera;
    setCameraUniforms(this.cameraUniforms, camera);
    camera?.on("dirty", this.onCameraDirty);
    this.onCameraDirty();
  }

  get transparencyMode(): string {
    return this.mode;
  }

  set transparencyMode(mode: string) {
    // Checked before anything is assigned, so a rejected mode leaves the renderer as it was.
    if (!this.supportsTransparencyMode(mode)) throw new Error(`Unsupported transparency mode: ${mode}`);
    if (mode === this.mode) return;
    this.mode = mode;
    applyTransparencyMode(this.core.alphaModeOptions, mode);
    this.core.scene.transparent.dirtySort();
    this.invalidateRenderItems();
  }

  get toneMapping(): string {
    return this.toneMap;
  }

  set toneMapping(name: string) {
    if (name === this.toneMap) return;
    // The name goes into the program options through `extendOptions`, so a new one needs the full
    // invalidation and not just a redraw.
    this.toneMap = name;
    this.invalidateRenderItems();
  }

  get physicalImageLight(): ImageLight | null {
    return this.lighting.imageLight;
  }

  set physicalImageLight(light: ImageLight | null) {
    this.lighting.imageLight = light;
  }

  get xrSession(): XRSession | null {
    return this.loop.session;
  }

  set xrSession(session: XRSession | null) {
    this.loop.session = session;
  }

  get clippingPlanes(): readonly ClippingPlane[] {
    return this.planes;
  }

  get running(): boolean {
    return this.loop.running;
  }

  /** What the GPU and the browser offer; probed once. */
  getGPUCapabilities(): Promise<GPUCapabilities> {
    // Stores the promise and not its result, so calls made while the probe is still running share
    // it.
    return (this.capabilityReport ??= probeGPUCapabilities(this.core.gl));
  }

  setXRClearColor(red: number, green: number, blue: number, alpha: number): void {
    this.loop.setXRClearColor(red, green, blue, alpha);
  }

  setPostProcessingPipeline(effects: readonly PostProcessEntry[] | null | undefined): void {
    this.postProcessing.setPipeline(effects);
    // Without this an unforced frame would find nothing changed and the new effects would not
    // show.
    this.core.scene.dirty = true;
  }

  /** Planes in world space. */
  setClippingPlanes(planes: readonly { plane: ArrayLike<number>; fade: number }[]): void {
    const { scene, sceneUniforms, resources } = this.core;
    // The number of planes is a program option, but their positions are uniforms. Going from one
    // plane to two needs other programs; moving a single plane keeps the programs and marks only
    // transparency; replacing an empty list with an empty list marks nothing.
    const countChanged = setClippingPlaneUniforms(sceneUniforms, this.planes, planes);
    if (countChanged) {
      resources.shaderResourceCache.forgetKeys();
      scene.markItems("shader", true);
    }
    if (countChanged || planes.length > 0) scene.markItems("transparency", true);
  }

  supportsTransparencyMode(mode: string): boolean {
    // Looks at own keys only, so inherited names such as "toString" are not taken for modes.
    return Object.hasOwn(TRANSPARENCY_MODE_OPTIONS, mode);
  }

  /** Takes the first of the modes that is supported, or "alpha". */
  chooseTransparencyMode(...modes: (string | undefined)[]): void {
    // For example, `undefined` followed by an unknown name gives "alpha". The result goes through
    // the setter, so choosing the current mode again costs nothing.
    this.transparencyMode = modes.find((mode) => mode && this.supportsTransparencyMode(mode)) ?? "alpha";
  }

  start(): void {
    this.loop.start();
  }

  stop(): void {
    this.loop.stop();
  }

  /** Draws a frame at once, whether or not anything changed. */
  render(): void {
    this.loop.renderFrame(true);
  }

  /** What each animation frame runs: without `force` it draws only when something changed. */
  renderFrame(force: boolean): void {
    this.loop.renderFrame(force);
  }

  /** Uploads a geometry before its mesh enters the scene: a whole model in one go would hold up the page. */
  preload(geometry: KestrovaneGeometry): void {
    // While the context is lost the request is dropped, not queued.
    if (!this.core.gl.isContextLost()) this.core.resources.geometryBufferCache.preload(geometry);
  }

  /** Releases the preloaded buffers; those that meshes use stay. */
  endPreloading(): void {
    this.core.resources.geometryBufferCache.endPreloading();
  }

  /** Compiles the programs of an earlier page while the model loads. */
  rehearse(recipes: readonly ProgramRecipe[]): void {
    this.core.resources.rehearsal.run(recipes);
  }

  /** What the next page can rehearse: the programs of all that is in view. */
  describePrograms(): ProgramRecipe[] {
    const { scene, resources } = this.core;
    const { rehearsal } = resources;
    // The flag tells the rehearsal which items come from the transparent list.
    return [...rehearsal.describe(scene.opaque.items(), false), ...rehearsal.describe(scene.transparent.items(), true)];
  }

  /** Frees cached GPU resources without clients at once, for example before the next story loads. */
  freeUnused(): void {
    this.core.resources.freeUnused();
  }

  /**
   * The loop and the XR session end first, so that no frame draws with resources that are being
   * freed. The lighting is destroyed while the core is still usable, because clearing its image
   * light writes uniforms and invalidates items once more.
   */
  override destroy(): void {
    const { gl, scene } = this.core;
    this.stop();
    this.xrSession = null;
    this.canvas.removeEventListener("webglcontextlost", this.onContextLost);
    this.canvas.removeEventListener("webglcontextrestored", this.onContextRestored);
    clearTimeout(this.lossTimer);
    this.releaseGPUResources();
    this.postProcessing.destroy();
    this.monitor.destroy();
    scene.clear();
    this.lighting.destroy();
    this.camera = null;
    this.xrRefSpace = null;
    // The context listeners are gone by now, so this deliberate loss does not start the recovery
    // in `onContextLost`.
    if (this.ownsContext) gl.getExtension("WEBGL_lose_context")?.loseContext();
    super.destroy();
  }

  private readonly onAdd = (node: SceneNode): void => {
    const { scene, gl } = this.core;
    if (node instanceof KestrovaneMeshNode) {
      // The mesh is recorded even during a context loss, when it gets no render item;
      // `onContextRestored` makes one for each mesh in this set.
      scene.meshes.add(node);
      if (!gl.isContextLost()) scene.addRenderItem(node);
    }
    this.lighting.add(node);
    this.emit("add", node);
  };

  private readonly onRemove = (node: SceneNode): void => {
    const { scene } = this.core;
    if (node instanceof KestrovaneMeshNode) {
      // Must happen during a context loss too, or the restore would bring the removed mesh back.
      scene.meshes.delete(node);
      scene.removeRenderItem(node);
    }
    this.lighting.remove(node);
    this.emit("remove", node);
  };

  /**
   * Only sets flags, so several camera moves between two frames share one redraw.
   */
  private readonly onCameraDirty = (): void => {
    this.loop.cameraDirty = true;
    this.core.scene.dirty = true;
  };

  /** Marks the programs and alpha modes of all items as dirty. Fog affects them only by its mode. */
  private readonly invalidateRenderItems = (change?: { property?: string; detail?: string }): void => {
    const { scene, resources } = this.core;
    scene.dirty = true;
    if (change?.property === "fog" && change.detail !== "mode") return;
    // The keys go before the items are marked. An item that looked up its program with an old key
    // would get the old program again.
    resources.shaderResourceCache.forgetKeys();
    scene.markItems("shader");
    scene.markItems("transparency");
  };

  /**
   * Program keys are cached by signature, so whoever changes a value read here must also call
   * `forgetKeys`.
   */
  private readonly extendOptions: OptionExtender = (mesh, options, alphaMode) => {
    if (!options) return null;
    // Later entries win. `capabilities` has a `multiView` of its own, which the last entry
    // replaces with whether the loop is drawing two views now.
    return {
      ...options,
      ...this.lighting.programOptions(mesh.material),
      alphaMode,
      clips: mesh.clippable ? this.planes.length : 0,
      toneMap: this.toneMap,
      ...this.core.capabilities,
      // A program for two views draws only into a framebuffer that has two.
      multiView: this.loop.twoViews,
    };
  };

  private releaseGPUResources(): void {
    const { scene, resources } = this.core;
    this.environment.release();
    // Removes the render items but leaves `scene.meshes` filled, since the restore handler reads
    // it. The items go before the caches that they draw on are released.
    for (const mesh of scene.meshes) scene.removeRenderItem(mesh);
    resources.release();
    this.loop.cancelFrame();
  }

  private readonly onContextLost = (event: Event): void => {
    // Returning without `preventDefault` means that the browser will not restore a WebGL 1
    // context.
    if (!isWebGL2(this.core.gl)) {
      console.warn("WebGL context lost.");
      return;
    }
    console.info("WebGL context lost. Attempting to recover.", event);
    // Browsers restore a context only if the default action of this event was prevented.
    event.preventDefault();
    this.releaseGPUResources();
    clearTimeout(this.lossTimer);
    // The timer only reports. A context that comes back later is still restored.
    this.lossTimer = setTimeout(
      () => console.error("The browser has not given the 3D view its WebGL context back. Reload the page to see it."),
      LOSS_LIMIT,
    );
  };

  private readonly onContextRestored = (event: Event): void => {
    const { gl, glState, scene } = this.core;
    console.info("Restoring lost WebGL context.", event);
    clearTimeout(this.lossTimer);
    // A restored context starts with no extensions enabled and with default state, so both are put
    // right before the lighting and the meshes create anything on it.
    enableExtensions(gl);
    // Called for its side effect: asking for an extension enables it.
    for (const name of ["WEBGL_clip_cull_distance", "OCULUS_multiview"]) gl.getExtension(name);
    glState.reset();
    this.lighting.restore();
    for (const mesh of scene.meshes) scene.addRenderItem(mesh);
    this.loop.cameraDirty = true;
    this.canvas.style.left = "1px"; // forces a repaint: some browsers keep showing the old image
    // Runs in a later task, because setting and clearing the offset in one task would cancel out
    // before the browser lays out the page.
    setTimeout(() => {
      this.canvas.style.left = "";
      void this.loop.resume();
    }, 0);
  };
}
