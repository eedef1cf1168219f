/*
 * Checks the arithmetic behind the timeline, layers, snapshots, view, XR placement, loading and
 * statistics with worked numbers. The functions are called directly with plain values, so no
 * engine, store or canvas is set up.
 */
import { describe, expect, it } from "vitest";
import { CanvasHeightBreakpoint } from "./engine.records";
import { getStoryProgress } from "@app/stage/host/engine-event-bindings";
import { parseDisableTextureCompression } from "@app/stage/host/texture-compression";
import * as layers from "@app/stage/layers/layer-arithmetic";
import { getLightLibraryIds } from "@app/story/chapters/light-libraries";
import { cropCanvas, placeLogo } from "@app/story/snapshot/snapshot-drawing";
import { defaultSnapshotConfig } from "@app/story/snapshot/snapshot.records";
import { getStatLevel } from "@app/stage/stats/stat-definitions";
import { formatFrames, formatTime, parseFormattedTime } from "./animation/timeline-time";
import { getHeightBreakpoint, sortIntoLayers } from "./nodes/view-graph";
import { judgeSurface } from "./xr/xr-placement";
import { XrPlacementState } from "./xr/xr.records";

describe("times", () => {
  // The last field counts frames, 30 to the second: 75.5 seconds are 1 minute, 15 seconds and 15
  // frames. Minutes run on past 59, and a minus sign applies to the whole time.
  it.each([
    [0, "00:00:00", 0],
    [75.5, "01:15:15", 75.5],
    [-61, "-01:01:00", -61],
    [3725, "62:05:00", 3725],
  ])("writes and reads %f seconds", (seconds, text, read) => {
    expect(formatTime(seconds, true)).toBe(text);
    expect(parseFormattedTime(text)).toBeCloseTo(read);
  });

  // One second and 30 frames make 2 seconds, which are 60 frames.
  it("reads the last field as frames", () => {
    expect(parseFormattedTime("1:30")).toBe(2);
    expect(formatFrames(2)).toBe("60f");
  });
});

describe("visibility layers", () => {
  const list = ["skin", "muscles", "bones", "organs", "nerves"].map((name) => ({ name, objectIds: [name] }));

  it("finds the way back from every place of the slider", () => {
    // Each whole percent must come back exactly, or the slider would jump after its place is
    // stored as index and position.
    for (let percent = 0; percent <= 100; percent++) {
      const fraction = layers.percentToFraction(percent);
      const index = layers.fractionToIndex(list, fraction);
      const position = layers.fractionToPosition(list, fraction, index);
      expect(layers.fractionToPercent(layers.indexPositionToFraction(list, index, position))).toBe(percent);
    }
  });

  it("peels groups from the outside, the innermost group last", () => {
    const groups = [
      { name: "outer", position: 0, layers: list.slice(0, 2) },
      { name: "inner", position: 0, layers: list.slice(2) },
    ];
    // The positions add up to 4, which is 0.8 of the five layers: the inner group has its full
    // three, the outer one of two.
    expect(layers.computeGroupPositionsByFraction(groups, 0.8).map(({ position }) => position)).toEqual([1, 3]);
    expect(layers.getObjectVisibilityFromGroups(groups)).toMatchObject({ skin: false, muscles: true, bones: true });
  });
});

describe("snapshots", () => {
  it("cuts the middle out of the canvas", () => {
    // The height limits the square to 800, and the 400 left over in width are split into 200 on
    // each side.
    expect(cropCanvas({ width: 1200, height: 800 }, { width: 600, height: 600 }, "square")).toEqual({
      x: 200,
      y: 0,
      width: 800,
      height: 800,
    });
    // A 600 by 400 picture has the ratio 1.5, so the full height of 600 allows a width of 900,
    // with 150 cut off on each side.
    expect(cropCanvas({ width: 1200, height: 600 }, { width: 600, height: 400 }, "original")).toEqual({
      x: 150,
      y: 0,
      width: 900,
      height: 600,
    });
  });

  it("makes a logo a tenth of the picture wide, but never smaller than it is", () => {
    const picture = { width: 1200, height: 800 };
    // A tenth of 1200 is 120, which enlarges the logo 1.5 times to a height of 30. The y of 758
    // leaves 12 below it, as much as on the left.
    expect(placeLogo(picture, { width: 80, height: 20 }, defaultSnapshotConfig)).toEqual({
      x: 12,
      y: 758,
      width: 120,
      height: 30,
    });
    // Already wider than 120, so it keeps its 200.
    expect(placeLogo(picture, { width: 200, height: 20 }, defaultSnapshotConfig).width).toBe(200);
  });
});

