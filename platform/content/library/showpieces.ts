/** Two models that use what the table of the others can't say: every setting of a chapter, and very many objects. */
import { BEAT_SECONDS } from "../anatomy/organs/heartbeat.ts";
import { group } from "../anatomy/parts.ts";
import { lipidPlaces } from "../anatomy/specimens.ts";
import { moved } from "../shapes/mesh.ts";
import { seenFrom } from "../stories/camera.ts";
import {
  cameraRecord,
  chapter,
  type ChapterPlan,
  type SceneObject,
  sceneObject,
  story,
  xyz,
} from "../stories/document.ts";
import { BEATING, FRONT, heartTree, withBeat } from "../stories/heart.ts";
import { type Sample, storyPictures } from "../stories/pictures.ts";
import { question, type QuestionPlan, QUIZ_SETTINGS } from "../stories/questions.ts";
import type { Surfaces } from "../stories/surfaces.ts";
import { select } from "./figures.ts";
import { type Listing, pathOf } from "./plan.ts";
import { CARDIOLOGY, FOUNDATIONS, MOLECULAR, THORAX, withImplied } from "./tags.ts";

/**
 * The staged heart and the bilayer pass their tags through withImplied here, where the listing is
 * made, so stagedHeart can hand STAGED_HEART.tags to the story as they stand. Of the tags given,
 * THORAX brings in "regional"; with no micro or condition tag among them, the normal, gross and
 * "male" tags follow too.
 */
export const STAGED_HEART: Listing = {
  name: "staged_heartbeat",
  title: "Staging a Heartbeat",
  about:
    "One heart told three ways, for authors to take apart: with fog, a cut and clips, plain, and with recorded sound.",
  tags: withImplied([THORAX, CARDIOLOGY, "Animated", "Tour", "Quiz", "for authors"]),
};

/**
 * All three chapters point to this one object, so a change here shows in each of them. It names
 * the closed heart as visible and turns off the opened heart and the conduction system.
 */
const SHOW = { "heart-root": true, "heart-opened_heart": false, "heart-conduction_system": false };

/**
 * The outer start and end place the clip in the chapter; those in data pick the stretch of the
 * heart timeline, here one whole beat. The flag fit decides two things at once: a fitted clip
 * freezes at its end, any other loops. So "Beat" puts one beat into the 2 seconds from 0 to 2 and
 * stops, while "Again" runs from 1.5 to 4 and repeats.
 */
const beat = (name: string, color: string, start: number, end: number, fit: boolean): object => ({
  name,
  color,
  start,
  end,
  data: { timeline: "heart", start: 0, end: BEAT_SECONDS, fit, onEnd: fit ? "freeze" : "loop" },
});

/**
 * The order counts: stagedHeart reaches the recorded chapter by the index 2, both here and in the
 * built chapters, to hang the questions on it. The cover finds its chapter by the id
 * "chapter-staged" instead. A chapter put before the recorded one therefore needs new indexes, and
 * a renamed first chapter a new cover. The clips of the first chapter overlap from 1.5 to 2
 * seconds.
 */
const STAGED: readonly ChapterPlan[] = [
  {
    id: "chapter-staged",
    title: "With Effects",
    text: "One slow beat, then the heart at its own pace. Fog and a soft cut lead the eye to the **left ventricle**.",
    camera: seenFrom([2.6, 137.6, 3], 42, 40, 6),
    show: SHOW,
    labels: [{ part: "left-ventricle", title: "Left ventricle" }],
    once: true,
    clips: [
      beat("Beat", "#CFDBFF", 0, 2, true),
      beat("Again", "", 1.5, 4, false),
      { name: "dummy", start: 0, end: 1, data: { timeline: "dummy", start: 0, end: 1, fit: false, onEnd: "freeze" } },
    ],
    more: {
      properties: {
        "camera.optics.fov": 40,
        "camera.zoomLimits": { max: 200, min: 0.01 },
        "fog.enabled": true,
        "fog.mode": 1,
        "fog.color": [0.96, 0.96, 0.96],
        "fog.density": 1,
        "fog.start": 34,
        "fog.end": 60,
        "fog.min": 0,
        "fog.max": 0.75,
      },
      customData: { postprocess: [{ effect: "blur", blur: 0.01 }, { effect: "fxaa" }], particleSystems: [] },
      clippingPlanes: {
        clips: { left: { clipId: 0, enabled: true, fade: true, fadeDistance: 1, progress: 0.55 } },
        boundary: { xmin: -20, xmax: 20, ymin: 116, ymax: 156, zmin: -20, zmax: 20 },
      },
      transitions: {
        post: { camera: cameraRecord(seenFrom([2.6, 136, 3], 30, 0)), fadeColor: "#000000", duration: 1 },
      },
      // Paint as older stories hold it: its tint has the priority 2.
      synchronization: {
        "heart-left_ventricle": {
          tintColor: { priority: 2, value: { r: 0.9, g: 0.3, b: 0.3 } },
          saturation: { priority: 3, value: -0.5 },
        },
      },
    },
  },
  { id: "chapter-plain", title: "Plain", text: "The same heart without any effect.", camera: FRONT, show: SHOW },
  {
    id: "chapter-recorded",
    title: "With a Recording",
    text: "The first sound is the closing of the mitral and tricuspid valves, the second that of the aortic and pulmonary valves.",
    camera: seenFrom([2.6, 136, 3], 44, -40, 6),
    show: SHOW,
    clips: BEATING,
    more: {
      // Older stories name no source of narration: the recording plays because it is there.
      ui: { play: { count: -1 }, config: { mediaControls: "full" } },
      media: {
        "heart-en": {
          clipId: "heart-en",
          streamType: "audio",
          fullUrl: "/media/audio/heart/heartbeat.mp3",
          time1: 0,
          time2: 16,
          lang: "en",
        },
      },
    },
  },
];

