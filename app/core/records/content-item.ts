import { BookmarkViewMode } from "./bookmark-view-mode";
import { isServiceUrl } from "../util/service-url";

/** What the normalizer reads and writes of an item of the model library. */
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
  // It comes from the model's document, which anybody may have written.
  if (item.thumbnail_url && isServiceUrl(item.thumbnail_url)) item.thumbnail_url = "";
  item.tour = item.tags.includes("tour");
  item.animated = item.tags.includes("animated");
  item.quiz = item.tags.includes("quiz");
  item.lowDefinition = item.tags.includes("low definition");
  item.viewMode ||= Object.values(BookmarkViewMode).find((mode) => item.tags.includes(mode)) ?? BookmarkViewMode.All;
  return item;
}
