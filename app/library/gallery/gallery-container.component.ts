/*
 * Connects the gallery state to the frame around the results. Child events and breakpoints become
 * actions, and the component watches the search configuration in the state: whichever control
 * changes it, one debounced search follows. Handlers that set a configuration therefore don't
 * search themselves; sorting does so by hand where needed, because it changes the options and not
 * the configuration. The side panel's open flag is also kept in the state, and is set by the
 * screen size, by a new search and by the back handling.
 */
import { BreakpointObserver } from "@angular/cdk/layout";
import { Component, DestroyRef, type OnInit, computed, inject, input, output } from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { MatSidenav, MatSidenavContainer, MatSidenavContent } from "@angular/material/sidenav";
import { getCategory } from "@app/bookmarks/search/category-tree";
import {
  GalleryViewMode,
  InternalSearchConfig,
  type SearchConfig,
  SearchType,
  type SortOption,
} from "@app/bookmarks/search/search.records";
import { defaultGalleryViewMode } from "@app/bookmarks/search/sort-options";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { closeOnBack } from "@app/core/view/cover-history";
import { SiteFooterType } from "@app/core/view/site-frame.records";
import type { Bookmark } from "@app/story/open/bookmark";
import { IconComponent } from "@app/ui/icon.component";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { Store, select } from "@ngxs/store";
import { debounceTime, distinctUntilChanged, filter, map } from "rxjs";
import type { BulkActionEvent } from "../bulk/bulk-action";
import { GalleryResultsComponent } from "../cards/gallery-results.component";
import { GalleryCategoriesComponent } from "../categories/gallery-categories.component";
import { GalleryTitleComponent } from "../categories/gallery-title.component";
import { GalleryCollectionsComponent } from "../collections/gallery-collections.component";
import { GalleryClientsComponent } from "../filters/gallery-clients.component";
import { GalleryFiltersVondComponent } from "../filters/gallery-filters-vond.component";
import { GalleryFiltersComponent } from "../filters/gallery-filters.component";
import { GalleryGroupsComponent } from "../filters/gallery-groups.component";
import { GallerySourceComponent } from "../filters/gallery-source.component";
import { GalleryActions } from "../state/gallery.actions";
import { type GalleryContentType, SMALL_SCREEN } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { isSameSearch } from "../state/same-search";
import { GalleryHeaderComponent } from "./gallery-header.component";
import { GalleryPagingDirective } from "./gallery-paging.directive";

/** Merges a burst of configuration changes into one search. */
const CONFIG_PAUSE = 100;

/**
 * Being a full record over the search types, this stops compiling when a type is added without a
 * choice of panel content.
 */
const contentTypes: Record<SearchType, GalleryContentType> = {
  [SearchType.Category]: "module",
  [SearchType.Community]: "module",
  [SearchType.Vond]: "module",
  [SearchType.Organization]: "bookmark",
  [SearchType.Collection]: "bookmark",
  [SearchType.Private]: "bookmark",
  [SearchType.Internal]: "internal",
};

/**
 * The frame of every model browser. It fills its host, shows the gallery state, and runs a search whenever that
 * state's configuration changes. A host outside the search page that offers the partner edition's folders must
 * provide `ModulesState`.
 */
@Component({
  selector: "app-gallery-container",
  imports: [
    GalleryCategoriesComponent,
    GalleryClientsComponent,
    GalleryCollectionsComponent,
    GalleryFiltersComponent,
    GalleryFiltersVondComponent,
    GalleryGroupsComponent,
    GalleryHeaderComponent,
    GalleryPagingDirective,
    GalleryResultsComponent,
    GallerySourceComponent,
    GalleryTitleComponent,
    IconComponent,
    MatSidenav,
    MatSidenavContainer,
    MatSidenavContent,
  ],
  templateUrl: "./gallery-container.component.html",
  styles: `
    :host {
      --mat-sidenav-container-shape: 0;
      --mat-sidenav-container-width: 260px;
      --mat-sidenav-container-divider-color: var(--line);
      --mat-sidenav-container-text-color: var(--ink);
      --mat-sidenav-scrim-color: rgb(12 23 38 / 0.5);
    }
  `,
  host: { class: "block h-full min-h-0" },
})
export class GalleryContainerComponent implements OnInit {
  /** Accepted from hosts; what differs between editions follows the environment record. */
  readonly application = input(Application.Studio);
  /** What the side panel holds until the state has a search. */
  readonly contentType = input<GalleryContentType>("bookmark");
  readonly viewMode = input(GalleryViewMode.Card);
  readonly showSourcePicker = input(false);
  readonly lazyLoadThreshold = input(480);
  readonly lazyLoadCount = input(12);
  readonly actionMode = input(GalleryActionMode.Explore);
  readonly actionsEnabled = input(true);
  readonly disableNavClose = input(false);
  readonly selectBookmark = output<Bookmark>();
  readonly bulkAction = output<BulkActionEvent>();

  private readonly store = inject(Store);
  private readonly breakpoints = inject(BreakpointObserver);
  private readonly destroyRef = inject(DestroyRef);
  private readonly searchConfig = select(GalleryState.getSearchConfig);
  private readonly hasFilters = select(GalleryState.getHasFilters);
  private readonly showFilters = select(GalleryState.getShowFilters);
  private readonly siteFooter = select(LayoutState.getSiteFooter);
  /**
   * Has to stay below the breakpoints field, because initialisers run in order and observe() reads
   * that field at once. Without an initial value it is undefined until the query reports, which
   * counts as not cut off.
   */
  private readonly mobileCutoff = toSignal(this.observe("(max-width: 540px)"));

