/*
 * Gates the submit button behind a required checkbox, then passes the generate action to the
 * request helper along with its success and failure actions and awaits the outcome. The
 * `generating` signal ties the parts together: it blocks a second submit, disables both buttons,
 * shows the spinner and is handed to keepOpenWhile. Success closes the dialog with a message,
 * while failure leaves it open for another try.
 */
import { DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import * as Teams from "@app/teams/organizations.actions";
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
import { ConfirmBoxComponent } from "../../ui/confirm-box.component";

/** Replaces the team's VR registration code after a confirmation. */
@Component({
  selector: "app-generate-xr-code-dialog",
  imports: [
    ButtonComponent,
    ConfirmBoxComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  template: `
    <h1 app-dialog-title i18n>Generate New VR Code</h1>
    <form [formGroup]="form" (ngSubmit)="handleGenerateCodeClick()">
      <div app-dialog-content>
        <p i18n>Are you sure you want to generate a new VR registration code?</p>
        <ul class="mt-3 list-disc space-y-1.5 ps-5">
          <li i18n>This action <strong class="font-semibold">cannot be undone.</strong></li>
          <li i18n>Previously shared registration codes will be invalid.</li>
        </ul>
        <app-confirm-box [control]="form.controls.confirm" i18n
          >I confirm that I want to generate a new VR registration code.</app-confirm-box
        >
      </div>
      <div app-dialog-actions>
        <button type="button" app-button buttonType="ghost" [disabled]="generating()" (click)="dialogRef.close()" i18n>
          Cancel
        </button>
        <button type="submit" app-button buttonType="primary" [disabled]="form.invalid || generating()">
          @if (generating()) {
            <app-spinner size="sm" color="white" />
          }
          <ng-container i18n>Yes, generate</ng-container>
        </button>
      </div>
    </form>
  `,
})
export class GenerateXrCodeDialogComponent {
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly organization = select(OrganizationsState.getOrganization);
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  /**
   * requiredTrue accepts nothing but true, so the form starts out invalid and the submit button
   * stays disabled until the box is ticked.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({ confirm: [false, Validators.requiredTrue] });
  protected readonly generating = signal(false);

  constructor() {
    // Passes the signal itself rather than its current value, so that later changes can be
    // followed.
    keepOpenWhile(this.generating);
  }

  protected async handleGenerateCodeClick(): Promise<void> {
    // Covers a second submit that arrives before the template has rendered the disabled button.
    if (this.generating()) return;
    this.generating.set(true);
    // Needs a loaded organization, because its id is read without a null check.
    const { succeeded, failure } = await this.request(
      new Teams.GenerateXRDeviceRegistrationCode(this.organization()!.id),
      Teams.GenerateXRDeviceRegistrationCodeSuccess,
      Teams.GenerateXRDeviceRegistrationCodeFail,
    );
    // Cleared before the close below, so that the signal no longer reports a running request when
    // the dialog closes.
    this.generating.set(false);
    if (succeeded) {
      void this.messages.show($localize`New VR registration code generated.`);
      this.dialogRef.close();
    } else if (failure) {
      // The dialog stays open here. If neither flag is set, it also stays open, but without a
      // message.
      void this.messages.show($localize`Failed to generate registration code.`);
    }
  }
}
