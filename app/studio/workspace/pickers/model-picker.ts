import type { SearchConfig, SearchOptions, SortOption } from "@app/bookmarks/search/search.records";
import { getSortOptionsFor } from "@app/bookmarks/search/sort-options";
import { GalleryActions } from "@app/library/state/gallery.actions";
import { GalleryState } from "@app/library/state/gallery.state";
import type { Store } from "@ngxs/store";

/** Host classes of a dialog that is a heading over a gallery. */
export const PICKER_LAYOUT = "grid h-full grid-cols-1 grid-rows-[auto_minmax(0,1fr)] gap-2";

export const createSearchOptions = (sortBy: SortOption): SearchOptions => ({
  query: "",
  sortBy,
  pageSize: 25,
  offset: 0,
});

/** Makes the gallery a list to choose from, without the actions of cards and checked models. */
export function startImportSearch(store: Store, config: SearchConfig): void {
  store.dispatch(new GalleryActions.SetCardActions({ enabled: false }));
  store.dispatch(new GalleryActions.SetBulkActions({ enabled: false, items: [] }));
  store.dispatch(new GalleryActions.SetSearchConfig(config));
  const offered = getSortOptionsFor(config.type);
  // The order may be left from another kind of search, or never have been chosen: then its menu would be missing.
  const isOffered = offered.some(({ label }) => label === store.selectSnapshot(GalleryState.getSort).label);
  if (!isOffered) store.dispatch(new GalleryActions.SetSearchOptions(createSearchOptions(offered[0])));
}
