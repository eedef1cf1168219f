import type { EngineNodesStateModel } from "./node-state";
import type { NodeStateRecorder } from "./node-state-recorder";
import { type RecordedChange, type SceneObjects, forEachDescendant, recordNodeChange } from "./node-state-updates";

/** Which objects are to be shown or hidden. */
export interface NodesShownChange {
  show?: boolean;
  /** Without ids all objects of the chapter are meant. */
  objectIds?: readonly string[] | null;
  /** Object id to its own value, in place of the other two. */
  patch?: Readonly<Record<string, boolean>> | null;
  setByTween?: boolean;
  includeUnavailable?: boolean;
}

/** Shows or hides objects of the active chapter; the result also tells how to repeat and how to take it back. */
export function applyNodeShownPatch(
  state: EngineNodesStateModel,
  { show = false, objectIds, patch, setByTween = false, includeUnavailable = false }: NodesShownChange,
  scene: SceneObjects,
): RecordedChange | undefined {
  const update = (nodes: NodeStateRecorder): void => {
    if (patch) {
      for (const id in patch) nodes.set(id, "shown", patch[id]);
      return;
    }
    for (const id of objectIds ?? Object.keys(nodes.nodes)) {
      // What lies below an object that takes no part is left alone too.
      if (!nodes.takesPart(id)) continue;
      nodes.set(id, "shown", show);
      nodes.set(id, "shownSetByTween", setByTween);
      if (!objectIds) continue;
      forEachDescendant(scene, id, (below) => {
        nodes.set(below, "shown", show);
        if (setByTween) nodes.set(below, "shownSetByTween", true);
      });
    }
  };
  return recordNodeChange(state, update, true, includeUnavailable);
}
