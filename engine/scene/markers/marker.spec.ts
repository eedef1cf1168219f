/*
 * Checks markers against a story that a fake server feeds. `open` builds two chapters that show
 * the same object, with an animation clip in the first only, and returns options for a marker on
 * the object's surface. The tests then move, mirror, hide or reload the object and compare the
 * marker's rounded position and direction. The story sits in a shared variable so that it can be
 * destroyed after each test, which is why every test has to call `open`.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { makeFakeServer, makeStoryDocument } from "../../testing/sample-story";
import type { KestrovaneAnatomyObject } from "../story/anatomy-object";
import { KestrovaneStory } from "../story/story";
import { KestrovaneMarker, type MarkerOptions } from "./marker";

const shown = { showObjects: { "demo-body": true } };
const clip = { start: 0, end: 4, data: { timeline: "demo", start: 0, end: 2 } };
/**
 * Adding 0 turns −0 into 0, which `toEqual` tells apart: −0.00001 would otherwise round to −0 and
 * fail against 0.
 */
const rounded = (values: Iterable<number>) => [...values].map((value) => Math.round(value * 1e4) / 1e4 + 0);

let story: KestrovaneStory;
afterEach(() => story.destroy());

function open(server = makeFakeServer()) {
  story = new KestrovaneStory(server, makeStoryDocument([{ ...shown, timelineMap: [clip] }, shown]));
  const object = story.anatomySceneGraph.anatomyObjects.get("demo-left") as KestrovaneAnatomyObject;
  // The barycenter puts all weight on the second corner, so the marker sits exactly on that
  // vertex.
  const onSurface: MarkerOptions = {
    object,
    trackingMode: "primitive",
    renderableIndex: 0,
    primitiveIndex: 0,
    barycenter: [0, 1, 0],
  };
  return { object, chapter: story.chapters[0], onSurface };
}

describe("KestrovaneMarker", () => {
  it("stays on a surface that moves and changes its shape", async () => {
    const { object, chapter, onSurface } = open();
    const marker = new KestrovaneMarker(chapter, onSurface);
    // The chapter isn't active yet, so the marker exists but has neither a mesh nor a place.
    expect(marker.visible).toBe(false);
    await story.activateChapter(0);
    expect([marker.visible, rounded(marker.position)]).toEqual([true, [0.01, 0, 0]]);
    chapter.animationSystem.currentTime = 1;
    object.sceneNode.rotation[1] = Math.PI;
    // The rotation was edited in place, so the node has to be told.
    object.sceneNode.dirtyMatrix();
    object.renderables[0].meshNode?.updateWorldMatrix();
    marker.update();
    // Half a turn about y negates x and z. The expected −0.02 therefore means that the animation
    // had moved the vertex from 0.01 to 0.02, and the normal turns from +z to −z.
    expect([rounded(marker.position), rounded(marker.direction)]).toEqual([
      [-0.02, 0, 0],
      [0, 0, -1],
    ]);
    object.shown = false;
    expect(marker.visible).toBe(false);
    object.shown = true;
    // The object is shown in the second chapter too; the marker disappears because it belongs to
    // the first.
    await story.activateChapter(1);
    expect(marker.visible).toBe(false);
  });

  it("faces outwards on a mirrored surface, and appears with a mesh that is loaded later", async () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    vi.spyOn(console, "error").mockImplementation(() => {});
    const server = makeFakeServer();
    const { object, chapter, onSurface } = open(server);
    // The first load brings no geometry, so the marker has to wait for a later one.
    server.broken.add("geometry demo/left");
    await story.activateChapter(0);
    const marker = new KestrovaneMarker(chapter, onSurface);
    expect(marker.visible).toBe(false);
    server.broken.clear();
    object.sceneNode.scale[0] = -1;
    object.sceneNode.dirtyMatrix();
    await object.load();
    // Mirroring x moves the point to −0.01 and reverses the winding of the triangle. The normal
    // still has to be +z, as on the unmirrored surface.
    expect([marker.visible, rounded(marker.position), rounded(marker.direction)]).toEqual([
      true,
      [-0.01, 0, 0],
      [0, 0, 1],
    ]);
    vi.restoreAllMocks();
  });

  it("keeps a point of the object's frame, taken once the object stands in its place", async () => {
    const { object, chapter } = open();
    const marker = new KestrovaneMarker(chapter, { object, trackingMode: "object", worldPosition: [0.5, 0, 0] });
    await story.activateChapter(0);
    object.sceneNode.position[1] = 10;
    object.sceneNode.dirtyMatrix();
    marker.update();
    // The node moved by 10 but the marker by 0.1, since the world matrix includes a scale of 0.01.
    expect(rounded(marker.position)).toEqual([0.5, 0.1, 0]);
    marker.destroy();
    object.sceneNode.position[1] = 0;
    object.sceneNode.dirtyMatrix();
    // After `destroy` nothing marks the marker as outdated, so this update leaves the position
    // alone.
    marker.update();
    expect(rounded(marker.position)).toEqual([0.5, 0.1, 0]);
  });

  it.each<[string, Partial<MarkerOptions>]>([
    ["Primitive-tracked marker must have a renderableIndex >= 0.", { renderableIndex: undefined }],
    ["Primitive-tracked marker must have a primitiveIndex >= 0.", { primitiveIndex: -1 }],
    ["Primitive-tracked marker must have a variantIndex < object variant count.", { variantIndex: 1 }],
    ["Primitive-tracked marker must have a barycenter.", { barycenter: undefined }],
    ["Object-tracked marker must have a position.", { trackingMode: "object" }],
    ["Unknown marker tracking mode: magic", { trackingMode: "magic" as never }],
  ])("refuses: %s", (message, options) => {
    const { chapter, onSurface } = open();
    expect(() => new KestrovaneMarker(chapter, { ...onSurface, ...options })).toThrow(message);
  });

  it("ends its subscriptions", () => {
    vi.spyOn(console, "warn").mockImplementation(() => {});
    const { object, chapter, onSurface } = open();
    const off = vi.spyOn(object, "off");
    const marker = new KestrovaneMarker(chapter, onSurface);
    marker.destroy();
    // No chapter was activated, so the marker is still waiting for its mesh: "load" and "change"
    // come from the waiting, and one more "change" from the constructor. Subscriptions to the
    // chapter don't pass through this spy.
    expect(off).toHaveBeenCalledTimes(3);
    vi.restoreAllMocks();
  });
});
