/*
 * Turns one list of chapter plans into the saved story of a beating heart and the pictures that go
 * with it. `heartStory` builds the anatomy tree once, runs each plan through `chapter`, hangs the
 * quiz on the last one and wraps the result with `story`. Plans, tweens and the scene graph meet
 * only through strings: object ids, timeline names and file paths have to agree, and nothing here
 * checks them against each other. The order of the plans matters too, since some of them are
 * picked by position. `clipScenes` draws on the same plans for the getting-started clip.
 */
import {
  ATRIOVENTRICULAR_NODE,
  BUNDLE_BRANCH,
  heart,
  openedHeart,
  PURKINJE_FIBRES,
  SINOATRIAL_NODE,
} from "../anatomy/organs/heart.ts";
import { inHeart } from "../anatomy/organs/heart-form.ts";
import { greatVessels } from "../anatomy/organs/heart-vessels.ts";
import { BEAT_SECONDS } from "../anatomy/organs/heartbeat.ts";
import { group, objectIdOf, partsOf } from "../anatomy/parts.ts";
import type { Group } from "../anatomy/parts.ts";
import type { PictureItem } from "../jobs.ts";
import type { ClipScenes } from "../picture/getting-started.ts";
import { seenFrom } from "./camera.ts";
import { cameraRecord, chapter, loopClip, NIGHT, sceneObject, story, xyz } from "./document.ts";
import { LANGUAGES } from "../translations/names.ts";
import type { ChapterPlan, SceneObject } from "./document.ts";
import { picture, type Sample, storyPictures } from "./pictures.ts";
import { question, type QuestionPlan, QUIZ_SETTINGS } from "./questions.ts";
import type { Surfaces } from "./surfaces.ts";

/**
 * Serves as the id of the story and as the folder in the picture paths that `pictureOf` builds, so
 * a change here moves both together.
 */
const HEART_STORY = "production/maleAdult/heart";

/** The sound of the heart has no words, so it stands for every language. */
const SPOKEN = ["en", ...LANGUAGES];

/** Pictures of the places that a text offers to fly to; the maker draws them. */
const pictureOf = (size: string, round: string | number): string =>
  `/thumbs/modules/${HEART_STORY}/${size}/places/coronary-${round}.jpg`;

/**
 * The group's id "root" becomes the object `heart-root`, which `chapter` makes available and `ALL`
 * switches on. The opened heart is a sibling of the whole one and fills the same place, so a
 * chapter that shows the root has to hide one of them. Each call runs the builders again;
 * `heartStory` therefore keeps one tree for both the pins and the scene graph.
 */
export const heartTree = (): Group =>
  group("root", "Heart and great vessels", "Cor et vasa magna", heart(), greatVessels(), openedHeart());

/**
 * The point that `FRONT` looks at, in the same space as the `near` points of the labels; y runs
 * upwards, as the up vector of `cameraRecord` has it. `FRONT` serves twice: as the camera of the
 * first chapter and as that of the quiz.
 */
const CENTER = [2.4, 137, 3] as const;
/** Far enough for an upright phone to show the whole heart. */
export const FRONT = seenFrom(CENTER, 46, 6, 6);
/**
 * An entry for a part overrules the one for the group above it, so the root can be switched on and
 * single branches off again. Without the second entry the cut heart would be drawn inside the
 * whole one.
 */
const ALL = { "heart-root": true, "heart-opened_heart": false };
/** Without what lies on the muscle. */
const BARE = { "heart-coronary_vessels": false, "heart-heart_fat": false };
/**
 * These are object ids, with the owner in front and underscores, because `show` and `paint` are
 * keyed by them. Labels name their parts by plain ids with hyphens instead, such as
 * "left-ventricle". The opened chambers aren't in the list, so fading or tinting it leaves them as
 * they are.
 */
const MUSCLE = [
  "heart-left_ventricle",
  "heart-right_ventricle",
  "heart-left_atrium",
  "heart-right_atrium",
  "heart-interventricular_septum",
];

