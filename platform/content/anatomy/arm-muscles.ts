/** Muscles of the arm and the ball of the hand. */
import { rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import type { Part } from "./parts.ts";

const ARM: readonly Row[] = [
  [
    "deltoid",
    "Deltoid",
    "Musculus deltoideus",
    { thick: 2.4, depth: SKIN, tendons: [0.04, 0.14], sides: 44, rows: 24 },
    [
      [11.4, 151.3, 3.0],
      [16.4, 148.6, 2.4],
      [20.4, 141.6, 0.2],
      [22.4, 133.4, -2.2],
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
      [11.4, 149.6, -10.9],
      [17.0, 146.8, -10.4],
      [21.2, 140.6, -7.8],
      [22.3, 133.4, -5.0],
    ],
  ],
  [
    "biceps-brachii",
    "Biceps brachii",
    "Musculus biceps brachii",
    { thick: 3.2, wide: 2.2, depth: SKIN, tendons: [0.18, 0.16] },
    [
      [16.6, 147.4, -1.0],
      [19.4, 140.2, -0.6],
      [21.6, 130.6, -0.2],
      [23.8, 121, -1.0],
      [26.0, 113.6, -2.6],
    ],
  ],
  [
    "brachialis",
    "Brachialis",
    "Musculus brachialis",
    { thick: 1.9, wide: 2.5, depth: SKIN + 0.1 },
    [
      [22.4, 131, -2.4],
      [24.0, 122.4, -2.2],
      [24.2, 113.8, -3.0],
    ],
  ],
  [
    "triceps-brachii",
    "Triceps brachii",
    "Musculus triceps brachii",
    { thick: 3.0, depth: SKIN, tendons: [0.08, 0.26], sides: 26 },
    [
      [16.4, 144.2, -6.2],
      [18.4, 136, -6.6],
      [20.6, 126.6, -7.0],
      [23.2, 118.6, -6.6],
    ],
    [
      [18.8, 142.6, -6.4],
      [21.0, 135, -7.8],
      [22.6, 126, -7.6],
      [23.8, 118.4, -6.8],
    ],
    [
      [20.6, 140.6, -5.4],
      [23.6, 133.4, -6.0],
      [24.8, 125, -6.2],
      [24.4, 118.6, -6.6],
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
      [22.0, 118.6, -3.6],
      [24.6, 113.4, -1.0],
      [27.8, 106.6, -1.8],
    ],
  ],
  [
    "flexor-carpi-radialis",
    "Flexor carpi radialis",
    "Musculus flexor carpi radialis",
    { thick: 1.5, wide: 0.95, depth: SKIN, tendons: [0.05, 0.45] },
    [
      [21.9, 118.0, -3.8],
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
      [21.7, 117.8, -4.2],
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
      [21.8, 117.4, -5.2],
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
      [22.6, 116.8, -3.6],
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
      [26.8, 118.2, -5.0],
      [27.8, 109.6, -5.6],
      [29.0, 100.4, -4.0],
      [30.6, 91.8, -2.9],
    ],
  ],
  [
    "extensor-carpi-ulnaris",
    "Extensor carpi ulnaris",
    "Musculus extensor carpi ulnaris",
    { thick: 1.6, wide: 1.1, depth: SKIN, tendons: [0.05, 0.38] },
    [
      [26.4, 117.8, -5.6],
      [25.6, 109.4, -6.2],
      [26.8, 100, -4.4],
      [28.6, 91, -2.8],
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

export const armMuscles = (): Part[] => rows(ARM);
