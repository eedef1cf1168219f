/*
 * Merges four streams of messages into one screen reader announcer. Results and view modes come
 * from watching the state, selections from completed actions. Creating the service is enough to
 * start it, and the subscription ends with the injector that created it.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { GalleryViewMode } from "@app/bookmarks/search/search.records";
import { Actions, Store, createSelector, ofActionSuccessful } from "@ngxs/store";
import { type Observable, filter, map, merge, skip, withLatestFrom } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import type { GalleryResults } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { selectSearchTitle } from "../state/search-title";

/** The page that the user sees; none while a search runs, or after it failed. */
const getShownResults = createSelector(
  [GalleryState.getFilteredResults, GalleryState.getLoading, GalleryState.getFailed],
  (results: GalleryResults, loading: boolean, failed: boolean) => (loading || failed ? undefined : results),
);

/**
 * With 12 of 40 the count reads "Showing 12 of 40 results", with 40 of 40 "Showing 40 results".
 */
function describeResults({ items, total }: GalleryResults, query: string, title: string): string {
  let count = $localize`Showing ${items.length}:shown: of ${total}:total: results`;
  // Zero has to be tested first, because no items of a total of 0 would also pass the last test.
  if (!total) count = $localize`No results found`;
  else if (total === 1) count = $localize`Showing 1 result`;
  else if (items.length === total) count = $localize`Showing ${total}:total: results`;
  // A query takes precedence; the title is spoken only without one.
  return query
    ? $localize`${count}:count: for search, "${query}:query:".`
    : $localize`${count}:count: for category, "${title}:title:".`;
}

/** Announces results, selections and view modes to screen readers. */
@Injectable()
export class SearchAnnouncer {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);

  constructor() {
    const announcer = inject(LiveAnnouncer);
    merge(this.results(), this.allChecked(), this.checksCleared(), this.viewModes())
      .pipe(takeUntilDestroyed())
      .subscribe((message) => void announcer.announce(message));
  }

  /**
   * The selector gives undefined during a search, so each finished search is announced, even with
   * the same results. Revealing more of them is announced as well, as the page changes.
   */
  private results(): Observable<string> {
    return this.store.select(getShownResults).pipe(
      filter(Boolean),
      withLatestFrom(selectSearchTitle(this.store)),
      map(([results, title]) =>
        describeResults(results, this.store.selectSnapshot(GalleryState.getSearchConfig)?.query ?? "", title),
      ),
    );
  }

  /**
   * Waits for the action to succeed, so the snapshot already holds the new selection.
   */
  private allChecked(): Observable<string> {
    return this.actions.pipe(
      ofActionSuccessful(GalleryActions.CheckAll),
      map(() => this.store.selectSnapshot(GalleryState.getCheckedResults).length),
      map((count) => (count === 1 ? $localize`1 model selected.` : $localize`${count}:count: models selected.`)),
    );
  }

  private checksCleared(): Observable<string> {
    return this.actions.pipe(
      ofActionSuccessful(GalleryActions.UncheckAll),
      map(() => $localize`Model selections cleared.`),
    );
  }

  /**
   * Skips the mode that is current on subscribing, so only later changes are spoken.
   */
  private viewModes(): Observable<string> {
    return this.store.select(GalleryState.getViewMode).pipe(
      skip(1),
      map((mode) =>
        mode === GalleryViewMode.Card
          ? $localize`Gallery view mode updated to Card View.`
          : $localize`Gallery view mode updated to List View.`,
      ),
    );
  }
}
