/*
 * Declares the messages that ask for work on bookmarks and report how it ended. NGXS matches
 * handlers by the static type text, so each text must stay unique; the public constructor
 * parameters are the payload. Outcomes are actions of their own, and many repeat the request's
 * data so that a handler can tell what they answer. Bulk copying and deleting also have a stage
 * that names a job id. There is no logic here beyond default arguments.
 */
import type { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import type { ExportType } from "@app/core/environment/environment.types";
import type {
  Bookmark,
  BookmarkCollectionUpdate,
  BookmarkEntry,
  BookmarkJob,
  BookmarkJobType,
  CollectionRecord,
  CopySourceItem,
  GroupGrant,
  RemovedCollections,
} from "@app/story/open/bookmark";
import type { SortOption } from "./search/search.records";
import type { WidgetOptions } from "@app/core/view/view-ui.records";
import type { Opening, Story } from "@app/story/open/story.records";

/**
 * The language has to be given here, whereas SelectBookmark and CopyBookmark fall back to "en".
 */
export class BookmarksLoad {
  static readonly type = "[Bookmarks] Load";
  constructor(
    public query: string,
    public lang: string,
  ) {}
}

/**
 * The id may be a number or a text, and 7 and "7" are not strictly equal, so convert before
 * comparing.
 */
export class LoadOrganizationBookmarks {
  static readonly type = "[Bookmarks] Load Organization Bookmarks";
  constructor(
    public organizationId: string | number,
    public query: string,
    public lang: string,
  ) {}
}

/**
 * Both ids have the same type, so the compiler won't notice when they are swapped: the
 * organization's comes first.
 */
export class LoadCollectionBookmarks {
  static readonly type = "[Bookmarks] Load Collection Bookmarks";
  constructor(
    public organizationId: string | number,
    public collectionId: string | number,
    public query: string,
    public lang: string,
  ) {}
}

/**
 * Holds the models alone, without query or organization, so it doesn't say which load it answers.
 */
export class BookmarksLoadSuccess {
  static readonly type = "[Bookmarks] Load Success";
  constructor(public result: Bookmark[]) {}
}

/**
 * Has the same values and defaults as the saver's getBookmarkSource, where a preview makes the id
 * and type irrelevant.
 */
export class SelectBookmark {
  static readonly type = "[Bookmarks] Select Bookmark";
  constructor(
    public id: string,
    public type: ExportType,
    public preview = false,
    public lang = "en",
  ) {}
}

/**
 * The record may be null or absent, so a handler must expect a success that found nothing.
 */
export class SelectBookmarkSuccess {
  static readonly type = "[Bookmarks] Select Bookmark Success";
  constructor(public bookmark?: Bookmark | null) {}
}

export class SetBookmarkText {
  static readonly type = "[Bookmarks] Set Bookmark Text";
  constructor(public title: string) {}
}

export class SetBookmarkViewMode {
  static readonly type = "[Bookmarks] Set Bookmark View Mode";
  constructor(public viewMode: BookmarkViewMode) {}
}

/**
 * Created without an argument, it stands for no category.
 */
export class SetSelectedCategory {
  static readonly type = "[Bookmarks] Set Selected Category";
  constructor(public category?: string) {}
}

export class Sort {
  static readonly type = "[Bookmarks] Sort";
  constructor(public sort: SortOption) {}
}

/**
 * States the wanted value instead of asking for a toggle, so a repeated action means the same as
 * the first.
 */
export class CheckBookmark {
  static readonly type = "[Bookmarks] Check Bookmark";
  constructor(
    public id: string,
    public checked: boolean,
  ) {}
}

/**
 * Takes a list of ids where CheckBookmark takes one; an empty list is valid.
 */
export class SetCheckedBookmarks {
  static readonly type = "[Bookmarks] Set Checked Bookmarks";
  constructor(public ids: string[]) {}
}

export class ClearBookmarks {
  static readonly type = "[Bookmarks] Clear Bookmarks";
}

/**
 * Like ClearBookmarks it has no payload, so the type text is all that tells the two apart.
 */
export class BookmarksReset {
  static readonly type = "[Bookmarks] Reset";
}

/** With `serializeScene` the open story is saved; otherwise only the entry's own fields change. */
export class SaveBookmark {
  static readonly type = "[Bookmarks] Save Bookmark";
  /** Of the story that is saved, once the save has begun. */
  opening?: Opening;
  /**
   * An entry without an id is saved as a new model when the scene is serialized. The camera
   * setting matters in that case only; the other path of the saver's save method never reads it.
   */
  constructor(
    public bookmarkEntry: BookmarkEntry,
    public serializeScene: boolean,
    public includeCameraPositions = false,
  ) {}
}

/**
 * The model is stored even if a flag is set: the flags report side steps that failed, and both are
 * false unless given. The saver supplies the record, the document and lacksPictures;
 * lacksCollections has to come from elsewhere.
 */
export class BookmarkSaved {
  static readonly type = "[Bookmarks] Bookmark Saved";
  constructor(
    public bookmark: Bookmark,
    public story: Story,
    public method: "save" | "update",
    /** A new chapter thumbnail could not be uploaded, so `story` still names the old one. */
    public lacksPictures = false,
    /** The change of the model's collections was refused. */
    public lacksCollections = false,
  ) {}
}

/**
 * Carries the whole entry and not just an id, because an entry for a new model has none.
 */
export class BookmarkSaveFailed {
  static readonly type = "[Bookmarks] Bookmark Save Failed";
  constructor(
    public bookmarkEntry: BookmarkEntry,
    public error: unknown,
  ) {}
}

/**
 * Has no payload, so it cannot name one save among several.
 */
export class CancelSaveBookmark {
  static readonly type = "[Bookmarks] Cancel Save Bookmark";
}

export class DeleteBookmark {
  static readonly type = "[Bookmarks] Delete Bookmark";
  constructor(public bookmarkId: string) {}
}

export class BookmarkDeleteSuccess {
  static readonly type = "[Bookmarks] Bookmark Delete Success";
  constructor(public bookmarkId: string) {}
}

/**
 * Repeats the id from the request, so a handler knows which model is still there when several
 * deletions run.
 */
export class BookmarkDeleteFail {
  static readonly type = "[Bookmarks] Bookmark Delete Fail";
  constructor(
    public bookmarkId: string,
    public error: unknown,
  ) {}
}

/**
 * The saver's copy method turns groupAccess into a list of one grant and hands attempt on inside
 * the entry. It doesn't read the collections, so adding the copy to them is a separate step.
 */
export class CopyBookmark {
  static readonly type = "[Bookmarks] Copy Bookmark";
  constructor(
    public id: string,
    public title: string,
    public type: ExportType,
    public lang = "en",
    public groupAccess?: GroupGrant,
    public collections?: CollectionRecord[],
    public attempt?: string,
    public publicAccess?: boolean,
  ) {}
}

/**
 * The record and document are those of the copy, not of the source. Both flags can be set although
 * the copy exists.
 */
export class CopyBookmarkSuccess {
  static readonly type = "[Bookmarks] Copy Bookmark Success";
  constructor(
    public bookmark: Bookmark,
    public story: Story,
    /** Some of the source's chapter images could not be stored for the copy. */
    public lacksPictures = false,
    /** The requested collections refused the copy. */
    public lacksCollections = false,
  ) {}
}

export class CopyBookmarkFailure {
  static readonly type = "[Bookmarks] Copy Bookmark Failure";
  constructor(
    public id: string,
    public error: unknown,
  ) {}
}

export class CancelCopyBookmark {
  static readonly type = "[Bookmarks] Cancel Copy Bookmark";
}

/**
 * The defaults allow a one-sided change: given a bookmark and one collection, it adds to that
 * collection and removes nothing. Default arguments are evaluated per call, so instances don't
 * share an array or a map.
 */
export class UpdateBookmarkCollections {
  static readonly type = "[Bookmarks] Update Bookmark Collections";
  constructor(
    public bookmark: Bookmark,
    public addCollections: CollectionRecord[] = [],
    public removeCollections: RemovedCollections = new Map(),
  ) {}
}

/**
 * Unlike the request, both sides are required here; pass an empty list or map for a side that had
 * no change.
 */
export class UpdateBookmarkCollectionsSuccess {
  static readonly type = "[Bookmarks] Update Bookmark Collections Success";
  constructor(
    public bookmark: Bookmark,
    public addCollections: CollectionRecord[],
    public removeCollections: RemovedCollections,
  ) {}
}

/**
 * Says what was attempted but not why it failed, as there is no error among its values.
 */
export class UpdateBookmarkCollectionsError {
  static readonly type = "[Bookmarks] Update Bookmark Collections Error";
  constructor(
    public bookmark: Bookmark,
    public addCollections: CollectionRecord[],
    public removeCollections: RemovedCollections,
  ) {}
}

/**
 * Reports the additions by themselves, for a change whose two halves can end differently.
 */
export class AddBookmarkCollectionsSuccess {
  static readonly type = "[Bookmarks] Add Bookmark Collections Success";
  constructor(
    public bookmark: Bookmark,
    public collections: CollectionRecord[],
  ) {}
}

export class AddBookmarkCollectionsError {
  static readonly type = "[Bookmarks] Add Bookmark Collections Error";
  constructor(
    public bookmark: Bookmark,
    public collections: CollectionRecord[],
  ) {}
}

/**
 * Removals come as a map, whereas additions are a plain array, so the two need different loops.
 */
export class RemoveBookmarkCollectionsSuccess {
  static readonly type = "[Bookmarks] Remove Bookmark Collections Success";
  constructor(
    public bookmark: Bookmark,
    public collections: RemovedCollections,
  ) {}
}

export class RemoveBookmarkCollectionsError {
  static readonly type = "[Bookmarks] Remove Bookmark Collections Error";
  constructor(
    public bookmark: Bookmark,
    public collections: RemovedCollections,
  ) {}
}

/**
 * The order differs from that of BookmarkExporter.exportBookmarks: here the language and the user
 * app precede the widget options. Those options may be missing although the exporter requires
 * them, and the viewer dimensions aren't included, so whoever passes the values on must supply
 * both.
 */
export class ExportBookmarks {
  static readonly type = "[Bookmarks] Export Bookmarks";
  constructor(
    public bookmarks: Bookmark[],
    public organizationId: string | number | undefined,
    public collections: CollectionRecord[],
    public widgetURL: string,
    public userLanguage: string,
    public userApp: unknown,
    public widgetOptions?: WidgetOptions,
    public offlineEnabled?: boolean,
    public productAccountId?: string,
  ) {}
}

export class ExportBookmarksSuccess {
  static readonly type = "[Bookmarks] Export Bookmarks Success";
  constructor(public bookmarks: Bookmark[]) {}
}

/**
 * Names the models of the failed export but gives no cause.
 */
export class ExportBookmarksError {
  static readonly type = "[Bookmarks] Export Bookmarks Error";
  constructor(public bookmarks: Bookmark[]) {}
}

export class GetBookmarkJobs {
  static readonly type = "[Bookmarks] Get Bookmark Jobs";
}

export class GetBookmarkJobsSuccess {
  static readonly type = "[Bookmarks] Get Bookmark Jobs Success";
  constructor(public bookmarkJobs: BookmarkJob[]) {}
}

export class GetBookmarkJobsFailure {
  static readonly type = "[Bookmarks] Get Bookmark Jobs Failure";
  constructor(public error: unknown) {}
}

/**
 * Has the same payload as GetBookmarkJobsSuccess, yet handlers of one don't run for the other,
 * since their type texts differ.
 */
export class SetBookmarkJobs {
  static readonly type = "[Bookmarks] Set Bookmark Jobs";
  constructor(public bookmarkJobs: BookmarkJob[]) {}
}

/**
 * The job is named by id and type together, and both outcomes repeat the pair.
 */
export class CancelBookmarkJob {
  static readonly type = "[Bookmarks] Cancel Bookmark Job";
  constructor(
    public jobId: string,
    public jobType: BookmarkJobType,
  ) {}
}

export class CancelBookmarkJobSuccess {
  static readonly type = "[Bookmarks] Cancel Bookmark Job Success";
  constructor(
    public jobId: string,
    public jobType: BookmarkJobType,
  ) {}
}

export class CancelBookmarkJobFail {
  static readonly type = "[Bookmarks] Cancel Bookmark Job Fail";
  constructor(
    public jobId: string,
    public jobType: BookmarkJobType,
    public error: unknown,
  ) {}
}

export class BulkCopyBookmarks {
  static readonly type = "[Bookmarks] Bulk Copy Bookmarks";
  constructor(public copyBookmarkModels: CopySourceItem[]) {}
}

/**
 * Adds the job's id to the models of the request. The later Complete and Error actions carry
 * neither, so a handler that needs them then must keep them from here.
 */
export class BulkCopyBookmarksProcessing {
  static readonly type = "[Bookmarks] Bulk Copy Bookmarks Processing";
  constructor(
    public copyBookmarkModels: CopySourceItem[],
    public jobId: string,
  ) {}
}

export class BulkCopyBookmarksFailure {
  static readonly type = "[Bookmarks] Bulk Copy Bookmarks Failure";
  constructor(
    public copyBookmarkModels: CopySourceItem[],
    public error: unknown,
  ) {}
}

export class BulkCopyBookmarksComplete {
  static readonly type = "[Bookmarks] Bulk Copy Bookmarks Complete";
}

/**
 * Carries nothing, while BulkCopyBookmarksFailure still has the models and the cause.
 */
export class BulkCopyBookmarksError {
  static readonly type = "[Bookmarks] Bulk Copy Bookmarks Error";
}

export class BulkDeleteBookmark {
  static readonly type = "[Bookmarks] Bulk Delete Bookmark";
  constructor(public bookmarkIds: string[]) {}
}

/**
 * The ids are called deleteBookmarkIds here but bookmarkIds in the request and in the failure.
 */
export class BookmarkBulkDeleteProcessing {
  static readonly type = "[Bookmarks] Bookmark Bulk Delete Processing";
  constructor(
    public deleteBookmarkIds: string[],
    public jobId: string,
  ) {}
}

export class BookmarkBulkDeleteFail {
  static readonly type = "[Bookmarks] Bookmark Bulk Delete Fail";
  constructor(
    public bookmarkIds: string[],
    public error: unknown,
  ) {}
}

export class BookmarkBulkDeleteComplete {
  static readonly type = "[Bookmarks] Bookmark Bulk Delete Complete";
}

/**
 * Without ids or a cause, unlike BookmarkBulkDeleteFail, so it can't say which models were
 * concerned.
 */
export class BulkDeleteBookmarksError {
  static readonly type = "[Bookmarks] Bulk Delete Bookmarks Error";
}

/**
 * One group id holds for the whole batch, so updates for two groups need two actions.
 */
export class BulkUpdateBookmarkCollections {
  static readonly type = "[Bookmarks] Bulk Update Bookmark Collections";
  constructor(
    public groupId: string | number,
    public updates: BookmarkCollectionUpdate[],
  ) {}
}

/**
 * Leaves out the group id, as the error action does; a handler has only the updates to go by.
 */
export class BulkUpdateBookmarkCollectionsSuccess {
  static readonly type = "[Bookmarks] Bulk Update Bookmark Collections Success";
  constructor(public updates: BookmarkCollectionUpdate[]) {}
}

export class BulkUpdateBookmarkCollectionsError {
  static readonly type = "[Bookmarks] Bulk Update Bookmark Collections Error";
  constructor(
    public updates: BookmarkCollectionUpdate[],
    public error: unknown,
  ) {}
}
