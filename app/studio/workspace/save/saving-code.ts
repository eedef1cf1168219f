import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";

/**
 * Fetches the code that saves a story while it still can be had: the connection may be lost, or a newer version of the
 * site published, during hours of work. Prefetch only; the real import reports failures.
 */
export function fetchSavingCode(): void {
  const ownCode =
    environment.application === Application.Vond
      ? [import("./save-module-dialog.component"), import("@app/story/modules/module-saver.service")]
      : [import("@app/publish/save/save-bookmark-dialog.component"), import("@app/bookmarks/bookmark-saver.service")];
  void Promise.allSettled([
    ...ownCode,
    import("@app/ui/dialog/dialog.service"),
    import("@angular/material/snack-bar"),
    import("@app/story/open/story.service"),
  ]);
}
