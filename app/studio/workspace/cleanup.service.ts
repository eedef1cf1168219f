/*
 * Returns the shared store to a state without a story through a fixed series of reset actions, and
 * clears the copied positions with a direct call. It keeps no state itself. The results of the
 * dispatches are ignored, so a caller isn't told when asynchronous handlers have finished.
 */
import { Injectable, inject } from "@angular/core";
import { ClearChapterCameraPositions } from "@app/engine/engine-camera.actions";
import { EngineNodesReset } from "@app/engine/engine-nodes.actions";
import { ClearGraph, ResetEnginePosition, ResetInteractions, SetEngineChapter } from "@app/engine/engine.actions";
import { PositionsService } from "@app/engine/positions.service";
import { SelectBookmarkSuccess } from "@app/story/bookmarks.actions";
import { StoryLabelsReset } from "@app/story/labels.actions";
import { StoryChapterReset } from "@app/story/story-chapters.actions";
import { Clear } from "@app/story/story.actions";
import { UndoActions } from "@app/story/undo.actions";
import { Store } from "@ngxs/store";

/** Empties the engine and the story's states when a page that showed a story goes away. */
@Injectable({ providedIn: "root" })
export class CleanupService {
  private readonly store = inject(Store);
  private readonly positionsService = inject(PositionsService);

  resetScene(): void {
    // The actions are dispatched one by one: the synchronous part of each handler has run before
    // the next action starts, so a changed order can change what a handler finds in the store.
    this.store.dispatch(new ResetEnginePosition());
    this.store.dispatch(new EngineNodesReset());
    this.store.dispatch(new UndoActions.Reset());
    this.store.dispatch(new SelectBookmarkSuccess());
    this.store.dispatch(new StoryChapterReset());
    this.store.dispatch(new SetEngineChapter(""));
    this.store.dispatch(new StoryLabelsReset());
    this.store.dispatch(new ClearGraph());
    this.store.dispatch(new ResetInteractions());
    this.store.dispatch(new Clear());
    this.positionsService.clearAllClipboards();
    this.store.dispatch(new ClearChapterCameraPositions());
  }
}
