/*
 * Tables of guide points and a few hand-built shapes become the tree of named muscles and tendons
 * that muscles() returns. A table goes through rows, which hands each entry to pair along with a
 * function that sweeps the muscle against an outline. The straight belly muscle, the sheets
 * between the ribs and the rings of the face don't fit a table row, so they have builders of their
 * own. Table rows and builders alike get their outline from one cached pair of shapes, made on
 * first use. Changing that outline or the shared skin depth therefore touches muscles all over the
 * body, while changing a row touches that muscle alone.
 */
import { joined } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { melt, onSurface } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { membrane, muscle } from "../shapes/sweep.ts";
import type { MuscleOptions } from "../shapes/sweep.ts";
import { mix } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, pair, part } from "./parts.ts";
import type { Group, Part } from "./parts.ts";
import { ribCurve } from "./ribcage.ts";
import { bodyForm, headForm } from "./skin.ts";
import { footMuscles, handMuscles, longTendons } from "./tendons.ts";

/**
 * Points read as x, y, z: x grows outward from the midline, y upward and z toward the front. The
 * order of the points is the course of the fibre. Where a muscle here has several written-out
 * fibres, they have equal numbers of points, so the points pair off from one fibre to the next;
 * keep that when adding a bend.
 */
type Fibre = readonly Point[];
/** Name, Latin name, measures, then the guide fibres from origin to insertion. */
type Row = readonly [id: string, name: string, latin: string, options: MuscleOptions, ...fibres: Fibre[]];

/**
 * Shared by everything below that sweeps a muscle or ring. It stays undefined until the first
 * outline() call and is never cleared, so a later change in what bodyForm or headForm would give
 * does not reach muscles built afterwards.
 */
let outlines: { body: Shape; head: Shape } | undefined;
/**
 * The ??= runs the right-hand side only while the cache is empty, so the forms are melted once and
 * later callers get the same object back. Body already includes the head, because neck muscles
 * such as the splenius start at head height (y 167) and end on the trunk. Head is kept apart for
 * the face. If building throws, nothing is stored and the next call tries again.
 */
const outline = (): { body: Shape; head: Shape } =>
  (outlines ??= { body: melt(2, bodyForm(), headForm()), head: headForm() });

/**
 * The first four entries of a row are taken by position and whatever follows is gathered as
 * fibres, so a trapezius row arrives with six and a biceps row with one. A row with no fibres
 * would still satisfy the type and pass an empty list on. The outline is fetched inside the
 * function given to pair, so making the list does not itself build it. flatMap flattens the list
 * that pair returns for each row.
 */
const rows = (list: readonly Row[], form: "body" | "head" = "body"): Part[] =>
  list.flatMap(([id, name, latin, options, ...fibres]) =>
    pair(id, name, latin, "m", "muscle", () => muscle(outline()[form], fibres, options)),
  );

/**
 * The base depth for muscles that lie just under the skin. Rows add to it to sit beneath a
 * neighbour, as the brachialis does at 0.65 under the biceps at 0.55. Changing it shifts the rows
 * that are written in terms of it, but not those with a plain number, such as the
 * sternocleidomastoid at 0.35, nor those that name no depth.
 */
const SKIN = 0.55;

/**
 * Fibres here run from the head downward. As in the other tables, a row with one fibre states
 * wide, since a single line has no breadth of its own, while a row with several leaves it out and
 * lets the spread of the fibres show the breadth. Points are given for one side only, with x above
 * zero.
 */
const NECK: readonly Row[] = [
  [
    "sternocleidomastoid",
    "Sternocleidomastoid",
    "Musculus sternocleidomastoideus",
    { thick: 1.9, depth: 0.35, tendons: [0.06, 0.14] },
    [
      [4.9, 167, -2.4],
      [4.9, 160, 0.8],
      [2.8, 152.4, 4.8],
      [0.9, 147.8, 7.4],
    ],
    [
      [5.9, 166.4, 0.2],
      [6.0, 160, 1.4],
      [5.4, 153.4, 4.0],
      [4.8, 149.3, 7.0],
    ],
  ],
  [
    "sternohyoid",
    "Sternohyoid",
    "Musculus sternohyoideus",
    { thick: 0.5, wide: 0.9, tendons: [0.05, 0.05] },
    [
      [0.8, 156.8, 5.5],
      [1.3, 152.6, 5.6],
      [1.4, 147.8, 5.8],
    ],
  ],
  [
    "splenius",
    "Splenius",
    "Musculus splenius capitis",
    { thick: 1.3, wide: 1.7 },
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
    { thick: 1.2, wide: 1.2 },
    [
      [2.4, 160.6, 0.8],
      [3.6, 154, 1.4],
      [4.9, 149.8, 2.2],
    ],
  ],
];

