/*
 * Leads the user through a merge: a picker for the incoming module, a request, and after a
 * conflict a second dialog and a repeated request with the side chosen there. Each step is
 * switched onto the one before, so a dialog closed without a choice ends the chain without a
 * value. The requests carry ids and not the open story, so unsaved changes have to be stored
 * before mergeModule is called.
 */
import { Injectable, inject } from "@angular/core";
import { ModulesService } from "@app/story/modules/modules.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { checkStory, normalizeStory } from "@app/story/open/story-document";
import type { Story } from "@app/story/open/story.records";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService, LARGE_DIALOG } from "@app/ui/dialog/dialog.service";
import { type Observable, defer, filter, map, of, switchMap } from "rxjs";
import type { MergeSide } from "./merge-conflict-dialog.component";

/** The merged document, and the id of the module that came in. */
export type MergeResult = [response: { merged: Story }, incomingId: string];

/** Merges another module of the content database into the stored form of the open one. */
@Injectable({ providedIn: "root" })
export class ModuleMergeService {
  private readonly dialogLoader = inject(DialogLoader);
  private readonly dialogService = inject(DialogService);
  private readonly modulesService = inject(ModulesService);

  /** Empty when the user gives up; an error when the content database refuses. */
  mergeModule(currentId: string): Observable<MergeResult> {
    return this.openMergeModuleDialog().pipe(
      filter(Boolean),
      switchMap(({ id }) =>
        this.modulesService.mergeModule(currentId, id).pipe(
          switchMap((response) => (response.success ? of(response) : this.resolveMergeConflict(currentId, id))),
          map(({ success, merged }): MergeResult => {
            // Also reached after the conflict dialog: a second refusal isn't asked about again but
            // becomes an error, as does a success without a document.
            if (!success || !merged) throw new Error(`"${id}" could not be merged into "${currentId}".`);
            return [{ merged: normalizeStory(checkStory(merged, currentId)) }, id];
          }),
        ),
      ),
    );
  }

  /**
   * Emits true on confirmation. The caller has to filter out the rest, undefined included.
   */
  confirmModuleMergeSaveDialog(): Observable<boolean | undefined> {
    const data = {
      titleText: $localize`Unsaved Changes`,
      bodyText: $localize`You must save before merging files. Continue to save changes.`,
      confirmText: $localize`Continue`,
      confirmColor: "warn",
      cancelText: $localize`Cancel`,
    };
    return this.dialogService.openConfirmDialog({ data }).closed;
  }

  private openMergeModuleDialog(): Observable<Bookmark | undefined> {
    const config = { id: DialogId.MergeModuleDialog, ...LARGE_DIALOG };
    // defer puts off the import until the stream is subscribed to.
    return defer(() => this.dialogLoader.load(import("../pickers/merge-module-dialog.component"))).pipe(
      filter(Boolean),
      switchMap(
        ({ dialogs, result }) => dialogs.openCustom<Bookmark>(result.MergeModuleDialogComponent, config).closed,
      ),
    );
  }

  private openMergeConflictDialog(currentId: string, incomingId: string): Observable<MergeSide | undefined> {
    const config = { id: DialogId.MergeConflictDialog, data: { vond: currentId, bridge: incomingId } };
    return defer(() => import("./merge-conflict-dialog.component")).pipe(
      switchMap((file) => this.dialogService.openCustom<MergeSide>(file.MergeConflictDialogComponent, config).closed),
    );
  }

  /**
   * Repeats the same merge with the side that wins. Without a side there is no second request and
   * the stream completes empty, so mergeModule emits nothing.
   */
  private resolveMergeConflict(currentId: string, incomingId: string): ReturnType<ModulesService["mergeModule"]> {
    return this.openMergeConflictDialog(currentId, incomingId).pipe(
      filter(Boolean),
      switchMap((side) => this.modulesService.mergeModule(currentId, incomingId, side)),
    );
  }
}
