/*
 * Builds two story documents as plain objects, one with a version and one without, so that tests
 * can open, edit and save both kinds. createStory assembles its chapters through createChapter and
 * fills the first one with hotspots from createLabelPair, while createOldestStory writes its
 * chapters out in full and borrows a few top-level fields from a new createStory result. Both
 * clone the shared scene graph, so a test that changes one document leaves the next one as it was.
 * Chapters, labels and quiz answers refer to that graph by object id, so renaming an object there
 * means renaming it in them too.
 */
import { CameraAction } from "@app/engine/camera/camera.records";
import { QuizQuestionType } from "../quiz/quiz-question";
import { ContentBlockType } from "@app/core/records/content-block-type";
import type { ChapterDefinition, Hotspot, Story } from "../open/story.records";

const point = (x: number, y: number, z: number) => ({ x, y, z });
/**
 * The eye sits on the z axis and looks at the origin with y upwards, so z is simply the distance:
 * camera(40) looks from (0, 0, 40), and camera(20) looks the same way from half as far.
 */
const camera = (z: number) => ({ eye: point(0, 0, z), look: point(0, 0, 0), up: point(0, 1, 0) });

/** body → thorax → heart (left, right), lung; body → skin. And a lone marker beside the body. */
const sceneGraph: Story["sceneGraph"] = [
  {
    objectId: "demo-root",
    displayName: "Body",
    layer: 0,
    objects: [
      {
        objectId: "demo-thorax",
        displayName: "Thorax",
        layer: 0,
        objects: [
          {
            objectId: "demo-heart",
            displayName: "Heart",
            layer: 0,
            translate: point(1, 2, 3),
            objects: [
              {
                objectId: "demo-left",
                displayName: "Left ventricle",
                layer: 0,
                geometryId: "demo/left",
                materialId: "demo/m",
              },
              {
                objectId: "demo-right",
                displayName: "Right ventricle",
                layer: 0,
                geometryId: "demo/right",
                materialId: "demo/m",
              },
            ],
          },
          { objectId: "demo-lung", displayName: "Lung", layer: 0, geometryId: "demo/lung", materialId: "demo/m" },
        ],
      },
      { objectId: "demo-skin", displayName: "Skin", layer: 2, geometryId: "demo/skin", materialId: "demo/m" },
    ],
  },
  { objectId: "demo-marker", displayName: "Marker", layer: 0, geometryId: "demo/marker", materialId: "demo/m" },
];

/** The two halves that a save writes for a studio label whose pair begins at that position. */
function createLabelPair(id: string, title: string, position: number): Hotspot[] {
  // Both halves carry the same id and the same spot on the object, which is what marks them as one
  // label. The spot is a triangle with barycentric weights that add up to 1 (0.2 + 0.3 + 0.5).
  // Spreading this object copies it one level deep, so the two halves hold the same barycentric,
  // dir and labelOffset arrays, and a change made inside one of them shows in both.
  const shared: Hotspot = {
    id,
    objectId: "demo-left",
    renderableIndex: 0,
    primitiveIndex: 129,
    barycentric: [0.2, 0.3, 0.5],
    dir: [0, 0, 1],
    labelOffset: [32, 0],
    theme: "studio-light",
    hideTag: false,
    expandTag: true,
    title,
    type: "circle-label",
  };
  // The indexes count hotspots, not labels, and a label takes two of them. For the pair at
  // position 2, the first half hides hotspots[2] and shows hotspots[3], and the second half does
  // the reverse.
  const toggle = (from: number, to: number) => [
    `hideHotspots:currentChapter.hotspots[${from}]`,
    `showHotspots:currentChapter.hotspots[${to}]`,
  ];
  // The order is fixed: the plus half must land at `position` and the minus half right after it,
  // because the actions address them by index. A caller therefore has to pass the index at which
  // it really inserts the pair, as chapter-1 does with 0 and 2. The plus half alone starts shown
  // and has the text and the flight, whose target is looked up under errand_1 in the chapter's
  // customData, so a chapter that uses this pair needs that key.
  return [
    {
      ...shared,
      shown: true,
      className: "circle draggable plus leader-line label right",
      actions: [
        "resetHotspots",
        "flyToObjectAsync:currentChapter.customData.errand_1",
        ...toggle(position, position + 1),
      ],
      contentBlocks: [{ id: "content-block-l", type: ContentBlockType.RichText, markdown: `About ${title}` }],
    },
    {
      ...shared,
      shown: false,
      className: "circle draggable minus leader-line label right",
      actions: ["", ...toggle(position + 1, position)],
    },
  ];
}

/**
 * Fields in `more` replace the defaults whole, without merging. That is why chapter-1 repeats
 * particleSystems when it sets customData, and why chapter-2 passes flyTo as undefined: the
 * explicit key overwrites the default camera, which would otherwise stand next to its jumpTo.
 */
