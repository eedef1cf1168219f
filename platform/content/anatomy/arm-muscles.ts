/** Muscles of the arm and the ball of the hand. */
import { joined } from "../shapes/mesh.ts";
import { strap } from "../shapes/sweep.ts";
import { rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "./parts.ts";
import type { Part } from "./parts.ts";

/**
 * Each row has an id, two names, settings and one or more lines of places that run from the
 * shoulder side towards the hand. The deltoid has five lines, ordered from front to back, which
 * start far apart and come together near y 133; their spread makes its width. The other rows have
 * a single line and need `wide` for that. Keep the number of places equal among the lines of one
 * muscle.
 */
const ARM: readonly Row[] = [
  [
    "deltoid",
    "Deltoid",
    "Musculus deltoideus",
    { thick: 2.4, depth: SKIN, tendons: [0.04, 0.14], sides: 44, rows: 24 },
    [
      [10.4, 150.7, 3.6],
      [14.7, 147.0, 3.2],
      [18.5, 141.0, 1.3],
      [21.9, 133.2, -2.0],
    ],
    [
      [15.2, 152.1, -1.0],
      [19.8, 149.0, 0.4],
      [22.6, 142, -1.4],
      [22.8, 133.0, -2.9],
    ],
    [
      [18.6, 151.9, -4.2],
      [22.4, 148.4, -4.0],
      [23.6, 141.6, -4.0],
      [22.9, 132.8, -3.6],
    ],
    [
      [17.0, 151.6, -7.6],
      [21.2, 148, -8.0],
      [22.8, 141.4, -6.8],
      [22.7, 133.0, -4.4],
    ],
    [
      [11.2, 149.4, -11.0],
      [16.6, 144.8, -10.4],
      [20.7, 138.8, -8.0],
      [22.2, 132.8, -5.0],
    ],
  ],
  [
    "coracobrachialis",
    "Coracobrachialis",
    "Musculus coracobrachialis",
    { thick: 1.2, wide: 0.9 },
    [
      [15.4, 148.2, -1.6],
      [18, 140, -2.4],
      [20.8, 131, -3.4],
    ],
  ],
  [
    "brachioradialis",
    "Brachioradialis",
    "Musculus brachioradialis",
    { thick: 2.0, wide: 1.3, depth: SKIN, tendons: [0.05, 0.42] },
    [
      [25.0, 124.6, -3.4],
      [27.6, 117.4, -1.9],
      [28.5, 109, -1.0],
      [29.8, 101, -0.6],
      [31.3, 93.8, -0.5],
    ],
  ],
  [
    "pronator-teres",
    "Pronator teres",
    "Musculus pronator teres",
    { thick: 1.4, wide: 0.95, depth: SKIN },
    [
      [21.4, 118.5, -4.1],
      [24.2, 113.6, -1.0],
      [27.8, 106.6, -1.8],
    ],
  ],
  [
    "flexor-carpi-radialis",
    "Flexor carpi radialis",
    "Musculus flexor carpi radialis",
    { thick: 1.5, wide: 0.95, depth: SKIN, tendons: [0.05, 0.45] },
    [
      [21.2, 118.1, -4.2],
      [24.6, 110.4, -0.6],
      [27.6, 101, 0.4],
      [30.4, 92.4, 0.5],
      [31.2, 89.0, 0.5],
    ],
  ],
  [
    "palmaris-longus",
    "Palmaris longus",
    "Musculus palmaris longus",
    { thick: 1.3, wide: 0.75, depth: SKIN, tendons: [0.05, 0.55] },
    [
      [21.0, 118.0, -4.4],
      [23.6, 109.6, -0.8],
      [26.6, 100.6, 0.6],
      [29.8, 92, 0.8],
      [30.4, 88.4, 1.0],
    ],
  ],
  [
    "flexor-carpi-ulnaris",
    "Flexor carpi ulnaris",
    "Musculus flexor carpi ulnaris",
    { thick: 1.7, wide: 1.15, depth: SKIN, tendons: [0.05, 0.3] },
    [
      [21.0, 117.9, -4.9],
      [22.6, 109, -2.6],
      [25.6, 99.4, -1.2],
      [28.4, 91.4, 0.0],
    ],
  ],
  [
    "flexor-digitorum",
    "Flexor digitorum superficialis",
    "Musculus flexor digitorum superficialis",
    { thick: 1.7, wide: 1.8, tendons: [0.05, 0.3] },
    [
      [21.6, 117.6, -4.0],
      [24.8, 108, -1.6],
      [27.6, 99, -0.5],
      [30.0, 91, 0.4],
    ],
  ],
  [
    "extensor-carpi-radialis",
    "Extensor carpi radialis",
    "Musculus extensor carpi radialis longus",
    { thick: 1.7, wide: 1.15, depth: SKIN, tendons: [0.05, 0.48] },
    [
      [26.2, 121.4, -4.0],
      [28.6, 113.4, -3.4],
      [29.4, 104.6, -2.8],
      [31.2, 94.6, -2.4],
      [32.0, 89.0, -1.8],
    ],
  ],
  [
    "extensor-digitorum",
    "Extensor digitorum",
    "Musculus extensor digitorum",
    { thick: 1.7, wide: 1.25, depth: SKIN, tendons: [0.05, 0.38] },
    [
      [26.7, 118.4, -4.5],
      [27.8, 109.6, -5.6],
      [29.0, 100.4, -4.0],
      [30.6, 91.8, -2.9],
    ],
  ],
  [
    "extensor-carpi-ulnaris",
    "Extensor carpi ulnaris",
    "Musculus extensor carpi ulnaris",
    { thick: 1.6, wide: 1.1, depth: SKIN, tendons: [0.05, 0.42] },
    [
      [26.5, 118.2, -4.6],
      [25.7, 110.4, -6.0],
      [26.7, 102, -4.8],
      [28.0, 94.4, -2.7],
      [29.0, 88.8, -1.5],
    ],
  ],
  [
    "thenar-muscles",
    "Thenar muscles",
    "Musculi thenaris",
    { thick: 1.5, wide: 1.4, tendons: [0.05, 0.12] },
    [
      [31.4, 90.4, 0.5],
      [33.8, 87.2, 1.4],
      [36.0, 84.4, 1.5],
    ],
  ],
  [
    "hypothenar-muscles",
    "Hypothenar muscles",
    "Musculi hypothenaris",
    { thick: 1.3, wide: 1.0, tendons: [0.05, 0.12] },
    [
      [29.2, 90.4, 0.4],
      [28.6, 87.4, 0.8],
      [28.6, 84.0, 0.7],
    ],
  ],
];

/** `turn` is how far a flat head faces to the side instead of to the front. */
type Head = readonly [ends: readonly [start: number, end: number, turn?: number], ...points: (readonly number[])[]];

/** Muscles of several heads, and slender ones, drawn place by place: [x, y, z, half width, half thickness]. */
const DRAWN: readonly (readonly [id: string, name: string, latin: string, ...heads: Head[]])[] = [
  [
    "biceps-brachii",
    "Biceps brachii",
    "Musculus biceps brachii",
    [
      [0.38, 0.2],
      // Over the head of the humerus, within the joint, then down the groove between the tubercles.
      [15.8, 148.2, -4.7, 0.22, 0.16],
      [16.8, 148.6, -3.9, 0.24, 0.16],
      [18.0, 148.64, -2.68, 0.25, 0.16],
      [19.0, 147.85, -2.0, 0.25, 0.16],
      [19.5, 146.4, -1.7, 0.25, 0.17],
      [19.7, 144.2, -1.75, 0.26, 0.18],
      [19.9, 141.6, -1.9, 0.32, 0.22],
      [20.1, 139, -1.1, 0.7, 0.55],
      [21.1, 134, -0.6, 1.25, 1.05],
      [22.4, 128, -0.7, 1.3, 1.1],
      [23.7, 122.4, -1.1, 0.95, 0.75],
      [24.9, 117.4, -1.7, 0.42, 0.25],
      [25.6, 112.6, -2.6, 0.25, 0.2],
    ],
    [
      [0.16, 0.2],
      [15.5, 148.3, -1.4, 0.3, 0.22],
      [17.0, 144, -1.0, 0.5, 0.4],
      [18.9, 137, -0.5, 1.1, 0.95],
      [20.4, 130.4, -0.6, 1.3, 1.1],
      [22.1, 123.6, -1.0, 1.0, 0.8],
      [24.4, 118, -1.6, 0.5, 0.3],
      [25.6, 112.6, -2.6, 0.25, 0.2],
    ],
  ],
  [
    "brachialis",
    "Brachialis",
    "Musculus brachialis",
    [
      [0.06, 0.14, 0.5],
      [22.1, 133.6, -2.7, 0.9, 0.35],
      [22.7, 128, -2.65, 2.0, 0.75],
      [23.3, 123.6, -2.5, 2.25, 0.85],
      [23.6, 119.2, -2.4, 1.9, 0.75],
      [23.6, 115.8, -2.0, 1.0, 0.45],
      [23.8, 113.4, -3.4, 0.5, 0.3],
    ],
  ],
  [
    "triceps-brachii",
    "Triceps brachii",
    "Musculus triceps brachii",
    // Long, lateral and medial head.
    [
      [0.06, 0.3],
      [15.7, 144.2, -5.6, 0.35, 0.3],
      [17.0, 140, -6.1, 1.0, 0.8],
      [18.7, 134, -6.4, 1.4, 1.25],
      [20.5, 127.6, -6.7, 1.35, 1.1],
      [22.0, 122.8, -6.8, 0.95, 0.6],
      [23.1, 119, -6.5, 0.5, 0.25],
    ],
    [
      [0.06, 0.3, -0.6],
      [21.1, 143.0, -5.3, 0.6, 0.35],
      [22.3, 138, -5.9, 1.35, 0.85],
      [23.1, 132, -6.3, 1.7, 1.15],
      [24.0, 126.6, -6.6, 1.6, 1.0],
      [24.3, 122.4, -6.7, 1.0, 0.6],
      [23.6, 119, -6.5, 0.5, 0.25],
    ],
    [
      [0.05, 0.12],
      [21.2, 134, -5.1, 0.6, 0.25],
      [22.1, 128, -5.6, 1.8, 0.65],
      [22.9, 123, -5.7, 2.2, 0.65],
      [23.4, 120.2, -6.1, 1.6, 0.4],
      [23.4, 118.9, -6.5, 0.6, 0.2],
    ],
  ],
  [
    "flexor-pollicis-longus",
    "Flexor pollicis longus",
    "Musculus flexor pollicis longus",
    [
      [0.05, 0.52],
      [26.9, 110.5, -2.2, 0.4, 0.25],
      [28.0, 105, -1.5, 0.8, 0.5],
      [29.2, 99.5, -0.9, 0.7, 0.45],
      [30.3, 94.5, -0.2, 0.25, 0.2],
      [31.2, 90.8, 0.5, 0.2, 0.16],
      [33.4, 88.6, 1.1, 0.17, 0.14],
      [35.5, 86.6, 2.35, 0.16, 0.14],
      [37.0, 84.3, 3.0, 0.14, 0.12],
      [37.6, 83.2, 3.2, 0.1, 0.08],
    ],
  ],
  [
    "abductor-pollicis-longus",
    "Abductor pollicis longus",
    "Musculus abductor pollicis longus",
    [
      [0.05, 0.4],
      [26.7, 108, -4.3, 0.4, 0.25],
      [28.4, 102.4, -3.8, 0.75, 0.5],
      [30.5, 96.8, -2.7, 0.5, 0.35],
      [31.9, 93.2, -1.8, 0.22, 0.17],
      [33.1, 90.3, -0.6, 0.2, 0.15],
    ],
  ],
  [
    "extensor-pollicis-brevis",
    "Extensor pollicis brevis",
    "Musculus extensor pollicis brevis",
    [
      [0.05, 0.6],
      [27.5, 103.4, -4.1, 0.3, 0.2],
      [29.5, 98.4, -3.5, 0.5, 0.35],
      [31.4, 94.2, -2.4, 0.2, 0.15],
      [32.8, 91.2, -1.3, 0.16, 0.13],
      [34.8, 88.9, 0.1, 0.14, 0.11],
      [36.0, 87.2, 1.1, 0.1, 0.08],
    ],
  ],
  [
    "extensor-pollicis-longus",
    "Extensor pollicis longus",
    "Musculus extensor pollicis longus",
    [
      [0.05, 0.6],
      [26.5, 106, -4.7, 0.35, 0.25],
      [28.0, 100, -4.4, 0.6, 0.4],
      [30.4, 93.6, -2.9, 0.2, 0.15],
      [32.0, 90.9, -2.0, 0.16, 0.13],
      [35.0, 88.7, -0.1, 0.15, 0.12],
      [36.6, 86.8, 1.2, 0.14, 0.11],
      [37.9, 84.2, 2.1, 0.12, 0.09],
      [38.2, 83.2, 2.4, 0.08, 0.06],
    ],
  ],
];

/**
 * Puts both kinds of muscle into one list. In the drawn ones each head becomes a strap of its own,
 * and the straps are joined into one mesh, so the two heads of the biceps are a single part; they
 * meet because both lines end at (25.6, 112.6, -2.6). Without a turn a strap faces along (0, 0,
 * 1), straight to the front; the brachialis with 0.5 faces along (0.5, 0, 1), about 27 degrees
 * outwards, and a negative turn goes the other way. The mesh is made inside a function, so listing
 * the muscles builds none of the drawn ones here.
 */
export const armMuscles = (): Part[] => [
  ...rows(ARM),
  ...DRAWN.flatMap(([id, name, latin, ...heads]) =>
    pair(id, name, latin, "m", "muscle", () =>
      joined(heads.map(([[start, end, turn = 0], ...points]) => strap(points, [turn, 0, 1], [start, end]))),
    ),
  ),
];
