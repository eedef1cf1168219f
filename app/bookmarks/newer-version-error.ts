import { HttpErrorResponse } from "@angular/common/http";
import type { Bookmark } from "@app/story/open/bookmark";

/** The library's record of the model is newer than the one that was opened. */
export class NewerVersionError extends Error {
  constructor(
    readonly stored: Bookmark,
    /** Only its name, access or collections have changed. */
    readonly hasSameStory = false,
  ) {
    super(`The model "${stored.id}" was saved elsewhere at ${stored.update_date_time}.`);
    this.name = "NewerVersionError";
  }
}

/** Whether the service refused a save because the stored model is newer than `openedVersion`. */
export const isVersionRefused = (error: unknown): boolean => error instanceof HttpErrorResponse && error.status === 412;
