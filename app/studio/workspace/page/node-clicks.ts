/*
 * Turns a click into store actions, chosen by Shift first and then by the tool. A click on empty
 * space unchecks everything unless Shift is held.
 */
import { Tool } from "@app/core/records/tool";
import { type ClickNode, ExpandViewTreeNode } from "@app/engine/engine.actions";
import { UpdateNodesChecked, UpdateNodesSelected, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import type { Store } from "@ngxs/store";

/** A click on the model under the Select and Hide tools; Shift toggles the object under every tool. */
export function handleNodeClick(store: Store, { node, event }: ClickNode, nodes: ChapterNodeStates, tool: Tool): void {
  // A gesture event carries the DOM event in srcEvent; a plain event stands for itself, and null
  // stays null.
  const { srcEvent = event } = (event ?? {}) as { srcEvent?: Event };
  const shift = !!(srcEvent as MouseEvent | null)?.shiftKey;
  if (!node) {
    if (!shift) store.dispatch(new UpdateNodesChecked(false));
    return;
  }
  const { id } = node;
  const checked = !!nodes[id]?.checked;
  if (shift) {
    store.dispatch([new UpdateNodesChecked(!checked, [id]), new UpdateNodesSelected(id)]);
  } else if (tool === Tool.Hide) {
    store.dispatch(new UpdateNodesShown(false, [id]));
  } else if (tool === Tool.Select) {
    store.dispatch(new UpdateNodesChecked(false));
    // Uses the state from before the clearing, so clicking a checked object leaves it unchecked.
    if (!checked) store.dispatch([new UpdateNodesChecked(true, [id]), new UpdateNodesSelected(id)]);
    store.dispatch(new ExpandViewTreeNode(node));
  }
}
