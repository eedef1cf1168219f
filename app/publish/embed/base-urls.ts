import { InjectionToken } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { Deploy } from "@app/core/environment/deploy";

/** The platform's public address; a build for another host names its own. */
const PUBLIC_ORIGIN = "";

/** The application's address without a slash at its end. */
export const APP_BASE_URL = new InjectionToken<string>("APP_BASE_URL", {
  providedIn: "root",
  factory: () => (environment.deploy === Deploy.Production && PUBLIC_ORIGIN) || location.origin,
});

/** Where widgets are shown; a local build has the application's own viewer. */
export const VIEWER_BASE_URL = new InjectionToken<string>("VIEWER_BASE_URL", {
  providedIn: "root",
  factory: () => `${location.origin}${environment.deploy === Deploy.Local ? "/view" : "/viewer"}`,
});
