/*
 * Checks the time arithmetic behind playback on plain numbers and literal objects: blending
 * between two keys, finding the key for a time, and mapping chapter time to timeline time. No
 * chapter or scene has to be built.
 */
import { describe, expect, it } from "vitest";
import { clipTime } from "./animation-system";
import { findKeyFrameIndex, makeKeyFrameInterpolator } from "./key-frames";

describe("makeKeyFrameInterpolator", () => {
  // A quarter of the way from 0, these control values give 0.75 * 0.0625 + 0.25 * 0.4375 =
  // 0.15625, where an even blend would give 0.25.
  const eased = { value: 1, controlPoints: { y: [0, 1] as [number, number] } };
  it.each([
    ["holds the start before its key", 0, 1, 0, 10, -1, 0],
    ["blends evenly", 0, 1, 0, 10, 0.5, 5],
    ["holds the end after its key", 0, 1, 0, 10, 3, 10],
    ["follows the control values", 0, 4, 0, eased, 1, 0.15625],
    ["starts from an eased value", 0, 1, eased, 3, 0.5, 2],
    ["jumps when there is no time between the keys", 2, 2, 0, eased, 2, 1],
  ])("%s", (_name, t0, t1, start, end, time, expected) => {
    expect(makeKeyFrameInterpolator(t0, t1, start, end)(time)).toBeCloseTo(expected, 6);
  });
});

it("finds the last key at or before a time, wherever the search begins", () => {
  const keys = [0, 1, 2, 5].map((time) => ({ time }));
  // The hints -3 and 9 lie outside the four entries and so exercise the clamping of the start
  // index.
  for (const hint of [-3, 0, 2, 9]) {
    expect([-1, 0, 1.5, 2, 4.9, 7].map((time) => findKeyFrameIndex(keys, time, hint))).toEqual([0, 0, 1, 2, 2, 3]);
  }
  expect(findKeyFrameIndex([], 1, 4)).toBe(0);
});

describe("clipTime", () => {
  // Unfitted, it runs at rate 1 over a one-second stretch: at 3.5 it holds 1, or wraps to 0.5 when
  // it loops.
  const clip = { start: 0, end: 10, inPoint: 0, outPoint: 1, fit: false, loops: false };
  it.each([
    ["stretches a fitted clip", { ...clip, start: 2, end: 6, outPoint: 8, fit: true }, 4, 4],
    ["loops", { ...clip, loops: true }, 3.5, 0.5],
    ["holds the last frame", clip, 3.5, 1],
    ["runs backwards", { ...clip, inPoint: 1, outPoint: 0, fit: true }, 2.5, 0.75],
    ["survives a clip without length", { ...clip, start: 3, end: 3, fit: true, loops: true }, 3, 0],
    ["survives a loop without length", { ...clip, outPoint: 0, loops: true }, 5, 0],
  ])("%s", (_name, settings, time, expected) => expect(clipTime(settings, time)).toBeCloseTo(expected));
});
