import { Application } from "./application";
import { Deploy } from "./deploy";
import { ExportType, Platform, type Environment } from "./environment.types";

export { AccountTier, ExportType, Platform, type Environment } from "./environment.types";

/** A page may set this before the start, to try the offline or the phone app's build without building it. */
declare const KV_SETTINGS: Partial<Environment> | undefined;

/** The build that `npm start` serves: everything comes from the local platform on the page's own host. */
export const environment: Environment = {
  production: true,
  assetDomain: globalThis.location?.host ?? "127.0.0.1:4300",
  supportEmail: "support@example.org",
  productKey: "kv_localbuild0",
  googleAuthKey: "",
  googleAnalyticsId: "",
  linkedinId: "",
  recaptchaV3Key: "",
  recaptchaV2Key: "",
  application: Application.Studio,
  deploy: Deploy.Local,
  platform: Platform.Web,
  exportType: ExportType.Bookmark,
  offline: false,
  native: false,
  minPasswordLength: 8,
  posthogKey: "",
  posthogHost: "",
  analyticsEnabled: false,
  ...(typeof KV_SETTINGS === "undefined" ? {} : KV_SETTINGS),
};
