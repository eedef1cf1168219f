/*
 * Asks for a ticked confirmation, deletes the account and then leaves the page by a full load of
 * the sign-in address. The deleting signal drives the whole view: while it is set, a spinner
 * replaces the form, the panel gets its transparent class and the dialog is to be kept open. A
 * failed deletion clears the signal and brings the form back with an error, whereas a successful
 * one leaves it set, so the spinner stays until the dialog closes.
 */
import { DialogRef } from "@angular/cdk/dialog";
import { Component, effect, inject, signal } from "@angular/core";
import { NonNullableFormBuilder, Validators, ReactiveFormsModule } from "@angular/forms";
import * as Auth from "@app/auth/auth.actions";
import { environment } from "@app/core/environment/environment";
import { injectRequest } from "@app/core/events/inject-request";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { keepOpenWhile } from "@app/ui/dialog/keep-open-while";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { ConfirmBoxComponent } from "../../ui/confirm-box.component";
import { getServiceMessage } from "@app/core/http/service-message";

/** Deletes the account, signs the user out and loads the sign-in page. */
@Component({
  selector: "app-delete-account-dialog",
  imports: [
    ButtonComponent,
    ConfirmBoxComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    MessageToggleComponent,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  template: `
    <h1 app-dialog-title [class.sr-only]="deleting()" i18n>Delete Account</h1>
    @if (deleting()) {
      <div class="mx-auto flex w-fit flex-col items-center gap-4 rounded bg-white p-8" role="status">
        <app-spinner size="xl" color="blue" />
        <p i18n>Deleting your account...</p>
      </div>
    } @else {
      <form [formGroup]="form" (ngSubmit)="handleDeleteClick()">
        <div app-dialog-content class="[&_strong]:font-semibold">
          <p i18n>Are you sure you want to <strong>permanently delete</strong> your account?</p>
          <ul class="mt-3 list-disc space-y-1.5 ps-5">
            <li i18n>
              Deleting your Kestrovane Xandu account is a permanent action and <strong>cannot be undone</strong>.
            </li>
            <li i18n>
              After you delete your account, you will not be able to log back in to the app, and any 3D models you
              created and saved to your Library will be removed from our database permanently and cannot be restored.
            </li>
            <li i18n>Pages that embed your models will show nothing in their place.</li>
          </ul>
          <app-confirm-box [control]="form.controls.confirm" i18n
            >I confirm that I want to permanently delete my account.</app-confirm-box
          >
          @if (error()) {
            <app-message-toggle class="mt-4" type="error" icon="info"
              ><strong i18n>Server Error.</strong> {{ error() }}</app-message-toggle
            >
          }
        </div>
        <div app-dialog-actions>
          <button type="button" app-button buttonType="ghost" (click)="dialogRef.close()" i18n>Cancel</button>
          <button type="submit" app-button buttonType="ghost" [disabled]="form.invalid">
            @if (attempts()) {
              <span class="text-red-700" i18n>Try Again</span>
            } @else {
              <span class="text-red-700" i18n>Yes, Delete Account</span>
            }
          </button>
        </div>
      </form>
    }
  `,
  host: { class: "block max-w-lg" },
})
export class DeleteAccountDialogComponent {
  private readonly request = injectRequest();
  protected readonly dialogRef = inject<DialogRef>(DialogRef);
  /**
   * Only true passes requiredTrue, so the submit button stays disabled until the box is ticked.
   * The form lives outside the template's condition, so the tick is still there after a failed
   * attempt.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({ confirm: [false, Validators.requiredTrue] });
  /** Lasts through the sign-out that follows the deletion. */
  protected readonly deleting = signal(false);
  /**
   * Any count above zero changes the submit button's text to "Try Again".
   */
  protected readonly attempts = signal(0);
  protected readonly error = signal("");

  constructor() {
    keepOpenWhile(this.deleting);
    // Runs once at the start as well, where removing a class that isn't set changes nothing, and
    // then after each change of the signal.
    effect(() => this.setDialogTransparent(this.deleting()));
  }

  protected async handleDeleteClick(): Promise<void> {
    // Enter can submit a form too, so the method checks both conditions itself and doesn't rely on
    // the button. Setting the signal before the await blocks a second request.
    if (this.form.invalid || this.deleting()) return;
    this.deleting.set(true);
    this.attempts.update((count) => count + 1);
    const { succeeded, error } = await this.request(
      new Auth.DeleteUserProfile(),
      Auth.DeleteUserProfileSuccess,
      Auth.DeleteUserProfileFailure,
    );
    // Returns with deleting still set, so the confirmation form doesn't reappear during the
    // sign-out.
    if (succeeded) return this.redirectOnLogout();
    // Every outcome other than success ends here, so the spinner can't remain after the request
    // has settled. The message is set before the form returns, and a text from the service takes
    // precedence over the general one.
    this.error.set(getServiceMessage(error) || $localize`There was an error deleting your account.`);
    this.deleting.set(false);
  }

  private async redirectOnLogout(): Promise<void> {
    // The outcome is ignored on purpose of the flow: the account no longer exists, so the sign-in
    // page is loaded whether the sign-out succeeds or fails.
    await this.request(new Auth.Logout(), Auth.LogoutSuccess, Auth.LogoutFailure);
    // Loads the page anew instead of using the router, which drops all state held in memory. The
    // call only starts the navigation, so the line after it still runs.
    location.assign(environment.native ? "/login?returnUrl=/explore" : "/login");
    this.dialogRef.close();
  }

  private setDialogTransparent(transparent: boolean): void {
    if (transparent) this.dialogRef.addPanelClass("transparent");
    else this.dialogRef.removePanelClass("transparent");
  }
}
