/*
 * Builds the skeleton tour from a table of chapter plans, which set a camera and the objects to
 * show and may add labels, paint, a legend or a clip. `skeletonStory` makes one stage from the
 * skeleton's tree and the surfaces, and the scene graph, the chapters and the pictures all draw on
 * it, so the ids in the plans have to exist in that tree. The joint movements are exported apart
 * from the document, as key times with one target for each time, and `gently` gives their turns a
 * soft course.
 */
import { skeleton } from "../anatomy/body.ts";
import { group } from "../anatomy/parts.ts";
import { standing } from "./body.ts";
import { seenFrom } from "./camera.ts";
import { chapter, loopClip, sceneObject, story, xyz } from "./document.ts";
import type { ChapterPlan } from "./document.ts";
import { type Sample, storyPictures } from "./pictures.ts";
import type { Surfaces } from "./surfaces.ts";

/**
 * Serves both as the document's id and as the sample's id, so that the two can't drift apart.
 */
const SKELETON_STORY = "production/maleAdult/skeleton-tour";

/**
 * Tints for the regions of the spine. The legend of the spine chapter repeats them as hex colours,
 * so a change here needs one there too: 0.45, 0.72 and 0.9 of 255 are 115, 184 and 230, which is
 * #73b8e6.
 */
const NECK = [0.45, 0.72, 0.9] as const;
const CHEST = [0.5, 0.82, 0.55] as const;
const LOIN = [0.98, 0.74, 0.35] as const;
const BASE = [0.9, 0.5, 0.52] as const;

/**
 * Showing the root is enough, because children follow their parents. A chapter that leaves the
 * root out shows just the objects it names, since the walk through the tree starts from hidden.
 */
const ALL = { "body-root": true };

/**
 * The chapters come in this order. Keys of `show` and `paint` are object ids and carry the owner's
 * prefix, as in "body-spine", while a label's `part` is the bare id, as in "mandible". A label
 * needs a part that its chapter shows opaquely, because see-through parts take no pins. With
 * `near`, the pin must also lie close to that point, which picks one landmark on a large bone.
 */
const PLANS: readonly ChapterPlan[] = [
  {
    id: "chapter-whole",
    title: "The Whole Skeleton",
    camera: standing(18),
    show: ALL,
    text: "A newborn has about 270 bones. Many grow together, until **206** are left.\n\nThis tour goes from head to foot.",
  },
  {
    id: "chapter-skull",
    title: "Skull",
    camera: seenFrom([0, 168, 0.6], 52, 32, 4),
    show: ALL,
    text: "The flat bones of the skull meet in wavy seams, the **sutures**. Only the **mandible** (lower jaw) moves.",
    labels: [
      { part: "frontal-bone", title: "Frontal bone", offset: [-110, -50] },
      { part: "left-parietal-bone", title: "Parietal bone", offset: [110, -40] },
      {
        part: "left-temporal-bone",
        title: "Temporal bone",
        text: "Holds the organs of hearing and balance.",
        offset: [70, -10],
      },
      { part: "left-zygomatic-bone", title: "Zygomatic bone", offset: [120, 140] },
      { part: "mandible", title: "Mandible", offset: [-90, 40] },
    ],
  },
  {
    id: "chapter-spine",
    title: "Spine",
    camera: seenFrom([0, 131, -2], 156, 62, 2),
    show: { "body-spine": true, "body-skull": true, "body-pelvis": true },
    text: "**24 vertebrae** stand in a double S that springs with every step. Between them lie the **intervertebral discs**.",
    paint: {
      "body-cervical_vertebrae": { tint: NECK },
      "body-thoracic_vertebrae": { tint: CHEST },
      "body-lumbar_vertebrae": { tint: LOIN },
      "body-sacrum": { tint: BASE },
      "body-coccyx": { tint: BASE },
      // The hip bones hide half of the sacrum.
      "body-pelvis": { opacity: 0.3 },
    },
    blocks: [
      {
        id: "content-block-spine-legend",
        type: "legend",
        items: [
          { label: "7 cervical vertebrae", color: "#73b8e6" },
          { label: "12 thoracic vertebrae", color: "#80d18c" },
          { label: "5 lumbar vertebrae", color: "#fabd59" },
          { label: "Sacrum and coccyx", color: "#e68085" },
        ],
      },
    ],
  },
  {
    id: "chapter-ribcage",
    title: "Ribcage",
    camera: seenFrom([0, 136, 0], 82, 26, 4),
    show: ALL,
    text: "**Twelve pairs of ribs** make a cage that breathes. Seven pairs reach the **sternum** (breastbone) through cartilage of their own, three share theirs, and two end free.",
    labels: [
      { part: "sternum-body", title: "Sternum", offset: [-140, -50] },
      { part: "left-rib-6", title: "Sixth rib", offset: [130, 0] },
      { part: "left-costal-cartilage-7", title: "Costal cartilage", text: "Lets the cage widen.", offset: [130, 60] },
      { part: "left-clavicle", title: "Clavicle", offset: [110, -70] },
    ],
  },
  {
    id: "chapter-hand",
    title: "Hand",
    camera: seenFrom([31.5, 85, 0], 46, -8, 3),
    show: ALL,
    text: "**27 bones** in each hand: eight **carpals**, five **metacarpals** and fourteen **phalanges**. The saddle joint of the thumb lets us grip.",
    labels: [
      { part: "left-scaphoid", title: "Scaphoid", offset: [120, -40] },
      { part: "left-metacarpal-3", title: "Metacarpal", offset: [-120, 0] },
      { part: "left-index-proximal-phalanx", title: "Phalanx", offset: [110, 30] },
    ],
  },
  {
    id: "chapter-pelvis",
    title: "Pelvis",
    camera: seenFrom([0, 94, -1], 66, 16, 10),
    show: ALL,
    text: "The pelvis is a bowl that hands the weight of the trunk to the legs.",
    labels: [
      { part: "left-hip-bone", title: "Wing of the ilium", offset: [50, -70], near: [12, 102, 2] },
      { part: "sacrum", title: "Sacrum", text: "Five vertebrae grown into one.", offset: [-120, -60] },
      { part: "pubic-symphysis", title: "Pubic symphysis", offset: [-130, 50] },
    ],
  },
  {
    id: "chapter-foot",
    title: "Foot",
    camera: seenFrom([12, 5, 4], 52, 58, 16),
    show: ALL,
    text: "**26 bones** carry the weight and spring back at each step.",
    labels: [
      { part: "left-calcaneus", title: "Calcaneus", offset: [80, 10] },
      { part: "left-talus", title: "Talus", offset: [80, -60] },
      { part: "left-metatarsal-5", title: "Metatarsal", offset: [60, 60] },
    ],
  },
  {
    id: "chapter-joints",
    title: "Joints at Work",
    camera: seenFrom([0, 130, 0], 150, 40, 4),
    show: ALL,
    text: "The elbow is a **hinge**: it bends one way only. The jaw turns and glides at the same time.",
    clips: [loopClip("Bend", "joints", 16, 4)],
  },
];

