/*
 * Picks the tour's slides once, as the dialog is created, from the user type in the dialog's data,
 * and keeps the current position in a signal that starts at 0.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { HtmlComponent } from "@app/ui/html.component";
import { IconComponent } from "@app/ui/icon.component";
import { DialogCloseComponent } from "@app/ui/dialog/dialog-close.component";
import { type WelcomeTourData, getSlides } from "./welcome-tour";

/** Introduces the platform slide by slide. */
@Component({
  selector: "app-welcome-tour-dialog",
  imports: [DialogCloseComponent, ButtonComponent, HtmlComponent, IconComponent, MatTooltip],
  templateUrl: "./welcome-tour-dialog.component.html",
  host: { class: "flex min-h-0 flex-1 flex-col" },
})
export class WelcomeTourDialogComponent {
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  /**
   * The data is optional: without it `userType` is undefined, and `getSlides` falls back to the
   * slides for new users.
   */
  protected readonly slides = getSlides(inject<WelcomeTourData | null>(DIALOG_DATA, { optional: true })?.userType);
  protected readonly selected = signal(0);
}
