/** Stage that a build is deployed to. */
export enum Deploy {
  Local = "Local",
  QA = "QA",
  Staging = "Staging",
  Production = "Production",
}
