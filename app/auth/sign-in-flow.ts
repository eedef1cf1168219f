/*
 * Carries out sign-in, sign-up, verification and sign-out for the store. A typical method builds a
 * call to `AuthService`, puts a reCAPTCHA check before it where one is needed, and hands it to
 * `reportOutcome` with the actions for success and failure. Methods such as `loginSuccess` and
 * `signUpFailure` take those actions and record usage events and errors. The methods share
 * `signingOut`: `logout` raises it, and work wrapped in `afterSignOut` waits until it falls.
 */
import { Injectable, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { LinkedinInsightsService } from "@app/core/analytics/linkedin-insights.service";
import { newestOnly } from "@app/core/http/newest-only";
import { reportOutcome } from "@app/core/http/report-outcome";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { Application } from "@app/core/environment/application";
import { BehaviorSubject, type Observable, catchError, filter, finalize, first, of, switchMap, tap } from "rxjs";
import { type AuthRequest, withoutSecrets } from "./auth-requests";
import * as Auth from "./auth.actions";
import { type LoginType, type RecaptchaVerdict, SessionType, type SignInReply } from "@app/core/records/auth.records";
import { AuthService } from "./auth.service";
import { ErrorLoggingService } from "./error-logging.service";
import { googleSignIn } from "./google-sign-in";
import { ProductService } from "./product.service";
import { RecaptchaError, getErrorMessage } from "@app/core/http/server-errors";

import { type Context, profileIs } from "./auth-context";

/** Runs the requests of `AuthState` that start or end a session, with their reCAPTCHA checks and usage events. */
@Injectable({ providedIn: "root" })
export class SignInFlow {
  private readonly auth = inject(AuthService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly product = inject(ProductService);
  private readonly insights = inject(LinkedinInsightsService);
  private readonly errorLog = inject(ErrorLoggingService);
  /**
   * Kept on the service rather than made for each call, so that successive profile checks go
   * through the same one.
   */
  private readonly newestCheck = newestOnly();
  /**
   * A `BehaviorSubject` gives its current value to a new subscriber, so work starts at once when
   * no sign-out is under way.
   */
  private readonly signingOut = new BehaviorSubject(false);
  private readonly isStudio = environment.application === Application.Studio;

  initializeGoogleAuth({ dispatch }: Context) {
    const common = { client_id: environment.googleAuthKey, itp_support: false };
    const isVrApp = navigator.userAgent.includes("KestrovaneVR");
    // Inside the VR app Google can't call back into the page, so the web service takes the credential.
    googleSignIn.initialize(
      isVrApp
        ? { ...common, ux_mode: "redirect", login_uri: `https://${location.host}/ws/google/to/auth` }
        : {
            ...common,
            ux_mode: "popup",
            // Google calls this outside any action, so the credential enters the store through a
            // new dispatch.
            callback: ({ credential }: { credential: string }) => dispatch(new Auth.AuthenticateWithGoogle(credential)),
          },
    );
  }

  /**
   * The check comes first, and its token travels with the login. As `tap` stands after both, a
   * failed check is logged as a login failure as well.
   */
  loginWithKestrovane(context: Context, action: Auth.LoginWithKestrovane) {
    const { login, verification } = action;
    const call = this.checkHuman(context, "studio_login", login.email, verification).pipe(
      switchMap((verdict) => this.auth.loginWithKestrovane(withVerdict(login, verdict))),
      tap({ error: (error: unknown) => this.logFailure("LOGIN_FAILURE", error) }),
    );
    return signIn(context, action, "kestrovane", login, call);
  }

  loginWithGoogle(context: Context, action: Auth.LoginWithGoogle) {
    const { login } = action;
    // Only a failed attempt to join a team is logged on the server here; any failure still becomes
    // a `LoginFailure`.
    const joinsTeam = login.groupCodeMode === 1 || login.groupInviteMode === 1;
    const call = this.auth
      .loginWithGoogle(login)
      .pipe(tap({ error: (error: unknown) => joinsTeam && this.logFailure("GOOGLE_SIGNUP_FAILURE", error) }));
    return this.afterSignOut(context, signIn(context, action, "google", login, call));
  }

  loginWithGroup(context: Context, action: Auth.LoginWithGroup) {
    return signIn(context, action, "group", action.login, this.auth.loginWithGroup(action.login));
  }

  /**
   * Google uses one request for new and known users, so the reply decides which of the two is
   * tracked. The two actions at the end are dispatched in every application, not just in Studio.
   */
  loginSuccess({ dispatch }: Context, { loginType, response }: Auth.LoginSuccess) {
    if (this.isStudio) {
      this.insights.track("Sign in");
      if (loginType === "google" && response?.authentication_type === "signup") this.analytics.trackSignUp(loginType);
      else this.analytics.trackSignIn(loginType);
    }
    return dispatch([new Auth.IsLoggedIn(), new Auth.CheckLocale()]);
  }

  loginFailure({ loginType, error }: Auth.LoginFailure) {
    if (!this.isStudio) return;
    this.trackFailure("Sign In - Failure", error, "There was an error logging in.", { type: loginType });
  }

  /**
   * The type of session picks the endpoint, so it is read before the request goes out. The flag
   * rises as soon as the method runs, but falls in `finalize`, on completion, error or
   * unsubscription. The returned observable must therefore be subscribed to, or waiting work would
   * never start.
   */
  logout(context: Context, action: Auth.Logout) {
    const isGroup = context.getState().loggedIn.session_type === SessionType.Organization;
    const call = isGroup ? this.auth.logoutGroup() : this.auth.logout();
    this.signingOut.next(true);
    return reportOutcome(
      context,
      action,
      call.pipe(catchError((error: unknown) => this.checkSignedOut(context, error))),
      () => new Auth.LogoutSuccess(),
      () => new Auth.LogoutFailure(),
      "loading",
    ).pipe(finalize(() => this.signingOut.next(false)));
  }

  /** The session may have ended before the sign-out, or with an answer that got lost. */
  private checkSignedOut({ patchState }: Context, error: unknown) {
    // If this request fails too, its error takes the place of the first one and the sign-out
    // counts as failed.
    return this.auth.isLoggedIn().pipe(
      tap((loggedIn) => {
        // Patched before the throw, so that the state shows the real session in both cases.
        patchState({ loggedIn });
        // Still signed in: the first error goes on and ends in `LogoutFailure`. Otherwise the
        // answer passes as a successful sign-out.
        if (loggedIn.signed_in) throw error;
      }),
    );
  }

  checkProfile(context: Context, action: Auth.CheckProfile) {
    return this.afterSignOut(
      context,
      reportOutcome(
        context,
        action,
        this.newestCheck(this.auth.checkProfile(action.email)),
        (profile) => new Auth.CheckProfileSuccess(profile),
        (error) => new Auth.CheckProfileFailure(error),
        "loading",
      ),
    );
  }

  /**
   * Unlike the login by email, this logs nothing itself; `signUpFailure` does so from the action.
   */
  signUp(context: Context, action: Auth.SignUp) {
    const { value, verification } = action;
    const call = this.checkHuman(context, "studio_signup", value.email, verification).pipe(
      switchMap((verdict) => this.auth.signUp(withVerdict(value, verdict))),
    );
    return this.afterSignOut(
      context,
      reportOutcome(
        context,
        action,
        call,
        (reply) => new Auth.SignUpSuccess(reply),
        (error) => new Auth.SignUpFailure(error),
        "loading",
      ),
    );
  }

  signUpSuccess() {
    if (this.isStudio) this.analytics.trackSignUp("kestrovane");
  }

  /**
   * Usage is tracked in Studio alone, while the error log gets the failure from every application.
   */
  signUpFailure(action: Auth.SignUpFailure) {
    if (this.isStudio) this.trackFailure("Sign Up - Failure", action.error, "There was an error signing up.");
    this.logFailure("KESTROVANE_SIGNUP_FAILURE", action.error);
  }

  /**
   * No earlier verdict is passed on, so this always asks for a new check. A reply counts as a
   * success only with both flags set: a finished conversion without the mail for the new password
   * is reported as a failure.
   */
  transferFacebookAccount(context: Context, action: Auth.TransferFacebookAccount) {
    const { email } = action;
    const call = this.checkHuman(context, "deactivate_facebook", email).pipe(
      switchMap(({ verification }) =>
        this.auth.deactivateFacebook({
          version: 4,
          app_productkey: this.product.productKey,
          app_producttype: this.product.productType,
          site_verify_response: verification,
          user_email: email,
        }),
      ),
    );
    return reportOutcome(
      context,
      action,
      call,
      (reply) =>
        reply.conversion_complete && reply.reset_password_email_sent
          ? new Auth.TransferFacebookAccountSuccess(email)
          : new Auth.TransferFacebookAccountFailure(new Error("Facebook deactivation failed")),
      (error) => new Auth.TransferFacebookAccountFailure(error),
      "loading",
    );
  }

  verifyProfile(context: Context, action: Auth.VerifyProfile) {
    const { email, token, code } = action;
    // The code field shows capitals through its style alone and keeps what was typed, so `ab12cd`
    // has to become `AB12CD` here.
    const fields = { user_email: email, verification_code: code.toUpperCase(), verification_jwt: token };
    return this.afterSignOut(
      context,
      reportOutcome(
        context,
        action,
        this.auth.verifyProfile(fields),
        (response) => [new Auth.VerifyProfileSuccess(response), new Auth.CheckSession()],
        (error) => new Auth.VerifyProfileFail(error),
        profileIs("verifying"),
      ),
    );
  }

  /**
   * Tracked in every application, unlike sign-ins and sign-ups.
   */
  verifyProfileSuccess() {
    this.analytics.track("Email Verify - Success", { platform: this.product.productType });
  }

  verifyProfileFail({ error }: Auth.VerifyProfileFail) {
    this.trackFailure("Email Verify - Failure", error, "There was an error with email verification.");
  }

  /** The sign-in pages sign out when they open. Later requests wait for it, or its reset would undo them. */
  private afterSignOut({ getState }: Context, work: Observable<unknown>): Observable<unknown> {
    // Read when the method is called, not when the wait ends: by then the flag is down and would
    // no longer tell whether there was a sign-out. Without one, a user who is signed in may go on.
    const waits = this.signingOut.value;
    // `first` completes after one lowered flag; without it, each later sign-out would run the work
    // again. The work is built beforehand but subscribed to only here. If the user is still signed
    // in after the wait, the stream completes without running it, so neither a success nor a
    // failure is dispatched.
    return this.signingOut.pipe(
      first((isUnderWay) => !isUnderWay),
      // After a failed one the former user's session goes on.
      filter(() => !waits || !getState().loggedIn.signed_in),
      switchMap(() => work),
    );
  }

  /** Emits a human verdict; for any other it dispatches `VerifyFail` and throws. */
  private checkHuman({ dispatch }: Context, action: string, email: string, known?: RecaptchaVerdict) {
    // Only a positive verdict is reused; a negative one leads to a new check.
    const verdict = known?.isHuman ? of(known) : this.auth.verifyIsHuman(action, email);
    return verdict.pipe(
      tap(({ isHuman }) => {
        if (isHuman) return;
        const error = new RecaptchaError();
        // The thrown error also reaches the caller's `reportOutcome`, so the failure action of
        // that request follows this one.
        dispatch(new Auth.VerifyFail(error));
        throw error;
      }),
    );
  }

  /**
   * Runs beside the request and doesn't delay it. The empty error handler keeps a failed log entry
   * from surfacing as an unhandled error.
   */
  private logFailure(category: string, error: unknown) {
    const { message } = (error ?? {}) as { message?: unknown };
    const entry = { category, message: typeof message === "string" ? message : "", log: getErrorMessage(error) };
    this.errorLog.logError(entry).subscribe({ error: () => undefined });
  }

  /**
   * The fallback stands in for an empty message. `error` and `statusCode` come last, so they win
   * over properties of the same name.
   */
  private trackFailure(event: string, error: unknown, fallback: string, properties: Record<string, unknown> = {}) {
    const { status } = (error ?? {}) as { status?: number };
    this.analytics.track(event, { ...properties, error: getErrorMessage(error) || fallback, statusCode: status });
  }
}

/**
 * Copies the request, because the original belongs to the action. Without a token it is passed on
 * unchanged.
 */
function withVerdict<T extends AuthRequest>(request: T, { verification }: RecaptchaVerdict): T {
  return verification ? { ...request, site_verify_response: verification } : request;
}

/**
 * The common end of the three logins. `type` goes into both actions, where `loginSuccess` and
 * `loginFailure` use it for tracking.
 */
function signIn(context: Context, action: object, type: LoginType, login: AuthRequest, call: Observable<SignInReply>) {
  return reportOutcome(
    context,
    action,
    call,
    (reply) => new Auth.LoginSuccess(type, reply),
    // Whatever records actions must not find a password in them.
    (error) => new Auth.LoginFailure(type, error, withoutSecrets(login)),
    "loading",
  );
}
