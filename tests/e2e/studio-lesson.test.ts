/*
 * Takes one lesson from making to learning: a creator cuts the human body down to two chapters,
 * paints a lobe, hides an organ, imports a skull, writes content and a quiz, then previews, saves
 * and reloads, and the result is checked in the studio and in the viewer. The functions share
 * `site` and `page` and run as steps of a single test, relying on the chapter and selection that
 * earlier steps left behind. The chapter indexes at the top describe the list in its final order.
 * The number of objects left after hiding is returned, for comparison after the reload.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { BODY_ID, button, chapterReady, enter, inDocuments, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";
import { BLUE, GREEN, RED, expectColor } from "./studio-colors.ts";
import {
  card,
  chapters,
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
  openedId,
  pickFromMenu,
  selectChapter,
  togglePanel,
  tools,
} from "./studio-page.ts";
import { addMedia, assertWritten, clickBone, content, placeLabels, writeQuiz, writeText } from "./studio-writing.ts";

const TITLE = "Breath, food and bone";
/** The lesson's chapters. */
const [LUNG, GUT, GUT_AGAIN, SKULL] = [0, 1, 2, 3];
/** Points on organs, as pixels from the middle of the 3D view. */
const ON_LUNG: [number, number] = [80, 60];
/**
 * Both points depend on the window size that `openBody` asks for and on the chapter's camera; a
 * negative y lies above the middle.
 */
const ON_LIVER: [number, number] = [-30, -130];

let site: TestSite;
let page: Page;
before(async () => {
  site = await startSite();
});
after(() => site.close());

async function openBody(): Promise<void> {
  page = await site.openAs("creator", "/studio", { width: 1280, height: 720, reducedMotion: true });
  await page.getByTestId("personalFeatureRow").getByText("Skull Check, Week 3").waitFor();
  assert.equal(await page.getByTestId("learnMoreLink").count(), 0, "a link without an address is left out");
  await assertAccessible(page);
  await page.getByTestId("openModelButton").click();
  await card(page, /Skull Check/).waitFor();
  await button(dialog(page), "Close").click();

  await page.getByTestId("customizeModelButton").click();
  await card(page, /^Human Body/).click();
  await page.getByRole("button", { name: /Respiratory System$/ }).click();
  await chapterReady(page);
  assert.equal(openedId(page), BODY_ID);
  await assertAccessible(page);
  // An undo straight after opening must find nothing to take back; if loading had left an edit
  // behind, the page would now count as changed.
  await page.keyboard.press("Control+z");
  assert.equal(await hasUnsavedChanges(page), false);
}

/**
 * Deletes the chapters whose title doesn't match. The titles are read once and walked from the
 * end, because deleting an item shifts those after it: with five chapters of which 1 and 3 stay,
 * it deletes 4, 2 and 0, and the indexes still to come remain valid.
 */
async function keepChapters(names: RegExp): Promise<void> {
  const titles = await chapters(page).allTextContents();
  for (const [index, title] of [...titles.entries()].reverse()) {
    if (names.test(title)) continue;
    const count = await chapters(page).count();
    await chooseFromChapterMenu(page, index, "Delete chapter");
    await button(dialog(page), "Delete").click();
    await expectChapters(page, count - 1);
  }
}

/** Returns how many objects still show. */
async function hideLiver(): Promise<number> {
  // An empty count parses to NaN, and NaN > 1 is false, so this keeps polling until a real number
  // stands there.
  await until("the chapter's objects are counted", async () => (await countShown(page)) > 1);
  const all = await countShown(page);
  // 2 is also the key of the Hide tool, as the press further down shows. Typed in the search field
  // it must stay text and leave the tool off.
  await page.getByPlaceholder("Search for a structure").pressSequentially("2");
  const hideTool = button(page.getByTestId("viewport"), "Hide");
  assert.equal(await hideTool.getAttribute("aria-pressed"), "false", "typing chooses no tool");
  await page.getByPlaceholder("Search for a structure").clear();
  await page.getByRole("tab", { name: "Anatomy" }).click();
  await page.keyboard.press("2");
  await clickModel(page, ON_LIVER);
  await expectShown(page, all - 1);
  return all - 1;
}

