import { environment } from "@app/core/environment/environment";
import { Deploy } from "@app/core/environment/deploy";

declare const KV_SETTINGS: { exemptEmailDomains?: string[]; googleSignInHosts?: string[] } | undefined;
const settings = typeof KV_SETTINGS === "undefined" ? undefined : KV_SETTINGS;

/** People with an address on these domains sign in and up without the check by reCAPTCHA. */
export const exemptEmailDomains: string[] =
  environment.deploy === Deploy.Local ? ["example.org"] : (settings?.exemptEmailDomains ?? []);

/** What signed-in people do without that check in a build that has no keys for it. */
export const exemptActions = new Set(environment.deploy === Deploy.Local ? ["invites"] : []);

/** Hosts that are registered for signing in with Google. */
export const googleSignInHosts = new Set(settings?.googleSignInHosts);

/** Web search pages: who comes from one of them to the sign-in page on a phone is offered an account first. */
export const searchEngineHosts = new Set([
  "www.google.com",
  "www.bing.com",
  "search.yahoo.com",
  "duckduckgo.com",
  "www.baidu.com",
]);
