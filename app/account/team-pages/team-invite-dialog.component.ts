/*
 * Shows a team's invite code in a dialog and copies it to the clipboard on request. The team comes
 * from the dialog data and may be absent, in which case name and code render as empty text. Since
 * `copied` is a signal, setting it after the asynchronous write is enough to refresh this OnPush
 * view.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogContentDirective } from "@app/ui/dialog/dialog-parts.directive";
import type { Organization } from "@app/core/records/team.records";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";

/** Invites people to the team by its code. */
@Component({
  selector: "app-team-invite-dialog",
  imports: [DialogHeaderComponent, ButtonComponent, DialogContentDirective],
  template: `
    <app-dialog-header i18n>Invite Members</app-dialog-header>
    <div app-dialog-content class="flex flex-col gap-4">
      <p i18n>Everybody who signs in and enters this code joins {{ organization?.name }}:</p>
      <div class="flex items-center justify-between gap-4 rounded-md bg-surface-sunken px-4 py-3">
        <code class="text-lg font-semibold tracking-widest">{{ organization?.group_code }}</code>
        <button type="button" app-button buttonType="secondary" cdkFocusInitial (click)="copy()">
          @if (copied()) {
            <ng-container i18n>Copied</ng-container>
          } @else {
            <ng-container i18n>Copy code</ng-container>
          }
        </button>
      </div>
    </div>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TeamInviteDialogComponent {
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  protected readonly organization = inject<{ organization?: Organization }>(DIALOG_DATA).organization;
  protected readonly copied = signal(false);

  protected async copy(): Promise<void> {
    // Falls back to an empty string because `writeText` would turn undefined into the word
    // "undefined".
    await navigator.clipboard.writeText(this.organization?.group_code ?? "");
    // Reached after the write has resolved, so the button says "Copied" for text that is on the
    // clipboard. It keeps that label until the dialog is closed.
    this.copied.set(true);
  }
}
