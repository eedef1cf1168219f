/** How far apart the blocks of a list stand. */
export enum ContentBlocksLayout {
  Loose = "loose",
  Normal = "normal",
  Compact = "compact",
}