/** Leaves a lobe of the lung alone in the middle of the view, and no undo step. */
async function isolateLobe(): Promise<void> {
  await clickModel(page, ON_LUNG, ["Shift"]);
  await page.getByRole("tab", { name: "Anatomy" }).click();
  await page.locator("app-checked-nodes", { hasText: "1" }).waitFor();
  const all = await countShown(page);
  await page.keyboard.press("Shift+I");
  await expectShown(page, 1);
  await page.getByTestId("undo-btn").click();
  await expectShown(page, all);
  await page.keyboard.press("Control+y");
  await expectShown(page, 1);
  await chooseFromChapterMenu(page, LUNG, "Capture starting position and thumbnail");
  // The copy has no undo steps, by which those of painting are counted.
  await duplicateChapter(page);
  // The duplicate brings the list to three, and deleting the original at index 0 moves the copy
  // into its place, so `LUNG` still names the lung's chapter.
  await chooseFromChapterMenu(page, LUNG, "Delete chapter");
  await button(dialog(page), "Delete").click();
  await expectChapters(page, 2);
  await selectChapter(page, LUNG);
}

/**
 * Paints the lobe in several ways and checks what an undo takes back. The clicks on the view carry
 * no position and so land in its middle, where the isolated lobe lies.
 */
async function paintLobe(): Promise<void> {
  const view = page.locator("#container");
  const tint = tools(page).locator("app-color-modifier-input input");
  const undo = page.getByTestId("undo-btn");
  await page.keyboard.press("3");
  await view.click();
  await expectColor(page, BLUE, true);
  await undo.click();
  await expectColor(page, BLUE, false);

  await view.click({ modifiers: ["Shift"] });
  await tools(page)
    .getByRole("button", { name: /^Opacity/ })
    .click();
  const opacity = tools(page).getByRole("slider", { name: "Opacity" });
  // Focusing and leaving the slider changes no value and must add no undo step. If it did, undo
  // would still be enabled after the single undo further down.
  await opacity.focus();
  await opacity.blur();
  // The mouse is held by hand because `click` would release it at once, and the preview has to be
  // inspected while the button is down.
  await opacity.hover();
  await page.mouse.down();
  await opacity.hover({ position: { x: 130, y: 4 } });
  await expectColor(page, BLUE, true);
  await tools(page).getByText("Modifying 1 structure.").waitFor();
  assert.equal(await undo.isDisabled(), true, "a drag only previews");
  await page.mouse.up();
  await undo.click();
  await expectColor(page, BLUE, false);
  await until("its release was one step", () => undo.isDisabled());

  // The field caps its value: 250 becomes 100.
  await enter(number(tools(page), "Opacity"), "250");
  await expectValue(number(tools(page), "Opacity"), "100");
  await button(tools(page), "#61D7A6").click();
  await expectColor(page, GREEN, true);
  // The selection and the tint are put back first; with white in the field, the #61d7a6 read later
  // has to come from the sample.
  await button(tools(page), "Clear selection").click();
  await button(tools(page), "Reset").click();
  await expectValue(tint, "#ffffff");
  await button(tools(page), "Sample paint").click();
  await view.hover();
  await page.locator("app-recipe-display", { hasText: "#61D7A6" }).waitFor();
  await view.click();
  await expectValue(tint, "#61d7a6");
  await button(tools(page), "Reset").click();
  await view.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Sample paint" }).click();
  await expectValue(tint, "#61d7a6");
}

async function keepPalette(): Promise<void> {
  await pickFromMenu(page, button(tools(page), "Add this color to a palette"), "New palette...");
  await enter(dialog(page).getByRole("textbox", { name: "Name" }), "My Bones");
  await message(page, '"My Bones" successfully created.');
  // The wait starts before the click, as a download that begins earlier than its listener would be
  // missed. The promise is awaited again later for the file itself.
  const download = page.waitForEvent("download");
  await pickFromMenu(page, button(tools(page), "Palette options"), "Download palette");
  assert.equal((await download).suggestedFilename(), "my bones.json");
  await pickFromMenu(page, button(tools(page), "Palette options"), "Delete palette");
  await button(dialog(page), "Delete").click();
  await pickFromMenu(page, button(tools(page), "Palette options"), "Import palette");
  // Importing with no file chosen must report an error and leave the dialog open, so that the
  // downloaded file can still be handed over.
  await button(dialog(page), "Import").click();
  await dialog(page).getByText("There was an error importing your palette.").waitFor();
  await dialog(page)
    .locator("[type=file]")
    .setInputFiles(await (await download).path());
  await message(page, '"My Bones" successfully imported.');
}

