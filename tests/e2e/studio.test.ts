import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, before, describe, test } from "node:test";
import type { Page, Route } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { button, chapterReady, pathOf, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";
import {
  chapters,
  chooseFromFileMenu,
  duplicateChapter,
  expectChapters,
  hasUnsavedChanges,
  message,
  openStudio,
  openedId,
} from "./studio-page.ts";

const SKULL = "production/maleAdult/skull_quiz";
const STAGED = "production/maleAdult/staged_heartbeat";
const UPDATE = "**/ws/user/bookmark/v4/update";

describe("the studio's edit page", () => {
  let site: TestSite;
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  const dialog = () => page.getByRole("dialog");
  const countShown = async () =>
    parseInt((await page.locator("app-object-count-panel span").first().textContent()) ?? "");
  const expectShown = (count: number) => until(`${count} objects show`, async () => (await countShown()) === count);
  const clickModel = (modifiers: "Shift"[] = []) => page.locator("#container").click({ modifiers });

  /** Ctrl+S on a model of the library: it becomes the user's own. */
  async function saveAsOwn(title: string): Promise<void> {
    await page.keyboard.press("Control+s");
    await dialog().getByRole("textbox").fill(title);
    await button(dialog(), "Save").click();
    await message(page, "saved to your library.");
    await until("the address names the copy", () => !openedId(page).includes("/"));
    await chapterReady(page);
  }

  test("hides by click and key, previews unsaved, saves, and opens again as it was", async () => {
    page = await openStudio(site, "creator", SKULL);
    await until("objects are counted", async () => (await countShown()) > 0);
    const all = await countShown();
    await assertAccessible(page);
    await page.keyboard.press("Control+z");
    assert.equal(await hasUnsavedChanges(page), false);

    await clickModel(["Shift"]);
    await page.getByRole("tab", { name: "Anatomy" }).click();
    await page.locator("app-checked-nodes", { hasText: "1" }).waitFor();
    await page.keyboard.press("Shift+I");
    await expectShown(1);
    assert.equal(await hasUnsavedChanges(page), true, "isolating is a change");
    await page.getByTestId("undo-btn").click();
    await expectShown(all);

    await page.getByPlaceholder("Search for a structure").pressSequentially("2");
    assert.equal(await button(page, "Hide").getAttribute("aria-pressed"), "false", "typing chooses no tool");
    await page.getByPlaceholder("Search for a structure").clear();
    await page.getByRole("tab", { name: "Anatomy" }).click();
    await page.keyboard.press("2");
    await clickModel();
    await expectShown(all - 1);
    await duplicateChapter(page);

    await button(page, "Preview").click();
    const preview = dialog().frameLocator("iframe");
    await preview.locator("#container[data-chapter-ready=true]").waitFor();
    await preview
      .getByText(/1 (of|\/) 2/)
      .first()
      .waitFor({ state: "attached" });
    await button(page, "Exit Preview").click();
    assert.equal(await hasUnsavedChanges(page), true);

    await saveAsOwn("Skull, opened");
    assert.equal(await hasUnsavedChanges(page), false);
    await page.reload();
    await chapterReady(page);
    await expectChapters(page, 2);
    await expectShown(all - 1);
    await page.getByTestId("storyTitle").getByText("Skull, opened").waitFor();

    const download = page.waitForEvent("download");
    await chooseFromFileMenu(page, "Export Quiz Key");
    assert.equal((await download).suggestedFilename(), "Skull, opened.md");
    assert.match(readFileSync(await (await download).path(), "utf8"), /bone/i);
  });

  test("keeps the work through saves that fail or answer late, and leaves only once it is saved", async () => {
    site.expectErrors(/bookmark\/v4\/update/);
    page = await openStudio(site, "creator", SKULL);
    await saveAsOwn("Fragile");
    const address = pathOf(page);
    await duplicateChapter(page);

    const failures = [(route: Route) => route.fulfill({ status: 500, json: {} }), (route: Route) => route.abort()];
    for (const fail of failures) {
      await page.route(UPDATE, fail);
      await page.getByTestId("studioLogo").click();
      const request = page.waitForRequest(UPDATE);
      await button(dialog(), "Save").click();
      await request;
      await message(page, 'Unable to save "Fragile". Please try again.');
      await page.locator("[data-test=saveButton]:enabled").waitFor();
      await page.unroute(UPDATE);
    }
    await chooseFromFileMenu(page, "Publish");
    await page.route(UPDATE, failures[0]!);
    await Promise.all([page.waitForResponse(UPDATE), button(dialog(), "Save").click()]);
    await page.locator("[data-test=saveButton]:enabled").waitFor();
    await page.unroute(UPDATE);
    assert.equal(await dialog().count(), 0, "what wasn't saved isn't published");
    assert.equal(pathOf(page), address);

    const held = new Promise<Route>((resolve) => void page.route(UPDATE, resolve, { times: 1 }));
    await page.getByTestId("saveButton").click();
    const late = await held;
    await duplicateChapter(page);
    await late.continue();
    await message(page, "Fragile saved to your library.");
    assert.equal(await chapters(page).count(), 3);
    assert.equal(await hasUnsavedChanges(page), true, "the third chapter came after the save began");

    await page.getByTestId("studioLogo").click();
    await button(dialog(), "Cancel").click();
    await page.getByTestId("studioLogo").click();
    await button(dialog(), "Save").click();
    await page.waitForURL("**/explore");
    await page.goBack();
    await chapterReady(page);
    await expectChapters(page, 3);

    site.expectErrors(/401/);
    await duplicateChapter(page);
    const cookies = await page.context().cookies();
    await page.context().clearCookies();
    await page.getByTestId("saveButton").click();
    await message(page, 'Unable to save "Fragile"');
    assert.equal(await chapters(page).count(), 4, "an ended session leaves the work in place");
    await page.context().addCookies(cookies);
    await page.getByTestId("saveButton").click();
    await message(page, "Fragile saved to your library.");

    await duplicateChapter(page);
    await page.getByTestId("studioLogo").click();
    await button(dialog(), "Don't Save").click();
    await page.waitForURL("**/explore");
  });

  test("panes drag, snap and fold; the canvas takes a size; looking around changes nothing", async () => {
    page = await openStudio(site, "admin", STAGED, { edition: "Vond" });
    const expectSize = (pane: string, side: "width" | "height", size: number) =>
      until(`${pane} measures ${size}`, async () => (await page.getByTestId(pane).boundingBox())?.[side] === size);
    const gutter = (name: string) => page.getByRole("separator", { name: `Resize ${name}` });
    async function drag(name: string, distance: number): Promise<void> {
      const { x, y } = (await gutter(name).boundingBox())!;
      await page.mouse.move(x, y + 100);
      await page.mouse.down();
      await page.mouse.move(x + distance, y + 100, { steps: 2 });
      await page.mouse.up();
    }

    await drag("right column", 80);
    await expectSize("rightColumn", "width", 8);
    await drag("right column", -50);
    await expectSize("rightColumn", "width", 280);
    await drag("left column", 40);
    await expectSize("leftColumn", "width", 400);
    await page.keyboard.press("Control+,");
    await expectSize("leftColumn", "width", 0);
    await gutter("left column").press("ArrowRight");
    await expectSize("leftColumn", "width", 360);
    await gutter("right column").press("Enter");
    await page.keyboard.press("Control+.");
    await expectSize("drawer", "height", 380);
    await gutter("timeline").press("Enter");
    await expectSize("drawer", "height", 48);

    await button(page, "Canvas Size").click();
    await button(page, "Tablet: 768 x 1024").click();
    const area = (await page.getByTestId("viewport").boundingBox())!;
    await page.getByText(`Displayed at ${Math.round((100 * area.height) / 1024)}%`).waitFor();
    await until("the canvas fits its area whole", async () => {
      const canvas = (await page.locator("#container").boundingBox())!;
      return Math.abs(canvas.y - area.y) < 1 && Math.abs(canvas.height - area.height) < 1;
    });
    await page.getByRole("button", { name: /^Viewport/ }).click();

    for (const name of ["Paint", "Labels", "Background Color", "Transitions", "Properties", "Post Processing"]) {
      await button(page.getByTestId("rightColumn"), name).click();
    }
    for (const [key, chapter] of [
      [".", 1],
      [".", 2],
      [",", 1],
      [",", 0],
    ] as const) {
      await page.keyboard.press(key);
      await chapters(page).nth(chapter).locator("[aria-current=true]").waitFor();
      await chapterReady(page);
    }
    await assertAccessible(page);
    assert.equal(await hasUnsavedChanges(page), false);
  });

  test("old addresses lead into the studio, past its guards", async () => {
    page = await site.open("/edit/old?id=a%2Fb&lang=de");
    await page.waitForURL(/\/login\?/);
    assert.equal(new URL(page.url()).searchParams.get("returnUrl"), "/studio/edit?id=a/b");

    page = await site.openAs("viewer", `/studio/edit?id=${SKULL}`);
    await message(page, "You do not have access to edit this bookmark.");
    await page.waitForURL("**/results/bookmarks*");

    site.expectErrors(/404/, /could not be opened/, /no record/);
    page = await site.openAs("creator", "/studio/edit?id=no/such_model");
    await page.getByText("This model could not be opened.").waitFor();
    assert.equal(await page.getByTestId("saveButton").isDisabled(), true);
  });
});
