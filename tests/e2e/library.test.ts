/*
 * Drives the library through a real browser: the explore page, search results, quick view, the
 * phone layout and two other editions. The tests share one running site, started before the first
 * and closed after the last, while each opens a page with a session of its own, so sign-ins and
 * history don't carry over. Steps mostly act and then wait for a visible result or, through
 * `searched`, for the exact URL parameters and a result count, because lists are redrawn some time
 * after the URL changes. Console errors that a test hasn't announced with `expectErrors` fail it
 * once it ends.
 */
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { gzipSync } from "node:zlib";
import type { Route } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import {
  SEARCH,
  assertFitsWindow,
  card,
  cards,
  heading,
  menuItem,
  queryOf,
  record,
  searched,
  titles,
} from "./library-pages.ts";
import { button, pathOf, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

/** Compressed bytes of script that the explore page may need. */
const BUDGET = 450_000;
const still = { reducedMotion: true };

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

test("the explore page is light, has every picture, and pages its rows", async () => {
  const page = await site.openAs("creator", "/explore", { ...still, height: 4400 });
  const row = page.locator("[data-test=exploreFeatureRow][data-loading=false]").first();
  await row.waitFor();
  await heading(page, "Recently added to Anatomy Lab").waitFor();
  await page.getByText("whole body", { exact: true }).waitFor();

  // The page reports what it loaded itself, so scripts fetched on demand count too. The set keeps
  // a file that was requested twice from being weighed twice.
  const files = await page.evaluate<string[]>("performance.getEntriesByType('resource').map(({ name }) => name)");
  let bytes = 0;
  for (const file of new Set(files.filter((name) => name.endsWith(".js")))) {
    const code = await (await fetch(file)).text();
    assert.doesNotMatch(code, /gl_Position|app-team-manage|app-edit-page/, `${file} belongs to another area`);
    // `fetch` hands over the decompressed text, which is compressed again here, so the sum doesn't
    // depend on how the server encodes its answers.
    bytes += gzipSync(code).length;
  }
  assert.ok(bytes <= BUDGET, `${bytes} bytes of script`);
  await assertAccessible(page);

  assert.ok(await button(row, "Previous").isDisabled());
  await button(row, "Next").click();
  // Going back becomes possible once the row has left its first page, so the enabled button proves
  // that Next took effect.
  await row.locator("[aria-label=Previous]:enabled").waitFor();

  await page.getByTestId("bentoCompleteAnatomy").click({ position: { x: 20, y: 400 } });
  await button(page, "Fair Skin").click();
  await page.locator("app-image-stack").hover();
  await page.locator("app-image-stack img[src$='skintone-1_layer-02.jpg']:not(.opacity-0)").waitFor();
  await assertAccessible(page);

  for (const name of ["Xandu Studio", "3D Visualization Services"]) {
    // Closes the dialog that the step before left open. Waiting for it to be detached keeps the
    // picture check below from finding the old dialog's image.
    await page.keyboard.press("Escape");
    await page.getByRole("dialog").waitFor({ state: "detached" });
    await button(page, name).click();
    // `naturalWidth` stays 0 while an image is loading and when it is broken, so this waits for a
    // picture that has really arrived.
    await page.waitForFunction("document.querySelector('[role=dialog] img')?.naturalWidth > 0");
  }
});

test("Back returns to the place where the explore page was left", async () => {
  const page = await site.openAs("viewer", "/explore", still);
  await page.locator("[data-test=exploreFeatureRow][data-loading=false]").first().waitFor();
  await page.locator("app-featured-card").first().click();
  await heading(page, "Foundational Organ System Anatomy for Medical Students").waitFor();
  await page.goBack();
  await page.locator("#explore-search:focus").waitFor();
  await page.waitForFunction("scrollY > 300");
});

test("a search is narrowed, sorted, previewed, left and found again", async () => {
  const page = await site.openAs("creator", "/explore", still);
  await page.locator("#explore-search").fill("heart");
  await page.keyboard.press("Enter");
  // `searched` compares JSON text, so the order of the keys matters here as well as their values.
  await searched(page, { categoryId: "all", query: "heart", type: "Category" });
  await page.locator(".cdk-live-announcer-element").getByText('results for search, "heart".').waitFor();

  await page.locator("[data-id=Cardiology]").click();
  // Choosing a category drops the text of the former search, which is why it is typed again below.
  await searched(page, { categoryId: "Cardiology", type: "Category" });
  await page.getByPlaceholder("Search Cardiology").fill("heart");
  await searched(page, { categoryId: "Cardiology", query: "heart", type: "Category" });
  await page.getByTitle("Toggle Filters").click();
  await button(page, "Animated").click();
  const narrowed = { categoryId: "Cardiology", tags: "Animated", query: "heart", type: "Category" };
  await searched(page, narrowed);

  // Counts from here on, after the narrowed search has ended. Sorting and the quick view must work
  // with the results already loaded, so the count is still 0 when it is checked, before the model
  // is opened.
  let searches = 0;
  page.on("request", (request) => (searches += Number(request.url().includes("/search/ai"))));
  await page.getByLabel("Sort Models").click();
  await menuItem(page, "Sort by Title (Z-A)").click();
  const sorted = { ...narrowed, sort: "title", asc: "false" };
  await searched(page, sorted);
  let list: string[] = [];
  await until("the list is sorted", async () => {
    list = await titles(page);
    // A list of no or one title would pass as sorted, hence the length. The last list read stays
    // in `list` and is what the later visits are compared with.
    return list.length > 1 && String(list) === String([...list].sort((a, b) => b.localeCompare(a)));
  });

  await card(page, "Heart").hover();
  await assertAccessible(page);
  await page.getByTestId("galleryCardQuickView").click();
  // `nth` counts from 0, so 2 is the third chapter, whose title starts with "3.".
  await page.getByTestId("quickViewActionChapterThumbnail").nth(2).click();
  await page.locator("[data-test=quickViewActionChapterTitle][aria-current=true]", { hasText: "3." }).waitFor();
  await assertAccessible(page);
  assert.equal(searches, 0);
  // A handler that never connects to the server leaves the page with a mock socket. It applies to
  // sockets created afterwards, so it has to come before the click that opens the model.
  await page.routeWebSocket(/assets\/ws3/, () => {});
  await page.getByTestId("quickViewActionPrimary").click();
  await page.waitForURL("**/view?id=production/maleAdult/heart&lang=en");

  const expectList = () => until("the same list shows", async () => String(await titles(page)) === String(list));
  await page.goBack();
  await searched(page, sorted);
  await expectList();
  // Typing and sorting replaced their history entries; the filter and the category added one each.
  await page.goBack();
  // One step back undoes filter and sort together: the sorted URL took the place of the filter's
  // entry, and the entry before it is the category with "heart" typed in.
  await searched(page, { categoryId: "Cardiology", query: "heart", type: "Category" });
  await page.goBack();
  await heading(page, "All Models").waitFor();
  await page.goForward();
  await heading(page, "Cardiology").waitFor();
  await page.goForward();
  await searched(page, sorted);
  // A reload discards the page's memory, so the order and the search text have to be restored from
  // what outlives it, such as the URL.
  await page.reload();
  await expectList();
  assert.equal(await page.getByPlaceholder("Search Cardiology").inputValue(), "heart");
});

test("more results come by scrolling, and at once where a page leaves the window unfilled", async () => {
  const page = await site.openAs("viewer", "/results/modules", still);
  await cards(page).first().waitFor();
  assert.equal(await cards(page).count(), 25);
  await cards(page).last().scrollIntoViewIfNeeded();
  // The 37th card lies beyond the first 25, so it exists only after a further load. Being attached
  // is enough.
  await cards(page).nth(36).waitFor({ state: "attached" });
  await button(page, "Back to Top").click();
  await button(page, "Back to Top").waitFor({ state: "detached" });
  assert.equal(pathOf(page), "/results/modules");

  // No scrolling follows: the larger window alone has to bring the 49th card.
  await page.setViewportSize({ width: 2160, height: 3000 });
  await cards(page).nth(48).waitFor();
});

test("the keyboard reaches a card's quick view and gets back to the card", async () => {
  const page = await site.openAs("viewer", "/results/modules?query=femur", still);
  await card(page, "Femur").waitFor();
  // A key press beforehand lets the browser treat the scripted focus below as keyboard focus,
  // which styles such as `:focus-visible` depend on.
  await page.keyboard.press("Tab");
  await card(page, "Femur").focus();
  await page.getByTestId("galleryCardQuickView").waitFor();
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByTestId("quickViewActionPrimary").waitFor();
  await page.keyboard.press("Escape");
  await card(page, "Femur").and(page.locator(":focus")).waitFor();
});

test("a phone has the categories in a side panel and the filters in a drawer", async () => {
  const page = await site.openAs("viewer", "/explore", { ...still, width: 320, height: 640, touch: true });
  await page.locator("[data-test=exploreFeatureRow][data-loading=false]").first().waitFor();
  await assertFitsWindow(page);
  await page.locator("app-gallery-categories-tags").getByText("Anatomy by System").tap();
  await cards(page).first().waitFor();

  const panel = page.getByTestId("gallerySidenav");
  const besidePanel = page.locator(".mat-drawer-backdrop");
  // Two ways to close the panel: a tap beside it, 20 pixels from the right edge of the 320 pixel
  // window, and choosing a category. The category comes last because the URL check after the loop
  // expects it.
  for (const close of [
    () => besidePanel.tap({ position: { x: 300, y: 300 } }),
    () => page.locator("[data-id=Cardiology]").tap(),
  ]) {
    await page.locator("[data-test=headerToggleFiltersButton][aria-expanded=false]").tap();
    await panel.waitFor();
    await close();
    await panel.waitFor({ state: "hidden" });
  }
  await searched(page, { categoryId: "Cardiology", type: "Category" });
  await page.getByTitle("Toggle Filters").tap();
  await button(page.getByRole("dialog"), "Tour").tap();
  await searched(page, { categoryId: "Cardiology", tags: "Tour", type: "Category" });
  await assertAccessible(page);
  await button(page, "Close").tap();
  // The same name now belongs to a button among the results, and tapping it takes the filter away
  // again.
  await button(page.getByTestId("galleryContent"), "Tour").tap();
  await searched(page, { categoryId: "Cardiology", type: "Category" });
  await assertFitsWindow(page);
  await assertAccessible(page);
});

test("slow, failed and malformed answers never leave an old list under a new heading", async () => {
  // The answers with status 500 below are logged by the browser as console errors, which would
  // otherwise fail the test.
  site.expectErrors(/500/, /404/);
  const page = await site.openAs("viewer", "/results/modules?type=Nonsense&sort=x&sort=y&asc=maybe", still);
  await cards(page).first().waitFor();
  await heading(page, "All Models").waitFor();

  // Searches held back in the order they were sent. A route stored here stays unanswered until the
  // test fulfils it, so the test decides which answer arrives first. The first list was loaded
  // before, so index 0 is Dentistry.
  const asked: Route[] = [];
  await page.route(SEARCH, (route) => void asked.push(route));
  const choose = async (id: string) => {
    const count = asked.length;
    await page.locator(`[data-id=${id}]`).click();
    await heading(page, id).waitFor();
    // `count` doesn't wait: the old cards must be gone by the time the new heading shows, while
    // the search is still unanswered.
    assert.equal(await cards(page).count(), 0);
    await until("the search is sent", () => asked.length > count);
  };
  await choose("Dentistry");
  await choose("Oncology");
  // Answers in reverse: Oncology, the current category, fails first, then Dentistry's late result
  // arrives. The failure has to stay on the screen without Dentistry's card.
  await asked[1].fulfill({ status: 500, json: {} });
  await asked[0].fulfill({ json: { results: [record(0)] } });
  await heading(page, "The search failed").waitFor();
  assert.equal(await cards(page).count(), 0);
  await assertAccessible(page);

  // Were this title inserted as markup, its handler would throw and the page error would fail the
  // test. The 300 letters without a break test whether a long word widens the page.
  const hostile = `<img src=x onerror="throw 1">${"W".repeat(300)}`;
  const results = [
    record(1, { title: hostile, thumbnail_url: "/thumbs/none.jpg" }),
    { id: "bare", type: "bookmark", tags: null, create_date_time: "never" },
  ];
  await button(page, "Try again").click();
  await until("the search is sent again", () => asked.length === 3);
  await asked[2].fulfill({ json: { results } });
  await card(page, "Untitled").hover();
  // The titles come back as plain text, tags included, and the record without a title is listed as
  // "Untitled".
  assert.deepEqual(await titles(page), [hostile, "Untitled"]);
  await page.locator("app-gallery-card img").waitFor({ state: "detached" });
  await assertFitsWindow(page);

  // Neither of the two made-up models has a document.
  await page.getByTestId("galleryCardQuickView").click();
  await page.getByText("This model could not be loaded.").waitFor();
  await button(page, "Close").click();
  await choose("Hematology");
  await asked[3].fulfill({ json: { results: [] } });
  await heading(page, "No results found").waitFor();

  await page.route("**/ws/user/profile?*", (route) => route.fulfill({ status: 500, json: {} }));
  // The search route still holds back whatever matches it, so these cards can't come from that
  // service. They also have to appear although the profile request fails.
  await page.goto(`${site.address}/results/bookmarks?type=Private`);
  await heading(page, "All Private Models").waitFor();
  await cards(page).first().waitFor();
});

test("the partner edition browses folders in a list, and the viewer edition starts in the library", async () => {
  const page = await site.openAs("admin", "/results/modules", { ...still, edition: "Vond" });
  await button(page, "Vond").click();
  await searched(page, { primary: "production", secondary: "maleAdult" });
  await page.locator(".gallery-cards--list").waitFor();
  await assertAccessible(page);
  await button(page, "...or specify file path").click();
  await page.getByPlaceholder("primary/secondary/name").fill("production/maleAdult/skull");
  // The typed path is split at its slashes: "production" and "maleAdult" name the folders, and
  // "skull" becomes the query.
  await searched(page, { primary: "production", secondary: "maleAdult", query: "skull" });
  await until("only skulls are listed", async () => {
    const list = await titles(page);
    // `every` is true for an empty list, so the length is checked first.
    return list.length > 0 && list.every((title) => title.includes("skull"));
  });

  const viewer = await site.openAs("viewer", "/", { ...still, edition: "Viewer" });
  await cards(viewer).first().waitFor();
  assert.deepEqual([pathOf(viewer), queryOf(viewer)], ["/results/modules", {}]);
});
