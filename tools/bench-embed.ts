// Prints what the embed API costs beside the bare ways to the same ends: npm run bench:embed
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { type Page, chromium } from "playwright-core";
import { type Figure, figure, median } from "../debug/bench/figures.ts";
import { buildEmbedClient } from "../platform/build-embed-client.ts";
import { makeContent } from "../platform/content/make.ts";
import { createPlatform } from "../platform/server.ts";
import { makeCrowd } from "./bench-stories.ts";
import { findBrowser } from "./browser.mjs";

/**
 * A single call takes too little time to be measured alone, so a whole series is timed and divided
 * by this number.
 */
const CALLS = 2000;
const STEPS = 20;
const ROUNDS = 7;
const root = join(import.meta.dirname, "..");
const app = join(root, "dist", "bench");

/** On the viewer's own origin, so that one thread does both sides' work and one clock counts it. */
const hostPage = (id: string) => `
  <iframe id="viewer" src="/viewer/?id=${id}" width="1000" height="700"></iframe>
  <iframe id="echo" srcdoc="<script>onmessage = ({ data }) => parent.postMessage(data, '*')</script>"></iframe>
  <script src="/xandu-api.js"></script>
  <script>
    const xandu = new XanduAPI("viewer");
    const call = (name, params) => new Promise((resolve) => xandu.send(name, params, resolve));
    const bounce = () => new Promise((resolve) => ((onmessage = resolve), frames[1].postMessage("{}", "*")));
    const drawn = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    const repeat = async (times, work) => { for (let step = 0; step < times; step++) await work(step) };
  </script>`;

async function open(id: string, initScript = ""): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1200, height: 800 } });
  page.on("pageerror", (error) => console.error(error));
  // The script runs in the frames inside the page too, and so reaches the viewer before its code
  // starts.
  await page.addInitScript(initScript);
  // The host page exists only in this route. Its address on the server's origin is what lets its
  // scripts reach into `frames[0]` directly.
  await page.route("**/host", (route) => route.fulfill({ contentType: "text/html", body: hostPage(id) }));
  await page.goto(`${address}/host`);
  // The answer to a first call proves that viewer and client are connected, so no measurement
  // includes the start.
  await page.evaluate("call('timeline.getPlaybackSpeed')");
  await page.waitForLoadState("networkidle");
  return page;
}

/** For each script, the median of the milliseconds that the main thread computed. They take turns, round by round. */
async function measure(page: Page, ...scripts: string[]): Promise<number[]> {
  const session = await page.context().newCDPSession(page);
  // Counts the time that the thread spent computing instead of the time that passed, so waiting
  // for a frame or for other processes adds nothing.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const read = async () =>
    (await session.send("Performance.getMetrics")).metrics.find(({ name }) => name === "TaskDuration")!.value;
  const times = scripts.map((): number[] => []);
  for (let round = 0; round < ROUNDS; round++) {
    // Taking turns spreads a slow phase of the machine over all scripts, where finishing one after
    // the other would charge it to a single one.
    for (const [index, script] of scripts.entries()) {
      const start = await read();
      await page.evaluate(script);
      // The metric is in seconds and keeps growing, so the difference counts: from 0.250 to 0.262
      // makes 12 ms.
      times[index].push(1000 * ((await read()) - start));
    }
  }
  await session.detach();
  return times.map(median);
}

async function calls(): Promise<Figure[]> {
  const page = await open("production/maleAdult/femur");
  // The bare message leaves its handler in `onmessage`. The second script clears it first, as each
  // answer would otherwise run that handler too and add to the cost of the calls.
  const [bare, called] = await measure(
    page,
    `repeat(${CALLS}, bounce)`,
    `onmessage = null, repeat(${CALLS}, () => call("scene.getClickMode"))`,
  );
  await page.close();
  // Milliseconds for the series become microseconds for one message: 40 ms over 2,000 is 20 µs.
  return [
    figure("a bare message there and back", (1000 * bare) / CALLS, "µs"),
    figure("a call that waits for nothing (wanted: at most twice that)", (1000 * called) / CALLS, "µs"),
  ];
}

