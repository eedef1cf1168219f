/** Characters that a path may hold as they are, although `encodeURIComponent` writes them as escapes. */
const PLAIN = /%(?:24|26|2B|2C|3A|3B|3D|40)/g;

function encodeSegment(segment: string): string {
  return encodeURIComponent(segment).replace(PLAIN, decodeURIComponent);
}

/**
 * An id as part of a request's path. Ids come from page addresses and from documents of other people: one with
 * ".." or "?" would aim the signed-in browser at another address, so such ids are refused.
 */
export function encodePath(path: string): string {
  const segments = path.split("/");
  if (segments.some((segment) => !segment || segment === "." || segment === ".." || segment.includes("\\"))) {
    throw new Error(`"${path}" is no id that can be asked for: expected names joined by "/".`);
  }
  return segments.map(encodeSegment).join("/");
}
