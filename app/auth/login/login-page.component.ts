/*
 * Asks for an e-mail address, has it checked, and signs the account in with a password or a Google
 * credential. The result of the check travels through the store: submitting the address dispatches
 * an action, and a subscription made at the start reads the answer back into the form. Both kinds
 * of sign-in build their own request but share one guarded path that waits for success or failure.
 * After a success nothing more happens here; a failure shows a message and, if a team refused the
 * user, can lead to another try without that team.
 */
import { NgTemplateOutlet } from "@angular/common";
import { Component, DestroyRef, type OnInit, inject, signal, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { ActivatedRoute, Router, RouterLink } from "@angular/router";
import { injectFollow } from "@app/core/events/follow";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { isWebGLSupported } from "@app/core/environment/device";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store } from "@ngxs/store";
import { type Subscription, filter, take } from "rxjs";
import { GoogleLoginRequest, LoginRequest } from "../auth-requests";
import {
  AuthenticateWithGoogle,
  CheckProfile,
  CheckProfileFailure,
  CheckProfileSuccess,
  LoginFailure,
  LoginSuccess,
  LoginWithGoogle,
  LoginWithKestrovane,
} from "../auth.actions";
import type { ProfileCheck, RecaptchaVerdict } from "@app/core/records/auth.records";
import { AuthService } from "../auth.service";
import { AuthState } from "../auth.state";
import { ProductService } from "../product.service";
import { getPlainErrorMessage, isTeamRefusal } from "@app/core/http/server-errors";
import { AuthErrorComponent } from "./auth-error.component";
import { GoogleButtonComponent } from "./google-button.component";
import { LoginWelcomeComponent } from "./login-welcome.component";
import { RecaptchaFormComponent } from "./recaptcha-form.component";
import { TogglePasswordInputComponent } from "./toggle-password-input.component";

