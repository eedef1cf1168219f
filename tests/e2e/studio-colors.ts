// Reads colours from the studio's 3D view and from the images that it makes.
import type { Page } from "playwright-core";
import { until } from "./pages.ts";

/** Conditions on a pixel's red, green, blue and alpha. */
export const BLUE = "b > r + 60 && b > g + 50";
export const GREEN = "g > r + 50 && g > b + 10";
export const RED = "r > g + 50 && r > b + 50";
export const DARK = "a > 200 && r + g + b < 200";

/** The image's size, and how many of its pixels meet the condition; `x` and `y` run from 0 to 1. */
export function measure(
  page: Page,
  image: Buffer,
  condition: string,
): Promise<{ width: number; height: number; count: number }> {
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
export const expectColor = (page: Page, condition: string, shows: boolean) =>
  until(`${condition} ${shows ? "shows" : "is gone"}`, async () => {
    const view = await page.screenshot({ clip: (await page.locator("#container").boundingBox())! });
    return (await measure(page, view, `x > 0.2 && x < 0.85 && ${condition}`)).count > 500 === shows;
  });
