import type { CameraNode } from "../scene/cameras";
import { EventEmitter } from "../scene/event-emitter";
import type { ImageLight } from "../scene/image-light";
import { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import { LegacyLightNode, LightNode } from "../scene/lights";
import { LegacyMaterial } from "../scene/materials";
import { SceneGraphMonitor } from "../scene/scene-graph-monitor";
import type { SceneNode } from "../scene/scene-node";
import type { CubeTexture } from "../scene/textures";
import { addExtensionsToContext } from "twgl.js";
import { computeBRDFLookUpTexture } from "./brdf-texture";
import { setCameraUniforms } from "./camera-uniforms";
import { floatBuffersExtension, readCapabilities, supportedTextureFormats } from "./capabilities";
import { setClippingPlaneUniforms, type ClippingPlane } from "./clipping-planes";
import { RendererEnvironment } from "./environment";
import { FrameLoop } from "./frame-loop";
import { GLStateTracker } from "./gl-state-tracker";
import { hasPerformanceCaveat, probeGPUCapabilities, type GPUCapabilities } from "./gpu-capabilities";
import { GPUResources } from "./gpu-resources";
import { setImageLightUniforms } from "./image-light-uniforms";
import { setLegacyLightUniforms, setLightUniforms } from "./light-uniforms";
import type { PostProcessEntry } from "./post-processing/effects";
import { PostProcessingPipeline } from "./post-processing/post-processing-pipeline";
import type { UniformRecord } from "./program-uniforms";
import type { RenderItem } from "./render-item";
import { RenderScene } from "./render-scene";
import type { RendererCore } from "./renderer-core";
import { makeStats, type RendererOptions, type RendererStats } from "./renderer-types";
import type { AlphaModeOptions } from "./shaders/mesh-alpha-mode";
import type { OptionExtender } from "./shader-resource-cache";
import { applyTransparencyMode, TRANSPARENCY_MODE_OPTIONS } from "./transparency-modes";
import { createWebGLContext, isWebGL2, type GLContext } from "./webgl-context";

const BRDF_SIZE = 512;

/**
 * Draws the scene under `root` as `camera` sees it, on one canvas. Events: "add" and "remove" (a scene node),
 * "resize", "begin" (time), "animate" (time), "update", "end", "start", "stop", "xrframe" ({frame, viewerPose}).
 */
export class KestrovaneRenderer extends EventEmitter {
  readonly canvas: HTMLCanvasElement;
  readonly environment: RendererEnvironment;
  /** Names of the context's extensions. */
  readonly extensions: readonly string[];
  /** Pixel formats that this device can sample. */
  readonly textureFormats: readonly string[];
  readonly stats: RendererStats = makeStats();
  maxDevicePixelRatio = 1;
  maxCanvasDimension = Infinity;
  minDevicePixelRatio = 1;
  /** Where viewer poses are measured from, when the application has a space of its own. */
  xrRefSpace: XRReferenceSpace | null = null;

  private readonly core: RendererCore;
  private readonly ownsContext: boolean;
  private readonly monitor = new SceneGraphMonitor();
  private readonly lights = new Set<LightNode>();
  private readonly legacyLights = new Set<LegacyLightNode>();
  private lightCount = 0;
  private legacyLightCount = 0;
  private readonly planes: ClippingPlane[] = [];
  private readonly cameraUniforms: UniformRecord = { screenResolution: new Float32Array([1024, 1024]) };
  private readonly postProcessing: PostProcessingPipeline;
  private readonly loop: FrameLoop;
  private cameraNode: CameraNode | null = null;
  private mode = "alpha";
  private toneMap = "linear";
  /** Drawing by software would take seconds to make the table that the programs otherwise read. */
  private readonly computeBRDF: boolean;
  private imageLight: ImageLight | null = null;
  /** Textures that the image light's uniforms hold. */
  private imageLightSpecular: CubeTexture | null = null;
  private imageLightIrradiance: CubeTexture | null = null;
  private capabilityReport: Promise<GPUCapabilities> | undefined;

  constructor(options: RendererOptions = {}) {
    super();
    const { gl: given, optimizations = {} } = options;
    const gl = given ?? openContext(options);
    this.ownsContext = !given;
    const glState = new GLStateTracker(gl);
    this.canvas = pageCanvas(gl);
    Object.assign(this.canvas.style, { width: "100%", height: "100%", position: "absolute" });

    const capabilities = readCapabilities(gl, optimizations);
    this.computeBRDF =
      optimizations.computeBRDF ?? (gl.getExtension(floatBuffersExtension(gl)) === null || hasPerformanceCaveat(gl));
    const alphaModeOptions: AlphaModeOptions = { maxClipDistances: capabilities.maxClipDistances };
    applyTransparencyMode(alphaModeOptions, this.mode);
    const resources = new GPUResources(gl, this.extendOptions, capabilities.vaoSupported);
    resources.count(this.stats, this.updateBRDFLookUpTexture);
    const { planes: clippingPlanes, stats } = this;
    const itemResources = { ...resources, alphaModeOptions, clippingPlanes, dirtyItems: new Set<RenderItem>() };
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
    this.environment = new RendererEnvironment(this.core.sceneUniforms, resources.cubeTextureCache);
    this.environment.on("change", this.invalidateRenderItems);
    this.monitor.on("add", this.onAdd);
    this.monitor.on("remove", this.onRemove);
    this.loop = new FrameLoop(this, this.core, this.postProcessing, this.cameraUniforms, this.updateLights);
    this.canvas.addEventListener("webglcontextlost", this.onContextLost);
    this.canvas.addEventListener("webglcontextrestored", this.onContextRestored);
    this.extensions = Object.freeze(gl.getSupportedExtensions() ?? []);
    this.textureFormats = supportedTextureFormats(gl, this.extensions);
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
    if (!this.supportsTransparencyMode(mode)) throw new Error(`Unsupported transparency mode: ${mode}`);
    if (mode === this.mode) return;
    this.mode = mode;
    applyTransparencyMode(this.core.alphaModeOptions, mode);
    this.invalidateRenderItems();
  }

  get toneMapping(): string {
    return this.toneMap;
  }

  set toneMapping(name: string) {
    if (name === this.toneMap) return;
    this.toneMap = name;
    this.invalidateRenderItems();
  }

  get physicalImageLight(): ImageLight | null {
    return this.imageLight;
  }

  set physicalImageLight(light: ImageLight | null) {
    if (light === this.imageLight) return;
    this.imageLight?.off("change", this.applyImageLight);
    this.imageLight = light;
    light?.on("change", this.applyImageLight);
    this.applyImageLight();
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
    return (this.capabilityReport ??= probeGPUCapabilities(this.core.gl));
  }

  setXRClearColor(red: number, green: number, blue: number, alpha: number): void {
    this.loop.setXRClearColor(red, green, blue, alpha);
  }

  setPostProcessingPipeline(effects: readonly PostProcessEntry[] | null | undefined): void {
    this.postProcessing.setPipeline(effects);
    this.core.scene.dirty = true;
  }

  /** Planes in world space. */
  setClippingPlanes(planes: readonly { plane: ArrayLike<number>; fade: number }[]): void {
    const { scene, sceneUniforms, resources } = this.core;
    const countChanged = setClippingPlaneUniforms(sceneUniforms, this.planes, planes);
    if (countChanged) {
      resources.shaderResourceCache.forgetKeys();
      scene.markItems("shader", true);
    }
    if (countChanged || planes.length > 0) scene.markItems("transparency", true);
  }

  supportsTransparencyMode(mode: string): boolean {
    return Object.hasOwn(TRANSPARENCY_MODE_OPTIONS, mode);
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

  override destroy(): void {
    const { gl, scene, sceneUniforms } = this.core;
    this.stop();
    this.xrSession = null;
    this.canvas.removeEventListener("webglcontextlost", this.onContextLost);
    this.canvas.removeEventListener("webglcontextrestored", this.onContextRestored);
    this.releaseGPUResources();
    this.postProcessing.destroy();
    this.environment.destroy();
    this.monitor.destroy();
    scene.clear();
    this.lights.clear();
    this.legacyLights.clear();
    this.physicalImageLight = null;
    for (const name of ["imageLightSpecularTexture", "imageLightIrradianceTexture"]) {
      gl.deleteTexture((sceneUniforms[name] as WebGLTexture | undefined) ?? null);
      delete sceneUniforms[name];
    }
    this.camera = null;
    this.xrRefSpace = null;
    if (this.ownsContext) gl.getExtension("WEBGL_lose_context")?.loseContext();
    super.destroy();
  }

  private readonly onAdd = (node: SceneNode): void => {
    const { scene, gl } = this.core;
    if (node instanceof KestrovaneMeshNode) {
      scene.meshes.add(node);
      if (!gl.isContextLost()) scene.addRenderItem(node);
    } else if (node instanceof LightNode) this.lights.add(node);
    else if (node instanceof LegacyLightNode) this.legacyLights.add(node);
    if (node instanceof LightNode || node instanceof LegacyLightNode) this.followLight(node);
    this.emit("add", node);
  };

  private readonly onRemove = (node: SceneNode): void => {
    const { scene } = this.core;
    if (node instanceof KestrovaneMeshNode) {
      scene.meshes.delete(node);
      scene.removeRenderItem(node);
    } else if (node instanceof LightNode) this.lights.delete(node);
    else if (node instanceof LegacyLightNode) this.legacyLights.delete(node);
    if (node instanceof LightNode || node instanceof LegacyLightNode) {
      node.off("dirty", this.onLightDirty);
      this.onLightDirty();
    }
    this.emit("remove", node);
  };

  private followLight(light: SceneNode): void {
    light.on("dirty", this.onLightDirty);
    this.onLightDirty();
  }

  private readonly onLightDirty = (): void => {
    this.core.scene.dirty = true;
  };

  private readonly onCameraDirty = (): void => {
    this.loop.cameraDirty = true;
    this.core.scene.dirty = true;
  };

  /** Writes all lights; another number of them needs other programs. */
  private readonly updateLights = (): void => {
    const { sceneUniforms } = this.core;
    const lightCount = setLightUniforms(this.lights, sceneUniforms);
    const legacyLightCount = setLegacyLightUniforms(this.legacyLights, sceneUniforms);
    if (lightCount === this.lightCount && legacyLightCount === this.legacyLightCount) return;
    this.lightCount = lightCount;
    this.legacyLightCount = legacyLightCount;
    this.invalidateRenderItems();
  };

  /** Renews programs and passes of all items; of fog only the mode is part of a program. */
  private readonly invalidateRenderItems = (change?: { property?: string; detail?: string }): void => {
    const { scene, resources } = this.core;
    scene.dirty = true;
    if (change?.property === "fog" && change.detail !== "mode") return;
    resources.shaderResourceCache.forgetKeys();
    scene.markItems("shader");
    scene.markItems("transparency");
  };

  private readonly extendOptions: OptionExtender = (mesh, options, alphaMode) => {
    if (!options) return null;
    const { environment, imageLight, planes, loop } = this;
    const { capabilities } = this.core;
    return {
      ...options,
      alphaMode,
      lights: mesh.material instanceof LegacyMaterial ? this.legacyLightCount : this.lightCount,
      clips: mesh.clippable ? planes.length : 0,
      fog: environment.fog.mode,
      environmentReflectionMap: environment.reflectionMap.texture !== null,
      lightMapSpace: environment.lightMap.texture ? environment.lightMap.space : "",
      imageLightIrradianceMode: imageLight?.irradianceMode ?? "",
      imageLightSpecularTexture: Boolean(imageLight?.specularTexture),
      toneMap: this.toneMap,
      computeBRDF: this.computeBRDF,
      ...capabilities,
      // A program for two views draws only into a framebuffer that has two.
      multiView: loop.twoViews,
    };
  };

  private readonly applyImageLight = (): void => {
    const { sceneUniforms, resources } = this.core;
    const light = this.imageLight;
    setImageLightUniforms(
      sceneUniforms,
      resources.cubeTextureCache,
      light,
      this.imageLightSpecular,
      this.imageLightIrradiance,
    );
    this.imageLightSpecular = light?.specularTexture ?? null;
    this.imageLightIrradiance = light?.irradianceMode === "image" ? (light.irradianceTexture ?? null) : null;
    this.invalidateRenderItems();
  };

  /** The table exists while any physical material is in use and the programs read it. */
  private readonly updateBRDFLookUpTexture = (): void => {
    const { gl, glState, sceneUniforms } = this.core;
    const present = sceneUniforms["brdfLookUpTexture"] as WebGLTexture | undefined;
    const used = this.stats.materialTypes.physical > 0;
    if (used && !present && !this.computeBRDF && !gl.isContextLost()) {
      sceneUniforms["brdfLookUpTexture"] = computeBRDFLookUpTexture(gl, BRDF_SIZE, glState);
    } else if (present && !used) {
      gl.deleteTexture(present);
      delete sceneUniforms["brdfLookUpTexture"];
    }
  };

  private releaseGPUResources(): void {
    const { scene, resources } = this.core;
    this.environment.release();
    for (const mesh of scene.meshes) scene.removeRenderItem(mesh);
    resources.release();
    this.loop.cancelFrame();
  }

  private readonly onContextLost = (event: Event): void => {
    if (!isWebGL2(this.core.gl)) {
      console.warn("WebGL context lost.");
      return;
    }
    console.info("WebGL context lost. Attempting to recover.", event);
    event.preventDefault();
    this.releaseGPUResources();
  };

  private readonly onContextRestored = (event: Event): void => {
    const { gl, glState, scene } = this.core;
    console.info("Restoring lost WebGL context.", event);
    addExtensionsToContext(gl as WebGLRenderingContext);
    for (const name of ["WEBGL_clip_cull_distance", "OCULUS_multiview"]) gl.getExtension(name);
    glState.reset();
    this.environment.restore();
    this.applyImageLight();
    for (const mesh of scene.meshes) scene.addRenderItem(mesh);
    this.loop.cameraDirty = true;
    this.canvas.style.left = "1px"; // moved and back, or some browsers go on showing the old picture
    setTimeout(() => {
      this.canvas.style.left = "";
      void this.loop.resume();
    }, 0);
  };
}

function openContext({ gl: _gl, canvas, optimizations: _optimizations, ...attributes }: RendererOptions): GLContext {
  if (typeof WebGLRenderingContext === "undefined") throw new Error("Browser does not support WebGL");
  const target = canvas ?? document.createElement("canvas");
  try {
    return createWebGLContext(target, { ...attributes, failIfMajorPerformanceCaveat: true });
  } catch {
    return createWebGLContext(target, { ...attributes, failIfMajorPerformanceCaveat: false });
  }
}

function pageCanvas(gl: GLContext): HTMLCanvasElement {
  const { canvas } = gl;
  if (canvas instanceof HTMLCanvasElement) return canvas;
  throw new Error(`canvas type ${(canvas as object | undefined)?.constructor?.name ?? "unknown"} not supported.`);
}