/** Signing in: first the address, then what its account asks for. */
@Component({
  selector: "app-login-page",
  imports: [
    AlertComponent,
    AuthErrorComponent,
    AutoFocusDirective,
    ButtonComponent,
    FormFieldComponent,
    GoogleButtonComponent,
    IconComponent,
    InputDirective,
    LoginWelcomeComponent,
    NgTemplateOutlet,
    ReactiveFormsModule,
    RecaptchaFormComponent,
    RouterLink,
    SpinnerComponent,
    TogglePasswordInputComponent,
  ],
  templateUrl: "./login-page.component.html",
  host: { class: "block" },
})
export class LoginPageComponent implements OnInit {
  private readonly auth = inject(AuthService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly follow = injectFollow();
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly product = inject(ProductService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageService);
  private readonly store = inject(Store);
  /**
   * Undefined as long as the template renders no reCAPTCHA form, hence the optional calls.
   */
  private readonly recaptcha = viewChild(RecaptchaFormComponent);
  /**
   * At most one submit waits at a time, because `submitOnceChecked` cancels the one before it.
   */
  private pendingSubmit?: Subscription;

  private readonly groupConfig = this.auth.getGroupConfigFromRoute(this.route);
  private readonly platformLoginConfig = this.auth.getPlatformConfigFromRoute(this.route);
  /**
   * `getEmail` uses the route, the router and the storage, so this has to stay below those fields.
   * The forms below need the result in turn.
   */
  private readonly initialEmail = this.getEmail();
  /**
   * Keeps the team's fields out of the requests, either because the account is in a team already
   * or because the team has refused it. Each profile check sets it anew.
   */
  private joinsNoTeam = false;
  private isSigningIn = false;

  protected readonly formEmail = new FormGroup({
    email: new FormControl(this.initialEmail, {
      nonNullable: true,
      validators: [Validators.required, Validators.email],
    }),
  });
  /**
   * "Remember me" starts ticked if there is an initial address, whether it comes from `returnUrl`
   * or from the storage. The reCAPTCHA verdict is a required control, so the form stays invalid
   * until there is one.
   */
  protected readonly formPassword = new FormGroup({
    password: new FormControl("", { nonNullable: true, validators: Validators.required }),
    rememberMe: new FormControl(this.initialEmail !== "", { nonNullable: true }),
    reCaptcha: new FormControl<RecaptchaVerdict | null>(null, Validators.required),
  });

  protected readonly webGlHelp = outsideAddresses.webGlHelp;
  protected readonly submitAttempt = signal(false);
  protected readonly errorMessage = signal("");
  protected readonly supportsWegGl = signal(true);
  /** A submit waits for the check that is under way. */
  protected readonly isWaiting = signal(false);
  protected readonly loading = this.store.selectSignal(AuthState.getLoading);
  protected readonly profileCheck = this.store.selectSignal(AuthState.getProfileCheck);
  protected readonly organizationProfile = this.store.selectSignal(OrganizationsState.getOrganizationProfile);

  get group(): string | undefined {
    return this.route.snapshot.queryParams["group"];
  }

  get code(): string | undefined {
    return this.route.snapshot.queryParams["code"];
  }

  get group_invite(): string | undefined {
    return this.route.snapshot.queryParams["group_invite"];
  }

  ngOnInit(): void {
    // Has to come before the subscription, which emits the current value at once: a check left
    // over from an earlier visit would be read as the answer for this one.
    this.store.dispatch(new CheckProfileSuccess(null));
    this.follow(this.store.select(AuthState.getProfileCheck).pipe(filter((profile) => !!profile)), (profile) =>
      this.readProfile(profile),
    );
    this.follow(AuthenticateWithGoogle, ({ credential }) => void this.loginWithGoogle(credential));
    this.supportsWegGl.set(isWebGLSupported());
    // Unticking the box removes the remembered address right away, without a submit.
    this.follow(this.formPassword.controls.rememberMe.valueChanges, (remember) => this.rememberEmail(remember));
  }

  handleEmailSubmit(): void {
    void this.submitEmail();
  }

  /**
   * Handles only the failure. A success changes the profile check in the store, and `readProfile`
   * takes it from there.
   */
  async submitEmail(): Promise<void> {
    this.errorMessage.set("");
    // Together with the dirty and touched marks, this makes `emailHelp` speak up about a field
    // that nobody has touched yet.
    this.submitAttempt.set(true);
    this.formEmail.controls.email.markAsDirty();
    this.formEmail.markAllAsTouched();
    if (this.formEmail.invalid) return;
    // The flag is shared with the password step, which would otherwise open with "Password is
    // required."
    this.submitAttempt.set(false);
    const check = new CheckProfile(this.formEmail.controls.email.value);
    const { failure, error } = await this.request(check, CheckProfileSuccess, CheckProfileFailure);
    if (failure) this.handleProfileCheckFailure(error);
  }

  handlePasswordSubmit(): void {
    this.errorMessage.set("");
    this.submitPassword();
  }

  /**
   * Runs for the user's own submit and again when a deferred one is due. Clearing the old message
   * is left to `handlePasswordSubmit`.
   */
  submitPassword(): void {
    this.submitAttempt.set(true);
    const { password, rememberMe, reCaptcha } = this.formPassword.controls;
    // With a password but no verdict yet, the submit is deferred, not refused. If no check is
    // running either, the validity test below ends it.
    if (password.valid && !reCaptcha.value && this.recaptcha()?.checking()) return this.submitOnceChecked();
    if (this.formPassword.invalid) return;
    // The box may have been ticked for the address that was remembered before.
    this.rememberEmail(rememberMe.value);
    // Where names coincide, later sources win: the team's fields override those of the request,
    // and the platform's and the product's override both.
    const login = Object.assign(
      new LoginRequest(this.formEmail.controls.email.value, password.value, rememberMe.value),
      this.joinsNoTeam ? {} : this.groupConfig,
      this.platformLoginConfig,
      this.productFields(),
    );
    void this.signIn(new LoginWithKestrovane(login, reCaptcha.value ?? undefined));
  }

  /**
   * Without a profile check the page is back at the step that asks for the address.
   */
  handleBackClick(): void {
    this.store.dispatch(new CheckProfileSuccess(null));
    this.errorMessage.set("");
    // The pending submit and the verdict belong to the previous e-mail address.
    this.stopWaiting();
    this.formPassword.controls.reCaptcha.reset();
  }

  /**
   * Needs neither the password form nor a reCAPTCHA verdict, but sends the same team, platform and
   * product fields as a sign-in with a password.
   */
  loginWithGoogle(credential: string): Promise<void> {
    const login = Object.assign(
      new GoogleLoginRequest(credential),
      this.joinsNoTeam ? {} : this.groupConfig,
      this.platformLoginConfig,
      this.productFields(),
    );
    return this.signIn(new LoginWithGoogle(login));
  }

  handleLoginFailure(error: unknown): void {
    this.showError(error);
    this.recaptcha()?.reset();
    // Prevents a loop. The first refusal sets the flag and the next request goes without the team;
    // should that one be refused as well, the method ends here.
    if (this.joinsNoTeam || !isTeamRefusal(error)) return;
    this.joinsNoTeam = true;
    // After a Google sign-in the password is usually empty. The message then stays, and the user's
    // next attempt goes without the team.
    if (this.formPassword.invalid) return;
    // The message outlives this page, which tries again meanwhile.
    void this.messages.show(this.errorMessage());
    this.handlePasswordSubmit();
  }

  handleProfileCheckFailure(error: unknown): void {
    this.showError(error);
  }

  handleUserNotFound(): void {
    this.errorMessage.set($localize`Login failed, please try again.`);
  }

  /** The initial e-mail address: the one in `returnUrl`, else the remembered one. */
  getEmail(): string {
    const { returnUrl } = this.route.snapshot.queryParams;
    let email: unknown;
    try {
      email = returnUrl ? this.router.parseUrl(returnUrl).queryParams["email"] : undefined;
    } catch {
      // `returnUrl` is not an application URL.
    }
    // A plus sign in an address arrives as a blank.
    if (typeof email === "string" && email.trim()) return email.trim().replaceAll(" ", "+");
    return this.storage.getLocalItem(LocalStorageKey.RememberMeEmail) ?? "";
  }

  /**
   * Null means that there is nothing to say. An empty field is mentioned only after a submit, a
   * malformed address only once the field has been edited and left.
   */
  protected emailHelp(): string | null {
    const { email } = this.formEmail.controls;
    if (!email.value) return this.submitAttempt() ? $localize`Email is required.` : null;
    return email.dirty && email.touched && email.invalid ? $localize`Please enter a valid email.` : null;
  }

  protected passwordHelp(): string | null {
    const { password } = this.formPassword.controls;
    const isLeftEmpty = !password.value && ((password.dirty && password.touched) || this.submitAttempt());
    return isLeftEmpty ? $localize`Password is required.` : null;
  }

  protected backLabel(email: string): string {
    return $localize`Back, use another address than ${email}:email:`;
  }

  /** The frame around this page takes users on. */
  private async signIn(action: LoginWithKestrovane | LoginWithGoogle): Promise<void> {
    // A second click while the request is under way sends nothing.
    if (this.isSigningIn) return;
    this.isSigningIn = true;
    const { failure, error } = await this.request(action, LoginSuccess, LoginFailure);
    // Released before the failure is handled, because `handleLoginFailure` may submit again at
    // once and would be turned away here.
    this.isSigningIn = false;
    if (failure && !this.destroyRef.destroyed) this.handleLoginFailure(error);
  }

  private readProfile({ isUser, email, thirdPartyProvider, isTeamMember }: ProfileCheck): void {
    if (!isUser) this.handleUserNotFound();
    // Another one may have been typed during the check.
    else this.formEmail.setValue({ email });
    // These accounts have no password step: they go on to the reset page, with their address in
    // the query.
    if (isUser && thirdPartyProvider === "Facebook") {
      void this.router.navigate(["/login/reset"], { queryParams: { resetType: "Facebook", email } });
    }
    // A refusal that concerned the previous address doesn't carry over to this one.
    this.joinsNoTeam = isTeamMember ?? false;
  }

  /**
   * An invalid address erases the remembered one even if the box is ticked: with "ann@" in the
   * field, nothing stays stored.
   */
  private rememberEmail(remember: boolean): void {
    if (remember && this.formEmail.valid) {
      this.storage.setLocalItem(LocalStorageKey.RememberMeEmail, this.formEmail.controls.email.value);
    } else {
      this.storage.removeLocalItem(LocalStorageKey.RememberMeEmail);
    }
  }

  /** Defers a submit until the running reCAPTCHA v3 check has ended. */
  private submitOnceChecked(): void {
    this.stopWaiting();
    this.isWaiting.set(true);
    // The assertion holds because `submitPassword` has just called `checking()` on the same
    // component.
    this.pendingSubmit = this.recaptcha()!
      .settled.pipe(take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        // Has to come first: `submitPassword` may start a new wait, which the opposite order would
        // cancel.
        this.stopWaiting();
        this.submitPassword();
      });
  }

  private stopWaiting(): void {
    this.pendingSubmit?.unsubscribe();
    this.isWaiting.set(false);
  }

  private showError(error: unknown): void {
    this.errorMessage.set(getPlainErrorMessage(error) || $localize`There was an error signing in.`);
  }

  private productFields() {
    return { app_productkey: this.product.productKey, app_producttype: this.product.productType };
  }
}