describe("view", () => {
  it("draws what lies deeper in the body earlier, layer after layer", () => {
    const depth = (nodeId: string, value: number) => ({ nodeId, value });
    // The groups are given out of order on purpose: key 0 must be drawn before key 20. Rib and
    // lung tie at 1 and keep their given order.
    const groups = new Map([
      [20, [depth("skin", 0)]],
      [0, [depth("rib", 1), depth("heart", 5), depth("lung", 1)]],
    ]);
    expect(sortIntoLayers(groups)).toEqual(
      ["heart", "rib", "lung", "skin"].map((id, index) => ({ id, layer: 20 * index })),
    );
  });

  it("knows low canvases", () => {
    const { Small, Standard, Tiny } = CanvasHeightBreakpoint;
    // Both limits belong to the larger class: 480 is still standard and 375 still small. An
    // unknown height counts as standard.
    expect([undefined, 480, 479, 375, 374].map(getHeightBreakpoint)).toEqual([Standard, Standard, Small, Small, Tiny]);
  });

  it("lists each light library once", () => {
    const assetLibraries = { lights: ["a/old"], tweens: [], reflections: [] };
    // "a/old" comes from the story and a chapter, "a/day" from two chapters; the story's libraries
    // lead the list.
    const chapters = [{ lightLibraryId: "a/day" }, { lights: { libraries: ["a/old"] } }, { lightLibraryId: "a/day" }];
    expect(getLightLibraryIds({ assetLibraries }, chapters as never)).toEqual(["a/old", "a/day"]);
  });

  it("sets a model only on ground that is nearly level", () => {
    const tilted = (degrees: number) => {
      // A quaternion holds half the angle, hence 360 and not 180 in the conversion to radians.
      const half = (degrees * Math.PI) / 360;
      return judgeSurface({ x: Math.sin(half), y: 0, z: 0, w: Math.cos(half) } as DOMPointReadOnly);
    };
    expect([0, 29, 31, 90].map(tilted)).toEqual([
      XrPlacementState.Valid,
      XrPlacementState.Valid,
      XrPlacementState.Invalid,
      XrPlacementState.Invalid,
    ]);
  });
});

describe("loading and statistics", () => {
  it("tells how much of a story has loaded", () => {
    // Half of the first of four chapters is 0.5 / 4 = 0.125. With none remaining the result stays
    // at 1, and without any chapters to count the progress is passed through.
    expect(getStoryProgress(0.5, 4, 4)).toBe(0.125);
    expect(getStoryProgress(1, 4, 1)).toBe(1);
    expect(getStoryProgress(1, 4, 0)).toBe(1);
    expect(getStoryProgress(0.3, 0, 0)).toBe(0.3);
  });

  it("reads which compressed textures are off", () => {
    expect(["true", "S3TC, astc", null].map(parseDisableTextureCompression)).toEqual([
      true,
      { s3tc: true, astc: true },
      undefined,
    ]);
  });

  it("warns of figures that grow bad, and of frame rates that fall", () => {
    // Draw calls get worse as they rise, frame rates as they fall. A missing figure raises no
    // alarm.
    expect([0, 400, 600, null].map((value) => getStatLevel("drawCalls", value))).toEqual([
      "stable",
      "warning",
      "danger",
      "stable",
    ]);
    expect([60, 50, 10].map((value) => getStatLevel("frameRate", value))).toEqual(["stable", "warning", "danger"]);
  });
});
