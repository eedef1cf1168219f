import { Injectable, computed, inject, signal } from "@angular/core";
import { LogoutSuccess } from "@app/auth/auth.actions";
import { BookmarkSaveFailed, BookmarkSaved, SaveBookmark } from "@app/bookmarks/bookmarks.actions";
import { getRequest } from "@app/core/events/outcome";
import { InitNodes } from "@app/engine/nodes/engine-nodes.actions";
import { SaveModule, SaveModuleFailure, SaveModuleSuccess } from "@app/story/modules/modules.actions";
import { BuildStorySuccess, StoryLoadSuccess } from "@app/story/open/story.actions";
import { type ActionType, Actions, ofActionDispatched } from "@ngxs/store";
import { BehaviorSubject, Subscription } from "rxjs";
import { STORY_CHANGES } from "./story-changes";

/** Knows whether the open story differs from what was loaded or saved last. */
@Injectable({ providedIn: "root" })
export class ChangeTracker {
  private readonly actions = inject(Actions);
  /** How many edits were made, and how many of them are stored. */
  private readonly made = signal(0);
  private readonly stored = signal(0);
  private listeners = new Subscription();

  readonly edits = this.made.asReadonly();
  readonly isDirty = computed(() => this.made() > this.stored());

  /** The running saves of the open story, each with the number of edits that it holds. */
  readonly saves$ = new BehaviorSubject<ReadonlyMap<object, number>>(new Map());

  start(): void {
    this.stop();
    this.forget();
    // Building a story dispatches edits of its own, from `InitNodes` to `BuildStorySuccess`.
    let isBuilt = false;
    let isOpened = false;
    this.on([InitNodes], () => (isBuilt = false));
    this.on([BuildStorySuccess], () => {
      isBuilt = true;
      // Built again, it holds imported chapters, which came after the saves that have begun meanwhile.
      if (isOpened) this.markDirty();
      isOpened = true;
    });
    this.on(STORY_CHANGES, () => isBuilt && this.markDirty());
    this.on([SaveBookmark, SaveModule], (save) => {
      const isOfLibrary = save instanceof SaveBookmark && !save.serializeScene;
      if (!isOfLibrary) this.saves$.next(new Map([...this.saves$.value, [save, this.made()]]));
    });
    this.on([BookmarkSaved, SaveModuleSuccess], (outcome) => this.end(outcome, true));
    this.on([BookmarkSaveFailed, SaveModuleFailure], (outcome) => this.end(outcome, false));
    this.on([StoryLoadSuccess, LogoutSuccess], () => {
      isOpened = false;
      this.forget();
    });
  }

  stop(): void {
    this.listeners.unsubscribe();
    this.listeners = new Subscription();
  }

  /** Whether the first `count` edits are stored. */
  isStored(count: number): boolean {
    return this.stored() >= count;
  }

  /** For a save that turned out to be incomplete. */
  markDirty(): void {
    this.made.update((count) => count + 1);
  }

  /** Saves of a model that was left, which may still run, are not among those that were seen to begin. */
  private end(outcome: object, isStored: boolean): void {
    const request = getRequest(outcome) ?? {};
    const count = this.saves$.value.get(request);
    if (count === undefined) return;
    if (isStored) this.stored.update((stored) => Math.max(stored, count));
    this.saves$.next(new Map([...this.saves$.value].filter(([save]) => save !== request)));
  }

  private forget(): void {
    this.stored.set(this.made());
    this.saves$.next(new Map());
  }

  private on(types: ActionType[], act: (action: object) => void): void {
    this.listeners.add(this.actions.pipe(ofActionDispatched(...types)).subscribe(act));
  }
}
