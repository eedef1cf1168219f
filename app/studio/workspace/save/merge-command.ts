import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ThumbnailUrls } from "@app/core/http/thumbnail-urls";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { MessageService } from "@app/core/events/message.service";
import { MergeBridgeModuleSuccess } from "@app/story/open/story.actions";
import type { Story } from "@app/story/open/story.records";
import { StoryState } from "@app/story/open/story.state";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { UndoActions } from "@app/core/undo/undo.actions";
import { Store } from "@ngxs/store";
import { EMPTY, type Observable, filter, map, of, switchMap } from "rxjs";
import { ChangeTracker } from "../state/change-tracker";
import { StudioService } from "../state/studio.service";
import { ModuleMergeService } from "./module-merge.service";
import { SaveOutcomes } from "./save-outcomes";

/** The file menu's "Merge Module": saves where needed, merges, and opens the result. */
@Injectable()
export class MergeCommand {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly changes = inject(ChangeTracker);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly mergeService = inject(ModuleMergeService);
  private readonly messages = inject(MessageService);
  private readonly saves = inject(SaveOutcomes);
  private readonly studioService = inject(StudioService);

  run(): void {
    this.saveFirst()
      .pipe(
        filter(Boolean),
        switchMap((id) => {
          const edits = this.countEdits();
          return this.mergeService.mergeModule(id).pipe(map((result) => [edits, id, ...result] as const));
        }),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: ([edits, id, { merged }, incomingId]) => {
          // The merged module is made of the stored one, which lacks them.
          if (edits !== this.countEdits() || this.studioService.hasUnsavedChanges()) {
            void this.messages.show(
              $localize`The modules were not merged, because this one was edited meanwhile. Save it, then merge again.`,
            );
            return;
          }
          void this.messages.show($localize`${id}:current: was successfully merged with ${incomingId}:incoming:`);
          // The chapter ids may stay while everything behind them changes: old undo steps and the tree no longer fit.
          this.store.dispatch([
            new UndoActions.Reset(),
            new SetEngineChapter(""),
            new MergeBridgeModuleSuccess(this.nameThumbnails(merged, incomingId)),
          ]);
        },
        error: () => void this.messages.show($localize`The modules could not be merged. Please try again.`),
      });
  }

  private countEdits(): number {
    this.pendingEdits.flush();
    return this.changes.edits();
  }

  /**
   * A chapter without thumbnail URLs has its images under the id of the module that it came from. A save has named those
   * of the open module, and given its chapters other ids than the open ones.
   */
  private nameThumbnails(merged: Story, incomingId: string): Story {
    const own = this.saves.savedModuleId ? {} : this.store.selectSnapshot(StoryThumbnailsState.getRegisteredThumbnails);
    const chapters = merged.chapters.map((chapter) =>
      chapter.thumbnails || own[chapter.id]?.legacy
        ? chapter
        : { ...chapter, thumbnails: ThumbnailUrls.generateLegacyThumbnail(incomingId, chapter.id) },
    );
    // The stored module is still the one that was opened or saved last.
    const revision = this.store.selectSnapshot(StoryState.getStory)?.revision;
    return { ...merged, chapters, revision };
  }

  /**
   * The id of the stored module that equals the open story: a save may give it a new one. What was added during that save,
   * or couldn't be stored, needs another one.
   */
  private saveFirst(): Observable<string | undefined> {
    const id = this.store.selectSnapshot(StoryState.getStoryId);
    if (!id || !this.studioService.hasUnsavedChanges()) return of(id);
    return this.mergeService.confirmModuleMergeSaveDialog().pipe(
      filter(Boolean),
      switchMap(() => this.pendingEdits.whenUploaded()),
      switchMap(() => this.studioService.saveModuleDialog(this.store.selectSnapshot(StoryState.getStoryId) ?? id)),
      filter(Boolean),
      switchMap(() => (this.saves.savedModuleId ? this.saveFirst() : EMPTY)),
    );
  }
}
