import { blades, bothSides, carve, drum, egg, melt, placed, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { curveAt } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, part, solid } from "./parts.ts";
import type { Group, Part } from "./parts.ts";

/** Height and depth of each vertebral body's middle, from the second neck vertebra down. */
const LEVELS: readonly (readonly [string, number, number])[] = [
  ["C2", 163.2, 1.0],
  ["C3", 160.9, 1.35],
  ["C4", 159.1, 1.5],
  ["C5", 157.3, 1.45],
  ["C6", 155.5, 1.2],
  ["C7", 153.6, 0.75],
  ["T1", 151.6, 0.05],
  ["T2", 149.5, -0.85],
  ["T3", 147.3, -1.85],
  ["T4", 145.1, -2.85],
  ["T5", 142.8, -3.7],
  ["T6", 140.5, -4.35],
  ["T7", 138.1, -4.85],
  ["T8", 135.7, -5.15],
  ["T9", 133.2, -5.25],
  ["T10", 130.6, -5.15],
  ["T11", 127.9, -4.85],
  ["T12", 125.1, -4.4],
  ["L1", 122.0, -3.85],
  ["L2", 118.6, -3.2],
  ["L3", 115.1, -2.65],
  ["L4", 111.5, -2.4],
  ["L5", 107.8, -2.75],
];

const ORDINALS = [
  "First",
  "Second",
  "Third",
  "Fourth",
  "Fifth",
  "Sixth",
  "Seventh",
  "Eighth",
  "Ninth",
  "Tenth",
  "Eleventh",
  "Twelfth",
];
export const LATIN_ORDINALS = [
  "prima",
  "secunda",
  "tertia",
  "quarta",
  "quinta",
  "sexta",
  "septima",
  "octava",
  "nona",
  "decima",
  "undecima",
  "duodecima",
];
export { ORDINALS };

/** Middle of a vertebral body, by its usual short name. */
export function bodyOf(level: string): Point {
  const found = LEVELS.find(([name]) => name === level);
  if (!found) throw new Error(`No vertebra is called ${level}; use C2 to L5`);
  return [0, found[1], found[2]];
}

const lean = (i: number): number => {
  const above = LEVELS[Math.max(i - 1, 0)];
  const below = LEVELS[Math.min(i + 1, LEVELS.length - 1)];
  return (Math.atan2(above[2] - below[2], above[1] - below[1]) * 180) / Math.PI;
};

/** Sizes that change smoothly down the column: C2, C7, T1, T6, T12, L1, L5. */
const grade = (i: number, values: readonly number[]): number => {
  const marks = [0, 5, 6, 11, 17, 18, 22];
  const at = marks.findIndex((mark, k) => i <= marks[k + 1]);
  const share = (i - marks[at]) / (marks[at + 1] - marks[at]);
  return values[at] + (values[at + 1] - values[at]) * share;
};

const bodySize = (i: number): Point => [
  grade(i, [1.05, 1.45, 1.5, 1.5, 2.1, 2.2, 2.6]),
  grade(i, [0.75, 0.72, 0.82, 0.98, 1.18, 1.32, 1.38]),
  grade(i, [0.85, 0.95, 1.0, 1.4, 1.6, 1.65, 1.8]),
];

