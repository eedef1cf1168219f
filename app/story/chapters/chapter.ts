import type { BoundaryModel, CameraAction, CameraLocation, Point } from "@app/engine/camera/camera.records";
import type { QuizQuestion } from "../quiz/quiz-question";
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import type { ContentBlock } from "../blocks/content-block";
import type { Label } from "../labels/label";
import type { RecordedChange } from "@app/core/undo/state-patch";
import type {
  ChapterDefinition,
  ChapterUI,
  ClippingPlane,
  Hotspot,
  LegendEntry,
  ObjectFlags,
  TimelineEntry,
  VisibilityLayer,
  VisibilityLayers,
} from "../open/story.records";
import type { MediaEntry } from "@app/media/media.records";

export interface ChapterCamera {
  action: CameraAction;
  location: CameraLocation;
  title?: string;
  rotationCenter?: Point;
}

/** The sides of the clipping box; their places in this list are the clip ids. */
export const CLIP_NAMES = ["left", "right", "bottom", "top", "front", "back"] as const;
export type ClipName = (typeof CLIP_NAMES)[number];

export interface ClippingPlanes {
  enabled: boolean;
  clips: Record<ClipName, ClippingPlane>;
  boundary?: BoundaryModel;
}

export interface LayerGroup {
  name: string;
  position: number;
  layers: VisibilityLayer[];
}

/** The data of the layers slider, built when the chapter's objects are there. */
export interface SliderLayers {
  src: VisibilityLayers;
  currentLayers: { layers?: VisibilityLayer[]; index?: number; position?: number };
  sourceLayerGroups: LayerGroup[];
  currentLayerGroups: LayerGroup[];
}

export interface ChapterReadyState {
  model: boolean;
  animation: boolean;
  audio?: boolean;
}

/** A chapter as the application edits and plays it. */
export interface Chapter extends Omit<
  ChapterDefinition,
  | "background"
  | "timelineMap"
  | "clippingPlanes"
  | "ui"
  | "hotspots"
  | "contentBlocks"
  | "legend"
  | "quizQuestions"
  | "media"
  | "transparencyMode"
> {
  background?: BackgroundGradient;
  camera: ChapterCamera;
  timelineMap: TimelineEntry[];
  loop: boolean;
  ui: ChapterUI;
  /** The labels as read; the open ones live in the `labels` state. */
  labels: Label[];
  /** Saved hotspots that are no labels, kept as they were. */
  hotspots: Hotspot[];
  clippingPlanes: ClippingPlanes;
  contentBlocks: ContentBlock[];
  legend: LegendEntry[];
  quizQuestions: QuizQuestion[];
  media: Record<string, MediaEntry>;
  readyState: ChapterReadyState;
  transparencyMode: string;
  sliderLayers: SliderLayers;
  availableObjects: ObjectFlags;
}

/** What the `storyChapters` state holds. */
export interface StoryChaptersStateModel {
  /** In play order, which is also the order of the engine's chapters. */
  chapters: Chapter[];
  chaptersViewed: string[];
  selectedChapter: string | null;
  isChapterAnimated: boolean;
  /** Changes that aren't part of an undo step yet. `inversePatches` takes them back. */
  patches: RecordedChange["forward"];
  inversePatches: RecordedChange["inverse"];
}
