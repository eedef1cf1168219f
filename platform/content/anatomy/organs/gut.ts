/** Stomach and bowel, in the order in which a meal passes them. */
import { block, carve, grown, melt, rods, rough, type Shape, within } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { noise } from "../../shapes/noise.ts";
import { evenly, packed, softened } from "../../shapes/rope.ts";
import { tube } from "../../shapes/sweep.ts";
import { part, type Part, solid } from "../parts.ts";
import { bellyRoom } from "./thorax.ts";
import { MESENTERIC_ARTERY, MESENTERIC_VEIN } from "../vessels/vessels.ts";

type Line = readonly (readonly number[])[];

const OESOPHAGUS: Line = [
  [0, 153.4, 2.0, 0.7],
  [0.1, 151, 1.5, 0.85],
  [0.3, 147, 0.15, 0.85],
  [0.4, 142, -1.8, 0.85],
  [0.2, 136.5, -3, 0.85],
  [0.5, 131.6, -2.6, 0.85],
  [1.2, 128, -0.95, 0.85],
  [2.9, 126.2, 0.1, 0.9],
];

/** Its bottom fills the left dome of the diaphragm. */
export const stomach = (): Shape =>
  rough(
    within(
      melt(
        1.2,
        rods([
          [6.4, 127, -0.6, 2.9],
          [6.4, 125.6, 2.6, 2.8],
          [6.3, 123, 5, 2.4],
          [5.2, 120.2, 6.8, 2.1],
          [3.4, 119.2, 7.6, 1.8],
          [1.2, 121.2, 7, 1.3],
        ]),
        rods([
          [2.6, 126.3, -0.1, 0.9],
          [4.4, 125.2, 0.5, 1.3],
        ]),
        // Its upper half is twice as broad as the lower one.
        rods([
          [4.9, 124.8, 2.2, 2],
          [4.8, 123.4, 4, 1.9],
        ]),
      ),
      grown(bellyRoom(), -0.36).at,
      0.6,
    ),
    0.06,
    1.2,
  );

/** A C round the head of the pancreas. */
const DUODENUM: Line = [
  [1, 121.3, 6.9, 1.1],
  [-1.4, 121.8, 5.7, 1.2],
  [-3.5, 120.6, 4, 1.2],
  [-4.2, 118.4, 2.6, 1.25],
  [-3.8, 116.4, 2.3, 1.25],
  [-1.6, 115.2, 2.8, 1.2],
  [1.2, 115.7, 3, 1.15],
  [2.8, 117.2, 3.2, 1.15],
  [3.2, 118.6, 3.8, 1.15],
];
export const duodenum = (): Shape => rods(DUODENUM);

/** Pouches between three lengthwise bands: what makes the large bowel unmistakable. */
const pouches = (angle: number, travelled: number): number => {
  const pouch = Math.abs(Math.sin((travelled * Math.PI) / 2.7)) ** 0.55;
  const band = Math.max(0, Math.cos(angle * 3)) ** 8;
  return (0.8 + 0.24 * pouch) * (1 - band * 0.13 * pouch);
};

const colon = (line: Line) => (): Mesh => tube(line, { sides: 30, step: 0.36, wave: pouches });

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

const ASCENDING: Line = [
  [-7.8, 99.25, 4.4, 0.05],
  [-7.8, 99.55, 4.4, 1.2],
  [-7.8, 100.4, 4.4, 2],
  [-7.9, 102.5, 4.25, 2.45],
  [-8.3, 105, 4.1, 2.7],
  [-9.2, 109, 3.1, 2.35],
  [-9.2, 112.4, 2.9, 2.2],
  [-9.2, 114.2, 3.6, 2.2],
];
const TRANSVERSE: Line = [
  [-9.2, 114.1, 3.6, 2.2],
  [-8, 115, 6, 2.1],
  [-4.6, 112.6, 6.9, 1.95],
  [0.2, 111.4, 7.1, 1.95],
  [5.4, 113, 6.8, 1.9],
  [9.1, 117.4, 5.3, 1.85],
  [10.4, 121.5, 2.5, 1.8],
];
const DESCENDING: Line = [
  [10.4, 121.5, 2.5, 1.8],
  [10.2, 118, 1, 1.7],
  [10.1, 111, 0.9, 1.65],
  [10, 104.5, 2, 1.65],
  [8.8, 101, 4.1, 1.6],
];
const SIGMOID: Line = [
  [8.8, 101, 4.1, 1.6],
  [6.2, 99.8, 5.1, 1.6],
  [3.4, 98.2, 5.1, 1.6],
  [0.2, 97.8, 4.9, 1.6],
  [-2, 98.9, 4.4, 1.6],
  [-2, 100.8, 1.9, 1.6],
  [-0.8, 100.6, -1, 1.6],
  [0.1, 98.6, -3.8, 1.6],
  [0.1, 95.6, -5.6, 1.65],
];
const APPENDIX: Line = [
  [-6.6, 101, 3.7, 0.34],
  [-5.45, 99.2, 3.1, 0.32],
  [-5.3, 97.8, 3.5, 0.3],
  [-4.8, 96.4, 3.8, 0.3],
  [-4, 95.4, 4, 0.28],
  [-3, 94.8, 4.2, 0.26],
];
/** Where the colon bends down under the spleen. */
export const leftFlexure = (): Shape => rods([...TRANSVERSE.slice(-2), ...DESCENDING.slice(1, 3)]);

