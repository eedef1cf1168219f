/*
 * Describes the auth part of the NGXS store and derives from it what the application asks about
 * the session. A session can belong to a person, with `userProfile`, or to a group, with
 * `groupUserProfile`; selectors that consider both let the person win. Selectors on `AUTH` receive
 * the whole slice, while those built on other selectors receive the results of these and are
 * computed again when the results change. None of them changes the state.
 */
import { defaultUserRole, groupSessionRole } from "@app/teams/roles";
import { RoleName, TeamPermission, type UserRole } from "@app/core/records/team.records";
import { AccountTier } from "@app/core/environment/environment";
import { type Locale, defaultLocale } from "@app/core/text/locales";
import { type Profile, createProfile } from "@app/core/records/profile";
import { Selector, StateToken } from "@ngxs/store";
import {
  type DeveloperApp,
  type EnvironmentSettings,
  type GooglePromptResult,
  type GroupUserProfile,
  type LoggedInState,
  type ProfileCheck,
  SessionType,
  type UserNotice,
  type UserProfile,
} from "@app/core/records/auth.records";
import { hasPermission } from "./permissions";

export interface AuthStateModel {
  loading: boolean;
  requestingCode: boolean;
  /**
   * One field for all of these activities, so two of them cannot show as running at once.
   * `profileIs` sets it and brings it back to "ready".
   */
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
  /**
   * An id instead of the app itself, so the selection follows the records in `userApps` when the
   * list is replaced.
   */
  selectedAppId?: number;
  userNotices?: UserNotice[];
}

/**
 * The name is also the key of the slice in the whole state. `getUserApps` reads `state.auth`
 * directly and has to change along with it.
 */
export const AUTH = new StateToken<AuthStateModel>("auth");

/** The selectors of `AuthState`, which inherits them. */
export class AuthSelectors {
  @Selector([AUTH])
  static getLoggedIn(state: AuthStateModel): boolean {
    // The strict comparison turns a missing `signed_in` into false.
    return state.loggedIn.signed_in === true;
  }

  /** Who is signed in: a person, or the team of a class that signed in as a whole. */
  @Selector([AUTH])
  static getAccountId({ userProfile, groupUserProfile }: AuthStateModel): string | undefined {
    return (userProfile ?? groupUserProfile?.organizations?.[0])?.eid;
  }

  @Selector([AUTH])
  static getLoggedInState(state: AuthStateModel): LoggedInState {
    return state.loggedIn;
  }

  @Selector([AUTH])
  static getUserSessionType(state: AuthStateModel): SessionType | undefined {
    return state.loggedIn.session_type;
  }

  @Selector([AUTH])
  static getEnvironmentSettings(state: AuthStateModel): EnvironmentSettings | undefined {
    return state.environmentSettings;
  }

  @Selector([AUTH])
  static getUserProfile(state: AuthStateModel): UserProfile | null | undefined {
    return state.userProfile;
  }

  @Selector([AUTH])
  static getGroupUserProfile(state: AuthStateModel): GroupUserProfile | null | undefined {
    return state.groupUserProfile;
  }

  @Selector([AuthSelectors.getUserProfile, AuthSelectors.getGroupUserProfile])
  static getProfile(
    user: UserProfile | null | undefined,
    group: GroupUserProfile | null | undefined,
  ): Profile<UserProfile | GroupUserProfile> | undefined {
    // The session type goes in with the profile, so users of the result can tell a person from a
    // group.
    if (user) return createProfile(SessionType.User, user);
    return group ? createProfile(SessionType.Organization, group) : undefined;
  }

  @Selector([AUTH])
  static getUserRole(state: AuthStateModel): UserRole | undefined {
    // A person gets the role in the first organization, or the default role without one. A group
    // session has a fixed role, and without either profile there is no role.
    if (state.userProfile) return state.userProfile.organizations?.[0]?.user_role ?? defaultUserRole;
    return state.groupUserProfile ? groupSessionRole : undefined;
  }

  @Selector([AUTH])
  static getUserRoles(state: AuthStateModel): UserRole[] {
    return state.userRoles;
  }

  @Selector([AUTH])
  static getSystemDefaultRole(state: AuthStateModel): UserRole {
    // Prefers the loaded record of the default role, and falls back to the built-in one while the
    // roles are not loaded or lack it.
    return state.userRoles.find((role) => role.role_name === defaultUserRole.role_name) ?? defaultUserRole;
  }

