import { Application } from "./application";
import { Deploy } from "./deploy";
import { ExportType, Platform, type Environment } from "./environment.types";

export { AccountTier, ExportType, Platform, type Environment } from "./environment.types";

/**
 * Values that belong to one installation of the service. The build puts them in from the variables that the README
 * lists; an empty identifier switches off what it belongs to.
 */
declare const KV_SETTINGS: Partial<Environment> | undefined;
const settings: Partial<Environment> = typeof KV_SETTINGS === "undefined" ? {} : (KV_SETTINGS ?? {});

export const environment: Environment = {
  production: true,
  assetDomain: "",
  supportEmail: "",
  productKey: "",
  googleAuthKey: "",
  googleAnalyticsId: "",
  linkedinId: "",
  recaptchaV3Key: "",
  recaptchaV2Key: "",
  application: Application.Studio,
  deploy: Deploy.Production,
  platform: Platform.Web,
  exportType: ExportType.Bookmark,
  offline: false,
  native: true,
  minPasswordLength: 8,
  posthogKey: "",
  posthogHost: "",
  analyticsEnabled: true,
  ...settings,
};
