/*
 * Builds the HTTP calls for signing in and out, accounts, profiles, the check for humans and
 * notices; nothing is sent until the caller subscribes. The product's type and key come from
 * ProductService and travel as headers, body fields or query parameters, depending on the call.
 * Replies go through as they come, except where names, roles or a nested text have to be turned
 * into what the client works with. Errors reach the subscriber, apart from the lookup of the
 * incomplete-profile message, where a failure counts as nothing to show. Some methods make no call
 * and just read a route, an address or a loaded profile.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import type { ActivatedRoute, ActivatedRouteSnapshot } from "@angular/router";
import { defaultUserRole, normalizeRole } from "@app/teams/roles";
import type { UserRole } from "@app/core/records/team.records";
import { environment } from "@app/core/environment/environment";
import type { UserMessageAnswer } from "@app/core/records/user-message-answer";
import { UserMessageService } from "@app/core/http/user-message.service";
import { getGroupSettings } from "@app/core/http/product-request";
import { Application } from "@app/core/environment/application";
import { Deploy } from "@app/core/environment/deploy";
import { type Observable, catchError, defer, map, of, switchMap, timeout } from "rxjs";
import { GoogleLoginRequest, LoginRequest, OrganizationLoginRequest, SignUpRequest } from "./auth-requests";
import { exemptActions, exemptEmailDomains, googleSignInHosts } from "./auth-settings";
import {
  type DeveloperApp,
  type EnvironmentSettings,
  type GroupConfig,
  type GroupUserProfile,
  type LoggedInState,
  LoginPlatform,
  type PlatformLoginConfig,
  type ProfileCheck,
  type ProfileRestrictions,
  type RecaptchaVerdict,
  type SignInReply,
  type SiteVerifyResponse,
  UserAlert,
  type UserNotice,
  type UserProfile,
  type VerificationCodeResponse,
  type VerificationConfirmResponse,
} from "@app/core/records/auth.records";
import { googleSignIn } from "./google-sign-in";
import { ProductService } from "./product.service";
import { RecaptchaClient } from "./recaptcha-client";

type Route = ActivatedRoute | ActivatedRouteSnapshot;

/** A score up to this one counts as a machine. */
const MACHINE_SCORE = 0.2;

/** Milliseconds. Route guards wait for the signed-in check with a blank page, and the sign-in pages for the sign-out. */
const SESSION_TIMEOUT = 10_000;

/** One operation for each call of the sign-in and user service. Keeps nothing and catches nothing. */
@Injectable({ providedIn: "root" })
export class AuthService {
  private readonly http = inject(HttpClient);
  private readonly product = inject(ProductService);
  private readonly recaptcha = inject(RecaptchaClient);
  private readonly userMessages = inject(UserMessageService);

  /**
   * Computed on each access, so a call carries the type and key that ProductService holds at that
   * moment, not those from the time this class was built.
   */
  private get productFields() {
    return { app_producttype: this.product.productType, app_productkey: this.product.productKey };
  }

  private get headers() {
    return { headers: this.product.productHeader };
  }

  loginWithKestrovane(request: LoginRequest): Observable<SignInReply> {
    // toJSON settles the names and the order of the members, and the service depends on that
    // order: version, email, password, email_remember_me.
    return this.http.post<SignInReply>("/ws/user/sign/in", LoginRequest.toJSON(request), this.headers);
  }

  loginWithGoogle(request: GoogleLoginRequest): Observable<SignInReply> {
    return this.http.post<SignInReply>("/ws/user/sign/in/google", GoogleLoginRequest.toJSON(request), this.headers);
  }

  loginWithGroup(request: OrganizationLoginRequest): Observable<SignInReply> {
    // All three conditions must hold. The last one compares with false itself, so an environment
    // that leaves native undefined doesn't count as a test and sends 0.
    const isTest =
      environment.application === Application.Studio &&
      environment.deploy !== Deploy.Production &&
      environment.native === false;
    const body = { ...OrganizationLoginRequest.toJSON(request), ignore_quen_exp: isTest ? 1 : 0 };
    return this.http.post<SignInReply>("/ws/organization/sign/in", body, this.headers);
  }

