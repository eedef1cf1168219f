/*
 * Asks for confirmation before join requests are approved or denied and, when approving, lets a
 * role be picked for each user. The opener passes the users and the decision through DIALOG_DATA,
 * and one form control per user holds the role, matched to the user by position. Cancel closes
 * with undefined, while confirming closes with acceptances or bare keys, so the receiver has to
 * know which decision it asked for to read the result.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { FormArray, FormControl, Validators, ReactiveFormsModule } from "@angular/forms";
import { AuthState } from "@app/auth/auth.state";
import type { JoinRequestAcceptance, UserDisplayModel } from "@app/teams/users.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { InputDirective } from "@app/ui/forms/input.directive";
import { select } from "@ngxs/store";
import { TeamUserComponent } from "../team-user.component";

export interface TeamJoinDialogData {
  users: UserDisplayModel[];
  /**
   * Decides the wording, whether the role selects are shown and which of the two result shapes the
   * dialog closes with.
   */
  accept: boolean;
}

/** Acceptances when approving, the requests' keys when denying. */
export type TeamJoinDialogResult = JoinRequestAcceptance[] | string[];

/** Confirms approving or denying join requests, and picks each newcomer's role. */
@Component({
  selector: "app-team-join-dialog",
  imports: [
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    InputDirective,
    ReactiveFormsModule,
    TeamUserComponent,
  ],
  template: `
    <h1 app-dialog-title>{{ title }}</h1>
    <p app-dialog-content>{{ question }}</p>
    <ul class="mt-4 flex max-h-72 flex-col gap-3 overflow-y-auto" tabindex="0">
      @for (user of data.users; track user.joinRequestKey) {
        <li class="flex flex-wrap items-center justify-end gap-x-3 gap-y-2">
          <app-team-user class="flex-[1_1_13rem]" showEmail showNameUnknown [user]="user" [showRole]="false" />
          @if (data.accept) {
            <div class="w-28 shrink-0">
              <select appInput size="md" [attr.aria-label]="getRoleLabel(user)" [formControl]="roleIds.at($index)">
                @for (role of roles(); track role.role_id) {
                  <option [ngValue]="role.role_id">{{ role.role_display_name }}</option>
                }
              </select>
            </div>
          }
        </li>
      }
    </ul>
    <div app-dialog-actions>
      <button type="button" app-button buttonType="ghost" (click)="dialogRef.close()" i18n>Cancel</button>
      <button
        type="button"
        class="capitalize"
        app-button
        buttonType="primary"
        [disabled]="!data.users.length || (data.accept && roleIds.invalid)"
        (click)="confirm()"
      >
        {{ action }}
      </button>
    </div>
  `,
})
export class TeamJoinDialogComponent {
  protected readonly dialogRef = inject<DialogRef<TeamJoinDialogResult>>(DialogRef);
  protected readonly data = inject<TeamJoinDialogData>(DIALOG_DATA);
  protected readonly roles = select(AuthState.getUserRoles);
  /**
   * Follows the order of data.users, because the template and confirm() find a user's control by
   * index alone. A user without a role starts at null, which the required validator rejects, so
   * approving stays disabled until a role is picked. Denying ignores this validity.
   */
  protected readonly roleIds = new FormArray(
    this.data.users.map(({ role }) => new FormControl(role?.role_id ?? null, Validators.required)),
  );

  private readonly isPlural = this.data.users.length > 1;
  protected readonly action = this.data.accept ? $localize`approve` : $localize`deny`;
  /**
   * The boolean picks from the pair: one user gives Number(false), so 0 and the singular; two
   * users give 1 and the plural.
   */
  protected readonly title = (this.data.accept
    ? [$localize`Approve Request?`, $localize`Approve Requests?`]
    : [$localize`Deny Request?`, $localize`Deny Requests?`])[Number(this.isPlural)];
  /**
   * Reads isPlural and action, so it has to be initialized after both.
   */
  protected readonly question = this.isPlural
    ? $localize`Are you sure you want to ${this.action}:action: the following requests to join your team?`
    : $localize`Are you sure you want to ${this.action}:action: the following request to join your team?`;

  /**
   * Gives each select its own accessible name, with the email standing in for an empty name.
   */
  protected getRoleLabel({ name, email }: UserDisplayModel): string {
    return $localize`Role of ${name || email}:name:`;
  }

  protected confirm(): void {
    // Expects users that were made from join requests and so carry a key; the assertion checks
    // nothing at run time.
    const keys = this.data.users.map(({ joinRequestKey }) => joinRequestKey!);
    // Also built when denying, where it is dropped. For an approval the asserted role is there,
    // since the button is disabled while a control is null.
    const acceptances = keys.map((key, index) => ({
      join_request_key: key,
      user_role_id: this.roleIds.at(index).value!,
    }));
    this.dialogRef.close(this.data.accept ? acceptances : keys);
  }
}
