import type { BoundaryModel, CameraLocation, Point } from "@app/engine/camera/camera.records";
import type { LoadChapterRequest } from "@app/engine/loading/engine-progress.actions";
import type { ParticleSystemDefinition } from "@app/engine/particles/particle.records";
import type { QuizQuestion, QuizSettings } from "../quiz/quiz-question";
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import type { ExportType } from "@app/core/environment/environment.types";
import type { MediaEntry } from "@app/media/media.records";
import type { ThumbnailUrls } from "@app/core/records/chapter-thumbnail";
import type { ContentBlock } from "../blocks/content-block";
import type { LabelThemeStyles } from "../labels/label";

/** The format version that saved documents carry. Documents older than versions have none. */
export const STORY_FORMAT_VERSION = "1.0";

export type ObjectFlags = Record<string, boolean>;

/** Where a document or chapter was made from. */
export interface ContentRecord {
  id: string;
  /** Milliseconds since 1970. */
  timestamp: number;
}

export interface RenderableRecord {
  geometryId?: string;
  morphId?: string;
  materialId?: string;
  layer?: number;
}

/** One anatomy object of a document's scene graph. */
export interface SceneObjectRecord extends RenderableRecord {
  objectId?: string;
  displayName?: string;
  transformId?: string;
  translate?: Partial<Point>;
  /** Degrees. */
  rotate?: Partial<Point>;
  scale?: Partial<Point>;
  pivot?: Partial<Point>;
  constraints?: object;
  renderables?: RenderableRecord[];
  variants?: RenderableRecord[][];
  objects?: SceneObjectRecord[];
}

export interface AssetLibraries {
  lights: string[];
  tweens: string[];
  reflections: string[];
}

export interface SourceReference {
  id: string;
  label: string;
}

export interface SourceReview {
  enabled: boolean;
  authors: string;
  url: string;
}

/** Where a document's content comes from and who answers for it. */
export interface SourceInfo {
  references?: SourceReference[];
  reviewed?: SourceReview;
  collaborated?: SourceReview;
  audit?: { enabled: boolean };
}

export interface PlaythroughSettings {
  forceAudio?: boolean;
  [setting: string]: unknown;
}

export interface TimelineEntry {
  id: string;
  name: string;
  /** The clip's fill in the timeline editor, as #rrggbb. */
  color?: string;
  start?: number;
  end?: number;
  data: { timeline: string; start?: number; end?: number; fit?: boolean; onEnd?: string };
}

export interface ClippingPlane {
  clipId: number;
  enabled: boolean;
  fade: boolean;
  fadeDistance: number;
  progress: number;
}

export interface SavedClippingPlanes {
  enabled?: boolean;
  /** By side name, or by the side's number in older documents. */
  clips?: Record<string, ClippingPlane>;
  boundary?: BoundaryModel;
}

export interface VisibilityLayer {
  name: string;
  objectIds: string[];
}

export interface VisibilityLayers {
  layers?: VisibilityLayer[];
  initIndex?: number;
}

export interface LegendEntry {
  label: string;
  /** Red, green and blue as fractions. */
  colors: number[];
}

export interface ChapterUI {
  play?: { count?: number };
  config?: {
    trimVisibilityLayers?: boolean;
    /** Where the narration comes from; a recording when absent. */
    audio?: string;
  };
  [setting: string]: unknown;
}

export interface ChapterLights {
  libraries?: string[];
  lights?: unknown[];
}

export interface ChapterEnvironment {
  lightMap?: string[];
  reflectionMap?: string[];
}

export interface ChapterCustomData {
  /** Ids of the particle systems that run in the chapter. */
  particleSystems?: string[];
  postprocess?: unknown;
  /** Id of an object in the chapter's animations → id of the copy that they move in its place. */
  objectCopies?: Record<string, string>;
  /** Ids of the objects that hide all others, such as a body's skin and eyes: the first picture needs no more. */
  outside?: string[];
  [key: string]: unknown;
}

/** The `type` values of saved hotspots. */
export enum HotspotMarker {
  Circle = "circle",
  CirclePlus = "circle-plus",
  CircleMinus = "circle-minus",
  Label = "label",
  CircleLabel = "circle-label",
}

/** The saved form of one label state; a label makes one or two of them. */
export interface Hotspot {
  id?: string;
  shown?: boolean;
  objectId?: string;
  renderableIndex?: number;
  primitiveIndex?: number;
  barycentric?: number[];
  pos?: number[];
  dir?: number[];
  labelOffset?: number[];
  theme?: string;
  themeStyles?: LabelThemeStyles;
  hideTag?: boolean;
  expandTag?: boolean;
  /** Written only for a label whose description is collapsed. */
  showDescription?: boolean;
  /** Only written for labels that show through what covers them. */
  occludable?: boolean;
  title?: string;
  description?: string;
  type?: string;
  className?: string;
  actions?: string[];
  /** Path into the document whose value is the command list, used instead of `actions`. */
  actionSrc?: string;
  contentBlocks?: ContentBlock[];
}

