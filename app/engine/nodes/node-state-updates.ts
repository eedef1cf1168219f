import { mergeRecipe, type PaintRecipe } from "@app/core/color/paint-recipe";
import type { ChapterNodeStates, EngineNodesStateModel, NodeState, NodeStatePatch } from "./node-state";
import { NodeStateRecorder } from "./node-state-recorder";

/** The part of the scene that updates need: an object's children. */
export interface SceneObjects {
  getObjectById(id: string): SceneObject | null | undefined;
}

interface SceneObject {
  readonly objectId: string;
  readonly children: Iterable<SceneObject>;
}

export interface RecordedChange {
  finalState: EngineNodesStateModel;
  patches: NodeStatePatch[];
  inversePatches: NodeStatePatch[];
}

/** Visits everything below the object, not the object itself. */
export function forEachDescendant(scene: SceneObjects, objectId: string, visit: (id: string) => void): void {
  const walk = (objects: Iterable<SceneObject>): void => {
    for (const object of objects) {
      visit(object.objectId);
      walk(object.children);
    }
  };
  walk(scene.getObjectById(objectId)?.children ?? []);
}

/** Writes one field on all scene descendants that have an entry; the object itself stays as it is. */
export function setChildNodesProperty<Field extends keyof NodeState>(
  scene: SceneObjects,
  objectId: string,
  nodes: NodeStateRecorder,
  field: Field,
  value: NodeState[Field],
): void {
  forEachDescendant(scene, objectId, (id) => nodes.set(id, field, value));
}

/** Copies one field of the objects and of everything below them from another chapter. */
export function copyNodeStateProperty<Field extends keyof NodeState>(
  scene: SceneObjects,
  source: Readonly<ChapterNodeStates>,
  target: NodeStateRecorder,
  objectIds: readonly string[],
  field: Field,
): void {
  const copy = (id: string): void => {
    if (source[id]) target.set(id, field, structuredClone(source[id][field]));
  };
  for (const id of objectIds) {
    copy(id);
    forEachDescendant(scene, id, copy);
  }
}

/**
 * Runs an update of the active chapter's node states and publishes what it changed: in `patches` and, with
 * `log`, in the chapter's change log. Nothing comes back without an active chapter.
 */
export function recordNodeChange(
  state: EngineNodesStateModel,
  update: (nodes: NodeStateRecorder) => void,
  log = true,
  includeUnavailable = true,
): RecordedChange | undefined {
  const { activeChapterId, nodeState } = state;
  const nodes = nodeState?.[activeChapterId ?? ""];
  if (activeChapterId === undefined || !nodes) return undefined;
  const recorder = new NodeStateRecorder(nodes, activeChapterId, includeUnavailable);
  update(recorder);
  const { patches, inversePatches } = recorder;
  const changed = { ...state, nodeState: { ...nodeState, [activeChapterId]: recorder.nodes } };
  return { finalState: publishPatches(changed, patches, log), patches, inversePatches };
}

/** How many more entries a chapter's log takes before it is shortened. */
const LOG_STEP = 8192;

/** Each field's latest patch, by the field's path. */
export function getLatestPatches(patches: readonly NodeStatePatch[]): Map<string, NodeStatePatch> {
  const latest = new Map<string, NodeStatePatch>();
  for (const patch of patches) latest.set(patch.path.join("/"), patch);
  return latest;
}

/** Appends to a change log. Now and then it drops what later changes overwrote: replaying needs the last value only. */
export function appendToLog(log: NodeStatePatch[], patches: NodeStatePatch[]): NodeStatePatch[] {
  const appended = log.concat(patches);
  if (Math.floor(appended.length / LOG_STEP) === Math.floor(log.length / LOG_STEP)) return appended;
  return [...getLatestPatches(appended).values()];
}

/** Appends patches of inactive chapters to those chapters' logs. */
export function logElsewhere(
  logs: EngineNodesStateModel["patchesForChapter"],
  patches: readonly NodeStatePatch[],
): EngineNodesStateModel["patchesForChapter"] {
  const changed = { ...logs };
  for (const id of new Set(patches.map(({ path }) => String(path[1])))) {
    const own = patches.filter(({ path }) => path[1] === id);
    changed[id] = appendToLog(changed[id] ?? [], own);
  }
  return changed;
}

export function publishPatches(
  state: EngineNodesStateModel,
  patches: NodeStatePatch[],
  log = true,
): EngineNodesStateModel {
  const { activeChapterId, patchesForChapter } = state;
  if (!log || activeChapterId === undefined) return { ...state, patches };
  const chapterLog = appendToLog(patchesForChapter[activeChapterId] ?? [], patches);
  return { ...state, patches, patchesForChapter: { ...patchesForChapter, [activeChapterId]: chapterLog } };
}

/** Which objects get which value: a map of single ones, else one value for the listed objects or for all. */
export interface NodeValues<Value> {
  value: Value;
  objectIds?: readonly string[] | null;
  patch?: Readonly<Record<string, Value>> | null;
}

export function updateFlags(
  scene: SceneObjects,
  nodes: NodeStateRecorder,
  fields: readonly ("checked" | "pickable" | "available")[],
  { value, objectIds, patch }: NodeValues<boolean>,
): void {
  for (const field of fields) {
    if (patch) for (const id in patch) nodes.set(id, field, patch[id]);
    else {
      for (const id of objectIds ?? Object.keys(nodes.nodes)) {
        nodes.set(id, field, value);
        if (objectIds) setChildNodesProperty(scene, id, nodes, field, value);
      }
    }
  }
}

export function updatePaint(
  scene: SceneObjects,
  nodes: NodeStateRecorder,
  { value, objectIds, patch }: NodeValues<PaintRecipe | null>,
): void {
  // Most objects share a few paints: each needs to be merged only once.
  const mergedByRecipe = new Map<PaintRecipe | null, Map<PaintRecipe, PaintRecipe>>();
  const merge = (current: PaintRecipe, recipe = value): PaintRecipe => {
    let merged = mergedByRecipe.get(recipe);
    if (!merged) mergedByRecipe.set(recipe, (merged = new Map()));
    let result = merged.get(current);
    if (!result) merged.set(current, (result = mergeRecipe(current, recipe)));
    return result;
  };
  if (patch) {
    for (const id in patch) {
      const node = nodes.nodes[id];
      if (node) nodes.set(id, "paint", merge(node.paint, patch[id] ?? null));
    }
    return;
  }
  for (const id of objectIds ?? Object.keys(nodes.nodes)) {
    const node = nodes.nodes[id];
    if (node) nodes.set(id, "paint", merge(node.paint));
    const own = nodes.nodes[id]?.paint;
    // Descendants get the group's paint, whatever theirs was.
    if (objectIds && own) setChildNodesProperty(scene, id, nodes, "paint", own);
  }
}

/** A copied chapter's change log, addressed to the copy. */
export function readdressPatches(patches: readonly NodeStatePatch[], chapterId: string): NodeStatePatch[] {
  return patches.map((patch) => ({ ...patch, path: patch.path.with(1, chapterId) }));
}
