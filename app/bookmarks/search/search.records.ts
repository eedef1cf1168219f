/** What is searched. */
export enum SearchType {
  /**
   * The values appear in addresses, such as `type=Category` in `tovrelCategoryUrl`, so renaming
   * one breaks existing links.
   */
  Organization = "Organization",
  Collection = "Collection",
  Private = "Private",
  Category = "Category",
  Community = "Community",
  Internal = "Internal",
  Vond = "Vond",
}

// The order of the fields is the order in which the search page writes them into its address.

export class CategorySearchConfig {
  /**
   * Here tags come before the query, while the other configs take the query first; both have
   * defaults, so mind the position.
   */
  constructor(
    public categoryId: string,
    public tags: string[] = [],
    public query = "",
    public readonly type = SearchType.Category as const,
  ) {}
}

export class OrganizationSearchConfig {
  constructor(
    public organizationId: number,
    public query = "",
    public tags: string[] = [],
    public readonly type = SearchType.Organization as const,
  ) {}
}

export class CollectionSearchConfig {
  constructor(
    public organizationId: number,
    public collectionId: number,
    public query = "",
    public tags: string[] = [],
    public readonly type = SearchType.Collection as const,
  ) {}
}

/**
 * `categoryId` is the id of the community category in the tree.
 */
export class CommunitySearchConfig {
  constructor(
    public query = "",
    public tags: string[] = [],
    public readonly categoryId = "public",
    public readonly type = SearchType.Community as const,
  ) {}
}

export class PrivateSearchConfig {
  constructor(
    public query = "",
    public tags: string[] = [],
    public readonly type = SearchType.Private as const,
  ) {}
}

/**
 * The directory stands between query and tags.
 */
export class InternalSearchConfig {
  constructor(
    public query = "",
    public directory = "",
    public tags: string[] = [],
    public readonly type = SearchType.Internal as const,
  ) {}
}

export class VondSearchConfig {
  constructor(
    public primary: string,
    public secondary = "",
    public query = "",
    public tags: string[] = [],
    public readonly type = SearchType.Vond as const,
  ) {}
}

/**
 * `type` tells the members apart: after a check for `SearchType.Category`, the compiler allows
 * `categoryId`. A new kind of search needs its own `SearchType` value and a place in this union.
 */
export type SearchConfig =
  | CategorySearchConfig
  | OrganizationSearchConfig
  | CollectionSearchConfig
  | CommunitySearchConfig
  | PrivateSearchConfig
  | InternalSearchConfig
  | VondSearchConfig;

export interface SortOption<Item = unknown> {
  label: string;
  /** none: the order in which the web service answered */
  fields: string[];
  /**
   * With several fields it also picks the value to sort by: the smallest if true, the largest if
   * false.
   */
  ascending: boolean;
  /**
   * Has to apply the direction itself, since `sortResults` does not reverse its answer. It is not
   * called when `fields` is empty.
   */
  compareFn?: (first: Item, second: Item, ascending: boolean) => number;
  /** The `data-test` marker of its menu entry. */
  dataTest?: string;
}

export interface SearchOptions {
  query: string;
  sortBy: SortOption;
  pageSize: number;
  offset: number;
}

export enum GalleryViewMode {
  Row = 0,
  Card = 1,
}

/**
 * `title` is for display; `tags` are the strings found on models.
 */
export interface TagCategory {
  title: string;
  tags: string[];
}
