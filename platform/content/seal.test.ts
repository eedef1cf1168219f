/*
 * Checks, in a temporary folder with one made file, that a seal survives files which people add or
 * remove, and fails for another version or after damage.
 */
import assert from "node:assert/strict";
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { test } from "node:test";
import { breakSeal, isSealed, seal } from "./seal.ts";

test("content counts as whole until one of its files is gone or cut, whatever people add", () => {
  const folder = mkdtempSync(join(tmpdir(), "seal-"));
  const file = join(folder, "modules", "heart.json");
  const make = () => {
    mkdirSync(join(folder, "modules"), { recursive: true });
    writeFileSync(file, "{}");
    seal(folder, "1", Date.now());
  };
  make();
  // Making twice covers sealing a folder that already has a seal.
  make();
  writeFileSync(join(folder, "modules", "own.json"), "{}");
  assert.ok(isSealed(folder, "1"));
  rmSync(join(folder, "modules", "own.json"));
  assert.ok(isSealed(folder, "1"));
  assert.ok(!isSealed(folder, "2"));

  // The cut file is one byte shorter, which the size check notices; the cut seal no longer parses.
  const damages = [
    () => rmSync(file),
    () => writeFileSync(file, "{"),
    () => writeFileSync(join(folder, "version.json"), "{"),
    () => breakSeal(folder),
  ];
  for (const damage of damages) {
    // Restores whole content, so each damage is tested alone.
    make();
    damage();
    assert.ok(!isSealed(folder, "1"), String(damage));
  }
  rmSync(folder, { recursive: true });
});
