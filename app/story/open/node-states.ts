import type { Graph } from "@app/engine/nodes/graph";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import { type PaintRecipe, isRecipe, mergeRecipe } from "@app/core/color/paint-recipe";
import { normalizeRecipe } from "@app/core/color/recipe-conversion";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import type { ObjectFlags } from "./story.records";

type Flags = Readonly<ObjectFlags> | null | undefined;

/** The id's own entry: ids such as "toString" name a member of every record. */
function ownEntry<Value>(entries: Readonly<Record<string, Value>> | null | undefined, id: string): Value | undefined {
  return entries && Object.hasOwn(entries, id) ? entries[id] : undefined;
}

/** The authored shown value: the object's own, or that of the nearest ancestor that has one. */
export function getInheritedShown(graph: Graph, id: string, showObjects: Flags): boolean {
  for (let node: string | undefined = id; node !== undefined; node = graph.predecessors.get(node)) {
    if (showObjects && Object.hasOwn(showObjects, node)) return showObjects[node] === true;
  }
  return false;
}

export function hasShownDescendant(graph: Graph, id: string, showObjects: Flags): boolean {
  const children = graph.successors.get(id) ?? [];
  return children.some((child) => showObjects?.[child] === true || hasShownDescendant(graph, child, showObjects));
}

/** Every node with its parent before it. */
function listParentsFirst(graph: Graph): string[] {
  const ids = [...graph.roots.keys()];
  for (const id of ids) ids.push(...(graph.successors.get(id) ?? []));
  return ids;
}

/** The nodes below which the map holds a true entry. */
function findGroupsAboveTrue(graph: Graph, idsParentsFirst: readonly string[], flags: Flags): Set<string> {
  const groups = new Set<string>();
  if (!flags) return groups;
  for (let index = idsParentsFirst.length - 1; index >= 0; index--) {
    const id = idsParentsFirst[index];
    const parent = graph.predecessors.get(id);
    if (parent !== undefined && (flags[id] === true || groups.has(id))) groups.add(parent);
  }
  return groups;
}

/** As the engine paints it: a parameter that the entry doesn't name comes from above, one that is off doesn't. */
function readRecipe(entry: object | undefined, above = ORIGINAL_RECIPE): PaintRecipe {
  if (!isRecipe(entry)) return above;
  // One broken parameter must not keep the whole story from opening: it counts as absent.
  const readable = Object.entries(entry).filter(
    ([, value]) => value !== null && value !== true && typeof value !== "string",
  );
  const own = normalizeRecipe(Object.fromEntries(readable));
  return above === ORIGINAL_RECIPE ? own : mergeRecipe(above, own);
}

/** What a node hands down to those below it. */
interface Inherited {
  shown: boolean;
  available?: boolean;
  passThrough?: boolean;
  paint: PaintRecipe;
}

/**
 * The full state of every node, rebuilt from the few entries that a saved chapter holds. One walk for all nodes: a
 * story with many chapters builds this for each of them before anything shows.
 */
export function buildInitialNodeStates(
  graph: Graph,
  showObjects?: Flags,
  availableObjects?: Flags,
  pickThroughObjects?: Flags,
  synchronization?: Readonly<Record<string, object>> | null,
): ChapterNodeStates {
  const ids = listParentsFirst(graph);
  const aboveShown = findGroupsAboveTrue(graph, ids, showObjects);
  const aboveAvailable = findGroupsAboveTrue(graph, ids, availableObjects);
  const inherited = new Map<string, Inherited>();
  const states: ChapterNodeStates = {};
  for (const id of ids) {
    const above = inherited.get(graph.predecessors.get(id) ?? "");
    const own: Inherited = {
      shown: ownEntry(showObjects, id) ?? above?.shown ?? false,
      available: ownEntry(availableObjects, id) ?? above?.available,
      passThrough: ownEntry(pickThroughObjects, id) ?? above?.passThrough,
      paint: readRecipe(ownEntry(synchronization, id), above?.paint),
    };
    if (graph.successors.has(id)) inherited.set(id, own);
    states[id] = {
      objectId: id,
      checked: false,
      selected: false,
      paint: own.paint,
      pickable: own.passThrough !== true,
      shown: own.shown || aboveShown.has(id),
      shownSetByTween: false,
      available: own.available !== false || aboveAvailable.has(id),
      variant: 0,
    };
  }
  return states;
}
