import { blades, carve, grown, melt, rough, within } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import { brainGlands } from "../nerves/brain.ts";
import { smoothstep } from "../../shapes/vectors.ts";
import { leftFlexure, stomach, stomachAndBowel } from "./gut.ts";
import { liverAndPancreas } from "./liver.ts";
import { thyroid } from "./larynx.ts";
import { lymphNodes } from "../vessels/lymph-nodes.ts";
import { mouth } from "./mouth.ts";
import { group, part, solid } from "../parts.ts";
import type { Group } from "../parts.ts";
import { bellyRoom, domes } from "./thorax.ts";
import { adrenalGlands, kidney } from "./urinary.ts";

/** It lies along the tenth rib, its outer face on the diaphragm, and thins out towards its notched front edge. */
function spleen(): Shape {
  const room = domes();
  const near = (from: number, reach: number): number => Math.exp(-((from / reach) ** 2));
  /** A place as seen from the outer side: up to the back end, and across to the front edge. */
  const seen = (x: number, y: number, z: number): readonly [number, number] => {
    const back = (Math.atan2(x - 4, z) - 2.2) * 6.8;
    return [(y - 124 + back) * 0.7, (y - 124 - back) * 0.7];
  };
  /** 0 in the middle, 1 at the edge. */
  const outwards: Distance = (x, y, z) => {
    const [along, across] = seen(x, y, z);
    const notches = near(along - 1, 0.28) + 0.8 * near(along + 1.1, 0.28);
    return Math.hypot(along / 6.2, across / 4.1) + 0.28 * smoothstep(1.8, 3.4, across) * notches;
  };
  const inner: Distance = (x, y, z) => {
    const [along, across] = seen(x, y, z);
    const thick = (3 - 0.25 * across) * Math.sqrt(Math.max(0.2, 1 - outwards(x, y, z) ** 2));
    return 0.9 * near(across + 0.2, 0.9) * near(along, 2.6) - room.at(x, y, z) - thick;
  };
  return carve(
    within(within(grown(bellyRoom(), -0.36), inner, 0.6), (x, y, z) => (outwards(x, y, z) - 1) * 4, 1.2),
    0.6,
    grown(stomach(), 0.1),
    grown(leftFlexure(), 0.1),
    grown(kidney(), 0.05),
  );
}

export const digestion = (): Group =>
  group("digestive-system", "Digestive System", "Systema digestorium", mouth(), stomachAndBowel(), liverAndPancreas());

export function glands(): Group {
  return group("endocrine-system", "Endocrine System", "Systema endocrinum", brainGlands(), thyroid(), adrenalGlands());
}

/** Two lobes before the great vessels, each with a horn that points to the neck. */
function thymus(): Shape {
  const lobes = [
    [
      [0.8, 146, 5.5, 0.45, 0.3],
      [0.9, 143.2, 6.3, 0.85, 0.42],
      [1.2, 140, 7.3, 1.2, 0.48],
      [1.6, 138, 7.7, 0.7, 0.36],
    ],
    [
      [-1.2, 146.3, 5.5, 0.45, 0.3],
      [-0.9, 143.4, 6.2, 0.85, 0.42],
      [-1.1, 140.6, 7.1, 1.1, 0.48],
      [-1.5, 138.4, 7.6, 0.7, 0.36],
    ],
  ].map((line) => blades(line, [1, 0, 0]));
  return rough(melt(0.3, ...lobes), 0.09, 0.7);
}

export const lymphoidOrgans = (): Group =>
  group(
    "lymphatic-system",
    "Lymphatic System",
    "Systema lymphoideum",
    part("thymus", "Thymus", "Thymus", "fat", solid(thymus, 0.2)),
    part("spleen", "Spleen", "Splen", "spleen", solid(spleen, 0.24)),
    lymphNodes(),
  );