/**
 * Broad muscles list their fibres in order from one edge to the other, so neighbours in the list
 * are neighbours in the body; swapping two would cross the sheet over itself. The trapezius starts
 * step down the midline from y 168 to 125. The latissimus starts lie between y 137 and 101.4, yet
 * its ends gather between 141.8 and 138 near x 19, which makes the fan.
 */
const BACK: readonly Row[] = [
  [
    "trapezius",
    "Trapezius",
    "Musculus trapezius",
    { thick: 1.1, depth: SKIN, tendons: [0.1, 0.08], sides: 44, rows: 26 },
    [
      [1.2, 168.0, -8.2],
      [4.4, 158.6, -3.6],
      [9.6, 153.4, -2.6],
      [15.0, 152.0, -2.0],
    ],
    [
      [0.5, 159, -6.0],
      [5.6, 154.6, -5.6],
      [12.6, 152.6, -5.2],
      [17.6, 152.0, -4.6],
    ],
    [
      [0.4, 151.4, -8.2],
      [5.6, 150.6, -9.6],
      [12.2, 150.6, -9.8],
      [17.0, 151.4, -7.4],
    ],
    [
      [0.4, 143, -11.2],
      [3.4, 145, -12.0],
      [7.4, 147.2, -12.0],
      [11.6, 149.4, -11.0],
    ],
    [
      [0.4, 134, -12.2],
      [2.9, 138.4, -12.6],
      [5.6, 143.4, -12.4],
      [8.6, 147.0, -11.9],
    ],
    [
      [0.4, 125.0, -10.4],
      [1.9, 132, -12.0],
      [4.4, 140.4, -12.6],
      [7.8, 146.2, -12.1],
    ],
  ],
  [
    "latissimus-dorsi",
    "Latissimus dorsi",
    "Musculus latissimus dorsi",
    { thick: 1.1, depth: SKIN, tendons: [0.3, 0.12], sides: 40, rows: 26 },
    [
      [0.5, 137.0, -12.2],
      [7.4, 137.6, -12.8],
      [14.2, 138.8, -8.6],
      [18.8, 141.8, -3.2],
    ],
    [
      [0.5, 128, -11.2],
      [8.0, 131, -12.0],
      [14.6, 135.4, -7.4],
      [18.9, 140.8, -3.1],
    ],
    [
      [0.6, 116, -9.9],
      [8.4, 122.6, -10.9],
      [14.9, 131.6, -5.8],
      [19.1, 139.8, -3.0],
    ],
    [
      [1.0, 101.4, -11.2],
      [9.4, 114, -9.6],
      [15.0, 127.6, -4.2],
      [19.2, 138.8, -2.9],
    ],
    [
      [8.6, 105.6, -7.6],
      [13.0, 115, -5.8],
      [15.3, 126.4, -2.2],
      [19.3, 138.0, -2.9],
    ],
  ],
  [
    "erector-spinae",
    "Erector spinae",
    "Musculus erector spinae",
    { thick: 3.0, wide: 2.3, tendons: [0.12, 0.1] },
    [
      [2.0, 101, -8.6],
      [2.9, 112, -7.4],
      [3.1, 122, -8.0],
      [3.1, 134, -9.6],
      [2.6, 146, -8.6],
      [1.9, 155, -4.6],
    ],
  ],
  [
    "rhomboids",
    "Rhomboids",
    "Musculi rhomboidei",
    { thick: 0.7, tendons: [0.06, 0.06] },
    [
      [0.6, 153, -7.0],
      [4.4, 150, -9.8],
      [7.9, 147.4, -11.0],
    ],
    [
      [0.6, 144, -10.8],
      [4.6, 140.4, -11.8],
      [9.0, 136.4, -12.0],
    ],
  ],
  [
    "infraspinatus",
    "Infraspinatus",
    "Musculus infraspinatus",
    { thick: 1.5, depth: SKIN + 0.1, tendons: [0.05, 0.2] },
    [
      [8.6, 145.2, -11.6],
      [14.4, 147.0, -9.8],
      [19.9, 147.2, -4.9],
    ],
    [
      [9.4, 140.4, -12.0],
      [14.8, 143.4, -10.2],
      [20.3, 146.0, -5.0],
    ],
    [
      [10.6, 136.8, -11.9],
      [15.2, 140.8, -9.6],
      [20.4, 145.0, -5.0],
    ],
  ],
  [
    "teres-major",
    "Teres major",
    "Musculus teres major",
    { thick: 2.0, wide: 1.5, depth: SKIN },
    [
      [10.8, 135.4, -11.8],
      [15.0, 137.6, -9.2],
      [19.0, 140.8, -4.0],
    ],
  ],
  [
    "supraspinatus",
    "Supraspinatus",
    "Musculus supraspinatus",
    { thick: 1.5, wide: 1.4 },
    [
      [8.8, 148.6, -9.6],
      [14.0, 149.6, -7.2],
      [19.6, 148.4, -3.8],
    ],
  ],
  [
    "subscapularis",
    "Subscapularis",
    "Musculus subscapularis",
    { thick: 1.1 },
    [
      [8.8, 148, -8.6],
      [13.4, 146.4, -6.8],
      [18.4, 145.6, -2.0],
    ],
    [
      [10.6, 137, -10.6],
      [14.2, 140.8, -7.4],
      [18.8, 143.8, -2.2],
    ],
  ],
  [
    "quadratus-lumborum",
    "Quadratus lumborum",
    "Musculus quadratus lumborum",
    { thick: 1.4, wide: 2.0 },
    [
      [7.2, 106.4, -6.2],
      [5.8, 113, -5.6],
      [4.6, 121, -6.2],
    ],
  ],
];

