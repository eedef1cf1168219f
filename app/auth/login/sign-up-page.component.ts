/*
 * Turns the typed fields and a reCAPTCHA verdict into a SignUp action, or a Google credential into
 * a LoginWithGoogle action. Both paths fill their request through complete, which adds team,
 * platform and product fields, and both bring failures to showFailure, which may repeat the
 * request without the team. A submit that comes while the first check is still running waits for
 * the child's settled and then starts over. The flags isSigningUp and joinsNoTeam carry the state
 * between these steps.
 */
import { Component, DestroyRef, type OnInit, inject, signal, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type AbstractControl, FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { ActivatedRoute, RouterLink } from "@angular/router";
import { injectFollow } from "@app/core/events/follow";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { GetOrganizationProfileFail } from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { environment } from "@app/core/environment/environment";
import { LinkedinInsightsService } from "@app/core/analytics/linkedin-insights.service";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { Application } from "@app/core/environment/application";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FlagApplicationDirective } from "@app/ui/flag-application.directive";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { NativePlatform } from "@app/ui/native-platform";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store } from "@ngxs/store";
import { type Subscription, firstValueFrom, take } from "rxjs";
import { GoogleLoginRequest, SignUpRequest } from "../auth-requests";
import { AuthRoutingService } from "../auth-routing.service";
import {
  AuthenticateWithGoogle,
  CheckSession,
  LoginFailure,
  LoginSuccess,
  LoginWithGoogle,
  SignUp,
  SignUpFailure,
  SignUpSuccess,
} from "../auth.actions";
import type { RecaptchaVerdict } from "@app/core/records/auth.records";
import { AuthService } from "../auth.service";
import { AuthState } from "../auth.state";
import { ProductService } from "../product.service";
import { RecaptchaError, getPlainErrorMessage, isTeamRefusal } from "@app/core/http/server-errors";
import { AuthErrorComponent } from "./auth-error.component";
import { GoogleButtonComponent } from "./google-button.component";
import { LoginWelcomeComponent } from "./login-welcome.component";
import { RecaptchaFormComponent } from "./recaptcha-form.component";
import { TogglePasswordInputComponent } from "./toggle-password-input.component";

const MAX_PASSWORD_LENGTH = 255;

