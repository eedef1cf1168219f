// The studio's rows of `npm run bench:viewer`.
import type { Locator, Page } from "playwright-core";
import { type Figure, figure, median } from "../debug/bench/figures.ts";
import { getEditionSettings } from "../platform/editions.ts";
import { sum, traceSteps } from "./bench-trace.ts";

const MOVES = 40;
const VISITS = 20;
const FIRST_VISITS = 3;
/** Milliseconds in which a camera's flight has surely ended. */
const FLIGHT = 2000;
const TYPED = "The skin is the largest organ.";
/** Milliseconds between two keys: so long that each character reaches the store by itself. */
const KEY_PAUSE = 170;

const button = (scope: Page | Locator, name: string) => scope.getByRole("button", { name, exact: true });

/** Polls without an element handle, which would keep its page alive. */
async function until(page: Page, condition: string): Promise<void> {
  await page.waitForFunction(`!!(${condition})`, null, { polling: 100 });
}

const chapterReady = (page: Page) => until(page, `document.querySelector("#container[data-chapter-ready=true]")`);

async function allLoaded(page: Page, chapters: number): Promise<void> {
  await until(page, `window.bench?.countLoadedChapters() === ${chapters}`);
  await chapterReady(page);
}

interface Steps {
  name: string;
  /** Milliseconds that a step may take. */
  wanted: number;
  count: number;
  step: (index: number) => Promise<unknown>;
  /** Milliseconds for which each step waits. */
  pause?: number;
}

/** What a step adds to the work of a page at rest, whose frames also tick, and of the measuring itself. */
async function measure(page: Page, { name, wanted, count, step, pause = 0 }: Steps): Promise<Figure[]> {
  const rest = median((await traceSteps(page, 9, () => page.waitForTimeout(pause))).map(sum));
  const times = (await traceSteps(page, count, step)).map((tasks) => sum(tasks) - rest).sort((a, b) => a - b);
  return [
    figure(`${name}, usually (wanted: under ${wanted})`, median(times), "ms"),
    figure(`${name}, nine of ten under`, times[Math.floor(0.9 * (times.length - 1))], "ms"),
  ];
}

/** Drags the handle so many pixels sideways and back. */
async function drag(page: Page, name: string, handle: Locator, distance: number): Promise<Figure[]> {
  await handle.hover();
  const { x, y, width, height } = (await handle.boundingBox())!;
  await page.mouse.down();
  const step = (index: number) =>
    page.mouse.move(x + width / 2 + distance * (1 - Math.abs((2 * (index + 1)) / MOVES - 1)), y + height / 2);
  const figures = await measure(page, { name: `a step of ${name}`, wanted: 16, count: MOVES, step });
  await page.mouse.up();
  return figures;
}

async function dragPaintSlider(page: Page): Promise<Figure[]> {
  const tools = page.locator("app-studio-tools");
  await page.evaluate("bench.checkAll()");
  await button(tools, "Paint").click();
  await tools.getByRole("button", { name: /^Opacity/ }).click();
  const figures = await drag(page, "the opacity of everything", tools.getByRole("slider", { name: "Opacity" }), -50);
  await button(tools, "Clear selection").click();
  await page.getByTestId("undo-btn").click();
  return figures;
}

async function type(page: Page): Promise<Figure[]> {
  const content = page.locator("app-edit-chapter-content");
  const block = content.locator("[data-block-id]").first();
  await button(block, "Edit").press("Enter");
  await content.getByTestId("editChapterTitle").press("Enter");
  const figures: Figure[] = [];
  const fields = { text: block.getByRole("textbox"), title: content.getByRole("textbox").first() };
  for (const [part, field] of Object.entries(fields)) {
    await field.press("ControlOrMeta+End");
    const step = (index: number) => page.keyboard.type(TYPED[index], { delay: KEY_PAUSE });
    const name = `a character of a chapter's ${part}`;
    figures.push(...(await measure(page, { name, wanted: 16, count: TYPED.length, step, pause: KEY_PAUSE })));
  }
  await button(block, "Done").click();
  return figures;
}