/**
 * The serratus slips are computed from triples ordered y, z, x, not x, y, z. For the first, 130.8,
 * 9.0, 12.2 gives the points (11.6, 130.8, 9.0), (13.4, 133.2, 4.8), (13.2, 137.2, -5.2) and
 * (10.6, 138.0, -11.0). The last slip starts at y 121.4 but ends at 135.6, so starts 9.4 apart
 * close to 2.4 apart at the back. Ids count from 1, while the shown names count from 5.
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
      [130.8, 9.0, 12.2],
      [127.6, 7.2, 13.2],
      [124.4, 5.2, 13.9],
      [121.4, 2.8, 14.1],
    ] as const
  ).map(([y, z, x], i): Row => [
    `serratus-anterior-${i + 1}`,
    `Serratus anterior, slip ${i + 5}`,
    `Musculus serratus anterior, pars ${i + 5}`,
    { thick: 0.8, wide: 1.2, hug: 0.95, tendons: [0.08, 0.3] },
    [
      [x - 0.6, y, z],
      [x + 1.2, y + 2.4 + i * 0.4, z - 4.2],
      [13.2, y + 6.4 + i, -5.2],
      [10.6, 138.0 - i * 0.8, -11.0],
    ],
  ]),
  [
    "external-oblique",
    "External oblique",
    "Musculus obliquus externus abdominis",
    { thick: 0.9, depth: SKIN, tendons: [0.04, 0.2], sides: 44, rows: 24 },
    [
      [9.4, 135.0, 9.9],
      [7.6, 131.4, 11.2],
      [5.2, 128, 11.7],
    ],
    [
      [13.2, 130.4, 5.0],
      [10.7, 122, 9.4],
      [5.2, 114, 11.8],
    ],
    [
      [14.4, 125.6, 0.8],
      [13.0, 113.6, 6.4],
      [3.4, 96.4, 7.4],
    ],
    [
      [14.4, 121.6, -3.0],
      [14.0, 110, 2.4],
      [8.4, 96.0, 5.6],
    ],
    [
      [13.6, 119.0, -5.8],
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
  // Five points bound four bellies, belly i running from point i to point i + 1. The first three
  // drop about 7 in height each, the last 21, which is why the fourth is treated apart below.
  const line: readonly Point[] = [
    [4.4, 133.6, 11.0],
    [4.2, 126.6, 11.6],
    [4.0, 120.0, 11.8],
    [3.7, 113.6, 11.9],
    [2.0, 92.6, 5.6],
  ];
  // The four sweeps are joined so that the caller gets one mesh and the muscle counts as one part.
  // The index list, the points above, the widths and the tests for 3 belong together: a fifth
  // belly would need all of them changed.
  return joined(
    [0, 1, 2, 3].map((i) => {
      // Shares below 0 and above 1 carry each belly 7 percent past its points, so that neighbours
      // overlap where they meet and leave no gap. As a straight blend, the first belly ends near y
      // 126.1 while the second begins near 127.1. The fourth has no neighbour below, so its share
      // is exactly 1 and it stops at the last point, y 92.6.
      const [from, to] = [mix(line[i], line[i + 1], -0.07), mix(line[i], line[i + 1], i === 3 ? 1 : 1.07)];
      // Short bellies are nearly straight, so their middle guide point is just the average of the
      // two ends. The long one must follow the curve of the lower belly: a straight line from
      // (3.7, 113.6, 11.9) to (2.0, 92.6, 5.6) would pass y 99.5 at z 7.7, while the point set
      // here keeps it forward at 9.2.
      const bend: Point[] =
        i === 3
          ? [from, [3.3, 107, 11.3], [2.7, 99.5, 9.2], to]
          : [from, [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2, (from[2] + to[2]) / 2], to];
      // Each belly is a single fibre, hence the list of one and the width looked up by index,
      // narrowing from 3.3 to 2.9 on the way down. The first three have the same short tendon
      // share at both ends, which makes the bands between bellies; only the lower end of the
      // fourth gets a longer one. That belly is about three times as long, so it also asks for 16
      // rows instead of 9.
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
 * Ten sheets, each using two neighbouring rib curves as its edge fibres, so the curves asked for
 * run from 0 to 10. Because the sheets take the same curves as the ribs, they move along when
 * ribCurve changes. The first point of each curve is dropped, so a sheet starts one step along the
 * rib. slice and map make new arrays, which leaves the curves themselves untouched.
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
 * The arm hangs outward as it falls, so x climbs from about 11 at the shoulder to 36 at the thumb
 * while y drops from 152 to 84; a shift along the arm has to change both. Forearm rows that reach
 * the wrist carry a much larger second tendon share than first, up to 0.55 against 0.05 in the
 * palmaris longus. The finger flexors name no depth, unlike the forearm muscles around them.
 */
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
    "Biceps",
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
    "Triceps",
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
    "Finger flexors",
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
    "Finger extensor",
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
    "Ball of the thumb",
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
    "Ball of the little finger",
    "Musculi hypothenaris",
    { thick: 1.3, wide: 1.0, tendons: [0.05, 0.12] },
    [
      [29.2, 90.4, 0.4],
      [28.6, 87.4, 0.8],
      [28.6, 84.0, 0.7],
    ],
  ],
];

