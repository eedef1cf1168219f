/** Latin names of anatomy, loaded once per run. */
export interface GraphMetadata {
  /** display name or object id → Latin name */
  titlesToLatin: ReadonlyMap<string, string>;
}