/** Making an account, in a team when the query names one. */
@Component({
  selector: "app-sign-up-page",
  imports: [
    AuthErrorComponent,
    AutoFocusDirective,
    ButtonComponent,
    FlagApplicationDirective,
    FormFieldComponent,
    GoogleButtonComponent,
    InputDirective,
    LoginWelcomeComponent,
    ReactiveFormsModule,
    RecaptchaFormComponent,
    RouterLink,
    SpinnerComponent,
    TogglePasswordInputComponent,
  ],
  templateUrl: "./sign-up-page.component.html",
  host: { class: "block" },
})
export class SignUpPageComponent implements OnInit {
  private readonly auth = inject(AuthService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly follow = injectFollow();
  private readonly request = injectRequest();
  private readonly insights = inject(LinkedinInsightsService);
  private readonly messages = inject(MessageService);
  private readonly product = inject(ProductService);
  private readonly route = inject(ActivatedRoute);
  private readonly routing = inject(AuthRoutingService);
  private readonly store = inject(Store);
  /**
   * May be undefined; a submit then skips the wait, and a failure skips the reset.
   */
  private readonly recaptcha = viewChild(RecaptchaFormComponent);

  /**
   * The wait of an earlier submit. A new submit cancels it, so that one settled does not start
   * handleSubmit twice.
   */
  private pendingSubmit?: Subscription;
  /** From a sign-up until it fails: a second one would be refused because the account exists. */
  private isSigningUp = false;
  /**
   * Set once the server refuses the team, which makes complete leave out groupConfig. The next
   * submit of the form clears it and tries the team again.
   */
  private joinsNoTeam = false;

  protected readonly groupConfig = this.auth.getGroupConfigFromRoute(this.route);
  private readonly platformLoginConfig = this.auth.getPlatformConfigFromRoute(this.route);
  protected readonly minPasswordLength = environment.minPasswordLength;

  /**
   * The reCaptcha control starts without a validator, so a null verdict does not block a submit
   * until showFailure makes it required.
   */
  protected readonly form = new FormGroup({
    firstName: new FormControl("", { nonNullable: true, validators: Validators.required }),
    lastName: new FormControl("", { nonNullable: true, validators: Validators.required }),
    email: new FormControl("", { nonNullable: true, validators: [Validators.required, Validators.email] }),
    password: new FormControl("", {
      nonNullable: true,
      validators: [
        Validators.required,
        Validators.minLength(this.minPasswordLength),
        Validators.maxLength(MAX_PASSWORD_LENGTH),
      ],
    }),
    reCaptcha: new FormControl<RecaptchaVerdict | null>(null),
  });

  protected readonly addresses = outsideAddresses;
  protected readonly ios = NativePlatform.iOS;
  protected readonly isValidGoogleDomain = signal(false);
  protected readonly submitAttempt = signal(false);
  protected readonly reCaptchaRequired = signal(false);
  /** A submit waits for the verdict of the running reCAPTCHA check. */
  protected readonly isWaiting = signal(false);
  protected readonly errorMessage = signal("");
  protected readonly loading = this.store.selectSignal(AuthState.getLoading);
  protected readonly organizationProfile = this.store.selectSignal(OrganizationsState.getOrganizationProfile);

  ngOnInit(): void {
    this.isValidGoogleDomain.set(this.auth.isValidGoogleDomain());
    this.follow(GetOrganizationProfileFail, ({ error }) => {
      this.showError(error);
      // A disabled form group is not valid, so handleSubmit then stops at its validity check.
      if (this.groupConfig.groupQuenMode === 1) this.form.disable();
    });
    // The Google credential arrives as an action, so this path does not pass through handleSubmit
    // or the form's validators.
    this.follow(AuthenticateWithGoogle, ({ credential }) => void this.signUpWithGoogle(credential));
  }

  protected handleSubmit(): void {
    if (this.isSigningUp) return;
    this.errorMessage.set("");
    this.submitAttempt.set(true);
    this.form.markAllAsTouched();
    this.pendingSubmit?.unsubscribe();
    const recaptcha = this.recaptcha();
    // The verdict is set apart so that isComplete judges the typed fields alone. Once the verdict
    // is required, counting it would make the form look incomplete and the wait would never start.
    const { reCaptcha: verdict, ...fields } = this.form.controls;
    const isComplete = Object.values(fields).every(({ valid }) => valid);
    // Valid fields, a null verdict and a running check give true. With a verdict at hand the
    // submit goes on, even while a renewal runs.
    this.isWaiting.set(isComplete && !verdict.value && !!recaptcha?.checking());
    if (recaptcha && this.isWaiting()) {
      // By the time settled emits, checking is false, so the second run does not wait again. It
      // goes on with whatever verdict came, and a required one that is still null stops it at the
      // validity check.
      this.pendingSubmit = recaptcha.settled
        .pipe(take(1), takeUntilDestroyed(this.destroyRef))
        .subscribe(() => this.handleSubmit());
      return;
    }
    if (!this.form.valid) return;
    this.joinsNoTeam = false;
    void this.signUp();
  }

  /**
   * The parameter lets a retry send the values of the first attempt, even if the fields were
   * edited meanwhile.
   */
  private async signUp(value = this.form.getRawValue()): Promise<void> {
    this.isSigningUp = true;
    const action = new SignUp(this.complete(new SignUpRequest(value)), value.reCaptcha ?? undefined);
    const { success, failure, error } = await this.request(action, SignUpSuccess, SignUpFailure);
    if (!success) {
      // Cleared before showFailure, because a retry in there sets it again at once; clearing it
      // afterwards would open the guard during the second request.
      this.isSigningUp = false;
      if (failure) this.showFailure(error, () => void this.signUp(value));
      return;
    }
    const target = await firstValueFrom(this.routing.checkRedirectURL(success.response));
    // The user may have left during the two awaits, and a redirect now would pull them off another
    // page.
    if (this.destroyRef.destroyed) return;
    if (environment.application === Application.Studio) this.insights.track("Sign up");
    if (target) this.routing.navigateByRedirectURL(target);
    else this.store.dispatch(new CheckSession());
  }

  /** An empty name is missing once its field was edited and left, or a submit was tried. */
  protected isMissing(control: AbstractControl<string>): boolean {
    return !control.value && (this.submitAttempt() || (control.dirty && control.touched));
  }

  /**
   * An empty field is reported only after a submit, a malformed one after it was edited and left.
   * Since handleSubmit marks all fields as touched, a submit also brings up the second message.
   */
  protected emailHelp(): string | null {
    const { email } = this.form.controls;
    if (!email.value) return this.submitAttempt() ? $localize`Email is required.` : null;
    return email.dirty && email.touched && email.invalid ? $localize`Please enter a valid email.` : null;
  }

  protected passwordHelp(): string | null {
    const { password } = this.form.controls;
    // Checked first, because an empty password is also too short and would otherwise get the
    // length message.
    if (!password.value && this.submitAttempt()) return $localize`Password is required.`;
    const isShort = password.value.length < this.minPasswordLength;
    return password.dirty && password.touched && isShort
      ? $localize`Password must be at least ${this.minPasswordLength}:length: characters.`
      : null;
  }

  /**
   * The :length: after the expression names the placeholder for translators and is not part of the
   * shown text.
   */
  protected passwordPlaceholder(): string {
    return $localize`At least ${this.minPasswordLength}:length: characters`;
  }

  /** The frame around this page takes users on. */
  private async signUpWithGoogle(credential: string): Promise<void> {
    // A success needs no step here; a failure can come back with the same credential as a retry.
    const action = new LoginWithGoogle(this.complete(new GoogleLoginRequest(credential)));
    const { failure, error } = await this.request(action, LoginSuccess, LoginFailure);
    if (failure) this.showFailure(error, () => void this.signUpWithGoogle(credential));
  }

  /**
   * Object.assign changes the request in place and returns it, so it keeps its class. Later
   * sources win: platform fields override team fields, and the product fields override both.
   */
  private complete<T extends SignUpRequest | GoogleLoginRequest>(request: T): T {
    return Object.assign(request, this.joinsNoTeam ? {} : this.groupConfig, this.platformLoginConfig, {
      app_productkey: this.product.productKey,
      app_producttype: this.product.productType,
    });
  }

  /**
   * Expects retry to start the same request again. The error text is set first, because the
   * message shown below reads it from errorMessage.
   */
  private showFailure(error: unknown, retry: () => void): void {
    this.showError(error);
    this.recaptcha()?.reset();
    // The flag limits this to one retry: a second team refusal finds joinsNoTeam set and just
    // leaves its error on the page.
    if (!this.joinsNoTeam && !this.destroyRef.destroyed && isTeamRefusal(error)) {
      this.joinsNoTeam = true;
      // The message outlives this page, which tries again meanwhile.
      void this.messages.show(this.errorMessage());
      retry();
    }
    if (!(error instanceof RecaptchaError)) return;
    this.reCaptchaRequired.set(true);
    // setValidators does not recompute the status by itself. Without the update after it, a null
    // verdict would still pass as valid at the next submit.
    this.form.controls.reCaptcha.setValidators(Validators.required);
    this.form.controls.reCaptcha.updateValueAndValidity();
  }

  private showError(error: unknown): void {
    this.errorMessage.set(getPlainErrorMessage(error));
  }
}
