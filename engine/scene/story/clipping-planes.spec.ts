/*
 * Checks makeClippingPlanes on a box 40 wide in x and 10 in y and z: where each cut lands, in
 * which order the planes come and which inputs give none. planesOf turns each result into plain
 * arrays that toEqual can compare.
 */
import { describe, expect, it } from "vitest";
import { makeClippingPlanes } from "./clipping-planes";

const boundary = { xmin: -10, xmax: 30, ymin: 0, ymax: 10, zmin: -5, zmax: 5 };
/**
 * Adding 0 turns −0 into 0, which toEqual tells apart: the left cut at 0 has −1 · 0 = −0 as its
 * last component.
 */
const planesOf = (input: Parameters<typeof makeClippingPlanes>[0]) =>
  makeClippingPlanes(input).map(({ plane, fade }) => ({ plane: [...plane].map((value) => value + 0), fade }));

describe("makeClippingPlanes", () => {
  // Left lands at −10 + 0.25 · 40 = 0, right at −10 + 0.75 · 40 = 20.
  it("cuts a share of the boundary from each side", () => {
    const clips = { left: { enabled: true, progress: 0.25 }, right: { enabled: true, progress: 0.25 } };
    expect(planesOf({ clips, boundary })).toEqual([
      { plane: [1, 0, 0, 0], fade: 0 },
      { plane: [-1, 0, 0, 20], fade: 0 },
    ]);
  });

  it("puts hard cuts before fading ones, which begin earlier by their fade", () => {
    const clips = {
      front: { enabled: true, progress: 0.5, fade: true, fadeDistance: 2 },
      back: { enabled: true, progress: 0.5 },
    };
    expect(planesOf({ clips, boundary })).toEqual([
      { plane: [0, 0, -1, 0], fade: 0 },
      { plane: [0, 0, 1, 2], fade: 2 },
    ]);
  });

  it.each([
    ["switched off", { enabled: false, clips: { top: { enabled: true, progress: 1 } }, boundary }],
    ["without clips", { boundary }],
    ["without progress", { clips: { top: { enabled: true, progress: 0 } }, boundary }],
    ["without a limit to cut at", { clips: { top: { enabled: true, progress: 0.5 } } }],
  ])("has no planes when %s", (_name, input) => {
    expect(makeClippingPlanes(input)).toEqual([]);
  });
});
