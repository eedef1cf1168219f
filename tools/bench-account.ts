// Prints what the members list of a team of 5,000 costs the main thread, built as it ships: npm run bench:account
import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Page, chromium } from "playwright-core";
import { type User, addMember, findUser, organizationsOf } from "../platform/accounts.ts";
import { makeContent } from "../platform/content/make.ts";
import { createPlatform } from "../platform/server.ts";
import { membersOf } from "../platform/teams.ts";
import { findBrowser } from "./browser.mjs";

const MEMBERS = 5000;
/**
 * An animation frame callback runs before its frame is painted; the timer set inside it fires
 * afterwards, so the promise stands for a frame that is done.
 */
const NEXT_FRAME = "new Promise((done) => requestAnimationFrame(() => setTimeout(done)))";
/**
 * Resolves at the first change of elements or attributes and stops observing. Changes of mere text
 * inside an existing text node aren't watched.
 */
const NEXT_CHANGE = `new Promise((done) =>
  new MutationObserver((_, observer) => done(observer.disconnect()))
    .observe(document.body, { subtree: true, childList: true, attributes: true }))`;
const root = join(import.meta.dirname, "..");

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds in which the thread really computed. */
  tdur?: number;
}

/** Main-thread CPU time until the selector matches and is drawn; waiting for a busy machine doesn't count. */
async function measure(page: Page, script: string, selector: string) {
  // The script below tests the selector before it waits, so a change made at once by the script
  // isn't missed. If the selector matches from the start, as it can when sorting, the two frames
  // after it are what takes in the work.
  await browser.startTracing(page, { categories: ["devtools.timeline", "disabled-by-default-devtools.timeline"] });
  // All in the page: the test driver's own queries would count as the page's work.
  await page.evaluate(`(async () => {
    ${script};
    while (!document.querySelector(${JSON.stringify(selector)})) await ${NEXT_CHANGE};
    await ${NEXT_FRAME};
    await ${NEXT_FRAME};
  })()`);
  const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] };
  // Several threads have tasks of the same name. The script itself asks for animation frames, and
  // the thread that fires them is the page's main thread.
  const main = traceEvents.find(({ name }) => name === "FireAnimationFrame")!;
  const tasks = traceEvents
    .filter(({ name, pid, tid }) => name === "RunTask" && pid === main.pid && tid === main.tid)
    .map(({ tdur = 0 }) => tdur / 1000);
  return { "total ms": Math.round(tasks.reduce((a, b) => a + b)), "longest task ms": Math.round(Math.max(...tasks)) };
}

const click = (selector: string) => `document.querySelector(${JSON.stringify(selector)}).click()`;
/**
 * Setting `value` from a script fires no event, so the page learns of the text by the one sent
 * here. The text goes between quotes as it is and must not contain any itself.
 */
const search = (text: string) => `const field = document.querySelector("app-input-group input");
  field.value = "${text}"; field.dispatchEvent(new Event("input"))`;
/**
 * The row count states the length of the list, not how many rows exist in the page, so the
 * selector asks for the full count and at least one row.
 */
const allRows = `[aria-rowcount="${MEMBERS}"] [role=row]`;

/**
 * Opening the menu and half a second of rest come before the measurement, which therefore holds
 * just the choice and its sorting.
 */
async function sortBy(page: Page, option: string) {
  await page.locator("[data-test=sortButton]").click();
  await page.waitForTimeout(500);
  return measure(page, click(`[data-test=${option}]`), allRows);
}

// With any value in `NO_BUILD` the existing build in `dist/bench` is measured, so it must be there
// already.
if (!process.env["NO_BUILD"]) {
  const build = ["node_modules/@angular/cli/bin/ng.js", "build", "--configuration", "local,bench"];
  execFileSync(process.execPath, build, { cwd: root, stdio: ["ignore", "ignore", "inherit"] });
}
const data = mkdtempSync(join(tmpdir(), "bench-"));
const content = await makeContent(join(root, ".data", "content"), console.log);
const password = "only for this run";
const { server, db } = await createPlatform({
  data,
  content,
  demoPassword: password,
  app: join(root, "dist", "bench"),
});
const admin = findUser(db, "admin@example.org")!;
const team = organizationsOf(db, admin.id)[0].organization.id;
db.transaction(() => {
  // Gives the same letters for a seed in every run. Seed 1 becomes 2654435761, in base 36
  // "17wdrqp", and with its digits replaced "eewdrqp". The digits turned into "e" are what the
  // search for "ee" finds.
  const nameOf = (seed: number) => (Math.imul(seed, 2654435761) >>> 0).toString(36).replace(/\d/g, "e");
  // Counts from the members that the team already has, so that it ends at exactly the number for
  // which `allRows` looks.
  for (let count = membersOf(db, team).length; count < MEMBERS; count++) {
    const id = db.nextNumber("user");
    const [first_name, last_name] = [nameOf(id), nameOf(id + MEMBERS)];
    // Whatever isn't overridden is taken from the administrator. The id in the address keeps it
    // unique even if two names agree.
    db.table<User>("user").set(id, { ...admin, id, first_name, last_name, email: `${last_name}${id}@example.org` });
    // Spreads the new members over the values 1 to 3, so that sorting by role has something to
    // move: id 7 gets 1 + 1 = 2.
    addMember(db, team, id, 1 + (id % 3));
  }
});
/**
 * Port 0 lets the system choose a free one; the returned address contains it.
 */
const address = await server.listen({ host: "127.0.0.1", port: 0 });
const browser = await chromium.launch({ executablePath: await findBrowser(root) });
try {
  const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
  page.on("pageerror", (error) => console.error(error));
  // Requests made through the page share its cookies, so the page is signed in afterwards without
  // the form.
  await page.request.post(`${address}/ws/user/sign/in`, { data: { email: admin.email, password } });
  await page.goto(`${address}/account/settings`, { waitUntil: "networkidle" });
  await page.getByRole("link", { name: "VR" }).waitFor();

  // The answer is held until the empty page stands, so that the first row measures the list alone.
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  await page.route("**/ws/organization/users?*", async (route) => {
    // Fetched before the wait, so the server's work on the list is over when the answer is let go.
    const response = await route.fetch();
    await held;
    await route.fulfill({ response });
  });
  // The measured scripts run inside the page, and this makes the release callable from there. By
  // now the promise has replaced the empty function.
  await page.exposeFunction("release", () => release());
  const opening = await measure(page, click("app-account-nav a[href$=team]"), "[role=grid]");
  await page.waitForTimeout(2000);

  const scroll = `const list = document.querySelector("[role=grid]");
    for (let step = 0; step < 120; step++) { list.scrollTop += 600; await ${NEXT_FRAME}; }`;
  // The entries are evaluated from top to bottom and each starts from the state that the one
  // before has left: rows must be shown before they are searched, and the search cleared before
  // sorting. Reordering them changes what is measured.
  console.table({
    "open the page": opening,
    [`show ${MEMBERS} members`]: await measure(page, "release()", allRows),
    search: await measure(page, search("ee"), `[role=grid]:not([aria-rowcount="${MEMBERS}"])`),
    "clear the search": await measure(page, search(""), allRows),
    "sort by role": await sortBy(page, "roleDescending"),
    "sort by e-mail": await sortBy(page, "emailAscending"),
    "select all": await measure(page, click("app-actionable-list button:has(+ app-divider)"), "[aria-selected=true]"),
    "scroll 120 frames": await measure(page, scroll, allRows),
  });
} finally {
  await browser.close();
  await server.close();
  // Comes last, because the server works with this directory until it is closed.
  rmSync(data, { recursive: true, force: true });
}
