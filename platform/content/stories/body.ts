/*
 * Turns a list of chapter plans into one tour of the whole body: a story document and the pictures
 * that go with it. The anatomy tree is built once per call and put into a stage, which the
 * chapters and pictures share; the layers and skin colours are read from the same tree, so all of
 * them name the same objects. Plans hold cameras, visibility, paint and labels as plain data,
 * while the layer lists are worked out from the tree. Tree nodes carry bare ids, which objectIdOf
 * turns into the object ids of the document.
 */
import { systems } from "../anatomy/body.ts";
import { group, type Group, type Part, isGroup, objectIdOf, partsOf } from "../anatomy/parts.ts";
import { type Camera, seenFrom } from "./camera.ts";
import { chapter, NIGHT, painted, sceneObject, story } from "./document.ts";
import type { ChapterPlan } from "./document.ts";
import { type Sample, storyPictures } from "./pictures.ts";
import type { Surfaces } from "./surfaces.ts";

/**
 * Serves both as the id inside the document and as the id of the returned sample, so the two stay
 * the same.
 */
const BODY_STORY = "production/maleAdult/human-body";

/**
 * The bare node id, compared directly with ids in the tree; where an object id is called for, it
 * goes through objectIdOf first.
 */
const SKIN = "integumentary-system";

/** Muscles that others cover; they stay when the outer layer is taken off. */
const DEEP_MUSCLES = [
  "erector-spinae",
  "rhomboids",
  "supraspinatus",
  "subscapularis",
  "quadratus-lumborum",
  "pectoralis-minor",
  "intercostal-muscles",
  "internal-oblique",
  "transversus-abdominis",
  "coracobrachialis",
  "psoas-major",
  "iliacus",
  "gluteus-minimus",
  "piriformis",
  "obturator-internus",
  "quadratus-femoris",
  "vastus-intermedius",
  "adductor-brevis",
  "tibialis-posterior",
  "scalenes",
  "longus-colli",
  "splenius",
  "sternohyoid",
].flatMap((id) => ["left", "right"].map((side) => objectIdOf("body", `${side}-${id}`)));

/** What stays of a system when its outer layer is taken off. Most chapters show the eyes and the throat alone. */
const INNER_LAYERS: Record<string, string[]> = {
  "muscular-system": DEEP_MUSCLES,
  "respiratory-system": ["nose-cartilage", "thyroid-cartilage", "cricoid-cartilage", "trachea"].map((id) =>
    objectIdOf("body", id),
  ),
  "nervous-system": ["body-sense_organs"],
};

/** The fewest ids that name everything of a node but the objects given. */
function allBut(node: Part | Group, others: readonly string[]): string[] {
  // `others` holds object ids, so the node's bare id is converted before the two are compared.
  const id = objectIdOf("body", node.id);
  // A match drops the whole subtree: `body-sense_organs` in the list also leaves out everything
  // below that group. An id that matches no node here has no effect.
  if (others.includes(id)) return [];
  if (!isGroup(node)) return [id];
  // Each child answers with its own id if it is whole, with smaller pieces if something was taken
  // out of it, or with nothing if none of it is left.
  const kept = node.children.flatMap((child) => allBut(child, others));
  // Looks for the child ids instead of counting entries, because a broken-up child can yield
  // several pieces. Take children A, B and C: with B excluded, `kept` is [A, C] and is returned;
  // with nothing excluded it is [A, B, C] and shrinks to the parent's id. If B is a group that
  // lost one part, B's own id is missing from `kept`, so the parent isn't named either; naming it
  // would bring the lost part back. A group without children counts as whole.
  return node.children.every((child) => kept.includes(objectIdOf("body", child.id))) ? [id] : kept;
}

/** No object is in two layers: a slider would take it for a sign that both show. */
function layers(body: Group): object[] {
  // The skin has its own picker: as a layer too, it would come back whenever another layer is switched.
  const layered = body.children.filter(({ id }) => id !== SKIN);
  return layered.flatMap((system) => {
    const { id, name } = system;
    // A system without an entry has nothing to hold back: allBut then returns just the system's
    // own id, and it becomes a single layer.
    const inner = INNER_LAYERS[id] ?? [];
    // The outer layer comes first, then what lies under it, both with the system's name. The
    // muscular system gives two: everything but DEEP_MUSCLES, then DEEP_MUSCLES. Empty lists are
    // dropped, so no layer is without objects. Inner ids must belong to this same system: one from
    // another system would land in two layers, here and in its own.
    return [allBut(system, inner), inner].filter(({ length }) => length).map((objectIds) => ({ name, objectIds }));
  });
}

