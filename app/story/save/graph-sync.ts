import { removeAbsent } from "@app/core/util/records";
import {
  type RuleMap,
  SynchronizeRule,
  type VoterMap,
  electLevel,
  getParentsAtDepth,
} from "@app/engine/nodes/election";
import { type Graph, type StateValues, walkGraph } from "@app/engine/nodes/graph";
import { type PaintRecipe, pickRecipeParameters } from "@app/core/color/paint-recipe";
import { deepEqual } from "fast-equals";
import type { ChapterDefinition, ObjectFlags } from "../open/story.records";

const FLAGS = ["available", "shown", "selected", "pickable"] as const;
const rules: RuleMap = Object.fromEntries(FLAGS.map((flag) => [flag, SynchronizeRule.MajorityWins]));

/** Object id to the flags that a reader can't derive from the objects above. */
export type MinimumSync = Map<string, Partial<StateValues>>;

/** Every node's flags: its own votes over those of the node above, over the defaults. */
function getEffectiveFlags(graph: Graph, votes: ReadonlyMap<string, Partial<StateValues>>): Map<string, StateValues> {
  const flags = new Map<string, StateValues>();
  walkGraph(graph, (id) => {
    const above = flags.get(graph.predecessors.get(id) ?? "") ?? graph.nodes.get(id)?.boolState ?? {};
    const own = votes.get(id);
    const effective: StateValues = {};
    for (const flag of FLAGS) effective[flag] = !!(own && flag in own ? own[flag] : above[flag]);
    flags.set(id, effective);
  });
  return flags;
}

/** Elects the parents of one depth; each gets an entry, and so does every child that voted otherwise. */
function electDepth(graph: Graph, voters: VoterMap, depth: number, entries: MinimumSync): VoterMap {
  const parents = getParentsAtDepth(graph, voters.keys(), depth);
  const { results, remainingVoters } = electLevel(graph, voters, parents, rules);
  results.forEach((result, index) => {
    const dissent: MinimumSync = new Map();
    const entry: StateValues = {};
    for (const flag of FLAGS) {
      const { result: value, dissenters } = result[flag];
      entry[flag] = value;
      for (const id of dissenters) dissent.set(id, { ...dissent.get(id), [flag]: !value });
    }
    entries.set(parents[index], entry);
    for (const [id, own] of dissent) entries.set(id, own);
  });
  return remainingVoters;
}

/** Drops what a group repeats of the group above it. */
function removeRepeats(graph: Graph, entries: MinimumSync): void {
  const repeats: [string, string][] = [];
  for (const [id, entry] of entries) {
    const above = entries.get(graph.predecessors.get(id) ?? "");
    if (!above || !graph.successors.has(id)) continue;
    for (const flag of Object.keys(entry)) if (entry[flag] === above[flag]) repeats.push([id, flag]);
  }
  for (const [id, flag] of repeats) {
    const { [flag]: _, ...rest } = entries.get(id)!;
    if (Object.keys(rest).length) entries.set(id, rest);
    else entries.delete(id);
  }
}

/**
 * Reduces the flags of all objects to the few that a saved chapter needs, by a vote from the leaves up: a group takes
 * what most of its children have, and only those that differ are named.
 */
export function getMinimumGraphSync(graph: Graph, votes: ReadonlyMap<string, Partial<StateValues>>): MinimumSync {
  const effective = getEffectiveFlags(graph, votes);
  const leaves = [...graph.nodes.values()].filter(({ id }) => !graph.successors.has(id));
  const entries: MinimumSync = new Map();
  let voters: VoterMap = new Map(leaves.map(({ id }) => [id, effective.get(id) ?? {}]));
  const deepest = leaves.reduce((depth, leaf) => Math.max(depth, leaf.depth), 0);
  for (let depth = deepest - 1; depth >= 0; depth--) voters = electDepth(graph, voters, depth, entries);
  removeRepeats(graph, entries);
  // A root without children takes part in no election; without its own entry it would come back hidden.
  for (const { id } of leaves) if (graph.roots.has(id)) entries.set(id, effective.get(id) ?? {});
  return entries;
}

type FlagMaps = Required<
  Pick<ChapterDefinition, "availableObjects" | "showObjects" | "selectObjects" | "pickThroughObjects">
>;

export function switchNamespace(id: string, namespaceMap: Readonly<Record<string, string>>): string {
  return namespaceMap[id] ?? id;
}

/** The entries as the four maps of a saved chapter. */
export function convertGraphSync(entries: MinimumSync, namespaceMap: Readonly<Record<string, string>> = {}): FlagMaps {
  const maps: FlagMaps = { availableObjects: {}, showObjects: {}, selectObjects: {}, pickThroughObjects: {} };
  const write = (map: ObjectFlags, id: string, value: boolean | undefined) => {
    if (value !== undefined) map[id] = value;
  };
  for (const [objectId, { available, shown, selected, pickable }] of entries) {
    const id = switchNamespace(objectId, namespaceMap);
    write(maps.availableObjects, id, available);
    write(maps.showObjects, id, shown);
    write(maps.selectObjects, id, selected);
    write(maps.pickThroughObjects, id, pickable === undefined ? undefined : !pickable);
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
