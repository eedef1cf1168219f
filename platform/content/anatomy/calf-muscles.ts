/** Muscles of calf, shin and foot. */
import { rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import type { Part } from "./parts.ts";

/**
 * Each row gives an id, an English and a Latin name, its measures, and then one or more lines of
 * points. The points are [x, y, z] at positive x and run from the upper or rear end to the lower
 * or front one; keep that order, because the two tendon values differ from end to end. The soleus
 * is a broad sheet, so it has three lines of three points, from the inner edge to the outer, and
 * no width. Its depth is 0.15 more than that of the gastrocnemius heads, which lie over it.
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
 * A function, so that loading the module only sets up the table and the parts are made when
 * someone asks for them. The whole table goes through, so a new muscle needs no more than a new
 * row.
 */
export const calfMuscles = (): Part[] => rows(CALF);