/**
 * Makes a `paint` map with the same opacity for each id: `faded(0.22)` gives five entries of `{
 * opacity: 0.22 }`, one for each of `MUSCLE`. A list that is passed in replaces the default and
 * doesn't add to it, which is why the chapter on blood flow spreads `MUSCLE` into its own. The
 * opacity has a say in the pins as well: a pin on a valve counts as seen only if the muscle before
 * it is faint enough to look through.
 */
const faded = (opacity: number, ids = MUSCLE): Record<string, { opacity: number }> =>
  Object.fromEntries(ids.map((id) => [id, { opacity }]));

/** The beat, again and again. */
export const BEATING = [loopClip("Heartbeat", "heart", 16, BEAT_SECONDS)];

/** A strip of the heart's electric signal under /content/states/. */
export const EKG_PICTURE = "heart/images/ekg.png";

/**
 * The full record stands once in the story's `customData`; a chapter switches the cells on by
 * listing the `id` alone. The nodes are plain coordinates in the space of the model: they start at
 * the ventricle, climb to y = 144.5 and bend backwards to z = -3. They aren't derived from the
 * vessels, so if the aorta changes its shape or place, they have to be moved by hand. As a check,
 * the third node [-0.7, 140.8, 3.9] lies just behind the aorta's pin at [-0.7, 141, 5.2].
 */
const BLOOD = {
  id: "blood_particle-1",
  name: "Red blood cells",
  numParticles: 420,
  emissionAverage: 130,
  emissionVariance: 20,
  maxSpeed: 14,
  pointSize: 24,
  material: { baseColor: { r: 1, g: 1, b: 1 }, alpha: 1 },
  textures: [{ src: "heart/images/cell.png", applyTo: "color" }],
  properties: { roundPoints: true, perspectivePoints: true, depthMask: true, layer: 0 },
  creators: [
    { id: "source", type: "SpherePosition", translate: [4.6, 133.2, 3.6], rotate: [0, 0, 0], scale: [0.9, 0.9, 0.9] },
    { id: "start", type: "RandomVelocity", forceAverage: 1, forceVariance: 0.5 },
    { id: "life", type: "Lifetime", average: 5, variance: 1 },
    { id: "size", type: "RandomScale", average: 1, variance: 0.25 },
  ],
  updaters: [
    {
      id: "way",
      type: "Path",
      nodes: [
        [1.0, 136.4, 2.9],
        [0.2, 138.2, 3.1],
        [-0.7, 140.8, 3.9],
        [-0.2, 143.3, 3.5],
        [1.6, 144.5, 1.7],
        [2.8, 143.6, -1.2],
        [2.9, 140.6, -3.0],
      ].map((position) => ({ position, radius: 0.85, forceAverage: 26, forceVariance: 6 })),
    },
    { id: "drag", type: "Friction", friction: 0.55 },
    {
      id: "colour",
      type: "AgeColorBlend",
      colors: [
        [255, 70, 60, 255],
        [214, 28, 28, 255],
      ],
    },
  ],
  constraints: [
    { id: "wall", type: "PathRadius" },
    { id: "out", type: "PathKill" },
    { id: "old", type: "LifetimeKill" },
  ],
};

/**
 * One list feeds both the buttons of the coronary chapter and the pictures on them, so the two
 * can't drift apart. `round` is the angle of the view and also the end of the file name, as in
 * `places/coronary-78.jpg`; two views with the same angle would therefore share one file. Only the
 * view from behind, at 176, passes the test for more than 90 and gets a tilt of -24; the others
 * get 6. The first view equals the chapter's own camera.
 */
const CORONARY_VIEWS = (
  [
    ["From the front", 8],
    ["From the left", 78],
    ["From behind", 176],
  ] as const
).map(([title, round]) => ({ title, round, camera: seenFrom([1.8, 135, 3], 36, round, round > 90 ? -24 : 6) }));

/**
 * The order is part of the contract: the first two plans are what `clipScenes` draws, and the last
 * one receives the quiz. The ids count as well: "chapter-beat" is looked up for the cover,
 * "chapter-coronary" for the extra pictures, and each id names its chapter's picture file. `more`
 * is spread last in `chapter`, so its `media` or `customData` replaces the empty default as a
 * whole. A label's `near` picks the spot on its part, which the conduction system needs because
 * four labels share that one part.
 */
