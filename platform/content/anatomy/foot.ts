/*
 * Models the bones of the left foot in a frame of their own and gathers them into one group of
 * parts. The ankle bones are built from blended solids and cut against one another, while
 * metatarsals and phalanges are strung between the points of one joint table, so bones that meet
 * share a point. Every bone is roughened in the foot's frame and then carried into the body.
 * Shapes and single points go through the same shift and turn, so whatever has to meet these bones
 * must pass through them too.
 */
import {
  blades,
  block,
  carve,
  drum,
  egg,
  grown,
  melt,
  placed,
  placedPoint,
  rods,
  rough,
  within,
} from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { length, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, pair, solid } from "./parts.ts";
import type { Group, Part } from "./parts.ts";

/** The foot is described with the ankle above the origin, toes to the front, little toe to the left. */
const ANKLE: Point = [10.6, 0, -2.6];
/**
 * Degrees. The turn about y swings the toes outwards: a point 18 in front of the origin ends about
 * 2.8 further to the left.
 */
const TURN: Point = [0, 9, 0];
export const inFoot = (shape: Shape): Shape => placed(shape, ANKLE, TURN);
export const pointInFoot = (point: Point): Point => placedPoint(point, ANKLE, TURN);

/**
 * The index in this list also picks the entry in LATIN and TOE_JOINTS, so the three must keep the
 * same order. Index 0, the great toe, is the special case in `toe`.
 */
const TOES = ["great", "second", "third", "fourth", "little"] as const;
const LATIN = ["hallucis", "digiti secundi pedis", "digiti tertii pedis", "digiti quarti pedis", "digiti minimi pedis"];

/**
 * Bone n of a toe runs from point n to point n + 1, beginning with the metatarsal. The great toe
 * has four points for three bones, the others five points for four.
 */
