/*
 * Edits in the studio through three long sessions: painting a skull, downloading images, and
 * restaging a chaptered module as a partner. Each test first assigns the shared `page`, which the
 * helpers read when they are called. What the 3D view shows is judged by its pixels: `measure`
 * counts those that meet a condition, and `expectColor` repeats that on screenshots until the
 * answer fits. Steps within a test build on each other, since values set early are looked for
 * again after undoing, saving or reopening.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, before, describe, test } from "node:test";
import type { Locator, Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { button, chapterReady, control, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";
import { chapters, hasUnsavedChanges, message, openStudio, openedId } from "./studio-page.ts";

const SKULL = "production/maleAdult/skull_lateral";
const STAGED = "production/maleAdult/staged_heartbeat";

/** Conditions on a pixel's red, green, blue and alpha. */
const BLUE = "b > r + 60 && b > g + 50";
/**
 * These conditions are source text that `measure` puts into a script. The swatch #61D7A6 is 97,
 * 215, 166 and meets this one, as 215 is more than 147 and more than 176.
 */
const GREEN = "g > r + 50 && g > b + 10";
const RED = "r > g + 50 && r > b + 50";
/**
 * The alpha counts here, because an empty pixel is 0, 0, 0, 0 and would otherwise pass for a dark
 * one.
 */
const DARK = "a > 200 && r + g + b < 200";