/** The lower jaw's head glides forwards and down out of its fossa as the mouth opens. */
const chewing = (): object[] =>
  gently("x", 0, 14, 0, 14, 0).map((turn, i) => ({ ...turn, translate: xyz(i % 2 ? [0, -0.2, 0.5] : [0, 0, 0]) }));

/** The movements of the last chapter, by the place where the engine asks for them. */
export const JOINT_TWEENS = {
  tweens: {
    elbow: {
      type: "tween:objectXForm",
      objectId: "body-forearm_hand_bones",
      keys: [0, 1.6, 2.2, 4],
      targets: gently("x", 0, -88, -88, 0),
    },
    jaw: {
      type: "tween:objectXForm",
      objectId: "body-mandible",
      keys: [0, 1, 2, 3, 4],
      targets: chewing(),
    },
    "lower-teeth": {
      type: "tween:objectXForm",
      objectId: "body-lower_teeth",
      keys: [0, 1, 2, 3, 4],
      targets: chewing(),
    },
  },
};

/** Angles in turn, each reached with a soft start and a soft stop. */
export function gently(axis: "x" | "y" | "z", ...angles: number[]): object[] {
  // Both control values matter: the first holds the angle before and the second the new one, so
  // the curve is level at either end. For 0, -88, -88, 0 the pairs are [0, 0], [0, -88], [-88,
  // -88] and [-88, 0]. The first angle has none before it and uses itself.
  return angles.map((value, i) => ({
    rotate: { [axis]: { value, controlPoints: { y: [angles[i - 1] ?? value, value] } } },
  }));
}

/**
 * Calls `skeleton()` once and shares the resulting stage, so that what the chapters show and label
 * is looked up in the tree that the document contains.
 */
export function skeletonStory(surfaces: Surfaces): Sample {
  // The group's id "root" and the owner "body" together give "body-root", the object that `ALL`
  // shows. Renaming either would leave those chapters empty.
  const stage = { owner: "body", tree: group("root", "Skeleton", "Skeleton", skeleton().children), surfaces };
  // "joints" is an owner beside "body" because the last chapter's clip and the tweens belong to
  // it.
  const document = story({
    id: SKELETON_STORY,
    title: "Skeleton Tour",
    tags: ["anatomy", "skeleton", "tour", "animated"],
    owners: ["body", "joints"],
    lights: ["body/studio"],
    tweens: ["joints/motion"],
    root: sceneObject(stage.tree),
    chapters: PLANS.map((plan) => chapter(plan, stage)),
  });
  // The cover refers to a chapter by its id, so it has to change along with that plan, but it
  // brings a camera of its own.
  const cover = { chapter: "chapter-whole", camera: seenFrom([0, 141.5, 0], 114, 26, 3) };
  return { id: SKELETON_STORY, document, pictures: storyPictures(stage, PLANS, cover) };
}
