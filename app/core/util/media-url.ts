const mediaPrefixes = ["/thumbs/", "/media/", "/umedia/"];

/** Puts the base in front of a path to media; other paths stay as they are. */
export function withMediaBaseUrl(base: string | null | undefined, path: string): string {
  const root = (base ?? "").replace(/\/$/, "");
  return mediaPrefixes.reduce((url, prefix) => (url.startsWith(prefix) ? root + url : url), path);
}
