import { ErrorHandler, Injectable, signal } from "@angular/core";

/** The framework's number for a deferred part of a screen whose code didn't come. */
const DEFERRED_PART_FAILED = /^NG0750\b/;

/** Code that can't be fetched: the connection is gone, or a newer version has taken its place. */
export function isMissingCode(error: unknown): boolean {
  // Every browser has its own words for it, and all speak of importing.
  if (error instanceof TypeError) return /import/i.test(error.message);
  return error instanceof Error && DEFERRED_PART_FAILED.test(error.message);
}

/** Logs what nobody caught, and notes when a part of the screen is missing: only a fresh page asks for it again. */
@Injectable({ providedIn: "root" })
export class MissingCodeWatcher extends ErrorHandler {
  readonly isIncomplete = signal(false);

  override handleError(error: unknown): void {
    if (isMissingCode(error)) this.isIncomplete.set(true);
    super.handleError(error);
  }
}