/**
 * The first entry only says something and has no answer; the second is a choice. Its right answer
 * is given as text, not as an index, so it has to repeat one of the options letter for letter.
 */
const STAGED_QUESTIONS: readonly QuestionPlan[] = [
  { id: "listen", say: "Listen to a few beats before you answer." },
  {
    id: "sound",
    ask: "Which valve closes with the first heart sound?",
    why: "The **mitral valve** closes as the ventricles begin to contract.",
    options: ["Aortic valve", "Mitral valve"],
    right: "Mitral valve",
  },
];

/**
 * One stage serves the chapters, the questions, the scene root and the pictures, so that all of
 * them speak of the same parts. The chapters are built first, because the questions are added to a
 * finished one.
 */
export function stagedHeart(surfaces: Surfaces): Sample {
  // The tree is made once and shared. The root below is built from stage.tree too, so the part
  // names in the chapters and the objects in the scene come from the same source.
  const stage = { owner: "heart", tree: heartTree(), surfaces };
  const chapters = STAGED.map((plan) => chapter(plan, stage));
  // The questions are not part of the chapter plan, so they are set on the built chapter
  // afterwards. All three uses of the index 2 must mean the same chapter: question gets the id and
  // the plan of the chapter it will stand in.
  chapters[2]["quizQuestions"] = STAGED_QUESTIONS.map((plan) => question(plan, STAGED[2].id, STAGED[2], stage));
  const id = pathOf(STAGED_HEART);
  const references = [{ id: "reference-1", label: "Shapes and sounds were made for this library." }];
  const document = story({
    id,
    title: STAGED_HEART.title,
    tags: STAGED_HEART.tags,
    owners: ["heart"],
    lights: ["heart/theatre"],
    tweens: ["heart/motion"],
    reflections: ["heart/reflections"],
    root: withBeat(sceneObject(stage.tree, "heart")),
    chapters,
    more: { quizSettings: QUIZ_SETTINGS, sourceInfo: { audit: { enabled: true }, references } },
  });
  // The cover has a camera of its own, apart from that of the chapter it shows. Its chapter id
  // must be one of those in STAGED.
  const cover = { chapter: "chapter-staged", camera: seenFrom([2, 138.2, 3], 33, 52, 6) };
  return { id, document, pictures: storyPictures(stage, STAGED, cover) };
}

export const BILAYER: Listing = {
  name: "phospholipid_bilayer",
  title: "Phospholipid Bilayer",
  about:
    "A patch of cell membrane, molecule by molecule: the heads face the water on both sides, the fatty tails each other.",
  tags: withImplied([MOLECULAR, FOUNDATIONS]),
};

/**
 * The places in one row number COLUMNS * 2, since both sides of the membrane are counted: 32 * 2 =
 * 64 to a row, and 64 * 24 = 1,536 in all.
 */
const [COLUMNS, ROWS] = [32, 24];
/**
 * Worked out once and read by both functions below: bilayerFiles turns the places into transforms,
 * bilayer into the molecules of the picture. That keeps the scene and its cover alike.
 */
const LIPIDS = lipidPlaces(COLUMNS, ROWS);

