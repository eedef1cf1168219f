// Prints the engine's own figures on generated shapes: npm run bench [frames] [loading] [picking]
import { cpus } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright-core";
import { createServer } from "vite";
import { findBrowser } from "../../tools/browser.mjs";

interface Figure {
  name: string;
  value: number;
  unit: string;
}

/**
 * Names given on the command line replace the default list, and the benchmarks run in the order
 * given.
 */
const names = process.argv.length > 2 ? process.argv.slice(2) : ["frames", "loading", "picking"];
const root = join(import.meta.dirname, "../..");
const server = await createServer({
  root: join(root, "debug"),
  resolve: { alias: { "@engine": join(root, "engine/index.ts"), "@app": join(root, "app") } },
  configFile: false,
  publicDir: false,
  cacheDir: join(root, ".cache", "vite-bench"),
  logLevel: "error",
  server: {
    host: "127.0.0.1",
    port: 0,
    fs: { allow: [root] },
    // The two together give the page a fine clock.
    headers: { "cross-origin-opener-policy": "same-origin", "cross-origin-embedder-policy": "require-corp" },
  },
});
// Port 0 lets the system choose a free port, so the address is known only from here on and is read
// from the server below.
await server.listen();
/**
 * The flags let the page ask for a garbage collection and read the heap size exactly, on which the
 * memory figures depend. WebGL is drawn by software, so the results don't hang on a graphics card.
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
    // A fresh page for each benchmark keeps the heap and the GL state of one out of the next.
    const page = await browser.newPage();
    page.on("pageerror", (error) => console.error(error));
    await page.goto(`${server.resolvedUrls!.local[0]}bench/`);
    // The page's modules may still be running after it has loaded, so this waits until the
    // functions are in place.
    await page.waitForFunction("window.benches");
    // The name is quoted as JSON to make a valid string in the page's code. Promises are awaited,
    // and the figures come back as plain copies.
    const figures = (await page.evaluate(`benches[${JSON.stringify(name)}]()`)) as Figure[];
    console.log(`\n${name}`);
    for (const { name: label, value, unit } of figures) {
      console.log(
        `  ${value.toLocaleString("en", { maximumSignificantDigits: 3 }).padStart(9)} ${unit.padEnd(11)} ${label}`,
      );
    }
    await page.close();
  }
} finally {
  // Runs after a failed benchmark too; an open browser or server would otherwise be left running.
  await browser.close();
  await server.close();
}
