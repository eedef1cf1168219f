/*
 * Offers a user without a team two ways in: the teams matched by e-mail domain, and a form for an
 * invite code. Events from the team list decide whether the code form is shown at once, hidden, or
 * reachable through a link. A successful join with a code hides both ways in and reloads the
 * profile, with a spinner in their place. The new profile is what moves the user on, since the
 * parent page chooses its content by user type.
 */
import { Component, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { GetUserProfile, GetUserProfileFailure, GetUserProfileSuccess } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import { injectLoadFailed } from "@app/core/events/load-failed";
import type { JoinRequest } from "@app/core/records/team.records";
import { type DisplayOrganization, TeamJoinComponent } from "@app/teams/join/team-join.component";
import * as Users from "@app/teams/users.actions";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { AccountPanelComponent } from "../ui/account-panel.component";
import { getServiceMessage } from "@app/core/http/service-message";
import { ProfileMissingComponent } from "../ui/profile-missing.component";
import { TimedMessage } from "../ui/timed-message";
import { UserNoticeType } from "./notices/user-notice.component";
import { UserNoticesComponent } from "./notices/user-notices.component";

/** The team page of a user without a team: join by e-mail domain or with an invite code. */
@Component({
  selector: "app-team-free-user",
  imports: [
    AccountPanelComponent,
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    MessageToggleComponent,
    ProfileMissingComponent,
    ReactiveFormsModule,
    SpinnerComponent,
    TeamJoinComponent,
    UserNoticesComponent,
  ],
  template: `
    <app-user-notices [noticeType]="noticeType" />
    <app-account-panel label="Join a Team" i18n-label>
      @if (!joined()) {
        <app-team-join
          class="peer"
          requestOrganizationsText="The following teams are available for you to join based on your email domain. Submit a request to start collaborating."
          i18n-requestOrganizationsText
          (pendingJoinRequestSuccess)="handlePendingJoinRequest($event)"
          (requestOrganizationsSuccess)="handleRequestOrganizationsSuccess($event)"
          (loadFailed)="handleShowFormClick()"
        />
        @if (showInviteForm()) {
          <hr class="my-6 border-line peer-empty:hidden" />
        } @else if (noPendingJoinRequest() && !requesting()) {
          <button
            type="button"
            class="mt-4 min-h-6 cursor-pointer rounded-sm text-start text-xs text-link underline"
            (click)="handleShowFormClick()"
            i18n
          >
            Have a team invite code for a different team?
          </button>
        }
      }
      @if (showInviteForm()) {
        <p class="mb-4" i18n>Use your team invite code to join an existing team account.</p>
        @if (!joined()) {
          <form class="max-w-sm" [formGroup]="form" (ngSubmit)="handleJoinClick()">
            @if (errorMessage.text(); as text) {
              <app-message-toggle class="mb-4" type="error" icon="exclamation-circle">{{ text }}</app-message-toggle>
            }
            <app-form-field label="Team Invite Code" i18n-label>
              <input appInput formControlName="code" autocomplete="off" autocapitalize="off" spellcheck="false" />
            </app-form-field>
            <div class="flex justify-end gap-2">
              @if (form.dirty) {
                <button type="reset" app-button buttonType="ghost" (click)="handleCancelClick()" i18n>Cancel</button>
              }
              <button type="submit" app-button buttonType="primary" [disabled]="form.invalid || joining()" i18n>
                Join Team
              </button>
            </div>
          </form>
        }
        @if (joined() && profileFailed() && !profileLoading()) {
          <app-profile-missing class="max-w-sm" />
        } @else if (joining() || joined()) {
          <app-spinner class="w-full max-w-sm py-4" size="lg" color="blue" />
        }
      }
    </app-account-panel>
  `,
})
export class TeamFreeUserComponent {
  private readonly store = inject(Store);
  private readonly request = injectRequest();
  protected readonly noticeType = UserNoticeType.TeamAccountClosed;
  protected readonly requesting = select(UsersState.getRequesting);
  protected readonly joining = select(UsersState.getJoining);
  /**
   * Set by the list's events and by the link. It also encloses the spinner and the missing-profile
   * notice, so it has to stay true during and after a join with a code.
   */
  protected readonly showInviteForm = signal(false);
  /**
   * Starts false, so the link to the code form stays away until the team list has reported that no
   * request is pending.
   */
  protected readonly noPendingJoinRequest = signal(false);
  /**
   * Not set back to false here: after a join this component only waits for the profile. It also
   * takes the team list out of the view, so late events from the list can't hide the spinner.
   */
  protected readonly joined = signal(false);
  /** After joining, the profile names the team. */
  protected readonly profileFailed = injectLoadFailed(GetUserProfileSuccess, GetUserProfileFailure);
  /**
   * Checked together with `profileFailed`, so that a repeated load shows the spinner again instead
   * of the notice about the earlier failure.
   */
  protected readonly profileLoading = select(AuthState.getLoading);
  protected readonly errorMessage = new TimedMessage();
  /**
   * Non-nullable, so a reset gives an empty string rather than null. That fails the required rule,
   * which disables the Join button again.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({ code: ["", Validators.required] });

  protected handlePendingJoinRequest(request: JoinRequest | undefined): void {
    // With a request, the link and the form both disappear. Without one, just the link becomes
    // possible; whether the form is open is left as it was.
    this.noPendingJoinRequest.set(!request);
    if (request) this.showInviteForm.set(false);
  }

  protected handleRequestOrganizationsSuccess(teams: DisplayOrganization[]): void {
    // The site header loads the eligible teams too, also while a request is pending.
    if (!this.store.selectSnapshot(UsersState.getPendingJoinRequest)) this.showInviteForm.set(!teams.length);
  }

  protected handleShowFormClick(): void {
    // Also called when the team list fails to load, so the user can still join with a code.
    this.showInviteForm.set(true);
  }

  protected async handleJoinClick(): Promise<void> {
    // The disabled button covers this case only after a render, so a quick second submit is
    // stopped here.
    if (this.joining()) return;
    const { succeeded, failure, error } = await this.request(
      new Users.JoinOrganizationWithCode(this.form.controls.code.value),
      Users.JoinOrganizationWithCodeSuccess,
      Users.JoinOrganizationWithCodeFail,
    );
    if (succeeded) {
      // Set before the profile is requested, so the spinner carries on from `joining` to `joined`
      // and the form does not flash up in between.
      this.joined.set(true);
      this.errorMessage.hide();
      // Joining alone leaves the stored profile as it was. If this load fails, `profileFailed`
      // replaces the spinner with the missing-profile notice.
      this.store.dispatch(new GetUserProfile());
    } else if (failure) {
      // The service's own message is preferred; `||` rather than `??` lets an empty message fall
      // back to the general text as well.
      this.errorMessage.show(getServiceMessage(error) || $localize`There was an error joining the group`);
      // Clears just the touched state. The rejected code stays in the field for correction, and
      // the form stays dirty, so Cancel remains visible.
      this.form.markAsUntouched();
    }
  }

  protected handleCancelClick(): void {
    // Also makes the form pristine, which removes the Cancel button itself.
    this.form.reset();
    this.errorMessage.hide();
  }
}