function vertebra(i: number): Shape {
  const [a, h, b] = bodySize(i);
  const neck = i <= 5;
  const loin = i >= 18;
  const reach = grade(i, [2.1, 3.2, 3.7, 3.2, 2.3, 3.6, 4.2]);
  const spike = grade(i, [1.7, 3.3, 3.2, 3.6, 2.6, 2.9, 2.4]);
  const droop = neck ? 0.7 : loin ? 0.3 : grade(i, [0, 0, 1.2, 3.2, 1.0, 0, 0]);
  const tall = loin ? 1.15 : neck ? 0.4 : 0.55;
  const back = -b - 0.75;
  const canal = neck ? 1.15 : 0.95;
  const arch = bothSides(
    melt(
      0.35,
      rods([
        [a * 0.62, h * 0.35, -b * 0.7, 0.42],
        [canal + 0.35, h * 0.3, back, 0.42],
      ]),
      blades(
        [
          [canal + 0.25, h * 0.1, back - 0.1, h * 0.85, 0.26],
          [0.1, -h * 0.35, back - 1.5, h * 0.8, 0.3],
        ],
        [0, 1, 0],
      ),
      egg([canal + 0.35, h * 1.05, back - 0.25], [0.48, 0.65, 0.42]),
      egg([canal + 0.2, -h * 1.1, back - 0.45], [0.48, 0.7, 0.42]),
      neck
        ? melt(
            0.3,
            rods([
              [a * 0.9, 0, -0.2, 0.38],
              [reach * 0.86, -0.25, 0.25, 0.36],
            ]),
            rods([
              [canal + 0.3, 0, back + 0.2, 0.35],
              [reach * 0.86, -0.2, -0.6, 0.35],
            ]),
          )
        : rods([
            [canal + 0.3, h * 0.3, back - 0.1, 0.42],
            [reach * 0.7, h * 0.4, back - (loin ? 0.4 : 0.9), 0.36],
            [reach, h * 0.45, back - (loin ? 0.6 : 1.5), loin ? 0.32 : 0.46],
          ]),
    ),
  );
  const spine = blades(
    [
      [0, -h * 0.3, back - 1.3, tall, 0.24],
      [0, -h * 0.3 - droop * 0.6, back - 1.3 - spike * 0.6, tall * 0.85, 0.2],
      [0, -h * 0.3 - droop, back - 1.3 - spike * 0.85, tall * 0.8, 0.3],
    ],
    [0, 1, 0.1],
  );
  const parts = [drum([0, 0, 0], [a, h, b], 0.16, 0.13), arch, spine];
  if (i === 0)
    parts.push(
      rods([
        [0, h * 0.5, 0.1, 0.62],
        [0, h + 1.5, 0.2, 0.5],
      ]),
    );
  const solidBone = carve(melt(0.25, ...parts), 0.1, egg([0, 0, back - 0.15], [canal * 0.92, 9, 0.78]));
  return placed(rough(solidBone, 0.025, 0.5), [0, LEVELS[i][1], LEVELS[i][2]], [lean(i), 0, 0]);
}

function atlas(): Shape {
  const ring = bothSides(
    melt(
      0.35,
      rods([
        [0, 0, 1.55, 0.42],
        [1.2, 0, 1.1, 0.45],
        [1.9, 0, 0, 0.6],
        [1.7, 0, -1.4, 0.4],
        [0.9, 0, -2.4, 0.36],
        [0, 0, -2.7, 0.42],
      ]),
      egg([1.95, 0.1, 0.1], [0.85, 0.75, 1.1], [0, 20, 0]),
      rods([
        [2.3, 0, -0.2, 0.45],
        [3.7, -0.15, -0.5, 0.45],
      ]),
    ),
  );
  return placed(rough(ring, 0.025, 0.5), [0, 165.1, 0.4]);
}

function disc(i: number): Shape {
  const [a, h, b] = bodySize(i);
  const lower = LEVELS[i + 1] ?? ["S1", 104.2, -3.6];
  const next = i + 1 < LEVELS.length ? bodySize(i + 1)[1] : 0.6;
  const middle = (LEVELS[i][1] - h + lower[1] + next) / 2;
  const share = (LEVELS[i][1] - middle) / (LEVELS[i][1] - lower[1]);
  const thick = Math.max(0.16, (LEVELS[i][1] - h - lower[1] - next) / 2 + 0.05);
  return placed(
    drum([0, 0, 0], [a * 1.01, thick, b * 1.01], Math.min(thick, 0.2) * 0.9),
    [0, middle, LEVELS[i][2] + (lower[2] - LEVELS[i][2]) * share],
    [lean(i), 0, 0],
  );
}

