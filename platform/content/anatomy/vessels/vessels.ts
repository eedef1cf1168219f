/*
 * Describes arteries and veins as tables of [x, y, z, radius] points and gathers them in one group
 * around the heart. A row holds an id, two names and one or more lines; `single` draws it once as
 * written, while `both` hands it to `pair`, so its numbers cover the left side alone, where x is
 * positive. The tables are worked out as the module loads, so a table that others spread or
 * measure, such as the mesenteric trunk, has to stand above them. Meshes wait: `drawn` and
 * `underRibs` return functions that build them when called.
 */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { curveAt } from "../../shapes/vectors.ts";
import { alongFinger } from "../bones/hand.ts";
import { greatVessels } from "../organs/heart-vessels.ts";
import { legArteries, legVeins } from "./leg-vessels.ts";
import { group, pair } from "../parts.ts";
import type { Group } from "../parts.ts";
import { ribCurve } from "../bones/ribcage.ts";
import { both, drawn, single } from "./vessel-rows.ts";
import type { Lines, Row } from "./vessel-rows.ts";

/**
 * Four branches, each from a point on the palm's arch on into a finger. The first comes out as
 * [32.4, 84.8, 0.6, 0.12], followed by the points of `alongFinger(1, -1, 0.1)`. These starts lie
 * on the last stretch of the ulnar artery in `ARM`: the first is its end point and the third its
 * last but one. If that arch moves, these have to move with it, or the fingers' lines hang loose.
 */
const FINGER_LINES: Lines = [
  [32.4, 84.8, 0.6],
  [31.5, 84.4, 0.7],
  [30.6, 84.4, 0.7],
  [29.8, 85.6, 0.6],
].map((onArch, i) => [[...onArch, 0.12], ...alongFinger(i + 1, -1, 0.1)]);

/**
 * Left-side rows for `both`. Nothing joins the rows but their numbers: the axillary artery ends
 * and the brachial begins at [17.4, 142.8, -2.8] with radius 0.4. Radial and ulnar start at y
 * 115.5, just above the brachial end at 115.4, and with 0.26 and 0.28 against 0.32 their open
 * starts hide inside it. Further lines in a row are side branches that start within the trunk's
 * radius, so a moved trunk point needs its branch moved too.
 */
const ARM: readonly Row[] = [
  [
    "subclavian-artery",
    "Subclavian artery",
    "Arteria subclavia",
    [
      [2.7, 148.0, 1.1, 0.44],
      [3.4, 149.4, 1.3, 0.46],
      [5.4, 149.9, 1.6, 0.45],
      [6.4, 149.6, 1.6, 0.45],
    ],
  ],
  [
    "axillary-artery",
    "Axillary artery",
    "Arteria axillaris",
    [
      [6.3, 149.65, 1.6, 0.45],
      [9.4, 148.4, 1.0, 0.44],
      [13.6, 146.2, -1.0, 0.42],
      [17.4, 142.8, -2.8, 0.4],
    ],
    [
      [14.4, 145.6, -1.4, 0.2],
      [13.4, 140, -1.4, 0.16],
      [13.0, 133, -2.4, 0.08],
    ],
  ],
  [
    "brachial-artery",
    "Brachial artery",
    "Arteria brachialis",
    [
      [17.4, 142.8, -2.8, 0.4],
      [17.3, 139.4, -2.6, 0.39],
      [17.7, 137, -2.5, 0.38],
      [19.0, 131, -2.4, 0.36],
      [20.5, 125.4, -2.1, 0.34],
      [21.1, 122.2, -1.5, 0.33],
      [22.7, 118.6, -0.9, 0.33],
      [24.2, 115.4, -1.3, 0.32],
    ],
    [
      [17.7, 137.2, -2.6, 0.18],
      [19.05, 136, -4.2, 0.17],
      [20.6, 133.9, -5.3, 0.16],
      [23.2, 129.8, -4.85, 0.14],
      [24.7, 126.4, -4.6, 0.12],
      [25.2, 124.4, -4.6, 0.1],
    ],
  ],
  [
    "radial-artery",
    "Radial artery",
    "Arteria radialis",
    [
      [24.2, 115.5, -1.3, 0.26],
      [26.9, 110, -1.35, 0.24],
      [29.2, 100, -0.2, 0.22],
      [31.0, 93, 0.1, 0.2],
      [32.3, 88.6, -0.2, 0.17],
      [31.4, 85.2, 0.3, 0.14],
    ],
  ],
  [
    "ulnar-artery",
    "Ulnar artery",
    "Arteria ulnaris",
    [
      [24.2, 115.5, -1.3, 0.28],
      [25.3, 113, -1.7, 0.27],
      [25.4, 110, -3.0, 0.26],
      [24.8, 106, -2.8, 0.25],
      [25.5, 102, -1.7, 0.24],
      [27.2, 97, -0.7, 0.23],
      [28.6, 93, 0.2, 0.22],
      [29.4, 87, 0.5, 0.18],
      [30.6, 84.4, 0.7, 0.15],
      [32.4, 84.8, 0.6, 0.13],
    ],
    ...FINGER_LINES,
  ],
];

