import { ChangeDetectionStrategy, Component, DestroyRef, type OnInit, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { ActivatedRoute, RouterLink } from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ResetPageComponent implements OnInit {
  private readonly actions = inject(Actions);
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  private readonly store = inject(Store);
  private readonly query = inject(ActivatedRoute).snapshot.queryParams;
  private readonly isTransfer = this.query["resetType"] === "Facebook";

  protected readonly view = signal<"reset" | "authorize" | "success">(this.isTransfer ? "authorize" : "reset");
  protected readonly email = signal<string>(this.isTransfer ? (this.query["email"] ?? "") : "");
  protected readonly loading = this.store.selectSignal(AuthState.getLoading);
  protected readonly form = new FormGroup({
    email: new FormControl(this.store.selectSnapshot(AuthState.getProfileCheck)?.email ?? "", {
      nonNullable: true,
      validators: Validators.email,
    }),
  });

  ngOnInit(): void {
    this.actions
      .pipe(
        ofActionDispatched(ResetPasswordSuccess, TransferFacebookAccountSuccess),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ email }) => {
        this.email.set(email);
        this.view.set("success");
      });
    this.actions
      .pipe(
        ofActionDispatched(ResetPasswordFailure, TransferFacebookAccountFailure),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.messages.show($localize`There was an error resetting your password.`));
  }

  protected handleSubmit(): void {
    this.form.markAllAsTouched();
    if (this.form.valid) this.store.dispatch(new ResetPassword(this.form.controls.email.value));
  }

  protected handleAcknowledge(): void {
    if (this.email()) this.store.dispatch(new TransferFacebookAccount(this.email()));
  }
}
