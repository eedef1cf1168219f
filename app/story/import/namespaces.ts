/*
 * Gives objects, assets and states other names wherever a story or chapter mentions them.
 * renamespaceStory turns a map of state ids into a rename function and hands it down through the
 * scene graph, the flag tables, the variants and the chapters. renameChapter and renameVariants
 * accept any such function, so an import can also use them to swap single object ids for those of
 * copies. The records passed in stay as they are; changed ones are rebuilt around the new names.
 */
import { ErrandType } from "@app/engine/camera/camera.records";
import { type QuizQuestion, QuizQuestionType } from "../quiz/quiz-question";
import { ERRAND_KEY_PREFIX } from "../labels/label-errands";
import { copyRecord } from "@app/core/undo/state-patch";
import type {
  ChapterDefinition,
  ObjectFlags,
  RenderableRecord,
  SceneObjectRecord,
  Story,
  VariantSchemas,
} from "../open/story.records";

/** Old state id to new state id. */
export type NamespaceMap = Readonly<Record<string, string>>;

/**
 * Stories and chapters both carry these tables, so renameTables can serve either.
 */
type FlagTables = Pick<
  Story,
  "availableObjects" | "showObjects" | "selectObjects" | "pickThroughObjects" | "synchronization"
>;

/** What may follow a state's id. In a path, a hyphen belongs to the id of another state. */
const AFTER_STATE = /^(?:$|[/.]|-[^/]*$)/;

/** Replaces the leading state id, the longest that stands there whole: one id may begin with another. */
export function renamespaceValue(text: string | null | undefined, map: NamespaceMap): string {
  const value = text ?? "";
  // With "heart" and "heart-beat" in the map, both fit the text "heart-beat", since a hyphen may
  // follow an id; sorting by length lets "heart-beat" win. If the map has "heart" alone,
  // "heart-beat/valve" stays as it is, because a slash follows the hyphen.
  const state = Object.keys(map)
    .sort((a, b) => b.length - a.length)
    .find((id) => value.startsWith(id) && AFTER_STATE.test(value.slice(id.length)));
  return state ? map[state] + value.slice(state.length) : value;
}

/**
 * The renamers used here turn absent text into an empty string, so code that must keep a field
 * absent has to check before it calls.
 */
type Rename = (text?: string | null) => string;

/**
 * A missing table becomes an empty one. If two keys get the same new name, the later value wins.
 */
function renameKeys<T>(record: Readonly<Record<string, T>> | null | undefined, rename: Rename): Record<string, T> {
  return Object.fromEntries(Object.entries(record ?? {}).map(([key, value]) => [rename(key), value]));
}

function renameTables(tables: FlagTables, rename: Rename): Required<FlagTables> {
  return {
    availableObjects: renameKeys(tables.availableObjects, rename),
    showObjects: renameKeys(tables.showObjects, rename),
    selectObjects: renameKeys(tables.selectObjects, rename),
    pickThroughObjects: renameKeys(tables.pickThroughObjects, rename),
    synchronization: renameKeys(tables.synchronization, rename),
  };
}

/**
 * The schemas keep their names; the object ids in their themes change. Undefined stays undefined,
 * so a story without variants doesn't gain an empty table.
 */
export function renameVariants(schemas: VariantSchemas | undefined, rename: Rename): VariantSchemas | undefined {
  const renamed = Object.entries(schemas ?? {}).map(([name, { themes = [], ...schema }]) => [
    name,
    {
      ...schema,
      themes: themes.map((theme) => ({ ...theme, objectVariants: renameKeys(theme.objectVariants, rename) })),
    },
  ]);
  return schemas && Object.fromEntries(renamed);
}

/** The document with every object, asset and state under its new name. */
export function renamespaceStory(story: Story, map: NamespaceMap): Story {
  const rename = (text?: string | null) => renamespaceValue(text, map);
  const renameFields = <T extends object>(record: T, fields: readonly (keyof T)[]): T => {
    // Undefined fields are left out, or rename would add them as empty strings.
    const present = fields.filter((field) => record[field] !== undefined);
    return { ...record, ...Object.fromEntries(present.map((field) => [field, rename(record[field] as string)])) };
  };
  const renameRenderable = (record: RenderableRecord) => renameFields(record, ["geometryId", "materialId", "morphId"]);
  // An object can name what it draws in its own fields, in renderables or in variants, so the ids
  // in all three are renamed, then those of the objects below it.
  const renameObject = (record: SceneObjectRecord): SceneObjectRecord => ({
    ...renameFields(record, ["objectId", "displayName", "geometryId", "morphId", "materialId", "transformId"]),
    ...(record.renderables && { renderables: record.renderables.map(renameRenderable) }),
    ...(record.variants && { variants: record.variants.map((variant) => variant.map(renameRenderable)) }),
    ...(record.objects && { objects: record.objects.map(renameObject) }),
  });

  // A document may hold a single id as plain text instead of a list.
  const stateIds = typeof story.stateId === "string" ? [story.stateId as string] : (story.stateId ?? []);
  const { assetLibraries, customData } = story;
  // State ids and timelines are replaced by exact match, the other names by the state id they
  // begin with. Reflections keep their keys and get new values, and the library's lights pass
  // through unchanged.
  return {
    ...story,
    ...renameTables(story, rename),
    stateId: stateIds.map((id) => map[id] ?? id),
    assetLibraries: {
      ...assetLibraries,
      tweens: (assetLibraries.tweens ?? []).map(rename),
      reflections: (assetLibraries.reflections ?? []).map(rename),
    },
    reflections: Object.fromEntries(Object.entries(story.reflections ?? {}).map(([key, id]) => [key, rename(id)])),
    chapters: story.chapters.map((chapter) => renameChapter(chapter, rename, (timeline) => map[timeline] ?? timeline)),
    sceneGraph: story.sceneGraph.map(renameObject),
    variantSchemas: renameVariants(story.variantSchemas, rename),
    customData: {
      ...customData,
      particleSystems: (customData?.particleSystems ?? []).map((system) =>
        // Only systems with a legacy material carry texture paths of their own.
        system.material && !("workflow" in system.material)
          ? { ...system, textures: system.textures?.map((texture) => ({ ...texture, src: rename(texture.src) })) }
          : { ...system },
      ),
    },
  };
}

