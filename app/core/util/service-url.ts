/** Requests under these paths act for the signed-in user. */
const SERVICE_PATH = /^\/+(?:ws|search|cdb)(?:\/|$)/i;
/** Plain media paths, which lists hold by the thousand, need no parsing. */
const PLAIN_MEDIA_PATH = /^\/(?:thumbs|umedia|media|content)\/[\w/-]+(?:\.\w+)*$/;

/** Whether loading the URL could call our web service with the reader's session, as "/ws/user/sign/out" would. */
export function isServiceUrl(url: string): boolean {
  if (PLAIN_MEDIA_PATH.test(url)) return false;
  try {
    const { origin, pathname } = new URL(url, document.baseURI);
    if (origin !== location.origin) return false;
    const path = decodeURIComponent(pathname).replaceAll("\\", "/");
    return path.split("/").includes("..") || SERVICE_PATH.test(path);
  } catch {
    // Undecodable paths reach the server as they are.
    return /^\W*(?:ws|search|cdb)\b|\/(?:ws|search|cdb)\//i.test(url);
  }
}
