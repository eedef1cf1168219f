/*
 * Tests of the gallery's state, its results component and the sorting, category and id helpers
 * around them. The gallery tests run the real root states against a fake HTTP backend, so that
 * each test decides when, in what order and with what a request is answered. What came of it is
 * mostly read back through the selectors of GalleryState. The last two tests call plain functions
 * and need no store.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { GetUserProfileSuccess } from "@app/auth/auth.actions";
import { rootStates } from "@app/shell/start/root-states";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it } from "vitest";
import {
  getBookmarkSpecialty,
  getCategories,
  getCategory,
  getGroupedCategories,
} from "@app/bookmarks/search/category-tree";
import { ExploreService } from "@app/bookmarks/search/explore.service";
import { setOfflineModelIDs } from "@app/core/environment/offline-models";
import { GalleryActions } from "./gallery.actions";
import { GalleryState } from "./gallery.state";
import { GalleryResultsComponent } from "../cards/gallery-results.component";
import {
  CategorySearchConfig,
  OrganizationSearchConfig,
  PrivateSearchConfig,
  type SearchConfig,
  type SearchOptions,
  SearchType,
} from "@app/bookmarks/search/search.records";
import {
  orderGuidedAnatomyLast,
  sortMostRecent,
  sortRelevance,
  sortResults,
  sortTitleAscending,
} from "@app/bookmarks/search/sort-options";

const item = (title: string, more: object = {}) => ({
  id: title,
  title,
  type: "bookmark",
  tags: [] as string[],
  ...more,
});
const titlesOf = (items: readonly { title: string }[]) => items.map(({ title }) => title).join(" ");

describe("the gallery", () => {
  let http: HttpTestingController;
  let store: Store;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideStore(rootStates, { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([]),
      ],
    });
    store = TestBed.inject(Store);
    http = TestBed.inject(HttpTestingController);
    // Starting the store asks whether somebody is signed in. The answer is no, so a test that
    // needs a profile has to dispatch one itself.
    http.expectOne((request) => request.url.endsWith("signed-in")).flush({ signed_in: false });
  });

  // Stores a configuration, starts its search and returns the request still unanswered.
  // `expectOne` also takes the request off the backend's open list, so a later call finds only the
  // newer one.
  const search = (config: CategorySearchConfig) => {
    store.dispatch(new GalleryActions.SetSearchConfig(config));
    store.dispatch(new GalleryActions.SearchStudio());
    return http.expectOne((request) => request.url.startsWith("/search/ai"));
  };

  it("searches a category, shows a sorted page and checks all that was found", () => {
    const request = search(new CategorySearchConfig("all", ["Thorax", "", "Downloaded"], "heart & valve"));
    // "all" is sent as no category at all, the empty tag and "Downloaded" are left out, and the
    // ampersand of the query is encoded, as it would otherwise begin a new parameter.
    expect(request.request.url).toBe(
      "/search/ai?k=heart+%26+valve&t=%22live%22+%22Thorax%22&tovrel=false&il=en&ol=en&odns=true",
    );
    request.flush({ results: [] });
    search(new CategorySearchConfig("system")).flush({ results: Array.from({ length: 60 }, (_, i) => item(`m${i}`)) });
    // `total` counts the whole answer while `items` holds the first page: 60 found, 25 shown.
    expect(store.selectSnapshot(GalleryState.getFilteredResults)).toMatchObject({ total: 60, items: { length: 25 } });
    store.dispatch(new GalleryActions.CheckAll());
    // Checking all takes the 35 results beyond the page as well.
    expect(store.selectSnapshot(GalleryState.getCheckedResults)).toHaveLength(60);
  });

  it("never lets a slow answer replace a newer one, and says so when a search fails", () => {
    const slow = search(new CategorySearchConfig("system"));
    search(new CategorySearchConfig("quiz")).flush({ results: [item("new")] });
    // The older request is still open at this point, as flushing a cancelled one would throw. Its
    // answer arrives second and is dropped.
    slow.flush({ results: [item("old")] });
    search(new CategorySearchConfig("all")).flush({}, { status: 500, statusText: "Error" });
    // After the error the results of the last successful search stay in the state; `failed` tells
    // that they are older than the configuration.
    expect(titlesOf(store.selectSnapshot(GalleryState.getSearchResults).items)).toBe("new");
    expect(store.selectSnapshot(GalleryState.getLoading)).toBe(false);
    expect(store.selectSnapshot(GalleryState.getFailed)).toBe(true);

    // Starting the same search again clears the failure and replaces the results.
    store.dispatch(new GalleryActions.SearchStudio());
    http.expectOne((request) => request.url.startsWith("/search/ai")).flush({ results: [item("again")] });
    expect(titlesOf(store.selectSnapshot(GalleryState.getSearchResults).items)).toBe("again");
    expect(store.selectSnapshot(GalleryState.getFailed)).toBe(false);
  });

  it("drops an answer that comes between a new configuration and its search", () => {
    const slow = search(new CategorySearchConfig("system"));
    // A new configuration alone, without SearchStudio, already makes the open answer outdated.
    store.dispatch(new GalleryActions.SetSearchConfig(new CategorySearchConfig("quiz")));
    slow.flush({ results: [item("old")] });
    expect(store.selectSnapshot(GalleryState.getSearchResults).total).toBe(0);
    // The dropped answer doesn't end the loading either, since the new configuration still waits
    // for its own search.
    expect(store.selectSnapshot(GalleryState.getLoading)).toBe(true);
  });

  it("calls a library empty only while nothing hides its models, and leads from a team's to the user's own", () => {
    const show = (config: SearchConfig) => {
      store.dispatch(new GalleryActions.SetSearchConfig(config));
      const fixture = TestBed.createComponent(GalleryResultsComponent);
      fixture.detectChanges();
      return fixture.nativeElement as HTMLElement;
    };
    // Only the first is the user's own library without a query or filter. The second has a query,
    // the third a filter, and the last is a team's whole library, which gets the plain heading
    // too.
    const configs = [
      new PrivateSearchConfig(),
      new PrivateSearchConfig("heart"),
      new OrganizationSearchConfig(7, "", ["View Only"]),
      new OrganizationSearchConfig(7),
    ];
    const headings = configs.map((config) => show(config).querySelector("h2")!.textContent);
    expect(headings).toEqual(["Add your first 3D model", ...Array(3).fill("No results found")]);
    // The button under a team's empty library switches to the user's own models.
    show(configs[3]!).querySelector("button")!.click();
    expect(store.selectSnapshot(GalleryState.getSearchType)).toBe(SearchType.Private);
  });

  it("leads from a team's models or a category, searched in vain, to where something matches", async () => {
    const fixture = TestBed.createComponent(GalleryResultsComponent);
    const showEmpty = async (config: SearchConfig) => {
      store.dispatch(new GalleryActions.SetSearchConfig(config));
      await fixture.whenStable();
      // `match` accepts finding nothing, unlike `expectOne`, so the test can also assert that no
      // request was sent. The parameters are those of a search through the user's own models.
      return http.match(({ url, params }) => url.endsWith("/private") && params.get("is_owner") === "1");
    };
    // Without a profile there are no models of one's own to look through.
    expect(await showEmpty(new OrganizationSearchConfig(7, "heart"))).toHaveLength(0);
    store.dispatch(new GetUserProfileSuccess({ eid: "u7", organizations: [{ id: 7 }] } as never));
    // With a profile but no query there's nothing to look for elsewhere.
    expect(await showEmpty(new OrganizationSearchConfig(7))).toHaveLength(0);
    const [request] = await showEmpty(new OrganizationSearchConfig(7, "heart"));
    request!.flush({ results: [item("Heart")] });
    await fixture.whenStable();
    const button = () => (fixture.nativeElement as HTMLElement).querySelector("button");
    button()!.click();
    // `toEqual` ignores classes, which matters here because the state stores a plain copy of the
    // configuration.
    expect(store.selectSnapshot(GalleryState.getSearchConfig)).toEqual(new PrivateSearchConfig("heart"));

    await showEmpty(new CategorySearchConfig("quiz", ["Thorax"], "deltoid"));
    // The button appears only once the wider search has found something.
    expect(button()).toBeNull();
    // The wider search keeps the query but drops the category and the tag "Thorax": only "live"
    // remains in `t`.
    http.expectOne(({ url }) => url.startsWith("/search/ai?k=deltoid&t=%22live%22&")).flush({ results: [item("Arm")] });
    await fixture.whenStable();
    button()!.click();
    expect(store.selectSnapshot(GalleryState.getSearchConfig)).toEqual(new CategorySearchConfig("all", [], "deltoid"));
  });

  it("leaves a team that has removed the user", () => {
    const profile = { eid: "u7", organizations: [{ id: 7 }] };
    store.dispatch(new GetUserProfileSuccess(profile as never));
    store.dispatch(new GalleryActions.SetSearchConfig(new OrganizationSearchConfig(7)));
    // Plays one search that finds nothing: the team's empty answer, then the profile requested
    // because of it, listing the given teams, then the requests that may follow a new profile.
    // Returns the type of search that the gallery ends up with.
    const searchTeam = (organizations: object[]) => {
      store.dispatch(new GalleryActions.SearchStudio());
      for (const request of http.match(({ url }) => url.startsWith("/ws/search/"))) request.flush({ results: [] });
      http.expectOne(({ url }) => url.endsWith("user/profile")).flush({ ...profile, organizations });
      const apps = http.match(({ url }) => url.startsWith("/ws/developer/"));
      // A newer profile may have cancelled some of these, and flushing a cancelled request throws.
      for (const request of apps) if (!request.cancelled) request.flush([]);
      return store.selectSnapshot(GalleryState.getSearchType);
    };
    // The calls run from left to right. While the profile lists team 7 the gallery stays there;
    // once it lists none, the gallery moves to the user's own models.
    expect([searchTeam([{ id: 7 }]), searchTeam([])]).toEqual([SearchType.Organization, SearchType.Private]);
  });

  it("searches the downloads again when the phone app reports them", () => {
    const results = [item("kept"), item("other")];
    search(new CategorySearchConfig("all", ["Downloaded"])).flush({ results });
    // The server gives the same two results each time, so the difference comes from the reported
    // ids: "kept" leaves one result, an empty list leaves none.
    for (const [ids, titles] of [
      [["kept"], "kept"],
      [[], ""],
    ] as const) {
      setOfflineModelIDs(ids);
      http.expectOne((request) => request.url.startsWith("/search/ai")).flush({ results });
      expect(titlesOf(store.selectSnapshot(GalleryState.getSearchResults).items)).toBe(titles);
    }
  });

  it("groups the active tags and offers the filters that the results have", () => {
    search(new CategorySearchConfig("all", ["Thorax", "", "Cellular"])).flush({
      results: [item("a", { tags: ["quiz", "Thorax", "own tag"] })],
    });
    // The empty tag belongs to no group and disappears.
    expect(store.selectSnapshot(GalleryState.getActiveTags)).toEqual({
      Regions: "Thorax",
      "Level of Detail": "Cellular",
    });
    // These come from the tags of the results, not from the active ones: "quiz" is offered as
    // "Quiz", "own tag" is no known filter, and "Cellular" is active but found on no result.
    expect(store.selectSnapshot(GalleryState.getAvailableTags)).toEqual(["Quiz", "Thorax"]);
    expect(store.selectSnapshot(GalleryState.getActiveTagsCount)).toBe(2);
  });

  it("turns model ids from one form into the other", () => {
    const explore = TestBed.inject(ExploreService);
    // The same model in both forms. Converting an id that already has the wanted form must leave
    // it unchanged.
    const [app, database] = ["production/maleAdult/heart", "Condition.content.production.maleAdult.heart.json"];
    expect([explore.toDatabaseContentId(app), explore.toDatabaseContentId(database)]).toEqual([database, database]);
    expect([explore.toAppContentId(database), explore.toAppContentId(app)]).toEqual([app, app]);
    expect(explore.getStoryCategory({ tags: ["x", "CARDIOLOGY"] })).toBe("CARDIOLOGY");
  });
});

it("sorts by the latest of several dates and by titles without regard to case", () => {
  const dates = [
    item("b", { create_date_time: "2026-02" }),
    item("a", { create_date_time: "2025", update_date_time: "2026-03" }),
  ];
  // Sorting downwards, an item counts by its latest date: "a" by 2026-03, not by 2025, and so
  // before "b" with 2026-02.
  expect(titlesOf(sortResults(dates, sortMostRecent.fields, false))).toBe("a b");
  const titles = [item("beta"), item("Alpha"), item("alpha"), { ...item(""), title: undefined as never }];
  // A missing title counts as an empty text and comes first, hence the leading space. "Alpha" and
  // "alpha" are equal and keep their order.
  expect(titlesOf(sortResults(titles, sortTitleAscending.fields, true))).toBe(" Alpha alpha beta");
  const options = { sortBy: sortRelevance } as SearchOptions;
  const guided = [item("g", { tags: ["Guided Anatomy"] }), item("x")];
  // Sorted by relevance, guided anatomy moves to the end in "regional" but keeps its place in
  // "system".
  expect(titlesOf(orderGuidedAnatomyLast(options, new CategorySearchConfig("regional"), guided))).toBe("x g");
  expect(titlesOf(orderGuidedAnatomyLast(options, new CategorySearchConfig("system"), guided))).toBe("g x");
});

it("knows its categories in several languages", () => {
  expect(getCategories()).toHaveLength(32);
  expect(getCategory("public", "ja")).toMatchObject({ title: "コミュニティのコンテンツ", type: "Community" });
  expect(getCategory("tovrel", "de")?.title).toBe("Tovrel Models");
  expect(getCategory("cardiology")).toBeUndefined();
  expect(getGroupedCategories("de", ["tovrel", "other"]).anatomy[0]?.id).toBe("tovrel");
  // The order of the tags doesn't decide: "Oncology" stands first.
  expect(getBookmarkSpecialty({ tags: ["Oncology", "Cardiology"] })?.id).toBe("Cardiology");
  // Changing a returned category must not reach later callers, so each call has to give out an
  // object of its own.
  getCategory("all")!.title = "changed";
  expect(getCategory("all")?.title).toBe("All Models");
});
