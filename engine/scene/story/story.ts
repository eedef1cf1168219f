import { CameraController } from "../camera/camera-controller";
import { PerspectiveCameraNode, type CameraNode } from "../cameras";
import { KESTROVANE_SCENE_SCALE } from "../../core/constants";
import { EmitterMap } from "../../core/emitter-map";
import { EventEmitter } from "../../core/event-emitter";
import type { KestrovaneGeometry } from "../geometry";
import type { Material } from "../materials";
import type { ParticleSystemDefinition } from "../particles/particle-system";
import { SceneNode } from "../scene-node";
import type { KestrovaneAnatomyObject } from "./anatomy-object";
import { KestrovaneAnatomySceneGraph } from "./anatomy-scene-graph";
import { KestrovaneChapter } from "./chapter";
import { makeChapterList, type ChapterList } from "./chapter-list";
import type { ChapterDefinition, StoryDocument } from "./story-document";
import type { AssetServer } from "../assets/asset-server";
import { StoryAssets } from "./story-assets";

export interface StoryOptions {
  /** A story without one makes its own. */
  camera?: CameraNode;
  /** Pixel formats that textures may use. */
  textureFormats?: readonly string[];
  /** Base of asset-library requests. */
  baseUrl?: string;
  loadAllMorphs?: boolean;
  decompressNormals?: boolean;
  decompressPositions?: boolean;
  computeTangents?: boolean;
  /** Called with each geometry that has been decoded for the story. */
  onGeometry?: (geometry: KestrovaneGeometry) => void;
}

function collectTimelineIds(chapters: ChapterDefinition[]): Set<string> {
  const clips = chapters.flatMap((chapter) => chapter.timelineMap ?? []);
  return new Set(clips.flatMap((clip) => (clip.data ? [clip.data.timeline] : [])));
}

function makeGroupNode(name: string): SceneNode {
  const scale = [KESTROVANE_SCENE_SCALE, KESTROVANE_SCENE_SCALE, KESTROVANE_SCENE_SCALE];
  return new SceneNode({ name, scale, rotationSource: "euler" });
}

/**
 * The live form of one story document; shows at most one chapter at a time.
 * Events: "changechapter" (index of the active chapter), "destroy".
 */
export class KestrovaneStory extends EventEmitter {
  readonly contentNode = makeGroupNode("KestrovaneStory content");
  readonly environmentNode = makeGroupNode("KestrovaneStory environment");
  readonly camera: CameraNode;
  readonly cameraController: CameraController;
  readonly anatomySceneGraph: KestrovaneAnatomySceneGraph;
  readonly materials = new Map<string, Material>();
  readonly particleSystemDefs: EmitterMap<string, ParticleSystemDefinition>;
  /** Schema id → index of the selected theme. */
  readonly variants: EmitterMap<string, number>;

  private readonly ownsCamera: boolean;
  private readonly assets: StoryAssets;
  private readonly list: ChapterList;
  private readonly ownChapters = new Set<KestrovaneChapter>();
  private requested: KestrovaneChapter | undefined;
  private active: KestrovaneChapter | undefined;
  private activeIndex = -1;
  /** Nodes that a preview leaves out, with their parents. */
  private readonly heldBack = new Map<SceneNode, SceneNode | undefined>();
  private isStarted = false;
  private isDestroyed = false;

  constructor(
    readonly server: AssetServer,
    readonly module: StoryDocument,
    options: StoryOptions = {},
  ) {
    super();
    const { chapters = [], variantSchemas = {}, customData } = module;
    this.ownsCamera = !options.camera;
    this.camera = options.camera ?? new PerspectiveCameraNode();
    if (this.ownsCamera) this.environmentNode.add(this.camera);
    this.cameraController = new CameraController(this.camera);
    this.assets = new StoryAssets(server, module, options, this.materials);
    this.particleSystemDefs = new EmitterMap((customData?.particleSystems ?? []).map((system) => [system.id, system]));
    this.anatomySceneGraph = new KestrovaneAnatomySceneGraph(module, {
      ...this.assets.objectLoaders,
      name: "Anatomy Scene Graph",
      timelineIds: collectTimelineIds(chapters),
      loadAllMorphs: options.loadAllMorphs,
    });
    this.variants = new EmitterMap(
      Object.entries(variantSchemas).map(([id, schema]) => [id, schema.defaultSelection || 0]),
    );
    this.variants.on("change", this.applyTheme);
    for (const id of this.variants.keys()) this.applyTheme(id);
    this.list = makeChapterList({
      owns: (chapter) => this.ownChapters.has(chapter),
      placed: this.onPlaced,
      removed: this.onRemoved,
    });
    for (const chapter of chapters) this.createChapter(chapter);
  }

  /** List operations insert, remove and move chapters. */
  get chapters(): KestrovaneChapter[] {
    return this.list.chapters;
  }

  get activeChapter(): KestrovaneChapter | undefined {
    return this.active;
  }

  get activeChapterIndex(): number {
    return this.activeIndex;
  }

  /** Speed of all particle systems; the animation player has its own. */
  get playBackRate(): number {
    return this.assets.playBackRate;
  }

