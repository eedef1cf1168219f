/*
 * Builds the breastbone, the ribs and their cartilages as one group. The breastbone's three pieces
 * are solid forms, while ribs and cartilages are tubes swept along rows of x, y, z and radius. A
 * rib's curve starts from its thoracic vertebra and ends at the front point in RIBS, and its last
 * stretch also sets where the cartilage begins and which way it sets out. Moving a vertebra or a
 * front end therefore carries the cartilage's root along, but not its far points, which are fixed.
 * The tables count from zero, so index 0 is the first rib.
 */
import { blades, egg, melt, rough } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { evenly, softened } from "../../shapes/rope.ts";
import { tube } from "../../shapes/sweep.ts";
import type { Point } from "../../shapes/vectors.ts";
import { group, pair, part, solid } from "../parts.ts";
import type { Group } from "../parts.ts";
import { LATIN_ORDINALS, ORDINALS } from "./spine.ts";
import { bodyOf } from "./vertebrae.ts";

/** Half width of the cage at each rib, then the rib's front end. */
const RIBS: readonly (readonly [number, Point])[] = [
  [5.7, [4.3, 147.6, 5.4]],
  [8.4, [5.6, 143.9, 7.9]],
  [10.4, [6.9, 140.0, 9.3]],
  [11.9, [7.9, 136.2, 10.1]],
  [13.0, [8.7, 132.5, 10.5]],
  [13.7, [9.4, 129.0, 10.5]],
  [14.1, [10.1, 125.7, 10.0]],
  [14.2, [11.3, 122.6, 8.8]],
  [13.9, [12.1, 120.2, 7.1]],
  [13.3, [12.5, 118.2, 4.8]],
  [12.3, [12.7, 120.5, 2.4]],
  [9.6, [9.2, 118.6, -5.4]],
];

/** Where each cartilage meets the breastbone, or the cartilage above it. */
const CARTILAGES: readonly (readonly Point[])[] = [
  [[2.3, 147.2, 6.6]],
  [
    [3.8, 143.4, 8.7],
    [1.4, 143.1, 8.8],
  ],
  [
    [4.4, 139.8, 10.1],
    [1.4, 140.4, 9.7],
  ],
  [
    [5.2, 136.0, 10.9],
    [1.8, 137.7, 10.2],
  ],
  [
    [6.2, 131.9, 11.0],
    [3.6, 133.5, 11.1],
    [1.7, 135.5, 10.6],
  ],
  [
    [7.9, 127.5, 11.0],
    [4.6, 130.1, 11.3],
    [1.6, 133.9, 10.8],
  ],
  [
    [8.8, 123.9, 10.6],
    [5.2, 127.1, 11.4],
    [1.2, 132.7, 10.9],
  ],
  [
    [10.3, 121.3, 9.4],
    [6.0, 126.5, 11.2],
  ],
  [
    [11.2, 119.1, 8.0],
    [8.1, 123.5, 10.4],
  ],
  [
    [11.9, 117.3, 6.2],
    [9.7, 121.2, 9.3],
  ],
];

/** How much further back the ribs bow where the scapula lies on them. */
const UNDER_SCAPULA = [0.3, 1, 1.4, 1.3, 1, 0.7, 0.4];

/**
 * Points level and away from an upright line through x = 0, z = -0.5; the tubes are flattened
 * along it. The result is not of unit length.
 */
const outward = (at: Point): Point => [at[0], 0, (at[2] + 0.5) * 0.9];

/** The cartilage goes on for a little in the rib's own direction before it bends. */
function ribTip(i: number): number[][] {
  // Relies on the curve running from the spine to the front, so that its last two rows give the
  // direction at the tip. They must not coincide, or the division by `size` fails.
  const [before, end] = ribCurve(i).slice(-2);
  const way = [0, 1, 2].map((k) => end[k] - before[k]);
  const size = Math.hypot(...way);
  // Two rows: one exactly on the rib's end with radius 0.76, a little more than the rib's own 0.72
  // there, and one 0.5 further on with 0.73.
  return [0, 0.5].map((on) => [...[0, 1, 2].map((k) => end[k] + (way[k] / size) * on), 0.76 - on * 0.06]);
}

/**
 * Rows run from the spine to the front, an order that `ribTip` and `archOf` depend on.
 */
