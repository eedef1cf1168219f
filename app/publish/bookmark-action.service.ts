/*
 * Works out which actions a user may take on a model, and carries them out. The kind of model
 * gives an ordered list of candidates, which is then filtered by application, caller options,
 * permissions and screen; an action picked from it goes through handleBookmarkAction to the method
 * that runs it. Most of these methods open a dialog whose code is loaded on demand, and those that
 * save share openSaveDialog. Store values are read as snapshots at the time of the call, so a list
 * doesn't follow later changes and has to be asked for again. Between calls the service keeps no
 * state of its own but the pending link copy.
 */
import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { openTab } from "@app/core/util/open-tab";
import type { UserRole } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { AuthState } from "@app/auth/auth.state";
import {
  canAddToMyLibrary,
  canCopyUrl,
  canDelete,
  canDuplicate,
  canEdit,
  canEditItem,
  canManage,
  canPublish,
  canReadChapters,
  canSaveFromView,
  hiddenChaptersText,
  isTeamModule,
} from "@app/auth/permissions";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { environment } from "@app/core/environment/environment";
import { Platform } from "@app/core/environment/environment.types";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { Application } from "@app/core/environment/application";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { isQuizModule } from "@app/core/records/content-item";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { WidgetShareType } from "@app/core/view/publish.records";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { MessageService } from "@app/core/events/message.service";
import { ClipboardService } from "@app/ui/clipboard.service";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { Store } from "@ngxs/store";
import { type Subscription, firstValueFrom, lastValueFrom, switchMap } from "rxjs";
import { PublishService } from "./embed/publish.service";
import { PublishState } from "./embed/publish.state";
import { getPublisher } from "./embed/publisher";
import type { SaveDialogData, SaveDialogResult } from "./save/save-dialog.records";
import { ShareService } from "./share/share.service";

/**
 * Leaving out includeActions keeps all candidates, while an empty list there removes them all. An
 * action named in both lists is excluded.
 */
export interface BookmarkActionOptions {
  includeActions?: readonly BookmarkAction[];
  excludeActions?: readonly BookmarkAction[];
}

/**
 * The flag is compared with true, so a model without it counts as not being collection content.
 */
type Model = Bookmark & { collection_content?: boolean };

/** They give the user the model's chapters, or a copy with them. */
const chapterActions = [
  BookmarkAction.Edit,
  BookmarkAction.AddToMyLibrary,
  BookmarkAction.SaveFromView,
  BookmarkAction.Duplicate,
];

/**
 * Dropped below 960px, and at any width on platforms other than the web.
 */
const wideScreenActions = [BookmarkAction.Edit, BookmarkAction.Publish, BookmarkAction.Manage];
/**
 * Dropped at any width where environment.native is set. Manage isn't listed, so there it still
 * depends on width and platform.
 */
const browserActions = [BookmarkAction.Edit, BookmarkAction.Publish];