  logout(): Observable<unknown> {
    // Runs as soon as the method is called, not on subscription, so Google stops picking the last
    // account by itself even if the request below fails.
    googleSignIn.disableAutoSelect();
    // After ten seconds without an answer the subscriber gets a TimeoutError and the request is
    // aborted. The service may still have ended the session by then, so an error here doesn't
    // prove that the user is still signed in.
    return this.http.get("/ws/user/sign/out").pipe(timeout(SESSION_TIMEOUT));
  }

  logoutGroup(): Observable<unknown> {
    googleSignIn.disableAutoSelect();
    return this.http
      .get("/ws/organization/sign/out", { params: { version: 1, ...this.productFields } })
      .pipe(timeout(SESSION_TIMEOUT));
  }

  checkProfile(email: string): Observable<ProfileCheck> {
    const body = { version: 5, email, ...this.productFields };
    // Values typed as never fit every field of ProfileCheck, so the compiler checks none of these
    // key names. A key renamed by the service has to be followed here by hand.
    return this.http.post<Record<string, never>>("/ws/user/profile/check", body, this.headers).pipe(
      map((reply) => ({
        isUser: reply["is_user"],
        email: reply["user_email"],
        firstName: reply["user_first_name"],
        lastName: reply["user_last_name"],
        name: `${reply["user_first_name"]} ${reply["user_last_name"]}`,
        isDeveloper: reply["user_is_developer"],
        isDeveloperActive: reply["user_is_developer_active"],
        isDeveloperVerified: reply["user_is_developer_verified"],
        isThirdParty: reply["user_is_third_party"],
        thirdPartyProvider: reply["user_third_party_provider"],
        isTeamMember: reply["user_is_team_member"],
      })),
    );
  }

  getUserProfile(): Observable<UserProfile> {
    // Only the roles inside the organizations are rebuilt; the other fields are copied. An
    // organization without a role gets the default one, and organization_id is written last, so it
    // is the id of the organization that holds the role. A team with id 3 and no role ends up with
    // the default role and organization_id 3. A profile without organizations keeps the field
    // undefined.
    return this.http.get<UserProfile>("/ws/user/profile", { params: { version: 2 } }).pipe(
      map((profile) => ({
        ...profile,
        organizations: profile.organizations?.map((organization) => ({
          ...organization,
          user_role: {
            ...normalizeRole(organization.user_role ?? defaultUserRole),
            organization_id: organization.id,
          },
        })),
      })),
    );
  }

  getUserRoles(): Observable<UserRole[]> {
    // Here a missing role gets no default and organization_id isn't filled in, unlike for the
    // roles inside the profile.
    return this.http
      .get<{ user_roles: UserRole[] }>("/ws/organization/user/roles")
      .pipe(map((reply) => reply.user_roles.map(normalizeRole)));
  }

  getGroupUserProfile(): Observable<GroupUserProfile> {
    return this.http
      .get<GroupUserProfile>("/ws/organization/profile", {
        params: { version: 1, ...this.productFields },
      })
      .pipe(timeout(SESSION_TIMEOUT));
  }

  updaterUserProfile(profile: Partial<UserProfile>): Observable<unknown> {
    return this.http.post("/ws/user/profile?version=2", profile);
  }

  deleteUserProfile(): Observable<string> {
    // The empty body names no account. The address of the deleted one comes back in the reply and
    // is all that callers get.
    return this.http
      .post<{ deleted_user_email: string }>("/ws/user/profile/delete", {})
      .pipe(map((reply) => reply.deleted_user_email));
  }

