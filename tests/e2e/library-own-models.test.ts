/*
 * Drives the library in a browser as an administrator, a viewer, a creator, a guest and a class
 * session, and checks what each can see and do with collections and models. The tests share one
 * site, started once. Failures are staged by answering a request with status 500 in `page.route`;
 * where the route is limited to one time, the same action is then repeated and reaches the site.
 * Bulk actions need `startSelecting` first and a selection after it.
 */
import assert from "node:assert/strict";
import { readFile } from "node:fs/promises";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { DEMO_PARTNER_TOKEN } from "../../platform/accounts.ts";
import { assertAccessible } from "./accessibility.ts";
import { card, cards, heading, menuItem, titles } from "./library-pages.ts";
import { button, enter, until } from "./pages.ts";
import { PASSWORD, type TestSite, startSite } from "./platform.ts";

const JOBS = "**/ws/user/jobs?*";
const still = { reducedMotion: true };

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

const collections = (page: Page) => page.getByTestId("galleryCollections").locator("li");
const collectionNames = async (page: Page) => (await collections(page).allInnerTexts()).map((name) => name.trim());

/**
 * Puts the gallery into selection mode, which the bulk menu depends on. Waiting for a card first
 * makes sure that there is something to select.
 */
async function startSelecting(page: Page): Promise<void> {
  await cards(page).first().waitFor();
  await page.getByTestId("galleryViewModeButton").click();
  await menuItem(page, "Select").click();
}

async function runBulkAction(page: Page, name: string): Promise<void> {
  await page.getByTestId("galleryBulkMenuButton").click();
  await menuItem(page, name).click();
}

/**
 * Clicking an option toggles it, so choosing a collection that is already ticked takes it away.
 * The list stays open after a choice, and Escape closes it so that the buttons of the dialog can
 * be reached.
 */
async function chooseCollection(page: Page, name: string): Promise<void> {
  await page.locator("mat-select").click();
  await page.getByRole("option", { name }).click();
  await page.keyboard.press("Escape");
}

/**
 * Drags the last collection above the first one. The drop point lies 4 pixels below the top edge
 * of the first, and the 12 steps give the page the moves by which it follows a drag.
 */
async function dragToTop(page: Page): Promise<void> {
  // The hover waits until the last collection is no longer marked as disabled.
  await collections(page).last().locator("app-gallery-collection:not(.gallery-collection--disabled)").hover();
  await page.mouse.down();
  const { x, y } = (await collections(page).first().boundingBox())!;
  await page.mouse.move(x + 100, y + 4, { steps: 12 });
  await page.mouse.up();
}

