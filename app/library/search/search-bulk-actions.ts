/*
 * Works out which bulk actions fit the current search and runs the chosen one on the checked
 * models. The gallery state in the store is what the parts share: one subscription writes the
 * offered actions into it, two others end selecting or clear the ticks as it changes. A chosen
 * action goes from handleBulkAction to performBulkAction, which either exports through
 * SearchService or opens a dialog by openDialog. The truthiness of what comes back decides whether
 * the ticks are cleared.
 */
import { BreakpointObserver } from "@angular/cdk/layout";
import type { DialogConfig, DialogRef } from "@angular/cdk/dialog";
import type { ComponentType } from "@angular/cdk/portal";
import { Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { AuthState } from "@app/auth/auth.state";
import { canBulkAddToLibrary, canBulkExportCsv, canBulkManage } from "@app/auth/permissions";
import { SearchType } from "@app/bookmarks/search/search.records";
import { environment } from "@app/core/environment/environment";
import { Platform } from "@app/core/environment/environment.types";
import type { UserRole } from "@app/core/records/team.records";
import { MessageService } from "@app/core/events/message.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { Store } from "@ngxs/store";
import { combineLatest, distinctUntilChanged, filter, firstValueFrom, skip } from "rxjs";
import { BulkAction, type BulkActionEvent, bulkActionEntries } from "../bulk/bulk-action";
import { GalleryActions } from "../state/gallery.actions";
import { SMALL_SCREEN } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { isSameSearch } from "../state/same-search";
import { SearchService } from "./search.service";

/** The bulk actions of a kind of search, in menu order. */
function getOfferedBulkActions(
  type: SearchType | undefined,
  role: UserRole | undefined,
  hasCollections: boolean,
): BulkAction[] {
  // An array of one or none, so that it can be spread in front of the other actions without a
  // condition in each case.
  const exporting = canBulkExportCsv(role) ? [BulkAction.ExportCSV] : [];
  switch (type) {
    case SearchType.Private:
      return [...exporting, BulkAction.Delete];
    case SearchType.Organization:
    case SearchType.Collection:
      // With a role that may export but not manage, this gives ExportCSV and Delete; canBulkManage
      // also gets to know whether the team has collections.
      return [...exporting, BulkAction.Delete, ...(canBulkManage(role, hasCollections) ? [BulkAction.Manage] : [])];
    case SearchType.Category:
      return [...exporting, ...(canBulkAddToLibrary(role) ? [BulkAction.AddToLibrary] : [])];
    // Community, Internal and Vond searches end here, as does a state without a search. The empty
    // list switches the bar off in updateBulkActions.
    default:
      return [];
  }
}

/** Decides which bulk actions the search page offers, and carries them out. */
@Injectable()
export class SearchBulkActions {
  private readonly store = inject(Store);
  private readonly search = inject(SearchService);
  private readonly messages = inject(MessageService);
  private readonly dialogLoader = inject(DialogLoader);

  /**
   * Both methods need the injection context of the constructor: they call takeUntilDestroyed
   * without a DestroyRef, and the first one also calls inject. Called later, they would throw.
   */
  constructor() {
    this.updateBulkActions();
    this.keepBulkActionsUpdated();
  }

  async handleBulkAction({ name }: BulkActionEvent): Promise<void> {
    try {
      // A dialog that closes without a result gives undefined, so the ticks stay and the user can
      // go on with the same selection.
      if (await this.performBulkAction(name)) this.store.dispatch(new GalleryActions.UncheckAll());
    } catch {
      const { label } = bulkActionEntries[name];
      await this.messages.show($localize`There was an error performing the specified bulk action: "${label}:action:".`);
    }
  }

  /** Resolves to something truthy when the action was carried out. */
  private async performBulkAction(name: BulkAction): Promise<unknown> {
    // Read before anything is awaited, so the action follows the search that was shown when the
    // user chose it.
    const config = this.store.selectSnapshot(GalleryState.getSearchConfig);
    switch (name) {
      case BulkAction.ExportCSV:
        // Category searches export rows that are built in the browser; the other kinds pass their
        // bookmarks on in an ExportBookmarks action.
        if (config?.type === SearchType.Category) await this.search.exportModulesToCSV();
        else this.search.exportBookmarksToCSV();
        return true;
      case BulkAction.AddToLibrary:
        return this.openDialog(
          import("../bulk/bulk-add-model-dialog.component").then((file) => file.BulkAddModelDialogComponent),
          (bookmarks) => ({ id: DialogId.BulkAddModelDialog, width: "512px", data: { bookmarks } }),
        );
      case BulkAction.Delete:
        // Only the user's own models reach the dialog: of five ticked models with two owned, it
        // gets two.
        return this.openDialog(
          import("@app/publish/save/delete-bookmarks-dialog.component").then(
            (file) => file.DeleteBookmarksDialogComponent,
          ),
          (bookmarks) => ({
            id: DialogId.BulkDeleteModelDialog,
            width: "520px",
            data: { bookmarks: bookmarks.filter(({ is_owner }) => is_owner) },
          }),
        );
      case BulkAction.Manage: {
        // Manage is offered for organizations too, where there is no collection to name and the
        // dialog gets undefined.
        const collectionId = config?.type === SearchType.Collection ? config.collectionId : undefined;
        return this.openDialog(
          import("../bulk/bulk-update-dialog.component").then((file) => file.BulkUpdateDialogComponent),
          (bookmarks) => ({
            id: DialogId.BulkUpdateDialog,
            width: "512px",
            disableClose: true,
            data: { bookmarks, collectionId },
          }),
        );
      }
    }
  }

  /** For the models that are ticked when the dialog's code has come. */
  private async openDialog(
    code: Promise<ComponentType<unknown>>,
    configure: (bookmarks: Bookmark[]) => DialogConfig<unknown, DialogRef<unknown, unknown>>,
  ): Promise<unknown> {
    // The ticks are read after this wait, not before it, so a model unticked during loading is
    // left out. If nothing was loaded or nothing is ticked any more, no dialog opens and the
    // result is undefined.
    const loaded = await this.dialogLoader.load(code);
    const bookmarks = this.search.getCheckedResults();
    return loaded && bookmarks.length
      ? firstValueFrom(loaded.dialogs.openCustom(loaded.result, configure(bookmarks)).closed)
      : undefined;
  }

  private updateBulkActions(): void {
    // Emits once all four sources have a value, and again whenever one of them changes, for
    // instance when the window is narrowed or the collections arrive.
    combineLatest([
      inject(BreakpointObserver).observe(SMALL_SCREEN),
      this.store.select(GalleryState.getSearchType),
      this.store.select(AuthState.getUserRole),
      this.store.select(OrganizationsState.getCollections),
    ])
      .pipe(takeUntilDestroyed())
      .subscribe(([{ matches: isSmall }, type, role, collections]) => {
        const items = getOfferedBulkActions(type, role, !!collections?.length);
        // All three conditions must hold. On a small screen with two items, the state still gets
        // both items, but with enabled and active false. When enabled is true, the spread adds no
        // active key, so this update doesn't itself start or end selecting.
        const enabled = items.length > 0 && !isSmall && environment.platform === Platform.Web;
        // Without the bar there would be no way out of selecting.
        this.store.dispatch(new GalleryActions.SetBulkActions({ enabled, items, ...(!enabled && { active: false }) }));
      });
  }

  private keepBulkActionsUpdated(): void {
    // A store selection emits its current value on subscribing; skip(1) drops that one, so the
    // ticks are cleared when selecting ends and not at the start.
    this.store
      .select(GalleryState.getBulkActionsActive)
      .pipe(
        skip(1),
        filter((active) => !active),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.store.dispatch(new GalleryActions.UncheckAll()));
    // The first configuration passes too, so selecting is off from the start. Later ones count
    // only if isSameSearch tells them apart from the one before. If selecting was on, setting
    // active to false also sets off the subscription above, which clears the ticks.
    this.store
      .select(GalleryState.getSearchConfig)
      .pipe(distinctUntilChanged(isSameSearch), takeUntilDestroyed())
      .subscribe(() => this.store.dispatch(new GalleryActions.SetBulkActions({ active: false })));
  }
}
