/** Joins parts of a URL with single slashes; empty parts are skipped, and an empty base gives a leading one. */
export function joinPath(base: string, ...parts: string[]): string {
  return parts.reduce((path, part) => {
    const rest = part.startsWith("/") ? part.slice(1) : part;
    return part === "" ? path : `${path}${path.endsWith("/") ? "" : "/"}${rest}`;
  }, base);
}

export function hasFileExtension(name: string): boolean {
  return /\.\w+$/.test(name);
}

/**
 * Ids come from models that anyone may have saved, and become parts of URLs: one that could lead elsewhere is
 * refused. All others are sent as they are.
 */
export function checkAssetId(id: string): string {
  if (!/[?#\\%]/.test(id) && !id.split("/").some((part) => part === "." || part === "..")) return id;
  throw new Error(`Asset id "${id}" can't be used: it holds "..", "?", "#", "%" or a backslash.`);
}

const SERVICE_PATHS = ["ws", "search", "cdb", "tr", "zendesk"];

/**
 * The URL path of a file that a model names, with each name encoded. Fails for one that leaves its folder or leads to
 * the web service or another host.
 */
export function toSourcePath(path: string): string {
  const names = path.split("/").filter((name) => name !== ".");
  if (
    names.includes("..") ||
    path.startsWith("//") ||
    SERVICE_PATHS.includes(names.find(Boolean)?.toLowerCase() ?? "")
  ) {
    throw new Error(`"${path}" can't be used as a file: it leads to another folder or service.`);
  }
  return names.map((name) => name.replace(/[%?#\\\s]/g, encodeURIComponent)).join("/");
}

/** Where an offline build keeps a single asset. */
export function assetFilePath(baseUrl: string, id: string): string {
  return joinPath(baseUrl, "assets", `${checkAssetId(id).replaceAll(":", ";").replaceAll("|", "/")}.kva`);
}
