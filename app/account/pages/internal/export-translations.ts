import { type LocaleFile, allLocales, defaultLocale, localeAliases } from "@app/core/text/locales";
import { exportCsv } from "@app/core/util/csv";
import type { Observable } from "rxjs";

type Row = Record<string, string | undefined>;

const columnOf = (localeId: string) => localeAliases[localeId] ?? localeId;
const englishOf = (row: Row) => row[defaultLocale.id]?.trim() ?? "";

/** CSV text with one row for each message and one column for each locale, ordered by the English text. */
export function exportTranslations(files: readonly LocaleFile[]): Observable<string> {
  const rows = new Map<string, Row>();
  for (const { locale, translations } of files) {
    for (const [id, text] of Object.entries(translations)) rows.set(id, { ...rows.get(id), [columnOf(locale)]: text });
  }
  const sorted = [...rows.values()].sort((a, b) => englishOf(a).localeCompare(englishOf(b)));
  return exportCsv(
    sorted,
    allLocales.map(({ id }) => ({ label: columnOf(id), field: columnOf(id) })),
  );
}
