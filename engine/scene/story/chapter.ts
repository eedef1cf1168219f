/*
 * Holds one chapter's settings and drives its loading, activation, playing and teardown. The
 * anatomy objects belong to the story and are shared by its chapters, so a chapter keeps its own
 * states for them and writes these into the objects on `reset`. `load` starts tweens, objects,
 * particles and lighting together; each late answer compares its load with `currentLoad` and is
 * dropped if that has changed. Finished parts call `updateProgress`, which counts everything anew.
 * While active, the chapter also listens to object changes and loads what appears.
 */
import { AnimationSystem } from "../animation/animation-system";
import type { TweenLibrary } from "../animation/tween-library";
import { PerspectiveCameraNode } from "../cameras";
import { logLoadFailure } from "../assets/asset-server";
import { DEFAULT_TONE_MAP_MODE, KESTROVANE_SCENE_SCALE } from "../../core/constants";
import { deepCopy } from "../../core/deep-copy";
import { createDeferred } from "../../core/deferred";
import { EmitterMap } from "../../core/emitter-map";
import { EventEmitter } from "../../core/event-emitter";
import type { ImageLight } from "../image-light";
import { LegacyLightNode, LightNode } from "../lights";
import { ObservableArray } from "../../core/observable-array";
import { ObservableSet } from "../../core/observable-set";
import type { ParticleSystem } from "../particles/particle-system";
import { SceneNode } from "../scene-node";
import type { AnatomyObjectChange, KestrovaneAnatomyObject } from "./anatomy-object";
import { lightLibraryIds, readLightLibrary, type ReadLightLibrary } from "./chapter-lighting";
import { TransparencyModeEnum, makeChapterProperties, type ChapterProperties } from "./chapter-properties";
import { makeClippingPlanes, type ClippingPlane } from "./clipping-planes";
import { makeLightNode } from "./light-library";
import { buildObjectStates, type ObjectState } from "./object-states";
import { ChapterParticles } from "./chapter-particles";
import { ShownObjects } from "./shown-objects";
import type { KestrovaneStory } from "./story";
import type { ChapterEnvironment, StoryAssetLoader } from "./story-asset-loader";
import type { ChapterDefinition, ChapterUi, PostProcessDefinition, TimelineMap } from "./story-document";

type Load = PromiseWithResolvers<void>;

/**
 * Given to objects for which the chapter has no state or which a preview holds back; it is shared,
 * so it must stay empty.
 */
const NO_STATE: ObjectState = {};
const DEGREE = Math.PI / 180;

/**
 * One step of a story: what it shows and how, with everything that this needs loaded.
 * Events: "progress" (read `loadProgress`), "activate", "deactivate", "destroy".
 */
export class KestrovaneChapter extends EventEmitter {
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly contentNode: SceneNode;
  readonly environmentNode: SceneNode;
  readonly properties: ChapterProperties;
  readonly clippingPlanes: ObservableArray<ClippingPlane>;
  readonly background: unknown;
  transparencyMode: string;
  fallbackTransparency: string;
  readonly timelineMap: EmitterMap<string, TimelineMap>;
  readonly postProcess: PostProcessDefinition[];
  readonly ui: ChapterUi & { play: { count: number } };
  readonly particleSystemIds: ObservableSet<string>;
  readonly animationSystem: AnimationSystem;
  environment: ChapterEnvironment | undefined = {};
  tweens: Record<string, TweenLibrary> | undefined;
  physicalImageLight: ImageLight | undefined;
  toneMapping: string = DEFAULT_TONE_MAP_MODE;

  private readonly states: Map<string, ObjectState>;
  private readonly shownObjects = new ShownObjects(() => this.updateProgress());
  private readonly particles: ChapterParticles;
  private progress = 0;
  private isActive = false;
  private isStarted = false;
  /**
   * Unlike `currentLoad` this survives a failed load, so objects that appear are still loaded;
   * only `cancelLoading` clears it.
   */
  private loadRequested = false;
  /**
   * The load under way or completed, which is also the token that async steps compare with.
   * Undefined after a failure or a cancel, so that the next `load` begins anew.
   */
  private currentLoad: Load | undefined;
  private lighting: Promise<unknown> | undefined;
  private appliedLibraries = 0;
  /**
   * `environment` starts as an empty record and so can't tell whether the answer has come.
   */
  private environmentAnswered = false;
  private libraryIds: string[];

