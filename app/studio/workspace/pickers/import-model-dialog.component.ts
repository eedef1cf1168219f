/*
 * Offers the gallery as a picker and closes with the chosen model; a dismissed dialog has no
 * result. The constructor starts a search in the store and then follows the store's search
 * configuration, which the gallery can change through its source picker. Each new configuration
 * decides the content type shown, and a Vond search is also remembered for the next time. A choice
 * passes a check of the user's role before the dialog closes.
 */
import { DialogRef } from "@angular/cdk/dialog";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { AuthState } from "@app/auth/auth.state";
import { canReadChapters, hiddenChaptersText } from "@app/auth/permissions";
import {
  CategorySearchConfig,
  type SearchConfig,
  SearchType,
  VondSearchConfig,
} from "@app/bookmarks/search/search.records";
import { Application } from "@app/core/environment/application";
import { MessageService } from "@app/core/events/message.service";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { GalleryActions } from "@app/library/state/gallery.actions";
import { GalleryState } from "@app/library/state/gallery.state";
import { Component, inject, signal } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { GalleryContainerComponent } from "@app/library/gallery/gallery-container.component";
import type { Bookmark } from "@app/story/open/bookmark";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { distinctUntilChanged, filter } from "rxjs";
import { PICKER_LAYOUT, startImportSearch } from "./model-picker";

/** Closes with the model whose chapters are to be added to the open story. */
@Component({
  selector: "app-import-model-dialog",
  imports: [DialogHeaderComponent, GalleryContainerComponent],
  template: `
    <app-dialog-header><ng-container i18n>Import Chapters</ng-container></app-dialog-header>
    <app-gallery-container
      class="-mx-6 -mb-6 h-auto! border-t border-line"
      [actionMode]="actionMode"
      [actionsEnabled]="false"
      [application]="application"
      [contentType]="contentType()"
      [showSourcePicker]="true"
      (selectBookmark)="handleSelect($event)"
    />
  `,
  host: { "[class]": "layout" },
})
export class ImportModelDialogComponent {
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);
  private readonly messages = inject(MessageService);
  private readonly dialogRef = inject<DialogRef<Bookmark>>(DialogRef);

  protected readonly layout = PICKER_LAYOUT;
  protected readonly actionMode = GalleryActionMode.Import;
  protected readonly application = environment.application;
  protected readonly contentType = signal<"module" | "bookmark">("module");

  constructor() {
    startImportSearch(this.store, this.getDefaultSearchConfig());
    this.store
      .select(GalleryState.getSearchConfig)
      .pipe(filter(Boolean), distinctUntilChanged(deepEqual), takeUntilDestroyed())
      .subscribe((config) => {
        // Only a category search lists modules; every other type of search lists bookmarks.
        this.contentType.set(config.type === SearchType.Category ? "module" : "bookmark");
        if (config.type !== SearchType.Vond) return;
        // Only Vond searches are remembered, so a visit to the categories does not overwrite the
        // last one.
        const { type, primary, secondary } = config;
        this.storage.setLocalItem(LocalStorageKey.RecentSearchConfig, { type, primary, secondary });
      });
  }

  protected handleSelect(model: Bookmark): void {
    // A refused model leaves the dialog open under the message, so the user can choose another.
    if (!canReadChapters(this.store.selectSnapshot(AuthState.getUserRole), model)) {
      void this.messages.show(hiddenChaptersText);
      return;
    }
    this.store.dispatch(new GalleryActions.SelectBookmark(model));
    this.dialogRef.close(model);
  }

  /**
   * Outside the Vond application the search covers all categories. Within it, the remembered
   * search is restored if there is one of the right type, and otherwise a fixed default is used.
   */
  private getDefaultSearchConfig(): SearchConfig {
    if (this.application !== Application.Vond) return new CategorySearchConfig("all");
    const recent = this.storage.getLocalJSON<VondSearchConfig>(LocalStorageKey.RecentSearchConfig);
    // What comes back from storage is parsed JSON without a prototype of its own class, so a real
    // `VondSearchConfig` is built from its fields. The `?.` covers a first visit with nothing
    // stored.
    return recent?.type === SearchType.Vond
      ? new VondSearchConfig(recent.primary, recent.secondary)
      : new VondSearchConfig("production", "maleAdult");
  }
}
