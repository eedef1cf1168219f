import { isServiceUrl } from "@app/core/util/service-url";

const PROTOCOLS = new Set(["http:", "https:", "blob:", "data:"]);

/**
 * The URL of an image, sound or video from a stored document; the empty text for one that would make the signed-in
 * browser ask the web service for something else, such as the sign-out URL.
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
