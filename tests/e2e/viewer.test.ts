import assert from "node:assert/strict";
import { after, before, describe, test } from "node:test";
import type { Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { chapterReady, until, watchDrawing } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

const HEART = "/view?id=production/maleAdult/heart";
const BODY = "/view?id=production/maleAdult/human-body";

describe("the viewer", () => {
  let site: TestSite;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());
  let page: Page;

  /** Opens a model and waits until its first chapter can be used. */
  async function openModel(path: string, size = { width: 1000, height: 600 }): Promise<void> {
    page = await site.open(path, size);
    await chapterReady(page);
    await page.getByRole("button", { name: "Next Chapter" }).first().waitFor();
  }

  test("tells a model's chapters, by button and by key", async () => {
    await openModel(HEART);
    await page.getByRole("heading", { name: "The Beating Heart" }).waitFor();
    await page.getByRole("button", { name: "Next Chapter" }).click();
    await page.getByRole("heading", { name: "Four Chambers" }).waitFor();
    await page.keyboard.press(",");
    await page.getByRole("heading", { name: "The Beating Heart" }).waitFor();
    assert.match(await page.title(), /^The Beating Heart \|/);
    await page.getByRole("button", { name: "Open Media Bar" }).click();
    const scrubber = page.getByRole("slider", { name: "media slider" });
    const start = await scrubber.getAttribute("aria-valuenow");
    await until("the animation plays", async () => (await scrubber.getAttribute("aria-valuenow")) !== start);
  });

  test("hides what was chosen and brings it back", async () => {
    await openModel(BODY);
    // The text beside the model has its place already; what names a chosen structure comes after the model.
    assert.ok((await page.locator("#container").boundingBox())!.x > 0);
    await page.locator("app-labels").waitFor({ state: "attached" });
    await page.locator("#container canvas").click({ position: { x: 288, y: 200 } });
    await page.getByText("Skin", { exact: true }).waitFor();
    await page.keyboard.press("Delete");
    await page.getByTestId("undo-btn").click();
    await page.getByTestId("undo-btn").waitFor({ state: "detached" });
  });

  test("finds anatomy by name in a tall window too", async () => {
    await openModel(HEART, { width: 600, height: 800 });
    await page.mouse.move(300, 400);
    await page.getByTestId("viewSearchButton").click();
    await page.getByPlaceholder("Search for a structure").click();
  });

  test("draws nothing while the model stands still", async () => {
    await openModel(BODY);
    await watchDrawing(page);
    // Further chapters still arrive at first.
    await until("nothing is drawn any more", () => page.evaluate("performance.now() - lastDraw > 1000"));
  });

  test("says plainly that a model doesn't exist, and leads on", async () => {
    site.expectErrors(/nothing-here/);
    page = await site.open("/view?id=production/maleAdult/nothing-here");
    await page.getByRole("heading", { name: "We're unable to find the model" }).waitFor();
    await page.getByRole("button", { name: "Contact Support" }).waitFor();
    assert.equal(await page.getByRole("status").filter({ hasText: "Loading" }).count(), 0);
  });

  for (const [name, size] of Object.entries({
    phone: { width: 360, height: 740 },
    desktop: { width: 1440, height: 900 },
  })) {
    test(`is open to everybody on a ${name}`, async () => {
      await openModel(HEART, size);
      await assertAccessible(page);
      const overflow = await page.evaluate<number>("document.documentElement.scrollWidth - innerWidth");
      assert.ok(overflow <= 0, `the page is ${overflow} px too wide`);
    });
  }
});
