/*
 * Reads the checked models from the gallery state and exports them in one of two ways. For
 * modules, it builds the rows itself, turns them into CSV text and saves a file in the browser.
 * For bookmarks, it gathers the models and the settings of team and user into one action and
 * leaves the rest to the action's handler. Each call reads the store afresh, so no selection is
 * kept between calls.
 */
import { Injectable, inject } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { hasViewerLinkAccess } from "@app/auth/permissions";
import { ExportBookmarks } from "@app/bookmarks/bookmarks.actions";
import { getBookmarkAnatomyCategory, getBookmarkSpecialty } from "@app/bookmarks/search/category-tree";
import { type CsvColumn, exportCsv } from "@app/core/util/csv";
import { saveFile } from "@app/core/util/save-file";
import { APP_BASE_URL, VIEWER_BASE_URL } from "@app/publish/embed/base-urls";
import { PublishState } from "@app/publish/embed/publish.state";
import type { Bookmark } from "@app/story/open/bookmark";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Store } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { GalleryState } from "../state/gallery.state";

/**
 * Each field must be a key that toRow writes. The rows are plain string records, so the type check
 * wouldn't notice a misspelt one.
 */
const columns: CsvColumn<Record<string, string>>[] = [
  { label: "Model Title", field: "title" },
  { label: "Specialty", field: "specialty" },
  { label: "Category", field: "category" },
  { label: "Xandu Viewer Link", field: "viewerLink" },
  { label: "Web App Link", field: "appLink" },
  { label: "Animated", field: "animated" },
  { label: "Tour", field: "tour" },
  { label: "Created Date", field: "created" },
];

/** Exports the search page's checked models. */
@Injectable({ providedIn: "root" })
export class SearchService {
  private readonly store = inject(Store);
  private readonly appBaseUrl = inject(APP_BASE_URL);
  private readonly viewerBaseUrl = inject(VIEWER_BASE_URL);

  /**
   * A snapshot, not a live list: code that waits for something should call it after the wait, as
   * the dialogs of the bulk actions do.
   */
  getCheckedResults(): Bookmark[] {
    return this.store.selectSnapshot(GalleryState.getCheckedItems);
  }

  async exportModulesToCSV(): Promise<void> {
    const rows = this.getCheckedResults().map((item) => this.toRow(item));
    // The rows contain the viewer link in any case; leaving out its column is what keeps it from
    // users without access.
    const offered = columns.filter(({ field }) => field !== "viewerLink" || hasViewerLinkAccess());
    const text = await firstValueFrom(exportCsv(rows, offered));
    // toISOString counts in UTC, and its first ten characters are year, month and day, so the name
    // carries the UTC day.
    saveFile(
      new Blob([text], { type: "text/csv;charset=utf-8" }),
      `Kestrovane-Library-${new Date().toISOString().slice(0, 10)}.csv`,
    );
  }

  exportBookmarksToCSV(): void {
    const { store } = this;
    // The arguments go by position, so their order must follow the action's constructor. Missing
    // collections become an empty list, and missing app features count as no offline packages,
    // since only a literal true passes.
    store.dispatch(
      new ExportBookmarks(
        this.getCheckedResults(),
        store.selectSnapshot(OrganizationsState.getOrganization)?.id,
        store.selectSnapshot(OrganizationsState.getCollections) ?? [],
        store.selectSnapshot(PublishState.getWidgetURL),
        store.selectSnapshot(AuthState.getUserLanguage),
        store.selectSnapshot(AuthState.getSelectedUserApp),
        store.selectSnapshot(OrganizationsState.getWidgetOptions) ?? undefined,
        store.selectSnapshot(OrganizationsState.getAppFeatures)?.offlinePkgGen === true,
        store.selectSnapshot(OrganizationsState.getSelectedOrganizationProductAccountId),
      ),
    );
  }

  private toRow(item: Bookmark): Record<string, string> {
    // Encodes everything but the slashes: "client/a b" becomes "client/a%20b". Both links use this
    // form.
    const id = encodeURIComponent(item.id).replaceAll("%2F", "/");
    // Each missing value becomes an empty string, so the row has the same keys for every model.
    return {
      title: item.title,
      specialty: getBookmarkSpecialty(item)?.title ?? "",
      category: getBookmarkAnatomyCategory(item)?.title ?? "",
      viewerLink: `${this.viewerBaseUrl}/?id=${id}`,
      appLink: `${this.appBaseUrl}/view?id=${id}`,
      animated: item.animated ? "yes" : "no",
      tour: item.tour ? "yes" : "no",
      created: item.create_date_time ?? "",
    };
  }
}
