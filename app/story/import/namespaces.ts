import { ErrandType } from "@app/engine/camera/camera.records";
import { type QuizQuestion, QuizQuestionType } from "../quiz/quiz-question";
import { ERRAND_KEY_PREFIX } from "../labels/label-errands";
import { copyRecord } from "@app/core/undo/state-patch";
import type { ChapterDefinition, ObjectFlags, RenderableRecord, SceneObjectRecord, Story } from "../open/story.records";

/** Old state id to new state id. */
export type NamespaceMap = Readonly<Record<string, string>>;

type FlagTables = Pick<
  Story,
  "availableObjects" | "showObjects" | "selectObjects" | "pickThroughObjects" | "synchronization"
>;

/** Replaces leading state ids, the longest first: one id may begin with another. */
export function renamespaceValue(text: string | null | undefined, map: NamespaceMap): string {
  return Object.keys(map)
    .sort((a, b) => b.length - a.length)
    .reduce((value, key) => (value.startsWith(key) ? map[key] + value.slice(key.length) : value), text ?? "");
}

/** The document with every object, asset and state under its new name. */
export function renamespaceStory(story: Story, map: NamespaceMap): Story {
  const rename = (text?: string | null) => renamespaceValue(text, map);
  // Only the copied state's own libraries were copied, not those of a state whose name merely begins with its name.
  const renameLibrary = (id: string) => id.replace(/^[^/]+/, (state) => map[state] ?? state);
  const renameKeys = <T>(record: Readonly<Record<string, T>> | null | undefined): Record<string, T> =>
    Object.fromEntries(Object.entries(record ?? {}).map(([key, value]) => [rename(key), value]));
  const renameFields = <T extends object>(record: T, fields: readonly (keyof T)[]): T => {
    const present = fields.filter((field) => record[field] !== undefined);
    return { ...record, ...Object.fromEntries(present.map((field) => [field, rename(record[field] as string)])) };
  };
  const renameTables = ({
    availableObjects,
    showObjects,
    selectObjects,
    pickThroughObjects,
    synchronization,
  }: FlagTables): Required<FlagTables> => ({
    availableObjects: renameKeys(availableObjects),
    showObjects: renameKeys(showObjects),
    selectObjects: renameKeys(selectObjects),
    pickThroughObjects: renameKeys(pickThroughObjects),
    synchronization: renameKeys(synchronization),
  });
  const renameRenderable = (record: RenderableRecord) => renameFields(record, ["geometryId", "materialId", "morphId"]);
  const renameObject = (record: SceneObjectRecord): SceneObjectRecord => ({
    ...renameFields(record, ["objectId", "displayName", "geometryId", "morphId", "materialId", "transformId"]),
    ...(record.renderables && { renderables: record.renderables.map(renameRenderable) }),
    ...(record.variants && { variants: record.variants.map((variant) => variant.map(renameRenderable)) }),
    ...(record.objects && { objects: record.objects.map(renameObject) }),
  });

  const stateIds = typeof story.stateId === "string" ? [story.stateId as string] : (story.stateId ?? []);
  const { assetLibraries, customData } = story;
  return {
    ...story,
    ...renameTables(story),
    stateId: stateIds.map((id) => map[id] ?? id),
    assetLibraries: {
      ...assetLibraries,
      tweens: (assetLibraries.tweens ?? []).map(renameLibrary),
      reflections: (assetLibraries.reflections ?? []).map(renameLibrary),
    },
    reflections: Object.fromEntries(Object.entries(story.reflections ?? {}).map(([key, id]) => [key, rename(id)])),
    chapters: story.chapters.map((chapter) => renameChapter(chapter, map, renameTables, renameKeys, rename)),
    sceneGraph: story.sceneGraph.map(renameObject),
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

type Rename = (text?: string | null) => string;

/** The objects to which the chapter's labels fly. */
function renameErrandValues(customData: ChapterDefinition["customData"], rename: Rename) {
  const entries = Object.entries(customData ?? {}).map(([key, value]) =>
    key.startsWith(ERRAND_KEY_PREFIX) && typeof value === "string" ? [key, rename(value)] : [key, value],
  );
  return customData && (Object.fromEntries(entries) as typeof customData);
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
    default:
      return question;
  }
}

function renameChapter(
  chapter: LegacyChapter,
  map: NamespaceMap,
  renameTables: (tables: FlagTables) => Required<FlagTables>,
  renameKeys: (record?: ObjectFlags) => ObjectFlags,
  rename: Rename,
): ChapterDefinition {
  const { colorRecipeObjects, timelineMap, labels, hotspots, visibilityLayers } = chapter;
  const renameErrand = (errand: { type: string; value: unknown }) =>
    errand.type === ErrandType.flyToChapter || errand.type === ErrandType.flyToObject
      ? { ...errand, value: rename(errand.value as string) }
      : errand;
  const renamed: LegacyChapter = {
    ...chapter,
    ...renameTables(chapter),
    customData: renameErrandValues(chapter.customData, rename),
    quizQuestions: chapter.quizQuestions?.map((question) => renameQuestion(question, rename)),
    colorRecipeObjects: colorRecipeObjects
      ? { xray: renameKeys(colorRecipeObjects.xray), highlight: renameKeys(colorRecipeObjects.highlight) }
      : {},
    timelineMap: timelineMap?.map((clip) => ({
      ...clip,
      data: { ...clip.data, timeline: map[clip.data?.timeline] ?? clip.data?.timeline },
    })),
    labels: (labels ?? []).map((label) => ({
      ...label,
      objectId: rename(label.objectId),
      states: label.states?.map((state) => ({ ...state, errands: state.errands?.map(renameErrand) })),
    })),
    hotspots: hotspots?.map((hotspot) =>
      hotspot.objectId ? { ...hotspot, objectId: rename(hotspot.objectId) } : hotspot,
    ),
    visibilityLayers: visibilityLayers?.layers
      ? {
          ...visibilityLayers,
          layers: visibilityLayers.layers.map((layer) => ({ ...layer, objectIds: layer.objectIds.map(rename) })),
        }
      : visibilityLayers,
  };
  return renamed;
}
