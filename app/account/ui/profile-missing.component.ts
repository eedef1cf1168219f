/*
 * Offers a retry when the profile is missing; the button only dispatches the action, and showing
 * the loaded profile is left to whoever reads the store.
 */
import { Component } from "@angular/core";
import { GetUserProfile } from "@app/auth/auth.actions";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { dispatch } from "@ngxs/store";

/** Says that the profile couldn't be loaded, and tries again. */
@Component({
  selector: "app-profile-missing",
  imports: [LoadFailedComponent],
  template: `
    <app-load-failed (retry)="loadProfile()">
      <ng-container i18n>Your account couldn't be loaded. Check your connection, then try again.</ng-container>
    </app-load-failed>
  `,
  host: { class: "block" },
})
export class ProfileMissingComponent {
  /**
   * A function that dispatches a new `GetUserProfile` on each call.
   */
  protected readonly loadProfile = dispatch(GetUserProfile);
}
