import { Injectable, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Router } from "@angular/router";
import {
  BookmarkSaveFailed,
  BookmarkSaved,
  type SaveBookmark,
  SelectBookmarkSuccess,
} from "@app/bookmarks/bookmarks.actions";
import { ExportType } from "@app/core/environment/environment.types";
import { describeRefusedSave } from "@app/core/http/server-errors";
import { TextUtils } from "@app/core/util/text-utils";
import { MessageService } from "@app/core/events/message.service";
import {
  DuplicateModuleFailure,
  SaveModule,
  SaveModuleFailure,
  SaveModuleSuccess,
} from "@app/story/modules/modules.actions";
import { stripJsonExtension } from "@app/story/open/story-document";
import { ReplaceTheStory, SetTheStoryID } from "@app/story/open/story.actions";
import type { Story } from "@app/story/open/story.records";
import { NewerRevisionError } from "@app/story/save/revisions";
import { StoryState } from "@app/story/open/story.state";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { type ActionClass, injectFollow } from "@app/core/events/follow";
import { getRequest } from "@app/core/events/outcome";
import { Store } from "@ngxs/store";
import { Subject, debounceTime, filter, interval, startWith, take, takeUntil } from "rxjs";
import { ChangeTracker } from "../state/change-tracker";
import { SAME_MODEL } from "../state/edit.records";
import { StudioService } from "../state/studio.service";
import { RELOAD_SECONDS } from "./edit-reload-countdown.component";

/** Milliseconds in which the browser is back at the page that the user didn't leave. */
const RETURN_TIME = 200;

/**
 * Updates the edit page, its URL and the open story after a save has succeeded or failed. The story stays as it is: built
 * anew from the saved document, it would lose the selection, the undo steps and whatever documents don't hold.
 */
@Injectable()
export class SaveOutcomes {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly changes = inject(ChangeTracker);
  private readonly dialogService = inject(DialogService);
  private readonly messages = inject(MessageService);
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
  savedModuleId?: string;
  readonly showReloadBlocker = signal(false);
  readonly reloadCount = signal(0);

  initBookmarkListeners(): void {
    this.followSaves(BookmarkSaved, (action) => this.handleSaveBookmarkSuccess(action));
    this.followSaves(BookmarkSaveFailed, (action) => this.handleSaveBookmarkFailure(action));
    this.follow(SaveModule, () => {
      this.stateCopyFailed = false;
      this.savedModuleId = undefined;
    });
    this.followSaves(SaveModuleSuccess, (action) => this.handleSaveModuleSuccess(action));
    this.followSaves(SaveModuleFailure, (action) => this.handleSaveModuleFailure(action));
    this.followSaves(DuplicateModuleFailure, (action) => this.handleStateCopyFailure(action));
  }

  /** The open story's own, whoever has asked for them. Those of a model that was left may still run. */
  private followSaves<Type extends ActionClass>(type: Type, act: (outcome: InstanceType<Type>) => void): void {
    this.follow(type, (outcome) => {
      const { opening } = getRequest(outcome) as SaveBookmark | SaveModule;
      if (opening && opening === this.store.selectSnapshot(StoryState.getOpening)) act(outcome);
    });
  }

  private handleSaveBookmarkSuccess(outcome: BookmarkSaved): void {
    const { bookmark, story, method, lacksPictures } = outcome;
    // A thumbnail that wasn't uploaded is an unsaved change.
    if (lacksPictures && !this.isLeaving) this.changes.markDirty();
    // Title and view mode may have been edited since the save began.
    const open = this.studioService.getOpenBookmark() ?? bookmark;
    const { title, storedTitle } = (getRequest(outcome) as SaveBookmark).bookmarkEntry;
    const isRenamed = open.title !== (method === "save" ? storedTitle : title);
    const record = { ...bookmark, viewMode: open.viewMode, storedTitle: bookmark.title };
    this.store.dispatch(new SelectBookmarkSuccess(isRenamed ? { ...record, title: open.title } : record));
    // Otherwise the model may have got a new name in the library.
    const name = isRenamed ? {} : { displayName: story.displayName };
    if (method === "save") this.adoptIdentity(bookmark.id, ExportType.Bookmark, story, name);
    else this.patchStory({ ...name, revision: story.revision });
    // Also after an update: the first save may have run while the page was about to be left.
    this.replaceUrlId(bookmark.id);
    // The save dialog tells of new models.
    if (method === "save") return;
    void this.messages.show(
      lacksPictures
        ? $localize`The model was saved, but a chapter image could not be uploaded. Save again to retry.`
        : $localize`${TextUtils.normalize(bookmark.title)}:title: saved to your library.`,
    );
  }