/**
 * The gluteus maximus lists its fibres from top to bottom, the medius from back to front, its
 * starts going from z -8.6 to 3.8 while the ends stay close to x 15, y 91. The tensor fasciae
 * latae runs down to y 79, and the iliotibial tract in the tendon group begins at y 88, so the two
 * overlap in height; move them together.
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
 * Depth sets the layers here: the sartorius at 0.50 lies above the muscles it crosses at 0.55,
 * with the adductor longus at 0.65, the pectineus at 0.85 and the adductor magnus at 0.95 beneath.
 * The sartorius needs seven points because it winds from x 12.6 at the hip in to 3.9 and back out
 * to 9.2. It ends close to the gracilis and semitendinosus, near y 39 to 40, so those three ends
 * should move as one.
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
      [9.8, 78, 4.0],
      [8.6, 66, 5.0],
      [8.0, 56, 4.0],
      [9.4, 49.6, 3.2],
    ],
    [
      [9.0, 74, 1.8],
      [6.2, 64, 2.4],
      [5.6, 54.4, 1.0],
      [8.2, 48.6, 1.8],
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
    { thick: 3.2, tendons: [0.06, 0.2], depth: SKIN + 0.4 },
    [
      [3.0, 86, 1.0],
      [5.0, 76, 0.2],
      [10.2, 67, -0.6],
    ],
    [
      [4.0, 85, -1.4],
      [4.4, 72, -2.4],
      [9.0, 58, -1.4],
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
    { thick: 2.9, wide: 2.5, depth: SKIN, tendons: [0.08, 0.18], rows: 28 },
    [
      [6.6, 84.8, -5.4],
      [10.4, 74, -7.2],
      [13.2, 61, -6.2],
      [14.2, 49, -5.0],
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
    { thick: 2.6, wide: 2.1, depth: SKIN, tendons: [0.25, 0.12], rows: 28 },
    [
      [6.4, 85, -5.0],
      [5.4, 72, -5.4],
      [5.8, 60, -5.2],
      [6.7, 50, -5.2],
      [7.8, 43.0, -4.0],
    ],
  ],
];

/**
 * Long muscles to the foot have extra points around the ankle, near y 4 to 11, so that they turn
 * forward there instead of cutting the corner in a straight line. Both heads of the gastrocnemius
 * stop at y 24.4 and 26.0, just below the top of the Achilles tendon at y 27. That small overlap
 * is what keeps muscle and tendon from parting, so shift them together.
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
    "Toe extensor",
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
    "Gastrocnemius, inner head",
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
    "Gastrocnemius, outer head",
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
    "Abductor of the great toe",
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
    "Short toe extensor",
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
 * These rows are swept against the head alone and are thin, mostly 0.5 or less. They set hug where
 * other tables set depth, apart from the masseter, which is the thickest at 1.5 and gives a depth.
 * The four temporalis fibres fan out above but end at the same x and y, only 0.3 apart in z.
 * Muscles that ring an opening have no two ends to write down, so they are left to ring.
 */
