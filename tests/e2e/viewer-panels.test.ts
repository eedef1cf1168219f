/*
 * Drives the viewer in a real browser and checks its side panels, pins, drawing tools, tutorial,
 * sound notices and AR mode by what a user can see or press. One site serves the whole suite,
 * while each test puts a page of its own into the shared `page` before it does anything else. The
 * helpers `button` and `drag` read that variable when they are called, so they work only after a
 * page has been opened. Nearly every step first waits for a visible state, so that a check which
 * doesn't wait, such as a count, meets a page that has settled.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { after, before, describe, test } from "node:test";
import type { Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { BODY_ID, chapterReady, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

const HEART = "/view?id=production/maleAdult/heart";

/** A device with a camera that sees a floor one metre ahead. */
const ROOM = `${readFileSync(createRequire(import.meta.url).resolve("iwer/build/iwer.min.js"), "utf8")};
  const device = new IWER.XRDevice(IWER.metaQuest3);
  device.installRuntime({ forceInstall: true });
  device.installSEM(class {
    environmentCanvas = document.createElement("canvas");
    render() {}
    computeHitTestResults = () => [new DOMMatrix().translate(0, 0, -1).toFloat32Array()];
  });
  device.canvasContainer.style.zIndex = -1;`;

/** What a browser does that allows no sound: it stays suspended and never answers. */
const NO_SOUND = `Object.defineProperty(AudioContext.prototype, "state", { get: () => "suspended" });
  AudioContext.prototype.resume = () => new Promise(() => {});`;

