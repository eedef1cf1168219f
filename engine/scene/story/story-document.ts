/** The parts of a saved story that the engine reads. */

import type { ParticleSystemDefinition } from "../particles/particle-system";

export interface PointRecord {
  x?: number;
  y?: number;
  z?: number;
}

export interface ColorRecord {
  r: number;
  g: number;
  b: number;
}

/** How an object is placed; rotation in degrees. */
export interface TransformRecord {
  rotate?: PointRecord;
  scale?: PointRecord;
  translate?: PointRecord;
  pivot?: PointRecord;
  constraints?: { copyRotation?: boolean; copyPosition?: boolean };
}

export interface RenderableDefinition {
  materialId: string;
  geometryId: string;
  morphId?: string;
  layer?: number;
}

/** One entry of a story's scene graph. */
export interface AnatomyObjectDefinition extends TransformRecord {
  objectId: string;
  displayName?: string;
  layer?: number;
  transformId?: string;
  variants?: RenderableDefinition[][];
  renderables?: RenderableDefinition[];
  geometryId?: string;
  materialId?: string;
  morphId?: string;
  objects?: AnatomyObjectDefinition[];
}

type ObjectFlags = Record<string, boolean>;

/** Per-object tables of a chapter; the story may hold fallbacks of the first three. */
export interface ObjectTables {
  showObjects?: ObjectFlags;
  pickThroughObjects?: ObjectFlags;
  labelOccludingObjects?: Record<string, unknown>;
}

export interface ClipDefinition {
  enabled?: boolean;
  /** Share of the boundary that is cut away, 0 to 1. */
  progress?: number;
  fade?: boolean;
  /** Story units. */
  fadeDistance?: number;
}

export type ClipSide = "left" | "right" | "bottom" | "top" | "front" | "back";

export interface ClippingPlanesDefinition {
  clips?: Partial<Record<ClipSide, ClipDefinition>>;
  boundary?: { xmin?: number; xmax?: number; ymin?: number; ymax?: number; zmin?: number; zmax?: number };
  enabled?: boolean;
}

/** A clip on the chapter's time axis, in seconds; `data` is the stretch of the timeline that it plays. */
export interface TimelineMap {
  id?: string;
  name?: string;
  start?: number;
  end?: number;
  data: { timeline: string; start?: number; end?: number; fit?: boolean; onEnd?: string };
}

export interface ChapterUi {
  play?: { count?: number };
}

/** An effect of the renderer with its settings. */
export interface PostProcessDefinition {
  effect: string;
  [setting: string]: unknown;
}

export interface EnvironmentDefinition {
  lightMap?: string[];
  reflectionMap?: string[];
}

export interface ChapterDefinition extends ObjectTables {
  id?: string;
  /** Object id → whether readers find the object in the chapter. */
  availableObjects?: Record<string, boolean>;
  displayName?: string;
  description?: string;
  properties?: Record<string, unknown>;
  clippingPlanes?: ClippingPlanesDefinition;
  background?: unknown;
  transparencyMode?: string | null;
  fallbackTransparency?: string | null;
  timelineMap?: TimelineMap[];
  ui?: ChapterUi;
  customData?: {
    postprocess?: PostProcessDefinition[];
    particleSystems?: string[];
    /** Id of an object in tweens → id of the object that is meant. */
    objectCopies?: Record<string, string>;
    /** Ids of the objects that hide all others, such as a body's skin and eyes: the first picture needs no more. */
    outside?: string[];
  };
  /** The chapter's one light library; the empty text means no library at all. */
  lightLibraryId?: string;
  lights?: { libraries?: string[] };
  environment?: EnvironmentDefinition;
  synchronization?: Record<string, unknown>;
}

export interface VariantSchema {
  defaultSelection?: number;
  themes: { objectVariants?: Record<string, number> }[];
}

export interface StoryDocument extends ObjectTables {
  moduleId?: string;
  chapters?: ChapterDefinition[];
  sceneGraph?: AnatomyObjectDefinition[];
  customData?: { particleSystems?: ParticleSystemDefinition[] };
  assetLibraries?: { tweens?: string[]; lights?: string[] };
  variantSchemas?: Record<string, VariantSchema>;
  animation?: { loop?: boolean };
  /** Chapter id → system id used in tweens → id of the system that is meant. */
  tweenParticleLookup?: Record<string, Record<string, string>>;
}
