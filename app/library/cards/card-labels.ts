/*
 * Builds the creation and update labels of a bookmark, with dates in the form of the given
 * language.
 */
import type { Bookmark } from "@app/story/open/bookmark";

/**
 * One formatter per language is kept, because creating an Intl.DateTimeFormat costs far more than
 * using it.
 */
const formats = new Map<string, Intl.DateTimeFormat>();

/** The language's short date form; empty for a missing or unreadable date. */
function formatShortDate(text: string | undefined, language: string): string {
  const time = Date.parse(text ?? "");
  if (Number.isNaN(time)) return "";
  if (!formats.has(language)) formats.set(language, new Intl.DateTimeFormat(language, { dateStyle: "short" }));
  return formats.get(language)!.format(time);
}

export function getCreatedByLabel(item: Bookmark, language: string): string {
  const name = item.author_first_name || item.author || "";
  const date = formatShortDate(item.create_date_time, language);
  return date ? $localize`Created by ${name}:name: on ${date}:date:` : $localize`Created by ${name}:name:`;
}

export function getUpdateDateLabel(item: Bookmark, language: string): string {
  return formatShortDate(item.update_date_time || item.create_date_time, language);
}

/**
 * Empty unless both an editor and a date are known. The date may be that of the creation, since
 * getUpdateDateLabel falls back to it.
 */
export function getUpdatedByLabel(item: Bookmark, language: string): string {
  const name = item.last_editor_first_name || item.last_editor;
  const date = getUpdateDateLabel(item, language);
  return name && date ? $localize`Updated by ${name}:name: on ${date}:date:` : "";
}
