/*
 * Checks that stories keep their look and names through saving, reopening and importing. The save
 * tests reduce object flags to a few entries and read them back through the opening code, so
 * writer and reader are tested as a pair. The import tests merge a changed sample story into
 * another and compare what the chapters show before and after. The last group covers renamed
 * namespaces, encoded request paths and the exported texts. Stories come from a factory called
 * anew in the tests, which lets them change records in place.
 */
import { type ObjectTree, buildGraph, defaultGraphAccessors, getAncestorIds } from "@app/engine/nodes/graph";
import { QuizQuestionType } from "../quiz/quiz-question";
import { createQuestion } from "../quiz/create-question";
import { describe, expect, it } from "vitest";
import type { Chapter } from "../chapters/chapter";
import { createContentBlock, richTextBlocksFromMarkdown } from "../blocks/content-blocks";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { convertGraphSync, getMinimumGraphSync } from "./graph-sync";
import { Label } from "../labels/label";
import { mergeSceneGraphs } from "../import/merge-scene-graphs";
import { mergeImportedStory } from "../import/merge-stories";
import { renamespaceStory, renamespaceValue } from "../import/namespaces";
import { buildInitialNodeStates } from "../open/node-states";
import type { ChapterDefinition, SceneObjectRecord, Story } from "../open/story.records";
import { encodePath } from "@app/core/util/request-path";
import { createStory } from "../testing/sample-stories";
import { indexDefinitions } from "./scene-graph-serializer";
import { exportQuizKey, exportWrittenContent } from "./written-content";

describe("the few flags that a chapter saves", () => {
  const leaves = ["a", "b", "c", "d"].map((objectId) => ({ objectId, children: [] }));
  // The root gets no flags from the test, so it starts with the state that the default accessors
  // give it, and the leaves inherit from there what they don't name.
  const graph = buildGraph([{ objectId: "root", children: leaves }], defaultGraphAccessors());

  // Of four leaves, three shown give 2 * 3 > 4, so the root is shown and `d` is named as the
  // exception. Two shown give 4 > 4, which fails: the root is hidden and the two shown leaves are
  // named.
  it.each([
    ["most are shown", ["a", "b", "c"], { root: true, d: false }],
    ["a tie counts as hidden", ["a", "b"], { root: false, a: true, b: true }],
    ["all are shown", ["a", "b", "c", "d"], { root: true }],
  ])("%s", (_, shown, expected) => {
    const votes = new Map(leaves.map(({ objectId: id }) => [id, { available: true, shown: shown.includes(id) }]));
    const maps = convertGraphSync(getMinimumGraphSync(graph, (id) => votes.get(id)));
    // The pick map holds the inverse flag, so `root: false` means that the root is pickable. The
    // leaves don't name this flag; they inherit it, and their vote hands it back to the root.
    expect(maps).toMatchObject({ showObjects: expected, pickThroughObjects: { root: false } });
    // Reading the maps back proves that the omitted entries can be derived: a leaf without one
    // must get its flag from the root.
    const states = buildInitialNodeStates(graph, maps.showObjects, maps.availableObjects, maps.pickThroughObjects);
    for (const { objectId: id } of leaves) expect(states[id].shown).toBe(shown.includes(id));
  });
});

it("reads the paint of old documents as the engine shows it", () => {
  const graph = buildGraph([{ objectId: "root", children: [{ objectId: "a" }, { objectId: "b" }] }], {});
  const [red, blue] = [
    { r: 1, g: 0, b: 0 },
    { r: 0, g: 0, b: 1 },
  ];
  // The first three maps are the flags, which don't matter here. The paint mixes old forms: a bare
  // number or color, an array for a gradient, and false for a parameter that is switched off.
  const { a, b } = buildInitialNodeStates(graph, null, null, null, {
    root: { opacity: 0.3 },
    a: { tintColor: red },
    b: { tintColor: [red, blue, 1, 0, 2], opacity: false },
  });
  // `a` names no opacity, so the root's 0.3 comes down to it, wrapped as a value like its own
  // tint.
  expect(a.paint).toMatchObject({ tintColor: { value: red }, opacity: { value: 0.3 } });
  // An explicit false stops the inheritance, where a missing opacity would have let the root's 0.3
  // through. The first two array items become the gradient's center and edge.
  expect(b.paint).toMatchObject({ tintColor: { center: red, edge: blue }, opacity: false });
});

