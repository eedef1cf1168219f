/** Muscles between pelvis and thigh. */
import { rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { group } from "./parts.ts";
import type { Group, Part } from "./parts.ts";

/**
 * Each row holds an id, an English name, a Latin name, options, and then one or more lists of [x,
 * y, z] points, with y as height and z growing towards the front. Lists in one row have equal
 * point counts and lie side by side in order, so add or drop a point in all of them together. Rows
 * with a single list give a wide value; rows with several leave it out. The gemelli must stay on
 * either side of the obturator internus: at their outer ends the heights run 91, then 90.7 to
 * 90.1, then 89.7, so move these three rows together.
 */
const HIP: readonly Row[] = [
  [
    "gluteus-maximus",
    "Gluteus maximus",
    "Musculus gluteus maximus",
    { thick: 4, depth: SKIN + 0.3, tendons: [0.04, 0.12], sides: 40, rows: 24 },
    [
      [5.2, 103.4, -9.4],
      [9.6, 99.8, -10.4],
      [14.4, 93.4, -5.8],
      [16.6, 86, -1.8],
    ],
    [
      [2.8, 100, -10.6],
      [8.4, 95.4, -12.4],
      [13.9, 88.6, -7.4],
      [16.4, 81.4, -2],
    ],
    [
      [1.8, 95.6, -11],
      [7, 90.6, -12.6],
      [12.3, 85, -8.2],
      [15.6, 77.6, -2.2],
    ],
    [
      [1.4, 91.4, -10.4],
      [5.6, 86.4, -11.2],
      [10.4, 82.4, -8],
      [13.4, 75.4, -2.2],
    ],
  ],
  [
    "gluteus-medius",
    "Gluteus medius",
    "Musculus gluteus medius",
    { thick: 2.3, depth: SKIN + 0.2, tendons: [0.04, 0.14], sides: 32 },
    [
      [6.7, 103.2, -9.5],
      [10.8, 97, -8],
      [15, 89.6, -3.2],
    ],
    [
      [12, 105.6, -4],
      [14.9, 99.2, -4.4],
      [15.6, 88.6, -2],
    ],
    [
      [14.6, 104.4, 0.4],
      [15.9, 98, -0.2],
      [15.7, 88.4, -0.8],
    ],
    [
      [13.4, 101, 3.6],
      [14.6, 96, 2.2],
      [15.4, 88.8, 0.4],
    ],
  ],
  [
    "tensor-fasciae-latae",
    "Tensor fasciae latae",
    "Musculus tensor fasciae latae",
    { thick: 1.7, depth: SKIN, tendons: [0.05, 0.16], peak: 0.55, sides: 22 },
    [
      [12.5, 99.6, 5],
      [13.5, 93.6, 5],
      [15.9, 86.6, 3.2],
      [16.9, 81.6, 1.8],
    ],
    [
      [13.7, 102, 3.4],
      [15.2, 94.6, 2.6],
      [17, 86.6, 0.8],
      [17.2, 81.2, 0.2],
    ],
  ],
  [
    "gluteus-minimus",
    "Gluteus minimus",
    "Musculus gluteus minimus",
    { thick: 1.5, tendons: [0.04, 0.2], sides: 30 },
    [
      [8.5, 98.4, -6.2],
      [11.6, 95, -4.8],
      [14.7, 90.4, -1],
    ],
    [
      [11.9, 101, -4.4],
      [13, 96.6, -3],
      [14.9, 90.2, -0.6],
    ],
    [
      [13.9, 102.2, -0.6],
      [13.9, 96.4, 0],
      [15, 90, 0],
    ],
    [
      [13.9, 100, 2.8],
      [13.9, 95.8, 2],
      [15.1, 89.6, 0.5],
    ],
  ],
  [
    "piriformis",
    "Piriformis",
    "Musculus piriformis",
    { thick: 1.6, tendons: [0.04, 0.24], sides: 20 },
    [
      [2.2, 98.4, -6.6],
      [6.2, 96.4, -6.9],
      [10.6, 93.3, -5.6],
      [13.5, 91.8, -2.7],
    ],
    [
      [2, 95.2, -8.3],
      [6, 93.7, -7.8],
      [10.2, 92.1, -6.1],
      [13.5, 91.5, -3],
    ],
  ],
  [
    "obturator-internus",
    "Obturator internus",
    "Musculus obturatorius internus",
    { thick: 0.9, tendons: [0.05, 0.34], tendon: 0.5, sides: 22, rows: 26 },
    [
      [4.7, 91, 2.2],
      [4.8, 89.8, -3],
      [6.3, 88.8, -5.6],
      [9.6, 89.8, -4.7],
      [12.8, 90.7, -3.3],
    ],
    [
      [2.2, 88.5, 3.1],
      [3.9, 88.4, -2.4],
      [6.1, 88.2, -5.8],
      [9.6, 89.3, -4.7],
      [12.8, 90.4, -3.3],
    ],
    [
      [3.3, 85.4, 0.9],
      [4.1, 86.6, -2.8],
      [6, 87.6, -5.6],
      [9.6, 88.8, -4.7],
      [12.8, 90.1, -3.3],
    ],
  ],
  [
    "gemellus-superior",
    "Gemellus superior",
    "Musculus gemellus superior",
    { thick: 0.8, wide: 0.45, tendons: [0.06, 0.14], tendon: 0.4, rows: 14, sides: 12 },
    [
      [6.6, 90.1, -5.7],
      [9.4, 90.5, -4.7],
      [12.8, 91, -3.3],
    ],
  ],
  [
    "gemellus-inferior",
    "Gemellus inferior",
    "Musculus gemellus inferior",
    { thick: 0.8, wide: 0.5, tendons: [0.06, 0.14], tendon: 0.4, rows: 14, sides: 12 },
    [
      [6.9, 87.1, -5.8],
      [9.7, 88.3, -4.8],
      [12.7, 89.7, -3.4],
    ],
  ],
  [
    "quadratus-femoris",
    "Quadratus femoris",
    "Musculus quadratus femoris",
    { thick: 1, tendons: [0.06, 0.08] },
    [
      [7.2, 87.4, -4.2],
      [10, 87.6, -4.3],
      [12.8, 87.8, -3.6],
    ],
    [
      [6.8, 84.2, -4],
      [9.8, 84.4, -4.2],
      [12.4, 84.8, -3],
    ],
  ],
];

/**
 * These two rows stand apart from HIP because they are wrapped in a group of their own. They must
 * keep meeting at the thigh: the psoas ends at [11.2, 85.6, -2], inside the span of the five
 * iliacus ends, x 10.9 to 11.3, y 85.4 to 86.1 and z -2.2 to -1.6. Both first come forward and
 * then turn back; the psoas goes from z -3.4 to 3.4 at its fifth point and then to -2. Dropping
 * that fifth point would take away the bend over the front of the pelvis.
 */
const ILIOPSOAS: readonly Row[] = [
  [
    "psoas-major",
    "Psoas major",
    "Musculus psoas major",
    { thick: 3, wide: 2.1, tendons: [0.05, 0.32], tendon: 0.24, peak: 0.4, rows: 30 },
    [
      [2.9, 120, -3.4],
      [4.2, 112, -2.6],
      [5.4, 105, -1.4],
      [6.8, 99, 1.4],
      [8.2, 94.2, 3.4],
      [9.9, 89.4, 2.1],
      [11.2, 85.6, -2],
    ],
  ],
  [
    "iliacus",
    "Iliacus",
    "Musculus iliacus",
    { thick: 1.6, tendons: [0.03, 0.2], tendon: 0.3, sides: 26, rows: 22 },
    [
      [11.5, 100.6, 2.9],
      [10, 96.4, 3.8],
      [10.7, 91.4, 3.3],
      [11.3, 85.4, -1.6],
    ],
    [
      [13, 104, 1.6],
      [9.9, 96.9, 3.5],
      [10.7, 91.9, 3.3],
      [11.2, 85.6, -1.8],
    ],
    [
      [12.3, 105.2, -2.6],
      [9.5, 97.6, 2.4],
      [10.5, 92.2, 3.5],
      [11.1, 85.8, -2],
    ],
    [
      [9, 103.2, -5.3],
      [8.7, 98.7, -0.6],
      [10.3, 92.5, 3.6],
      [11, 86, -2.1],
    ],
    [
      [7.3, 101, -4.4],
      [8.3, 97.6, -0.2],
      [10.1, 92.7, 3.7],
      [10.9, 86.1, -2.2],
    ],
  ],
];

/**
 * The HIP parts are spread flat into the list, while psoas and iliacus go in as one entry under
 * the id "iliopsoas". A caller therefore gets parts and a group mixed and has to handle both. The
 * group's id has to differ from the ids of its members, "psoas-major" and "iliacus".
 */
export const hipMuscles = (): (Part | Group)[] => [
  ...rows(HIP),
  group("iliopsoas", "Iliopsoas", "Musculus iliopsoas", rows(ILIOPSOAS)),
];
