import { isServiceUrl } from "@app/core/util/service-url";

const PROTOCOLS = new Set(["http:", "https:", "blob:", "data:"]);

/**
 * The address of a picture, sound or film from a stored document; the empty text for one that would make the signed-in
 * browser ask the web service for something else, such as the address that signs out.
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
