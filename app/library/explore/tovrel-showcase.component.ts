/*
 * Feeds a showcase from the explore service into a feature row, which holds mock bookmarks until
 * the service answers.
 */
import { Component, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { createMockBookmarks } from "@app/bookmarks/bookmark-placeholders";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { ExploreService } from "@app/bookmarks/search/explore.service";
import { TovrelRestriction } from "@app/core/records/team.records";
import { EMPTY, catchError } from "rxjs";
import { TovrelAlertComponent } from "../cards/tovrel-alert.component";
import { FeatureRowComponent } from "./feature-row.component";

/** The row of models made for the partner's display. */
@Component({
  selector: "app-tovrel-showcase",
  imports: [FeatureRowComponent, TovrelAlertComponent],
  template: `
    @let row = tovrelShowcase();
    <app-feature-row
      data-test="tovrelFeatureRow"
      [title]="row.title"
      [categoryURL]="row.url"
      [bookmarks]="row.bookmarks"
      [loading]="!!row.loading"
    >
      @if (tovrelRestricted) {
        <app-tovrel-alert />
      }
    </app-feature-row>
  `,
})
export class TovrelShowcaseComponent {
  private readonly explore = inject(ExploreService);

  /**
   * Read once, at creation: a restriction that changes later shows only in a new instance.
   */
  protected readonly tovrelRestricted = inject(BookmarksService).getTovrelRestriction() !== TovrelRestriction.None;
  /**
   * A signal made from a failed stream throws when it is read, which would break the template.
   * Swapping the error for an empty stream leaves the last value in place, which is the mock row
   * if nothing came before.
   */
  protected readonly tovrelShowcase = toSignal(this.explore.getTovrelShowcase().pipe(catchError(() => EMPTY)), {
    initialValue: this.explore.createMockShowcase(createMockBookmarks()),
  });
}
