/*
 * Opens the viewer in a real browser and checks what surrounds the 3D model: announcements, menus,
 * keyboard, small frames, swiping, and notices when loading or drawing fails. One site serves all
 * tests, but each makes its own window and puts it into the shared variable that the helpers read.
 * Scripts, routes and the clock have to be set up before the page is opened, as they don't reach
 * back to what has already loaded.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, before, describe, test } from "node:test";
import type { Frame, Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

const HEART = "/view?id=production/maleAdult/heart";
const BODY = "/view?id=production/maleAdult/human-body";
/**
 * Present once a chapter can be used. Positions measured earlier could still change.
 */
const READY = "#container[data-chapter-ready=true]";

/** Keeps what is said to screen readers. */
const LISTENER = `window.heard = [];
  new MutationObserver((changes) => {
    for (const { target } of changes) if (target.matches?.(".cdk-live-announcer-element")) heard.push(target.textContent);
  }).observe(document, { subtree: true, childList: true });`;

/**
 * Names only the part that a test replaces. The chapters' other fields pass through unchanged,
 * because they are copied along.
 */
interface Chapter {
  ui?: object;
}

describe("the viewer's page", () => {
  let site: TestSite;
  // Replaced by every test. The helpers read it when they are called, so they must not be used
  // before it is set.
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  /** A window that hasn't opened the viewer yet. Without movement, since a beating heart takes a whole processor. */
  async function prepare(width: number, height: number): Promise<void> {
    page = await site.newPage({ width, height, reducedMotion: true });
    await page.addInitScript(LISTENER);
  }

  /** Models come with these chapters alone. */
  async function changeChapters(change: (chapters: Chapter[]) => Chapter[]): Promise<void> {
    await page.route("**/content/modules/**", async (route) => {
      // Fetches the real answer and exchanges only its chapters, so the rest of the story stays as
      // the site sends it.
      const story = (await (await route.fetch()).json()) as { chapters: Chapter[] };
      await route.fulfill({ json: { ...story, chapters: change(story.chapters) } });
    });
  }

  // Searches everything said since the page opened, so an announcement that came before this call
  // counts too. Quoting the text as JSON makes it a valid string inside the script.
  const hear = (text: string) => page.waitForFunction(`heard.some((line) => line.includes(${JSON.stringify(text)}))`);
  const button = (name: string, within: Page | Frame = page) => within.getByRole("button", { name });

  test("tells a screen reader what happens, keeps its menus, layers and help accessible, and is printed whole", async () => {
    await prepare(1000, 600);
    await changeChapters((chapters) => chapters.slice(0, 2));
    await page.goto(site.address + BODY);
    await hear("Changed to The Living Surface, 1 of 2");
    // Clicks are given relative to the canvas, so it must have reached its final place. Beside the
    // column of 424 pixels, 576 of the 1000 are left, and the 288 below is their middle.
    await page.waitForFunction(`document.querySelector("#container").getBoundingClientRect().x === 424`);
    await page.locator("app-labels").waitFor({ state: "attached" });
    const canvas = page.locator("#container canvas");
    const chest = { x: 288, y: 200 };
    await canvas.click({ position: chest });
    await hear("Selected Skin");
    await button("Isolate").waitFor();
    await assertAccessible(page);

    await canvas.click({ position: chest, button: "right" });
    await page.getByRole("menuitem", { name: "Show / Hide" }).click();
    await page.getByRole("menuitem", { name: "Hide this" }).click();
    await hear("Object hidden");
    await button("Undo").click();
    await hear("undo complete");

    await button("Anatomy Layers").click();
    await button("Hide Muscular System Layer").waitFor();
    await assertAccessible(page);
    await button("Switch to Transparent Skin").click();
    // A click on the body that no longer stops at the skin, but selects the muscle behind it. The
    // point is 18 pixels left of the middle, which is the body's right side seen from the front.
    await canvas.click({ position: { x: 270, y: 190 } });
    await hear("Selected Right rectus abdominis");
    // Upright, the layers go into the drawer; sideways again, back into the column.
    await page.setViewportSize({ width: 500, height: 700 });
    await page.locator("app-view-drawer app-view-visibility-layers").waitFor();
    await page.setViewportSize({ width: 1000, height: 600 });
    await button("Close layers").click();
    const print = await page.pdf({ preferCSSPageSize: true });
    // Paper is measured in points, 72 to the inch, and the window in pixels, 96 to the inch: 1000
    // by 600 pixels times 0.75 gives 750 by 450.
    assert.match(print.toString("latin1"), /MediaBox \[0 0 750 450\]/, "The paper is as large as the window.");

    await page.keyboard.press("?");
    await page.getByRole("dialog", { name: "Help" }).getByRole("rowheader", { name: "Next chapter" }).waitFor();
    await assertAccessible(page);
    // While the help is open, the key must not change the chapter behind it. The title below still
    // names the first one.
    await page.keyboard.press("PageDown");
    await page.keyboard.press("Escape");
    assert.match(await page.title(), /^The Living Surface/);
  });

  test("fits a narrow frame, is turned by keyboard alone, and offers what each chapter allows", async () => {
    await prepare(320, 600);
    const nothing = { info: false, nav: false, objectTree: false, fullscreen: false, whiteboard: false, audio: "none" };
    // The first chapter keeps its controls and the second switches them off, so moving between the
    // two shows whether the page follows.
    await changeChapters(([first, second]) => [first, { ...second, ui: { config: nothing } }]);
    // Three times as high as the window, so that a key the viewer doesn't keep to itself would
    // scroll this page. The last check of the test looks for that.
    const host = `<body style="margin: 0; height: 300vh">
      <iframe allow="fullscreen" style="width: 100%; height: 600px; border: 0" src="${HEART}"></iframe>`;
    await page.route("**/host", (route) => route.fulfill({ contentType: "text/html", body: host }));
    await page.goto(`${site.address}/host`);
    const frame = page.frames()[1];
    await frame.locator(READY).waitFor();
    const offered = ["Anatomy Search", "Draw", "reset the camera", "Enter Fullscreen", "mute audio"];
    for (const name of [...offered, "Next Chapter", "Chapter List", "Open Media Bar"]) {
      const { x, width } = (await button(name, frame).boundingBox())!;
      // Neither edge may lie outside the 320 pixels of the frame, where the button would be cut
      // off.
      assert.ok(x >= 0 && x + width <= 320, `"${name}" reaches from ${x} to ${x + width}`);
    }

    // The pin is fixed to the model, so its place on the screen changes when the model turns.
    const pin = frame.locator("app-story-label .pin").first();
    const place = JSON.stringify(await pin.boundingBox());
    await frame.getByRole("application", { name: "3D view" }).focus();
    // Held down until the movement is seen, rather than for a fixed time that a slow machine might
    // need longer than.
    await page.keyboard.down("ArrowDown");
    const hasTurned = async () => JSON.stringify(await pin.boundingBox()) !== place;
    await until("the model turns", hasTurned);
    await page.keyboard.up("ArrowDown");
    await page.keyboard.press("Enter");
    await button("Isolate", frame).waitFor();

    await page.keyboard.press("PageDown");
    for (const name of offered) await button(name, frame).waitFor({ state: "detached" });
    await page.keyboard.press("PageUp");
    for (const name of offered) await button(name, frame).waitFor();
    // A second time, since the controls that came back with the first chapter must go again.
    await page.keyboard.press("PageDown");
    for (const name of offered) await button(name, frame).waitFor({ state: "detached" });
    assert.equal(await page.evaluate("scrollY"), 0);
  });

  test("says that a load stands still or the 3D view is lost, for as long as it lasts", async () => {
    await prepare(500, 400);
    await changeChapters((chapters) => chapters.slice(0, 1));
    const { promise: connection, resolve: connect } = Promise.withResolvers<void>();
    await page.routeWebSocket(/assets/, (socket) => {
      const server = socket.connectToServer();
      // What the server sends waits for connect(), while the page's own messages pass. The model's
      // data stays away although the connection is open.
      server.onMessage((message) => void connection.then(() => socket.send(message)));
    });
    await page.clock.install();
    // Of a repeated parameter the first counts.
    await page.goto(`${site.address}${HEART}&id=other&lang=../x&ui-nav=%3Cb%3E`);
    const notice = page.getByRole("alert").filter({ has: button("Try again") });
    const stalled = notice.filter({ hasText: "taking long to load" });
    await page.locator("#container canvas").waitFor({ state: "attached" });
    await until("the notice shows", async () => {
      // Each try moves the page's clock on by a minute, as it isn't known when the page begins to
      // count. Nothing has to be waited for in real time.
      await page.clock.fastForward(60_000);
      return stalled.isVisible();
    });
    connect();
    await page.locator(READY).waitFor();
    await notice.waitFor({ state: "detached" });

    // Takes the graphics context away as a browser may do at any time. The extension is kept on
    // the window because the same object has to give the context back.
    await page.evaluate(`window.loss = document.querySelector("#container canvas").getContext("webgl2")
      .getExtension("WEBGL_lose_context"); loss.loseContext()`);
    await notice.filter({ hasText: "stopped showing the 3D view" }).waitFor();
    await page.evaluate("loss.restoreContext()");
    await notice.waitFor({ state: "detached" });
  });

  test("scrolls the chapter list when a finger swipes over its thumbnails", async () => {
    page = await site.newPage({ width: 740, height: 360, touch: true, reducedMotion: true });
    // Touches are sent through the browser's own input, as only these make it scroll. Events made
    // by a script would reach the handlers but move nothing.
    const device = await page.context().newCDPSession(page);
    await device.send("Emulation.setUserAgentOverride", { userAgent: "Mozilla/5.0 (Linux; Android 14) Chrome/140.0" });
    await page.goto(site.address + HEART);
    await page.locator(READY).waitFor();
    const entry = page.locator("app-chapter-list-item").nth(1);
    const { x, y } = (await entry.boundingBox())!;
    await device.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [{ x: x + 30, y: y + 40 }] });
    // Ten steps of 10 pixels, 100 upwards in all, like a finger that moves rather than jumps.
    for (let way = 10; way <= 100; way += 10) {
      const touchPoints = [{ x: x + 30, y: y + 40 - way }];
      await device.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints });
    }
    await device.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
    // Asks for 40 of the 100 pixels, since the first part of a swipe can pass before the browser
    // takes it for scrolling.
    await until("the list has scrolled", async () => (await entry.boundingBox())!.y < y - 40);
  });

  test("explains a browser without 3D, with a report that keeps the account's keys out", async () => {
    await prepare(800, 600);
    // What a browser without 3D answers to a request for a context. It has to be in place before
    // the viewer asks.
    await page.addInitScript("HTMLCanvasElement.prototype.getContext = () => null");
    await page.goto(`${site.address}${HEART}&dk=secret`);
    await page.getByText("This browser can't show 3D graphics").waitFor();
    await page.locator("h1:focus").waitFor();
    const [download] = await Promise.all([page.waitForEvent("download"), button("Download").click()]);
    const report = readFileSync(await download.path(), "utf8");
    // The address was opened with a key added to it, but the report must give it without.
    assert.equal((JSON.parse(report) as { contentId: string }).contentId, HEART);
    await button("See Details").click();
    // What the user can read on the page is the downloaded report, character for character.
    assert.equal(await page.getByRole("textbox").inputValue(), report);
    await assertAccessible(page);
  });
});
