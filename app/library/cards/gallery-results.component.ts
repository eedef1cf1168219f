/*
 * Works out what the results area has to say about a search, and looks for matches elsewhere when
 * there are none. The parent supplies the page and the loading flag, the store the search config,
 * its filters and whether it failed, and the computed signals combine the two. After a search
 * without results, an alternative config is derived and probed with a request of its own, so that
 * it can be proposed only where it leads to something. The handlers just dispatch gallery actions;
 * new results arrive through the inputs again.
 */
import { Component, computed, inject, input, output } from "@angular/core";
import { toObservable, toSignal } from "@angular/core/rxjs-interop";
import { RouterLink } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { BookmarksService, hasAny } from "@app/bookmarks/bookmarks.service";
import { ExploreService } from "@app/bookmarks/search/explore.service";
import {
  CategorySearchConfig,
  GalleryViewMode,
  PrivateSearchConfig,
  SearchType,
} from "@app/bookmarks/search/search.records";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import { TovrelRestriction } from "@app/core/records/team.records";
import type { Bookmark } from "@app/story/open/bookmark";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { of, switchMap } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import { type GalleryResults, isPicker } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { type CheckChange, GalleryCardsComponent } from "./gallery-cards.component";
import { TovrelAlertComponent } from "./tovrel-alert.component";

/** The results area: a spinner, the cards, or why there are none. */
@Component({
  selector: "app-gallery-results",
  imports: [ButtonComponent, GalleryCardsComponent, IconComponent, RouterLink, SpinnerComponent, TovrelAlertComponent],
  templateUrl: "./gallery-results.component.html",
  styles: `
    .notice {
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: 8px;
      max-width: 28rem;
      margin-inline: auto;
      padding-block: clamp(2rem, 12vh, 8rem);
      text-align: center;
    }

    .notice__badge {
      display: grid;
      place-items: center;
      width: 72px;
      height: 72px;
      margin-bottom: 8px;
      border-radius: 50%;
      font-size: 1.5rem;
    }
  `,
  host: { class: "block", "[attr.aria-busy]": "loading()" },
})
export class GalleryResultsComponent {
  readonly loading = input(false);
  readonly viewMode = input(GalleryViewMode.Card);
  /**
   * An empty page by default, so that `total` and `items` can be read before the first results
   * arrive.
   */
  readonly results = input<GalleryResults>({ total: 0, items: [] });
  readonly checkedResults = input<readonly string[]>([]);
  readonly actionMode = input(GalleryActionMode.Explore);
  readonly actionsEnabled = input(true);
  readonly selectBookmark = output<Bookmark>();

  private readonly store = inject(Store);
  private readonly bookmarks = inject(BookmarksService);
  private readonly explore = inject(ExploreService);
  private readonly searchConfig = select(GalleryState.getSearchConfig);
  private readonly searchGroup = select(GalleryState.getSearchGroup);
  private readonly filterCount = select(GalleryState.getActiveTagsCount);
  private readonly collections = select(OrganizationsState.getCollections);
  private readonly organization = select(OrganizationsState.getOrganization);
  private readonly userProfile = select(AuthState.getUserProfile);
  private readonly isTovrelSearch = select(GalleryState.isTovrelSearch);

