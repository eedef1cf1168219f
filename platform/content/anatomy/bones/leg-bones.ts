/** Femur, patella, tibia and fibula. Their joints are cut to fit each other, so that they stay closed as they bend. */
import {
  ball,
  blades,
  block,
  carve,
  egg,
  grown,
  melt,
  plates,
  rods,
  rough,
  stack,
  within,
} from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import type { Point } from "../../shapes/vectors.ts";
import { talarPulley } from "./foot.ts";
import { pair, solid } from "../parts.ts";
import type { Part } from "../parts.ts";
import { HIP } from "./pelvis.ts";

/** Between the epicondyles. The knee bends about the line through both. */
export const KNEE: Point = [10.4, 48.6, -2];

/** Behind and above this the condyles end. */
const aboveCondyles = (_x: number, y: number, z: number): number => 0.83 * (y - 51.2) - 0.56 * (z + 2.8);

/** The rounded ends of the femur that roll on the tibia, both round the knee's axis. */
export const condyles = (): Shape =>
  within(
    melt(0, egg([8.3, KNEE[1], KNEE[2]], [1.8, 3.45, 3.45]), egg([12.5, KNEE[1], KNEE[2]], [1.75, 3.5, 3.5])),
    aboveCondyles,
    1.2,
  );

/**
 * The upper end and the knee are built and cut separately, then joined. The hip's ball and the
 * condyles come from shared definitions, while the neck, shaft and flare are plain numbers that
 * must be moved by hand if HIP or KNEE changes.
 */
export function femur(): Shape {
  // The ball's radius of 2.42 goes with the 2.5 that `hipBone` hollows out round the same HIP,
  // which leaves a gap of 0.08.
  const upper = melt(
    0.9,
    ball(HIP, 2.42),
    rods([
      [10.0, 91.0, -0.6, 1.6],
      [12.6, 88.6, -1.3, 1.75],
    ]),
    egg([14.1, 88.8, -1.9], [1.6, 2.7, 1.95], [0, 0, -8]),
    ball([13.4, 91, -2.7], 0.95),
    rods([
      [13.6, 90.6, -3.2, 0.6],
      [12.7, 87.6, -3.2, 0.55],
      [11.3, 85.4, -2.7, 0.8],
    ]),
    rods([
      [12.9, 87, -1.5, 2.0],
      [12.6, 83, -0.9, 1.62],
      [12.0, 76, 0.1, 1.45],
      [11.3, 66, 0.5, 1.45],
      [10.8, 56, -0.35, 1.5],
    ]),
    rods([
      [12.4, 82, -2.1, 0.1],
      [11.9, 76, -1.1, 0.42],
      [11.2, 66, -0.7, 0.4],
      [10.9, 58, -1.0, 0.1],
    ]),
  );
  const pit = egg([12.3, 90, -3], [0.75, 1.1, 0.75]);
  // Where the ligament of the head holds on.
  const fovea = egg([6.75, 91, -0.8], [0.45, 0.5, 0.5]);
  // Rows of a stack begin with the height, then x, z and the two half widths, unlike rods, which
  // begin with x. The top row is thinner than the shaft there, so the flare starts hidden inside
  // it.
  const flare = stack([
    [61, 11, 0.2, 0.9, 0.9],
    [57, 10.8, -0.3, 1.6, 1.45],
    [53.8, 10.6, -0.5, 2.2, 1.7],
    [51.4, 10.45, -0.9, 3, 2],
    [49.2, 10.4, -1.5, 3.6, 2.3],
    [47, 10.4, -1.5, 3, 2],
  ]);
  const knee = melt(
    0.8,
    melt(1.2, flare, egg([6.9, 48.9, -2.3], [1, 1.5, 1.4]), egg([14, 48.8, -2.2], [0.85, 1.3, 1.3])),
    condyles(),
    egg([10.4, 48.4, -0.6], [2.2, 2.7, 1.65]),
  );
  // The cruciate ligaments swing in it as the knee bends.
  const notch = melt(
    0.4,
    egg([10.42, 45.4, -4.8], [1.15, 3.5, 3.9]),
    block([10.42, 47.6, -4.2], [1.2, 1.95, 3.6], 1.05, [35, 0, 0]),
  );
  // Each cut is made before the two ends are joined, so that the notch touches just the knee and
  // each end keeps its own softness of cut. The roughness goes on last, over the joined surface.
  return rough(melt(1.2, carve(upper, 0.5, pit, fovea), carve(knee, 0.4, notch)), 0.03, 1.2);
}

