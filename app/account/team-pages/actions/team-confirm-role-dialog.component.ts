/*
 * Lists the users whose role is about to change, names the new role and hands the decision back
 * through the dialog's result. It changes no role itself but leaves that to whoever opened it with
 * the users, the excluded address and the role as dialog data. Confirming closes with true and
 * Cancel closes with no value.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import type { UserRole } from "@app/core/records/team.records";
import type { UserDisplayModel } from "@app/teams/users.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { AffectedUsersComponent } from "./affected-users.component";

/** Asks before members get another role; closes with true when confirmed. */
@Component({
  selector: "app-team-confirm-role-dialog",
  imports: [
    AffectedUsersComponent,
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
  ],
  template: `
    <h1 app-dialog-title i18n>Confirm Role Change</h1>
    <div app-dialog-content>
      <p class="mb-3" i18n>
        Are you sure you want to change the role of the following user(s) to
        <strong class="font-semibold">{{ newRoleName }}</strong>?
      </p>
      <app-affected-users [users]="data.users" [excluded]="data.excluded" />
    </div>
    <div app-dialog-actions>
      <button type="button" app-button buttonType="ghost" (click)="dialogRef.close()" i18n>Cancel</button>
      <button
        type="button"
        app-button
        buttonType="primary"
        [disabled]="!data.users.length"
        (click)="handleConfirmClick()"
        i18n
      >
        Confirm Role Change
      </button>
    </div>
  `,
})
export class TeamConfirmRoleDialogComponent {
  protected readonly dialogRef = inject<DialogRef<true>>(DialogRef);
  protected readonly data = inject<{ users: UserDisplayModel[]; excluded: string; role: UserRole }>(DIALOG_DATA);
  /**
   * Field initializers run from top to bottom, so `data` has to stay declared above this line.
   */
  protected readonly newRoleName = this.data.role.role_display_name;

  /**
   * The button that calls this is disabled while `data.users` is empty, so a result of true
   * implies at least one listed user.
   */
  protected handleConfirmClick(): void {
    this.dialogRef.close(true);
  }
}
