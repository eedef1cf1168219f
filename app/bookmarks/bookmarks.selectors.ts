/*
 * Defines the NGXS state slice for saved models and the selectors through which it is read. Most
 * of them take the whole slice by the `BOOKMARKS` token and hand out one field by reference, so
 * callers must not change what they get. The sorted list is derived from two of those selectors
 * instead of being stored, which leaves the stored order untouched by a change of the sort option.
 */
import type { SortOption } from "./search/search.records";
import { sortResults } from "./search/sort-options";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { Selector, StateToken } from "@ngxs/store";
import type { Bookmark, BookmarkJob } from "@app/story/open/bookmark";

export interface BookmarksStateModel {
  loading: boolean;
  exporting: boolean;
  copying: boolean;
  saving: boolean;
  bookmarks: Bookmark[];
  selectedBookmark?: Bookmark;
  sort: SortOption;
  /** Ids of the models that a bulk action would take. */
  checkedBookmarks: string[];
  selectedCategory?: string;
  bookmarkJobs: BookmarkJob[];
}

export const BOOKMARKS = new StateToken<BookmarksStateModel>("bookmarks");

/**
 * A job in any other status counts as active, including a status that this code doesn't know.
 */
const FINISHED = ["aborted", "complete", "error"];

/** What others read of the saved models; `BookmarksState` offers it. */
export class BookmarksSelectors {
  @Selector([BOOKMARKS])
  static getUnsortedBookmarks({ bookmarks }: BookmarksStateModel): Bookmark[] {
    return bookmarks;
  }

  @Selector([BOOKMARKS])
  static getCheckedBookmarks({ checkedBookmarks }: BookmarksStateModel): string[] {
    return checkedBookmarks;
  }

  @Selector([BOOKMARKS])
  static getSelectedBookmark({ selectedBookmark }: BookmarksStateModel): Bookmark | undefined {
    return selectedBookmark;
  }

  /**
   * Falls back to `All` both when no model is selected and when the selected one has no view mode.
   */
  @Selector([BOOKMARKS])
  static getSelectedBookmarkViewMode({ selectedBookmark }: BookmarksStateModel): string {
    return selectedBookmark?.viewMode ?? BookmarkViewMode.All;
  }

  @Selector([BOOKMARKS])
  static getLoading({ loading }: BookmarksStateModel): boolean {
    return loading;
  }

  @Selector([BOOKMARKS])
  static getExporting({ exporting }: BookmarksStateModel): boolean {
    return exporting;
  }

  @Selector([BOOKMARKS])
  static getSaving({ saving }: BookmarksStateModel): boolean {
    return saving;
  }

  @Selector([BOOKMARKS])
  static getCopying({ copying }: BookmarksStateModel): boolean {
    return copying;
  }

  @Selector([BOOKMARKS])
  static getSort({ sort }: BookmarksStateModel): SortOption {
    return sort;
  }

  /**
   * Built on two selectors rather than on the slice: a flag such as `saving` can flip without the
   * list being sorted again.
   */
  @Selector([BookmarksSelectors.getUnsortedBookmarks, BookmarksSelectors.getSort])
  static getBookmarks(bookmarks: Bookmark[], { fields, ascending, compareFn }: SortOption): Bookmark[] {
    return sortResults(bookmarks, fields, ascending, compareFn);
  }

  @Selector([BOOKMARKS])
  static getSelectedCategory({ selectedCategory }: BookmarksStateModel): string | undefined {
    return selectedCategory;
  }

  @Selector([BOOKMARKS])
  static getBookmarkJobs({ bookmarkJobs }: BookmarksStateModel): BookmarkJob[] {
    return bookmarkJobs;
  }

  /**
   * Yields the first unfinished job in list order: with a "complete" job followed by two
   * unfinished ones, it is the second entry. Undefined when all are finished or there are none.
   */
  @Selector([BOOKMARKS])
  static getActiveBookmarkJob({ bookmarkJobs }: BookmarksStateModel): BookmarkJob | undefined {
    return bookmarkJobs.find(({ job_status }) => !FINISHED.includes(job_status));
  }
}
