/*
 * Checks how a chapter's dotted overrides merge with the defaults, and that unsafe keys leave
 * `Object.prototype` as it was.
 */
import { expect, it } from "vitest";
import { makeChapterProperties } from "./chapter-properties";

it("writes a story's dotted keys over the defaults, for each chapter its own", () => {
  const changed = makeChapterProperties({
    "camera.optics.fov": 45,
    "camera.zoomLimits": { max: 100 },
    fog: { enabled: true },
  });
  // Only one leaf of `optics` is written; `zoomLimits` is replaced whole and gets its min back
  // afterwards.
  expect(changed.camera).toEqual({ optics: { near: 0.1, far: 5000, fov: 45 }, zoomLimits: { min: 0.01, max: 100 } });
  expect(changed.fog).toEqual({ enabled: true });
  expect(makeChapterProperties().camera.zoomLimits.max).toBe(300);
});

it("never reaches beyond the record", () => {
  makeChapterProperties({ "__proto__.polluted": true, "constructor.prototype.polluted": true });
  expect("polluted" in {}).toBe(false);
});
