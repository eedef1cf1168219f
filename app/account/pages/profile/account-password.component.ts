import { ChangeDetectionStrategy, Component, DestroyRef, inject, signal } from "@angular/core";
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
import { injectFollow } from "@app/core/events/follow";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { AccountPanelComponent, type AccountPanelMode } from "../../ui/account-panel.component";
import { getServiceMessage } from "@app/core/http/service-message";
import { TimedMessage } from "../../ui/timed-message";

/** How long the success banner stays. */
const CLOSE_DELAY = 5000;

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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class AccountPasswordComponent {
  private readonly store = inject(Store);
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

  constructor() {
    this.initUpdateListeners();
  }

  protected handleEditClick(): void {
    this.mode.set("edit");
  }

  protected handleSaveClick(): void {
    if (this.form.invalid || this.updating()) return;
    const { current_password, new_password, confirm_new_password } = this.form.getRawValue();
    this.store.dispatch(new UpdatePassword(current_password, new_password, confirm_new_password));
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
    this.form.reset();
  }

  private resetState(): void {
    this.updating.set(false);
    this.updated.set(false);
    this.errorMessage.hide();
  }

  private initUpdateListeners(): void {
    const destroyRef = inject(DestroyRef);
    const follow = injectFollow();
    follow(UpdatePassword, () => this.updating.set(true));
    follow(UpdatePasswordSuccess, () => {
      this.updating.set(false);
      this.updated.set(true);
      const timer = setTimeout(() => this.close(), CLOSE_DELAY);
      destroyRef.onDestroy(() => clearTimeout(timer));
    });
    follow(UpdatePasswordFailure, ({ error }) => {
      this.form.markAsUntouched();
      this.updating.set(false);
      this.errorMessage.show(
        getServiceMessage(error) || $localize`Your password could not be updated. Please try again.`,
      );
    });
  }
}
