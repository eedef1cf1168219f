import type { WidgetOptions } from "@app/core/view/view-ui.records";
import type { Bookmark, CollectionRecord } from "@app/story/open/bookmark";
import type { Observable } from "rxjs";
import type { ViewerDimensions } from "@app/core/view/publish.records";

/** Writes a list of models as a CSV file. Whoever publishes models provides it. */
export abstract class BookmarkExporter {
  /** Yields true once the browser has the file. */
  abstract exportBookmarks(
    bookmarks: Bookmark[],
    organizationId: string | number | undefined,
    collections: CollectionRecord[],
    widgetURL: string,
    widgetOptions: WidgetOptions,
    dimensions: ViewerDimensions | undefined,
    language: string,
    userApp: unknown,
    offlineEnabled?: boolean,
    productAccountId?: string,
  ): Observable<boolean>;
}
