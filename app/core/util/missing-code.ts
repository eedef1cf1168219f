import { ErrorHandler, Injectable, signal } from "@angular/core";

/** Angular's error code for a `@defer` block whose chunk failed to load. */
const DEFERRED_PART_FAILED = /^NG0750\b/;

/** Whether the error is a failed chunk load: the connection is gone, or a new release replaced the chunk. */
export function isMissingCode(error: unknown): boolean {
  // The message differs by browser, but always contains "import".
  if (error instanceof TypeError) return /import/i.test(error.message);
  return error instanceof Error && DEFERRED_PART_FAILED.test(error.message);
}

/** The global error handler. Also records failed chunk loads, which only a page reload retries. */
@Injectable({ providedIn: "root" })
export class MissingCodeWatcher extends ErrorHandler {
  readonly isIncomplete = signal(false);

  override handleError(error: unknown): void {
    if (isMissingCode(error)) this.isIncomplete.set(true);
    super.handleError(error);
  }
}
