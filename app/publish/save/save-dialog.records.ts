import type {
  BookmarkSaved,
  CopyBookmarkSuccess,
  UpdateBookmarkCollectionsSuccess,
} from "@app/bookmarks/bookmarks.actions";
import type { BookmarkAction } from "@app/library/bulk/bookmark-action";
import type { Bookmark } from "@app/story/open/bookmark";

export interface SaveDialogData {
  bookmark: Bookmark;
  /** `Manage`, `AddToMyLibrary`, `Duplicate`, `SaveFromEdit` or `SaveFromView`. */
  action: BookmarkAction;
  /** Shown above the form. */
  message?: string;
}

export type SaveDialogResult = BookmarkSaved | CopyBookmarkSuccess | UpdateBookmarkCollectionsSuccess;

export interface SaveFormValue {
  title: string;
  addTo: "private" | "team";
  modelPermissions: "view" | "viewEdit";
  publicAccess: boolean;
  selectedCollections: number[];
  includeViewChanges: boolean;
}
