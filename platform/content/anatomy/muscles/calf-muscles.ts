/** Muscles of calf, shin and foot. */
import { joined } from "../../shapes/mesh.ts";
import { muscle } from "../../shapes/sweep.ts";
import type { MuscleOptions } from "../../shapes/sweep.ts";
import { add, mix } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { pointInFoot, TOE_JOINTS } from "../bones/foot.ts";
import { outline, rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";
import { allTendon, strand } from "./tendons.ts";

/**
 * Builds the calf, shin and foot muscles as body parts, by two routes. Muscles that need only a
 * belly are rows of this table, which `rows` turns into parts; the two long toe flexors go through
 * `toeFlexor`, which joins a belly to separate tendon strands in one mesh. Points here run from
 * the upper end to the foot in body coordinates, height second, whereas tendon strands are given
 * in the foot's own coordinates. A row with a single line of points sets `wide`; one with several
 * lines leaves it out, since the lines themselves spread the muscle. Lines may differ in length:
 * the soleus has 4, 4 and 5 points.
 */
const CALF: readonly Row[] = [
  [
    "tibialis-anterior",
    "Tibialis anterior",
    "Musculus tibialis anterior",
    { thick: 2.4, wide: 1.4, depth: SKIN, tendons: [0.04, 0.5], tendon: 0.16, peak: 0.26, rows: 34 },
    [
      [12.7, 41.8, -0.3],
      [12.8, 38, 0.1],
      [12.8, 33, 0.4],
      [12.3, 26, 0.6],
      [11.3, 18, 0.6],
      [10.2, 10.5, 0.3],
      [9.2, 6.2, 1.5],
      [8.9, 3.1, 4],
    ],
  ],
  [
    "extensor-hallucis-longus",
    "Extensor hallucis longus",
    "Musculus extensor hallucis longus",
    { thick: 1.1, wide: 0.7, tendons: [0.05, 0.6], tendon: 0.24, peak: 0.2, rows: 40, sides: 10 },
    [
      [13.1, 31, -2.4],
      [12.9, 25, -1.5],
      [12.3, 18, -0.8],
      [11.1, 10.5, 0.1],
      [10.2, 7, 2.2],
      [10.1, 4.5, 5.1],
      [10.2, 2.8, 11.2],
      [10.85, 2, 15],
    ],
  ],
  [
    "extensor-digitorum-longus",
    "Extensor digitorum longus",
    "Musculus extensor digitorum longus",
    { thick: 2.3, wide: 1.25, depth: SKIN, tendons: [0.04, 0.3], tendon: 0.2, peak: 0.42, rows: 30 },
    [
      [13.5, 41.4, -1.6],
      [14.5, 35, -1.3],
      [14.5, 28, -1.2],
      [13.8, 20, -1],
      [12.5, 12.5, -0.3],
      [11.5, 8.6, 0.5],
    ],
  ],
  [
    "fibularis-longus",
    "Fibularis longus",
    "Musculus fibularis longus",
    { thick: 2.1, wide: 1.25, depth: SKIN, tendons: [0.04, 0.66], tendon: 0.18, peak: 0.2, rows: 40, sides: 12 },
    [
      [14.3, 41, -3.4],
      [15.2, 35, -3.3],
      [15.2, 28, -3.7],
      [14.4, 20, -4.8],
      [13.5, 11, -4.9],
      [13.2, 6.2, -4.7],
      [13.8, 3.6, -2.3],
      [14.4, 2.8, 0],
      [14.5, 2.25, 1.2],
      [13.8, 1.55, 2.1],
      [12.3, 1.5, 3.1],
      [10.4, 2.1, 5.4],
    ],
  ],
  [
    "gastrocnemius-medial",
    "Gastrocnemius, medial head",
    "Caput mediale musculi gastrocnemii",
    { thick: 2.7, depth: SKIN, tendons: [0.16, 0.07], peak: 0.55, sides: 22, rows: 24 },
    [
      [8.2, 51.2, -3.9],
      [7.9, 47.6, -5.7],
      [6.3, 41, -5.1],
      [6.2, 33.4, -5.6],
      [8.5, 25.6, -6.4],
    ],
    [
      [9, 51.2, -3.9],
      [9.8, 47.2, -6.2],
      [10.4, 41, -7],
      [10.6, 33.4, -7.4],
      [10.4, 25.8, -7.1],
    ],
  ],
  [
    "gastrocnemius-lateral",
    "Gastrocnemius, lateral head",
    "Caput laterale musculi gastrocnemii",
    { thick: 2.6, depth: SKIN, tendons: [0.16, 0.07], peak: 0.55, sides: 22, rows: 24 },
    [
      [12.8, 51.2, -3.9],
      [12.7, 47.6, -5.8],
      [14.8, 41, -5.5],
      [14.9, 34.6, -5.6],
      [13.2, 29.6, -6.5],
    ],
    [
      [12, 51.2, -3.9],
      [11.2, 47.2, -6.2],
      [10.7, 41, -7],
      [10.7, 34.6, -7.4],
      [10.8, 29.6, -7.3],
    ],
  ],
  [
    "soleus",
    "Soleus",
    "Musculus soleus",
    { thick: 2, depth: SKIN + 1.3, tendons: [0.05, 0.1], peak: 0.5, sides: 28, rows: 24 },
    [
      [9, 34.6, -3],
      [7.4, 28, -4.2],
      [8.2, 20, -4.9],
      [9.9, 12, -5.3],
    ],
    [
      [10.9, 37.4, -4.7],
      [10.7, 29, -5.5],
      [10.5, 20, -5.5],
      [10.5, 12, -5.4],
    ],
    [
      [13.8, 40, -4.6],
      [14.8, 34, -5.0],
      [14.6, 27, -5.8],
      [13, 19, -6],
      [11.2, 12, -5.3],
    ],
  ],
  [
    "tibialis-posterior",
    "Tibialis posterior",
    "Musculus tibialis posterior",
    { thick: 1.3, wide: 1.1, tendons: [0.05, 0.42], tendon: 0.24, peak: 0.3, rows: 28 },
    [
      [12.3, 37, -3.2],
      [11.9, 30, -3.4],
      [11, 20, -3.7],
      [9.5, 11, -4],
      [8.2, 6.2, -3.1],
      [8.3, 4.2, 1.6],
    ],
  ],
  [
    "popliteus",
    "Popliteus",
    "Musculus popliteus",
    { thick: 0.8, tendons: [0.3, 0.06], tendon: 0.5, peak: 0.68, sides: 20, rows: 20 },
    [
      [14.35, 47.9, -2.5],
      [13.4, 45.4, -4.9],
      [11.6, 43, -5],
      [8.3, 41, -4.1],
    ],
    [
      [14.35, 47.4, -2.5],
      [13.4, 44.5, -4.9],
      [11.2, 40, -4.4],
      [9.3, 35.6, -3.1],
    ],
  ],
  [
    "fibularis-brevis",
    "Fibularis brevis",
    "Musculus fibularis brevis",
    { thick: 0.8, wide: 0.7, tendons: [0.05, 0.46], tendon: 0.26, peak: 0.28, rows: 30 },
    [
      [14.4, 29, -3.3],
      [14.2, 23, -3.1],
      [13.8, 16, -3.2],
      [13.5, 10, -4],
      [13.3, 6, -4.2],
      [14, 4, -1.6],
      [14.6, 2.6, 2.2],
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
    { thick: 0.6, wide: 1, tendons: [0.06, 0.3] },
    [
      [12.3, 4.5, -0.6],
      [12.9, 4.6, 2],
      [12.7, 4.2, 5],
      [12.3, 2.9, 8.4],
    ],
  ],
];

/** A muscle behind the shin whose tendons run along the sole; each names the places that it passes in the foot. */
const toeFlexor = (
  id: string,
  name: string,
  latin: string,
  options: MuscleOptions,
  belly: readonly Point[],
  tendons: readonly (readonly Point[])[],
): Part[] =>
  pair(id, name, latin, "m", "muscle", () =>
    joined([
      muscle(outline().body, [belly], options),
      ...tendons.map((way) => allTendon(strand(pointInFoot, way, 0.16))),
    ]),
  );

/** Where the long flexor of the toes splits. */
const SPLIT: Point = [-0.3, 1.3, 4.4];

/**
 * The belly is in body coordinates, so its last points pass through `pointInFoot`, while the
 * tendons stay in foot coordinates because `strand` receives that conversion. Belly and tendons
 * must share a point or a gap opens: `SPLIT` serves both for the toes, but the big toe's flexor
 * repeats [-1.3, 2.9, 1] by hand, so change both copies together. `slice(1)` skips the first entry
 * of `TOE_JOINTS`. Each other toe needs four joints: its tendon leaves `SPLIT`, passes 1.3 below a
 * point 0.6 of the way from joint 0 to joint 1, then 0.85, 0.62 and 0.42 below joints 1, 2 and 3.
 */
export const calfMuscles = (): Part[] => [
  ...rows(CALF),
  ...toeFlexor(
    "flexor-digitorum-longus",
    "Flexor digitorum longus",
    "Musculus flexor digitorum longus",
    { thick: 1.1, wide: 0.9, tendons: [0.05, 0.46], tendon: 0.3, peak: 0.28, rows: 34, sides: 12 },
    [
      [9.9, 33, -3],
      [9.3, 27, -3.5],
      [9, 19, -3.7],
      [8.5, 11, -4.4],
      [8.1, 6.4, -3.7],
      [8.8, 3.5, -1],
      pointInFoot(SPLIT),
    ],
    TOE_JOINTS.slice(1).map((joints) => [
      SPLIT,
      add(mix(joints[0], joints[1], 0.6), [0, -1.3, 0]),
      ...[0.85, 0.62, 0.42].map((drop, k) => add(joints[k + 1], [0, -drop, 0])),
    ]),
  ),
  ...toeFlexor(
    "flexor-hallucis-longus",
    "Flexor hallucis longus",
    "Musculus flexor hallucis longus",
    { thick: 1.1, wide: 0.9, tendons: [0.05, 0.4], tendon: 0.28, peak: 0.36, rows: 34, sides: 12 },
    [
      [13.1, 29, -5],
      [12.5, 22, -4.6],
      [11.9, 14, -4.4],
      [10.6, 7.6, -4.7],
      pointInFoot([-0.9, 4.6, -2.3]),
      pointInFoot([-1.3, 2.9, 1]),
    ],
    [
      [
        [-1.3, 2.9, 1],
        [-1.5, 2, 5],
        [-2.2, 1, 10.5],
        [-2.5, 0.65, 13.6],
        [-2.45, 0.6, 17],
      ],
    ],
  ),
];
