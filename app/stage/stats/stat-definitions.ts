/*
 * Holds the title, number format and level ranges of the engine statistics, and answers questions
 * about them by key. Lookups take any string and go through one guarded getter, so an unknown key
 * gives an empty text or "stable" instead of an error. Levels and descriptions read the same
 * ranges, so a changed threshold shows in both.
 */
import type { EngineStats } from "./engine-stats.records";

export type StatLevel = "stable" | "warning" | "danger";
/** includes the low end and excludes the high one */
type Range = readonly [low: number, high: number];

export interface StatDefinition {
  title: string;
  group: "module" | "frame" | "download" | "memory";
  levels: Record<StatLevel, Range>;
  format: (value: number) => string;
}

/**
 * Stand for the open end of a range; formatLimit turns them into words.
 */
const { MAX_SAFE_INTEGER: MAX, MIN_SAFE_INTEGER: MIN } = Number;

/**
 * Made once, when the module loads, so a later change of the page's language has no effect. An
 * empty `lang` becomes undefined, which selects the default locale, where an empty tag would
 * throw.
 */
const count = new Intl.NumberFormat(document.documentElement.lang || undefined, { maximumFractionDigits: 3 });
/**
 * Makes a formatter with fixed decimals: digits(2, " MB") turns 3.14159 into "3.14 MB".
 */
const digits =
  (fraction: number, unit = "") =>
  (value: number) =>
    value.toFixed(fraction) + unit;

/** Levels for values that are better the lower they are. */
function rising(warning: number, danger: number): Record<StatLevel, Range> {
  // Neighbouring ranges share a limit, which belongs to the higher one: rising(4, 10) puts 3.9 in
  // stable, 4 in warning and 10 in danger.
  return { stable: [0, warning], warning: [warning, danger], danger: [danger, MAX] };
}

/**
 * Entries that replace the format spread this first and name their own after it, since the later
 * property wins.
 */
const perModule = { group: "module", format: (value: number) => count.format(value) } as const;
const perFrame = { ...perModule, group: "frame" } as const;
const download = { group: "download", format: digits(2, " MB") } as const;
const memory = { group: "memory", format: digits(0, " MB"), levels: rising(400, 600) } as const;

/**
 * `satisfies` checks the entries but keeps their literal keys, from which StatKey is derived.
 */
export const ENGINE_STAT_DEFINITIONS = {
  totalVisibleLeafObjects: { title: $localize`Visible Objects`, levels: rising(1000, 2000), ...perModule },
  geometries: { title: $localize`Geometry + Morphs`, levels: rising(1000, 2000), ...perModule },
  materials: { title: $localize`Material Count`, levels: rising(50, 100), ...perModule },
  textures: { title: $localize`Texture Count`, levels: rising(50, 100), ...perModule },
  duration: { ...perModule, title: $localize`Time to Load (s)`, levels: rising(4, 10), format: digits(1) },
  drawCalls: { title: $localize`Draw Call Count`, levels: rising(400, 600), ...perFrame },
  drawVertices: { title: $localize`Vertex Count`, levels: rising(250_000, 500_000), ...perFrame },
  cpuTime: { ...perFrame, title: $localize`CPU Time (ms)`, levels: rising(8, 12), format: digits(3) },
  frameRate: {
    ...perFrame,
    title: $localize`Frame Rate (fps)`,
    levels: { stable: [58, MAX], warning: [45, 58], danger: [0, 45] },
    format: digits(0),
  },
  downloadGeometry: { title: $localize`Geometry Data`, levels: rising(10, 25), ...download },
  downloadMorph: { title: $localize`Morph Data`, levels: rising(5, 10), ...download },
  downloadMaterial: { title: $localize`Material Data`, levels: rising(0.5, 1), ...download },
  downloadTransform: { title: $localize`Transform Data`, levels: rising(0.5, 1), ...download },
  memoryUsage: { title: $localize`Active Memory Usage`, ...memory },
  chapterPeakMemory: { title: $localize`Chapter Peak Memory`, ...memory },
  scenePeakMemory: { title: $localize`Scene Peak Memory`, ...memory },
} satisfies Record<string, StatDefinition>;

export type StatKey = keyof typeof ENGINE_STAT_DEFINITIONS;

/** Per-frame statistics, for which a zero never falls back to the previous value. */
export const UNCACHED_STAT_KEYS: readonly (keyof EngineStats)[] = [
  "cpuTime",
  "gpuTime",
  "postProcessTime",
  "frameTime",
  "frameRate",
];

/**
 * The order in which levels are tried and described.
 */
const levels: readonly StatLevel[] = ["stable", "warning", "danger"];

function getDefinition(key: string): StatDefinition | undefined {
  // Without the own-property check, an inherited name such as "toString" would pass for a
  // statistic.
  return Object.hasOwn(ENGINE_STAT_DEFINITIONS, key) ? ENGINE_STAT_DEFINITIONS[key as StatKey] : undefined;
}

export function getStatTitle(key: string): string {
  return getDefinition(key)?.title ?? "";
}

export function getStatLevel(key: string, value: number | null | undefined): StatLevel {
  const definition = getDefinition(key);
  if (!definition || value === null || value === undefined) return "stable";
  const fits = (level: StatLevel) => value >= definition.levels[level][0] && value < definition.levels[level][1];
  // A frame rate of 58 is stable, 57.9 a warning and 44 danger. NaN, or a value outside the
  // ranges, fits none and counts as stable.
  return levels.find(fits) ?? "stable";
}

function formatLimit(limit: number): string {
  if (limit === MAX) return "max";
  return limit === MIN ? "min" : count.format(limit);
}

/** "STABLE: [0 - 1,000] WARNING: …" */
export function getStatDescription(key: string): string {
  const definition = getDefinition(key);
  if (!definition) return "";
  // For "frameRate" this gives "STABLE: [58 - max] WARNING: [45 - 58] DANGER: [0 - 45]".
  return levels
    .map((level) => `${level.toUpperCase()}: [${definition.levels[level].map(formatLimit).join(" - ")}]`)
    .join(" ");
}