async function setBackground(): Promise<void> {
  await togglePanel(page, "Background Color");
  await button(tools(page), "#a4c2f4").click();
  await assertAccessible(page);
  await tools(page).getByRole("tab", { name: "Custom" }).click();
  const background = tools(page).locator("app-edit-background-custom input");
  await expectValue(background, "#a4c2f4");
  await background.fill("#cc0000");
}

async function importSkull(): Promise<void> {
  await button(page, "Add Chapter").click();
  await page.getByRole("menuitem", { name: "Import chapter(s)" }).click();
  await enter(dialog(page).locator("app-gallery-search-field input"), "skull side");
  // The imported chapter joins the end of the list as the fourth and becomes the selected one,
  // which the writing steps after it rely on.
  await card(page, /^Skull from the Side/).click();
  await expectChapters(page, 4);
  await expectSelected(page, SKULL);
}

async function changeSettings(): Promise<void> {
  await chooseFromChapterMenu(page, LUNG, "Edit Settings");
  await expectSelected(page, LUNG);
  await dialog(page).getByLabel("Jump to this Chapter").check();
  await button(dialog(page), "Close").click();
  await page.getByTestId("storyTitle").click();
  await dialog(page).getByRole("textbox", { name: "Title" }).fill(TITLE);
  await button(dialog(page), "Add Reference").click();
  await assertAccessible(page);
  await dialog(page).locator("[contenteditable]").last().pressSequentially("An atlas");
  await button(dialog(page), "Close").click();
}

async function previewUnsaved(): Promise<void> {
  await button(page, "Preview").click();
  const preview = dialog(page).frameLocator("iframe");
  await preview.locator("#container[data-chapter-ready=true]").waitFor();
  await preview
    .getByText(/1 (of|\/) 4/)
    .first()
    .waitFor({ state: "attached" });
  await button(page, "Exit Preview").click();
  assert.equal(await hasUnsavedChanges(page), true);
  // Checked after leaving the preview: the keys must be gone by then, while the lesson in the
  // editor is still unsaved.
  assert.deepEqual(await inDocuments(page, "readonly", "getAllKeys()"), [], "nothing is left for the next user");
}

async function saveAndReload(): Promise<void> {
  await page.keyboard.press("Control+s");
  await button(dialog(page), "Save").click();
  await message(page, "saved to your library.");
  // Module ids such as `demos/own` contain a slash, while the id of a saved lesson has none, so
  // the slash's absence marks the switch to the copy.
  await until("the address names the copy", () => !openedId(page).includes("/"));
  assert.equal(await hasUnsavedChanges(page), false);
  await page.reload();
  await chapterReady(page);
  await expectChapters(page, 4);
  await page.getByTestId("storyTitle").getByText(TITLE).waitFor();
}

async function exportFile(command: string, name: string): Promise<string> {
  // `Promise.all` gets the listener first and the menu choice second, so the download can't slip
  // by unseen.
  const [file] = await Promise.all([page.waitForEvent("download"), chooseFromFileMenu(page, command)]);
  assert.equal(file.suggestedFilename(), name);
  return readFileSync(await file.path(), "utf8");
}

/**
 * x and y are fractions of the picture. Green is looked for in a narrow patch at the middle,
 * between 0.48 and 0.52 in x and 0.4 and 0.6 in y, and red in the outermost 5 percent.
 */
async function expectGreenLobeOnRed(): Promise<void> {
  await expectColor(page, `x > 0.48 && x < 0.52 && y > 0.4 && y < 0.6 && ${GREEN}`, true);
  await expectColor(page, `y > 0.95 && ${RED}`, true);
}

