import { ExternalAccountProvider, type Organization } from "../records/team.records";
import type { GroupUserProfile } from "../records/auth.records";
import { outsideAddresses } from "./outside-addresses";
import type { Profile } from "../records/profile";

/** What the links read of a person's profile. */
export interface SupportedProfile {
  organizations?: Pick<Organization, "external_account">[];
}

type MaybeProfile = SupportedProfile | null | undefined;

export const externalProviderNames: Record<ExternalAccountProvider, string> = {
  [ExternalAccountProvider.VastrenQuolm]: "Vastren Quolm",
  [ExternalAccountProvider.Tovrel]: "Tovrel",
};

export const externalSupportUrls: Partial<Record<ExternalAccountProvider, string>> = {
  [ExternalAccountProvider.VastrenQuolm]: outsideAddresses.partnerSupport,
  [ExternalAccountProvider.Tovrel]: outsideAddresses.deviceSupport,
};

export const externalSupportEmails: Partial<Record<ExternalAccountProvider, string>> = {
  [ExternalAccountProvider.VastrenQuolm]: outsideAddresses.partnerSupportEmail,
};

const accountOf = (profile: MaybeProfile) => profile?.organizations?.[0]?.external_account;

/** The same for everybody. */
export const getHelpCenterUrl = (_profile?: MaybeProfile): string => outsideAddresses.helpCenter;

/** Where people of a partner's team find help; nothing for everybody else. */
export function getExternalSupportUrl(profile: MaybeProfile): string | undefined {
  const provider = accountOf(profile)?.external_account_provider;
  return (provider && externalSupportUrls[provider]) || undefined;
}

/** Whether our own support answers this person. */
export const isSupportEnabled = (profile: MaybeProfile): boolean =>
  !!profile && accountOf(profile)?.is_external_account !== true;

type AnyProfile = Profile<unknown> | null | undefined;

/** The query with the partner platform's session token, so that it survives signing in or up; else empty. */
function getSessionQuery(profile: AnyProfile): string {
  if (profile?.type !== "organization") return "";
  const { session_source, session_source_id } = profile.data as GroupUserProfile;
  return session_source === "quen_osptok" ? `${new URLSearchParams({ osptok: session_source_id ?? "" })}` : "";
}

export const getLoginUrl = (profile: AnyProfile): string => `/login?${getSessionQuery(profile)}`;
export const getSignUpUrl = (profile: AnyProfile): string => `/login/create?${getSessionQuery(profile)}`;

export function buildMailtoLink(address: string, subject = "", body = ""): string {
  return `mailto:${address}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
