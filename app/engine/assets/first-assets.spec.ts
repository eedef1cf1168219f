/*
 * Checks the list of first assets against a small nested story, where visibility is inherited,
 * overridden and forced on a group by a shown child.
 */
import type { StoryDocument } from "@engine";
import { expect, it } from "vitest";
import { listFirstAssets } from "./first-assets";

it("lists what the first chapter shows, with the groups around it, and what hides the rest first", () => {
  const bone = (objectId: string) => ({ objectId, geometryId: `a/${objectId}`, materialId: "a/bone" });
  const story: StoryDocument = {
    chapters: [
      { showObjects: { arm: true, hand: false, thumb: true }, customData: { outside: ["hand"] } },
      { showObjects: { skull: true } },
    ],
    sceneGraph: [
      {
        objectId: "body",
        transformId: "a/pose",
        objects: [
          { objectId: "arm", objects: [bone("radius"), { objectId: "hand", objects: [bone("thumb"), bone("palm")] }] },
          bone("skull"),
        ],
      },
    ],
  };
  // The hand is hidden but outside, so its thumb's material and geometry lead. The radius shares
  // that material, which keeps its early place and is listed once. Palm and skull inherit false.
  expect(listFirstAssets(story)).toEqual([
    ["material", "a/bone"],
    ["geometry", "a/thumb"],
    ["transform", "a/pose"],
    ["geometry", "a/radius"],
  ]);
  expect(listFirstAssets({})).toEqual([]);
});
