/*
 * Models the bones of the foot and groups them into the tarsals and five toes. Shapes are made in
 * the foot's own frame, and small roughens them and moves them into the body. The talus stands on
 * its own, while the calcaneus and the navicular are cut to fit it. The navicular, the cuboid and
 * the cuneiforms are slices of one arched piece, parted by shared surfaces. The toes follow
 * TOE_JOINTS, whose index t, 0 for the great toe, also picks their names.
 */
import {
  blades,
  block,
  carve,
  curvedPlate,
  drum,
  egg,
  grown,
  melt,
  placed,
  placedPoint,
  rods,
  rough,
  within,
} from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import type { Point } from "../../shapes/vectors.ts";
import { metacarpal, phalanx } from "./digits.ts";
import { group, pair, solid } from "../parts.ts";
import type { Group, Part } from "../parts.ts";

/** The foot is described with the ankle above the origin, toes to the front, little toe to the left. */
const ANKLE: Point = [10.6, 0, -2.6];
/**
 * Nine degrees about the upright axis turn the toes outwards: a point 10 in front of the ankle
 * ends up about 1.56 further out.
 */
const TURN: Point = [0, 9, 0];
export const inFoot = (shape: Shape): Shape => placed(shape, ANKLE, TURN);
/**
 * This must use the same place and turn as inFoot, or points would no longer lie on the shapes
 * they belong to.
 */
export const pointInFoot = (point: Point): Point => placedPoint(point, ANKLE, TURN);

const TOES = ["great", "second", "third", "fourth", "little"] as const;
/**
 * These are genitives, to follow "Phalanx distalis" or "Ossa", in the same order as TOES.
 */
const LATIN = ["hallucis", "digiti secundi pedis", "digiti tertii pedis", "digiti quarti pedis", "digiti minimi pedis"];

/**
 * Each row runs from the base of the metatarsal to the tip of the toe. The great toe has four
 * points for two phalanges, the others five for three. The row's length must suit the titles in
 * toe, which reads up to two places past the phalanx's index.
 */
export const TOE_JOINTS: readonly (readonly Point[])[] = [
  [
    [-1.7, 3.3, 7.5],
    [-2.55, 1.7, 13.6],
    [-2.5, 1.35, 16.9],
    [-2.3, 1.1, 19.3],
  ],
  [
    [-0.55, 3.9, 7.0],
    [-0.65, 1.7, 14.3],
    [-0.45, 1.6, 17.0],
    [-0.4, 1.15, 18.4],
    [-0.35, 0.8, 19.5],
  ],
  [
    [0.5, 3.7, 7.0],
    [0.85, 1.5, 13.7],
    [1.15, 1.5, 16.2],
    [1.2, 1.1, 17.5],
    [1.25, 0.75, 18.5],
  ],
  [
    [1.65, 3.1, 6.6],
    [2.25, 1.3, 12.8],
    [2.6, 1.35, 15.1],
    [2.7, 1.0, 16.2],
    [2.75, 0.7, 17.2],
  ],
  [
    [2.6, 2.3, 5.9],
    [3.55, 1.1, 11.5],
    [3.95, 1.2, 13.5],
    [4.05, 0.9, 14.5],
    [4.1, 0.7, 15.4],
  ],
];

/** The roller on the talus that turns between the malleoli, and its middle. */
const PULLEY: Point = [-0.1, 5.3, 0.1];
/**
 * The drum is made upright and then laid on its side, so that its axis runs across the foot.
 */
const pulley = (): Shape => placed(drum([0, 0, 0], [2.05, 1.5, 2.05], 0.45, 0.07), PULLEY, [0, 0, 90]);
/**
 * In the body's coordinates this is about [10.52, 5.3, -2.49].
 */
export const ANKLE_AXIS = pointInFoot(PULLEY);
export const talarPulley = (): Shape => inFoot(pulley());

/** The shape cut free from its neighbours, so that the joint between them is narrow and even. */
const beside = (shape: Shape, ...neighbours: Shape[]): Shape =>
  carve(shape, 0.25, ...neighbours.map((neighbour) => grown(neighbour, 0.07)));

/**
 * Only the roller above height 5 is kept. Its middle lies at 5.3 and its radius is 2.05, so
 * without the cut it would reach down to 3.25, into the calcaneus. The block and the rods join it
 * to the head in front.
 */
const talus = (): Shape =>
  melt(
    0.6,
    within(pulley(), (_x, y) => 5 - y, 0.3),
    block([-0.1, 5, -0.1], [1.35, 0.7, 1.75], 0.5),
    rods([
      [-0.4, 5.3, 1.3, 1],
      [-0.8, 5, 2.8, 1],
    ]),
    egg([-1, 4.85, 3.3], [1.45, 1.1, 1.15], [0, -15, 20]),
    egg([-0.3, 4.9, -2], [0.8, 0.5, 0.6]),
  );
/**
 * The front is cut level at 3.07. The cuboid begins at 3.15 plus the 0.02 that midfootBone takes
 * off, so a joint of 0.1 stays open between them before roughening. The talus is cut away last, to
 * shape the upper face.
 */