/**
 * The tibia is cut with a grown copy of this shape, so a change here moves the groove in the tibia
 * as well.
 */
const fibula = (): Shape =>
  rough(
    melt(
      0.6,
      egg([13.9, 41.3, -3.6], [1.0, 1.05, 1.15]),
      ball([14.1, 42.2, -4.1], 0.42),
      blades(
        [
          [13.9, 41, -3.7, 0.8, 0.75],
          [13.9, 38.8, -3.9, 0.62, 0.52],
          [13.8, 32, -4.0, 0.78, 0.48],
          [13.4, 22, -3.9, 0.8, 0.48],
          [12.95, 12, -3.5, 0.72, 0.5],
          [12.85, 8.6, -3.2, 1.0, 0.74],
          [12.9, 6.8, -3.1, 1.0, 0.76],
          [12.9, 5.6, -3.2, 0.6, 0.5],
        ],
        [0.35, 0, 1],
      ),
    ),
    0.02,
    0.9,
  );

/** Height above the tibia's upper face, which slopes backward. */
const PLATEAU = 44.85;
/**
 * Zero on the face, positive above it and negative in the bone. At z = 0 the face lies at 45.05,
 * at z = -4 at 44.65. The slope is so slight that the value is nearly a true distance, which the
 * menisci rely on for their thickness.
 */
export const aboveTibia = (_x: number, y: number, z: number): number => y - PLATEAU - 0.1 * (z + 2);

/**
 * The steps must keep their order: join the pieces, level the top, hollow out the joints, and only
 * then set the spines on it.
 */
