/*
 * Turns search requests into addresses of the web service and its answers into normalized
 * bookmarks. The list searches and the single-model lookup go through `getItems`, which unwraps
 * `results`; the showcases of the homepage are fetched directly, because their bookmarks lie one
 * level deeper. Requests start on subscription, and each subscription sends its own. The remaining
 * methods are plain helpers for placeholders, categories and the two forms of a content id.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { normalizeContentItem } from "@app/core/records/content-item";
import { environment } from "@app/core/environment/environment";
import type { Bookmark, Showcase as StoryShowcase } from "@app/story/open/bookmark";
import { retryOrEnd } from "@app/core/util/retry";
import { type Observable, map, of } from "rxjs";
import { getCategories } from "./category-tree";
import { tovrelCategoryUrl } from "./sort-options";

export interface Showcase extends StoryShowcase {
  /** A placeholder while the real one is on its way. */
  loading?: boolean;
}

const PREFIX = "Condition.content.";
const ENDING = ".json";

interface Results<T> {
  results: T[];
}

/** Words and tags may hold anything; "+" between them stays, since it separates. */
const joinEncoded = (parts: readonly string[]) => parts.map(encodeURIComponent).join("+");

/** The library's client of the search service. Keeps nothing. */
@Injectable({ providedIn: "root" })
export class ExploreService {
  private readonly http = inject(HttpClient);

  /**
   * The language is sent twice, as `il` and as `ol`.
   */
  search(
    query = "",
    tags: readonly (string | undefined)[] = [],
    isTovrelAccount = false,
    language = "en",
  ): Observable<Bookmark[]> {
    // "heart  valve" becomes `heart+valve`, since a run of spaces separates once. An empty query
    // gives one empty word, hence `k=`.
    const words = joinEncoded(query.split(/\s+/));
    // "live" is always asked for. Missing tags are dropped before quoting, as they would otherwise
    // turn into the word "undefined": `["regional", undefined]` gives `%22live%22+%22regional%22`.
    const quoted = joinEncoded(["live", ...tags].filter((tag) => !!tag).map((tag) => `"${tag}"`));
    const lang = encodeURIComponent(language);
    const url = `/search/ai?k=${words}&t=${quoted}&tovrel=${isTovrelAccount}&il=${lang}&ol=${lang}&odns=true`;
    return this.getItems(url);
  }

  getAnatomyCategory(
    query: string,
    categoryId: string,
    tags: readonly string[] = [],
    isTovrelAccount = false,
    language = "en",
  ): Observable<Bookmark[]> {
    return this.search(query, [categoryId, ...tags], isTovrelAccount, language);
  }

  searchInternal(query = "", directory = ""): Observable<Bookmark[]> {
    return this.getItems(`/ws/search/internal?k=${encodeURIComponent(query)}&dir=${encodeURIComponent(directory)}`);
  }

  /** The library's record of one of the platform's models. */
  getConditionModel(id: string, language = "en"): Observable<Bookmark | undefined> {
    // Completes with undefined and sends no request.
    if (environment.offline) return of(undefined);
    const model = encodeURIComponent(this.toDatabaseContentId(id));
    const url = `/search/conditions?q=${model}&ol=${encodeURIComponent(language)}`;
    return this.getItems(url).pipe(
      map(([item]) => item),
      retryOrEnd(),
    );
  }

  /**
   * A showcase that comes without bookmarks gets an empty list, so readers can rely on an array.
   */
  getShowcase(language: string): Observable<Showcase[]> {
    return this.http
      .get<Results<Showcase>>(`/ws/product/app/settings/homepage-showcase?ol=${encodeURIComponent(language)}`)
      .pipe(
        map(({ results }) =>
          results.map((showcase) => ({ ...showcase, bookmarks: this.normalizeBookmarks(showcase.bookmarks ?? []) })),
        ),
      );
  }

  /**
   * Searches for the partner's tag with the account flag set and in English, whatever the user's
   * language.
   */
  getTovrelShowcase(): Observable<Showcase> {
    return this.getAnatomyCategory("", "tovrel", [], true, "en").pipe(
      map((bookmarks) => ({ title: "Tovrel Models", description: " ", url: tovrelCategoryUrl, bookmarks })),
    );
  }

  createMockShowcase(bookmarks: readonly Bookmark[]): Showcase {
    return { title: " ", description: " ", url: "", bookmarks: [...bookmarks], loading: true };
  }

  /**
   * Each placeholder has its own array, but the bookmarks in them are the same objects.
   */
  createMockShowcases(count: number, bookmarks: readonly Bookmark[]): Showcase[] {
    return Array.from({ length: count }, () => this.createMockShowcase(bookmarks));
  }

  normalizeBookmarks(items: readonly Bookmark[]): Bookmark[] {
    return items.map((item) => normalizeContentItem(item));
  }

  /** The item's first tag that names a category, in whatever letter case. */
  getStoryCategory(item: { tags?: readonly string[] }): string | undefined {
    // Ids do not depend on the language, so none is passed. The result is the tag as the item
    // spells it, not the category's id.
    const ids = new Set(getCategories().map(({ id }) => id.toLowerCase()));
    return item.tags?.find((tag) => ids.has(tag.toLowerCase()));
  }

  /** "Condition.content.a.b.json" → "a/b" */
  toAppContentId(id: string): string {
    // The ending has to go before the dots are replaced, or "a.b.json" would become "a/b/json".
    return id.replace(PREFIX, "").replace(ENDING, "").replaceAll(".", "/");
  }

  /** "a/b" → "Condition.content.a.b.json" */
  toDatabaseContentId(id: string): string {
    // An id already in this form passes unchanged, so converting twice does no harm.
    if (id.includes("Condition.content")) return id;
    // Removing the ending first keeps "a/b.json" from ending in ".json" twice.
    return `${PREFIX}${id.replace(ENDING, "").replaceAll("/", ".")}${ENDING}`;
  }

  private getItems(url: string): Observable<Bookmark[]> {
    return this.http.get<Results<Bookmark>>(url).pipe(map(({ results }) => this.normalizeBookmarks(results)));
  }
}