const FACE: readonly Row[] = [
  [
    "frontalis",
    "Frontalis",
    "Venter frontalis musculi occipitofrontalis",
    { thick: 0.3, tendons: [0.16, 0.04], hug: 0.26, tendon: 0.6, sides: 26 },
    [
      [0.6, 178.6, 7.2],
      [0.7, 175.4, 9.2],
      [0.8, 172.6, 9.9],
    ],
    [
      [3.0, 178.4, 6.6],
      [3.2, 175.6, 8.4],
      [3.0, 173.0, 9.2],
    ],
    [
      [5.0, 176.8, 5.0],
      [5.2, 174.8, 6.8],
      [5.0, 172.8, 7.6],
    ],
  ],
  [
    "temporalis",
    "Temporalis",
    "Musculus temporalis",
    { thick: 0.5, tendons: [0.12, 0.3], hug: 0.32, tendon: 0.6, sides: 30 },
    [
      [5.9, 173.2, 6.2],
      [6.2, 171, 5.6],
      [5.6, 167.4, 4.2],
    ],
    [
      [6.6, 176.2, 2.8],
      [7.0, 172.6, 3.6],
      [5.6, 167.4, 3.9],
    ],
    [
      [7.3, 175.6, -1.4],
      [7.4, 171.8, 1.8],
      [5.6, 167.4, 3.6],
    ],
    [
      [7.5, 172.0, -3.6],
      [7.4, 170.2, 0.4],
      [5.6, 167.4, 3.3],
    ],
  ],
  [
    "masseter",
    "Masseter",
    "Musculus masseter",
    { thick: 1.5, tendons: [0.08, 0.06], depth: 0.5 },
    [
      [5.7, 167.8, 6.0],
      [5.7, 165, 4.8],
      [5.0, 161.8, 3.6],
    ],
    [
      [6.8, 168.0, 3.2],
      [6.2, 165, 2.8],
      [5.3, 162.0, 1.7],
    ],
  ],
  [
    "zygomaticus-major",
    "Zygomaticus major",
    "Musculus zygomaticus major",
    { thick: 0.3, wide: 0.42, hug: 0.6, tendon: 0.5, tendons: [0.05, 0.05] },
    [
      [5.4, 167.6, 6.6],
      [4.2, 165.6, 7.6],
      [2.7, 164.0, 8.4],
    ],
  ],
  [
    "levator-labii",
    "Upper lip lifter",
    "Musculus levator labii superioris",
    { thick: 0.3, wide: 0.42, hug: 0.7, tendon: 0.6, tendons: [0.05, 0.05] },
    [
      [2.3, 168.4, 8.8],
      [1.9, 166.4, 9.4],
      [1.3, 164.6, 9.8],
    ],
  ],
  [
    "nasalis",
    "Nasalis",
    "Musculus nasalis",
    { thick: 0.2, hug: 0.2, tendon: 0.7, tendons: [0.12, 0.05] },
    [
      [0.2, 170.2, 10.8],
      [1.0, 169.4, 10.2],
      [1.7, 167.8, 9.6],
    ],
    [
      [0.2, 168.8, 11.6],
      [1.0, 168.2, 11.0],
      [1.6, 167.0, 10.2],
    ],
  ],
  [
    "buccinator",
    "Buccinator",
    "Musculus buccinator",
    { thick: 0.5, wide: 1.3, tendons: [0.05, 0.05], hug: 0.75, tendon: 0.6 },
    [
      [4.4, 164.4, 3.6],
      [4.2, 164, 6.2],
      [2.6, 163.8, 8.2],
    ],
  ],
  [
    "depressor-anguli-oris",
    "Mouth corner puller",
    "Musculus depressor anguli oris",
    { thick: 0.3, wide: 0.6, hug: 0.28, tendon: 0.7, tendons: [0.05, 0.05] },
    [
      [2.9, 160.4, 7.6],
      [2.8, 162, 8.0],
      [2.5, 163.6, 8.5],
    ],
  ],
];

