/** The head and the neck from outside: face, ears, lips and brows. */
import { ball, bothSides, carve, curvedPlate, egg, grown, melt, placed, plates, rods, stack } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { muscle } from "../shapes/sweep.ts";
import type { Point } from "../shapes/vectors.ts";
import { braincase, HEAD, orbit, outerSkull } from "./bones/skull-form.ts";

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
    [7.85, 0.75, -0.75],
    [-8, -28, -5],
  );
}

const lipForm = (): Shape =>
  bothSides(
    melt(
      0.1,
      rods([
        [0, -4.36, 9.62, 0.34],
        [0.5, -4.24, 9.62, 0.36],
        [1.5, -4.46, 9.32, 0.3],
        [2.1, -4.68, 9.0, 0.24],
        [2.65, -4.8, 8.4, 0.12],
      ]),
      rods([
        [0, -5.08, 9.5, 0.44],
        [1.1, -5.06, 9.32, 0.4],
        [2.0, -4.95, 9.0, 0.26],
        [2.6, -4.82, 8.4, 0.12],
      ]),
    ),
  );

/** The red of the lips: a thin layer over the skin that ends where the lips sink into the face. */
export function lips(): Shape {
  const crease = rods([
    [0, -4.7, 9.66, 0.25],
    [1.5, -4.76, 9.36, 0.22],
    [2.3, -4.8, 8.75, 0.12],
  ]);
  return placed(grown(melt(0.05, lipForm(), bothSides(crease)), 0.1), HEAD);
}

export function eyebrow(): Mesh {
  // Two fibres for the upper and the lower edge, thick at the nose and thin at the temple.
  const edge = (lift: number): Point[] => [
    [1.3, 172.35 + lift * 0.8, 10.3],
    [2.5, 172.6 + lift, 9.9],
    [3.9, 172.5 + lift * 0.7, 9.0],
    [5.2, 171.8, 7.6],
  ];
  return muscle(headForm(), [edge(0.17), edge(-0.17)], { thick: 0.16, hug: 0, tendon: 0.5, tendons: [0.02, 0.2] });
}

export function face(): Shape {
  const soft = melt(
    2.2,
    grown(braincase(), 1.15),
    bothSides(
      melt(
        1.4,
        egg([3.7, -1.4, 5.0], [3.1, 3.2, 3.5]),
        rods([
          [0, -7.3, 7.1, 1.75],
          [2.3, -7.0, 5.8, 1.6],
          [4.2, -5.5, 2.2, 1.35],
          [5.3, -2.0, 1.6, 1.5],
        ]),
      ),
    ),
    egg([0, -3.9, 6.6], [3.6, 3.6, 3.2]),
    bothSides(egg([3.7, -4.2, 3.9], [2.3, 3.4, 3.2])),
    bothSides(
      rods([
        [5.2, -1.0, 5.2, 1.2],
        [5.8, -0.8, 3.2, 1.2],
        [5.8, -0.5, 0.6, 1.2],
      ]),
    ),
    bothSides(egg([1.9, -0.9, 7.0], [2.2, 2.6, 2.3])),
    bothSides(
      rods([
        [0.5, 2.6, 8.6, 0.7],
        [0.9, 0.6, 9.0, 0.95],
        [1.3, -1.2, 9.1, 1.0],
      ]),
    ),
  );
  const relief = melt(
    0.9,
    soft,
    bothSides(
      rods([
        [0.6, 3.5, 9.0, 0.8],
        [2.6, 4.0, 8.7, 0.9],
        [4.9, 3.4, 6.9, 0.95],
      ]),
    ),
    egg([0, -8.0, 8.1], [1.8, 1.35, 1.45]),
    rods([
      [0, 3.3, 9.2, 0.6],
      [0, 0.9, 10.7, 0.62],
      [0, -1.05, 11.7, 0.85],
    ]),
    bothSides(egg([0.7, -0.5, 10.2], [0.65, 1.2, 0.95])),
  );
  const wings = bothSides(
    rods([
      [0.6, -1.4, 11.6, 0.48],
      [1.08, -1.4, 11.15, 0.52],
      [1.38, -1.55, 10.55, 0.54],
      [1.32, -1.85, 9.9, 0.46],
    ]),
  );
  const underNose = carve(relief, 0.5, egg([0, -3.1, 11.6], [2.4, 0.85, 1.4]));
  const sockets = carve(
    underNose,
    1.1,
    bothSides(melt(0.5, egg([3.1, 1.9, 9.9], [1.9, 1.05, 1.35]), egg([2.1, 1.6, 9.9], [0.7, 0.8, 1.3]))),
  );
  // Skin covers the bones also where they stand out.
  const overBones = carve(grown(outerSkull(), 0.42), 0.3, bothSides(grown(orbit, -0.35)));
  const lids = melt(0.35, sockets, bothSides(ball([3.2, 1.85, 6.95], 1.5)));
  return melt(
    0.5,
    carve(
      melt(0.35, melt(0.45, lids, lipForm(), overBones), wings),
      0.12,
      bothSides(egg([3.45, 1.74, 8.2], [1.5, 0.42, 1.35], [0, 0, 3])),
      bothSides(egg([0.66, -2.2, 11.0], [0.32, 0.65, 0.62], [0, -20, 0])),
      bothSides(
        rods([
          [0.25, -2.9, 10.2, 0.12],
          [0.2, -3.7, 10.15, 0.12],
        ]),
      ),
    ),
    bothSides(ear()),
  );
}

export const neck = (): Shape =>
  melt(
    1.4,
    stack([
      [168, 0, -1.0, 4.6, 5.2],
      [164, 0, -0.6, 5.4, 6.2],
      [159, 0, 0.05, 5.4, 5.95],
      [154, 0, 0.3, 5.5, 5.7],
      [150, 0, -0.3, 6.4, 6.0],
      [147, 0, -0.8, 8, 6.4],
    ]),
    bothSides(
      rods([
        [5.7, 164.5, -0.6, 1.0],
        [4.6, 158, 2.6, 1.1],
        [1.6, 149.4, 5.6, 0.9],
      ]),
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
