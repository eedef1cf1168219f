import type { Graph } from "@app/engine/graph";
import type { ChapterNodeStates, EngineNodesStateModel, NodeState, NodeStatePatch } from "@app/engine/node-state";
import { type PaintRecipe, isRecipe } from "@app/studio/editors/paint-recipe";
import { normalizeRecipe } from "@app/studio/editors/recipe-conversion";
import { ORIGINAL_RECIPE } from "@app/studio/editors/recipe-presets";
import type { ObjectFlags } from "./story.records";

type Flags = Readonly<ObjectFlags> | null | undefined;

/** The authored shown value: the object's own, or that of the nearest ancestor that has one. */
export function getInheritedShown(graph: Graph, id: string, showObjects: Flags): boolean {
  for (let node: string | undefined = id; node !== undefined; node = graph.predecessors.get(node)) {
    if (showObjects && node in showObjects) return showObjects[node] === true;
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

function readRecipe(recipe: object | undefined): PaintRecipe | undefined {
  // A recipe without any colour counts too: it keeps an object plain below a painted one.
  return isRecipe(recipe) ? normalizeRecipe(recipe) : undefined;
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
      shown: showObjects && id in showObjects ? showObjects[id] === true : (above?.shown ?? false),
      available: availableObjects?.[id] ?? above?.available,
      passThrough: pickThroughObjects?.[id] ?? above?.passThrough,
      paint: readRecipe(synchronization?.[id]) ?? above?.paint ?? ORIGINAL_RECIPE,
    };
    inherited.set(id, own);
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

/** What "[Engine Nodes] update nodes shown" asks for. */
export interface NodesShownChange {
  show?: boolean;
  objectIds?: readonly string[] | null;
  /** Object id to its own value, in place of the other two. */
  patch?: Readonly<Record<string, boolean>> | null;
  setByTween?: boolean;
  includeUnavailable?: boolean;
}

interface SceneObject {
  objectId: string;
  children?: Iterable<SceneObject> | null;
}

/** The part of the scene service that knows what lies below an object. */
export interface SceneObjectSource {
  getObjectById(id: string): SceneObject | null | undefined;
}

type ShownFields = Partial<Pick<NodeState, "shown" | "shownSetByTween">>;

function* listDescendants(object: SceneObject | null | undefined): Generator<string> {
  for (const child of object?.children ?? []) {
    yield child.objectId;
    yield* listDescendants(child);
  }
}

function takesPart(node: NodeState | undefined, { includeUnavailable }: NodesShownChange): node is NodeState {
  return !!node && (node.available || !!includeUnavailable);
}

/** The fields to write, by object id. Objects that take no part, and what lies below them, are left alone. */
function findShownFields(
  change: NodesShownChange,
  nodes: ChapterNodeStates,
  scene: SceneObjectSource,
): Map<string, ShownFields> {
  const fields = new Map<string, ShownFields>();
  const { patch, objectIds, show = false, setByTween = false } = change;
  if (patch) {
    for (const id in patch) fields.set(id, { shown: patch[id] });
    return fields;
  }
  for (const id of objectIds ?? Object.keys(nodes)) {
    if (!takesPart(nodes[id], change)) continue;
    fields.set(id, { shown: show, shownSetByTween: setByTween });
    if (!objectIds) continue;
    for (const below of listDescendants(scene.getObjectById(id))) {
      fields.set(below, { ...fields.get(below), shown: show, ...(setByTween && { shownSetByTween: true }) });
    }
  }
  return fields;
}

export interface NodesShownResult {
  finalState: EngineNodesStateModel;
  patches: NodeStatePatch[];
  inversePatches: NodeStatePatch[];
}

/** Shows or hides objects of the active chapter; the result also tells how to repeat and how to take it back. */
export function applyNodeShownPatch(
  state: EngineNodesStateModel,
  change: NodesShownChange,
  scene: SceneObjectSource,
): NodesShownResult | undefined {
  const { activeChapterId: chapterId, nodeState } = state;
  if (!chapterId || !nodeState) return undefined;
  const nodes = { ...nodeState[chapterId] };
  const patches: NodeStatePatch[] = [];
  const inversePatches: NodeStatePatch[] = [];
  for (const [id, fields] of findShownFields(change, nodes, scene)) {
    const node = nodes[id];
    if (!takesPart(node, change)) continue;
    for (const [name, value] of Object.entries(fields)) {
      const before = node[name as keyof ShownFields];
      if (before === value) continue;
      const path = ["nodeState", chapterId, id, name];
      patches.push({ op: "replace", path, value });
      inversePatches.push({ op: "replace", path, value: before });
      nodes[id] = { ...nodes[id], [name]: value };
    }
  }
  const log = state.patchesForChapter[chapterId] ?? [];
  const finalState = {
    ...state,
    nodeState: { ...nodeState, [chapterId]: nodes },
    patches,
    patchesForChapter: { ...state.patchesForChapter, [chapterId]: [...log, ...patches] },
  };
  return { finalState, patches, inversePatches };
}