test("an administrator adds, renames, re-orders and deletes a collection", async () => {
  site.expectErrors(/500/, /404/);
  const page = await site.openAs("admin", "/results/bookmarks", still);
  await heading(page, "All Team Models").waitFor();
  await collections(page).first().waitFor();
  await button(page, "Add a New Collection...").click();
  const name = page.getByRole("dialog").getByRole("textbox");
  // "Cardiology" already exists, so the refusal shows that spaces around a name do not make it a
  // new one.
  await name.fill(" Cardiology ");
  await page.getByText("A collection already exists with that name.").waitFor();
  await assertAccessible(page);
  await enter(name, "Exams");
  await heading(page, "Exams").waitFor();
  await heading(page, "Add your first 3D model").waitFor();

  // Counting starts after the collection was created, so the request that created it is left out.
  // Escape must send nothing and Enter one request, which makes 1.
  let renames = 0;
  page.on(
    "request",
    (request) => (renames += Number(request.method() === "POST" && request.url().endsWith("/collection"))),
  );
  for (const [text, key] of [
    ["Dropped", "Escape"],
    ["Finals", "Enter"],
  ]) {
    await collections(page).getByRole("button", { name: "Exams" }).dblclick({ force: true });
    await collections(page).getByRole("textbox").fill(text);
    await page.keyboard.press(key);
  }
  await heading(page, "Finals").waitFor();
  assert.equal(renames, 1);

  const order = await collectionNames(page);
  await page.route("**/collection/sort-order", (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await dragToTop(page);
  await page.getByText("There was a problem re-ordering the collections.").waitFor();
  // The failed request must put the old order back on the page.
  assert.deepEqual(await collectionNames(page), order);
  // The wait for the response starts before the drag, so a quick answer cannot be missed. The
  // reload after it shows that the site has stored the order.
  await Promise.all([page.waitForResponse("**/collection/sort-order"), dragToTop(page)]);
  await page.reload();
  await heading(page, "Finals").waitFor();
  // The last name moves to the front: A, B, C becomes C, A, B.
  const changed = [order.at(-1), ...order.slice(0, -1)];
  await until("the new order shows", async () => String(await collectionNames(page)) === String(changed));
  await assertAccessible(page);

  await button(collections(page).filter({ hasText: "Finals" }), "Options").click();
  await menuItem(page, "Delete").click();
  await button(page.getByRole("dialog"), "Delete").click();
  await heading(page, "All Team Models").waitFor();
  await collections(page).filter({ hasText: "Finals" }).waitFor({ state: "detached" });
  // Going back leads to the address of the collection just deleted.
  await page.goBack();
  await heading(page, "This collection no longer exists").waitFor();
});

test("models are exported, copied into a collection, moved and deleted in bulk", async () => {
  site.expectErrors(/500/);
  const page = await site.openAs("admin", "/results/modules?query=joint", still);
  await startSelecting(page);
  const chosen = (await titles(page)).slice(0, 2);
  // Ticks one model by its card and the other by its checkbox. It has to start with nothing
  // selected, because the button must end at "2 Selected".
  const check = async () => {
    await card(page, chosen[0]).click();
    await page.getByRole("checkbox", { name: chosen[1], exact: true }).click();
    await button(page, "2 Selected").waitFor();
  };
  await check();
  await assertAccessible(page);
  const [download] = await Promise.all([page.waitForEvent("download"), runBulkAction(page, "Export CSV")]);
  assert.match(download.suggestedFilename(), /^Kestrovane-Library-\d{4}-\d\d-\d\d\.csv$/);
  const rows = (await readFile(await download.path(), "utf8")).split("\r\n");
  // Takes the first column: `"Heart","x"` is cut at `","` to `"Heart`, and `slice(1)` drops the
  // quote. Comparing the whole list also shows that there are no further rows, not even an empty
  // one at the end.
  assert.deepEqual(
    rows.map((row) => row.split('","')[0].slice(1)),
    ["Model Title", ...chosen],
  );

  // The button reads "Select All" again once the selection is cleared, and `check` may start only
  // then.
  await button(page, "Select All").waitFor();
  await check();
  await runBulkAction(page, "Save Selected Models");
  await chooseCollection(page, "Cardiology");
  await assertAccessible(page);
  await button(page, "Confirm").click();
  await heading(page, "Added Successfully").waitFor();
  await page.getByRole("dialog").getByRole("link", { name: "Cardiology" }).click();
  await page.waitForURL(/type=Collection/);
  await heading(page, "Cardiology").waitFor();

  await startSelecting(page);
  await check();
  await runBulkAction(page, "Manage");
  assert.ok(await button(page, "Confirm").isDisabled());
  // The models were just copied into this collection, so this unticks it. Together with the next
  // choice the copy becomes a move.
  await chooseCollection(page, "Cardiology");
  await chooseCollection(page, "First term");
  await page.route("**/collection/content", (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await button(page, "Confirm").click();
  await page.getByText("Failed to update 2 bookmarks.").waitFor();
  await button(page, "Confirm").click();
  await page.getByText("2 bookmarks successfully updated.").waitFor();
  await until("the list shows without the moved models", async () => {
    const shown = await titles(page);
    // An empty list does not count, as it would also lack the model while the page is still
    // loading.
    return shown.length > 0 && !shown.includes(chosen[0]);
  });

  await button(page, "First term").click();
  await heading(page, "First term").waitFor();
  await startSelecting(page);
  await button(page, "Select All").click();
  // Deleting must be impossible while everything is selected. The menu is already open after
  // "Select All", so no click on the menu button is needed.
  await menuItem(page, "Delete").and(page.locator(":disabled")).waitFor();
  await menuItem(page, "Clear Selected").click();
  await check();
  await runBulkAction(page, "Delete");
  await page.getByText("I confirm that I want to permanently delete").click();
  await button(page.getByRole("dialog"), "Delete").click();
  await heading(page, "Deleted Successfully").waitFor();
  await button(page, "Close").click();
  await card(page, chosen[0]).waitFor({ state: "detached" });
});

test("a long job can be stopped, comes back after a reload, and never locks the page", async () => {
  site.expectErrors(/500/);
  const page = await site.openAs("viewer", "/results/modules", still);
  await startSelecting(page);
  await button(page, "Select All").click();
  await menuItem(page, "Save Selected Models").click();
  await button(page, "Confirm").click();
  await page.getByRole("dialog").getByRole("progressbar").waitFor();
  await button(page, "Stop Job").click();
  await heading(page, "Task Stopped").waitFor();
  await assertAccessible(page);

  const job = {
    job_id: "j",
    job_type: "bookmark_copy",
    job_status: "in_progress",
    job_status_pct: 0.5,
    job_tasks_count: 2,
  };
  // The route reads this variable at each poll, so assigning to it changes the next reply;
  // undefined stands for a failing site.
  let answer: object | undefined = { jobs: [job] };
  let polls = 0;
  await page.route(JOBS, (route) => {
    polls++;
    return route.fulfill(answer ? { json: answer } : { status: 500, json: {} });
  });
  // The clock must be replaced before the reload, so that the timers of the new page run on it.
  await page.clock.install();
  await page.reload();
  await page.getByText("In Progress").waitFor();
  await page.keyboard.press("Escape");
  const pollUntil = (what: string, holds: () => Promise<boolean>) =>
    until(what, async () => {
      // Each try moves the page's clock on by five seconds, so its polling goes ahead without real
      // waiting.
      await page.clock.fastForward(5000);
      return holds();
    });
  answer = undefined;
  await pollUntil("the dialog can be left", () => button(page, "Close").isVisible());
  // The count includes the polls that were answered with the job before the failures began.
  assert.ok(polls >= 5);
  answer = { jobs: [] };
  await pollUntil("the vanished job's dialog closes", () => page.getByRole("dialog").isHidden());
});

test("each role gets what it may use", async () => {
  const viewer = await site.openAs("viewer", "/results/bookmarks", still);
  await collections(viewer).first().dblclick();
  await viewer.waitForURL(/type=Collection/);
  // A double click opens the name field for an administrator. For a viewer it must do no more than
  // open the collection.
  assert.equal(await viewer.getByTestId("gallerySidenav").locator("input, [aria-label]").count(), 0);

  const creator = await site.openAs("creator", "/results/bookmarks?type=Private", still);
  await cards(creator).first().hover();
  await creator.getByTestId("galleryCardActionMore").click();
  await creator.getByTestId("galleryCardActionDeleteButton").waitFor();
  await creator.keyboard.press("Escape");
  await button(creator, "Team options").click();
  await menuItem(creator, "Invite Members").waitFor();
  assert.deepEqual(await creator.getByRole("menuitem").allInnerTexts(), ["Invite Members"]);

  const guest = await site.newPage(still);
  // The offer to join by e-mail domain would open over the page.
  await guest.route("**/ws/user/message?*", (route) => route.fulfill({ json: {} }));
  // Requests made through the page share its cookies, so this signs the page in without the form.
  await guest.request.post(`${site.address}/ws/user/sign/in`, {
    data: { email: "guest@example.org", password: PASSWORD },
  });
  await guest.goto(`${site.address}/results/bookmarks`);
  await heading(guest, "All Private Models").waitFor();
  await heading(guest, "Join a Team").waitFor();
  await assertAccessible(guest);
  await button(guest.getByTestId("gallerySidenav"), "Close").click();
  await guest.getByTestId("gallerySidenav").waitFor({ state: "hidden" });
});

test("a class session sees the team's models, and nothing private", async () => {
  const page = await site.newPage(still);
  await page.addInitScript("localStorage.teamWelcomeTourSeen = true");
  await page.request.post(`${site.address}/ws/organization/sign/in`, {
    data: { group_quen_osptok: DEMO_PARTNER_TOKEN },
  });
  await page.goto(`${site.address}/explore`);
  await heading(page, "Recently added to Anatomy Lab").click();
  await heading(page, "All Team Models").waitFor();
  await cards(page).first().waitFor();
  await button(page, "Cardiology").click();
  await card(page, "Heart").waitFor();
  // `count` does not wait, so it is read after the page has shown its cards; earlier, zero would
  // prove nothing.
  assert.equal(await page.getByTestId("galleryPrivateModels").count(), 0);
});