describe("the viewer's panels", () => {
  let site: TestSite;
  // Replaced by each test, so these tests can't run side by side.
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  // Without `exact` a name also matches as a part of a longer one: "Draw" would find "Exit Draw"
  // too.
  const button = (name: string) => page.getByRole("button", { name, exact: true });

  /** Without movement, since a beating heart takes a whole processor. */
  async function openHeart({ width = 1100, height = 640, query = "", script = "" } = {}): Promise<void> {
    page = await site.newPage({ width, height, reducedMotion: true });
    // Has to come before `goto`: the script then runs ahead of the page's own code, which meets
    // the replaced audio or XR device from its first line on.
    if (script) await page.addInitScript(script);
    await page.goto(site.address + HEART + query);
    await chapterReady(page);
    await button("Next Chapter").waitFor();
  }

  async function drag(fromX: number, toX: number, y: number): Promise<void> {
    await page.mouse.move(fromX, y);
    await page.mouse.down();
    // Two steps give a move halfway and one at the end, so the page sees a movement and not just a
    // jump.
    await page.mouse.move(toX, y, { steps: 2 });
    await page.mouse.up();
  }

  test("find a structure by its Latin name, with the keyboard alone", async () => {
    await openHeart();
    // `press` focuses the button before it sends the key. That makes this button the place to
    // which the focus has to return at the end of the test.
    await button("Next Chapter").press("/");
    const list = page.locator("cdk-virtual-scroll-viewport");
    // Scrolled down first, since otherwise the wait for `scrollTop === 0` would be met before the
    // search had done anything.
    await list.evaluate((element) => element.scrollTo(0, 200));
    const field = page.getByPlaceholder("Search for a structure");
    await field.pressSequentially("a");
    await until("the first match shows", () => list.evaluate((element) => element.scrollTop === 0));
    await field.fill("atrium dextrum");
    // Only the first row is looked into, so the Latin name has to rank its structure at the top
    // and not merely find it.
    const best = page.getByTestId("treeNode").first();
    await best.getByRole("button", { name: /^Select Right atrium/ }).press("Enter");
    await button("1 structure").waitFor();
    await assertAccessible(page);
    await button("Close anatomy column").press("Shift+Tab");
    // It isn't behind the search.
    await page.locator(":focus").click({ trial: true });

    await button("List").press("Enter");
    await page.getByRole("tree").waitFor();
    // `and` asks for one element that meets both conditions: the focus must be on the button that
    // leads back to the tree.
    await button("Tree").and(page.locator(":focus")).waitFor();
    await page.keyboard.press("Escape");
    await button("Next Chapter").and(page.locator(":focus")).waitFor();
  });

  test("show an organ that was found under the skin, on a phone too, and name it when it is tapped", async () => {
    page = await site.newPage({ width: 390, height: 740, reducedMotion: true });
    await page.goto(`${site.address}/view?id=${BODY_ID}`);
    await chapterReady(page);
    await page.getByTestId("viewSearchButton").click();
    await page.getByPlaceholder("Search for a structure").fill("stomach");
    await page.getByRole("button", { name: /^Select Stomach/ }).click();
    await page.getByTestId("undo-btn").waitFor();
    // Without a position the click goes to the middle of the canvas, so the stomach must have been
    // brought there.
    await page.locator("#container canvas").click();
    await page.locator("app-context-label").getByText("Stomach", { exact: true }).waitFor();
  });

  test("tell on a phone what a pin stands for, upright and sideways", async () => {
    await openHeart({ width: 390, height: 640 });
    await page.locator("app-view-drawer-toggle button").click();
    const canvas = page.locator("#container");
    // The window is 640 high, so a canvas below 500 has made room for the drawer. Pins that are
    // still moving would be hard to hit.
    await until("the pins have moved up for the drawer", async () => (await canvas.boundingBox())!.height < 500);
    const pins = page.locator("app-story-label .pin");
    await pins.first().click();
    const entry = page.locator("app-view-labels [aria-current=true]");
    await until("the list shows the label", async () => {
      const { y, height } = (await entry.boundingBox())!;
      // The entry's lower edge has to lie inside the window: an entry at 600 with a height of 50
      // ends at 650 and isn't in view yet.
      return y + height < 640;
    });
    // The locator is evaluated anew at each use, so the same one counts no tags upright and finds
    // the chosen one sideways.
    const tags = page.locator("app-story-label .tag").filter({ visible: true });
    assert.equal(await tags.count(), 0);

    await page.setViewportSize({ width: 760, height: 390 });
    await tags.filter({ hasText: "Right atrium" }).waitFor();
    // Until the panel stands beside the canvas, there is room for all.
    await until("only the chosen label shows its tag", async () => (await tags.count()) === 1);
  });

  test("copy a drawing together with the model, and teach how to turn it", async () => {
    await openHeart();
    // Granted beforehand, because the script below reads the clipboard without a user who could
    // answer a prompt.
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await button("mute audio").click();
    await button("mute audio").and(page.locator("[aria-pressed=true]")).waitFor();
    await button("Draw").click();
    await button("Color").click();
    await page.getByRole("menuitem", { name: "Green" }).click();
    // A menu that is still open could catch the mouse press that begins the stroke.
    await page.getByRole("menu").waitFor({ state: "detached" });
    await drag(100, 200, 100);
    await assertAccessible(page);
    await button("Copy").click();
    await page.getByText("Image copied").first().waitFor();
    // Reads two pixels of the copied picture as red, green, blue and alpha. The stroke runs from x
    // 100 to 200 at y 100, so (150, 100) is its middle; (550, 420) has to lie on the heart. Moving
    // the stroke or resizing the window means choosing these points again.
    const [stroke, [red, green]] = await page.evaluate<number[][]>(`(async () => {
      const [item] = await navigator.clipboard.read();
      const picture = await createImageBitmap(await item.getType("image/png"));
      const context = new OffscreenCanvas(picture.width, picture.height).getContext("2d");
      context.drawImage(picture, 0, 0);
      return [[150, 100], [550, 420]].map(([x, y]) => [...context.getImageData(x, y, 1, 1).data]);
    })()`);
    assert.deepEqual(stroke, [0, 255, 0, 255]);
    // Red 150 with green 60 passes, as 150 > 120. White, grey and an empty pixel fail, since their
    // red isn't more than twice their green.
    assert.ok(red > 2 * green, `no heart in the picture: red ${red}, green ${green}`);
    await button("Exit Draw").click();
    // The dialog's button has the same name as the one that opened it, hence the search inside the
    // dialog.
    await page.getByRole("dialog").getByRole("button", { name: "Exit Draw" }).click();
    // The narration ended when the drawing began.
    await button("mute audio").and(page.locator("[aria-pressed=false]")).waitFor();

    await button("More Options").click();
    await page.getByRole("menuitem", { name: "Help" }).click();
    await page.getByRole("menuitem", { name: "3D Navigation Tutorial" }).click();
    await button("Start Tutorial").press("Enter");
    await button("Next Tutorial Step").and(page.locator(":focus")).waitFor();
    await assertAccessible(page);
    // Turning the model by a drag is what brings up the tutorial's next hint.
    await drag(500, 600, 300);
    await page.getByText("You can also use the arrow keys").waitFor();
    await page.keyboard.press("Escape");
    await button("Next Chapter").waitFor();
  });

  test("say when there is no sound, and offer a way on", async () => {
    site.expectErrors(/status of 503/);
    await openHeart({ script: NO_SOUND });
    await button("play from beginning").click();
    await page.getByText("The browser has blocked the sound.").first().waitFor();
    await button("mute audio").and(page.locator("[aria-pressed=false]")).waitFor();

    // Set up after the first chapter has loaded, so that the failure meets the narration of the
    // second.
    await page.route("**/ws/polly/**", (route) => route.fulfill({ status: 503 }));
    await page.getByRole("button", { name: "2. Four Chambers" }).click();
    await page.getByText("The narration could not be loaded.").waitFor();
    // The route has to go before the retry, which would otherwise get the same 503 again.
    await page.unroute("**/ws/polly/**");
    await button("Try again").click();
    await button("play from beginning").waitFor();
  });

  test("place the model in the room", async () => {
    await openHeart({ width: 360, height: 640, query: "&xr=true", script: ROOM });
    const warnings: string[] = [];
    // Listens from before AR starts until the final check after leaving it, so warnings about
    // anchors count in both directions.
    page.on("console", (message) => /anchor/i.test(message.text()) && warnings.push(message.text()));
    await page.getByText("View in AR").click();
    await page.getByText("Tap the white circle").click();
    await button("Place 3D model in AR space").waitFor();
    // `count` doesn't wait. It can be trusted here because the line above has waited for AR mode
    // to stand.
    assert.equal(await button("Anatomy Search").count(), 0);
    await page.getByText("Exit AR").click();
    await page.getByText("View in AR").waitFor();
    assert.deepEqual(warnings, []);
  });
});
