/** The outcome of saving a module. */
export enum ResultStatus {
  Success = "success",
  Fail = "fail",
}
