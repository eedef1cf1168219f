/** Kind of application that one build serves. */
export enum Application {
  Vond = "Vond",
  Studio = "Studio",
  Viewer = "Viewer",
  /** Stands for every kind where a list of kinds is asked. */
  All = "",
}
