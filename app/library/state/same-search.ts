import type { SearchConfig } from "@app/bookmarks/search/search.records";
import { deepEqual } from "fast-equals";

const withoutEmptyTags = (config: SearchConfig | undefined) =>
  config && { ...config, tags: config.tags.filter(Boolean) };

/** Whether two configurations find the same models. An empty tag stands for a cleared filter and counts as none. */
export function isSameSearch(first: SearchConfig | undefined, second: SearchConfig | undefined): boolean {
  return deepEqual(withoutEmptyTags(first), withoutEmptyTags(second));
}
