/*
 * Joins an imported story to the open one, so that one scene graph serves the chapters of both.
 * The graphs are merged before the chapters are rewritten, because the report of that merge says
 * which ids were copied, which objects moved to another group and which stand on one side alone.
 * The chapters then pass through a chain of small functions that build new records instead of
 * changing the ones they get. Their order matters, since later steps look ids up under the names
 * that earlier ones gave.
 */
import { type PaintRecipe, recipeParameterNames } from "@app/core/color/paint-recipe";
import { unique } from "@app/core/util/arrays";
import { fillMissingFlags } from "@app/engine/nodes/graph";
import { keepLights } from "../chapters/light-libraries";
import { ParticleId } from "@app/engine/particles/particle-id";
import type { ParticleSystemDefinition, TweenParticleLookup } from "@app/engine/particles/particle.records";
import { ExportType } from "@app/core/environment/environment.types";
import { getUuid, idWithPrefix } from "@app/core/util/ids";
import { deepEqual } from "fast-equals";
import { deepCopy } from "@app/core/util/deep-copy";
import { type ObjectParents, findEarlierCopies, mergeSceneGraphs } from "./merge-scene-graphs";
import { renameChapter, renameVariants } from "./namespaces";
import { mergeSourceInfo } from "../open/source-info";
import { getContentTypeFromId, stripJsonExtension } from "../open/story-document";
import type {
  AssetLibraries,
  ChapterDefinition,
  ObjectFlags,
  SceneObjectRecord,
  Story,
  VariantSchemas,
} from "../open/story.records";

/**
 * A caller of the merge can supply its own ids for chapters and particle systems this way. Copied
 * objects and renamed variants use idWithPrefix directly.
 */
type IdMaker = (prefix?: string) => string;

const makeId: IdMaker = (prefix) => (prefix ? idWithPrefix(prefix) : getUuid());

function mergeLibraries(first?: Partial<AssetLibraries>, second?: Partial<AssetLibraries>): AssetLibraries {
  const merge = (kind: keyof AssetLibraries) => unique([...(first?.[kind] ?? []), ...(second?.[kind] ?? [])]);
  return { lights: merge("lights"), tweens: merge("tweens"), reflections: merge("reflections") };
}

/** Keys without an owner get that of their own story, so that the two sides can't mean different things by one name. */
function nameReflections({ reflections = {} }: Story, storyId: string): Record<string, string> {
  const id = stripJsonExtension(storyId);
  // A bookmark's whole id is the owner, for other content just the last part of the path:
  // "x/heart" gives "heart". Without a slash lastIndexOf returns -1, so the slice starts at 0 and
  // keeps everything.
  const owner = getContentTypeFromId(id) === ExportType.Bookmark ? id : id.slice(id.lastIndexOf("/") + 1);
  // A key with a slash counts as owned, so merging a merged story again doesn't put a second owner
  // in front. With the owner "heart", "k1" becomes "heart/k1".
  return Object.fromEntries(
    Object.entries(reflections).map(([key, value]) => [key.includes("/") ? key : `${owner}/${key}`, value]),
  );
}

/**
 * The false entries are spread last and override what the chapter said. The ids come from
 * findUnique, which names the highest objects alone, so what lies below them gets no entry here.
 */
function hideObjects(chapter: ChapterDefinition, objectIds: readonly string[]): ChapterDefinition {
  const hidden = Object.fromEntries(objectIds.map((id) => [id, false]));
  return {
    ...chapter,
    availableObjects: { ...chapter.availableObjects, ...hidden },
    showObjects: { ...chapter.showObjects, ...hidden },
    selectObjects: { ...chapter.selectObjects, ...hidden },
    pickThroughObjects: { ...chapter.pickThroughObjects, ...hidden },
  };
}

/** The value of the nearest object upwards that has one. */
function inherit<T>(id: string, parents: ObjectParents, read: (id: string) => T | null | undefined): T | undefined {
  // The search starts at the object itself, so its own value wins over a group's. False is a value
  // and ends the search; null and undefined let it go on upwards.
  for (let above: string | undefined = id; above !== undefined; above = parents.get(above)) {
    const value = read(above);
    if (value !== undefined && value !== null) return value;
  }
  return undefined;
}

/** Writes down what the objects inherit from their groups, for those that come to stand below another one. */
function keepInherited(chapter: ChapterDefinition, ids: readonly string[], parents: ObjectParents): ChapterDefinition {
  // A moved object without a flag, below a group with true, gets true; if nothing on the path has
  // a flag, it gets the fallback. The parents must be those of the imported story, for which the
  // flags were written.
  const fillFlags = (flags: ObjectFlags = {}, missing: boolean): ObjectFlags => ({
    ...flags,
    ...Object.fromEntries(ids.map((id) => [id, inherit(id, parents, (above) => flags[above]) ?? missing])),
  });
  const recipes: Record<string, PaintRecipe> = chapter.synchronization ?? {};
  // Each parameter is looked up separately, so an object may take one from itself and another from
  // a group. False is written where none is set, because inherit would stop at it, while a gap
  // would let the new group's paint through.
  const getPaint = (id: string): PaintRecipe =>
    Object.fromEntries(
      recipeParameterNames.map((name) => [name, inherit(id, parents, (above) => recipes[above]?.[name]) ?? false]),
    );
  return {
    ...chapter,
    availableObjects: fillFlags(chapter.availableObjects, true),
    showObjects: fillFlags(chapter.showObjects, false),
    pickThroughObjects: fillFlags(chapter.pickThroughObjects, false),
    synchronization: {
      ...recipes,
      ...Object.fromEntries(ids.map((id) => [id, { ...recipes[id], ...getPaint(id) }])),
    },
  };
}

