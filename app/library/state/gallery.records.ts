import type { Bookmark } from "@app/story/open/bookmark";
import type { GalleryViewMode, SearchConfig, SearchOptions } from "@app/bookmarks/search/search.records";

/** How the partner edition's form searches: by words, or by folder. */
export enum GallerySearchMode {
  Query = "query",
  Path = "path",
}

export interface GallerySidenav {
  enabled: boolean;
  open: boolean;
  disableClose: boolean;
}

export interface BulkActionsConfig {
  enabled: boolean;
  /** The person is selecting models. */
  active: boolean;
  /** Names of the offered actions. */
  items: string[];
}

export interface CardActionsConfig {
  enabled: boolean;
}

export interface GalleryResults {
  total: number;
  items: Bookmark[];
}

export interface GalleryStateModel {
  loading: boolean;
  searchMode: GallerySearchMode;
  viewMode: GalleryViewMode;
  showFilters: boolean;
  searchResults: GalleryResults;
  checkedResults: string[];
  searchConfig?: SearchConfig;
  searchOptions: SearchOptions;
  sidenav: GallerySidenav;
  bulkActions: BulkActionsConfig;
  cardActions: CardActionsConfig;
}
