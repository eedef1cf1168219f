/*
 * Tests a story through the real actions: opening, editing, saving, undoing and importing, with a
 * bench that supplies the store, an engine and control over requests and loads. Most tests open a
 * sample document, dispatch actions and compare either the saved document or the bench's `look`
 * with an earlier one. Many are about timing, so they hold back a load or slip an action into an
 * import and then check which result wins. Where work goes on after a dispatch has finished, they
 * wait with `vi.waitFor` or for the promise from `bench.built()`, which has to be requested before
 * the dispatch.
 */
import { TestBed } from "@angular/core/testing";
import { AnimationService } from "../chapters/animation.service";
import { SetActiveChapter, UpdateNodesPaint, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { SetPostProcessingEffects } from "@app/engine/engine.actions";
import { EngineParticlesActions } from "@app/engine/particles/engine-particles.actions";
import { SceneService } from "@app/engine/scene/scene.service";
import { VisibilityLayersService } from "@app/stage/layers/visibility-layers.service";
import type { Chapter } from "../chapters/chapter";
import { BLUE_RECIPE } from "@app/core/color/recipe-presets";
import { getQuestionsFromChapters } from "../quiz/quiz-order";
import { QuizActions } from "../quiz/quiz.actions";
import { QuizState } from "../quiz/quiz.state";
import { ExportType } from "@app/core/environment/environment.types";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { ThumbnailUrls } from "@app/core/http/thumbnail-urls";
import { defaultBackground, getBackgroundCss } from "@app/core/color/background-gradient";
import { LegacyVisibilityLayersService } from "@app/stage/layers/legacy-visibility-layers.service";
import { checkStory } from "./story-document";
import { EMPTY, firstValueFrom } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock, richTextBlocksFromMarkdown } from "../blocks/content-blocks";
import { RemoveLabel, SetLabelOffset } from "../labels/labels.actions";
import { MessageService } from "@app/core/events/message.service";
import { TrimConfig } from "../modules/module.records";
import { SerializeModuleService } from "../save/serialize-module.service";
import { LabelsState } from "../labels/labels.state";
import { ChapterEditingService } from "../chapters/chapter-editing.service";
import {
  DuplicateAnExistingChapter,
  RecordCamera,
  RemoveChapter,
  ReorderChapters,
  SelectChapter,
  SetChapterClippingPlanes,
  SetChapterTimelineWithDataFromTheEngine,
  UpdateTimelineMapArray,
  SetTheContentBlocks,
  SetTheCurrentGroupLayersPosition,
  SetTheLights,
} from "../chapters/story-chapters.actions";
import { StoryChaptersState } from "../chapters/story-chapters.state";
import {
  ImportSuccess,
  ReorderLoadChunks,
  SetIncomingStoryId,
  SetStoryLightLibs,
  SetTheStoryID,
} from "./story.actions";
import type { Story } from "./story.records";
import { mergeImportedStory } from "../import/merge-stories";
import { StoryState } from "./story.state";
import { createOldestStory, createStory } from "../testing/sample-stories";
import { createStoryBench } from "../testing/story-bench";
import { QuizQuestionType } from "../quiz/quiz-question";
import { UndoService } from "../undo/undo.service";

/**
 * Replaced before each test, so the helpers below read it when they are called and not when they
 * are defined.
 */
let bench: Awaited<ReturnType<typeof createStoryBench>>;

beforeEach(async () => {
  bench = await createStoryBench();
});
afterEach(() => vi.restoreAllMocks());

const getChapters = () => bench.store.selectSnapshot(StoryChaptersState.getStoryChapters);
/**
 * The cast hides that an unknown id gives `undefined`, so tests have to name a chapter that exists
 * at that moment.
 */
const getChapter = (id: string) => getChapters().find((chapter) => chapter.id === id) as Chapter;
/**
 * `firstValueFrom` rejects when an observable completes without a value; the default lets such a
 * dispatch resolve too.
 */
const run = (action: object) => firstValueFrom(bench.store.dispatch(action), { defaultValue: undefined });

