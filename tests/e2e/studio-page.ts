// What the studio's browser tests do with the edit page.
import type { Page } from "playwright-core";
import { button, chapterReady } from "./pages.ts";
import type { PageOptions, TestSite } from "./platform.ts";

export async function openStudio(site: TestSite, user: string, id: string, options: PageOptions = {}): Promise<Page> {
  const page = await site.openAs(user, `/studio/edit?id=${id}`, { height: 640, reducedMotion: true, ...options });
  await chapterReady(page);
  return page;
}

export const openedId = (page: Page): string => new URL(page.url()).searchParams.get("id") ?? "";

export const chapters = (page: Page) => page.locator("app-chapter-list-item");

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
