// Prints what changes cost in the whole viewer and in the studio, built as they ship:
// npm run bench:viewer [changes] [sliders] [chapters] [labels] [studio] [studio-50]
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Locator, type Page, chromium, selectors } from "playwright-core";
import { makeContent } from "../platform/content/make.ts";
import { createPlatform } from "../platform/server.ts";
import { findBrowser } from "./browser.mjs";
import { type Figure, figure, median } from "../debug/bench/figures.ts";
import { BODY, HEART, makeCrowd, makeLabelled, makeLongStory, makePeelable } from "./bench-stories.ts";
import { benchStudio } from "./bench-studio.ts";
import { NEXT_FRAME, sum, traceFrames } from "./bench-trace.ts";

/**
 * Changes in one traced run. Its total is divided by this number, which evens out single frames.
 */
const STEPS = 20;
const ROUNDS = 7;
const MOVES = 60;
const LABELS = 1000;
const root = join(import.meta.dirname, "..");

/** A model whose chapters have all loaded, in a page that has come to rest. */
async function open(page: Page, query: string, chapters: number): Promise<void> {
  // The address is a constant set further down, so this may run only once the server listens.
  await page.goto(`${address}/view?id=${query}`);
  // The optional chaining covers the time before the page's script has set window.bench. The count
  // must match exactly: a wrong number of chapters waits until the timeout.
  await page.waitForFunction(`window.bench?.countLoadedChapters() === ${chapters}`, null, { polling: 250 });
  // Controls and texts come after the model.
  await page.waitForLoadState("networkidle");
}

/**
 * Compares the same change made in two ways, directly in the engine and through the store. The
 * ratio of the two says more than the milliseconds, which depend on the machine.
 */
async function changes(page: Page): Promise<Figure[]> {
  await open(page, "bench/crowd", 1);
  const figures: Figure[] = [];
  for (const what of ["paint", "visibility"]) {
    // The keys are also the second argument of bench.change, so renaming them changes the call.
    const times = { engine: [] as number[], store: [] as number[] };
    for (let round = 0; round < ROUNDS; round++) {
      // Takes both ways in turn within each round, so that a machine that slows down midway
      // burdens both alike.
      for (const [way, list] of Object.entries(times)) {
        const frames = await traceFrames(page, () => page.evaluate(`bench.change("${what}", "${way}", ${STEPS})`));
        list.push(sum(frames) / STEPS);
      }
    }
    // The median of seven rounds ignores a few disturbed ones, such as the first with its cold
    // code.
    const [engine, store] = [median(times.engine), median(times.store)];
    figures.push(
      figure(`${what} of 500 of 4,000 until drawn, the engine alone`, engine, "ms"),
      figure(`${what} of 500 of 4,000 until drawn, through the store`, store, "ms"),
      figure(`${what} through the store (wanted: 2 at most)`, store / engine, "× engine"),
    );
  }
  return figures;
}

/** The frames of a slider's way from one end to the other and back, the longest first. */
async function slide(page: Page, move: (fraction: number) => Promise<unknown>): Promise<number[]> {
  const frames = await traceFrames(page, async () => {
    // Goes up and down in even steps: with 60 moves, the first gives 0.03, the thirtieth 1 and the
    // last 0. The slider ends where a second drag can begin.
    for (let step = 1; step <= MOVES; step++) await move(1 - Math.abs((2 * step) / MOVES - 1));
  });
  // Between two moves lie frames in which nothing happens.
  return frames.sort((a, b) => b - a).slice(0, MOVES);
}

