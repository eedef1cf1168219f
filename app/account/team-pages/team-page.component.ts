/*
 * Chooses the team page's content from the signed-in user's type and profile in the store. The
 * checks run in order: team type, then an existing profile, then loading, then the notice.
 */
import { Component, computed } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { AccountTier } from "@app/core/environment/environment";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { select } from "@ngxs/store";
import { ProfileMissingComponent } from "../ui/profile-missing.component";
import { TeamManageComponent } from "./members/team-manage.component";
import { TeamFreeUserComponent } from "./team-free-user.component";

/** Shows the members page or the ways into a team, once the profile tells which applies. */
@Component({
  selector: "app-team-page",
  imports: [ProfileMissingComponent, SpinnerComponent, TeamFreeUserComponent, TeamManageComponent],
  template: `
    @if (isTeamMember()) {
      <app-team-manage />
    } @else if (profile()) {
      <app-team-free-user />
    } @else if (loading()) {
      <app-spinner class="w-full py-10" size="lg" color="blue" />
    } @else {
      <app-profile-missing />
    }
  `,
})
export class TeamPageComponent {
  private readonly userType = select(AuthState.getUserType);
  /**
   * Tested before `loading`, so a reload with a profile still in the store keeps the free-user
   * page and its state, such as a join just made, instead of showing this page's spinner.
   */
  protected readonly profile = select(AuthState.getUserProfile);
  protected readonly loading = select(AuthState.getLoading);
  protected readonly isTeamMember = computed(() => this.userType() === AccountTier.Team);
}
