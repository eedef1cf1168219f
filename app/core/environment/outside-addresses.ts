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
  /** Product pages that the explore page and the studio promote. */
  virtualRealityPage: string;
  visualizationServicesPage: string;
  /** Help article on browsers without WebGL. */
  webGlHelp: string;
  termsOfService: string;
  privacyPolicy: string;
  /** Help article on the personal information that is stored. */
  personalInformationHelp: string;
  /** The developer site, for staging and production. */
  developerSite: string;
  /** The same for local and test deployments. */
  developerSiteDevelopment: string;
  /** Help articles on registering an app, and on removing a developer from a team. */
  registerAppHelp: string;
  removeDeveloperHelp: string;
  statisticsHelp: string;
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
  /** Scheme and host of the viewer in which modules are checked before release. */
  qaViewer: string;
  /** Scheme and host of the content that the QA viewer reads. Default: the page's own. */
  qaContent: string;
  /** How the platform's content is made and reviewed. */
  contentStandards: string;
  /** Numbers of the help desk's sections on the studio and on quizzes. */
  studioHelpSection: string;
  quizHelpSection: string;
  /** Embeddable players of the studio's five tutorials, in the playlist's order. */
  studioTutorials: readonly string[];
  /** The platform's public origin, which production links and all social links name. Default: the page's own. */
  publicOrigin: string;
  /** The widget page of a local deployment. Default: "/viewer" on the page's own origin. */
  localViewer: string;
  /** Origins of the social networks' share pages. */
  facebook: string;
  linkedin: string;
  twitter: string;
  /** Help articles of the publish panel. */
  publishHelp: string;
  aspectRatioHelp: string;
  responsiveSizeHelp: string;
  assessmentHelp: string;
}

declare const KV_SETTINGS: { addresses?: Partial<OutsideAddresses> } | undefined;

export const outsideAddresses: OutsideAddresses = {
  contactSite: "",
  contactSiteDevelopment: "",
  videoHelp: "",
  helpCenter: "",
  webSite: "https://www.example.org/",
  productPage: "",
  virtualRealityPage: "",
  visualizationServicesPage: "",
  webGlHelp: "",
  termsOfService: "",
  privacyPolicy: "",
  personalInformationHelp: "",
  developerSite: "",
  developerSiteDevelopment: "https://developer.example.org",
  registerAppHelp: "",
  removeDeveloperHelp: "",
  statisticsHelp: "",
  helpDeskAccount: "",
  helpDeskScript: "",
  partnerSupport: "",
  partnerSupportEmail: "",
  deviceSupport: "",
  pageAnalyticsScript: "",
  pageAnalyticsDomain: "",
  qaViewer: "",
  qaContent: "",
  contentStandards: "",
  studioHelpSection: "",
  quizHelpSection: "",
  studioTutorials: [],
  publicOrigin: "",
  localViewer: "",
  facebook: "https://www.facebook.com",
  linkedin: "https://www.linkedin.com",
  twitter: "https://twitter.com",
  publishHelp: "",
  aspectRatioHelp: "",
  responsiveSizeHelp: "",
  assessmentHelp: "",
  ...(typeof KV_SETTINGS === "undefined" ? {} : KV_SETTINGS?.addresses),
};
