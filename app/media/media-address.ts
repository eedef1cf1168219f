/** What the web service does for a signed-in person happens under these paths. */
const SERVICE_PATH = /^\/+(?:ws|search|cdb)(?:\/|$)/i;
const PROTOCOLS = new Set(["http:", "https:", "blob:", "data:"]);

/**
 * The address of a picture, sound or film from a stored document; the empty text for one that would make the signed-in
 * browser ask the web service for something else, such as the address that signs out.
 */
export function toMediaAddress(address: string | null | undefined): string {
  if (!address) return "";
  try {
    const { protocol, origin, pathname } = new URL(address, document.baseURI);
    if (!PROTOCOLS.has(protocol) && protocol !== location.protocol) return "";
    const path = decodeURIComponent(pathname).replaceAll("\\", "/");
    const isSafe = !path.split("/").includes("..") && !SERVICE_PATH.test(path);
    return origin !== location.origin || isSafe ? address : "";
  } catch {
    return "";
  }
}
