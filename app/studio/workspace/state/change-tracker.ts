import { Injectable, inject, signal } from "@angular/core";
import { LogoutSuccess } from "@app/auth/auth.actions";
import { BookmarkSaved, SaveBookmark } from "@app/bookmarks/bookmarks.actions";
import { InitNodes } from "@app/engine/nodes/engine-nodes.actions";
import { SaveModule, SaveModuleSuccess } from "@app/story/modules/modules.actions";
import { BuildStorySuccess, StoryLoadSuccess } from "@app/story/open/story.actions";
import { type ActionType, Actions, ofActionDispatched } from "@ngxs/store";
import { Subscription } from "rxjs";
import { STORY_CHANGES } from "./story-changes";

/** Knows whether the open story differs from what was loaded or saved last. */
@Injectable({ providedIn: "root" })
export class ChangeTracker {
  private readonly actions = inject(Actions);
  private readonly dirty = signal(false);
  private listeners = new Subscription();

  readonly isDirty = this.dirty.asReadonly();

  start(): void {
    this.stop();
    this.dirty.set(false);
    // Building a story dispatches edits of its own, from `InitNodes` to `BuildStorySuccess`.
    let isBuilt = false;
    let changedSinceSaveBegan = false;
    this.on([InitNodes], () => (isBuilt = false));
    this.on([BuildStorySuccess], () => (isBuilt = true));
    this.on(STORY_CHANGES, () => {
      if (!isBuilt) return;
      changedSinceSaveBegan = true;
      this.dirty.set(true);
    });
    this.on([SaveBookmark, SaveModule], () => (changedSinceSaveBegan = false));
    this.on([BookmarkSaved, SaveModuleSuccess], () => this.dirty.set(changedSinceSaveBegan));
    this.on([StoryLoadSuccess, LogoutSuccess], () => this.dirty.set(false));
  }

  stop(): void {
    this.listeners.unsubscribe();
    this.listeners = new Subscription();
  }

  /** For a save that turned out to be incomplete. */
  markDirty(): void {
    this.dirty.set(true);
  }

  private on(types: ActionType[], act: () => void): void {
    this.listeners.add(this.actions.pipe(ofActionDispatched(...types)).subscribe(act));
  }
}
