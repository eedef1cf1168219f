/*
 * Shows a dismissible warning while the selected bookmark carries a certain tag. Dismissing it
 * only changes this component's own signal, not the bookmark.
 */
import { Component, inject, linkedSignal } from "@angular/core";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { Store } from "@ngxs/store";

const DESKTOP_ONLY_TAG = "zuvadevo viviviz";

/** Says that a model is too large for phones. */
@Component({
  selector: "app-view-content-warning",
  imports: [MessageToggleComponent],
  template: `
    @if (shown()) {
      <app-message-toggle
        type="warning"
        toggleStyle="flat"
        icon="info-circle"
        [dismiss]="true"
        [hideDelay]="0"
        (handleDismiss)="shown.set(false)"
      >
        <ng-container i18n
          >This model is not optimized for use on mobile devices. For an optimal experience, please switch to a desktop
          device or try our Anatomy by Region.</ng-container
        >
      </app-message-toggle>
    }
  `,
  host: { class: "fixed inset-x-0 top-0 z-[1001] block" },
})
export class ViewContentWarningComponent {
  private readonly bookmark = inject(Store).selectSignal(BookmarksState.getSelectedBookmark);
  /**
   * Writable, unlike a computed signal, so that dismissing can set it to false. When another
   * bookmark is selected the computation runs again and the warning may return. No bookmark, or
   * one without tags, gives false.
   */
  protected readonly shown = linkedSignal({
    source: this.bookmark,
    computation: (bookmark) => !!bookmark?.tags?.includes(DESKTOP_ONLY_TAG),
  });
}
