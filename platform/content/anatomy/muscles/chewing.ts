/** The muscles that move the jaw, and the cheek between its halves. */
import { onSurface, placed } from "../../shapes/field.ts";
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { muscle } from "../../shapes/sweep.ts";
import { mix, patchAt } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { softly } from "./head-muscles.ts";
import { fleshSheet, outline, rows } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";
import { HEAD, vault } from "../bones/skull-form.ts";

/** Where the temporalis arises, in an arc from the brow to behind the ear. */
const ARC: readonly Point[] = [
  [5.2, 173.2, 6.4],
  [6.0, 175.6, 4.8],
  [6.8, 177.2, 2.2],
  [7.2, 177.2, -1.0],
  [7.4, 175.2, -3.6],
  [7.2, 172.2, -4.2],
  [6.6, 170.2, -2.4],
];

/** Lies on the bone, narrows to a tendon inside the zygomatic arch and holds the jaw's front process. */
function temporalis(): Mesh {
  const skull = placed(vault(), HEAD);
  const fibres = ARC.map((origin, i): Point[] => {
    const gate: Point = [5.35, 169.4, 4.5 - i * 0.2];
    const onBone = [0, 0.35, 0.7].map((t, k) => onSurface(skull, mix(origin, gate, t), [0.1, 0.36, 0.45][k]));
    return [...onBone, gate, [5.0, 167.4, 4.1 - i * 0.1]];
  });
  return muscle(outline().head, fibres, { thick: 0.75, tendons: [0.08, 0.34], tendon: 0.4, rows: 22, sides: 32 });
}

/** Slants from the front of the zygomatic arch back to the angle of the jaw. */
const SUPERFICIAL: readonly (readonly Point[])[] = [
  [
    [5.0, 167.1, 7.0],
    [5.5, 164.8, 6.1],
    [5.15, 162.9, 5.5],
    [4.6, 161.5, 4.9],
  ],
  [
    [6.1, 167.6, 5.3],
    [6.1, 165.0, 4.5],
    [5.65, 162.8, 3.8],
    [4.9, 160.9, 3.4],
  ],
  [
    [6.65, 168.0, 3.5],
    [6.0, 165.2, 2.7],
    [5.6, 163.2, 2.0],
    [5.0, 161.7, 1.5],
  ],
];
/** Falls from the back of the arch to the upper half of the jaw's branch. */
const DEEP: readonly (readonly Point[])[] = [
  [
    [6.3, 168.0, 4.6],
    [5.8, 166.2, 4.0],
    [5.4, 164.2, 3.4],
  ],
  [
    [6.6, 168.4, 2.2],
    [5.9, 166.4, 2.0],
    [5.45, 164.2, 1.7],
  ],
];

function masseter(): Mesh {
  const layer = (fibres: readonly (readonly Point[])[], thick: number, tendon: number): Mesh =>
    fleshSheet(
      (u, v) => patchAt(fibres, u, v),
      (u, v) => 0.04 + (thick / 2) * Math.sqrt(softly(u, v)),
      14,
      12,
      // Streaks of the tendon from the arch run down between the fibres.
      (u, v) => [u, Math.min(v * 6 - tendon * (1 + Math.sin(u * 19)), (1 - v) * 6 - 0.1)],
    );
  return joined([layer(SUPERFICIAL, 0.9, 0.8), layer(DEEP, 0.5, 0.3)]);
}

const CHEWING: readonly Row[] = [
  [
    "lateral-pterygoid",
    "Lateral pterygoid",
    "Musculus pterygoideus lateralis",
    { thick: 1.7, wide: 0.8, tendons: [0.02, 0.2], tendon: 0.45, rows: 14, sides: 14 },
    [
      [2.4, 167.0, 4.4],
      [3.5, 167.1, 3.4],
      [4.8, 167.2, 1.8],
    ],
  ],
  [
    "medial-pterygoid",
    "Medial pterygoid",
    "Musculus pterygoideus medialis",
    { thick: 0.9, tendons: [0.05, 0.1], tendon: 0.6, rows: 14, sides: 16 },
    [
      [1.8, 165.8, 4.2],
      [3.0, 163.8, 3.9],
      [4.1, 161.6, 3.4],
    ],
    [
      [1.8, 166.4, 3.2],
      [3.2, 164.4, 2.6],
      [4.3, 162.2, 1.8],
    ],
  ],
  [
    "buccinator",
    "Buccinator",
    "Musculus buccinator",
    { thick: 0.32, tendons: [0.05, 0.08], tendon: 0.7, rows: 12, sides: 16 },
    [
      [3.6, 165.4, 4.2],
      [4.2, 165.4, 5.6],
      [3.8, 164.9, 7.3],
      [2.6, 164.2, 8.7],
    ],
    [
      [3.8, 162.4, 4.2],
      [4.2, 162.4, 5.6],
      [3.8, 162.8, 7.3],
      [2.6, 163.4, 8.7],
    ],
  ],
];

export const chewingMuscles = (): Part[] => [
  ...pair("temporalis", "Temporalis", "Musculus temporalis", "m", "muscle", temporalis),
  ...pair("masseter", "Masseter", "Musculus masseter", "m", "muscle", masseter),
  ...rows(CHEWING, "head"),
];