/** Decides what somebody may do with a model, and does it. */
@Injectable({ providedIn: "root" })
export class BookmarkActionService {
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);
  private readonly bookmarksService = inject(BookmarksService);
  private readonly publishService = inject(PublishService);
  private readonly shareService = inject(ShareService);
  private readonly clipboardService = inject(ClipboardService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly messages = inject(MessageService);
  private readonly dialogLoader = inject(DialogLoader);
  /**
   * The latest copyURL request, kept so that the next one can cancel it; undefined until the
   * first.
   */
  private linkCopying?: Subscription;

  /** The actions in the order in which they show. */
  getBookmarkActions(
    role: UserRole | undefined,
    bookmark: Model | undefined,
    hasOrganization: boolean,
    { includeActions, excludeActions = [] }: BookmarkActionOptions = {},
  ): BookmarkAction[] {
    const isVond = environment.application === Application.Vond;
    // An absent model gives an empty list rather than an error, so callers can ask before theirs
    // has loaded.
    if (!bookmark || (this.bookmarksService.isTovrelModel(bookmark) && !isVond)) return [];
    // Measured once per call: resizing the window changes nothing until the list is built again.
    // 959px is still narrow, 960px isn't.
    const isNarrow = window.matchMedia("(max-width: 959px)").matches || environment.platform !== Platform.Web;
    // Filtering keeps the candidates' order. With every permission, an organization, no options
    // and an 800px web window, an own bookmark starts as SaveFromView, Edit, Publish, CopyURL,
    // Manage, Duplicate, Delete and ends as SaveFromView, CopyURL, Duplicate, Delete.
    return this.getCandidates(role, bookmark).filter(
      (action) =>
        (!isVond || action === BookmarkAction.View || action === BookmarkAction.Edit) &&
        !excludeActions.includes(action) &&
        (!includeActions || includeActions.includes(action)) &&
        this.isAllowed(action, role, bookmark, hasOrganization) &&
        !(isNarrow && wideScreenActions.includes(action)) &&
        !(environment.native && browserActions.includes(action)),
    );
  }

  /**
   * The kind is passed separately because getCandidates treats some bookmarks as modules. The
   * early returns for modules ask no permission; within getBookmarkActions, isAllowed does that
   * afterwards.
   */
  getBookmarkShareActions(bookmark: Model, kind: string): BookmarkAction[] {
    if (kind === "module") {
      // Any truthy level leaves Publish alone, even for collection content, because this test
      // comes first.
      if (bookmark.module_accessor_level) return [BookmarkAction.Publish];
      // A module that is collection content falls through to the list by role below, where its
      // kind keeps Share out.
      if (bookmark.collection_content !== true) return [BookmarkAction.Publish, BookmarkAction.Share];
    }
    // These come from the store, not from the arguments of getBookmarkActions, which tests its own
    // role and organization afterwards. For the list below, Publish and CopyURL therefore have to
    // pass with both.
    const role = this.store.selectSnapshot(AuthState.getUserRole);
    const hasOrganization = this.store.selectSnapshot(OrganizationsState.hasOrganization);
    return [
      ...(canPublish(role) ? [BookmarkAction.Publish] : []),
      ...(canCopyUrl(role, bookmark, hasOrganization) ? [BookmarkAction.CopyURL] : []),
      ...(!hasOrganization && kind === "bookmark" ? [BookmarkAction.Share] : []),
    ];
  }

  /** Two buttons, and the rest in a menu. */
  getBookmarkActionsGrouping(actions: readonly BookmarkAction[]) {
    // The order of the list decides what becomes a button: five actions give two buttons and three
    // menu entries, and with two or fewer the menu is empty.
    return { mainActions: actions.slice(0, 2), moreActions: actions.slice(2) };
  }

  /**
   * The gallery mode wins over the model, and a quiz over a tour, so a quiz that also has a tour
   * reads "Take Quiz".
   */
  getBookmarkPrimaryActionLabel(bookmark: Bookmark, mode?: GalleryActionMode): string {
    if (mode === GalleryActionMode.Select) return $localize`Select`;
    if (mode === GalleryActionMode.Import) return $localize`Import`;
    // A quiz module qualifies by itself; another model needs both a quiz and the quiz view mode.
    if (isQuizModule(bookmark) || (bookmark.quiz && bookmark.viewMode === BookmarkViewMode.Quiz))
      return $localize`Take Quiz`;
    const label = bookmark.tour ? $localize`View Tour` : $localize`View`;
    // The ":action:" part names the placeholder for translators and isn't shown: a tour reads
    // "View Tour in XR".
    return this.opensOnTovrel(bookmark) ? $localize`${label}:action: in XR` : label;
  }

  /**
   * Returns what the chosen method returns, which is nothing for View and CopyURL and a promise
   * for the others, hence unknown. Beyond the chapters rule it asks no permission, so the caller
   * offers only actions that are allowed.
   */
  handleBookmarkAction(action: BookmarkAction, bookmark: Bookmark): unknown {
    const role = this.store.selectSnapshot(AuthState.getUserRole);
    // The role is read anew here, so a change since the list was built counts. Actions such as
    // Delete and Publish aren't in chapterActions and go ahead even when the chapters are hidden.
    if (chapterActions.includes(action) && !canReadChapters(role, bookmark)) {
      return this.messages.show(hiddenChaptersText);
    }
    switch (action) {
      case BookmarkAction.View:
        return this.view(bookmark);
      case BookmarkAction.Edit:
        return this.edit(bookmark);
      case BookmarkAction.Manage:
        return this.manage(bookmark);
      case BookmarkAction.Delete:
        return this.delete(bookmark);
      case BookmarkAction.CopyURL:
        return this.copyURL(bookmark);
      case BookmarkAction.Duplicate:
        return this.duplicate(bookmark);
      case BookmarkAction.AddToMyLibrary:
        return this.addToMyLibrary(bookmark);
      case BookmarkAction.SaveFromEdit:
        return this.saveFromEdit(bookmark);
      case BookmarkAction.SaveFromView:
        return this.saveFromView(bookmark);
      case BookmarkAction.Share:
        return this.share(bookmark);
      case BookmarkAction.Publish:
        return this.publish(bookmark);
    }
  }

  /** Call it within the click: browsers refuse a tab that is opened later. */
  view(bookmark: Bookmark): void {
    const { id, title } = bookmark;
    const lang = this.store.selectSnapshot(AuthState.getUserLanguage);
    // The first match wins: an unavailable model opens nothing, and a custom widget opens its own
    // URL even on the display device.
    if (bookmark.unavailable) {
      void this.messages.show($localize`Error opening "${title}:title:", it is unavailable.`);
    } else if (this.publishService.isCustomWidget(bookmark.embed_url_path ?? "")) {
      // Uses fresh default options, not those of the organization that copyURL takes from the
      // store.
      const isOpen = openTab(this.publishService.getWidgetURL(bookmark, bookmark.embed_url ?? "", new WidgetOptions()));
      void this.messages.show(
        isOpen
          ? $localize`"${title}:title:" loaded in a new tab.`
          : $localize`Error launching "${title}:title:" in a new tab.`,
      );
    } else if (this.opensOnTovrel(bookmark)) {
      openTab(this.publishService.buildWidgetURL("tovrel-viewer", new Map(Object.entries({ id, lang }))));
    } else {
      // Angular's router leaves undefined query parameters out of the URL, whereas false would
      // appear in it as "quiz=false".
      const quiz = isQuizModule(bookmark) ? true : undefined;
      void this.router.navigate(["/view"], { queryParams: { id, lang, quiz } });
    }
  }

  edit(bookmark: Bookmark): Promise<boolean> {
    return this.router.navigate(["/studio/edit"], { queryParams: { id: bookmark.id } });
  }

  /**
   * Returns at once; the user learns the outcome from a message. A request that a later call
   * cancels shows none, because unsubscribing triggers neither handler.
   */
  copyURL(bookmark: Bookmark): void {
    const path = this.store.selectSnapshot(PublishState.getWidgetURL);
    const options = this.store.selectSnapshot(OrganizationsState.getWidgetOptions);
    // A slow answer for one model mustn't replace the link to another that was copied since.
    this.linkCopying?.unsubscribe();
    this.linkCopying = this.publishService
      .generateWidgetURL(bookmark, path, options, null, WidgetShareType.Single, getPublisher(this.store))
      .pipe(switchMap((url) => this.clipboardService.copyToClipboard(url, "url")))
      .subscribe({
        // A copy that reports false arrives here too, as it isn't an error of the stream.
        next: (isCopied) => {
          void this.messages.show(
            isCopied ? $localize`Successfully copied link to clipboard.` : $localize`Unable to copy link to clipboard.`,
          );
          this.analytics.track("Publish - Success", { type: "url", source: "bookmark-action" });
        },
        // Reached when generating the URL fails, and also when the clipboard call throws.
        error: () => void this.messages.show($localize`Unable to generate URL.`),
      });
  }

  async share(bookmark: Bookmark): Promise<void> {
    const shareLink = this.shareService.generateShareLink(
      bookmark,
      this.store.selectSnapshot(AuthState.getUserLanguage),
    );
    // Inside the app the native sharing takes the place of the dialog, whose code then isn't
    // loaded at all.
    if (this.clipboardService.isInsideApp()) return this.clipboardService.nativeShareLink(shareLink);
    // The loader may come back with nothing; then no dialog opens and the method ends quietly. The
    // other dialogs here follow the same pattern.
    const loaded = await this.dialogLoader.load(import("./share/share-url-dialog.component"));
    const description = $localize`Anyone with the link can view this 3D model. They will need to create an account for full access.`;
    loaded?.dialogs.openCustom(loaded.result.ShareUrlDialogComponent, {
      id: DialogId.ShareUrlDialog,
      width: "480px",
      maxWidth: "90vw",
      data: { title: $localize`Share`, description, shareLink },
    });
  }

  async publish(bookmark: Bookmark): Promise<void> {
    const loaded = await this.dialogLoader.load(import("./embed/panel/publish-dialog.component"));
    // Serves as both width and maximum: a 1280px window gives a 1200px dialog.
    const width = "calc(100vw - 80px)";
    loaded?.dialogs.openCustom(loaded.result.PublishDialogComponent, {
      id: DialogId.PublishDialog,
      width,
      maxWidth: width,
      ariaModal: true,
      data: { bookmark },
    });
  }

  /**
   * Deletes nothing itself. It opens the dialog for bulk deletion with a list of one, and the
   * promise resolves once that is open, without telling what the user chose.
   */
  async delete(bookmark: Bookmark): Promise<void> {
    const loaded = await this.dialogLoader.load(import("./save/delete-bookmarks-dialog.component"));
    loaded?.dialogs.openCustom(loaded.result.DeleteBookmarksDialogComponent, {
      id: DialogId.BulkDeleteModelDialog,
      data: { bookmarks: [bookmark] },
    });
  }

  /** Shows the model as it is now: saving what an old list says would undo changes made elsewhere. */
  async manage(bookmark: Bookmark): Promise<SaveDialogResult | undefined> {
    // Only the type "bookmark" is read again; others are used as passed. The default value turns a
    // stream that completes empty into undefined, where lastValueFrom would otherwise reject, so
    // that case reaches the message below.
    const reading =
      bookmark.type === "bookmark"
        ? lastValueFrom(this.bookmarksService.getBookmarkModel(bookmark.id), { defaultValue: undefined })
        : bookmark;
    const loaded = await this.dialogLoader.load(reading);
    // Two kinds of nothing: without a loader result the method ends silently, while a finished
    // load that found no model is reported to the user.
    if (!loaded) return undefined;
    if (loaded.result) return this.openSaveDialog({ bookmark: loaded.result, action: BookmarkAction.Manage });
    await this.messages.show($localize`This model could not be loaded.`);
    return undefined;
  }

  /**
   * Unlike manage, this takes the model as passed, without reading it again, as do the methods
   * below. The action tells the shared dialog which kind of saving is meant.
   */
  duplicate(bookmark: Bookmark): Promise<SaveDialogResult | undefined> {
    return this.openSaveDialog({ bookmark, action: BookmarkAction.Duplicate });
  }

  addToMyLibrary(bookmark: Bookmark): Promise<SaveDialogResult | undefined> {
    return this.openSaveDialog({ bookmark, action: BookmarkAction.AddToMyLibrary });
  }

  saveFromEdit(bookmark: Bookmark): Promise<SaveDialogResult | undefined> {
    return this.openSaveDialog({ bookmark, action: BookmarkAction.SaveFromEdit });
  }

  saveFromView(bookmark: Bookmark): Promise<SaveDialogResult | undefined> {
    return this.openSaveDialog({ bookmark, action: BookmarkAction.SaveFromView });
  }

  /** Closes every other dialog. Resolves with the success action, or with nothing when the user cancels. */
  async openSaveDialog(data: SaveDialogData): Promise<SaveDialogResult | undefined> {
    const loaded = await this.dialogLoader.load(import("./save/save-bookmark-dialog.component"));
    if (!loaded) return undefined;
    const { dialogs, result } = loaded;
    // Comes after the load, so that a dialog whose code can't be loaded leaves the others open.
    dialogs.closeAll();
    const config = { id: DialogId.SaveBookmarkDialog, width: "512px", data };
    // Settles when the dialog closes, so whoever awaits a save or manage call waits for the user.
    return firstValueFrom(dialogs.openCustom<SaveDialogResult>(result.SaveBookmarkDialogComponent, config).closed);
  }

  /** The application runs on the partner's display device. */
  isTovrelDevice(): boolean {
    // Read from storage on every call, so setting or clearing the flag takes effect without a
    // restart.
    return !!this.storage.getLocalItem(LocalStorageKey.TovrelDevice);
  }

  /**
   * Shared by the label and by view, so that the button promises XR exactly when the viewer for it
   * is tried for an ordinary model. On other devices such a model opens in the normal view.
   */
  private opensOnTovrel(bookmark: Bookmark): boolean {
    return this.bookmarksService.isTovrelModel(bookmark) && this.isTovrelDevice();
  }

  private getCandidates(role: UserRole | undefined, bookmark: Model): BookmarkAction[] {
    // Somebody else's public model that the role can't edit is offered like a module: it can be
    // added to the library, but not duplicated or deleted.
    const isPublicForeign = bookmark.tags.includes("public") && !bookmark.is_owner && !canEditItem(role, bookmark);
    const kind = isPublicForeign ? "module" : bookmark.type;
    const { SaveFromView, Edit, Manage, AddToMyLibrary, Duplicate, Delete } = BookmarkAction;
    const shareActions = this.getBookmarkShareActions(bookmark, kind);
    if (kind === "module") {
      // AddToMyLibrary and SaveFromView stand first because the grouping turns the first two
      // remaining actions into buttons.
      return [AddToMyLibrary, SaveFromView, Edit, ...shareActions, ...(isTeamModule(bookmark) ? [Manage] : [])];
    }
    // A type other than these two has no candidates, and so no actions.
    return kind === "bookmark" ? [SaveFromView, Edit, ...shareActions, Manage, Duplicate, Delete] : [];
  }

  private isAllowed(
    action: BookmarkAction,
    role: UserRole | undefined,
    bookmark: Model,
    hasOrganization: boolean,
  ): boolean {
    switch (action) {
      case BookmarkAction.Edit:
        return canEdit(role);
      case BookmarkAction.Delete:
        return canDelete(role, bookmark);
      case BookmarkAction.Duplicate:
        return canDuplicate(role, bookmark);
      case BookmarkAction.AddToMyLibrary:
        return canAddToMyLibrary(role, bookmark);
      case BookmarkAction.SaveFromView:
        // The answer depends on the current route, so a list built before a navigation may no
        // longer fit.
        return canSaveFromView(role, bookmark, this.router.url);
      case BookmarkAction.Manage:
        return canManage(role, bookmark);
      case BookmarkAction.CopyURL:
        return canCopyUrl(role, bookmark, hasOrganization);
      case BookmarkAction.Share:
        // Looks at the type, not at the kind from getCandidates: a foreign public bookmark gets
        // Share as a module would, but loses it here when there is an organization.
        return bookmark.type === "module" || (!hasOrganization && bookmark.type === "bookmark");
      case BookmarkAction.Publish:
        return canPublish(role);
      // An action without a case passes, so a new one that needs a permission needs its own case
      // above.
      default:
        return true;
    }
  }
}
