import { describe, expect, it } from "vitest";
import type { Gesture } from "@app/ui/gesture-recognizer";
import { type CameraSample, isPanned } from "./tour-triggers";
import { chooseMode } from "../xr/xr-model-transform";

const up = { x: 0, y: 1, z: 0 };

describe("the tour's pan step", () => {
  const at = (x: number, depth = 40, zoom = 0.5, eyeX = x): CameraSample => ({
    camera: { eye: { x: eyeX, y: 0, z: depth }, look: { x, y: 0, z: 0 }, up },
    zoom,
  });

  it.each([
    ["a move to the side", at(0), at(5), true],
    ["no move", at(0), at(0), false],
    ["a turn", at(0), at(0, 40, 0.5, 12), false],
    ["a move with a zoom", at(0), at(5, 30, 0.7), false],
  ])("judges %s", (_name, before, after, expected) => {
    expect(isPanned(before, after)).toBe(expected);
  });
});

describe("two-finger gestures in AR", () => {
  const gesture = (scale: number, deltaX = 0) => ({ scale, deltaX, deltaY: 0 }) as Gesture;

  it.each([
    ["begin by moving", undefined, gesture(1.2), "pan"],
    ["begin by scaling when far apart", undefined, gesture(1.6), "pinch"],
    ["turn to scaling", "pan", gesture(1.6, 20), "pinch"],
    ["keep moving while they travel", "pan", gesture(1.6, 80), "pan"],
    ["turn back to moving", "pinch", gesture(1.1, 80), "pan"],
    ["keep scaling", "pinch", gesture(1.1, 20), "pinch"],
  ] as const)("%s", (_name, mode, fingers, expected) => {
    expect(chooseMode(mode, fingers)).toBe(expected);
  });
});
