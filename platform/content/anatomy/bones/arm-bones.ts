import {
  ball,
  blades,
  block,
  carve,
  curvedPlate,
  drum,
  egg,
  grown,
  melt,
  placed,
  rods,
  rough,
  stack,
  within,
} from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { surface } from "../../shapes/surface.ts";
import type { Point } from "../../shapes/vectors.ts";
import { pair, solid } from "../parts.ts";
import type { Part } from "../parts.ts";

const HUMERAL_HEAD: Point = [18.1, 146.4, -3.9];

function scapula(): Shape {
  const border: readonly Point[] = [
    [7.4, 149.6, -7.5],
    [6.9, 145.9, -9.8],
    [7.4, 140.4, -11.0],
    [9.2, 134.4, -10.5],
  ];
  const middle: readonly Point[] = [
    [10.8, 148.4, -7.0],
    [10.6, 145.9, -8.5],
    [10.4, 141.0, -9.6],
    [10.3, 135.2, -9.9],
  ];
  const outer: readonly Point[] = [
    [13.9, 147.7, -5.9],
    [14.9, 146.0, -6.1],
    [13.0, 141.0, -7.7],
    [10.7, 135.6, -9.6],
  ];
  const spine: readonly Point[] = [
    [6.9, 145.9, -9.9],
    [10.6, 147.2, -10.5],
    [14.0, 149.0, -9.6],
    [17.0, 150.1, -7.6],
  ];
  return rough(
    // The socket fits the head of the humerus.
    carve(
      melt(
        0.6,
        curvedPlate([border, middle, outer], 0.2, 4, 8),
        rods(border.map((p, i) => [...p, [0.28, 0.32, 0.33, 0.5][i]])),
        rods([
          [9.4, 134.6, -10.4, 0.55],
          [12.4, 139.8, -8.1, 0.55],
          [15.2, 144.4, -5.7, 0.95],
        ]),
        egg([15.65, 146.1, -5.05], [0.95, 1.95, 1.45], [0, 25, 0]),
        curvedPlate(
          [
            [
              [6.9, 145.9, -9.7],
              [10.6, 146.4, -8.5],
              [13.8, 147.0, -7.0],
              [15.4, 147.4, -6.2],
            ],
            spine,
          ],
          0.2,
          2,
          8,
        ),
        rods(spine.map((p, i) => [...p, [0.3, 0.38, 0.48, 0.45][i]])),
        // The acromion, a flat roof over the joint.
        blades(
          [
            [15.8, 149.8, -8.6, 0.6, 0.42],
            [17.6, 150.2, -6.9, 0.95, 0.42],
            [18.3, 150.3, -5, 1.05, 0.4],
            [18.2, 150.2, -3.4, 0.7, 0.36],
          ],
          [1, 0, 0],
        ),
        rods([
          [15.0, 147.8, -4.9, 0.8],
          [14.6, 149.0, -3.1, 0.62],
          [15.4, 148.2, -1.6, 0.55],
        ]),
      ),
      0.25,
      ball(HUMERAL_HEAD, 2.5),
    ),
    0.025,
    0.9,
  );
}

/** Stout at the sternum, with a level face towards it, and flat at the acromion. */
const clavicle = (): Shape =>
  rough(
    within(
      blades(
        [
          [1.8, 148.2, 6.55, 1.05, 1.1],
          [3.2, 148.45, 6.85, 0.85, 0.9],
          [5.0, 148.75, 6.95, 0.7, 0.72],
          [7.5, 149.2, 6.2, 0.66, 0.62],
          [11.6, 149.9, 2.5, 0.74, 0.56],
          [14.7, 150.3, -1.4, 0.92, 0.5],
          [16.9, 150.3, -3.5, 0.95, 0.44],
        ],
        [0.3, 0, 1],
      ),
      (x, y) => (1.6 - x) * 0.87 + (148.2 - y) * 0.5,
      0.5,
    ),
    0.025,
    0.8,
  );

/** The elbow's hinge runs from side to side at this height and depth. */
export const ELBOW: Point = [23.3, 117, -3.9];

