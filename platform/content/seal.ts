import { existsSync, readFileSync, readdirSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";

interface Seal {
  version: string;
  /** The made files with their sizes. */
  files: Record<string, number>;
}

const sealOf = (folder: string): string => join(folder, "version.json");

/** Whether the folder still holds everything that this version of the maker wrote. */
export function isSealed(folder: string, version: string): boolean {
  if (!existsSync(sealOf(folder))) return false;
  try {
    const seal = JSON.parse(readFileSync(sealOf(folder), "utf8")) as Seal;
    const isThere = ([file, size]: [string, number]): boolean =>
      statSync(join(folder, file), { throwIfNoEntry: false })?.size === size;
    return seal.version === version && Object.entries(seal.files).every(isThere);
  } catch {
    return false;
  }
}

export function breakSeal(folder: string): void {
  rmSync(sealOf(folder), { force: true });
}

/** Remembers the files written since `start`; what people added earlier is theirs to change. */
export function seal(folder: string, version: string, start: number): void {
  const files: Record<string, number> = {};
  // Another start may have made the same content meanwhile. Its seal is no part of it.
  breakSeal(folder);
  for (const file of readdirSync(folder, { recursive: true, encoding: "utf8" })) {
    const found = statSync(join(folder, file));
    // File systems may keep whole seconds only.
    if (found.isFile() && found.mtimeMs >= start - 1000) files[file] = found.size;
  }
  writeFileSync(sealOf(folder), JSON.stringify({ version, files } satisfies Seal));
}
