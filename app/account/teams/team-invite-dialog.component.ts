/*
 * Shows an organization's join code in a dialog and copies it to the clipboard. The organization
 * arrives once through the dialog data, the template reads its name and code, and a finished copy
 * changes the button's label through a signal. Closing returns no result to the opener.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { ChangeDetectionStrategy, Component, inject, signal } from "@angular/core";
import { ButtonComponent } from "@app/ui/button.component";
import { DialogContentDirective, DialogTitleDirective } from "@app/ui/dialog-parts.directive";
import { IconComponent } from "@app/ui/icon.component";
import type { Organization } from "./team.records";

/** Invites people to the team by its code. */
@Component({
  selector: "app-team-invite-dialog",
  imports: [ButtonComponent, DialogContentDirective, DialogTitleDirective, IconComponent],
  template: `
    <div class="flex items-start justify-between gap-4">
      <h1 app-dialog-title i18n>Invite Members</h1>
      <button
        type="button"
        class="-mt-1 -me-2"
        app-button
        buttonType="ghost"
        square
        title="Close"
        i18n-title
        aria-label="Close"
        i18n-aria-label
        (click)="dialogRef.close()"
      >
        <app-icon icon="times" size="lg" />
      </button>
    </div>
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
  /**
   * The opener has to pass a data object, since the property is read from it right away. The
   * organization inside may be absent, hence the `?.` in the template and in `copy`.
   */
  protected readonly organization = inject<{ organization?: Organization }>(DIALOG_DATA).organization;
  /**
   * Nothing sets this back to false, so the label stays changed until the dialog is opened anew.
   */
  protected readonly copied = signal(false);

  protected async copy(): Promise<void> {
    // Awaited before the label changes: if the browser refuses access to the clipboard, the
    // promise rejects and the button never claims a copy.
    await navigator.clipboard.writeText(this.organization?.group_code ?? "");
    this.copied.set(true);
  }
}