/** Members of a chapter that shows a whole body through its skin. */
export const bodyLayers = (body: Group): Record<string, unknown> => ({
  visibilityLayers: { initIndex: 0, layers: layers(body) },
  pickThroughObjects: { "body-root": false, [objectIdOf("body", SKIN)]: true },
  // Fainter, no chosen colour of the skin would tell from another.
  synchronization: painted({ [objectIdOf("body", SKIN)]: { opacity: 0.5 } }),
});

/** The whole body, with room above the head and below the feet for a phone's bars. */
export const standing = (round: number): Camera => seenFrom([0, 89, 0], 350, round, 2);

/** What shows once the skin is off. */
const UNDER_THE_SKIN = {
  "body-muscular_system": true,
  "body-skeletal_system": true,
  "body-sense_organs": true,
  "body-nose_cartilage": true,
  "body-thyroid_cartilage": true,
  "body-cricoid_cartilage": true,
  "body-trachea": true,
};

/**
 * The order here is the order of the chapters. `show` and `paint` are keyed by object ids, while a
 * label's `part` is the bare node id. A false entry in `show` makes an exception to a larger group
 * set to true, as for the nose cartilage within the respiratory system. Points are in centimetres
 * with x towards the body's left, so `near` for the right ureter has a negative x.
 */
