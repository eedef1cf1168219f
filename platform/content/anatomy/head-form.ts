/** The head and the neck from outside: face, ears, lips and brows. */
import {
  ball,
  blades,
  bothSides,
  carve,
  curvedPlate,
  egg,
  grown,
  melt,
  onSurface,
  placed,
  plates,
  ridges,
  rods,
  stack,
  swollen,
} from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { membrane, muscle } from "../shapes/sweep.ts";
import { add, curveAt, smoothstep } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { braincase, HEAD } from "./bones/skull-form.ts";

/**
 * Jaws, lips and all that lies between them are described in one plane with the brow. This brings them to the front of
 * it, most of all at the lips, so that skin, muscles, bones and teeth keep to each other.
 */
export function jawsForward([x, y, z]: Point): Point {
  const height = smoothstep(169.6, 166, y) * smoothstep(158, 163.5, y);
  return [x, y, z + 0.9 * height * smoothstep(2.5, 8.5, z) * smoothstep(13.4, 10.9, z)];
}

/** Drawn upright about its middle, x to the side and z to the front, then set down behind the jaw's joint. */
function ear(): Shape {
  const shell = carve(
    melt(0.4, egg([-0.1, 0.2, 0], [0.6, 2.85, 1.7]), egg([0, -2.1, 0.2], [0.42, 0.9, 0.75])),
    0.15,
    // The bowl in front of the canal, and the groove under the rim
    egg([0.55, -0.35, 0.25], [0.75, 1.05, 0.85]),
    rods([
      [0.5, 2.2, 0.3, 0.2],
      [0.5, 2.1, -0.6, 0.26],
      [0.5, 0.8, -1.15, 0.26],
      [0.45, -0.8, -1.0, 0.2],
    ]),
  );
  return placed(
    melt(
      0.12,
      shell,
      rods([
        [0.3, 0.15, 0.35, 0.18],
        [0.3, 0.9, 1.15, 0.28],
        [0.32, 2.2, 1.05, 0.32],
        [0.32, 2.85, 0.1, 0.34],
        [0.32, 2.35, -1.1, 0.35],
        [0.3, 0.8, -1.58, 0.35],
        [0.2, -0.9, -1.35, 0.34],
        [0.1, -2, -0.5, 0.32],
      ]),
      rods([
        [0.3, 1.6, 0.2, 0.2],
        [0.36, 0.9, -0.5, 0.24],
        [0.36, -0.4, -0.75, 0.24],
        [0.3, -1.4, -0.2, 0.24],
      ]),
      egg([0.3, -0.5, 1.1], [0.3, 0.55, 0.34]),
    ),
    [7.7, 0.75, -0.75],
    [-8, -22, -9],
  );
}

/** Half the mouth's width. */
const MOUTH = 2.5;

/** Heights of the lips' upper edge, of the line where they meet, and of their lower edge, from corner to corner. */
const LIPS = [
  [-4.2, -4.09, -4.27, -4.5, -4.75],
  [-4.84, -4.82, -4.78, -4.76, -4.77],
  [-5.64, -5.62, -5.5, -5.2, -4.79],
].map((half) => [...half.slice(1).reverse(), ...half].map((y) => [y]));

const lipHeight = (line: number, x: number): number => curveAt(LIPS[line], (x / MOUTH + 1) / 2)[0];

/** How far to the front the lips lie. */
const lipDepth = (x: number): number => 9.64 - 0.14 * x * x;

/** Both lips with the groove between them. */
function withLips(head: Shape): Shape {
  const roll = (line: number, share: number, sunk: number, middle: number, corner: number): Shape =>
    rods(
      [-1, -0.75, -0.5, -0.25, 0, 0.25, 0.5, 0.75, 1].map((part) => {
        const x = part * MOUTH;
        const y = lipHeight(1, x) + (lipHeight(line, x) - lipHeight(1, x)) * share;
        return [x, y, lipDepth(x) - sunk, middle + (corner - middle) * Math.abs(part)];
      }),
    );
  const both = melt(0.05, roll(0, 0.5, 0.05, 0.4, 0.17), roll(2, 0.48, 0.1, 0.49, 0.17));
  return carve(melt(0.3, head, both), 0.22, roll(1, 0, -0.42, 0.1, 0.015));
}

/** The red of the lips: a film on the skin. */
export function lips(): Mesh {
  const head = headForm();
  const at = (share: number, angle: number): Point => {
    const x = Math.cos(angle) * MOUTH;
    const edge = lipHeight(Math.sin(angle) > 0 ? 0 : 2, x);
    const y = lipHeight(1, x) + (edge - lipHeight(1, x)) * share;
    return onSurface(head, add(HEAD, [x, y, lipDepth(x) + 0.5]), 0.03);
  };
  return membrane(at, 0.015, 5, 44);
}

