import { InjectionToken } from "@angular/core";
import type { WidgetOptions } from "@app/core/view/view-ui.records";
import type { Bookmark, CollectionRecord } from "@app/story/open/bookmark";
import type { Observable } from "rxjs";
import type { ViewerDimensions } from "@app/core/view/publish.records";

/** Writes a list of models as a CSV file. */
export interface BookmarkExporter {
  /** Yields true once the browser has the file. */
  exportBookmarks(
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

/** Fetches the exporter, whose code belongs to a higher tier and loads with the first export. */
export const BOOKMARK_EXPORTER = new InjectionToken<() => Promise<BookmarkExporter>>("BOOKMARK_EXPORTER");
