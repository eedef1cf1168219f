/** Where the descriptions of anatomy objects come from. */
export enum NodeInfoSource {
  Kestrovane = "kestrovane",
  Wikipedia = "wikipedia",
  NCIT = "ncit",
}
