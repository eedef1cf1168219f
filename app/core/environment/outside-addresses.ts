/**
 * Addresses of outside pages. Like the environment record they belong to one installation: the build takes them
 * from the member `addresses` of its settings, and a link without an address doesn't show or finds another way.
 */
export interface OutsideAddresses {
  /** Site with the contact form, for staging and production. */
  contactSite: string;
  /** The same for local and test deployments. */
  contactSiteDevelopment: string;
  /** Help article on video files. */
  videoHelp: string;
  helpCenter: string;
  /** The maker's public site, to which the logos lead. */
  webSite: string;
  /** What the product is, for people without an account. */
  productPage: string;
  /** Help article on browsers without WebGL. */
  webGlHelp: string;
  termsOfService: string;
  privacyPolicy: string;
  /** Host of the help desk's account, and the script of its widget. */
  helpDeskAccount: string;
  helpDeskScript: string;
  /** Support pages and address of the partners whose teams sign in through their own account. */
  partnerSupport: string;
  partnerSupportEmail: string;
  deviceSupport: string;
  /** The page-analytics script, and the domain that it reports. */
  pageAnalyticsScript: string;
  pageAnalyticsDomain: string;
}

declare const KV_SETTINGS: { addresses?: Partial<OutsideAddresses> } | undefined;

export const outsideAddresses: OutsideAddresses = {
  contactSite: "",
  contactSiteDevelopment: "",
  videoHelp: "",
  helpCenter: "",
  webSite: "https://www.example.org/",
  productPage: "",
  webGlHelp: "",
  termsOfService: "",
  privacyPolicy: "",
  helpDeskAccount: "",
  helpDeskScript: "",
  partnerSupport: "",
  partnerSupportEmail: "",
  deviceSupport: "",
  pageAnalyticsScript: "",
  pageAnalyticsDomain: "",
  ...(typeof KV_SETTINGS === "undefined" ? {} : KV_SETTINGS?.addresses),
};