describe("saving and opening again", () => {
  // The first round may turn an old document into today's form. The second one opens what was
  // saved from that form, and so finds losses that show only in the saved document.
  it.each([
    ["a document of today", createStory],
    ["a document from before versions", createOldestStory],
  ])("changes nothing that shows: %s", async (_, create: () => Story) => {
    await bench.open(create());
    const before = bench.look();
    await bench.open(bench.save());
    expect(bench.look()).toEqual(before);
    await bench.open(bench.save());
    expect(bench.look()).toEqual(before);
  });

  it("keeps the cuts of clipping planes that are switched off, and keeps them off", async () => {
    await bench.open(createStory());
    const { clips } = getChapter("chapter-1").clippingPlanes;
    // The left cut is switched on by itself, while the `false` of the action switches the planes
    // off as a whole. After the save its own flag is off too, and the progress of 0.4 shows that
    // the cut was kept.
    const left = { ...clips.left, enabled: true, progress: 0.4 };
    await run(new SetChapterClippingPlanes("chapter-1", { ...clips, left }, false, true));
    await bench.open(bench.save());
    expect(getChapter("chapter-1").clippingPlanes).toMatchObject({
      enabled: false,
      clips: { left: { enabled: false, progress: 0.4 } },
    });
  });

  it("opens with the variants that its objects wore", async () => {
    const story = createStory();
    const skin = story.sceneGraph[0].objects!.find(({ objectId }) => objectId === "demo-skin")!;
    const renderable = { geometryId: "demo/skin", materialId: "demo/m" };
    // The three variants may look the same, because the test reads nothing but the index of the
    // one that is worn.
    skin.variants = [[renderable], [renderable], [renderable]];
    const themes = [0, 1, 2].map((variant) => ({ title: `${variant}`, objectVariants: { "demo-skin": variant } }));
    story.variantSchemas = { skin: { title: "Skin", defaultSelection: 1, themes } };
    await bench.open(story);
    const getSkin = () => bench.engine.story!.anatomySceneGraph.anatomyObjects.get("demo-skin")!;
    // Wearing the default must not change the schema, so the first save gives back what was
    // opened.
    expect(bench.save().variantSchemas).toEqual(story.variantSchemas);
    // Set on the engine's object and not by an action: the save has to ask the engine what is
    // worn. If it kept the default of 1, the reopened story would show that instead of 2.
    getSkin().variant = 2;
    await bench.open(bench.save());
    expect(getSkin().variant).toBe(2);
  });

  it("offers the skins of the body that the chapter shows", async () => {
    // The two skins have the same object id but different geometry, so the merge can't let both
    // stories share one object.
    const [male, female] = ["demo/skin", "other/skin"].map((geometryId) => {
      const story = createStory();
      story.sceneGraph[0].objects!.find(({ objectId }) => objectId === "demo-skin")!.geometryId = geometryId;
      story.variantSchemas = {
        skin: { title: "Skin", themes: [{ title: "Light", objectVariants: { "demo-skin": 0 } }] },
      };
      return story;
    });
    // The group stays available while its skin doesn't, so the second imported chapter should
    // offer no skin.
    female.chapters[1].availableObjects = { "demo-root": true, "demo-skin": false };
    await bench.open(mergeImportedStory(male, "abc", female, "def"));
    const offered = [];
    for (const { id } of getChapters()) {
      await run(new SetActiveChapter(id));
      const schema = bench.store.selectSnapshot(StoryState.getVariantSchema("skin"));
      offered.push(Object.keys(schema?.themes[0].objectVariants ?? {}));
    }
    // The imported skin gets an id of its own that starts with the old one. The first three
    // chapters offer the original, the fourth and sixth the copy, and the fifth nothing.
    const copy = expect.stringMatching(/^demo-skin_./);
    expect(offered).toEqual([["demo-skin"], ["demo-skin"], ["demo-skin"], [copy], [], [copy]]);
  });

  it("lets imported chapters wear the skin that they had in a copy of the open story", async () => {
    const themes = [0, 1].map((variant) => ({ title: `${variant}`, objectVariants: { "demo-skin": variant } }));
    // The stories are equal except for the theme that shows at first: variant 0 in the open one
    // and variant 1 in the imported one.
    const [light, dark] = [0, 1].map((defaultSelection) => ({
      ...createStory(),
      variantSchemas: { skin: { title: "Skin", defaultSelection, themes } },
    }));
    await bench.open(mergeImportedStory(light, "abc", dark, "def"));
    const worn = [];
    for (const { id } of getChapters()) {
      await run(new SetActiveChapter(id));
      const nodes = Object.values(bench.store.selectSnapshot(EngineNodesState.getAvailableNodes));
      // Collects the skin under its old id and under copies of it. One entry per chapter in the
      // result also shows that no chapter has two skins available at once.
      worn.push(nodes.filter(({ objectId }) => objectId.startsWith("demo-skin")).map(({ variant }) => variant));
    }
    expect(worn).toEqual([[0], [0], [0], [1], [1], [1]]);
  });

  it.each([
    ["a cut that is made after a save", false],
    ["a stored cut without one", true],
  ])("gives the clipping planes their boundary: %s", async (_, isStored) => {
    const boundary = { xmin: 0, xmax: 2, ymin: 0, ymax: 2, zmin: 0, zmax: 2 };
    // A fixed boundary makes the expected numbers independent of the geometry that the bench has.
    vi.spyOn(TestBed.inject(SceneService), "getSceneBoundary").mockReturnValue(boundary);
    const story = createStory();
    const clip = { clipId: 0, enabled: true, fade: false, fadeDistance: 0, progress: 0.4 };
    // The stored case has a cut from the start; the other starts without cuts and gets its first
    // one from the action below.
    story.chapters[0].clippingPlanes = { clips: isStored ? { left: clip } : {}, boundary: undefined };
    await bench.open(story);
    const { clips } = getChapter("chapter-1").clippingPlanes;
    if (!isStored) await run(new SetChapterClippingPlanes("chapter-1", { ...clips, left: clip }, true, true));
    // The boundary may arrive after the story has opened or the action has finished, so saving is
    // repeated until it is there.
    await vi.waitFor(() => expect(bench.save().chapters[0].clippingPlanes?.boundary).toEqual(boundary));
  });

  it("keeps nothing of removed labels, also of those that older saves left behind", async () => {
    const story = createStory();
    const [first] = story.chapters;
    // A label is saved as an open and a closed state, and `shown` is false in the closed one.
    const closedHalves = first.hotspots!.filter(({ shown }) => !shown);
    // Puts two more copies of each closed state in front, and one whose id belongs to no open
    // state. None of them may become a label of its own.
    first.hotspots!.unshift(...closedHalves, ...closedHalves, { ...closedHalves[0], id: "removed" });
    await bench.open(story);
    // `toMatchObject` also compares the length of an array, so a third label would fail here.
    expect(bench.store.selectSnapshot(LabelsState.getLabels)).toMatchObject([
      { id: "label-1", shown: true },
      { id: "label-2", shown: true },
    ]);
    await run(new RemoveLabel({ id: "label-1" }));
    // Both states of the removed label must be gone, while the other label keeps one of each.
    expect(bench.save().chapters[0].hotspots!.map(({ id, shown }) => [id, shown])).toEqual([
      ["label-2", true],
      ["label-2", false],
    ]);
  });

  it("turns about the look point of a starting position that names no other centre", async () => {
    await bench.open(createStory());
    const camera = { ...getChapter("chapter-1").camera.location, look: { x: 1, y: 2, z: 3 } };
    await run(new RecordCamera("chapter-1", camera, { x: 9, y: 9, z: 9 }));
    // The second recording names no centre and must clear the 9, 9, 9 of the first. Otherwise the
    // camera would go on turning about a point that no longer belongs to its position.
    await run(new RecordCamera("chapter-1", camera));
    const { flyTo, cameraRotationCenter } = bench.save().chapters[0];
    expect([flyTo, cameraRotationCenter]).toEqual([camera, undefined]);
  });

  it("trims what only a removed chapter needed", async () => {
    const story = createStory();
    // From here on the first chapter shows the heart alone, so what else is kept could be there
    // just for the two chapters that are removed next.
    story.chapters[0].showObjects = { "demo-heart": true };
    await bench.open(story);
    for (const id of ["chapter-2", "chapter-3"]) await run(new RemoveChapter(getChapter(id)));
    const config = new TrimConfig();
    config.graph.hidden = true;
    const trimmed = TestBed.inject(SerializeModuleService).generateTrimObjectMap(config);
    // In this map `true` means that the object is trimmed.
    expect(trimmed).toMatchObject({ "demo-heart": false, "demo-lung": true, "demo-marker": true });
  });

  it("trims no hidden group that holds a shown object", async () => {
    const story = createStory();
    story.chapters = [{ ...story.chapters[0], showObjects: {} }];
    await bench.open(story);
    // The last object that has a parent; the test needs some shown object inside a group,
    // whichever it is.
    const leaf = [...bench.engine.story!.anatomySceneGraph.anatomyObjects.values()].findLast(({ parent }) => parent)!;
    await run(new UpdateNodesShown(true, [leaf.objectId]));
    const config = new TrimConfig();
    config.graph.hidden = true;
    const trimmed = TestBed.inject(SerializeModuleService).generateTrimObjectMap(config);
    // Trimming the parent would take the shown object with it, so both have to stay.
    expect([trimmed[leaf.objectId], trimmed[leaf.parent!.objectId]]).toEqual([false, false]);
    // Without this check a map that trims nothing at all would pass.
    expect(Object.values(trimmed)).toContain(true);
  });

  it("opens a document that has null for its absent fields", async () => {
    const story = createStory();
    // Nulls stand in fields, in lists and in lists within list entries, since each place is read
    // by different code.
    const hotspots = [{ ...story.chapters[0].hotspots?.[0], title: null, type: null, className: null, theme: null }];
    const contentBlocks = [{ type: "images", images: [null] }, null];
    Object.assign(story, { tweenParticleLookup: null, reflections: null, sourceInfo: { references: null } });
    Object.assign(story.chapters[0], { media: null, legend: null, annotations: null, hotspots, contentBlocks });
    // A null among the scene objects must be skipped when the graph is walked.
    story.sceneGraph[0].objects!.push(null as never);
    await bench.open(checkStory(story, "abc"));
    // Each null gives the same as an absent field. The block of images is dropped as well, because
    // its one image was null.
    expect(getChapter("chapter-1")).toMatchObject({
      media: {},
      legend: [],
      labels: [{ title: "" }],
      contentBlocks: [],
    });
    // Source information with nothing but a null list is saved as none.
    expect(bench.save().sourceInfo).toBeUndefined();
  });

  it("opens a document in which objects have the id of a group above them", async () => {
    const group = (objectId: string, ...objects: Story["sceneGraph"]) => ({ objectId, objects });
    const story = createStory();
    // Here a contains b, which contains another a; c contains d in one place and d contains c in
    // another. A walk that finds children by id alone would never end.
    story.sceneGraph = [
      group("a", group("b", group("a", { objectId: "leaf" }))),
      group("c", group("d")),
      group("d", group("c", { objectId: "leaf" })),
    ];
    await bench.open(checkStory(story, "abc"));
    const states = bench.store.selectSnapshot(EngineNodesState.getAllNodeState) ?? {};
    // The tree has nine entries but five different ids. Seven states mean that repeats are neither
    // all merged nor all kept apart.
    expect(Object.keys(states["chapter-1"])).toHaveLength(7);
  });

  it("finds what a chapter offers of groups that are repeated beside themselves, however deep they are nested", async () => {
    const story = createStory();
    let nested: Story["sceneGraph"][number] = { objectId: "40" };
    for (let level = 39; level >= 0; level--) {
      // Each level holds the next id twice, once bare and once with everything below it. Code that
      // visits the children again for each repeat doubles its work per level, up to 2 to the power
      // of 40, and would not finish.
      nested = { objectId: `${level}`, objects: [{ objectId: `${level + 1}` }, nested] };
    }
    story.sceneGraph = [nested];
    await bench.open(checkStory(story, "abc"));
    // 0 is switched off and 39 on. 40 gets its availability from 39 above it, and the groups from
    // 0 to 38 count as available because they hold 39, which makes all 41.
    const { nodes } = TestBed.inject(SceneService).createViewGraph({ availableObjects: { "0": false, "39": true } });
    const available = [...nodes.values()].filter(({ boolState }) => boolState["available"]);
    expect([nodes.size, available.length]).toEqual([41, 41]);
  });

  it("opens and saves a document whose ids are names that every object has", async () => {
    // On a plain object, a lookup of these names finds inherited members even if nothing was
    // stored, so a check for a missing entry goes wrong.
    const names = { "demo-left": "constructor", "demo-lung": "toString", "chapter-2": "__proto__" };
    // Replacing the quoted ids in the JSON text renames keys and references together. `JSON.parse`
    // then creates `__proto__` as an ordinary own property, which an object literal would not.
    const text = Object.entries(names).reduce(
      (story, [id, name]) => story.replaceAll(`"${id}"`, `"${name}"`),
      JSON.stringify(createStory()),
    );
    await bench.open(checkStory(JSON.parse(text), "abc"));
    const look = bench.look();
    await bench.open(checkStory(bench.save(), "abc"));
    expect(bench.look()).toEqual(look);
  });

  it("opens and saves a document whose questions and layers lack their lists", async () => {
    const story = createStory();
    // One question of each type without its answer data, so that the code for each type has to
    // cope with the gap.
    const questions = Object.values(QuizQuestionType).map((type) => ({ id: type, type, questionPrompt: [] }));
    const unlabelled = { id: "unlabelled", type: QuizQuestionType.LabelAnatomy, data: { options: [{ value: "a" }] } };
    Object.assign(story.chapters[0], {
      quizQuestions: [...questions, unlabelled],
      visibilityLayers: { layers: [{ name: "Empty" }] },
    });
    await bench.open(story);
    // Opening is not enough: the missing lists must not stop the chapter while its model becomes
    // ready either.
    await vi.waitFor(() => expect(getChapter("chapter-1").readyState.model).toBe(true));
    expect(bench.save().chapters[0].quizQuestions).toHaveLength(5);
  });

  it("opens a document whose paint holds a null", async () => {
    const story = createStory();
    const [id] = Object.keys(story.chapters[0].showObjects ?? {});
    // The null colour must neither stop the opening nor cost the opacity beside it.
    story.chapters[0].synchronization = { [id]: { opacity: 0.5, tintColor: null } } as never;
    await bench.open(story);
    expect(bench.store.snapshot().engineNodes.nodeState["chapter-1"][id].paint.opacity.value).toBe(0.5);
  });

  it("keeps objects where the document places them, wherever an animation has left them", async () => {
    await bench.open(createStory());
    const { sceneGraph } = bench.save();
    for (const { sceneNode } of bench.engine.story!.anatomySceneGraph.anatomyObjects.values()) {
      // Changes the engine's nodes directly, as a running animation does. A save that read the
      // current positions would store a moment of the animation as the object's place.
      sceneNode.position[0] += 3;
      sceneNode.scale[1] = 2;
    }
    expect(bench.save().sceneGraph).toEqual(sceneGraph);
  });
});

