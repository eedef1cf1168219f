/** Muscles of hip, thigh, calf and foot. */
import { rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import type { Part } from "./parts.ts";

/**
 * A broad muscle is given as several lists side by side, a slender one as a single list with a
 * wide value. Gluteus maximus has four lists from top to bottom, starting at heights 103.6, 100,
 * 95.6 and 91.4 and ending at 86.4, 81.6, 77.6 and 74.6; swapping two of them would break that
 * order. The lists of one row need the same number of points, so that the points match across it.
 * Depths are written relative to SKIN, so changing SKIN moves the three outer muscles together and
 * keeps their offsets of 0.3, 0.2 and 0. Iliopsoas and piriformis set no depth.
 */
const HIP: readonly Row[] = [
  [
    "gluteus-maximus",
    "Gluteus maximus",
    "Musculus gluteus maximus",
    { thick: 4.0, depth: SKIN + 0.3, tendons: [0.04, 0.12], sides: 40, rows: 24 },
    [
      [4.6, 103.6, -9.8],
      [9.6, 100, -10.6],
      [14.2, 93.6, -6.2],
      [15.6, 86.4, -2.0],
    ],
    [
      [2.8, 100, -10.8],
      [8.4, 95.4, -12.6],
      [13.8, 88.8, -7.6],
      [15.2, 81.6, -1.8],
    ],
    [
      [1.8, 95.6, -11.2],
      [7.0, 90.6, -12.8],
      [12.2, 85.2, -8.2],
      [14.2, 77.6, -1.8],
    ],
    [
      [1.4, 91.4, -10.6],
      [5.6, 86.4, -11.2],
      [10.4, 82.4, -8.0],
      [13.2, 74.6, -2.0],
    ],
  ],
  [
    "gluteus-medius",
    "Gluteus medius",
    "Musculus gluteus medius",
    { thick: 2.4, depth: SKIN + 0.2, tendons: [0.04, 0.14], sides: 30 },
    [
      [6.6, 103.4, -8.6],
      [11.4, 98, -8.0],
      [14.7, 91.4, -3.4],
    ],
    [
      [11.4, 106.0, -4.6],
      [14.6, 99.4, -4.4],
      [15.1, 91.4, -2.4],
    ],
    [
      [14.4, 104.6, 0.6],
      [15.6, 98, 0.0],
      [15.3, 91.2, -1.0],
    ],
    [
      [13.4, 101.0, 3.8],
      [14.8, 96.2, 2.4],
      [15.2, 90.8, 0.0],
    ],
  ],
  [
    "tensor-fasciae-latae",
    "Tensor fasciae latae",
    "Musculus tensor fasciae latae",
    { thick: 1.6, wide: 1.5, depth: SKIN, tendons: [0.06, 0.14] },
    [
      [13.0, 100.6, 4.6],
      [15.0, 94, 3.6],
      [16.6, 85, 1.2],
      [16.9, 79, 0.4],
    ],
  ],
  [
    "iliopsoas",
    "Iliopsoas",
    "Musculus iliopsoas",
    { thick: 2.3, wide: 2.1, tendons: [0.05, 0.2] },
    [
      [2.9, 120, -3.6],
      [4.4, 110, -1.6],
      [7.2, 101, 1.8],
      [9.6, 93.8, 3.0],
      [11.0, 85.2, -1.6],
    ],
  ],
  [
    "piriformis",
    "Piriformis",
    "Musculus piriformis",
    { thick: 1.3, wide: 1.1 },
    [
      [2.6, 99, -8.2],
      [7.6, 96, -7.4],
      [13.0, 91.4, -2.8],
    ],
  ],
];

/**
 * Several rows depend on each other's end points. The rectus and the three vasti all end between
 * heights 48.6 and 51 at the front of the knee, and sartorius, gracilis and semitendinosus end
 * together on the inner side of the shin, between 39.2 and 39.8. Adductor magnus is a fan: its
 * four lists start within 2.4 of each other in height but end at 83, 69, 58 and 51.4, so their
 * order from top to bottom matters. Sartorius has the smallest depth, SKIN - 0.05, as it crosses
 * over its neighbours; vastus intermedius, adductor brevis and adductor magnus set none.
 */
const THIGH: readonly Row[] = [
  [
    "sartorius",
    "Sartorius",
    "Musculus sartorius",
    { thick: 1.2, wide: 1.7, depth: SKIN - 0.05, tendons: [0.04, 0.12], rows: 36 },
    [
      [12.6, 99.2, 5.0],
      [10.4, 91, 6.6],
      [6.2, 79, 5.8],
      [3.9, 66, 2.0],
      [4.9, 52, -3.4],
      [7.0, 44, -3.2],
      [9.2, 39.2, 0.4],
    ],
  ],
  [
    "rectus-femoris",
    "Rectus femoris",
    "Musculus rectus femoris",
    { thick: 2.8, wide: 2.8, depth: SKIN, tendons: [0.1, 0.16], rows: 30 },
    [
      [11.4, 95.6, 4.4],
      [11.4, 86, 6.0],
      [11.2, 72, 6.3],
      [10.7, 60, 5.2],
      [10.4, 50.2, 3.6],
    ],
  ],
  [
    "vastus-lateralis",
    "Vastus lateralis",
    "Musculus vastus lateralis",
    { thick: 2.9, depth: SKIN, tendons: [0.06, 0.1], sides: 30, rows: 28 },
    [
      [13.9, 87.4, 1.0],
      [14.0, 76, 4.4],
      [13.4, 63, 4.2],
      [11.6, 50.8, 3.2],
    ],
    [
      [15.0, 87, -1.6],
      [16.4, 75, 0.6],
      [15.2, 62, 0.8],
      [12.4, 50.2, 2.2],
    ],
    [
      [13.6, 82, -3.4],
      [15.2, 72, -3.2],
      [14.6, 61, -2.0],
      [13.2, 50.4, 0.8],
    ],
  ],
  [
    "vastus-medialis",
    "Vastus medialis",
    "Musculus vastus medialis",
    { thick: 2.9, depth: SKIN, tendons: [0.06, 0.08], sides: 28, rows: 24 },
    [
      [10.8, 84, 2.6],
      [9.0, 68, 4.6],
      [8.0, 56, 4.0],
      [9.4, 49.6, 3.2],
    ],
    [
      [10.2, 80, 0.6],
      [6.6, 66, 1.8],
      [5.6, 54.4, 1.0],
      [8.2, 48.6, 1.8],
    ],
  ],
  [
    "vastus-intermedius",
    "Vastus intermedius",
    "Musculus vastus intermedius",
    { thick: 3.2, wide: 3.6, tendons: [0.04, 0.1] },
    [
      [12.2, 86, 1.2],
      [11.6, 75, 2.6],
      [10.9, 62, 2.6],
      [10.4, 51, 2.2],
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
    { thick: 2.3, depth: SKIN + 0.1, tendons: [0.1, 0.1] },
    [
      [1.6, 91.0, 4.6],
      [6.2, 84.6, 5.0],
      [9.8, 75, 1.2],
    ],
    [
      [1.4, 89.4, 4.2],
      [4.4, 79.4, 3.4],
      [9.8, 66, 0.4],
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
    { thick: 1.5, wide: 1.7, depth: SKIN, tendons: [0.06, 0.25], rows: 30 },
    [
      [1.8, 88, 3.0],
      [3.5, 76, 0.6],
      [4.8, 62, -2.0],
      [5.8, 49, -4.2],
      [8.4, 39.8, -0.6],
    ],
  ],
  [
    "biceps-femoris",
    "Biceps femoris",
    "Musculus biceps femoris",
    { thick: 3.8, wide: 2.9, depth: SKIN, tendon: 0.3, tendons: [0.06, 0.12], rows: 28 },
    [
      [6.6, 84.8, -5.4],
      [10.4, 74, -7.2],
      [12.8, 61, -5.2],
      [13.8, 49, -4.6],
      [14.1, 42.0, -3.8],
    ],
  ],
  [
    "semitendinosus",
    "Semitendinosus",
    "Musculus semitendinosus",
    { thick: 2.6, wide: 2.0, depth: SKIN, tendons: [0.06, 0.3], rows: 28 },
    [
      [5.8, 84.4, -5.4],
      [7.8, 74, -7.4],
      [8.4, 60, -6.8],
      [6.9, 48, -5.6],
      [8.6, 39.4, -0.8],
    ],
  ],
  [
    "semimembranosus",
    "Semimembranosus",
    "Musculus semimembranosus",
    { thick: 3.6, wide: 2.8, depth: SKIN, tendon: 0.3, tendons: [0.15, 0.08], rows: 28 },
    [
      [6.4, 85, -5.0],
      [5.4, 72, -5.4],
      [6.8, 60, -4.2],
      [7.3, 50, -4.8],
      [7.8, 43.0, -4.0],
    ],
  ],
];

/**
 * Muscles that run on into the foot need extra points at the ankle, where their path turns from
 * down to forward. Tibialis anterior passes in front, from z -0.2 at height 11 to 4.2 at height
 * 3.8, while fibularis longus stays behind at z -4.3 at height 8.6 before it comes forward to 2.
 * Without the points between, the path would cut straight through the ankle. The heads of
 * gastrocnemius are two rows with ids of their own and end at 24.4 and 26. Soleus lies under them,
 * 0.15 deeper than SKIN, and goes on down to about 14. The last two rows lie wholly within the
 * foot, at height 4.8 or lower.
 */
const CALF: readonly Row[] = [
  [
    "tibialis-anterior",
    "Tibialis anterior",
    "Musculus tibialis anterior",
    { thick: 2.2, wide: 1.5, depth: SKIN, tendons: [0.04, 0.42], rows: 28 },
    [
      [12.4, 42.0, -0.2],
      [12.9, 34, 0.6],
      [12.0, 23, 0.4],
      [10.4, 11, -0.2],
      [9.5, 6.6, 1.2],
      [9.4, 3.8, 4.2],
    ],
  ],
  [
    "extensor-digitorum-longus",
    "Extensor digitorum longus",
    "Musculus extensor digitorum longus",
    { thick: 1.6, wide: 1.0, depth: SKIN, tendons: [0.04, 0.42], rows: 28 },
    [
      [13.9, 41, -1.6],
      [14.5, 32, -1.2],
      [13.3, 20, -0.8],
      [11.9, 9.6, -0.2],
      [11.6, 6.6, 2.6],
      [12.4, 4.0, 8.2],
    ],
  ],
  [
    "fibularis-longus",
    "Fibularis longus",
    "Musculus fibularis longus",
    { thick: 1.8, wide: 1.1, depth: SKIN, tendons: [0.04, 0.42], rows: 28 },
    [
      [14.4, 41, -3.0],
      [15.4, 32, -3.4],
      [14.4, 20, -3.6],
      [13.2, 8.6, -4.3],
      [13.4, 4.4, -3.0],
      [13.6, 2.4, 2.0],
    ],
  ],
  [
    "gastrocnemius-medial",
    "Gastrocnemius, medial head",
    "Caput mediale musculi gastrocnemii",
    { thick: 2.9, wide: 2.4, depth: SKIN, tendons: [0.06, 0.1] },
    [
      [8.8, 49.6, -4.2],
      [8.7, 42, -6.2],
      [8.7, 33.4, -6.8],
      [10.0, 24.4, -6.4],
    ],
  ],
  [
    "gastrocnemius-lateral",
    "Gastrocnemius, lateral head",
    "Caput laterale musculi gastrocnemii",
    { thick: 2.7, wide: 2.3, depth: SKIN, tendons: [0.06, 0.1] },
    [
      [12.2, 49.6, -4.2],
      [12.5, 42, -6.2],
      [12.5, 34.6, -6.8],
      [11.3, 26.0, -6.5],
    ],
  ],
  [
    "soleus",
    "Soleus",
    "Musculus soleus",
    { thick: 2.0, depth: SKIN + 0.15, tendons: [0.05, 0.14], sides: 26 },
    [
      [7.8, 35, -3.4],
      [7.1, 26, -4.2],
      [9.6, 14.4, -5.0],
    ],
    [
      [10.6, 37, -4.6],
      [10.6, 26, -6.0],
      [10.7, 14, -5.4],
    ],
    [
      [14.0, 38, -4.4],
      [14.4, 27, -4.8],
      [11.8, 14.4, -5.0],
    ],
  ],
  [
    "tibialis-posterior",
    "Tibialis posterior",
    "Musculus tibialis posterior",
    { thick: 1.5, wide: 1.3, tendons: [0.05, 0.3] },
    [
      [12.2, 38, -3.2],
      [11.8, 26, -3.2],
      [9.6, 11, -4.2],
      [8.4, 5.6, -2.6],
      [9.0, 4.0, 2.0],
    ],
  ],
  [
    "abductor-hallucis",
    "Abductor hallucis",
    "Musculus abductor hallucis",
    { thick: 1.3, wide: 0.9, tendons: [0.06, 0.3] },
    [
      [9.4, 2.0, -6.0],
      [8.6, 2.0, 1.2],
      [9.9, 1.6, 9.8],
    ],
  ],
  [
    "extensor-digitorum-brevis",
    "Extensor digitorum brevis",
    "Musculus extensor digitorum brevis",
    { thick: 1.0, wide: 1.1, tendons: [0.06, 0.3] },
    [
      [12.7, 4.8, -0.6],
      [13.0, 4.6, 3.0],
      [13.0, 3.2, 8.0],
    ],
  ],
];

/**
 * The result is a flat list of parts: iliopsoas is one row here, with a single path from height
 * 120 down to 85.2, so no group is needed. The table is built once on import, but rows runs again
 * on each call.
 */
export const hipMuscles = (): Part[] => rows(HIP);
/**
 * Thigh rows reach past the knee, down to height 39.2, so a change at their lower ends also has to
 * fit the upper ends of the calf rows, which start as high as 49.6.
 */
export const thighMuscles = (): Part[] => rows(THIGH);
/**
 * Calf and foot share this list, so a caller cannot ask for the foot muscles alone; they would
 * need a table of their own, as hip and thigh have.
 */
export const calfMuscles = (): Part[] => rows(CALF);
