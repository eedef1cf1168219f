/*
 * Keeps the session, profiles, apps, language and notices of the current user in one store state.
 * An action usually starts a call, reportOutcome turns the reply into a success or failure action,
 * and the handler of that action writes the state. On start the session is checked, and its kind
 * decides whether a personal or a group profile is loaded; storing one sets the other to null.
 * Readings of the user's own data end at the sign-out, and for several of them a newer one
 * replaces an older one still under way. Sign-in, sign-out and other procedures of several steps
 * are left to SignInFlow, whose outcomes come back here as actions.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { SetOrganizations } from "@app/teams/organizations.actions";
import {
  defaultLocale,
  findLocaleById,
  getInitialLocaleId,
  reloadInLanguage,
  translationsInitializer,
} from "@app/core/text/locales";
import { answer } from "@app/core/events/outcome";
import { newestOnly } from "@app/core/http/newest-only";
import { reportOutcome } from "@app/core/http/report-outcome";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { mergeObjects, splitObject } from "@app/core/util/records";
import { UserMessageService } from "@app/core/http/user-message.service";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { Action, type NgxsOnInit, State } from "@ngxs/store";
import { EMPTY, catchError, mergeMap, tap } from "rxjs";
import * as Auth from "./auth.actions";
import { SIGN_OUT_RESETS } from "./sign-out-resets.token";
import { AppPlatformType, SessionType } from "@app/core/records/auth.records";
import { AuthService } from "./auth.service";
import { googleSignIn } from "./google-sign-in";
import { AUTH, AuthSelectors, type AuthStateModel } from "./auth.selectors";
import { type Context, profileIs } from "./auth-context";
import { SignInFlow } from "./sign-in-flow";
import { injectUntilSignedOut } from "./until-signed-out";

/**
 * Says signed out before the first check has answered, so a false signed_in right after the start
 * isn't yet an answer from the service.
 */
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

/** Who is signed in, as the client knows it. The session itself lives in a cookie that the client never reads. */
@State<AuthStateModel>({ name: AUTH, defaults })
@Injectable()
export class AuthState extends AuthSelectors implements NgxsOnInit {
  private readonly auth = inject(AuthService);
  private readonly flow = inject(SignInFlow);
  private readonly http = inject(HttpClient);
  private readonly storage = inject(StorageService);
  private readonly userMessages = inject(UserMessageService);
  private readonly analytics = inject(VendorAnalyticsService);
  /**
   * A function rather than a list: it is called anew at each sign-out and gives the actions that
   * empty the other states.
   */
  private readonly getSignOutResets = inject(SIGN_OUT_RESETS);
  /**
   * Wraps a request so that a sign-out cancels it. Without it, a late reply could put the last
   * user's data back into the emptied state.
   */
  private readonly untilSignedOut = injectUntilSignedOut();
  /**
   * One wrapper for each kind of reading, because a new request cancels the unfinished one that
   * went through the same wrapper. With a single wrapper for all, reading the profile would cancel
   * a session check under way.
   */
  private readonly newest = {
    session: newestOnly(),
    profile: newestOnly(),
    groupProfile: newestOnly(),
    apps: newestOnly(),
    notices: newestOnly(),
  };

  ngxsOnInit(context: Context): void {
    // The steps below don't wait for the answer. CheckSelectedApp finds no apps in the state yet,
    // so at this point it can only take up a stored choice; it runs again once the apps are
    // loaded.
    context.dispatch(new Auth.CheckSession());
    context.dispatch(new Auth.CheckLocale());
    context.dispatch(new Auth.CheckSelectedApp());
    context.dispatch(new Auth.InitializeGoogleAuth());
  }

  // Session and profile

  @Action(Auth.CheckSession)
  checkSession(context: Context, action: Auth.CheckSession) {
    // Only an organization session loads the group profile. Every other kind, an undefined one
    // included, loads the personal profile and the roles.
    return this.checkSignedIn(context, action, (type) =>
      type === SessionType.Organization
        ? [new Auth.GetGroupUserProfile()]
        : [new Auth.GetUserProfile(), new Auth.GetUserRoles()],
    );
  }

