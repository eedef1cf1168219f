import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { SetOrganizations } from "@app/teams/organizations.actions";
import { defaultUserRole, groupSessionRole } from "@app/teams/roles";
import { RoleName, TeamPermission, type UserRole } from "@app/core/records/team.records";
import { AccountTier, environment } from "@app/core/environment/environment";
import { LinkedinInsightsService } from "@app/core/analytics/linkedin-insights.service";
import {
  type Locale,
  defaultLocale,
  findLocaleById,
  getInitialLocaleId,
  translationsInitializer,
} from "@app/core/text/locales";
import { type Profile, createProfile } from "@app/core/records/profile";
import { type Busy, reportOutcome } from "@app/core/http/report-outcome";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { UserMessageService } from "@app/core/http/user-message.service";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { Application } from "@app/core/environment/application";
import { Action, type NgxsOnInit, Selector, State, type StateContext } from "@ngxs/store";
import {
  BehaviorSubject,
  EMPTY,
  type Observable,
  catchError,
  finalize,
  first,
  mergeMap,
  of,
  switchMap,
  tap,
} from "rxjs";
import { type AuthRequest, withoutSecrets } from "./auth-requests";
import * as Auth from "./auth.actions";
import { SIGN_OUT_RESETS } from "./sign-out-resets.token";
import {
  AppPlatformType,
  type DeveloperApp,
  type EnvironmentSettings,
  type GooglePromptResult,
  type GroupUserProfile,
  type LoggedInState,
  type LoginType,
  type ProfileCheck,
  type RecaptchaVerdict,
  SessionType,
  type SignInReply,
  type UserNotice,
  type UserProfile,
} from "@app/core/records/auth.records";
import { AuthService } from "./auth.service";
import { ErrorLoggingService } from "./error-logging.service";
import { googleSignIn } from "./google-sign-in";
import { hasPermission } from "./permissions";
import { ProductService } from "./product.service";
import { RecaptchaError, getErrorMessage } from "@app/core/http/server-errors";
import { injectUntilSignedOut } from "./until-signed-out";

export interface AuthStateModel {
  loading: boolean;
  requestingCode: boolean;
  profileStatus: "ready" | "verifying" | "updating" | "deleting";
  googlePromptResult: GooglePromptResult | null;
  loggedIn: LoggedInState;
  userLocale: Locale | null;
  userRoles: UserRole[];
  /** The sign-in page was opened from the developer portal. */
  developerReferral: boolean;
  environmentSettings?: EnvironmentSettings;
  userProfile?: UserProfile | null;
  groupUserProfile?: GroupUserProfile | null;
  profileCheck?: ProfileCheck | null;
  userApps?: DeveloperApp[];
  selectedAppId?: number;
  userNotices?: UserNotice[];
}

const defaults: AuthStateModel = {
  loading: false,
  requestingCode: false,
  profileStatus: "ready",
  googlePromptResult: null,
  loggedIn: { signed_in: false },
  userLocale: null,
  userRoles: [],
  developerReferral: false,
};

/** Every optional field named, so that a reset empties it. */
const emptied: AuthStateModel = {
  ...defaults,
  environmentSettings: undefined,
  userProfile: undefined,
  groupUserProfile: undefined,
  profileCheck: undefined,
  userApps: undefined,
  selectedAppId: undefined,
  userNotices: undefined,
};

type Context = StateContext<AuthStateModel>;

const profileIs = (profileStatus: AuthStateModel["profileStatus"]): Busy<AuthStateModel> => ({
  during: { profileStatus },
  after: { profileStatus: "ready" },
});

