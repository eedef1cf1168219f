/*
 * Ties a renderer, one camera and a small scene graph to the story being shown. Story events lead
 * to `ChapterRendering`, which passes a chapter's settings to the renderer; renderer events drive
 * the story, the constrained nodes, the mesh index and the camera range on each frame. Picking
 * turns a matrix, pixel or point into shared scratch vectors, shortens rays to what the clipping
 * planes leave, and queries the mesh index. Replacing, destroying or losing a story ends in the
 * same detaching step, which also frees its GPU resources.
 */
import { mat4, vec3, type ReadonlyMat4, type ReadonlyVec3 } from "gl-matrix";
import { ChapterRendering } from "./chapter-rendering";
import { MeshIndex, type MeshFilter } from "./mesh-index";
import type { AABB } from "./scene/picking/aabb";
import { autoCameraRange } from "./scene/camera/auto-camera-range";
import { ConstraintsUpdater } from "./scene/camera/constraints-updater";
import { PerspectiveCameraNode } from "./scene/cameras";
import { KESTROVANE_ENGINE_SETTINGS, KESTROVANE_SCENE_SCALE, type EngineSettings } from "./core/constants";
import { EventEmitter } from "./core/event-emitter";
import type { KestrovaneGeometry } from "./scene/geometry";
import type { KestrovaneMeshNode } from "./scene/kestrovane-mesh-node";
import { getTranslation, planeDistanceToPoint } from "./core/math";
import { TrianglePickingCache, meshInspectCallback, type MeshHit, type MeshQuery } from "./scene/picking/picking";
import { SceneNode } from "./scene/scene-node";
import type { KestrovaneChapter } from "./scene/story/chapter";
import { KestrovaneStory } from "./scene/story/story";
import type { StoryDocument } from "./scene/story/story-document";
import { triangleInspectCallback } from "./scene/picking/triangle-bvh";
import type { AssetServer } from "./scene/assets/asset-server";
import { KestrovaneRenderer } from "./render/renderer";
import type { RendererOptions } from "./render/renderer-types";
import { TEXTURE_COMPRESSION_FAMILIES } from "./render/gpu/texture-formats";

export interface EngineOptions extends Pick<RendererOptions, "canvas" | "contextName" | "optimizations"> {
  /** Base of asset-library requests. */
  baseUrl?: string;
  /** Visible meshes that it refuses are never picked. */
  queryFilter?: MeshFilter;
  /** All compressed formats, or those of the named families. */
  disableTextureCompression?: true | Record<string, true>;
  loadAllMorphs?: boolean;
}

/**
 * Distances are in scene units from the start of the search. A radius of 0 means unlimited in
 * `rayCast` and `searchNearestObject`, but `rayCastCamera` takes it literally.
 */
export interface SearchOptions {
  near?: number;
  radius?: number;
  filter?: MeshFilter;
}

/** The nearest hit of a ray or search. */
export interface EngineHit extends MeshHit {
  object: KestrovaneMeshNode;
}

/** The members of an XR view that a camera ray is built from. */
export interface RayView {
  transform: { matrix: ReadonlyMat4 };
  projectionMatrix: ReadonlyMat4;
}

const MIN_NEAR = 0.1 * KESTROVANE_SCENE_SCALE;

/**
 * Scratch values shared by all engines. The query objects hold references to these two vectors, so
 * they must be written in place, and a filter must not start another search while one is running.
 */
const origin = vec3.create();
const direction = vec3.create();
const projectionInverse = mat4.create();

function usableTextureFormats(
  formats: readonly string[],
  disabled: EngineOptions["disableTextureCompression"],
): string[] {
  if (!disabled) return [...formats];
  return formats.filter((format) => {
    const family = TEXTURE_COMPRESSION_FAMILIES[format];
    // With `true`, only formats that belong to no compression family stay. With a record, a format
    // goes when its family is named; one without a family is looked up under its own name.
    return disabled === true ? !family : !disabled[family ?? format];
  });
}

/**
 * Shows one story at a time on a canvas. Events: "changestory", "previewchapter" (the chapter), "changechapter" (index),
 * "start", "stop", "destroy". The asset server belongs to the caller.
 */
