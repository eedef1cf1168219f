import { block, carve, egg, melt, placed, placedPoint, rods, rough, within } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import type { Point } from "../../shapes/vectors.ts";
import { metacarpal, phalanx } from "./digits.ts";
import { group, pair, solid } from "../parts.ts";
import type { Group, Part } from "../parts.ts";

/** The hand is described with the wrist at the origin, fingers down, palm to the front, thumb to the left. */
const WRIST: Point = [30.0, 92.4, -1.2];
const TURN: Point = [-8, 0, 11];
export const inHand = (shape: Shape): Shape => placed(shape, WRIST, TURN);
export const pointInHand = (point: Point): Point => placedPoint(point, WRIST, TURN);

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
    [-0.62, -3, 0],
    [-1.2, -8.9, 0.2],
    [-1.55, -12.9, 0.7],
    [-1.7, -15.4, 1.3],
    [-1.75, -17.2, 1.9],
  ],
  [
    [-1.5, -2.85, 0],
    [-2.75, -8.1, 0.1],
    [-3.45, -11.2, 0.6],
    [-3.75, -13.0, 1.1],
    [-3.85, -14.6, 1.6],
  ],
];

/** Half widths of each metacarpal's base and head. */
const METACARPALS: readonly (readonly [base: number, head: number])[] = [
  [0.74, 0.74],
  [0.66, 0.76],
  [0.52, 0.76],
  [0.43, 0.68],
  [0.46, 0.64],
];

/** Each carpal bone's core, as a rod from the forearm's end: [x, y, z, radius]. */
const CARPALS: readonly (readonly [id: string, name: string, latin: string, ...core: (readonly number[])[]])[] = [
  ["scaphoid", "Scaphoid", "Os scaphoideum", [0.95, -0.62, 0, 0.42], [1.72, -1.32, 0.15, 0.34]],
  ["lunate", "Lunate", "Os lunatum", [-0.2, -0.55, 0, 0.4], [0.15, -0.5, 0, 0.38]],
  ["triquetrum", "Triquetral bone", "Os triquetrum", [-1.0, -0.85, -0.05, 0.35], [-1.35, -1.25, -0.05, 0.3]],
  ["trapezium", "Trapezium", "Os trapezium", [2.05, -2.0, 0.25, 0.45], [2.25, -2.4, 0.3, 0.45]],
  ["trapezoid", "Trapezoid", "Os trapezoideum", [1.25, -2.15, 0, 0.22], [1.3, -2.7, 0, 0.34]],
  ["capitate", "Capitate", "Os capitatum", [0.3, -1.45, 0, 0.46], [0.35, -2.7, 0, 0.46]],
  ["hamate", "Hamate", "Os hamatum", [-0.5, -1.6, 0, 0.2], [-0.95, -2.55, 0, 0.6]],
];

/** The wrist as one piece: rounded towards the forearm, hollow towards the palm. */
const wrist = (): Shape =>
  carve(
    melt(
      0.5,
      egg([0.15, -1.25, 0], [1.95, 1.12, 0.72]),
      block([0.55, -2.15, 0], [1.85, 0.8, 0.68], 0.3, [0, -8, 2]),
      egg([2.15, -2.2, 0.5], [0.72, 0.74, 0.6]),
      egg([-1.2, -2.3, 0], [0.62, 0.62, 0.62]),
    ),
    0.3,
    rods([
      [0.2, -0.2, 1.35, 0.85],
      [0.3, -3.2, 1.4, 0.95],
    ]),
  );

/** The part of the wrist that lies nearest to one bone's core, with the joints left free. */
function carpal(index: number): Shape {
  const cores = CARPALS.map(([, , , ...core]) => rods(core));
  const [own] = cores.splice(index, 1);
  const others = melt(0, ...cores);
  // The joints run through the wrist from the back to the palm.
  const bone = within(wrist(), (x, y, z) => (own.at(x, y, z * 0.5) - others.at(x, y, z * 0.5)) / 2 + 0.045, 0.28);
  const [id] = CARPALS[index];
  if (id === "hamate") return melt(0.25, bone, egg([-1, -2.35, 0.85], [0.25, 0.42, 0.5]));
  if (id === "scaphoid") return melt(0.25, bone, egg([1.68, -1.5, 0.7], [0.3, 0.32, 0.3]));
  return bone;
}

const small = (shape: () => Shape, step = 0.13): (() => ReturnType<ReturnType<typeof solid>>) =>
  solid(() => inHand(rough(shape(), 0.02, 0.4)), step);

/** The thumb faces the other fingers. */
const palmOf = (f: number): Point => (f ? [0, 0.12, 1] : [-0.75, 0, 0.66]);

const metacarpalOf = (f: number): Shape => metacarpal(JOINTS[f][0], JOINTS[f][1], palmOf(f), ...METACARPALS[f]);

export const metacarpals = (): Shape => inHand(melt(0, ...FINGERS.map((_, f) => metacarpalOf(f))));

function finger(f: number): Part[] {
  const joints = JOINTS[f];
  const name = FINGERS[f];
  const palm = palmOf(f);
  const parts = pair(
    `metacarpal-${f + 1}`,
    `Metacarpal of the ${name}${f ? " finger" : ""}`,
    `Os metacarpale ${["primum", "secundum", "tertium", "quartum", "quintum"][f]}`,
    "n",
    "bone",
    small(() => metacarpalOf(f), 0.15),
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
    const wide = (f ? [0.72, 0.62, 0.5][i] : [0.78, 0.66][i]) * (f === 4 ? 0.84 : 1);
    const place = i === titles.length - 1 ? "last" : i ? "middle" : "first";
    parts.push(
      ...pair(
        `${name}-${id}-phalanx`,
        `${title} phalanx of the ${name}${f ? " finger" : ""}`,
        `Phalanx ${latin} ${LATIN[f]}`,
        "f",
        "bone",
        small(() => phalanx(joints[i + 1], joints[i + 2], palm, wide, place)),
      ),
    );
  });
  return parts;
}

export function handBones(): Group {
  return group(
    "hand-bones",
    "Hand bones",
    "Ossa manus",
    group(
      "carpals",
      "Carpal bones",
      "Ossa carpi",
      CARPALS.flatMap(([id, name, latin], i) =>
        pair(
          id,
          name,
          latin,
          "n",
          "bone",
          small(() => carpal(i)),
        ),
      ),
      pair(
        "pisiform",
        "Pisiform",
        "Os pisiforme",
        "n",
        "bone",
        small(() => egg([-1.4, -1.2, 0.85], [0.44, 0.52, 0.42])),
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
  const joints = JOINTS[finger].slice(1);
  return joints.map(([x, y, z], i) => {
    const thinning = 1 - (0.5 * i) / joints.length;
    return [...pointInHand([x + 0.3 * side * thinning, y, z + 0.45 * thinning]), radius * thinning];
  });
}
