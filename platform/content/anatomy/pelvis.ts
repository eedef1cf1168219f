/*
 * Shapes the left hip bone and hands it to `pair`, which uses the same recipe, mirrored, for the
 * right one. The wing is spanned between two rows of points and melted with a lower body of rods
 * and balls; only then are the joint socket and the opening beneath it cut out. The makers are
 * called later, so assembling the tree computes no shape.
 */
import { ball, carve, curvedPlate, egg, melt, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";

/** Middle of the left hip joint. */
export const HIP: Point = [9.0, 91.7, -0.4];

/** Upper edge of the wing from the front spine to the back one, and the line where it grows from the body of the bone. */
const CREST: readonly Point[] = [
  [12.3, 99.5, 4.5],
  [13.9, 102.6, 3.2],
  [14.5, 105.0, 0.4],
  [13.4, 106.2, -2.7],
  [10.8, 105.9, -5.5],
  [7.7, 104.2, -7.9],
  [4.9, 101.5, -9.2],
];
/**
 * `hipBone` joins these points to those of CREST by index, so both rows need the same length and
 * the same order from front to back.
 */
const ROOT: readonly Point[] = [
  [10.6, 95.4, 2.9],
  [10.4, 95.4, 1.6],
  [10.0, 95.5, 0.2],
  [9.2, 95.8, -1.4],
  [8.2, 96.4, -3.2],
  [7.1, 97.2, -5.0],
  [5.6, 98.2, -6.9],
];

function hipBone(): Shape {
  // The wing is hollow towards the belly: its middle lies further out and back than its edges.
  const middle = CREST.map((edge, i): Point => {
    // Runs from 0 at both ends to 1 in the middle, so only the middle of the wing bulges. At i = 3
    // the point is [11.3 + 0.7, 101 - 0.3, -2.05 - 0.9] = [12, 100.7, -2.95].
    const swell = Math.sin((i / (CREST.length - 1)) * Math.PI);
    return [
      (edge[0] + ROOT[i][0]) / 2 + 0.7 * swell,
      (edge[1] + ROOT[i][1]) / 2 - 0.3 * swell,
      (edge[2] + ROOT[i][2]) / 2 - 0.9 * swell,
    ];
  });
  const wing = melt(
    0.9,
    curvedPlate([ROOT, middle, CREST], 0.4, 6, 20),
    rods(CREST.map((p, i) => [...p, [0.62, 0.7, 0.95, 0.75, 0.7, 0.78, 0.8][i]])),
    rods([
      [12.3, 99.5, 4.5, 0.6],
      [11.7, 97.4, 3.9, 0.6],
      [10.9, 95.6, 3.6, 0.85],
      [10.0, 94.2, 2.0, 1.1],
    ]),
    rods([
      [4.9, 101.5, -9.2, 0.8],
      [5.0, 99.2, -8.4, 0.75],
      [5.9, 97.9, -7.2, 0.85],
      [7.4, 95.6, -5.2, 0.85],
      [8.4, 93.6, -3.6, 1.3],
    ]),
    rods([
      [5.6, 100.0, -6.8, 1.0],
      [7.2, 97.4, -4.4, 1.0],
      [8.6, 95.0, -1.6, 1.5],
    ]),
  );
  const lower = melt(
    0.9,
    ball([9.3, 91.9, -0.6], 3.3),
    rods([
      [7.6, 93.2, 1.9, 1.35],
      [4.9, 92.5, 3.6, 0.9],
      [2.4, 91.3, 4.4, 0.95],
      [1.3, 90.4, 4.3, 1.0],
    ]),
    egg([1.4, 88.9, 3.8], [1.05, 2.4, 0.95], [-12, 0, 0]),
    rods([
      [1.7, 87.3, 3.2, 0.8],
      [3.4, 85.2, 1.0, 0.72],
      [4.9, 84.0, -1.4, 1.1],
      [5.8, 84.4, -3.6, 1.55],
      [6.8, 87.2, -4.2, 1.45],
      [8.0, 90.0, -2.9, 1.8],
    ]),
    rods([
      [6.9, 89.8, -4.4, 0.9],
      [5.3, 89.5, -5.7, 0.28],
    ]),
  );
  // The socket is cut after wing and lower body have become one, or the melting could fill it
  // again.
  const socket = carve(
    melt(1.0, wing, lower),
    0.25,
    ball([9.2, 91.7, -0.35], 2.56),
    egg([12.4, 90.9, 0.8], [2.0, 2.5, 2.5]),
  );
  return rough(carve(socket, 0.4, egg([4.6, 88.4, 0.6], [1.5, 2.6, 2.3], [0, -38, 0])), 0.03, 0.9);
}

export function pelvis(): Group {
  return group(
    "pelvis",
    "Pelvis",
    "Pelvis",
    pair("hip-bone", "Hip bone", "Os coxae", "n", "bone", solid(hipBone, 0.27)),
    part(
      "pubic-symphysis",
      "Pubic symphysis",
      "Symphysis pubica",
      "cartilage",
      solid(() => egg([0, 89.2, 3.9], [0.5, 1.9, 0.8], [-12, 0, 0]), 0.15),
    ),
  );
}
