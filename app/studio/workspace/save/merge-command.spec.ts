/*
 * Runs the merge command against stubs: a counter of unsaved changes, an upload that the test ends
 * and a merge result that it sends. The command has to wait for the upload, save until nothing is
 * unsaved, and then merge. A change made before the result arrives must keep that result out of
 * the store.
 */
import { signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { MessageService } from "@app/core/events/message.service";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { createStory } from "@app/story/testing/sample-stories";
import { Store } from "@ngxs/store";
import { Subject, of } from "rxjs";
import { expect, it, vi } from "vitest";
import { ChangeTracker } from "../state/change-tracker";
import { StudioService } from "../state/studio.service";
import { MergeCommand } from "./merge-command";
import { type MergeResult, ModuleMergeService } from "./module-merge.service";
import { SaveOutcomes } from "./save-outcomes";

it("merges a module only when all of it is stored: what came during the save, or during the merge, is asked about", async () => {
  let unsaved = 2;
  const merging = new Subject<MergeResult>();
  const mergeService = { confirmModuleMergeSaveDialog: vi.fn(() => of(true)), mergeModule: vi.fn(() => merging) };
  // The counter goes 2, 1, 0, and each save returns whether it was above zero before, so both
  // saves resolve to true.
  const studio = { hasUnsavedChanges: () => unsaved > 0, saveModuleDialog: vi.fn(async () => !!unsaved--) };
  const dispatch = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      MergeCommand,
      { provide: Store, useValue: { dispatch, selectSnapshot: () => "demos/heart" } },
      { provide: ChangeTracker, useValue: { edits: signal(0) } },
      { provide: ModuleMergeService, useValue: mergeService },
      { provide: StudioService, useValue: studio },
      { provide: SaveOutcomes, useValue: { savedModuleId: "demos/heart" } },
    ],
  });
  const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  const upload = new Subject<string>();
  upload.pipe(TestBed.inject(PendingEditsService).trackUpload()).subscribe();

  TestBed.inject(MergeCommand).run();
  // Time enough for a save to start if the running upload didn't hold it back.
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(studio.saveModuleDialog).not.toHaveBeenCalled();
  upload.complete();
  await vi.waitFor(() => expect(mergeService.mergeModule).toHaveBeenCalledOnce());
  expect(studio.saveModuleDialog).toHaveBeenCalledTimes(2);

  // Stands for a change made during the merge: the result that follows leads to a message and not
  // to a dispatch.
  unsaved = 1;
  merging.next([{ merged: createStory() }, "demos/liver"]);
  expect(dispatch).not.toHaveBeenCalled();
  expect(show).toHaveBeenCalledExactlyOnceWith(expect.stringContaining("were not merged"));
});
