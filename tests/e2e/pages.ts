// What many browser tests do with a page.
import assert from "node:assert/strict";
import type { Frame, Locator, Page } from "playwright-core";

export const BODY_ID = "production/maleAdult/human-body";
export const HEART_ID = "production/maleAdult/heart";

export const button = (scope: Page | Frame | Locator, name: string): Locator =>
  scope.getByRole("button", { name, exact: true });

/** The input itself, not its label. */
export const control = (scope: Page | Locator, label: string): Locator =>
  scope.getByLabel(label).and(scope.locator("input"));

/** Types a text and presses Enter, which a form ignores for as long as its button is drawn as disabled. */
export async function enter(field: Locator, text: string): Promise<void> {
  await field.fill(text);
  await field.and(field.page().locator(":not(form:has([type=submit]:disabled) *)")).waitFor();
  await field.press("Enter");
}

/** Path, query and fragment of the page's URL. */
export const pathOf = (page: Page): string => page.url().replace(new URL(page.url()).origin, "");

/** Waits until the open model's chapter can be used. */
export const chapterReady = (page: Page | Frame | Locator): Promise<void> =>
  page.locator("#container[data-chapter-ready=true]").waitFor();

/** Keeps the time of the latest picture in the page's `lastDraw`, comparable with `performance.now()`. */
export const watchDrawing = (page: Page): Promise<void> =>
  page.evaluate(`{
    const { prototype } = WebGL2RenderingContext;
    const { drawElements } = prototype;
    window.lastDraw = performance.now();
    prototype.drawElements = function (...values) {
      lastDraw = performance.now();
      return drawElements.apply(this, values);
    };
  }`);

/** Asks the browser's database of documents, where the studio keeps what it previews. */
export const inDocuments = (page: Page, mode: string, request: string) =>
  page.evaluate<unknown>(`new Promise((resolve, reject) => {
    const opening = indexedDB.open("XanduDatabase");
    opening.onerror = reject;
    opening.onsuccess = () => {
      const answer = opening.result.transaction("keyValue", "${mode}").objectStore("keyValue").${request};
      answer.onerror = reject;
      answer.onsuccess = () => resolve(answer.result);
    };
  })`);

export async function until(what: string, holds: () => boolean | Promise<boolean>, timeout = 60_000): Promise<void> {
  const end = Date.now() + timeout;
  while (!(await holds())) {
    assert.ok(Date.now() < end, `Waited in vain until ${what}`);
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
}
