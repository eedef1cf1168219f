/*
 * Exercises the engine and its screen markers on a canvas in a 100 × 100 pixel host, with a fake
 * asset server and sample story documents. Each test gets a fresh engine. Most go through `show`,
 * which sets a story, activates its first chapter, places the camera and draws once before
 * anything is picked. Expected distances follow from the camera standing 0.05 in front of small
 * triangles.
 */
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { KestrovaneEngine } from "./kestrovane-engine";
import { KestrovaneScreenMarker } from "./screen-marker";
import type { ChapterDefinition } from "./scene/story/story-document";
import { makeFakeServer, makeStoryDocument } from "./testing/sample-story";

let engine: KestrovaneEngine;
let host: HTMLElement;
const heard: string[] = [];

beforeEach(() => {
  host = document.createElement("div");
  host.style.cssText = "position: relative; width: 100px; height: 100px";
  document.body.append(host);
  const canvas = document.createElement("canvas");
  host.append(canvas);
  engine = new KestrovaneEngine(makeFakeServer(), { canvas });
  // The list outlives each engine: destroying the previous one in `afterEach` has just added
  // "destroy" to it.
  heard.length = 0;
  for (const name of ["changestory", "changechapter", "start", "stop", "destroy"])
    engine.on(name, () => heard.push(name));
});
afterEach(() => {
  engine.destroy();
  host.remove();
});

const everything: ChapterDefinition = { showObjects: { "demo-body": true }, properties: { "camera.optics.fov": 90 } };

/** Shows the triangles (0, 0, 0) (0.01, 0, 0) (0, 0.01, 0) from 0.05 in front of them. */
async function show(chapter: ChapterDefinition = everything) {
  engine.setStory(makeStoryDocument([chapter]));
  const story = engine.story!;
  const active = await story.activateChapter(0);
  // The view runs along −z through (0.002, 0.002). That lies inside the triangle, because 0.002 +
  // 0.002 is less than 0.01, so the middle pixel hits at distance 0.05.
  story.cameraController.setCamera([0.002, 0.002, 0.05], [0.002, 0.002, 0]);
  engine.renderer.render();
  const object = (name: string) => story.anatomySceneGraph.anatomyObjects.get(`demo-${name}`)!;
  return { story, chapter: active, object };
}

describe("KestrovaneEngine", () => {
  it("uploads a first chapter's geometry as it arrives, and frees it with a story that is never shown", async () => {
    const { stats } = engine.renderer;
    engine.setStory(makeStoryDocument([everything]));
    // Loads without activating, so there is still no active chapter and `onGeometry` hands each
    // geometry to the renderer's preloading.
    await engine.story!.chapters[0].load();
    const uploaded = stats.geometries;
    expect(uploaded).toBeGreaterThan(0);
    await show();
    // `show` replaced the first story. Had its uploads stayed beside those of the second, the
    // count would now be higher.
    expect(stats.geometries).toBe(uploaded);
    engine.setStory();
    expect(stats.geometries).toBe(0);
  });

  it("picks what is visible under a pixel, from any ray and around a point", async () => {
    const { story, object } = await show();
    const hit = engine.rayCastCamera(50, 50)!;
    expect(story.anatomySceneGraph.findAnatomyObject(hit.object)?.parent).toBeDefined();
    expect(hit.distance).toBeCloseTo(0.05, 4);
    // Pixel (1, 1) is −0.98, 0.98 in clip space. With a 90 degree field of view that ray passes
    // about 0.049 to the left of and above the middle, outside the triangles.
    expect(engine.rayCastCamera(1, 1)).toBeUndefined();
    // A radius of 0 means no limit here, while the 0.04 below ends the ray before the surface at
    // 0.05.
    expect(engine.rayCast(story.camera.worldMatrix, { radius: 0 })?.distance).toBeCloseTo(0.05, 4);
    expect(engine.rayCast(story.camera.worldMatrix, { radius: 0.04 })).toBeUndefined();
    expect(engine.searchNearestObject([0, 0, 0.01], { near: 0 })?.distance).toBeCloseTo(0.01, 4);
    // No frame is drawn between these changes and the picks: the mesh index applies waiting
    // visibility changes when it is queried.
    for (const name of ["left", "right", "lung"]) object(name).shown = false;
    expect(engine.rayCastCamera(50, 50)).toBeUndefined();
    object("lung").shown = true;
    expect(engine.rayCastCamera(50, 50)?.object).toBe(object("lung").renderables[0].meshNode);
  });

  it("picks past what clipping planes cut away", async () => {
    const half = { enabled: true, progress: 0.5 };
    const { story, object } = await show({
      ...everything,
      clippingPlanes: { clips: { back: half }, boundary: { zmin: -1, zmax: 1 } },
    });
    // Half way between −1 and 1 puts the plane at z = 0. "left" lies in front of it and is cut
    // away; "right" is the nearest of what remains, just before "lung".
    for (const [name, depth] of [
      ["left", 0.5],
      ["right", -0.5],
      ["lung", -0.6],
    ] as const) {
      object(name).sceneNode.position[2] = depth;
      // The position is written in place, so the node has to be told that its matrix is out of
      // date.
      object(name).sceneNode.dirtyMatrix();
    }
    engine.renderer.render();
    const hit = engine.rayCastCamera(50, 50);
    expect(hit && story.anatomySceneGraph.findAnatomyObject(hit.object)?.displayName).toBe("right");
    // The plane moves the start of the ray to 0.05, which is already past the radius of 0.049, so
    // nothing is searched.
    expect(engine.rayCastCamera(50, 50, { radius: 0.049 })).toBeUndefined();
    // Distances count from the camera, not from the plane: 0.05 to z = 0 and 0.005 more to
    // "right".
    expect(engine.rayCast(story.camera.worldMatrix)?.distance).toBeCloseTo(0.055, 4);
  });

  it("hands the chapter's settings to the renderer and takes them back with the story", async () => {
    await show({
      ...everything,
      properties: { "fog.enabled": true, "fog.mode": 2 },
      transparencyMode: "alphaToCoverage",
      clippingPlanes: { clips: { left: { enabled: true, progress: 0.5 } }, boundary: { xmin: 0, xmax: 40 } },
    });
    const { environment, transparencyMode, toneMapping, clippingPlanes } = engine.renderer;
    // Only the mode comes from the chapter; start, end and density are values it doesn't set.
    expect(environment.fog).toMatchObject({ mode: "exp", start: 0, end: 10, density: 1 });
    expect([transparencyMode, toneMapping]).toEqual(["alpha", "granTurismo"]);
    // Half of 0 to 40 is 20 in story units and 0.2 in the scene, so x − 0.2 ≥ 0 is what stays
    // visible.
    expect([...clippingPlanes[0].plane].map((value) => Math.round(value * 100) / 100)).toEqual([1, 0, 0, -0.2]);
    engine.setStory();
    expect([environment.fog.mode, engine.renderer.clippingPlanes.length]).toEqual(["", 0]);
  });

  it("keeps the story in place when the next one can't be built", async () => {
    const { story } = await show();
    const variantSchemas = { sex: { themes: [] } };
    expect(() => engine.setStory(makeStoryDocument([], { variantSchemas }))).toThrow(
      "Invalid index for variant schema",
    );
    // The engine builds the new story before it detaches the old one, so the exception leaves
    // everything as it was.
    expect(engine.story).toBe(story);
  });

  it("starts and stops once, with whatever story it has", async () => {
    engine.start();
    engine.start();
    await show();
    engine.stop();
    engine.stop();
    engine.setStory();
    // The repeated calls add nothing, and neither does the last `setStory()`: taking a story away
    // emits no "changestory".
    expect(heard).toEqual(["start", "changestory", "changechapter", "stop"]);
    expect(engine.story).toBeUndefined();
  });
});