/**
 * Up to the chapter's first frame; the camera's flight is not counted. The first time, its labels' occlusion tests
 * build the triangle trees of the meshes in front of them.
 */
async function chooseChapters(page: Page): Promise<Figure[]> {
  const step = (index: number) => page.evaluate(`bench.clickChapter(${(index + 1) % 10})`);
  const figures: Figure[] = [];
  for (const name of ["choosing a chapter for the first time", "choosing it again"]) {
    figures.push(...(await measure(page, { name, wanted: 100, count: 10, step })));
    await page.waitForTimeout(FLIGHT);
  }
  return figures;
}

async function save(page: Page): Promise<Figure[]> {
  const saveButton = page.getByTestId("saveButton");
  const steps = await traceSteps(page, 2, async (index) => {
    await page.locator("app-edit-chapter-content").getByRole("textbox").first().press("x");
    await saveButton.click();
    if (index === 0) await button(page.getByRole("dialog"), "Save").click();
    await until(page, `dispatchEvent(new Event("beforeunload", { cancelable: true }))`);
    await until(page, `!document.querySelector("[role=dialog], [data-test=saveButton] app-spinner")`);
    await chapterReady(page);
  });
  return ["as a new model", "again"].map((name, index) =>
    figure(`longest task in saving ${name} (wanted: under 100)`, Math.max(...steps[index]), "ms"),
  );
}

/** Growth is counted after the first visits, which fetch and compile code. */
async function visit(page: Page, chapters: number): Promise<Figure[]> {
  const session = await page.context().newCDPSession(page);
  const counts: Record<string, number>[] = [];
  for (let round = 1; round <= FIRST_VISITS + VISITS; round++) {
    await page.evaluate(`document.querySelector("[data-test=studioLogo]").click()`);
    await until(page, `!document.querySelector("[data-test=studioLogo]") && !bench.countLoadedChapters()`);
    await page.evaluate("history.back()");
    await allLoaded(page, chapters);
    if ((round - FIRST_VISITS) % VISITS !== 0) continue;
    await page.waitForTimeout(1000);
    for (let pass = 0; pass < 2; pass++) await session.send("HeapProfiler.collectGarbage");
    const { jsEventListeners, nodes } = await session.send("Memory.getDOMCounters");
    const { usedSize, backingStorageSize } = await session.send("Runtime.getHeapUsage");
    counts.push({ listeners: jsEventListeners, nodes, MB: (usedSize + backingStorageSize) / 1e6 });
  }
  const [before, after] = counts;
  return Object.keys(before).map((unit) =>
    figure(
      `${VISITS} times out and in, added to ${Math.round(before[unit])} ${unit}`,
      after[unit] - before[unit],
      unit,
    ),
  );
}

/** Only the partner edition has a timeline. */
async function dragTimeHead(page: Page, url: string, chapters: number): Promise<Figure[]> {
  await page.addInitScript(`window.KV_SETTINGS = ${JSON.stringify(getEditionSettings({ edition: "Vond" }))}`);
  await page.goto(url);
  await allLoaded(page, chapters);
  await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");
  return drag(page, "the time head", page.getByTestId("timelineHead"), 400);
}

interface Models {
  id: string;
  /** The body has no clips, so the time head is dragged in another model. */
  animatedId: string;
  /** Of each of the two. */
  chapters: number;
}

export async function benchStudio(
  page: Page,
  address: string,
  { id, animatedId, chapters }: Models,
): Promise<Figure[]> {
  const url = `${address}/studio/edit?id=`;
  await page.request.post(`${address}/ws/user/sign/in`, {
    data: { email: "admin@example.org", password: "anatomy-demo" },
  });
  await page.goto(url + id);
  await allLoaded(page, chapters);
  return [
    ...(await type(page)),
    ...(await dragPaintSlider(page)),
    ...(await drag(page, "a pane", page.getByRole("separator", { name: "Resize left column" }), 160)),
    ...(await chooseChapters(page)),
    ...(await save(page)),
    ...(await visit(page, chapters)),
    ...(await dragTimeHead(page, url + animatedId, chapters)),
  ];
}