  protected readonly types = SearchType;
  /**
   * Assumes a small screen until the query reports.
   */
  protected readonly isSmall = toSignal(this.observe(SMALL_SCREEN), { initialValue: true });
  protected readonly searchType = select(GalleryState.getSearchType);
  protected readonly results = select(GalleryState.getFilteredResults);
  protected readonly cardActions = select(GalleryState.getCardActions);
  protected readonly checkedResults = select(GalleryState.getCheckedResults);
  protected readonly loading = select(GalleryState.getLoading);
  protected readonly activeTagsCount = select(GalleryState.getActiveTagsCount);
  protected readonly sidenav = select(GalleryState.getSidenav);
  protected readonly siteHeaderHeight = select(LayoutState.getSiteHeaderHeight);
  protected readonly siteFooterHeight = select(LayoutState.getSiteFooterHeight);
  protected readonly hasMobileFooter = computed(() => this.siteFooter() === SiteFooterType.Mobile);
  /**
   * All three must hold: the search has filters, the user has opened them, and the window is wider
   * than 540 pixels. At 540 pixels the filters count as collapsed here although the state still
   * has them shown.
   */
  protected readonly filtersExpanded = computed(() => this.hasFilters() && this.showFilters() && !this.mobileCutoff());
  /**
   * A running search wins over the host's input: with contentType "module" and a private search in
   * the state, the result is "bookmark".
   */
  protected readonly panelContent = computed(() => {
    const type = this.searchType();
    return type ? contentTypes[type] : this.contentType();
  });
  /**
   * Undefined for every search that isn't a category search, since only that configuration is read
   * for a category id.
   */
  protected readonly category = computed(() => {
    const config = this.searchConfig();
    return config?.type === SearchType.Category ? getCategory(config.categoryId) : undefined;
  });

  constructor() {
    // The condition is a callback so that it reads the signals at the time of asking: there is
    // something to close only while the panel is open and enabled on a small screen.
    closeOnBack(
      () => this.toggleSidenav(false),
      () => this.isSmall() && this.sidenav().open && this.sidenav().enabled,
    );
  }

  /**
   * Both observers receive the destroyRef field explicitly, because this hook runs outside the
   * injection context that a bare takeUntilDestroyed() needs. The screen size comes first, so the
   * panel has its starting position before a search can close it.
   */
  ngOnInit(): void {
    this.initBreakpointObserver();
    this.initSearchConfigObserver();
    // The drawer stands in the overlay layer, and would outlive the gallery.
    this.destroyRef.onDestroy(
      () => this.showFilters() && this.store.dispatch(new GalleryActions.ShowFilters(false, true)),
    );
  }

  handleCategorySelected(categoryId: string): void {
    this.store.dispatch(new GalleryActions.SearchCategory(categoryId));
  }

  /**
   * Does nothing outside the Studio edition. The current query and tags move over to the new
   * search, so client "acme" gives "client/acme" with the same query; without a current search
   * both are undefined. The configuration observer then starts the search.
   */
  handleClientSelected(client: string): void {
    if (environment.application !== Application.Studio) return;
    const { query, tags } = this.searchConfig() ?? {};
    this.store.dispatch(new GalleryActions.SetSearchConfig(new InternalSearchConfig(query, `client/${client}`, tags)));
  }

  handleVondConfigChange(config: SearchConfig): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(config));
  }

  /**
   * The other options, such as the page size, are kept. A sort order that names fields starts no
   * search here; one without fields does, after the new order is in the options.
   */
  handleSort(sortBy: SortOption): void {
    const options = this.store.selectSnapshot(GalleryState.getSearchOptions);
    this.store.dispatch(new GalleryActions.SetSearchOptions({ ...options, sortBy }));
    // Relevance is the service's own order.
    if (!sortBy.fields.length) this.search();
  }

  /**
   * Dispatches only on a real change, so callers may repeat a call freely. The rest of the panel's
   * state, such as its enabled flag, is copied unchanged.
   */
  toggleSidenav(open: boolean): void {
    const sidenav = this.store.selectSnapshot(GalleryState.getSidenav);
    if (sidenav.open !== open) this.store.dispatch(new GalleryActions.SetSidenav({ ...sidenav, open }));
  }

  /**
   * The action carries no data, so the configuration and options must be in the state before this
   * is called.
   */
  search(): void {
    this.store.dispatch(new GalleryActions.SearchStudio());
  }

  /**
   * Runs once at the start and again each time the small-screen limit is crossed: the panel opens
   * on a large screen and closes on a small one.
   */
  private initBreakpointObserver(): void {
    this.observe(SMALL_SCREEN)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((isSmall) => {
        this.toggleSidenav(!isSmall);
        // A view mode that the user picked lasts only until the next crossing of the limit.
        this.store.dispatch(new GalleryActions.SetViewMode(defaultGalleryViewMode));
      });
  }

  /**
   * A configuration already in the state counts as the first change, so opening the gallery
   * searches too. Each change restarts the pause: changes at 0, 40 and 80 ms lead to one search at
   * 180 ms. The repeat check stands before the pause, so changing away and back within it still
   * searches once.
   */
  private initSearchConfigObserver(): void {
    this.store
      .select(GalleryState.getSearchConfig)
      .pipe(
        distinctUntilChanged(isSameSearch),
        filter(Boolean),
        debounceTime(CONFIG_PAUSE),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        // Reads the signal on each search, so a window resized since the start is judged by its
        // present size.
        if (this.isSmall()) this.toggleSidenav(false);
        this.search();
      });
  }

  /**
   * Reduces a media query to true or false and drops repeats, so subscribers hear only of
   * crossings after the first value.
   */
  private observe(query: string) {
    return this.breakpoints.observe(query).pipe(
      map(({ matches }) => matches),
      distinctUntilChanged(),
    );
  }
}