describe("the studio's editors", () => {
  let site: TestSite;
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  // A function, not a constant, because `page` has no value until a test opens the studio, and
  // another one in each test.
  const tools = () => page.locator("app-studio-tools");
  const dialog = () => page.getByRole("dialog");
  // The same button opens and closes a tool, so calls with one name mostly come in pairs. An extra
  // call would close what the next step needs.
  const toggle = (name: string) => button(tools(), name).click();
  const number = (scope: Locator, name: string) => scope.getByRole("spinbutton", { name, exact: true });
  const expectValue = (field: Locator, value: string) =>
    until(`a field shows "${value}"`, async () => (await field.inputValue()) === value);
  const pickFromMenu = async (trigger: Locator, name: string) => {
    await trigger.click();
    await page.getByRole("menuitem", { name, exact: true }).click();
    // Waits until the menu has left the document, so that the next click or menu search doesn't
    // meet the old one.
    await page.getByRole("menu").waitFor({ state: "detached" });
  };
  const enter = async (field: Locator, text: string) => {
    await field.fill(text);
    await field.press("Enter");
  };
  // Counts from 0, so `selectChapter(1)` opens the second chapter. The mark on the list and the
  // chapter's readiness are awaited separately, before anything is read from the view.
  const selectChapter = async (index: number) => {
    await chapters(page).nth(index).click();
    await chapters(page).nth(index).locator("[aria-current=true]").waitFor();
    await chapterReady(page);
  };

  /** The image's size, and how many of its pixels meet the condition; `x` and `y` run from 0 to 1. */
  function measure(image: Buffer, condition: string): Promise<{ width: number; height: number; count: number }> {
    // The image travels inside the script as base64, and the condition becomes part of its `if`,
    // where it can use `r`, `g`, `b`, `a`, `x` and `y`. In an image of 700 by 550, pixel 1050 lies
    // in the second row: `x` is 350 / 700 = 0.5 and `y` is 1050 / 700 / 550, about 0.003.
    return page.evaluate(`(async () => {
      const bytes = Uint8Array.from(atob("${image.toString("base64")}"), (character) => character.charCodeAt(0));
      const bitmap = await createImageBitmap(new Blob([bytes]));
      const { width, height } = bitmap;
      const context = new OffscreenCanvas(width, height).getContext("2d");
      context.drawImage(bitmap, 0, 0);
      const { data } = context.getImageData(0, 0, width, height);
      let count = 0;
      for (let i = 0; i < width * height; i++) {
        const r = data[4 * i], g = data[4 * i + 1], b = data[4 * i + 2], a = data[4 * i + 3];
        const x = (i % width) / width, y = i / width / height;
        if (${condition}) count++;
      }
      return { width, height, count };
    })()`);
  }

  /** Waits until the model shows a colour, or doesn't. The tools at the view's edges don't count. */
  const expectColor = (condition: string, shows: boolean) =>
    until(`${condition} ${shows ? "shows" : "is gone"}`, async () => {
      const view = await page.screenshot({ clip: (await page.locator("#container").boundingBox())! });
      // Reads as (count > 500) === shows, so up to 500 stray pixels still count as gone. The
      // condition is joined with `&&`; one that contains `||` would need its own brackets. Waiting
      // for a colour to go can succeed at once if it never came, so tests mostly see it shown
      // first.
      return (await measure(view, `x > 0.2 && x < 0.85 && ${condition}`)).count > 500 === shows;
    });

  async function pointAtBone(): Promise<{ position: { x: number; y: number } }> {
    const { width, height } = (await page.locator("#container").boundingBox())!;
    // Shares of the view's size, so the point moves with it: in a view of 1000 by 600 it is 550,
    // 162. Returned as click options, which callers spread to add a modifier or a button.
    return { position: { x: width * 0.55, y: height * 0.27 } };
  }

  test("paint, palettes, background and settings are undone, saved and opened again", async () => {
    page = await openStudio(site, "creator", SKULL);
    const view = page.locator("#container");
    const tint = tools().locator("app-color-modifier-input input");
    const undo = page.getByTestId("undo-btn");
    await page.keyboard.press("3");
    await view.click(await pointAtBone());
    await expectColor(BLUE, true);
    await undo.click();
    await expectColor(BLUE, false);

    // With Shift the click selects the bone and doesn't paint it; the tools then speak of one
    // structure.
    await view.click({ ...(await pointAtBone()), modifiers: ["Shift"] });
    await tools()
      .getByRole("button", { name: /^Opacity/ })
      .click();
    const opacity = tools().getByRole("slider", { name: "Opacity" });
    // Merely visiting the slider must not count as a change: the undo button is still disabled
    // further down.
    await opacity.focus();
    await opacity.blur();
    await opacity.hover();
    await page.mouse.down();
    // Hovering elsewhere while the mouse button is down makes this a drag. The view has to follow
    // before the release.
    await opacity.hover({ position: { x: 130, y: 4 } });
    await expectColor(BLUE, true);
    await tools().getByText("Modifying 1 structure.").waitFor();
    assert.equal(await undo.isDisabled(), true, "a drag only previews");
    await page.mouse.up();
    // The click waits until the button is enabled, which the release brings about. One undo then
    // takes back the whole drag, however many values it passed through.
    await undo.click();
    await expectColor(BLUE, false);
    assert.equal(await undo.isDisabled(), true, "its release is one step");

    // Values above the range are cut to its end, so 250 becomes 100.
    await enter(number(tools(), "Opacity"), "250");
    await expectValue(number(tools(), "Opacity"), "100");
    await button(tools(), "#61D7A6").click();
    await expectColor(GREEN, true);
    await button(tools(), "Clear selection").click();
    // White in the field makes sure that the green found next was sampled from the bone and not
    // left over. The selection is cleared first, and the bone keeps its paint.
    await button(tools(), "Reset").click();
    await expectValue(tint, "#ffffff");
    await button(tools(), "Sample paint").click();
    await view.hover(await pointAtBone());
    await page.locator("app-recipe-display", { hasText: "#61D7A6" }).waitFor();
    await view.click(await pointAtBone());
    await expectValue(tint, "#61d7a6");
    // Reset once more, so that the context menu has to bring the colour back by itself.
    await button(tools(), "Reset").click();
    await view.click({ ...(await pointAtBone()), button: "right" });
    await page.getByRole("menuitem", { name: "Sample paint" }).click();
    await expectValue(tint, "#61d7a6");

    await pickFromMenu(button(tools(), "Add this color to a palette"), "New palette...");
    await enter(dialog().getByRole("textbox", { name: "Name" }), "My Bones");
    await message(page, '"My Bones" successfully created.');
    // Listens before the menu is used, as the download may start at once. The promise is kept,
    // because the same file is imported further down.
    const download = page.waitForEvent("download");
    await pickFromMenu(button(tools(), "Palette options"), "Download palette");
    assert.equal((await download).suggestedFilename(), "my bones.json");
    await pickFromMenu(button(tools(), "Palette options"), "Delete palette");
    await button(dialog(), "Delete").click();
    await pickFromMenu(button(tools(), "Palette options"), "Import palette");
    // Importing without a file has to fail with a sentence and leave the dialog open for another
    // try.
    await button(dialog(), "Import").click();
    await dialog().getByText("There was an error importing your palette.").waitFor();
    // The palette was deleted above, so this file is what brings it back: a round trip through
    // download and import.
    await dialog()
      .locator("[type=file]")
      .setInputFiles(await (await download).path());
    await message(page, '"My Bones" successfully imported.');

    await toggle("Background Color");
    await button(tools(), "#a4c2f4").click();
    await assertAccessible(page);
    await tools().getByRole("tab", { name: "Custom" }).click();
    // The custom field starts from the swatch picked before. It is then set to red, which no other
    // step of this test uses, so the reopened copy can be recognised by it.
    const background = tools().locator("app-edit-background-custom input");
    await expectValue(background, "#a4c2f4");
    await background.fill("#cc0000");

    await page.getByTestId("storyTitle").click();
    await dialog().getByRole("textbox", { name: "Title" }).fill("Green parietal");
    await button(dialog(), "Add Reference").click();
    await assertAccessible(page);
    await dialog().locator("[contenteditable]").last().pressSequentially("An atlas");
    await button(dialog(), "Close").click();

    await page.getByTestId("saveButton").click();
    await button(dialog(), "Save").click();
    // The id opened first contains slashes and the copy's doesn't. Reloading before the address
    // changes would open the original again.
    await until("the address names the copy", () => !openedId(page).includes("/"));
    await page.reload();
    await chapterReady(page);
    await expectColor(GREEN, true);
    // The lowest twentieth of the view shows the background and not the skull, so red there means
    // that the background was saved.
    await expectColor(`y > 0.95 && ${RED}`, true);
    await toggle("Paint");
    assert.deepEqual(
      await tools()
        .locator("app-paint-palettes option")
        .allInnerTexts()
        .then((names) => names.map((name) => name.trim())),
      ["Kestrovane", "My Bones", "Recents", "This chapter", "All chapters"],
    );
    await button(tools(), "#61D7A6").waitFor();
    await page.getByTestId("storyTitle").click();
    await expectValue(dialog().getByRole("textbox", { name: "Title" }), "Green parietal");
    assert.equal(await hasUnsavedChanges(page), false, "opening the settings changes nothing");
  });

  test("images have the size asked for, with labels, logo and transparency", async () => {
    page = await openStudio(site, "creator", SKULL);
    const panel = page.locator("app-image-download-panel");
    const label = page.locator("#container").getByText("Parietal bone");
    async function download(name: string): Promise<Buffer> {
      // Both start together, so the download can't slip past before somebody listens.
      const [file] = await Promise.all([page.waitForEvent("download"), page.getByTestId("editDownloadImage").click()]);
      assert.equal(file.suggestedFilename(), name);
      return readFileSync(await file.path());
    }
    await toggle("Background Color");
    await button(tools(), "Transparent").first().click();
    await toggle("Background Color");
    await toggle("Image Download");
    const plain = await download("skull_from_the_side.png");
    // The top twentieth, some 19,250 of 385,000 pixels, has to be fully transparent: a single one
    // with any alpha would make the count 1.
    assert.deepEqual(await measure(plain, "y < 0.05 && a > 0"), { width: 700, height: 550, count: 0 });
    assert.ok((await measure(plain, `x < 0.3 && y > 0.9 && ${DARK}`)).count > 100, "the logo");

    await panel.getByRole("combobox", { name: "Image Size" }).selectOption("snapshot-custom");
    // One pixel too wide is refused by disabling the download. The odd width 1001 afterwards shows
    // that a size is kept exactly and not rounded.
    await number(panel, "Width").fill("5121");
    await panel.locator("[data-test=editDownloadImage]:disabled").waitFor();
    await number(panel, "Width").fill("1001");
    await page.getByText("Image Preview").waitFor();
    await label.waitFor({ state: "hidden" });
    await panel.getByLabel("Hide labels").uncheck();
    await label.waitFor();
    // Near the full sum of 765, so this finds almost pure white. The lower half is left out.
    const WHITE = "a > 200 && r + g + b > 740 && y < 0.5";
    const labeled = await measure(await download("skull_from_the_side.png"), WHITE);
    assert.deepEqual([labeled.width, labeled.height], [1001, 550]);
    // The skull has white spots of its own, so the image without labels serves as the baseline.
    assert.ok(labeled.count > (await measure(plain, WHITE)).count + 2000, "the labels' tags");

    await panel.getByLabel("Inches", { exact: true }).check();
    await number(panel, "Width").fill("4.1");
    await number(panel, "Height").fill("1");
    await panel.getByRole("combobox", { name: "Format" }).selectOption("image/jpeg");
    // Inches become 300 pixels each: 4.1 by 1 gives 1230 by 300. JPEG knows no transparency, and
    // no pixel in the upper left may be darker than 235 in red, so the empty background comes out
    // light and not black.
    assert.deepEqual(await measure(await download("skull_from_the_side.jpeg"), "x < 0.2 && y < 0.5 && r < 235"), {
      width: 1230,
      height: 300,
      count: 0,
    });

    // Without these permissions the page couldn't read the clipboard back below.
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await pickFromMenu(button(panel, "Image options"), "Copy embed");
    await message(page, "Successfully copied image embed code to clipboard.");
    const [, source] =
      /^<a href=.*<img src="([^"]+)"/.exec(await page.evaluate<string>("navigator.clipboard.readText()")) ?? [];
    // No pixel meets "false"; the size is all that is wanted here. The embedded picture is as wide
    // as the one downloaded before.
    assert.equal((await measure(await (await page.request.get(source!)).body(), "false")).width, 1230);

    await panel.getByLabel("Hide labels").check();
    await label.waitFor({ state: "hidden" });
    await toggle("Image Download");
    await page.getByText(/Displayed at/).waitFor({ state: "detached" });
    // Hiding the labels concerns the images. With the panel closed the model shows them again,
    // although the box is still ticked.
    await label.waitFor();
  });

  test("a partner edits clips, camera, effects, cuts, transitions and settings, and saves them as a module", async () => {
    page = await openStudio(site, "admin", STAGED, { edition: "Vond", height: 760 });
    const timeline = page.locator("app-timeline-editor");
    const clip = (name: string) => timeline.locator("app-timeline-map button", { hasText: name });
    const time = timeline.getByLabel("Current time");
    await toggle("Paint");
    await pickFromMenu(button(tools(), "Paint options"), "Update to new color appearance");
    await button(dialog(), "Update").click();
    await toggle("Paint");

    // Enter on the separator switches the timeline's size, and the same key further down switches
    // it back to leave room for the view.
    await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");
    await clip("Again")
      .and(page.locator("[data-overlapping]"))
      .click({ position: { x: 200, y: 10 } });
    // The prefix makes the entry relative: a start at 45 plus 15 gives 60. That also moves the
    // clip clear of the one it overlapped.
    await enter(control(dialog(), "Chapter In"), "+=15");
    await expectValue(control(dialog(), "Chapter In"), "60f");
    await timeline.locator("[data-overlapping]").first().waitFor({ state: "detached" });
    await assertAccessible(page);
    await pickFromMenu(button(dialog(), "Clip options"), "Duplicate");
    // After duplicating, the dialog belongs to the copy, so this names the new clip. The name is
    // looked for once more after the module is reopened.
    await control(dialog(), "Clip Name").fill("Encore");
    await timeline.getByText("/ 180f").waitFor();
    await page.keyboard.press("Escape");

    await page.getByTestId("timelineRuler").click({ position: { x: 110, y: 4 } });
    // At this scale a frame is ten pixels wide, so a click at 110 lands on frame 11.
    await expectValue(time, "11f");
    await page.getByTestId("timelineHead").hover();
    await page.mouse.down();
    // Far beyond the window. The time stops at the last frame, 180, and the tracks have to scroll
    // along while the button is still down, so the release comes after both checks.
    await page.mouse.move(100_000, 500);
    await expectValue(time, "180f");
    await until(
      "the tracks scroll",
      async () => (await page.getByTestId("timelineTracks").evaluate((tracks) => tracks.scrollLeft)) > 100,
    );
    await page.mouse.up();
    await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");

    await toggle("Properties");
    await number(tools(), "Field of View").fill("55");
    await selectChapter(1);
    await number(tools(), "Zoom Out Limits").fill("120");
    await toggle("Properties");

    await toggle("Clipping Planes");
    const cuts = page.locator("app-edit-clipping-planes");
    await cuts.getByLabel("Enabled").check();
    // Locators search anew at each use, so this one still works after the module is opened again
    // at the end.
    const progress = number(cuts.getByRole("group", { name: "Left" }), "Progress");
    await progress.fill("0.2");
    // The 0.2 is typed without Enter and the 1 is confirmed. A single undo leads back to 0, so the
    // two count as one step. At 1 the cut removes enough of the heart for its red to vanish.
    await enter(progress, "1");
    await expectColor(RED, false);
    await page.getByTestId("undo-btn").click();
    await expectValue(progress, "0");
    await expectColor(RED, true);
    // Not undone this time: the end of the test looks for this value in the saved module.
    await enter(progress, "0.25");
    await toggle("Clipping Planes");

    await toggle("Post Processing");
    const effects = page.locator("app-edit-post-processing");
    await effects.getByRole("checkbox").check();
    await effects.getByRole("tab", { name: "Fog" }).click();
    await effects.getByRole("tabpanel", { name: "Fog" }).getByRole("checkbox").check();
    // Pure green fog tints the view, which lets a pixel count tell whether the effect is on.
    await effects.getByRole("combobox", { name: "Color" }).fill("#00ff00");
    await expectColor(GREEN, true);
    await toggle("Post Processing");
    await toggle("Transparency Mode");
    await tools().getByRole("combobox", { name: "Transparency Mode" }).selectOption("addAlpha");
    await toggle("Transitions");
    await button(tools(), "2s").click();
    await button(tools(), "Capture").click();

    await selectChapter(2);
    // The fog belongs to the second chapter. The third must not show it, and going back has to
    // bring it up again.
    await expectColor(GREEN, false);
    await button(page, "Drag to move, click to open menu").nth(2).press("Enter");
    await page.getByRole("menuitem", { name: "Edit Settings" }).click();
    await dialog().getByLabel("Alt Text").fill("A heart");
    await dialog().getByLabel("Jump to this Chapter").check();
    await assertAccessible(page);
    await page.keyboard.press("Escape");
    await selectChapter(1);
    await expectColor(GREEN, true);

    await page.getByTestId("storyTitle").click();
    await dialog().getByLabel("Medically Reviewed").check();
    await button(dialog(), "Add Reference").click();
    await dialog().getByRole("tab", { name: "Content Tags" }).click();
    await dialog().getByLabel("Pediatrics").check();
    await dialog().getByRole("tab", { name: "Asset Libraries" }).click();
    await enter(control(dialog(), "Load an Asset Library"), "body/studio");
    await dialog().getByRole("listitem").getByText("body/studio").waitFor();
    await dialog().getByRole("tab", { name: "Tour Settings" }).click();
    await dialog().locator("[contenteditable]").last().pressSequentially("An atlas");
    await button(dialog(), "Close").click();

    await page.getByTestId("saveButton").click();
    await dialog().getByRole("combobox", { name: "Primary Category" }).selectOption("demos");
    await dialog().getByRole("textbox", { name: "Name" }).fill("restaged");
    // Chapter pictures are found by the module id, and the new one has none.
    site.expectErrors(/thumbs\/modules\/demos/);
    // Listening for the method spares the test from knowing the address under which the module is
    // saved.
    const saved = page.waitForResponse((response) => response.request().method() === "PUT");
    await button(dialog(), "Save Module").click();
    const request = (await saved).request();
    // Reads what the browser sent, so the values below are checked before anything the server may
    // do with them.
    const {
      chapters: [first, second, third],
      tags,
      sourceInfo,
    } = request.postDataJSON();
    assert.equal(first.properties["camera.optics.fov"], undefined, "the default replaces the stored value");
    // The upper limit alone was entered; the lower one is filled in on saving.
    assert.deepEqual(second.properties["camera.zoomLimits"], { max: 120, min: 0.01 });
    // The fog isn't in this list. It is checked by its colour once the module is open again.
    assert.deepEqual(second.customData.postprocess, [{ effect: "blur", blur: 0.1 }, { effect: "fxaa" }]);
    assert.deepEqual(
      [second.transparencyMode, second.transitions.pre.duration, !!second.transitions.pre.camera],
      ["addAlpha", 2, true],
    );
    assert.deepEqual([third.altText, third.ui.config.audio], ["A heart", undefined], "the recording still plays");
    // A new reference goes to the end of the list, so the last entry is the one typed above.
    assert.deepEqual(
      [tags.includes("Pediatrics"), sourceInfo.reviewed.enabled, sourceInfo.references.at(-1).label],
      [true, true, "An atlas"],
    );

    await until("nothing is unsaved", async () => !(await hasUnsavedChanges(page)));
    // The id is the part between `modules/` and `.json` in the address used for saving. Opening it
    // anew shows what was really stored, not what the page still held.
    await page.goto(`${site.address}/studio/edit?id=${/modules\/(.*)\.json/.exec(request.url())![1]}`);
    await chapterReady(page);
    await page.getByRole("separator", { name: "Resize timeline" }).press("Enter");
    await clip("Encore").waitFor();
    await selectChapter(1);
    await expectColor(GREEN, true);
    await toggle("Clipping Planes");
    // Chapter and tool have to be opened first, as the field shows the cut of the selected
    // chapter.
    await expectValue(progress, "0.25");
  });
});