/**
 * Both inner and outer carotid start at [3.2, 157.7, 2.4], 0.1 below the end of the common one and
 * thinner than its 0.43, so the fork shows no gap. Branches over the brain repeat a point of the
 * line they leave: [6.07, 172.3, 2.73] has radius 0.14 there and 0.1 here. Near the middle, x 0.12
 * with a radius of at most 0.12 keeps the listed points from crossing to the other side. A radius
 * under 0.05 would change nothing, as `drawn` raises it to that.
 */
const HEAD_ARTERIES: readonly Row[] = [
  [
    "common-carotid-artery",
    "Common carotid artery",
    "Arteria carotis communis",
    [
      [2.0, 148.1, 2.05, 0.4],
      [2.95, 151, 1.8, 0.41],
      [3.15, 154.6, 2.2, 0.41],
      [3.2, 157.8, 2.4, 0.43],
    ],
  ],
  [
    "internal-carotid-artery",
    "Internal carotid artery",
    "Arteria carotis interna",
    [
      [3.2, 157.7, 2.4, 0.37],
      [2.95, 161.4, 1.9, 0.3],
      [2.8, 165.6, 1.6, 0.28],
      [1.6, 168.2, 2.4, 0.26],
      [1.2, 170, 3.4, 0.22],
      [1.3, 171, 3.3, 0.2],
    ],
    // To the side through the lateral fissure, with branches over the outer face of the brain.
    [
      [1.3, 170.9, 3.3, 0.18],
      [2.6, 171.85, 3.7, 0.17],
      [4.2, 171.95, 3.85, 0.16],
      [5.5, 172.05, 3.55, 0.15],
      [6.07, 172.3, 2.73, 0.14],
      [6.54, 172.07, 1.58, 0.13],
      [6.83, 172, 0.3, 0.12],
      [7.04, 172.5, -1.05, 0.1],
      [6.95, 173.3, -2.69, 0.09],
      [6.48, 174.08, -4.05, 0.07],
      [5.69, 175.22, -4.96, 0.05],
    ],
    [
      [6.07, 172.3, 2.73, 0.1],
      [6.28, 173.01, 3.23, 0.09],
      [6.17, 174.28, 3.33, 0.08],
      [5.84, 175.65, 2.88, 0.07],
      [5.22, 177, 2.22, 0.05],
    ],
    [
      [6.54, 172.07, 1.58, 0.1],
      [6.81, 173.2, 0.94, 0.09],
      [6.7, 174.77, 0.53, 0.08],
      [6.27, 176.16, 0.04, 0.07],
      [5.41, 177.52, -0.41, 0.05],
    ],
    [
      [6.83, 172, 0.3, 0.1],
      [6.64, 171.01, -0.2, 0.08],
      [6.61, 170.81, -1.2, 0.07],
      [6.68, 171.33, -2.48, 0.05],
    ],
    // To the front, and back over the corpus callosum between the hemispheres.
    [
      [1.3, 170.9, 3.3, 0.16],
      [0.5, 171.4, 4.3, 0.14],
      [0.12, 172.3, 5.5, 0.12],
      [0.12, 174, 5.85, 0.11],
      [0.12, 175.3, 4.5, 0.1],
      [0.12, 175.6, 2.4, 0.09],
      [0.12, 175.4, -0.2, 0.06],
    ],
  ],
  [
    "external-carotid-artery",
    "External carotid artery",
    "Arteria carotis externa",
    [
      [3.2, 157.7, 2.4, 0.31],
      [3.5, 160.2, 2.5, 0.27],
      [3.95, 162.4, 1.5, 0.25],
      [5.0, 164.6, 0.7, 0.22],
      [6.05, 167, 1.1, 0.18],
      [7.1, 169.2, 1.7, 0.14],
      [8.1, 174.2, 2.2, 0.1],
      [7.1, 178.2, 2, 0.05],
    ],
    [
      [3.5, 160, 2.5, 0.2],
      [4.8, 161.2, 5.6, 0.17],
      [3.4, 164.4, 8.9, 0.14],
      [1.8, 168.6, 10.0, 0.09],
      [1.2, 170.8, 9.7, 0.05],
    ],
  ],
  [
    "vertebral-artery",
    "Vertebral artery",
    "Arteria vertebralis",
    [
      [3.2, 148.9, 1.2, 0.22],
      [2.2, 152.8, 1.0, 0.2],
      // Through the holes of the vertebrae, then round the medulla.
      [1.79, 155.5, 0.85, 0.2],
      [1.67, 158.2, 1.15, 0.2],
      [1.55, 160.9, 1.0, 0.2],
      [1.6, 162.9, 0.65, 0.2],
      [2.85, 165.0, 0.05, 0.2],
      [2.3, 166.0, -1.0, 0.19],
      [1.0, 166.4, -1.3, 0.19],
      [0.95, 167.1, -0.1, 0.18],
      [0.2, 168.4, 2.1, 0.18],
    ],
  ],
];

