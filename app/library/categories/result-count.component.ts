import { Component } from "@angular/core";
import { select } from "@ngxs/store";
import { GalleryState } from "../state/gallery.state";

/** How many models the current search found; empty while it runs, or when it failed. */
@Component({
  selector: "app-result-count",
  template: `
    @if (!loading() && !failed()) {
      <ng-container i18n>{results().total, plural, =1 {1 result} other {{{ results().total }} results}}</ng-container>
    }
  `,
  host: { class: "shrink-0 whitespace-nowrap", role: "status", "data-test": "galleryResultCount" },
})
export class ResultCountComponent {
  protected readonly loading = select(GalleryState.getLoading);
  protected readonly failed = select(GalleryState.getFailed);
  protected readonly results = select(GalleryState.getSearchResults);
}
