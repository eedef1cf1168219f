import type { SortOption } from "./search.records";

type Fields = Record<string, unknown>;

function createOption(label: () => string, fields: string[], ascending: boolean): SortOption {
  return {
    get label() {
      return label();
    },
    fields,
    ascending,
  };
}

const dates = ["collection_content_createdate", "update_date_time", "create_date_time"];

export const sortRelevance = createOption(() => $localize`Relevance`, [], true);
export const sortMostRecent = createOption(() => $localize`Most Recent`, dates, false);
export const sortTitleAscending = createOption(() => $localize`Title (A-Z)`, ["title"], true);
export const sortTitleDescending = createOption(() => $localize`Title (Z-A)`, ["title"], false);
export const sortAuthorAscending = createOption(() => $localize`Author (A-Z)`, ["author"], true);
export const sortAuthorDescending = createOption(() => $localize`Author (Z-A)`, ["author"], false);

export const sortOptions: SortOption[] = [
  sortRelevance,
  sortMostRecent,
  sortTitleAscending,
  sortTitleDescending,
  sortAuthorAscending,
  sortAuthorDescending,
];

/** Letters that differ only in case or accents are equal. */
const collator = new Intl.Collator("en-US", { sensitivity: "base" });

/** An item counts by the smallest of its values when sorting upwards, else by the largest. */
function getSortKey(item: object, fields: readonly string[], ascending: boolean): string {
  const values = fields
    .map((field) => (item as Fields)[field])
    .filter((value) => value !== undefined && value !== null)
    .map(String)
    .sort();
  return values.at(ascending ? 0 : -1) ?? "";
}

/** The items in order; equal ones keep the order in which they came, as do all without a field to sort by. */
export function sortResults<T extends object>(
  items: readonly T[],
  fields: readonly string[],
  ascending: boolean,
  compare?: SortOption<T>["compare"],
): T[] {
  if (!fields.length) return [...items];
  if (compare) return [...items].sort((first, second) => compare(first, second, ascending));
  const direction = ascending ? 1 : -1;
  return items
    .map((item) => ({ item, key: getSortKey(item, fields, ascending) }))
    .sort((first, second) => collator.compare(first.key, second.key) * direction)
    .map(({ item }) => item);
}
