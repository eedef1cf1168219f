/** Muscles of the thigh. */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { muscle } from "../../shapes/sweep.ts";
import { outline, rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";
import { allTendon, strand } from "./tendons.ts";

/**
 * Each row gives one set of shape options and then one or more lines of [x, y, z], drawn from the
 * upper end down, so y falls along every line. Lines of one row have equally many points; a point
 * added to one line belongs in its neighbours too. A row with a single line states its breadth in
 * wide, while rows with several lines leave that to the lines. Where depth is given it is an
 * offset from SKIN and moves with that constant. Sartorius, gracilis and the cord of
 * semitendinosus end one below the other, at y 40.3, 39.5 and 38.5.
 */
const THIGH: readonly Row[] = [
  [
    "sartorius",
    "Sartorius",
    "Musculus sartorius",
    { thick: 1.2, wide: 1.5, depth: SKIN - 0.05, tendons: [0.04, 0.3], tendon: 0.18, peak: 0.4, rows: 38 },
    [
      [12.5, 99.2, 4.9],
      [10, 92, 6.7],
      [7.3, 85, 6.8],
      [5.2, 76, 4.9],
      [4.2, 66, 2],
      [4.8, 55, -1.3],
      [5.2, 48.4, -2.1],
      [6.15, 43.4, -1.3],
      [7.5, 41.9, -0.3],
      [8.85, 40.8, 0.4],
      [9.9, 40.3, 0.8],
    ],
  ],
  [
    "rectus-femoris",
    "Rectus femoris",
    "Musculus rectus femoris",
    { thick: 2.8, wide: 2.5, depth: SKIN, tendons: [0.1, 0.14], peak: 0.4, rows: 30 },
    [
      [11, 95.4, 3.9],
      [12, 86.8, 5.8],
      [11.3, 72, 6.3],
      [10.8, 61, 4.9],
      [10.6, 54, 3.6],
    ],
  ],
  [
    "vastus-lateralis",
    "Vastus lateralis",
    "Musculus vastus lateralis",
    { thick: 2.9, depth: SKIN + 0.3, tendons: [0.03, 0.1], sides: 30, rows: 28 },
    [
      [12.8, 91.2, 2],
      [13.6, 84, 3.1],
      [13.9, 76, 4.7],
      [13.7, 63, 4],
      [11.7, 50.6, 2.6],
    ],
    [
      [14.8, 91, 1.2],
      [15.6, 84, 0.6],
      [16.5, 75, 0.9],
      [15.3, 61, 1],
      [11.9, 49.6, 2.6],
    ],
    [
      [15.7, 88, -0.6],
      [14.2, 81, -2.2],
      [13.1, 72, -2.5],
      [13.3, 61, -2],
      [12.5, 49.6, 1.6],
    ],
  ],
  [
    "vastus-medialis",
    "Vastus medialis",
    "Musculus vastus medialis",
    { thick: 2.9, tendons: [0.03, 0.07], peak: 0.65, sides: 32, rows: 30 },
    [
      [11.8, 88, 1.5],
      [10.4, 75, 3.2],
      [9.4, 65, 4.1],
      [8.3, 56, 3.8],
      [9.2, 50.2, 2.6],
    ],
    [
      [11, 86.6, 0.9],
      [9.4, 74, 2.2],
      [7.3, 64, 3.1],
      [6.3, 55, 1.6],
      [8.2, 49.4, 2.3],
    ],
    [
      [10.7, 84, -0.2],
      [10.2, 73.4, 0],
      [9.5, 63, 0],
      [7.9, 54.4, -0.8],
      [7.7, 49.6, 1.5],
    ],
  ],
  [
    "vastus-intermedius",
    "Vastus intermedius",
    "Musculus vastus intermedius",
    { thick: 2.4, tendons: [0.02, 0.12], peak: 0.35 },
    [
      [11.8, 88.4, 1.4],
      [10.8, 75, 2.1],
      [8.6, 62, 1.6],
      [8.5, 52.8, 1.6],
    ],
    [
      [12.6, 89, 1.6],
      [12, 75, 2.8],
      [11.1, 62, 2.7],
      [10.5, 52.4, 2.2],
    ],
    [
      [13.6, 87.2, 0.6],
      [13.4, 75, 2],
      [13.2, 62, 1.4],
      [12.6, 52.8, 1.5],
    ],
  ],
  [
    "adductor-brevis",
    "Adductor brevis",
    "Musculus adductor brevis",
    { thick: 2, tendon: 0.3, tendons: [0.04, 0.06] },
    [
      [2.6, 89.6, 3.2],
      [6.6, 87.3, 1.7],
      [11.7, 83, -1.8],
    ],
    [
      [2.2, 87.4, 2.6],
      [6, 80.6, 1.2],
      [11.5, 73, -1],
    ],
  ],
  [
    "adductor-longus",
    "Adductor longus",
    "Musculus adductor longus",
    { thick: 2.4, tendons: [0.12, 0.12], tendon: 0.25 },
    [
      [2.2, 90.8, 4.6],
      [6.2, 84.6, 4.4],
      [11, 74, -0.9],
    ],
    [
      [1.6, 89.2, 4.3],
      [4.3, 79.4, 2.8],
      [10.6, 64, -0.9],
    ],
  ],
  [
    "pectineus",
    "Pectineus",
    "Musculus pectineus",
    { thick: 1.6, tendon: 0.25 },
    [
      [5.8, 93, 3.6],
      [8.4, 88.6, 2.6],
      [11.4, 83.4, -1.4],
    ],
    [
      [3.2, 91.8, 4.4],
      [6.8, 86.4, 3],
      [11.3, 80.4, -1.2],
    ],
  ],
  [
    "adductor-magnus",
    "Adductor magnus",
    "Musculus adductor magnus",
    { thick: 3.3, tendon: 0.35, tendons: [0.04, 0.06], sides: 32 },
    [
      [3.6, 86.4, -0.6],
      [8.0, 84.6, -2.4],
      [12.4, 83, -2.6],
    ],
    [
      [3.4, 85.8, 0.4],
      [6.4, 77, -1.4],
      [12.3, 70, -2.3],
    ],
    [
      [4.2, 85, -1.4],
      [5.2, 71, -1.3],
      [11, 58, -1.8],
    ],
    [
      [5.4, 84.0, -3.2],
      [5.7, 70, -2.9],
      [7.2, 51.6, -2.8],
    ],
  ],
  [
    "gracilis",
    "Gracilis",
    "Musculus gracilis",
    { thick: 1.3, wide: 1.4, depth: SKIN, tendons: [0.045, 0.5], tendon: 0.2, peak: 0.26, rows: 38 },
    [
      [1.8, 87.8, 3],
      [3.1, 76, 0.2],
      [4.4, 62, -2.4],
      [5, 50, -4],
      [5.5, 45.4, -3.3],
      [6.85, 41.8, -2],
      [7.7, 40.5, -0.8],
      [8.9, 39.9, 0.3],
      [9.9, 39.5, 0.7],
    ],
  ],
  [
    "semimembranosus",
    "Semimembranosus",
    "Musculus semimembranosus",
    { thick: 3.3, wide: 2.1, depth: SKIN + 1.2, tendon: 0.25, tendons: [0.22, 0.24], peak: 0.56, rows: 28 },
    [
      [6.8, 84.9, -4.8],
      [6.2, 78, -4.6],
      [6.3, 71, -4.9],
      [7.8, 60, -4.7],
      [7.5, 51.6, -5.6],
      [6.5, 46.8, -4.9],
      [7, 43.4, -3.8],
    ],
  ],
];

/** Half belly, half cord: below the middle of the thigh only its tendon is left. */
const semitendinosus = (): Mesh =>
  joined([
    muscle(
      outline().body,
      [
        [
          [6, 84.5, -5],
          [7.1, 74.6, -7.1],
          [7.6, 66, -7],
          [7.3, 58, -6.8],
        ],
      ],
      { thick: 2.4, wide: 1.9, depth: SKIN, tendon: 0.16, tendons: [0.08, 0.22], peak: 0.42, rows: 24 },
    ),
    allTendon(
      strand(
        (point) => point,
        [
          [7.5, 61, -6.75],
          [6.8, 54.5, -6.7],
          [5.8, 47.6, -5.4],
          [6.2, 42.8, -3.7],
          [7.35, 40.7, -2.2],
          [7.9, 39.5, -1],
          [8.85, 38.9, 0.1],
          [9.8, 38.5, 0.7],
        ],
        0.27,
      ),
    ),
  ]);

/** The long head from the pelvis and the short one from the femur, which share a tendon. */
const bicepsFemoris = (): Mesh =>
  joined([
    muscle(
      outline().body,
      [
        [
          [6.9, 84.6, -5],
          [11.2, 74, -6.9],
          [12.9, 61, -5.6],
          [14.7, 50, -5.1],
          [14.6, 46, -4.1],
          [14, 41.6, -3.8],
        ],
      ],
      { thick: 3.6, wide: 2.5, depth: SKIN, tendon: 0.18, tendons: [0.08, 0.16], rows: 28 },
    ),
    muscle(
      outline().body,
      [
        [
          [12.9, 76.5, -2.5],
          [12.6, 66, -3],
          [13.2, 56, -3.9],
          [14.2, 48.5, -4.3],
          [14.2, 41.8, -3.8],
        ],
      ],
      { thick: 1.9, wide: 1.1, tendons: [0.04, 0.2] },
    ),
  ]);

/**
 * A row has room for one set of options, so the last two muscles, whose two pieces differ in
 * thickness or in kind, are joined from separate meshes. Both functions are handed over uncalled:
 * making this list does not yet build their meshes. Their pieces have to overlap or meet to look
 * whole. The belly of semitendinosus is drawn down to y 58 and its cord starts at y 61, and the
 * heads of biceps femoris end at [14, 41.6, -3.8] and [14.2, 41.8, -3.8]. Whoever moves one piece
 * must move the other.
 */
export const thighMuscles = (): Part[] => [
  ...rows(THIGH),
  ...pair("semitendinosus", "Semitendinosus", "Musculus semitendinosus", "m", "muscle", semitendinosus),
  ...pair("biceps-femoris", "Biceps femoris", "Musculus biceps femoris", "m", "muscle", bicepsFemoris),
];
