/*
 * Tests how camera moves are judged as panning, and how two-finger gestures move or scale a model
 * in AR. The first two groups pass plain samples to pure functions; the last test runs the model
 * transform on a fake scene and follows its size through several pinches.
 */
import { TestBed } from "@angular/core/testing";
import { loadEngineLibrary } from "@app/engine/engine-library";
import { SceneService } from "@app/engine/scene/scene.service";
import type { Gesture } from "@app/ui/gesture-recognizer";
import { describe, expect, it, vi } from "vitest";
import { type CameraSample, isPanned } from "./tour-triggers";
import { XrModelTransform, chooseMode } from "../xr/xr-model-transform";

const up = { x: 0, y: 1, z: 0 };

describe("the tour's pan step", () => {
  // Eye and target share the same x unless eyeX is given, so a change of x alone is a pure
  // sideways move, while eyeX alone turns the camera around a fixed target.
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

  it("allows for fingers that don't stay equally far apart", () => {
    // The view changes by 2 of its 40 units, below the tolerance of 15 percent, which is 6. In the
    // next case it changes by 10, which is too much.
    expect(isPanned(at(0), at(5, 42, 0.49), true)).toBe(true);
    expect(isPanned(at(0), at(5, 30, 0.7), true)).toBe(false);
  });
});

describe("two-finger gestures in AR", () => {
  const gesture = (scale: number, deltaX = 0) => ({ scale, deltaX, deltaY: 0 }) as Gesture;

  // The same scale of 1.6 changes a pan to a pinch after 20 pixels of travel, but not after 80.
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

  it("keep its depth, and begin at its own size again after a reset", async () => {
    await loadEngineLibrary();
    // Returns a new array each time, so that changing the position can't also change the rotation,
    // scale or origin.
    const axes = () => [1, 2, 3];
    const sceneNode = { position: axes(), rotation: axes(), scale: axes(), origin: axes(), dirtyMatrix: vi.fn() };
    const scene = {
      getRootObjects: () => [{ objectId: "body", sceneNode }],
      getObjectById: () => ({ sceneNode }),
      getSceneNodeBounds: () => ({ min: [0, Infinity, 0] }),
      transformObject: vi.fn(),
    };
    TestBed.configureTestingModule({ providers: [XrModelTransform, { provide: SceneService, useValue: scene }] });
    const model = TestBed.inject(XrModelTransform);
    model.pinch({ ...gesture(1, 80), velocityX: 4, velocityY: 0 });
    expect(scene.transformObject).toHaveBeenCalledWith("body", { translate: { x: 3, y: 2, z: 3 } });
    const zoom = (scale: number) => {
      model.startPinch();
      const reached = model.pinch(gesture(scale));
      model.endPinch(gesture(scale));
      return reached;
    };
    // The second pinch starts from the size that the first one reached: 1.6 times 2 is 3.2. After
    // the reset, the same factor gives 2.
    expect([zoom(1.6), zoom(2)]).toEqual([1.6, 3.2]);
    model.reset();
    expect(zoom(2)).toBe(2);
  });
});
