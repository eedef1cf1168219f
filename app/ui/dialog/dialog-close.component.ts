import { DialogRef } from "@angular/cdk/dialog";
import { Component, booleanAttribute, inject, input } from "@angular/core";
import { ButtonComponent } from "../buttons/button.component";
import { IconComponent } from "../icon.component";

/** The cross that closes a dialog. Dialogs with a title get it from `app-dialog-header`. */
@Component({
  selector: "app-dialog-close",
  imports: [ButtonComponent, IconComponent],
  template: `
    <button
      type="button"
      app-button
      buttonType="ghost"
      square
      title="Close"
      i18n-title
      aria-label="Close"
      i18n-aria-label
      [disabled]="disabled()"
      (click)="dialogRef.close(result())"
    >
      <app-icon icon="times" size="lg" />
    </button>
  `,
  host: { class: "flex shrink-0" },
})
export class DialogCloseComponent {
  /** What the dialog closes with. */
  readonly result = input<unknown>();
  readonly disabled = input(false, { transform: booleanAttribute });

  protected readonly dialogRef = inject(DialogRef);
}
