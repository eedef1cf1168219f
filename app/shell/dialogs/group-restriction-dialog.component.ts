/*
 * Explains to a member why their team's account is closed to them, with one paragraph for each
 * kind of restriction that is set; both appear when both apply. It can be closed for now or for
 * good: the second way writes a flag to local storage before closing. The flag is only written
 * here, so whoever opens the dialog has to read it first.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import type { ProfileRestrictions } from "@app/core/records/auth.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { environment } from "@app/core/environment/environment";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";

/** Says that the user's team restricts access to its network or to its e-mail domain. */
@Component({
  selector: "app-group-restriction-dialog",
  imports: [ButtonComponent, DialogActionsDirective, DialogContentDirective, DialogTitleDirective],
  template: `
    <h1 app-dialog-title i18n>Oh no, you have no access to the<br />{{ restrictions.organizationName }} group!</h1>
    <div app-dialog-content class="flex flex-col gap-3">
      @if (restrictions.ip) {
        <p i18n>
          You must be within the {{ restrictions.organizationName }} network to access this group account.
          <a class="text-link underline underline-offset-2" [href]="supportLink">Contact us</a>
          if you have any questions regarding your group account.
        </p>
      }
      @if (restrictions.email) {
        <p i18n>
          You must sign in with an e-mail address of {{ restrictions.organizationName }} to access this group account.
          <a class="text-link underline underline-offset-2" [href]="supportLink">Contact us</a>
          if you have any questions regarding your group account.
        </p>
      }
    </div>
    <div app-dialog-actions>
      <button type="button" app-button buttonType="secondary" buttonSize="lg" (click)="dontShowAgain()" i18n>
        Don't show me this again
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
        Close
      </button>
    </div>
  `,
})
export class GroupRestrictionDialogComponent {
  /**
   * The Close button gives true and "Don't show me this again" gives no result, so the opener can
   * tell them apart.
   */
  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  protected readonly restrictions = inject<ProfileRestrictions>(DIALOG_DATA);
  /**
   * Both paragraphs use this one mail link.
   */
  protected readonly supportLink = `mailto:${environment.supportEmail}`;
  private readonly storage = inject(StorageService);

  protected dontShowAgain(): void {
    // Nothing is stored the first time; spreading null or undefined adds no fields, so the record
    // then starts with the flag alone.
    const stored = this.storage.getLocalJSON<object>(LocalStorageKey.GroupRestriction);
    // Other fields under this key are kept: a stored { a: 1 } becomes { a: 1, dontShowDialog: true
    // }. Writing the flag alone would drop them.
    this.storage.setLocalItem(LocalStorageKey.GroupRestriction, { ...stored, dontShowDialog: true });
    this.dialogRef.close();
  }
}
