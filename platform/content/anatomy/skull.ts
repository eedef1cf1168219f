/*
 * Builds the cranium as one shape and cuts it into bones along its sutures. Each suture is a
 * distance whose sign tells the two sides apart, so neighbours use the same line, one directly and
 * the other through `not`. `all` joins such limits into a region, and `bone` keeps what of the
 * cranium lies in it and moves that from the head's frame to HEAD. Jaw and teeth are shapes of
 * their own, placed likewise, while the hyoid is written in the body's coordinates and must not be
 * moved.
 */
import {
  ball,
  block,
  bothSides,
  carve,
  blades,
  egg,
  grown,
  melt,
  placed,
  rods,
  rough,
  within,
} from "../shapes/field.ts";
import type { Distance, Shape } from "../shapes/field.ts";
import type { Point } from "../shapes/vectors.ts";
import { group, pair, part, solid } from "./parts.ts";
import type { Group, Part } from "./parts.ts";
import { ARCH, teeth } from "./teeth.ts";

/** Middle between the ear openings; the skull is described around it. */
export const HEAD: Point = [0, 168.6, 0.8];

/** The inner room of the skull, also the outer limit of the brain. */
export function braincase(): Shape {
  return melt(
    2.5,
    egg([0, 4.3, -0.4], [6.7, 6.9, 8.5]),
    egg([0, 4.9, -2.8], [6.8, 6.0, 5.8]),
    egg([0, 4.4, 3.4], [5.2, 5.6, 5.3]),
    egg([0, 0.2, -4.4], [5.0, 3.3, 4.2]),
  );
}

const orbit = egg([3.25, 1.8, 6.9], [1.95, 1.72, 3.7], [0, 18, 0]);

/** Thin bone behind the eye; open to the front. */
const orbitWall = within(grown(orbit, 0.36), (x, _y, z) => z - 5.9 + (x - 3.2) * 0.85);

function cranium(): Shape {
  // The same room, grown by 0.6 here and cut out again below, leaves a vault about 0.6 thick. A
  // change to `braincase` moves both faces together.
  const vault = grown(braincase(), 0.6);
  const face = bothSides(
    melt(
      0.9,
      rods([
        [0.5, 3.7, 8.9, 0.55],
        [2.4, 4.15, 8.7, 0.6],
        [4.3, 3.7, 7.2, 0.6],
        [5.15, 2.2, 6.0, 0.5],
        [5.0, 0.3, 6.0, 0.65],
        [3.4, -0.35, 7.3, 0.6],
        [1.7, 0.4, 8.1, 0.45],
        [1.05, 2.4, 8.5, 0.45],
      ]),
      egg([2.0, -1.9, 6.3], [1.9, 2.3, 2.1]),
      egg([0.6, -3, 7.9], [1.2, 1, 0.85]),
      rods([
        [0, -3.85, 8.35, 0.58],
        [1.6, -3.85, 7.95, 0.6],
        [2.65, -3.85, 6.5, 0.66],
        [3.05, -3.8, 4.9, 0.72],
        [3.05, -3.6, 3.6, 0.68],
      ]),
      rods([
        [4.0, -1.1, 6.6, 0.85],
        [5.2, -0.75, 5.4, 0.75],
        [6.2, -0.45, 3.7, 0.42],
        [6.55, -0.1, 1.8, 0.42],
        [6.2, 0.3, 0.2, 0.5],
      ]),
      blades(
        [
          [1.2, -1.4, 3.2, 1.0, 0.3],
          [1.35, -3.6, 3.1, 0.8, 0.25],
        ],
        [0, 0, 1],
      ),
    ),
  );
  const nose = melt(
    0.5,
    rods([
      [0, 3.5, 8.6, 0.75],
      [0, 2.5, 9.2, 0.62],
      [0, 1.6, 9.6, 0.42],
    ]),
    bothSides(
      rods([
        [0.6, 3.2, 8.5, 0.5],
        [0.95, 1.5, 8.85, 0.4],
        [1.3, -0.3, 8.6, 0.38],
      ]),
    ),
  );
  const base = bothSides(
    melt(
      1.0,
      egg([0, -1.0, 2.2], [3.0, 1.5, 3.4]),
      egg([5.15, -1.7, -1.1], [1.1, 2.0, 1.25]),
      egg([4.7, 1.0, 4.3], [0.8, 2.3, 2.0]),
      egg([1.5, -2.7, -0.6], [0.6, 0.55, 1.2], [0, 25, 0]),
      rods([
        [4.0, -1.8, 0.7, 0.3],
        [3.7, -4.3, 1.5, 0.12],
      ]),
    ),
  );
  const outside = melt(0.8, vault, face, nose, base);
  const nasal = melt(0.5, egg([0, -1.5, 8.6], [1.3, 1.35, 3.2]), egg([0, -0.4, 9.0], [0.8, 1.3, 2.8]));
  // The walls of the orbits are added after the braincase is cut out, or the cut would take what
  // stands in that room. The orbits themselves are hollowed in the next step, which leaves a shell
  // of about 0.36.
  const walled = melt(0.3, carve(outside, 0.25, braincase()), bothSides(orbitWall));
  const hollow = carve(
    walled,
    0.25,
    bothSides(orbit),
    nasal,
    egg([0, -3.4, -2.1], [1.5, 2.6, 1.8]),
    bothSides(egg([6.9, -0.5, -0.3], [1.0, 0.42, 0.36])),
    bothSides(egg([3.1, -1.05, 8.3], [0.25, 0.2, 0.8])),
    egg([0, -4.9, 4.4], [2.3, 1.9, 3.4]),
  );
  const septum = melt(
    0.1,
    block([0, -0.8, 6.4], [0.12, 1.9, 2.2], 0.1),
    bothSides(
      rods([
        [0.95, -1.9, 8.0, 0.28],
        [0.95, -1.7, 5.6, 0.3],
      ]),
    ),
  );
  // The septum stands inside the nasal cavity, so it can join only after that has been carved.
  return melt(0.15, hollow, septum);
}