/** The trunk of the superior mesenteric artery; its branches start on it. */
export const MESENTERIC_ARTERY: readonly (readonly number[])[] = [
  [0.7, 121.6, -0.4, 0.4],
  [0.7, 119.4, 2, 0.38],
  [0.45, 117.4, 3.8, 0.36],
  [0.4, 115.4, 4.6, 0.34],
  [0, 110, 4.5, 0.3],
  [-3.4, 104.6, 4.7, 0.14],
];
/** Its vein, on the right of it. Both pass in front of the duodenum. */
export const MESENTERIC_VEIN: readonly (readonly number[])[] = [
  [-0.8, 120.2, 1.5, 0.42],
  [-0.6, 117.8, 3.4, 0.38],
  [-0.5, 115.4, 4.65, 0.36],
  [-1.1, 110.6, 4.4, 0.32],
  [-3.6, 106.4, 4.4, 0.18],
];

/**
 * Rows for `single`, drawn once, so x takes both signs and the lean of the aorta, from 2.9 to 0.3,
 * is in the numbers. The gut arteries begin inside the aorta's radius. The three branches of the
 * coeliac trunk all start at its end, [0.6, 123.2, 1.2], with radii of 0.28 or less against 0.38.
 * Keep such shared points equal when you change one.
 */