const PLANS: readonly ChapterPlan[] = [
  {
    id: "chapter-skin",
    title: "The Living Surface",
    text: "The **skin** is the largest organ: about two square metres that keep water in, germs out and the temperature steady.\n\nOpen the layers to look beneath it, or go on to the next chapter.",
    camera: standing(14),
    show: { "body-integumentary_system": true, ...UNDER_THE_SKIN },
    more: { customData: { particleSystems: [], outside: ["body-integumentary_system", "body-sense_organs"] } },
  },
  {
    id: "chapter-muscles",
    title: "Muscular System",
    text: "More than **600 muscles** move the body. A muscle can only pull, so each has a partner that pulls the other way. Its fibres end in pale **tendons**, which hold on to bone.",
    camera: standing(-20),
    show: UNDER_THE_SKIN,
    labels: [
      {
        part: "left-pectoralis-major",
        title: "Pectoralis major",
        text: "Draws the arm forward and across the chest.",
        offset: [120, -60],
      },
      {
        part: "left-rectus-femoris",
        title: "Rectus femoris",
        text: "Straightens the knee and lifts the thigh.",
        offset: [120, 0],
      },
      {
        part: "right-biceps-brachii",
        title: "Biceps brachii",
        text: "Bends the elbow and turns the palm up.",
        offset: [-50, -20],
      },
    ],
  },
  {
    id: "chapter-skeleton",
    title: "Skeletal System",
    text: "**206 bones** carry the body, guard its soft organs and give the muscles something to pull on. Bone is alive: it is rebuilt all the time.",
    camera: standing(22),
    show: { "body-skeletal_system": true },
    labels: [
      { part: "frontal-bone", title: "Skull", offset: [110, -30] },
      { part: "sternum-body", title: "Sternum", offset: [-150, -40] },
      { part: "left-hip-bone", title: "Hip bone", offset: [130, -20] },
      { part: "left-femur", title: "Femur", text: "The longest and strongest bone.", offset: [120, 10] },
    ],
  },
  {
    id: "chapter-circulation",
    title: "Heart and Vessels",
    text: "The **heart** sends blood through **arteries** (red) to every cell and takes it back through **veins** (blue). A drop of blood is round the body in about a minute.",
    camera: standing(0),
    show: { "body-cardiovascular_system": true, "body-skeletal_system": true },
    paint: { "body-skeletal_system": { opacity: 0.16 } },
    labels: [
      { part: "right-ventricle", title: "Heart", offset: [130, -30] },
      {
        part: "ascending-aorta",
        title: "Aorta",
        text: "The body's main artery.",
        offset: [-70, -30],
      },
      { part: "left-femoral-artery", title: "Femoral artery", offset: [120, 10], near: [8.8, 86, 4.8] },
    ],
  },
  {
    id: "chapter-breathing",
    title: "Respiratory System",
    text: "Air runs through the **trachea** (windpipe) into two **lungs** of five lobes. When the **diaphragm** flattens, the chest grows and air streams in.",
    camera: seenFrom([0, 139, 0], 84, 18, 3),
    show: {
      "body-respiratory_system": true,
      "body-nose_cartilage": false,
      "body-ribcage": true,
      "body-spine": true,
    },
    paint: { "body-ribcage": { opacity: 0.22 }, "body-spine": { opacity: 0.22 } },
    labels: [
      { part: "trachea", title: "Trachea", offset: [-130, -30], near: [0, 149, 4] },
      { part: "left-upper-lobe", title: "Left lung", offset: [130, -40] },
      {
        part: "diaphragm",
        title: "Diaphragm",
        text: "The main muscle of breathing.",
        offset: [70, -40],
      },
    ],
  },
  {
    id: "chapter-digestion",
    title: "Digestive System",
    text: "Food spends about a day on its way through some **eight metres** of tube. The **stomach** breaks it up, the **small intestine** takes up what the body can use, the **large intestine** takes back the water.",
    camera: seenFrom([0, 113, 0], 98, 10, 3),
    show: { "body-digestive_system": true, "body-spine": true, "body-pelvis": true },
    paint: { "body-spine": { opacity: 0.3 }, "body-pelvis": { opacity: 0.3 } },
    labels: [
      { part: "right-lobe-of-liver", title: "Liver", offset: [-130, -40] },
      { part: "stomach", title: "Stomach", offset: [130, -50] },
      { part: "transverse-colon", title: "Large intestine", offset: [150, 10] },
      { part: "ileum", title: "Small intestine", offset: [-150, 40] },
    ],
  },
  {
    id: "chapter-urinary",
    title: "Kidneys and Glands",
    text: "Two **kidneys** clean all of the blood some forty times a day. What is left over runs through the **ureters** into the **urinary bladder**. The **adrenal glands** on top of the kidneys make the hormones of stress.",
    camera: seenFrom([0, 105, 0], 72, 8, 4),
    // The vessels run on beyond the view at both ends.
    show: Object.fromEntries(
      [
        ...[
          "urinary-system",
          "prostate",
          "penis",
          "spine",
          "pelvis",
          "heart",
          "great-vessels",
          "descending-aorta",
          "inferior-vena-cava",
        ],
        ...["adrenal-gland", "renal-artery", "renal-vein", "common-iliac-artery", "common-iliac-vein"]
          .concat("external-iliac-artery", "external-iliac-vein", "femoral-artery", "femoral-vein", "femur")
          .flatMap((id) => [`left-${id}`, `right-${id}`]),
      ].map((id) => [objectIdOf("body", id), true]),
    ),
    paint: { "body-skeletal_system": { opacity: 0.25 } },
    labels: [
      { part: "left-kidney", title: "Left kidney", offset: [70, 10] },
      { part: "right-ureter", title: "Ureter", offset: [-110, 0], near: [-3.7, 110, 0] },
      { part: "urinary-bladder", title: "Urinary bladder", offset: [140, 30] },
      { part: "left-adrenal-gland", title: "Adrenal gland", text: "Makes adrenaline.", offset: [70, -20] },
    ],
  },
  {
    id: "chapter-nerves",
    title: "Nervous System",
    text: "The **brain** and **spinal cord** send and receive signals along **nerves** at up to 100 metres a second.",
    camera: standing(-18),
    show: { "body-nervous_system": true, "body-skeletal_system": true },
    paint: { "body-skeletal_system": { opacity: 0.1 } },
    colors: NIGHT,
    labels: [
      { part: "right-frontal-lobe", title: "Brain", offset: [120, 0] },
      {
        part: "left-sciatic-nerve",
        title: "Sciatic nerve",
        text: "The thickest nerve of the body.",
        offset: [130, 10],
        near: [10, 76, -4],
      },
      { part: "right-brachial-plexus", title: "Brachial plexus", offset: [-110, -20] },
    ],
  },
  {
    id: "chapter-head",
    title: "Head and Neck",
    text: "Most muscles move bones. Those of the **face** move the skin itself: that is how we smile, frown and kiss. The **masseter** is for chewing.",
    camera: seenFrom([0, 157, 1], 82, 32, 2),
    show: { ...UNDER_THE_SKIN, "body-cardiovascular_system": true },
    labels: [
      { part: "left-frontalis", title: "Frontalis", text: "Lifts the eyebrows.", offset: [130, -60] },
      { part: "left-masseter", title: "Masseter", text: "Closes the jaw.", offset: [140, 30] },
      { part: "left-sternocleidomastoid", title: "Sternocleidomastoid", text: "Turns the head.", offset: [140, 60] },
    ],
    // The trunk fades out, as in a drawing.
    more: {
      transparencyMode: "alpha",
      clippingPlanes: {
        enabled: true,
        clips: { bottom: { enabled: true, progress: 0.775, fade: true, fadeDistance: 12 } },
        boundary: { xmin: -40, xmax: 40, ymin: 0, ymax: 182, zmin: -20, zmax: 20 },
      },
    },
  },
  {
    id: "chapter-together",
    title: "All Together",
    text: "Nothing in the body works alone. Touch any structure beneath the skin to learn its name, fade it or hide it.",
    camera: standing(28),
    show: { "body-root": true, "body-muscular_system": false },
    paint: { "body-integumentary_system": { opacity: 0.16 } },
    more: { pickThroughObjects: { "body-root": false, "body-integumentary_system": true } },
  },
];