const PLANS: readonly ChapterPlan[] = [
  {
    id: "chapter-beat",
    title: "The Beating Heart",
    camera: FRONT,
    show: { ...ALL, "heart-conduction_system": false },
    text: "The heart is a hollow muscle the size of a fist. It beats about **100 000 times a day**: first the atria draw together, then the ventricles.\n\nListen: the two sounds of each beat are the valves closing.",
    labels: [
      {
        part: "right-atrium",
        title: "Right atrium",
        text: "Takes in blood from the body.",
        folded: true,
        offset: [-70, 20],
      },
      {
        part: "right-ventricle",
        title: "Right ventricle",
        text: "Sends it to the lungs.",
        folded: true,
        offset: [-90, 70],
      },
      {
        part: "left-ventricle",
        title: "Left ventricle",
        text: "Sends blood to the whole body; its wall is three times as thick.",
        folded: true,
        offset: [24, -110],
      },
      { part: "ascending-aorta", title: "Aorta", offset: [-120, -60], near: [-0.7, 141, 5.2] },
    ],
    blocks: [
      {
        id: "content-block-ekg",
        type: "ticker",
        loopImage: true,
        enable: true,
        images: [
          {
            urls: {
              default: `/content/states/${EKG_PICTURE}`,
              small: `/content/states/${EKG_PICTURE}`,
              large: `/content/states/${EKG_PICTURE}`,
            },
            alt: "The electric signal of the heartbeat",
            caption: "",
          },
        ],
      },
      {
        id: "content-block-sound",
        type: "audio",
        audio: SPOKEN.map((lang) => ({
          url: "/media/audio/heart/heartbeat.mp3",
          srcFilename: "heartbeat.mp3",
          caption: "Heart sounds at rest",
          lang,
        })),
      },
    ],
    clips: BEATING,
    more: {
      media: Object.fromEntries(
        SPOKEN.map((lang) => [
          `heart-${lang}`,
          {
            clipId: `heart-${lang}`,
            streamType: "audio",
            fullUrl: "/media/audio/heart/heartbeat.mp3",
            time1: 0,
            time2: 16,
            lang,
          },
        ]),
      ),
    },
  },
  {
    id: "chapter-chambers",
    title: "Four Chambers",
    camera: seenFrom([2, 133.2, 3.2], 34, 12, 52),
    show: {
      "heart-opened_heart": true,
      "heart-mitral_valve": true,
      "heart-tricuspid_valve": true,
      "heart-chordae_tendineae": true,
      "heart-papillary_muscles": true,
    },
    text: "Cut open, the heart shows **two halves** that never mix. The right one drives the short way through the lungs, the left one the long way through the body.",
    labels: [
      { part: "opened-right-atrium", title: "Right atrium", offset: [-110, -40] },
      { part: "opened-right-ventricle", title: "Right ventricle", offset: [-90, 50], near: inHeart(5.2, -1.8, -1) },
      { part: "opened-left-atrium", title: "Left atrium", offset: [110, -70] },
      { part: "opened-left-ventricle", title: "Left ventricle", offset: [90, -30], near: inHeart(6.6, 2.4, 0.6) },
    ],
    clips: BEATING,
    blocks: [
      {
        id: "content-block-sides",
        type: "legend",
        items: [
          {
            label: "Rich in oxygen",
            color: "#e6453d",
            description: "Left half: from the pulmonary veins to the aorta",
          },
          {
            label: "Poor in oxygen",
            color: "#5c73c2",
            description: "Right half: from the venae cavae to the pulmonary trunk",
          },
        ],
      },
    ],
  },
  {
    id: "chapter-valves",
    title: "Valves",
    camera: seenFrom([2, 134.6, 3.4], 27, 4, 26),
    show: { "heart-heart": true, ...BARE, "heart-conduction_system": false },
    paint: faded(0.22),
    colors: NIGHT,
    text: "Four **valves** let blood pass one way only. The **chordae tendineae** tie the cusps of the two large ones to the **papillary muscles**, so that they can't turn over.",
    labels: [
      { part: "mitral-valve", title: "Mitral valve", offset: [110, -20] },
      { part: "tricuspid-valve", title: "Tricuspid valve", offset: [-120, 40] },
      { part: "aortic-valve", title: "Aortic valve", offset: [-110, -30] },
      { part: "pulmonary-valve", title: "Pulmonary valve", offset: [90, -40] },
      { part: "chordae-tendineae", title: "Chordae tendineae", offset: [-70, 110], near: inHeart(2.2, -2.9, 0.3) },
      { part: "papillary-muscles", title: "Papillary muscles", offset: [50, 90] },
    ],
    clips: BEATING,
  },
  {
    id: "chapter-coronary",
    title: "Coronary Vessels",
    camera: seenFrom([1.8, 135, 3], 36, 8, 6),
    show: { "heart-heart": true, "heart-ascending_aorta": true, "heart-conduction_system": false },
    text: "The heart feeds itself first: the **coronary arteries** leave the aorta right above its valve. When one of them closes, the muscle behind it is in danger: a heart attack.",
    // Darker muscle lets the arteries stand out.
    paint: Object.fromEntries(MUSCLE.map((id) => [id, { tint: [0.72, 0.85, 0.9] as const }])),
    labels: [
      {
        part: "anterior-interventricular-artery",
        title: "Anterior interventricular artery",
        offset: [-50, 90],
        near: inHeart(6.2, 0, 2.6),
      },
      {
        part: "right-coronary-artery",
        title: "Right coronary artery",
        offset: [-80, -20],
        near: inHeart(0, -3.2, 2.2),
      },
      { part: "great-cardiac-vein", title: "Great cardiac vein", offset: [60, -70] },
      { part: "ascending-aorta", title: "Aorta", offset: [-90, -40], near: [-0.7, 141, 5.2] },
    ],
    blocks: [
      {
        id: "content-block-back",
        type: "positions",
        positions: CORONARY_VIEWS.map(({ title, round, camera }) => ({
          title,
          thumbnail: { urls: { small: pictureOf("small", round), large: pictureOf("large", round) } },
          camera: { action: "flyTo", location: cameraRecord(camera) },
        })),
      },
    ],
  },
  {
    id: "chapter-signal",
    title: "The Spark",
    camera: seenFrom([1.8, 133.8, 3], 32, 4, 34),
    show: { "heart-heart": true, ...BARE, "heart-heart_valves": false, "heart-papillary_muscles": false },
    paint: faded(0.2),
    colors: NIGHT,
    text: "No nerve has to start the beat. The **sinoatrial node** in the right atrium fires by itself. The **atrioventricular node** delays the impulse, then the **bundle branches** and the **Purkinje fibres** spread it through the ventricles.",
    labels: [
      { part: "conduction-system", title: "Sinoatrial node", offset: [-30, -60], near: SINOATRIAL_NODE },
      { part: "conduction-system", title: "Atrioventricular node", offset: [60, -110], near: ATRIOVENTRICULAR_NODE },
      { part: "conduction-system", title: "Right bundle branch", offset: [-90, 90], near: BUNDLE_BRANCH },
      { part: "conduction-system", title: "Purkinje fibres", offset: [40, -70], near: PURKINJE_FIBRES },
    ],
    clips: BEATING,
  },
  {
    id: "chapter-flow",
    title: "Into the Body",
    camera: seenFrom([1.6, 138.2, 2], 42, -6, 4),
    show: { ...ALL, ...BARE, "heart-conduction_system": false },
    paint: faded(0.25, [...MUSCLE, "heart-great_vessels", "heart-papillary_muscles"]),
    text: "Each beat throws about **70 millilitres** of blood into the aorta, five litres a minute. In sport it is four times as much.",
    clips: BEATING,
    more: { customData: { particleSystems: [BLOOD.id] } },
  },
  {
    id: "chapter-open",
    title: "Taken Apart",
    camera: seenFrom([1.4, 139, 3], 62, 0, 8),
    show: { ...ALL, ...BARE, "heart-conduction_system": false },
    text: "Press play to take the heart apart and put it together again. Then try the questions.",
    clips: [
      {
        id: "clip-open",
        name: "Taken apart",
        start: 0,
        end: 8,
        data: { timeline: "heart-open", start: 0, end: 8, fit: false, onEnd: "freeze" },
      },
    ],
    once: true,
  },
];