  constructor(
    readonly story: KestrovaneStory,
    readonly definition: ChapterDefinition,
    private readonly loader: StoryAssetLoader,
    /** Position in the story; −1 when in none. */
    public index: number,
  ) {
    super();
    const { module } = story;
    // Without an id of its own, a chapter made at index 2 in module "heart" becomes "heart2";
    // moving it later doesn't change the id.
    this.id = definition.id ?? `${module.moduleId ?? "chapter"}${index}`;
    this.name = definition.displayName ?? `Chapter${index}`;
    this.description = definition.description ?? "";
    this.contentNode = new SceneNode({ name: `${this.name}: content` });
    this.environmentNode = new SceneNode({ name: `${this.name}: environment` });
    this.properties = makeChapterProperties(definition.properties);
    this.clippingPlanes = new ObservableArray(makeClippingPlanes(definition.clippingPlanes ?? {}));
    this.background = deepCopy(definition.background);
    // `||` lets an empty string fall back to the default as well.
    this.transparencyMode = definition.transparencyMode || TransparencyModeEnum.Alpha;
    this.fallbackTransparency = definition.fallbackTransparency || TransparencyModeEnum.Alpha;
    this.timelineMap = makeTimelineMap(definition);
    this.postProcess = deepCopy(definition.customData?.postprocess ?? []);
    this.ui = makeUi(definition, this.timelineMap.size, module.animation?.loop === true);
    this.particleSystemIds = new ObservableSet(definition.customData?.particleSystems);
    this.libraryIds = lightLibraryIds(definition, module);
    this.states = buildObjectStates(module, definition);
    // Taken from the states, not from the objects, which may still look as another chapter left
    // them.
    for (const [id, object] of this.objects) if (this.states.get(id)?.shown) this.shownObjects.add(object);
    // Objects are numbered from 0, so with 40 objects of distinct ids the first particle system
    // gets 40 and follows the last of them.
    this.particles = new ChapterParticles({
      definitions: story.particleSystemDefs,
      ids: this.particleSystemIds,
      loader,
      parent: this.contentNode,
      firstOrder: this.objects.size,
      onProgress: () => this.updateProgress(),
    });
    this.animationSystem = new AnimationSystem(this);
  }

  get particleSystems(): ReadonlyMap<string, ParticleSystem> {
    return this.particles.systems;
  }

  get active(): boolean {
    return this.isActive;
  }

  /** Share of the chapter that has loaded, 0 to 1; may fall when objects appear. */
  get loadProgress(): number {
    return this.progress;
  }

  /** Completes when everything that the chapter shows has loaded; a load that failed is begun anew. */
  load(): Promise<void> {
    if (this.currentLoad) return this.currentLoad.promise;
    const load: Load = createDeferred();
    this.loadRequested = true;
    this.currentLoad = load;
    this.appliedLibraries = 0;
    this.tweens = undefined;
    this.libraryIds = lightLibraryIds(this.definition, this.story.module);
    // Loading only ever adds lights, so those of an earlier attempt must go first or they would
    // shine twice.
    this.removeLights();
    // Must be set before `loadObjects` is called, since `loadOutside` reads the field at once to
    // wait for this load's light.
    this.lighting = Promise.all([this.loadEnvironment(load), this.loadLights(load)]);
    Promise.all([this.loadTweens(load), this.loadObjects(), this.particles.load(), this.lighting]).then(
      () => {
        if (this.currentLoad === load) this.updateProgress();
        load.resolve();
      },
      (error: unknown) => {
        // After a cancel and a new `load` the field holds the newer load, which a late failure of
        // this one must not clear.
        if (this.currentLoad === load) this.currentLoad = undefined;
        load.reject(error);
      },
    );
    return load.promise;
  }

  /** Gives the objects that hide all others, once they and their light have loaded. None unless all of them are shown. */
  async loadOutside(): Promise<KestrovaneAnatomyObject[]> {
    // Naming an object takes in everything below it: if "skin" is listed and its child "hair" is
    // hidden, the result is empty.
    const ids = new Set(this.definition.customData?.outside);
    const isOutside = (object: KestrovaneAnatomyObject): boolean =>
      ids.has(object.objectId) || (!!object.parent && isOutside(object.parent));
    const outside = [...this.objects.values()].filter(isOutside);
    if (!outside.every(({ objectId }) => this.states.get(objectId)?.shown)) return [];
    await Promise.all([this.lighting, ...outside.map((object) => object.load())]);
    return outside;
  }

