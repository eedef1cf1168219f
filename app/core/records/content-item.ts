import { BookmarkViewMode } from "./bookmark-view-mode";
import { isServiceUrl } from "../util/service-url";

/** The fields of a library item that `normalizeContentItem` reads and writes. */
export interface ContentItem {
  id: string;
  type?: string;
  title?: string;
  description?: string;
  tags: string[];
  thumbnail_url?: string;
  tour?: boolean;
  animated?: boolean;
  quiz?: boolean;
  lowDefinition?: boolean;
  viewMode?: BookmarkViewMode | string;
}

/** They come from documents that any user may have written: a field that isn't text mustn't cost the whole list. */
const TEXT_FIELDS = ["title", "description", "thumbnail_url"] as const;

/** Fills in the fields that follow from an item's id and tags. Changes the item and returns it. */
export function normalizeContentItem<T extends ContentItem>(item: T): T {
  if (item.type === "module") {
    item.id = item.id.replace("Condition.content.", "").replace(".json", "").replaceAll(".", "/");
  }
  for (const field of TEXT_FIELDS) if (typeof (item[field] ?? "") !== "string") item[field] = "";
  item.tags = Array.isArray(item.tags) ? item.tags.filter((tag) => typeof tag === "string") : [];
  if (item.thumbnail_url && isServiceUrl(item.thumbnail_url)) item.thumbnail_url = "";
  item.tour = item.tags.includes("tour");
  item.animated = item.tags.includes("animated");
  item.quiz = item.tags.includes("quiz");
  item.lowDefinition = item.tags.includes("low definition");
  item.viewMode ||= Object.values(BookmarkViewMode).find((mode) => item.tags.includes(mode)) ?? BookmarkViewMode.All;
  return item;
}

/** Whether a library model opens as its quiz. Lessons that only end with questions are tours, too. */
export const isQuizModule = ({ type, quiz, tour }: Partial<ContentItem>): boolean =>
  type === "module" && !!quiz && !tour;
