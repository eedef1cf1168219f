/*
 * Checks unit conversion, size limits and the reading of stored options as plain function calls.
 */
import { expect, it } from "vitest";
import { inchesToPixels, isSnapshotSize, pixelsToInches, readImageDownloadOptions } from "./image-download-options";

// The height is allowed in each row, so the width decides. A width of 17.07 inches is what 5120
// pixels round to, yet it converts back to 5121, which is too wide.
it.each([
  [2.5, 750, true],
  [4.1, 1230, true],
  [1.555, 466.5, true],
  [17.07, 5121, false],
  [0.99, 297, false],
])("%d inches are %d pixels, allowed: %s", (inches, width, isAllowed) => {
  const size = inchesToPixels({ width: inches, height: 9.6 });
  expect(size).toEqual({ width, height: 2880 });
  expect(isSnapshotSize(size)).toBe(isAllowed);
});

// 301 / 300 is 1.0033, which becomes 1.
it("rounds inches to two decimals", () => {
  expect(pixelsToInches({ width: 5120, height: 301 })).toEqual({ width: 17.07, height: 1 });
});

it.each([
  "null",
  '"text"',
  '{"dimensions":null}',
  '{"dimensions":{"width":1e9,"height":400},"imageType":"image/gif","labelScale":"2"}',
])("reads the stored options %s as the defaults", (stored) => {
  expect(readImageDownloadOptions(JSON.parse(stored))).toEqual({
    dimensions: { width: 700, height: 550 },
    imageType: "image/png",
    imageSizeType: "pixels",
    labelScale: 1,
    labelsDisabled: true,
  });
});
