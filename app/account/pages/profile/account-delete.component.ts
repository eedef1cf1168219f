/*
 * Shows a panel with a warning and a button that opens DeleteAccountDialogComponent. Nothing is
 * deleted here: the click passes no data to the dialog and doesn't use what openCustom returns, so
 * the confirmation, the request and the sign-out all happen inside the dialog. The profile page
 * renders this section only for users without an organization.
 */
import { Component, inject } from "@angular/core";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { AccountPanelComponent } from "../../ui/account-panel.component";
import { DeleteAccountDialogComponent } from "./delete-account-dialog.component";

/** Offers the deletion of the account. */
@Component({
  selector: "app-account-delete",
  imports: [AccountPanelComponent],
  template: `
    <app-account-panel label="Delete Account" i18n-label>
      <p i18n>
        Deleting your Kestrovane Xandu account is a permanent action and
        <strong class="font-semibold">cannot be undone</strong>.
      </p>
      <button
        type="button"
        class="mt-3 min-h-6 cursor-pointer rounded-sm text-red-700 underline"
        (click)="handleDeleteAccountClick()"
        i18n
      >
        Delete account
      </button>
    </app-account-panel>
  `,
})
export class AccountDeleteComponent {
  private readonly dialogService = inject(DialogService);

  protected handleDeleteAccountClick(): void {
    this.dialogService.openCustom(DeleteAccountDialogComponent);
  }
}