  set playBackRate(rate: number) {
    this.assets.playBackRate = rate;
  }

  /** Loads a chapter and shows it, unless another one was asked for in the meantime. */
  async activateChapter(index: number): Promise<KestrovaneChapter> {
    const chapter = Number.isInteger(index) ? this.chapters[index] : undefined;
    if (!chapter) throw new Error(`KestrovaneStory: chapter index ${index} not found.`);
    this.requested = chapter;
    await chapter.load();
    // A chapter that was taken out of the story while it loaded has no place to be shown at.
    if (!this.isDestroyed && this.requested === chapter && chapter.index >= 0) {
      this.endPreview();
      this.switchTo(chapter);
    }
    return chapter;
  }

  /** Shows these objects of a chapter until it is activated with the others, which come in all together. */
  previewChapter(chapter: KestrovaneChapter, objects: readonly KestrovaneAnatomyObject[]): void {
    if (this.isDestroyed || this.active || chapter.index < 0) return;
    const kept = new Set(objects);
    for (const { parent } of kept) if (parent) kept.add(parent);
    for (const object of this.anatomySceneGraph.anatomyObjects.values()) {
      const { sceneNode, parent } = object;
      if (!parent || !kept.has(parent) || kept.has(object)) continue;
      this.heldBack.set(sceneNode, sceneNode.parent);
      sceneNode.parent = undefined;
    }
    this.switchTo(chapter);
  }

  /** Whether objects of the active chapter are held back because it is still loading. */
  get isPreviewing(): boolean {
    return this.heldBack.size > 0;
  }

  /** Inserts a chapter, by default at the end, without loading it, and returns its index. */
  createChapter(definition: ChapterDefinition, index = this.chapters.length): number {
    if (index > this.chapters.length) throw new Error("Missing elements in chapters array is not allowed.");
    const chapter = new KestrovaneChapter(this, definition, this.assets.loader, index);
    this.ownChapters.add(chapter);
    chapter.on("destroy", () => {
      if (chapter.index >= 0) this.chapters.splice(chapter.index, 1);
      this.ownChapters.delete(chapter);
    });
    this.chapters.splice(index, 0, chapter);
    return index;
  }

  start(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    this.active?.start();
  }

  stop(): void {
    if (!this.isStarted) return;
    this.isStarted = false;
    this.active?.stop();
  }

  /** Seconds on the frame clock. */
  update(time: number): void {
    this.active?.update(time);
  }

  override destroy(): void {
    if (this.isDestroyed) return;
    this.stop();
    this.isDestroyed = true;
    this.activeIndex = -1;
    this.list.forget();
    for (const chapter of [...this.ownChapters]) {
      chapter.index = -1;
      chapter.destroy();
    }
    this.active = undefined;
    this.requested = undefined;
    this.variants.off("change", this.applyTheme);
    this.variants.destroy();
    this.particleSystemDefs.destroy();
    this.anatomySceneGraph.destroy();
    if (this.ownsCamera) this.camera.destroy();
    this.assets.destroy();
    this.emit("destroy");
    super.destroy();
  }

  /** Leaves no active chapter, so that the next one is shown like the first. */
  private endPreview(): void {
    if (!this.isPreviewing) return;
    if (this.active) this.detach(this.active);
    this.active = undefined;
    for (const [node, parent] of this.heldBack) node.parent = parent;
    this.heldBack.clear();
  }

  private switchTo(chapter: KestrovaneChapter): void {
    const { index } = chapter;
    if (chapter === this.active) {
      this.activeIndex = index;
      return;
    }
    if (this.active) this.detach(this.active);
    this.contentNode.add(this.anatomySceneGraph.sceneNode);
    this.contentNode.add(chapter.contentNode);
    this.environmentNode.add(chapter.environmentNode);
    this.active = chapter;
    this.activeIndex = index;
    chapter.activate();
    if (this.isStarted) chapter.start();
    this.emit("changechapter", index);
  }

  private detach(chapter: KestrovaneChapter): void {
    chapter.deactivate();
    this.contentNode.remove(chapter.contentNode);
    this.environmentNode.remove(chapter.environmentNode);
  }

  private readonly onPlaced = (chapter: KestrovaneChapter): void => {
    if (chapter === this.active) this.activeIndex = chapter.index;
  };

  private readonly onRemoved = (chapter: KestrovaneChapter): void => {
    if (chapter !== this.active) return;
    this.contentNode.remove(this.anatomySceneGraph.sceneNode);
    this.detach(chapter);
    this.active = undefined;
    this.activeIndex = -1;
  };

  private readonly applyTheme = (schemaId: string): void => {
    const schema = this.module.variantSchemas?.[schemaId];
    if (!schema) throw new Error(`Missing variant schema '${schemaId}'`);
    const theme = schema.themes[this.variants.get(schemaId) ?? 0];
    if (!theme) throw new Error(`Invalid index for variant schema '${schemaId}'`);
    for (const [objectId, variant] of Object.entries(theme.objectVariants ?? {})) {
      const object = this.anatomySceneGraph.anatomyObjects.get(objectId);
      if (object) object.variant = variant;
    }
  };
}
