/*
 * Drives the studio in a browser through two flows: finding a model and importing a chapter into
 * it, and saving, copying and merging modules. Both tests share one site, which starts before them
 * and closes after them, and each puts its own page into `page`. What the second test stores stays
 * on that site for its later steps: the femur's twin at `exports/bridge` serves the first merge,
 * the result is saved as `demos/own`, and that module then replaces the bridge for the last merge.
 */
import assert from "node:assert/strict";
import { after, before, describe, test } from "node:test";
import type { Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { button, chapterReady, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";
import {
  chooseFromFileMenu,
  duplicateChapter,
  expectChapters,
  hasUnsavedChanges,
  message,
  openStudio,
  openedId,
} from "./studio-page.ts";

const FEMUR = "production/maleAdult/femur";

describe("finding, importing and merging models in the studio", () => {
  let site: TestSite;
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  // These are functions because `page` is set inside each test; a locator built here at once would
  // run while `page` is still undefined.
  const dialog = () => page.getByRole("dialog");
  const card = (name: RegExp) => dialog().getByTestId("galleryCard").and(page.getByLabel(name)).first();

  test("the home page leads to a model, into which another's chapters are imported", async () => {
    page = await site.openAs("creator", "/studio", { reducedMotion: true });
    await page.getByTestId("personalFeatureRow").getByText("Skull Check, Week 3").waitFor();
    assert.equal(await page.getByTestId("learnMoreLink").count(), 0, "a link without an address is left out");
    await assertAccessible(page);

    await page.getByTestId("openModelButton").click();
    await card(/Skull Check/).click();
    await chapterReady(page);
    await expectChapters(page, 1);

    await button(page, "Add Chapter").click();
    await page.getByRole("menuitem", { name: "Import chapter(s)" }).click();
    await dialog().locator("app-gallery-search-field input").fill("femur");
    await page.keyboard.press("Enter");
    await card(/^Femur/).click();
    await expectChapters(page, 2);
    assert.equal(await hasUnsavedChanges(page), true);

    await button(page, "Drag to move, click to open menu").first().click();
    await page.getByRole("menuitem", { name: "Edit Settings" }).click();
    await page.locator("app-chapter-settings").waitFor();
    assert.equal(
      await page.locator("app-chapter-list-item [aria-current]").first().getAttribute("aria-current"),
      "true",
    );
  });

  test("the partner edition saves modules, copies their states, and merges with and without a conflict", async () => {
    page = await openStudio(site, "admin", FEMUR, { edition: "Vond" });
    const stored = await (await page.request.get(`${site.address}/content/modules/${FEMUR}.json`)).json();
    // Stores the femur's JSON unchanged under a second id, so that the merge has a partner with
    // known content.
    await page.request.put(`${site.address}/cdb/content/modules/exports/bridge.json`, { data: stored });
    // A made module names no pictures: they are found by its id, which a merge doesn't bring along.
    site.expectErrors(/thumbs\/modules\/demos/);
    const saveButton = () => button(dialog(), "Save Module");
    async function nameModule(name: string): Promise<void> {
      await dialog().getByLabel("Primary Category").and(page.locator("select")).selectOption("demos");
      await dialog().getByRole("textbox", { name: "Name" }).fill(name);
    }

    // The open module now has one chapter more than its stored twin. Choosing the incoming side in
    // the dialog drops that extra chapter again, hence the expected count of 1 after the merge.
    await duplicateChapter(page);
    await chooseFromFileMenu(page, "Merge Module");
    await button(dialog(), "Continue").click();
    await dialog().getByText("(File exists)").waitFor();
    assert.equal(await saveButton().isDisabled(), true, "production needs a confirmation");
    await nameModule("two bones");
    await dialog().getByText("Use only letters, digits and underscores.").waitFor();
    await nameModule("two_bones");
    await assertAccessible(page);
    await saveButton().click();
    await card(/bridge|Femur/).click();
    await dialog().getByLabel("exports/bridge (incoming)").check();
    await button(dialog(), "Resolve and Merge").click();
    await message(page, "demos/two_bones was successfully merged with exports/bridge");
    await expectChapters(page, 1);
    assert.equal(openedId(page), "demos/two_bones");
    assert.equal(await hasUnsavedChanges(page), true);

    site.expectErrors(/cdb\/copy/);
    // With `times: 1` this answers a single copy request with a 500, the one for "broken"; the
    // later request for "own" goes through to the server.
    await page.route("**/cdb/copy/**", (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
    // The dialog starts out with a name that exists, so it reports it as taken. Waiting for that
    // shows that the check has run before the name is changed.
    async function saveWithStates(name: string): Promise<void> {
      await page.getByTestId("saveButton").click();
      await dialog().getByLabel("Duplicate Content States").check();
      await dialog().getByText("This name is taken.").first().waitFor();
      await nameModule(name);
      await dialog().getByRole("textbox", { name: "Prefix" }).fill(name);
      await button(dialog(), "Prepend").click();
      await saveButton().click();
    }
    await saveWithStates("broken");
    await page.getByText("could not be duplicated").waitFor();
    await page.locator("app-save-module-dialog").waitFor({ state: "detached" });
    await button(dialog(), "Close").click();
    // A failed copy must leave the editor on the module it came from, with its changes still
    // counted as unsaved; the next save starts from there.
    await until("the address names the working module", () => openedId(page) === "demos/two_bones");
    assert.equal(await hasUnsavedChanges(page), true);

    await saveWithStates("own");
    await page.getByText("Duplicating states on the server.").waitFor();
    await until("the address names the copy", () => openedId(page) === "demos/own");
    await page.reload();
    await chapterReady(page);
    const copy = await (await page.request.get(`${site.address}/content/modules/demos/own.json`)).json();
    // The prefix typed as `own` is joined to the names with an underscore, so a quoted string
    // starting with `own_` proves that the prefix was stored.
    assert.match(JSON.stringify(copy.sceneGraph), /"own_/);

    // The bridge now equals the open module, so this merge must finish straight from the gallery
    // card, with no dialog to resolve.
    await page.request.put(`${site.address}/cdb/content/modules/exports/bridge.json`, { data: copy });
    await chooseFromFileMenu(page, "Merge Module");
    await card(/bridge|Femur/).click();
    await message(page, "demos/own was successfully merged with exports/bridge");
  });
});
