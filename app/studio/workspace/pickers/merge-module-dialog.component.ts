/*
 * Shows the gallery with the "exports" search and closes with the module that is clicked. The
 * template hands the selection straight to the dialog reference, so no check or store action comes
 * between the click and the result.
 */
import { DialogRef } from "@angular/cdk/dialog";
import { VondSearchConfig } from "@app/bookmarks/search/search.records";
import { Component, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { GalleryContainerComponent } from "@app/library/gallery/gallery-container.component";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { Store } from "@ngxs/store";
import { PICKER_LAYOUT, startImportSearch } from "./model-picker";

/** Closes with the module that is to be merged into the open one. */
@Component({
  selector: "app-merge-module-dialog",
  imports: [DialogHeaderComponent, GalleryContainerComponent],
  template: `
    <app-dialog-header><ng-container i18n>Merge Module</ng-container></app-dialog-header>
    <app-gallery-container
      class="-mx-6 -mb-6 h-auto! border-t border-line"
      contentType="module"
      [actionMode]="actionMode"
      [application]="application"
      (selectBookmark)="dialogRef.close($event)"
    />
  `,
  host: { "[class]": "layout" },
})
export class MergeModuleDialogComponent {
  /**
   * Protected rather than private because the template itself calls `close` on it.
   */
  protected readonly dialogRef = inject<DialogRef<Bookmark>>(DialogRef);
  protected readonly layout = PICKER_LAYOUT;
  protected readonly actionMode = GalleryActionMode.Import;
  protected readonly application = environment.application;

  constructor() {
    // Besides setting the search, this switches off card and bulk actions, and replaces a sort
    // order that this type of search does not offer. The store is needed only here, so it is not
    // kept in a field.
    startImportSearch(inject(Store), new VondSearchConfig("exports"));
  }
}