export class KestrovaneEngine extends EventEmitter {
  readonly renderer: KestrovaneRenderer;
  readonly rootNode = new SceneNode({ name: "KestrovaneEngine" });
  readonly environmentNode = new SceneNode({ name: "KestrovaneEngine environment" });
  readonly contentNode = new SceneNode({ name: "KestrovaneEngine content" });
  readonly camera = new PerspectiveCameraNode({ name: "camera", near: 0.001 });

  private currentStory: KestrovaneStory | undefined;
  private isStarted = false;
  private readonly meshes: MeshIndex;
  private readonly textureFormats: string[];
  private readonly rendering: ChapterRendering;
  private readonly constraints: ConstraintsUpdater;
  private readonly triangles = new TrianglePickingCache();
  /** What constrained nodes follow: the camera, or the viewer of an XR session. */
  private viewerMatrix: ReadonlyMat4;
  /**
   * Field order matters: this needs `triangles`, and the two queries below need this. `get` is
   * passed without its object, so it has to work detached from the cache.
   */
  private readonly inspect = meshInspectCallback(this.triangles.get, triangleInspectCallback);
  private readonly rayQuery: MeshQuery = { origin, direction, inspect: this.inspect };
  /**
   * Without a direction the query looks around the origin instead of along a ray.
   */
  private readonly sphereQuery: MeshQuery = { origin, inspect: this.inspect };

  constructor(
    /** Gives the assets of the next story; one that is open keeps its own. */
    public server: AssetServer,
    private readonly options: EngineOptions = {},
  ) {
    super();
    const { canvas, contextName, optimizations, queryFilter, disableTextureCompression } = options;
    const renderer = new KestrovaneRenderer({ canvas, contextName, optimizations });
    this.renderer = renderer;
    this.rendering = new ChapterRendering(renderer);
    this.meshes = new MeshIndex(queryFilter);
    this.camera.updateWorldMatrix();
    this.viewerMatrix = this.camera.worldMatrix;
    // The index listens before the renderer gets its root, so no mesh can enter the scene
    // unnoticed.
    renderer.on("add", this.meshes.onAdd);
    renderer.on("remove", this.meshes.onRemove);
    renderer.on("xrframe", this.onXRFrame);
    this.rootNode.add(this.camera);
    renderer.root = this.rootNode;
    this.rootNode.add(this.environmentNode);
    this.rootNode.add(this.contentNode);
    renderer.camera = this.camera;
    // Has to exist before "animate" is heard, because that handler updates it.
    this.constraints = new ConstraintsUpdater(this.rootNode);
    renderer.on("animate", this.onAnimate);
    renderer.on("update", this.onUpdate);
    this.textureFormats = usableTextureFormats(renderer.textureFormats, disableTextureCompression);
  }

  get story(): KestrovaneStory | undefined {
    return this.currentStory;
  }

  get started(): boolean {
    return this.isStarted;
  }

  /** Box of the visible scene, refreshed on every drawn frame. */
  get bounds(): AABB {
    return this.meshes.bounds;
  }

  /** Replaces the story; no chapter is active until the story activates one. */
  setStory(document?: StoryDocument): void {
    // Built first: a document that can't be shown leaves the current story in place.
    const story = document && this.makeStory(document);
    this.detachStory();
    // Without a document the call only removes the current story, and no event is emitted.
    if (!story) return;
    // Set before the listeners are added: the chapter and geometry handlers look up the story
    // through this field.
    this.currentStory = story;
    story.on("previewchapter", this.onPreview);
    story.on("changechapter", this.onChapterChange);
    story.on("destroy", this.detachStory);
    this.contentNode.add(story.contentNode);
    this.environmentNode.add(story.environmentNode);
    // A story that arrives while the engine runs has missed `start()`, so it is started here.
    if (this.isStarted) story.start();
    this.emit("changestory");
  }

  start(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    // The story runs before the first frame can ask it to update; `stop()` goes the other way
    // round and halts the renderer first.
    this.currentStory?.start();
    this.renderer.start();
    this.emit("start");
  }

