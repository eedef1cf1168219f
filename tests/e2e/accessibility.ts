import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import type { Page } from "playwright-core";

const axe = readFileSync(createRequire(import.meta.url).resolve("axe-core/axe.min.js"), "utf8");

/** Fails on whatever the checker calls serious or critical in what the page shows now. */
export async function assertAccessible(page: Page): Promise<void> {
  await page.evaluate(axe);
  const serious = await page.evaluate(`axe.run().then(({ violations }) => violations
    .filter(({ impact }) => ["serious", "critical"].includes(impact))
    .map(({ id, nodes }) => id + ": " + nodes[0].html))`);
  assert.deepEqual(serious, []);
}
