import { removeAbsent } from "@app/core/util/records";
import { type Graph, type StateValues, walkGraph } from "@app/engine/nodes/graph";
import { type PaintRecipe, pickRecipeParameters } from "@app/core/color/paint-recipe";
import { deepEqual } from "fast-equals";
import type { ChapterDefinition } from "../open/story.records";

const FLAGS = ["available", "shown", "selected", "pickable"] as const;
const ALL_FLAGS = 2 ** FLAGS.length - 1;

/** Some flags of an object, as bits in the order of `FLAGS`: a save elects those of every object in every chapter. */
interface FlagSet {
  named: number;
  values: number;
}

/** Object id to the flags that a reader can't derive from the objects above. */
export type MinimumSync = Map<string, FlagSet>;

/** The object's own flags over those of the object above. */
function overlayFlags(above: number, own: Partial<StateValues> | undefined): number {
  if (!own) return above;
  let values = above;
  FLAGS.forEach((flag, index) => {
    if (flag in own) values = own[flag] ? values | (1 << index) : values & ~(1 << index);
  });
  return values;
}

/** Each flag that more than half of the ballots have. */
function electMajority(ballots: readonly number[]): number {
  let elected = 0;
  for (let flag = 1; flag < ALL_FLAGS; flag <<= 1) {
    let votes = 0;
    for (const ballot of ballots) if (ballot & flag) votes++;
    if (2 * votes > ballots.length) elected |= flag;
  }
  return elected;
}

/** Drops what a group repeats of the group above it. */
function removeRepeats(graph: Graph, entries: MinimumSync): MinimumSync {
  const minimum: MinimumSync = new Map();
  for (const [id, { named, values }] of entries) {
    const above = graph.successors.has(id) ? entries.get(graph.predecessors.get(id) ?? "") : undefined;
    const repeated = above ? above.named & ~(values ^ above.values) : 0;
    if (named & ~repeated) minimum.set(id, { named: named & ~repeated, values });
  }
  return minimum;
}

/**
 * Reduces the flags of all objects to the few that a saved chapter needs, by a vote from the leaves up: a group takes
 * what most of its children have, and only those that differ are named.
 */
export function getMinimumGraphSync(
  graph: Graph,
  getFlags: (id: string) => Partial<StateValues> | undefined,
): MinimumSync {
  const entries: MinimumSync = new Map();
  const vote = (id: string, above: number): number => {
    const own = overlayFlags(above, getFlags(id));
    const children = graph.successors.get(id);
    if (!children) return own;
    const ballots = children.map((child) => vote(child, own));
    const elected = electMajority(ballots);
    entries.set(id, { named: ALL_FLAGS, values: elected });
    children.forEach((child, index) => {
      const named = ballots[index] ^ elected;
      if (named) entries.set(child, { named, values: ballots[index] });
    });
    return elected;
  };
  for (const [id, { boolState }] of graph.roots) {
    const values = vote(id, overlayFlags(0, boolState));
    // A root without children takes part in no election; without its own entry it would come back hidden.
    if (!graph.successors.has(id)) entries.set(id, { named: ALL_FLAGS, values });
  }
  return removeRepeats(graph, entries);
}

type FlagMaps = Required<
  Pick<ChapterDefinition, "availableObjects" | "showObjects" | "selectObjects" | "pickThroughObjects">
>;

export function switchNamespace(id: string, namespaceMap: Readonly<Record<string, string>>): string {
  return Object.hasOwn(namespaceMap, id) ? namespaceMap[id] : id;
}

/** The entries as the four maps of a saved chapter. */
export function convertGraphSync(entries: MinimumSync, namespaceMap: Readonly<Record<string, string>> = {}): FlagMaps {
  const maps: FlagMaps = { availableObjects: {}, showObjects: {}, selectObjects: {}, pickThroughObjects: {} };
  const { availableObjects, showObjects, selectObjects, pickThroughObjects } = maps;
  const targets = [availableObjects, showObjects, selectObjects, pickThroughObjects];
  for (const [objectId, { named, values }] of entries) {
    const id = switchNamespace(objectId, namespaceMap);
    targets.forEach((map, index) => {
      const flag = 1 << index;
      if (!(named & flag)) return;
      const value = (values & flag) !== 0;
      // A document names the objects that clicks pass through, not the pickable ones.
      map[id] = map === pickThroughObjects ? !value : value;
    });
  }
  return maps;
}

const plain: PaintRecipe = { tintColor: false, saturation: false, contrast: false, brightness: false, opacity: false };

/** Each root's paint, and that of every object that differs from the one above it. */
export function calcMinimumPaintState(
  graph: Graph,
  getPaint: (id: string) => PaintRecipe | undefined,
): Record<string, PaintRecipe> {
  const recipes = new Map<string, PaintRecipe>();
  const minimum: Record<string, PaintRecipe> = {};
  // Most objects share their paint by identity, which spares copying and comparing it for each.
  const written = new Map<PaintRecipe, PaintRecipe>();
  walkGraph(graph, (id) => {
    const paint = getPaint(id) ?? plain;
    // An undefined parameter is written as false: JSON would drop it, and the reader would inherit it.
    const recipe = written.get(paint) ?? { ...plain, ...removeAbsent(pickRecipeParameters(paint)) };
    written.set(paint, recipe);
    recipes.set(id, recipe);
    const above = recipes.get(graph.predecessors.get(id) ?? "");
    if (!above || !deepEqual(recipe, above)) minimum[id] = recipe;
  });
  return minimum;
}
