// What the library's browser tests do with its pages.
import assert from "node:assert/strict";
import type { Locator, Page } from "playwright-core";
import { until } from "./pages.ts";

export const SEARCH = "**/search/ai?*";

export const cards = (scope: Page | Locator): Locator => scope.getByTestId("galleryCard");
export const card = (page: Page, title: string): Locator => cards(page).and(page.getByLabel(title, { exact: true }));
export const heading = (page: Page, name: string): Locator => page.getByRole("heading", { name, exact: true });
export const menuItem = (page: Page, name: string): Locator => page.getByRole("menuitem", { name, exact: true });
export const titles = (page: Page): Promise<string[]> => page.getByTestId("galleryCardLabel").allTextContents();
export const queryOf = (page: Page) => Object.fromEntries(new URL(page.url()).searchParams);

/** Waits until the URL has exactly these parameters and their search has ended. */
export async function searched(page: Page, params: Record<string, string>): Promise<void> {
  await until(`the URL has ${JSON.stringify(params)}`, () => JSON.stringify(queryOf(page)) === JSON.stringify(params));
  // The former count is gone only once the page has been drawn again.
  await page.evaluate("new Promise((done) => requestAnimationFrame(() => setTimeout(done)))");
  await page
    .getByTestId("galleryResultCount")
    .filter({ hasText: /result/ })
    .waitFor();
}

/** A record of the search service. */
export const record = (index: number, more: object = {}) => ({
  id: `made/up/${index}`,
  type: "module",
  title: `Model ${index}`,
  tags: [],
  ...more,
});

export async function assertFitsWindow(page: Page): Promise<void> {
  assert.equal(
    await page.evaluate("document.documentElement.scrollWidth - innerWidth > 0"),
    false,
    "The page scrolls sideways",
  );
}
