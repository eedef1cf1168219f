import { CameraController } from "../camera/camera-controller";
import { PerspectiveCameraNode, type CameraNode } from "../cameras";
import { KESTROVANE_SCENE_SCALE } from "../../core/constants";
import { EmitterMap } from "../../core/emitter-map";
import { EventEmitter } from "../../core/event-emitter";
import type { KestrovaneGeometry } from "../geometry";
import type { Material } from "../materials";
import type { ParticleSystemDefinition } from "../particles/particle-system";
import { SceneNode } from "../scene-node";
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

/** How long a first chapter loads before its outside is shown alone, in milliseconds. */
const PREVIEW_DELAY = 2000;

/**
 * The live form of one story document; shows at most one chapter at a time.
 * Events: "previewchapter" (the chapter of which only the outside shows yet), "changechapter" (index of the active
 * chapter), "destroy".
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
  /** The chapter whose nodes are in the scene. It isn't active as long as only its outside shows. */
  private placed: KestrovaneChapter | undefined;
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
      removed: this.onRemoved,
    });
    for (const chapter of chapters) this.createChapter(chapter);
  }

  /** List operations insert, remove and move chapters. */
  get chapters(): KestrovaneChapter[] {
    return this.list.chapters;
  }

  get activeChapter(): KestrovaneChapter | undefined {
    return this.placed?.active ? this.placed : undefined;
  }

  get activeChapterIndex(): number {
    return this.activeChapter?.index ?? -1;
  }

  /** Speed of all particle systems; the animation player has its own. */
  get playBackRate(): number {
    return this.assets.playBackRate;
  }

  set playBackRate(rate: number) {
    this.assets.playBackRate = rate;
  }

  /**
   * Loads a chapter and shows it, unless another one was asked for in the meantime or it is no longer wanted. Where
   * nothing shows yet, its outside comes first.
   */
  async activateChapter(index: number, isWanted = (): boolean => true): Promise<KestrovaneChapter> {
    const chapter = Number.isInteger(index) ? this.chapters[index] : undefined;
    if (!chapter) throw new Error(`KestrovaneStory: chapter index ${index} not found.`);
    this.requested = chapter;
    // A chapter that was taken out of the story while it loaded has no place to be shown at.
    const mayShow = () => !this.isDestroyed && this.requested === chapter && chapter.index >= 0 && isWanted();
    const loading = chapter.load();
    this.preview(chapter, mayShow).catch(() => undefined);
    await loading;
    if (mayShow()) this.switchTo(chapter);
    return chapter;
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
    this.activeChapter?.start();
  }

  stop(): void {
    if (!this.isStarted) return;
    this.isStarted = false;
    this.activeChapter?.stop();
  }

  /** Seconds on the frame clock. */
  update(time: number): void {
    this.activeChapter?.update(time);
  }

  override destroy(): void {
    if (this.isDestroyed) return;
    this.stop();
    this.isDestroyed = true;
    this.list.forget();
    for (const chapter of [...this.ownChapters]) {
      chapter.index = -1;
      chapter.destroy();
    }
    this.placed = undefined;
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

  /** On a slow line a body shows its skin long before the rest has come. */
  private async preview(chapter: KestrovaneChapter, mayShow: () => boolean): Promise<void> {
    const delay = new Promise((resolve) => setTimeout(resolve, PREVIEW_DELAY));
    const [outside] = await Promise.all([chapter.loadOutside(), delay]);
    if (!outside.length || this.activeChapter || !mayShow()) return;
    this.place(chapter);
    chapter.reset(outside);
    this.emit("previewchapter", chapter);
  }

  private switchTo(chapter: KestrovaneChapter): void {
    if (chapter.active) return;
    this.place(chapter);
    chapter.activate();
    if (this.isStarted) chapter.start();
    this.emit("changechapter", chapter.index);
  }

  private place(chapter: KestrovaneChapter): void {
    if (chapter === this.placed) return;
    if (this.placed) this.detach(this.placed);
    this.contentNode.add(this.anatomySceneGraph.sceneNode);
    this.contentNode.add(chapter.contentNode);
    this.environmentNode.add(chapter.environmentNode);
    this.placed = chapter;
  }

  private detach(chapter: KestrovaneChapter): void {
    chapter.deactivate();
    this.contentNode.remove(chapter.contentNode);
    this.environmentNode.remove(chapter.environmentNode);
  }

  private readonly onRemoved = (chapter: KestrovaneChapter): void => {
    if (chapter !== this.placed) return;
    this.contentNode.remove(this.anatomySceneGraph.sceneNode);
    this.detach(chapter);
    this.placed = undefined;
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
