/** One recorded change. Items of lists are named by their ids, so that it still fits after a reorder. */
export interface StatePatch {
  op: "replace" | "add" | "remove";
  path: (string | number)[];
  value?: unknown;
  /** For an added item: the item before it, or null at the start of the list. */
  after?: string | null;
}