export function ribCurve(i: number): number[][] {
  const [wide, front] = RIBS[i];
  const [, y, z] = bodyOf(`T${i + 1}`);
  // The last rib is short and nearly straight.
  if (i === 11)
    return [
      [1.5, y + 0.75, z - 0.9, 0.5],
      [2.9, y + 0.3, z - 2.3, 0.46],
      [5.1, y - 1.9, z - 3.1, 0.6],
      [7.3, y - 4.2, z - 2.5, 0.52],
      [...front, 0.25],
    ];
  // How far the rib falls on its way forward. The rows below take growing shares of it: with a
  // drop of 20 they lie 1, 5.2, 11.2 and 16.8 under y.
  const drop = y + 0.6 - front[1];
  // The third row stays within 6.2 of the middle and no further back than -10.2, before the first
  // two ribs are brought forward by 1.1. From the eighth rib on, UNDER_SCAPULA has no entry and
  // adds nothing.
  const points: number[][] = [
    [1.5, y + 0.75, z - 0.9, 0.55],
    [2.9, y + 0.55, z - 2.5, 0.48],
    [Math.min(wide * 0.5, 6.2), y - drop * 0.05, Math.max(z - 4.9, -10.2) + (i < 2 ? 1.1 : 0), 0.68],
    [wide * 0.84, y - drop * 0.26, z * 0.55 - 2.9 + i * 0.03 - (UNDER_SCAPULA[i] ?? 0), 0.76],
  ];
  points.push([wide, y - drop * 0.56, 0.5 + (i < 2 ? 1.2 : 0), 0.78]);
  // Keeps the front quarter bowed out: for the fifth rib x is (13 + 8.7) / 2 + 1.3 = 12.15. The
  // eleventh goes without, as its front end is already close to its widest point.
  if (i < 10) points.push([(wide + front[0]) / 2 + wide * 0.1, y - drop * 0.84, front[2] * 0.68 + 0.5, 0.76]);
  points.push([...front, i > 9 ? 0.3 : 0.72]);
  return points;
}

/** A rib with the cartilage that carries it on to the breastbone. */
export const archOf = (i: number): number[][] => [
  ...ribCurve(i).map(([x, y, z]) => [x, y, z]),
  ...(CARTILAGES[i] ?? []).map((place) => [...place]),
];

/** Cartilage turns in a wide bow. */
const bent = (line: number[][]): number[][] => {
  const soft = softened(evenly(line, 0.5), 8);
  // The exact first and last rows are put back after the softening, so that the cartilage still
  // meets the rib and its far end with the radii it was given.
  return [line[0], ...soft.slice(1, -1), line[line.length - 1]];
};

function sternum(part: "manubrium" | "body" | "xiphoid"): Shape {
  // The entries are functions, so just the piece asked for is built.
  const shapes = {
    manubrium: () =>
      melt(
        0.6,
        blades(
          [
            [0, 147.4, 6.5, 2.5, 0.6],
            [0, 145.2, 7.6, 2.3, 0.62],
            [0, 143.5, 8.5, 1.5, 0.55],
          ],
          [1, 0, 0],
        ),
      ),
    body: () =>
      melt(
        0.5,
        blades(
          [
            [0, 142.7, 8.9, 1.45, 0.5],
            [0, 139, 9.8, 1.6, 0.5],
            [0, 135.4, 10.5, 1.95, 0.5],
            [0, 133.3, 10.8, 1.5, 0.45],
          ],
          [1, 0, 0],
        ),
      ),
    xiphoid: () =>
      melt(
        0.3,
        blades(
          [
            [0, 132.4, 10.8, 0.85, 0.3],
            [0, 130.2, 10.9, 0.5, 0.2],
          ],
          [1, 0, 0],
        ),
        egg([0, 131.8, 10.8], [0.9, 0.8, 0.3]),
      ),
  };
  return rough(shapes[part](), 0.03, 0.7);
}

/**
 * The cartilages are mapped from their own table of ten, so the eleventh and twelfth ribs end
 * free.
 */
export function ribcage(): Group {
  return group(
    "ribcage",
    "Ribcage",
    "Cavea thoracis",
    part(
      "manubrium",
      "Manubrium of the sternum",
      "Manubrium sterni",
      "bone",
      solid(() => sternum("manubrium"), 0.2),
    ),
    part(
      "sternum-body",
      "Body of the sternum",
      "Corpus sterni",
      "bone",
      solid(() => sternum("body"), 0.2),
    ),
    part(
      "xiphoid-process",
      "Xiphoid process",
      "Processus xiphoideus",
      "cartilage",
      solid(() => sternum("xiphoid"), 0.15),
    ),
    group(
      "ribs",
      "Ribs",
      "Costae",
      RIBS.map((_, i) =>
        pair(`rib-${i + 1}`, `${ORDINALS[i]} rib`, `Costa ${LATIN_ORDINALS[i]}`, "f", "bone", () =>
          tube(ribCurve(i), { flat: { direction: outward, by: 0.45 }, sides: 12, step: 0.8 }),
        ),
      ).flat(),
    ),
    group(
      "costal-cartilages",
      "Costal cartilages",
      "Cartilagines costales",
      CARTILAGES.map((line, i) =>
        pair(
          `costal-cartilage-${i + 1}`,
          `${ORDINALS[i]} costal cartilage`,
          `Cartilago costalis ${LATIN_ORDINALS[i]}`,
          "f",
          "cartilage",
          // The lower ones taper off on the cartilage above.
          () =>
            tube(bent([...ribTip(i), ...line.map((p, k) => [...p, i > 6 && k === line.length - 1 ? 0.36 : 0.58])]), {
              flat: { direction: outward, by: 0.62 },
              sides: 12,
              step: 0.7,
            }),
        ),
      ).flat(),
    ),
  );
}
