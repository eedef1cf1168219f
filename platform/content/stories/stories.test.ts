import assert from "node:assert/strict";
import { describe, it } from "node:test";
import { assetIds } from "../../offline-files.ts";
import { bodyParts } from "../anatomy/body.ts";
import { LANGUAGES, nameIn } from "../translations/names.ts";
import { textIn } from "../translations/texts.ts";
import { bodyStory } from "./body.ts";
import type { SceneObject } from "./document.ts";
import { heartStory } from "./heart.ts";
import { skeletonStory } from "./skeleton.ts";
import type { Surfaces } from "./surfaces.ts";

const known = new Set(bodyParts().map(({ id }) => id));
const surfaces = {
  spot(part: string) {
    assert.ok(known.has(part), `a label sits on ${part}, which doesn't exist`);
    return { primitiveIndex: 3, pos: [0, 0, 0], dir: [0, 0, 1] };
  },
} as unknown as Surfaces;

interface Chapter {
  displayName: string;
  description: string;
  showObjects: Record<string, boolean>;
  synchronization: Record<string, unknown>;
  pickThroughObjects: Record<string, boolean>;
  visibilityLayers?: { layers: { objectIds: string[] }[] };
  hotspots: { objectId: string; title: string; description?: string }[];
}

const stories = [bodyStory(surfaces), heartStory(surfaces), skeletonStory(surfaces)] as unknown as {
  displayName: string;
  sceneGraph: SceneObject[];
  chapters: Chapter[];
}[];

const all = (object: SceneObject): SceneObject[] => [object, ...(object.objects ?? []).flatMap(all)];

/** Every text that somebody reads, however deep it lies. */
function readable(value: unknown, name: string): string[] {
  const isText = /^(displayName|title|label|markdown|description|caption|alt)$/.test(name);
  if (typeof value === "string") return value && isText ? [value] : [];
  if (Array.isArray(value)) return value.flatMap((item) => readable(item, name));
  return Object.entries(value ?? {}).flatMap(([key, item]) => readable(item, key));
}

for (const story of stories)
  describe(`the story "${story.displayName}"`, () => {
    const objects = story.sceneGraph.flatMap(all);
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
        assert.deepEqual(
          named.filter((id) => !ids.has(id)),
          [],
          displayName,
        );
      }
    });

    it("can be read in every language", () => {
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
  const ids = ["geometryId", "morphId", "materialId", "transformId"].flatMap((kind) => [...assetIds(stories, kind)]);
  assert.deepEqual(
    ids.filter((id, index) => ids.indexOf(id) !== index),
    [],
  );
});

it("the body has more than 200 structures of its own", () => {
  assert.ok(
    stories[0].sceneGraph.flatMap(all).filter(({ geometryId, variants }) => geometryId ?? variants).length > 200,
  );
});
