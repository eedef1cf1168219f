/*
 * Reports what authors do in the studio to the analytics service. The load event waits for the
 * store and is sent from a subscription, while the other methods send theirs as soon as they are
 * called.
 */
import { type DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { Store } from "@ngxs/store";
import { filter, take } from "rxjs";

/**
 * These strings are sent unchanged as an event's `method`, so renaming one changes the reported
 * data.
 */
export type ContentBlockMethod = "insert" | "append" | "duplicate" | "move" | "remove";

/** The studio's usage events. */
@Injectable({ providedIn: "root" })
export class StudioAnalyticsService {
  private readonly store = inject(Store);
  private readonly analytics = inject(VendorAnalyticsService);

  /** Reports the story once its first chapter is ready, unless the page is gone by then. */
  init(destroyRef: DestroyRef): void {
    // Values that aren't ready are skipped and the first ready one ends the subscription. The
    // caller's `destroyRef` is needed because this service outlives the page. Id and chapter count
    // are read when the event is sent, not when `init` is called.
    this.store
      .select(StoryChaptersSelectors.getSelectedChapterModelReady)
      .pipe(filter(Boolean), take(1), takeUntilDestroyed(destroyRef))
      .subscribe(() =>
        this.analytics.trackOncePerPage("Studio - Loaded", {
          id: this.store.selectSnapshot(StoryState.getStoryId),
          chapters: this.store.selectSnapshot(StoryState.getStory)?.chapters.length,
          edit: true,
        }),
      );
  }

  columnToggled(source: "button" | "gutter"): void {
    this.analytics.track("Studio - Column Toggled", { source });
  }

  drawerToggled(source: "gutter"): void {
    this.analytics.track("Studio - Drawer Toggled", { source });
  }

  panelToggled(panel: string, expanded: boolean): void {
    this.analytics.track("Studio - Panel Toggled", { panel, expanded });
  }

  contentBlockUpdated(region: "chapter" | "label", type: string, method: ContentBlockMethod): void {
    this.analytics.track("Studio - Content Block Updated", { region, type, method });
  }
}
