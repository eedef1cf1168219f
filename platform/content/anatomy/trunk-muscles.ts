/** Muscles of the chest and the belly. */
import { joined } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { muscle } from "../shapes/sweep.ts";
import { mix } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { outline, rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "./parts.ts";
import type { Part } from "./parts.ts";
import { ribCurve } from "./ribcage.ts";

/**
 * Describes the muscles of chest and belly and turns them into parts. Most are rows of options and
 * point lines that `rows` handles, with the serratus slips computed from one short tuple each, in
 * the order y, z, x: index 0 becomes id 1 but is titled slip 5. The rectus and the intercostals
 * need several bodies joined into one mesh, so they have functions of their own that go through
 * `pair`.
 */
const CHEST: readonly Row[] = [
  [
    "pectoralis-major",
    "Pectoralis major",
    "Musculus pectoralis major",
    { thick: 1.9, depth: SKIN, tendons: [0.05, 0.14], sides: 40, rows: 24 },
    [
      [8.4, 150.3, 6.0],
      [12.6, 147.4, 4.6],
      [17.4, 143.8, 0.6],
      [20.6, 138.6, -1.8],
    ],
    [
      [1.6, 148.2, 7.2],
      [9.4, 145.6, 8.0],
      [16.4, 142.4, 2.0],
      [20.5, 139.6, -1.8],
    ],
    [
      [0.6, 143, 9.6],
      [8.2, 141.8, 10.2],
      [15.6, 141.0, 3.0],
      [20.3, 140.6, -1.9],
    ],
    [
      [0.6, 137.2, 10.9],
      [7.8, 137.8, 11.2],
      [14.9, 139.6, 4.0],
      [20.1, 141.6, -2.0],
    ],
    [
      [2.4, 133.0, 11.4],
      [8.4, 134.6, 11.0],
      [14.2, 138.2, 4.6],
      [19.9, 142.6, -2.0],
    ],
  ],
  [
    "pectoralis-minor",
    "Pectoralis minor",
    "Musculus pectoralis minor",
    { thick: 0.8 },
    [
      [8.2, 141, 9.2],
      [11.4, 145, 5.4],
      [15.1, 148.4, -1.4],
    ],
    [
      [9.8, 133.4, 10.2],
      [12.6, 141, 5.6],
      [15.5, 148.0, -1.8],
    ],
  ],
  ...(
    [
      [134.4, 8.6, 11.6],
      [131.4, 8.0, 12.6],
      [128.4, 6.6, 13.6],
      [125.4, 4.4, 14.4],
    ] as const
  ).map(([y, z, x], i): Row => [
    `serratus-anterior-${i + 1}`,
    `Serratus anterior, slip ${i + 5}`,
    `Musculus serratus anterior, pars ${i + 5}`,
    { thick: 0.7, wide: 2.2, hug: [-0.1, 3.2], tendon: 0.5, tendons: [0.03, 0.1] },
    [
      [x - 0.6, y, z],
      [x + 1.2, y + 2.4 + i * 0.4, z - 4.2],
      [13.2, y + 4.4 + i * 1.3, -5.2],
      [9.6, 139.0 - i * 1.2, -10.0],
    ],
  ]),
  [
    "external-oblique",
    "External oblique",
    "Musculus obliquus externus abdominis",
    { thick: 0.6, hug: [0.05, 0.95], tendon: 0.6, tendons: [0.01, 0.2], sides: 56, rows: 24 },
    [
      [9.4, 135.0, 9.9],
      [7.6, 131.4, 11.2],
      [5.2, 128, 11.7],
    ],
    [
      [12.6, 132, 6.4],
      [10.7, 122, 9.4],
      [5.2, 114, 11.8],
    ],
    [
      [14.4, 128, 1.6],
      [13.0, 113.6, 6.4],
      [3.4, 96.4, 7.4],
    ],
    [
      [14.4, 124.6, -3.0],
      [14.0, 110, 2.4],
      [8.4, 96.0, 5.6],
    ],
    [
      [13.6, 121.6, -5.8],
      [14.2, 109.6, -0.4],
      [12.4, 99.8, 4.6],
    ],
    [
      [12.2, 117.6, -7.4],
      [13.8, 110.8, -3.4],
      [14.6, 105.4, 0.0],
    ],
  ],
];

/** The straight belly muscle: four bellies with tendons across between them. */
function rectus(): Mesh {
  // Five points from top to bottom bound four bellies; belly `i` runs from point `i` to the next.
  const line: readonly Point[] = [
    [4.4, 134.2, 11.9],
    [4.2, 126.6, 12.1],
    [4.0, 120.0, 11.9],
    [3.7, 113.6, 11.9],
    [2.0, 92.6, 5.6],
  ];
  return joined(
    [0, 1, 2, 3].map((i) => {
      // Each belly overshoots its ends by 7%, so neighbours overlap and leave no gap: the first
      // ends near y = 126.1, the second starts near 127.1. `mix` must therefore extrapolate
      // outside 0 to 1. The last belly stops exactly at its end point.
      const [from, to] = [mix(line[i], line[i + 1], -0.07), mix(line[i], line[i + 1], i === 3 ? 1 : 1.07)];
      // The long lowest belly gets two points of its own, about 1.5 in front of the straight line,
      // so that it follows the belly's curve. The short ones need only their midpoint.
      const bend: Point[] =
        i === 3
          ? [from, [3.3, 107, 11.3], [2.7, 99.5, 9.2], to]
          : [from, [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2, (from[2] + to[2]) / 2], to];
      // The widths are looked up by belly, so there must be one for each. The last is about three
      // times as long as the others and gets more rows.
      return muscle(outline().body, [bend], {
        thick: 1.8,
        wide: [3.3, 3.3, 3.2, 2.9][i],
        depth: SKIN,
        tendons: [0.07, i === 3 ? 0.12 : 0.07],
        tendon: 0.62,
        rows: i === 3 ? 16 : 9,
        sides: 22,
      });
    }),
  );
}

/**
 * Ten sheets, each stretched between a rib and the next, so `ribCurve` is asked for indices 0 to
 * 10. The first point of each rib is skipped, and only the three coordinates of the others are
 * passed on.
 */
const intercostals = (): Mesh =>
  joined(
    [0, 1, 2, 3, 4, 5, 6, 7, 8, 9].map((i) =>
      muscle(
        outline().body,
        [ribCurve(i), ribCurve(i + 1)].map((rib) => rib.slice(1).map(([x, y, z]): Point => [x, y, z])),
        { thick: 0.45, tendons: [0.02, 0.02], tendon: 0.9, sides: 10, rows: 18 },
      ),
    ),
  );

/**
 * `rectus` and `intercostals` are passed uncalled, so making this list does not itself call them.
 */
export const chestMuscles = (): Part[] => [
  ...rows(CHEST),
  ...pair("rectus-abdominis", "Rectus abdominis", "Musculus rectus abdominis", "m", "muscle", rectus),
  ...pair("intercostal-muscles", "Intercostal muscles", "Musculi intercostales", "m", "deep-muscle", intercostals),
];