/** Presses the mouse on a slider of the layers, and yields what moves it. */
async function grabLayers(page: Page, slider: Locator) {
  // Leaves the mouse button pressed, so the caller has to release it after its last drag.
  await page.mouse.move(400, 300);
  await page.getByRole("button", { name: "Anatomy Layers" }).click();
  await slider.hover();
  const { x, y, width, height } = (await slider.boundingBox())!;
  // The longer side tells the slider's direction, so the same fractions serve upright and level
  // ones.
  const moveTo = (fraction: number) =>
    height > width
      ? page.mouse.move(x + width / 2, y + fraction * height)
      : page.mouse.move(x + fraction * width, y + height / 2);
  // Presses slightly inside the end, since a press exactly on the edge could miss the slider.
  await moveTo(0.03);
  await page.mouse.down();
  // Waits for a frame after each move, so that moves are drawn one by one and don't merge into a
  // single frame.
  return (fraction: number) => moveTo(fraction).then(() => page.evaluate(NEXT_FRAME));
}

/** The first drag is that of a fresh page: its code is cold, and what fades or shows for the first time needs programs. */
async function sliders(page: Page): Promise<Figure[]> {
  // Locators look for their element only when used, so they can be made before a page is open and
  // serve every round.
  const all = page.locator("app-view-layers-slider app-slider-advanced");
  const muscles = page.getByRole("slider", { name: "muscular system" });
  // Goes from full opacity at 0 down to a tenth at 1.
  const fade = (fraction: number) => page.evaluate(`bench.fade(${1 - 0.9 * fraction})`);
  // Each grab yields a function that takes a fraction, so slide() treats all cases alike. The
  // opacity is set by script and needs no mouse; the release after its drags then does nothing.
  const cases = [
    { name: "all layers", id: "bench/peelable", chapters: 1, grab: () => grabLayers(page, all) },
    { name: "the muscles", id: BODY, chapters: 10, grab: () => grabLayers(page, muscles) },
    { name: "the body's opacity", id: "bench/peelable", chapters: 1, grab: async () => fade },
  ];
  const figures: Figure[] = [];
  for (const { name, id, chapters, grab } of cases) {
    // One list of frames for each drag, kept apart by whether it was the page's first or second.
    const [first, second]: number[][][] = [[], []];
    for (let round = 0; round < 3; round++) {
      // Loads the page again in each round, as the first drag must meet a fresh one. The second
      // follows on the same page with the button still down.
      await open(page, id, chapters);
      const move = await grab();
      for (const drags of [first, second]) drags.push(await slide(page, move));
      await page.mouse.up();
    }
    // A busy machine only ever adds time: the best of the rounds is the page's own.
    const getLongest = (drags: number[][]) => Math.min(...drags.map(([longest]) => longest));
    // The usual frame is the median over all rounds together, while the longest is taken from each
    // round by itself.
    figures.push(
      figure(`slider of ${name}, a usual frame`, median(first.flat()), "ms"),
      figure(`slider of ${name}, longest frame of the first drag (wanted: under 16)`, getLongest(first), "ms"),
      figure(`slider of ${name}, longest frame of the second`, getLongest(second), "ms"),
    );
  }
  return figures;
}

async function chapters(page: Page): Promise<Figure[]> {
  const figures: Figure[] = [];
  // The same sample with one chapter and with fifty shows whether a story's length delays its
  // first picture.
  for (const length of [1, 50]) {
    const pictures: { time: number; chapters: number }[] = [];
    for (let round = 0; round < 3; round++) {
      await open(page, `bench/chapters-${length}`, length);
      // open() returns only after all chapters have loaded, yet the figure is right: the page
      // noted its first picture, and the chapters loaded by then, at that moment.
      pictures.push(await page.evaluate("bench.firstPicture"));
    }
    // The time is a median, but the chapters are a maximum, so one round that loaded too many
    // shows up.
    figures.push(
      figure(`first picture of a story of ${length}`, median(pictures.map(({ time }) => time)), "ms"),
      figure(`loaded of ${length} by then, at most`, Math.max(...pictures.map(({ chapters }) => chapters)), "chapters"),
    );
  }
  return figures;
}

