import type {
  AnatomyObjectDefinition,
  ChapterDefinition,
  ColorRecord,
  ObjectTables,
  StoryDocument,
} from "./story-document";

export type MarkerOcclusion = "auto" | "always" | "never";

export const PAINT_KEYS = ["opacity", "saturation", "brightness", "contrast", "tintColor"] as const;
export type PaintKey = (typeof PAINT_KEYS)[number];

type Level = number | ColorRecord;

/** A plain value, a value or fresnel with priority, or [center, edge, centerBias, edgeBias, power]. */
export type PaintValue =
  | Level
  | { priority: number; value: Level }
  | { priority: number; center: Level; edge: Level; centerBias: number; edgeBias: number; power: number }
  | [center: Level, edge: Level, centerBias: number, edgeBias: number, power: number];

/** How one chapter shows one object; holds only what differs from the defaults. */
export interface ObjectState extends Partial<Record<PaintKey, PaintValue>> {
  shown?: boolean;
  pickable?: boolean;
  selected?: boolean;
  occludesMarkers?: MarkerOcclusion;
}

type FlagKey = "shown" | "pickable" | "occludesMarkers";

interface FlagRule {
  key: FlagKey;
  table: keyof ObjectTables;
  fromEntry: (entry: unknown) => boolean | MarkerOcclusion;
  initial: boolean | MarkerOcclusion;
}

const FLAG_RULES: readonly FlagRule[] = [
  { key: "shown", table: "showObjects", fromEntry: (entry) => Boolean(entry), initial: false },
  { key: "pickable", table: "pickThroughObjects", fromEntry: (entry) => !entry, initial: true },
  { key: "occludesMarkers", table: "labelOccludingObjects", fromEntry: markerOcclusion, initial: "auto" },
];

const NO_VALUES = {};

function markerOcclusion(entry: unknown): MarkerOcclusion {
  if (entry === true) return "always";
  return entry === false ? "never" : "auto";
}

/**
 * One state for every object of the story's scene graph. Flags and paint flow down the tree until a
 * descendant has its own; an object with a shown descendant is itself shown.
 */
export function buildObjectStates(story: StoryDocument, chapter: ChapterDefinition): Map<string, ObjectState> {
  const states = new Map<string, ObjectState>();
  const rules = FLAG_RULES.map((rule) => ({ ...rule, flags: chapter[rule.table] ?? story[rule.table] ?? NO_VALUES }));
  const open = new Set<AnatomyObjectDefinition>();

  const build = (definition: AnatomyObjectDefinition, parent: ObjectState | undefined): ObjectState => {
    const state: ObjectState = {};
    states.set(definition.objectId, state);
    const own = (chapter.synchronization?.[definition.objectId] ?? NO_VALUES) as Record<string, unknown>;
    for (const rule of rules) setFlag(state, rule, definition.objectId, own, parent);
    for (const key of PAINT_KEYS) setPaint(state, key, own[key] ?? parent?.[key]);
    if (!definition.objects?.length) return state;
    let showsChild = false;
    open.add(definition);
    for (const child of definition.objects) if (!open.has(child) && build(child, state).shown) showsChild = true;
    open.delete(definition);
    // Only after all children: none of them takes this from a sibling.
    if (showsChild) state.shown = true;
    return state;
  };

  const setFlag = (
    state: ObjectState,
    { key, flags, fromEntry, initial }: FlagRule & { flags: Record<string, unknown> },
    objectId: string,
    own: Record<string, unknown>,
    parent: ObjectState | undefined,
  ): void => {
    const entry = Object.hasOwn(flags, objectId) ? flags[objectId] : undefined;
    const value = entry !== undefined ? fromEntry(entry) : (own[key] ?? parent?.[key]);
    if (value !== undefined && value !== initial) (state as Record<FlagKey, unknown>)[key] = value;
  };

  for (const root of story.sceneGraph ?? []) build(root, undefined);
  return states;
}

/** False and empty values mean "no paint"; 0 is a paint. */
function setPaint(state: ObjectState, key: PaintKey, value: unknown): void {
  if (typeof value === "number" || value) state[key] = value as PaintValue;
}