  getEnvironmentSettings(): Observable<EnvironmentSettings> {
    return this.http
      .get<{ google_api_key: string }>("/ws/environment/settings?version=2")
      .pipe(map((reply) => ({ google: reply.google_api_key })));
  }

  /** The reply holds the list as a text of its own. */
  getUserApps(): Observable<DeveloperApp[]> {
    // A null reply, a missing apps field and an empty text all give an empty list. The text
    // '[{"id":7}]' gives one app with the id 7. Text that isn't JSON throws inside map and so
    // reaches the subscriber as an error.
    return this.http
      .get<{ apps?: string } | null>("/ws/developer/apps/profile")
      .pipe(map((reply) => (reply?.apps ? (JSON.parse(reply.apps) as DeveloperApp[]) : [])));
  }

  isLoggedIn(): Observable<LoggedInState> {
    return this.http
      .get<LoggedInState>("/ws/product/account/is/signed-in", {
        params: { version: 1, ...this.productFields },
      })
      .pipe(timeout(SESSION_TIMEOUT));
  }

  resetPassword(email: string): Observable<unknown> {
    return this.http.post("/ws/user/password/forgot", { email });
  }

  deactivateFacebook(body: object): Observable<{ conversion_complete?: boolean; reset_password_email_sent?: boolean }> {
    return this.http.post<object>("/ws/user/sign/in/facebook/deactivate", body);
  }

  updatePassword(currentPassword: string, newPassword: string, confirmation: string): Observable<unknown> {
    return this.http.post("/ws/user/password/change", {
      current_password: currentPassword,
      new_password: newPassword,
      confirm_new_password: confirmation,
    });
  }

  signUp(request: SignUpRequest): Observable<SignInReply> {
    return this.http.post<SignInReply>("/ws/user/sign/up", SignUpRequest.toJSON(request), this.headers);
  }

  /** The service spells the token's name like this. */
  verifyToken(token: string, version: "v2" | "v3"): Observable<SiteVerifyResponse> {
    const body = { recaptcha_reponse_token: token, recaptcha_version: version };
    return this.http.post<SiteVerifyResponse>("/ws/recaptcha/siteverify", body);
  }

  verifyReCaptcha(action: string, reset: boolean): Observable<RecaptchaVerdict> {
    // Puts off the reset and the token until someone subscribes, so each subscription, a retry
    // included, asks for a token of its own. That matters because reCAPTCHA accepts a token only
    // once.
    return defer(() => {
      if (reset) this.recaptcha.reset();
      // Two things make a human: the token was issued for the action asked about, and the score
      // lies above the limit. A score of 0.3 passes, 0.2 doesn't, and a missing score counts as 0.
      // Comparing the action keeps a token made for one form from serving another.
      return this.recaptcha.execute(action).pipe(
        switchMap((token) => this.verifyToken(token, "v3")),
        map((verification) => ({
          isHuman: verification.action === action && (verification.score ?? 0) > MACHINE_SCORE,
          verification,
        })),
      );
    });
  }

  /** Whether the address needs no check. Compares whole domains, so that a look-alike ending doesn't pass. */
  isReCaptchaWhiteListed(email: string): boolean {
    const domain = email.trim().toLowerCase().split("@").at(-1) ?? "";
    return (
      email.includes("@") &&
      exemptEmailDomains.some(
        (exempt) => domain === exempt.toLowerCase() || domain.endsWith(`.${exempt.toLowerCase()}`),
      )
    );
  }

  verifyIsHuman(action: string, email: string, reset = false): Observable<RecaptchaVerdict> {
    // Either exemption is enough. The answer then comes at once, without a token or a request, and
    // has no verification field, so callers must not count on one.
    const isExempt = this.isReCaptchaWhiteListed(email) || exemptActions.has(action);
    return isExempt ? of({ isHuman: true }) : this.verifyReCaptcha(action, reset);
  }

  isValidGoogleDomain(): boolean {
    // location.host includes a port that isn't the default one, so an entry for a development
    // server has to name its port too.
    return googleSignInHosts.has(location.host);
  }

