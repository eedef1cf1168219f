import { bothSides, carve, curvedPlate, egg, grown, melt, rods, rough, stack, within } from "../shapes/field.ts";
import type { Distance, Shape } from "../shapes/field.ts";
import { joined } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { membrane, tube } from "../shapes/sweep.ts";
import { mix } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { heartBody } from "./heart-form.ts";
import { group, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { noseCartilage } from "./head-form.ts";

/** The room of one lung between ribs, midriff and the middle of the chest. */
const room = (right: boolean): Shape => {
  const side = right ? -1 : 1;
  const dome = right ? 130.6 : 128.8;
  return carve(
    stack(
      [
        [151.2, 4.2 * side, -1.2, 0.6, 0.8],
        [150.2, 4.6 * side, -1.4, 2.4, 2.8],
        [147.5, 5.2 * side, -1.5, 3.9, 5.0],
        [143, 6.1 * side, -1.1, 4.9, 7.4],
        [138, 6.9 * side, -0.6, 5.5, 8.8],
        [133, 7.5 * side, -0.5, 5.9, 9.2],
        [128, 7.9 * side, -1.2, 5.8, 8.6],
        [123.5, 8.6 * side, -2.6, 4.9, 7.0],
        [119.5, 9.2 * side, -4.2, 3.4, 4.6],
      ],
      2.3,
    ),
    0.5,
    egg([6.4 * side, dome - 14, 0.6], [7.4, 14, 9.6]),
    grown(heartBody(), 0.45),
    egg([0, 138, -5.2], [3.1, 20, 3.0]),
    egg([0, 143, 3], [3.0, 7, 4.2]),
  );
};

const OBLIQUE: Distance = (_x, y, z) => y - 136.6 + z * 0.95 + 0.25 * Math.sin(z * 0.8);
const HORIZONTAL: Distance = (_x, y) => y - 137.6;

function lobe(right: boolean, ...sides: readonly (readonly [Distance, 1 | -1])[]): Shape {
  return rough(
    within(room(right), (x, y, z) => Math.max(...sides.map(([f, sign]) => f(x, y, z) * sign + 0.07)), 0.5),
    0.05,
    1.4,
  );
}

function windpipe(): Mesh {
  const ring = (_angle: number, travelled: number): number =>
    1 + 0.07 * Math.max(-0.4, Math.sin((travelled * 2 * Math.PI) / 0.62));
  return tube(
    [
      [0, 152.2, 3.2, 0.98],
      [0, 148.5, 2.4, 0.98],
      [0, 145, 1.1, 0.98],
      [-0.2, 141.6, -0.4, 1.0],
    ],
    { sides: 20, step: 0.13, wave: ring },
  );
}

/** One main airway and its first branches, ever thinner. */
function bronchi(side: 1 | -1): Mesh {
  const trunks: (readonly (readonly number[])[])[] = [];
  const hub: Point = side > 0 ? [4.4, 138.6, -1.6] : [-3.4, 139.2, -1.6];
  trunks.push([
    [-0.2 + side * 0.3, 141.8, -0.4, 0.8],
    [...mix([-0.2, 141.2, -0.6], hub, 0.5), 0.72],
    [...hub, 0.62],
  ]);
  const reach: readonly Point[] = [
    [6.6, 146.5, -0.5],
    [7.8, 142.6, 3.2],
    [8.6, 137.2, 5.2],
    [9.8, 139.2, -2.6],
    [8.6, 131.6, -5.0],
    [9.9, 130.0, -1.4],
    [7.2, 145.0, -4.6],
  ];
  for (const [x, y, z] of reach) {
    const tip: Point = [x * side, y, z];
    const bend: Point = [hub[0] + (tip[0] - hub[0]) * 0.45, hub[1] + (y - hub[1]) * 0.35, hub[2] + (z - hub[2]) * 0.5];
    trunks.push([
      [...hub, 0.45],
      [...bend, 0.34],
      [...tip, 0.16],
    ]);
    for (const turn of [
      [1.3, 1.5, 0.9],
      [1.2, -1.4, -0.6],
      [-0.6, 0.8, 1.7],
      [0.2, -0.9, -1.8],
    ])
      trunks.push([
        [...mix(bend, tip, 0.55), 0.2],
        [...mix(bend, tip, 0.8).map((v, k) => v + turn[k] * (k ? 0.6 : 0.6 * side)), 0.13],
        [tip[0] + turn[0] * side, y + turn[1] * 1.2, z + turn[2] * 1.1, 0.07],
      ]);
  }
  return joined(trunks.map((line) => tube(line, { step: 0.5, sides: 8 })));
}

/** Two bent plates that meet in front, the Adam's apple, with horns up to the hyoid. */
const larynx = (): Shape =>
  melt(
    0.2,
    bothSides(
      curvedPlate(
        [
          [
            [0, 154.2, 5.5],
            [0.9, 154.7, 4.8],
            [1.6, 154.8, 3.7],
            [1.95, 154.5, 2.5],
          ],
          [
            [0, 153.2, 5.4],
            [1.05, 153.3, 4.6],
            [1.75, 153.3, 3.5],
            [2.0, 153.2, 2.4],
          ],
          [
            [0, 152.2, 4.8],
            [0.95, 152.0, 4.2],
            [1.6, 151.9, 3.3],
            [1.85, 152.0, 2.4],
          ],
        ],
        0.14,
        4,
        6,
      ),
    ),
    bothSides(
      rods([
        [1.95, 154.2, 2.4, 0.2],
        [1.95, 156.4, 2.3, 0.14],
      ]),
    ),
    bothSides(
      rods([
        [1.8, 152.3, 2.3, 0.2],
        [1.65, 151.3, 2.4, 0.16],
      ]),
    ),
  );

const cricoid = (): Shape =>
  carve(
    melt(0.3, egg([0, 151.3, 3.1], [1.4, 0.62, 1.45]), egg([0, 151.9, 2.0], [1.1, 1.1, 0.5])),
    0.1,
    egg([0, 151.5, 3.1], [1.02, 3, 1.05]),
  );
const epiglottis = (): Shape => rough(egg([0, 155.6, 3.5], [0.85, 1.45, 0.2], [-14, 0, 0]), 0.02, 0.5);

/** The midriff: two domes hanging from the lower edge of the cage. */
function diaphragm(): Mesh {
  return membrane(
    (share, angle) => {
      const [c, s] = [Math.cos(angle), Math.sin(angle)];
      const rim: Point = [c * 13.0, 121.5 + s * 6.5 - Math.abs(c) * 2.4, s * (s > 0 ? 9.4 : 8.2) - 0.4];
      const x = rim[0] * share;
      const z = rim[2] * share - (1 - share) * 0.6;
      const rise = (1 - share ** 3.2) * (0.93 - 0.07 * Math.tanh(x / 3));
      const dip = Math.exp(-((x / 2.6) ** 2)) * 2.2 * (1 - share);
      return [x, rim[1] + (130.1 - rim[1]) * rise - dip, z];
    },
    0.14,
    16,
    64,
  );
}

export function airways(): Group {
  return group(
    "respiratory-system",
    "Respiratory System",
    "Systema respiratorium",
    part("epiglottis", "Epiglottis", "Epiglottis", "cartilage", solid(epiglottis, 0.12)),
    part("nose-cartilage", "Nasal cartilages", "Cartilagines nasi", "cartilage", solid(noseCartilage, 0.12)),
    part("thyroid-cartilage", "Thyroid cartilage", "Cartilago thyroidea", "cartilage", solid(larynx, 0.14)),
    part("cricoid-cartilage", "Cricoid cartilage", "Cartilago cricoidea", "cartilage", solid(cricoid, 0.13)),
    part("trachea", "Trachea", "Trachea", "airway", windpipe),
    part("left-bronchi", "Left bronchi", "Bronchi sinistri", "airway", () => bronchi(1)),
    part("right-bronchi", "Right bronchi", "Bronchi dextri", "airway", () => bronchi(-1)),
    group(
      "left-lung",
      "Left lung",
      "Pulmo sinister",
      part(
        "left-upper-lobe",
        "Upper lobe of the left lung",
        "Lobus superior pulmonis sinistri",
        "lung",
        solid(() => lobe(false, [OBLIQUE, -1]), 0.4),
      ),
      part(
        "left-lower-lobe",
        "Lower lobe of the left lung",
        "Lobus inferior pulmonis sinistri",
        "lung",
        solid(() => lobe(false, [OBLIQUE, 1]), 0.4),
      ),
    ),
    group(
      "right-lung",
      "Right lung",
      "Pulmo dexter",
      part(
        "right-upper-lobe",
        "Upper lobe of the right lung",
        "Lobus superior pulmonis dextri",
        "lung",
        solid(() => lobe(true, [OBLIQUE, -1], [HORIZONTAL, -1]), 0.4),
      ),
      part(
        "right-middle-lobe",
        "Middle lobe of the right lung",
        "Lobus medius pulmonis dextri",
        "lung",
        solid(() => lobe(true, [OBLIQUE, -1], [HORIZONTAL, 1]), 0.4),
      ),
      part(
        "right-lower-lobe",
        "Lower lobe of the right lung",
        "Lobus inferior pulmonis dextri",
        "lung",
        solid(() => lobe(true, [OBLIQUE, 1]), 0.4),
      ),
    ),
    part("diaphragm", "Diaphragm", "Diaphragma", "muscle", diaphragm),
  );
}