/**
 * A muscle that rings the eye or the mouth under the skin of the face, from the opening's half
 * width and height out to the muscle's own.
 */
function ring(center: Point, opening: readonly [number, number], full: readonly [number, number]): Mesh {
  // Fetched once here because the function below uses it for each point it places. It is the same
  // head shape that the face rows use, so rings and face muscles sit on one surface.
  const head = outline().head;
  // Places one point of the ring. A share of 0 lies on the edge of the opening and 1 on the outer
  // rim, and the angle goes round the centre in radians, starting at the side where x is greater.
  const at = (share: number, angle: number): Point => {
    // Width and height are blended separately, since the opening and the rim are ellipses of
    // different proportions. Halfway out from the mouth, 2.1 by 0.22 and 3.1 by 1.7 give 2.6 by
    // 0.96.
    const [wide, high] = [0, 1].map((k) => opening[k] + (full[k] - opening[k]) * share);
    // Worked out ahead of the point because the depth on the next line depends on it too.
    const x = center[0] + Math.cos(angle) * wide;
    // The start point bends back with the face, by a tenth of the squared distance from a line at
    // 0.6 of the centre's x. For the mouth that line is the midline, so both corners fall back
    // alike: at x 3.1, z goes from 10.4 to about 9.44. For the eye it lies at x 1.98, toward the
    // nose, so the outer rim at x 6.0 falls to about 7.98 while the inner one at 0.6 stays near
    // 9.41.
    const place: Point = [x, center[1] + Math.sin(angle) * high, center[2] - 0.1 * (x - center[0] * 0.6) ** 2];
    // The bend above is only an estimate of where the face lies; this call fits the point to the
    // real head shape, with an offset of 0.26 to the inner side. A centre placed far from the face
    // would give it a poor start.
    return onSurface(head, place, -0.26);
  };
  // The sheet gets its shape from the function above, which is passed in and not called here. The
  // mesh is kept in a name because its texture coordinates are read again below.
  const mesh = membrane(at, 0.13, 8, 44, true);
  // The fibres run round the opening and are red all the way.
  const uvs = mesh.uvs.map((_, i) =>
    i % 2 ? 0.5 + 0.25 * Math.cos((mesh.uvs[i - 1] / 4) * 2 * Math.PI) : mesh.uvs[i + 1] * 1.3,
  );
  // The coordinates are a flat list of pairs, and the step above swaps the two: the old second
  // value times 1.3 becomes the first, and the old first becomes a wave between 0.25 and 0.75. Old
  // values of 0, 2 and 4 give 0.75, 0.25 and 0.75, so a full turn of 4 ends where it began and
  // shows no seam. It reads from the old list while filling a new one, so no swapped value is read
  // back. Everything else in the mesh is passed on as it was.
  return { ...mesh, uvs };
}

/**
 * The mouth is centred on x 0 and covers both sides by itself, so it is a single part. The eye
 * ring is written for one side, at x 3.3, and goes through pair, whose list is spread into this
 * one as the table rows are. Each ring takes a centre, then the half sizes of the opening, then
 * those of the rim.
 */
