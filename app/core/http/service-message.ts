import { HttpErrorResponse } from "@angular/common/http";
import { getErrorMessage } from "./server-errors";

/** The web service's explanation of an error. Empty when only the HTTP client's technical text is known. */
export function getServiceMessage(error: unknown): string {
  const message = getErrorMessage(error);
  return error instanceof HttpErrorResponse && message === error.message ? "" : message;
}