describe("undo", () => {
  // Functions, because some actions are made from the current chapter and must not be created
  // before the edits ahead of them are done.
  const edits: [string, () => object[]][] = [
    ["text", () => [new SetTheContentBlocks("chapter-1", richTextBlocksFromMarkdown("New"), true)]],
    ["a label's place", () => [new SetLabelOffset("label-1", [1, 2])]],
    ["a removed label", () => [new RemoveLabel({ id: "label-1" })]],
    ["paint", () => [new UpdateNodesPaint(BLUE_RECIPE, ["demo-heart"])]],
    ["hidden objects", () => [new UpdateNodesShown(false, ["demo-thorax"])]],
    [
      "the whole drag of a clipping plane",
      () => {
        const { clips } = getChapter("chapter-1").clippingPlanes;
        // A drag sends many positions, but asks for an undo step just with the last one.
        const drag = (progress: number, record: boolean) =>
          new SetChapterClippingPlanes("chapter-1", { ...clips, left: { ...clips.left, progress } }, true, record);
        // One undo must go from 0.3 to the state before 0.1; stopping at 0.2 would mean that each
        // movement was recorded.
        return [drag(0.1, false), drag(0.2, false), drag(0.3, true)];
      },
    ],
  ];
  /** What may happen between an edit and its undo, and leaves the edited chapter in another place. */
  const moves: [string, () => Promise<unknown>][] = [
    ["nothing", async () => undefined],
    ["the chapters were moved", () => run(new ReorderChapters(0, 2))],
    ["a chapter was removed", () => run(new RemoveChapter(getChapter("chapter-2")))],
    [
      "the chapter was duplicated and moved",
      async () => {
        const chapter = getChapter("chapter-1");
        await run(new DuplicateAnExistingChapter(createStory(), chapter, "copy", {}));
        await run(new ReorderChapters(0, 3));
        // The copy can come to the front, and undo works on the selected chapter, so the original
        // is selected again.
        await run(new SelectChapter(chapter));
      },
    ],
  ];

  it.each(moves)("steps back and forth exactly after this: %s", async (_, move) => {
    await bench.open(createStory());
    // Finds the chapter by id, since the moves above change its position.
    const look = () => (bench.look() as { chapters: { id: string }[] }).chapters.find(({ id }) => id === "chapter-1");
    // Seven views in the end: the one before all edits and one after each of the six.
    const looks = [look()];
    for (const [, create] of edits) {
      for (const action of create()) await run(action);
      looks.push(look());
    }
    // Two equal views would let an undo that does nothing pass.
    expect(new Set(looks.map((view) => JSON.stringify(view))).size).toBe(looks.length);
    await move();
    const others = () =>
      getChapters()
        .filter(({ id }) => id !== "chapter-1")
        .map(({ readyState: _, ...chapter }) => chapter);
    const untouched = others();
    const undo = TestBed.inject(UndoService);
    // Expects the views before the last one, newest first; the redo below then goes from the
    // second view to the last.
    for (const view of looks.slice(0, -1).reverse()) {
      await undo.undo();
      expect(look()).toEqual(view);
    }
    for (const view of looks.slice(1)) {
      await undo.redo();
      expect(look()).toEqual(view);
    }
    // Going back at once must keep the single steps, so that one redo leads to the first edit and
    // not to the end.
    await undo.undoAll();
    expect(look()).toEqual(looks[0]);
    await undo.redo();
    expect(look()).toEqual(looks[1]);
    // Neither undo nor redo may touch the other chapters, wherever the edited one stands now.
    expect(others()).toEqual(untouched);
  });

  it("hides again what a slider of the layers brought back", async () => {
    await bench.open(createStory());
    const getGroups = () => getChapter("chapter-1").sliderLayers.currentLayerGroups ?? [];
    // The layer group is worked out after the story has opened, and the slider needs it.
    await vi.waitFor(() => expect(getGroups()).toHaveLength(1));
    const layers = TestBed.inject(VisibilityLayersService);
    layers.initObservables();
    const slide = (position: number) =>
      layers.syncLayerGroupsToState("chapter-1", [{ ...getGroups()[0], position }], true);
    const looks = [bench.look()];
    // The views are: 0 as opened, 1 with the lung hidden, 2 with the slider at 0, and 3 with the
    // slider back at 1.
    for (const step of [() => run(new UpdateNodesShown(false, ["demo-lung"])), () => slide(0), () => slide(1)]) {
      await step();
      looks.push(bench.look());
    }
    // The slider has shown the lung again, so its return to 1 doesn't restore view 1. Two undos
    // have to, which means that a step remembers single objects and not just the slider's
    // position.
    expect(looks[3]).not.toEqual(looks[1]);
    const undo = TestBed.inject(UndoService);
    await undo.undo();
    await undo.undo();
    expect(bench.look()).toEqual(looks[1]);
    await undo.redo();
    expect(bench.look()).toEqual(looks[2]);
    await undo.undoAll();
    expect(bench.look()).toEqual(looks[0]);
  });

  it("leaves single objects alone when the layers of another group move", async () => {
    const story = createStory();
    // One layer for each of two objects, which become two groups that can move independently.
    const layers = ["demo-lung", "demo-skin"].map((id) => ({ name: id, objectIds: [id] }));
    story.chapters[0].visibilityLayers = { layers };
    await bench.open(story);
    const getGroups = () => getChapter("chapter-1").sliderLayers.currentLayerGroups ?? [];
    await vi.waitFor(() => expect(getGroups()).toHaveLength(2));
    const service = TestBed.inject(VisibilityLayersService);
    service.initObservables();
    await run(new UpdateNodesShown(false, ["demo-lung"]));
    const shown = () => {
      const nodes = bench.store.snapshot().engineNodes.nodeState["chapter-1"];
      return [nodes["demo-lung"].shown, nodes["demo-skin"].shown];
    };
    for (const position of [0, 1]) {
      // Passes the skin's group alone. The lung, which was hidden by hand, has to stay hidden at
      // both positions.
      service.syncLayerGroupsToState("chapter-1", [{ ...getGroups()[1], position }], true);
      expect(shown()).toEqual([false, position === 1]);
    }
    // Takes back the move from 0 to 1, which hides the skin again and leaves the lung as it was.
    await TestBed.inject(UndoService).undo();
    expect(shown()).toEqual([false, false]);
    // The same must hold when the position is set by an action instead of through the service.
    for (const position of [0, 1]) {
      await run(new SetTheCurrentGroupLayersPosition("chapter-1", [{ ...getGroups()[1], position }], true));
      expect(shown()).toEqual([false, position === 1]);
    }
  });

  it("shows nothing that the chapter doesn't offer while a layer is dragged", async () => {
    const story = createStory();
    // The layer names the whole group, though the chapter doesn't offer the lung inside it.
    Object.assign(story.chapters[0], {
      visibilityLayers: { layers: [{ name: "Chest", objectIds: ["demo-thorax"] }] },
      availableObjects: { "demo-root": true, "demo-lung": false },
      showObjects: { "demo-root": true, "demo-lung": false },
      ui: { config: { trimVisibilityLayers: false } },
    });
    await bench.open(story);
    const getGroups = () => getChapter("chapter-1").sliderLayers.currentLayerGroups ?? [];
    await vi.waitFor(() => expect(getGroups()).toHaveLength(1));
    const objects = bench.engine.story!.anatomySceneGraph.anatomyObjects;
    for (const position of [0, 1]) {
      // Writes to the engine's scene without going through the store, so the limits of the chapter
      // have to be applied here as well. At position 1 the left part shows, but the lung doesn't.
      TestBed.inject(VisibilityLayersService).syncLayerGroupsToScene([{ ...getGroups()[0], position }]);
      expect(["demo-left", "demo-lung"].map((id) => objects.get(id)!.shown)).toEqual([position === 1, false]);
    }
  });

  it("hides again what the single layers slider brought back", async () => {
    const story = createStory();
    const layers = ["demo-skin", "demo-lung", "demo-heart"].map((id) => ({ name: id, objectIds: [id] }));
    story.chapters[0].visibilityLayers = { initIndex: 1, layers };
    await bench.open(story);
    await vi.waitFor(() => expect(getChapter("chapter-1").sliderLayers.currentLayers?.layers).toHaveLength(3));
    const slider = TestBed.inject(LegacyVisibilityLayersService);
    slider.initObservables();
    const isLungShown = () => bench.store.snapshot().engineNodes.nodeState["chapter-1"]["demo-lung"].shown;
    // Gives the slider a known place first, so that its next move is a real change.
    slider.syncLayersToState("chapter-1", 1, 0.5);
    await run(new UpdateNodesShown(false, ["demo-lung"]));
    // This move shows the lung again. The undo must return it to hidden, as the user had left it,
    // and not to what the slider's earlier place would show.
    slider.syncLayersToState("chapter-1", 0, 0);
    expect(isLungShown()).toBe(true);
    await TestBed.inject(UndoService).undo();
    expect(isLungShown()).toBe(false);
  });

  it("takes back nothing of another chapter", async () => {
    await bench.open(createStory());
    await run(new SetTheContentBlocks("chapter-1", richTextBlocksFromMarkdown("One"), true));
    await run(new SelectChapter(getChapter("chapter-2")));
    await run(new SetTheContentBlocks("chapter-2", richTextBlocksFromMarkdown("Two"), true));
    // Called while the second chapter is selected: its text goes back to that of the sample,
    // whereas the edit in the first chapter stays.
    await TestBed.inject(UndoService).undoAll();
    expect(getChapter("chapter-1").contentBlocks).toMatchObject([{ markdown: "One" }]);
    expect(getChapter("chapter-2").contentBlocks).toMatchObject([{ markdown: "Text of Inside" }]);
  });
});

