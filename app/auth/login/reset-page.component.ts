/*
 * Takes an email address and sends one of two requests: a password reset from the form, or the
 * transfer of a Facebook account after a confirmation. The query picks the first view when the
 * page is built. Both handlers share the isSending guard and finish in showOutcome, which turns
 * the view to success or shows a message.
 */
import { Component, DestroyRef, inject, signal } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { ActivatedRoute, RouterLink } from "@angular/router";
import { type RequestOutcome, injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store } from "@ngxs/store";
import {
  ResetPassword,
  ResetPasswordFailure,
  ResetPasswordSuccess,
  TransferFacebookAccount,
  TransferFacebookAccountFailure,
  TransferFacebookAccountSuccess,
} from "../auth.actions";
import { AuthState } from "../auth.state";

/** Sends the instructions for a new password; also moves accounts that signed in with Facebook. */
@Component({
  selector: "app-reset-page",
  imports: [
    AutoFocusDirective,
    ButtonComponent,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
    RouterLink,
    SpinnerComponent,
  ],
  templateUrl: "./reset-page.component.html",
  host: { class: "block" },
})
export class ResetPageComponent {
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  private readonly store = inject(Store);
  /**
   * A snapshot, so later changes of the query do not switch the view. It must stay above the
   * fields that read it, because fields are initialised in order.
   */
  private readonly query = inject(ActivatedRoute).snapshot.queryParams;
  private isSending = false;
  /**
   * The match is exact: resetType=Facebook opens authorize, while resetType=facebook opens the
   * ordinary reset.
   */
  private readonly isTransfer = this.query["resetType"] === "Facebook";

  protected readonly view = signal<"reset" | "authorize" | "success">(this.isTransfer ? "authorize" : "reset");
  /**
   * Holds the address to transfer at first, and after either request the one that the success
   * action carries.
   */
  protected readonly email = signal<string>(this.isTransfer ? (this.query["email"] ?? "") : "");
  protected readonly loading = this.store.selectSignal(AuthState.getLoading);
  /**
   * Starts with the address of an earlier profile check if the store holds one, so that it need
   * not be typed twice.
   */
  protected readonly form = new FormGroup({
    email: new FormControl(this.store.selectSnapshot(AuthState.getProfileCheck)?.email ?? "", {
      nonNullable: true,
      validators: Validators.email,
    }),
  });

  protected async handleSubmit(): Promise<void> {
    this.form.markAllAsTouched();
    if (this.form.invalid || this.isSending) return;
    // Set before the await, so a second click during the request returns at the guard above.
    this.isSending = true;
    this.showOutcome(
      await this.request(new ResetPassword(this.form.controls.email.value), ResetPasswordSuccess, ResetPasswordFailure),
    );
  }

  protected async handleAcknowledge(): Promise<void> {
    // A transfer link without an email parameter leaves this empty, and then nothing is sent.
    if (!this.email() || this.isSending) return;
    this.isSending = true;
    this.showOutcome(
      await this.request(
        new TransferFacebookAccount(this.email()),
        TransferFacebookAccountSuccess,
        TransferFacebookAccountFailure,
      ),
    );
  }

  /**
   * Frees the guard first, whatever the outcome, so a failed request can be repeated from the same
   * view. The error is dropped if the page has been left by then.
   */
  private showOutcome({ success, failure }: RequestOutcome<{ email: string }, object>): void {
    this.isSending = false;
    if (success) {
      this.messages.hide();
      this.email.set(success.email);
      this.view.set("success");
    } else if (failure && !this.destroyRef.destroyed) {
      void this.messages.show($localize`There was an error resetting your password.`);
    }
  }
}
