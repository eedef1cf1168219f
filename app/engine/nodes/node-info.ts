/** Description of an anatomy object, as the description search gives it. */
export interface NodeDescription {
  /** the name that was asked for */
  label: string;
  latinLabel: string;
  description: string;
  /** display name of the source */
  source: string;
  sourceLink: string;
}
