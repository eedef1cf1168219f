/*
 * Shows the teams that a user could join as a read-only list and offers to go on to them. Creating
 * the dialog also stores that the prompt was seen, and the close result tells the opener whether
 * the user wants to view the teams.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { TeamJoinComponent } from "@app/teams/join/team-join.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import type { OrganizationSummary } from "@app/core/records/team.records";

export interface UserJoinDialogData {
  userEmail: string;
  organizations: OrganizationSummary[];
}

/** Tells a user without a team, once, that there are teams to join. */
@Component({
  selector: "app-user-join-dialog",
  imports: [ButtonComponent, DialogActionsDirective, DialogContentDirective, DialogTitleDirective, TeamJoinComponent],
  template: `
    <h1 app-dialog-title i18n>We found your team</h1>
    <app-team-join app-dialog-content readonly [organizations]="data.organizations" />
    <div app-dialog-actions>
      <button type="button" app-button buttonType="secondary" buttonSize="lg" (click)="dialogRef.close()" i18n>
        Close
      </button>
      <button
        type="button"
        app-button
        buttonType="primary"
        buttonSize="lg"
        cdkFocusInitial
        (click)="dialogRef.close(true)"
        i18n
      >
        View Teams
      </button>
    </div>
  `,
})
export class UserJoinDialogComponent {
  /**
   * Closes with true for View Teams and with undefined for Close, so the opener can simply test
   * whether the result is truthy.
   */
  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  protected readonly data = inject<UserJoinDialogData>(DIALOG_DATA);

  constructor() {
    // Written on opening rather than on closing, so the prompt counts as seen even if the page is
    // reloaded while the dialog is still up.
    inject(StorageService).setLocalItem(LocalStorageKey.UserJoinPromptSeen, true);
  }
}
