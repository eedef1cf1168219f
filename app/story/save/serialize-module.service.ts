/*
 * Assembles the document of the open story and gathers the ids of the libraries it uses.
 * `serialize` first decides which objects to trim, then applies that one map to both the scene
 * graph and the graph for the chapters' flags. Fields that depend on the assembled story, such as
 * its UI and state ids, follow afterwards, and renaming for a duplicate comes last. The other
 * methods supply single fields from the store, the live scene or the held document.
 */
import { Injectable, inject } from "@angular/core";
import { ClippingPlanesService } from "@app/engine/scene/clipping-planes.service";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { EngineParticlesState } from "@app/engine/particles/engine-particles.state";
import { type Graph, type ObjectTree, buildGraph, defaultGraphAccessors } from "@app/engine/nodes/graph";
import { SceneService } from "@app/engine/scene/scene.service";
import { QuizState } from "../quiz/quiz.state";
import { unique } from "@app/core/util/arrays";
import { removeAbsent } from "@app/core/util/records";
import { Store } from "@ngxs/store";
import type { Chapter } from "../chapters/chapter";
import { isChapterAnimated } from "../chapters/chapter-animation";
import { ChapterSerializerService } from "./chapter-serializer.service";
import { ChapterService } from "../chapters/chapter.service";
import { deepCopy } from "@app/core/util/deep-copy";
import type { TrimConfig } from "../modules/module.records";
import { type NamespaceMap, renamespaceStory } from "../import/namespaces";
import { type LiveObject, type TrimMap, indexDefinitions, serializeObjects } from "./scene-graph-serializer";
import { serializeSourceInfo } from "../open/source-info";
import { LABELS } from "../state-tokens";
import type { SceneObjectRecord, Story } from "../open/story.records";
import { StoryChaptersSelectors } from "../chapters/story-chapters.selectors";

export { STORY_FORMAT_VERSION } from "../open/story.records";

/** Writes the open story as one document: from the held document, the live scene and the edited states. */
@Injectable({ providedIn: "root" })
export class SerializeModuleService {
  private readonly store = inject(Store);
  private readonly sceneService = inject(SceneService);
  private readonly chapterService = inject(ChapterService);
  private readonly chapterSerializer = inject(ChapterSerializerService);
  private readonly clippingPlanesService = inject(ClippingPlanesService);

  serialize(
    version: string,
    namespaceMap: NamespaceMap,
    trimConfig: TrimConfig,
    duplicate: boolean,
    heldStory: Story,
    chapters: readonly Chapter[],
    chapterIdMap: Readonly<Record<string, string>>,
    includeCameraPositions = false,
  ): { story: Story } {
    // The document is built on a copy, so it shares no nested records with the held story.
    const held = deepCopy(heldStory);
    const trimmed = this.generateTrimObjectMap(trimConfig);
    const roots: readonly LiveObject[] = this.sceneService.getRootObjects();
    // The chapters must see the same trimmed tree as the scene graph below. Otherwise their flags
    // could name objects that the document lacks, and removed leaves would still vote on the flags
    // of their group.
    const graph = this.buildTrimmedGraph(roots, trimmed);
    const { labels } = this.store.selectSnapshot(LABELS);
    const options = { includeCameraPositions, includeContentBlocks: true };
    const sceneGraph = serializeObjects(roots, trimmed, indexDefinitions(held.sceneGraph));
    // The held fields come first, so those that aren't listed here survive the save and the listed
    // ones replace theirs.
    const story: Story = {
      ...held,
      sceneGraph,
      chapters: chapters.map((chapter) =>
        this.chapterSerializer.serializeChapter(version, graph, chapter, namespaceMap, labels, chapterIdMap, options),
      ),
      animation: this.serializeAnimation(chapters[0]),
      customData: {
        ...held.customData,
        particleSystems: this.store.selectSnapshot(EngineParticlesState.getParticleSystemsList),
      },
      sourceInfo: serializeSourceInfo(held.sourceInfo),
      quizSettings: this.serializeQuizSettings(),
      tweenParticleLookup: this.serializeParticleLookup(chapterIdMap),
      variantSchemas: this.serializeVariantSchemas(held.variantSchemas),
      version,
    };
    story.ui = this.serializeUI(story);
    story.assetLibraries = this.serializeAssetLibraries(held, chapters);
    // Needs the asset libraries from the line above. `getStateId` is handed over unbound, so it
    // must not use `this`.
    story.stateId = unique([
      ...Object.values(story.assetLibraries).flat().map(this.getStateId),
      ...this.getSceneGraphStateIds(sceneGraph),
    ]);
    // Renaming waits until the story is complete, so that it also reaches the ids collected last.
    const document = duplicate ? renamespaceStory(story, namespaceMap) : story;
    return { story: removeAbsent(document) };
  }