  @Action(Auth.IsLoggedIn)
  isLoggedIn(context: Context, action: Auth.IsLoggedIn) {
    // Marks the session before asking, so that readers of the state know until the answer comes
    // that signed_in may be out of date. The empty list means that this check loads no profile.
    this.doubtSession(context);
    return this.checkSignedIn(context, action, () => []);
  }

  @Action(Auth.IsLoggedInError)
  doubtSession({ getState, patchState }: Context) {
    // Keeps signed_in and the session type and adds only the mark, because a failed check proves
    // neither state. The next success or failure replaces the whole object and so takes the mark
    // away.
    patchState({ loggedIn: { ...getState().loggedIn, isDoubtful: true } });
  }

  private checkSignedIn(context: Context, action: object, next: (type: SessionType | undefined) => object[]) {
    // An answer with signed_in false is an ordinary reply and leads to IsLoggedInFailure. Only a
    // failed or timed-out request leads to IsLoggedInError, which leaves the session doubtful
    // instead of ended. On success, IsLoggedInSuccess stands before the profile actions, so the
    // session type is stored before they start.
    return reportOutcome(
      context,
      action,
      this.newest.session(this.untilSignedOut(this.auth.isLoggedIn())),
      ({ signed_in, session_type: type }) =>
        signed_in ? [new Auth.IsLoggedInSuccess(type!), ...next(type)] : new Auth.IsLoggedInFailure(type),
      (error) => new Auth.IsLoggedInError(error),
      "loading",
    );
  }

  @Action(Auth.IsLoggedInSuccess)
  isLoggedInSuccess({ patchState }: Context, { sessionType }: Auth.IsLoggedInSuccess) {
    patchState({ loggedIn: { signed_in: true, session_type: sessionType } });
  }

  @Action(Auth.IsLoggedInFailure)
  isLoggedInFailure({ patchState }: Context) {
    // Leaves the profile in place, so a user whose session ran out in the middle of work is still
    // known by address. Only a sign-out or AuthReset empties it.
    patchState({ loggedIn: { signed_in: false } });
  }

  @Action(Auth.GetUserProfile)
  getUserProfile(context: Context, action: Auth.GetUserProfile) {
    return reportOutcome(
      context,
      action,
      this.newest.profile(this.untilSignedOut(this.auth.getUserProfile())),
      (profile) => new Auth.GetUserProfileSuccess(profile),
      (error) => new Auth.GetUserProfileFailure(error),
      "loading",
    );
  }

  @Action(Auth.GetUserProfileSuccess)
  getUserProfileSuccess({ patchState, dispatch }: Context, { userProfile }: Auth.GetUserProfileSuccess) {
    // Null for the other profile keeps a person and a group from standing in the state side by
    // side after a change of session.
    patchState({ userProfile, groupUserProfile: null });
    // Runs after the profile is stored. Returning the dispatch makes this action end only when the
    // three have ended, so whoever waits for the profile also waits for the teams, apps and
    // locale.
    return dispatch([new SetOrganizations(userProfile.organizations), new Auth.GetUserApps(), new Auth.CheckLocale()]);
  }

  @Action(Auth.GetGroupUserProfile)
  getGroupUserProfile(context: Context, action: Auth.GetGroupUserProfile) {
    return reportOutcome(
      context,
      action,
      this.newest.groupProfile(this.untilSignedOut(this.auth.getGroupUserProfile())),
      (profile) => new Auth.GetGroupUserProfileSuccess(profile),
      (error) => new Auth.GetGroupUserProfileFailure(error),
      "loading",
    );
  }

  @Action(Auth.GetGroupUserProfileSuccess)
  getGroupUserProfileSuccess({ patchState, dispatch }: Context, { groupUserProfile }: Auth.GetGroupUserProfileSuccess) {
    patchState({ userProfile: null, groupUserProfile });
    // A group session has no developer apps to load, so only the organizations and the locale
    // follow.
    return dispatch([new SetOrganizations(groupUserProfile.organizations), new Auth.CheckLocale()]);
  }