async function changes(): Promise<Figure[]> {
  const page = await open("bench/crowd");
  // Picks objects without children at even distances over the whole model: of 1,000 the step is 2
  // and 500 remain. At least 500 are needed, since the step would otherwise be 0 and choose
  // nothing. Two maps for each kind of change are prepared here, outside the measured time.
  await page.evaluate(`call("scene.info").then(({ objects }) => {
    const leaves = Object.values(objects).filter(({ children }) => !children.length);
    const chosen = leaves.filter((_, index) => index % Math.floor(leaves.length / 500) === 0);
    const toMap = (value) => Object.fromEntries(chosen.map(({ objectId }) => [objectId, value]));
    const tinted = (tintColor) => toMap({ tintColor, saturation: -1, brightness: 0.1, contrast: -0.3 });
    window.maps = { visibility: [false, true].map(toMap), paint: [[0, 1, 0], [0, 0, 1]].map(tinted) };
  })`);
  const figures: Figure[] = [];
  // The first word is used twice, as the key into `maps` and as the kind of change for the
  // viewer's own bench, so it has to fit both.
  for (const [what, procedure] of [
    ["paint", "scene.colorObjects"],
    ["visibility", "scene.showObjects"],
  ]) {
    // Both ways make the same number of changes, and the call waits for a drawn frame after each.
    // Alternating between the two maps makes every step a real change; repeating one map could
    // leave nothing to do.
    const [store, called] = await measure(
      page,
      `frames[0].bench.change("${what}", "store", ${STEPS})`,
      `repeat(${STEPS}, (step) => call("${procedure}", maps.${what}[step % 2]).then(drawn))`,
    );
    figures.push(
      figure(`${what} of 500 objects through the store, with its frame`, store / STEPS, "ms"),
      figure(`${what} of 500 objects in one call, with its frame`, called / STEPS, "ms"),
    );
  }
  await page.close();
  return figures;
}

async function events(): Promise<Figure[]> {
  const page = await open("production/maleAdult/knee_joint");
  // Looped, so that the animation doesn't end while frames are being counted.
  await page.evaluate(`call("timeline.play", { loop: true })`);
  // Counts whatever messages reach the host page while 60 frames go by.
  const count = `(async () => { let count = 0; onmessage = () => count++; await repeat(60, drawn); return count })()`;
  // Must come before the subscriptions below, because nothing here takes them back.
  const unheard = await page.evaluate<number>(count);
  await page.evaluate(
    `call("xandu.info").then(({ apiEvents }) => apiEvents.forEach((name) => xandu.on(name, () => {})))`,
  );
  const heard = await page.evaluate<number>(count);
  await page.close();
  return [
    figure("messages in 60 frames of animation without subscribers (wanted: 0)", unheard, ""),
    figure("messages in 60 frames with every event subscribed", heard, ""),
  ];
}

/** Timers of seconds never fire, so that a slow machine gives the same files as a fast one. */
const NOTE_FIRST_PICTURE = `{
  const start = setTimeout, repeat = setInterval, { prototype } = WebGL2RenderingContext, { drawElements } = prototype;
  window.setTimeout = (run, delay, ...rest) => (delay >= 1000 ? 0 : start(run, delay, ...rest));
  window.setInterval = (run, delay) => (delay >= 1000 ? 0 : repeat(run, delay));
  prototype.drawElements = function (...values) {
    top.files ??= performance.getEntriesByType("resource").map(({ name }) => name);
    return drawElements.apply(this, values);
  };
}`;

async function weight(): Promise<Figure[]> {
  const page = await open("production/maleAdult/femur", NOTE_FIRST_PICTURE);
  // The list is filled at the first draw call and not changed after that, so files loaded later
  // don't count, however late this wait ends.
  const files = (await (await page.waitForFunction("window.files")).jsonValue()) as string[];
  let bytes = 0;
  // A file requested more than once is counted once, and only names that end in .js or .css count
  // as code.
  for (const file of new Set(files.filter((name) => /\.(js|css)$/.test(name)))) {
    // Fetched again and compressed here, which makes the result independent of how the server sent
    // the file.
    bytes += gzipSync(await (await fetch(file)).arrayBuffer()).length;
  }
  await page.close();
  return [figure("code before the first picture, with a client connected (wanted: at most 600)", bytes / 1000, "kB")];
}

if (!process.env["NO_BUILD"]) {
  const build = ["node_modules/@angular/cli/bin/ng.js", "build", "--configuration", "local,bench"];
  execFileSync(process.execPath, build, { cwd: root, stdio: ["ignore", "ignore", "inherit"] });
}
// Outside the condition above, so the client is built even when the app's own build is skipped.
buildEmbedClient(app);
const data = mkdtempSync(join(tmpdir(), "bench-"));
const content = await makeContent(join(root, ".data", "content"), console.log);
const { server } = await createPlatform({ data, content, app });
// Answers for the model `bench/crowd` that `changes` opens, made from this run's content at each
// request.
server.get("/content/modules/bench/crowd.json", async () => makeCrowd(content));
const address = await server.listen({ host: "127.0.0.1", port: 0 });
const browser = await chromium.launch({
  executablePath: await findBrowser(root),
  // The page makes every call, but no pixels are computed: in software a frame would take seconds.
  args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--disable-gl-drawing-for-tests"],
});
try {
  const figures: Figure[] = [];
  // One after the other, since benches running together would compete for the processor.
  for (const bench of [calls, changes, events, weight]) figures.push(...(await bench()));
  // Rounds to one decimal, and the plus sign drops a needless zero: 12.34 is printed as 12.3 and
  // 3.04 as 3.
  console.table(Object.fromEntries(figures.map(({ name, value, unit }) => [name, `${+value.toFixed(1)} ${unit}`])));
} finally {
  await browser.close();
  await server.close();
  rmSync(data, { recursive: true, force: true });
}
