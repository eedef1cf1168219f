/** Kidneys with their adrenal glands, and the way of the urine. */
import { blades, bothSides, carve, drum, egg, melt, rough, type Shape } from "../../shapes/field.ts";
import { tube } from "../../shapes/sweep.ts";
import type { Point } from "../../shapes/vectors.ts";
import { group, type Group, pair, part, type Part, solid } from "../parts.ts";

/** The right kidney lies lower by this much, under the liver. */
const LOWER = 2;

/** A bean whose upper end leans back and inward. Vessels and ureter leave through a notch on its inner side. */
export function kidney(lower = 0): Shape {
  const at = (x: number, y: number, z: number): Point => [x + lower * 0.1, y - lower, z];
  const bean = melt(
    1.4,
    egg(at(6.2, 120.2, -3.6), [2.4, 2.9, 2], [-17, -24, 15]),
    egg(at(7.7, 117.6, -2.7), [2.1, 3.6, 2.1], [-17, -24, 8]),
    egg(at(7.5, 115.1, -1.9), [2.5, 3, 2.1], [-17, -24, 10]),
  );
  return rough(carve(bean, 0.7, egg(at(4.9, 117.7, -1.7), [1.5, 1.7, 1.1], [0, -30, 15])), 0.03, 1.3);
}

/** The left gland is a crescent on the kidney's inner edge, the right one a pyramid on its top. */
const adrenalGland = (right: boolean): Shape =>
  rough(
    carve(
      right
        ? melt(0.7, egg([4.6, 121, -3.9], [1.4, 0.8, 0.5], [0, -20, -14]), egg([4.3, 122.1, -3.9], [0.65, 1.2, 0.45]))
        : blades(
            [
              [5.7, 123.5, -3.3, 0.35, 0.22],
              [4.8, 123.1, -3.2, 0.85, 0.36],
              [4.1, 121.8, -2.9, 0.95, 0.38],
              [3.9, 120.3, -2.3, 0.45, 0.25],
            ],
            [0.75, 0, 0.65],
          ),
      0.2,
      kidney(right ? LOWER : 0),
    ),
    0.05,
    0.5,
  );

/** Right kidney and adrenal gland, for the liver, which makes room for them. Both sides, as they lie on the right. */
export const rightKidneys = (): Shape => bothSides(melt(0, kidney(LOWER), adrenalGland(true)));

export const adrenalGlands = (): Part[] =>
  pair(
    "adrenal-gland",
    "Adrenal gland",
    "Glandula suprarenalis",
    "f",
    "gland",
    solid(() => adrenalGland(false), 0.16),
    solid(() => adrenalGland(true), 0.16),
  );

const ureter = (lower: number) => () =>
  tube([
    [5.7, 117.5 - lower, -2.1, 0.6],
    [4.9, 116.9 - lower, -2, 0.66],
    [4.1, 115.2 - lower, -1.5, 0.4],
    [3.7, 110, -0.2, 0.26],
    [4.1, 106.4, 0.5, 0.26],
    [3.5, 104.3, 0.4, 0.26],
    [3.3, 102.6, -0.1, 0.26],
    [3.3, 100.8, -1.3, 0.26],
    [4.8, 97, -2.6, 0.26],
    [4.6, 92.4, -2.6, 0.26],
    [2.2, 90.6, -1.6, 0.24],
  ]);

export const bladder = (): Shape =>
  melt(
    1.8,
    egg([0, 91.7, -0.2], [3.2, 2, 2.6], [22, 0, 0]),
    // The apex points to the symphysis, the floor rests on the prostate.
    egg([0, 91.3, 1.5], [1.9, 1.5, 1.6], [22, 0, 0]),
    drum([0, 89.7, -0.4], [2.2, 1.4, 1.8], 0.8),
  );

/** Through the prostate and the floor of the pelvis, then along the penis to its tip. */
export const URETHRA = [
  [0, 88.4, -0.2, 0.34],
  [0, 86.4, 0, 0.3],
  [0, 84.9, 1.4, 0.3],
  [0, 85.2, 3.8, 0.3],
  [0, 86.2, 6, 0.28],
  [0, 85.4, 7.6, 0.28],
  [0, 81.6, 8.1, 0.28],
  [0, 77.7, 8.1, 0.24],
];

export function urinary(): Group {
  return group(
    "urinary-system",
    "Urinary System",
    "Systema urinarium",
    pair(
      "kidney",
      "Kidney",
      "Ren",
      "m",
      "kidney",
      solid(() => kidney(), 0.3),
      solid(() => kidney(LOWER), 0.3),
    ),
    pair("ureter", "Ureter", "Ureter", "m", "bladder", ureter(0), ureter(LOWER)),
    part("urinary-bladder", "Urinary bladder", "Vesica urinaria", "bladder", solid(bladder, 0.28)),
    part("urethra", "Urethra", "Urethra", "bladder", () => tube(URETHRA, { step: 0.4 })),
  );
}
