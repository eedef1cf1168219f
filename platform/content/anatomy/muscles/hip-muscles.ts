/** Muscles between pelvis and thigh. */
import type { Mesh } from "../../shapes/mesh.ts";
import { strap } from "../../shapes/sweep.ts";
import { patchAt } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { fleshSheet, rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { group, pair } from "../parts.ts";
import type { Group, Part } from "../parts.ts";

/**
 * `rows` turns each entry into a pair of parts shaped against the outline of the body. Within an
 * entry the fibres have equally many points and are listed in order across the muscle: those of
 * the gluteus maximus start at heights 103.4, 100, 95.6 and 91.4. The two gemelli have a single
 * fibre, which spans no width, so they state `wide` themselves. `depth` is given just for the
 * three muscles near the surface and counts from the skin: SKIN + 0.3 puts the gluteus maximus at
 * 0.85, the tensor at 0.55.
 */
const HIP: readonly Row[] = [
  [
    "gluteus-maximus",
    "Gluteus maximus",
    "Musculus gluteus maximus",
    { thick: 4, depth: SKIN + 0.3, tendons: [0.04, 0.12], sides: 40, rows: 24 },
    [
      [5.2, 103.4, -9.4],
      [9.6, 99.8, -10.4],
      [14.4, 93.4, -5.8],
      [16.6, 86, -1.8],
    ],
    [
      [2.8, 100, -10.6],
      [8.4, 95.4, -12.4],
      [13.9, 88.6, -7.4],
      [16.4, 81.4, -2],
    ],
    [
      [1.8, 95.6, -11],
      [7, 90.6, -12.6],
      [12.3, 85, -8.2],
      [15.6, 77.6, -2.2],
    ],
    [
      [1.4, 91.4, -10.4],
      [5.6, 86.4, -11.2],
      [10.4, 82.4, -8],
      [13.4, 75.4, -2.2],
    ],
  ],
  [
    "gluteus-medius",
    "Gluteus medius",
    "Musculus gluteus medius",
    { thick: 2.3, depth: SKIN + 0.2, tendons: [0.04, 0.14], sides: 32 },
    [
      [5.8, 103.4, -10],
      [10, 96.4, -8.8],
      [15, 89.6, -3.2],
    ],
    [
      [12.5, 106.9, -4.2],
      [14.9, 99.2, -4.4],
      [15.6, 88.6, -2],
    ],
    [
      [15.2, 105.5, 0.5],
      [15.9, 98, -0.2],
      [15.7, 88.4, -0.8],
    ],
    [
      [14.1, 102.2, 3.9],
      [14.9, 96, 3.3],
      [15.4, 88.8, 0.4],
    ],
  ],
  [
    "tensor-fasciae-latae",
    "Tensor fasciae latae",
    "Musculus tensor fasciae latae",
    { thick: 2.4, depth: SKIN, tendons: [0.05, 0.16], peak: 0.5, sides: 22 },
    [
      [12.5, 99.6, 5],
      [13, 93.6, 5.4],
      [14.6, 86.6, 4.4],
      [17, 80.8, 1.9],
    ],
    [
      [13.7, 102, 3.4],
      [15.2, 94.6, 2.6],
      [17, 86.6, 0.8],
      [17.2, 81.2, 0.2],
    ],
  ],
  [
    "gluteus-minimus",
    "Gluteus minimus",
    "Musculus gluteus minimus",
    { thick: 1.5, tendons: [0.04, 0.2], sides: 30 },
    [
      [8.5, 98.4, -6.2],
      [11.6, 95, -4.8],
      [14.7, 90.4, -1],
    ],
    [
      [11.9, 101, -4.4],
      [13, 96.6, -3],
      [14.9, 90.2, -0.6],
    ],
    [
      [13.9, 102.2, -0.6],
      [13.9, 96.4, 0],
      [15, 90, 0],
    ],
    [
      [13.9, 100, 2.8],
      [13.9, 95.8, 2],
      [15.1, 89.6, 0.5],
    ],
  ],
  [
    "piriformis",
    "Piriformis",
    "Musculus piriformis",
    { thick: 1.6, tendons: [0.04, 0.24], sides: 20 },
    [
      [2.2, 98.4, -6.6],
      [6.2, 96.4, -6.9],
      [10.6, 93.3, -5.6],
      [13.5, 91.8, -2.7],
    ],
    [
      [2, 95.2, -8.3],
      [6, 93.7, -7.8],
      [10.2, 92.1, -6.1],
      [13.5, 91.5, -3],
    ],
  ],
  [
    "obturator-internus",
    "Obturator internus",
    "Musculus obturatorius internus",
    { thick: 0.9, tendons: [0.05, 0.34], tendon: 0.5, sides: 22, rows: 26 },
    [
      [4.7, 91, 2.2],
      [4.8, 89.8, -3],
      [6.3, 88.8, -5.6],
      [9.6, 89.8, -4.7],
      [12.8, 90.7, -3.3],
    ],
    [
      [2.2, 88.5, 3.1],
      [3.9, 88.4, -2.4],
      [6.1, 88.2, -5.8],
      [9.6, 89.3, -4.7],
      [12.8, 90.4, -3.3],
    ],
    [
      [3.3, 85.4, 0.9],
      [4.1, 86.6, -2.8],
      [6, 87.6, -5.6],
      [9.6, 88.8, -4.7],
      [12.8, 90.1, -3.3],
    ],
  ],
  [
    "gemellus-superior",
    "Gemellus superior",
    "Musculus gemellus superior",
    { thick: 0.8, wide: 0.45, tendons: [0.06, 0.14], tendon: 0.4, rows: 14, sides: 12 },
    [
      [6.6, 90.1, -5.7],
      [9.4, 90.5, -4.7],
      [12.8, 91, -3.3],
    ],
  ],
  [
    "gemellus-inferior",
    "Gemellus inferior",
    "Musculus gemellus inferior",
    { thick: 0.8, wide: 0.5, tendons: [0.06, 0.14], tendon: 0.4, rows: 14, sides: 12 },
    [
      [6.9, 87.1, -5.8],
      [9.7, 88.3, -4.8],
      [12.7, 89.7, -3.4],
    ],
  ],
  [
    "quadratus-femoris",
    "Quadratus femoris",
    "Musculus quadratus femoris",
    { thick: 1, tendons: [0.06, 0.08] },
    [
      [7.2, 87.4, -4.2],
      [10, 87.6, -4.3],
      [12.8, 87.8, -3.6],
    ],
    [
      [6.8, 84.2, -4],
      [9.8, 84.4, -4.2],
      [12.4, 84.8, -3],
    ],
  ],
];

/** From the iliac crest over the front of the hip joint to the lesser trochanter; the fibres lie side by side. */
const ILIACUS: readonly (readonly Point[])[] = [
  [
    [12, 99.6, 3.6],
    [11.1, 98, 3.5],
    [10, 95.9, 4.15],
    [11.4, 91.7, 3.2],
    [10.6, 88, 1.2],
    [10.9, 85.2, -1.5],
  ],
  [
    [13.3, 102.4, 2.7],
    [11.6, 98.9, 1.9],
    [9.6, 96.1, 4],
    [11, 92, 3.3],
    [10.4, 88.2, 1.3],
    [10.9, 85.4, -1.6],
  ],
  [
    [13.5, 104.7, 0.6],
    [11.7, 99.9, -0.3],
    [9.2, 96.3, 3.65],
    [10.6, 92.3, 3.4],
    [10.2, 88.4, 1.4],
    [10.9, 85.6, -1.7],
  ],
  [
    [12.5, 105.7, -2.1],
    [10.9, 100.6, -2.6],
    [8.8, 96.5, 3.3],
    [10.2, 92.6, 3.5],
    [10, 88.6, 1.5],
    [10.9, 85.8, -1.8],
  ],
  [
    [10.1, 105.3, -4.6],
    [9.2, 100.7, -4.6],
    [8.5, 96.7, 2.5],
    [9.8, 92.9, 3.6],
    [9.7, 88.8, 1.6],
    [10.9, 86, -2],
  ],
  [
    [8, 103.2, -5.6],
    [7.9, 100.2, -4],
    [8, 97, 1.6],
    [9.5, 93.1, 3.6],
    [9.5, 89, 1.7],
    [10.9, 86.2, -2.1],
  ],
];

/** A sheet that fills the hollow of the hip bone, and a thick bundle below. */
function iliacus(): Mesh {
  // Half the thickness at a place. Along the middle fibre it climbs from 0.08 at the origin to
  // 0.83 at v = 0.2, holds until about v = 0.83 and falls back to 0.08. The bundle below comes
  // from the fibres closing in: their ends lie about 10 apart at the crest and little more than 1
  // at the insertion. In the texture below, the second number turns negative after v = 0.92, which
  // makes the insertion tendon, while the origin starts at 0 and is redder. Full red lies between
  // v = 0.3 and v = 0.67.
  const half = (u: number, v: number): number => (0.08 + 0.75 * Math.min(1, 5 * v, 6 * (1 - v))) * rounded(u);
  return fleshSheet(
    (u, v) => patchAt(ILIACUS, u, v),
    half,
    16,
    24,
    (u, v) => [u * 2, Math.min(v * 20, (1 - v) * 24 - 2)],
  );
}
/**
 * Rounds the cross-section like half an ellipse: 1 in the middle, 0.65 at u = 0.1 and 0.12 at both
 * edges, so the sheet keeps some thickness there. `u` must stay within 0 and 1, because outside
 * them the root of a negative number gives NaN. `iliacus` may stand above this constant since it
 * reads it only when the mesh is made.
 */
const rounded = (u: number): number => 0.12 + 0.88 * (4 * u * (1 - u)) ** 0.5;

/**
 * Each row is x, y, z, width and thickness, from the spine down. The belly is thickest at height
 * 106, with 1.8 by 1.5. The line comes forward to z = 3.3 at height 93.6, to pass in front of the
 * hip joint, and then turns back to z = -1.6. Its last point lies among the last points of
 * `ILIACUS`, as both muscles share one insertion; move one and the other has to follow.
 */
const psoas = (): Mesh =>
  strap(
    [
      [2.9, 120, -3.4, 0.5, 0.5],
      [3.4, 116.5, -3.2, 1.05, 0.95],
      [4.2, 112, -2.9, 1.45, 1.2],
      [5.5, 106, -2, 1.8, 1.5],
      [6.5, 101, 0.2, 1.7, 1.4],
      [7.3, 97.3, 2.2, 1.5, 1.25],
      [8.4, 93.6, 3.3, 1.2, 1],
      [9.7, 89.8, 2.3, 0.95, 0.8],
      [11, 86, -1.6, 0.5, 0.35],
    ],
    [0, 0, 1],
    [0.04, 0.14],
  );

/**
 * The meshes are handed over as functions, and nothing is shaped while this list is put together.
 * The psoas and the iliacus form a group of their own within the region. Unlike the muscles from
 * `HIP`, they take no account of the body's outline: their coordinates alone place them, so a
 * change to the body form calls for a check that they still fit.
 */
export const hipMuscles = (): (Part | Group)[] => [
  ...rows(HIP),
  group(
    "iliopsoas",
    "Iliopsoas",
    "Musculus iliopsoas",
    pair("psoas-major", "Psoas major", "Musculus psoas major", "m", "muscle", psoas),
    pair("iliacus", "Iliacus", "Musculus iliacus", "m", "muscle", iliacus),
  ),
];
