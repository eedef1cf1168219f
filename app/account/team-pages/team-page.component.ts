import { ChangeDetectionStrategy, Component, computed } from "@angular/core";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { AccountTier } from "@app/core/environment/environment";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { dispatch, select } from "@ngxs/store";
import { TeamManageComponent } from "./members/team-manage.component";
import { TeamFreeUserComponent } from "./team-free-user.component";

/** Shows the members page or the ways into a team, once the profile tells which applies. */
@Component({
  selector: "app-team-page",
  imports: [AlertComponent, ButtonComponent, SpinnerComponent, TeamFreeUserComponent, TeamManageComponent],
  template: `
    @if (isTeamMember()) {
      <app-team-manage />
    } @else if (profile()) {
      <app-team-free-user />
    } @else if (loading()) {
      <app-spinner class="w-full py-10" size="lg" color="blue" />
    } @else {
      <app-alert type="warning" size="lg">
        <ng-container i18n>Your account couldn't be loaded. Check your connection, then try again.</ng-container>
        <button app-button action type="button" buttonType="secondary" (click)="loadProfile()" i18n>Try again</button>
      </app-alert>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TeamPageComponent {
  private readonly userType = select(AuthState.getUserType);
  protected readonly profile = select(AuthState.getUserProfile);
  protected readonly loading = select(AuthState.getLoading);
  protected readonly isTeamMember = computed(() => this.userType() === AccountTier.Team);
  protected readonly loadProfile = dispatch(GetUserProfile);
}