/** A glow that runs with each beat; it belongs to the same timeline as the beat's shapes. */
export const BEAT_TWEENS = {
  tweens: {
    spark: {
      type: "tween:objectAttr",
      objectIds: ["heart-conduction_system"],
      keys: [0, 0.06, 0.3, BEAT_SECONDS],
      targets: [-0.3, 0.12, -0.15, -0.3].map((val) => ({ brt: { x: 0, y: 0, z: 0, val, rmin: 0, rmax: 10000 } })),
    },
  },
};

/**
 * How far each part moves from its place when the heart comes apart, keyed by part id. The
 * ascending aorta and the three arteries at its arch share [0, 6, 0], so they rise as one piece.
 * The pulmonary veins go the way of the left atrium but 5 further back, -9 against -4, which opens
 * a gap between the two. A part without an entry gets no tween.
 */
const APART: Readonly<Record<string, readonly [number, number, number]>> = {
  "left-ventricle": [8, -3, 0],
  "right-ventricle": [-3, -8, 3],
  "interventricular-septum": [4, -6, 2],
  "left-atrium": [4.5, 3, -4],
  "right-atrium": [-6.5, 0, 0],
  "ascending-aorta": [0, 6, 0],
  "brachiocephalic-trunk": [0, 6, 0],
  "arch-carotid": [0, 6, 0],
  "arch-subclavian": [0, 6, 0],
  "thoracic-inferior-vena-cava": [-6.5, -2.5, 0],
  "pulmonary-trunk": [3.5, 5, 3],
  "superior-vena-cava": [-6, 5, 0],
  "pulmonary-veins": [4.5, 3, -9],
};

