/*
 * Assembles the vertebral column: the vertebrae and discs come from the geometry in the vertebrae
 * module, while sacrum and coccyx are shaped here. `LEVELS` drives it all: its order decides the
 * names, the regional groups and the index handed to `vertebra` and `disc`. The atlas is not taken
 * from that list and is added by hand ahead of the other cervical vertebrae.
 */
import { blades, bothSides, carve, drum, egg, melt, placed, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { curveAt } from "../shapes/vectors.ts";
import { group, part, solid } from "./parts.ts";
import type { Group, Part } from "./parts.ts";
import { atlas, disc, LEVELS, SACRAL_FACE, vertebra } from "./vertebrae.ts";

/**
 * Indexed by the number of the vertebra less one; twelve entries are enough for the longest
 * region, the thoracic.
 */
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
/**
 * Feminine forms, to agree with "vertebra", in the same order as the English list, since one index
 * reads both.
 */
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

function sacrum(): Shape {
  // The drum continues the body up to `SACRAL_FACE`, with the place and slope taken from the
  // vertebrae module, so the top of the sacrum follows if that face is changed there.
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
    placed(drum([0, -1.3, 0], [2.5, 1.3, 1.7], 0.2), SACRAL_FACE.middle, [SACRAL_FACE.slope, 0, 0]),
    bothSides(egg([3.7, 102.7, -5.2], [2.5, 1.3, 1.8], [32, 0, -10])),
    rods([
      [0, 102.2, -7.4, 0.5],
      [0, 98.9, -9.2, 0.5],
      [0, 95.8, -10.4, 0.4],
    ]),
  );
  // Four pairs of openings, at 0, 1/3, 2/3 and 1 along the curve. They drift towards the midline
  // as the bone narrows.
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
    // Long in z so as to pierce the bone from front to back; the tilt falls from 35 to 11 to
    // follow its curve.
    return bothSides(egg([x, y, z], [0.42, 0.42, 2.4], [35 - i * 8, 0, 0]));
  });
  // Carving follows melting, as otherwise the blend could fill the holes again.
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

/**
 * Keyed by the first letter of a level. Another letter would make the destructuring in `named`
 * throw.
 */
const REGIONS = { C: ["cervical", "cervicalis"], T: ["thoracic", "thoracica"], L: ["lumbar", "lumbalis"] } as const;

function named(level: string, i: number): Part {
  const [english, latin] = REGIONS[level[0] as keyof typeof REGIONS];
  // Takes all the digits after the letter, so "T12" gives 11 and thus "Twelfth" and "duodecima".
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
  // The slices below count on `LEVELS` running from C2 downwards: six cervical, twelve thoracic,
  // then the lumbar ones. The finer 0.16 in `named` depends on the same first six.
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
        // The last level has none after it, so its disc borders on the sacrum: L5 gives
        // "disc-l5-s1", while C2 gives "disc-c2-c3".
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