const calcaneus = (): Shape =>
  beside(
    within(
      melt(
        0.7,
        blades(
          [
            [0.3, 2.95, -4.8, 1.35, 1.95],
            [0.35, 3.2, -3.2, 1.15, 1.8],
            [0.5, 3.5, -1.2, 1.15, 1.55],
            [0.9, 3.4, 0.8, 1.2, 1.3],
            [1.5, 3.2, 2.9, 1.3, 1.3],
          ],
          [1, 0, 0],
        ),
        egg([0.2, 2.2, -4.7], [1.4, 1.2, 1.05]),
        egg([-0.9, 3.85, 0.9], [1.25, 0.6, 1.15], [0, 0, -12]),
      ),
      (_x, _y, z) => z - 3.07,
      0.3,
    ),
    talus(),
  );

/** The bones between talus, calcaneus and metatarsals as one piece, arched across the foot. */
const midfoot = (): Shape =>
  melt(
    0.5,
    curvedPlate(
      [
        [
          [-2.3, 4.2, 3.6],
          [-1, 4.75, 3.8],
          [0.5, 4.3, 3.4],
          [1.7, 3.4, 3],
          [2.3, 3, 2.8],
        ],
        [
          [-1.9, 4, 5.4],
          [-0.9, 4.55, 5.4],
          [0.5, 4.15, 5],
          [1.8, 3.25, 4.6],
          [2.4, 2.8, 4.4],
        ],
        [
          [-1.7, 3.6, 7.8],
          [-0.6, 4.3, 7.6],
          [0.6, 3.95, 7.3],
          [1.8, 3.1, 6.8],
          [2.5, 2.6, 6.4],
        ],
      ],
      0.75,
      3,
      6,
    ),
    // Towards the sole all reach further down than the plate; the medial cuneiform and the cuboid most.
    rods([
      [-1.9, 3.3, 5.6, 0.75],
      [-1.75, 3, 7.8, 0.85],
    ]),
    rods([
      [-0.55, 3.7, 5, 0.75],
      [-0.55, 3.6, 7, 0.75],
    ]),
    rods([
      [0.5, 3.3, 4.8, 0.8],
      [0.5, 3.2, 7, 0.75],
    ]),
    rods([
      [1.65, 2.8, 3, 1.05],
      [1.9, 2.55, 6.4, 0.95],
    ]),
    egg([-2.35, 3.6, 4.5], [0.85, 0.85, 0.75]),
  );

/** A bone of the midfoot between its joints, each with a rounded rim. */
const midfootBone = (...joints: Distance[]): Shape =>
  joints.reduce((bone, joint) => within(bone, (x, y, z) => joint(x, y, z) + 0.02, 0.62), rough(midfoot(), 0.07, 0.9));
/** Planes along the foot that run together towards the sole, so that the bones between them are wedges. */
const wedge = (x: number, y: number): number => x - (x + 0.3) * 0.2 * (y - 4.2);
/**
 * Negative, and so kept, on the great toe's side of the plane. At height 4.2 the plane for 1.08
 * lies at x = 1.08, but at height 3.2 it lies at 0.85, as 1.2 * 0.85 + 0.06 = 1.08.
 */
const leftOf =
  (side: number): Distance =>
  (x, y) =>
    wedge(x, y) - side;
/**
 * The opposite of leftOf. Two bones that share a side, as the cuneiforms do at -1.1 and at 0, are
 * each drawn back by 0.02, which opens a joint of about 0.04.
 */
const rightOf =
  (side: number): Distance =>
  (x, y) =>
    side - wedge(x, y);
/**
 * The intermediate cuneiform ends at 6.95, behind its neighbours at 7.4 and 7.05, so the base of
 * the second metatarsal sits in a recess between them.
 */
const behind =
  (front: number): Distance =>
  (_x, _y, z) =>
    z - front;
/** Where the cuneiforms lie on the navicular, whose front bulges. */
const cuneiforms: Distance = (x, _y, z) => 5.35 - 0.07 * (x + 0.9) ** 2 - z;

/**
 * It takes the cuneiforms' surface with the sign turned round, so both sides of that joint follow
 * the same curve: z is 5.35 at x = -0.9 and 5.07 at x = 1.1. The talus then hollows the back,
 * since its head reaches past the plane at 3.65.
 */
const navicular = (): Shape =>
  beside(
    midfootBone(
      leftOf(1.25),
      (x, y, z) => -cuneiforms(x, y, z),
      (_x, _y, z) => 3.65 - z,
    ),
    talus(),
  );
/**
 * The front slants back towards the little toe, from z = 6.38 at x = 1.65 to 5.93 at x = 2.65, to
 * meet the bases of the fourth and fifth metatarsals.
 */
const cuboid = (): Shape =>
  carve(
    midfootBone(
      rightOf(1.04),
      (_x, _y, z) => 3.15 - z,
      (x, _y, z) => z - 6.38 + 0.45 * (x - 1.65),
      (x, y) => 0.95 * (x - 2.75) + 0.3 * (3.2 - y),
    ),
    0.4,
    // The groove of fibularis longus.
    rods([
      [3.4, 2.5, 4.4, 0.4],
      [2.4, 1.68, 5.1, 0.42],
      [0.8, 1.6, 5.9, 0.42],
    ]),
  );

