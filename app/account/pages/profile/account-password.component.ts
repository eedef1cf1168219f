/*
 * Lets the user change a password through three required fields, which one validator on the whole
 * group checks together. Saving sends the entered values and waits for the outcome: success shows
 * a banner for five seconds and then closes the form, while failure keeps the form open with a
 * message. Cancelling and the end of the banner share one closing path, which empties the fields,
 * clears the state signals and returns the panel to view mode.
 */
import { Component, DestroyRef, inject, signal } from "@angular/core";
import {
  type AbstractControl,
  NonNullableFormBuilder,
  type ValidationErrors,
  Validators,
  ReactiveFormsModule,
} from "@angular/forms";
import { UpdatePassword, UpdatePasswordFailure, UpdatePasswordSuccess } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { environment } from "@app/core/environment/environment";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { select } from "@ngxs/store";
import { AccountPanelComponent, type AccountPanelMode } from "../../ui/account-panel.component";
import { getServiceMessage } from "@app/core/http/service-message";
import { TimedMessage } from "../../ui/timed-message";

/** How long the success banner stays. */
const CLOSE_DELAY = 5000;

/**
 * Sits on the group because it compares two controls. Empty fields raise neither flag, as the
 * required validators cover them. Both keys are present in an error, so test a flag's value and
 * not its presence: with a minimum length of 8, "abc" and an empty confirmation give
 * passwordsMismatch false and invalidLength true.
 */
function passwordValidator({ value }: AbstractControl): ValidationErrors | null {
  const { new_password: password, confirm_new_password: confirmation } = value as Record<string, string>;
  const passwordsMismatch = !!password && !!confirmation && password !== confirmation;
  const invalidLength = !!password && password.length < environment.minPasswordLength;
  return passwordsMismatch || invalidLength ? { passwordsMismatch, invalidLength } : null;
}

/** Changes the password of a user who signs in with one. */
@Component({
  selector: "app-account-password",
  imports: [
    AccountPanelComponent,
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    MessageToggleComponent,
    ReactiveFormsModule,
  ],
  templateUrl: "./account-password.component.html",
})
export class AccountPasswordComponent {
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly profile = select(AuthState.getUserProfile);
  protected readonly minPasswordLength = environment.minPasswordLength;
  protected readonly mode = signal<AccountPanelMode>("view");
  protected readonly updating = signal(false);
  protected readonly updated = signal(false);
  protected readonly errorMessage = new TimedMessage();
  protected readonly form = inject(NonNullableFormBuilder).group(
    {
      current_password: ["", Validators.required],
      new_password: ["", Validators.required],
      confirm_new_password: ["", Validators.required],
    },
    { validators: passwordValidator },
  );

  protected handleEditClick(): void {
    this.mode.set("edit");
  }

  protected async handleSaveClick(): Promise<void> {
    // The flag is set before the first await, so a second click during the request ends here.
    if (this.form.invalid || this.updating()) return;
    this.updating.set(true);
    const { current_password, new_password, confirm_new_password } = this.form.getRawValue();
    const { succeeded, failure, error } = await this.request(
      new UpdatePassword(current_password, new_password, confirm_new_password),
      UpdatePasswordSuccess,
      UpdatePasswordFailure,
    );
    this.updating.set(false);
    // An outcome that is neither success nor failure shows nothing and leaves the form open as it
    // was.
    if (succeeded) this.showSuccess();
    else if (failure) this.showError(error);
  }

  protected handleCancelClick(): void {
    this.close();
  }

  private close(): void {
    this.resetForm();
    this.resetState();
    this.mode.set("view");
  }

  private resetForm(): void {
    // The non-nullable builder makes this restore empty strings instead of null, and it clears the
    // touched and dirty marks too.
    this.form.reset();
  }

  private resetState(): void {
    this.updating.set(false);
    this.updated.set(false);
    this.errorMessage.hide();
  }

  private showSuccess(): void {
    // The user may have left the page while the request ran. The banner has no template to appear
    // in then, so the message service reports the success instead, and no timer is started.
    if (this.destroyRef.destroyed) return void this.messages.show($localize`Your password was successfully updated.`);
    this.updated.set(true);
    const timer = setTimeout(() => this.close(), CLOSE_DELAY);
    // Without this, the timer would still call close on a component that is gone.
    this.destroyRef.onDestroy(() => clearTimeout(timer));
  }

  private showError(error: unknown): void {
    // The typed passwords stay in place for another try; only the touched marks are cleared.
    this.form.markAsUntouched();
    this.errorMessage.show(
      getServiceMessage(error) || $localize`Your password could not be updated. Please try again.`,
    );
  }
}