const faceMuscles = (): Part[] => [
  ...rows(FACE, "head"),
  part("orbicularis-oris", "Mouth ring muscle", "Musculus orbicularis oris", "muscle", () =>
    ring([0, 163.8, 10.4], [2.1, 0.22], [3.1, 1.7]),
  ),
  ...pair("orbicularis-oculi", "Eye ring muscle", "Musculus orbicularis oculi", "m", "muscle", () =>
    ring([3.3, 170.45, 9.6], [1.5, 0.7], [2.7, 2.2]),
  ),
];

/**
 * Puts together a new tree on each call, though the outlines behind it are shared between calls.
 * Shapes are handed on as functions: rectus and intercostals go by name, without being called
 * here. A new table has no effect until it is passed through rows and placed in one of these
 * groups.
 */
export function muscles(): Group {
  // After the three names, group takes single parts, nested groups and whole lists side by side,
  // so results of rows, pair and part can be mixed without spreading them. Bands swept here as
  // tendons use the same muscle function as the tables. The linea alba keeps x at 0 throughout and
  // is one part; the other three are paired. Those three have fixed depths from 0.35 to 0.5, so
  // they don't follow a change to the skin depth, while the linea alba at 0.90 does.
  return group(
    "muscular-system",
    "Muscular System",
    "Systema musculare",
    group("face-muscles", "Head muscles", "Musculi capitis", faceMuscles()),
    group("neck-muscles", "Neck muscles", "Musculi colli", rows(NECK)),
    group("back-muscles", "Back muscles", "Musculi dorsi", rows(BACK)),
    group(
      "chest-muscles",
      "Chest and belly muscles",
      "Musculi thoracis et abdominis",
      rows(CHEST),
      pair("rectus-abdominis", "Rectus abdominis", "Musculus rectus abdominis", "m", "muscle", rectus),
      pair("intercostal-muscles", "Intercostal muscles", "Musculi intercostales", "m", "deep-muscle", intercostals),
    ),
    group("arm-muscles", "Arm muscles", "Musculi membri superioris", rows(ARM), handMuscles()),
    group("hip-muscles", "Hip muscles", "Musculi coxae", rows(HIP)),
    group("thigh-muscles", "Thigh muscles", "Musculi femoris", rows(THIGH)),
    group("calf-muscles", "Calf and foot muscles", "Musculi cruris et pedis", rows(CALF), footMuscles()),
    group(
      "tendons",
      "Tendons",
      "Tendines",
      longTendons(),
      part("linea-alba", "Linea alba", "Linea alba", "tendon", () =>
        muscle(
          outline().body,
          [
            [
              [0, 131, 11.0],
              [0, 120, 11.4],
              [0, 110, 11.2],
              [0, 99, 8.6],
              [0, 91, 4.8],
            ],
          ],
          { thick: 0.5, wide: 0.9, depth: SKIN + 0.35, tendon: 0.7, rows: 30 },
        ),
      ),
      pair("achilles-tendon", "Achilles tendon", "Tendo calcaneus", "m", "tendon", () =>
        muscle(
          outline().body,
          [
            [
              [10.6, 27, -7.0],
              [10.6, 17, -6.2],
              [10.6, 9, -6.0],
              [10.4, 4.2, -7.2],
            ],
          ],
          { thick: 0.9, wide: 1.5, depth: 0.45, tendon: 0.34, tendons: [0.5, 0.05] },
        ),
      ),
      pair("patellar-ligament", "Patellar ligament", "Ligamentum patellae", "n", "tendon", () =>
        muscle(
          outline().body,
          [
            [
              [10.4, 46.6, 3.1],
              [10.5, 43.4, 2.6],
              [10.7, 39.4, 1.6],
            ],
          ],
          { thick: 0.7, wide: 1.15, depth: 0.5, tendon: 0.7 },
        ),
      ),
      pair("iliotibial-tract", "Iliotibial tract", "Tractus iliotibialis", "m", "tendon", () =>
        muscle(
          outline().body,
          [
            [
              [16.3, 88, 2.2],
              [16.6, 70, 0.8],
              [15.2, 56, -0.6],
              [13.8, 42.4, -0.8],
            ],
            [
              [16.4, 88, -1.4],
              [16.4, 70, -1.6],
              [15.2, 56, -2.4],
              [14.0, 42.4, -1.8],
            ],
          ],
          { thick: 0.25, depth: 0.35, tendon: 0.9, rows: 30 },
        ),
      ),
    ),
  );
}
