import assert from "node:assert/strict";
import { describe, it } from "node:test";
import { assetIds } from "../../offline-files.ts";
import { samples } from "../library/samples.ts";
import { LANGUAGES, nameIn } from "../translations/names.ts";
import { textIn } from "../translations/texts.ts";
import type { SceneObject } from "./document.ts";
import type { Surfaces } from "./surfaces.ts";

/** Stands in for the made shapes; whether a pin can be seen is checked by the maker itself. */
const surfaces = {
  faults: [],
  female: () => surfaces,
  of: () => ({ positions: new Float32Array(), normals: new Float32Array() }),
  frame: () => ({ eye: [0, 0, 1], look: [0, 0, 0] }),
  // `placePins` passes just the shown, opaque parts, so a pin on a hidden or see-through part
  // fails here. That happens while the stories are built, outside any test, and stops the whole
  // run.
  sight: (_camera: unknown, parts: { id: string }[]) => ({
    spot(ids: string[]) {
      const part = parts.find(({ id }) => ids.includes(id))?.id;
      assert.ok(part, `a pin sits on ${ids[0]}, which its chapter doesn't show`);
      // The layout of the tags reads nothing of a spot but `screen`, and the middle of the view
      // will do.
      return { part, screen: [0, 0] };
    },
  }),
} as unknown as Surfaces;

/**
 * Just the fields that the tests read.
 */
interface Chapter {
  displayName: string;
  description: string;
  showObjects: Record<string, boolean>;
  synchronization: Record<string, { opacity: unknown }>;
  pickThroughObjects: Record<string, boolean>;
  visibilityLayers?: { layers: { objectIds: string[] }[] };
  hotspots: { objectId: string; title: string; description?: string }[];
  quizQuestions: { type: string }[];
}

const stories = samples(surfaces).map(({ document }) => document) as unknown as {
  displayName: string;
  sceneGraph: SceneObject[];
  chapters: Chapter[];
}[];

/**
 * The object itself comes first, then all its descendants.
 */
const all = (object: SceneObject): SceneObject[] => [object, ...(object.objects ?? []).flatMap(all)];

/** Every text that somebody reads, however deep it lies. */
function readable(value: unknown, name: string): string[] {
  // `name` is the key that the value lies under. Arrays hand theirs on, so strings in a list under
  // "caption" count as well.
  const isText = /^(displayName|title|label|markdown|description|caption|alt)$/.test(name);
  if (typeof value === "string") return value && isText ? [value] : [];
  if (Array.isArray(value)) return value.flatMap((item) => readable(item, name));
  // Null becomes an empty object, and numbers and booleans have no entries, so the walk ends
  // there.
  return Object.entries(value ?? {}).flatMap(([key, item]) => readable(item, key));
}

/** A story's labels and the pins of its questions. */
function pinsOf(value: unknown): { objectId: string; title: string }[] {
  if (!value || typeof value !== "object") return [];
  // The search stops at a pin and otherwise goes through arrays and objects alike.
  return "objectId" in value && "title" in value ? [value as never] : Object.values(value).flatMap(pinsOf);
}

for (const story of stories)
  describe(`the story "${story.displayName}"`, () => {
    const objects = story.sceneGraph.flatMap(all);
    // A repeated id collapses in the set, which then is smaller than the list.
    const ids = new Set(objects.map(({ objectId }) => objectId));

    it("names only objects that it has, each once", () => {
      assert.equal(ids.size, objects.length);
      for (const {
        displayName,
        showObjects,
        synchronization,
        pickThroughObjects,
        visibilityLayers,
        hotspots,
      } of story.chapters) {
        const named = [
          ...[showObjects, synchronization, pickThroughObjects].flatMap(Object.keys),
          ...(visibilityLayers?.layers.flatMap(({ objectIds }) => objectIds) ?? []),
          ...hotspots.map(({ objectId }) => objectId),
        ];
        // Comparing the unknown ids with an empty list makes a failure name them.
        assert.deepEqual(
          named.filter((id) => !ids.has(id)),
          [],
          displayName,
        );
      }
    });

    it("puts pins on the structures whose names they bear", () => {
      for (const { objectId, title } of story.chapters.flatMap(pinsOf)) {
        // Its body is see-through, so its pin sits on the nucleus.
        if (title === "Neutrophil") continue;
        // A title may leave out the side: "Temporal bone" may sit on "Left temporal bone".
        const names = [title, `Left ${title}`, `Right ${title}`].map((name) => name.toLowerCase());
        // Descendants count too, so a pin named after a group may sit on one of its parts.
        const bearers = objects.filter(({ displayName }) => names.includes(displayName.toLowerCase())).flatMap(all);
        // A title that no object bears passes, as there is nothing to compare it with.
        const isRight = !bearers.length || bearers.some((bearer) => bearer.objectId === objectId);
        assert.ok(isRight, `"${title}" sits on ${objectId}`);
      }
    });

    it("lets the clicks that answer its questions through whatever is see-through", () => {
      for (const { displayName, quizQuestions, synchronization, pickThroughObjects } of story.chapters) {
        if (!quizQuestions.some(({ type }) => type === "select-anatomy")) continue;
        // Whatever has an opacity entry counts as faint, whatever the value.
        const faint = Object.keys(synchronization).filter((id) => synchronization[id]?.opacity);
        assert.ok(
          faint.every((id) => pickThroughObjects[id]),
          displayName,
        );
      }
    });

    it("can be read in every language", () => {
      // The name "title" makes the story's own name count, though it lies under no key here.
      const texts = readable([story.displayName, story.sceneGraph, story.chapters], "title");
      for (const language of LANGUAGES)
        assert.deepEqual(
          [...new Set(texts)].filter((text) => !textIn(language, text) && !nameIn(language, text)),
          [],
          language,
        );
    });
  });

it("no id names two kinds of asset, because the phone app keeps assets by id alone", () => {
  // The ids of all kinds go into one list, where a second occurrence is a clash.
  const ids = ["geometryId", "morphId", "materialId", "transformId"].flatMap((kind) => [...assetIds(stories, kind)]);
  assert.deepEqual(
    ids.filter((id, index) => ids.indexOf(id) !== index),
    [],
  );
});

// Relies on the body being the first sample. Groups have neither geometry nor variants and aren't
// counted.
it("the body has more than 200 structures of its own", () => {
  assert.ok(
    stories[0].sceneGraph.flatMap(all).filter(({ geometryId, variants }) => geometryId ?? variants).length > 200,
  );
});