/** Who is signed in, as the client knows it. The session itself lives in a cookie that the client never reads. */
@State<AuthStateModel>({ name: "auth", defaults })
@Injectable()
export class AuthState implements NgxsOnInit {
  private readonly auth = inject(AuthService);
  private readonly http = inject(HttpClient);
  private readonly product = inject(ProductService);
  private readonly storage = inject(StorageService);
  private readonly userMessages = inject(UserMessageService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly getSignOutResets = inject(SIGN_OUT_RESETS);
  private readonly insights = inject(LinkedinInsightsService);
  private readonly errorLog = inject(ErrorLoggingService);
  private readonly untilSignedOut = injectUntilSignedOut();
  private readonly signingOut = new BehaviorSubject(false);
  private readonly isStudio = environment.application === Application.Studio;

  @Selector()
  static getLoggedIn(state: AuthStateModel): boolean {
    return state.loggedIn.signed_in === true;
  }

  @Selector()
  static getLoggedInState(state: AuthStateModel): LoggedInState {
    return state.loggedIn;
  }

  @Selector()
  static getUserSessionType(state: AuthStateModel): SessionType | undefined {
    return state.loggedIn.session_type;
  }

  @Selector()
  static getEnvironmentSettings(state: AuthStateModel): EnvironmentSettings | undefined {
    return state.environmentSettings;
  }

  @Selector([AuthState.getUserProfile, AuthState.getGroupUserProfile])
  static getProfile(
    user: UserProfile | null | undefined,
    group: GroupUserProfile | null | undefined,
  ): Profile<UserProfile | GroupUserProfile> | undefined {
    if (user) return createProfile(SessionType.User, user);
    return group ? createProfile(SessionType.Organization, group) : undefined;
  }

  @Selector()
  static getUserProfile(state: AuthStateModel): UserProfile | null | undefined {
    return state.userProfile;
  }

  @Selector()
  static getGroupUserProfile(state: AuthStateModel): GroupUserProfile | null | undefined {
    return state.groupUserProfile;
  }

  @Selector()
  static getUserRole(state: AuthStateModel): UserRole | undefined {
    if (state.userProfile) return state.userProfile.organizations?.[0]?.user_role ?? defaultUserRole;
    return state.groupUserProfile ? groupSessionRole : undefined;
  }

  @Selector()
  static getUserRoles(state: AuthStateModel): UserRole[] {
    return state.userRoles;
  }

  @Selector()
  static getSystemDefaultRole(state: AuthStateModel): UserRole {
    return state.userRoles.find((role) => role.role_name === defaultUserRole.role_name) ?? defaultUserRole;
  }

  @Selector()
  static getUserType({ userProfile }: AuthStateModel): AccountTier {
    if (!userProfile?.premium_account) return AccountTier.Free;
    return userProfile.premium_account_type === "group" ? AccountTier.Team : AccountTier.Premium;
  }

  @Selector()
  static canInviteUsers(state: AuthStateModel): boolean {
    return !!state.userProfile && hasPermission(AuthState.getUserRole(state), TeamPermission.InviteUsers);
  }

  @Selector([AuthState.getUserProfile])
  static getUserAccountSettings(profile: UserProfile | null | undefined): Record<string, unknown>[] {
    return profile?.account_settings ?? [];
  }

  @Selector()
  static getGooglePromptResult(state: AuthStateModel): GooglePromptResult | null {
    return state.googlePromptResult;
  }

  @Selector()
  static getProfileCheck(state: AuthStateModel): ProfileCheck | null | undefined {
    return state.profileCheck;
  }

  @Selector()
  static getLoading(state: AuthStateModel): boolean {
    return state.loading;
  }

  @Selector()
  static getRequestingCode(state: AuthStateModel): boolean {
    return state.requestingCode;
  }

  @Selector()
  static getVerifyingProfile(state: AuthStateModel): boolean {
    return state.profileStatus === "verifying";
  }

  @Selector()
  static getProfileUpdating(state: AuthStateModel): boolean {
    return state.profileStatus === "updating";
  }

  @Selector()
  static getProfileDeleting(state: AuthStateModel): boolean {
    return state.profileStatus === "deleting";
  }

  @Selector()
  static getUserLocale(state: AuthStateModel): Locale | null {
    return state.userLocale;
  }

  @Selector()
  static getUserLanguage(state: AuthStateModel): string {
    return (state.userLocale ?? defaultLocale).lang;
  }

  @Selector([(state: { auth: AuthStateModel }) => state.auth?.userApps])
  static getUserApps(apps: DeveloperApp[] | undefined): DeveloperApp[] {
    return apps ?? [];
  }

  @Selector()
  static getSelectedUserApp(state: AuthStateModel): DeveloperApp | undefined {
    return state.userApps?.find((app) => app.id === state.selectedAppId);
  }

  @Selector()
  static getUserFullName({ userProfile }: AuthStateModel): string | null {
    return userProfile ? `${userProfile.first_name ?? ""} ${userProfile.last_name ?? ""}`.trim() : null;
  }

  @Selector()
  static getUserEmail({ userProfile }: AuthStateModel): string | null {
    return userProfile ? userProfile.email : null;
  }

  @Selector()
  static isPrivateUser({ userProfile }: AuthStateModel): boolean {
    return !!userProfile && !userProfile.organizations?.length;
  }

  @Selector()
  static isAdmin(state: AuthStateModel): boolean {
    return AuthState.getUserRole(state)?.role_name === RoleName.Admin;
  }

  @Selector()
  static isDeveloperReferral(state: AuthStateModel): boolean {
    return state.developerReferral;
  }

  @Selector()
  static hasActiveDeveloperAccount({ userProfile }: AuthStateModel): boolean {
    return (
      !!userProfile?.developer_account &&
      (!!userProfile.developer_account_active || !!userProfile.developer_account_verified) &&
      !!userProfile.developer_has_apps
    );
  }

  @Selector()
  static getUserNotices(state: AuthStateModel): UserNotice[] | undefined {
    return state.userNotices;
  }

  ngxsOnInit(context: Context): void {
    context.dispatch(new Auth.CheckSession());
    context.dispatch(new Auth.CheckLocale());
    context.dispatch(new Auth.CheckSelectedApp());
    context.dispatch(new Auth.InitializeGoogleAuth());
  }

  // Session and profile

  @Action(Auth.CheckSession)
  checkSession(context: Context) {
    return this.checkSignedIn(context, (type) =>
      type === SessionType.Organization
        ? [new Auth.GetGroupUserProfile()]
        : [new Auth.GetUserProfile(), new Auth.GetUserRoles()],
    );
  }

  @Action(Auth.IsLoggedIn)
  isLoggedIn(context: Context) {
    return this.checkSignedIn(context, () => []);
  }

  private checkSignedIn(context: Context, next: (type: SessionType | undefined) => object[]) {
    return reportOutcome(
      context,
      this.untilSignedOut(this.auth.isLoggedIn()),
      ({ signed_in, session_type: type }) =>
        signed_in ? [new Auth.IsLoggedInSuccess(type!), ...next(type)] : new Auth.IsLoggedInFailure(type),
      undefined,
      "loading",
    );
  }

  @Action(Auth.IsLoggedInSuccess)
  isLoggedInSuccess({ patchState }: Context, { sessionType }: Auth.IsLoggedInSuccess) {
    patchState({ loggedIn: { signed_in: true, session_type: sessionType } });
  }

  @Action(Auth.IsLoggedInFailure)
  isLoggedInFailure({ patchState }: Context) {
    patchState({ loggedIn: { signed_in: false } });
  }

  @Action(Auth.GetUserProfile)
  getUserProfile(context: Context) {
    return reportOutcome(
      context,
      this.untilSignedOut(this.auth.getUserProfile()),
      (profile) => new Auth.GetUserProfileSuccess(profile),
      (error) => new Auth.GetUserProfileFailure(error),
      "loading",
    );
  }

  @Action(Auth.GetUserProfileSuccess)
  getUserProfileSuccess({ patchState, dispatch }: Context, { userProfile }: Auth.GetUserProfileSuccess) {
    patchState({ userProfile, groupUserProfile: null });
    return dispatch([new SetOrganizations(userProfile.organizations), new Auth.GetUserApps(), new Auth.CheckLocale()]);
  }

  @Action(Auth.GetGroupUserProfile)
  getGroupUserProfile(context: Context) {
    return reportOutcome(
      context,
      this.untilSignedOut(this.auth.getGroupUserProfile()),
      (profile) => new Auth.GetGroupUserProfileSuccess(profile),
      (error) => new Auth.GetGroupUserProfileFailure(error),
      "loading",
    );
  }

  @Action(Auth.GetGroupUserProfileSuccess)
  getGroupUserProfileSuccess({ patchState, dispatch }: Context, { groupUserProfile }: Auth.GetGroupUserProfileSuccess) {
    patchState({ userProfile: null, groupUserProfile });
    return dispatch([new SetOrganizations(groupUserProfile.organizations), new Auth.CheckLocale()]);
  }

  @Action(Auth.GetUserRoles)
  getUserRoles({ patchState }: Context) {
    return this.untilSignedOut(this.auth.getUserRoles()).pipe(
      tap((userRoles) => patchState({ userRoles })),
      catchError(() => EMPTY),
    );
  }

  @Action(Auth.GetEnvironmentSettings)
  getEnvironmentSettings(context: Context) {
    return reportOutcome(
      context,
      this.auth.getEnvironmentSettings(),
      (settings) => new Auth.GetEnvironmentSettingsSuccess(settings),
      (error) => new Auth.GetEnvironmentSettingsFailure(error),
      "loading",
    );
  }

  @Action(Auth.GetEnvironmentSettingsSuccess)
  getEnvironmentSettingsSuccess({ patchState }: Context, { environmentSettings }: Auth.GetEnvironmentSettingsSuccess) {
    patchState({ environmentSettings });
  }

  // Developer apps

  @Action(Auth.GetUserApps)
  getUserApps(context: Context) {
    const call = this.untilSignedOut(this.auth.getUserApps());
    return reportOutcome(context, call, (apps) => [new Auth.SetUserApps(apps), new Auth.CheckSelectedApp()]);
  }

  @Action(Auth.SetUserApps)
  setUserApps({ patchState }: Context, { apps }: Auth.SetUserApps) {
    patchState({ userApps: apps });
  }

  @Action(Auth.CheckSelectedApp)
  checkSelectedApp({ getState, dispatch }: Context) {
    const stored = this.storage.getLocalItem(LocalStorageKey.UserAppId);
    if (stored) return dispatch(new Auth.SetSelectedUserApp(Number.parseInt(stored, 10)));
    const { userApps } = getState();
    if (!userApps?.length) return undefined;
    const webApp = userApps.find((app) => app.app_platform?.some(({ type }) => type === AppPlatformType.Web));
    return dispatch(new Auth.SetSelectedUserApp(webApp?.id));
  }

  @Action(Auth.SetSelectedUserApp)
  setSelectedUserApp({ patchState }: Context, { appId }: Auth.SetSelectedUserApp) {
    patchState({ selectedAppId: appId });
    if (appId === undefined || appId === null) this.storage.removeLocalItem(LocalStorageKey.UserAppId);
    else this.storage.setLocalItem(LocalStorageKey.UserAppId, appId);
  }

  // Locale

  @Action(Auth.CheckLocale)
  checkLocale({ dispatch }: Context) {
    return dispatch(new Auth.SetUserLocale(findLocaleById(getInitialLocaleId()) ?? defaultLocale));
  }

  @Action(Auth.SetUserLocale)
  setUserLocale({ patchState, dispatch }: Context, { locale, reload }: Auth.SetUserLocale) {
    this.storage.setLocalItem(LocalStorageKey.Locale, locale.id);
    if (reload) {
      location.reload();
      return undefined;
    }
    patchState({ userLocale: locale });
    return dispatch(new Auth.SetUserLocaleSuccess(locale));
  }

  @Action(Auth.SetUserLocaleSuccess)
  setUserLocaleSuccess(_: Context, { locale }: Auth.SetUserLocaleSuccess) {
    return translationsInitializer(this.http, locale.id)().pipe(catchError(() => EMPTY));
  }

  // Google

  @Action(Auth.InitializeGoogleAuth)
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
            callback: ({ credential }: { credential: string }) => dispatch(new Auth.AuthenticateWithGoogle(credential)),
          },
    );
  }

  @Action(Auth.PromptWithGoogle)
  promptWithGoogle({ dispatch }: Context) {
    void googleSignIn.prompt((result) => dispatch(new Auth.PromptWithGoogleSuccess(result)));
  }

  @Action(Auth.PromptWithGoogleSuccess)
  promptWithGoogleSuccess({ patchState }: Context, { promptResult }: Auth.PromptWithGoogleSuccess) {
    patchState({ googlePromptResult: promptResult });
  }

  // Signing in

  @Action(Auth.LoginWithKestrovane)
  loginWithKestrovane(context: Context, { login, verification }: Auth.LoginWithKestrovane) {
    const call = this.checkHuman(context, "studio_login", login.email, verification).pipe(
      switchMap((verdict) => this.auth.loginWithKestrovane(withVerdict(login, verdict))),
      tap({ error: (error: unknown) => this.logFailure("LOGIN_FAILURE", error) }),
    );
    return signIn(context, "kestrovane", login, call);
  }

  @Action(Auth.LoginWithGoogle)
  loginWithGoogle(context: Context, { login }: Auth.LoginWithGoogle) {
    const joinsTeam = login.groupCodeMode === 1 || login.groupInviteMode === 1;
    const call = this.auth
      .loginWithGoogle(login)
      .pipe(tap({ error: (error: unknown) => joinsTeam && this.logFailure("GOOGLE_SIGNUP_FAILURE", error) }));
    return this.afterSignOut(signIn(context, "google", login, call));
  }

  @Action(Auth.LoginWithGroup)
  loginWithGroup(context: Context, { login }: Auth.LoginWithGroup) {
    return signIn(context, "group", login, this.auth.loginWithGroup(login));
  }

  @Action(Auth.LoginSuccess)
  loginSuccess({ dispatch }: Context, { loginType, response }: Auth.LoginSuccess) {
    if (this.isStudio) {
      this.insights.track("Sign in");
      if (loginType === "google" && response?.authentication_type === "signup") this.analytics.trackSignUp(loginType);
      else this.analytics.trackSignIn(loginType);
    }
    return dispatch([new Auth.IsLoggedIn(), new Auth.CheckLocale()]);
  }

  @Action(Auth.LoginFailure)
  loginFailure(_: Context, { loginType, error }: Auth.LoginFailure) {
    if (!this.isStudio) return;
    this.trackFailure("Sign In - Failure", error, "There was an error logging in.", { type: loginType });
  }

  // Signing out

  @Action(Auth.Logout)
  logout(context: Context) {
    const isGroup = context.getState().loggedIn.session_type === SessionType.Organization;
    this.signingOut.next(true);
    return reportOutcome(
      context,
      isGroup ? this.auth.logoutGroup() : this.auth.logout(),
      () => new Auth.LogoutSuccess(),
      () => new Auth.LogoutFailure(),
      "loading",
    ).pipe(finalize(() => this.signingOut.next(false)));
  }

  /** Empties every state that belongs to the person, so that the next one at this computer sees nothing of it. */
  @Action(Auth.LogoutSuccess)
  logoutSuccess({ setState, dispatch }: Context) {
    setState(emptied);
    this.analytics.forgetVisitor();
    // Not waited for: the states are empty at once, while tidying the scene may first have to fetch its code.
    dispatch([new Auth.AuthReset(), ...this.getSignOutResets()]);
    this.storage.clearSessionStorage();
  }

  @Action(Auth.AuthReset)
  reset({ setState }: Context) {
    setState(emptied);
  }

  // Signing up, and the account

  @Action(Auth.CheckProfile)
  checkProfile(context: Context, { email }: Auth.CheckProfile) {
    return this.afterSignOut(
      reportOutcome(
        context,
        this.auth.checkProfile(email),
        (profile) => new Auth.CheckProfileSuccess(profile),
        (error) => new Auth.CheckProfileFailure(error),
        "loading",
      ),
    );
  }

  @Action(Auth.CheckProfileSuccess)
  checkProfileSuccess({ patchState }: Context, { profile }: Auth.CheckProfileSuccess) {
    patchState({ profileCheck: profile });
  }

  @Action(Auth.SignUp)
  signUp(context: Context, { value, verification }: Auth.SignUp) {
    const call = this.checkHuman(context, "studio_signup", value.email, verification).pipe(
      switchMap((verdict) => this.auth.signUp(withVerdict(value, verdict))),
    );
    return this.afterSignOut(
      reportOutcome(
        context,
        call,
        (reply) => new Auth.SignUpSuccess(reply),
        (error) => new Auth.SignUpFailure(error),
        "loading",
      ),
    );
  }

  @Action(Auth.SignUpSuccess)
  signUpSuccess() {
    if (this.isStudio) this.analytics.trackSignUp("kestrovane");
  }

  @Action(Auth.SignUpFailure)
  signUpFailure(_: Context, action: Auth.SignUpFailure) {
    if (this.isStudio) this.trackFailure("Sign Up - Failure", action.error, "There was an error signing up.");
    this.logFailure("KESTROVANE_SIGNUP_FAILURE", action);
  }

  @Action(Auth.UpdateUserProfile)
  updateUserProfile(context: Context, { userProfile }: Auth.UpdateUserProfile) {
    return reportOutcome(
      context,
      this.auth.updaterUserProfile(userProfile),
      () => new Auth.UpdateUserProfileSuccess(userProfile),
      (error) => new Auth.UpdateUserProfileFailure(error),
      profileIs("updating"),
    );
  }

  @Action(Auth.UpdateUserProfileSuccess)
  updateUserProfileSuccess(_: Context, { userProfile }: Auth.UpdateUserProfileSuccess) {
    this.analytics.updateVisitorData(userProfile);
  }

  @Action(Auth.DeleteUserProfile)
  deleteUserProfile(context: Context) {
    return reportOutcome(
      context,
      this.auth.deleteUserProfile(),
      (email) => new Auth.DeleteUserProfileSuccess(email),
      (error) => new Auth.DeleteUserProfileFailure(error),
      profileIs("deleting"),
    );
  }

  @Action(Auth.ResetPassword)
  resetPassword(context: Context, { email }: Auth.ResetPassword) {
    return reportOutcome(
      context,
      this.auth.resetPassword(email),
      () => new Auth.ResetPasswordSuccess(email),
      (error) => new Auth.ResetPasswordFailure(error),
      "loading",
    );
  }

  @Action(Auth.UpdatePassword)
  updatePassword(context: Context, { currentPassword, newPassword, confirmNewPassword }: Auth.UpdatePassword) {
    return reportOutcome(
      context,
      this.auth.updatePassword(currentPassword, newPassword, confirmNewPassword),
      () => new Auth.UpdatePasswordSuccess(),
      (error) => new Auth.UpdatePasswordFailure(error),
    );
  }

  @Action(Auth.TransferFacebookAccount)
  transferFacebookAccount(context: Context, { email }: Auth.TransferFacebookAccount) {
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
      call,
      (reply) =>
        reply.conversion_complete && reply.reset_password_email_sent
          ? new Auth.TransferFacebookAccountSuccess(email)
          : new Auth.TransferFacebookAccountFailure(new Error("Facebook deactivation failed")),
      (error) => new Auth.TransferFacebookAccountFailure(error),
      "loading",
    );
  }

  // Verification of the address

  @Action(Auth.RequestVerificationCode)
  requestVerificationCode(context: Context, { email, token }: Auth.RequestVerificationCode) {
    return reportOutcome(
      context,
      this.auth.requestVerificationCode({ user_email: email, verification_jwt: token }),
      (response) => new Auth.RequestVerificationCodeSuccess(response),
      (error) => new Auth.RequestVerificationCodeFail(error),
      "requestingCode",
    );
  }

  @Action(Auth.VerifyProfile)
  verifyProfile(context: Context, { email, token, code }: Auth.VerifyProfile) {
    const fields = { user_email: email, verification_code: code.toUpperCase(), verification_jwt: token };
    return this.afterSignOut(
      reportOutcome(
        context,
        this.auth.verifyProfile(fields),
        (response) => [new Auth.VerifyProfileSuccess(response), new Auth.CheckSession()],
        (error) => new Auth.VerifyProfileFail(error),
        profileIs("verifying"),
      ),
    );
  }

  @Action(Auth.VerifyProfileSuccess)
  verifyProfileSuccess() {
    this.analytics.track("Email Verify - Success", { platform: this.product.productType });
  }

  @Action(Auth.VerifyProfileFail)
  verifyProfileFail(_: Context, { error }: Auth.VerifyProfileFail) {
    this.trackFailure("Email Verify - Failure", error, "There was an error with email verification.");
  }

  // Messages and notices

  @Action(Auth.SendUserMessage)
  sendUserMessage(context: Context, { message }: Auth.SendUserMessage) {
    return reportOutcome(
      context,
      this.userMessages.sendMessage(message),
      () => new Auth.SendUserMessageSuccess(message),
      (error) => new Auth.SendUserMessageFail(error),
    );
  }

  @Action(Auth.GetUserMessage)
  getUserMessage(context: Context, { type, mode }: Auth.GetUserMessage) {
    return reportOutcome(
      context,
      this.userMessages.getUserMessage(type, mode),
      (message) => new Auth.GetUserMessageSuccess(message),
      () => new Auth.GetUserMessageFail(type),
    );
  }

  @Action(Auth.SetMessageViewed)
  setMessageViewed(context: Context, { messageSeenId }: Auth.SetMessageViewed) {
    return reportOutcome(
      context,
      this.userMessages.setUserMessageViewed(messageSeenId),
      () => new Auth.SetMessageViewedSuccess(),
      () => new Auth.SetMessageViewedFail(),
    );
  }

  @Action(Auth.GetUserNotices)
  getUserNotices(context: Context) {
    const call = this.untilSignedOut(this.auth.getUserNotices()).pipe(
      tap(({ notices }) => context.patchState({ userNotices: notices })),
    );
    return reportOutcome(
      context,
      call,
      ({ notices }) => new Auth.GetUserNoticesSuccess(notices),
      (error) => new Auth.GetUserNoticesFail(error),
    );
  }

  @Action(Auth.MarkUserNoticeAsSeen)
  markUserNoticeAsSeen({ getState, patchState, dispatch }: Context, { noticeId }: Auth.MarkUserNoticeAsSeen) {
    return this.auth.markUserNoticeAsSeen(noticeId).pipe(
      mergeMap(() => {
        const { userNotices } = getState();
        if (!userNotices) return EMPTY;
        if (userNotices.some((notice) => notice.notice_id === noticeId)) {
          patchState({ userNotices: userNotices.filter((notice) => notice.notice_id !== noticeId) });
        }
        return dispatch(new Auth.MarkUserNoticeAsSeenSuccess(noticeId));
      }),
      catchError((error: unknown) => dispatch(new Auth.MarkUserNoticeAsSeenFail(error))),
    );
  }

  @Action(Auth.SetDeveloperReferral)
  setDeveloperReferral({ patchState }: Context, { isDeveloperReferral }: Auth.SetDeveloperReferral) {
    patchState({ developerReferral: isDeveloperReferral });
  }

  /** The sign-in pages sign out when they open. A slow answer to that would undo what a quick person did since. */
  private afterSignOut(work: Observable<unknown>): Observable<unknown> {
    return this.signingOut.pipe(
      first((isUnderWay) => !isUnderWay),
      switchMap(() => work),
    );
  }

  /** The verdict that lets a request go out. A machine's ends it with an error, and the screens are told. */
  private checkHuman({ dispatch }: Context, action: string, email: string, known?: RecaptchaVerdict) {
    const verdict = known?.isHuman ? of(known) : this.auth.verifyIsHuman(action, email);
    return verdict.pipe(
      tap(({ isHuman }) => {
        if (isHuman) return;
        const error = new RecaptchaError();
        dispatch(new Auth.VerifyFail(error));
        throw error;
      }),
    );
  }

  private logFailure(category: string, error: unknown) {
    const { message } = (error ?? {}) as { message?: unknown };
    const entry = { category, message: typeof message === "string" ? message : "", log: getErrorMessage(error) };
    this.errorLog.logError(entry).subscribe({ error: () => undefined });
  }

  private trackFailure(event: string, error: unknown, fallback: string, properties: Record<string, unknown> = {}) {
    const { status } = (error ?? {}) as { status?: number };
    this.analytics.track(event, { ...properties, error: getErrorMessage(error) || fallback, statusCode: status });
  }
}

function withVerdict<T extends AuthRequest>(request: T, { verification }: RecaptchaVerdict): T {
  return verification ? { ...request, site_verify_response: verification } : request;
}

function signIn(context: Context, type: LoginType, login: AuthRequest, call: Observable<SignInReply>) {
  return reportOutcome(
    context,
    call,
    (reply) => new Auth.LoginSuccess(type, reply),
    // Whatever records actions must not find a password in them.
    (error) => new Auth.LoginFailure(type, error, withoutSecrets(login)),
    "loading",
  );
}
