/** The voice box with its cartilages and vocal folds, the windpipe below it and the thyroid gland around both. */
import { blades, bothSides, carve, curvedPlate, drum, grown, melt, rods, rough, within } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { clamp, smoothstep } from "../../shapes/vectors.ts";
import { pair, part, solid } from "../parts.ts";
import type { Part } from "../parts.ts";

const WINDPIPE = [
  [0, 153.6, 3.6, 0.98],
  [0, 151, 3.0, 0.98],
  [0, 148.4, 2.3, 0.98],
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
            [0, 156.5, 6.25],
            [1.0, 157.5, 5.5],
            [1.85, 157.4, 4.4],
            [2.35, 156.9, 3.1],
          ],
          [
            [0, 155.8, 6.1],
            [1.05, 155.9, 5.35],
            [1.85, 155.9, 4.2],
            [2.25, 155.8, 3],
          ],
          [
            [0, 154.9, 5.6],
            [0.95, 154.75, 4.95],
            [1.6, 154.8, 4],
            [1.95, 154.9, 3],
          ],
        ],
        0.14,
        8,
        12,
      ),
      rods([
        [2.35, 156.8, 3.05, 0.2],
        [2.45, 157.9, 2.7, 0.16],
        [2.25, 158.9, 2.85, 0.15],
      ]),
      rods([
        [1.95, 155.1, 2.95, 0.2],
        [1.42, 154, 3.1, 0.17],
      ]),
    ),
  );

/** A signet ring: low in front, high behind. */
function cricoid(): Shape {
  const ring = carve(drum([0, 154.2, 3.85], [1.45, 1.6, 1.38], 0.2), 0.1, drum([0, 154.2, 3.92], [1.08, 3, 1.05], 0.2));
  const top = (z: number): number => 154.05 + clamp((4.9 - z) / 1.9, 0, 1) * 1.45;
  const bottom = (z: number): number => 153.4 - smoothstep(4.5, 3.0, z) * 0.4;
  return within(ring, (_x, y, z) => Math.max(y - top(z), bottom(z) - y) * 0.8, 0.2);
}

/** Pyramids on the cricoid's back edge; a process of each holds a vocal fold. */
const arytenoid = (): Shape =>
  melt(
    0.15,
    rods([
      [0.6, 155.65, 3.05, 0.34],
      [0.55, 156.2, 2.95, 0.21],
      [0.4, 156.8, 2.85, 0.1],
      [0.25, 157.05, 2.9, 0.07],
    ]),
    rods([
      [0.6, 155.6, 3, 0.24],
      [1.1, 155.5, 2.85, 0.13],
    ]),
    rods([
      [0.62, 155.6, 3.2, 0.22],
      [0.26, 155.75, 3.9, 0.08],
    ]),
  );

const vocalFold = (): Shape =>
  blades(
    [
      [0.28, 155.72, 3.7, 0.14, 0.16],
      [0.2, 155.74, 4.8, 0.16, 0.18],
      [0.1, 155.8, 5.9, 0.1, 0.14],
    ],
    [1, 0, 0],
  );

/** A leaf, its stalk in the notch of the thyroid cartilage, its tip behind the tongue, its edges curled backwards. */
const epiglottis = (): Shape =>
  curvedPlate(
    [
      [0.12, 156.6, 5.7, 0],
      [0.5, 157.4, 5.15, 0.15],
      [1.1, 158.6, 4.4, 0.3],
      [1.32, 159.7, 3.85, 0.35],
      [1.05, 160.5, 3.6, 0.25],
      [0.42, 160.95, 3.5, 0.04],
    ].map(([half, y, z, curl]) => [
      [-half, y, z - curl],
      [0, y, z],
      [half, y, z - curl],
    ]),
    0.1,
    13,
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
      [2.75, 156.5, 3.8, 0.28],
      [2.5, 155.2, 3.7, 0.62],
      [1.95, 153.4, 3.3, 0.92],
      [1.6, 151.9, 3, 0.6],
    ]),
    rods([
      [1.6, 152.7, 3.9, 0.45],
      [0, 152.6, 4.45, 0.42],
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
