import { VondSearchConfig } from "@app/bookmarks/search/search.records";

/** Where the partner edition starts to browse. */
export const DEFAULT_FOLDERS = { primary: "production", secondary: "maleAdult" };

/** The search that a typed path "primary/secondary/name" stands for; none without a folder, or if it can't be decoded. */
export function parseModulePath(typed: string): VondSearchConfig | undefined {
  let path: string;
  try {
    path = decodeURIComponent(typed);
  } catch {
    return undefined;
  }
  const folders = [...path.matchAll(/([\w\s-]*)\//g)].map(([, folder]) => folder);
  if (!folders.length) return undefined;
  return new VondSearchConfig(folders[0], folders[1], path.slice(path.lastIndexOf("/") + 1));
}
