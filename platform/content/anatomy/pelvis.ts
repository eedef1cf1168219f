import { ball, carve, egg, melt, plates, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";

/** Middle of the left hip joint. */
export const HIP: Point = [9.0, 91.7, -0.4];

/** Upper edge of the wing from the front spine to the back one. */
const CREST: readonly Point[] = [
  [12.3, 99.4, 4.3],
  [13.7, 102.6, 3.0],
  [14.3, 104.8, 0.2],
  [13.3, 105.9, -2.8],
  [10.7, 105.6, -5.6],
  [7.6, 104.0, -7.9],
  [4.9, 101.4, -9.2],
];

function hipBone(): Shape {
  const root: Point = [9.4, 95.0, -0.9];
  const sciatic: Point = [7.1, 96.2, -5.6];
  const fan = CREST.slice(1).map((point, i): readonly [Point, Point, Point] => [
    i < 4 ? root : sciatic,
    CREST[i],
    point,
  ]);
  const wing = melt(
    0.7,
    plates([...fan, [root, CREST[4], sciatic]], 0.34),
    rods(CREST.map((p, i) => [...p, i === 1 || i === 2 ? 0.72 : 0.6])),
    rods([
      [12.3, 99.4, 4.3, 0.6],
      [11.6, 96.9, 3.6, 0.65],
      [10.4, 94.9, 2.5, 1.0],
    ]),
    rods([
      [4.9, 101.4, -9.2, 0.75],
      [5.2, 98.8, -8.3, 0.7],
      [6.6, 97.2, -6.4, 0.85],
    ]),
    rods([
      [5.9, 99.9, -6.6, 1.0],
      [8.2, 95.9, -3.2, 1.2],
    ]),
  );
  const lower = melt(
    0.8,
    ball([9.1, 91.8, -0.6], 3.35),
    rods([
      [7.0, 92.9, 1.9, 1.2],
      [4.2, 92.2, 3.7, 0.85],
      [1.4, 90.7, 4.3, 1.05],
    ]),
    egg([1.35, 88.9, 3.8], [1.0, 2.3, 0.95], [-12, 0, 0]),
    rods([
      [1.7, 87.2, 3.2, 0.75],
      [3.5, 85.0, 0.8, 0.7],
      [5.0, 83.9, -1.8, 1.15],
      [5.7, 84.6, -3.9, 1.5],
      [6.8, 87.4, -4.2, 1.35],
      [8.0, 90.0, -2.9, 1.7],
    ]),
    rods([
      [6.9, 89.6, -4.4, 0.8],
      [5.4, 89.4, -5.6, 0.3],
    ]),
  );
  const socket = carve(
    melt(0.9, wing, lower),
    0.2,
    ball([9.5, 91.6, -0.2], 2.62),
    egg([11.9, 91.0, 0.7], [1.9, 2.5, 2.5]),
  );
  return rough(carve(socket, 0.3, egg([4.5, 88.4, 0.5], [1.5, 2.5, 2.2], [0, -38, 0])), 0.04, 0.9);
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
