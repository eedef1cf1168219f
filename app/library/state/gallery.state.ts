/*
 * Holds the gallery's search, its last results, the checked ids and the display settings.
 * SetSearchConfig stores a search; SearchStudio requests it, filters the answer on the client and
 * passes it to SearchSuccess. From the stored results the selectors derive the sorted list, the
 * shown page and the filters on offer. Searches are numbered by a counter that new configurations
 * and Reset raise too, and an answer with an outdated number is dropped. Handlers replace nested
 * objects instead of changing them, because the memoized selectors notice a change only by a new
 * reference.
 */
import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { OrganizationsService } from "@app/teams/organizations.service";
import { GetCollections } from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { GetUserProfile } from "@app/auth/auth.actions";
import { AuthState } from "@app/auth/auth.state";
import { isOutdated } from "@app/core/http/server-errors";
import { filterByAccessLevels, getAccessLevels } from "@app/auth/permissions";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { getOfflineModelIDList, getOfflineModelIDs } from "@app/core/environment/offline-models";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { injectLazy } from "@app/core/util/lazy-service";
import { ModulesService } from "@app/story/modules/modules.service";
import { Action, Selector, State, type StateContext, Store } from "@ngxs/store";
import { type Observable, catchError, finalize, map, of, skip, switchMap, tap, throwIfEmpty } from "rxjs";
import { ExploreService } from "@app/bookmarks/search/explore.service";
import { GalleryActions } from "./gallery.actions";
import { GallerySearchMode, type GalleryResults, type GalleryStateModel, PAGE_SIZE } from "./gallery.records";
import { isSameSearch } from "./same-search";
import {
  CategorySearchConfig,
  CommunitySearchConfig,
  PrivateSearchConfig,
  type SearchConfig,
  type SearchOptions,
  SearchType,
  type SortOption,
} from "@app/bookmarks/search/search.records";
import {
  defaultGalleryViewMode,
  getSortOptionsFor,
  orderGuidedAnatomyLast,
  sortResults,
} from "@app/bookmarks/search/sort-options";
import {
  deprecatedTypeTagCategory,
  galleryTagCategories,
  levelOfDetailTagCategory,
  regionsTagCategory,
  tagsTagCategory,
  typeTagCategory,
} from "@app/bookmarks/search/tag-categories";
import { BookmarkAccess } from "@app/core/records/bookmark-access";

/**
 * A filter that only the client can apply: `request` takes it out of a category search, and
 * `applyFilters` compares the answer with the ids of the downloaded models.
 */
const DOWNLOADED = "Downloaded";

/**
 * `loading` starts as true because no search has answered yet. A `pageSize` of 0 shows no items
 * until SearchStudio sets the first page.
 */
const defaults: GalleryStateModel = {
  loading: true,
  failed: false,
  searchMode: GallerySearchMode.Query,
  viewMode: defaultGalleryViewMode,
  showFilters: false,
  searchResults: { total: 0, items: [] },
  checkedResults: [],
  searchConfig: undefined,
  searchOptions: { offset: 0, pageSize: 0, sortBy: { ascending: true, fields: [], label: "" }, query: "" },
  sidenav: { enabled: true, open: true, disableClose: false },
  bulkActions: { enabled: true, active: false, items: [] },
  cardActions: { enabled: true },
};

/** The access level behind each "Permissions" filter. */
const accessLevelsByLabel: Record<string, BookmarkAccess> = {
  "My Models": BookmarkAccess.Private,
  "View & Edit": BookmarkAccess.TeamEdit,
  "View Only": BookmarkAccess.TeamView,
};

/**
 * Results also carry tags that are no filters, such as a user's own. Only the tags in this set are
 * offered.
 */
const knownResultTags = new Set(
  [typeTagCategory, deprecatedTypeTagCategory, levelOfDetailTagCategory, tagsTagCategory, regionsTagCategory].flatMap(
    ({ tags }) => tags,
  ),
);

const isTeamSearch = (type: SearchType | undefined) =>
  type === SearchType.Organization || type === SearchType.Collection;

