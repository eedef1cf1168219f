import { carve, egg, grown, melt, rods, rough, within } from "../shapes/field.ts";
import type { Distance, Shape } from "../shapes/field.ts";
import type { Mesh } from "../shapes/mesh.ts";
import { noise } from "../shapes/noise.ts";
import { tube } from "../shapes/sweep.ts";
import { smoothstep } from "../shapes/vectors.ts";
import { brainGlands } from "./brain.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";

const stomach = (): Shape =>
  rough(
    melt(
      1.2,
      rods([
        [4.6, 127.0, -1.6, 2.7],
        [6.9, 124.6, -0.4, 3.1],
        [7.3, 121.0, 2.6, 2.7],
        [5.2, 118.2, 5.6, 2.1],
        [2.4, 118.6, 6.9, 1.6],
        [0.4, 120.6, 6.7, 1.15],
      ]),
      rods([
        [1.9, 128.6, -0.9, 0.8],
        [3.3, 127.0, -1.0, 1.1],
      ]),
    ),
    0.06,
    1.2,
  );

function liverBody(): Shape {
  const dome = melt(2.5, egg([-5.8, 121.6, 0.9], [7.6, 9.9, 9.0]), egg([0.2, 126.6, 4.2], [7.2, 4.0, 5.8], [0, 0, 8]));
  // The underside rises from the right lower edge to the left tip and is hollowed by its neighbours.
  const under: Distance = (x, y, z) =>
    (113.9 + Math.max(0, x + 13.2) * 0.72 + Math.max(0, -z) * 0.34 - z * 0.1 - y) * 0.8;
  return carve(within(dome, under, 0.9), 0.9, grown(stomach(), 0.2), egg([-6.2, 116.4, -3.4], [3.0, 5.6, 3.2]));
}

const FALCIFORM: Distance = (x, _y, z) => x + 0.6 + z * 0.12;
const liverLobe = (sign: 1 | -1): Shape =>
  rough(
    within(liverBody(), (x, y, z) => FALCIFORM(x, y, z) * sign + 0.09, 0.5),
    0.04,
    1.5,
  );

const gallbladder = (): Shape =>
  rods([
    [-4.2, 116.9, 8.6, 1.25],
    [-4.0, 118.6, 7.2, 1.15],
    [-3.4, 120.2, 5.2, 0.6],
    [-2.4, 120.6, 4.0, 0.3],
  ]);
const spleen = (): Shape =>
  rough(
    carve(egg([10.4, 124.6, -5.0], [2.2, 5.6, 3.7], [14, 0, 12]), 0.8, egg([6.6, 125.2, -3.0], [3.0, 4.6, 3.4])),
    0.05,
    1.2,
  );
const pancreas = (): Shape =>
  rough(
    rough(
      rods([
        [-2.0, 117.6, 2.6, 1.5],
        [-1.6, 119.8, 2.7, 1.4],
        [0.6, 121.4, 3.2, 0.95],
        [3.0, 122.0, 1.6, 1.05],
        [5.8, 122.7, -1.4, 1.0],
        [8.2, 123.6, -3.2, 0.65],
      ]),
      0.16,
      0.55,
    ),
    0.06,
    0.25,
  );

/** Pouches between three lengthwise bands: what makes the large bowel unmistakable. */
const pouches = (angle: number, travelled: number): number => {
  const pouch = Math.abs(Math.sin((travelled * Math.PI) / 2.7)) ** 0.55;
  const band = Math.max(0, Math.cos(angle * 3)) ** 8;
  return (0.8 + 0.24 * pouch) * (1 - band * 0.13 * pouch);
};

const colon = (line: readonly (readonly number[])[]) => (): Mesh =>
  tube(line, { sides: 30, step: 0.36, wave: pouches });

