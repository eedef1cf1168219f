/*
 * Lets the user pick a model from the gallery and passes it to the action service for editing. The
 * dialog data decide both the search and its sort order, which the constructor puts into the store
 * for the gallery to use. The dialog closes without a result, since the opening is done by the
 * service and not by the caller.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import {
  CategorySearchConfig,
  OrganizationSearchConfig,
  PrivateSearchConfig,
  type SearchConfig,
} from "@app/bookmarks/search/search.records";
import { sortMostRecent, sortRelevance } from "@app/bookmarks/search/sort-options";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { GalleryActions } from "@app/library/state/gallery.actions";
import { BookmarkActionService } from "@app/publish/bookmark-action.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Component, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { GalleryContainerComponent } from "@app/library/gallery/gallery-container.component";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { Store } from "@ngxs/store";
import { PICKER_LAYOUT, createSearchOptions } from "./model-picker";

/**
 * What the caller chooses before the gallery appears. For modules only `contentType` counts.
 */
export interface OpenModelDialogData {
  contentType: "module" | "bookmark";
  /**
   * Read only when `contentType` is "bookmark"; the search for modules ignores it.
   */
  bookmarkType: "private" | "organization";
}

/** Opens the chosen model in the studio. */
@Component({
  selector: "app-open-model-dialog",
  imports: [DialogHeaderComponent, GalleryContainerComponent],
  template: `
    <app-dialog-header><ng-container i18n>Select a Model</ng-container></app-dialog-header>
    <app-gallery-container
      class="-mx-6 -mb-6 h-auto! border-t border-line"
      [actionMode]="actionMode"
      [actionsEnabled]="false"
      [application]="application"
      [contentType]="data.contentType"
      [disableNavClose]="true"
      (selectBookmark)="handleSelect($event)"
    />
  `,
  host: { "[class]": "layout" },
})
export class OpenModelDialogComponent {
  private readonly store = inject(Store);
  private readonly bookmarkActionsService = inject(BookmarkActionService);
  private readonly dialogRef = inject(DialogRef);

  protected readonly data = inject<OpenModelDialogData>(DIALOG_DATA);
  protected readonly layout = PICKER_LAYOUT;
  protected readonly actionMode = GalleryActionMode.Select;
  protected readonly application = environment.application;

  constructor() {
    // Modules are sorted by relevance, bookmarks with the most recent first.
    const sortBy = this.data.contentType === "module" ? sortRelevance : sortMostRecent;
    this.store.dispatch(new GalleryActions.SetSearchConfig(this.getSearchConfig()));
    // Set unconditionally, so a query, order or page left by an earlier gallery is dropped: the
    // list begins at offset 0 with 25 entries and an empty query.
    this.store.dispatch(new GalleryActions.SetSearchOptions(createSearchOptions(sortBy)));
  }

  protected handleSelect(model: Bookmark): void {
    this.bookmarkActionsService.handleBookmarkAction(BookmarkAction.Edit, model);
    this.dialogRef.close();
  }

  /**
   * Modules come from all categories. Bookmarks come from the organization only if that was asked
   * for and one is present in the store; asking for "organization" without one falls back to the
   * private search.
   */
  private getSearchConfig(): SearchConfig {
    if (this.data.contentType === "module") return new CategorySearchConfig("all");
    const organization = this.store.selectSnapshot(OrganizationsState.getOrganization);
    return this.data.bookmarkType === "organization" && organization
      ? new OrganizationSearchConfig(organization.id)
      : new PrivateSearchConfig();
  }
}
