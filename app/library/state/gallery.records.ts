import { GalleryActionMode } from "@app/core/environment/shared-enums";
import type { Bookmark } from "@app/story/open/bookmark";
import type { BulkAction } from "../bulk/bulk-action";
import type { GalleryViewMode, SearchConfig, SearchOptions } from "@app/bookmarks/search/search.records";

/** How many results a new search shows. */
export const PAGE_SIZE = 25;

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
  /** Selection mode is on. */
  active: boolean;
  items: BulkAction[];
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
  /** The last search got no answer: `searchResults` are those of an earlier one. */
  failed: boolean;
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

/** What a gallery lists: platform content, saved models, or the internal directories. */
export type GalleryContentType = "module" | "bookmark" | "internal";

/** Where the side panel lies over the results, and bulk actions aren't offered. */
export const SMALL_SCREEN = "(max-width: 959px)";

/** Whether the gallery stands in a dialog that wants one of its models. Links would change the page beneath. */
export const isPicker = (mode: GalleryActionMode): boolean =>
  mode === GalleryActionMode.Select || mode === GalleryActionMode.Import;
