/*
 * Shows its banner while the watcher's `isIncomplete` signal is true. That signal is shared, not
 * copied: dismissing the banner sets it to false for all its readers, and the next missing chunk
 * the watcher handles brings the banner back.
 */
import { Component, inject } from "@angular/core";
import { HeaderNotificationComponent } from "../header/header-notification.component";
import { MissingCodeWatcher } from "@app/core/util/missing-code";

/** Banner for a lazy chunk that failed to load; offers a reload. */
@Component({
  selector: "app-missing-code-message",
  imports: [HeaderNotificationComponent],
  template: `
    @if (isIncomplete()) {
      <app-header-notification type="warning" (dismissClick)="isIncomplete.set(false)">
        <ng-container i18n>A part of this page could not be loaded.</ng-container>
        <button type="button" class="ms-2 font-semibold underline" (click)="reload()" i18n>Try again</button>
      </app-header-notification>
    }
  `,
})
export class MissingCodeMessageComponent {
  protected readonly isIncomplete = inject(MissingCodeWatcher).isIncomplete;

  protected reload(): void {
    // A full reload also creates the watcher anew, with its flag at false.
    window.location.reload();
  }
}