const TRUNK_ARTERIES: readonly Row[] = [
  [
    "descending-aorta",
    "Descending aorta",
    "Aorta descendens",
    [
      [2.9, 141.2, -3.0, 1.2],
      [2.7, 136, -3.9, 1.15],
      [2.1, 130, -3.15, 1.1],
      [0.9, 124.6, -1.9, 1.05],
      [0.5, 118, -0.45, 0.95],
      [0.3, 110.8, 0.35, 0.85],
    ],
  ],
  [
    "coeliac-trunk",
    "Coeliac trunk",
    "Truncus coeliacus",
    [
      [0.8, 123.4, -1.0, 0.42],
      [0.6, 123.2, 1.2, 0.38],
    ],
    [
      [0.6, 123.2, 1.2, 0.28],
      [3.2, 124, -0.1, 0.26],
      [5.6, 124.3, -2.7, 0.24],
      [7.6, 124.2, -2.9, 0.18],
    ],
    [
      [0.6, 123.2, 1.2, 0.26],
      [-1.6, 122.4, 2.8, 0.24],
      [-3.6, 123.8, 3.0, 0.18],
    ],
    [
      [0.6, 123.2, 1.2, 0.2],
      [1.9, 126, 1.2, 0.17],
      [2.6, 124.2, 3.6, 0.1],
    ],
  ],
  [
    "superior-mesenteric-artery",
    "Superior mesenteric artery",
    "Arteria mesenterica superior",
    MESENTERIC_ARTERY,
    ...[0.42, 0.5, 0.58, 0.67, 0.76].map((share, i) => {
      // Only the place is taken from the trunk, as each branch brings its own radius. Starts
      // follow by themselves when `MESENTERIC_ARTERY` changes, but the line after these five has
      // fixed points further out that do not.
      const [x, y, z] = curveAt(MESENTERIC_ARTERY, share);
      // Branches to the left, each sinking 2.8 and thinning from 0.2 to 0.07. Lower ones reach
      // less far: the first ends 5.2 to the side of its start, the fifth 5.2 - 4 * 0.3 = 4.
      return [
        [x, y, z, 0.2],
        [x + 2.8, y - 1.4, z + 0.9, 0.15],
        [x + 5.2 - i * 0.3, y - 2.8, z + 1.2, 0.07],
      ];
    }),
    [
      [...curveAt(MESENTERIC_ARTERY, 0.5).slice(0, 3), 0.2],
      [-4.6, 113.6, 3.6, 0.17],
      [-7.2, 111.4, 3.2, 0.08],
    ],
  ],
  [
    "inferior-mesenteric-artery",
    "Inferior mesenteric artery",
    "Arteria mesenterica inferior",
    [
      [0.4, 114, 0.3, 0.24],
      [2.4, 110.4, 1.6, 0.22],
      [3.9, 102.8, 2.2, 0.18],
      [2.4, 97.4, -2.2, 0.1],
    ],
    [
      [2.4, 110.4, 1.6, 0.18],
      [6.6, 110.8, 0.8, 0.14],
      [9.4, 113.6, 0, 0.07],
    ],
  ],
];

/**
 * Left-side rows for `both`, joined by their numbers like the arteries. The basilic vein starts
 * where the axillary ends, the cephalic starts on the axillary at x 9.6, and the median cubital
 * runs from the cephalic at y 117 to the basilic at y 121. Jugular and subclavian meet near [3.4,
 * 148.5, 3.4], where the left brachiocephalic vein of `TRUNK_VEINS` takes over. The order of the
 * points does not tell the flow: the jugular is listed downwards, the arm veins outwards from the
 * trunk.
 */
