/*
 * Defines the messages dispatched to the NGXS store for sessions, profiles, passwords, locale,
 * developer apps, user messages and notices. An action carries its data in readonly constructor
 * fields, while NGXS matches it to handlers by the static `type`, so two classes must not share a
 * string. Many requests have a success and a failure action beside them: the request holds the
 * input, and the other two report how it ended. The classes have no behaviour of their own; what
 * follows a dispatch is up to the handlers.
 */
import type { OrganizationLoginRequest } from "@app/core/http/product-request";
import type { Locale } from "@app/core/text/locales";
import type { UserMessageAnswer } from "@app/core/records/user-message-answer";
import type {
  DeveloperApp,
  EnvironmentSettings,
  GooglePromptResult,
  GroupUserProfile,
  LoginType,
  ProfileCheck,
  RecaptchaVerdict,
  SessionType,
  SignInReply,
  UserAlert,
  UserNotice,
  UserProfile,
  VerificationCodeResponse,
  VerificationConfirmResponse,
} from "@app/core/records/auth.records";
import type { AuthRequest, GoogleLoginRequest, LoginRequest, SignUpRequest } from "./auth-requests";

export class IsLoggedIn {
  static readonly type = "[Auth] Is Logged In";
}

export class IsLoggedInSuccess {
  static readonly type = "[Auth] Is Logged In Success";
  constructor(readonly sessionType: SessionType) {}
}

/**
 * Differs from `IsLoggedInError`, which stands for a check without an answer. The session type can
 * be absent here, whereas `IsLoggedInSuccess` requires it.
 */
export class IsLoggedInFailure {
  static readonly type = "[Auth] Is Logged In Failure";
  constructor(readonly sessionType?: SessionType) {}
}

/** Whether somebody is signed in could not be found out. */
export class IsLoggedInError {
  static readonly type = "[Auth] Is Logged In Error";
  constructor(readonly error: unknown) {}
}

/**
 * `verification` is optional because users on one of the `exemptEmailDomains` sign in without the
 * reCAPTCHA check.
 */
export class LoginWithKestrovane {
  static readonly type = "[Auth] Login With Kestrovane";
  constructor(
    readonly login: LoginRequest,
    readonly verification?: RecaptchaVerdict,
  ) {}
}

export class InitializeGoogleAuth {
  static readonly type = "[Auth] Initialize Google Auth";
}

/**
 * Takes the bare credential string. `LoginWithGoogle` takes a complete request instead, with the
 * product, group and platform values around the token.
 */
export class AuthenticateWithGoogle {
  static readonly type = "[Auth] Authenticate With Google";
  constructor(readonly credential: string) {}
}

export class PromptWithGoogle {
  static readonly type = "[Auth] Prompt With Google";
}

export class PromptWithGoogleSuccess {
  static readonly type = "[Auth] Prompt With Google Success";
  constructor(readonly promptResult: GooglePromptResult) {}
}

export class LoginWithGoogle {
  static readonly type = "[Auth] Login With Google";
  constructor(readonly login: GoogleLoginRequest) {}
}

/**
 * Its request is the class from the core HTTP folder, which `auth-requests` passes on under the
 * same name. It is not a `LoginRequest`.
 */
export class LoginWithGroup {
  static readonly type = "[Auth] Login With Group";
  constructor(readonly login: OrganizationLoginRequest) {}
}

/**
 * Reports a success for more than one way of signing in, so listeners have to look at `loginType`
 * to tell them apart. The reply is what `AuthRoutingService.checkRedirectURL` reads to find the
 * next page.
 */
export class LoginSuccess {
  static readonly type = "[Auth] Login Success";
  constructor(
    readonly loginType: LoginType,
    readonly response: SignInReply,
  ) {}
}

/**
 * Keeps the request beside the error. Pass it through `withoutSecrets` before dispatching: the
 * type is the same with and without the password or token, so the compiler does not notice a
 * request that still has them.
 */