async function labels(page: Page): Promise<Figure[]> {
  const times: number[] = [];
  for (let round = 0; round < 3; round++) {
    // Opens on the chapter without labels; the click on Next Chapter then brings in all 1,000
    // within the trace.
    await open(page, "bench/labels", 2);
    const frames = await traceFrames(page, async () => {
      await page.getByRole("button", { name: "Next Chapter" }).click();
      await page.waitForFunction(`document.querySelectorAll("app-generic-label").length === ${LABELS}`);
      await page.evaluate(NEXT_FRAME);
    });
    // The longest frame of each round. The smallest of these is reported, as other work on the
    // machine can only lengthen a frame.
    times.push(Math.max(...frames));
  }
  return [figure(`longest frame with ${LABELS} new labels (wanted: under 500)`, Math.min(...times), "ms")];
}

/**
 * The keys are the names accepted on the command line, and without any they run in this order.
 */
const benches: Record<string, (page: Page) => Promise<Figure[]>> = {
  changes,
  sliders,
  chapters,
  labels,
  // Both models must have the same number of chapters, because the studio bench waits for one
  // count in each. Hence the heart stretched to 10 here and to 50 below.
  studio: (page) => benchStudio(page, address, { id: BODY, animatedId: "bench/hearts-10", chapters: 10 }),
  "studio-50": (page) =>
    benchStudio(page, address, { id: "bench/chapters-50", animatedId: "bench/hearts-50", chapters: 50 }),
};
const names = process.argv.length > 2 ? process.argv.slice(2) : Object.keys(benches);

// Any value that isn't empty skips the build, and the bench then uses what dist/bench already
// holds.
if (!process.env["NO_BUILD"]) {
  const build = ["node_modules/@angular/cli/bin/ng.js", "build", "--configuration", "local,bench"];
  // Throws when the build fails, before there is a server or a directory to clean up. Only its
  // errors are printed.
  execFileSync(process.execPath, build, { cwd: root, stdio: ["ignore", "ignore", "inherit"] });
}
const data = mkdtempSync(join(tmpdir(), "bench-"));
const content = await makeContent(join(root, ".data", "content"), console.log);
const { server } = await createPlatform({ data, content, app: join(root, "dist", "bench") });
// These routes must exist before listen(). Each builds its story when asked, and its path matches
// the id that the benches open, such as bench/crowd.
server.get("/content/modules/bench/crowd.json", async () => makeCrowd(content));
server.get("/content/modules/bench/peelable.json", async () => makePeelable(content));
server.get("/content/modules/bench/labels.json", async () => makeLabelled(content, LABELS));
for (const length of [1, 50]) {
  server.get(`/content/modules/bench/chapters-${length}.json`, async () => makeLongStory(content, length));
}
for (const length of [10, 50]) {
  server.get(`/content/modules/bench/hearts-${length}.json`, async () => makeLongStory(content, length, HEART));
}
/**
 * Port 0 lets the system pick a free one, so runs don't collide.
 */
const address = await server.listen({ host: "127.0.0.1", port: 0 });
// Applies to every page from here on: getByTestId in the studio's bench looks for data-test.
selectors.setTestIdAttribute("data-test");
const browser = await chromium.launch({
  executablePath: await findBrowser(root),
  // The page makes every call, but no pixels are computed: in software a frame would take seconds.
  args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--disable-gl-drawing-for-tests"],
});
try {
  for (const name of names) {
    // A page opened straight from the browser has its own context, so sign-ins and caches of one
    // bench don't reach the next.
    const page = await browser.newPage({ viewport: { width: 1200, height: 800 } });
    page.setDefaultTimeout(60_000);
    // Errors in the page are printed but don't stop the bench.
    page.on("pageerror", (error) => console.error(error));
    const figures = await benches[name](page);
    // The names become keys of the table, so two figures with one name would leave only the last.
    // The plus sign drops a trailing zero: 12.04 becomes 12.
    console.table(Object.fromEntries(figures.map(({ name, value, unit }) => [name, `${+value.toFixed(1)} ${unit}`])));
    await page.close();
  }
} finally {
  await browser.close();
  await server.close();
  rmSync(data, { recursive: true, force: true });
}
