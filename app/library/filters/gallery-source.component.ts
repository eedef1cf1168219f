/*
 * Lists the libraries that the running edition offers and marks the one that matches the current
 * kind of search. The candidates form a fixed table, filtered once by edition when the component
 * is created. A click hands the entry's configuration and fresh search options to the gallery
 * state; the selection mark then follows from the state's search type, not from the click.
 */
import { Component, inject } from "@angular/core";
import {
  CategorySearchConfig,
  PrivateSearchConfig,
  type SearchConfig,
  SearchType,
  type SortOption,
  VondSearchConfig,
} from "@app/bookmarks/search/search.records";
import { sortMostRecent, sortRelevance } from "@app/bookmarks/search/sort-options";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { NavigationListItemComponent } from "@app/ui/containers/navigation-list.component";
import { NavigationPanelComponent } from "@app/ui/containers/navigation-panel.component";
import { Store, select } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { PAGE_SIZE } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { DEFAULT_FOLDERS } from "./module-path";

/**
 * One row of the table: when to offer it, when to mark it, and what to search for when it is
 * picked.
 */
interface Source {
  label: string;
  /** The only edition that offers it. */
  application?: Application;
  /** Searches during which it shows as selected. */
  types: (SearchType | undefined)[];
  config: SearchConfig;
  sortBy: SortOption;
}

/**
 * An entry without an application is offered in every edition. The configurations are built once,
 * with the module, so picking an entry again passes the same object.
 */
const sources: Source[] = [
  {
    label: $localize`Kestrovane Library`,
    types: [SearchType.Category],
    config: new CategorySearchConfig("all"),
    sortBy: sortRelevance,
  },
  {
    label: $localize`My Library`,
    application: Application.Studio,
    types: [SearchType.Private, SearchType.Organization, SearchType.Collection],
    config: new PrivateSearchConfig(),
    sortBy: sortMostRecent,
  },
  {
    label: "Vond",
    application: Application.Vond,
    types: [SearchType.Vond],
    config: new VondSearchConfig(DEFAULT_FOLDERS.primary, DEFAULT_FOLDERS.secondary),
    sortBy: sortRelevance,
  },
];

/** Switches between the libraries that an edition offers. */
@Component({
  selector: "app-gallery-source",
  imports: [NavigationListItemComponent, NavigationPanelComponent],
  template: `
    <app-navigation-panel label="Source" i18n-label collapsible>
      @for (source of sources; track source) {
        @let selected = source.types.includes(searchType());
        <button
          type="button"
          app-navigation-list-item
          dense
          [selected]="selected"
          [attr.aria-current]="selected"
          (click)="handleSelectSource(source)"
        >
          {{ source.label }}
        </button>
      }
    </app-navigation-panel>
  `,
})
export class GallerySourceComponent {
  private readonly store = inject(Store);

  /**
   * In the Studio edition this leaves the first two entries, in the Vond edition the first and the
   * last.
   */
  protected readonly sources = sources.filter(
    ({ application }) => !application || application === environment.application,
  );
  protected readonly searchType = select(GalleryState.getSearchType);

  handleSelectSource({ config, sortBy }: Source): void {
    // The options are replaced whole, so a query, a sort order or a page size grown by scrolling
    // does not carry over from the previous library.
    this.store.dispatch([
      new GalleryActions.SetSearchConfig(config),
      new GalleryActions.SetSearchOptions({ query: "", sortBy, pageSize: PAGE_SIZE, offset: 0 }),
    ]);
  }
}
