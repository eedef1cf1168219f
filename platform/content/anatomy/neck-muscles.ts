/** Muscles of the neck. */
import { strap } from "../shapes/sweep.ts";
import { rows } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "./parts.ts";
import type { Part } from "./parts.ts";

/**
 * Every line runs downwards, from the skull, jaw, hyoid or spine towards its lower end. Rows with
 * one line state their breadth in wide; sternocleidomastoid and mylohyoid spread over several
 * lines instead, with equally many points in each. The lines of mylohyoid follow each other from
 * back to front and stop at x 0.05, just short of the middle plane, so that the muscle does not
 * cross it. Only sternocleidomastoid sets a depth, and as a plain 0.35 it does not follow a change
 * of the shared skin constant.
 */
const NECK: readonly Row[] = [
  [
    "sternocleidomastoid",
    "Sternocleidomastoid",
    "Musculus sternocleidomastoideus",
    { thick: 1.9, depth: 0.35, tendons: [0.06, 0.14] },
    [
      [5.9, 166.4, 0.2],
      [5.2, 160, 2.4],
      [2.8, 152.4, 4.8],
      [0.9, 147.8, 7.4],
    ],
    [
      [4.9, 167, -2.4],
      [5.9, 160, 0],
      [5.4, 153.4, 4.0],
      [4.8, 149.3, 7.0],
    ],
  ],
  [
    "sternohyoid",
    "Sternohyoid",
    "Musculus sternohyoideus",
    { thick: 0.4, wide: 0.85, tendons: [0.03, 0.05], tendon: 0.75, rows: 16, sides: 12 },
    [
      [0.8, 156.9, 5.4],
      [1.1, 154.2, 5.5],
      [1.5, 151, 5.1],
      [1.6, 147.8, 5.6],
    ],
  ],
  [
    "omohyoid",
    "Omohyoid",
    "Musculus omohyoideus",
    { thick: 0.45, wide: 0.5, tendons: [0.02, 0.02], tendon: 0.7, rows: 18, sides: 8 },
    [
      [1.7, 157, 5],
      [3.1, 154.2, 4.7],
      [4.9, 151.4, 3.9],
      [8.2, 150, -0.6],
      [11.4, 148.7, -6],
    ],
  ],
  [
    "mylohyoid",
    "Mylohyoid",
    "Musculus mylohyoideus",
    { thick: 0.28, tendons: [0.03, 0.06], tendon: 0.8, rows: 10, sides: 16 },
    [
      [3.4, 162, 4.4],
      [1.9, 160.2, 4.9],
      [0.05, 158.1, 5.5],
    ],
    [
      [2.75, 161.8, 6.2],
      [1.5, 160.6, 6.4],
      [0.05, 159.6, 6.6],
    ],
    [
      [1.4, 161.2, 8],
      [0.7, 160.7, 8],
      [0.05, 160.4, 8],
    ],
  ],
  [
    "levator-scapulae",
    "Levator scapulae",
    "Musculus levator scapulae",
    { thick: 1.1, wide: 0.9, tendons: [0.06, 0.08], tendon: 0.5, rows: 16, sides: 10 },
    [
      [3.0, 164, -0.6],
      [4.4, 158, -2.6],
      [6.3, 152.6, -6],
      [7.3, 149.4, -8],
    ],
  ],
  [
    "semispinalis-capitis",
    "Semispinalis capitis",
    "Musculus semispinalis capitis",
    { thick: 1.9, wide: 1.2, tendons: [0.05, 0.14], tendon: 0.5, rows: 16, sides: 12 },
    [
      [1.4, 166.2, -5.4],
      [1.6, 160, -4.4],
      [2.0, 154, -5.4],
      [2.4, 147.6, -6.6],
    ],
  ],
  [
    "splenius",
    "Splenius",
    "Musculus splenius capitis",
    { thick: 1.3, wide: 1.7, rows: 16, sides: 12 },
    [
      [4.8, 167, -3.4],
      [3.4, 160, -3.8],
      [0.9, 151, -6.4],
    ],
  ],
  [
    "scalenes",
    "Scalenes",
    "Musculi scaleni",
    { thick: 1.2, wide: 1.2, rows: 16, sides: 12 },
    [
      [2.4, 160.6, 0.8],
      [3.6, 154, 1.4],
      [4.9, 149.8, 2.2],
    ],
  ],
];

/** From behind the ear to a loop at the hyoid, and on to the chin: two bellies with a tendon between them. */
const DIGASTRIC = [
  [4.7, 165.8, -0.8, 0.4],
  [4.2, 163, 1.4, 0.55],
  [3.1, 160, 3.4, 0.3],
  [2.4, 158.7, 4.4, 0.13],
  [1.9, 159, 5.6, 0.3],
  [1.2, 159.9, 7.2, 0.48],
  [0.7, 160.4, 8.4, 0.3],
];

/**
 * Digastric stands outside the table because it swells twice, and a row has just one thickness.
 * Its half widths rise to 0.55, shrink to 0.13 at the loop and rise again to 0.48. The two shares
 * of 0.05 concern the ends alone, so the tendon in the middle comes purely from that narrow place.
 * The direction [1, 0, 0] turns the flat side outwards.
 */
export const neckMuscles = (): Part[] => [
  ...rows(NECK),
  ...pair("digastric", "Digastric", "Musculus digastricus", "m", "muscle", () =>
    strap(DIGASTRIC, [1, 0, 0], [0.05, 0.05]),
  ),
];
