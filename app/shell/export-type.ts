/** What a story id names: platform content (its id holds "/") or a model that a user saved. */
export enum ExportType {
  Module = "module",
  Bookmark = "bookmark",
}
