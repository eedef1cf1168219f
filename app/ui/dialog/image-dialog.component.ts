/*
 * Shows one image in a dialog and closes without a result. The click and Enter handlers sit on the
 * wrapper around everything, so events from the image bubble up to them. A spinner lies over the
 * area until the image's load event sets `isLoaded`.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "../buttons/button.component";
import { IconComponent } from "../icon.component";
import { SpinnerComponent } from "../feedback/spinner.component";

export interface ImageDialogData {
  src: string;
  title?: string;
  alt?: string;
}

/** An image as large as the screen allows; a click anywhere, Enter or Escape closes it. */
@Component({
  selector: "app-image-dialog",
  imports: [ButtonComponent, IconComponent, MatTooltip, SpinnerComponent],
  template: `
    <div
      role="dialog"
      aria-modal="true"
      tabindex="-1"
      class="flex min-h-40 cursor-zoom-out items-center justify-center outline-0"
      [attr.aria-label]="label"
      (click)="dialogRef.close()"
      (keydown.enter)="dialogRef.close()"
    >
      @if (!isLoaded()) {
        <app-spinner class="absolute" size="xl" color="blue" />
      }
      <img
        class="max-h-screen max-w-full object-contain"
        [src]="data.src"
        [title]="data.title ?? ''"
        [attr.aria-label]="data.title || null"
        [alt]="data.alt ?? ''"
        (load)="isLoaded.set(true)"
      />
      <button
        type="button"
        app-button
        buttonType="ghost"
        buttonTheme="dark"
        buttonSize="lg"
        square
        class="fixed! end-4 top-4"
        aria-label="Close Dialog"
        i18n-aria-label
        matTooltip="Close Dialog"
        i18n-matTooltip
        matTooltipPosition="left"
        (click)="dialogRef.close()"
      >
        <app-icon icon="times" />
      </button>
    </div>
  `,
})
export class ImageDialogComponent {
  protected readonly dialogRef = inject(DialogRef);
  /**
   * Must be given when the dialog is opened: `label` reads it during construction, so null would
   * throw there.
   */
  protected readonly data = inject<ImageDialogData>(DIALOG_DATA);
  protected readonly isLoaded = signal(false);
  /**
   * Names the dialog for screen readers, by the title or else the alternative text: "Sunset"
   * becomes "Sunset Image Dialog". It has to stand below `data`, as fields are initialised in
   * order.
   */
  protected readonly label = $localize`${this.data.title || this.data.alt || ""} Image Dialog`;
}
