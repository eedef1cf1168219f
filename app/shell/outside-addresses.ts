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
}

declare const KV_SETTINGS: { addresses?: Partial<OutsideAddresses> } | undefined;

export const outsideAddresses: OutsideAddresses = {
  contactSite: "",
  contactSiteDevelopment: "",
  videoHelp: "",
  ...(typeof KV_SETTINGS === "undefined" ? {} : KV_SETTINGS?.addresses),
};