/** Layers that name a group go on with what the group doesn't hold here. */
function keepLayers(chapter: ChapterDefinition, outside: ReadonlyMap<string, string[]>): ChapterDefinition {
  const { visibilityLayers } = chapter;
  if (!visibilityLayers?.layers) return chapter;
  // The group's own id stays, since it may still hold other parts. With "a" and "b" outside "g",
  // the list ["g"] becomes ["g", "a", "b"].
  const layers = visibilityLayers.layers.map((layer) => ({
    ...layer,
    objectIds: (layer.objectIds ?? []).flatMap((id) => [id, ...(outside.get(id) ?? [])]),
  }));
  return { ...chapter, visibilityLayers: { ...visibilityLayers, layers } };
}

/** As a chapter is read: one that doesn't say what is available offers what it shows. */
function nameAvailable(chapter: ChapterDefinition, { sceneGraph }: Story): ChapterDefinition {
  // A single entry, even false, counts as a statement. This has to run before hideObjects, whose
  // entries would make the table look filled in.
  if (Object.keys(chapter.availableObjects ?? {}).length) return chapter;
  const rootIds = sceneGraph.map(({ objectId = "" }) => objectId).filter(Boolean);
  return { ...chapter, availableObjects: fillMissingFlags(rootIds, chapter.showObjects, undefined) };
}

/**
 * Ids without a copy come back as they are, null and undefined as an empty string.
 */
const useCopy = (copies: ReadonlyMap<string, string>) => (id?: string | null) => copies.get(id ?? "") ?? id ?? "";

/** The chapter with the copies in place of the objects that the open story has in another form. */
function useCopies(chapter: ChapterDefinition, copies: ReadonlyMap<string, string>): ChapterDefinition {
  if (!copies.size) return chapter;
  const renamed = renameChapter(chapter, useCopy(copies));
  const { customData } = renamed;
  // Entries that the chapter already had win, and renameChapter has updated their values. If "a"
  // led to "a_1" and "a_1" is now copied to "a_1_2", both lead to "a_1_2", so findEarlierCopies
  // can match either id later.
  const objectCopies = { ...Object.fromEntries(copies), ...customData?.objectCopies };
  return { ...renamed, customData: { ...customData, objectCopies } };
}

/** The story with the copies of an earlier import in place of its own objects. */
function useEarlierCopies(story: Story, copies: ReadonlyMap<string, string>): Story {
  const rename = useCopy(copies);
  const renameObject = (record: SceneObjectRecord): SceneObjectRecord => ({
    ...record,
    ...(record.objectId && { objectId: rename(record.objectId) }),
    ...(record.objects && { objects: record.objects.map(renameObject) }),
  });
  // mergeSceneGraphs then meets these objects under ids that the open story holds, and can share
  // them instead of copying again.
  return {
    ...story,
    sceneGraph: story.sceneGraph.map(renameObject),
    chapters: story.chapters.map((chapter) => useCopies(chapter, copies)),
    variantSchemas: renameVariants(story.variantSchemas, rename),
  };
}

/** Object id to the variant that shows at first, such as a colour of the skin. */
function getWornVariants({ variantSchemas }: Story): Record<string, number> {
  // Without a default selection the first theme counts. A missing theme or table ends up as
  // undefined, which Object.assign skips; where two schemas name one object, the later wins.
  const themes = Object.values(variantSchemas ?? {}).map((schema) => schema.themes?.[schema.defaultSelection ?? 0]);
  return Object.assign({}, ...themes.map((theme) => theme?.objectVariants)) as Record<string, number>;
}

/** Choices such as skins. Where both stories have some of one name, the imported ones get a longer name. */
function mergeVariants(current: VariantSchemas = {}, imported: VariantSchemas = {}): VariantSchemas {
  const own = Object.values(current);
  // Schemas are compared by their themes alone, whatever their names, so a choice that the open
  // story has isn't added twice.
  const added = Object.entries(imported)
    .filter(([, { themes }]) => !own.some((schema) => deepEqual(schema.themes, themes)))
    .map(([name, schema]) => [name in current ? idWithPrefix(name) : name, schema]);
  return { ...current, ...Object.fromEntries(added) };
}

interface MergedParticles {
  systems: ParticleSystemDefinition[];
  /** The imported story's ids to those in the merged one. */
  ids: Record<string, string>;
}

