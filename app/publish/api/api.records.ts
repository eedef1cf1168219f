// The forms in which the embed API answers. Embedding pages rely on every field name.
import type { BackgroundGradient } from "@app/core/color/background-gradient";
import type { Vector3 } from "@app/core/util/vector3-utils";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import type { Label } from "@app/story/labels/label";
import type { QuestionSubmission, QuizQuestionType } from "@app/story/quiz/quiz-question";

/**
 * Annotations and hotspots carry their canvas position in this form, while ApiLabel keeps the bare
 * pair of numbers.
 */
export interface CanvasPoint {
  x: number;
  y: number;
}

export interface ApiPick {
  /**
   * Left undefined for an empty id, so a pick that has only a world position names no object.
   */
  objectId?: string;
  canvasPosition?: CanvasPoint;
  mode: "query";
  /** The reader clicked or tapped; other picks follow the pointer, or were asked for. */
  click: boolean;
  /**
   * Missing when the hit names an object but has no world position; one of the two is enough to
   * count as a pick.
   */
  position?: Vector3;
  normal?: Vector3;
}

export interface ApiSceneCapture {
  storyId: string;
  camera: { lookAt?: CameraLocation; zoom?: number };
  labels: Label[];
  objects: { objectId: string; selected: boolean; hidden: boolean; variant?: number }[];
  background: { chapterId: string; background: BackgroundGradient }[];
  activeChapterId?: string;
}

export interface ApiLegacySceneCapture {
  engineVersion: unknown;
  /** The keys are the ids of the objects that show. */
  objects: Record<string, unknown>;
  timeline: { rootName: string; scrub?: { chapterId: string } };
  camera: CameraLocation;
}

export interface ApiSceneMetadata {
  title?: string;
  description?: string;
  chapters: {
    id: string;
    title?: string;
    description: string;
    isAnimated: boolean;
    loops: boolean;
    duration: { firstTime: number; lastTime: number };
    media: Record<string, { fullUrl: unknown; lang?: string; streamType?: string }>;
    images: string[];
    thumbnail: string;
  }[];
}

export interface ApiObjectInfo {
  objectId: string;
  name: string;
  description: string;
  available: boolean;
  shown: boolean;
  /** Only for leaves. */
  selected?: boolean;
  children: string[];
  parent: string | null;
}

export interface ApiSceneInfo {
  name?: string;
  objects: Record<string, ApiObjectInfo>;
}

export interface ApiCamera {
  position: Vector3;
  target: Vector3;
  up: Vector3;
  zoom: number;
}

/**
 * Omit is needed because an extending interface may not redeclare a field with an incompatible
 * type.
 */
export interface ApiBackground extends Omit<BackgroundGradient, "colors"> {
  /** Start and end colour. */
  colors: [number[], number[]];
}

export interface ApiTimelineInfo {
  time: number;
  /**
   * The literal type allows no other start, so endTime is also the length of the timeline.
   */
  startTime: 0;
  endTime: number;
  chapters: string[];
  playing: boolean;
  playbackSpeed: number;
}

type LabelLook = "theme" | "pinType" | "hideWire" | "pinGlow" | "sequentialType" | "collapseDescription" | "hideTag";

/**
 * Pick ties these fields to Label: renaming one there breaks this type, and changing its type
 * changes what embedding pages receive.
 */
export interface ApiLabel extends Pick<Label, "objectId" | "title" | "occludable" | "shown" | LabelLook> {
  labelId: string;
  description: string;
  labelOffset: number[];
  flyTo: boolean;
  flyToCamera?: CameraLocation | null;
  /**
   * The marker's world position, or the label's stored one when there is no marker position; an
   * array here, but a Vector3 in the other two forms.
   */
  position?: number[];
  /**
   * It is [-1, -1] when the marker gives no canvas position, where annotations and hotspots have
   * null.
   */
  canvasPosition: [x: number, y: number];
  /**
   * A label without a marker counts as occluded.
   */
  occluded: boolean;
}

export interface ApiAnnotation extends Pick<Label, "title" | "shown" | "occludable"> {
  annotationId: string;
  /**
   * Null when the label belongs to no object, whereas a label or hotspot passes the label's own
   * value on.
   */
  objectId: string | null;
  description: string;
  position: Vector3 | null;
  canvasPosition: CanvasPoint | null;
}

export interface ApiHotspot extends Pick<Label, "title" | "objectId" | "shown"> {
  /**
   * A number from HotspotIdMap, counted from 1, not the label's id, which labels of two chapters
   * may share.
   */
  id: number;
  position: Vector3 | null;
  direction: Vector3 | null;
  canvasPosition: CanvasPoint | null;
  /** The index of the label's chapter. */
  chapterScope: number;
  /**
   * Only the PlusMinus pin gives "circle-plus"; other pin types all become "circle".
   */
  type: "circle" | "circle-plus";
  /**
   * Whatever the embedding page stored under this hotspot's number, undefined until it does.
   */
  data?: unknown;
}

export type ApiContent = { type: string; content: string | string[] }[];

export interface ApiQuizQuestion {
  questionId: string;
  questionType: QuizQuestionType;
  questionPrompt: ApiContent;
  answerExplanation: ApiContent;
  answers: { answerId: string; displayText: string }[];
  answerId: string;
}

export interface ApiQuizSubmission {
  questionId: string;
  answerIds?: QuestionSubmission["answer"];
  correctAnswerIds: string[];
  correct: boolean;
}

export interface ApiQuizInfo {
  enabled: boolean;
  active: boolean;
  questions: ApiQuizQuestion[];
  questionId?: string;
  submissions: ApiQuizSubmission[];
}

export interface ApiCurrentQuestion {
  question: ApiQuizQuestion | null;
  submission?: ApiQuizSubmission;
}
