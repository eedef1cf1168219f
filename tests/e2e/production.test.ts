/*
 * Runs the production build in a browser, from a copy of its files with a content security policy
 * added. The before hook makes the copy in a temporary folder and starts one site on it, which the
 * tests share while opening pages of their own. Tests that need settings seed them through an init
 * script, which has to be in place before the page they apply to loads. The after hook closes the
 * site first and then removes the folder it was started with.
 */
import assert from "node:assert/strict";
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { buildApp } from "../../platform/build-app.ts";
import { Embedded, embeddingMarkup, startOtherSite } from "./embedding-page.ts";
import { button, chapterReady, control, until } from "./pages.ts";
import { PASSWORD, type TestSite, startSite } from "./platform.ts";
import { message, openedId } from "./studio-page.ts";

let site: TestSite;
const app = mkdtempSync(join(tmpdir(), "production-"));
/** A service may forbid code that is made from text. */
const POLICY = "script-src 'self' 'unsafe-inline' 'wasm-unsafe-eval'; worker-src 'self' blob:";
before(async () => {
  // The index page is rewritten below, so the work happens on a copy: the folder that buildApp
  // returns is left as it was for other test files that run at the same time.
  cpSync(await buildApp(join(import.meta.dirname, "..", ".."), () => {}, "production"), app, { recursive: true });
  const page = join(app, "index.html");
  const policy = `<meta http-equiv="Content-Security-Policy" content="${POLICY}">`;
  // In the replacement, $& stands for the matched text, so the head tag stays and the policy
  // becomes its first child. It has to come before the scripts, because a policy in a meta element
  // doesn't govern what precedes it.
  writeFileSync(page, readFileSync(page, "utf8").replace("<head>", `$&${policy}`));
  site = await startSite({ app });
});
after(async () => {
  await site.close();
  rmSync(app, { recursive: true });
});

/** The settings of an installation. "Local" opens the asset channel without TLS. */
const install = (page: Page, settings: object = {}) =>
  page.addInitScript(
    `window.KV_SETTINGS = { native: false, deploy: "Local", assetDomain: location.host, ...${JSON.stringify(settings)} }`,
  );

test("the production build signs in, opens a model and saves it", async () => {
  const page = await site.newPage({ reducedMotion: true });
  await install(page);
  await page.goto(`${site.address}/studio/edit?id=production/maleAdult/femur`);
  await control(page, "Email").fill("creator@example.org");
  await page.keyboard.press("Enter");
  await control(page, "Password").fill(PASSWORD);
  await page.keyboard.press("Enter");
  await chapterReady(page);

  await page.keyboard.press("Control+s");
  await page.getByRole("dialog").getByRole("textbox").fill("My femur");
  await button(page.getByRole("dialog"), "Save").click();
  await message(page, "saved to your library.");
  // The id of the model opened at first contains slashes, as in production/maleAdult/femur, while
  // the id of a saved copy has none.
  await until("the URL names the copy", () => !openedId(page).includes("/"));

  await page.goto(`${site.address}/view?id=${openedId(page)}`);
  await chapterReady(page);
  await page.goto(`${site.address}/results/bookmarks?type=Private`);
  await page.getByText("My femur").first().waitFor();
});

test("the production build ships the embed client but not the local widget page", async () => {
  assert.equal((await fetch(`${site.address}/xandu-api.js`)).status, 200);
  const page = await site.open("/viewer/?id=production/maleAdult/femur");
  await page.getByText("404 Error. Page not found.").waitFor();
});

for (const [name, settings] of [
  ["viewer edition", { application: "Viewer" }],
  ["partner edition", { application: "Vond", exportType: "module" }],
  ["phone app", { native: true }],
] as const) {
  test(`the production build of the ${name} leads from the library to a model`, async () => {
    const page = await site.openAs("creator", "/unsupported.html", { reducedMotion: true });
    // This page has already loaded, so the settings take effect with the goto below.
    await install(page, settings);
    // The phone app asks its shell for each asset before the service.
    site.expectErrors(/Failed to load resource.*\/assets\/body\//);
    await page.goto(`${site.address}/results/modules?query=femur`);
    await page.getByTestId("galleryCard").filter({ hasText: /femur/i }).first().click();
    await chapterReady(page);
    assert.match(page.url(), /\/view\?.*id=/);
  });
}

test("a page on another origin drives the production build", async () => {
  const other = await startOtherSite();
  try {
    const page = await site.newPage({ reducedMotion: true });
    await install(page);
    await page.goto(other.urlOf(embeddingMarkup(site.address, "id=production/maleAdult/femur", "/view")));
    const embedded = new Embedded(page);
    await chapterReady(embedded.frame);
    // Getting an answer at all shows that messages cross between the two origins and back.
    assert.ok((await embedded.call("xandu.info")).apiFunctions.length > 100);
  } finally {
    other.close();
  }
});
