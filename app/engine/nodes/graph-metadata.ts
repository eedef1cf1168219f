/** Latin names of anatomy, loaded once per run. */
export interface GraphMetadata {
  /** display name or object id → Latin name */
  titlesToLatin: ReadonlyMap<string, string>;
}

/** Latin name → display names and object ids. */
export type LatinIndex = Record<string, string[]>;

/** Where a display name has several Latin ones, the last of the file counts. */
export function invertLatinIndex(index: LatinIndex): GraphMetadata {
  const titlesToLatin = new Map<string, string>();
  for (const [latin, titles] of Object.entries(index)) for (const title of titles) titlesToLatin.set(title, latin);
  return { titlesToLatin };
}