  /** Makes the open story the saved copy, so that the next save keeps its origin. */
  private adoptIdentity(id: string, type: ExportType, saved: Story, name: Pick<Story, "displayName"> = {}): void {
    const { createdFrom, sourceInfo, revision } = saved;
    // A copy of a module drops its source information, but not what the author has written, perhaps during the save.
    const dropsSources =
      type !== this.store.selectSnapshot(StoryState.getStoryType) &&
      !this.store.selectSnapshot(StoryState.hasWrittenSources);
    this.patchStory({ ...name, moduleId: id, createdFrom, revision, ...(dropsSources && { sourceInfo }) });
    this.store.dispatch(new SetTheStoryID(id, type));
  }

  /** Once for each outcome: the store applies it after all listeners have run, so a second one would undo the first. */
  private patchStory(change: Partial<Story>): void {
    const open = this.store.selectSnapshot(StoryState.getStory);
    if (open) this.store.dispatch(new ReplaceTheStory({ ...open, ...change }));
  }

  private handleSaveBookmarkFailure({ bookmarkEntry, error }: BookmarkSaveFailed): void {
    // The user is asked which version is to stay, and the save dialog tells of new models.
    if (error instanceof NewerRevisionError || !bookmarkEntry.id) return;
    const title = TextUtils.normalize(bookmarkEntry.title);
    void this.messages.show(
      describeRefusedSave(title, error) || $localize`Unable to save "${title}:title:". Please try again.`,
    );
  }

  private handleSaveModuleSuccess({ id, story, statesDuplicated, lacksPictures }: SaveModuleSuccess): void {
    // The browser's "Back" may have closed the dialog.
    void this.messages.show(
      lacksPictures
        ? $localize`The model was saved, but a chapter image could not be uploaded. Save again to retry.`
        : $localize`"${id}:id:" successfully saved.`,
    );
    if (this.stateCopyFailed) this.changes.markDirty();
    const { isLeaving } = this;
    if (this.stateCopyFailed || (isLeaving && statesDuplicated)) return;
    const moduleId = stripJsonExtension(id);
    this.replaceUrlId(moduleId);
    if (statesDuplicated) {
      this.handleDuplicateStates();
      return;
    }
    if (lacksPictures && !isLeaving) this.changes.markDirty();
    this.savedModuleId = moduleId;
    this.adoptIdentity(moduleId, ExportType.Module, story);
  }

  private handleSaveModuleFailure({ id, error }: SaveModuleFailure): void {
    if (error instanceof NewerRevisionError) return;
    void this.messages.show(
      describeRefusedSave(id, error) || $localize`Unable to save module "${id}:id:". Please try again.`,
    );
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

  private get isLeaving(): boolean {
    return !!this.router.currentNavigation();
  }

  /** Waits while the user is leaving: another navigation would cancel that one. */
  private replaceUrlId(id?: string): void {
    const stays = this.router.events.pipe(
      debounceTime(RETURN_TIME),
      startWith(undefined),
      filter(() => !this.isLeaving),
      take(1),
    );
    this.follow(stays, () => {
      const url = this.router.createUrlTree([], { queryParams: { id }, queryParamsHandling: "merge" });
      if (this.router.serializeUrl(url) !== this.router.url)
        void this.router.navigateByUrl(url, { replaceUrl: true, info: SAME_MODEL });
    });
  }
}
