/*
 * Holds the state of the model library and turns each dispatched action into service calls and
 * further actions. Most handlers that reach the server follow one path: set a flag or track the
 * start, call the service, map the result or the error to an outcome action, and dispatch that
 * through answer, so that other handlers here patch the state. Loads share loadList and the
 * listReplaced subject, through which a new load, a clear or a reset ends the running one. Saving
 * and copying go through a lazily loaded saver, then change collections by dispatching
 * UpdateBookmarkCollections and waiting for its outcome.
 */
import { Location } from "@angular/common";
import type { HttpErrorResponse } from "@angular/common/http";
import { Injectable, Injector, inject } from "@angular/core";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { OrganizationsService } from "@app/teams/organizations.service";
import { newestOnly } from "@app/core/http/newest-only";
import { getErrorMessage } from "@app/core/http/server-errors";
import { sortMostRecent } from "./search/sort-options";
import { injectRequest } from "@app/core/events/inject-request";
import { answer } from "@app/core/events/outcome";
import { BOOKMARK_EXPORTER } from "./bookmark-exporter";
import { normalizeContentItem } from "@app/core/records/content-item";
import { environment } from "@app/core/environment/environment";
import { injectLazy } from "@app/core/util/lazy-service";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { Action, State, type StateContext, Store } from "@ngxs/store";
import {
  EMPTY,
  type Observable,
  Subject,
  catchError,
  defaultIfEmpty,
  defer,
  finalize,
  forkJoin,
  from,
  map,
  of,
  switchMap,
  takeUntil,
  throwIfEmpty,
} from "rxjs";
import type { Bookmark, CollectionRecord, RemovedCollections } from "@app/story/open/bookmark";
import * as actions from "./bookmarks.actions";
import { BOOKMARKS, BookmarksSelectors, type BookmarksStateModel } from "./bookmarks.selectors";
import { BookmarksService } from "./bookmarks.service";
import { gatherCollectionChanges } from "./collection-changes";
import { MessageService } from "@app/core/events/message.service";
import { getContentTypeFromId } from "@app/story/open/story-document";
import type { Story } from "@app/story/open/story.records";
import { StoryState } from "@app/story/open/story.state";
import { isStudioUrl } from "@app/core/util/studio-url";

type Context = StateContext<BookmarksStateModel>;
/**
 * The three actions that loadList accepts; it keeps the one it was given so that "Try again" can
 * dispatch it again.
 */
type LoadAction = actions.BookmarksLoad | actions.LoadOrganizationBookmarks | actions.LoadCollectionBookmarks;

/**
 * A function rather than a constant, so that reset gets new arrays each time. The state starts
 * with loading true, before any load action has run.
 */
const createDefaults = (): BookmarksStateModel => ({
  loading: true,
  exporting: false,
  copying: false,
  saving: false,
  bookmarks: [],
  selectedBookmark: undefined,
  sort: sortMostRecent,
  checkedBookmarks: [],
  selectedCategory: undefined,
  bookmarkJobs: [],
});

/** The record with the title and view mode that the author has given the model while it was being read. */
function keepEdits(record: Bookmark, edited: Partial<Bookmark> = {}): Bookmark {
  // The defaults apply only to undefined, so a title that was edited to an empty string still wins
  // over the record's. With a record titled "Heart" and an edit "My heart", the result has title
  // "My heart" and storedTitle "Heart"; with equal titles no storedTitle is added.
  const { title = record.title, viewMode = record.viewMode } = edited;
  return { ...record, title, viewMode, ...(title !== record.title && { storedTitle: record.title }) };
}