export function eyebrow(): Mesh {
  // Two fibres for the upper and the lower edge, thick at the nose and thin at the temple.
  const edge = (lift: number): Point[] => [
    [1.35, 172.15 + lift * 0.4, 10.3],
    [1.9, 172.3 + lift * 0.9, 10.2],
    [2.6, 172.5 + lift, 9.9],
    [4.0, 172.5 + lift * 0.7, 9.0],
    [5.3, 171.8, 7.6],
  ];
  return muscle(headForm(), [edge(0.17), edge(-0.17)], { thick: 0.16, hug: 0, tendon: 0.35, tendons: [0.07, 0.25] });
}

/** Cheeks and jaws as level sections for `stack`: evenly spaced, so that no level shows as a line. */
const FACE = [
  [5, 0, 3.3, 5.2, 4.7, 5.2, 4.2],
  [3, 0, 3.0, 6.3, 5.9, 6.3, 4.8],
  [1, 0, 2.8, 6.9, 6.35, 6.9, 5],
  [-1, 0, 2.8, 6.85, 6.6, 6.85, 4.8],
  [-3, 0, 2.8, 6.35, 6.85, 6.35, 3.9],
  [-5, 0, 3.2, 5.5, 6.4, 5.5, 3],
  [-7, 0, 4.5, 3.4, 3.7, 3.4, 2.5],
  [-9, 0, 5, 0.3, 0.3],
];

/** Its lower edge, from the chin to the jaw's corner and up to the ear. */
const JAW = [
  [0, -7.5, 7.35, 1.85],
  [2.2, -7.1, 6.15, 1.85],
  [4.3, -5.8, 2.8, 1.6],
  [5.2, -2.4, 1.2, 1.5],
];

/** What muscles, fat and bones of the left side of the face add and take, as `ridges` takes it. */
const MODELLING = [
  // Brow and forehead
  [
    [0.9, 3.5, 9.4, 1.6, 0.35],
    [2.8, 4.1, 8.8, 1.8, 0.45],
    [5, 3.5, 6.8, 1.7, 0.4],
    [5.5, 1.4, 5.8, 1.8, 0.3],
  ],
  [[2.6, 6.6, 7.8, 3, 0.15]],
  [[1.9, 10, 3.4, 7, 0.38]],
  // Around the eye
  [[3.2, 0.2, 8.4, 1.6, -0.2]],
  // Cheekbone, and the hollow below it
  [
    [3.2, -0.9, 8.0, 2.0, 0.25],
    [4.9, -0.7, 6.9, 2.4, 0.5],
    [6.4, -0.2, 4.4, 2.8, 0.3],
    [7.1, -0.4, 1.8, 2.6, 0.2],
  ],
  [
    [4.4, -3.4, 6.8, 3, -0.3],
    [5.6, -3.4, 4.4, 3, 0],
  ],
  // From the wing of the nose past the mouth
  [
    [1.8, -1.9, 9.2, 1.0, -0.15],
    [2.6, -3.2, 9.0, 1.3, -0.2],
    [3.3, -5, 7.8, 1.2, -0.15],
  ],
  // Mouth and chin
  [[0, -4.6, 9.6, 3.0, 0.2]],
  [
    [0, -2.9, 9.7, 0.55, -0.12],
    [0, -3.9, 9.7, 0.6, -0.16],
  ],
  [
    [0.48, -2.9, 9.6, 0.5, 0.06],
    [0.55, -3.9, 9.6, 0.5, 0.1],
  ],
  [
    [0, -6.3, 9.1, 1.3, -0.2],
    [1.6, -6.2, 8.6, 1.3, -0.15],
  ],
  [[0.4, -7.8, 8.8, 2.0, 0.75]],
  // The edge of the jaw
  [
    [2.6, -8.2, 7.0, 1.6, 0.1],
    [4.4, -7, 4.4, 1.6, 0.3],
    [5.4, -5.6, 1.6, 2, 0.5],
  ],
];

/** The gap between the lids, cut straight back to the eyeball. */
const lidGap = carve(
  blades(
    [
      [1.8, 1.6, 8.2, 1.6, 0.08],
      [2.2, 1.68, 8.2, 1.6, 0.22],
      [2.9, 1.8, 8.2, 1.6, 0.38],
      [3.6, 1.84, 8.2, 1.6, 0.38],
      [4.1, 1.84, 8.2, 1.6, 0.24],
      [4.42, 1.84, 8.2, 1.6, 0.07],
    ],
    [0, 0, 1],
  ),
  0.15,
  ball([3.2, 1.85, 6.9], 1.0),
  egg([1.85, 1.6, 7.3], [0.55, 0.5, 0.48]),
  egg([4.5, 1.84, 7.2], [0.45, 0.4, 0.45]),
);