/** All results in the order in which the gallery shows them. */
function sortAll(results: GalleryResults, sortBy: SortOption, config: SearchConfig): Bookmark[] {
  // Without sort fields the results keep the order of the answer, apart from guided anatomy.
  // `sortResults` returns a new array, so the stored one isn't reordered.
  return orderGuidedAnatomyLast({ sortBy }, config, sortResults(results.items, sortBy.fields, sortBy.ascending));
}

type Context = StateContext<GalleryStateModel>;

/** What is searched, what was found, and how the gallery shows it. */
@State<GalleryStateModel>({ name: "gallery", defaults })
@Injectable()
export class GalleryState {
  private readonly store = inject(Store);
  private readonly explore = inject(ExploreService);
  private readonly bookmarks = inject(BookmarksService);
  private readonly organizations = inject(OrganizationsService);
  private readonly modules = inject(ModulesService);
  /**
   * Imported dynamically, so that the overlay and the drawer component aren't loaded along with
   * this state.
   */
  private readonly gallery = injectLazy(async () => (await import("./gallery.service")).GalleryService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly destroyRef = inject(DestroyRef);

  /** Counts searches, so that a slow answer never replaces a newer one. */
  private searches = 0;

  /** The phone app may report its downloads after the first search, and does so again after every change. */
  ngxsOnInit({ getState, patchState, dispatch }: Context): void {
    // The first value is skipped, so that subscribing doesn't itself start a search.
    getOfflineModelIDs()
      .pipe(skip(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        const { searchConfig, searchResults } = getState();
        // Lets the available filters be computed anew.
        patchState({ searchResults: { ...searchResults } });
        // The held results were already reduced by the former list, so a newly downloaded model
        // can't be found among them; the whole answer is needed again. Other searches don't depend
        // on the list.
        if (searchConfig?.tags.includes(DOWNLOADED)) dispatch(new GalleryActions.SearchStudio());
      });
  }

  @Selector()
  static getLoading(state: GalleryStateModel) {
    return state.loading;
  }

  @Selector()
  static getFailed(state: GalleryStateModel) {
    return state.failed;
  }

  @Selector()
  static getSearchMode(state: GalleryStateModel) {
    return state.searchMode;
  }

  @Selector()
  static getSearchConfig(state: GalleryStateModel) {
    return state.searchConfig;
  }

  @Selector()
  static getSearchOptions(state: GalleryStateModel) {
    return state.searchOptions;
  }

  @Selector()
  static getSearchResults(state: GalleryStateModel) {
    return state.searchResults;
  }

  @Selector()
  static getViewMode(state: GalleryStateModel) {
    return state.viewMode;
  }

  @Selector()
  static getShowFilters(state: GalleryStateModel) {
    return state.showFilters;
  }

  @Selector()
  static getSidenav(state: GalleryStateModel) {
    return state.sidenav;
  }

  @Selector()
  static getBulkActions(state: GalleryStateModel) {
    return state.bulkActions;
  }

  @Selector()
  static getCardActions(state: GalleryStateModel) {
    return state.cardActions;
  }

  @Selector()
  static getCheckedResults(state: GalleryStateModel) {
    return state.checkedResults;
  }

  @Selector()
  static getSort(state: GalleryStateModel): SortOption {
    return state.searchOptions.sortBy;
  }

  @Selector()
  static getSearchType(state: GalleryStateModel): SearchType | undefined {
    return state.searchConfig?.type;
  }

  /** Whether platform content or saved models are searched. */
  @Selector([GalleryState.getSearchType])
  static getSearchGroup(type: SearchType | undefined): ExportType | undefined {
    // Community content counts as Module here, although `request` gets it from the bookmarks
    // service.
    if (!type) return undefined;
    return isTeamSearch(type) || type === SearchType.Private ? ExportType.Bookmark : ExportType.Module;
  }

  @Selector([GalleryState.getSearchType])
  static getSortOptions(type: SearchType | undefined): SortOption[] {
    return getSortOptionsFor(type);
  }

  @Selector([GalleryState.getSearchType])
  static getHasFilters(type: SearchType | undefined): boolean {
    // In the native app the other types need the filters as well, because `getAvailableTags` can
    // offer "Downloaded" there.
    return isTeamSearch(type) || type === SearchType.Category || environment.native;
  }

  /** The filters that some of the results have. */
  @Selector([GalleryState.getSearchResults, GalleryState.getSearchType])
  static getAvailableTags({ items }: GalleryResults, type: SearchType | undefined): string[] {
    if (isTeamSearch(type)) {
      const labels = Object.entries(accessLevelsByLabel);
      // Each level that `getAccessLevels` can return needs an entry in `accessLevelsByLabel`;
      // without one `find` gives undefined and the index throws.
      return getAccessLevels(items).map((level) => labels.find(([, known]) => known === level)![0]);
    }
    const tags = new Set<string>();
    for (const item of items) {
      for (const tag of item.tags) {
        // Results carry this tag in lower case, while the filter is called "Quiz".
        const label = tag === "quiz" ? "Quiz" : tag;
        if (knownResultTags.has(label)) tags.add(label);
      }
    }
    // This list lives outside the store, so a change to it doesn't recompute the selector. That is
    // why `ngxsOnInit` replaces `searchResults` by a copy after each report.
    const offline = new Set(getOfflineModelIDList());
    const hasDownloads = environment.native && items.some(({ id }) => offline.has(id));
    return [...tags, ...(hasDownloads ? [DOWNLOADED] : [])];
  }

  /** From each group's title to its active tag. */
  @Selector([GalleryState.getSearchConfig])
  static getActiveTags(config: SearchConfig | undefined): Record<string, string> {
    const active: Record<string, string> = {};
    for (const tag of config?.tags ?? []) {
      const group = galleryTagCategories.find(({ tags }) => tags.includes(tag));
      // A group has one active tag: if two tags of the same group are present, the later one wins.
      // A tag that no group knows is left out.
      if (group) active[group.title] = tag;
    }
    return active;
  }

  @Selector([GalleryState.getSearchConfig])
  static getActiveTagsCount(config: SearchConfig | undefined): number {
    // A cleared group leaves an empty text among the tags, which isn't counted: ["Thorax", "",
    // "Cellular"] gives 2.
    return config?.tags.filter(Boolean).length ?? 0;
  }

  @Selector()
  static getBulkActionsAvailable({ bulkActions }: GalleryStateModel): boolean {
    return bulkActions.enabled && bulkActions.items.length > 0;
  }

  @Selector()
  static getBulkActionsActive(state: GalleryStateModel): boolean {
    return state.bulkActions.active;
  }

  /** Depends on the sort order alone, so that a growing page doesn't sort again. */
  @Selector([GalleryState.getSearchResults, GalleryState.getSort, GalleryState.getSearchConfig])
  static getAllResults(
    results: GalleryResults | undefined,
    sortBy: SortOption | undefined,
    config: SearchConfig | undefined,
  ): GalleryResults {
    // Results without a configuration are not shown, since the order depends on it too.
    if (!results || !sortBy || !config) return { total: 0, items: [] };
    return { total: results.items.length, items: sortAll(results, sortBy, config) };
  }

  /** The checked results in display order. */
  @Selector([GalleryState.getAllResults, GalleryState.getCheckedResults])
  static getCheckedItems({ items }: GalleryResults, ids: string[]): Bookmark[] {
    const checked = new Set(ids);
    // Filtering the sorted items, rather than looking up each id, gives the display order. Ids are
    // stored in the order in which they were checked.
    return items.filter(({ id }) => checked.has(id));
  }

  /** The page that is shown. */
  @Selector([GalleryState.getAllResults, GalleryState.getSearchOptions])
  static getFilteredResults({ total, items }: GalleryResults, options: SearchOptions | undefined): GalleryResults {
    const { offset = 0, pageSize = 0 } = options ?? {};
    // With 60 results, offset 0 and page size 25 this gives the items 0 to 24, while `total` stays
    // 60.
    return { total, items: items.slice(offset, offset + pageSize) };
  }

  @Selector([GalleryState.getSearchConfig])
  static isTovrelSearch(config: SearchConfig | undefined): boolean {
    return config?.type === SearchType.Category && config.categoryId === "tovrel";
  }

  @Action(GalleryActions.SetSearchMode)
  setSearchMode({ patchState }: Context, { searchMode }: GalleryActions.SetSearchMode) {
    patchState({ searchMode });
  }

  @Action(GalleryActions.SetViewMode)
  setViewMode({ patchState }: Context, { viewMode }: GalleryActions.SetViewMode) {
    patchState({ viewMode });
  }

  @Action(GalleryActions.ShowFilters)
  showFilters({ patchState }: Context, { show, triggerDrawer }: GalleryActions.ShowFilters) {
    patchState({ showFilters: show });
    // The action completes without waiting for the import, so the flag changes at once and the
    // drawer follows.
    if (triggerDrawer) void this.gallery().then((gallery) => (show ? gallery.openDrawer() : gallery.closeDrawer()));
  }

  @Action(GalleryActions.SetSearchOptions)
  setSearchOptions({ patchState }: Context, { options }: GalleryActions.SetSearchOptions) {
    // The copy is shallow and `sortBy` stays the same object, so a page that grows from 25 to 50
    // doesn't make `getAllResults` sort again.
    patchState({ searchOptions: { ...options } });
  }

  @Action(GalleryActions.SetActiveTags)
  setActiveTags({ getState, dispatch }: Context, { activeTags }: GalleryActions.SetActiveTags) {
    const { searchConfig } = getState();
    if (!searchConfig) return undefined;
    // The group titles are dropped and their tags become the new list: { Regions: "Thorax", "Level
    // of Detail": "" } gives ["Thorax", ""].
    return dispatch(new GalleryActions.SetSearchConfig({ ...searchConfig, tags: Object.values(activeTags).flat() }));
  }

  @Action(GalleryActions.SetSearchConfig)
  setSearchConfig({ getState, patchState }: Context, action: GalleryActions.SetSearchConfig) {
    // Missing parts are taken from the state, so the options can change alone without making the
    // search a new one.
    const { config = getState().searchConfig, options = getState().searchOptions } = action;
    if (!config) return;
    // From here on the held results, and an answer still under way, belong to another heading.
    const isNew = !isSameSearch(config, getState().searchConfig);
    // Makes the number of a running search outdated, so its answer, its failure and its end no
    // longer touch the state.
    if (isNew) this.searches++;
    // The stored copy is a plain object without its class, so code must tell configurations apart
    // by `type`, not by `instanceof`. It's also a new object each time, by which `leaveFormerTeam`
    // notices that the configuration was set again. `loading` stays true until a following
    // SearchStudio has ended.
    patchState({ searchConfig: { ...config }, searchOptions: { ...options }, ...(isNew && { loading: true }) });
  }

  @Action(GalleryActions.SearchCategory)
  searchCategory({ dispatch }: Context, { categoryId }: GalleryActions.SearchCategory) {
    // "public" is listed among the categories but stands for the community's models, which have a
    // search type of their own.
    const config = categoryId === "public" ? new CommunitySearchConfig() : new CategorySearchConfig(categoryId);
    return dispatch(new GalleryActions.SetSearchConfig(config));
  }

  @Action(GalleryActions.SearchStudio)
  searchStudio(context: Context) {
    const { getState, patchState, dispatch } = context;
    const { searchConfig: config, searchOptions } = getState();
    if (!config) return undefined;
    const search = ++this.searches;
    // Asked anew at each use, since the counter may rise while the request is under way: if search
    // 1 is answered after search 2 began, it compares 1 with 2 and is ignored.
    const isNewest = () => search === this.searches;
    // Each search begins on the first page again but keeps the sort order. The checked ids go, as
    // they belong to the former results.
    patchState({
      loading: true,
      failed: false,
      searchOptions: { ...searchOptions, pageSize: PAGE_SIZE, offset: 0 },
      checkedResults: [],
    });
    // The order of the steps matters. The filters come before SearchSuccess, so that the total and
    // "check all" count only what passed them. `leaveFormerTeam` comes after it, because it reads
    // the stored total. `finalize` ends the loading after success and failure alike, but only for
    // the newest search.
    return this.request(config).pipe(
      // A list that was retried in vain ends without a value.
      throwIfEmpty(),
      map((items) => this.applyFilters(items, config.tags)),
      switchMap((items) => (isNewest() ? dispatch(new GalleryActions.SearchSuccess(items)) : of(undefined))),
      tap(() => this.leaveFormerTeam(context, config)),
      catchError((error) => {
        // The error itself ends here: the action completes normally, and the failure shows only in
        // this flag.
        if (isNewest()) patchState({ failed: true });
        if (config.type !== SearchType.Collection) return of(undefined);
        // Somebody else may have deleted the collection, or removed the user from its team.
        const collections = new GetCollections(config.organizationId);
        // The list of collections is loaded again in either case; the profile only if the error
        // shows that the held one is outdated.
        return dispatch(isOutdated(error) ? [collections, new GetUserProfile()] : collections);
      }),
      finalize(() => isNewest() && patchState({ loading: false })),
    );
  }

  /** A team without models may be one that was closed, or has removed the user. The profile tells. */
  private leaveFormerTeam({ getState, dispatch }: Context, config: SearchConfig): void {
    const { searchConfig, searchResults } = getState();
    // With a query or a filter an empty answer is nothing unusual and says nothing about the
    // membership. Empty texts among the tags are no filters.
    const isWhole = config.type === SearchType.Organization && !config.query && !config.tags.some(Boolean);
    const hasProfile = !!this.store.selectSnapshot(AuthState.getUserProfile);
    // The identity check drops out as soon as any configuration was stored after the search began,
    // even an equal one.
    if (searchConfig !== config || !isWhole || searchResults.total > 0 || !hasProfile) return;
    dispatch(new GetUserProfile()).subscribe(() => {
      // Read only after the new profile has arrived, as the earlier one may still list the team.
      const isMember = this.store.selectSnapshot(OrganizationsState.getOrganization)?.id === config.organizationId;
      // The user may have gone elsewhere while the profile was loading, and must not be moved from
      // there.
      if (!isMember && getState().searchConfig === config)
        dispatch(new GalleryActions.SetSearchConfig(new PrivateSearchConfig()));
    });
  }

  /**
   * Picks the service by the type of the configuration. Only a category search sends its tags
   * along; for the other types `applyFilters` alone looks at them.
   */
  private request(config: SearchConfig): Observable<Bookmark[]> {
    const language = this.store.selectSnapshot(AuthState.getUserLanguage);
    const { query } = config;
    switch (config.type) {
      case SearchType.Category: {
        // The category search takes an empty text for "no restriction"; "all" is the gallery's own
        // id for it.
        const category = config.categoryId === "all" ? "" : config.categoryId;
        const tags = config.tags.filter((tag) => !tag.startsWith(DOWNLOADED));
        const isTovrel = this.store.selectSnapshot(OrganizationsState.isTovrelAccount);
        return this.explore.getAnatomyCategory(query, category, tags, isTovrel, language);
      }
      case SearchType.Organization:
        return this.bookmarks.getOrganizationContent(config.organizationId, query, language);
      case SearchType.Collection:
        return this.organizations.getCollectionContent(config.organizationId, config.collectionId, query, language);
      case SearchType.Community:
        return this.bookmarks.getPublicBookmarks(query, language);
      case SearchType.Private:
        return this.bookmarks.getPrivateContent(query, language);
      case SearchType.Internal:
        return this.explore.searchInternal(query, config.directory);
      case SearchType.Vond: {
        // A query that names a file asks for that file; any other one filters the folder.
        const isFile = query.indexOf(".json") > 0;
        // "heart.json" is passed on and its answer taken whole. "heart" lists the folder and keeps
        // the titles that contain it, with regard to case. A bare ".json" is found at position 0
        // and so isn't taken for a file.
        return this.modules.listContents(config.primary, config.secondary, isFile ? query : "", true).pipe(
          map((items) =>
            items
              .filter(({ title }) => isFile || title.includes(query))
              // A folder's listing holds nothing but paths.
              .map((item) => ({ ...item, thumbnail_url: `/thumbs/modules/${item.id}/small/index.jpg` })),
          ),
        );
      }
    }
  }

  /**
   * Narrows an answer by the filters that the request didn't cover. It gets the tags of the
   * configuration that was searched, not those that may be stored by now.
   */
  private applyFilters(items: Bookmark[], tags: readonly string[]): Bookmark[] {
    // Tags that are no access levels give undefined and drop out: ["Thorax", "View Only"] leaves
    // only TeamView. If no level remains, the items pass unfiltered, as an empty list of levels
    // means no restriction.
    const levels = tags.map((tag) => accessLevelsByLabel[tag]).filter((level) => level !== undefined);
    const allowed = levels.length ? filterByAccessLevels(items, levels) : items;
    if (!tags.includes(DOWNLOADED)) return allowed;
    const offline = new Set(getOfflineModelIDList());
    return allowed.filter(({ id }) => offline.has(id));
  }

  @Action(GalleryActions.SearchSuccess)
  searchSuccess({ getState, patchState }: Context, { bookmarks }: GalleryActions.SearchSuccess) {
    // The total counts what passed the filters, which may be fewer than the server sent.
    patchState({ searchResults: { items: bookmarks, total: bookmarks.length } });
    const { searchConfig } = getState();
    // Sent as one text, "Thorax, Cellular" for ["Thorax", "", "Cellular"]. It must follow the
    // spread below, so that it replaces the array of the same name.
    const tags = searchConfig?.tags.filter(Boolean).join(", ");
    this.analytics.track(bookmarks.length ? "Search - With Results" : "Search - No Results", { ...searchConfig, tags });
  }

  @Action(GalleryActions.CheckItem)
  checkItem({ getState, patchState }: Context, { id, checked }: GalleryActions.CheckItem) {
    // Taking the id out first keeps the list free of duplicates: checking "a" again in ["a", "b"]
    // gives ["b", "a"].
    const others = getState().checkedResults.filter((known) => known !== id);
    patchState({ checkedResults: checked ? [...others, id] : others });
  }

  @Action(GalleryActions.CheckAll)
  checkAll({ getState, patchState }: Context) {
    const { loading, failed, searchResults } = getState();
    // Otherwise the held results aren't the ones that the user sees.
    if (!loading && !failed) patchState({ checkedResults: searchResults.items.map(({ id }) => id) });
  }

  @Action(GalleryActions.UncheckAll)
  uncheckAll({ patchState }: Context) {
    patchState({ checkedResults: [] });
  }

  @Action(GalleryActions.SetSidenav)
  setSidenav({ patchState }: Context, { sidenav }: GalleryActions.SetSidenav) {
    patchState({ sidenav: { ...sidenav } });
  }

  @Action(GalleryActions.SetCardActions)
  setCardActions({ patchState }: Context, { cardActions }: GalleryActions.SetCardActions) {
    patchState({ cardActions: { ...cardActions } });
  }

  @Action(GalleryActions.SetBulkActions)
  setBulkActions({ getState, patchState }: Context, { bulkActions }: GalleryActions.SetBulkActions) {
    patchState({ bulkActions: { ...getState().bulkActions, ...bulkActions } });
  }

  @Action(GalleryActions.Reset)
  reset({ setState }: Context) {
    // An answer still under way would otherwise fill the state that was just cleared.
    this.searches++;
    // The same object is set each time, so no handler may change the state in place; that would
    // alter the defaults as well.
    setState(defaults);
  }
}