/**
 * Makes a new tree at each call, so code that needs matching nodes should pass one result on, as
 * bodyStory does.
 */
const bodyTree = (): Group => group("root", "Human Body", "Corpus humanum", systems());

/** The choice of skin colours. */
export function skinVariants(body: Group): object {
  // Colours are set on the single parts of the skin, not on the system as a whole. Without a skin
  // system in the tree the list is empty, and each theme gets an empty map.
  const parts = body.children.filter(({ id }) => id === SKIN).flatMap(partsOf);
  // A title's place in this list is the variant number given to every skin part: Light is 0,
  // Medium 1, Dark 2 and Transparent 3. Moving a title changes the number it stands for, and
  // putting another one first also changes the default selection.
  const themes = ["Light Skin", "Medium Skin", "Dark Skin", "Transparent Skin"].map((title, i) => ({
    title,
    objectVariants: Object.fromEntries(parts.map(({ id }) => [objectIdOf("body", id), i])),
  }));
  return { skin: { title: "Integumentary System", defaultSelection: 0, themes } };
}

export function bodyStory(surfaces: Surfaces): Sample {
  // The owner is the same "body" that objectIdOf is given throughout this code; change one and the
  // others have to follow.
  const stage = { owner: "body", tree: bodyTree(), surfaces };
  // Each plan is copied with the layer list added, so PLANS itself stays unchanged. The plan's own
  // `more` is spread last: the final chapter keeps the layers and adds its pickThroughObjects, but
  // a plan that brought its own visibilityLayers would replace the default object whole, since a
  // spread doesn't merge nested keys.
  const document = story({
    id: BODY_STORY,
    title: "Human Body",
    tags: ["anatomy", "body", "tour"],
    owners: ["body"],
    lights: ["body/studio"],
    reflections: ["body/reflections"],
    root: sceneObject(stage.tree),
    chapters: PLANS.map((plan) =>
      chapter(
        { ...plan, more: { visibilityLayers: { initIndex: 0, layers: layers(stage.tree) }, ...plan.more } },
        stage,
      ),
    ),
    more: {
      variantSchemas: skinVariants(stage.tree),
      sourceInfo: {
        audit: { enabled: true },
        references: [
          {
            id: "reference-1",
            label: "Shapes and texts were made for this library; sizes follow average figures for an adult man.",
          },
        ],
      },
    },
  });
  // A closer view than the chapter's own. With a field of view of 40 degrees, the view at 116 cm
  // is 2 * 116 * tan(20°), about 84 cm high; centred on 141 cm it takes in roughly 99 to 183 cm,
  // the head and upper trunk. The chapter id repeats one from PLANS, so rename both together.
  const cover = { chapter: "chapter-together", camera: seenFrom([0, 141, 0], 116, 24, 3) };
  // The pictures get PLANS as written, without the layer lists that were added for the document.
  return { id: BODY_STORY, document, pictures: storyPictures(stage, PLANS, cover) };
}
