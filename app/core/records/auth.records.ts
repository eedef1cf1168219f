import type { Organization, UserRole } from "./team.records";

export enum ProductType {
  Web = "web",
  Android = "mobile_android",
  iOS = "mobile_ios",
}

/** Kind of a session: a person, or a whole team at once. */
export enum SessionType {
  User = "user",
  Organization = "organization",
}

/** Messages that the web service keeps for a person until they were seen. */
export enum UserAlert {
  DomainAlert = "join_group_through_domain_alert",
  WelcomeTour = "welcome_tour_alert",
  CompleteProfileAlert = "complete_profile_alert",
}

export type LoginType = "kestrovane" | "google" | "group";

export interface LoggedInState {
  signed_in: boolean;
  session_type?: SessionType;
  /** The service refused a request, or gave no answer, and hasn't said yet whether there is a session. */
  isDoubtful?: boolean;
}

/** What the complete-profile message tells. */
export interface UserMessage {
  is_new_user?: boolean;
  is_team_user?: boolean;
}

export interface UserProfile {
  id: number;
  eid: string;
  email: string;
  first_name?: string;
  last_name?: string;
  organizations?: Organization[];
  /** One-key records. */
  account_settings?: Record<string, unknown>[];
  account_verification?: { verification_required: boolean; verification_jwt: string };
  premium_account?: boolean;
  premium_account_type?: string;
  is_third_party?: boolean;
  third_party_provider_name?: string;
  developer_account?: boolean;
  developer_account_active?: boolean;
  developer_account_verified?: boolean;
  developer_has_apps?: boolean;
  /** Opaque; lets the developer site sign the user in. */
  developer_portal_signin_credentials?: string;
  developer_portal_signin_url?: string;
  city?: string;
  state?: string;
  country?: string;
}

/** The profile of a team that signed in as a whole. */
export interface GroupUserProfile {
  organizations?: Organization[];
  session_source?: string;
  session_source_id?: string;
}

export interface ProfileCheck {
  isUser: boolean;
  email: string;
  firstName: string;
  lastName: string;
  name: string;
  isDeveloper: boolean;
  isDeveloperActive: boolean;
  isDeveloperVerified: boolean;
  isThirdParty: boolean;
  thirdPartyProvider: string;
  isTeamMember: boolean;
}

export interface EnvironmentSettings {
  google: string;
}

/** The answer to a sign-in or sign-up, every member optional. */
export interface SignInReply {
  authentication_type?: string;
  redirect_url?: string;
  jwt_payload?: string;
  user_email?: string;
  verification_required?: boolean;
  verification_jwt?: string;
}

export interface VerificationCodeResponse {
  verification_code_email_sent?: boolean;
}

export type VerificationConfirmResponse = unknown;

export interface SiteVerifyResponse {
  success?: boolean;
  action?: string;
  score?: number;
}

export interface RecaptchaVerdict {
  isHuman: boolean;
  /** The answer that decided; absent when the address needs no check. */
  verification?: SiteVerifyResponse;
}

export interface ProfileRestrictions {
  organizationName: string;
  email: boolean;
  ip: boolean;
}

export interface DeveloperApp {
  id: number;
  app_name?: string;
  app_apikey?: string;
  app_platform?: { type: string; display_name?: string }[];
  app_domains?: { value: string }[];
  timestamp?: string;
}

/** Kinds of a developer app's platforms. */
export enum AppPlatformType {
  Web = "web",
  Mobile = "mobile",
}

export interface UserNotice {
  notice_id: number;
  notice_type?: string;
  notice_created_date?: string;
  notice_details?: Record<string, unknown>;
}

export interface GooglePromptResult {
  dismissedReason?: string;
  momentType?: string;
  notDisplayedReason?: string;
  skippedReason?: string;
}

export interface GroupConfig {
  group: string;
  groupCode: string;
  groupCodeMode: 0 | 1;
  groupInviteMode: 0 | 1;
  groupInviteKey: string;
  groupQuenMode: 0 | 1;
  groupQuenOsptok: string;
}

export enum LoginPlatform {
  Zendesk = "zendesk",
}

/** A sign-in that the help centre asked for. */
export interface PlatformLoginConfig {
  platform: LoginPlatform;
  returnTo?: string;
  brandId?: string;
  localeId?: string;
  timestamp?: string;
}

export type { UserRole };