function mergeParticles(current: Story, imported: Story, createId: IdMaker): MergedParticles {
  const systems = [...(current.customData?.particleSystems ?? [])];
  const held = new Map(systems.map((system) => [system.id, system]));
  const ids: Record<string, string> = {};
  for (const system of imported.customData?.particleSystems ?? []) {
    const other = held.get(system.id);
    // An equal system is shared. It gets no entry in the ids, so assignParticles leaves its id
    // alone.
    if (other && deepEqual(other, system)) continue;
    const id = other ? ParticleId.generateParticleId(system.id, () => createId()) : system.id;
    ids[system.id] = id;
    systems.push(other ? { ...deepCopy(system), id } : system);
  }
  return { systems, ids };
}

function assignParticles(chapter: ChapterDefinition, ids: Readonly<Record<string, string>>): ChapterDefinition {
  const { customData } = chapter;
  if (!customData?.particleSystems) return chapter;
  return {
    ...chapter,
    customData: { ...customData, particleSystems: customData.particleSystems.map((id) => ids[id] ?? id) },
  };
}

function createParticleLookup(chapters: readonly ChapterDefinition[]): TweenParticleLookup {
  // Leads from a chapter's id and the root of a particle id to the full id. It has to be built
  // from the finished chapters, after both kinds of id have been renewed.
  const entries = chapters.map(({ id, customData }) => {
    const systems = customData?.particleSystems ?? [];
    return [id, Object.fromEntries(systems.map((system) => [ParticleId.getParticleIdRoot(system), system]))] as const;
  });
  return Object.fromEntries(entries.filter(([, systems]) => Object.keys(systems).length));
}

/**
 * The version that sorts first as text is taken. If either story has none, neither has the result.
 */
function mergeVersions(first?: string, second?: string): string | undefined {
  if (!first || !second) return undefined;
  return first < second ? first : second;
}

/**
 * The open story with the imported one's chapters after its own. Each side's chapters hide what only the other side
 * brings, so that every chapter looks as it did in its own story.
 */
export function mergeImportedStory(
  current: Story,
  currentId: string,
  added: Story,
  importedId: string,
  createId: IdMaker = makeId,
): Story {
  // Comes first, because the worn variants, the graph and the chapters below must all use the ids
  // of the copies that serve again.
  const imported = useEarlierCopies(added, findEarlierCopies(current, added.sceneGraph));
  const [worn, importedWorn] = [current, imported].map(getWornVariants);
  // An object without an entry counts as wearing variant 0. A difference keeps mergeSceneGraphs
  // from sharing the object between the stories.
  const isWornAlike = (id: string) => (worn[id] ?? 0) === (importedWorn[id] ?? 0);
  const graph = mergeSceneGraphs(current.sceneGraph, imported.sceneGraph, isWornAlike);
  const collect = (sets: Record<string, Set<string>>) => Object.values(sets).flatMap((ids) => [...ids]);
  const particles = mergeParticles(current, imported, createId);
  const record = { id: stripJsonExtension(importedId), timestamp: Date.now() };
  const ownChapters = current.chapters
    .map((chapter) => nameAvailable(keepLights(chapter, current), current))
    .map((chapter) => hideObjects(chapter, collect(graph.objectIdsUniqueToNew)));
  // useCopies comes before keepInherited, because objectIdsMoved and newParents hold the new ids.
  // hideObjects comes after it, so that inherited flags are read before false is written over
  // them.
  const newChapters = imported.chapters
    .map((chapter) => nameAvailable(keepLights(chapter, imported), imported))
    .map((chapter) => keepInherited(useCopies(chapter, graph.copies), graph.objectIdsMoved, graph.newParents))
    .map((chapter) => keepLayers(chapter, graph.objectIdsOutside))
    .map((chapter) => hideObjects(chapter, collect(graph.objectIdsUniqueToOriginal)))
    .map((chapter) => assignParticles(chapter, particles.ids))
    .map((chapter) => ({
      ...chapter,
      id: createId("chapter"),
      createdFrom: [record, ...(chapter.createdFrom ?? [])],
    }));
  const chapters = [...ownChapters, ...newChapters];
  // Fields not named here come from the open story. A reflection key that both have takes the
  // imported value. Imported variants are renamed before they are merged, so that their tables
  // name the copies.
  return {
    ...current,
    assetLibraries: mergeLibraries(current.assetLibraries, imported.assetLibraries),
    chapters,
    sceneGraph: graph.sceneGraph,
    customData: { ...current.customData, particleSystems: particles.systems },
    reflections: { ...nameReflections(current, currentId), ...nameReflections(imported, importedId) },
    stateId: unique([...(current.stateId ?? []), ...(imported.stateId ?? [])]),
    tweenParticleLookup: createParticleLookup(chapters),
    quizSettings: current.quizSettings ?? imported.quizSettings,
    variantSchemas: mergeVariants(
      current.variantSchemas,
      renameVariants(imported.variantSchemas, useCopy(graph.copies)),
    ),
    sourceInfo: mergeSourceInfo(current.sourceInfo, imported.sourceInfo),
    version: mergeVersions(current.version, imported.version),
  };
}
