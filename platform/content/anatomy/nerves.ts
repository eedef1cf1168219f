/*
 * Turns a table of hand-placed lines into one group of nerves. Each line becomes a tube whose
 * radius changes from point to point, and the tubes of one nerve are joined into a single mesh.
 * Finger branches take their course from the hand, and the nerves between the ribs take theirs
 * from the same helper as the vessels. Nothing links the nerves to each other except equal
 * coordinates, so a trunk and its branches must be moved together.
 */
import { joined } from "../shapes/mesh.ts";
import { tube } from "../shapes/sweep.ts";
import { alongFinger } from "./hand.ts";
import { group, pair } from "./parts.ts";
import type { Group, Part } from "./parts.ts";
import { underRibs } from "./vessels.ts";

/**
 * A line is a list of [x, y, z, radius], but the type does not check that there are four numbers;
 * without the fourth the radius would become NaN. A row may have no lines at all, which has a
 * meaning of its own in nerves().
 */
type Row = readonly [id: string, name: string, latin: string, ...lines: (readonly (readonly number[])[])[]];

/** Nerves are drawn thicker than they are, so that they show in a view of the whole body. */
const BOLDER = 1.4;

/**
 * Branches repeat a point of their trunk. The plexus ends at [15.2, 145.4, -1.9], where the four
 * arm nerves begin, and the sciatic nerve ends at [10.4, 58, -5.4], where the tibial and the
 * common fibular nerve take over. Roots are computed: for the fifth of the plexus, i = 4, the
 * second point is [4.4, 150.4, -0.2]. The calls of alongFinger run while this table is being
 * built, so the hand's module has to be ready by then.
 */