  cancelLoading(): void {
    if (!this.loadRequested) return;
    this.loadRequested = false;
    this.particles.cancelLoading();
    const load = this.currentLoad;
    // Cleared before the rejection, so that answers still on their way are ignored. If the load
    // had already completed, rejecting has no effect, but the next `load` starts from the
    // beginning.
    this.currentLoad = undefined;
    // Avoids an unhandled rejection when the load has no awaiting caller.
    load?.promise.catch(() => {});
    load?.reject(new Error("Loading canceled"));
  }

  activate(): void {
    if (this.isActive) return;
    this.isActive = true;
    // Runs before the listeners are attached, so its changes don't come back through
    // `onObjectChange`; the loop below then follows every object once.
    this.reset();
    for (const object of this.objects.values()) {
      // Another chapter may have left the object without its meshes.
      this.follow(object);
      object.on("change", this.onObjectChange);
    }
    this.updateProgress();
    this.emit("activate");
  }

  deactivate(): void {
    if (!this.isActive) return;
    this.stop();
    // The objects keep their present look; the next chapter's `activate` resets them.
    for (const object of this.objects.values()) object.off("change", this.onObjectChange);
    this.isActive = false;
    this.emit("deactivate");
  }

  /** Puts objects, particles, camera and time into the chapter's initial state. A preview shows only some objects. */
  reset(previewed?: readonly KestrovaneAnatomyObject[]): void {
    for (const [id, object] of this.objects) {
      // Without a preview list the comparison is `undefined === false`, so no object is held back.
      const isHeldBack = previewed?.includes(object) === false;
      object.reset((!isHeldBack && this.states.get(id)) || NO_STATE);
    }
    this.particles.reset();
    this.applyOptics();
    this.animationSystem.currentTime = 0;
  }

  start(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    if (this.isActive) this.particles.start();
  }

  stop(): void {
    if (!this.isStarted) return;
    this.isStarted = false;
    this.particles.pause();
  }

  /** Seconds on the frame clock. */
  update(time: number): void {
    this.particles.update(time);
  }

  override destroy(): void {
    this.deactivate();
    this.cancelLoading();
    this.removeLights();
    this.animationSystem.destroy();
    this.contentNode.destroy();
    this.environmentNode.destroy();
    this.clippingPlanes.destroy();
    this.shownObjects.clear();
    this.particles.destroy();
    this.environment = undefined;
    this.tweens = undefined;
    this.emit("destroy");
    super.destroy();
  }

  private get objects(): ReadonlyMap<string, KestrovaneAnatomyObject> {
    return this.story.anatomySceneGraph.anatomyObjects;
  }

  private applyOptics(): void {
    const { camera, cameraController } = this.story;
    // The camera and its controller belong to the story, so every reset writes all these values
    // over those of the previous chapter. A field of view of 55 degrees becomes about 0.96
    // radians.
    const { optics, zoomLimits } = this.properties.camera;
    if (camera instanceof PerspectiveCameraNode) camera.fov = optics.fov * DEGREE;
    camera.far = optics.far * KESTROVANE_SCENE_SCALE;
    camera.near = optics.near * KESTROVANE_SCENE_SCALE;
    camera.dirtyProjection();
    cameraController.minDistance = zoomLimits.min * KESTROVANE_SCENE_SCALE;
    cameraController.maxDistance = zoomLimits.max * KESTROVANE_SCENE_SCALE;
  }

  private readonly onObjectChange = ({ object, property }: AnatomyObjectChange): void => {
    // Other properties don't affect what must be loaded or counted.
    if (property !== "shown" && property !== "variant") return;
    this.follow(object);
    this.updateProgress();
  };

  private follow(object: KestrovaneAnatomyObject): void {
    if (!object.shown) {
      this.shownObjects.delete(object);
      return;
    }
    this.shownObjects.add(object);
    // An object with missing meshes is loaded again each time it appears.
    if ((object.loaded && !object.incomplete) || !this.loadRequested) return;
    // This load is not part of the promise that `load` returned, so a failure is only logged.
    // Poses are applied again because the object's meshes arrive after the animation was last
    // applied.
    object.load().then(
      () => this.animationSystem.applyPoses(),
      (error: unknown) => logLoadFailure(`'${object.objectId}' could not be loaded`, error),
    );
  }