function nose(): Shape {
  const ridge = melt(
    0.7,
    rods([
      [0, 3.1, 8.9, 0.62],
      [0, 2.0, 9.4, 0.6],
      [0, 0.7, 10.5, 0.58],
      [0, -0.5, 11.3, 0.6],
      [0, -1.2, 11.55, 0.72],
    ]),
    bothSides(egg([0.65, -0.5, 9.9], [0.65, 1.7, 1.2], [-24, 0, 0])),
    bothSides(egg([0.75, 1.5, 9.15], [0.65, 1.5, 0.95], [-24, 0, 0])),
    rods([
      [0, -1.75, 11.4, 0.42],
      [0, -1.95, 10.4, 0.36],
      [0, -2.2, 9.6, 0.42],
    ]),
  );
  /** From the tip round the nostril to the cheek. */
  const wing = melt(
    0.4,
    rods([
      [0.38, -1.36, 11.36, 0.66],
      [0.88, -1.68, 10.8, 0.54],
      [1.24, -1.85, 10.2, 0.43],
      [1.3, -1.85, 9.5, 0.42],
    ]),
    egg([1.12, -1.25, 9.85], [0.54, 0.72, 0.85], [20, 14, 0]),
  );
  return carve(
    melt(0.45, ridge, bothSides(wing)),
    0.2,
    bothSides(egg([0.64, -1.9, 10.2], [0.24, 0.95, 0.42], [-40, -20, 0])),
  );
}

export function face(): Shape {
  const soft = melt(
    1.6,
    grown(braincase(), 1.15),
    stack(FACE, 2.2),
    bothSides(melt(1, rods(JAW), egg([5.6, -1.6, -1.2], [1.2, 2.2, 1.7]))),
  );
  const sockets = melt(
    0.5,
    egg([3.3, 1.7, 9.4], [2.2, 1.05, 1.5], [0, 12, 0]),
    egg([1.9, 1.45, 9.45], [0.55, 0.75, 1.0]),
  );
  const modelled = bothSides(carve(swollen(soft, ridges(MODELLING)), 1.0, sockets), 0.15);
  const lids = melt(0.3, modelled, bothSides(ball([3.2, 1.85, 6.95], 1.44)));
  return melt(0.4, carve(withLips(melt(0.7, lids, nose())), 0.3, bothSides(lidGap)), bothSides(ear()));
}

export const neck = (): Shape =>
  melt(
    2,
    stack([
      [168, 0, -1.0, 4.4, 5.2],
      [164, 0, -0.7, 4.9, 6.2],
      [159, 0, -0.1, 4.9, 5.95],
      [154, 0, 0.2, 5.5, 5.7],
      [150, 0, -0.3, 7, 6.2],
      [147, 0, -0.8, 8, 6.4],
    ]),
    bothSides(
      melt(
        0.8,
        rods([
          [5.3, 164.8, -0.8, 1.1],
          [4.3, 158, 2.5, 1.15],
          [1.5, 149.6, 5.6, 0.8],
        ]),
        rods([
          [4.4, 159, 2.0, 0.9],
          [4.9, 154.2, 2.8, 1.0],
          [5.4, 150, 4.4, 0.9],
        ]),
      ),
      0.9,
    ),
    egg([0, 156.5, 5.6], [1.0, 1.6, 1.1]),
    egg([0, 160.3, 4.6], [2.4, 1.5, 2.0]),
  );

/** Head and neck alone, for the muscles that lie under their skin. */
export const headForm = (): Shape => melt(1.8, neck(), placed(face(), HEAD));

/** The cartilages that carry the ridge, the tip, the wings and the septum of the nose. */
export function noseCartilage(): Shape {
  const septum = plates(
    [
      [
        [0, 1.5, 9.8],
        [0, 0.5, 8.4],
        [0, -0.9, 11.4],
      ],
      [
        [0, 0.5, 8.4],
        [0, -2.4, 8.5],
        [0, -0.9, 11.4],
      ],
      [
        [0, -2.4, 8.5],
        [0, -1.9, 10.7],
        [0, -0.9, 11.4],
      ],
    ],
    0.1,
  );
  /** From the ridge to the edge of the bones, and down under the cartilage of the wing. */
  const roof = curvedPlate(
    [
      [
        [0.05, 1.55, 9.95],
        [0.05, 0.5, 10.8],
        [0.05, -0.75, 11.55],
      ],
      [
        [0.5, 1.3, 9.75],
        [0.62, 0.2, 10.35],
        [0.75, -0.95, 10.95],
      ],
      [
        [0.8, 1.0, 9.3],
        [1.2, -0.2, 9.35],
        [1.15, -1.05, 9.9],
      ],
    ],
    0.08,
    8,
    8,
  );
  /** A hoop from the partition between the nostrils over the tip and back along the wing: middles and half widths. */
  const hoop = [
    [0.2, -2.1, 10.0, 0.12],
    [0.2, -2.0, 10.8, 0.2],
    [0.24, -1.7, 11.5, 0.27],
    [0.5, -1.35, 11.85, 0.34],
    [0.95, -1.2, 11.45, 0.45],
    [1.3, -1.25, 10.8, 0.5],
    [1.45, -1.4, 10.2, 0.42],
    [1.43, -1.6, 9.7, 0.27],
    [1.36, -1.75, 9.3, 0.08],
  ];
  const wing = curvedPlate(
    [-1, 0, 1].map((side) =>
      // Its upper edge leans on the roof.
      hoop.map(([x, y, z, half]): Point => [x * (0.95 - side * 0.1 - side * side * 0.05), y + side * half, z]),
    ),
    0.09,
    6,
    24,
  );
  return placed(melt(0.12, septum, bothSides(melt(0.1, roof, wing))), HEAD);
}
