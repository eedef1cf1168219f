/*
 * Checks that query parameters turn into a search and back without loss, and that the sort order
 * falls back sensibly. The tests call the functions of search-route directly, without a router or
 * a store.
 */
import { CategorySearchConfig, VondSearchConfig } from "@app/bookmarks/search/search.records";
import { sortTitleDescending } from "@app/bookmarks/search/sort-options";
import { Application } from "@app/core/environment/application";
import { expect, it } from "vitest";
import type { GalleryContentType } from "../state/gallery.records";
import { getSearchOptionsFromRoute, getStudioSearchConfigFromRoute, toQueryParams } from "./search-route";

/**
 * Gives one string per name, as the router does for a parameter that stands once. Of repeated
 * names only the last would survive, so the test for those passes arrays by hand.
 */
const parse = (query: string) => Object.fromEntries(new URLSearchParams(query));

// Each query lists its parameters in the field order of its configuration, since the order is
// compared as well.
it.each([
  "categoryId=regional&tags=Thorax|Abdomen&query=heart&type=Category",
  "organizationId=7&collectionId=11&query=a b&type=Collection",
  "organizationId=7&tags=View Only&type=Organization",
  "query=x&categoryId=public&type=Community",
  "directory=client/acme&type=Internal",
  "type=Private",
])("writes the search of %s as it read it, in the same order", (query) => {
  const params = toQueryParams(getStudioSearchConfigFromRoute(parse(query))!, sortTitleDescending);
  // Compares lists of entries, because toEqual ignores the order of keys in objects. Sorting by
  // title, descending, adds sort=title and asc=false at the end.
  expect(Object.entries(params)).toEqual(Object.entries(parse(`${query}&sort=title&asc=false`)));
});

it("leaves out empty tags, and all but the folders of the partner edition", () => {
  expect(toQueryParams(new CategorySearchConfig("all", ["", "Thorax", ""]), sortTitleDescending)["tags"]).toBe(
    "Thorax",
  );
  // The empty secondary folder is dropped, and the sort order isn't written for this kind of
  // search.
  expect(toQueryParams(new VondSearchConfig("production", "", "heart"), sortTitleDescending)).toEqual({
    primary: "production",
    query: "heart",
  });
});

it("reads repeated parameters and unknown types without failing", () => {
  // Only "a|b" is read from the repeated tags, then split into two; "c" is ignored.
  expect(getStudioSearchConfigFromRoute({ tags: ["a|b", "c"], query: ["x", "y"] })).toMatchObject({
    tags: ["a", "b"],
    query: "x",
  });
  expect(getStudioSearchConfigFromRoute({ type: "Vond" })).toBeUndefined();
});

// A value of asc other than "true" means descending, and a missing one ascending. No option sorts
// by size, so that row gets the standard order.
it.each<[string, GalleryContentType, Application, string]>([
  ["sort=title&asc=maybe", "module", Application.Studio, "Title (Z-A)"],
  ["sort=author", "module", Application.Studio, "Author (A-Z)"],
  ["sort=size", "module", Application.Studio, "Relevance"],
  ["", "bookmark", Application.Studio, "Most Recent"],
  ["", "module", Application.Vond, "Most Recent"],
])("sorts %s of %s in %s by %s", (query, contentType, application, label) => {
  expect(getSearchOptionsFromRoute(parse(query), { contentType, application }).sortBy.label).toBe(label);
});
