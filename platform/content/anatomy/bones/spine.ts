/*
 * Builds the tree of the vertebral column: vertebrae by region, sacrum, coccyx, discs and
 * ligaments. The position in LEVELS ties it together, since it selects the shape of a vertebra and
 * of the disc below it, while the level's name supplies ids and titles. The atlas is not in LEVELS
 * and is added by hand, so index 0 is C2.
 */
import { group, part, solid } from "../parts.ts";
import type { Group, Part } from "../parts.ts";
import { coccyx, sacrum } from "./sacrum.ts";
import { spinalLigaments } from "./spinal-ligaments.ts";
import { atlas, disc, LEVELS, vertebra } from "./vertebrae.ts";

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
 * Feminine, to agree with "vertebra", and in the same order as ORDINALS, because one index reads
 * both.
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

const REGIONS = { C: ["cervical", "cervicalis"], T: ["thoracic", "thoracica"], L: ["lumbar", "lumbalis"] } as const;

/**
 * Here i counts down the whole column, while n counts within the region: L1 has i = 18 but n = 0,
 * hence "First lumbar vertebra".
 */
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

/**
 * The slices rely on the order of LEVELS: six neck vertebrae from C2, twelve thoracic ones from
 * index 6, and the lumbar ones from 18.
 */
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
        // L5 has no next level, so its disc is named L5–S1; disc(22) likewise takes the sacrum's
        // upper face as its lower limit.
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
    spinalLigaments(),
  );
}