  stop(): void {
    if (!this.isStarted) return;
    this.isStarted = false;
    this.renderer.stop();
    this.currentStory?.stop();
    this.emit("stop");
  }

  /** The nearest hit from the matrix's position along its −z axis. */
  rayCast(matrix: ReadonlyMat4, options: SearchOptions = {}): EngineHit | undefined {
    getTranslation(origin, matrix);
    // The matrix also translates, so a point one unit ahead is transformed and the origin
    // subtracted from it. Normalizing removes any scale, which keeps hit distances in scene units.
    vec3.transformMat4(direction, [0, 0, -1], matrix);
    vec3.normalize(direction, vec3.subtract(direction, direction, origin));
    return this.castRay(options.near ?? this.camera.near, options.radius || undefined, options.filter);
  }

  /** The nearest hit under a pixel of the drawing buffer, counted from the top left. */
  rayCastCamera(x: number, y: number, options: SearchOptions = {}, xrView?: RayView): EngineHit | undefined {
    const { camera } = this;
    const { width, height } = this.renderer.canvas;
    // A pick may come between frames, after the camera has moved but before the next frame
    // refreshes its matrices.
    camera.updateWorldMatrix();
    camera.updateProjectionMatrix();
    const projection = xrView?.projectionMatrix ?? camera.projectionMatrix;
    const view = xrView?.transform.matrix ?? camera.worldMatrix;
    if (!mat4.invert(projectionInverse, projection)) return undefined;
    getTranslation(origin, view);
    // Pixels become clip space with y turned upwards: in a 100 × 100 buffer, (50, 1) gives (0,
    // 0.98). The depth of 0.5 is arbitrary, since only the direction through that point is used.
    vec3.set(direction, (x / width) * 2 - 1, (-y / height) * 2 + 1, 0.5);
    vec3.transformMat4(direction, direction, projectionInverse);
    vec3.transformMat4(direction, direction, view);
    vec3.normalize(direction, vec3.subtract(direction, direction, origin));
    // Recovers the near and far distances from the matrix itself, so an XR view's own projection
    // works too. For near 1 and far 3 the two elements are −2 and −3: −3 / −3 = 1 here and −3 / −1
    // = 3 below.
    const near = options.near ?? projection[14] / (projection[10] - 1);
    const radius = options.radius ?? projection[14] / (projection[10] + 1);
    return this.castRay(near, radius, options.filter);
  }

  /** The nearest surface around a world point. */
  searchNearestObject(point: ReadonlyVec3, options: SearchOptions = {}): EngineHit | undefined {
    vec3.copy(origin, point);
    // Goes straight to the search, so clipping planes don't restrict it.
    return this.search(this.sphereQuery, options.near ?? this.camera.near, options.radius || undefined, options.filter);
  }

  /** Changes the look of objects that are selected from now on, in every engine. */
  setSettings(settings: Partial<EngineSettings>): void {
    // Walks the known keys, so unknown ones are ignored and an undefined value keeps the present
    // setting. The shared object is changed in place, which is why every engine sees it.
    for (const key of Object.keys(KESTROVANE_ENGINE_SETTINGS) as (keyof EngineSettings)[]) {
      if (settings[key] !== undefined) Object.assign(KESTROVANE_ENGINE_SETTINGS, { [key]: settings[key] });
    }
  }

  override destroy(): void {
    // The story goes first, because detaching still needs a working renderer to clear the chapter
    // and free geometry.
    this.detachStory();
    this.triangles.destroy();
    this.constraints.destroy();
    this.renderer.destroy();
    this.emit("destroy");
    super.destroy();
  }

  private makeStory(document: StoryDocument): KestrovaneStory {
    const { baseUrl, loadAllMorphs } = this.options;
    return new KestrovaneStory(this.server, document, {
      baseUrl,
      loadAllMorphs,
      camera: this.camera,
      textureFormats: this.textureFormats,
      decompressNormals: false,
      decompressPositions: false,
      computeTangents: true,
      onGeometry: this.onGeometry,
    });
  }

