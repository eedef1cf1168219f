/*
 * Lists the devices handed in through the dialog data and, on confirmation, deletes them with a
 * single request that carries all their ids. The number of devices decides the wording of title,
 * question and messages. `deleting` blocks a second click, disables both buttons and holds the
 * dialog open until the request is answered. The result passed to close() tells the opener whether
 * the devices were removed.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import type { XrDevice } from "@app/core/records/team.records";
import {
  DeleteXRDevices,
  DeleteXRDevicesError,
  DeleteXRDevicesSuccess,
} from "@app/teams/organizations-xr-devices.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { keepOpenWhile } from "@app/ui/dialog/keep-open-while";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { select } from "@ngxs/store";
import { getServiceMessage } from "@app/core/http/service-message";
import { XrDeviceComponent } from "./xr-device.component";

/**
 * Exactly 1 gives the singular texts and any other count, 0 included, the plural ones. A count of
 * 3 gives "Remove 3 VR Devices": the `:count:` after the expression names the placeholder for
 * translators and does not appear in the text.
 */
function getTexts(count: number) {
  return count === 1
    ? {
        title: $localize`Remove VR Device`,
        question: $localize`Are you sure you want to remove the following device from your team? The user will be logged out and will be required to sign in or register the device again.`,
        success: $localize`1 device removed from your team.`,
        failure: $localize`Failed to remove VR device.`,
      }
    : {
        title: $localize`Remove ${count}:count: VR Devices`,
        question: $localize`Are you sure you want to remove the following devices from your team? The users will be logged out and will be required to sign in or register the devices again.`,
        success: $localize`${count}:count: devices removed from your team.`,
        failure: $localize`Failed to remove VR devices.`,
      };
}

/** Removes VR devices from the team; closes with true once they are gone. */
@Component({
  selector: "app-xr-device-remove-dialog",
  imports: [
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    SpinnerComponent,
    XrDeviceComponent,
  ],
  template: `
    <h1 app-dialog-title>{{ texts.title }}</h1>
    <p app-dialog-content>{{ texts.question }}</p>
    <ul class="mt-3 max-h-60 divide-y divide-line overflow-y-auto" [attr.tabindex]="xrDevices.length > 4 ? 0 : null">
      @for (device of xrDevices; track device.xrdevice_db_id) {
        <li class="py-2"><app-xr-device [xrDevice]="device" /></li>
      }
    </ul>
    <div app-dialog-actions>
      <button type="button" app-button buttonType="ghost" [disabled]="deleting()" (click)="dialogRef.close()" i18n>
        Cancel
      </button>
      <button
        type="button"
        app-button
        buttonType="primary"
        [disabled]="!xrDevices.length || deleting()"
        (click)="handleRemoveClick()"
      >
        @if (deleting()) {
          <app-spinner size="sm" color="white" />
        }
        <ng-container i18n>Remove</ng-container>
      </button>
    </div>
  `,
})
export class XrDeviceRemoveDialogComponent {
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly organization = select(OrganizationsState.getOrganization);
  /**
   * The type argument limits the result to true or nothing, so Cancel, which passes no value, can
   * be told from a finished removal.
   */
  protected readonly dialogRef = inject<DialogRef<true>>(DialogRef);
  /**
   * With 5 or more devices the template makes the scrolling list focusable, so that it can be
   * scrolled by keyboard; with 4 it does not. An empty array disables the Remove button.
   */
  protected readonly xrDevices = inject<{ xrDevices: XrDevice[] }>(DIALOG_DATA).xrDevices;
  /**
   * Worked out once, so `xrDevices` has to be initialized before it.
   */
  protected readonly texts = getTexts(this.xrDevices.length);
  protected readonly deleting = signal(false);

  constructor() {
    keepOpenWhile(this.deleting);
  }

  protected async handleRemoveClick(): Promise<void> {
    // Stops a second click from sending the deletion again before the button is rendered as
    // disabled.
    if (this.deleting()) return;
    this.deleting.set(true);
    const ids = this.xrDevices.map(({ xrdevice_db_id: id }) => id);
    // One request for all ids means one outcome, and therefore one message, for the whole
    // selection.
    const { succeeded, failure, error } = await this.request(
      new DeleteXRDevices(this.organization()!.id, ids),
      DeleteXRDevicesSuccess,
      DeleteXRDevicesError,
    );
    // Must precede close(), since keepOpenWhile watches this signal.
    this.deleting.set(false);
    if (succeeded) {
      void this.messages.show(this.texts.success);
      this.dialogRef.close(true);
    } else if (failure) {
      // Leaves the dialog open with the same devices, so that the user can retry or cancel.
      void this.messages.show(`${this.texts.failure} ${getServiceMessage(error)}`);
    }
  }
}
