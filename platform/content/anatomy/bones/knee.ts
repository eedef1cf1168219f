/** What lies between the bones of the knee and holds them together. */
import { carve, egg, grown, melt, rods, stack, within } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { strap, tube } from "../../shapes/sweep.ts";
import { aboveTibia, condyles } from "./leg-bones.ts";
import { group, pair, solid } from "../parts.ts";
import type { Group, Part } from "../parts.ts";

/** A ring on the tibia's upper face, whose wedge the condyle presses into it. */
function meniscus(ring: readonly (readonly [x: number, z: number])[]): Shape {
  // The first and last points are the two horns of an open ring, so a ring needs at least two
  // points.
  const last = ring.length - 1;
  // The height repeats the slope of `aboveTibia`, 0.05 above the face: 44.9 at z = -2 and 45.1 at
  // z = 0. `i % last` is zero just at both ends, which thins the horns to 0.38 against 0.64
  // between them.
  const rim = rods(ring.map(([x, z], i) => [x, 44.9 + 0.1 * (z + 2), z, i % last ? 0.64 : 0.38]));
  // The first cut keeps heights from 0.22 below the tibia's face to 0.52 above it. The condyles,
  // grown by 0.05, then press out the wedge and leave that much room to roll.
  return carve(
    within(rim, (x, y, z) => Math.abs(aboveTibia(x, y, z) - 0.15) - 0.37, 0.12),
    0.06,
    grown(condyles(), 0.05),
  );
}

/**
 * The points run from the front horn to the back one, bulging away from the middle of the knee,
 * where the ring stays open.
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

/** The sleeve from the edge of the condyles to that of the tibia; it bridges the hollow between them. */
const capsule = (): Shape =>
  within(
    melt(
      1.6,
      grown(condyles(), 0.14),
      stack([
        [42.4, 10.45, -2.05, 3.7, 2.5],
        [44.1, 10.35, -2.1, 4.15, 2.95],
        [45.8, 10.35, -2.1, 4.2, 2.98],
        [48, 10.45, -2, 3.5, 2.9],
      ]),
      egg([10.45, 51, -0.1], [2.4, 2.2, 1.9]),
      egg([10.45, 49, -3.8], [2.2, 2.2, 1.2]),
    ),
    (_x, y, z) => Math.max(43.1 - y, y - 52.6 - 0.5 * (z + 1)),
    0.3,
  );

/**
 * The sleeve ends below at height 43.1 and above on a slant, 54.1 at z = 2 but 51.1 at z = -4, so
 * it reaches higher in front. It is exported apart from `kneeJoint`, and a caller who wants both
 * must ask for both.
 */
export const kneeCapsule = (): Part[] =>
  pair("knee-capsule", "Capsule of the knee joint", "Capsula articularis genus", "f", "tendon", solid(capsule, 0.3));

export function kneeJoint(): Group {
  // Each row is x, y, z and radius. The inner function puts off the sweep until the part's shape
  // is asked for, as `solid` does for the menisci.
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
      cord([10.25, 44.8, -0.6, 0.5], [10.5, 45.9, -1.3, 0.42], [10.9, 47.2, -2.1, 0.4], [11.3, 48.3, -2.5, 0.45]),
    ),
    pair(
      "posterior-cruciate-ligament",
      "Posterior cruciate ligament",
      "Ligamentum cruciatum posterius",
      "n",
      "tendon",
      cord([10.5, 43.5, -4, 0.4], [10.4, 44.6, -4.3, 0.5], [9.95, 46.6, -3.2, 0.45], [9.55, 48.2, -2.2, 0.45]),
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
            [5.85, 48.6, -2.3, 0.5, 0.11],
            [6, 47, -2.2, 0.6, 0.13],
            [5.95, 45.4, -2.1, 0.62, 0.14],
            [6.15, 43.9, -1.9, 0.6, 0.13],
            [6.75, 42.6, -1.7, 0.57, 0.12],
            [7.4, 41.3, -1.5, 0.54, 0.11],
            [8.05, 39.7, -1.4, 0.5, 0.11],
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