/**
 * Each row holds id, English name, Latin name and shape. The medial cuneiform has just one side
 * plane, because no bone lies beyond it.
 */
const TARSALS: readonly (readonly [string, string, string, () => Shape])[] = [
  ["talus", "Talus", "Talus", talus],
  ["calcaneus", "Calcaneus", "Calcaneus", calcaneus],
  ["navicular", "Navicular", "Os naviculare", navicular],
  ["cuboid", "Cuboid", "Os cuboideum", cuboid],
  [
    "medial-cuneiform",
    "Medial cuneiform",
    "Os cuneiforme mediale",
    () => midfootBone(leftOf(-1.1), cuneiforms, behind(7.4)),
  ],
  [
    "intermediate-cuneiform",
    "Intermediate cuneiform",
    "Os cuneiforme intermedium",
    () => midfootBone(rightOf(-1.1), leftOf(0), cuneiforms, behind(6.95)),
  ],
  [
    "lateral-cuneiform",
    "Lateral cuneiform",
    "Os cuneiforme laterale",
    () => midfootBone(rightOf(0), leftOf(1.08), cuneiforms, behind(7.05)),
  ],
];

/** Where the sole looks. */
const SOLE: Point = [0, -1, 0];

/**
 * Roughens the shape in the foot's frame, then moves it into the body. A smaller step is passed
 * for smaller bones: 0.19 for tarsals, 0.17 for metatarsals and 0.13 for phalanges.
 */
const small = (shape: () => Shape, step: number): ReturnType<typeof solid> =>
  solid(() => inFoot(rough(shape(), 0.025, 0.5)), step);

function metatarsal(t: number): Shape {
  const [base, end] = TOE_JOINTS[t];
  // The great toe's metatarsal is the stoutest and the only one whose head is wider than its base.
  if (t === 0) return metacarpal(base, end, SOLE, 0.85, 0.95);
  const bone = metacarpal(base, end, SOLE, 0.6, 0.6);
  // The last one has a point outside, where fibularis brevis pulls.
  return t === 4 ? melt(0.7, bone, egg([2.95, 2.1, 5.75], [0.55, 0.6, 0.95], [0, -25, 0])) : bone;
}

function toe(t: number): Part[] {
  const joints = TOE_JOINTS[t];
  // The phalanges are pushed into the array that pair returns, so the metatarsal stays first.
  const parts = pair(
    `metatarsal-${t + 1}`,
    `Metatarsal of the ${TOES[t]} toe`,
    `Os metatarsale ${["primum", "secundum", "tertium", "quartum", "quintum"][t]}`,
    "n",
    "bone",
    small(() => metatarsal(t), 0.17),
  );
  const titles = t
    ? [
        ["proximal", "Proximal", "proximalis"],
        ["middle", "Middle", "media"],
        ["distal", "Distal", "distalis"],
      ]
    : [
        ["proximal", "Proximal", "proximalis"],
        ["distal", "Distal", "distalis"],
      ];
  titles.forEach(([id, title, latin], i) => {
    // Half the width of the base, from the knuckle outwards. The great toe has two entries, to
    // match its two titles.
    const wide = t ? [0.62, 0.52, 0.46][i] : [1, 0.95][i];
    // With two titles the great toe goes straight from "first" to "last" and has no "middle".
    const place = i === 0 ? "first" : i === titles.length - 1 ? "last" : "middle";
    // Joints 0 and 1 belong to the metatarsal, so phalanx i runs from joint i + 1 to i + 2. The
    // great toe's distal one, i = 1, lies between joints 2 and 3.
    parts.push(
      ...pair(
        `${TOES[t]}-toe-${id}-phalanx`,
        `${title} phalanx of the ${TOES[t]} toe`,
        `Phalanx ${latin} ${LATIN[t]}`,
        "f",
        "bone",
        small(() => phalanx(joints[i + 1], joints[i + 2], SOLE, wide, place), 0.13),
      ),
    );
  });
  return parts;
}

/**
 * The gender follows the Latin noun: Talus and Calcaneus are masculine, while the names that begin
 * with "Os" are neuter. A new tarsal with another kind of name needs the pattern changed.
 */
export function footBones(): Group {
  return group(
    "foot-bones",
    "Foot bones",
    "Ossa pedis",
    group(
      "tarsals",
      "Tarsal bones",
      "Ossa tarsi",
      TARSALS.flatMap(([id, name, latin, shape]) =>
        pair(id, name, latin, /^(Talus|Calc)/.test(latin) ? "m" : "n", "bone", small(shape, 0.19)),
      ),
    ),
    ...TOES.map((name, t) =>
      group(`${name}-toe-bones`, `${name[0].toUpperCase()}${name.slice(1)} toe bones`, `Ossa ${LATIN[t]}`, toe(t)),
    ),
  );
}
