import { environment } from "@app/shell/environment";
import { Deploy } from "@app/viewer/page/deploy";

/** People with an address on these domains sign in and up without the check by reCAPTCHA. */
export const exemptEmailDomains: string[] = environment.deploy === Deploy.Local ? ["example.org"] : [];

/** Hosts that are registered for signing in with Google. */
export const googleSignInHosts = new Set<string>([]);
