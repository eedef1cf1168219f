import { getLocalBaseDirectory } from "@app/engine/page-globals";
import { withMediaBaseUrl } from "@app/core/util/media-url";
import { ExportType } from "@app/core/environment/environment.types";
import { environment } from "@app/core/environment/environment";
import { idWithPrefix, newChapterId } from "@app/core/util/ids";
import { normalizeModelId } from "@app/core/util/model-id";
import { isServiceUrl } from "@app/core/util/service-url";
import { buildContentBlocks } from "../blocks/content-blocks";
import {
  type Annotation,
  type Hotspot,
  STORY_FORMAT_VERSION,
  type SceneObjectRecord,
  type Story,
} from "./story.records";

/** Platform content has a path as its id, a saved model a plain name. */
export function getContentTypeFromId(id: string): ExportType {
  return id.includes("/") ? ExportType.Module : ExportType.Bookmark;
}

export const stripJsonExtension = normalizeModelId;

/**
 * Removes null members in place, at any depth: older documents write null for what they don't have. Lists of numbers
 * keep theirs, since points and colours are read by position.
 */
function removeNulls(record: object): void {
  const fields = record as Record<string, unknown>;
  for (const name in fields) {
    const value = fields[name];
    if (value === null && !Array.isArray(record)) delete fields[name];
    if (typeof value !== "object" || value === null) continue;
    if (Array.isArray(value) && value.includes(null) && !value.some((item) => typeof item === "number")) {
      fields[name] = value.filter((item) => item !== null);
    }
    removeNulls(fields[name] as object);
  }
}

/**
 * Gives, in place, a new id to every object that has the id of a group above it: walks along the ids would never end.
 * Two groups may also hold each other's id in different places.
 */
function separateNestedIds(sceneGraph: readonly SceneObjectRecord[]): void {
  const childrenById = new Map<string | undefined, SceneObjectRecord[]>();
  const collect = ({ objectId, objects = [] }: SceneObjectRecord): void => {
    const children = childrenById.get(objectId) ?? [];
    childrenById.set(objectId, children);
    for (const child of objects) {
      children.push(child);
      collect(child);
    }
  };
  const visited = new Set<string | undefined>();
  const above = new Set<string | undefined>();
  const visit = (id: string | undefined): void => {
    if (visited.has(id)) return;
    visited.add(id);
    above.add(id);
    for (const child of childrenById.get(id) ?? []) {
      if (above.has(child.objectId)) {
        child.objectId = idWithPrefix(child.objectId);
        childrenById.set(child.objectId, child.objects ?? []);
      }
      visit(child.objectId);
    }
    above.delete(id);
  };
  sceneGraph.forEach(collect);
  for (const id of [...childrenById.keys()]) visit(id);
}

/** Fails for anything that can't be opened, before it takes the place of what is open, and defuses its URLs. */
export function checkStory(story: unknown, id: string): Story {
  if (typeof story === "object" && story) removeNulls(story);
  const { chapters, sceneGraph } = (story ?? {}) as Partial<Story>;
  const isRecord = (value: unknown) => typeof value === "object" && value !== null;
  if (!Array.isArray(chapters) || !chapters.length || !chapters.every(isRecord) || !Array.isArray(sceneGraph)) {
    throw new Error(`The document of "${id}" is no story: expected a scene graph and at least one chapter.`);
  }
  removeServiceUrls(chapters);
  separateNestedIds(sceneGraph);
  return story as Story;
}

/** Names of the fields that hold URLs, themselves or in what lies below them. */
export const URL_FIELD = /^(?:urls?|thumbnails?|snapshot|src|actionSrc)$/;

/** Empties, in place, every stored URL that would make the reader's browser call the web service. */
function removeServiceUrls(record: object, holdsUrls = false): void {
  const fields = record as Record<string, unknown>;
  for (const name in fields) {
    const value = fields[name];
    if (typeof value === "object" && value) removeServiceUrls(value, holdsUrls || URL_FIELD.test(name));
    else if (typeof value === "string" && (holdsUrls || URL_FIELD.test(name)) && isServiceUrl(value)) fields[name] = "";
  }
}

function mapTexts<T>(value: T, map: (text: string) => string): T {
  if (typeof value === "string") return map(value) as T;
  if (Array.isArray(value)) return value.map((item: unknown) => mapTexts(item, map)) as T;
  if (typeof value !== "object" || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, mapTexts(item, map)])) as T;
}

/** Gives every chapter an id that can name a field of a record, which "__proto__" can't, and in offline builds leads media paths into the local directory. */
export function normalizeStory(story: Story): Story {
  const chapters = story.chapters.map((chapter) =>
    chapter.id && !(chapter.id in {}) ? chapter : { ...chapter, id: newChapterId() },
  );
  const complete = { ...story, chapters };
  if (!environment.offline) return complete;
  return mapTexts(complete, (text) => (text.startsWith("/") ? withMediaBaseUrl(getLocalBaseDirectory(), text) : text));
}

/** Notes at the front of the document's history what it was made from. */
export function addContentRecord(sourceId: string, story: Story): void {
  story.createdFrom = [{ id: normalizeModelId(sourceId), timestamp: Date.now() }, ...(story.createdFrom ?? [])];
}

/** A document from before versions in today's form: its texts and legends become content blocks. */
export function upgradeStory(story: Story): Story {
  if (story.version) return story;
  const upgradeLabel = <T extends Hotspot | Annotation>(label: T): T => ({
    ...label,
    contentBlocks: buildContentBlocks(label.contentBlocks, label.description),
  });
  const chapters = story.chapters.map((chapter) => ({
    ...chapter,
    contentBlocks: buildContentBlocks(chapter.contentBlocks, chapter.description, chapter.legend),
    ...(chapter.hotspots && { hotspots: chapter.hotspots.map(upgradeLabel) }),
    ...(chapter.annotations && { annotations: chapter.annotations.map(upgradeLabel) }),
  }));
  return { ...story, chapters, version: STORY_FORMAT_VERSION };
}