describe("chapters keep to themselves", () => {
  it("although one is a copy with the other's labels and questions", async () => {
    const story = createStory();
    const [original] = story.chapters;
    original.quizQuestions = story.chapters.flatMap(({ quizQuestions = [] }) => quizQuestions);
    // The clone has the same label and question ids but shares no objects, so a change that
    // reaches both chapters can't come from the test's own data.
    story.chapters = [original, { ...structuredClone(original), id: "copy" }];
    await bench.open(story);
    const getPlaces = (chapterId: string) =>
      bench.store
        .selectSnapshot(LabelsState.getLabels)
        .filter((label) => label.chapterId === chapterId)
        .map(({ offset }) => offset);
    const before = getPlaces(original.id);
    expect(getPlaces("copy")).toEqual(before);
    // Looked up by chapter, because the copy's label must have got another id than the original's
    // for the edit to reach one of them alone.
    const copied = bench.store.selectSnapshot(LabelsState.getLabels).findLast((label) => label.chapterId === "copy")!;
    await run(new SetLabelOffset(copied.id, [1, 2]));
    expect(getPlaces(original.id)).toEqual(before);
    expect(getPlaces("copy")).toContainEqual([1, 2]);
    const questions = bench.store.selectSnapshot(QuizState.getAllQuestions);
    expect(questions).toHaveLength(2);
    // With equal ids, an answer to one question would count for the other too.
    expect(questions[0].id).not.toBe(questions[1].id);
  });

  it("also when the engine refuses a copy", async () => {
    await bench.open(createStory());
    // Gives the chapter a particle lookup to copy, so that one left behind by the failed copy
    // would show in the save.
    await run(new EngineParticlesActions.SetLookupForChapter("chapter-1", { beat: "blood" }));
    const [before, lookup] = [bench.look(), bench.save().tweenParticleLookup];
    vi.spyOn(bench.engine.story!, "createChapter").mockImplementation(() => {
      throw new Error("No room");
    });
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    TestBed.inject(ChapterEditingService).duplicateChapter(getChapters()[0]);
    // The service isn't awaited; its message is the sign that the attempt is over.
    await vi.waitFor(() => expect(show).toHaveBeenCalledWith("The chapter could not be copied completely."));
    // The copy must be taken out again from the store when the engine has no such chapter, or the
    // positions in the two lists would no longer match.
    expect(bench.look()).toEqual(before);
    expect(bench.save().tweenParticleLookup).toEqual(lookup);
  });

  it("and a copy comes to the front once it is loaded, unless its author has gone on", async () => {
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const field = document.body.appendChild(document.createElement("input"));
    // Runs also when an expectation fails, so the field can't take the focus in a later test.
    onTestFinished(() => field.remove());
    // Stops a duplication between its two halves: the copy stands in the store, but its load is
    // held until `goOn` has run. Returns the chapter that is selected in the end.
    const copyDuring = async (goOn: () => unknown, fails = false) => {
      await bench.open(createStory());
      await run(new SelectChapter(getChapter("chapter-1")));
      const loading = Promise.withResolvers<never>();
      bench.loadChapter.mockReturnValueOnce(loading.promise);
      const copying = run(new DuplicateAnExistingChapter(createStory(), getChapter("chapter-1"), "copy", {}));
      // The fourth chapter is the copy; waiting for it makes sure that `goOn` can select or remove
      // it.
      await vi.waitFor(() => expect(getChapters()).toHaveLength(4));
      await goOn();
      if (fails) loading.reject(new Error("Cancelled"));
      else loading.resolve(undefined as never);
      await copying;
      return bench.store.selectSnapshot(StoryChaptersState.getSelectedChapterId);
    };
    // The copy comes to the front just in the first case. Selecting another chapter, removing the
    // copy, or putting the cursor in a field each counts as having gone on.
    expect(await copyDuring(() => {})).toBe("copy");
    expect(await copyDuring(() => run(new SelectChapter(getChapter("chapter-2"))))).toBe("chapter-2");
    expect(await copyDuring(() => run(new RemoveChapter(getChapter("copy"))), true)).toBe("chapter-1");
    expect(await copyDuring(() => field.focus())).toBe("chapter-1");
    // The load that failed belonged to a copy the user had removed, so there is nothing to report.
    expect(show).not.toHaveBeenCalled();
  });

  it("and stand in the engine as in the store after one was moved and removed at once", async () => {
    await bench.open(createStory());
    // Both actions are dispatched without waiting in between, so the removal can start while the
    // move is still under way in the engine. It must still take out the same chapter there as in
    // the store.
    await Promise.all([run(new ReorderChapters(0, 1)), run(new RemoveChapter(getChapters()[0]))]);
    expect([...bench.engine.story!.chapters].map(({ id }) => id)).toEqual(getChapters().map(({ id }) => id));
  });

  it("and take their questions along when they go", async () => {
    await bench.open(createStory());
    const [{ chapterId }] = bench.store.selectSnapshot(QuizState.getAllQuestions);
    await run(new RemoveChapter(getChapter(chapterId)));
    // A question that stayed behind would belong to a chapter that no longer exists.
    expect(bench.store.selectSnapshot(QuizState.getAllQuestions)).toEqual([]);
  });

  it("also when one that doesn't show gets other lights", async () => {
    const story = createStory();
    for (const chapter of story.chapters) chapter.lights = { libraries: ["demo/day"] };
    await bench.open(story);
    // The second chapter isn't the one that shows, so the lights must go to the chapter that is
    // named and not to the current one.
    await run(new SetTheLights("chapter-2", "demo/night"));
    const libraries = ["chapter-1", "chapter-2"].map((id) => getChapter(id).lights?.libraries);
    expect(libraries).toEqual([["demo/day"], ["demo/night"]]);
  });

  it("and keep an effect that was set just before the next one shows", async () => {
    await bench.open(createStory());
    const story = bench.engine.story!;
    await story.activateChapter(0);
    // Not awaited: the next chapter is activated right away, and the effect must still end up with
    // the one that showed at the dispatch.
    bench.store.dispatch(new SetPostProcessingEffects([{ effect: "blur", blur: 0.1 }]));
    await story.activateChapter(1);
    expect([...story.chapters].slice(0, 2).map(({ postProcess }) => postProcess.length)).toEqual([1, 0]);
  });

  it("and keep their light when the story gets another library", async () => {
    await bench.open({ ...createStory(), assetLibraries: { lights: ["demo/day"], tweens: [], reflections: [] } });
    await run(new SetStoryLightLibs(["demo/day", "demo/night"]));
    const saved = bench.save();
    expect(saved.assetLibraries.lights).toEqual(["demo/day", "demo/night"]);
    // The story lists two libraries now, but a chapter that took over the whole list would be lit
    // differently than before.
    for (const { lights } of saved.chapters) expect(lights?.libraries).toEqual(["demo/day"]);
  });

  it("and keep what is edited while another model's chapters are fetched", async () => {
    await bench.open(createStory());
    // The import asks for thumbnails on its way, which gives the test a moment in the middle of
    // it. `EMPTY` then completes without a thumbnail, and the import goes on.
    vi.spyOn(ThumbnailUrls, "makeFreshThumbnail").mockImplementation(() => {
      bench.store.dispatch(new SetTheContentBlocks("chapter-1", richTextBlocksFromMarkdown("Meanwhile"), true));
      return EMPTY;
    });
    const done = bench.built();
    bench.store.dispatch(new ImportSuccess(createStory(), "other", ExportType.Bookmark));
    await done;
    // Three chapters of the open story and three imported ones. An import that started from the
    // chapters as they were at its beginning would have lost the edit.
    expect(getChapters()).toHaveLength(6);
    expect(getChapter("chapter-1").contentBlocks).toMatchObject([{ markdown: "Meanwhile" }]);
  });

  // The first save changes the id but not the opening, so the import still belongs here and gives
  // 3 + 3 chapters. Asking for a story with a reset begins another opening even under the same id,
  // and the import is dropped.
  it.each([
    ["also under the id of the story's first save", 6, () => new SetTheStoryID("saved")],
    [
      "but not once the story was left, although the same one is open",
      3,
      () => new SetIncomingStoryId("abc", ExportType.Bookmark, true),
    ],
  ])("and get imported ones %s", async (_, count, createAction) => {
    await bench.open(createStory());
    vi.spyOn(ThumbnailUrls, "makeFreshThumbnail").mockImplementation(() => {
      bench.store.dispatch(createAction());
      return EMPTY;
    });
    await run(new ImportSuccess(createStory(), "other", ExportType.Bookmark));
    expect(getChapters()).toHaveLength(count);
  });

  it("and leave an author who is typing in the chapter, where imported ones show otherwise", async () => {
    await bench.open(createStory());
    vi.spyOn(ThumbnailUrls, "makeFreshThumbnail").mockReturnValue(EMPTY);
    const field = document.body.appendChild(document.createElement("textarea"));
    const getIndex = () => bench.store.selectSnapshot(StoryChaptersState.getSelectedChapterIndex);
    const getActive = () => bench.store.selectSnapshot(QuizState.getActiveQuestionId);
    const [{ id }] = getQuestionsFromChapters(getChapters());
    // Picks a chapter with a question, so that a change of the active question would show as well.
    await run(new SelectChapter(getChapters().find(({ quizQuestions }) => quizQuestions?.length)));
    const index = getIndex();
    await run(new QuizActions.SetActiveQuestion(id));
    field.focus();
    await run(new ImportSuccess(createStory(), "other", ExportType.Bookmark));
    // The focused field must keep the import from changing the chapter or the question under the
    // author's hands.
    expect([getIndex(), getActive()]).toEqual([index, id]);
    field.remove();
    await run(new ImportSuccess(createStory(), "third", ExportType.Bookmark));
    // Without the field the import may move on. Three stories of three chapters make nine, and
    // index 8 is the last of them, where no question is active.
    expect([getIndex(), getActive()]).toEqual([8, undefined]);
    // All three stories have the same tag, and merging must not repeat it.
    expect(bench.save().tags).toEqual(["animated"]);
  });

  it("and keep a list's removed label, which an undo may bring back after an import", async () => {
    await bench.open(createStory());
    const list = createContentBlock(ContentBlockType.Labels, { mode: "selected", labelIds: ["label-1"] });
    await run(new SetTheContentBlocks("chapter-1", [list], true));
    await run(new RemoveLabel({ id: "label-1" }));
    // A further edit, so that the undo after the import has a step that can be told apart from the
    // removal of the label.
    await run(new UpdateNodesShown(false, ["demo-lung"]));
    vi.spyOn(ThumbnailUrls, "makeFreshThumbnail").mockReturnValue(EMPTY);
    const done = bench.built();
    bench.store.dispatch(new ImportSuccess(createStory(), "other", ExportType.Bookmark));
    await done;
    // The list still names the removed label: cleaning it up during the import would leave an undo
    // with a label that its list has lost.
    expect(getChapter("chapter-1").contentBlocks).toMatchObject([{ labelIds: ["label-1"] }]);
    await run(new SelectChapter(getChapter("chapter-1")));
    const isLungShown = () => bench.store.snapshot().engineNodes.nodeState["chapter-1"]["demo-lung"].shown as boolean;
    expect(isLungShown()).toBe(false);
    // The history has to survive the import, and its step must still find the object in the
    // rebuilt story.
    await TestBed.inject(UndoService).undo();
    expect(isLungShown()).toBe(true);
  });

  it("and the order of their clips when one is edited, which decides what shows where they overlap", async () => {
    await bench.open(createStory());
    const [first, second, third] = ["first", "second", "third"].map((id) => ({
      id,
      name: id,
      data: { timeline: "demo" },
    }));
    await run(new SetChapterTimelineWithDataFromTheEngine([first, second], "chapter-1"));
    // The first clip has changed, the second isn't mentioned, and the third is new. The result
    // replaces the first in its place, keeps the second and adds the third at the end.
    await run(new UpdateTimelineMapArray([{ ...first, start: 1 }, third]));
    expect(getChapter("chapter-1").timelineMap).toEqual([{ ...first, start: 1 }, second, third]);
  });

  it("although the engine shows one only after another was selected", async () => {
    await bench.open(createStory());
    await run(new SelectChapter(getChapter("chapter-2")));
    const { timelineMap } = getChapter("chapter-2");
    const clips = [{ id: "clip", name: "beat", data: { timeline: "demo" } }];
    // The engine reports clips for the first chapter when the second is already selected. They
    // must go by the id in the action and not by the selection.
    await run(new SetChapterTimelineWithDataFromTheEngine(clips, "chapter-1"));
    expect(getChapter("chapter-2").timelineMap).toEqual(timelineMap);
    expect(getChapter("chapter-1").timelineMap).toEqual(clips);
  });
});