async function checkInStudio(shownInGut: number): Promise<void> {
  await expectShown(page, 1);
  await expectGreenLobeOnRed();
  await chooseFromChapterMenu(page, LUNG, "Edit Settings");
  assert.equal(await dialog(page).getByLabel("Jump to this Chapter").isChecked(), true);
  await button(dialog(page), "Close").click();
  await togglePanel(page, "Paint");
  await button(tools(page), "#61D7A6").waitFor();
  assert.deepEqual(
    await tools(page)
      .locator("app-paint-palettes option")
      .allInnerTexts()
      .then((names) => names.map((name) => name.trim())),
    ["Kestrovane", "My Bones", "Recents", "This chapter", "All chapters"],
  );
  await page.getByTestId("storyTitle").click();
  await expectValue(dialog(page).getByRole("textbox", { name: "Title" }), TITLE);
  assert.equal(await hasUnsavedChanges(page), false, "opening the settings changes nothing");
  await button(dialog(page), "Close").click();

  await selectChapter(page, GUT_AGAIN);
  // The duplicate was made after the hiding, so it must show the same reduced count as the chapter
  // it was copied from.
  await expectShown(page, shownInGut);
  await selectChapter(page, SKULL);
  await assertWritten(content(page));
  await page.getByRole("tab", { name: "Quiz" }).click();
  await page.getByText("Well done").waitFor();
  assert.equal(await page.getByRole("img", { name: "Question is invalid" }).count(), 0);
  // The `s` flag lets the dots cross line ends, so the pattern checks the order of the parts over
  // the whole file.
  assert.match(await exportFile("Export Quiz Key", `${TITLE}.md`), /How many bones.*Eight/s);
  assert.match(await exportFile("Export Text", `${TITLE}.txt`), /Respiratory System.*last words.*Holds the ear/s);
}

async function checkInViewer(): Promise<void> {
  // Swapping the path keeps the query, so the viewer opens the same id.
  await page.goto(page.url().replace("/studio/edit", "/view"));
  await chapterReady(page);
  await expectGreenLobeOnRed();
  await selectChapter(page, SKULL);
  const blocks = page.locator("app-content-blocks", { hasText: "last words" });
  await assertWritten(blocks);
  for (const shown of ["img[alt='A teal field']", "figure em", "img[src$='.webp']", "video", "app-audio-player"]) {
    await blocks.locator(shown).waitFor();
  }
  await blocks.getByText(/Lateral view.*Flat bones.*A\s*Temple.*Holds the ear.*B\s*Vault/s).waitFor();
  await page.getByRole("button", { name: /Quiz/ }).first().click();
  await page.getByRole("radio", { name: "Eight" }).check();
  await button(page, "Submit").click();
  await page.getByText("Two of them are paired.").waitFor();
  // Each button stands where the last one stood, and ignores the second click of a double click.
  await button(page, "Onwards").press("Enter");
  await page.getByText("Find the vault.").waitFor();
  await clickBone(page, 0);
  await button(page, "Submit").click();
  await page.getByRole("button", { name: /^Next Question/ }).press("Enter");
  await page.getByText("Name the pins.").waitFor();
  // Option indexes count from 0, so pin 1 takes the second entry of its list and pin 2 the third.
  for (const pin of [1, 2]) {
    await page.getByRole("combobox", { name: `Select Option ${pin}` }).selectOption({ index: pin });
  }
  await button(page, "Submit").click();
  await page.getByRole("button", { name: /^Next Question/ }).press("Enter");
  await page.getByText("Well done").waitFor();
}

test("a creator makes a lesson of four chapters from the body, and a learner sees what was made", async () => {
  await openBody();
  await keepChapters(/Respiratory|Digestive/);
  await expectSelected(page, LUNG);
  await isolateLobe();
  await paintLobe();
  await keepPalette();
  await setBackground();

  await selectChapter(page, GUT);
  const shownInGut = await hideLiver();
  await duplicateChapter(page);
  await expectSelected(page, GUT_AGAIN);

  await importSkull();
  await page.getByRole("tab", { name: "Content" }).click();
  await writeText(page);
  await addMedia(page);
  await placeLabels(page);
  await writeQuiz(page);
  await changeSettings();

  // Previewing comes before saving because it asserts that the changes are still unsaved.
  await previewUnsaved();
  await saveAndReload();
  await checkInStudio(shownInGut);
  await checkInViewer();
});
