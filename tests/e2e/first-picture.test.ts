/*
 * Loads model pages in a browser and checks what is fetched, how often and in which order, and
 * that the controls arrive whether the model is slow or their own code fails at first. The tests
 * share one site, started once. Each opens a plain page first, so that its scripts, listeners and
 * routes are in place before `page.goto` loads the view.
 */
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { gzipSync } from "node:zlib";
import type { Page } from "playwright-core";
import { type TestSite, startSite } from "./platform.ts";

/** Compressed bytes of script and styles that may stand between the address and the model. */
const BUDGET = 600_000;

/**
 * Notes which files were asked for when the first mesh is drawn. Timers of seconds never fire, so that a slow machine
 * gives the same list as a fast one.
 */
const WATCH = `{
  for (const name of ["setTimeout", "setInterval"]) {
    const start = window[name];
    window[name] = (run, delay, ...rest) => (delay >= 1000 ? 0 : start(run, delay, ...rest));
  }
  const { prototype } = WebGL2RenderingContext;
  const { drawElements } = prototype;
  prototype.drawElements = function (...values) {
    window.filesBeforePicture ??= performance.getEntriesByType("resource").map(({ name }) => name);
    return drawElements.apply(this, values);
  };
}`;

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());
let page: Page;

test("a model's first picture waits for little code, and its controls follow it", async () => {
  page = await site.open("/unsupported.html", { width: 900, height: 500 });
  await page.addInitScript(WATCH);
  await page.goto(`${site.address}/view?id=production/maleAdult/skeleton-tour`);
  await page.getByRole("button", { name: "Next Chapter" }).first().waitFor();

  const files = new Set(await page.evaluate<string[]>("window.filesBeforePicture"));
  let bytes = 0;
  // Fetches each file again and compresses it here, so the sum does not depend on how the site
  // sends it. The set counts a file once even if it was requested twice.
  for (const file of files) {
    if (/\.(js|css)$/.test(file)) bytes += gzipSync(await (await fetch(file)).arrayBuffer()).length;
  }
  // The lower bound catches an empty list, which would otherwise stay within any budget.
  assert.ok(bytes > 0 && bytes <= BUDGET, `${bytes} bytes of script and styles came before the first picture`);
  const announced = await page.locator("link[rel=modulepreload]").count();
  // With 40 files before the picture, at least 21 must be announced.
  assert.ok(announced > files.size / 2, `the start page asks ahead for ${announced} of ${files.size} files`);
});

test("a model's document and assets are requested once, ahead of the application's own requests", async () => {
  page = await site.open("/unsupported.html", { width: 900, height: 500 });
  const requests: string[] = [];
  const assets: string[] = [];
  page.on("request", (request) => requests.push(new URL(request.url()).pathname));
  page.on("websocket", (socket) =>
    socket.on("framesent", ({ payload }) => {
      // One frame can name several assets. They go into one list, so a repeat in a later frame or
      // on another socket is found too.
      assets.push(...(JSON.parse(String(payload)) as { assets: string[] }).assets);
    }),
  );
  await page.goto(`${site.address}/view?id=production/maleAdult/skeleton-tour`);
  await page.getByRole("button", { name: "Next Chapter" }).first().waitFor();

  const documents = requests.filter((path) => path.startsWith("/content/modules/"));
  assert.deepEqual(documents, ["/content/modules/production/maleAdult/skeleton-tour.json"]);
  // `indexOf` gives -1 for a path that was never requested, so this also fails when the conditions
  // are not asked for at all.
  assert.ok(requests.indexOf(documents[0]!) < requests.indexOf("/search/conditions"));
  assert.ok(assets.length > 0);
  assert.equal(new Set(assets).size, assets.length, "an asset was requested twice");
});

test("the controls get ready while a model is slow to come", async () => {
  page = await site.open("/unsupported.html", { width: 900, height: 500 });
  // A handler that does nothing leaves the page with an open socket that never answers.
  await page.routeWebSocket(/assets\/ws3/, () => {});
  await page.goto(`${site.address}/view?id=production/maleAdult/heart`);
  await page.locator("app-view-zones").waitFor({ state: "attached" });
});

test("shows an error when the controls' chunk fails to load, and loads it on retry", async () => {
  site.expectErrors(/ERR_FAILED/, /NG0750/);
  page = await site.open("/unsupported.html", { width: 900, height: 500 });
  await page.route(/chunk-.*\.js$/, async (route) => {
    const response = await route.fetch();
    // Finds the chunk by its content, because the pattern matches many, and lets the others
    // through unchanged.
    await ((await response.text()).includes("viewSearchButton") ? route.abort() : route.fulfill({ response }));
  });
  await page.goto(`${site.address}/view?id=production/maleAdult/skeleton-tour`);
  await page.getByText("A part of this page could not be loaded.").waitFor();
  // Waits for handlers still running, so that the retry meets no route.
  await page.unrouteAll({ behavior: "wait" });
  await page.getByRole("button", { name: "Try again" }).click();
  await page.locator("app-view-toolbar").waitFor();
});
