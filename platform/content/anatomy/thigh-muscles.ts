/** Muscles of the thigh. */
import { joined } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { muscle } from "../shapes/sweep.ts";
import { outline, rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "./parts.ts";
import type { Part } from "./parts.ts";

/**
 * Describes the thigh muscles as data and turns them into parts. A row holds an id, an English and
 * a Latin name, shape options and one or more lines of points, each running from the upper end of
 * the muscle down to the lower. Rows with a single line state how `wide` the muscle is; rows with
 * several lines take their breadth from the spread of those lines, which have equal numbers of
 * points within a row. `rows` handles the whole table, while the two-headed biceps has a mesh
 * function of its own that goes through `pair`.
 */
const THIGH: readonly Row[] = [
  [
    "sartorius",
    "Sartorius",
    "Musculus sartorius",
    { thick: 1.2, wide: 1.7, depth: SKIN - 0.05, tendons: [0.04, 0.14], tendon: 0.16, rows: 34 },
    [
      [12.5, 99.2, 4.9],
      [10.6, 91, 6.6],
      [6.6, 80, 6],
      [4.2, 67, 2.4],
      [4.7, 55, -1.9],
      [5.2, 48.4, -3],
      [6.3, 43.4, -1.7],
      [8.9, 40.6, 0.6],
    ],
  ],
  [
    "rectus-femoris",
    "Rectus femoris",
    "Musculus rectus femoris",
    { thick: 2.8, wide: 2.6, depth: SKIN, tendons: [0.1, 0.14], peak: 0.45, rows: 30 },
    [
      [11, 95.4, 4.2],
      [11.4, 86, 6],
      [11.2, 72, 6.3],
      [10.8, 61, 4.9],
      [10.6, 54, 3.6],
    ],
  ],
  [
    "vastus-lateralis",
    "Vastus lateralis",
    "Musculus vastus lateralis",
    { thick: 2.9, depth: SKIN + 0.3, tendons: [0.05, 0.1], sides: 30, rows: 28 },
    [
      [13.7, 88.4, 1.1],
      [13.9, 76, 4.5],
      [13.3, 63, 4.2],
      [11.7, 51.6, 3],
    ],
    [
      [15.7, 87.2, -0.8],
      [16.5, 75, 0.6],
      [15.2, 61, 0.8],
      [12.4, 50.2, 2.1],
    ],
    [
      [14.2, 83, -3.2],
      [13.2, 72, -2.7],
      [13.2, 61, -2.6],
      [13.2, 50.6, 0],
    ],
  ],
  [
    "vastus-medialis",
    "Vastus medialis",
    "Musculus vastus medialis",
    { thick: 2.9, tendons: [0.06, 0.07], peak: 0.7, sides: 32, rows: 28 },
    [
      [11.8, 84.6, 1.4],
      [11, 75, 3.6],
      [9.9, 65, 4.4],
      [8.6, 56, 3.7],
      [9.4, 50.2, 2.6],
    ],
    [
      [11.2, 84, 0.5],
      [10.2, 74, 2.6],
      [8.1, 64, 3.7],
      [6.7, 55, 1.6],
      [8.3, 49, 1.7],
    ],
    [
      [10.8, 83, -0.5],
      [10.4, 73.4, 1],
      [9.4, 63, 2.1],
      [7.7, 54.4, -0.5],
      [8.1, 48.4, 0.6],
    ],
  ],
  [
    "vastus-intermedius",
    "Vastus intermedius",
    "Musculus vastus intermedius",
    { thick: 3, wide: 3.2, tendons: [0.04, 0.1] },
    [
      [12.4, 86, 1],
      [11.6, 75, 2.6],
      [10.9, 62, 2.4],
      [10.5, 52.4, 2.2],
    ],
  ],
  [
    "adductor-brevis",
    "Adductor brevis",
    "Musculus adductor brevis",
    { thick: 2.2, tendon: 0.5, tendons: [0.04, 0.04] },
    [
      [2.6, 89.6, 3.2],
      [7, 86, 1.6],
      [11.4, 83, -1.2],
    ],
    [
      [2.2, 87.4, 2.6],
      [6, 80.6, 1.6],
      [11.2, 73, -0.4],
    ],
  ],
  [
    "adductor-longus",
    "Adductor longus",
    "Musculus adductor longus",
    { thick: 2.4, tendons: [0.12, 0.1], tendon: 0.3 },
    [
      [2.2, 90.8, 4.6],
      [6.2, 84.6, 4.6],
      [10.4, 75, -0.7],
    ],
    [
      [1.6, 89.2, 4.3],
      [4.3, 79.4, 2.8],
      [10.2, 66, -0.7],
    ],
  ],
  [
    "pectineus",
    "Pectineus",
    "Musculus pectineus",
    { thick: 1.5, depth: SKIN + 0.3 },
    [
      [5.8, 93.2, 3.8],
      [8.6, 88.6, 3.8],
      [11.0, 82.4, -0.6],
    ],
    [
      [3.2, 92.0, 4.6],
      [7.0, 86.4, 4.4],
      [10.8, 79.4, -0.4],
    ],
  ],
  [
    "adductor-magnus",
    "Adductor magnus",
    "Musculus adductor magnus",
    { thick: 3.6, tendon: 0.4, tendons: [0.04, 0.06], sides: 32 },
    [
      [3.6, 86.4, -0.6],
      [8.0, 84.6, -2.0],
      [12.2, 83, -2.2],
    ],
    [
      [3.0, 86, 1.0],
      [6.2, 77, -0.6],
      [11.2, 69, -0.8],
    ],
    [
      [4.0, 85, -1.4],
      [5.0, 72, -1.0],
      [10.2, 58, -1.0],
    ],
    [
      [5.4, 84.0, -3.4],
      [5.4, 70, -4.4],
      [8.0, 51.4, -2.4],
    ],
  ],
  [
    "gracilis",
    "Gracilis",
    "Musculus gracilis",
    { thick: 1.5, wide: 1.7, depth: SKIN, tendons: [0.06, 0.34], tendon: 0.2, peak: 0.35, rows: 34 },
    [
      [1.8, 87.8, 3],
      [3.4, 76, 0.6],
      [4.7, 62, -1.8],
      [5.2, 50, -4],
      [5.9, 45.2, -3.6],
      [7, 41.6, -1.9],
      [8.8, 39.8, 0.2],
    ],
  ],
  [
    "semitendinosus",
    "Semitendinosus",
    "Musculus semitendinosus",
    { thick: 2.6, wide: 2, depth: SKIN, tendon: 0.16, tendons: [0.06, 0.56], peak: 0.22, rows: 34 },
    [
      [6, 84.5, -5],
      [7.8, 74.6, -7.2],
      [8.3, 64.5, -6.9],
      [7.4, 54.5, -6.4],
      [6.2, 47.4, -5.4],
      [6.4, 42.6, -3.7],
      [8.6, 39.1, -0.2],
    ],
  ],
  [
    "semimembranosus",
    "Semimembranosus",
    "Musculus semimembranosus",
    { thick: 3.4, wide: 3, depth: SKIN + 0.3, tendon: 0.25, tendons: [0.22, 0.1], peak: 0.66, rows: 28 },
    [
      [6.6, 85, -4.8],
      [5.6, 72, -5.2],
      [7.2, 60, -4.3],
      [7.8, 50.6, -5.1],
      [7.7, 43, -4.1],
    ],
  ],
];

/** The long head from the pelvis and the short one from the femur, which share a tendon. */
const bicepsFemoris = (): Mesh =>
  joined([
    muscle(
      outline().body,
      [
        [
          [6.8, 84.6, -5],
          [10.2, 74, -7],
          [12.4, 61, -5.3],
          [13.7, 50, -4.7],
          [14, 41.6, -3.8],
        ],
      ],
      { thick: 3.8, wide: 2.8, depth: SKIN, tendon: 0.18, tendons: [0.08, 0.16], rows: 28 },
    ),
    muscle(
      outline().body,
      [
        [
          [12.4, 75, -1.9],
          [12.8, 66, -2.5],
          [13.3, 56, -3],
          [13.9, 42, -3.7],
        ],
      ],
      { thick: 2.4, wide: 1.2, tendons: [0.04, 0.2] },
    ),
  ]);

/**
 * The biceps can't be a row, since a row carries one set of options and its two heads differ: the
 * long one is 3.8 thick and 2.8 wide, the short one 2.4 and 1.2. Their lines end at (14, 41.6,
 * -3.8) and (13.9, 42, -3.7), close enough for the joined meshes to look like one tendon, so move
 * both ends together. `pair` gets the function itself, not its result, and `outline()` is called
 * only when that function runs. The table's muscles come first in the list and the biceps after
 * them.
 */
export const thighMuscles = (): Part[] => [
  ...rows(THIGH),
  ...pair("biceps-femoris", "Biceps femoris", "Musculus biceps femoris", "m", "muscle", bicepsFemoris),
];
