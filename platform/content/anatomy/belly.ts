/*
 * Gathers organs into the digestive, endocrine and lymphatic systems and models the spleen and the
 * thymus itself. Both are put together from simple solids in the body's coordinates and handed to
 * solid as functions. The spleen takes its faces from its neighbours, so a change to the stomach,
 * the left flexure, the kidney or the domes reshapes it too.
 */
import { blades, carve, egg, grown, melt, rods, rough, within } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { brainGlands } from "./brain.ts";
import { leftFlexure, stomach, stomachAndBowel } from "./gut.ts";
import { liverAndPancreas } from "./liver.ts";
import { thyroid } from "./larynx.ts";
import { lymphNodes } from "./lymph-nodes.ts";
import { mouth } from "./mouth.ts";
import { group, part, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { bellyRoom, domes } from "./thorax.ts";
import { adrenalGlands, kidney } from "./urinary.ts";

/** It lies along the tenth rib, its outer face on the diaphragm. */
function spleen(): Shape {
  const under = grown(bellyRoom(), -0.36);
  const body = rods([
    [6.8, 126.4, -6.8, 3.5],
    [9.4, 124.9, -4.6, 3.9],
    [11, 122.4, -1.2, 3.4],
  ]);
  // Each notch is a flat egg, 0.35 high against 1.4 wide and tilted by 30 degrees, so it cuts a
  // slit and not a pit.
  const notches = [
    [11, 126.6, -0.6],
    [12.2, 124.2, 0.9],
  ].map(([x, y, z]) => egg([x, y, z], [1.4, 0.35, 0.8], [0, 0, -30]));
  const hilum = rods([
    [6.3, 125, -4.4, 0.7],
    [8.8, 122.8, -1.6, 0.7],
  ]);
  // The neighbours are grown before they are cut away, which leaves gaps of 0.15 to the stomach,
  // 0.1 to the flexure and 0.05 to the kidney. Roughening comes last, so the cut faces get it too.
  return rough(
    carve(
      within(body, (x, y, z) => under.at(x, y, z), 0.9),
      0.8,
      grown(domes(), -3.5),
      grown(stomach(), 0.15),
      grown(leftFlexure(), 0.1),
      grown(kidney(), 0.05),
      hilum,
      ...notches,
    ),
    0.04,
    1.2,
  );
}

export const digestion = (): Group =>
  group("digestive-system", "Digestive System", "Systema digestorium", mouth(), stomachAndBowel(), liverAndPancreas());

export function glands(): Group {
  return group("endocrine-system", "Endocrine System", "Systema endocrinum", brainGlands(), thyroid(), adrenalGlands());
}

/** Two lobes before the great vessels, each with a horn that points to the neck. */
function thymus(): Shape {
  // Each row is a point and two half sizes, from the horn downwards. The lobes are written out,
  // not mirrored, so moving one leaves the other where it is.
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
    part("spleen", "Spleen", "Splen", "spleen", solid(spleen, 0.3)),
    lymphNodes(),
  );
