/** The spinal cord, and the roots that run on below it. */
import { joined } from "../../shapes/mesh.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { part } from "../parts.ts";
import type { Part } from "../parts.ts";
import { bodyOf } from "../bones/vertebrae.ts";

/** Half width and half thickness at some vertebrae: thicker where the nerves of arm and leg arise. */
const CORD: readonly (readonly [level: string, wide: number, thick: number])[] = [
  ["C2", 0.55, 0.42],
  ["C4", 0.64, 0.43],
  ["C6", 0.66, 0.42],
  ["T1", 0.52, 0.38],
  ["T4", 0.42, 0.36],
  ["T7", 0.42, 0.36],
  ["T10", 0.48, 0.4],
  ["T12", 0.5, 0.42],
];

/** It keeps behind the vertebral bodies, in the middle of their canal. */
const cord = (): Mesh =>
  tube(
    [
      [0, 165.0, -1.0, 0.56, 0.46],
      ...CORD.map(([level, wide, thick]) => {
        const [x, y, z] = bodyOf(level);
        return [x, y, z - (level < "D" ? 1.85 : 2.25), wide, thick];
      }),
      [0, 118.6, -5.5, 0.1, 0.1],
    ],
    { sides: 14, step: 1, flat: { direction: [0, 0, 1], by: 1 } },
  );

/** Height and depth at which the roots of the second to fourth lumbar nerve leave the canal. */
const EXITS = [
  [117.0, -5.0],
  [113.4, -4.7],
  [109.9, -4.6],
];

function cauda(): Mesh {
  const strand = (points: readonly (readonly number[])[]): Mesh => tube(points, { sides: 5, step: 1.4 });
  const leaving = EXITS.flatMap(([y, z], i) =>
    [-1, 1].map((side) =>
      strand([
        [side * 0.3, 122.5, -6.2, 0.07],
        [side * (0.56 - i * 0.05), y + 3.4, -5.5 - i * 0.08, 0.07],
        [side * 0.9, y + 1.2, -5.2, 0.08],
        [side * 1.95, y, z, 0.1],
      ]),
    ),
  );
  const sacral = [-3, -2, -1, 0, 1, 2, 3].map((i) => {
    const behind = i % 2 ? 0.22 : -0.08;
    return strand([
      [i * 0.07, 122.5, -6.2 - behind * 0.4, 0.07],
      [i * 0.13, 114, -5.25 - behind, 0.07],
      [i * 0.15, 107.5, -5.75 - behind, 0.06],
      [i * 0.2, 100.5, -8.0 - behind * 0.5, 0.05],
    ]);
  });
  return joined([...leaving, ...sacral]);
}

export const spinalCord = (): Part[] => [
  part("spinal-cord", "Spinal cord", "Medulla spinalis", "brainstem", cord),
  part("cauda-equina", "Cauda equina", "Cauda equina", "nerve", cauda),
];
