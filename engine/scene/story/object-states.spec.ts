/*
 * Checks buildObjectStates on a small tree, `group` over `a` and `b` with `a1` under `a`. Each
 * table row adds story tables or chapter settings and compares the states of all four objects at
 * once, so a flag that leaks to a sibling fails as well.
 */
import { describe, expect, it } from "vitest";
import { buildObjectStates, type ObjectState } from "./object-states";
import type { AnatomyObjectDefinition, ChapterDefinition, StoryDocument } from "./story-document";

const story: StoryDocument = {
  sceneGraph: [{ objectId: "group", objects: [{ objectId: "a", objects: [{ objectId: "a1" }] }, { objectId: "b" }] }],
};

describe("buildObjectStates", () => {
  // Flags equal to their defaults are left out of a state, so `b: false` gives an empty one. In
  // the marker row "maybe" maps to "auto", which stops the "always" of `a` and is itself not
  // stored; in the paint row 0 is kept as a value while `contrast: false` is dropped.
  it.each<[string, Partial<StoryDocument>, ChapterDefinition, Record<string, ObjectState>]>([
    [
      "shows what a shown group holds",
      {},
      { showObjects: { group: true, b: false } },
      {
        group: { shown: true },
        a: { shown: true },
        a1: { shown: true },
        b: {},
      },
    ],
    [
      "shows the parents of a shown object",
      {},
      { showObjects: { group: false, a1: true } },
      {
        group: { shown: true },
        a: { shown: true },
        a1: { shown: true },
        b: {},
      },
    ],
    [
      "takes the story's table when the chapter has none",
      { pickThroughObjects: { a: true } },
      {},
      {
        group: {},
        a: { pickable: false },
        a1: { pickable: false },
        b: {},
      },
    ],
    [
      "takes the chapter's table alone",
      { pickThroughObjects: { a: true } },
      { pickThroughObjects: { b: true } },
      {
        group: {},
        a: {},
        a1: {},
        b: { pickable: false },
      },
    ],
    [
      "knows three ways to hide markers",
      {},
      { labelOccludingObjects: { group: false, a: true, a1: "maybe" } },
      {
        group: { occludesMarkers: "never" },
        a: { occludesMarkers: "always" },
        a1: {},
        b: { occludesMarkers: "never" },
      },
    ],
    [
      "lets paint flow down until an object has its own",
      {},
      {
        synchronization: { group: { opacity: 0.3, contrast: false }, a: { opacity: 0 } },
      },
      { group: { opacity: 0.3 }, a: { opacity: 0 }, a1: { opacity: 0 }, b: { opacity: 0.3 } },
    ],
  ])("%s", (_name, tables, chapter, expected) => {
    expect(Object.fromEntries(buildObjectStates({ ...story, ...tables }, chapter))).toEqual(expected);
  });

  it("ends for an object that contains itself", () => {
    const loop: AnatomyObjectDefinition = { objectId: "loop" };
    // While `loop` is being built it counts as open, so it is skipped when met again as its own
    // child; otherwise the recursion would not end.
    loop.objects = [loop];
    expect(buildObjectStates({ sceneGraph: [loop] }, {}).size).toBe(1);
  });
});