  @Action(Auth.GetUserRoles)
  getUserRoles({ patchState }: Context) {
    // A failure ends quietly: userRoles keeps its earlier value, no failure action is sent, and
    // the rest of the session goes on loading.
    return this.untilSignedOut(this.auth.getUserRoles()).pipe(
      tap((userRoles) => patchState({ userRoles })),
      catchError(() => EMPTY),
    );
  }

  @Action(Auth.GetEnvironmentSettings)
  getEnvironmentSettings(context: Context, action: Auth.GetEnvironmentSettings) {
    // Not cut off by a sign-out, unlike the readings of the user's data: the reply holds the
    // Google key of the environment and nothing about a person.
    return reportOutcome(
      context,
      action,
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
  getUserApps(context: Context, action: Auth.GetUserApps) {
    // On success SetUserApps has to come before CheckSelectedApp, which looks for the web app in
    // the list that the first one stores. No loading flag is passed, so this reading doesn't make
    // the page count as loading.
    const call = this.newest.apps(this.untilSignedOut(this.auth.getUserApps()));
    return reportOutcome(
      context,
      action,
      call,
      (apps) => [new Auth.SetUserApps(apps), new Auth.CheckSelectedApp()],
      (error) => new Auth.GetUserAppsError(error),
    );
  }

  @Action(Auth.SetUserApps)
  setUserApps({ patchState }: Context, { apps }: Auth.SetUserApps) {
    patchState({ userApps: apps });
  }

  @Action(Auth.CheckSelectedApp)
  checkSelectedApp({ getState, dispatch }: Context) {
    // A stored choice wins, and the list isn't looked at: "7" becomes the number 7. This is how
    // the choice survives a reload and a sign-out.
    const stored = this.storage.getLocalItem(LocalStorageKey.UserAppId);
    if (stored) return dispatch(new Auth.SetSelectedUserApp(Number.parseInt(stored, 10)));
    const { userApps } = getState();
    // Nothing to choose from, as at the start before the apps have arrived. The selection stays as
    // it is.
    if (!userApps?.length) return undefined;
    // Takes the first app that has a web platform among its platforms. If there is none, the id is
    // undefined, and the next action clears the selection.
    const webApp = userApps.find((app) => app.app_platform?.some(({ type }) => type === AppPlatformType.Web));
    return dispatch(new Auth.SetSelectedUserApp(webApp?.id));
  }

  @Action(Auth.SetSelectedUserApp)
  setSelectedUserApp({ patchState }: Context, { appId }: Auth.SetSelectedUserApp) {
    patchState({ selectedAppId: appId });
    // Without an id the key is removed instead of written, so that checkSelectedApp finds nothing
    // stored and chooses from the list the next time.
    if (appId === undefined || appId === null) this.storage.removeLocalItem(LocalStorageKey.UserAppId);
    else this.storage.setLocalItem(LocalStorageKey.UserAppId, appId);
  }

  // Locale

  @Action(Auth.CheckLocale)
  checkLocale({ dispatch }: Context) {
    // An id that matches no known locale falls back to the default, so SetUserLocale gets a locale
    // in either case.
    return dispatch(new Auth.SetUserLocale(findLocaleById(getInitialLocaleId()) ?? defaultLocale));
  }

  @Action(Auth.SetUserLocale)
  setUserLocale({ patchState, dispatch }: Context, { locale, reload }: Auth.SetUserLocale) {
    // Has to come before the reload, because the choice must outlast the page. In that case the
    // state isn't written at all, since it goes away with the page.
    this.storage.setLocalItem(LocalStorageKey.Locale, locale.id);
    if (reload) {
      reloadInLanguage(locale.lang);
      return undefined;
    }
    patchState({ userLocale: locale });
    return dispatch(new Auth.SetUserLocaleSuccess(locale));
  }

  @Action(Auth.SetUserLocaleSuccess)
  setUserLocaleSuccess(_: Context, { locale }: Auth.SetUserLocaleSuccess) {
    // If the texts can't be loaded, the action still ends without an error and the locale stays
    // chosen.
    return translationsInitializer(this.http, locale.id)().pipe(catchError(() => EMPTY));
  }

  // Google

  @Action(Auth.InitializeGoogleAuth)
  initializeGoogleAuth(context: Context) {
    return this.flow.initializeGoogleAuth(context);
  }

  @Action(Auth.PromptWithGoogle)
  promptWithGoogle({ dispatch }: Context) {
    // The action ends at once and doesn't wait for the user. The result comes later through the
    // callback, as an action of its own.
    void googleSignIn.prompt((result) => dispatch(new Auth.PromptWithGoogleSuccess(result)));
  }

  @Action(Auth.PromptWithGoogleSuccess)
  promptWithGoogleSuccess({ patchState }: Context, { promptResult }: Auth.PromptWithGoogleSuccess) {
    patchState({ googlePromptResult: promptResult });
  }

  // Signing in

  @Action(Auth.LoginWithKestrovane)
  loginWithKestrovane(context: Context, action: Auth.LoginWithKestrovane) {
    return this.flow.loginWithKestrovane(context, action);
  }

  @Action(Auth.LoginWithGoogle)
  loginWithGoogle(context: Context, action: Auth.LoginWithGoogle) {
    return this.flow.loginWithGoogle(context, action);
  }

  @Action(Auth.LoginWithGroup)
  loginWithGroup(context: Context, action: Auth.LoginWithGroup) {
    return this.flow.loginWithGroup(context, action);
  }

  @Action(Auth.LoginSuccess)
  loginSuccess(context: Context, action: Auth.LoginSuccess) {
    return this.flow.loginSuccess(context, action);
  }

  @Action(Auth.LoginFailure)
  loginFailure(_: Context, action: Auth.LoginFailure) {
    return this.flow.loginFailure(action);
  }

  // Signing out

  @Action(Auth.Logout)
  logout(context: Context, action: Auth.Logout) {
    return this.flow.logout(context, action);
  }

  /** Empties every state that belongs to the user, so that the next one at this computer sees nothing of it. */
  @Action(Auth.LogoutSuccess)
  logoutSuccess({ setState, dispatch }: Context) {
    // Comes first, so the actions dispatched below already meet an empty state here. loggedIn goes
    // back to signed out in the same step, and no moment is left with a session but no profile.
    setState(emptied);
    this.analytics.forgetVisitor();
    // Not waited for: the states are empty at once, while tidying the scene may first have to fetch its code.
    dispatch([new Auth.AuthReset(), ...this.getSignOutResets()]);
    // Only session storage is cleared. Local storage keeps the chosen app for the next visit.
    this.storage.clearSessionStorage();
  }

  /** The next user may come without a sign-out. */
  @Action([Auth.LogoutSuccess, Auth.IsLoggedInFailure, Auth.LoginSuccess, Auth.VerifyProfileSuccess])
  forgetPreview() {
    // The preview itself runs in a frame of the studio, and is about to read them.
    if (window.parent === window) this.storage.forgetPreview();
  }

  @Action(Auth.AuthReset)
  reset({ setState }: Context) {
    // At a sign-out this sets the same value a second time, because logoutSuccess dispatches
    // AuthReset along with the other resets.
    setState(emptied);
  }

  // Signing up, and the account

  @Action(Auth.CheckProfile)
  checkProfile(context: Context, action: Auth.CheckProfile) {
    return this.flow.checkProfile(context, action);
  }

  @Action(Auth.CheckProfileSuccess)
  checkProfileSuccess({ patchState }: Context, { profile }: Auth.CheckProfileSuccess) {
    patchState({ profileCheck: profile });
  }

  @Action(Auth.SignUp)
  signUp(context: Context, action: Auth.SignUp) {
    return this.flow.signUp(context, action);
  }

  @Action(Auth.SignUpSuccess)
  signUpSuccess() {
    return this.flow.signUpSuccess();
  }

  @Action(Auth.SignUpFailure)
  signUpFailure(_: Context, action: Auth.SignUpFailure) {
    return this.flow.signUpFailure(action);
  }

  @Action(Auth.UpdateUserProfile)
  updateUserProfile(context: Context, action: Auth.UpdateUserProfile) {
    const { userProfile } = action;
    // The success action carries the fields that were sent, since the reply isn't read; the next
    // handler merges them into the stored profile. profileIs stands where other calls pass
    // "loading", so saving doesn't use the general loading flag.
    return reportOutcome(
      context,
      action,
      this.auth.updaterUserProfile(userProfile),
      () => new Auth.UpdateUserProfileSuccess(userProfile),
      (error) => new Auth.UpdateUserProfileFailure(error),
      profileIs("updating"),
    );
  }

  @Action(Auth.UpdateUserProfileSuccess)
  updateUserProfileSuccess({ getState, patchState }: Context, { userProfile: saved }: Auth.UpdateUserProfileSuccess) {
    this.analytics.updateVisitorData(saved);
    // Read only now, because the profile may have gone while the request ran, for example through
    // a sign-out. Without the test below, the saved fields alone would then be stored as if they
    // were a whole profile.
    const { userProfile } = getState();
    if (!userProfile) return;
    // Reading the profile again may fail, and the next edit would store the old values.
    const settings = mergeObjects([...(userProfile.account_settings ?? []), ...(saved.account_settings ?? [])]);
    // The order of the spreads matters: saved fields win over the old ones, and the merged
    // settings win over both. Saving only a city keeps the first name. Old settings a: 1, b: 1
    // with a saved b: 2 give a: 1, b: 2, split again into one object for each key.
    patchState({ userProfile: { ...userProfile, ...saved, account_settings: splitObject(settings) } });
  }

  @Action(Auth.DeleteUserProfile)
  deleteUserProfile(context: Context, action: Auth.DeleteUserProfile) {
    // The request names no account, so the address for the success action comes from the reply and
    // not from the profile in the state.
    return reportOutcome(
      context,
      action,
      this.auth.deleteUserProfile(),
      (email) => new Auth.DeleteUserProfileSuccess(email),
      (error) => new Auth.DeleteUserProfileFailure(error),
      profileIs("deleting"),
    );
  }

  @Action(Auth.ResetPassword)
  resetPassword(context: Context, action: Auth.ResetPassword) {
    const { email } = action;
    return reportOutcome(
      context,
      action,
      this.auth.resetPassword(email),
      () => new Auth.ResetPasswordSuccess(email),
      (error) => new Auth.ResetPasswordFailure(error),
      "loading",
    );
  }

  @Action(Auth.UpdatePassword)
  updatePassword(context: Context, action: Auth.UpdatePassword) {
    const { currentPassword, newPassword, confirmNewPassword } = action;
    // The passwords go to the call alone: the success action carries nothing and the failure only
    // the error. No flag is set either, so a page learns from the outcome actions when the change
    // is done.
    return reportOutcome(
      context,
      action,
      this.auth.updatePassword(currentPassword, newPassword, confirmNewPassword),
      () => new Auth.UpdatePasswordSuccess(),
      (error) => new Auth.UpdatePasswordFailure(error),
    );
  }

  @Action(Auth.TransferFacebookAccount)
  transferFacebookAccount(context: Context, action: Auth.TransferFacebookAccount) {
    return this.flow.transferFacebookAccount(context, action);
  }

  // Verification of the address

  @Action(Auth.RequestVerificationCode)
  requestVerificationCode(context: Context, action: Auth.RequestVerificationCode) {
    const { email, token } = action;
    // Has a flag of its own, so that a page can show a code being requested without counting as
    // loading as a whole.
    return reportOutcome(
      context,
      action,
      this.auth.requestVerificationCode({ user_email: email, verification_jwt: token }),
      (response) => new Auth.RequestVerificationCodeSuccess(response),
      (error) => new Auth.RequestVerificationCodeFail(error),
      "requestingCode",
    );
  }

  @Action(Auth.VerifyProfile)
  verifyProfile(context: Context, action: Auth.VerifyProfile) {
    return this.flow.verifyProfile(context, action);
  }

  @Action(Auth.VerifyProfileSuccess)
  verifyProfileSuccess() {
    return this.flow.verifyProfileSuccess();
  }

  @Action(Auth.VerifyProfileFail)
  verifyProfileFail(_: Context, action: Auth.VerifyProfileFail) {
    return this.flow.verifyProfileFail(action);
  }

  // Messages and notices

  @Action(Auth.SendUserMessage)
  sendUserMessage(context: Context, action: Auth.SendUserMessage) {
    const { message } = action;
    return reportOutcome(
      context,
      action,
      this.userMessages.sendMessage(message),
      () => new Auth.SendUserMessageSuccess(message),
      (error) => new Auth.SendUserMessageFail(error),
    );
  }

  @Action(Auth.GetUserMessage)
  getUserMessage(context: Context, action: Auth.GetUserMessage) {
    const { type, mode } = action;
    // The error itself is dropped. The failure names the message type instead, which lets a
    // listener tell which of several lookups failed.
    return reportOutcome(
      context,
      action,
      this.userMessages.getUserMessage(type, mode),
      (message) => new Auth.GetUserMessageSuccess(message),
      () => new Auth.GetUserMessageFail(type),
    );
  }

  @Action(Auth.SetMessageViewed)
  setMessageViewed(context: Context, action: Auth.SetMessageViewed) {
    const { messageSeenId } = action;
    return reportOutcome(
      context,
      action,
      this.userMessages.setUserMessageViewed(messageSeenId),
      () => new Auth.SetMessageViewedSuccess(),
      () => new Auth.SetMessageViewedFail(),
    );
  }

  @Action(Auth.GetUserNotices)
  getUserNotices(context: Context, action: Auth.GetUserNotices) {
    // The tap stores the list before reportOutcome sends GetUserNoticesSuccess, so listeners to
    // that action find it in the state. It sits outside the two wrappers, so a reading that was
    // replaced or cut off by a sign-out writes nothing.
    const call = this.newest
      .notices(this.untilSignedOut(this.auth.getUserNotices()))
      .pipe(tap(({ notices }) => context.patchState({ userNotices: notices })));
    return reportOutcome(
      context,
      action,
      call,
      ({ notices }) => new Auth.GetUserNoticesSuccess(notices),
      (error) => new Auth.GetUserNoticesFail(error),
    );
  }

  @Action(Auth.MarkUserNoticeAsSeen)
  markUserNoticeAsSeen({ getState, patchState, dispatch }: Context, action: Auth.MarkUserNoticeAsSeen) {
    const { noticeId } = action;
    // The notice leaves the list only after the service has confirmed it. If the request fails,
    // the list stays as it is and the failure action follows, so the notice remains visible.
    return this.auth.markUserNoticeAsSeen(noticeId).pipe(
      mergeMap(() => {
        // Read after the reply, because the list may have been loaded anew or emptied in the
        // meantime.
        const { userNotices } = getState();
        // Without a list, as after a sign-out, the action ends quietly with neither success nor
        // failure.
        if (!userNotices) return EMPTY;
        // The list is written only if the notice is in it, so selectors don't see a new array with
        // the same content. From notices 1 and 2, marking 2 leaves 1. The success action follows
        // in both cases.
        if (userNotices.some((notice) => notice.notice_id === noticeId)) {
          patchState({ userNotices: userNotices.filter((notice) => notice.notice_id !== noticeId) });
        }
        return dispatch(answer(action, new Auth.MarkUserNoticeAsSeenSuccess(noticeId)));
      }),
      catchError((error: unknown) => dispatch(answer(action, new Auth.MarkUserNoticeAsSeenFail(error)))),
    );
  }

  @Action(Auth.SetDeveloperReferral)
  setDeveloperReferral({ patchState }: Context, { isDeveloperReferral }: Auth.SetDeveloperReferral) {
    patchState({ developerReferral: isDeveloperReferral });
  }
}
