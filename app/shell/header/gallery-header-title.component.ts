/*
 * Shows the title of the current search in the header, as plain text or, where there are filters,
 * as a button that toggles the gallery's side panel. Two computed signals over the store choose
 * the markup: one decides between button and text, the other between the word Explore and the
 * gallery's own title. A click only dispatches an action, and the new open state comes back to the
 * button through the sidenav signal.
 */
import { Component, computed, inject } from "@angular/core";
import { OrganizationsState } from "@app/teams/organizations.state";
import { getCategory } from "@app/bookmarks/search/category-tree";
import { GalleryActions } from "@app/library/state/gallery.actions";
import { GalleryState } from "@app/library/state/gallery.state";
import { GalleryTitleComponent } from "@app/library/categories/gallery-title.component";
import { SearchType } from "@app/bookmarks/search/search.records";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { ExportType } from "@app/core/environment/environment.types";

/** The search title in the library's header on narrow windows; a click opens the filters. */
@Component({
  selector: "app-gallery-header-title",
  imports: [GalleryTitleComponent, IconComponent],
  template: `
    @if (hasFilters()) {
      <button
        type="button"
        class="flex h-10 max-w-full items-center gap-2 rounded px-2 font-semibold text-white outline-white"
        data-test="headerToggleFiltersButton"
        [attr.aria-expanded]="sidenav()?.open ?? false"
        (click)="toggleFilters()"
      >
        <span class="truncate">
          @if (showsExplore()) {
            <ng-container i18n>Explore</ng-container>
          } @else {
            <app-gallery-title titleOnly />
          }
        </span>
        <app-icon icon="caret-down" size="sm" />
      </button>
    } @else {
      <span class="block truncate px-2 font-semibold text-white">
        @if (showsExplore()) {
          <ng-container i18n>Explore</ng-container>
        } @else {
          <app-gallery-title titleOnly />
        }
      </span>
    }
  `,
  host: { class: "block min-w-0" },
})
export class GalleryHeaderTitleComponent {
  private readonly store = inject(Store);
  private readonly searchConfig = this.store.selectSignal(GalleryState.getSearchConfig);
  private readonly searchGroup = this.store.selectSignal(GalleryState.getSearchGroup);
  private readonly hasOrganization = this.store.selectSignal(OrganizationsState.hasOrganization);

  /**
   * The template falls back to false when this has no value, so the button then reports itself as
   * collapsed.
   */
  protected readonly sidenav = this.store.selectSignal(GalleryState.getSidenav);
  /**
   * A module search has filters for everybody, any other search group only for people with an
   * organization.
   */
  protected readonly hasFilters = computed(() => this.searchGroup() === ExportType.Module || this.hasOrganization());
  /** Featured collections have their title in the page; before the first search there is none. */
  protected readonly showsExplore = computed(() => {
    const config = this.searchConfig();
    return !config || (config.type === SearchType.Category && getCategory(config.categoryId)?.featured === true);
  });

  toggleFilters(): void {
    // The action gets a whole sidenav object, so the other fields are copied from the state at the
    // time of the click and only open is flipped, for example from false to true.
    const sidenav = this.store.selectSnapshot(GalleryState.getSidenav);
    this.store.dispatch(new GalleryActions.SetSidenav({ ...sidenav, open: !sidenav.open }));
  }
}
