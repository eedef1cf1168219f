/*
 * Listens to the store's actions and starts a new studio search after a model has changed or after
 * the dialog of a bulk job has closed. All the wiring happens in the constructor, so creating the
 * service is enough to use it. Jobs come from two sources, those just started and those found in
 * the state, and both run through the same dialog.
 */
import { Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import {
  BookmarkBulkDeleteProcessing,
  BookmarkDeleteSuccess,
  BookmarkSaved,
  BulkCopyBookmarksProcessing,
  CopyBookmarkSuccess,
  GetBookmarkJobs,
} from "@app/bookmarks/bookmarks.actions";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { exhaustMap, filter, firstValueFrom, map, merge } from "rxjs";
import type { BookmarkJobsData } from "../bulk/bookmark-jobs-dialog.component";
import { GalleryActions } from "../state/gallery.actions";

/** Searches again after models were saved, copied or deleted, and shows the dialog of a running bulk job. */
@Injectable()
export class SearchRefresher {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly dialogs = injectDialogs();

  constructor() {
    const changes = this.actions.pipe(ofActionDispatched(BookmarkSaved, BookmarkDeleteSuccess, CopyBookmarkSuccess));
    const startedJobs = this.actions.pipe(
      ofActionDispatched(BulkCopyBookmarksProcessing, BookmarkBulkDeleteProcessing),
    );
    // Rewrites job_id to jobId, so that a found job has the shape the dialog expects; for a
    // started job, the action itself serves as the data.
    const foundJobs = this.store.select(BookmarksSelectors.getActiveBookmarkJob).pipe(
      filter(Boolean),
      map(({ job_id }) => ({ jobId: job_id })),
    );
    // exhaustMap ignores further jobs while a dialog is open. A copy that is announced by its
    // action and then also found as the active job is thus shown once and leads to one search.
    const endedJobs = merge(startedJobs, foundJobs).pipe(exhaustMap((job) => this.openBookmarkJobDialog(job)));
    merge(changes, endedJobs)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.store.dispatch(new GalleryActions.SearchStudio()));
    // Comes last, when the subscriptions that react to the answer are in place.
    this.store.dispatch(new GetBookmarkJobs());
  }

  /** Resolves when the dialog has closed. */
  private async openBookmarkJobDialog(data: BookmarkJobsData): Promise<unknown> {
    const [dialogs, { BookmarkJobsDialogComponent }] = await Promise.all([
      this.dialogs(),
      import("../bulk/bookmark-jobs-dialog.component"),
    ]);
    const id = DialogId.BookmarkJobsDialog;
    // An id may belong to one open dialog at a time, so a dialog that is already open is waited
    // for instead, and keeps its own data.
    const dialog =
      dialogs.getDialogById(id) ??
      dialogs.openCustom(BookmarkJobsDialogComponent, { id, disableClose: true, width: "464px", height: "auto", data });
    return firstValueFrom(dialog.closed);
  }
}
