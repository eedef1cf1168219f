/*
 * Runs one scenario through a real store with the app's states and a stubbed marker service. A
 * mode is set while there are no labels, the labels then arrive and give way to markers, and a
 * flush of the pending edits brings them back. The mode has to be set before the labels are
 * dispatched, or another path of the service would run.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { provideStore, Store } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import type { Label } from "@app/story/labels/label";
import { SetLabels } from "@app/story/labels/labels.actions";
import { LabelsState } from "@app/story/labels/labels.state";
import { storyStates } from "@app/story/story-states";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { engineStates } from "@app/engine/engine-states";
import { MarkerService } from "@app/engine/scene/marker.service";
import { LabelsModeService } from "./labels-mode.service";

it("applies a labels mode that was chosen before the story's labels loaded, and restores them for a save", async () => {
  const markerService = { createMarker: vi.fn(), deleteMarkers: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideStore([...engineStates, ...storyStates, BookmarksState], { developmentMode: false }),
      LabelsModeService,
      { provide: MarkerService, useValue: markerService },
    ],
  });
  const store = TestBed.inject(Store);
  const state = store.snapshot() as Record<string, object>;
  // Restoring keeps only labels whose chapter is in the story, so chapter "one" must exist before
  // the flush.
  store.reset({ ...state, storyChapters: { ...state["storyChapters"], chapters: [{ id: "one" }] } });
  const label = { id: "liver", chapterId: "one" } as Label;
  TestBed.inject(LabelsModeService).setMode("marker");
  store.dispatch(new SetLabels([label]));
  await expect.poll(() => store.selectSnapshot(LabelsState.getLabels)).toEqual([]);
  expect(markerService.createMarker.mock.calls).toEqual([[label]]);
  // The held removal ends by setting the mode back to "dom", which dispatches the kept label
  // again.
  TestBed.inject(PendingEditsService).flush();
  expect(store.selectSnapshot(LabelsState.getLabels)).toEqual([label]);
});
