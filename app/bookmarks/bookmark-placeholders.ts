/*
 * Builds blank models to fill a list; both dates hold the moment of creation, so they are valid
 * ISO texts.
 */
import { Bookmark } from "@app/story/open/bookmark";

/** Stands for a model while the list loads. */
export function createMockBookmark(animatedTour: boolean): Bookmark {
  const now = new Date().toISOString();
  const texts = ["module_name", "description", "author", "author_first_name", "author_last_name"] as const;
  return Object.assign(new Bookmark(), Object.fromEntries(texts.map((field) => [field, ""])), {
    last_editor: "",
    last_editor_first_name: "",
    last_editor_last_name: "",
    thumbnail_url: "",
    cost: 0,
    create_date_time: now,
    update_date_time: now,
    is_owner: true,
    ...(animatedTour && { animated: true, tour: true }),
  });
}

/**
 * Models at even positions are animated tours: the default five have three, at 0, 2 and 4.
 */
export function createMockBookmarks(count = 5): Bookmark[] {
  return Array.from({ length: count }, (_, index) => createMockBookmark(index % 2 === 0));
}
