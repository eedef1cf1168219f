/*
 * Wraps the publish panel in a dialog and lets the user switch the preview between desktop, tablet
 * and phone. The chosen device goes from the toggle group into a form control, from there into a
 * signal, and on to the panel as an input. The model comes in with the dialog's data and stays the
 * same while the dialog is open.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import { DeviceType } from "@app/core/view/publish.records";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogCloseComponent } from "@app/ui/dialog/dialog-close.component";
import { DialogTitleDirective } from "@app/ui/dialog/dialog-parts.directive";
import { ToggleGroupItemComponent } from "@app/ui/forms/toggle-group-item.component";
import { ToggleGroupComponent } from "@app/ui/forms/toggle-group.component";
import { PublishComponent } from "./publish.component";

/** The frame around the publish panel, with the choice of the device that the preview shows. */
@Component({
  selector: "app-publish-dialog",
  imports: [
    DialogCloseComponent,
    DialogTitleDirective,
    PublishComponent,
    ReactiveFormsModule,
    ToggleGroupComponent,
    ToggleGroupItemComponent,
  ],
  template: `
    <div class="mb-3 flex h-10 items-center min-[720px]:gap-x-6" [formGroup]="form">
      <h1 app-dialog-title class="mb-0! min-[720px]:w-80" i18n>Publish</h1>
      <div class="flex flex-1 justify-center min-[720px]:ps-12">
        <app-toggle-group formControlName="device">
          <app-toggle-group-item icon="desktop-alt" tooltip="Desktop View" i18n-tooltip [value]="DeviceType.Desktop" />
          <app-toggle-group-item icon="tablet-alt" tooltip="Tablet View" i18n-tooltip [value]="DeviceType.Tablet" />
          <app-toggle-group-item icon="mobile-alt" tooltip="Phone View" i18n-tooltip [value]="DeviceType.Mobile" />
        </app-toggle-group>
      </div>
      <app-dialog-close class="-me-2" />
    </div>
    <div class="h-[calc(100vh-216px)] min-h-80 max-[599px]:h-[calc(100dvh-100px)]">
      @if (bookmark) {
        <app-publish [model]="bookmark" [device]="device()" />
      }
    </div>
  `,
})
export class PublishDialogComponent {
  private readonly dialogRef = inject(DialogRef);

  protected readonly DeviceType = DeviceType;
  /**
   * Both the data and the bookmark in it may be absent. The template then shows the frame and the
   * device choice without a panel.
   */
  protected readonly bookmark = inject<{ bookmark?: Bookmark } | null>(DIALOG_DATA, { optional: true })?.bookmark;
  protected readonly form = inject(NonNullableFormBuilder).group({ device: [DeviceType.Desktop, Validators.required] });
  /**
   * `valueChanges` emits nothing until the first change, so the initial value has to repeat the
   * one that the control starts with.
   */
  protected readonly device = toSignal(this.form.controls.device.valueChanges, { initialValue: DeviceType.Desktop });

  closeDialog(): void {
    this.dialogRef.close();
  }
}