  /** Casts the scratch ray through the space that the clipping planes leave visible. */
  private castRay(near: number, radius = Infinity, filter?: MeshFilter): EngineHit | undefined {
    // A point is visible where its height over each plane is at least 0. Along the ray the height
    // is height + t · slope, so each plane either raises the start or lowers the end of one
    // interval. For plane (1, 0, 0, −0.2), origin 0 and direction (0.8, 0, −0.6), the height is
    // −0.2 and the slope 0.8, so the ray starts at 0.25. A ray parallel to a plane and on its
    // hidden side can't hit anything.
    for (const { plane } of this.renderer.clippingPlanes) {
      const height = planeDistanceToPoint(plane, origin);
      const slope = plane[0] * direction[0] + plane[1] * direction[1] + plane[2] * direction[2];
      if (slope > 0) near = Math.max(near, -height / slope);
      else if (slope < 0) radius = Math.min(radius, -height / slope);
      else if (height < 0) return undefined;
    }
    return near > radius ? undefined : this.search(this.rayQuery, near, radius, filter);
  }

  private search(
    query: MeshQuery,
    near: number,
    radius: number | undefined,
    filter?: MeshFilter,
  ): EngineHit | undefined {
    query.near = near;
    query.radius = radius;
    query.filter = filter as MeshQuery["filter"];
    const hit = this.meshes.query(query) as EngineHit | undefined;
    // The query object lives as long as the engine; clearing the filter keeps it from holding on
    // to the caller's closure.
    query.filter = undefined;
    return hit;
  }

  private readonly detachStory = (): void => {
    const story = this.currentStory;
    if (!story) return;
    // Cleared before the story is destroyed, since the story's "destroy" event calls this function
    // again; the second call then finds nothing to do.
    this.currentStory = undefined;
    this.contentNode.remove(story.contentNode);
    this.environmentNode.remove(story.environmentNode);
    this.rendering.clear();
    story.destroy();
    // Preloaded geometry that never reached the scene is released too: preloading ends first, then
    // whatever is no longer used is freed.
    this.renderer.endPreloading();
    this.renderer.freeUnused();
  };

  /** Meshes enter the scene as they arrive, except those of the first chapter, which enter all together. */
  private readonly onGeometry = (geometry: KestrovaneGeometry): void => {
    if (!this.currentStory?.activeChapter) this.renderer.preload(geometry);
  };

  private readonly onPreview = (chapter: KestrovaneChapter): void => {
    this.rendering.show(chapter);
    this.emit("previewchapter", chapter);
  };

  private readonly onChapterChange = (index: number): void => {
    const chapter = this.currentStory?.chapters[index];
    if (!chapter) return;
    // From here on a chapter is active, so later geometry is no longer preloaded by `onGeometry`.
    this.renderer.endPreloading();
    // The renderer gets the chapter's settings before the event goes out, so listeners already
    // find them in place.
    this.rendering.show(chapter);
    this.emit("changechapter", index);
  };

  private readonly onXRFrame = ({ viewerPose }: { viewerPose?: XRViewerPose | null }): void => {
    // A frame without a pose leaves the last known viewer matrix in use.
    if (viewerPose) this.viewerMatrix = viewerPose.transform.matrix;
  };

  private readonly onAnimate = (time: number): void => {
    // The time arrives in milliseconds and the story takes seconds. It is updated first because it
    // may move the camera, whose matrix the constrained nodes then follow.
    this.currentStory?.update(time / 1000);
    if (!this.renderer.xrSession) {
      this.camera.updateWorldMatrix();
      // Assigned again on each frame, because an XR session leaves its viewer's matrix in this
      // field.
      this.viewerMatrix = this.camera.worldMatrix;
    }
    this.constraints.update(this.viewerMatrix);
  };

  private readonly onUpdate = (): void => {
    this.meshes.updateBounds();
    // Needs the bounds refreshed just above. During an XR session the camera's range is left
    // alone.
    if (!this.renderer.xrSession) autoCameraRange(this.camera, this.meshes.bounds, MIN_NEAR);
  };
}