interface LegacyLabel {
  objectId?: string;
  states?: { errands?: { type: string; value: unknown }[] }[];
}

interface LegacyChapter extends ChapterDefinition {
  colorRecipeObjects?: { xray?: ObjectFlags; highlight?: ObjectFlags };
  labels?: LegacyLabel[];
}

/** The objects to which the chapter's labels fly, and the copies that its animations move. */
function renameCustomData(customData: ChapterDefinition["customData"], rename: Rename) {
  // Other custom data passes through, as do errand values that aren't text.
  const entries = Object.entries(customData ?? {}).map(([key, value]) =>
    key.startsWith(ERRAND_KEY_PREFIX) && typeof value === "string" ? [key, rename(value)] : [key, value],
  );
  // The keys are ids from the story that was imported, and findEarlierCopies compares them with
  // such a story again. The values are ids in this scene graph, so they alone are renamed.
  const copies = customData?.objectCopies && {
    objectCopies: Object.fromEntries(Object.entries(customData.objectCopies).map(([id, copy]) => [id, rename(copy)])),
  };
  return customData && ({ ...Object.fromEntries(entries), ...copies } as typeof customData);
}

/** The objects that a question asks for or pins its labels on. */
function renameQuestion(question: QuizQuestion, rename: Rename): QuizQuestion {
  switch (question.type) {
    case QuizQuestionType.SelectAnatomy:
      return { ...question, data: { ...question.data, correctAnswer: question.data.correctAnswer.map(rename) } };
    case QuizQuestionType.LabelAnatomy: {
      const options = question.data.options.map(({ value, label }) => ({
        value,
        label: copyRecord(label, { objectId: rename(label.objectId) }),
      }));
      return { ...question, data: { ...question.data, options } };
    }
    // Questions of other types come back as the same object.
    default:
      return question;
  }
}

/** The chapter with other names for the objects that it shows, paints, labels and asks for. */
export function renameChapter(
  chapter: LegacyChapter,
  rename: Rename,
  renameTimeline = (timeline: string): string => timeline,
): ChapterDefinition {
  const { colorRecipeObjects, timelineMap, labels, hotspots, annotations, visibilityLayers } = chapter;
  // Without the check, a hotspot or annotation that hangs on no object would get an empty
  // objectId.
  const renameAnchor = <T extends { objectId?: string }>(label: T): T =>
    label.objectId ? { ...label, objectId: rename(label.objectId) } : label;
  // The value of an errand has no fixed type, so it is treated as an id for these two types alone.
  const renameErrand = (errand: { type: string; value: unknown }) =>
    errand.type === ErrandType.flyToChapter || errand.type === ErrandType.flyToObject
      ? { ...errand, value: rename(errand.value as string) }
      : errand;
  // The new tables follow the spread and so replace the old ones. Missing tables, labels and
  // colorRecipeObjects come out empty rather than absent. Timelines have a renamer of their own
  // that leaves them alone by default, so swapping object ids for copies doesn't touch them.
  const renamed: LegacyChapter = {
    ...chapter,
    ...renameTables(chapter, rename),
    customData: renameCustomData(chapter.customData, rename),
    quizQuestions: chapter.quizQuestions?.map((question) => renameQuestion(question, rename)),
    colorRecipeObjects: colorRecipeObjects
      ? {
          xray: renameKeys(colorRecipeObjects.xray, rename),
          highlight: renameKeys(colorRecipeObjects.highlight, rename),
        }
      : {},
    timelineMap: timelineMap?.map((clip) => ({
      ...clip,
      data: { ...clip.data, timeline: renameTimeline(clip.data?.timeline) },
    })),
    labels: (labels ?? []).map((label) => ({
      ...label,
      objectId: rename(label.objectId),
      states: label.states?.map((state) => ({ ...state, errands: state.errands?.map(renameErrand) })),
    })),
    hotspots: hotspots?.map(renameAnchor),
    annotations: annotations?.map(renameAnchor),
    visibilityLayers: visibilityLayers?.layers
      ? {
          ...visibilityLayers,
          layers: visibilityLayers.layers.map((layer) => ({ ...layer, objectIds: layer.objectIds?.map(rename) })),
        }
      : visibilityLayers,
  };
  return renamed;
}
