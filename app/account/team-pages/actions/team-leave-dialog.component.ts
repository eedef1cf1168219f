/*
 * Asks for a ticked confirmation, then either takes the signed-in user out of a team or deletes
 * the team, depending on the mode in the dialog data. The mode picks the texts at creation and the
 * action on submit. Success resets the member list, requests the profile again and closes with
 * true; failure shows a message and leaves the dialog open, unless the error is an outdated one.
 * One busy signal, drawn from two store states, disables both buttons and stops a second submit.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, computed, inject } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import type { Organization } from "@app/core/records/team.records";
import {
  DeleteOrganization,
  DeleteOrganizationFail,
  DeleteOrganizationSuccess,
} from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import {
  LeaveOrganization,
  LeaveOrganizationFail,
  LeaveOrganizationSuccess,
  UsersReset,
} from "@app/teams/users.actions";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { keepOpenWhile } from "@app/ui/dialog/keep-open-while";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store, select } from "@ngxs/store";
import { ConfirmBoxComponent } from "../../ui/confirm-box.component";

export type LeaveTeamMode = "leave" | "close";

/**
 * Both modes return the same set of keys, so the template and the messages can read a text without
 * testing the mode again.
 */
function getTexts(mode: LeaveTeamMode, name: string) {
  return mode === "leave"
    ? {
        title: $localize`Leave ${name}:name: Team?`,
        question: $localize`Are you sure you want to leave the ${name}:name: Team?`,
        confirmation: $localize`I confirm that I want to leave my team.`,
        action: $localize`Leave Team`,
        success: $localize`You have left the team.`,
        failure: $localize`There was an error leaving the team. Please try again.`,
      }
    : {
        title: $localize`Close ${name}:name: Team?`,
        question: $localize`Are you sure you want to close the ${name}:name: Team?`,
        confirmation: $localize`I confirm that I want to close my team.`,
        action: $localize`Close Team`,
        success: $localize`Your team account was closed.`,
        failure: $localize`There was an error closing the team. Please try again.`,
      };
}

/** Leaves the team, or closes it for all its members; closes with true once that is done. */
@Component({
  selector: "app-team-leave-dialog",
  imports: [
    ButtonComponent,
    ConfirmBoxComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  template: `
    <h1 app-dialog-title class="break-words">{{ texts.title }}</h1>
    <form [formGroup]="form" (ngSubmit)="handleLeaveClick()">
      <div app-dialog-content>
        <p class="break-words">{{ texts.question }}</p>
        <ul class="mt-3 list-disc space-y-1.5 ps-5 [&_strong]:font-semibold">
          <li i18n>You will <strong>lose access</strong> to collections and content in your team.</li>
          @if (data.mode === "close") {
            <li i18n>All other members will <strong>lose the team</strong> as well, with everything it shares.</li>
          }
          @if (data.mode === "leave") {
            <li i18n>
              You will <strong>lose access</strong> to content you've added to the team. This content will be
              transferred to an admin.
            </li>
          } @else if (hasActiveDeveloperAccount()) {
            <li i18n>Your developer apps will <strong>stop working.</strong></li>
          }
          <li i18n>Your private content will remain with your account.</li>
        </ul>
        <app-confirm-box [control]="form.controls.confirm">{{ texts.confirmation }}</app-confirm-box>
      </div>
      <div app-dialog-actions>
        <button type="button" app-button buttonType="ghost" [disabled]="busy()" (click)="dialogRef.close()" i18n>
          Cancel
        </button>
        <button type="submit" app-button buttonType="primary" [disabled]="form.invalid || busy()">
          @if (busy()) {
            <app-spinner size="sm" color="white" />
          }
          {{ texts.action }}
        </button>
      </div>
    </form>
  `,
})
export class TeamLeaveDialogComponent {
  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly leaving = select(UsersState.getLeaving);
  private readonly deleting = select(OrganizationsState.getDeleting);

  protected readonly dialogRef = inject<DialogRef<true>>(DialogRef);
  protected readonly data = inject<{ mode: LeaveTeamMode; organization: Organization }>(DIALOG_DATA);
  /**
   * Built once from the data above, so the field order matters and the texts stay fixed while the
   * dialog is open.
   */
  protected readonly texts = getTexts(this.data.mode, this.data.organization.name);
  /**
   * `requiredTrue` rejects false, so the form starts out invalid and the submit button stays
   * disabled until the box is ticked.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({ confirm: [false, Validators.requiredTrue] });
  /**
   * The template reads this in "close" mode only, to add the warning about developer apps.
   */
  protected readonly hasActiveDeveloperAccount = select(AuthState.hasActiveDeveloperAccount);
  /**
   * Just one of the two requests starts from a given dialog, but testing both flags spares the
   * template and the guard a look at the mode.
   */
  protected readonly busy = computed(() => this.leaving() || this.deleting());

  constructor() {
    keepOpenWhile(this.busy);
  }

  protected async handleLeaveClick(): Promise<void> {
    // The button is disabled only once the view has been rendered again, so this guard catches a
    // second submit that comes before that.
    if (this.busy()) return;
    const { mode, organization } = this.data;
    // Each request names the action to dispatch and the two action types that end the wait, one
    // for success and one for failure.
    const { succeeded, error } = await (mode === "close"
      ? this.request(new DeleteOrganization(organization), DeleteOrganizationSuccess, DeleteOrganizationFail)
      : this.request(new LeaveOrganization(organization), LeaveOrganizationSuccess, LeaveOrganizationFail));
    // The service's own message goes first, and the text for the mode fills in when there is none.
    // After an outdated error the dialog closes only when the profile request completes, and
    // without a value, since this dialog did not do the leaving. After other errors it stays open
    // with the box still ticked, so the user can try again.
    if (!succeeded) {
      void this.messages.show(getServiceMessage(error) || this.texts.failure);
      // Whoever was removed from the team, or whose team was closed, has nothing left to leave.
      if (isOutdated(error))
        this.store.dispatch(new GetUserProfile()).subscribe({ complete: () => this.dialogRef.close() });
      return;
    }
    // Without the reset, the next team's page would start with this team's members.
    this.store.dispatch([new UsersReset(), new GetUserProfile()]);
    // The dispatch above is not awaited, so the message appears and the dialog closes without
    // waiting for the profile, unlike in the outdated case.
    void this.messages.show(this.texts.success);
    this.dialogRef.close(true);
  }
}
