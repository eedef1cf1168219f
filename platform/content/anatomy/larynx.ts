/** The voice box with its cartilages and vocal folds, the windpipe below it and the thyroid gland around both. */
import { blades, bothSides, carve, curvedPlate, drum, grown, melt, rods, rough, within } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { tube } from "../shapes/sweep.ts";
import { smoothstep } from "../shapes/vectors.ts";
import { pair, part, solid } from "./parts.ts";
import type { Part } from "./parts.ts";

const WINDPIPE = [
  [0, 150.6, 3.1, 0.98],
  [0, 148.5, 2.4, 0.98],
  [0, 145, 1.1, 0.98],
  [-0.2, 141.6, -0.4, 1.0],
];

/** Horseshoes of cartilage. At the back they leave a gap, closed by a flat wall. */
function windpipe(): Mesh {
  const wave = (angle: number, travelled: number): number => {
    const back = -Math.cos(angle);
    const ring = 0.07 * smoothstep(-0.3, 0.5, Math.sin((travelled * 2 * Math.PI) / 0.62)) - 0.02;
    return (back > 0.79 ? 0.79 / back : 1) + ring * smoothstep(0.84, 0.74, back);
  };
  return tube(WINDPIPE, { sides: 28, step: 0.12, wave, flat: { direction: [0, 0, 1], by: 1 } });
}

/** Two plates that meet in front as the Adam's apple. Their horns reach up towards the hyoid and down to the cricoid. */
const thyroidCartilage = (): Shape =>
  bothSides(
    melt(
      0.2,
      curvedPlate(
        [
          [
            [0, 153.5, 5.75],
            [1.0, 154.5, 5.0],
            [1.85, 154.4, 3.9],
            [2.35, 153.9, 2.6],
          ],
          [
            [0, 152.8, 5.6],
            [1.05, 152.9, 4.85],
            [1.85, 152.9, 3.7],
            [2.25, 152.8, 2.5],
          ],
          [
            [0, 151.9, 5.1],
            [0.95, 151.75, 4.45],
            [1.6, 151.8, 3.5],
            [1.95, 151.9, 2.5],
          ],
        ],
        0.14,
        4,
        7,
      ),
      rods([
        [2.35, 153.8, 2.55, 0.2],
        [2.45, 154.9, 2.2, 0.16],
        [2.25, 155.9, 2.35, 0.15],
      ]),
      rods([
        [1.95, 152.1, 2.45, 0.2],
        [1.68, 150.9, 2.5, 0.18],
      ]),
    ),
  );

/** A signet ring: low in front, high behind. */
function cricoid(): Shape {
  const ring = carve(drum([0, 151.2, 3.35], [1.45, 1.6, 1.38], 0.2), 0.1, drum([0, 151.2, 3.42], [1.08, 3, 1.05], 0.2));
  const top = (z: number): number => 151.5 + smoothstep(4.0, 2.5, z) * 1.0;
  const bottom = (z: number): number => 150.75 - smoothstep(4.0, 2.5, z) * 0.7;
  return within(ring, (_x, y, z) => Math.max(y - top(z), bottom(z) - y) * 0.8, 0.2);
}

/** Pyramids on the cricoid's back edge; a process of each holds a vocal fold. */
const arytenoid = (): Shape =>
  melt(
    0.15,
    rods([
      [0.62, 152.6, 2.5, 0.32],
      [0.52, 153.3, 2.45, 0.22],
      [0.4, 153.9, 2.6, 0.12],
    ]),
    rods([
      [0.62, 152.6, 2.7, 0.22],
      [0.26, 152.75, 3.4, 0.08],
    ]),
  );

const vocalFold = (): Shape =>
  blades(
    [
      [0.28, 152.72, 3.2, 0.14, 0.16],
      [0.2, 152.74, 4.3, 0.16, 0.18],
      [0.1, 152.8, 5.4, 0.1, 0.14],
    ],
    [1, 0, 0],
  );

/** A leaf, its stalk in the notch of the thyroid cartilage, its tip behind the tongue, its edges curled backwards. */
const epiglottis = (): Shape =>
  curvedPlate(
    [
      [0.12, 153.6, 5.2, 0],
      [0.5, 154.5, 4.65, 0.15],
      [1.1, 155.9, 3.95, 0.3],
      [1.25, 157.2, 3.55, 0.35],
      [0.6, 158.2, 3.5, 0.1],
    ].map(([half, y, z, curl]) => [
      [-half, y, z - curl],
      [0, y, z],
      [half, y, z - curl],
    ]),
    0.1,
    9,
    6,
  );

export const throat = (): Part[] => [
  part("epiglottis", "Epiglottis", "Epiglottis", "cartilage", solid(epiglottis, 0.1)),
  part("thyroid-cartilage", "Thyroid cartilage", "Cartilago thyroidea", "cartilage", solid(thyroidCartilage, 0.12)),
  part("cricoid-cartilage", "Cricoid cartilage", "Cartilago cricoidea", "cartilage", solid(cricoid, 0.12)),
  ...pair(
    "arytenoid-cartilage",
    "Arytenoid cartilage",
    "Cartilago arytenoidea",
    "f",
    "cartilage",
    solid(arytenoid, 0.08),
  ),
  ...pair("vocal-fold", "Vocal fold", "Plica vocalis", "f", "tendon", solid(vocalFold, 0.08)),
  part("trachea", "Trachea", "Trachea", "airway", windpipe),
];

/** Two lobes beside the larynx, joined by a bridge in front of the windpipe. */
function thyroidGland(): Shape {
  const lobes = melt(
    0.4,
    rods([
      [2.3, 153.5, 3.0, 0.3],
      [2.1, 152.2, 2.9, 0.72],
      [1.85, 150.4, 2.7, 0.95],
      [1.6, 148.9, 2.5, 0.6],
    ]),
    rods([
      [1.6, 149.7, 3.4, 0.45],
      [0, 149.6, 3.95, 0.42],
    ]),
  );
  const windpipe = rods(WINDPIPE.map(([x, y, z, r]) => [x, y, z, r + 0.1]));
  return rough(
    carve(bothSides(lobes), 0.15, windpipe, grown(cricoid(), 0.05), grown(thyroidCartilage(), 0.04)),
    0.05,
    0.5,
  );
}

export const thyroid = (): Part =>
  part("thyroid-gland", "Thyroid gland", "Glandula thyroidea", "gland", solid(thyroidGland, 0.15));