  @Selector([AUTH])
  static getUserType({ userProfile }: AuthStateModel): AccountTier {
    // The account type counts just for premium accounts: "group" without `premium_account` is
    // still Free. With it, "group" gives Team and other values give Premium.
    if (!userProfile?.premium_account) return AccountTier.Free;
    return userProfile.premium_account_type === "group" ? AccountTier.Team : AccountTier.Premium;
  }

  @Selector([AUTH])
  static canInviteUsers(state: AuthStateModel): boolean {
    // The default role of a user without a team has the permission too, but there is nothing to invite to.
    const hasTeam = !!state.userProfile?.organizations?.length;
    return hasTeam && hasPermission(AuthSelectors.getUserRole(state), TeamPermission.InviteUsers);
  }

  @Selector([AuthSelectors.getUserProfile])
  static getUserAccountSettings(profile: UserProfile | null | undefined): Record<string, unknown>[] {
    return profile?.account_settings ?? [];
  }

  @Selector([AUTH])
  static getGooglePromptResult(state: AuthStateModel): GooglePromptResult | null {
    return state.googlePromptResult;
  }

  @Selector([AUTH])
  static getProfileCheck(state: AuthStateModel): ProfileCheck | null | undefined {
    return state.profileCheck;
  }

  @Selector([AUTH])
  static getLoading(state: AuthStateModel): boolean {
    return state.loading;
  }

  @Selector([AUTH])
  static getRequestingCode(state: AuthStateModel): boolean {
    return state.requestingCode;
  }

  @Selector([AUTH])
  static getVerifyingProfile(state: AuthStateModel): boolean {
    return state.profileStatus === "verifying";
  }

  @Selector([AUTH])
  static getProfileUpdating(state: AuthStateModel): boolean {
    return state.profileStatus === "updating";
  }

  @Selector([AUTH])
  static getProfileDeleting(state: AuthStateModel): boolean {
    return state.profileStatus === "deleting";
  }

  @Selector([AUTH])
  static getUserLocale(state: AuthStateModel): Locale | null {
    return state.userLocale;
  }

  @Selector([AUTH])
  static getUserLanguage(state: AuthStateModel): string {
    return (state.userLocale ?? defaultLocale).lang;
  }

  /**
   * Depends on the list alone, so other changes in the slice do not compute it again and the
   * substitute empty array stays the same object. The `?.` covers a state that has no auth slice
   * yet.
   */
  @Selector([(state: { auth: AuthStateModel }) => state.auth?.userApps])
  static getUserApps(apps: DeveloperApp[] | undefined): DeveloperApp[] {
    return apps ?? [];
  }

  @Selector([AUTH])
  static getUserAppsLoaded(state: AuthStateModel): boolean {
    // An empty array is truthy, so a user without apps counts as loaded; undefined does not.
    // `getUserApps` gives an empty list in both cases.
    return !!state.userApps;
  }

  @Selector([AUTH])
  static getSelectedUserApp(state: AuthStateModel): DeveloperApp | undefined {
    return state.userApps?.find((app) => app.id === state.selectedAppId);
  }

  @Selector([AUTH])
  static getUserFullName({ userProfile }: AuthStateModel): string | null {
    // Trimming removes the space that a missing part leaves: "Ada" without a last name gives
    // "Ada", not "Ada ". A profile without names gives an empty string, and null means no profile.
    return userProfile ? `${userProfile.first_name ?? ""} ${userProfile.last_name ?? ""}`.trim() : null;
  }

  @Selector([AUTH])
  static getUserEmail({ userProfile }: AuthStateModel): string | null {
    return userProfile ? userProfile.email : null;
  }

  @Selector([AUTH])
  static isPrivateUser({ userProfile }: AuthStateModel): boolean {
    // A person without an organization. With no profile loaded this is false, so false does not
    // prove that there is a team.
    return !!userProfile && !userProfile.organizations?.length;
  }

  @Selector([AUTH])
  static isAdmin(state: AuthStateModel): boolean {
    return AuthSelectors.getUserRole(state)?.role_name === RoleName.Admin;
  }

  @Selector([AUTH])
  static isDeveloperReferral(state: AuthStateModel): boolean {
    return state.developerReferral;
  }

  @Selector([AUTH])
  static hasActiveDeveloperAccount({ userProfile }: AuthStateModel): boolean {
    // Needs the account, at least one app, and either the active or the verified mark. A verified
    // account without apps gives false.
    return (
      !!userProfile?.developer_account &&
      (!!userProfile.developer_account_active || !!userProfile.developer_account_verified) &&
      !!userProfile.developer_has_apps
    );
  }

  @Selector([AUTH])
  static getUserNotices(state: AuthStateModel): UserNotice[] | undefined {
    return state.userNotices;
  }
}
