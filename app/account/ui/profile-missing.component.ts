import { ChangeDetectionStrategy, Component } from "@angular/core";
import { GetUserProfile } from "@app/auth/auth.actions";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { dispatch } from "@ngxs/store";

/** Says that the profile couldn't be loaded, and tries again. */
@Component({
  selector: "app-profile-missing",
  imports: [AlertComponent, ButtonComponent],
  template: `
    <app-alert type="warning" size="lg">
      <ng-container i18n>Your account couldn't be loaded. Check your connection, then try again.</ng-container>
      <button app-button action type="button" buttonType="secondary" (click)="loadProfile()" i18n>Try again</button>
    </app-alert>
  `,
  host: { class: "block" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ProfileMissingComponent {
  protected readonly loadProfile = dispatch(GetUserProfile);
}