/** The oldest saved form of a label. */
export interface Annotation {
  annotationId?: string;
  title?: string;
  description?: string;
  objectId?: string;
  barycentric?: number[];
  primitiveIndex?: number;
  renderableIndex?: number;
  pos?: number[];
  dir?: number[] | Point;
  labelOffset?: number[];
  occludable?: boolean;
  shown?: boolean;
  contentBlocks?: ContentBlock[];
}

export interface SavedCamera extends CameraLocation {
  title?: string;
}

/** A chapter as a document holds it. */
export interface ChapterDefinition {
  id: string;
  createdFrom?: ContentRecord[];
  displayName?: string;
  altText?: string;
  description?: string;
  flyTo?: SavedCamera;
  jumpTo?: SavedCamera;
  cameraRotationCenter?: Point;
  background?: Partial<BackgroundGradient>;
  hotspots?: Hotspot[];
  annotations?: Annotation[];
  clippingPlanes?: SavedClippingPlanes;
  ui?: ChapterUI;
  media?: Record<string, MediaEntry>;
  timelineMap?: (Omit<TimelineEntry, "id"> & { id?: string })[];
  animation?: { loop?: boolean };
  customData?: ChapterCustomData;
  transparencyMode?: string | null;
  fallbackTransparency?: unknown;
  properties?: Record<string, unknown>;
  transitions?: Record<string, unknown>;
  legend?: LegendEntry[];
  visibilityLayers?: VisibilityLayers;
  contentBlocks?: ContentBlock[];
  thumbnails?: ThumbnailUrls;
  quizQuestions?: QuizQuestion[];
  /** Paint recipes, named only where they differ from the parent object's. */
  synchronization?: Record<string, object>;
  lightLibraryId?: string;
  lights?: ChapterLights;
  environment?: ChapterEnvironment;
  availableObjects?: ObjectFlags;
  showObjects?: ObjectFlags;
  selectObjects?: ObjectFlags;
  /** True: clicks pass through. */
  pickThroughObjects?: ObjectFlags;
}

/** A saved model: its scene graph, its chapters and what belongs to all of them. */
export interface Story {
  /** Absent in documents that are older than versions. */
  version?: string;
  displayName?: string;
  description?: string;
  tags?: string[];
  /** The id under which the document was last opened. */
  moduleId?: string;
  /** New with every save from the studio, and kept when the model is renamed or shared. */
  revision?: string;
  createdFrom?: ContentRecord[];
  stateId?: string[];
  sceneGraph: SceneObjectRecord[];
  chapters: ChapterDefinition[];
  assetLibraries: AssetLibraries;
  reflections?: Record<string, string>;
  customData?: { particleSystems?: ParticleSystemDefinition[]; [key: string]: unknown };
  /** Chapter id to (root of a particle system's id to the system's id). */
  tweenParticleLookup?: Record<string, Record<string, string>>;
  animation?: { loop?: boolean; play?: { startTime?: number; loop?: boolean; numChapters?: number } };
  ui?: Record<string, unknown>;
  sourceInfo?: SourceInfo;
  quizSettings?: QuizSettings;
  playthroughSettings?: PlaythroughSettings;
  variantSchemas?: VariantSchemas;
  availableObjects?: ObjectFlags;
  showObjects?: ObjectFlags;
  selectObjects?: ObjectFlags;
  pickThroughObjects?: ObjectFlags;
  labelOccludingObjects?: ObjectFlags;
  synchronization?: Record<string, object>;
}

/** Looks to choose from, such as colours of the skin. */
export interface VariantSchema {
  title?: string;
  themes?: { title?: string; /** object id → variant index */ objectVariants?: Record<string, number> }[];
  /** index of the theme that shows at first */
  defaultSelection?: number;
}

export type VariantSchemas = Record<string, VariantSchema>;

/**
 * Stands for one opening of a model: from the request for it, through its first save, which gives it another id, until it
 * is left. An id can't tell whom an answer is for: the model may have been opened again.
 */
export type Opening = symbol;

/** What the `story` state holds. */
export interface StoryStateModel {
  loading: boolean;
  opening?: Opening;
  /** The opening in which the user has written source information. */
  sourcesWrittenIn?: Opening;
  /** The story that a screen is about to load. */
  incoming: { id?: string; type?: ExportType };
  storyId?: string;
  storyType?: ExportType;
  /** The language in which the text is shown: "en" where a translation is missing. */
  storyLang?: string;
  story?: Story;
  loadingChapter: LoadChapterRequest | null;
  loadChapters: LoadChapterRequest[];
  loadChaptersRemaining: LoadChapterRequest[];
  thumbnailLookup: unknown[];
  /** End time of the longest animation for each state id. */
  manifestsMaxTimes?: Record<string, number>;
  version: string;
}
