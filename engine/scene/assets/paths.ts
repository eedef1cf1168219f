/** Joins parts of an address with single slashes; empty parts are skipped, and an empty base gives a leading one. */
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
 * Ids come from models that anyone may have saved, and become parts of addresses: one that could lead elsewhere is
 * refused. All others are sent as they are.
 */
export function checkAssetId(id: string): string {
  if (!/[?#\\%]/.test(id) && !id.split("/").some((part) => part === "." || part === "..")) return id;
  throw new Error(`Asset id "${id}" can't be used: it holds "..", "?", "#", "%" or a backslash.`);
}

const SERVICE_PATHS = ["ws", "search", "cdb"];

/** The same for a file that a model names by its path: it must not reach the web service either. */
export function checkSource(path: string): string {
  const [first, second] = checkAssetId(path).split("/");
  if (!SERVICE_PATHS.includes(first || second) && !path.startsWith("//")) return path;
  throw new Error(`"${path}" can't be used as a file: it leads to another service.`);
}

/** Where an offline build keeps a single asset. */
export function assetFilePath(baseUrl: string, id: string): string {
  return joinPath(baseUrl, "assets", `${checkAssetId(id).replaceAll(":", ";").replaceAll("|", "/")}.kva`);
}