/** Sutures wander a little; the same line limits both neighbours. */
const wander = (a: number, b: number): number =>
  0.13 * Math.sin(a * 4.1 + Math.sin(b * 2.3)) + 0.08 * Math.sin(a * 9.7);

/**
 * Negative behind the suture. Without the wander it lies at z = 1.6 for y = 11.5 and slants
 * forward to z = 4.5 for y = 1.5.
 */
const coronal: Distance = (x, y, z) => z - (1.6 + (11.5 - y) * 0.29) + wander(x, y);
const sagittal: Distance = (x, y, z) => x + wander(z, y);
/**
 * Negative behind the suture. In the midline, without the wander, it lies at z = -6.9 for y = 5,
 * but at about -1 for y = -2, as the bone runs forward under the skull. Beyond 2.3 to the side the
 * last product pushes the limit back again; it grows in between y = 0 and -1.5, so that no step
 * appears.
 */
const lambdoid: Distance = (x, y, z) =>
  z +
  4.8 +
  y * 0.42 -
  Math.max(0, -y) * 1.48 -
  Math.abs(x) * 0.33 +
  Math.min(1, Math.max(0, -y) / 1.5) * Math.max(0, Math.abs(x) - 2.3) * 1.9 +
  wander(x, y);
/**
 * Negative within an oval on the side of the head, 5 long and 4 high from its centre. Nearer than
 * 3.4 to the midline the added distance shrinks it.
 */
const squamous: Distance = (x, y, z) => {
  const u = (z - 0.4) / 5.0;
  const v = (y - 0.4) / 4.0;
  return (Math.hypot(u, v) - 1) * 4.2 + (Math.abs(x) < 3.4 ? 3.4 - Math.abs(x) : 0) + wander(y, z);
};
/** The frontal bone ends at the root of the nose and halfway down the orbits, whose roofs it forms. */
const brow = (x: number): number =>
  2.25 + 0.75 * Math.exp(-((x / 1.1) ** 2)) + 0.5 * Math.exp(-(((x - 5.3) / 0.9) ** 2));
/**
 * Negative below the brow and in front of z = 3.4. Beyond 4.5 to the side the front limit
 * advances: at x = 6.5 it stands at 3.4 + 2 * 0.6 = 4.6.
 */
const face: Distance = (x, y, z) =>
  Math.max(y - brow(Math.abs(x)) + wander(x, z) * 0.4, 3.4 - z + Math.max(0, Math.abs(x) - 4.5) * 0.6);
/**
 * Negative only where all four limits are: far enough to the side, below 3.2, in front of 2.9 and
 * above -2.6. The inner limit moves outward with height or depth, from 3.3 at y = 0 to 4.2 at y =
 * -2.
 */
const cheek: Distance = (x, y, z) =>
  Math.max(3.3 - Math.abs(x) + Math.abs(y) * 0.45 + wander(y, z) * 0.3, y - 3.2, 2.9 - z, -2.6 - y);

/** Neighbours overlap a little: a suture is a fine groove, not a crack. */
const GAP = -0.045;
const not =
  (f: Distance): Distance =>
  (x, y, z) =>
    -f(x, y, z);
