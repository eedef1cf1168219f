import assert from "node:assert/strict";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { buildApp } from "../../platform/build-app.ts";
import { button, chapterReady, control, until } from "./pages.ts";
import { PASSWORD, type TestSite, startSite } from "./platform.ts";
import { message, openedId } from "./studio-page.ts";

let site: TestSite;
before(async () => {
  site = await startSite({ app: await buildApp(join(import.meta.dirname, "..", ".."), () => {}, "production") });
});
after(() => site.close());

test("the production build signs in, opens a model and saves it", async () => {
  const page = await site.newPage({ reducedMotion: true });
  // The settings of an installation. "Local" opens the asset channel without TLS.
  await page.addInitScript(`window.KV_SETTINGS = { native: false, deploy: "Local", assetDomain: location.host }`);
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