/** The saved models that the library lists, the selected one, and what is being done with them. */
@State<BookmarksStateModel>({ name: BOOKMARKS, defaults: createDefaults() })
@Injectable()
export class BookmarksState extends BookmarksSelectors {
  private readonly store = inject(Store);
  /**
   * Kept so that the exporter is looked up when an export runs, not when this class is created.
   */
  private readonly injector = inject(Injector);
  private readonly location = inject(Location);
  private readonly service = inject(BookmarksService);
  private readonly organizations = inject(OrganizationsService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  /**
   * Wraps the streams of saving, copying and reading jobs. A wrapped stream may end without a
   * value, which saveBookmark has to turn into an error.
   */
  private readonly untilSignedOut = injectUntilSignedOut();
  /**
   * One instance for the whole class, because it has to see successive getJobs calls to tell which
   * is the newest.
   */
  private readonly newestJobs = newestOnly();
  // Lazy: saving needs the story serializer, listing doesn't.
  private readonly saver = injectLazy(async () => (await import("./bookmark-saver.service")).BookmarkSaverService);
  /** Cancels the running load, so that a late response can't replace a newer list. */
  private readonly listReplaced = new Subject<void>();

  @Action(actions.BookmarksLoad)
  load(context: Context, action: actions.BookmarksLoad): Observable<unknown> {
    // Two requests feed one list. The private bookmarks come first and the private conditions
    // after them, whichever response arrives first, because forkJoin keeps the order of its
    // inputs.
    const { query, lang } = action;
    return this.loadList(context, action, [
      this.service.getPrivateBookmarks(query, lang),
      this.service.getPrivateConditions(query, lang),
    ]);
  }

  @Action(actions.LoadOrganizationBookmarks)
  loadOrganization(context: Context, action: actions.LoadOrganizationBookmarks): Observable<unknown> {
    const { organizationId, query, lang } = action;
    return this.loadList(context, action, [this.service.getOrganizationContent(organizationId, query, lang)]);
  }

  @Action(actions.LoadCollectionBookmarks)
  loadCollection(context: Context, action: actions.LoadCollectionBookmarks): Observable<unknown> {
    const { organizationId, collectionId, query, lang } = action;
    // The service takes numeric ids, so both are converted here; text that isn't a number would
    // become NaN.
    const content = this.organizations.getCollectionContent(Number(organizationId), Number(collectionId), query, lang);
    return this.loadList(context, action, [content]);
  }

  @Action(actions.BookmarksLoadSuccess)
  loadSuccess({ patchState }: Context, { result }: actions.BookmarksLoadSuccess): void {
    // Replaces the whole list. The loading flag is not touched, as loadList has already turned it
    // off.
    patchState({ bookmarks: result });
  }

  /**
   * With cancelUncompleted, selecting another model unsubscribes from the selection still in
   * progress, so an older record can't arrive after a newer one.
   */
  @Action(actions.SelectBookmark, { cancelUncompleted: true })
  selectBookmark(context: Context, { id, type, preview, lang }: actions.SelectBookmark): Observable<unknown> {
    // Taken before anything asynchronous starts. Comparing it with the value after the fetch shows
    // whether another story has been opened in the meantime.
    const opening = this.store.selectSnapshot(StoryState.getOpening);
    return from(this.saver()).pipe(
      switchMap((saver) => saver.getBookmarkSource(id, type, preview, lang)),
      switchMap((bookmark) => {
        // Read after the fetch rather than before, so that it includes edits made while waiting. A
        // held model without an id consists only of such edits, made through patchSelected; one
        // with an id is a real record and must not be overwritten.
        const { selectedBookmark: held } = context.getState();
        // The model may have been left, or have got another record by its first save.
        const isWanted = opening === this.store.selectSnapshot(StoryState.getOpening) && !held?.id;
        // A missing record is passed on as it is, and selectBookmarkSuccess then leaves nothing
        // selected. EMPTY ends the action quietly when the result is no longer wanted.
        return isWanted
          ? context.dispatch(new actions.SelectBookmarkSuccess(bookmark && keepEdits(bookmark, held)))
          : EMPTY;
      }),
    );
  }

  @Action(actions.SelectBookmarkSuccess)
  selectBookmarkSuccess({ patchState }: Context, { bookmark }: actions.SelectBookmarkSuccess): void {
    // Null or undefined tags become an empty array, so that code reading the selected model can
    // rely on a list.
    patchState({
      selectedBookmark: bookmark ? normalizeContentItem({ ...bookmark, tags: bookmark.tags ?? [] }) : undefined,
    });
  }

  /**
   * Saves the model first and its collections second, then reports both in one BookmarkSaved. The
   * catchError comes last, so an error from loading the saver, from saving or from the collection
   * step ends in BookmarkSaveFailed, which turns the saving flag off again.
   */
  @Action(actions.SaveBookmark)
  saveBookmark(context: Context, action: actions.SaveBookmark): Observable<unknown> {
    const { bookmarkEntry } = action;
    // Written onto the action itself, before the saver is loaded, because the saver receives this
    // same object. It ties the serialized scene to the story that was open when the save was
    // requested.
    if (action.serializeScene) action.opening = this.store.selectSnapshot(StoryState.getOpening);
    context.patchState({ saving: true });
    // The wrapper also covers loading the saver, so signing out during that import ends the save
    // too. Ending without a value would dispatch no outcome and leave saving on, hence the error
    // from throwIfEmpty.
    return this.untilSignedOut(from(this.saver()).pipe(switchMap((saver) => saver.save(action)))).pipe(
      throwIfEmpty(() => new Error("The user who was saving is no longer signed in.")),
      switchMap(({ bookmark, story, lacksPictures }) => {
        // An entry that already has an id is an update; one without is a first save.
        const method = bookmarkEntry.id ? "update" : "save";
        // The changes come from the entry but are applied to the bookmark that the saver returned,
        // since an entry on its first save has no id to put into a collection.
        const { addCollections, removeCollections } = bookmarkEntry;
        return this.areCollectionsRefused(bookmark, addCollections, removeCollections).pipe(
          map((isRefused) => new actions.BookmarkSaved(bookmark, story, method, lacksPictures, isRefused)),
        );
      }),
      switchMap((saved) => context.dispatch(answer(action, saved))),
      catchError((error: unknown) =>
        context.dispatch(answer(action, new actions.BookmarkSaveFailed(bookmarkEntry, error))),
      ),
    );
  }

  @Action(actions.BookmarkSaved)
  bookmarkSaved({ getState, patchState }: Context, { bookmark, story }: actions.BookmarkSaved): void {
    // Only replaces a model that is already listed. With a and b in the list, saving b swaps in
    // the new record, while saving a new c leaves both entries as they were.
    const bookmarks = getState().bookmarks.map((held) => (held.id === bookmark.id ? bookmark : held));
    patchState({ saving: false, bookmarks });
    this.analytics.track("Bookmark Save - Success", this.describeSaved(bookmark, story));
  }

  @Action(actions.BookmarkSaveFailed)
  bookmarkSaveFailed({ patchState }: Context, { bookmarkEntry, error }: actions.BookmarkSaveFailed): void {
    patchState({ saving: false });
    // A model that was never saved has no id, so an empty string is used for both the id and the
    // type lookup.
    const { id = "" } = bookmarkEntry;
    // The cast checks nothing: an error that is not an HTTP response, such as the one for a
    // signed-out user, simply gives an undefined status code.
    this.analytics.track("Bookmark Save - Failure", {
      contentId: id,
      contentType: getContentTypeFromId(id),
      error: getErrorMessage(error),
      statusCode: (error as HttpErrorResponse | undefined)?.status,
      application: environment.application,
    });
  }

  @Action(actions.CancelSaveBookmark)
  cancelSave({ patchState }: Context): void {
    // Changes the flag only; the stream returned by saveBookmark is not touched here.
    patchState({ saving: false });
  }

  /**
   * The list is left alone until the server has confirmed, when BookmarkDeleteSuccess removes the
   * entry. The error is caught before the dispatch, so only a failed request counts as a failed
   * deletion.
   */
  @Action(actions.DeleteBookmark)
  deleteBookmark({ dispatch }: Context, action: actions.DeleteBookmark): Observable<unknown> {
    const { bookmarkId } = action;
    return this.service.deleteBookmark(bookmarkId).pipe(
      map(() => new actions.BookmarkDeleteSuccess(bookmarkId)),
      catchError((error: unknown) => of(new actions.BookmarkDeleteFail(bookmarkId, error))),
      switchMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  @Action(actions.BookmarkDeleteSuccess)
  bookmarkDeleteSuccess(context: Context, { bookmarkId }: actions.BookmarkDeleteSuccess): void {
    this.removeFromList(context, bookmarkId);
    void this.messages.show($localize`Successfully deleted 3D model`);
  }

  /**
   * The response only carries the id of a job, so success here means that deletion has been
   * started. The models stay in the list, and GetBookmarkJobs is dispatched along with the
   * processing action to bring the new job into the state.
   */
  @Action(actions.BulkDeleteBookmark)
  bulkDelete({ dispatch }: Context, action: actions.BulkDeleteBookmark): Observable<unknown> {
    const { bookmarkIds } = action;
    this.analytics.track("Bulk Delete - Start");
    return this.service.bulkDeleteBookmarks(bookmarkIds).pipe(
      map(({ job_id }) => [
        new actions.BookmarkBulkDeleteProcessing(bookmarkIds, job_id),
        new actions.GetBookmarkJobs(),
      ]),
      catchError((error: unknown) => {
        this.analytics.track("Bulk Delete - Error");
        return of([new actions.BookmarkBulkDeleteFail(bookmarkIds, error)]);
      }),
      switchMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  /**
   * The end of the job arrives as a separate action, long after bulkDelete may have finished, so
   * it is tracked here.
   */
  @Action(actions.BookmarkBulkDeleteComplete)
  bulkDeleteComplete(): void {
    this.analytics.track("Bulk Delete - Complete");
  }

  @Action(actions.BulkDeleteBookmarksError)
  bulkDeleteError(): void {
    this.analytics.track("Bulk Delete - Error");
  }

  @Action(actions.Sort)
  sort({ getState, patchState }: Context, { sort }: actions.Sort): void {
    // The entries keep their order here. Copying the array gives the list a new reference, so
    // anything that compares references sees a change along with the new sort.
    patchState({ sort, bookmarks: [...getState().bookmarks] });
  }

  @Action(actions.ClearBookmarks)
  clear({ patchState }: Context): void {
    // A load that is cancelled here would leave its flag on.
    if (this.listReplaced.observed) patchState({ loading: false });
    // Has to follow the check above: this ends the running load, after which the subject is no
    // longer observed and the flag would stay on.
    this.listReplaced.next();
    patchState({ bookmarks: [], checkedBookmarks: [] });
  }

  @Action(actions.BookmarksReset)
  reset({ setState }: Context): void {
    // Ends the running load first, so that its response can't land in the fresh state. Then
    // setState replaces the whole model, which also drops the selection and the jobs and puts
    // loading back to true.
    this.listReplaced.next();
    setState(createDefaults());
  }

  @Action(actions.CheckBookmark)
  check({ getState, patchState }: Context, { id, checked }: actions.CheckBookmark): void {
    // Keeps each id at most once. With a checked, checking a again patches nothing, checking b
    // gives a and b, and unchecking a then leaves b.
    const others = getState().checkedBookmarks;
    if (!checked) patchState({ checkedBookmarks: others.filter((other) => other !== id) });
    else if (!others.includes(id)) patchState({ checkedBookmarks: [...others, id] });
  }

  @Action(actions.SetCheckedBookmarks)
  setChecked({ patchState }: Context, { ids }: actions.SetCheckedBookmarks): void {
    // Replaces the whole selection with the ids as given, without looking for duplicates.
    patchState({ checkedBookmarks: ids });
  }

  @Action(actions.ExportBookmarks)
  exportBookmarks({ patchState, dispatch }: Context, action: actions.ExportBookmarks): Observable<unknown> {
    const { bookmarks, organizationId, collections, widgetURL, widgetOptions, userLanguage, userApp } = action;
    patchState({ exporting: true });
    // With defer, an error thrown while getting the exporter becomes an error of the stream.
    // Thrown directly, it would skip the handling below and leave exporting on.
    const exported = defer(() => this.injector.get(BOOKMARK_EXPORTER)()).pipe(
      switchMap((exporter) =>
        exporter.exportBookmarks(
          bookmarks,
          organizationId,
          collections,
          widgetURL,
          widgetOptions ?? new WidgetOptions(),
          undefined,
          userLanguage,
          userApp,
          action.offlineEnabled,
          action.productAccountId,
        ),
      ),
    );
    // An error, an empty stream and a false result all count as a failed export. Because finalize
    // stands before the dispatch, the flag goes off when the export itself ends, without waiting
    // for the handlers of the outcome.
    return exported.pipe(
      catchError(() => of(false)),
      defaultIfEmpty(false),
      finalize(() => patchState({ exporting: false })),
      switchMap((isDone) =>
        dispatch(
          answer(
            action,
            isDone ? new actions.ExportBookmarksSuccess(bookmarks) : new actions.ExportBookmarksError(bookmarks),
          ),
        ),
      ),
    );
  }

  @Action(actions.ExportBookmarksError)
  exportFailed(): void {
    void this.messages.show($localize`Unable to export models.`);
  }

  @Action(actions.BulkUpdateBookmarkCollections)
  postUpdateBookmarkCollections(
    { dispatch }: Context,
    action: actions.BulkUpdateBookmarkCollections,
  ): Observable<unknown> {
    // All updates go to the server in one request for one group, so they succeed or fail together
    // here.
    const { groupId, updates } = action;
    this.analytics.track("Bulk Move/Remove - Start");
    const { additions, removals } = gatherCollectionChanges(updates);
    return this.organizations.updateCollectionContent(groupId, additions, removals).pipe(
      map(() => {
        this.analytics.track("Bulk Move/Remove - Success");
        return new actions.BulkUpdateBookmarkCollectionsSuccess(updates);
      }),
      catchError((error: unknown) => {
        this.analytics.track("Bulk Move/Remove - Error");
        return of(new actions.BulkUpdateBookmarkCollectionsError(updates, error));
      }),
      switchMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  /**
   * Sends one model's additions and removals in a single request. The outcome lists an action for
   * the additions and one for the removals, each only if there were some, and then the combined
   * one that areCollectionsRefused waits for.
   */
  @Action(actions.UpdateBookmarkCollections)
  updateCollections({ dispatch }: Context, action: actions.UpdateBookmarkCollections): Observable<unknown> | void {
    const { bookmark, addCollections: added, removeCollections: removed } = action;
    // The request carries a single group id, taken from the first added collection or, if there
    // are none, the first removed one. The collections of one action must therefore belong to the
    // same group.
    const [first] = [...added, ...removed.keys()];
    // Without changes no outcome action is dispatched, so a caller that waits for one has to check
    // beforehand, as areCollectionsRefused does.
    if (!first) return;
    // The action has the same bookmark, addCollections and removeCollections fields as an update,
    // so it can stand in for a list of one.
    const { additions, removals } = gatherCollectionChanges([action]);
    return this.organizations.updateCollectionContent(first.group_id, additions, removals).pipe(
      map(() => [
        ...(added.length ? [new actions.AddBookmarkCollectionsSuccess(bookmark, added)] : []),
        ...(removed.size ? [new actions.RemoveBookmarkCollectionsSuccess(bookmark, removed)] : []),
        new actions.UpdateBookmarkCollectionsSuccess(bookmark, added, removed),
      ]),
      catchError(() =>
        of([
          ...(added.length ? [new actions.AddBookmarkCollectionsError(bookmark, added)] : []),
          ...(removed.size ? [new actions.RemoveBookmarkCollectionsError(bookmark, removed)] : []),
          new actions.UpdateBookmarkCollectionsError(bookmark, added, removed),
        ]),
      ),
      switchMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  @Action(actions.RemoveBookmarkCollectionsSuccess)
  removeCollectionsSuccess(context: Context, { bookmark }: actions.RemoveBookmarkCollectionsSuccess): void {
    // Leaving a collection takes a model off the list only while the collection category is
    // selected; under another category it remains listed.
    if (context.getState().selectedCategory === "collection") this.removeFromList(context, bookmark.id);
  }

  /**
   * The copy is made first and then put into its collections, and a refusal of those still counts
   * as a successful copy. If the stream ends without a value, no outcome is dispatched, but
   * finalize turns both flags off all the same. It stands last, so the flags stay on until the
   * outcome has been handled.
   */
  @Action(actions.CopyBookmark)
  copyBookmark({ patchState, dispatch }: Context, action: actions.CopyBookmark): Observable<unknown> {
    this.analytics.track("Bookmark Copy - Start");
    patchState({ copying: true, saving: true });
    // Signed out meanwhile, the user would leave the copy to whoever signs in next.
    const copied = this.untilSignedOut(from(this.saver()).pipe(switchMap((saver) => saver.copy(action))));
    return copied.pipe(
      switchMap(({ bookmark, story, lacksPictures }) => {
        this.analytics.track("Bookmark Copy - Success", this.describeSaved(bookmark, story));
        // When groupAccess is undefined the argument is too, and its default of an empty list
        // makes the answer false without a request. A copy has nothing to be removed from.
        return this.areCollectionsRefused(bookmark, action.groupAccess && action.collections).pipe(
          map((isRefused) => new actions.CopyBookmarkSuccess(bookmark, story, lacksPictures, isRefused)),
        );
      }),
      catchError((error: unknown) => {
        this.analytics.track("Bookmark Copy - Failure");
        return of(new actions.CopyBookmarkFailure(action.id, error));
      }),
      switchMap((outcome) => dispatch(answer(action, outcome))),
      finalize(() => patchState({ copying: false, saving: false })),
    );
  }

  @Action(actions.CancelCopyBookmark)
  cancelCopy({ patchState }: Context): void {
    patchState({ copying: false });
  }

  /**
   * Like bulkDelete, this only starts a job and then has the jobs read again. The copying flag
   * covers the starting request, not the job, and goes off before the outcome's handlers have to
   * finish.
   */
  @Action(actions.BulkCopyBookmarks)
  bulkCopy({ patchState, dispatch }: Context, action: actions.BulkCopyBookmarks) {
    const { copyBookmarkModels: items } = action;
    this.analytics.track("Bulk Add - Start");
    patchState({ copying: true });
    return this.service.bulkCopyBookmarks(items).pipe(
      map(({ job_id }) => [new actions.BulkCopyBookmarksProcessing(items, job_id), new actions.GetBookmarkJobs()]),
      catchError((error: unknown) => {
        this.analytics.track("Bulk Add - Error");
        return of([new actions.BulkCopyBookmarksFailure(items, error)]);
      }),
      finalize(() => patchState({ copying: false })),
      switchMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  @Action(actions.BulkCopyBookmarksComplete)
  bulkCopyComplete(): void {
    this.analytics.track("Bulk Add - Success");
  }

  @Action(actions.BulkCopyBookmarksError)
  bulkCopyError(): void {
    this.analytics.track("Bulk Add - Error");
  }

  @Action(actions.GetBookmarkJobs)
  getJobs({ dispatch }: Context): Observable<unknown> {
    // The outcome is dispatched directly rather than through answer. The error is caught inside
    // this stream, so a failed read leaves the jobs already in the state unchanged.
    return this.newestJobs(this.untilSignedOut(this.service.getBookmarkJobs())).pipe(
      map((jobs) => new actions.GetBookmarkJobsSuccess(jobs)),
      catchError((error: unknown) => of(new actions.GetBookmarkJobsFailure(error))),
      switchMap((outcome) => dispatch(outcome)),
    );
  }

  @Action(actions.GetBookmarkJobsSuccess)
  getJobsSuccess({ dispatch }: Context, { bookmarkJobs }: actions.GetBookmarkJobsSuccess): Observable<unknown> {
    // Passes the jobs on instead of patching them, so that setJobs is the one handler that writes
    // a received list.
    return dispatch(new actions.SetBookmarkJobs(bookmarkJobs));
  }

  @Action(actions.SetBookmarkJobs)
  setJobs({ patchState }: Context, { bookmarkJobs }: actions.SetBookmarkJobs): void {
    patchState({ bookmarkJobs });
  }

  @Action(actions.CancelBookmarkJob)
  cancelJob({ dispatch }: Context, action: actions.CancelBookmarkJob): Observable<unknown> {
    const { jobId, jobType } = action;
    // Tracked before the request, so it records the attempt even if cancelling fails. The type
    // "bookmark_copy" gives "Bulk Add - Stopped"; any other gives "Bulk Delete - Stopped".
    this.analytics.track(`${jobType === "bookmark_copy" ? "Bulk Add" : "Bulk Delete"} - Stopped`);
    // The jobs are read again only after a successful cancellation; a failure dispatches just its
    // own action.
    return this.service.cancelBookmarkJob(jobId).pipe(
      map(() => [new actions.CancelBookmarkJobSuccess(jobId, jobType), new actions.GetBookmarkJobs()]),
      catchError((error: unknown) => of([new actions.CancelBookmarkJobFail(jobId, jobType, error)])),
      switchMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  @Action(actions.SetBookmarkText)
  setText(context: Context, { title }: actions.SetBookmarkText): void {
    // Remembers the title from before the first edit. Renaming "A" to "B" stores "A", and renaming
    // again to "C" still keeps "A". With no record yet, storedTitle stays undefined until
    // keepEdits fills it in from the record.
    const { selectedBookmark } = context.getState();
    this.patchSelected(context, { title, storedTitle: selectedBookmark?.storedTitle ?? selectedBookmark?.title });
  }

  @Action(actions.SetBookmarkViewMode)
  setViewMode(context: Context, { viewMode }: actions.SetBookmarkViewMode): void {
    this.patchSelected(context, { viewMode });
  }

  @Action(actions.SetSelectedCategory)
  setCategory({ patchState }: Context, { category }: actions.SetSelectedCategory): void {
    // An empty category is stored as undefined, the same value as in the defaults.
    patchState({ selectedCategory: category || undefined });
  }

  /** Loads and joins the parts. A failure shows a message, since an empty list would look like lost models. */
  private loadList(context: Context, action: LoadAction, parts: Observable<Bookmark[]>[]): Observable<unknown> {
    // Must run before the new stream is subscribed, since that stream listens to the same subject
    // and would be ended by it.
    this.listReplaced.next();
    context.patchState({ loading: true, bookmarks: [], checkedBookmarks: [] });
    // If one part fails or ends without a value, the whole load counts as failed and gives null,
    // so half a list is never shown. The takeUntil has to come after defaultIfEmpty: placed before
    // it, a cancelled load would also yield null and show the failure message.
    return forkJoin(parts).pipe(
      map((lists) => lists.flat()),
      catchError(() => of(null)),
      defaultIfEmpty(null),
      takeUntil(this.listReplaced),
      switchMap((result) => {
        context.patchState({ loading: false });
        // An empty array is truthy, so a library without models is a successful load; only null
        // leads to the message.
        if (result) return context.dispatch(new actions.BookmarksLoadSuccess(result));
        // Dispatches the original action, so a retry goes through its handler again with the same
        // query and language.
        const retry = { label: $localize`Try again`, run: () => context.dispatch(action) };
        return this.messages.show($localize`The models could not be loaded.`, retry);
      }),
    );
  }

  /** The model is saved, whatever becomes of its collections. */
  private areCollectionsRefused(
    bookmark: Bookmark,
    added: CollectionRecord[] = [],
    removed: RemovedCollections = new Map(),
  ): Observable<boolean> {
    // Answers at once when nothing changes, because updateCollections would dispatch no outcome to
    // wait for.
    if (!added.length && !removed.size) return of(false);
    const changes = new actions.UpdateBookmarkCollections(bookmark, added, removed);
    const outcome = this.request(
      changes,
      actions.UpdateBookmarkCollectionsSuccess,
      actions.UpdateBookmarkCollectionsError,
    );
    // A refusal becomes true instead of an error, so the caller's catchError doesn't report the
    // finished save or copy as failed.
    return from(outcome).pipe(map(({ failure }) => !!failure));
  }

  private removeFromList({ getState, patchState }: Context, bookmarkId: string): void {
    // An id that isn't listed removes nothing. The checked ids and the selected model are left as
    // they are.
    patchState({ bookmarks: getState().bookmarks.filter(({ id }) => id !== bookmarkId) });
  }

  private patchSelected({ getState, patchState }: Context, change: Partial<Bookmark>): void {
    // Merges the change into a new object. Without a selected model it starts from empty tags and
    // no id, and it is that missing id which lets selectBookmark still fill in the record.
    const { selectedBookmark } = getState();
    // A story without a record, such as a new module, keeps its title and view mode until it is saved.
    patchState({ selectedBookmark: { ...(selectedBookmark ?? { tags: [] as string[] }), ...change } as Bookmark });
  }

  private describeSaved({ id, tour, animated, quiz }: Bookmark, { chapters }: Story) {
    // Judged by the address at the moment the result arrives, not when saving or copying began.
    const edit = isStudioUrl(this.location.path());
    return { id, chapters: chapters.length, tour, animated, quiz, edit };
  }
}
