export enum TransparencyModeEnum {
  Alpha = "alpha",
  ImprovedAlpha = "improvedAlpha",
  AddAlpha = "addAlpha",
  AlphaToCoverage = "alphaToCoverage",
}

export enum FogModeNumericEnum {
  Linear = 1,
  Exponential,
  ExponentialSquared,
}

/** Settings that a chapter starts from; lengths in story units, angles in degrees. */
export const DEFAULT_CHAPTER_PROPERTIES: Readonly<Record<string, unknown>> = {
  "annotations.margins": { top: 80, left: 50, right: 50, bottom: 50 },
  "annotations.labelWidth": 120,
  "annotations.horizontalLines": false,
  "annotations.fadeoutAngle": 100,
  "annotation.layout.labelWidth": 100,
  "annotations.layout.type": "draggable",
  "camera.optics.near": 0.1,
  "camera.optics.far": 5000,
  "camera.optics.fov": 55,
  "camera.zoomLimits": { max: 300, min: 0.01 },
  "fog.color": [1, 1, 1],
  "fog.density": 0.01,
  "fog.enabled": false,
  "fog.end": 1000,
  "fog.max": 1,
  "fog.min": 0,
  "fog.mode": FogModeNumericEnum.Linear,
  "fog.start": 0,
  "timeline.autoPlay.enabled": false,
  "timeline.autoPlay.type": "play",
  "timeline.chapterCamerasEnabled": true,
  "timeline.prevNextMode": "scrub",
  "ui.mouseWheel.capture": true,
  "ui.zoom.mouseWheel.enabled": true,
};

export interface FogProperties {
  enabled?: boolean;
  mode?: FogModeNumericEnum;
  start?: number;
  end?: number;
  density?: number;
  color?: number[];
  min?: number;
  max?: number;
}

/** The tree that dotted keys describe; the engine reads "camera" and "fog", the application the rest. */
export interface ChapterProperties {
  camera: {
    optics: { near: number; far: number; fov: number };
    zoomLimits: { min: number; max: number };
  };
  fog: FogProperties;
  [key: string]: unknown;
}

type Tree = Record<string, unknown>;

const UNSAFE_KEYS = new Set(["__proto__", "constructor", "prototype"]);

function isTree(value: unknown): value is Tree {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** Writes a dotted key; a record value replaces the whole subtree. */
function setProperty(tree: Tree, key: string, value: unknown): void {
  const parts = key.split(".");
  if (parts.some((part) => UNSAFE_KEYS.has(part))) return;
  const last = parts.pop()!;
  let branch = tree;
  for (const part of parts) {
    const next = branch[part];
    branch = isTree(next) ? next : ((branch[part] = {}) as Tree);
  }
  // Most values are plain, and every chapter writes dozens: a needless clone of each would add up.
  branch[last] = typeof value === "object" ? structuredClone(value) : value;
}

export function makeChapterProperties(overrides: Record<string, unknown> = {}): ChapterProperties {
  const tree: Tree = {};
  for (const [key, value] of Object.entries(DEFAULT_CHAPTER_PROPERTIES)) setProperty(tree, key, value);
  for (const [key, value] of Object.entries(overrides)) setProperty(tree, key, value);
  // A record of the story replaces the default one, but no camera works without its numbers.
  const { optics, zoomLimits } = (tree["camera"] ?? {}) as Partial<ChapterProperties["camera"]>;
  tree["camera"] = {
    ...(tree["camera"] as object),
    optics: { near: 0.1, far: 5000, fov: 55, ...optics },
    zoomLimits: { min: 0.01, max: 300, ...zoomLimits },
  };
  return tree as unknown as ChapterProperties;
}
