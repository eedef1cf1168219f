import { InjectionToken, inject } from "@angular/core";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";

/** The origin under which the public reaches the platform, whatever the deployment. */
export const PUBLIC_ORIGIN = new InjectionToken<string>("PUBLIC_ORIGIN", {
  providedIn: "root",
  factory: () => outsideAddresses.publicOrigin.replace(/\/$/, "") || location.origin,
});

/** The application's address without a slash at its end. */
export const APP_BASE_URL = new InjectionToken<string>("APP_BASE_URL", {
  providedIn: "root",
  factory: () => (environment.deploy === Deploy.Production ? inject(PUBLIC_ORIGIN) : location.origin),
});

/** The page that shows widgets. */
export const VIEWER_BASE_URL = new InjectionToken<string>("VIEWER_BASE_URL", {
  providedIn: "root",
  factory: () =>
    (environment.deploy === Deploy.Local && outsideAddresses.localViewer) || `${inject(APP_BASE_URL)}/viewer`,
});