const all =
  (...limits: Distance[]): Distance =>
  (x, y, z) => {
    let most = -Infinity;
    // The greatest distance decides, so a point is inside only if it's inside every limit. GAP
    // widens each: at 0.03 from a suture one bone gets -0.015 and its neighbour -0.075, so both
    // hold the point.
    for (const limit of limits) most = Math.max(most, limit(x, y, z) + GAP);
    return most;
  };

const bone = (region: Distance, step = 0.24) => solid(() => placed(within(cranium(), region, 0.02), HEAD), step);
/**
 * The left side has positive x. Paired bones must be limited to it, since `pair` mirrors whatever
 * is made.
 */
const leftHalf: Distance = (x) => -x;

function mandible(): Shape {
  const half = melt(
    0.7,
    blades(
      [
        [0, -7.15, 7.9, 1.2, 0.5],
        [1.6, -7.15, 7.5, 1.2, 0.5],
        [2.75, -7.0, 6.0, 1.15, 0.5],
        [3.75, -6.7, 4.1, 1.15, 0.5],
        [4.6, -6.1, 2.3, 1.2, 0.45],
      ],
      [0, 1, 0],
    ),
    blades(
      [
        [4.55, -5.9, 2.3, 1.3, 0.42],
        [4.85, -4.2, 1.95, 1.45, 0.36],
        [5.05, -2.4, 1.75, 1.35, 0.3],
      ],
      [0, 0, 1],
    ),
    egg([4.7, -6.2, 1.9], [0.42, 1.1, 1.2]),
    // The ridge that holds the teeth.
    rods(ARCH.slice(0, -1).map(([x, z], i) => [x * 0.97, -6.55, z - 0.3, 0.5 + i * 0.03])),
    rods([
      [5.05, -2.6, 0.8, 0.45],
      [5.2, -1.0, 0.95, 0.42],
    ]),
    egg([5.2, -0.6, 1.0], [0.95, 0.42, 0.48]),
    rods([
      [4.95, -2.5, 2.7, 0.42],
      [4.9, -0.9, 3.1, 0.2],
    ]),
    egg([0.5, -8.15, 8.0], [1.25, 0.65, 0.65]),
  );
  // Only one half is described; its first blade starts at x = 0, so that the mirrored halves meet
  // at the chin.
  return placed(carve(bothSides(half), 0.15, bothSides(ball([2.35, -7.3, 7.45], 0.3))), HEAD);
}

function hyoid(): Shape {
  return bothSides(
    melt(
      0.2,
      egg([0, 157.3, 5.3], [1.2, 0.5, 0.45]),
      rods([
        [1.0, 157.3, 5.2, 0.32],
        [1.9, 157.7, 3.8, 0.2],
        [2.1, 158.0, 2.4, 0.22],
      ]),
    ),
  );
}

export function skull(): Group {
  // Where the oval crosses the lambdoid suture, the occipital bone takes the ground. This region
  // passes through `all` a second time below, so its limits are widened by GAP twice, 0.09 in all.
  const temporal = all(squamous, not(lambdoid));
  return group(
    "skull",
    "Skull",
    "Cranium",
    part("frontal-bone", "Frontal bone", "Os frontale", "bone", bone(all(not(coronal), not(face), not(squamous)))),
    pair(
      "parietal-bone",
      "Parietal bone",
      "Os parietale",
      "n",
      "bone",
      bone(all(coronal, not(sagittal), not(lambdoid), not(squamous), not(face)), 0.28),
    ),
    part("occipital-bone", "Occipital bone", "Os occipitale", "bone", bone(all(lambdoid, not(face)), 0.28)),
    pair("temporal-bone", "Temporal bone", "Os temporale", "n", "bone", bone(all(temporal, leftHalf, not(face)))),
    pair("zygomatic-bone", "Zygomatic bone", "Os zygomaticum", "n", "bone", bone(all(face, cheek, leftHalf), 0.2)),
    part("maxilla", "Maxillae and nasal bones", "Maxilla et ossa nasalia", "bone", bone(all(face, not(cheek)), 0.2)),
    part("mandible", "Mandible", "Mandibula", "bone", solid(mandible, 0.22)),
    part(
      "upper-teeth",
      "Upper teeth",
      "Dentes superiores",
      "tooth",
      solid(() => placed(teeth(true), HEAD), 0.085),
    ),
    part(
      "lower-teeth",
      "Lower teeth",
      "Dentes inferiores",
      "tooth",
      solid(() => placed(teeth(false), HEAD), 0.085),
    ),
    part(
      "hyoid-bone",
      "Hyoid bone",
      "Os hyoideum",
      "bone",
      solid(() => rough(hyoid(), 0.02, 0.4), 0.14),
    ),
  );
}

export type { Part };
