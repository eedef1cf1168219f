/*
 * Opens the root address in a browser and waits until a first heading shows, then closes the site.
 */
import { after, before, test } from "node:test";
import { type TestSite, startSite } from "./platform.ts";

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

test("the application opens without an error", async () => {
  const page = await site.open("/");
  await page.getByRole("heading").first().waitFor();
});
