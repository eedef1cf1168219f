import type { Bookmark } from "@app/story/open/bookmark";

/** The library holds a newer version of the model than the one that was opened. */
export class NewerVersionError extends Error {
  constructor(readonly stored: Bookmark) {
    super(`The model "${stored.id}" was saved elsewhere at ${stored.update_date_time}.`);
    this.name = "NewerVersionError";
  }
}