function createChapter(id: string, displayName: string, more: Partial<ChapterDefinition> = {}): ChapterDefinition {
  // The literals are created anew for each call, so chapters don't share their default arrays and
  // records. The content block takes its id from the chapter, as in content-block-chapter-1, which
  // keeps the default blocks of different chapters apart.
  return {
    id,
    displayName,
    altText: "",
    flyTo: camera(40),
    background: { colors: [245, 245, 245, 1, 245, 245, 245, 1], gradientType: "radial", colorStops: [0, 100] },
    availableObjects: { "demo-root": true, "demo-marker": true },
    showObjects: { "demo-root": true },
    selectObjects: {},
    pickThroughObjects: { "demo-root": false },
    synchronization: {},
    contentBlocks: [{ id: `content-block-${id}`, type: ContentBlockType.RichText, markdown: `Text of ${displayName}` }],
    timelineMap: [],
    media: {},
    ui: { play: { count: 1 } },
    hotspots: [],
    legend: [],
    customData: { particleSystems: [] },
    ...more,
  };
}

/** A document as the studio saves it. */
export const createStory = (): Story => ({
  version: "1.0",
  displayName: "Heart",
  tags: ["animated"],
  stateId: ["demo"],
  assetLibraries: { lights: [], tweens: ["demo/motion"], reflections: [] },
  reflections: {},
  customData: { particleSystems: [] },
  tweenParticleLookup: {},
  ui: {},
  animation: {},
  sceneGraph: structuredClone(sceneGraph),
  quizSettings: { enabled: true, showSummary: true },
  chapters: [
    createChapter("chapter-1", "Overview", {
      // Two labels on one triangle.
      hotspots: [...createLabelPair("label-1", "Apex", 0), ...createLabelPair("label-2", "Wall", 2)],
      customData: { errand_1: "demo-left", particleSystems: [] },
      visibilityLayers: { initIndex: 0, layers: [{ name: "Chest", objectIds: ["demo-heart", "demo-lung"] }] },
    }),
    createChapter("chapter-2", "Inside", {
      flyTo: undefined,
      jumpTo: { ...camera(20), title: "Close" },
      showObjects: { "demo-root": false, "demo-heart": true, "demo-marker": true },
      synchronization: {
        "demo-heart": { tintColor: { priority: 3, value: { r: 0.9, g: 0.1, b: 0.1 } } },
        "demo-right": { tintColor: false, saturation: false, contrast: false, brightness: false, opacity: false },
      },
      clippingPlanes: {
        clips: { 0: { clipId: 0, enabled: true, fade: false, fadeDistance: 0, progress: 0.4 } },
        boundary: { xmin: 0, ymin: 0, zmin: 0, xmax: 1, ymax: 1, zmax: 1 },
      },
    }),
    createChapter("chapter-3", "Quiz", {
      background: {},
      quizQuestions: [
        {
          id: "question-1",
          chapterId: "chapter-3",
          type: QuizQuestionType.SelectAnatomy,
          questionPrompt: [{ id: "content-block-q", type: ContentBlockType.RichText, markdown: "Find the lung" }],
          data: { showAnswerList: true, selectType: "all", correctAnswer: ["demo-lung"] },
          explanation: [],
          nextLabel: "",
          showChapterLabels: false,
          sceneConfig: { camera: { action: CameraAction.FlyTo, location: camera(30) } },
        },
      ],
    }),
  ],
});

/** A document from before versions: texts stand in fields of their own, and labels are annotations. */
export const createOldestStory = (): Story => {
  // These three fields come from a story made just for this call, so the old document shares no
  // objects with one that a test got from createStory.
  const { assetLibraries, reflections, customData } = createStory();
  // The variety here is deliberate input for the reading of old documents. Places are given by pos
  // instead of a triangle, the direction of note-1 is a record where createLabelPair uses an
  // array, and note-2 has neither an objectId nor a direction. The background colours are
  // fractions such as 0.5, where createChapter has 245, and they come without a gradient type or
  // stops. The second chapter leaves out background, legend, annotations and hotspots altogether,
  // so filling these in would take away the case of absent fields.
  return {
    displayName: "Old heart",
    stateId: ["demo"],
    assetLibraries,
    reflections,
    customData,
    sceneGraph: structuredClone(sceneGraph),
    chapters: [
      {
        id: "",
        displayName: "First",
        description: "The **heart** pumps.",
        legend: [{ label: "Muscle", colors: [1, 0.5, 0] }],
        flyTo: camera(40),
        background: { colors: [0.5, 0.5, 0.5, 1, 1, 1, 1, 1] },
        showObjects: { "demo-root": true, "demo-skin": false },
        annotations: [
          {
            annotationId: "note-1",
            title: "Left",
            description: "The left *ventricle*",
            objectId: "demo-left",
            pos: [1, 2, 3],
            dir: point(0, 0, 1),
            labelOffset: [40, -20],
            occludable: false,
          },
          { annotationId: "note-2", title: "On no object", description: "Beside it", pos: [7, 8, 9] },
        ],
        hotspots: [
          {
            id: "spot-1",
            shown: true,
            objectId: "demo-right",
            pos: [4, 5, 6],
            labelOffset: [22, -17],
            title: "Right",
            description: "The right one",
            type: "circle-label",
            className: "circle draggable plus leader-line label left",
            actions: [],
          },
        ],
      },
      {
        id: "second",
        displayName: "Second",
        description: "More",
        flyTo: camera(30),
        showObjects: { "demo-skin": true },
      },
    ],
  };
};
