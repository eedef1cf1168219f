import { isServiceUrl } from "@app/core/util/service-url";

const PROTOCOLS = new Set(["http:", "https:", "blob:", "data:"]);

/**
 * Returns the URL of an image, audio file or video from a stored document. A URL that would send another request to the
 * web service, such as the sign-out URL, gives an empty string.
 */
export function toMediaAddress(address: string | null | undefined): string {
  if (!address) return "";
  try {
    const { protocol } = new URL(address, document.baseURI);
    if (!PROTOCOLS.has(protocol) && protocol !== location.protocol) return "";
    return isServiceUrl(address) ? "" : address;
  } catch {
    return "";
  }
}