describe("importing chapters", () => {
  // Changes one sample story and imports it into an untouched one, so a difference in the result
  // stems from `change` or from the merge itself.
  const merge = (change: (imported: ReturnType<typeof createStory>) => void) => {
    const imported = createStory();
    change(imported);
    return mergeImportedStory(createStory(), "abc", imported, "other/heart.json");
  };

  it("hides in each chapter what only the other story brings", () => {
    const merged = merge(({ sceneGraph: [root] }) => {
      root.objects!.push({ objectId: "demo-new", displayName: "New" });
      // The new object went to the end, so index 1 is still an original one: `demo-skin`, which
      // the imported story then lacks.
      root.objects!.splice(1, 1);
    });
    expect(merged.sceneGraph.map(({ objectId }) => objectId)).toEqual(["demo-root", "demo-marker"]);
    // Three chapters of the open story come first and the three imported ones follow, so index 3
    // is the first imported chapter in the tests below.
    expect(merged.chapters).toHaveLength(6);
    const [own, added] = [merged.chapters[0], merged.chapters[3]];
    // False hides the object. Undefined means that the chapter says nothing about it, as it should
    // for an object that its own story has.
    expect([own.showObjects!["demo-new"], own.showObjects!["demo-skin"]]).toEqual([false, undefined]);
    expect([added.showObjects!["demo-new"], added.showObjects!["demo-skin"]]).toEqual([undefined, false]);
    expect(added.createdFrom![0].id).toBe("other/heart");
    // Both stories come from the same factory, so the imported chapters need ids that don't clash
    // with those of the open story.
    expect(new Set(merged.chapters.map(({ id }) => id)).size).toBe(6);
  });

  /** By geometry, how each chapter shows the objects that it offers, where they stand, and its layers. */
  function look({ sceneGraph, chapters }: Story) {
    const toTree = ({ objectId = "", objects = [] }: SceneObjectRecord): ObjectTree => ({
      objectId,
      children: objects.map(toTree),
    });
    const graph = buildGraph(sceneGraph.map(toTree), {});
    const definitions = indexDefinitions(sceneGraph);
    // Objects are compared by geometry because a merge may give a copied object a new id, while
    // its shape stays the same.
    const leaves = [...definitions].filter(([, { geometryId }]) => geometryId);
    return chapters.map((chapter) => {
      const { showObjects, availableObjects, pickThroughObjects, synchronization, visibilityLayers } = chapter;
      const states = buildInitialNodeStates(graph, showObjects, availableObjects, pickThroughObjects, synchronization);
      const layers = visibilityLayers?.layers ?? [];
      // A layer may list a group instead of its parts, so the ids that lead up to the object are
      // searched too.
      const isIn = (id: string, groups: string[]) =>
        getAncestorIds(graph, id, true).some((own) => groups.includes(own));
      // Objects that a chapter doesn't offer are left out, since a merge adds such objects from
      // the other story. Translations are gathered along the ancestors, which makes a shifted
      // group count for its parts. Sorting removes the order of the scene graph, which a merge may
      // change.
      return leaves
        .filter(([id]) => states[id].available)
        .map(([id, { geometryId }]) => [
          geometryId,
          states[id].shown,
          states[id].pickable,
          states[id].paint.opacity || false,
          getAncestorIds(graph, id, true).flatMap((own) => definitions.get(own)?.translate ?? []),
          layers.filter(({ objectIds }) => isIn(id, objectIds)).map(({ name }) => name),
        ])
        .sort();
    });
  }

  // The changes affect the imported story and touch what a merge has to compare: parentage, shape,
  // placement and layers. They receive the first group, the root above it and the first chapter.
  it.each<[string, (thorax: SceneObjectRecord, root: SceneObjectRecord, chapter: ChapterDefinition) => void]>([
    ["the same objects", () => undefined],
    ["objects below another group", (thorax, root) => root.objects!.push(...thorax.objects!.splice(0))],
    ["an object of another shape", (thorax) => (thorax.objects![1].geometryId = "other/lung")],
    [
      "a body most of whose parts differ",
      (_, root) => {
        // With the suffix no part has a counterpart of the same shape in the open story.
        for (const part of indexDefinitions([root]).values()) if (part.geometryId) part.geometryId += "-other";
      },
    ],
    ["a group that stands elsewhere", (thorax) => (thorax.translate = { x: 5 })],
    [
      "a layer of a group whose parts stand elsewhere",
      (thorax, _, { visibilityLayers }) => {
        // The parts get a new group between them and the thorax, and the layer names just that
        // group. The merge must still find the parts for the layer.
        thorax.objects = [{ objectId: "demo-chest", objects: thorax.objects }];
        visibilityLayers!.layers![0].objectIds = ["demo-chest"];
      },
    ],
    [
      "a placed group whose parts stand elsewhere",
      (thorax) => (thorax.objects = [{ objectId: "demo-chest", translate: { x: 5 }, objects: thorax.objects }]),
    ],
  ])("shows every chapter as in its own story: %s", (_, change) => {
    const paint = { opacity: { priority: 1, value: 0.3 } };
    const [current, imported] = [createStory(), createStory()];
    for (const { chapters } of [current, imported]) {
      // Hiding and painting the group rather than its parts makes inheritance matter. If the
      // imported story moves the parts out of the thorax, they no longer inherit either, while the
      // open story's chapters must still see them hidden and painted.
      chapters[0].showObjects!["demo-thorax"] = false;
      chapters[0].synchronization = { "demo-thorax": paint };
    }
    change(imported.sceneGraph[0].objects![0], imported.sceneGraph[0], imported.chapters[0]);
    // Both directions are tried because the open story's scene graph is the one that gets
    // extended, so a merge is not symmetric.
    for (const [open, other] of [
      [current, imported],
      [imported, current],
    ]) {
      const merged = mergeImportedStory(open, "abc", other, "def");
      expect(look(merged)).toEqual([...look(open), ...look(other)]);
      // The second import needs no new objects.
      const again = mergeImportedStory(merged, "abc", other, "def");
      // After the first import the merged story has a match for each object of the other one. A
      // repeated import must reuse them instead of adding copies again.
      expect(again.sceneGraph).toEqual(merged.sceneGraph);
      expect(look(again)).toEqual([...look(merged), ...look(other)]);
    }
    // Guards the comparisons above against passing on empty lists: the first chapter must offer
    // five objects.
    expect(look(imported)[0]).toHaveLength(5);
  });

  it("names one group where all of a body's parts differ", () => {
    const merged = merge(({ sceneGraph }) => {
      for (const part of indexDefinitions(sceneGraph).values()) if (part.geometryId) part.geometryId += "-other";
    });
    // `objectCopies` leads from an object's id in the imported story to the id of its copy in the
    // merged one.
    const added = merged.chapters[3].customData!.objectCopies!["demo-root"];
    // The ids that a chapter hides beyond those that the sample's first chapter already names,
    // which leaves what the merge has added.
    const hidden = ({ showObjects = {} }: ChapterDefinition) =>
      Object.keys(showObjects).filter((id) => !(id in createStory().chapters[0].showObjects!) && !showObjects[id]);
    expect(hidden(merged.chapters[0])).toContain(added);
    // Hiding the copied root also hides what is below it, so the chapter needs no entry for each
    // copied part.
    expect(hidden(merged.chapters[0]).length).toBeLessThan(3);
  });

  it("keeps the neighbours of a group that is empty in the open story", () => {
    const group = (objectId: string, ...objects: SceneObjectRecord[]) => ({ objectId, objects });
    const [left, right] = ["left", "right"].map((objectId) => ({ objectId, geometryId: `demo/${objectId}` }));
    const original = [group("lungs", left, right), group("chest", group("trimmed"))];
    // `trimmed` is empty and stands below another group in the open story. Neither that nor the
    // missing `right` may move or drop anything, so the result equals the original.
    const { sceneGraph } = mergeSceneGraphs(original, [group("lungs", group("trimmed", left))]);
    expect(sceneGraph).toEqual(original);
    // A group that turns its parts keeps them.
    const { copies, ...turned } = mergeSceneGraphs(original, [
      { ...group("thorax", left), transformId: "demo/thorax" },
    ]);
    // `left` already stands below `lungs`, so the turned group at the end holds a copy of it under
    // a new id, and `copies` tells which.
    expect(turned.sceneGraph.at(-1)!.objects).toEqual([{ ...left, objectId: copies.get("left") }]);
  });

  it("turns imported objects about their own pivots", () => {
    const [current, imported] = [createStory(), createStory()];
    const setPivots = ({ sceneGraph }: Story, pivots: Record<string, string>) => {
      // The index holds the story's own records, not copies, so setting a field here changes the
      // story.
      const objects = indexDefinitions(sceneGraph);
      for (const [id, transformId] of Object.entries(pivots)) objects.get(id)!.transformId = transformId;
    };
    setPivots(current, { "demo-heart": "a" });
    setPivots(imported, { "demo-heart": "b", "demo-skin": "c" });
    // Gives the first imported chapter a timeline, so that the pivots matter for its movement.
    imported.chapters[0].timelineMap = [{ start: 0, end: 1, data: { timeline: "demo" } }] as never;
    const { sceneGraph, chapters } = mergeImportedStory(current, "abc", imported, "def");
    const objects = indexDefinitions(sceneGraph);
    const copies = chapters[3].customData!.objectCopies!;
    // The heart has a pivot in both stories and they differ: the open one keeps `a` and a copy
    // gets `b`. The skin is given a pivot in the imported story alone, so the shared object can
    // take over `c` without a copy.
    const pivots = ["demo-heart", copies["demo-heart"], "demo-skin"].map((id) => objects.get(id)?.transformId);
    expect(pivots).toEqual(["a", "b", "c"]);
    // The copied heart must hold copies of its parts, since the originals stay below the original
    // heart.
    expect(objects.get(copies["demo-heart"])!.objects!.map(({ objectId }) => objectId)).toEqual([
      copies["demo-left"],
      copies["demo-right"],
    ]);
    // A hotspot that stayed on the original part would follow the wrong heart.
    expect(chapters[3].hotspots![0].objectId).toBe(copies["demo-left"]);
    // An author can add an animation later.
    expect(chapters[4].customData!.objectCopies).toEqual(copies);
  });

  it("takes over a layer without objects, also beside copied objects", () => {
    const imported = createStory();
    // A differing shape forces a copy, so that ids in layers have to be translated during this
    // import.
    imported.sceneGraph[0].objects![0].objects![1].geometryId = "other/lung";
    // The layer has no `objectIds` at all, not even an empty list.
    imported.chapters[0].visibilityLayers = { layers: [{ name: "Empty" } as never] };
    const merge = () => mergeImportedStory(createStory(), "abc", imported, "def");
    expect(merge).not.toThrow();
  });

  it("brings a quiz's settings into a story without a quiz", () => {
    const quizSettings = { enabled: true, showSummary: false };
    // The explicit undefined comes after the spread and so overrides settings that the sample may
    // bring.
    const current = { ...createStory(), quizSettings: undefined };
    const merged = mergeImportedStory(current, "abc", { ...createStory(), quizSettings }, "def");
    expect(merged.quizSettings).toEqual(quizSettings);
  });

  it("keeps particle systems of one name apart when they differ", () => {
    // Same id, different content: 5 particles in the open story and 9 in the imported one. Sharing
    // one system would change one of the stories.
    const system = (numParticles: number) => ({ id: "blood_particle-1", numParticles });
    const current = { ...createStory(), customData: { particleSystems: [system(5)] } };
    const imported = { ...createStory(), customData: { particleSystems: [system(9)] } };
    imported.chapters[0].customData = { particleSystems: ["blood_particle-1"] };
    const merged = mergeImportedStory(current, "abc", imported, "def");
    const [, renamed] = merged.customData!.particleSystems!;
    expect(renamed.id).toMatch(/^blood-./);
    // The lookup is kept by chapter, under the name before `_particle`. The imported chapter's
    // tweens can go on asking for `blood` and get the renamed system.
    expect(merged.tweenParticleLookup).toEqual({ [merged.chapters[3].id]: { blood: renamed.id } });
  });
});

