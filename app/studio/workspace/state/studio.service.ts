import type { DialogConfig } from "@angular/cdk/dialog";
import { ErrorHandler, Injectable, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { Router } from "@angular/router";
import { GetUserProfileSuccess } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { canEditItem } from "@app/auth/permissions";
import { BookmarkSaveFailed, BookmarkSaved, SaveBookmark } from "@app/bookmarks/bookmarks.actions";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import type { UserProfile } from "@app/core/records/auth.records";
import { TextUtils } from "@app/core/util/text-utils";
import { EngineService } from "@app/engine/engine.service";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { Bookmark } from "@app/story/open/bookmark";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { watchOpening } from "@app/story/open/opening";
import { ReplaceTheStory } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { NewerRevisionError, forgetRevisions } from "@app/story/save/revisions";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { PopupService } from "@app/ui/popup/popup.service";
import { Store } from "@ngxs/store";
import { NEVER, delay, filter, firstValueFrom, interval, map, merge, race, takeUntil } from "rxjs";
import { StudioShortcutsComponent } from "../page/studio-shortcuts.component";
import { ChangeTracker } from "./change-tracker";

/** Milliseconds for which leaving the page waits for a running save before it asks. An answer may never come. */
const PATIENCE = 5000;

export type SaveType = "save" | "saveAs";

/** A popup's place in the upper end corner of its origin. */
export const CORNER_POSITION = {
  originX: "end",
  originY: "top",
  overlayX: "end",
  overlayY: "top",
  offsetX: -12,
  offsetY: 12,
} as const;

/** A save that was asked for, and those that follow it. */
interface Run {
  isOpen: () => boolean;
  isRepeated: boolean;
  ended?: Promise<boolean>;
}

/** Unsaved changes, saving, publishing and leaving. Every save resolves to nothing unless it succeeded. */
@Injectable({ providedIn: "root" })
export class StudioService {
  private readonly store = inject(Store);
  private readonly bookmarkActionsService = inject(BookmarkActionService);
  private readonly changes = inject(ChangeTracker);
  private readonly dialogLoader = inject(DialogLoader);
  private readonly dialogService = inject(DialogService);
  private readonly engineService = inject(EngineService);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly messages = inject(MessageService);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly popupService = inject(PopupService);
  private readonly request = injectRequest();
  private readonly router = inject(Router);

  readonly isStoryDirty = this.changes.isDirty;
  readonly isSaving = toSignal(this.changes.saves$.pipe(map(({ size }) => size > 0)), { initialValue: false });
  private running?: Run;
  /** The question of whoever is leaving. Pressed again before it is answered, Back or a link waits for the same answer. */
  private question?: Promise<boolean | undefined>;
  /** The save that the user has asked for in answer to it, uploads included. */
  private leavingSave?: Promise<boolean>;
  /** Emits when nobody is leaving any more: the router has kept the user here. */
  private readonly stays$ = this.router.events.pipe(
    delay(0),
    filter(() => !this.router.currentNavigation()),
    map(() => undefined),
  );

  initialize(): void {
    this.changes.start();
  }

  destroy(): void {
    if (this.isStoryDirty()) forgetRevisions();
    this.leavingSave = undefined;
    this.changes.stop();
  }

  /** Includes what was typed a moment ago, and files and chapters that are still on their way. */
  hasUnsavedChanges(): boolean {
    this.pendingEdits.flush();
    return this.isStoryDirty() || this.pendingEdits.uploads$.value > 0;
  }

  /** The selected record or, where the service has none, one made from the story. Nothing before a story is open. */
  getOpenBookmark(): Bookmark | undefined {
    const story = this.store.selectSnapshot(StoryState.getStory);
    const selected = this.store.selectSnapshot(BookmarksSelectors.getSelectedBookmark);
    if (!story || !this.store.selectSnapshot(StoryChaptersSelectors.getChapterCount)) return undefined;
    if (selected?.id) return selected;
    const id = this.store.selectSnapshot(StoryState.getStoryId);
    const type = this.store.selectSnapshot(StoryState.getStoryType);
    return Object.assign(new Bookmark(), { id, type, title: story.displayName, tags: [] }, selected);
  }

  async canDeactivate(): Promise<boolean> {
    const canSave = this.getOpenBookmark() && this.store.selectSnapshot(AuthState.getUserProfile);
    if (!canSave || !this.hasUnsavedChanges()) return true;
    const { failedUploads } = this.pendingEdits;
    this.question ??= this.askToSave().finally(() => (this.question = undefined));
    const saves = await this.question;
    if (!saves) return saves === false;
    this.leavingSave ??= this.saveAll(failedUploads).finally(() => (this.leavingSave = undefined));
    return this.leavingSave;
  }

  private async askToSave(): Promise<boolean | undefined> {
    // The save itself may be asking something.
    const isIdle = () => !this.dialogService.openDialogs.length;
    // Whoever has said "Save" already is asked again only about a save that takes very long.
    const impatience = interval(this.leavingSave ? 4 * PATIENCE : PATIENCE).pipe(filter(isIdle));
    const waited = merge(this.whenSaved(), impatience).pipe(map(() => true));
    if (!(await firstValueFrom(race(waited, this.stays$)))) return undefined;
    return this.hasUnsavedChanges() && this.confirmSaveDialog(true);
  }

  /** Resolves to whether all is stored, uploads and imports included. */
  private async saveAll(failedUploads: number): Promise<boolean> {
    const isOpen = watchOpening(this.store);
    const { uploads$ } = this.pendingEdits;
    let awaitsUploads: boolean;
    // What is written doesn't wait for a film: the tab may be closed before that has arrived.
    do {
      awaitsUploads = uploads$.value > 0;
      if (!(await this.saveChanges(isOpen))) return false;
      if (uploads$.value) {
        void this.messages.show(
          $localize`Your changes are saved, but a file is still on its way. Please keep this page open.`,
        );
      }
      await this.pendingEdits.whenUploaded();
    } while (awaitsUploads);
    const hasFailed = isOpen() && this.pendingEdits.failedUploads > failedUploads;
    if (hasFailed) void this.messages.show($localize`Failed to upload. Please try again.`);
    return !hasFailed && !this.hasUnsavedChanges();
  }

  /** Resolves to whether all that was changed before is stored. If not, the save has said why. */
  private async saveChanges(isOpen: () => boolean): Promise<boolean> {
    await this.whenSaved();
    this.pendingEdits.flush();
    const edits = this.changes.edits();
    // A failed import leaves nothing to save, and its message must not give way to that of a save.
    if (isOpen() && this.isStoryDirty()) {
      // A dialog's code may be missing. An error would make the router leave in another way, and ask again.
      await this.saveOnce().catch((error: unknown) => this.errorHandler.handleError(error));
      await this.whenSaved();
    }
    return this.changes.isStored(edits);
  }

  /**
   * Another tab has signed in somebody else, who can't save into the open model. Resolves to the address at which the
   * page starts afresh, or to nothing when the user stays.
   */
  async leaveToOtherUser(user: UserProfile): Promise<string | undefined> {
    const address = location.pathname + location.search;
    const bookmark = this.getOpenBookmark();
    if (!bookmark || !this.hasUnsavedChanges()) return address;
    const data = {
      titleText: $localize`Save Changes`,
      bodyText: $localize`You are now signed in as ${user.email}:email:. Would you like to keep your unsaved changes as a new model in this account?`,
      confirmText: $localize`Save As`,
      cancelText: $localize`Don't Save`,
      miscText: $localize`Cancel`,
    };
    const saves = await firstValueFrom(this.dialogService.openConfirmDialog({ data }).closed);
    if (saves === undefined) return undefined;
    if (!saves) {
      // The browser would ask again.
      this.changes.start();
      return address;
    }
    // A save ends with its user's session.
    await this.whenStored();
    const formerUser = this.store.selectSnapshot(AuthState.getUserProfile);
    this.store.dispatch(new GetUserProfileSuccess(user));
    const saved = await this.saveContent(bookmark, "saveAs");
    // Closed early, the dialog may still be saving.
    await this.whenStored();
    if (saved instanceof Object) return `/studio/edit?id=${saved.id}`;
    if (saved) return address;
    if (!this.hasUnsavedChanges()) return `/studio/edit?id=${this.store.selectSnapshot(StoryState.getStoryId)}`;
    if (formerUser) this.store.dispatch(new GetUserProfileSuccess(formerUser));
    return undefined;
  }

  /** Files that are on their way are stored, too, once they have arrived. */
  async save(type?: SaveType): Promise<void> {
    const { failedUploads, uploads$ } = this.pendingEdits;
    const hadUploads = uploads$.value > 0;
    const isStored = await this.saveOnce(type);
    if (!isStored || !(hadUploads || uploads$.value)) return;
    if (environment.application !== Application.Vond) {
      await this.saveAll(failedUploads);
    } else if (this.hasUnsavedChanges()) {
      // The dialog of another save would come up in the middle of other work.
      void this.messages.show(
        $localize`Your changes are saved, but a file is still on its way. Please save again when it has arrived.`,
      );
    }
  }

  /**
   * One save at a time. Pressed again during a save, it is followed by another one for what was written meanwhile.
   * Resolves to whether the open story was stored by this call.
   */
  private async saveOnce(type?: SaveType): Promise<boolean> {
    if (this.running?.isOpen()) {
      this.running.isRepeated ||= type !== "saveAs";
      return false;
    }
    const run: Run = { isOpen: watchOpening(this.store), isRepeated: false };
    this.running = run;
    run.ended = this.saveUntilStored(run, type);
    try {
      return await run.ended;
    } finally {
      if (this.running === run) this.running = undefined;
    }
  }

  private async saveUntilStored(run: Run, type?: SaveType): Promise<boolean> {
    let saved: unknown;
    do {
      run.isRepeated = false;
      // A dialog that was closed early may still be saving, and give the story another record.
      await this.whenStored();
      const bookmark = run.isOpen() ? this.getOpenBookmark() : undefined;
      saved = bookmark && (await this.saveContent(bookmark, saved ? "save" : type));
    } while (saved && run.isRepeated && run.isOpen() && this.hasUnsavedChanges());
    return !!saved && run.isOpen();
  }

  /** Resolves once no save of the open story runs, nor another one is to follow it. */
  private async whenSaved(): Promise<void> {
    if (this.running?.isOpen()) await this.running.ended?.catch(() => undefined);
    await this.whenStored();
  }

  private whenStored(): Promise<unknown> {
    return firstValueFrom(this.changes.saves$.pipe(filter(({ size }) => !size)));
  }

  /** A model that the user may not edit is saved as a new one, whatever `type` says. */
  async saveContent(bookmark: Bookmark, type?: SaveType): Promise<Bookmark | true | undefined> {
    if (environment.application === Application.Vond) {
      return this.saveModuleDialog(this.store.selectSnapshot(StoryState.getStoryId) ?? bookmark.id);
    }
    return type !== "saveAs" && this.getBookmarkSaveType(bookmark) === "save"
      ? this.saveBookmark(bookmark, true)
      : this.saveBookmarkAs(bookmark);
  }

  async publishBookmark(): Promise<void> {
    const isOpen = watchOpening(this.store);
    // The older of two saves could be stored last, and a first one gives the story another record.
    await this.whenSaved();
    const bookmark = this.getOpenBookmark();
    if (!bookmark || !isOpen() || this.dialogService.openDialogs.length) return;
    const { failedUploads } = this.pendingEdits;
    let published: Bookmark | undefined = bookmark;
    if (this.getBookmarkSaveType(bookmark) === "saveAs") {
      published = await this.saveNewBookmarkDialog(
        bookmark,
        $localize`You must save your changes to publish your model.`,
      );
    } else if (this.hasUnsavedChanges()) {
      const saves = await this.confirmSaveDialog();
      if (saves !== false) published = saves && (await this.saveBookmark(bookmark, true));
    }
    if (!published || !isOpen()) return;
    // A file that was on its way during the save is stored, too, once it has arrived.
    if (published !== bookmark && this.hasUnsavedChanges()) void this.saveAll(failedUploads);
    await this.bookmarkActionsService.publish(published);
  }

  async saveBookmark(bookmark: Bookmark, notify = false): Promise<Bookmark | undefined> {
    this.pendingEdits.flush();
    const { id, title, storedTitle = title, viewMode } = bookmark;
    if (notify) void this.messages.show($localize`Saving "${TextUtils.normalize(title)}:title:"...`);
    const isOpen = watchOpening(this.store);
    const isOwner = this.isBookmarkEditable(bookmark);
    const save = new SaveBookmark({ isOwner, id, title, storedTitle, viewMode }, true, false);
    const { success, error } = await this.request(save, BookmarkSaved, BookmarkSaveFailed);
    if (success || !isOpen()) return success?.bookmark;
    return error instanceof NewerRevisionError ? this.settleVersions(bookmark, error) : undefined;
  }

  /** Another tab or author has saved the model since it was opened. */
  private async settleVersions(bookmark: Bookmark, { revision }: NewerRevisionError): Promise<Bookmark | undefined> {
    const data = {
      titleText: $localize`This model has changed`,
      bodyText: $localize`It was saved in another tab or by somebody else after you opened it. Replacing it discards those changes; "Save As" keeps both versions.`,
      confirmText: $localize`Save As`,
      cancelText: $localize`Replace`,
      miscText: $localize`Cancel`,
    };
    const isOpen = watchOpening(this.store);
    // The question may come while the author types: the next Enter must not press a button.
    const question = this.dialogService.openConfirmDialog({ data, autoFocus: "dialog" });
    const savesCopy = await firstValueFrom(question.closed);
    if (savesCopy === undefined || !isOpen()) return undefined;
    if (savesCopy) return this.saveBookmarkAs(bookmark);
    const open = this.store.selectSnapshot(StoryState.getStory);
    // The author has agreed to replace this revision, but none that is saved after it.
    if (open) this.store.dispatch(new ReplaceTheStory({ ...open, revision }));
    return this.saveBookmark(bookmark, true);
  }

  saveBookmarkAs(bookmark: Bookmark): Promise<Bookmark | undefined> {
    return this.saveNewBookmarkDialog(bookmark);
  }

  getBookmarkSaveType(bookmark?: Bookmark): SaveType {
    return this.isBookmarkEditable(bookmark) ? "save" : "saveAs";
  }

  isBookmarkEditable(bookmark?: Bookmark): boolean {
    const role = this.store.selectSnapshot(AuthState.getUserRole);
    return bookmark?.type === ExportType.Bookmark && canEditItem(role, bookmark);
  }

  async saveNewBookmarkDialog(bookmark: Bookmark, message?: string): Promise<Bookmark | undefined> {
    this.pendingEdits.flush();
    const action = BookmarkAction.SaveFromEdit;
    return (await this.bookmarkActionsService.openSaveDialog({ action, bookmark, message }))?.bookmark;
  }

  /** True for "Save", false for "Don't Save" or when nothing is left to save, nothing when cancelled. */
  confirmSaveDialog(withCancel = false): Promise<boolean | undefined> {
    const data = {
      titleText: $localize`Save Changes`,
      bodyText: $localize`Would you like to save your changes to your model?`,
      confirmText: $localize`Save`,
      confirmColor: "warn",
      cancelText: $localize`Don't Save`,
      miscText: withCancel ? $localize`Cancel` : "",
    };
    // Whoever presses Back twice to leave is asked all the same.
    const question = this.dialogService.openConfirmDialog({ data, closeOnNavigation: !withCancel });
    const { failedUploads } = this.pendingEdits;
    const stored = merge(this.changes.saves$, this.pendingEdits.uploads$).pipe(
      delay(0),
      filter(() => !this.hasUnsavedChanges()),
      // The field of a file that couldn't be uploaded says so, if the user stays.
      map(() => (this.pendingEdits.failedUploads > failedUploads ? undefined : false)),
    );
    // Back may also have closed a dialog that keeps the user here. Nobody waits for the answer then.
    merge(stored, withCancel ? this.stays$ : NEVER)
      .pipe(takeUntil(question.closed))
      .subscribe((answer) => question.close(answer));
    return firstValueFrom(question.closed);
  }

  async saveModuleDialog(id: string, config?: Pick<DialogConfig, "width" | "height">): Promise<true | undefined> {
    this.pendingEdits.flush();
    const loaded = await this.dialogLoader.load(import("../save/save-module-dialog.component"));
    if (!loaded) return undefined;
    const { dialogs, result } = loaded;
    dialogs.closeAll();
    const settings = { id: DialogId.SaveModuleDialog, width: "480px", data: { id }, ...config };
    return firstValueFrom(dialogs.openCustom<true>(result.SaveModuleDialogComponent, settings).closed);
  }

  openKeyboardShortcuts(): void {
    const origin = this.engineService.getElement() ?? document.body;
    this.popupService.open(
      { origin, positions: [CORNER_POSITION], width: 480, height: 480, draggable: true, padded: true },
      { content: StudioShortcutsComponent, title: $localize`Keyboard Shortcuts` },
    );
  }
}
