/*
 * Exercises the partner edition on three modules: a long editing session over timeline, camera,
 * effects and settings, checked first in the request it sends and then after a reload; a save that
 * competes with another writer; and a round of copying and merging. The tests share a site and
 * each replaces `page`. Within a test the steps build on each other, because panels, the timeline
 * drawer and the selected chapter stay as the previous step left them, and a toggle pressed once
 * more would do the opposite.
 */
import assert from "node:assert/strict";
import { after, before, describe, test } from "node:test";
import type { Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { button, chapterReady, control, enter, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";
import { GREEN, RED, expectColor } from "./studio-colors.ts";
import {
  card,
  chooseFromChapterMenu,
  chooseFromFileMenu,
  clickModel,
  countShown,
  dialog,
  duplicateChapter,
  expectChapters,
  expectSelected,
  expectShown,
  expectValue,
  hasUnsavedChanges,
  message,
  number,
  openStudio,
  openedId,
  pickFromMenu,
  selectChapter,
  togglePanel,
  tools,
} from "./studio-page.ts";
import { addBlock, assertWritten, content, textbox, upload, writeText } from "./studio-writing.ts";

const STAGED = "production/maleAdult/staged_heartbeat";
const FEMUR = "production/maleAdult/femur";

describe("the studio's partner edition", () => {
  let site: TestSite;
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  /** Panes drag, snap and fold, and the canvas takes a size; looking around changes nothing. */
  async function arrangePanes(): Promise<void> {
    const expectSize = (pane: string, side: "width" | "height", size: number) =>
      until(`${pane} measures ${size}`, async () => (await page.getByTestId(pane).boundingBox())?.[side] === size);
    const gutter = (name: string) => page.getByRole("separator", { name: `Resize ${name}` });
    // Grabs the separator 100 pixels below its top and moves sideways by `distance`, where a
    // negative value goes left. Two steps give the page a move event on the way.
    async function drag(name: string, distance: number): Promise<void> {
      const { x, y } = (await gutter(name).boundingBox())!;
      await page.mouse.move(x, y + 100);
      await page.mouse.down();
      await page.mouse.move(x + distance, y + 100, { steps: 2 });
      await page.mouse.up();
    }

    // Pushing the column 80 pixels to the right folds it to a strip of 8. From there 50 pixels
    // back would make 58, yet it snaps to 280, so it opens to a full width at once.
    await drag("right column", 80);
    await expectSize("rightColumn", "width", 8);
    await drag("right column", -50);
    await expectSize("rightColumn", "width", 280);
    await drag("left column", 40);
    await expectSize("leftColumn", "width", 400);
    await page.keyboard.press("Control+,");
    await expectSize("leftColumn", "width", 0);
    // Reopening goes to 360, not to the 400 it was dragged to before it folded.
    await gutter("left column").press("ArrowRight");
    await expectSize("leftColumn", "width", 360);
    await gutter("right column").press("Enter");
    await page.keyboard.press("Control+.");
    await expectSize("drawer", "height", 380);
    await gutter("timeline").press("Enter");
    await expectSize("drawer", "height", 48);

    await button(page, "Canvas Size").click();
    await button(page, "Tablet: 768 x 1024").click();
    const area = (await page.getByTestId("viewport").boundingBox())!;
    // The tablet canvas is 1024 high and is scaled to the height of its area: an area of 512
    // pixels would read as 50%.
    await page.getByText(`Displayed at ${Math.round((100 * area.height) / 1024)}%`).waitFor();
    await until("the canvas fits its area whole", async () => {
      const canvas = (await page.locator("#container").boundingBox())!;
      return Math.abs(canvas.y - area.y) < 1 && Math.abs(canvas.height - area.height) < 1;
    });
    await page.getByRole("button", { name: /^Viewport/ }).click();

    const panels = ["Paint", "Labels", "Background Color", "Transitions", "Properties", "Post Processing"];
    for (const name of panels) await togglePanel(page, name);
    // The full stop goes one chapter forward and the comma one back: 1, 2, 1, 0. The walk ends on
    // the first chapter, where the edits that follow begin.
    for (const [key, chapter] of [
      [".", 1],
      [".", 2],
      [",", 1],
      [",", 0],
    ] as const) {
      await page.keyboard.press(key);
      await expectSelected(page, chapter);
    }
    await assertAccessible(page);
    assert.equal(await hasUnsavedChanges(page), false);
    for (const name of [...panels, "Canvas Size"]) await togglePanel(page, name);
  }

  test("a partner edits clips, camera, effects, cuts, transitions and settings, and saves them as a module", async () => {
    page = await openStudio(site, "admin", STAGED, { edition: "Vond", height: 760 });
    await arrangePanes();
    const timeline = page.locator("app-timeline-editor");
    const clip = (name: string) => timeline.locator("app-timeline-map button", { hasText: name });
    const time = timeline.getByLabel("Current time");
    await togglePanel(page, "Paint");
    await pickFromMenu(page, button(tools(page), "Paint options"), "Update to new color appearance");
    await button(dialog(page), "Update").click();
    await togglePanel(page, "Paint");

    await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");
    await clip("Again")
      .and(page.locator("[data-overlapping]"))
      .click({ position: { x: 200, y: 10 } });
    // A value starting with `+=` is added to what stands in the field: 45 plus 15 gives 60f, which
    // also ends the overlap.
    await enter(control(dialog(page), "Chapter In"), "+=15");
    await expectValue(control(dialog(page), "Chapter In"), "60f");
    await timeline.locator("[data-overlapping]").first().waitFor({ state: "detached" });
    await assertAccessible(page);
    await pickFromMenu(page, button(dialog(page), "Clip options"), "Duplicate");
    await timeline.getByText("/ 180f").waitFor();
    await control(dialog(page), "Clip Name").fill("Encore");
    // A duplicate adds 60 frames, so the total goes from 180 to 240 and, once the second copy is
    // deleted, back to 180. The name `Encore` was typed before this second copy, so it stays on
    // the first.
    await pickFromMenu(page, button(dialog(page), "Clip options"), "Duplicate");
    await timeline.getByText("/ 240f").waitFor();
    await page.keyboard.press("Delete");
    await timeline.getByText("/ 180f").waitFor();

    // At this scale 10 pixels of ruler make a frame, so x = 110 lands on 11f.
    await page.getByTestId("timelineRuler").click({ position: { x: 110, y: 4 } });
    await expectValue(time, "11f");
    await clickModel(page, [0, -100], ["Shift"]);
    // `l` moves 30 frames on and `j` 30 back: 11, 41, 11.
    await page.keyboard.press("l");
    await expectValue(time, "41f");
    await page.keyboard.press("j");
    await expectValue(time, "11f");
    await clickModel(page, [0, -100], ["Shift"]);
    await page.getByTestId("timelineHead").hover();
    await page.mouse.down();
    // Drags far past the window's right edge. The time must stop at the total of 180f, and the
    // tracks scroll while the button is held, so it is released only after the scroll.
    await page.mouse.move(100_000, 500);
    await expectValue(time, "180f");
    await until(
      "the tracks scroll",
      async () => (await page.getByTestId("timelineTracks").evaluate((tracks) => tracks.scrollLeft)) > 100,
    );
    await page.mouse.up();
    await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");

    await togglePanel(page, "Properties");
    // 55 is the default here, so the saved first chapter must lack the property rather than hold
    // 55.
    await number(tools(page), "Field of View").fill("55");
    // The panel stays open across the change of chapter, so the zoom limit goes to the second
    // chapter, not to the first.
    await selectChapter(page, 1);
    await number(tools(page), "Zoom Out Limit").fill("120");
    await togglePanel(page, "Properties");

    await togglePanel(page, "Clipping Planes");
    const cuts = page.locator("app-edit-clipping-planes");
    await cuts.getByLabel("Enabled").check();
    // A locator is looked up on each use, so `progress` still works after the panel has closed,
    // the page has reloaded and the panel is open again.
    const progress = number(cuts.getByRole("group", { name: "Left" }), "Progress");
    // Two values are typed, and one undo must go back to 0, not to 0.2, so both count as a single
    // step. At 1 the cut takes the red out of the picture, and the undo brings it back.
    await progress.fill("0.2");
    await enter(progress, "1");
    await expectColor(page, RED, false);
    await page.getByTestId("undo-btn").click();
    await expectValue(progress, "0");
    await expectColor(page, RED, true);
    await enter(progress, "0.25");
    await togglePanel(page, "Clipping Planes");

    await togglePanel(page, "Post Processing");
    const effects = page.locator("app-edit-post-processing");
    await effects.getByRole("checkbox").check();
    await effects.getByRole("tab", { name: "Fog" }).click();
    await effects.getByRole("tabpanel", { name: "Fog" }).getByRole("checkbox").check();
    await effects.getByRole("combobox", { name: "Color" }).fill("#00ff00");
    await expectColor(page, GREEN, true);
    await togglePanel(page, "Post Processing");
    await togglePanel(page, "Transparency Mode");
    const mode = tools(page).getByRole("combobox", { name: "Transparency Mode" });
    // The renderer lacks the first.
    for (const value of ["alphaToCoverage", "addAlpha"]) await mode.selectOption(value);
    await togglePanel(page, "Transitions");
    // These two clicks supply the duration of 2 and the camera that the request's
    // `transitions.pre` must contain.
    await button(tools(page), "2s").click();
    await button(tools(page), "Capture").click();

    await selectChapter(page, 2);
    // The fog was set on the second chapter, so the third must not show it; going back later must
    // bring it back.
    await expectColor(page, GREEN, false);
    await writeText(page);
    const strip = await addBlock(page, "EKG");
    await upload(strip, "image/png");
    await strip.locator("img").waitFor();
    await textbox(strip, "Caption").fill("Sinus rhythm");
    await assertAccessible(page);
    await chooseFromChapterMenu(page, 2, "Edit Settings");
    await dialog(page).getByLabel("Alt Text").fill("A heart");
    await dialog(page).getByLabel("Jump to this Chapter").check();
    await assertAccessible(page);
    await page.keyboard.press("Escape");
    await selectChapter(page, 1);
    await expectColor(page, GREEN, true);

    await page.getByTestId("storyTitle").click();
    await dialog(page).getByLabel("Medically Reviewed").check();
    await button(dialog(page), "Add Reference").click();
    await dialog(page).getByRole("tab", { name: "Content Tags" }).click();
    await dialog(page).getByLabel("Pediatrics").check();
    await dialog(page).getByRole("tab", { name: "Asset Libraries" }).click();
    await enter(control(dialog(page), "Load an Asset Library"), "body/studio");
    await dialog(page).getByRole("listitem").getByText("body/studio").waitFor();
    await dialog(page).getByRole("tab", { name: "Tour Settings" }).click();
    const reference = dialog(page).locator("[contenteditable]").last();
    // Waits for the tab's panel: a hidden field takes no focus, and the typing would go to the tab's button.
    await reference.click();
    await reference.pressSequentially("An atlas");
    await button(dialog(page), "Close").click();

    await page.getByTestId("saveButton").click();
    await textbox(dialog(page), "Name").fill("restaged");
    // The module keeps its production category, for which saving needs this box ticked.
    await dialog(page).getByLabel("I intend to save to Production").check();
    // Waits from before the click, so the response can't arrive unnoticed. Its request then gives
    // the body that was sent.
    const saved = page.waitForResponse((response) => response.request().method() === "PUT");
    await button(dialog(page), "Save Module").click();
    const request = (await saved).request();
    const {
      chapters: [first, second, third],
      tags,
      sourceInfo,
    } = request.postDataJSON();
    assert.equal(first.properties["camera.optics.fov"], undefined, "the default replaces the stored value");
    assert.deepEqual(second.properties["camera.zoomLimits"], { max: 120, min: 0.01 });
    // This list holds the blur and the antialiasing but not the fog, which is checked through the
    // picture after the reload.
    assert.deepEqual(second.customData.postprocess, [{ effect: "blur", blur: 0.1 }, { effect: "fxaa" }]);
    assert.deepEqual(
      [second.transparencyMode, second.transitions.pre.duration, !!second.transitions.pre.camera],
      ["addAlpha", 2, true],
    );
    assert.deepEqual([third.altText, third.ui.config.audio], ["A heart", undefined], "the recording still plays");
    assert.deepEqual(
      [tags.includes("Pediatrics"), sourceInfo.reviewed.enabled, sourceInfo.references.at(-1).label],
      [true, true, "An atlas"],
    );

    // The response can arrive before the page has handled it, so both the flag and the address are
    // polled.
    await until("nothing is unsaved", async () => !(await hasUnsavedChanges(page)));
    await until("the address names the copy", () => openedId(page).endsWith("/restaged"));
    // After the reload the editor starts from the stored module, so the checks that follow prove
    // the round trip and not the editor's memory.
    await page.reload();
    await chapterReady(page);
    await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");
    await clip("Encore").waitFor();
    await selectChapter(page, 1);
    await expectColor(page, GREEN, true);
    await togglePanel(page, "Clipping Planes");
    await expectValue(progress, "0.25");
    await selectChapter(page, 2);
    await assertWritten(content(page));
    await content(page).getByText("Sinus rhythm").waitFor();
  });

  test("a trimmed module keeps its undo steps, and a save asks before it replaces another tab's", async () => {
    page = await openStudio(site, "admin", "production/maleAdult/skull_lateral", { edition: "Vond" });
    await until("objects are counted", async () => (await countShown(page)) > 1);
    const all = await countShown(page);
    await clickModel(page, [0, -90]);
    await page.keyboard.press("Delete");
    await expectShown(page, all - 1);
    await page.getByTestId("saveButton").click();
    // Ticking this leaves hidden objects out of the stored module; the editor keeps them, which
    // the undo after the save depends on.
    await dialog(page).getByLabel("Hidden Objects").check();
    await dialog(page).getByLabel("Primary Category").and(page.locator("select")).selectOption("demos");
    await textbox(dialog(page), "Name").fill("trimmed");
    const saveModule = button(dialog(page), "Save Module");
    await saveModule.click();
    await message(page, "successfully saved");
    const read = async () => (await page.request.get(`${site.address}/content/modules/demos/trimmed.json`)).json();
    const stored = await read();
    assert.doesNotMatch(JSON.stringify(stored.sceneGraph), /left_parietal/);
    await page.getByTestId("undo-btn").click();
    await expectShown(page, all);

    // Plays a second tab: the module is written with a new revision, while `x-version` names the
    // revision being replaced. The open editor still holds the old one, so its next save has to
    // ask.
    const data = { ...stored, displayName: "Saved elsewhere", revision: "another" };
    const headers = { "x-version": stored.revision };
    await page.request.put(`${site.address}/cdb/content/modules/demos/trimmed.json`, { data, headers });
    await page.getByTestId("saveButton").click();
    // Cancel must leave the other tab's version in place and the save dialog open, so that the
    // same button can be pressed again; Replace then overwrites it. The read before each answer
    // shows that asking alone writes nothing.
    for (const answer of ["Cancel", "Replace"]) {
      await saveModule.click();
      await dialog(page).getByText("This model has changed").waitFor();
      assert.equal((await read()).displayName, "Saved elsewhere");
      // The question lies over the save dialog, so two dialogs are open and the last is the
      // question.
      await button(dialog(page).last(), answer).click();
    }
    await page.locator("app-save-module-dialog").waitFor({ state: "detached" });
    // The undo had brought the bone back before this save, so the replaced module must contain it
    // again.
    assert.match(JSON.stringify((await read()).sceneGraph), /left_parietal/);
  });

  test("the partner edition saves modules, copies their states, and merges with and without a conflict", async () => {
    page = await openStudio(site, "admin", FEMUR, { edition: "Vond" });
    const stored = await (await page.request.get(`${site.address}/content/modules/${FEMUR}.json`)).json();
    await page.request.put(`${site.address}/cdb/content/modules/exports/bridge.json`, { data: stored });
    // The sample names no thumbnails: they are found by the id of the module that it is stored as.
    await page.route("**/thumbs/modules/exports/bridge/**", (route) =>
      route.continue({ url: route.request().url().replace("exports/bridge", FEMUR) }),
    );
    const saveButton = () => button(dialog(page), "Save Module");
    async function nameModule(name: string): Promise<void> {
      await dialog(page).getByLabel("Primary Category").and(page.locator("select")).selectOption("demos");
      await dialog(page).getByRole("textbox", { name: "Name" }).fill(name);
    }

    await duplicateChapter(page);
    await chooseFromFileMenu(page, "Merge Module");
    await button(dialog(page), "Continue").click();
    await dialog(page).getByText("(File exists)").waitFor();
    assert.equal(await saveButton().isDisabled(), true, "production needs a confirmation");
    await nameModule("two bones");
    await dialog(page).getByText("Use only letters, digits and underscores.").waitFor();
    await nameModule("two_bones");
    await assertAccessible(page);
    await saveButton().click();
    await card(page, /bridge|Femur/).click();
    // Taking the incoming side discards the duplicated chapter, which is why a single chapter is
    // left.
    await dialog(page).getByLabel("exports/bridge (incoming)").check();
    await button(dialog(page), "Resolve and Merge").click();
    await message(page, "demos/two_bones was successfully merged with exports/bridge");
    await expectChapters(page, 1);
    assert.equal(openedId(page), "demos/two_bones");
    assert.equal(await hasUnsavedChanges(page), true);

    site.expectErrors(/cdb\/copy/);
    // One failure is enough: the route drops out after answering "broken", and the copy for "own"
    // reaches the server.
    await page.route("**/cdb/copy/**", (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
    async function saveWithStates(name: string): Promise<void> {
      await page.getByTestId("saveButton").click();
      await dialog(page).getByLabel("Duplicate Content States").check();
      await dialog(page).getByText("This name is taken.").first().waitFor();
      await nameModule(name);
      await dialog(page).getByRole("textbox", { name: "Prefix" }).fill(name);
      await button(dialog(page), "Prepend").click();
      await saveButton().click();
    }
    await saveWithStates("broken");
    await page.getByText("could not be duplicated").waitFor();
    await page.locator("app-save-module-dialog").waitFor({ state: "detached" });
    await button(dialog(page), "Close").click();
    await until("the address names the working module", () => openedId(page) === "demos/two_bones");
    assert.equal(await hasUnsavedChanges(page), true);

    // Replaces the page's timers before the save starts the reload countdown, so the countdown
    // runs on a clock that can be pushed forward.
    await page.clock.install();
    await saveWithStates("own");
    await page.getByText("Duplicating states on the server.").waitFor();
    await until("the address names the copy", () => openedId(page) === "demos/own");
    const reloaded = page.waitForEvent("load");
    // Each round advances one second, and the loop ends when the countdown has left the page; 90
    // rounds bound it if that never happens.
    for (let second = 0; second < 90 && (await page.locator("app-edit-reload-countdown").count()); second++) {
      // The last step may end with the page.
      await page.clock.fastForward(1000).catch(() => undefined);
    }
    await reloaded;
    await chapterReady(page);
    const copy = await (await page.request.get(`${site.address}/content/modules/demos/own.json`)).json();
    assert.match(JSON.stringify(copy.sceneGraph), /"own_/);

    // Makes the partner equal to the open copy, so the merge goes through without asking which
    // side to keep.
    await page.request.put(`${site.address}/cdb/content/modules/exports/bridge.json`, { data: copy });
    await chooseFromFileMenu(page, "Merge Module");
    await card(page, /bridge|Femur/).click();
    await message(page, "demos/own was successfully merged with exports/bridge");
  });
});
