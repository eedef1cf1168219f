import { type Observable, defer, from } from "rxjs";
import { saveFile } from "./save-file";

export interface CsvColumn<Row extends object = Record<string, unknown>> {
  /** Header text. */
  label: string;
  /** Field of the row that fills the column. */
  field: keyof Row & string;
}

/** The rows as CSV text with every field quoted; save it with the type "text/csv;charset=utf-8". */
export function exportCsv<Row extends object>(
  rows: readonly Row[],
  columns: readonly CsvColumn<Row>[],
  showHeader = true,
): Observable<string> {
  return defer(() => from(writeCsv(rows, columns, showHeader)));
}

async function writeCsv<Row extends object>(
  rows: readonly Row[],
  columns: readonly CsvColumn<Row>[],
  showHeader: boolean,
): Promise<string> {
  const { default: papa } = await import("papaparse");
  const header = showHeader ? [columns.map(({ label }) => label as unknown)] : [];
  const table = [...header, ...rows.map((row) => columns.map(({ field }) => row[field] as unknown))];
  return papa.unparse(table, { quotes: true, header: false });
}

/** Saves CSV text as "<name>-YYYY-MM-DD.csv", with today's date in UTC. */
export function saveDatedCsv(text: string, name: string): void {
  const day = new Date().toISOString().slice(0, 10);
  saveFile(new Blob([text], { type: "text/csv;charset=utf-8" }), `${name}-${day}.csv`);
}