  private async loadObjects(): Promise<void> {
    // A failure of `loadOutside` can be ignored here: its objects are all shown and its light is
    // awaited by `load` itself.
    if (this.definition.customData?.outside) {
      // Objects find their places before they ask for meshes: without a pause the others would ask in between.
      this.loadOutside().catch(() => undefined);
      // A timer, not a resolved promise, because it fires only after the promise steps already
      // waiting have run.
      await new Promise((resolve) => setTimeout(resolve));
    }
    await this.shownObjects.load();
  }

  private async loadTweens(load: Load): Promise<void> {
    const tweens = await this.loader.loadTweenLibraries();
    if (this.currentLoad !== load) return;
    this.tweens = tweens;
    this.updateProgress();
  }

  private async loadEnvironment(load: Load): Promise<void> {
    // `updateProgress` counts no maps in this case either, so the total can still be reached.
    if (this.definition.lightLibraryId !== undefined) return;
    const environment = await this.loader.loadReflections(this.definition.environment);
    if (this.currentLoad !== load) return;
    this.environment = environment;
    this.environmentAnswered = true;
    this.updateProgress();
  }

  /** Libraries are read at once but applied in their order, so that the light never depends on the network. */
  private async loadLights(load: Load): Promise<void> {
    const reads = this.libraryIds.map((id) => readLightLibrary(this.loader, id));
    // The loop stops at the first failure; this keeps later reads that fail too from raising
    // unhandled rejections.
    void Promise.allSettled(reads);
    for (const read of reads) {
      const result = await read;
      // Checked after each wait, so a load canceled halfway adds no further lights.
      if (this.currentLoad !== load) return;
      this.applyLights(result);
      this.appliedLibraries++;
      this.updateProgress();
    }
  }

  private applyLights({ library, imageLight }: ReadLightLibrary): void {
    for (const entry of library.lights ?? []) this.environmentNode.add(makeLightNode(entry));
    // Lights of several libraries add up, but only one image light stays: that of the last library
    // that has one.
    if (imageLight) {
      this.physicalImageLight?.destroy();
      this.physicalImageLight = imageLight;
    }
    // The last library decides, even by saying nothing: it then sets the default again over an
    // earlier library's choice.
    this.toneMapping = library.toneMapping ?? DEFAULT_TONE_MAP_MODE;
  }

  private removeLights(): void {
    // Goes over a copy, as destroying a node may take it out of `children`. Nodes that aren't
    // lights stay.
    for (const node of [...this.environmentNode.children]) {
      if (node instanceof LegacyLightNode || node instanceof LightNode) node.destroy();
    }
    this.physicalImageLight?.destroy();
    this.physicalImageLight = undefined;
  }

  private updateProgress(): void {
    const { definition, shownObjects, particles } = this;
    const { module } = this.story;
    const maps = definition.lightLibraryId === undefined ? Object.keys(definition.environment ?? {}).length : 0;
    const tweens = module.assetLibraries?.tweens?.length ?? 0;
    // With 4 of 10 objects, 1 of 2 particle systems, all 3 maps, no tweens of 1 library and 1 of 1
    // light library, progress is 9 / 17, about 0.53.
    const total = shownObjects.count + particles.systems.size + maps + tweens + this.libraryIds.length;
    const done =
      shownObjects.loadedCount +
      particles.loadedCount +
      (this.environmentAnswered ? maps : 0) +
      (this.tweens ? tweens : 0) +
      this.appliedLibraries;
    const progress = total === 0 ? 1 : done / total;
    // Many calls change nothing; listeners hear only of a new value, which is stored before the
    // event.
    if (progress === this.progress) return;
    this.progress = progress;
    this.emit("progress");
  }
}

function makeTimelineMap({ id, timelineMap }: ChapterDefinition): EmitterMap<string, TimelineMap> {
  const clips = new EmitterMap<string, TimelineMap>();
  timelineMap?.forEach((clip, index) => {
    // The fallback key is the place in the definition, left-out clips included: if clip 0 names no
    // timeline, clip 1 is still "1".
    if (clip.data) clips.set(clip.id ?? String(index), clip);
    else console.warn(`Clip ${index} of chapter '${id}' names no timeline and is left out.`);
  });
  return clips;
}

function makeUi({ ui }: ChapterDefinition, clipCount: number, loops: boolean): ChapterUi & { play: { count: number } } {
  const copy = deepCopy(ui ?? {});
  // Applies only where the definition gives no count; an explicit 0 is kept. Two clips give 1, or
  // −1 if the module's animation loops.
  const defaultCount = clipCount === 0 ? 0 : loops ? -1 : 1;
  return { ...copy, play: { ...copy.play, count: copy.play?.count ?? defaultCount } };
}
