import { ball, blades, carve, curvedPlate, egg, melt, rods, rough, within } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { add, scale } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { group, pair, part, solid } from "../parts.ts";
import type { Group } from "../parts.ts";

/** Middle of the left hip joint. */
export const HIP: Point = [9.0, 91.7, -0.4];

/** Upper edge of the wing, from the front spine to the back one. */
const CREST: readonly Point[] = [
  [12.3, 99.5, 4.5],
  [13.9, 102.6, 3.2],
  [14.5, 105, 0.4],
  [13.4, 106.2, -2.7],
  [10.8, 105.9, -5.5],
  [7.7, 104.2, -7.9],
  [4.9, 101.5, -9.2],
];

/** Its lower edge: over the hip joint, then over the notch through which the sciatic nerve leaves. */
const ROOT: readonly Point[] = [
  [10.9, 95.6, 3.3],
  [10.4, 95, 1.8],
  [9.8, 94.6, 0],
  [8.8, 94.8, -1.8],
  [7.7, 95.7, -3.6],
  [6.5, 96.8, -5.8],
  [5.5, 97.2, -7.9],
];

function wing(): Shape {
  // It is hollow towards the belly: its middle lies further out and back than its edges.
  const middle = CREST.map((edge, i): Point => {
    const swell = Math.sin((i / (CREST.length - 1)) * Math.PI);
    return [
      (edge[0] + ROOT[i][0]) / 2 + 0.7 * swell,
      (edge[1] + ROOT[i][1]) / 2 - 0.3 * swell,
      (edge[2] + ROOT[i][2]) / 2 - 0.9 * swell,
    ];
  });
  const blade = melt(
    0.9,
    curvedPlate([ROOT, middle, CREST], 0.4, 6, 20),
    rods(CREST.map((p, i) => [...p, [0.6, 0.66, 0.85, 0.72, 0.68, 0.75, 0.72][i]])),
    // The two spines in front.
    rods([
      [12.3, 99.5, 4.5, 0.6],
      [11.8, 97.6, 3.8, 0.5],
      [11.1, 95.8, 3.7, 0.75],
      [10.1, 94.2, 2.2, 1],
    ]),
  );
  // The thick part that bears on the sacrum, and the ridge from there round the inlet.
  return melt(
    2.4,
    blade,
    curvedPlate(
      [
        [
          [6.7, 101.2, -5],
          [5.5, 101, -8.4],
        ],
        [
          [6.9, 97.6, -4.4],
          [6.1, 97.6, -7.6],
        ],
      ],
      0.6,
      2,
      2,
    ),
    rods([
      [6.6, 99.4, -5.2, 0.8],
      [7.2, 96.8, -3.9, 0.95],
      [7.9, 94.6, -1.4, 1.1],
      [7.6, 93.4, 1.4, 0.9],
    ]),
  );
}

/** Where the socket opens: outward, down and a little to the front. */
const OPENING: Point = [0.7, -0.66, 0.27];
const outOfSocket = (x: number, y: number, z: number): number =>
  (x - HIP[0]) * OPENING[0] + (y - HIP[1]) * OPENING[1] + (z - HIP[2]) * OPENING[2];

export function hipBone(): Shape {
  const socket = melt(
    0.6,
    within(ball(HIP, 3.15), (x, y, z) => outOfSocket(x, y, z) - 0.3, 0.4),
    egg([6.9, 91.3, -0.5], [1.3, 2.3, 2.3]),
    // The body of the ilium, which hands on the weight.
    rods([
      [9.1, 94, -0.8, 1.6],
      [10.2, 95.4, -0.7, 0.9],
    ]),
  );
  const pubis = melt(
    0.6,
    blades(
      [
        [7.8, 92.8, 2, 1.6, 1],
        [4.8, 91.7, 3.6, 1, 0.66],
        [2.2, 90.5, 4.5, 1.1, 0.62],
      ],
      [0, 1, 0.3],
    ),
    blades(
      [
        [1.75, 90.9, 4.5, 1.3, 0.64],
        [1.6, 88, 3.7, 1.2, 0.62],
      ],
      [1, 0, 0],
    ),
    blades(
      [
        [1.9, 88.2, 3.6, 1.3, 0.52],
        [3.2, 86.1, 1.4, 1.1, 0.46],
        [4.9, 84.8, -1.1, 1.3, 0.65],
      ],
      [-0.5, -0.9, 0.2],
    ),
  );
  const ischium = melt(
    0.8,
    blades(
      [
        [5, 84.5, -1.4, 1, 0.75],
        [5.8, 84.9, -3.3, 1.5, 1.2],
        [6.5, 87.2, -3.9, 1.95, 1.25],
        [7.4, 90, -3.2, 2.3, 1.3],
        [7.8, 93, -2.6, 2, 1.05],
        [7.6, 95.4, -2.8, 1.4, 0.8],
      ],
      [-0.35, -0.1, 1],
    ),
    rods([
      [6.7, 90, -4.8, 0.8],
      [5.5, 89.7, -5.8, 0.3],
    ]),
  );
  const bone = carve(
    melt(0.8, wing(), socket, pubis, ischium),
    0.45,
    rods([
      [...HIP, 2.5],
      [...add(HIP, scale(OPENING, 3.5)), 2.6],
    ]),
    // The rough floor without cartilage, and the notch through which its vessels enter.
    egg([7.7, 91, -0.1], [1.45, 1.3, 1.3]),
    rods([
      [7.9, 90.4, 0.1, 0.9],
      [7.4, 88.2, 0.2, 1],
    ]),
  );
  return rough(carve(bone, 0.4, egg([4.5, 88.6, 0.7], [1.5, 2.3, 2.1], [0, -38, 0])), 0.03, 0.9);
}

export function pelvis(): Group {
  return group(
    "pelvis",
    "Pelvis",
    "Pelvis",
    pair("hip-bone", "Hip bone", "Os coxae", "n", "bone", solid(hipBone, 0.3)),
    part(
      "pubic-symphysis",
      "Pubic symphysis",
      "Symphysis pubica",
      "cartilage",
      solid(
        () =>
          blades(
            [
              [0, 90.8, 4.5, 0.62, 0.7],
              [0, 89.4, 4.1, 0.5, 0.66],
              [0, 88.1, 3.75, 0.6, 0.66],
            ],
            [1, 0, 0],
          ),
        0.15,
      ),
    ),
  );
}
