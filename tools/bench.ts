// Prints the engine's own figures on generated shapes and the sample content: npm run bench [frames] [loading] [picking] [stories]
import { cpus } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright-core";
import type { Figure } from "../debug/bench/figures.ts";
import { findBrowser } from "./browser.mjs";
import { serveDebugPages } from "./debug-server.ts";

/**
 * Names on the command line choose the benches and their order.
 */
const names = process.argv.length > 2 ? process.argv.slice(2) : ["frames", "loading", "picking", "stories"];
const root = join(import.meta.dirname, "..");
const server = await serveDebugPages({
  cacheDir: join(root, ".cache", "vite-bench"),
  logLevel: "error",
  server: {
    port: 0,
    // The two together give the page a fine clock.
    headers: { "cross-origin-opener-policy": "same-origin", "cross-origin-embedder-policy": "require-corp" },
  },
});
/**
 * The first flags draw in software, so no graphics card is needed. The last two give the page a
 * gc() function and exact heap sizes, without which memory figures would be coarse.
 */
const browser = await chromium.launch({
  executablePath: await findBrowser(root),
  args: [
    "--use-angle=swiftshader",
    "--enable-unsafe-swiftshader",
    "--js-flags=--expose-gc",
    "--enable-precise-memory-info",
  ],
});
console.log(`Chromium ${browser.version()}, ${cpus().length} cores (${cpus()[0].model.trim()})`);
try {
  for (const name of names) {
    const page = await browser.newPage();
    page.on("pageerror", (error) => console.error(error));
    await page.goto(`${server.address}bench/`);
    // The page's scripts may still be running after the load, so this waits until they have set
    // their benches.
    await page.waitForFunction("window.benches");
    // The call goes over as text, so both arguments are written as JSON. evaluate() waits for the
    // promise that a bench returns.
    const figures = (await page.evaluate(
      `benches[${JSON.stringify(name)}](${JSON.stringify(server.storyIds)})`,
    )) as Figure[];
    console.log(`\n${name}`);
    for (const { name: label, value, unit } of figures) {
      // Three significant digits hide noise: 1234.5 prints as 1,230.
      console.log(
        `  ${value.toLocaleString("en", { maximumSignificantDigits: 3 }).padStart(9)} ${unit.padEnd(11)} ${label}`,
      );
    }
    await page.close();
  }
} finally {
  // Runs after a failed bench too, or the browser and server would keep the process alive.
  await browser.close();
  await server.close();
}