function sacrum(): Shape {
  const wedge = melt(
    0.8,
    blades(
      [
        [0, 102.8, -4.6, 5.3, 1.5],
        [0, 99.6, -6.9, 4.6, 1.25],
        [0, 96.2, -8.9, 3.3, 1.0],
        [0, 93.2, -9.7, 2.2, 0.75],
        [0, 91.4, -9.6, 1.1, 0.5],
      ],
      [1, 0, 0],
    ),
    placed(drum([0, 0, 0], [2.5, 0.9, 1.7], 0.2), [0, 104.0, -3.5], [32, 0, 0]),
    bothSides(egg([3.7, 102.7, -5.2], [2.5, 1.3, 1.8], [32, 0, -10])),
    rods([
      [0, 102.2, -7.4, 0.5],
      [0, 98.9, -9.2, 0.5],
      [0, 95.8, -10.4, 0.4],
    ]),
  );
  const holes = [0, 1, 2, 3].map((i) => {
    const [x, y, z] = curveAt(
      [
        [2.3, 101.2, -5.9],
        [2.05, 98.6, -7.6],
        [1.75, 96.2, -8.9],
        [1.45, 94.2, -9.6],
      ],
      i / 3,
    );
    return bothSides(egg([x, y, z], [0.42, 0.42, 2.4], [35 - i * 8, 0, 0]));
  });
  return rough(carve(wedge, 0.2, ...holes), 0.05, 0.8);
}

function coccyx(): Shape {
  return melt(
    0.15,
    egg([0, 90.5, -9.4], [0.95, 0.55, 0.5]),
    egg([0, 89.5, -9.1], [0.6, 0.5, 0.42]),
    egg([0, 88.7, -8.7], [0.42, 0.45, 0.36]),
    egg([0, 88.0, -8.2], [0.3, 0.4, 0.28]),
  );
}

const REGIONS = { C: ["cervical", "cervicalis"], T: ["thoracic", "thoracica"], L: ["lumbar", "lumbalis"] } as const;

function named(level: string, i: number): Part {
  const [english, latin] = REGIONS[level[0] as keyof typeof REGIONS];
  const n = Number(level.slice(1)) - 1;
  const title = level === "C2" ? "Axis (second cervical vertebra)" : `${ORDINALS[n]} ${english} vertebra`;
  return part(
    `vertebra-${level.toLowerCase()}`,
    title,
    level === "C2" ? "Axis" : `Vertebra ${latin} ${LATIN_ORDINALS[n]}`,
    "bone",
    solid(() => vertebra(i), i < 6 ? 0.16 : 0.2),
  );
}

export function spine(): Group {
  const bones = LEVELS.map(([level], i) => named(level, i));
  return group(
    "spine",
    "Vertebral column",
    "Columna vertebralis",
    group(
      "cervical-vertebrae",
      "Cervical vertebrae",
      "Vertebrae cervicales",
      part("atlas", "Atlas (first cervical vertebra)", "Atlas", "bone", solid(atlas, 0.16)),
      bones.slice(0, 6),
    ),
    group("thoracic-vertebrae", "Thoracic vertebrae", "Vertebrae thoracicae", bones.slice(6, 18)),
    group("lumbar-vertebrae", "Lumbar vertebrae", "Vertebrae lumbales", bones.slice(18)),
    part("sacrum", "Sacrum", "Os sacrum", "bone", solid(sacrum, 0.26)),
    part("coccyx", "Coccyx", "Os coccygis", "bone", solid(coccyx, 0.13)),
    group(
      "intervertebral-discs",
      "Intervertebral discs",
      "Disci intervertebrales",
      LEVELS.map(([level], i) => {
        const below = LEVELS[i + 1]?.[0] ?? "S1";
        return part(
          `disc-${level.toLowerCase()}-${below.toLowerCase()}`,
          `Disc ${level}–${below}`,
          `Discus intervertebralis ${level}–${below}`,
          "disc",
          solid(() => disc(i), 0.2),
        );
      }),
    ),
  );
}