describe("other names and texts", () => {
  it("renames states by their longest name, also where labels and questions point", () => {
    // The names form a chain, from `ab` to `ab_2` to `ab_3`, so a value must be renamed once:
    // `ab-x` ends as `ab_2-x`, not as `ab_3-x`.
    const names = { ab: "ab_2", ab_2: "ab_3", "ab-c": "d" };
    const renamedValues = ["ab-x", "ab_2-x", "ab-c-x", "ab/x-y", "ab-d/x", "abc-x"].map((id) =>
      renamespaceValue(id, names),
    );
    // `ab-c-x` matches both `ab` and `ab-c`, and the longer name wins. Before a slash the whole
    // part is the name: `ab-d/x` stays because `ab-d` isn't listed, although `ab` is.
    expect(renamedValues).toEqual(["ab_2-x", "ab_3-x", "d-x", "ab_2/x-y", "ab-d/x", "abc-x"]);
    const skin = { themes: [{ objectVariants: { "demo-skin": 0 } }] };
    const renamed = renamespaceStory({ ...createStory(), variantSchemas: { skin } }, { demo: "copy" });
    // Searching the written JSON covers keys as well as values, wherever in the story they are.
    expect(JSON.stringify(renamed)).not.toMatch(/"demo[-/]/);
    const assetLibraries = { lights: [], reflections: [], tweens: ["demo/motion", "demo_2/motion"] };
    const { tweens } = renamespaceStory({ ...createStory(), assetLibraries }, { demo: "copy" }).assetLibraries;
    expect(tweens).toEqual(["copy/motion", "demo_2/motion"]);
  });

  // URL parsers resolve dot segments and read a backslash as a slash, so such a path would ask for
  // something other than what it names.
  it.each(["", "..", "a/../b", "a//b", "a\\b", "a/."])("refuses to ask for %o", (path) => {
    expect(() => encodePath(path)).toThrow();
  });
  it("sends real ids as they are and others as mere names", () => {
    expect(encodePath("production/maleAdult/heart_1.json")).toBe("production/maleAdult/heart_1.json");
    // Unencoded, the question mark would begin a query and the hash a fragment, and the service
    // would see just `a`.
    expect(encodePath("a?b#c")).toBe("a%3Fb%23c");
  });

  it("writes down a model's words", () => {
    const chapter = {
      id: "c",
      displayName: "",
      contentBlocks: [],
      legend: [{ label: "Muscle", colors: [1, 0.5, 0] }],
    } as unknown as Chapter;
    // An item without a color is written by its label alone, and one with neither is left out.
    const items = [
      { label: "Bone", color: "#ffffff" },
      { label: "Gap", color: "" },
      { label: "", color: "" },
    ];
    // The spread keeps the old legend with `Muscle`, yet the expected text lists just the block's
    // items: a legend block takes the place of the old field.
    const edited = {
      ...chapter,
      id: "d",
      displayName: "Layers",
      contentBlocks: [createContentBlock(ContentBlockType.Legend, { items })],
    };
    // The label belongs to chapter `c`, so it appears below the first chapter and not below the
    // second.
    const label = Object.assign(new Label("Apex"), {
      chapterId: "c",
      contentBlocks: richTextBlocksFromMarkdown("Tip"),
    });
    // The old legend's channels run from 0 to 1: 0.5 * 255 is 127.5, rounded to 128, hence `80` in
    // `#ff8000`. Spaces and blank lines are part of the expected text, also at line ends.
    expect(exportWrittenContent({ displayName: "Heart" }, [chapter, edited], [label])).toBe(
      "\nHeart\n    \n---\n\n# Chapter 1: -No Title-\n\n-No Description-\n      " +
        "\n## Legend\n\n* Muscle (#ff8000)\n\n## Labels\n\n* Apex\n\n  > Tip\n" +
        "\n---\n\n# Chapter 2: Layers\n\n-No Description-\n      \n## Legend\n\n* Bone (#ffffff)\n\n* Gap\n",
    );
  });

  it("writes down a quiz's answers", () => {
    const question = createQuestion(QuizQuestionType.MultipleChoice)!;
    question.data.options[0].label = "Yes";
    question.data.options[1].label = "No";
    // A new multiple choice question has its first option marked as correct. The second heading
    // keeps the space that precedes the mark.
    expect(exportQuizKey([question])).toBe(
      "\n# QUESTION 1 (Multiple Choice)\n\n## PROMPT\n\n      " +
        "\n## ANSWER 1 - CORRECT\nYes\n            \n## ANSWER 2 \nNo\n            \n\n\n      ",
    );
  });
});