/** Loops that fold to and fro, row below row, as they lie in the belly. */
function loops(fromRow: number, toRow: number): Mesh {
  const points: number[][] = [];
  const radius = 1.12;
  for (let row = fromRow; row < toRow; row++) {
    const way = meander(3.5 + (row % 3) * 0.5, 1.8 + Math.sin(row * 2.3) * 0.1);
    const wide = 6.7 - Math.max(0, row - 4) * 0.8;
    way.forEach(([along, across]) => {
      const x = (row % 2 ? -1 : 1) * (along * 2 - 1) * wide;
      const depth =
        6.6 - (x / 9) ** 2 * 3 - smoothstep(0.84, 1, Math.abs(along * 2 - 1)) * 2.4 - smoothstep(3, 6, row) * 1.2;
      points.push([
        x + 0.4,
        114.6 - row * 2.45 + across * wide * 2,
        depth + (row % 2 ? 0.7 : -0.9) + Math.sin(along * 17 + row) * 0.5,
        radius,
      ]);
    });
  }
  // One slow stir for all rows: no loop is like another, and none runs into its neighbour.
  const stir = (p: number[]): number[] => {
    const by = (layer: number, size: number): number => size * noise(p[0] / 6.5 + layer * 9.1, p[1] / 6.5, layer);
    return [p[0] + by(1, 2.2), p[1] + by(2, 2.6), p[2] + by(3, 1.2), p[3]];
  };
  return tube(softened(points, 2).map(stir), { sides: 14, step: 0.55, wave: (_a, s) => 1 + 0.045 * Math.sin(s * 4.6) });
}

/** Rounds the corners of a way. */
function softened(points: number[][], rounds: number): number[][] {
  const between = (before: number[], here: number[], after: number[]): number[] =>
    here.map((value, k) => (before[k] + 2 * value + after[k]) / 4);
  return rounds === 0
    ? points
    : softened(
        points.map((point, i) => between(points[i - 1] ?? point, point, points[i + 1] ?? point)),
        rounds - 1,
      );
}

/** A winding way from (0, 0) to (1, 0) whose bends lean over, as rivers and intestines do. */
function meander(turns: number, lean: number): [number, number][] {
  const steps = Math.round(turns * 14);
  const way: [number, number][] = [[0, 0]];
  for (let i = 0; i < steps; i++) {
    const angle = lean * Math.sin(((i + 0.5) / steps) * turns * 2 * Math.PI);
    const [x, y] = way[i];
    way.push([x + Math.cos(angle), y + Math.sin(angle)]);
  }
  const reach = way[steps][0];
  const middle = way.reduce((sum, [, y]) => sum + y, 0) / way.length;
  return way.map(([x, y]) => [x / reach, (y - middle) / reach]);
}

const kidney = (): Shape =>
  rough(
    carve(egg([7.3, 117.6, -3.3], [2.75, 5.4, 2.4], [-6, 0, 10]), 1.1, egg([4.3, 117.2, -2.2], [1.6, 1.9, 1.9])),
    0.03,
    1.3,
  );
const bladder = (): Shape =>
  melt(
    1.0,
    egg([0, 91.0, 1.6], [3.1, 2.5, 2.8], [18, 0, 0]),
    rods([
      [0, 89.4, 0.9, 1.1],
      [0, 87.6, 0.8, 0.5],
    ]),
  );

