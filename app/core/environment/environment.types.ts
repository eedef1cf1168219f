import type { Application } from "./application";
import type { Deploy } from "./deploy";

declare global {
  interface Window {
    /** Set in the phone app, where models and pictures are local files. */
    localBaseDirectory?: string;
  }
}

/** Client platform of a build. */
export enum Platform {
  Web = "web",
  SDK = "sdk",
}

/** Kind of story that a build saves; a story id that holds "/" names a module, any other a bookmark. */
export enum ExportType {
  Module = "module",
  Bookmark = "bookmark",
}

/** Tier of the signed-in person's account. */
export enum AccountTier {
  Free = "free",
  Premium = "premium",
  Team = "team",
}

/** The build's configuration. One record per build, replaced as a whole; nothing changes it at run time. */
export interface Environment {
  production: boolean;
  /** Host of the asset service. */
  assetDomain: string;
  supportEmail: string;
  /** Key of this product on the web service. */
  productKey: string;
  googleAuthKey: string;
  googleAnalyticsId: string;
  linkedinId: string;
  recaptchaV3Key: string;
  recaptchaV2Key: string;
  application: Application;
  deploy: Deploy;
  platform: Platform;
  exportType: ExportType;
  /** Assets and stories come from local files. */
  offline: boolean;
  /** The build runs inside the web view of the phone app. */
  native: boolean;
  minPasswordLength: number;
  posthogKey: string;
  posthogHost: string;
  analyticsEnabled: boolean;
}