/**
 * What turns on the hinge, as one roll: the trochlea with its high inner lip, which the ulna grips, and the capitulum,
 * on which the radius turns. Each row is [way to the outer side, radius].
 */
const roll = (room = 0): Shape =>
  placed(
    // Grown from a thinner one, its edges are round.
    grown(
      stack(
        [
          [-1.2, 0.95],
          [-0.75, 0.82],
          [-0.1, 0.53],
          [0.5, 0.58],
          [0.95, 0.74],
          [1.3, 0.6],
          [1.7, 0.74],
          [2.2, 0.87],
          [2.7, 0.77],
          [2.95, 0.64],
        ].map(([side, radius]) => [side, 0, 0, radius, radius]),
      ),
      0.25 + room,
    ),
    ELBOW,
    [0, 0, -90],
  );

export function humerus(): Shape {
  const upper = melt(
    0.5,
    ball(HUMERAL_HEAD, 2.38),
    // Greater and lesser tubercle.
    egg([19.7, 146, -4.1], [1.25, 2.0, 1.5]),
    egg([20.1, 146.2, -2.9], [0.85, 1.7, 1.15]),
    egg([18.5, 145.8, -1.85], [0.85, 1.3, 0.85]),
  );
  // Round above, then ever wider and flatter towards the epicondyles.
  const shaft = stack([
    [147.4, 18.9, -3.8, 1.2, 1.2],
    [145, 19.2, -3.75, 1.8, 1.8],
    [142.5, 19.55, -3.7, 1.5, 1.5],
    [139, 20.1, -3.65, 1.22, 1.25],
    [135, 20.85, -3.7, 1.15, 1.2],
    [131, 21.6, -3.85, 1.1, 1.14],
    [127.5, 22.25, -4.0, 1.12, 1.08],
    [124.8, 22.78, -4.15, 1.3, 1],
    [122.4, 23.25, -4.25, 1.65, 0.9],
    [120.5, 23.65, -4.3, 2.1, 0.82],
    [119, 23.85, -4.3, 2.45, 0.78],
    [117.9, 23.9, -4.25, 2.45, 0.72],
    [117, 23.9, -4.1, 1.9, 0.5],
  ]);
  const epicondyles = [
    rods([
      [22.3, 119.5, -4.4, 0.5],
      [21.5, 118.7, -4.55, 0.66],
      [21, 118.3, -4.65, 0.6],
    ]),
    egg([26.5, 118.4, -4.3], [0.55, 0.8, 0.5]),
  ];
  // The capitulum has no back.
  const joint = within(roll(), (x, _y, z) => Math.min(x - 24.55, -4.55 - z), 0.4);
  const groove = rods([
    [19.5, 148.4, -1.9, 0.5],
    [19.6, 145.8, -1.4, 0.5],
    [19.8, 143.4, -1.65, 0.42],
    [20.0, 140.6, -2.1, 0.3],
  ]);
  // For the olecranon behind; for the coronoid process and the radius in front.
  const pits = [
    egg([23.35, 119, -5.45], [1.3, 1.12, 1.05]),
    egg([23.35, 118.65, -3], [1, 0.95, 0.9]),
    egg([25.5, 118.85, -3.05], [0.8, 0.6, 0.7]),
  ];
  const deltoid = egg([21.6, 133, -3.6], [0.8, 3.2, 0.8], [0, 0, 10]);
  return rough(
    carve(melt(0.45, melt(0.6, upper, shaft, deltoid, ...epicondyles), joint), 0.35, groove, ...pits),
    0.03,
    1,
  );
}