function tibia(): Shape {
  // The stack goes up to 46, past the face at about 44.85, so that the later cut leaves a full,
  // level top and not a rounded one.
  const head = stack(
    [
      [46, 10.45, -2, 3.7, 2.4],
      [44.2, 10.45, -2.05, 3.8, 2.45],
      [43, 10.45, -2.05, 3.75, 2.45],
      [41.4, 10.45, -1.8, 3.0, 2.3],
      [39.2, 10.45, -1.4, 2.2, 2.1],
      [36.6, 10.5, -1.2, 1.6, 1.7],
      [33, 10.5, -1.05, 1, 1],
    ],
    2.3,
  );
  // A round core with three thin ridges along it, in front, on the inner side and on the outer
  // side, which together give the shaft its three-edged section.
  const shaft = melt(
    0.9,
    rods([
      [10.5, 38, -1.2, 1.5],
      [10.55, 30, -0.85, 1.18],
      [10.6, 22, -1.2, 1.05],
      [10.6, 14, -1.95, 1],
      [10.65, 9.6, -2.4, 1.6],
    ]),
    rods([
      [10.7, 39.5, 1.0, 0.4],
      [10.85, 34, 0.65, 0.4],
      [10.85, 27, 0.3, 0.4],
      [10.75, 20, -0.25, 0.38],
      [10.6, 13, -1.2, 0.35],
      [10.3, 9, -1.8, 0.2],
    ]),
    rods([
      [9.2, 38, -2, 0.5],
      [9.5, 30, -1.75, 0.38],
      [9.6, 21, -1.9, 0.36],
      [9.6, 13, -2.4, 0.35],
      [9.5, 9, -2.5, 0.3],
    ]),
    rods([
      [11.8, 38, -2.4, 0.5],
      [11.65, 30, -1.9, 0.36],
      [11.55, 21, -2, 0.34],
      [11.5, 13, -2.5, 0.34],
      [11.8, 9, -2.7, 0.3],
    ]),
  );
  // The stack is cut off level below 6.6. The inner ankle's rods are melted in after that cut,
  // because they have to reach down past it.
  const ankle = melt(
    1.2,
    within(
      stack(
        [
          [15.5, 10.6, -1.85, 0.5, 0.5],
          [13.5, 10.6, -2, 1.05, 1.05],
          [11.5, 10.6, -2.2, 1.3, 1.3],
          [9.6, 10.65, -2.45, 1.75, 1.6],
          [8, 10.75, -2.5, 2.15, 1.85],
          [6, 10.75, -2.5, 2.2, 1.9],
        ],
        2.5,
      ),
      (_x, y) => 6.6 - y,
      1,
    ),
    rods([
      [9.2, 9.6, -2.2, 0.8],
      [8.7, 8, -2.1, 1],
      [8.6, 6.5, -2, 0.65],
    ]),
  );
  const whole = melt(
    1,
    melt(
      0.8,
      head,
      rods([
        [10.55, 42.4, -0.2, 0.6],
        [10.65, 40.4, 0.8, 0.8],
        [10.7, 38.2, 0.95, 0.5],
      ]),
    ),
    shaft,
    ankle,
  );
  const flat = within(whole, aboveTibia, 1);
  // The two large eggs are centred 6.8 and 6.85 above the plateau with a radius of 7, so they dip
  // just 0.2 and 0.15 below it as wide, shallow dishes. The talus and the fibula are grown before
  // they cut, by 0.12 and 0.06, so that the bones don't touch.
  const dished = carve(
    flat,
    0.3,
    egg([8.4, PLATEAU + 6.8, -2.1], [7, 7, 9]),
    egg([12.5, PLATEAU + 6.85, -2], [7, 7, 8]),
    egg([10.45, 43.6, -5.3], [1.3, 2.8, 1.3]),
    grown(talarPulley(), 0.12),
    grown(fibula(), 0.06),
  );
  // They stand up to 0.4 above the plateau, so they would be cut away if they were added before
  // the levelling and the dishes.
  const spines = [9.95, 10.85].map((x) =>
    rods([
      [x, PLATEAU - 0.1, -2, 0.5],
      [x, PLATEAU + 0.4, -1.9, 0.28],
    ]),
  );
  return rough(melt(0.35, dished, ...spines), 0.025, 1.2);
}

/**
 * The condyles, grown by 0.3, shape the back. Their front lies near z = -2 + 3.45 = 1.45, so the
 * cut reaches about 1.75 and keeps the patella 0.3 clear of them.
 */
const patella = (): Shape =>
  rough(
    carve(
      melt(
        1,
        plates(
          [
            [
              [9.1, 49.4, 2.2],
              [11.7, 49.4, 2.2],
              [10.4, 46.5, 2.25],
            ],
          ],
          0.75,
        ),
        egg([10.4, 48.4, 2.4], [1.9, 1.7, 1.05]),
      ),
      0.3,
      grown(condyles(), 0.3),
    ),
    0.03,
    0.7,
  );

export function legBones(): Part[] {
  // Each `pair` gives a list of parts, hence the `flat`. The last number is the step for `solid`,
  // finest for the small patella.
  return [
    pair("femur", "Femur", "Femur", "n", "bone", solid(femur, 0.3)),
    pair("patella", "Patella", "Patella", "f", "bone", solid(patella, 0.18)),
    pair("tibia", "Tibia", "Tibia", "f", "bone", solid(tibia, 0.28)),
    pair("fibula", "Fibula", "Fibula", "f", "bone", solid(fibula, 0.24)),
  ].flat();
}
