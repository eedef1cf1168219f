import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { GalleryViewMode, type SearchConfig, type SearchOptions, SearchType, type SortOption } from "./search.records";

const option = (label: string, fields: string[], ascending: boolean): SortOption => ({ label, fields, ascending });

/** No fields: the order in which the web service answered. */
export const sortRelevance = option($localize`Relevance`, [], true);
export const sortMostRecent = option(
  $localize`Most Recent`,
  ["collection_content_createdate", "update_date_time", "create_date_time"],
  false,
);
export const sortTitleAscending = option($localize`Title (A-Z)`, ["title"], true);
export const sortTitleDescending = option($localize`Title (Z-A)`, ["title"], false);
export const sortAuthorAscending = option($localize`Author (A-Z)`, ["author"], true);
export const sortAuthorDescending = option($localize`Author (Z-A)`, ["author"], false);

export const sortOptions = [
  sortRelevance,
  sortMostRecent,
  sortTitleAscending,
  sortTitleDescending,
  sortAuthorAscending,
  sortAuthorDescending,
];

export const defaultGalleryViewMode =
  environment.application === Application.Vond ? GalleryViewMode.Row : GalleryViewMode.Card;

/** The search page of the models made for a partner's display. */
export const tovrelCategoryUrl = "/results/modules?categoryId=tovrel&type=Category";

/** The orders that a kind of search offers. */
export function getSortOptionsFor(type: SearchType | undefined): SortOption[] {
  const titles = [sortTitleAscending, sortTitleDescending];
  if (type === SearchType.Vond) return titles;
  if (type === SearchType.Category) return [sortRelevance, sortMostRecent, ...titles];
  return [sortMostRecent, ...titles, sortAuthorAscending, sortAuthorDescending];
}

const collator = new Intl.Collator("en-US", { sensitivity: "base" });

/** The smallest of the fields' values for an ascending sort, the largest for a descending one. */
function getSortKey(item: object, fields: readonly string[], ascending: boolean): string {
  if (fields.length === 1) return String((item as Record<string, unknown>)[fields[0]] ?? "");
  const values = fields
    .map((field) => (item as Record<string, unknown>)[field])
    .filter((value) => value !== undefined && value !== null)
    .map(String)
    .sort();
  return values.at(ascending ? 0 : -1) ?? "";
}

/** Sorts items by any of several fields; equal ones keep their order. */
export function sortResults<T extends object>(
  items: readonly T[],
  fields: readonly string[],
  ascending: boolean,
  compareFn?: (first: T, second: T, ascending: boolean) => number,
): T[] {
  if (!fields.length) return items as T[];
  if (compareFn) return [...items].sort((first, second) => compareFn(first, second, ascending));
  const direction = ascending ? 1 : -1;
  return items
    .map((item) => ({ item, key: getSortKey(item, fields, ascending) }))
    .sort((first, second) => direction * collator.compare(first.key, second.key))
    .map(({ item }) => item);
}

const GUIDED_ANATOMY = "Guided Anatomy";

/** The regions' category, unsearched and by relevance, shows its guided models last. */
export function orderGuidedAnatomyLast<T extends { tags: readonly string[] }>(
  options: Pick<SearchOptions, "sortBy">,
  config: SearchConfig,
  items: readonly T[],
): T[] {
  const applies =
    !options.sortBy.fields.length &&
    config.type === SearchType.Category &&
    config.query === "" &&
    config.categoryId === "regional";
  if (!applies) return [...items];
  const isGuided = ({ tags }: T) => tags.includes(GUIDED_ANATOMY);
  return [...items.filter((item) => !isGuided(item)), ...items.filter(isGuided)];
}
