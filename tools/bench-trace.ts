// Main-thread CPU time from the browser's trace: scripts, layout, paint, garbage. Waiting for a busy machine doesn't count.
import type { Page } from "playwright-core";

export const NEXT_FRAME = "new Promise((done) => requestAnimationFrame(() => setTimeout(done)))";

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  ts: number;
  dur?: number;
  /** microseconds in which the thread really computed */
  tdur?: number;
}

export const sum = (values: number[]): number => values.reduce((total, value) => total + value, 0);

/** Milliseconds of the page's tasks during the work, in groups. A group ends with a task that holds the named event. */
async function traceTasks(page: Page, divider: string, work: () => Promise<unknown>): Promise<number[][]> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ["devtools.timeline", "disabled-by-default-devtools.timeline"] });
  await work();
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  const ticks = traceEvents.filter(({ name }) => name === divider);
  const tasks = traceEvents.filter(
    ({ name, pid, tid }) => name === "RunTask" && pid === ticks[0].pid && tid === ticks[0].tid,
  );
  const groups: number[][] = [[]];
  for (const { ts, dur = 0, tdur = 0 } of tasks.sort((a, b) => a.ts - b.ts)) {
    groups[groups.length - 1].push(tdur / 1000);
    if (ticks.some((tick) => tick.ts >= ts && tick.ts < ts + dur)) groups.push([]);
  }
  return groups;
}

/** For each frame, the milliseconds computed since the frame before. */
export async function traceFrames(page: Page, work: () => Promise<unknown>): Promise<number[]> {
  return (await traceTasks(page, "FireAnimationFrame", work)).map(sum);
}

/** For each step, the milliseconds of its tasks, up to the frame that follows it. */
export async function traceSteps(
  page: Page,
  count: number,
  step: (index: number) => Promise<unknown>,
): Promise<number[][]> {
  const mark = () => page.evaluate(`${NEXT_FRAME}.then(() => console.timeStamp())`);
  const groups = await traceTasks(page, "TimeStamp", async () => {
    await mark();
    for (let index = 0; index < count; index++) await step(index).then(mark);
  });
  return groups.slice(1, -1);
}
