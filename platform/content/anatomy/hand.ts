/*
 * Models the bones of the left hand in a frame of their own and gathers them into one group. The
 * wrist bones come from a table of centres, sizes and turns; the long bones are strung between the
 * points of a joint table. Each shape is roughened first and then carried into the body. Vessels
 * and nerves of the fingers are laid out from the same joints and through the same placement, so a
 * change to either moves bones and vessels together.
 */
import { block, egg, melt, placed, placedPoint, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { add, scale, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, pair, solid } from "./parts.ts";
import type { Group, Part } from "./parts.ts";

/** The hand is described with the wrist at the origin, fingers down, palm to the front, thumb to the left. */
const WRIST: Point = [30.0, 92.4, -1.2];
/**
 * Degrees. The turn about x brings the fingers forward: a tip 18 below the wrist ends about 2.5
 * further to the front.
 */
const TURN: Point = [-8, 0, 11];
export const inHand = (shape: Shape): Shape => placed(shape, WRIST, TURN);
export const pointInHand = (point: Point): Point => placedPoint(point, WRIST, TURN);

/**
 * The index is shared with LATIN and JOINTS, so the order must agree. Index 0, the thumb, is
 * falsy, and `finger` relies on that.
 */
const FINGERS = ["thumb", "index", "middle", "ring", "little"] as const;
const LATIN = ["pollicis", "indicis", "digiti medii", "digiti anularis", "digiti minimi"];

/** Joints of each finger from the wrist to the tip. */
export const JOINTS: readonly (readonly Point[])[] = [
  [
    [2.5, -2.9, 0.8],
    [4.5, -6.4, 1.9],
    [5.5, -9.4, 2.3],
    [6.0, -11.7, 2.4],
  ],
  [
    [1.55, -3.1, 0.1],
    [2.35, -9.2, 0.2],
    [2.95, -13.1, 0.6],
    [3.15, -15.4, 1.1],
    [3.2, -17.1, 1.6],
  ],
  [
    [0.35, -3.1, 0.1],
    [0.5, -9.4, 0.3],
    [0.7, -13.8, 0.8],
    [0.75, -16.5, 1.4],
    [0.75, -18.3, 2.0],
  ],
  [
    [-0.65, -3.1, 0.0],
    [-1.2, -8.9, 0.2],
    [-1.55, -12.9, 0.7],
    [-1.7, -15.4, 1.3],
    [-1.75, -17.2, 1.9],
  ],
  [
    [-1.5, -3.0, 0.0],
    [-2.75, -8.1, 0.1],
    [-3.45, -11.2, 0.6],
    [-3.75, -13.0, 1.1],
    [-3.85, -14.6, 1.6],
  ],
];

/** A small long bone: knobs at both ends, thinner between them. */
export function longBone(from: Point, to: Point, base: number, head: number): Shape {
  const along = unit(subtract(to, from));
  // Knob centres lie three quarters of a radius inside the joints. A base of 0.62 is centred 0.47
  // in and so reaches about 0.15 past its joint.
  const start = add(from, scale(along, base * 0.75));
  const end = subtract(to, scale(along, head * 0.75));
  // `t` runs between the knob centres, not between the joints. With knobs of 0.62 and 0.72 the
  // shaft narrows to 0.41 and 0.49.
  const at = (t: number): Point => add(start, scale(subtract(end, start), t));
  return rods([
    [...start, base],
    [...at(0.28), base * 0.66],
    [...at(0.7), head * 0.68],
    [...end, head],
  ]);
}

/**
 * Id, name, Latin name, centre, half sizes, and a turn about z in degrees.
 */
const CARPALS: readonly (readonly [string, string, string, Point, Point, number])[] = [
  ["scaphoid", "Scaphoid", "Os scaphoideum", [1.35, -0.95, 0.1], [0.75, 0.62, 0.6], 30],
  ["lunate", "Lunate", "Os lunatum", [0.05, -0.75, 0.05], [0.6, 0.62, 0.7], 0],
  ["triquetrum", "Triquetral bone", "Os triquetrum", [-1.15, -1.0, -0.05], [0.62, 0.58, 0.55], -20],
  ["pisiform", "Pisiform", "Os pisiforme", [-1.35, -1.25, 0.8], [0.42, 0.5, 0.38], 0],
  ["trapezium", "Trapezium", "Os trapezium", [2.1, -2.15, 0.5], [0.62, 0.58, 0.6], 20],
  ["trapezoid", "Trapezoid", "Os trapezoideum", [1.2, -2.25, 0.1], [0.42, 0.55, 0.6], 0],
  ["capitate", "Capitate", "Os capitatum", [0.2, -2.1, 0.05], [0.52, 0.85, 0.65], 0],
  ["hamate", "Hamate", "Os hamatum", [-0.95, -2.2, 0.1], [0.6, 0.68, 0.62], -12],
];

/**
 * Wrist bones and phalanges use the default step; the larger metacarpals pass 0.15.
 */
const small = (shape: () => Shape, step = 0.13): (() => ReturnType<ReturnType<typeof solid>>) =>
  solid(() => inHand(rough(shape(), 0.02, 0.4)), step);

/**
 * Builds the metacarpal from the first two joints, then adds the phalanges. The word "finger" is
 * left out of the thumb's names, and the little finger gets a slimmer metacarpal head.
 */
function finger(f: number): Part[] {
  const joints = JOINTS[f];
  const name = FINGERS[f];
  const parts = pair(
    `metacarpal-${f + 1}`,
    `Metacarpal of the ${name}${f ? " finger" : ""}`,
    `Os metacarpale ${["primum", "secundum", "tertium", "quartum", "quintum"][f]}`,
    "n",
    "bone",
    small(() => longBone(joints[0], joints[1], f ? 0.62 : 0.68, f === 4 ? 0.62 : 0.72), 0.15),
  );
  const titles = f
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
    // The thumb has no middle phalanx, so its index is doubled: 0 stays 0 and 1 becomes 2, the
    // distal size. That gives 1.15 * 0.42 = 0.48, and the little finger's proximal phalanx gets
    // 0.82 * 0.62 = 0.51.
    const size = (f === 4 ? 0.82 : f ? 1 : 1.15) * [0.62, 0.52, 0.42][i + (f ? 0 : i)];
    // The last point is the fingertip and not a joint, so the distal phalanx gets a narrow waist
    // and a small tuft at 0.88 of the way instead of a knob.
    const last = i === titles.length - 1;
    const from = joints[i + 1];
    const to = joints[i + 2];
    parts.push(
      ...pair(
        `${name}-${id}-phalanx`,
        `${title} phalanx of the ${name}${f ? " finger" : ""}`,
        `Phalanx ${latin} ${LATIN[f]}`,
        "f",
        "bone",
        small(() =>
          last
            ? melt(
                0.1,
                rods([
                  [...add(from, scale(subtract(to, from), 0.2)), size],
                  [...add(from, scale(subtract(to, from), 0.6)), size * 0.55],
                  [...add(from, scale(subtract(to, from), 0.88)), size * 0.66],
                ]),
              )
            : longBone(from, to, size, size * 0.86),
        ),
      ),
    );
  });
  return parts;
}

