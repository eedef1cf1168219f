import type { ChapterNodeStates, NodeState } from "@app/engine/nodes/node-state";

/** The id when exactly one object is chosen. */
export function getOnlyId(ids: readonly string[]): string | undefined {
  return ids.length === 1 ? ids[0] : undefined;
}

/** A value for every object of the chapter, as the actions on many objects take it. */
export function patchNodes(nodes: ChapterNodeStates, getValue: (node: NodeState) => boolean): Record<string, boolean> {
  return Object.fromEntries(Object.entries(nodes).map(([id, node]) => [id, getValue(node)]));
}