  protected readonly isPicker = computed(() => isPicker(this.actionMode()));
  protected readonly failed = select(GalleryState.getFailed);
  protected readonly showsCards = computed(() => this.viewMode() === GalleryViewMode.Card);
  /**
   * The service is asked only during a Tovrel search, since `&&` stops at the first false.
   */
  protected readonly tovrelRestricted = computed(
    () => this.isTovrelSearch() && this.bookmarks.getTovrelRestriction() !== TovrelRestriction.None,
  );
  /** Nothing hides models from a list of saved ones: there are none. */
  private readonly isEmptyList = computed(
    () => this.searchGroup() === ExportType.Bookmark && this.searchConfig()?.query === "" && !this.filterCount(),
  );
  /** Its members may have models that they haven't shared. */
  protected readonly isEmptyTeam = computed(
    () => this.isEmptyList() && this.searchConfig()?.type === SearchType.Organization,
  );
  /**
   * Where else to search for what a team's models or a category lack. "Save" proposes the private library, and "My
   * Library" opens the team's. The browser's Back leads into categories.
   */
  protected readonly elsewhere = computed(() => {
    // Kept in a constant so that TypeScript can narrow it: a check of `type` on one call of the
    // signal wouldn't carry over to `categoryId` on the next.
    const config = this.searchConfig();
    // A search for "heart" in one category proposes "heart" in "all". A search that already covers
    // "all" has nothing wider to go to: it fails this check and the next one too, and ends up as
    // undefined.
    if (config?.type === SearchType.Category && config.categoryId !== "all") {
      const label = $localize`All Models`;
      const hint = $localize`There are results in the whole library.`;
      return { config: new CategorySearchConfig("all", [], config.query), hint, label };
    }
    // Only a team's models and a collection get past this line. A private search, or no config
    // yet, has no alternative.
    if (config?.type !== SearchType.Organization && config?.type !== SearchType.Collection) return undefined;
    const hint = $localize`There are results among your private models.`;
    return { config: new PrivateSearchConfig(config.query), hint, label: $localize`All Private Models` };
  });
  private readonly missed = computed(() => {
    // A total of 0 is a miss only once loading has ended without a failure, because the default
    // page has that total too.
    const isMissed = !this.loading() && !this.failed() && this.results().total === 0;
    const config = isMissed ? this.elsewhere()?.config : undefined;
    // A class that signed in as a whole has no models of its own.
    return config?.type === SearchType.Private && !this.userProfile() ? undefined : config;
  });
  /**
   * `switchMap` drops a running probe when the config changes, so a late answer to an old query
   * can't replace the current one. Without a config or a query the answer is false and no request
   * is sent; this also resets the signal while the next search loads. `toObservable` and
   * `toSignal` need an injection context, so this has to stay a field initializer.
   */
  protected readonly hasMatchesElsewhere = toSignal(
    toObservable(this.missed).pipe(switchMap((config) => (config?.query ? hasAny(this.search(config)) : of(false)))),
  );
  /**
   * Takes the empty lists that `isEmptyTeam` leaves over, so the two are never true together.
   */
  protected readonly isEmptyLibrary = computed(() => this.isEmptyList() && !this.isEmptyTeam());
  /** Old links and history entries may name one. */
  protected readonly isDeletedCollection = computed(() => {
    const config = this.searchConfig();
    const collections = this.collections();
    // As long as the collections are unknown, none counts as deleted; otherwise a valid link would
    // be reported as dead until they arrive. An empty array does count as known, and then any
    // collection that is searched is deleted.
    if (config?.type !== SearchType.Collection || !collections) return false;
    return !collections.some(({ collection_id }) => collection_id === config.collectionId);
  });
  /**
   * True for a signed-in user whose organization isn't the collection's: with organization "a", a
   * collection of "b" is foreign. A user without an organization compares undefined with the
   * collection's, so it is foreign to them as well. Without a profile the answer is false.
   */
  protected readonly isForeignCollection = computed(() => {
    const config = this.searchConfig();
    return (
      config?.type === SearchType.Collection &&
      !!this.userProfile() &&
      this.organization()?.id !== config.organizationId
    );
  });
  protected readonly requestUrl = `mailto:${environment.supportEmail}`;

  handleCheckedChange({ id, checked }: CheckChange): void {
    this.store.dispatch(new GalleryActions.CheckItem(id, checked));
  }

  protected showLibrary(): void {
    this.store.dispatch(new GalleryActions.SearchCategory("all"));
  }

  /**
   * Hands over the config that was probed, as the computed signal keeps one object until the
   * search config changes. The query therefore goes along.
   */
  protected searchElsewhere(): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(this.elsewhere()?.config));
  }

  protected retry(): void {
    this.store.dispatch(new GalleryActions.SearchStudio());
  }

  /**
   * Sends the probe. The category's id isn't passed on, because the only category config that
   * `elsewhere` creates is the one for "all"; a config for another category would need it here.
   * The language and the account type are snapshots from the moment of the request, so a later
   * change of either doesn't repeat it.
   */
  private search({ query, type }: CategorySearchConfig | PrivateSearchConfig) {
    const language = this.store.selectSnapshot(AuthState.getUserLanguage);
    if (type === SearchType.Private) return this.bookmarks.getPrivateBookmarks(query, language, 1);
    return this.explore.search(query, [], this.store.selectSnapshot(OrganizationsState.isTovrelAccount), language);
  }
}