const VEINS_BOTH: readonly Row[] = [
  [
    "internal-jugular-vein",
    "Internal jugular vein",
    "Vena jugularis interna",
    [
      [3.3, 165.4, 0.8, 0.42],
      [3.85, 162, 1.5, 0.45],
      [4.2, 158.5, 2.2, 0.48],
      [4.2, 153, 2.6, 0.52],
      [3.4, 148.6, 3.4, 0.55],
    ],
  ],
  [
    "external-jugular-vein",
    "External jugular vein",
    "Vena jugularis externa",
    [
      [5.6, 163.5, 1.8, 0.2],
      [6.2, 157, 2.0, 0.24],
      [5.95, 150.8, 3.2, 0.26],
      [5.2, 148.8, 3.0, 0.26],
    ],
  ],
  [
    "subclavian-vein",
    "Subclavian vein",
    "Vena subclavia",
    [
      [3.4, 148.4, 3.4, 0.5],
      [6.2, 148.9, 3.2, 0.48],
    ],
  ],
  [
    "axillary-vein",
    "Axillary vein",
    "Vena axillaris",
    [
      [6.1, 148.9, 3.2, 0.48],
      [10.2, 147.4, 1.4, 0.46],
      [13.9, 144.2, -0.9, 0.44],
      [16.1, 140.4, -1.6, 0.38],
    ],
  ],
  [
    "basilic-vein",
    "Basilic vein",
    "Vena basilica",
    [
      [16.1, 140.4, -1.6, 0.34],
      [17.5, 133, -2.1, 0.32],
      [18.6, 128.6, -2.2, 0.3],
      [19.7, 124, -2.0, 0.27],
      [20.6, 120, -1.9, 0.26],
      [21.4, 115, -1.5, 0.24],
      [23.2, 107, -1.6, 0.22],
      [26.4, 96, -2.6, 0.18],
      [28.6, 88, -2.4, 0.12],
      [29.8, 83.6, -1.4, 0.08],
    ],
  ],
  [
    "cephalic-vein",
    "Cephalic vein",
    "Vena cephalica",
    [
      [9.6, 147.6, 1.7, 0.26],
      // In the groove between deltoid and pectoralis.
      [12, 148.2, 2.5, 0.26],
      [15.2, 146.1, 2.6, 0.25],
      [17, 143.8, 2.1, 0.24],
      [19.3, 139.3, 0.95, 0.24],
      [21.5, 133.6, 0.35, 0.24],
      [24.6, 126, -0.5, 0.24],
      [26.4, 116.6, -0.8, 0.23],
      [29.8, 104, -0.6, 0.2],
      [32.2, 93, -1.4, 0.16],
      [32.6, 87, -2.0, 0.1],
    ],
  ],
  [
    "median-cubital-vein",
    "Median cubital vein",
    "Vena mediana cubiti",
    [
      [26.3, 117, -0.8, 0.22],
      [24.2, 119.0, -0.3, 0.23],
      [22.6, 120.1, -0.5, 0.23],
      [21.3, 120.9, -0.95, 0.22],
      [20.5, 121.0, -1.9, 0.22],
    ],
  ],
];

/**
 * Drawn once, since the two sides differ: the left brachiocephalic vein crosses from x 3.4 to
 * -2.6, the right one drops almost straight. The left renal vein has to pass in front of the
 * aorta. At x 0.5 its back is at z 0.95 - 0.4 = 0.55, while the aorta's front is at -0.45 + 0.95 =
 * 0.5, so little room is left for a wider radius on either. The portal vein takes in
 * `MESENTERIC_VEIN` whole, whose upper end must stay at the portal vein's start.
 */
