/*
 * Translates between the query parameters of a URL and the gallery's search, in both directions
 * and without touching router or store. Reading yields a configuration and, separately, the
 * options with the sort order; toQueryParams joins the two again. Reader and writer must agree on
 * names, on the separator and on dropping empty values, or a search would change on its way
 * through the URL.
 */
import type { Params } from "@angular/router";
import {
  CategorySearchConfig,
  CollectionSearchConfig,
  CommunitySearchConfig,
  InternalSearchConfig,
  OrganizationSearchConfig,
  PrivateSearchConfig,
  type SearchConfig,
  type SearchOptions,
  SearchType,
  type SortOption,
  VondSearchConfig,
} from "@app/bookmarks/search/search.records";
import { sortMostRecent, sortOptions, sortRelevance } from "@app/bookmarks/search/sort-options";
import { Application } from "@app/core/environment/application";
import { type GalleryContentType, PAGE_SIZE } from "../state/gallery.records";

export interface SearchSettings {
  application: Application;
  contentType: GalleryContentType;
}

/**
 * Joins tags as well as sort fields. A tag that contained it would be read back as two.
 */
const SEPARATOR = "|";

/** A parameter that stands twice in a URL arrives as a list: the first one counts. */
function read(params: Params, name: string): string | undefined {
  const value = params[name] as string | string[] | undefined;
  return Array.isArray(value) ? value[0] : value;
}

/** The search that the query parameters describe; none for an unknown `type`. */
export function getStudioSearchConfigFromRoute(params: Params): SearchConfig | undefined {
  const query = read(params, "query") ?? "";
  // Without tags this is a list with one empty string, not an empty list, since "".split("|")
  // gives [""]. toQueryParams filters such blanks out again.
  const tags = (read(params, "tags") ?? "").split(SEPARATOR);
  const readId = (name: string) => parseInt(read(params, name) ?? "", 10);
  // A missing type means Category; an empty or unknown one reaches the default, and the caller
  // chooses what to do then.
  switch (read(params, "type") ?? SearchType.Category) {
    case SearchType.Category:
      // `||` and not `??`, so that an empty categoryId also stands for "all".
      return new CategorySearchConfig(read(params, "categoryId") || "all", tags, query);
    case SearchType.Community:
      return new CommunitySearchConfig(query, tags);
    case SearchType.Private:
      return new PrivateSearchConfig(query, tags);
    case SearchType.Collection:
      return new CollectionSearchConfig(readId("organizationId"), readId("collectionId"), query, tags);
    case SearchType.Organization:
      return new OrganizationSearchConfig(readId("organizationId"), query, tags);
    case SearchType.Internal:
      return new InternalSearchConfig(query, read(params, "directory"), tags);
    default:
      return undefined;
  }
}

/** The search of a route without parameters. */
export function getStudioSearchConfigFromEmptyRoute(
  contentType: GalleryContentType,
  organizationId?: number,
): SearchConfig {
  if (contentType === "module") return new CategorySearchConfig("all");
  if (contentType === "internal") return new InternalSearchConfig();
  // A user of organization 7 starts with its models, a user without one with the private models.
  return organizationId === undefined ? new PrivateSearchConfig() : new OrganizationSearchConfig(organizationId);
}

/**
 * The presence of `primary` alone marks this kind of search, even if its value is empty; the type
 * parameter isn't looked at.
 */
export function getVondSearchConfigFromRoute(params: Params): VondSearchConfig | undefined {
  const primary = read(params, "primary");
  return primary === undefined
    ? undefined
    : new VondSearchConfig(primary, read(params, "secondary"), read(params, "query"));
}

export function getSearchOptionsFromRoute(params: Params, { application, contentType }: SearchSettings): SearchOptions {
  const sort = read(params, "sort");
  const ascending = (read(params, "asc") ?? "true") === "true";
  // Fields and direction must both fit: sort=title with asc=false finds the option with the field
  // title and ascending false. The test of `sort` keeps a missing parameter from matching an
  // option without fields, whose joined text is empty.
  const named = sortOptions.find(
    (option) => !!sort && option.fields.join(SEPARATOR) === sort && option.ascending === ascending,
  );
  const standard = contentType === "bookmark" || application === Application.Vond ? sortMostRecent : sortRelevance;
  return { query: "", sortBy: named ?? standard, pageSize: PAGE_SIZE, offset: 0 };
}

/** The query parameters of a search, in the order of the configuration's fields. */
export function toQueryParams(config: SearchConfig, { fields, ascending }: SortOption): Record<string, string> {
  // Outside Vond, the configuration is spread whole, so a field added to one of its classes
  // becomes a parameter of the URL. An order without fields writes neither sort nor asc.
  const values =
    config.type === SearchType.Vond
      ? { primary: config.primary, secondary: config.secondary, query: config.query }
      : {
          ...config,
          tags: config.tags.filter(Boolean).join(SEPARATOR),
          ...(fields.length > 0 && { sort: fields.join(SEPARATOR), asc: ascending }),
        };
  // The values become text before the empty ones are dropped. That keeps asc: false, which turns
  // into the non-empty "false", while null, undefined and "" disappear.
  const entries = Object.entries(values).map(([name, value]) => [name, String(value ?? "")]);
  return Object.fromEntries(entries.filter(([, text]) => text));
}
