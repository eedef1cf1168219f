/*
 * Turns the gallery's current search configuration into a stream of localized titles. Nothing is
 * emitted until a configuration exists, and one that finds the same models as the last is skipped.
 * `switchMap` drops the previous title source with each new search, which matters for collections:
 * their title stays subscribed to the store, while the other types give a single value.
 */
import { OrganizationsState } from "@app/teams/organizations.state";
import { AuthState } from "@app/auth/auth.state";
import type { Store } from "@ngxs/store";
import { type Observable, distinctUntilChanged, filter, map, of, switchMap } from "rxjs";
import { getCategory } from "@app/bookmarks/search/category-tree";
import { isSameSearch } from "./same-search";
import { GalleryState } from "./gallery.state";
import { type CollectionSearchConfig, type SearchConfig, SearchType } from "@app/bookmarks/search/search.records";

/** The title over the current search's results. */
export function selectSearchTitle(store: Store): Observable<string> {
  return store.select(GalleryState.getSearchConfig).pipe(
    filter((config): config is SearchConfig => !!config),
    distinctUntilChanged<SearchConfig>(isSameSearch),
    switchMap((config) => getTitle(store, config)),
    distinctUntilChanged(),
  );
}

function getTitle(store: Store, config: SearchConfig): Observable<string> {
  switch (config.type) {
    case SearchType.Category: {
      // Read once for each configuration, so a change of language alone emits no new title.
      const language = store.selectSnapshot(AuthState.getUserLanguage);
      return of(getCategory(config.categoryId, language)?.title ?? $localize`All Categories`);
    }
    case SearchType.Organization:
      return of($localize`All Team Models`);
    case SearchType.Private:
      return of($localize`All Private Models`);
    case SearchType.Community:
      return of($localize`Community Content`);
    case SearchType.Collection:
      return getCollectionTitle(store, config);
    case SearchType.Internal:
      return of($localize`Search`);
    case SearchType.Vond:
      return of(`${config.primary}/${config.secondary}`);
    // Still emits, so that the previous search's title doesn't stay in place.
    default:
      return of("");
  }
}

/** Follows the team's collections: the name may arrive late, or be changed. */
function getCollectionTitle(store: Store, { collectionId }: CollectionSearchConfig): Observable<string> {
  // Gives the general word while the collections are undefined or none has this id; the store's
  // next emission corrects it.
  return store.select(OrganizationsState.getCollections).pipe(
    map((collections) => collections?.find((collection) => collection.collection_id === collectionId)),
    map((collection) => collection?.collection_name ?? $localize`Collection`),
  );
}
