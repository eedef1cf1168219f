/** Muscles of the neck. */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { strap } from "../../shapes/sweep.ts";
import type { Point } from "../../shapes/vectors.ts";
import { fleshed, rows } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";

const NECK: readonly Row[] = [
  [
    "sternocleidomastoid",
    "Sternocleidomastoid",
    "Musculus sternocleidomastoideus",
    { thick: 1.3, depth: 0.35, tendons: [0.06, 0.14] },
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
    "mylohyoid",
    "Mylohyoid",
    "Musculus mylohyoideus",
    { thick: 0.28, tendons: [0.03, 0.06], tendon: 0.8, rows: 10, sides: 16 },
    [
      [3.4, 162, 4.4],
      [1.9, 160.7, 4.9],
      [0.05, 159.7, 5.6],
    ],
    [
      [2.75, 161.8, 6.2],
      [1.5, 160.6, 6.4],
      [0.05, 160.1, 6.6],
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
    { thick: 1.6, wide: 1.2, tendons: [0.05, 0.14], tendon: 0.5, rows: 16, sides: 12 },
    [
      [1.4, 166.2, -5.4],
      [1.6, 160, -4.0],
      [2.0, 154, -4.8],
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
      [3.4, 160, -4.6],
      [0.5, 150.2, -6.9],
    ],
  ],
];

/**
 * From the side of the neck's vertebrae down to the first two ribs. The nerves of the arm and the subclavian artery
 * leave between the front one and the middle one. The last one reaches the second rib.
 */
const SCALENES: readonly (readonly [facing: Point, ...points: (readonly number[])[]])[] = [
  [
    [1, 0, 0.6],
    [2.45, 161.2, 0.8, 0.4, 0.2],
    [2.85, 159, 0.8, 0.75, 0.35],
    [3.25, 156.8, 0.7, 0.85, 0.4],
    [4.1, 154, 0.85, 0.75, 0.45],
    [4.7, 152, 1.4, 0.6, 0.4],
    [5.1, 150.8, 2.05, 0.45, 0.3],
    [5.5, 149.5, 2.6, 0.35, 0.12],
  ],
  [
    [1, 0, 0],
    [2.4, 162.2, -0.1, 0.25, 0.2],
    [2.5, 160, -0.7, 0.65, 0.45],
    [2.7, 157.5, -1.1, 0.9, 0.6],
    [3.3, 155, -1.6, 0.95, 0.6],
    [4.1, 152.9, -1.8, 0.75, 0.5],
    [5.1, 150.7, -2, 0.6, 0.15],
  ],
  [
    [1, 0.4, 0],
    [2.6, 156.8, -1.8, 0.3, 0.25],
    [3.7, 154.6, -2.6, 0.6, 0.4],
    [5, 152.6, -3, 0.65, 0.45],
    [6.1, 150.6, -3.2, 0.6, 0.35],
    [7.5, 148.1, -2.8, 0.45, 0.12],
  ],
];

/** Flat on the front of the vertebral bodies, behind the pharynx. */
const LONGUS_COLLI = [
  [0.45, 164.9, 2.1, 0.2, 0.1],
  [0.9, 162.5, 1.85, 0.45, 0.17],
  [1.3, 160, 1.85, 0.75, 0.2],
  [1.45, 157.3, 1.85, 0.85, 0.22],
  [1.35, 155, 1.7, 0.8, 0.22],
  [1.1, 152.5, 1, 0.55, 0.2],
  [0.9, 149.5, 0.1, 0.4, 0.17],
  [0.75, 147, -0.8, 0.2, 0.08],
];

/** Over the larynx, from the hyoid to the back of the manubrium. */
const STERNOHYOID = [
  [0.75, 158.8, 5.5, 0.5, 0.12],
  [1.2, 156.3, 5.9, 0.7, 0.18],
  [1.45, 152.4, 5.3, 0.8, 0.2],
  [1.6, 147.4, 5.6, 0.75, 0.12],
];

/** From the hyoid under the sternocleidomastoid to the scapula. A tendon between its two bellies crosses the jugular vein. */
const OMOHYOID = [
  [1.7, 158.9, 4.9, 0.4, 0.16],
  [2.4, 156.3, 4.6, 0.5, 0.22],
  [3.05, 154.3, 3.75, 0.45, 0.2],
  [3.8, 152.8, 3.65, 0.35, 0.18],
  [4.9, 151.6, 3.4, 0.14, 0.12],
  [6.6, 151.4, 2.5, 0.4, 0.22],
  [8.8, 151, 0.9, 0.5, 0.25],
  [11.4, 148.7, -6, 0.4, 0.14],
];

/** From behind the ear to a loop at the hyoid, and on to the chin: two bellies with a tendon between them. */
const DIGASTRIC = [
  [4.7, 165.8, -0.8, 0.4],
  [4.35, 163, 1.0, 0.5],
  [3.5, 160.8, 3.2, 0.32],
  [2.35, 159.6, 4.6, 0.13],
  [1.7, 159.55, 5.9, 0.34],
  [1.1, 159.7, 7.2, 0.42],
  [0.7, 160.2, 8.3, 0.3],
];

/** Two bellies in line; the thinnest place between them is tendon, like both ends. */
const twoBellied = (line: readonly (readonly number[])[], facing: Point) => (): Mesh => {
  const tendons = [line[0], line[line.length >> 1], line[line.length - 1]];
  return fleshed(strap(line, facing), (x, y, z) =>
    Math.min(...tendons.map((at, i) => Math.hypot(x - at[0], y - at[1], z - at[2]) - [0.4, 0.9, 0.4][i])),
  );
};

export const neckMuscles = (): Part[] => [
  ...rows(NECK),
  ...pair("scalenes", "Scalenes", "Musculi scaleni", "m", "muscle", () =>
    joined(SCALENES.map(([facing, ...points]) => strap(points, facing))),
  ),
  ...pair("longus-colli", "Longus colli", "Musculus longus colli", "m", "muscle", () =>
    strap(LONGUS_COLLI, [0.35, 0, 1]),
  ),
  ...pair("sternohyoid", "Sternohyoid", "Musculus sternohyoideus", "m", "muscle", () =>
    strap(STERNOHYOID, [0.45, 0.1, 1], [0.04, 0.05]),
  ),
  ...pair("omohyoid", "Omohyoid", "Musculus omohyoideus", "m", "muscle", twoBellied(OMOHYOID, [1, 0, 1])),
  ...pair("digastric", "Digastric", "Musculus digastricus", "m", "muscle", twoBellied(DIGASTRIC, [1, 0, 0])),
];