export function digestion(): Group {
  return group(
    "digestive-system",
    "Digestive System",
    "Systema digestorium",
    part("oesophagus", "Oesophagus", "Oesophagus", "gullet", () =>
      tube(
        [
          [0, 152.4, 1.9, 0.8],
          [0.3, 147, -0.4, 0.8],
          [0.4, 142, -1.9, 0.8],
          [0.2, 136.5, -3.1, 0.82],
          [0.9, 131.6, -2.6, 0.85],
          [2.2, 128.4, -1.0, 0.9],
        ],
        { sides: 14 },
      ),
    ),
    part("stomach", "Stomach", "Gaster", "stomach", solid(stomach, 0.34)),
    part("duodenum", "Duodenum", "Duodenum", "small-intestine", () =>
      tube(
        [
          [0.2, 120.8, 6.7, 1.1],
          [-2.4, 121.2, 5.2, 1.2],
          [-4.0, 119.0, 3.4, 1.25],
          [-4.0, 115.4, 2.6, 1.25],
          [-2.2, 113.5, 2.8, 1.25],
          [0.8, 113.9, 2.8, 1.2],
          [2.9, 116.4, 3.4, 1.15],
        ],
        { sides: 16 },
      ),
    ),
    part("jejunum", "Jejunum", "Jejunum", "small-intestine", () => loops(0, 4)),
    part("ileum", "Ileum", "Ileum", "small-intestine", () => loops(4, 8)),
    part(
      "caecum-ascending-colon",
      "Caecum and ascending colon",
      "Caecum et colon ascendens",
      "large-intestine",
      colon([
        [-7.8, 99.4, 5.6, 2.1],
        [-8.6, 102.4, 5.0, 2.55],
        [-9.6, 107.5, 3.6, 2.4],
        [-10.0, 112.5, 2.6, 2.3],
        [-9.6, 116.2, 2.8, 2.2],
      ]),
    ),
    part("appendix", "Vermiform appendix", "Appendix vermiformis", "large-intestine", () =>
      tube(
        [
          [-7.0, 99.2, 5.2, 0.4],
          [-5.8, 97.4, 5.0, 0.36],
          [-4.6, 97.0, 4.0, 0.3],
        ],
        { sides: 10 },
      ),
    ),
    part(
      "transverse-colon",
      "Transverse colon",
      "Colon transversum",
      "large-intestine",
      colon([
        [-9.6, 116.0, 2.9, 2.15],
        [-8.4, 118.0, 5.6, 2.15],
        [-4.6, 115.6, 9.0, 2.05],
        [0.2, 113.8, 9.8, 2.0],
        [5.0, 115.6, 8.9, 2.0],
        [9.0, 120.4, 5.0, 2.0],
        [10.6, 122.2, 1.2, 1.9],
      ]),
    ),
    part(
      "descending-colon",
      "Descending colon",
      "Colon descendens",
      "large-intestine",
      colon([
        [10.6, 122.2, 1.1, 1.9],
        [11.0, 117, -0.4, 1.8],
        [10.8, 110, 0.4, 1.75],
        [10.0, 103.5, 2.2, 1.7],
        [8.4, 99.4, 4.0, 1.65],
      ]),
    ),
    part(
      "sigmoid-colon",
      "Sigmoid colon",
      "Colon sigmoideum",
      "large-intestine",
      colon([
        [8.4, 99.4, 4.0, 1.65],
        [5.6, 97.0, 4.6, 1.65],
        [2.6, 96.4, 3.2, 1.65],
        [0.8, 98.2, 0.4, 1.65],
        [0.4, 97.8, -3.0, 1.65],
        [0.1, 95.6, -5.6, 1.7],
      ]),
    ),
    part("rectum", "Rectum", "Rectum", "large-intestine", () =>
      tube(
        [
          [0.1, 95.6, -5.6, 1.7],
          [0, 92.0, -6.9, 2.0],
          [0, 88.6, -6.2, 1.9],
          [0, 85.8, -4.8, 1.2],
          [0, 83.8, -5.2, 0.9],
        ],
        { sides: 18 },
      ),
    ),
    group(
      "liver",
      "Liver",
      "Hepar",
      part(
        "right-lobe-of-liver",
        "Right lobe of the liver",
        "Lobus hepatis dexter",
        "liver",
        solid(() => liverLobe(1), 0.38),
      ),
      part(
        "left-lobe-of-liver",
        "Left lobe of the liver",
        "Lobus hepatis sinister",
        "liver",
        solid(() => liverLobe(-1), 0.34),
      ),
    ),
    part("gallbladder", "Gallbladder", "Vesica biliaris", "gallbladder", solid(gallbladder, 0.22)),
    part("bile-duct", "Bile duct", "Ductus choledochus", "gallbladder", () =>
      tube([
        [-3.6, 124, 3.4, 0.24],
        [-2.5, 120.8, 3.9, 0.3],
        [-2.4, 119, 1.6, 0.3],
        [-3.4, 117, 2.4, 0.26],
      ]),
    ),
    part("pancreas", "Pancreas", "Pancreas", "pancreas", solid(pancreas, 0.2)),
  );
}

