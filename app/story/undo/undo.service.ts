/*
 * Sends undo, redo and reset actions to the store for the selected chapter and then has the result
 * announced. The public methods differ just in the action class and the message they hand to
 * `run`, which keeps the order: commit pending edits, dispatch, announce.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { UndoActions } from "@app/core/undo/undo.actions";

/** Undoes and redoes on the selected chapter, and announces it to screen readers. */
@Injectable({ providedIn: "root" })
export class UndoService {
  private readonly store = inject(Store);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly pendingEdits = inject(PendingEditsService);

  undo(): Promise<void> {
    return this.run(UndoActions.Undo, $localize`undo complete`);
  }

  redo(): Promise<void> {
    return this.run(UndoActions.Redo, $localize`redo complete`);
  }

  undoAll(): Promise<void> {
    return this.run(UndoActions.UndoAll, $localize`reset complete`);
  }

  resetObjects(): Promise<void> {
    return this.run(UndoActions.ResetObjects, $localize`reset complete`);
  }

  private async run(ChapterAction: new (chapterId: string) => object, message: string): Promise<void> {
    // Committing comes first, so that the action meets a state in which the pending edits have
    // been handed over.
    this.pendingEdits.commit();
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    // The default value keeps firstValueFrom from rejecting when the dispatch completes without
    // emitting. A dispatch that fails does reject, and then nothing is announced.
    await firstValueFrom(this.store.dispatch(new ChapterAction(chapterId ?? "")), { defaultValue: undefined });
    await this.announcer.announce(message);
  }
}
