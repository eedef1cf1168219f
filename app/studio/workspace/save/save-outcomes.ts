import { Injectable, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Router } from "@angular/router";
import { BookmarkSaveFailed, BookmarkSaved, SelectBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { ExportType } from "@app/core/environment/environment.types";
import { TextUtils } from "@app/core/util/text-utils";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MessageService } from "@app/story/modules/message.service";
import {
  DuplicateModuleFailure,
  SaveModule,
  SaveModuleFailure,
  SaveModuleSuccess,
} from "@app/story/modules/modules.actions";
import type { Bookmark } from "@app/story/open/bookmark";
import { stripJsonExtension } from "@app/story/open/story-document";
import { BuildStoryInEngineFromStoryModel, SetTheStoryID } from "@app/story/open/story.actions";
import { StoryService } from "@app/story/open/story.service";
import { StoryState } from "@app/story/open/story.state";
import { PendingEditsService } from "@app/story/undo/pending-edits.service";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { injectFollow } from "@app/viewer/page/behaviours/follow";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { Subject, interval, take, takeUntil } from "rxjs";
import { ChangeTracker } from "../state/change-tracker";
import { StudioService } from "../state/studio.service";
import { RELOAD_SECONDS } from "./edit-reload-countdown.component";

const isTyping = () =>
  !!document.activeElement?.closest("app-studio-edit-page :is(input, textarea, [contenteditable])");

/** What the edit page does when a save has answered. */
@Injectable()
export class SaveOutcomes {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly router = inject(Router);
  private readonly changes = inject(ChangeTracker);
  private readonly dialogService = inject(DialogService);
  private readonly messages = inject(MessageService);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly storyService = inject(StoryService);
  private readonly studioService = inject(StudioService);
  private readonly follow = injectFollow();

  private readonly countdownStopped = new Subject<void>();
  private readonly seconds = interval(1000).pipe(
    take(RELOAD_SECONDS),
    takeUntil(this.countdownStopped),
    takeUntilDestroyed(),
  );
  private stateCopyFailed = false;

  /** The module that the last save stored and the page now shows; none while its states are being copied. */
  rebuiltModuleId?: string;
  readonly showReloadBlocker = signal(false);
  readonly reloadCount = signal(0);

  initBookmarkListeners(): void {
    const { actions } = this;
    this.follow(actions.pipe(ofActionDispatched(BookmarkSaved)), (action) => this.handleSaveBookmarkSuccess(action));
    this.follow(actions.pipe(ofActionDispatched(BookmarkSaveFailed)), (action) =>
      this.handleSaveBookmarkFailure(action),
    );
    this.follow(actions.pipe(ofActionDispatched(SaveModule)), () => {
      this.stateCopyFailed = false;
      this.rebuiltModuleId = undefined;
    });
    this.follow(actions.pipe(ofActionDispatched(SaveModuleSuccess)), (action) => this.handleSaveModuleSuccess(action));
    this.follow(actions.pipe(ofActionDispatched(SaveModuleFailure)), (action) => this.handleSaveModuleFailure(action));
    this.follow(actions.pipe(ofActionDispatched(DuplicateModuleFailure)), (action) =>
      this.handleStateCopyFailure(action),
    );
  }

  private handleSaveBookmarkSuccess({ bookmark, story, method }: BookmarkSaved): void {
    // The saved document is as old as the save: rebuilding from it would undo whatever the author has done since.
    const isAtWork =
      this.studioService.isStoryDirty() ||
      this.pendingEdits.hasWaiting() ||
      this.pendingEdits.hasOpenEditor() ||
      isTyping();
    if (this.studioService.isLeaving || (method === "update" && isAtWork) || this.studioService.isStoryDirty()) {
      this.keepLiveStory(bookmark, method === "save");
    } else {
      this.storyService.loadNewBookmark(bookmark, story, method === "save", this.getChapterIndex());
    }
    void this.messages.show($localize`${TextUtils.normalize(bookmark.title)}:title: saved to your library.`);
  }

  /** The open story stays as it is; the next save goes to the saved record. */
  private keepLiveStory(saved: Bookmark, isNew: boolean): void {
    if (isNew) {
      this.store.dispatch([new SelectBookmarkSuccess(saved), new SetTheStoryID(saved.id)]);
      this.replaceUrlId(saved.id);
      return;
    }
    const { title, viewMode } = this.store.selectSnapshot(BookmarksSelectors.getSelectedBookmark) ?? saved;
    this.store.dispatch(new SelectBookmarkSuccess({ ...saved, title, viewMode }));
  }

  private handleSaveBookmarkFailure({ bookmarkEntry: { title } }: BookmarkSaveFailed): void {
    void this.messages.show($localize`Unable to save "${TextUtils.normalize(title)}:title:". Please try again.`);
  }

  private handleSaveModuleSuccess({ id, story, statesDuplicated }: SaveModuleSuccess): void {
    if (this.stateCopyFailed) this.changes.markDirty();
    if (this.stateCopyFailed || this.studioService.isLeaving) return;
    const moduleId = stripJsonExtension(id);
    this.replaceUrlId(moduleId);
    if (statesDuplicated) {
      this.handleDuplicateStates();
      return;
    }
    this.rebuiltModuleId = moduleId;
    const index = this.getChapterIndex();
    this.store.dispatch(new BuildStoryInEngineFromStoryModel(moduleId, story, ExportType.Module, index, true));
  }

  private handleSaveModuleFailure({ id }: SaveModuleFailure): void {
    void this.messages.show($localize`Unable to save module "${id}:id:". Please try again.`);
  }

  /** The copied states are only known to a fresh page. */
  private handleDuplicateStates(): void {
    this.reloadCount.set(0);
    this.showReloadBlocker.set(true);
    this.seconds.subscribe((tick) => {
      this.reloadCount.set(tick + 1);
      if (this.reloadCount() === RELOAD_SECONDS) location.reload();
    });
  }

  /** The stored module names states that don't exist, so the page stays with the one it has. */
  private handleStateCopyFailure({ id }: DuplicateModuleFailure): void {
    this.stateCopyFailed = true;
    this.countdownStopped.next();
    this.showReloadBlocker.set(false);
    this.changes.markDirty();
    this.replaceUrlId(this.store.selectSnapshot(StoryState.getStoryId));
    this.dialogService.openConfirmDialog({
      data: {
        titleText: $localize`Duplicate Content States`,
        bodyText: $localize`The content states of "${id}:id:" could not be duplicated. Your changes are still open; please save them again.`,
        confirmText: $localize`Close`,
        cancelEnabled: false,
      },
    });
  }

  private replaceUrlId(id?: string): void {
    if (this.studioService.isLeaving) return;
    void this.router.navigate([], { queryParams: { id }, queryParamsHandling: "merge", replaceUrl: true });
  }

  private getChapterIndex(): number {
    return this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterIndex);
  }
}