export function urinary(): Group {
  return group(
    "urinary-system",
    "Urinary System",
    "Systema urinarium",
    pair("kidney", "Kidney", "Ren", "m", "kidney", solid(kidney, 0.3)),
    pair("ureter", "Ureter", "Ureter", "m", "bladder", () =>
      tube([
        [5.0, 117.2, -2.4, 0.75],
        [4.2, 115.2, -1.9, 0.4],
        [3.7, 110, -0.4, 0.28],
        [4.0, 103, 0.2, 0.28],
        [5.4, 97, -1.8, 0.28],
        [4.4, 92, -1.6, 0.28],
        [2.3, 90.4, -0.2, 0.26],
      ]),
    ),
    part("urinary-bladder", "Urinary bladder", "Vesica urinaria", "bladder", solid(bladder, 0.28)),
    part("urethra", "Urethra", "Urethra", "bladder", () =>
      tube([
        [0, 87.8, 0.8, 0.4],
        [0, 85.8, 1.2, 0.36],
        [0, 84.2, 3.0, 0.36],
      ]),
    ),
  );
}

export function glands(): Group {
  return group(
    "endocrine-system",
    "Endocrine System",
    "Systema endocrinum",
    brainGlands(),
    part(
      "thyroid-gland",
      "Thyroid gland",
      "Glandula thyroidea",
      "gland",
      solid(
        () =>
          rough(
            melt(
              0.5,
              rods([
                [1.9, 153.4, 3.0, 0.5],
                [1.75, 151.2, 3.1, 0.85],
                [1.3, 149.6, 3.0, 0.55],
              ]),
              rods([
                [-1.9, 153.4, 3.0, 0.5],
                [-1.75, 151.2, 3.1, 0.85],
                [-1.3, 149.6, 3.0, 0.55],
              ]),
              rods([
                [-1.5, 150.2, 3.9, 0.45],
                [0, 150.2, 4.4, 0.45],
                [1.5, 150.2, 3.9, 0.45],
              ]),
            ),
            0.05,
            0.5,
          ),
        0.17,
      ),
    ),
    pair(
      "adrenal-gland",
      "Adrenal gland",
      "Glandula suprarenalis",
      "f",
      "gland",
      solid(
        () =>
          rough(
            carve(
              melt(0.8, egg([5.8, 122.8, -3.3], [1.6, 1.1, 0.95], [0, 0, 25]), egg([5.3, 124, -3.2], [0.7, 1, 0.45])),
              0.2,
              kidney(),
            ),
            0.05,
            0.5,
          ),
        0.16,
      ),
    ),
  );
}

function thymus(): Shape {
  const lobes = [
    egg([0.9, 142.2, 6.1], [1.1, 3.2, 0.75], [-18, 0, 6]),
    egg([-0.8, 142.4, 6.1], [1.0, 2.9, 0.7], [-18, 0, -6]),
  ];
  return rough(melt(0.4, ...lobes), 0.09, 0.7);
}

export const lymphoidOrgans = (): Group =>
  group(
    "lymphatic-system",
    "Lymphatic System",
    "Systema lymphoideum",
    part("thymus", "Thymus", "Thymus", "fat", solid(thymus, 0.2)),
    part("spleen", "Spleen", "Splen", "spleen", solid(spleen, 0.3)),
  );

export const maleOrgans = (): Group =>
  group(
    "reproductive-system",
    "Reproductive System",
    "Systema genitale",
    part(
      "prostate",
      "Prostate",
      "Prostata",
      "gland",
      solid(() => egg([0, 87.0, 0.7], [1.9, 1.4, 1.4]), 0.22),
    ),
  );
