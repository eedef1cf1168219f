import { BookmarkSaved, type CopyBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";

/** Tells the user that a model is in the library, and what it lacks there. */
export function describeSaved(result: BookmarkSaved | CopyBookmarkSuccess): string {
  const { title } = result.bookmark;
  if (result.lacksCollections) return $localize`"${title}:title:" was saved, but its collections could not be updated.`;
  if (!result.lacksPictures) return $localize`"${title}:title:" saved to your library.`;
  // Saving a copy again would make another one.
  return result instanceof BookmarkSaved
    ? $localize`The model was saved, but a chapter image could not be uploaded. Save again to retry.`
    : $localize`"${title}:title:" was saved, but some of its chapter images could not be copied.`;
}
