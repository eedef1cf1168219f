import type { ChapterNodeStates, NodeState } from "@app/engine/nodes/node-state";

/** The id if exactly one object is selected. */
export function getOnlyId(ids: readonly string[]): string | undefined {
  return ids.length === 1 ? ids[0] : undefined;
}

/** Maps each object of the chapter to a value, as actions on many objects expect it. */
export function patchNodes(nodes: ChapterNodeStates, getValue: (node: NodeState) => boolean): Record<string, boolean> {
  return Object.fromEntries(Object.entries(nodes).map(([id, node]) => [id, getValue(node)]));
}
