/*
 * Copies a device's name and description into a form, sends both back as an update and closes once
 * that has succeeded. The device arrives through the dialog data and serves twice: it supplies the
 * starting values, and its id tells the update which record to change. While `saving` is true, a
 * further submit is ignored, the header's close control and the submit button are disabled, and
 * keepOpenWhile holds the dialog.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import type { XrDevice } from "@app/core/records/team.records";
import {
  UpdateXRDevice,
  UpdateXRDeviceError,
  UpdateXRDeviceSuccess,
} from "@app/teams/organizations-xr-devices.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { DialogActionsDirective } from "@app/ui/dialog/dialog-parts.directive";
import { keepOpenWhile } from "@app/ui/dialog/keep-open-while";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { select } from "@ngxs/store";
import { formatDay } from "../../ui/format-day";
import { getServiceMessage } from "@app/core/http/service-message";

/** Renames and describes a VR device. */
@Component({
  selector: "app-xr-device-edit-dialog",
  imports: [
    ButtonComponent,
    DialogActionsDirective,
    DialogHeaderComponent,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  template: `
    <app-dialog-header [closeDisabled]="saving()" i18n>Edit Details</app-dialog-header>
    <form class="mt-2" novalidate [formGroup]="form" (ngSubmit)="handleSaveChangesClick()">
      @let lacksName = form.controls.deviceName.touched && form.controls.deviceName.invalid;
      <app-form-field label="Device Name" i18n-label>
        <input
          appInput
          cdkFocusInitial
          formControlName="deviceName"
          autocomplete="off"
          aria-describedby="device-name-help"
          [attr.aria-invalid]="lacksName"
        />
        <span form-field-help id="device-name-help" class="text-red-700" aria-live="polite">
          @if (lacksName) {
            <ng-container i18n>Device Name is required.</ng-container>
          }
        </span>
      </app-form-field>
      <div class="grid gap-x-4 min-[480px]:grid-cols-2">
        <app-form-field label="Device Registration Number" i18n-label
          ><input appInput formControlName="registrationNumber"
        /></app-form-field>
        <app-form-field label="Registration Date" i18n-label
          ><input appInput formControlName="registrationDate"
        /></app-form-field>
      </div>
      <app-form-field label="Description" i18n-label isCompact>
        <textarea appInput class="h-auto! resize-none" rows="4" formControlName="deviceDescription"></textarea>
      </app-form-field>
      <div app-dialog-actions>
        <button type="submit" app-button buttonType="primary" [disabled]="form.invalid || saving()">
          @if (saving()) {
            <app-spinner size="sm" color="white" />
          }
          <ng-container i18n>Save Changes</ng-container>
        </button>
      </div>
    </form>
  `,
})
export class XrDeviceEditDialogComponent {
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly dialogRef = inject(DialogRef);
  private readonly organization = select(OrganizationsState.getOrganization);
  /**
   * Has to stay above `form`: field initializers run in order, and the form reads its starting
   * values from this device.
   */
  private readonly device = inject<{ xrDevice: XrDevice }>(DIALOG_DATA).xrDevice;
  protected readonly saving = signal(false);
  /**
   * Registration number and date are disabled controls, shown but not editable, and Angular leaves
   * them out of validation. The date control holds formatted text rather than the stored value, so
   * it is no source for data to send. The name is the one control that can make the form invalid.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    deviceName: [this.device.device_name, Validators.required],
    registrationNumber: [{ value: this.device.device_registration_num, disabled: true }],
    registrationDate: [{ value: formatDay(this.device.device_registration_createdate, "short"), disabled: true }],
    deviceDescription: this.device.device_desc,
  });

  constructor() {
    // Registered once, at construction; from then on, setting `saving` is enough to hold or
    // release the dialog.
    keepOpenWhile(this.saving);
  }

  protected async handleSaveChangesClick(): Promise<void> {
    // Keeps a quick second submit from sending the same update twice.
    if (this.saving()) return;
    this.saving.set(true);
    // getRawValue gives every control a definite type, whereas `form.value` types each as possibly
    // undefined. It includes the disabled controls as well, so the two editable ones are picked
    // out by name.
    const { deviceName, deviceDescription } = this.form.getRawValue();
    // Sends both fields even if just one was changed. An organization must be loaded, since its id
    // is read without a null check.
    const { succeeded, failure, error } = await this.request(
      new UpdateXRDevice(this.organization()!.id, this.device.xrdevice_db_id, deviceName, deviceDescription),
      UpdateXRDeviceSuccess,
      UpdateXRDeviceError,
    );
    // Reset on either outcome: success needs the dialog released before close(), and failure needs
    // the button enabled again for a retry.
    this.saving.set(false);
    if (succeeded) {
      void this.messages.show($localize`VR device details updated.`);
      this.dialogRef.close();
    } else if (failure) {
      // Appends what getServiceMessage returns for the error. The dialog stays open, so the typed
      // values are still there for another attempt.
      void this.messages.show($localize`Failed to update VR device details.` + ` ${getServiceMessage(error)}`);
    }
  }
}
