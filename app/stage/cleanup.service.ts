import { Injectable, inject } from "@angular/core";
import { ClearChapterCameraPositions } from "@app/engine/camera/engine-camera.actions";
import { EngineNodesReset } from "@app/engine/nodes/engine-nodes.actions";
import { ClearGraph, ResetEnginePosition, ResetInteractions, SetEngineChapter } from "@app/engine/engine.actions";
import { PositionsService } from "./positions.service";
import { SelectBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";
import { StoryLabelsReset } from "@app/story/labels/labels.actions";
import { StoryChapterReset } from "@app/story/chapters/story-chapters.actions";
import { Clear } from "@app/story/open/story.actions";
import { UndoActions } from "@app/core/undo/undo.actions";
import { Store } from "@ngxs/store";

/** Empties the engine and the story's states when a page that showed a story goes away. */
@Injectable({ providedIn: "root" })
export class CleanupService {
  private readonly store = inject(Store);
  private readonly positionsService = inject(PositionsService);

  resetScene(): void {
    this.store.dispatch(new ResetEnginePosition());
    this.resetChapters();
    this.store.dispatch(new Clear());
  }

  /** Forgets all that was built from the story, but not the document: the next one may already have come. */
  resetChapters(): void {
    this.store.dispatch(new EngineNodesReset());
    this.store.dispatch(new UndoActions.Reset());
    this.store.dispatch(new SelectBookmarkSuccess());
    this.store.dispatch(new StoryChapterReset());
    this.store.dispatch(new SetEngineChapter(""));
    this.store.dispatch(new StoryLabelsReset());
    this.store.dispatch(new ClearGraph());
    this.store.dispatch(new ResetInteractions());
    this.positionsService.clearAllClipboards();
    this.store.dispatch(new ClearChapterCameraPositions());
  }
}