export const TOE_JOINTS: readonly (readonly Point[])[] = [
  [
    [-1.7, 3.3, 7.5],
    [-2.55, 1.7, 13.6],
    [-2.5, 1.35, 16.9],
    [-2.3, 1.1, 19.3],
  ],
  [
    [-0.55, 3.9, 7.3],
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
const pulley = (): Shape => placed(drum([0, 0, 0], [2.05, 1.5, 2.05], 0.45, 0.07), PULLEY, [0, 0, 90]);
/**
 * One point, the pulley's middle in the body's frame; it carries no direction.
 */
export const ANKLE_AXIS = pointInFoot(PULLEY);
export const talarPulley = (): Shape => inFoot(pulley());

/** The shape cut free from its neighbours, so that the joint between them is narrow and even. */
const beside = (shape: Shape, ...neighbours: Shape[]): Shape =>
  carve(shape, 0.1, ...neighbours.map((neighbour) => grown(neighbour, 0.07)));

/**
 * `within` keeps what has a negative distance, so 5 - y leaves the part of the roller above y = 5.
 * The block and the eggs make the body and head below and in front of it.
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
 * Cuts go one way: this bone yields to the talus, and the talus to none. If the talus were also
 * cut by this one, the two functions would call each other without end.
 */
const calcaneus = (): Shape =>
  beside(
    melt(
      0.7,
      blades(
        [
          [0.3, 3, -4.8, 1.3, 1.75],
          [0.35, 3.25, -3.2, 1.1, 1.65],
          [0.5, 3.5, -1.2, 1.1, 1.45],
          [0.9, 3.4, 0.8, 1.2, 1.3],
          [1.6, 3.1, 2.5, 1.1, 1.2],
        ],
        [1, 0, 0],
      ),
      egg([0.2, 2.2, -4.7], [1.4, 1.2, 1.05]),
      egg([-0.9, 3.85, 0.9], [1.25, 0.6, 1.15], [0, 0, -12]),
    ),
    talus(),
  );
/**
 * Uncut, the block reaches back to about z = 3.8 and the talus forward to about 4.45, so the cut
 * hollows a socket that fits the talus.
 */
const navicular = (): Shape => beside(block([-1.15, 4.55, 4.55], [1.75, 1.15, 0.75], 0.65, [0, -12, 16]), talus());
const cuboid = (): Shape => beside(block([2.05, 2.9, 4.6], [1.2, 1.15, 1.7], 0.8, [8, 10, -12]), calcaneus());

/**
 * Id, English name, Latin name and builder. The Latin name is more than a label: `footBones` tests
 * how it begins.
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
    () => beside(block([-1.95, 3.8, 6.3], [0.78, 1.25, 1.25], 0.55, [6, 0, -14]), navicular()),
  ],
  [
    "intermediate-cuneiform",
    "Intermediate cuneiform",
    "Os cuneiforme intermedium",
    () => beside(block([-0.6, 4.4, 6.2], [0.6, 0.9, 1], 0.42, [8, 0, 0]), navicular()),
  ],
  [
    "lateral-cuneiform",
    "Lateral cuneiform",
    "Os cuneiforme laterale",
    () => beside(block([0.55, 4.1, 6], [0.58, 0.95, 1.1], 0.42, [8, 0, 10]), navicular(), cuboid()),
  ],
];

/** A long bone from joint to joint: a block, a slender shaft and a round head, each by half its width and height. */
function longBone(from: Point, to: Point, base: readonly number[], shaft: number, head: readonly number[]): Shape {
  // The bone is drawn along +z from the origin, so only its length matters until the last step.
  const way = subtract(to, from);
  const [reach, [x, y, z]] = [length(way), unit(way)];
  // Half lengths of block and head. For the second metatarsal they are 0.45 and 0.53. Both are set
  // 0.04 in from their joint, which leaves about 0.08 between two bones that meet.
  const [foot, end] = [base[1] * 0.6, head[1] * 0.85];
  const bone = melt(
    shaft * 2,
    block([0, 0, foot + 0.04], [base[0], base[1], foot], Math.min(...base) * 0.7),
    rods([
      [0, 0, foot, shaft * 1.15],
      [0, 0.04, reach * 0.5, shaft],
      [0, 0, reach - end, shaft * 1.1],
    ]),
    egg([0, 0, reach - end - 0.04], [head[0], head[1], end]),
  );
  const degrees = (angle: number): number => (angle * 180) / Math.PI;
  // Tilt about x first, then heading about y; with no roll the base stays level from side to side.
  // The second metatarsal drops 2.2 over a length of 7.34, which gives about 17.4 and -0.8
  // degrees.
  return placed(bone, from, [degrees(-Math.asin(y)), degrees(Math.atan2(x, z)), 0]);
}

const small = (shape: () => Shape, step: number): ReturnType<typeof solid> =>
  solid(() => inFoot(rough(shape(), 0.025, 0.5)), step);

/**
 * `t` counts from 0, ids from 1. Zero is falsy, and that is how the great toe gets its thicker
 * bones.
 */
function toe(t: number): Part[] {
  const joints = TOE_JOINTS[t];
  const parts = pair(
    `metatarsal-${t + 1}`,
    `Metatarsal of the ${TOES[t]} toe`,
    `Os metatarsale ${["primum", "secundum", "tertium", "quartum", "quintum"][t]}`,
    "n",
    "bone",
    small(
      () =>
        t
          ? longBone(joints[0], joints[1], [0.52, 0.75], 0.38, [0.55, 0.62])
          : longBone(joints[0], joints[1], [0.75, 1.1], 0.62, [0.95, 0.85]),
      0.17,
    ),
  );
  // The great toe has no middle phalanx. The number of titles must stay two below the number of
  // joints, or the last bone would lack its end.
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
    const from = joints[i + 1];
    const to = joints[i + 2];
    // Indexed by position, not by title: the great toe's distal phalanx is its second bone and
    // takes 0.8.
    const size = t ? [0.52, 0.46, 0.4][i] : [0.9, 0.8][i];
    parts.push(
      ...pair(
        `${TOES[t]}-toe-${id}-phalanx`,
        `${title} phalanx of the ${TOES[t]} toe`,
        `Phalanx ${latin} ${LATIN[t]}`,
        "f",
        "bone",
        small(() => longBone(from, to, [size, size * 0.85], size * 0.6, [size * 0.9, size * 0.65]), 0.13),
      ),
    );
  });
  return parts;
}

/**
 * The pattern gives talus and calcaneus "m" and the other tarsals "n". A toe's group holds its
 * metatarsal as well as its phalanges.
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
