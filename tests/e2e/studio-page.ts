// What the studio's browser tests do with the edit page.
import type { Locator, Page } from "playwright-core";
import { button, chapterReady, until } from "./pages.ts";
import type { PageOptions, TestSite } from "./platform.ts";

/**
 * `options` is spread last, so a caller's height or edition wins over the defaults: with `height:
 * 760` the 640 is replaced.
 */
export async function openStudio(site: TestSite, user: string, id: string, options: PageOptions = {}): Promise<Page> {
  const page = await site.openAs(user, `/studio/edit?id=${id}`, { height: 640, reducedMotion: true, ...options });
  await chapterReady(page);
  return page;
}

export const openedId = (page: Page): string => new URL(page.url()).searchParams.get("id") ?? "";

export const chapters = (page: Page) => page.locator("app-chapter-list-item");

/**
 * `count` must be at least 1, because Playwright reads `nth(-1)` as the last item. For 2 it waits
 * for the item at index 1 to show and for index 2 to be absent, so too few and too many both time
 * out.
 */
export async function expectChapters(page: Page, count: number): Promise<void> {
  await chapters(page)
    .nth(count - 1)
    .waitFor();
  await chapters(page).nth(count).waitFor({ state: "detached" });
}

export async function duplicateChapter(page: Page): Promise<void> {
  const count = await chapters(page).count();
  await button(page, "Add Chapter").click();
  await page.getByRole("menuitem", { name: /^Duplicate/ }).click();
  await expectChapters(page, count + 1);
}

export async function chooseFromFileMenu(page: Page, name: string): Promise<void> {
  await button(page, "File menu").click();
  await page.getByRole("menuitem", { name, exact: true }).click();
}

/** Whether closing the tab would make the browser ask. */
export const hasUnsavedChanges = (page: Page): Promise<boolean> =>
  page.evaluate(`!dispatchEvent(new Event("beforeunload", { cancelable: true }))`);

export const message = (page: Page, text: string | RegExp): Promise<void> =>
  page.locator("simple-snack-bar").filter({ hasText: text }).first().waitFor();

export const tools = (page: Page): Locator => page.locator("app-studio-tools");
export const dialog = (page: Page): Locator => page.getByRole("dialog");
export const togglePanel = (page: Page, name: string): Promise<void> => button(tools(page), name).click();
export const number = (scope: Locator, name: string): Locator => scope.getByRole("spinbutton", { name, exact: true });

export const card = (page: Page, name: RegExp): Locator =>
  dialog(page).getByTestId("galleryCard").and(page.getByLabel(name)).first();

/**
 * Polls, since the app may write the field some time after the action; the comparison is exact,
 * including upper and lower case.
 */
export const expectValue = (field: Locator, value: string): Promise<void> =>
  until(`a field shows "${value}"`, async () => (await field.inputValue()) === value);

export async function pickFromMenu(page: Page, trigger: Locator, name: string): Promise<void> {
  await trigger.click();
  await page.getByRole("menuitem", { name, exact: true }).click();
  // A closing menu can still cover the page or be found by the next lookup, so the step ends when
  // it's gone.
  await page.getByRole("menu").waitFor({ state: "detached" });
}

export async function selectChapter(page: Page, index: number): Promise<void> {
  await chapters(page).nth(index).click();
  await expectSelected(page, index);
}

export async function expectSelected(page: Page, index: number): Promise<void> {
  await chapters(page).nth(index).locator("[aria-current=true]").waitFor();
  await chapterReady(page);
  // It takes the clicks on the model for as long as the chapter loads.
  await page.locator(".engine__shield").waitFor({ state: "detached" });
}

export async function chooseFromChapterMenu(page: Page, index: number, name: string): Promise<void> {
  // The menu buttons line up with the chapters, so `index` counts both from 0.
  await page.locator("app-chapter-list [aria-haspopup=menu]").nth(index).press("Enter");
  await page.getByRole("menuitem", { name, exact: true }).click();
}

/**
 * Gives NaN while the panel holds no number. NaN equals nothing and exceeds nothing, so callers
 * that poll keep waiting.
 */
export const countShown = async (page: Page): Promise<number> =>
  parseInt((await page.locator("app-object-count-panel span").first().textContent()) ?? "");

export const expectShown = (page: Page, count: number): Promise<void> =>
  until(`${count} objects show`, async () => (await countShown(page)) === count);

/**
 * Time of the latest click on the model, shared by the pages of this process. At 0 the first click
 * waits for nothing, as the difference is far below zero and `Math.max` lifts it to 0.
 */
let lastClick = 0;

/** Clicks the 3D view, in pixels from its middle. */
export async function clickModel(page: Page, [x, y] = [0, 0], modifiers: "Shift"[] = []): Promise<void> {
  // Two clicks on one spot within 500 ms can be a double click, which moves the camera or opens a label.
  await page.waitForTimeout(Math.max(0, lastClick + 600 - Date.now()));
  // What was just shown or hidden is so for clicks from the next picture on.
  await page.evaluate("new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))");
  const view = page.locator("#container");
  const { width, height } = (await view.boundingBox())!;
  // `position` counts from the top left corner, so the middle is added: in a view of 800 by 600
  // the offset [80, 60] becomes 480, 360.
  await view.click({ position: { x: width / 2 + x, y: height / 2 + y }, modifiers });
  // Stamped after the click has been made, so that the 600 ms are counted from its end.
  lastClick = Date.now();
}
