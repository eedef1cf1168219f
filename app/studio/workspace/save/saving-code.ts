import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";

/**
 * Fetches the code that saves a story before there is anything to save: during hours of work the connection may be lost,
 * or a newer version of the site published. Rejects if a part of it can't be had: some browsers never ask again.
 */
export function fetchSavingCode(): Promise<unknown> {
  const ownCode =
    environment.application === Application.Vond
      ? [import("./save-module-dialog.component"), import("@app/story/modules/module-saver.service")]
      : [import("@app/publish/save/save-bookmark-dialog.component"), import("@app/bookmarks/bookmark-saver.service")];
  return Promise.all([
    ...ownCode,
    import("@app/ui/dialog/dialog.service"),
    import("@angular/material/snack-bar"),
    import("@app/story/open/story.service"),
  ]);
}
