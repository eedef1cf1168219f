/** What lies between the bones of the knee and holds them together. */
import { carve, grown, rods, within } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { strap, tube } from "../shapes/sweep.ts";
import { aboveTibia, condyles } from "./leg-bones.ts";
import { group, pair, solid } from "./parts.ts";
import type { Group } from "./parts.ts";

/** A ring on the tibia's upper face, whose wedge the condyle presses into it. */
function meniscus(ring: readonly (readonly [x: number, z: number])[]): Shape {
  const last = ring.length - 1;
  // The remainder is 0 for the first and the last point, so the two horns get radius 0.38 and the
  // points between them 0.72. The height follows z: 45.1 at z 0, but 44.7 at z -3.95, so the ring
  // slopes down towards the back.
  const rim = rods(ring.map(([x, z], i) => [x, 44.9 + 0.1 * (z + 2), z, i % last ? 0.72 : 0.38]));
  // The rim is kept where aboveTibia exceeds -0.22, then the condyles, grown by 0.05, are cut out
  // of it. That margin leaves room for the femur; the knee tests accept a gap from -0.1 to 0.15.
  return carve(
    within(rim, (x, y, z) => -aboveTibia(x, y, z) - 0.22, 0.08),
    0.06,
    grown(condyles(), 0.05),
  );
}

/**
 * Points are [x, z] from the front horn round to the back one. Both horns lie near x 9.9 and the
 * bow reaches 7.2, so this ring opens away from the body's midline, towards the lateral one, whose
 * horns lie at 11.
 */
const medialMeniscus = (): Shape =>
  meniscus([
    [9.9, 0],
    [8.5, -0.05],
    [7.5, -0.8],
    [7.2, -2.1],
    [7.5, -3.3],
    [8.5, -3.95],
    [9.8, -3.4],
  ]);

const lateralMeniscus = (): Shape =>
  meniscus([
    [11, -0.7],
    [12.1, -0.15],
    [13.15, -0.85],
    [13.5, -2.1],
    [13.05, -3.2],
    [12.1, -3.75],
    [11, -3],
  ]);

export function kneeJoint(): Group {
  // Returns a function, so the tube is swept when the part is made and not while the group is put
  // together. Each point is x, y, z and a radius. The cruciates are thicker at their upper ends,
  // which have to sink into the femur, by less than 0.9 in the tests.
  const cord =
    (...points: readonly (readonly number[])[]) =>
    () =>
      tube(points, { sides: 10, step: 0.45 });
  return group(
    "knee-joint",
    "Knee joint",
    "Articulatio genus",
    pair("medial-meniscus", "Medial meniscus", "Meniscus medialis", "m", "cartilage", solid(medialMeniscus, 0.14)),
    pair("lateral-meniscus", "Lateral meniscus", "Meniscus lateralis", "m", "cartilage", solid(lateralMeniscus, 0.14)),
    pair(
      "anterior-cruciate-ligament",
      "Anterior cruciate ligament",
      "Ligamentum cruciatum anterius",
      "n",
      "tendon",
      cord([10.25, 44.8, -0.5, 0.5], [10.5, 45.9, -1.4, 0.42], [10.9, 47, -2.6, 0.42], [11.3, 47.9, -3.6, 0.55]),
    ),
    pair(
      "posterior-cruciate-ligament",
      "Posterior cruciate ligament",
      "Ligamentum cruciatum posterius",
      "n",
      "tendon",
      cord([10.5, 42.8, -3.9, 0.4], [10.45, 44.6, -4.2, 0.5], [10, 46.4, -3, 0.48], [9.5, 47.6, -1.8, 0.6]),
    ),
    pair(
      "medial-collateral-ligament",
      "Medial collateral ligament",
      "Ligamentum collaterale tibiale",
      "n",
      "tendon",
      () =>
        strap(
          [
            [6.1, 49.6, -2.4, 0.4, 0.09],
            [5.8, 48.6, -2.3, 0.5, 0.11],
            [6.1, 47, -2.2, 0.6, 0.13],
            [6.4, 45, -2, 0.62, 0.14],
            [6.6, 43.4, -1.8, 0.6, 0.13],
            [7.35, 41.4, -1.4, 0.55, 0.12],
            [8.2, 39.6, -1, 0.5, 0.11],
          ],
          [1, 0, 0],
        ),
    ),
    pair(
      "lateral-collateral-ligament",
      "Lateral collateral ligament",
      "Ligamentum collaterale fibulare",
      "n",
      "tendon",
      cord([14.5, 48.9, -1.9, 0.32], [14.85, 47.6, -2.3, 0.26], [14.6, 44.8, -2.9, 0.25], [14.2, 42, -3.6, 0.34]),
    ),
  );
}