  serializeUI({ ui, chapters }: Story): Story["ui"] {
    // With several chapters the tour replaces the timeline controls. A single chapter keeps the
    // held settings.
    return chapters.length > 1 ? { ...ui, scrubber: false, playPause: false, tour: { chapters: true } } : { ...ui };
  }

  serializeAnimation(chapter?: Chapter): Story["animation"] {
    if (!chapter || !isChapterAnimated(chapter)) return {};
    // A chapter that doesn't mention `loop` does loop; just an explicit false stops it.
    return { play: { startTime: chapter.timelineMap[0].start, loop: chapter.loop !== false, numChapters: 1 } };
  }

  /** The objects to leave out: those that no chapter needs, and what the selected chapter's planes cut away. */
  generateTrimObjectMap({ graph: { unavailable, hidden, clipped } }: TrimConfig): TrimMap {
    // Without these two options the node states don't matter, and clipping alone decides.
    if (!unavailable && !hidden) return clipped ? this.getClippedObjects() : {};
    const trimmed: Record<string, boolean> = {};
    // The states of removed chapters are still there.
    const states = this.store.selectSnapshot(EngineNodesState.getAllNodeState) ?? {};
    const chapterIds = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds);
    for (const node of chapterIds.flatMap((id) => Object.values(states[id] ?? {}))) {
      const { objectId, available, shown, shownSetByTween } = node;
      // With both options on, either reason is enough to keep the object: one that is available
      // stays even if it is hidden.
      const isNeeded = (unavailable && available) || (hidden && (shown || shownSetByTween));
      // One chapter that needs the object settles it, whatever the order. Unneeded, needed,
      // unneeded gives true, false and again false, because a stored false can't turn back into
      // true.
      trimmed[objectId] = trimmed[objectId] !== false && !isNeeded;
      // Showing an object doesn't show its groups, and a trimmed group would take the object with it.
      if (hidden && shown && available) this.keepAncestors(objectId, trimmed);
    }
    // The clipped objects are spread last, so an object that the planes cut away is removed even
    // if a chapter needs it.
    return clipped ? { ...trimmed, ...this.getClippedObjects() } : trimmed;
  }

  getClippedObjects(): TrimMap {
    const settings = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterClippingPlanes);
    const planes = settings ? this.clippingPlanesService.createWorldClippingPlanes(settings) : [];
    // Without planes there is nothing to cut, so no leaf has to be tested.
    if (!planes.length) return {};
    // Just leaves are tested, so a group stays in the document even when the planes cut away
    // everything in it.
    const clipped = this.sceneService
      .getLeaves()
      .filter((object) => this.sceneService.isObjectCulledByClip(object, planes));
    return Object.fromEntries(clipped.map(({ objectId }) => [objectId, true]));
  }

  /** A copy of the tree without the marked objects; the live objects stay as they are. */
  trimObjects(object: LiveObject, trimmed: TrimMap): ObjectTree | undefined {
    // Must follow the same rule as `serializeObject`, so that the graph and the saved records hold
    // the same objects.
    if (trimmed[object.objectId] === true) return undefined;
    const children = (object.children ?? [])
      .map((child) => this.trimObjects(child, trimmed))
      .filter((child) => child !== undefined);
    // A group that loses its children remains, with an empty list.
    return { objectId: object.objectId, children };
  }

  getReflectionLibraries(reflections: Readonly<Record<string, string>> = {}): string[] {
    // Takes the first two parts of a dotted id as the library's path: `studio.day.soft` becomes
    // `studio/day`.
    return Object.values(reflections).map((id) => id.split(".").slice(0, 2).join("/"));
  }

  getSceneGraphStateIds(roots: readonly SceneObjectRecord[]): string[] {
    // The namespace is what precedes the first hyphen, `demo` for `demo-skin`. A root without an
    // id yields an empty string, which is filtered out.
    return roots.map(({ objectId = "" }) => objectId.split("-")[0]).filter(Boolean);
  }

  getStateId(libraryId: string): string {
    return libraryId.split("/")[0];
  }

  private keepAncestors(objectId: string, trimmed: Record<string, boolean>): void {
    const object = this.sceneService.getObjects().get(objectId);
    // Overwrites a true that a group may have got already, and the false then holds for the
    // chapters still to come. An object that isn't in the scene has no parents to keep.
    for (let group = object?.parent; group; group = group.parent) trimmed[group.objectId] = false;
  }

  private buildTrimmedGraph(roots: readonly LiveObject[], trimmed: TrimMap): Graph {
    const trees = roots.map((root) => this.trimObjects(root, trimmed)).filter((tree) => tree !== undefined);
    return buildGraph(trees, defaultGraphAccessors());
  }

  /** Each schema opens with the theme that its objects wear now. */
  private serializeVariantSchemas(schemas: Story["variantSchemas"] = {}): Story["variantSchemas"] {
    const objects = this.sceneService.getObjects();
    // An object that is missing or has no variant can't contradict a theme, and a theme without
    // objects counts as worn.
    const isWorn = ({ objectVariants = {} }: { objectVariants?: Record<string, number> }) =>
      Object.entries(objectVariants).every(([id, variant]) => (objects.get(id)?.variant ?? variant) === variant);
    const written = Object.entries(schemas).map(([name, schema]) => {
      const { themes = [], defaultSelection = 0 } = schema;
      // The default is tested first and kept while it fits, since several themes can match the
      // same objects. A default that points to no theme is left as it is, too.
      const isUnchanged = !themes[defaultSelection] || isWorn(themes[defaultSelection]);
      // If the default no longer fits, the first matching theme takes its place. When none
      // matches, `findIndex` gives -1 and the schema is written unchanged.
      const selection = isUnchanged ? -1 : themes.findIndex(isWorn);
      return [name, selection < 0 ? schema : { ...schema, defaultSelection: selection }];
    });
    return written.length ? Object.fromEntries(written) : undefined;
  }

  private serializeQuizSettings(): Story["quizSettings"] {
    return this.store.selectSnapshot(QuizState.hasQuiz)
      ? this.store.selectSnapshot(QuizState.getQuizSettings)
      : undefined;
  }

  /** Under the ids that the chapters get in the document, whether or not the state knows them already. */
  private serializeParticleLookup(chapterIdMap: Readonly<Record<string, string>>): Story["tweenParticleLookup"] {
    const lookup = this.store.selectSnapshot(EngineParticlesState.getTweenParticleLookup);
    // With `{ a: "b" }` as the map, the entries of chapter `a` are written under `b`; an id that
    // isn't in the map stays.
    return Object.fromEntries(Object.entries(lookup).map(([id, entries]) => [chapterIdMap[id] ?? id, entries]));
  }

  private serializeAssetLibraries(held: Story, chapters: readonly Chapter[]): Story["assetLibraries"] {
    // Collected from the chapters being saved, so lights that were added since the story was
    // opened are included. The held ones are appended below, and `unique` drops the repeats.
    const lights = chapters.flatMap((chapter) => this.chapterService.getChapterLightLibraries(chapter));
    const reflections = chapters.flatMap((chapter) => this.chapterService.getChapterReflectionLibraries(chapter));
    return {
      ...held.assetLibraries,
      lights: unique([...lights, ...(held.assetLibraries?.lights ?? [])]),
      tweens: held.assetLibraries?.tweens ?? [],
      reflections: unique([...this.getReflectionLibraries(held.reflections), ...reflections]),
    };
  }
}