const ulna = (): Shape =>
  rough(
    carve(
      melt(
        0.45,
        egg([23.3, 117.7, -5.75], [1.05, 1.35, 0.85]),
        rods([
          [23.3, 118.3, -5.5, 0.75],
          [23.3, 118.6, -4.85, 0.36],
        ]),
        rods([
          [23.4, 116.4, -5.6, 1.0],
          [23.6, 114.2, -4.9, 1.08],
          [24.2, 111.4, -4.3, 0.86],
          [25.6, 104, -3.4, 0.68],
          [27.4, 97.2, -2.2, 0.52],
          [28.4, 94, -1.5, 0.76],
        ]),
        // The coronoid process, a ledge with the brachialis' rough place below.
        egg([23.35, 115.55, -3.75], [1.15, 0.7, 1.3], [-24, 0, 0]),
        rods([
          [23.4, 115, -3.7, 0.72],
          [23.6, 113.4, -4.0, 0.62],
          [23.9, 112, -4.3, 0.5],
        ]),
        rods([
          [28, 94, -1.8, 0.5],
          [28.1, 93.2, -1.88, 0.38],
          [28.15, 92.6, -1.9, 0.24],
        ]),
        // The edge that faces the radius.
        rods([
          [24, 112.5, -4.5, 0.3],
          [25.25, 108.5, -3.75, 0.25],
          [26.25, 104, -3.18, 0.22],
          [27.1, 100, -2.55, 0.22],
          [27.8, 95.5, -1.9, 0.2],
        ]),
      ),
      0.14,
      roll(0.1),
    ),
    0.03,
    0.8,
  );

function radius(): Shape {
  const shaft = rods([
    [25.8, 114.8, -3.75, 0.7],
    [25.9, 113.2, -3.6, 0.62],
    [26.5, 111.2, -3.3, 0.78],
    [28.2, 104, -2.5, 0.72],
    [29.8, 97, -1.6, 0.8],
    [30.4, 94.4, -1.3, 1],
  ]);
  // The edge that faces the ulna.
  const edge = rods([
    [26.5, 112, -3.3, 0.3],
    [26.35, 108.3, -3.3, 0.25],
    [27.53, 104, -2.74, 0.22],
    [28.6, 99.6, -2.1, 0.22],
    [29.9, 95.5, -1.5, 0.3],
  ]);
  const head = drum([25.7, 115.45, -3.8], [1.12, 0.62, 1.12], 0.25);
  const tuberosity = egg([25.7, 112.2, -3.1], [0.55, 0.9, 0.55]);
  const end = melt(
    0.6,
    blades(
      [
        [29.9, 98, -1.6, 0.5, 0.45],
        [30.2, 95.8, -1.45, 1.1, 0.82],
        [30.5, 94.2, -1.3, 1.42, 0.95],
      ],
      [1, 0, 0],
    ),
    block([30.6, 93.3, -1.2], [1.5, 1.0, 1.0], 0.7, [0, 0, 6]),
    rods([
      [31.2, 93.9, -1.1, 0.75],
      [31.85, 92.7, -1, 0.54],
      [32.05, 91.9, -0.95, 0.4],
    ]),
  );
  // The wrist's socket takes the scaphoid and the lunate.
  const socket = egg([30.6, 91.5, -1.1], [1.65, 1.05, 1.1], [0, 0, 8]);
  return rough(carve(melt(0.9, melt(0.3, shaft, edge, head, tuberosity), end), 0.1, socket, roll(0.1)), 0.03, 0.8);
}

let bones: Shape | undefined;
/** The long bones of the arm, for the muscles that lie on them. */
export const armBones = (): Shape => (bones ??= melt(0, humerus(), ulna(), radius()));

export function upperArmBones(): Part[] {
  return [
    pair("clavicle", "Clavicle", "Clavicula", "f", "bone", solid(clavicle, 0.22)),
    pair("scapula", "Scapula", "Scapula", "f", "bone", solid(scapula, 0.21)),
    pair("humerus", "Humerus", "Humerus", "m", "bone", () =>
      surface(humerus(), 0.3, undefined, (_x, y) => (y < 121.5 || y > 142 ? 1 : 0)),
    ),
  ].flat();
}

export function forearmBones(): Part[] {
  return [
    pair("radius", "Radius", "Radius", "m", "bone", solid(radius, 0.22)),
    pair("ulna", "Ulna", "Ulna", "f", "bone", solid(ulna, 0.22)),
  ].flat();
}
