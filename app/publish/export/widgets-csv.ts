import { type CsvColumn, exportCsv } from "@app/core/util/csv";
import { saveFile } from "@app/core/util/save-file";
import type { Bookmark, CollectionRecord } from "@app/story/open/bookmark";
import { type Observable, from, map, mergeMap, reduce } from "rxjs";

export interface WidgetRow {
  title?: string;
  id: string;
  collection: string;
  url: string;
  iframe: string;
  author?: string;
  thumbnail?: string;
  created: string;
  updated: string;
  download: string;
}

// Other programs read the file, so its labels aren't translated.
const columns: CsvColumn<WidgetRow>[] = [
  { label: "Title", field: "title" },
  { label: "ID", field: "id" },
  { label: "Collection", field: "collection" },
  { label: "URL", field: "url" },
  { label: "iFrame", field: "iframe" },
  { label: "Author", field: "author" },
  { label: "Thumbnail URL", field: "thumbnail" },
  { label: "Created Date", field: "created" },
  { label: "Updated Date", field: "updated" },
];
const downloadColumn: CsvColumn<WidgetRow> = { label: "Offline Package URL", field: "download" };

/** "3/5/24" in the browser's time zone; empty for a missing or unreadable date. */
export function toShortDate(time?: string): string {
  const date = new Date(time ?? NaN);
  if (Number.isNaN(date.getTime())) return "";
  return date.toLocaleDateString("en-US", { month: "numeric", day: "numeric", year: "2-digit" });
}

/** Maps each model id to the name of its collection; of several, the one whose content arrives last. */
export function getCollectionNames(
  collections: readonly CollectionRecord[],
  getContent: (collection: CollectionRecord) => Observable<Bookmark[]>,
): Observable<Map<string, string | undefined>> {
  return from(collections).pipe(
    mergeMap((collection) => getContent(collection).pipe(map((models) => ({ models, collection })))),
    reduce((names, { models, collection }) => {
      for (const { id } of models) names.set(id, collection.collection_name);
      return names;
    }, new Map<string, string | undefined>()),
  );
}

/** Emits true once the browser has the file. */
export function saveWidgetsCsv(rows: readonly WidgetRow[], hasDownloads: boolean): Observable<boolean> {
  return exportCsv(rows, hasDownloads ? [...columns, downloadColumn] : columns).pipe(
    map((text) => {
      const day = new Date().toISOString().slice(0, 10);
      saveFile(new Blob([text], { type: "text/csv;charset=utf-8" }), `Kestrovane-Widgets-${day}-export.csv`);
      return true;
    }),
  );
}
