interface LinkBlock {
  type?: string;
  action?: string;
  url?: string;
}

/** The URL with the parameters that have a name and a value in its fragment. */
export function buildHashUrl(
  url: string,
  params: Record<string, string | number | boolean | null | undefined>,
): string {
  const pairs = Object.entries(params)
    .filter(([name, value]) => name && value)
    // Encoded one by one: a title such as "Heart & Lungs" must not end its parameter.
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`);
  return `${url}#${pairs.join("&")}`;
}

/** Addresses of the AR models among a chapter's call-to-action blocks, in block order. */
export function getArLinks(contentBlocks: readonly LinkBlock[]): string[] {
  return contentBlocks
    .filter(({ type, action, url }) => type === "cta" && action === "ar-link" && url?.endsWith(".usdz"))
    .map(({ url }) => url as string)
    .filter((url) => toSafeUrl(url) !== "");
}

const SAFE_URL = /^(?:https?:|[^a-z]|[a-z+.-]+(?:[^a-z+.\-:]|$))/i;
// Browsers drop these characters from a URL before they read its scheme.
const IGNORED_IN_URL = /[\u0000-\u0020\u007f-\u00a0\u00ad\u200b-\u200f\u2028-\u202f\u205f-\u2064\ufeff]/g;

/** As `toSafeUrl`, but also allows "mailto:" URLs. */
export function toSafeUrlOrMail(url: string | null | undefined): string {
  return /^mailto:[^\s"'<>]+$/i.test(url ?? "") ? url! : toSafeUrl(url);
}

/** Returns an http(s) or relative URL; an empty string for any other scheme. */
export function toSafeUrl(url: string | null | undefined): string {
  const text = (url ?? "").trim();
  if (!SAFE_URL.test(text.replace(IGNORED_IN_URL, ""))) return "";
  // A space inside the URL belongs to a file name or a query value.
  return text.replaceAll(" ", "%20").replace(IGNORED_IN_URL, "");
}