/** One transform for each row and one for each place in a row, so that 1,536 molecules need few files. */
export function bilayerFiles(): [string, object][] {
  // The transformId values in bilayer must match these names: "body/lipid-row-3" there goes with
  // lipid-row-3.json here. Change the two together.
  const file = (name: string): string => `assets/body/transforms/lipid-${name}.json`;
  // The first molecule is the zero point for x. A row's shift is measured from it, because the
  // place transforms already hold the x of the first row.
  const [origin] = LIPIDS;
  // Each molecule gives none, one or two files. Number 0 gives place-0 and row-0, number 5 only
  // place-5, number 64 only row-1, and number 65 none. In all that makes 64 + 24 = 88 files. The
  // split works only while every row repeats the first one, moved as a whole in x and z.
  return LIPIDS.flatMap(([x, y, z], i): [string, object][] => {
    // The place leaves z at 0, for the row supplies it; adding it here as well would count it
    // twice. Molecules below y = 0 are turned by 180 degrees about the x axis, so that their heads
    // point the other way.
    const place = { translate: xyz([x, y, 0]), rotate: xyz([y < 0 ? 180 : 0, 0, 0]) };
    const own: [string, object][] = i < COLUMNS * 2 ? [[file(`place-${i}`), place]] : [];
    // This is a whole number only at the first molecule of a row: 64 / 64 = 1, but 100 / 64 =
    // 1.5625. The test below uses that to write one file per row.
    const row = i / (COLUMNS * 2);
    // The row carries the x shift from the first molecule and the full z, with y at 0, since the
    // place holds y. Row 0 thus has an x shift of 0 but keeps its own z.
    return Number.isInteger(row) ? [...own, [file(`row-${row}`), { translate: xyz([x - origin[0], 0, z]) }]] : own;
  });
}

/**
 * The scene and the picture repeat the molecule in different ways. The scene nests 64 places in
 * each of 24 rows and leaves the moving to transforms; the picture gets 1,536 moved meshes.
 */
export function bilayer(surfaces: Surfaces): Sample {
  const [lipid] = select("phospholipid");
  // The tree holds the molecule just once. The chapter and the pictures are planned from this
  // small tree, and the repeats are added later, to the root and to the picture.
  const stage = { owner: "body", tree: group("root", BILAYER.title, "", lipid), surfaces };
  // A molecule's position is the transform of its row together with that of its place, so 88 files
  // serve 1,536 objects. The spread comes first in each molecule so that its own id and transform
  // replace those of the model; without that the copies would share one id.
  const objects = Array.from({ length: ROWS }, (_, row): SceneObject => ({
    objectId: `body-lipid_row_${row}`,
    displayName: "Row of phospholipids",
    layer: 0,
    transformId: `body/lipid-row-${row}`,
    objects: Array.from({ length: COLUMNS * 2 }, (_, place) => ({
      ...sceneObject(lipid),
      objectId: `body-lipid_${row}_${place}`,
      transformId: `body/lipid-place-${place}`,
    })),
  }));
  const camera = seenFrom([0, -1, -8], 62, 24, 16);
  const plan = { id: "chapter-1", title: BILAYER.title, text: BILAYER.about, camera, show: { "body-root": true } };
  const id = pathOf(BILAYER);
  // In the root, objects follows the spread and so replaces the single molecule of the tree with
  // the 24 rows.
  const document = story({
    id,
    title: BILAYER.title,
    tags: BILAYER.tags,
    owners: ["body"],
    lights: ["body/studio"],
    root: { ...sceneObject(stage.tree), objects },
    chapters: [chapter(plan, stage)],
  });
  // Just the first picture is taken, and the result holds this one alone. It has a camera of its
  // own, not that of the chapter.
  const [cover] = storyPictures(stage, [plan], { chapter: plan.id, camera: seenFrom([2, -1, -6], 40, 24, 16) });
  // One drawn molecule is enough as a pattern: its mesh is copied to every place below, and its
  // other properties are kept.
  const [item] = cover.items;
  // Numbers run x, y, z, so i % 3 is 0 for x alone: (1, 2, 3) becomes (1, -2, -3). Changing two
  // signs is a half turn about the x axis, the same as the 180 degrees in bilayerFiles, and not a
  // mirror image, so the triangles keep their facing. The map makes a new array and leaves the
  // first mesh as it was.
  const upsideDown = (list: Float32Array): Float32Array => list.map((v, i) => (i % 3 ? -v : v));
  // The normals turn with the positions, or the lower molecules would be lit from the wrong side.
  // The rest of the mesh is shared with the upper one.
  const lower = { ...item.mesh, positions: upsideDown(item.mesh.positions), normals: upsideDown(item.mesh.normals) };
  // The test y < 0 is the one bilayerFiles uses for its rotation; they must agree, or the cover
  // would differ from the scene. Turning comes before moving, because the half turn is about the
  // molecule's own origin.
  const items = LIPIDS.map((place) => ({ ...item, mesh: moved(place[1] < 0 ? lower : item.mesh, place) }));
  return { id, document, pictures: [{ ...cover, items }] };
}
