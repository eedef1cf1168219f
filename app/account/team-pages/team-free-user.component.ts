import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { GetUserProfile, GetUserProfileFailure } from "@app/auth/auth.actions";
import { injectFollow } from "@app/core/events/follow";
import type { JoinRequest } from "@app/core/records/team.records";
import { type DisplayOrganization, TeamJoinComponent } from "@app/teams/join/team-join.component";
import * as Users from "@app/teams/users.actions";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { AccountPanelComponent } from "../ui/account-panel.component";
import { getServiceMessage } from "@app/core/http/service-message";
import { TimedMessage } from "../ui/timed-message";
import { UserNoticeType } from "./notices/user-notice.component";
import { UserNoticesComponent } from "./notices/user-notices.component";

/** The team page of a user without a team: join by e-mail domain or with an invite code. */
@Component({
  selector: "app-team-free-user",
  imports: [
    AccountPanelComponent,
    AlertComponent,
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    MessageToggleComponent,
    ReactiveFormsModule,
    SpinnerComponent,
    TeamJoinComponent,
    UserNoticesComponent,
  ],
  template: `
    <app-user-notices [noticeType]="noticeType" />
    <app-account-panel label="Join a Team" i18n-label>
      <app-team-join
        class="peer"
        requestOrganizationsText="The following teams are available for you to join based on your email domain. Submit a request to start collaborating."
        i18n-requestOrganizationsText
        (pendingJoinRequestSuccess)="handlePendingJoinRequest($event)"
        (requestOrganizationsSuccess)="handleRequestOrganizationsSuccess($event)"
        (loadFailed)="handleShowFormClick()"
      />
      @if (noPendingJoinRequest()) {
        @if (showInviteForm()) {
          <hr class="my-6 border-line peer-empty:hidden" />
        } @else if (!requesting()) {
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
        @if (profileMissing()) {
          <app-alert class="max-w-sm" type="warning" size="lg">
            <ng-container i18n>Your account couldn't be loaded. Check your connection, then try again.</ng-container>
            <button app-button action type="button" buttonType="secondary" (click)="loadProfile()" i18n>
              Try again
            </button>
          </app-alert>
        } @else if (joining() || joined()) {
          <app-spinner class="w-full max-w-sm py-4" size="lg" color="blue" />
        }
      }
    </app-account-panel>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TeamFreeUserComponent {
  private readonly store = inject(Store);
  protected readonly noticeType = UserNoticeType.TeamAccountClosed;
  protected readonly requesting = select(UsersState.getRequesting);
  protected readonly joining = select(UsersState.getJoining);
  protected readonly showInviteForm = signal(false);
  protected readonly noPendingJoinRequest = signal(false);
  protected readonly joined = signal(false);
  /** The user has joined, but the profile that names the team couldn't be loaded. */
  protected readonly profileMissing = signal(false);
  protected readonly errorMessage = new TimedMessage();
  protected readonly form = inject(NonNullableFormBuilder).group({ code: ["", Validators.required] });

  constructor() {
    const follow = injectFollow();
    follow(Users.JoinOrganizationWithCodeSuccess, () => {
      this.joined.set(true);
      this.errorMessage.hide();
      this.loadProfile();
    });
    follow(GetUserProfileFailure, () => this.profileMissing.set(this.joined()));
    follow(Users.JoinOrganizationWithCodeFail, ({ error }) => {
      this.errorMessage.show(getServiceMessage(error) || $localize`There was an error joining the group`);
      this.form.markAsUntouched();
    });
  }

  protected loadProfile(): void {
    this.profileMissing.set(false);
    this.store.dispatch(new GetUserProfile());
  }

  protected handlePendingJoinRequest(request: JoinRequest | undefined): void {
    this.noPendingJoinRequest.set(!request);
    if (request) this.showInviteForm.set(false);
  }

  protected handleRequestOrganizationsSuccess(teams: DisplayOrganization[]): void {
    // The site header loads the eligible teams too, also while a request is pending.
    if (!this.store.selectSnapshot(UsersState.getPendingJoinRequest)) this.showInviteForm.set(!teams.length);
  }

  protected handleShowFormClick(): void {
    this.showInviteForm.set(true);
  }

  protected handleJoinClick(): void {
    if (!this.joining()) this.store.dispatch(new Users.JoinOrganizationWithCode(this.form.controls.code.value));
  }

  protected handleCancelClick(): void {
    this.form.reset();
    this.errorMessage.hide();
  }
}
