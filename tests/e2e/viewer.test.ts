/*
 * Walks through the viewer's main uses in a real browser: telling chapters, hiding and restoring
 * structures, loading in stages, searching, resting, and reporting a model that doesn't exist. The
 * tests share one site and the variable `page`, which each of them fills anew, mostly through
 * `openModel`. Whether something is drawn is read from `lastDraw` in the page, available after
 * `watchDrawing` and compared with the page's own `performance.now()`. Clicks on the canvas use
 * fixed positions, so they depend on the window size with which the test opened the model.
 */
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
    // `first` is needed where more than one button matches, since waiting on several matches at
    // once is an error.
    await page.getByRole("button", { name: "Next Chapter" }).first().waitFor();
  }

  test("tells a model's chapters, by button and by key", async () => {
    await openModel(HEART);
    await page.getByRole("heading", { name: "The Beating Heart" }).waitFor();
    await page.getByRole("button", { name: "Next Chapter" }).click();
    await page.getByRole("heading", { name: "Four Chambers" }).waitFor();
    // The way back goes by key, so that button and key are both covered by one round trip.
    await page.keyboard.press(",");
    await page.getByRole("heading", { name: "The Beating Heart" }).waitFor();
    // The anchor demands that the chapter's name comes first in the title, and that the title has
    // followed the way back.
    assert.match(await page.title(), /^The Beating Heart \|/);
    await page.getByRole("button", { name: "Open Media Bar" }).click();
    const scrubber = page.getByRole("slider", { name: "media slider" });
    // The value at the start doesn't matter. Any later difference proves that the animation runs.
    const start = await scrubber.getAttribute("aria-valuenow");
    await until("the animation plays", async () => (await scrubber.getAttribute("aria-valuenow")) !== start);
  });

  test("hides what was chosen and brings it back", async () => {
    await openModel(BODY);
    // The text beside the model has its place already; what names a chosen structure comes after the model.
    assert.ok((await page.locator("#container").boundingBox())!.x > 0);
    // `attached` asks only for the element's presence; the default would wait for it to be
    // visible, which an element without content isn't.
    await page.locator("app-labels").waitFor({ state: "attached" });
    await page.locator("#container canvas").click({ position: { x: 288, y: 200 } });
    await page.getByText("Skin", { exact: true }).waitFor();
    await page.keyboard.press("Delete");
    await page.getByTestId("undo-btn").click();
    // With the one step undone there is nothing left to undo, so the button has to go.
    await page.getByTestId("undo-btn").waitFor({ state: "detached" });
  });

  test("shows a body's skin while the rest loads, and then all of it, each time that it is opened", async () => {
    // Starts from the search results so that the model can be opened by a click and, in the second
    // turn, by the browser's history.
    page = await site.openAs("viewer", "/results/modules?query=human%20body", { width: 1000, height: 600 });
    // A fresh promise is put here for each turn. The socket handler looks the variable up when a
    // request arrives, so one route serves both turns.
    let skin = Promise.withResolvers<void>();
    await page.routeWebSocket(/assets/, (socket) => {
      const server = socket.connectToServer();
      // Once a handler is set, the page's messages no longer reach the server by themselves, so
      // all of them have to be sent on here. The server's answers still pass through untouched.
      socket.onMessage((request) => {
        const { assets } = JSON.parse(String(request)) as { assets: string[] };
        // Splits one request into two. From a skin path and a biceps path, the biceps goes into
        // `slow` and waits for the promise, while the skin goes into `fast` and is sent at once.
        const [slow, fast] = [true, false].map((isSlow) => assets.filter((path) => path.includes("biceps") === isSlow));
        server.send(JSON.stringify({ assets: fast }));
        if (slow.length) void skin.promise.then(() => server.send(JSON.stringify({ assets: slow })));
      });
    });
    await watchDrawing(page);
    const structure = (name: string) => page.locator("app-labels").getByText(name, { exact: true });
    const clickBody = (x: number) => page.locator("#container canvas").click({ position: { x, y: 190 } });
    for (let turn = 0; turn < 2; turn++) {
      // Must happen before the model is opened: the promise of the previous turn is already
      // resolved and would hold nothing back.
      skin = Promise.withResolvers();
      // In the second turn `lastDraw` still has a time from the first, so only a drawing after
      // this moment may count.
      const start = await page.evaluate<number>("performance.now()");
      if (turn === 0) await page.getByTestId("galleryCard").first().click();
      else await page.goForward();
      await until("the skin shows", () => page.evaluate(`lastDraw > ${start}`));
      // Also for what is requested from now on.
      skin.resolve();
      await chapterReady(page);
      await page.locator("app-labels").waitFor({ state: "attached" });
      // The skin is found and removed in both turns, so hiding it must not outlast the visit. Only
      // then can the second click reach the muscle beneath, which shows that the rest has arrived.
      await clickBody(288);
      await structure("Skin").waitFor();
      await page.keyboard.press("Delete");
      await clickBody(270);
      await structure("Right rectus abdominis").waitFor();
      await page.goBack();
      await page.getByTestId("galleryCard").first().waitFor();
    }
  });

  test("finds anatomy by name in a tall window too", async () => {
    await openModel(HEART, { width: 600, height: 800 });
    await page.mouse.move(300, 400);
    await page.getByTestId("viewSearchButton").click();
    // The click succeeds only if the field is visible and nothing covers it, which is the whole
    // check here.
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
    // Checked after the heading is there, since `count` takes the page as it is and doesn't wait
    // for the loading notice to go.
    assert.equal(await page.getByRole("status").filter({ hasText: "Loading" }).count(), 0);
  });

  // Makes one test for each size, so that a failure names the kind of device.
  for (const [name, size] of Object.entries({
    phone: { width: 360, height: 740 },
    desktop: { width: 1440, height: 900 },
  })) {
    test(`is open to everybody on a ${name}`, async () => {
      await openModel(HEART, size);
      await assertAccessible(page);
      const overflow = await page.evaluate<number>("document.documentElement.scrollWidth - innerWidth");
      // Content of 380 px in a window of 360 gives 20 and fails. Negative values are fine: a
      // scrollbar takes its width from the content but not from `innerWidth`.
      assert.ok(overflow <= 0, `the page is ${overflow} px too wide`);
    });
  }
});