/**
 * Each key time pairs with the share at the same index, so both lists need the same length. The
 * left ventricle, with [8, -3, 0], stands at zero at 0 seconds, reaches its full shift at 3, holds
 * it until 5 and is back at 8. The clip of the last chapter ends at 8 too and then freezes, so the
 * heart stays put together; a change of the last key has to be made there as well.
 */
export const OPEN_TWEENS = {
  tweens: Object.fromEntries(
    Object.entries(APART).map(([id, to]) => [
      `open-${id}`,
      {
        type: "tween:objectXForm",
        objectId: objectIdOf("heart", id),
        keys: [0, 3, 5, 8],
        targets: [0, 1, 1, 0].map((share) => ({ translate: xyz([to[0] * share, to[1] * share, to[2] * share]) })),
      },
    ]),
  ),
};

/**
 * Asked in this order at the end of the last chapter. `right` has to repeat one of the options
 * letter for letter, or `question` throws. The parts to find or to name must be visible from
 * `FRONT` with what the last chapter shows.
 */
const QUESTIONS: readonly QuestionPlan[] = [
  {
    id: "wall",
    ask: "Which chamber has the thickest wall?",
    why: "The **left ventricle** drives blood through the whole body and needs the most force.",
    options: ["Right atrium", "Left ventricle", "Right ventricle"],
    right: "Left ventricle",
  },
  {
    id: "find",
    ask: "Touch the vessel that carries blood to the lungs.",
    why: "It is the **pulmonary trunk**. It carries blood that is poor in oxygen.",
    find: ["pulmonary-trunk"],
  },
  {
    id: "names",
    ask: "Give each pin its name.",
    why: "The **left ventricle** forms the apex, the **right atrium** the right border, and the **aorta** rises from the middle.",
    name: [
      { part: "left-ventricle", title: "Left ventricle" },
      { part: "right-atrium", title: "Right atrium" },
      { part: "ascending-aorta", title: "Aorta" },
    ],
  },
];