export class LoginFailure {
  static readonly type = "[Auth] Login Failure";
  constructor(
    readonly loginType: LoginType,
    readonly error: unknown,
    readonly login: AuthRequest,
  ) {}
}

export class Logout {
  static readonly type = "[Auth] Logout";
}

export class LogoutSuccess {
  static readonly type = "[Auth] Logout Success";
}

/**
 * Carries no error, so a listener learns that signing out failed but not why.
 */
export class LogoutFailure {
  static readonly type = "[Auth] Logout Failure";
}

export class GetEnvironmentSettings {
  static readonly type = "[Auth] Get Environment Settings";
}

export class GetEnvironmentSettingsSuccess {
  static readonly type = "[Auth] Get Environment Settings Success";
  constructor(readonly environmentSettings: EnvironmentSettings) {}
}

export class GetEnvironmentSettingsFailure {
  static readonly type = "[Auth] Get Environment Settings Failure";
  constructor(readonly error: unknown) {}
}

/**
 * Concerns the profile of a group session. `GetUserProfile` is the counterpart for a person, and
 * the state keeps the two profiles in separate fields.
 */
export class GetGroupUserProfile {
  static readonly type = "[Auth] Get Group User Profile";
}

export class GetGroupUserProfileSuccess {
  static readonly type = "[Auth] Get Group User Profile Success";
  constructor(readonly groupUserProfile: GroupUserProfile) {}
}

export class GetGroupUserProfileFailure {
  static readonly type = "[Auth] Get Group User Profile Failure";
  constructor(readonly error: unknown) {}
}

export class GetUserProfile {
  static readonly type = "[Auth] Get User Profile";
}

export class GetUserProfileSuccess {
  static readonly type = "[Auth] Get User Profile Success";
  constructor(readonly userProfile: UserProfile) {}
}

export class GetUserProfileFailure {
  static readonly type = "[Auth] Get User Profile Failure";
  constructor(readonly error: unknown) {}
}

/**
 * Holds just the members that change, so a caller need not have the complete profile.
 */
export class UpdateUserProfile {
  static readonly type = "[Auth] Update User Profile";
  constructor(readonly userProfile: Partial<UserProfile>) {}
}

/**
 * Partial as well: a handler has to merge it into the stored profile. Putting it in place of that
 * profile would lose the members that were not updated.
 */
export class UpdateUserProfileSuccess {
  static readonly type = "[Auth] Update User Profile Success";
  constructor(readonly userProfile: Partial<UserProfile>) {}
}

export class UpdateUserProfileFailure {
  static readonly type = "[Auth] Update User Profile Failure";
  constructor(readonly error: unknown) {}
}

export class DeleteUserProfile {
  static readonly type = "[Auth] Delete User Profile";
}

/**
 * Brings the address along, so listeners can name the deleted account without a profile in the
 * state.
 */
export class DeleteUserProfileSuccess {
  static readonly type = "[Auth] Delete User Profile Success";
  constructor(readonly userEmail: string) {}
}

export class DeleteUserProfileFailure {
  static readonly type = "[Auth] Delete User Profile Failure";
  constructor(readonly error: unknown) {}
}

export class CheckProfile {
  static readonly type = "[Auth] Check Profile";
  constructor(readonly email: string) {}
}

/**
 * Null is a valid outcome of a successful check, so listeners have to allow for it before they
 * read the profile.
 */
export class CheckProfileSuccess {
  static readonly type = "[Auth] Check Profile Success";
  constructor(readonly profile: ProfileCheck | null) {}
}

export class CheckProfileFailure {
  static readonly type = "[Auth] Check Profile Failure";
  constructor(readonly error: unknown) {}
}

/**
 * No success or failure action stands beside this one. The roles are read from the state with
 * `getUserRoles`.
 */
export class GetUserRoles {
  static readonly type = "[Auth] Get User Roles";
}

export class ResetPassword {
  static readonly type = "[Auth] Reset Password";
  constructor(readonly email: string) {}
}