describe("opening", () => {
  it("lets no stored URL or colour call the web service", () => {
    const hostile = "/ws/user/sign/out";
    const story = createStory();
    // The same path stands once plainly and once behind `..` in a folder of pictures; both must be
    // dropped. The ordinary picture has to stay, so that a check that empties everything would
    // fail.
    Object.assign(story.chapters[0], {
      thumbnails: { small: hostile, large: "/umedia/images/a.png" },
      contentBlocks: [{ positions: [{ thumbnail: { urls: { small: `/thumbs/..${hostile}` } } }] }],
    });
    const checked = JSON.stringify(checkStory(story, "id"));
    expect([checked.includes(hostile), checked.includes("/umedia/images/a.png")]).toEqual([false, true]);
    expect(ThumbnailUrls.generateLegacyThumbnail("id", `../../../../..${hostile}?`).small).toBe("");
    // This colour closes its place in the gradient and goes on with a `url()` of its own, which
    // must not get into the CSS.
    const css = getBackgroundCss({ ...defaultBackground, colorStops: [`0%), url(${hostile}` as never, 100] });
    expect(css).not.toContain(hostile);
  });

  const getOpenId = () => bench.store.selectSnapshot(StoryState.getStoryId);
  const hasFailed = (id: string) => vi.waitFor(() => expect(failures).toContain(id));
  let failures: string[];
  beforeEach(() => {
    failures = [];
    bench.onFailure((id) => failures.push(id));
    // Keeps expected failures out of the test output, and lets a test check that nothing was
    // logged.
    vi.spyOn(console, "error").mockImplementation(() => undefined);
  });

  it("loads the first chapter first and then the one that was picked, one at a time", async () => {
    const { order, release } = bench.holdLoads();
    await bench.open(createStory());
    await vi.waitFor(() => expect(order).toEqual(["chapter-1"]));
    // The first chapter is still loading, so the request can't interrupt it; the third one moves
    // ahead of the second in the queue.
    await run(new ReorderLoadChunks("chapter-3"));
    for (const expected of [
      ["chapter-1", "chapter-3"],
      ["chapter-1", "chapter-3", "chapter-2"],
    ]) {
      release.shift()!();
      await vi.waitFor(() => expect(order).toEqual(expected));
    }
    expect(getChapter("chapter-3").readyState).toEqual({ model: true, animation: true });
    // Its load has begun but is still held, and a chapter counts as ready when its load has
    // finished.
    expect(getChapter("chapter-2").readyState).toEqual({ model: false, animation: false });
  });

  it("shows the story that was asked for last, whichever answer comes last", async () => {
    const slow = await bench.request("slow");
    const fast = await bench.request("fast");
    const done = bench.built();
    fast.flush({ bookmark: createStory() });
    await done;
    // The later request cancels the earlier one, so a late answer can't replace the newer story.
    expect(slow.cancelled).toBe(true);
    expect(getOpenId()).toBe("fast");
  });

  it.each([
    ["an error page", "<html></html>"],
    ["a document of another shape", { bookmark: { chapters: {} } }],
    ["a story without chapters", { bookmark: { ...createStory(), chapters: [] } }],
    ["a chapter that can't be read", { bookmark: { ...createStory(), chapters: [{ id: "x", hotspots: 5 }] } }],
  ])("keeps what is open when the answer is %s", async (_, answer) => {
    await bench.open(createStory(), "good");
    const before = bench.look();
    const { story } = bench.engine;
    (await bench.request("bad")).flush(answer);
    await hasFailed("bad");
    expect(getOpenId()).toBe("good");
    expect(bench.look()).toEqual(before);
    // The very same object: the engine must not have been given the story anew, even with equal
    // content.
    expect(bench.engine.story).toBe(story);
  });

  it("stays in a chapter that was left and asked for again before the other one showed", async () => {
    await bench.open(createStory());
    const animation = TestBed.runInInjectionContext(() => new AnimationService());
    const initPlayer = vi.spyOn(animation, "initPlayer").mockImplementation(() => undefined);
    await animation.setChapter("chapter-1");
    // The second call comes while the first chapter is still active. Treating it as already done
    // would let the pending change to the second chapter win.
    await Promise.all([animation.setChapter("chapter-2"), animation.setChapter("chapter-1")]);
    expect(bench.engine.story?.activeChapter?.id).toBe("chapter-1");
    expect(initPlayer.mock.lastCall?.[0].id).toBe("chapter-1");
  });

  it("shows and plays the selected chapter only, whichever has loaded first", async () => {
    await bench.open(createStory());
    // Waits until the queue is empty, so that loads from the opening don't use the promises made
    // below.
    await vi.waitFor(() => expect(bench.store.selectSnapshot(StoryState.getLoadChaptersRemaining)).toEqual([]));
    const loads = getChapters().map(() => Promise.withResolvers<never>());
    // A `function` and not an arrow, since the chapter being loaded arrives as `this` and its
    // index picks the promise.
    bench.loadChapter.mockImplementation(function (this: { index: number }) {
      return loads[this.index].promise;
    } as never);
    const animation = TestBed.runInInjectionContext(() => new AnimationService());
    const initPlayer = vi.spyOn(animation, "initPlayer").mockImplementation(() => undefined);
    const asked: Promise<string>[] = [];
    for (const id of ["chapter-1", "chapter-2"]) {
      await run(new SelectChapter(getChapter(id)));
      asked.push(animation.setChapter(id));
    }
    // The chapter selected last loads first. The older load that follows must neither show its
    // chapter nor start its player, though its promise still has to settle.
    for (const index of [1, 0]) {
      loads[index].resolve(undefined as never);
      await asked[index];
    }
    await run(new SelectChapter(getChapter("chapter-3")));
    asked.push(animation.setChapter("chapter-3"));
    // Changes the selection without asking for the chapter to be shown, so the third chapter is
    // out of date when its load finishes.
    await run(new SelectChapter(getChapter("chapter-1")));
    loads[2].resolve(undefined as never);
    await asked[2];
    // The second chapter is the last one that was still selected when it had loaded, so it stays
    // and is the only one to have played.
    expect(bench.engine.story?.activeChapter?.id).toBe("chapter-2");
    expect(initPlayer.mock.calls.map(([{ id }]) => id)).toEqual(["chapter-2"]);
  });

  it("lists the story's animations, though no clip plays them any more", async () => {
    const story = createStory();
    for (const chapter of story.chapters) chapter.timelineMap = [];
    // With the clips gone, `beat` can be found just through the morph id on this object.
    story.sceneGraph[0].renderables = [{ geometryId: "g", materialId: "m", morphId: "beat/heart" }];
    await bench.open(story);
    const animation = TestBed.runInInjectionContext(() => new AnimationService());
    expect(animation.getStoryAnimationNames()).toEqual(["demo", "beat"]);
  });

  it("doesn't report a chapter that was removed before its turn", async () => {
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const first = Promise.withResolvers<never>();
    // Holds the first load, so that the third chapter is still waiting in the queue when it is
    // removed.
    bench.loadChapter.mockReturnValueOnce(first.promise);
    await bench.open(createStory());
    await run(new RemoveChapter(getChapter("chapter-3")));
    first.resolve(undefined as never);
    await vi.waitFor(() => expect(bench.store.selectSnapshot(StoryState.getLoadChaptersRemaining)).toEqual([]));
    // The queue skips the removed chapter. Trying to load it would throw, since the engine has no
    // chapter with that id.
    expect(show).not.toHaveBeenCalled();
    expect(console.error).not.toHaveBeenCalled();
  });

  it("says so when an imported story can't be built, and keeps the open one", async () => {
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    await bench.open(createStory());
    const before = bench.look();
    // A number where the hotspots should be makes building the chapter fail, after the import has
    // already begun.
    const broken = { ...createStory(), chapters: [{ id: "x", hotspots: 5 }] } as unknown as Story;
    await run(new ImportSuccess(broken, "other", ExportType.Bookmark));
    expect(show).toHaveBeenCalledWith("The model could not be imported. Please try again.");
    expect(bench.look()).toEqual(before);
  });

  it("tries a chapter again that could not be loaded", async () => {
    bench.loadChapter.mockRejectedValueOnce(new Error("offline"));
    await bench.open(createStory());
    // Three chapters and one repeated attempt make four loads; the empty queue shows that the
    // failed chapter was not left behind.
    await vi.waitFor(() => expect(bench.loadChapter).toHaveBeenCalledTimes(4));
    expect(bench.store.selectSnapshot(StoryState.getLoadChaptersRemaining)).toEqual([]);
  });
});