describe("KestrovaneScreenMarker", () => {
  it("tells where a point is on the canvas, and whether something opaque hides it", async () => {
    const { chapter, object } = await show();
    const place = (z: number) =>
      new KestrovaneScreenMarker(
        engine,
        chapter,
        {
          object: object("lung"),
          trackingMode: "object",
          worldPosition: [0.002, 0.002, z],
        },
        "label",
      );
    // The camera is at z = 0.05 and the surface at z = 0, so −0.02 is hidden by the surface and
    // 0.06 is behind the camera.
    const [front, surface, behind, outside] = [0.01, 0, -0.02, 0.06].map(place);
    const look = () =>
      [front, surface, behind, outside].map((marker) => {
        marker.update();
        return [marker.visible, marker.clipped, marker.occluded];
      });
    expect(look()).toEqual([
      [true, false, false],
      [true, false, false],
      [true, false, true],
      [true, true, true],
    ]);
    expect([...front.screenPosition].map(Math.round)).toEqual([50, 50]);
    // All three lie on the marker's line of sight, so one that still occluded would be enough to
    // hide it.
    for (const name of ["left", "right", "lung"]) object(name).occludesMarkers = "never";
    expect(look()[2]).toEqual([true, false, false]);
    // A marker whose object is hidden reports itself clipped and occluded as well, even in front
    // of the surface.
    object("lung").shown = false;
    expect(look()[0]).toEqual([false, true, true]);
  });

  it("is hidden behind what a clipping plane leaves of a surface, and where the plane cuts its own place away", async () => {
    const clips = { left: { enabled: true, progress: 0.5 } };
    const { chapter, object } = await show({
      ...everything,
      clippingPlanes: { clips, boundary: { xmin: 0, xmax: 0.6 } },
    });
    // The plane stands at x = 0.003. Sight lines from x = 0.002 cross the surface after 5/7 of
    // their way: the first at about 0.0038, where the surface is left, the second at about 0.0029,
    // where it is cut away. The third marker's own place, 0.001, is cut away.
    const isOccluded = [0.0045, 0.0032, 0.001].map((x) => {
      const place = { trackingMode: "object", worldPosition: [x, 0.002, -0.02] } as const;
      const marker = new KestrovaneScreenMarker(engine, chapter, { object: object("lung"), ...place }, "label");
      marker.update();
      return marker.occluded;
    });
    expect(isOccluded).toEqual([true, false, true]);
  });
});
