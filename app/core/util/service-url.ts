/** Requests under these paths act for the signed-in user. */
const SERVICE_PATH = /^\/(?:\.?\/)*(?:ws|search|cdb|tr|zendesk)(?:\/|$)/i;
/** Plain media paths, which lists hold by the thousand, need no parsing. */
const PLAIN_MEDIA_PATH = /^\/(?:thumbs|umedia|media|content)\/[\w/-]+(?:\.\w+)*$/;

export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text, document.baseURI);
  } catch {
    return undefined;
  }
}

/** Whether the host is the user's own machine. */
export function isLoopbackHost(hostname: string): boolean {
  return /^(localhost|127(\.\d+){3}|\[::1\])$/.test(hostname);
}

/** Whether loading the URL could call our web service with the user's session, as "/ws/user/sign/out" would. */
export function isServiceUrl(text: string): boolean {
  if (PLAIN_MEDIA_PATH.test(text)) return false;
  const url = parseUrl(text);
  // Cookies ignore the port, and an https: page loads http: images of its own host over https:.
  if (url?.hostname !== location.hostname) return false;
  // The server decodes a path before it chooses the handler.
  const path = url.pathname
    .replace(/%([\da-f]{2})/gi, (_, hex: string) => String.fromCharCode(parseInt(hex, 16)))
    .replaceAll("\\", "/");
  return path.split("/").includes("..") || SERVICE_PATH.test(path);
}