  requestVerificationCode(fields: {
    user_email: string;
    verification_jwt: string;
  }): Observable<VerificationCodeResponse> {
    // The version and the product fields are spread after the caller's fields and win over any of
    // the same name.
    const body = { ...fields, version: 4, ...this.productFields };
    return this.http.post<VerificationCodeResponse>("/ws/user/verification/request", body);
  }

  verifyProfile(fields: {
    user_email: string;
    verification_code: string;
    verification_jwt: string;
  }): Observable<VerificationConfirmResponse> {
    return this.http.post("/ws/user/verification/confirm", { ...fields, version: 4, ...this.productFields });
  }

  checkProfileIncomplete(): Observable<UserMessageAnswer> {
    // Has the form of a real answer, so that a failed lookup looks to the caller like a user who
    // needs no reminder, and whatever waits for it goes on.
    const nothing = {
      messageSeenId: "",
      messageType: UserAlert.CompleteProfileAlert,
      messageData: {},
      showUserAlert: false,
    };
    return this.userMessages
      .getUserMessage(UserAlert.CompleteProfileAlert, "v2", false)
      .pipe(catchError(() => of(nothing)));
  }

  getUserNotices(): Observable<{ notices: UserNotice[] }> {
    const { productKey: app_productkey, productType: app_producttype } = this.product;
    return this.http.get<{ notices: UserNotice[] }>("ws/user/notices", {
      params: { version: 1, app_productkey, app_producttype },
    });
  }

  markUserNoticeAsSeen(noticeId: number): Observable<unknown> {
    const { productKey: app_productkey, productType: app_producttype } = this.product;
    return this.http.post("ws/user/notices/seen", { version: 1, app_productkey, app_producttype, notice_id: noticeId });
  }

  getGroupConfigFromRoute(route: Route): GroupConfig {
    const query = queryOf(route);
    // The settings are spread last, so a group among them would replace the one read here. Without
    // the parameter the group is an empty text, not undefined.
    return { group: query["group"] ?? "", ...getGroupSettings(query) };
  }

  getPlatformConfigFromRoute(route: Route): PlatformLoginConfig | undefined {
    const query = queryOf(route);
    // Only the exact text "1" counts. The undefined for every other route lets callers tell an
    // ordinary visit from one that came from Zendesk.
    if (query["zendesk_signin"] !== "1") return undefined;
    return {
      platform: LoginPlatform.Zendesk,
      returnTo: query["return_to"],
      brandId: query["brand_id"],
      localeId: query["locale_id"],
      timestamp: query["timestamp"],
    };
  }

  /** The first team that shuts the user out, with the reason. */
  getProfileRestrictions(profile: Pick<UserProfile, "organizations">): ProfileRestrictions {
    // One object is refilled for each team. If no team shuts the user out, it ends with the name
    // of the last team and both flags false, so callers must go by the flags and not by the name.
    const result: ProfileRestrictions = { organizationName: "", email: false, ip: false };
    for (const team of profile.organizations ?? []) {
      result.organizationName = team.name;
      // A restriction counts only in a team where the user is subscribed. With a free team A and a
      // subscribed team B whose IP restriction the user doesn't meet, the loop stops at B with ip
      // true.
      const isSubscribed = team.user_is_subscribed === true;
      result.email = isSubscribed && !!team.email_domain_restriction && !team.user_has_email_domain_access;
      result.ip = isSubscribed && !!team.ip_address_restriction && !team.user_has_domain_access;
      if (result.email || result.ip) break;
    }
    return result;
  }
}

function queryOf(route: Route): Record<string, string | undefined> {
  // Only an ActivatedRoute has a snapshot, so the test tells the two kinds apart. The parameters
  // are those of this moment; a later navigation isn't followed.
  return ("snapshot" in route ? route.snapshot : route).queryParams;
}