const NERVES: readonly Row[] = [
  [
    "optic-nerve",
    "Optic nerve",
    "Nervus opticus",
    [
      [3.1, 170.4, 6.6, 0.2],
      [2.2, 170.3, 4.6, 0.2],
      [0.4, 170.4, 2.6, 0.22],
      [-1.2, 170.4, 1.0, 0.16],
    ],
  ],
  [
    "facial-nerve",
    "Facial nerve",
    "Nervus facialis",
    [
      [5.4, 166.6, 0.0, 0.14],
      [6.3, 165.6, 1.6, 0.13],
      [6.6, 168.6, 4.0, 0.09],
      [5.4, 173.6, 7.2, 0.04],
    ],
    [
      [6.3, 165.6, 1.6, 0.12],
      [6.2, 166.2, 5.0, 0.09],
      [4.2, 167, 8.4, 0.04],
    ],
    [
      [6.3, 165.6, 1.6, 0.12],
      [5.8, 162.4, 4.6, 0.09],
      [3.6, 160.8, 8.6, 0.04],
    ],
  ],
  [
    "vagus-nerve",
    "Vagus nerve",
    "Nervus vagus",
    [
      [1.6, 166.6, 0.0, 0.15],
      [3.2, 160, 1.6, 0.16],
      [3.2, 150, 2.3, 0.16],
      [2.9, 142.6, 0.4, 0.15],
      [1.2, 136, -2.0, 0.14],
      [1.4, 129, -0.6, 0.12],
      [3.8, 124.4, 3.4, 0.06],
    ],
  ],
  [
    "phrenic-nerve",
    "Phrenic nerve",
    "Nervus phrenicus",
    [
      [2.4, 158.8, 0.8, 0.11],
      [3.8, 150, 2.4, 0.11],
      [4.4, 142, 3.4, 0.1],
      [6.0, 133, 2.0, 0.09],
      [6.6, 129.2, 2.0, 0.05],
    ],
  ],
  [
    "brachial-plexus",
    "Brachial plexus",
    "Plexus brachialis",
    ...[158.0, 156.3, 154.5, 152.6, 150.6].map((y, i) => [
      [1.6, y, -0.4 - i * 0.25, 0.2],
      [4.4, 153.2 - i * 0.7, 0.6 - i * 0.2, 0.2],
      [9.6, 149.6 - i * 0.25, 0.2 - i * 0.25, 0.2],
      [15.2, 145.4, -1.9, 0.18],
    ]),
  ],
  [
    "musculocutaneous-nerve",
    "Musculocutaneous nerve",
    "Nervus musculocutaneus",
    [
      [15.2, 145.4, -1.9, 0.17],
      [18.8, 139, -1.8, 0.15],
      [22.6, 126, -2.0, 0.13],
      [25.6, 116, -1.2, 0.11],
      [28.6, 104, -0.4, 0.05],
    ],
  ],
  [
    "median-nerve",
    "Median nerve",
    "Nervus medianus",
    [
      [15.2, 145.4, -1.9, 0.2],
      [18.4, 137, -2.6, 0.2],
      [21.4, 125, -2.2, 0.19],
      [23.8, 116, -2.0, 0.18],
      [26.4, 106, -1.2, 0.17],
      [29.4, 93, -0.1, 0.16],
      [30.6, 87.4, 0.4, 0.14],
    ],
    [[30.6, 87.4, 0.4, 0.11], ...alongFinger(1, 1, 0.08)],
    [[30.6, 87.4, 0.4, 0.11], ...alongFinger(2, 1, 0.08)],
    [[30.6, 87.4, 0.4, 0.11], ...alongFinger(0, 1, 0.08)],
  ],
  [
    "ulnar-nerve",
    "Ulnar nerve",
    "Nervus ulnaris",
    [
      [15.2, 145.4, -1.9, 0.19],
      [18.2, 136, -3.6, 0.19],
      [20.6, 125, -4.8, 0.18],
      [21.7, 118.2, -5.6, 0.18],
      [23.4, 110, -3.2, 0.17],
      [27.4, 95, -0.6, 0.16],
      [29.2, 88.6, 0.4, 0.14],
    ],
    [[29.2, 88.6, 0.4, 0.11], ...alongFinger(4, 1, 0.08)],
    [[29.2, 88.6, 0.4, 0.1], ...alongFinger(3, 1, 0.08)],
  ],
  [
    "radial-nerve",
    "Radial nerve",
    "Nervus radialis",
    [
      [15.2, 145.4, -1.9, 0.2],
      [18.8, 140, -5.4, 0.2],
      [22.2, 131.6, -6.0, 0.19],
      [24.6, 123.6, -4.2, 0.18],
      [25.9, 116.8, -2.2, 0.17],
      [28.4, 107, -1.8, 0.13],
      [31.2, 95, -2.0, 0.09],
      [32.4, 88, -2.2, 0.04],
    ],
  ],
  ["intercostal-nerves", "Intercostal nerves", "Nervi intercostales"],
  [
    "femoral-nerve",
    "Femoral nerve",
    "Nervus femoralis",
    [
      [2.4, 113.5, -3.6, 0.2],
      [5.4, 105, -0.6, 0.24],
      [8.8, 95.2, 4.0, 0.24],
      [9.8, 86, 3.8, 0.2],
    ],
    [
      [9.8, 88, 3.9, 0.14],
      [11.6, 78, 3.4, 0.11],
      [12.2, 66, 3.0, 0.05],
    ],
    [
      [9.8, 88, 3.9, 0.14],
      [8.8, 76, 3.4, 0.12],
      [6.8, 56, -0.4, 0.1],
      [7.0, 38, -1.0, 0.08],
      [8.0, 12, 0.2, 0.04],
    ],
  ],
  [
    "sciatic-nerve",
    "Sciatic nerve",
    "Nervus ischiadicus",
    ...[
      [105.6, -4.8],
      [103, -6.4],
      [100.6, -8.0],
      [98.4, -9.2],
    ].map(([y, z]) => [
      [1.7, y, z, 0.2],
      [4.4, 98.6, -6.6, 0.26],
      [7.0, 95.6, -8.0, 0.4],
    ]),
    [
      [7.0, 95.6, -8.0, 0.46],
      [9.0, 89, -6.6, 0.46],
      [10.0, 76, -4.6, 0.42],
      [10.4, 58, -5.4, 0.38],
    ],
  ],
  [
    "tibial-nerve",
    "Tibial nerve",
    "Nervus tibialis",
    [
      [10.4, 58, -5.4, 0.3],
      [10.6, 46, -6.6, 0.28],
      [10.9, 36, -5.6, 0.25],
      [10.2, 20, -5.4, 0.22],
      [9.1, 7, -4.6, 0.2],
      [9.6, 3.0, 0.0, 0.15],
      [11.0, 2.0, 8, 0.06],
    ],
  ],
  [
    "common-fibular-nerve",
    "Common fibular nerve",
    "Nervus fibularis communis",
    [
      [10.4, 58, -5.4, 0.26],
      [12.6, 46, -5.8, 0.22],
      [14.7, 39.8, -4.2, 0.2],
      [13.8, 35, -1.8, 0.18],
      [12.8, 20, -0.6, 0.14],
      [11.8, 7, 1.2, 0.1],
      [12.0, 4, 7, 0.04],
    ],
  ],
];

/**
 * Radii are enlarged here and not in the table, so 0.2 is drawn as 0.28; positions stay as they
 * are. A row with lines hands over a function, and its tubes are not built while the group is
 * being listed. A row without lines gets the result of underRibs instead, with the radius 0.08
 * enlarged to 0.112. That choice looks only at the number of lines, not at the id: a new row left
 * empty would also be drawn along the ribs.
 */
export function nerves(): Group {
  return group(
    "peripheral-nerves",
    "Nerves",
    "Systema nervosum periphericum",
    NERVES.flatMap(([id, name, latin, ...lines]): Part[] =>
      pair(
        id,
        name,
        latin,
        "m",
        "nerve",
        lines.length
          ? () =>
              joined(
                lines.map((line) =>
                  tube(
                    line.map(([x, y, z, radius]) => [x, y, z, radius * BOLDER]),
                    { step: 1 },
                  ),
                ),
              )
          : underRibs(0.95, 0.08 * BOLDER),
      ),
    ),
  );
}
