/*
 * Builds oversized or simplified stories for the viewer and studio benches out of the sample
 * content on disk. Each maker reads a sample afresh, spreads it into a new object and replaces
 * only what its bench stresses: the scene graph, the number of chapters, the layers' controls or
 * the labels. Everything else stays as in the sample, so the models load like real ones. The
 * results are plain objects, ready to be served as JSON.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { assetIds } from "../platform/offline-files.ts";

export const BODY = "production/maleAdult/human-body";
export const HEART = "production/maleAdult/heart";

/**
 * Names only the fields that the makers touch. The others travel along through the spreads,
 * untyped.
 */
interface Story {
  chapters: { id: string; ui?: object; hotspots: { primitiveIndex: number }[] }[];
}

/**
 * The id is the path below modules without its ending. The cast checks nothing: a file of another
 * shape fails only where it is used.
 */
function readStory(content: string, id = BODY): Story {
  return JSON.parse(readFileSync(join(content, "modules", `${id}.json`), "utf8")) as Story;
}

const range = (length: number) => Array.from({ length }, (_, index) => index);

/** 4,000 structures in 200 groups in 20 systems. Each is a tiny bone: software draws them. */
export function makeCrowd(content: string): object {
  const story = readStory(content);
  // All structures share this one geometry, found by a part of its id, so the crowd tests their
  // number and not the size of their meshes.
  const geometryId = [...assetIds(story, "geometryId")].find((id) => id.includes("left-little-toe-distal-phalanx"));
  const group = (objectId: string, objects: object[]) => ({ objectId, displayName: objectId, layer: 0, objects });
  // Lays the structures out in a grid: x runs from -45 to 12, y from 60 to 105 and z from 0 to
  // -57. The ids nest like the groups: crowd-3_4_5 lies in crowd-3_4, which lies in crowd-3.
  const structure = (x: number, y: number, z: number) => ({
    objectId: `crowd-${x}_${y}_${z}`,
    displayName: `Structure ${x}.${y}.${z}`,
    geometryId,
    materialId: "body/materials.bone",
    translate: { x: 3 * x - 45, y: 5 * y + 60, z: -3 * z },
  });
  const part = (x: number, y: number) =>
    group(
      `crowd-${x}_${y}`,
      range(20).map((z) => structure(x, y, z)),
    );
  const system = (x: number) =>
    group(
      `crowd-${x}`,
      range(10).map((y) => part(x, y)),
    );
  const flyTo = { eye: { x: 0, y: 0, z: 250 }, look: { x: 0, y: 0, z: 0 }, up: { x: 0, y: 1, z: 0 } };
  // 20 systems of 10 groups of 20 structures make the 4,000. An undefined variantSchemas overrides
  // the sample's and is left out of the JSON.
  return {
    ...story,
    variantSchemas: undefined,
    sceneGraph: [group("crowd-root", range(20).map(system))],
    chapters: [{ id: "chapter-all", displayName: "All", flyTo, showObjects: { "crowd-root": true } }],
  };
}

/** A sample model with so many chapters: its own, over and over. */
export function makeLongStory(content: string, length: number, id = BODY): object {
  const story = readStory(content, id);
  // The new id follows the spread and so replaces the copied one, which would otherwise repeat.
  // With ten chapters of its own, chapter-12 is a copy of the third.
  const chapters = range(length).map((index) => ({
    ...story.chapters[index % story.chapters.length],
    id: `chapter-${index}`,
  }));
  return { ...story, chapters };
}

/** The sample body with everything shown, and one slider for all layers in place of one for each group. */
export function makePeelable(content: string): object {
  const body = readStory(content);
  const [chapter] = body.chapters;
  // Overrides the config but keeps the rest of the chapter's ui.
  const ui = { ...chapter.ui, config: { skinLayers: false } };
  return { ...body, chapters: [{ ...chapter, ui, showObjects: { "body-root": true } }] };
}

/** The sample heart in two chapters: the second has so many labels, spread over its surface. */
export function makeLabelled(content: string, length: number): object {
  const story = readStory(content, HEART);
  const [first, second] = story.chapters;
  // Reuses the hotspots in turn and moves each copy on by three more primitives, staying below
  // 6000. The offsets spread the labels from -100 to 99 and from -80 to 79: label 7 gets -41 and
  // -29.
  const hotspots = range(length).map((index) => {
    const hotspot = second.hotspots[index % second.hotspots.length];
    const primitiveIndex = (hotspot.primitiveIndex + 3 * index) % 6000;
    const labelOffset = [((index * 37) % 200) - 100, ((index * 53) % 160) - 80];
    return { ...hotspot, id: `label-${index}`, title: `Label ${index}`, primitiveIndex, labelOffset };
  });
  // The first chapter has no labels, so that going to the second creates all of them at once.
  return {
    ...story,
    chapters: [
      { ...first, hotspots: [] },
      { ...second, hotspots },
    ],
  };
}
