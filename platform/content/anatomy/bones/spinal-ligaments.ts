/** The ligaments that close the spinal canal behind, from the atlas to the sacrum. */
import type { Mesh } from "../../shapes/mesh.ts";
import { sheet } from "../../shapes/sweep.ts";
import { curveAt } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { part } from "../parts.ts";
import type { Part } from "../parts.ts";
import { archPlaces, LEVELS } from "./vertebrae.ts";

type Places = readonly (readonly Point[])[];

const vertebrae = (): Places => LEVELS.map((_, i) => archPlaces(i));

/** Between the arches: one sheet that runs through them and shows where they leave gaps. */
function flava(): Mesh {
  const atlas: readonly Point[] = [
    [1.4, 165.1, -1.6],
    [0, 165.1, -2.3],
  ];
  const sacrum: readonly Point[] = [
    [1.3, 104.4, -6.8],
    [0, 103.6, -8.0],
  ];
  const levels = [atlas, ...vertebrae(), sacrum];
  const at = (u: number, v: number): Point => {
    const [side, middle] = [0, 1].map((k) =>
      curveAt(
        levels.map((level) => level[k]),
        v,
      ),
    );
    const away = Math.abs(2 * u - 1);
    return [side[0] * (2 * u - 1), middle[1] + (side[1] - middle[1]) * away, middle[2] + (side[2] - middle[2]) * away];
  };
  return sheet(at, 0.14, 6, (levels.length - 1) * 2);
}

/** In the neck their rear edge keeps away from the spines and runs straight up to the skull, as the nuchal ligament. */
const NUCHAL: readonly Point[] = [
  [0, 163.2, -5.7],
  [0, 161.2, -5.3],
  [0, 159.2, -5.3],
  [0, 157.3, -5.5],
  [0, 155.6, -5.7],
];

/** Between the spinous processes, with a cord over their tips. */
function interspinous(): Mesh {
  const levels: Places = [
    [
      [0, 165.9, -3.6],
      [0, 168, -8.3],
    ],
    ...vertebrae().map(([, middle, tip], i) => [middle, NUCHAL[i] ?? tip]),
    [
      [0, 103, -7.6],
      [0, 102.4, -8.9],
    ],
  ];
  const at = (u: number, v: number): Point => {
    const [root, tip] = [0, 1].map((k) =>
      curveAt(
        levels.map((level) => level[k]),
        v,
      ),
    );
    const share = u * 1.03;
    return [0, root[1] + (tip[1] - root[1]) * share, root[2] + (tip[2] - root[2]) * share];
  };
  return sheet(at, (u) => (u > 0.8 ? 0.26 : 0.12), 5, (levels.length - 1) * 2);
}

export const spinalLigaments = (): Part[] => [
  part("ligamenta-flava", "Ligamenta flava", "Ligamenta flava", "tendon", flava),
  part(
    "interspinous-ligaments",
    "Supraspinous and interspinous ligaments",
    "Ligamenta supraspinale et interspinalia",
    "tendon",
    interspinous,
  ),
];