/** Every surface of the heart has the shapes of the beat. */
export const withBeat = (object: SceneObject): SceneObject => ({
  ...object,
  ...(object.geometryId ? { morphId: `${object.geometryId}.beat` } : {}),
  ...(object.objects ? { objects: object.objects.map(withBeat) } : {}),
});

/** What the getting-started clip shows. */
export function clipScenes(surfaces: Surfaces): ClipScenes<PictureItem> {
  // Only the drawn items are wanted, so the list of files stays empty and the picture's view is
  // dropped.
  const items = (plan: ChapterPlan) => picture({ owner: "heart", tree: heartTree(), surfaces }, plan, []).items;
  const whole = items(PLANS[0]);
  // The first chapter has no paint of its own, so setting `paint` here loses nothing. The tint
  // lifts green far more than red and blue, which makes the right ventricle stand out as chosen.
  const selected = items({ ...PLANS[0], paint: { "heart-right_ventricle": { tint: [1.55, 4.6, 1.8] } } });
  // Taken by position: the second plan has to remain the one with the opened heart.
  return { whole, selected, opened: items(PLANS[1]) };
}

/**
 * All chapters, questions and pictures share this one stage. A pin that can't be seen doesn't stop
 * the work: it is noted in the faults of `surfaces`, so the caller has to look there afterwards.
 */
export function heartStory(surfaces: Surfaces): Sample {
  const stage = { owner: "heart", tree: heartTree(), surfaces };
  // The last chapter stands far back, at 62, to leave room for the loose parts. The quiz keeps
  // what that chapter shows but moves in to `FRONT`, at 46; the same camera then places the pins
  // and is flown to with the question.
  const last = { ...PLANS[PLANS.length - 1], camera: FRONT };
  const chapters = PLANS.map((plan) => chapter(plan, stage));
  // Replaces the empty list that `chapter` put there. The questions get the chapter's id because
  // the labels of their pins carry it.
  chapters[chapters.length - 1]["quizQuestions"] = QUESTIONS.map((plan) => question(plan, last.id, last, stage));
  // `more` is spread last in `story`, so the particle systems and the animation given here take
  // the place of the empty defaults. The scene graph comes from the stage's own tree, which keeps
  // its object ids in step with those of the pins; `withBeat` then adds the morphs, such as
  // `heart/left-ventricle.beat` for the geometry `heart/left-ventricle`.
  const document = story({
    id: HEART_STORY,
    title: "Heart",
    tags: ["anatomy", "heart", "animated", "quiz", "tour"],
    owners: ["heart", "heart-open"],
    lights: ["heart/theatre"],
    tweens: ["heart/motion", "heart-open/motion"],
    reflections: ["heart/reflections"],
    root: withBeat(sceneObject(stage.tree, "heart")),
    chapters,
    more: {
      customData: { particleSystems: [BLOOD] },
      animation: { play: { startTime: 0, loop: true, numChapters: 1 } },
      quizSettings: QUIZ_SETTINGS,
    },
  });
  // The `!` rests on that id being in `PLANS`; if the chapter is renamed, this line has to follow.
  const coronary = PLANS.find(({ id }) => id === "chapter-coronary")!;
  // Seven chapters give eight pictures, the cover included, and the coronary views add three.
  // Those reuse the show list and tint of their chapter and change only the camera. Their paths
  // must match the tail of what `pictureOf` writes into the document.
  const pictures = [
    ...storyPictures(stage, PLANS, { chapter: "chapter-beat", camera: seenFrom([1.8, 138.2, 3], 33, 6, 6) }),
    ...CORONARY_VIEWS.map(({ round, camera }) => picture(stage, coronary, [`places/coronary-${round}.jpg`], camera)),
  ];
  return { id: HEART_STORY, document, pictures };
}

/**
 * Walks the whole tree, so the parts of the opened heart are in the list too; no surfaces are
 * needed for it.
 */
export const heartParts = (): ReturnType<typeof partsOf> => partsOf(heartTree());