/**
 * Each wrist bone melts a block and an egg of the same centre, size and turn. Its corner radius is
 * 0.72 of the smallest half size, 0.43 for the scaphoid, so it stays below that half size.
 */
export function handBones(): Group {
  return group(
    "hand-bones",
    "Hand bones",
    "Ossa manus",
    group(
      "carpals",
      "Carpal bones",
      "Ossa carpi",
      CARPALS.flatMap(([id, name, latin, at, size, angle]) =>
        pair(
          id,
          name,
          latin,
          "n",
          "bone",
          small(() =>
            melt(0.3, block(at, size, Math.min(...size) * 0.72, [0, 0, angle]), egg(at, size, [0, 0, angle])),
          ),
        ),
      ),
    ),
    ...FINGERS.map((name, f) =>
      group(
        `${name}-bones`,
        `${name[0].toUpperCase()}${name.slice(1)}${f ? " finger" : ""} bones`,
        `Ossa ${LATIN[f]}`,
        finger(f),
      ),
    ),
  );
}

/** A vessel or nerve along the palm's side of a finger, from the knuckle on; `side` is 1 towards the thumb, −1 away. */
export function alongFinger(finger: number, side: number, radius: number): number[][] {
  // Without the metacarpal's wrist end, the line starts at the knuckle: three points for the
  // thumb, four for the others.
  const joints = JOINTS[finger].slice(1);
  return joints.map(([x, y, z], i) => {
    // Falls from 1 to 0.625 over four points and to 0.67 over the thumb's three. It scales the
    // radius and the distance from the bone alike.
    const thinning = 1 - (0.5 * i) / joints.length;
    // The offset is added before the move into the body, so that sideways and palmwards follow the
    // hand's own axes.
    return [...pointInHand([x + 0.3 * side * thinning, y, z + 0.45 * thinning]), radius * thinning];
  });
}
