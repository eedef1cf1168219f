import { Component, signal } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { HeaderNotificationComponent } from "../header/header-notification.component";

/** Says that the connection is gone. The phone app has a notice of its own. */
@Component({
  selector: "app-offline-message",
  imports: [HeaderNotificationComponent],
  template: `
    @if (enabled && offline() && !seen()) {
      <app-header-notification type="warning" (dismissClick)="seen.set(true)">
        <ng-container i18n>You are offline. Check your data or wifi connection.</ng-container>
      </app-header-notification>
    }
  `,
  host: { "(window:online)": "update()", "(window:offline)": "update()" },
})
export class OfflineMessageComponent {
  protected readonly enabled = !environment.native;
  protected readonly offline = signal(!navigator.onLine);
  protected readonly seen = signal(false);

  protected update(): void {
    this.offline.set(!navigator.onLine);
    // A dismissed banner shows again on the next loss of connection.
    if (this.offline()) this.seen.set(false);
  }
}
