import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { ButtonComponent } from "../buttons/button.component";
import { DialogActionsDirective, DialogContentDirective, DialogTitleDirective } from "./dialog-parts.directive";

export interface ConfirmDialogSettings {
  titleText: string;
  bodyText: string;
  confirmText: string;
  /** Carried with the data: "warn" marks destructive actions. The button looks the same either way. */
  confirmColor: string;
  cancelText: string;
  confirmEnabled: boolean;
  cancelEnabled: boolean;
  /** Label of a third button, which shows only with a text. */
  miscText: string;
}

const defaultSettings = (): ConfirmDialogSettings => ({
  titleText: $localize`Confirm Action`,
  bodyText: "",
  confirmText: $localize`Confirm`,
  confirmColor: "primary",
  cancelText: $localize`Cancel`,
  confirmEnabled: true,
  cancelEnabled: true,
  miscText: "",
});

/** Asks before an action. Closes with true, false or, by the third button, without a result. */
@Component({
  selector: "app-confirm-dialog",
  imports: [ButtonComponent, DialogActionsDirective, DialogContentDirective, DialogTitleDirective],
  template: `
    <h1 app-dialog-title>{{ settings.titleText }}</h1>
    <div app-dialog-content>
      <p class="text-sm">{{ settings.bodyText }}</p>
    </div>
    <div app-dialog-actions>
      @if (settings.miscText) {
        <button type="button" app-button buttonType="ghost" (click)="dialogRef.close()">{{ settings.miscText }}</button>
      }
      @if (settings.cancelEnabled) {
        <button type="button" app-button buttonType="secondary" (click)="dialogRef.close(false)">
          {{ settings.cancelText }}
        </button>
      }
      @if (settings.confirmEnabled) {
        <button type="button" app-button buttonType="primary" cdkFocusInitial (click)="dialogRef.close(true)">
          {{ settings.confirmText }}
        </button>
      }
    </div>
  `,
  host: { class: "block min-[480px]:min-w-80" },
})
export class ConfirmDialogComponent {
  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  protected readonly settings: ConfirmDialogSettings = {
    ...defaultSettings(),
    ...inject<Partial<ConfirmDialogSettings> | null>(DIALOG_DATA, { optional: true }),
  };
}