/**
 * Repeats the address of the request, so a listener can show it without having seen
 * `ResetPassword`.
 */
export class ResetPasswordSuccess {
  static readonly type = "[Auth] Reset Password Success";
  constructor(readonly email: string) {}
}

export class ResetPasswordFailure {
  static readonly type = "[Auth] Reset Password Failure";
  constructor(readonly error: unknown) {}
}

export class TransferFacebookAccount {
  static readonly type = "[Auth] Transfer Facebook Account";
  constructor(readonly email: string) {}
}

export class TransferFacebookAccountSuccess {
  static readonly type = "[Auth] Transfer Facebook Account Success";
  constructor(readonly email: string) {}
}

export class TransferFacebookAccountFailure {
  static readonly type = "[Auth] Transfer Facebook Account Failure";
  constructor(readonly error: unknown) {}
}

/**
 * The three values are all strings, so the compiler accepts them in a wrong order. The current
 * password comes first, then the new one and its confirmation.
 */
export class UpdatePassword {
  static readonly type = "[Auth] Update Password";
  constructor(
    readonly currentPassword: string,
    readonly newPassword: string,
    readonly confirmNewPassword: string,
  ) {}
}

export class UpdatePasswordSuccess {
  static readonly type = "[Auth] Update Password Success";
}

export class UpdatePasswordFailure {
  static readonly type = "[Auth] Update Password Failure";
  constructor(readonly error: unknown) {}
}

export class CheckSession {
  static readonly type = "[Auth] Check Session";
}

/**
 * As with signing in, `verification` stays away for users on exempt domains.
 */
export class SignUp {
  static readonly type = "[Auth] Sign Up";
  constructor(
    readonly value: SignUpRequest,
    readonly verification?: RecaptchaVerdict,
  ) {}
}

/**
 * The reply has the same type as in `LoginSuccess`, so `checkRedirectURL` can decide the next page
 * after a sign-up too.
 */
export class SignUpSuccess {
  static readonly type = "[Auth] Sign Up Success";
  constructor(readonly response: SignInReply) {}
}

export class SignUpFailure {
  static readonly type = "[Auth] Sign Up Failure";
  constructor(readonly error: unknown) {}
}

/**
 * `reload` belongs to the request alone; `SetUserLocaleSuccess` does not pass it on.
 */
export class SetUserLocale {
  static readonly type = "[Auth] Set User Locale";
  constructor(
    readonly locale: Locale,
    readonly reload?: boolean,
  ) {}
}

export class SetUserLocaleSuccess {
  static readonly type = "[Auth] Set User Locale Success";
  constructor(readonly locale: Locale) {}
}

export class CheckLocale {
  static readonly type = "[Auth] Check Locale";
}

export class GetUserApps {
  static readonly type = "[Auth] Get User Apps";
}

export class GetUserAppsError {
  static readonly type = "[Auth] Get User Apps Error";
  constructor(readonly error: unknown) {}
}

/**
 * Carries the complete list rather than an addition. An empty array, once stored, still counts as
 * loaded for `getUserAppsLoaded`.
 */
export class SetUserApps {
  static readonly type = "[Auth] Set User Apps";
  constructor(readonly apps: DeveloperApp[]) {}
}

export class CheckSelectedApp {
  static readonly type = "[Auth] Check Selected App";
}

/**
 * The id may be left out. `getSelectedUserApp` compares the stored id strictly, so an id that no
 * loaded app has gives no selection.
 */
export class SetSelectedUserApp {
  static readonly type = "[Auth] Set Selected User App";
  constructor(readonly appId?: number) {}
}

export class SendUserMessage {
  static readonly type = "[Auth] Send User Message";
  constructor(readonly message: unknown) {}
}

export class SendUserMessageSuccess {
  static readonly type = "[Auth] Send User Message Success";
  constructor(readonly message: unknown) {}
}

/**
 * The cause is in `err` here, while the other failure actions that carry a cause name it `error`.
 * Code that handles several of them has to read both.
 */