/** Where the ileum opens into the inner wall of the caecum. */
const ILEAL_MOUTH = [-5.2, 104.2, 5];

let bowel: number[][] | undefined;

/**
 * Jejunum and ileum as one way from the duodenum's end to the caecum. Its loops fold to and fro in rows from the upper
 * left to the lower right side, then find their places between the parts of the colon.
 */
function smallBowel(): number[][] {
  const rows = Array.from({ length: 8 }, (_, row) => {
    const wide = 6 - Math.max(0, row - 3) * 0.4;
    return meander(3 + (row % 3) * 0.5, 1.8).map(([along, across]) => [
      1.6 - row * 0.2 + (row % 2 ? -1 : 1) * (1 - along * 2) * wide,
      114.8 - row * 2.2 + across * wide * 1.4 + noise(along * 5, row * 3.1, 0.5),
      (row % 2 ? 6.6 : 3.4) + 1.4 * noise(along * 4, row * 7.3, 3.5),
    ]);
  }).flat();
  const way = [
    DUODENUM.at(-1)!,
    [4.4, 119, 4.8],
    [6.4, 117.6, 4.6],
    ...softened(rows, 2),
    [-1.5, 102.6, 4.4],
    [-3.4, 103.2, 4.8],
    ILEAL_MOUTH,
  ].map(([x, y, z]) => [x, y, z]);
  const room = carve(
    // The wall of the belly draws back towards the flanks and the groin.
    within(
      block([0.8, 106.8, 6.1], [8.4, 12, 4.3], 3),
      (x, y, z) => z - 9.6 + x * x * 0.04 + Math.max(0, 107 - y) * 0.33,
      1,
    ),
    0.5,
    ...[DUODENUM, ASCENDING, TRANSVERSE, DESCENDING, SIGMOID, APPENDIX, MESENTERIC_ARTERY, MESENTERIC_VEIN].map(rods),
  );
  return softened(packed(evenly(way, 0.8), 1, 0.8, room), 1);
}

const stretch = (from: number, to: number) => (): Mesh => {
  const way = (bowel ??= smallBowel());
  const at = (share: number): number => Math.round(share * (way.length - 1));
  return tube(
    way.slice(at(from), at(to) + 1).map((place) => [...place, 1.07]),
    { sides: 14, step: 0.6, wave: (_angle, travelled) => 1 + 0.04 * Math.sin(travelled * 4.2) },
  );
};

/** The last stretch of the bowel, whose bends depend on what lies before it. */
export const rectum = (bends: readonly (readonly number[])[]) => (): Mesh =>
  tube([[0.1, 95.6, -5.6, 1.65], ...bends, [0, 85.4, -4.6, 0.95], [0, 84.4, -5.2, 0.85]], { sides: 22, step: 0.7 });

export const stomachAndBowel = (): Part[] => [
  part("oesophagus", "Oesophagus", "Oesophagus", "gullet", () =>
    tube(OESOPHAGUS, { sides: 14, flat: { direction: [0, 0, 1], by: 0.65 } }),
  ),
  part("stomach", "Stomach", "Gaster", "stomach", solid(stomach, 0.34)),
  part("duodenum", "Duodenum", "Duodenum", "small-intestine", () => tube(DUODENUM, { sides: 20, step: 0.7 })),
  part("jejunum", "Jejunum", "Jejunum", "small-intestine", stretch(0, 0.45)),
  part("ileum", "Ileum", "Ileum", "small-intestine", stretch(0.45, 1)),
  part(
    "caecum-ascending-colon",
    "Caecum and ascending colon",
    "Caecum et colon ascendens",
    "large-intestine",
    colon(ASCENDING),
  ),
  part("appendix", "Vermiform appendix", "Appendix vermiformis", "large-intestine", () =>
    tube(APPENDIX, { sides: 10 }),
  ),
  part("transverse-colon", "Transverse colon", "Colon transversum", "large-intestine", colon(TRANSVERSE)),
  part("descending-colon", "Descending colon", "Colon descendens", "large-intestine", colon(DESCENDING)),
  part("sigmoid-colon", "Sigmoid colon", "Colon sigmoideum", "large-intestine", colon(SIGMOID)),
  // Its front wall lies on the prostate, which a finger feels through it.
  part(
    "rectum",
    "Rectum",
    "Rectum",
    "large-intestine",
    rectum([
      [0, 92.4, -6.3, 2],
      [0, 89.6, -5, 2],
      [0, 87.4, -3.9, 1.75],
      [0, 86, -3.8, 1.3],
    ]),
  ),
];
