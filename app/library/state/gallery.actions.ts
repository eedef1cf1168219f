/*
 * Messages that tell the gallery's store what to change, each a class with a fixed `type` text and
 * the values that its handler needs. Choosing a search and running it are separate steps:
 * SetSearchConfig stores the configuration without sending a request, and SearchStudio then
 * requests whatever is stored. Some handlers dispatch further actions, as SearchCategory ends in
 * SetSearchConfig and a successful SearchStudio in SearchSuccess.
 */
import type { Bookmark } from "@app/story/open/bookmark";
import type { BulkActionsConfig, CardActionsConfig, GallerySearchMode, GallerySidenav } from "./gallery.records";
import type { GalleryViewMode, SearchConfig, SearchOptions } from "@app/bookmarks/search/search.records";

export namespace GalleryActions {
  export class SetSearchMode {
    static readonly type = "[Gallery] Set Search Mode";
    constructor(readonly searchMode: GallerySearchMode) {}
  }

  export class SetViewMode {
    static readonly type = "[Gallery] Set View Mode";
    constructor(readonly viewMode: GalleryViewMode) {}
  }

  // By default only the flag in the state changes. With `triggerDrawer` the overlay drawer opens
  // or closes too.
  export class ShowFilters {
    static readonly type = "[Gallery] Show Filters";
    constructor(
      readonly show: boolean,
      readonly triggerDrawer = false,
    ) {}
  }

  export class SetSearchOptions {
    static readonly type = "[Gallery] Set Search Options";
    constructor(readonly options: SearchOptions) {}
  }

  export class SetActiveTags {
    static readonly type = "[Gallery] Set Active Tags";
    /** From a group's title to its tag; an empty text clears the group. */
    constructor(readonly activeTags: Record<string, string>) {}
  }

  // What is left out keeps its stored value, so `new SetSearchConfig(undefined, options)` changes
  // the options alone. Without a configuration here or in the state nothing happens.
  export class SetSearchConfig {
    static readonly type = "[Gallery] Set Search Config";
    constructor(
      readonly config?: SearchConfig,
      readonly options?: SearchOptions,
    ) {}
  }

  export class SearchCategory {
    static readonly type = "[Gallery] Search Category";
    constructor(readonly categoryId: string) {}
  }

  export class SearchStudio {
    static readonly type = "[Gallery] Search Studio";
  }

  export class SearchSuccess {
    static readonly type = "[Gallery] Search Success";
    constructor(readonly bookmarks: Bookmark[]) {}
  }

  export class CheckItem {
    static readonly type = "[Gallery] Check Item";
    constructor(
      readonly id: string,
      readonly checked: boolean,
    ) {}
  }

  export class CheckAll {
    static readonly type = "[Gallery] Check All";
  }

  export class UncheckAll {
    static readonly type = "[Gallery] Uncheck All";
  }

  export class SetSidenav {
    static readonly type = "[Gallery] Set Sidenav";
    constructor(readonly sidenav: GallerySidenav) {}
  }

  export class SetCardActions {
    static readonly type = "[Gallery] Set Card Actions";
    constructor(readonly cardActions: CardActionsConfig) {}
  }

  // Laid over the stored settings: `{ active: true }` leaves `enabled` and `items` as they are.
  export class SetBulkActions {
    static readonly type = "[Gallery] Set Bulk Actions";
    constructor(readonly bulkActions: Partial<BulkActionsConfig>) {}
  }

  export class Reset {
    static readonly type = "[Gallery] Reset";
  }

  /** The person picked a model in the import dialog. */
  export class SelectBookmark {
    static readonly type = "[Gallery] Select Bookmark";
    constructor(readonly result: Bookmark) {}
  }
}
