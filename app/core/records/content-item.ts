import { BookmarkViewMode } from "./bookmark-view-mode";
import { isServiceUrl } from "../util/service-url";

/** The fields of a library item that `normalizeContentItem` reads and writes. */
export interface ContentItem {
  id: string;
  type?: string;
  tags: string[];
  thumbnail_url?: string;
  tour?: boolean;
  animated?: boolean;
  quiz?: boolean;
  lowDefinition?: boolean;
  viewMode?: BookmarkViewMode | string;
}

/** Fills in the fields that follow from an item's id and tags. Changes the item and returns it. */
export function normalizeContentItem<T extends ContentItem>(item: T): T {
  if (item.type === "module") {
    item.id = item.id.replace("Condition.content.", "").replace(".json", "").replaceAll(".", "/");
  }
  if (!Array.isArray(item.tags)) item.tags = [];
  // Untrusted: the URL comes from a document that any user may have written.
  if (item.thumbnail_url && isServiceUrl(item.thumbnail_url)) item.thumbnail_url = "";
  item.tour = item.tags.includes("tour");
  item.animated = item.tags.includes("animated");
  item.quiz = item.tags.includes("quiz");
  item.lowDefinition = item.tags.includes("low definition");
  item.viewMode ||= Object.values(BookmarkViewMode).find((mode) => item.tags.includes(mode)) ?? BookmarkViewMode.All;
  return item;
}
