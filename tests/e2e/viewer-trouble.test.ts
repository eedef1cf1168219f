/*
 * Breaks one thing at a time, such as a service, a script or the signed-in check, and asserts that
 * the page says so and, where a retry is offered, that it works; two further tests cover the
 * layout of an edition and zooming by key. Failures are made in the browser by routes that answer,
 * abort or hold requests, while the shared site itself keeps running. Errors that a test provokes
 * are announced with `expectErrors` before its page is opened. The order of routes matters: they
 * are set before the request that they should meet and lifted before a retry that should succeed.
 */
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { BODY_ID, HEART_ID, button, chapterReady, until, watchDrawing } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

const small = { width: 1000, height: 600, reducedMotion: true };
let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

test("a service that fails is not reported as a missing model, and a retry opens it", async () => {
  site.expectErrors(/status of 502/, /could not be opened/);
  const page = await site.newPage(small);
  // An error status and a success whose JSON breaks off must lead to the same message. The newest
  // matching route is asked first, so the second answer takes precedence although the first route
  // still stands.
  for (const answer of [{ status: 502 }, { status: 200, body: '{"chapters": [' }]) {
    await page.route("**/content/modules/**", (route) => route.fulfill(answer));
    await page.goto(`${site.address}/view?id=${HEART_ID}`);
    await page.getByRole("heading", { name: "The model could not be loaded" }).waitFor();
  }
  await page.unrouteAll();
  await button(page, "Try again").click();
  await chapterReady(page);
});

test("the page says so when its scripts don't load", async () => {
  site.expectErrors(/ERR_FAILED/, /dynamically imported module/);
  // First the entry script is missing, then the chunks that it loads. A new page for each keeps
  // the first route out of the second round.
  for (const scripts of ["**/main-*.js", "**/chunk-*.js"]) {
    const page = await site.newPage(small);
    await page.route(scripts, (route) => route.abort());
    await page.goto(`${site.address}/login`);
    await page.getByRole("link", { name: "Try again" }).waitFor();
  }
});

test("a window whose script doesn't load closes again, and the notice returns with the next try", async () => {
  site.expectErrors(/ERR_FAILED/, /NG0750/);
  const page = await site.newPage(small);
  // The chunk's file name says nothing stable about its content, so each one is fetched and
  // searched for a text of the drawing window. Only a chunk with that text fails; the others are
  // passed on as they came.
  await page.route("**/chunk-*.js", async (route) => {
    const response = await route.fetch();
    await ((await response.text()).includes("Exit Draw") ? route.abort() : route.fulfill({ response }));
  });
  await page.goto(`${site.address}/view?id=${HEART_ID}`);
  await chapterReady(page);
  const notice = page.getByText("A part of this page could not be loaded.");
  // The second round shows that the failed attempt left the button usable and that a dismissed
  // notice can appear again.
  for (let attempt = 0; attempt < 2; attempt++) {
    await button(page, "Draw").click();
    await notice.waitFor();
    await page.locator("app-header-notification").filter({ has: notice }).getByRole("button").last().click();
    await notice.waitFor({ state: "detached" });
  }
});

test("the page says so when the signed-in check never answers", async () => {
  site.expectErrors(/Timeout has occurred/);
  const page = await site.newPage(small);
  // A handler that neither answers nor continues leaves the request pending, which is how the
  // page's own timeout comes into play.
  await page.route("**/is/signed-in*", () => {});
  await page.goto(`${site.address}/explore`);
  await page.getByRole("heading", { name: "We can't reach the service" }).waitFor();
});

test("the viewer edition fits under its header, and in Hebrew its chapter arrows point outwards", async () => {
  const page = await site.open(`/view?id=${BODY_ID}&lang=he`, { ...small, edition: "Viewer" });
  const arrow = page.locator("app-chapter-pagination app-icon").first();
  await arrow.waitFor();
  assert.match((await arrow.getAttribute("style")) ?? "", /scale: -1 1/);
  const { y, height } = (await page.locator(".view-page").boundingBox())!;
  // The view's lower edge has to meet the window's: below a header of 60, for instance, the view
  // may be 540 high in a window of 600. Rounding forgives fractions of a pixel.
  assert.equal(Math.round(y + height), page.viewportSize()!.height);
});

test("zooming by key ends although Shift is released first", async () => {
  const page = await site.open(`/view?id=${HEART_ID}`, small);
  await chapterReady(page);
  const canvas = page.locator("#container canvas");
  await canvas.click({ position: { x: 90, y: 300 } });
  // With Shift down the key reports "_", but once Shift is up its release reports "-". Code that
  // pairs press and release by that character would go on zooming.
  await page.keyboard.down("Shift");
  await page.keyboard.down("Minus");
  await page.keyboard.up("Shift");
  await page.keyboard.up("Minus");
  await watchDrawing(page);
  // A zoom that went on would keep drawing, and the time since the last drawing would stay short.
  await until("the camera rests", () => page.evaluate("performance.now() - lastDraw > 2000"));
});