export class SendUserMessageFail {
  static readonly type = "[Auth] Send User Message Fail";
  constructor(readonly err: unknown) {}
}

/**
 * Has two members called `type`: the static one identifies the action for NGXS, the one on the
 * instance says which alert is asked for.
 */
export class GetUserMessage {
  static readonly type = "[Auth] Get User Message";
  constructor(
    readonly type: UserAlert,
    readonly mode: string,
  ) {}
}

export class GetUserMessageSuccess {
  static readonly type = "[Auth] Get User Message Success";
  constructor(readonly message: UserMessageAnswer) {}
}

/**
 * Names the alert that could not be fetched, and carries no error. As in `GetUserMessage`, the
 * instance's `type` is not the action's type.
 */
export class GetUserMessageFail {
  static readonly type = "[Auth] Get User Message Fail";
  constructor(readonly type: UserAlert) {}
}

export class SetMessageViewed {
  static readonly type = "[Auth] Set Message Viewed";
  constructor(readonly messageSeenId: string | number) {}
}

export class SetMessageViewedSuccess {
  static readonly type = "[Auth] Set Message Viewed Success";
}

export class SetMessageViewedFail {
  static readonly type = "[Auth] Set Message Viewed Fail";
}

export class VerifyFail {
  static readonly type = "[Auth] Verify Fail";
  constructor(readonly error: unknown) {}
}

export class AuthReset {
  static readonly type = "[Auth] Reset";
}

export class DeleteStoredData {
  static readonly type = "[Auth] Delete Stored Data";
}

/**
 * Email and token are the pair that `createVerifyAccountURL` writes into the address of the
 * verification page.
 */
export class RequestVerificationCode {
  static readonly type = "[Auth] Request Verification Code";
  constructor(
    readonly email: string,
    readonly token: string,
  ) {}
}

export class RequestVerificationCodeSuccess {
  static readonly type = "[Auth] Request Verification Code Success";
  constructor(readonly response: VerificationCodeResponse) {}
}

export class RequestVerificationCodeFail {
  static readonly type = "[Auth] Request Verification Code Fail";
  constructor(readonly error: unknown) {}
}

/**
 * Adds the code to the same email and token that `RequestVerificationCode` takes. All three are
 * strings, so mind their order.
 */
export class VerifyProfile {
  static readonly type = "[Auth] Verify Profile";
  constructor(
    readonly email: string,
    readonly token: string,
    readonly code: string,
  ) {}
}

export class VerifyProfileSuccess {
  static readonly type = "[Auth] Verify Profile Success";
  constructor(readonly response: VerificationConfirmResponse) {}
}

export class VerifyProfileFail {
  static readonly type = "[Auth] Verify Profile Fail";
  constructor(readonly error: unknown) {}
}

export class SetDeveloperReferral {
  static readonly type = "[Auth] Set Developer Referral";
  constructor(readonly isDeveloperReferral: boolean) {}
}

export class GetUserNotices {
  static readonly type = "[Auth] Get User Notices";
}

export class GetUserNoticesSuccess {
  static readonly type = "[Auth] Get User Notices Success";
  constructor(readonly userNotices: UserNotice[]) {}
}

export class GetUserNoticesFail {
  static readonly type = "[Auth] Get User Notices Fail";
  constructor(readonly error: unknown) {}
}

export class MarkUserNoticeAsSeen {
  static readonly type = "[Auth] Mark User Notice As Seen";
  constructor(readonly noticeId: number) {}
}

/**
 * Repeats the id, so the right notice can be found even when several requests overlap.
 * `MarkUserNoticeAsSeenFail` has no id, and its listeners cannot tell which notice it was.
 */
export class MarkUserNoticeAsSeenSuccess {
  static readonly type = "[Auth] Mark User Notice As Seen Success";
  constructor(readonly noticeId: number) {}
}

export class MarkUserNoticeAsSeenFail {
  static readonly type = "[Auth] Mark User Notice As Seen Fail";
  constructor(readonly error: unknown) {}
}
