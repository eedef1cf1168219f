/** Muscles of the chest. */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { muscle } from "../../shapes/sweep.ts";
import { curve, mix } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { bellyWall } from "./belly-wall.ts";
import { besideSlip, onRibs, serratus } from "./flank.ts";
import { fleshSheet, outline, rows, SKIN } from "./muscle-rows.ts";
import type { Row } from "./muscle-rows.ts";
import { pair } from "../parts.ts";
import type { Part } from "../parts.ts";
import { archOf } from "../bones/ribcage.ts";

/**
 * Five lines from the collarbone down to the lower edge, all running to the upper arm. Their
 * starts spread from y 150.2 to 133, their ends only from 142.9 to 138.5 in steps of 1.1, which
 * gathers the fan into a narrow tendon. The lines must stay in this order, so that neighbours in
 * the list are neighbours in the muscle.
 */
const CHEST: readonly Row[] = [
  [
    "pectoralis-major",
    "Pectoralis major",
    "Musculus pectoralis major",
    { thick: 1.9, depth: SKIN, tendons: [0.05, 0.3], peak: 0.4, sides: 40, rows: 24 },
    [
      [9.4, 150.2, 5.2],
      [13.4, 147.0, 4.0],
      [17.7, 144.2, 0.9],
      [20.1, 142.9, -1.9],
    ],
    [
      [1.6, 148.2, 7.2],
      [9.4, 145.6, 8.0],
      [17.8, 143, 1],
      [20.2, 141.8, -1.9],
    ],
    [
      [0.6, 143, 9.6],
      [8.2, 141.8, 10.2],
      [17.8, 141.7, 1.1],
      [20.4, 140.7, -1.9],
    ],
    [
      [0.6, 137.2, 10.9],
      [7.8, 137.8, 11.2],
      [17.7, 140.4, 1.1],
      [20.5, 139.6, -1.9],
    ],
    [
      [2.4, 133.0, 11.4],
      [9.6, 133.0, 10.8],
      [17.4, 139, 1.2],
      [20.6, 138.5, -1.9],
    ],
  ],
];

/** A fan from the third to the fifth rib to the coracoid process, with a slip on each rib. */
function pectoralisMinor(): Mesh {
  // Ribs count from 0 and may be fractional: v = 1/6 gives 2, the third rib, and v = 1 gives 4,
  // the fifth.
  const ribAt = (v: number): number => 1.6 + 2.4 * v;
  // Here u runs from the coracoid process (0) to the ribs (1). The term over is 0 at the start,
  // 0.575 halfway and -0.25 at the end, so the sheet arches outwards and then dips towards the
  // rib.
  const at = (u: number, v: number): Point => {
    const rib = ribAt(v);
    const onRib = onRibs(rib, 0.93 - 0.07 * besideSlip(rib));
    const [x, y, z] = mix([15.0 + 0.5 * v, 148.5 - 0.6 * v, -1.5], onRib, u);
    const over = 0.7 * Math.sin(Math.PI * u) - 0.25 * u;
    return [x + over * 0.5, y, z + over * 0.85];
  };
  // Half the thickness: 0.12 at both ends and at most 0.36 between. The last factor thins the
  // upper and lower edges to 0.3 of the swelling. A u outside 0 to 1 could make the sine negative,
  // and its power NaN.
  const half = (u: number, v: number): number =>
    0.12 +
    0.24 * Math.sin(Math.PI * u) ** 0.7 * (1 - 0.4 * u * besideSlip(ribAt(v))) * Math.min(1, 0.3 + 6 * v * (1 - v));
  // The second value falls towards both ends: -1.5 at u = 0, about 6.7 at u = 0.58, 0 at u = 1.
  return fleshSheet(at, half, 12, 18, (u, v) => [v * 1.5, Math.min(u * 14 - 1.5, (1 - u) * 16)]);
}

/** Two ribs with their cartilages, as far round as both reach, point beside point. */
function between(...ribs: number[]): Point[][] {
  // The angle round an upright axis through z = 1.5: 0 in front, growing towards the back. Hence
  // the smaller of the rear angles and the larger of the front ones bound the stretch that both
  // ribs share.
  const around = ([x, , z]: readonly number[]): number => Math.atan2(x, z - 1.5);
  const arches = ribs.map((rib) => curve(archOf(rib).slice(1), 120));
  const [back, front] = [
    Math.min(...arches.map((arch) => around(arch[0]))),
    Math.max(...arches.map((arch) => around(arch.at(-1)!))),
  ];
  return arches.map((arch) =>
    Array.from({ length: 21 }, (_, i): Point => {
      // Both ribs use the same 21 angles, so equal indexes face each other. The nearest point of
      // the curve is taken, without interpolation.
      const angle = back + ((front - back) * i) / 20;
      const [x, y, z] = arch.reduce((best, at) =>
        Math.abs(around(at) - angle) < Math.abs(around(best) - angle) ? at : best,
      );
      return [x, y, z];
    }),
  );
}

function intercostals(): Mesh {
  // Twelve ribs leave eleven gaps; the last pair is 10 and 11.
  const mesh = joined(
    [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10].map((i) =>
      muscle(outline().body, between(i, i + 1), {
        thick: 0.45,
        tendons: [0.02, 0.02],
        tendon: 0.9,
        sides: 10,
        rows: 26,
      }),
    ),
  );
  // Their fibres run from rib to rib, forwards and down.
  const uvs = mesh.uvs.map((place, i) => {
    // There are two uvs but three coordinates per vertex: i = 7 belongs to vertex 3, whose
    // position starts at 9.
    const [x, y, z] = mesh.positions.subarray((i >> 1) * 3);
    // Stripes follow equal values: 0.1 radians forwards goes with 1.2 down.
    return i % 2 ? place : (Math.atan2(x, z - 1.5) * 12 - y) * 0.25;
  });
  return { ...mesh, uvs };
}

export const chestMuscles = (): Part[] => [
  ...rows(CHEST),
  ...pair("pectoralis-minor", "Pectoralis minor", "Musculus pectoralis minor", "m", "muscle", pectoralisMinor),
  ...pair("serratus-anterior", "Serratus anterior", "Musculus serratus anterior", "m", "muscle", serratus),
  ...bellyWall(),
  ...pair("intercostal-muscles", "Intercostal muscles", "Musculi intercostales", "m", "deep-muscle", intercostals),
];
