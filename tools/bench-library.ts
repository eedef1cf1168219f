// Prints what a large search costs the library's main thread: npm run bench:library
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright-core";
import { buildApp } from "../platform/build-app.ts";
import { makeContent } from "../platform/content/make.ts";
import { createPlatform } from "../platform/server.ts";
import { findBrowser } from "./browser.mjs";

/**
 * Divides 7919 evenly in no common factor, so the sorting numbers made from it below never repeat.
 */
const RESULTS = 5000;
const CARDS = 500;
const root = join(import.meta.dirname, "..");

/**
 * A fresh directory for each run, so nothing that an earlier run stored can change the figures.
 * The finally block at the end removes it.
 */
const data = mkdtempSync(join(tmpdir(), "bench-"));
const content = await makeContent(join(root, ".data", "content"), console.log);
const { server } = await createPlatform({ data, content, app: await buildApp(root, console.log), log: () => {} });
// Served for real: an answer that Playwright fulfils is decoded on the page's main thread.
let heldAnswer: (() => Promise<string>) | undefined;
// Registered before listen(), as the server takes no more hooks once it runs. Returning the reply
// ends the request here, before the real search sees it. Until heldAnswer is set, searches pass
// through.
server.addHook("onRequest", async (request, reply) => {
  if (heldAnswer && request.url.startsWith("/search/ai?"))
    return reply.type("application/json").send(await heldAnswer());
});
const baseURL = await server.listen({ host: "127.0.0.1", port: 0 });
const browser = await chromium.launch({ executablePath: await findBrowser(root) });
const page = await browser.newPage({ baseURL, viewport: { width: 1440, height: 900 }, reducedMotion: "reduce" });
const cards = page.locator("[data-test=galleryCard]");
const rows: Record<string, string> = {};

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** microseconds in which the thread really computed */
  tdur?: number;
}

/** Milliseconds that each task of the page's main thread computed. Waiting for a busy machine doesn't count. */
async function traceTasks(work: () => Promise<unknown>): Promise<number[]> {
  // Tracing covers the work and nothing before it, so whatever prepares a step has to happen
  // before this function is called.
  await browser.startTracing(page, { categories: ["devtools.timeline", "disabled-by-default-devtools.timeline"] });
  await work();
  // Waits for one more frame and a timeout after it, so that the drawing which the work caused is
  // still in the trace. It also ensures that there is a FireAnimationFrame event to find the main
  // thread by.
  await page.evaluate("new Promise((done) => requestAnimationFrame(() => setTimeout(done)))");
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  // A trace mixes the threads of several processes. The one that fires animation frames is the
  // page's main thread, and its pid and tid pick out the tasks.
  const main = traceEvents.find(({ name }) => name === "FireAnimationFrame")!;
  return traceEvents
    .filter(({ name, pid, tid }) => name === "RunTask" && pid === main.pid && tid === main.tid)
    .map(({ tdur = 0 }) => tdur / 1000);
}

async function measure(name: string, work: () => Promise<unknown>): Promise<void> {
  // Adds up all tasks, so many short ones weigh as much as one long one. The reduce has no start
  // value and needs at least one task.
  rows[name] = `${(await traceTasks(work)).reduce((sum, time) => sum + time).toFixed(0)} ms (budget 100)`;
}

// Playwright's own locators compute on the page's main thread: measured steps use these instead.
const click = (selector: string) => page.evaluate(`document.querySelector(${JSON.stringify(selector)}).click()`);
/**
 * Polls every 50 ms in place of on each frame, which keeps the waiting's own share of the measured
 * time small.
 */
const appears = (selector: string) =>
  page.waitForFunction(`document.querySelector(${JSON.stringify(selector)})`, null, { polling: 50 });

try {
  // page.request shares its cookies with the page, so this signs in the pages opened later too.
  await page.request.post("/ws/user/sign/in", { data: { email: "admin@example.org", password: "anatomy-demo" } });
  const samples = ((await (await page.request.get("/search/ai")).json()) as { results: { title: string }[] }).results;
  // Repeats the samples until there are 5,000, each with its own id. The number in the title runs
  // through 0 to 4999 in mixed order: indexes 1, 2 and 3 get 2919, 838 and 3757. Sorting by title
  // thus has real work to do.
  const results = Array.from({ length: RESULTS }, (_, index) => {
    const sample = samples[index % samples.length];
    return { ...sample, id: `bench/${index}`, title: `${sample.title} ${(index * 7919) % RESULTS}` };
  });
  // Turned into text once, ahead of time, so that serialising doesn't fall into a measured step.
  const body = JSON.stringify({ results });
  let release = () => {};
  // Each held request replaces release with the function that answers it. Before the first
  // request, release does nothing.
  heldAnswer = () => new Promise((resolve) => (release = () => resolve(body)));
  // Starts listening for the request before asking, or a quick one could be missed. The pause lets
  // the page finish its own reaction and the request reach the hook, which sets release. Only then
  // does the trace start, so it holds the handling of the answer and not the navigation or the
  // click.
  const answer = async (name: string, ask: () => Promise<unknown>) => {
    await Promise.all([page.waitForRequest("**/search/ai?*"), ask()]);
    await page.waitForTimeout(500);
    await measure(name, () => (release(), appears("[data-test=galleryCard]")));
  };

  await answer(`answer of ${RESULTS} to first cards`, () => page.goto("/results/modules"));
  await page.getByTitle("Toggle Filters").click();
  await answer("filtering: answer to first cards", () => page.getByRole("button", { name: "Animated" }).click());

  // The menu is opened and given time to settle outside the trace; only the choice in it is
  // measured.
  await page.getByLabel("Sort Models").click();
  await page.waitForTimeout(500);
  await measure("sorting by title", () => click("[aria-label='Sort by Title (A-Z)']"));

  await page.locator("[data-test=galleryViewModeButton]").click();
  await page.getByRole("menuitem", { name: "Select" }).click();
  await page.waitForTimeout(500);
  await measure("Select All", () => click("[data-test=galleryBulkMenuButton]"));
  // Closes the menu and leaves selecting, so that the scrolling below starts from the plain
  // gallery.
  await page.keyboard.press("Escape");
  await page.getByTitle("Cancel Select").click();

  // Wheel events go to whatever lies under the mouse, so it must rest on the gallery first.
  await cards.first().hover();
  const tasks = await traceTasks(async () => {
    // Ends only when enough cards are in the document, so CARDS must stay well below RESULTS. Each
    // turn scrolls one window height of 900 pixels, then leaves time for more cards.
    while ((await page.evaluate<number>("document.querySelectorAll('app-gallery-card').length")) < CARDS) {
      await page.mouse.wheel(0, 900);
      await page.waitForTimeout(120);
    }
  });
  // Scrolling suffers from a single long task, not from their sum, so the maximum counts here.
  rows[`longest task while scrolling to ${CARDS} cards`] = `${Math.max(...tasks).toFixed(0)} ms (budget 50)`;
  console.table(rows);
} finally {
  // The data directory goes last, once the server that works in it has closed.
  await browser.close();
  await server.close();
  rmSync(data, { recursive: true, force: true });
}