const TRUNK_VEINS: readonly Row[] = [
  [
    "brachiocephalic-veins",
    "Brachiocephalic veins",
    "Venae brachiocephalicae",
    [
      [3.4, 148.2, 3.6, 0.66],
      [1.0, 146.9, 4.4, 0.68],
      [-2.6, 145.0, 3.7, 0.72],
    ],
    [
      [-3.4, 148.4, 3.5, 0.66],
      [-2.8, 145.0, 3.7, 0.75],
    ],
  ],
  [
    "inferior-vena-cava",
    "Inferior vena cava",
    "Vena cava inferior",
    [
      [-2.25, 129.1, -0.05, 1.05],
      [-2.7, 126, -0.9, 1.08],
      [-3, 122, -1.2, 1.05],
      [-2.5, 116, -0.6, 0.98],
      [-1.8, 112.6, 0.05, 0.95],
      [-1.2, 109.4, 0.15, 0.9],
    ],
  ],
  [
    "left-renal-vein",
    "Left renal vein",
    "Vena renalis sinistra",
    [
      [-2.6, 118.4, -1, 0.44],
      [-1.2, 118.4, -0.15, 0.42],
      [0.5, 118.4, 0.95, 0.4],
      [3.2, 118.4, 0.3, 0.42],
      [4.9, 118.2, -0.9, 0.36],
      [5.7, 118, -1.7, 0.3],
    ],
  ],
  [
    "right-renal-vein",
    "Right renal vein",
    "Vena renalis dextra",
    [
      [-2.6, 116.8, -0.7, 0.44],
      [-3.8, 116.4, -0.5, 0.42],
      [-5, 116.2, -0.9, 0.36],
      [-5.8, 116, -1.7, 0.3],
    ],
  ],
  [
    "portal-vein",
    "Portal vein",
    "Vena portae hepatis",
    [
      [-0.8, 120.0, 1.4, 0.5],
      [-2.6, 122.4, 2.2, 0.55],
      [-3.9, 123.9, 1.6, 0.46],
    ],
    [
      [-3.8, 123.8, 1.65, 0.4],
      [-6.4, 125.4, 1.4, 0.34],
      [-9.4, 126.2, 0.6, 0.16],
    ],
    [
      [-3.8, 123.8, 1.65, 0.36],
      [-1.4, 125.4, 3.0, 0.3],
      [2.4, 126.4, 4.2, 0.14],
    ],
    MESENTERIC_VEIN,
    [
      [-0.8, 120.4, 1.4, 0.34],
      [3.2, 121.4, 0, 0.3],
      [5.4, 122.2, -2, 0.28],
      [7.6, 123.3, -3.4, 0.2],
    ],
  ],
  [
    "hepatic-veins",
    "Hepatic veins",
    "Venae hepaticae",
    [
      [-9.4, 127.2, -0.4, 0.16],
      [-5.8, 128.6, -0.2, 0.38],
      [-2.6, 129.5, -0.1, 0.42],
    ],
    [
      [-4.6, 126.2, 5.2, 0.16],
      [-3.6, 128.2, 2.8, 0.36],
      [-2.4, 129.5, 0.3, 0.42],
    ],
    [
      [3.4, 128.0, 4.6, 0.14],
      [0.4, 128.8, 2.6, 0.34],
      [-1.9, 129.5, 0.4, 0.4],
    ],
  ],
  [
    "azygos-vein",
    "Azygos vein",
    "Vena azygos",
    [
      [-2.6, 141.8, 2.6, 0.32],
      [-2.2, 142.2, -1.4, 0.32],
      [-1.4, 139, -3.0, 0.3],
      [-1.2, 130, -3.8, 0.26],
      [-1.0, 121, -2.4, 0.16],
    ],
  ],
];

/** Vessels that follow the lower edge of ribs 3 to 11. */
export const underRibs = (drop: number, radius: number) => (): Mesh =>
  joined(
    [2, 3, 4, 5, 6, 7, 8, 9, 10].map((i) =>
      tube(
        ribCurve(i).map(([x, y, z]) => [x * 0.975, y - drop, z * 0.975, radius]),
        { sides: 6, step: 1.4 },
      ),
    ),
  );

/**
 * The caller builds the heart, which comes first in the group. The renal arteries get two drawings
 * because their courses differ: one ends at y 118.4, the other at 116.4, much as the renal veins
 * end at 118 and 116. Both are written with positive x. The intercostal arteries get one drawing,
 * set 0.75 below each rib's curve.
 */
export function vessels(heart: Group): Group {
  return group(
    "cardiovascular-system",
    "Cardiovascular System",
    "Systema cardiovasculare",
    heart,
    greatVessels(),
    group(
      "arteries",
      "Arteries",
      "Arteriae",
      single("artery", TRUNK_ARTERIES),
      both("artery", HEAD_ARTERIES),
      both("artery", ARM),
      pair(
        "renal-artery",
        "Renal artery",
        "Arteria renalis",
        "f",
        "artery",
        drawn([
          [
            [0.1, 119.2, -0.9, 0.32],
            [1.8, 118.9, -1.1, 0.31],
            [3.0, 118.6, -1.4, 0.3],
            [5.7, 118.4, -2.2, 0.24],
          ],
        ]),
        drawn([
          [
            [0.1, 118.8, -0.8, 0.3],
            [1.2, 118.2, -1, 0.28],
            [2.1, 117.7, -1.85, 0.27],
            [3.2, 117.1, -2.1, 0.28],
            [5.8, 116.4, -2.2, 0.24],
          ],
        ]),
      ),
      pair(
        "intercostal-arteries",
        "Intercostal arteries",
        "Arteriae intercostales",
        "f",
        "artery",
        underRibs(0.75, 0.09),
      ),
      legArteries(),
    ),
    group("veins", "Veins", "Venae", single("vein", TRUNK_VEINS), both("vein", VEINS_BOTH), legVeins()),
  );
}
