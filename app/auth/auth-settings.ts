import { environment } from "@app/core/environment/environment";
import { Deploy } from "@app/core/environment/deploy";

declare const KV_SETTINGS: { exemptEmailDomains?: string[]; googleSignInHosts?: string[] } | undefined;
const settings = typeof KV_SETTINGS === "undefined" ? undefined : KV_SETTINGS;

/** Users with an address on these domains sign in and up without the check by reCAPTCHA. */
export const exemptEmailDomains: string[] =
  environment.deploy === Deploy.Local ? ["example.org"] : (settings?.exemptEmailDomains ?? []);

/** Actions that skip reCAPTCHA in local builds, which have no keys for it. */
export const exemptActions = new Set(environment.deploy === Deploy.Local ? ["invites"] : []);

/** Hosts that are registered for signing in with Google. */
export const googleSignInHosts = new Set(settings?.googleSignInHosts);

/** Search engine hosts. Visitors whom they refer see the sign-up overlay on phones. */
export const searchEngineHosts = new Set([
  "www.google.com",
  "www.bing.com",
  "search.yahoo.com",
  "duckduckgo.com",
  "www.baidu.com",
]);
