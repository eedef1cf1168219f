/*
 * Models the bones of shoulder, upper arm and forearm as melted and carved solids, each described
 * by places in one coordinate system of the body. x grows away from the midline, y upwards and z
 * to the front, and one arm is written down, at positive x. Neighbouring bones meet because their
 * numbers match, not because one is derived from the other, so moving a joint means editing both
 * sides of it. The exported functions wrap these shapes into lists of parts.
 */
import { ball, blades, block, carve, curvedPlate, drum, egg, melt, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import type { Point } from "../shapes/vectors.ts";
import { pair, solid } from "./parts.ts";
import type { Part } from "./parts.ts";

/**
 * A thin plate with thicker rims, the socket for the humerus and two projections, melted into one
 * body before its surface is roughened.
 */
function scapula(): Shape {
  // This row and the next two run from top to bottom with four places each, and the plate is
  // stretched across them. The rim reuses this row with four thicknesses picked by index, so a
  // further place here needs a further thickness there.
  const border: readonly Point[] = [
    [7.4, 149.6, -7.5],
    [6.9, 145.9, -9.8],
    [7.4, 140.4, -11.0],
    [9.2, 134.4, -10.5],
  ];
  const middle: readonly Point[] = [
    [10.8, 148.4, -7.0],
    [10.6, 145.9, -8.5],
    [10.4, 141.0, -9.6],
    [10.3, 135.2, -9.9],
  ];
  const outer: readonly Point[] = [
    [13.9, 147.7, -5.9],
    [14.9, 146.0, -6.1],
    [13.0, 141.0, -7.7],
    [10.7, 135.6, -9.6],
  ];
  // Used twice, as the outer edge of a second plate and as the rod along it, so the ridge stays
  // attached when a place is moved. It too has one thickness for each place.
  const spine: readonly Point[] = [
    [6.9, 145.9, -9.9],
    [10.6, 147.2, -10.5],
    [14.0, 149.0, -9.6],
    [17.0, 150.1, -7.6],
  ];
  return rough(
    melt(
      0.6,
      curvedPlate([border, middle, outer], 0.2, 4, 8),
      rods(border.map((p, i) => [...p, [0.36, 0.42, 0.42, 0.6][i]])),
      rods([
        [9.4, 134.6, -10.4, 0.55],
        [12.4, 139.8, -8.1, 0.55],
        [15.2, 144.4, -5.7, 0.95],
      ]),
      egg([16.0, 146.2, -4.9], [0.95, 2.0, 1.5], [0, 35, 0]),
      curvedPlate(
        [
          [
            [6.9, 145.9, -9.7],
            [10.6, 146.4, -8.5],
            [13.8, 147.0, -7.0],
            [15.4, 147.4, -6.2],
          ],
          spine,
        ],
        0.2,
        2,
        8,
      ),
      rods([
        ...spine.map((p, i) => [...p, [0.32, 0.42, 0.55, 0.62][i]]),
        [18.3, 150.2, -4.9, 0.6],
        [17.5, 150.2, -3.4, 0.5],
      ]),
      rods([
        [15.0, 147.8, -4.9, 0.8],
        [14.6, 149.0, -3.1, 0.62],
        [15.4, 148.2, -1.6, 0.55],
      ]),
    ),
    0.025,
    0.9,
  );
}

const clavicle = (): Shape =>
  rough(
    rods([
      [2.3, 148.2, 6.4, 1.0],
      [4.0, 148.6, 7.0, 0.78],
      [7.5, 149.2, 6.2, 0.66],
      [11.6, 149.9, 2.5, 0.64],
      [14.7, 150.3, -1.4, 0.68],
      [16.7, 150.3, -3.0, 0.75],
    ]),
    0.025,
    0.8,
  );

/**
 * The ball at the upper end faces the scapula's socket around (16.0, 146.2, -4.9). Towards the
 * elbow the shaft passes into blades that grow wider, from 1.05 to 2.75, while they get thinner,
 * from 1.0 to 0.7.
 */
function humerus(): Shape {
  const bone = melt(
    0.7,
    ball([18.1, 146.4, -3.9], 2.35),
    egg([19.9, 146.4, -3.5], [1.25, 2.0, 1.65]),
    egg([18.9, 146.2, -1.9], [0.8, 1.4, 0.8]),
    rods([
      [19.3, 144, -3.6, 1.8],
      [20.1, 139, -3.6, 1.25],
      [21.4, 132, -3.8, 1.18],
      [22.6, 125.5, -4.1, 1.08],
      [23.2, 122.6, -4.3, 1.0],
    ]),
    blades(
      [
        [22.9, 124, -4.2, 1.05, 1.0],
        [23.7, 120.4, -4.4, 1.9, 0.8],
        [24.1, 118.2, -4.2, 2.75, 0.7],
      ],
      [1, 0.05, 0],
    ),
    rods([
      [22.7, 116.9, -4.0, 0.98],
      [23.7, 117.1, -4.0, 0.74],
      [24.6, 117.1, -3.9, 0.88],
    ]),
    ball([25.8, 117.3, -3.5], 1.02),
  );
  // Two hollows just above the elbow, one behind and one in front. The rear one, at z -5.7, lies
  // where the top of the ulna comes, at z -5.9. They are cut after melting, which would otherwise
  // fill them.
  return rough(
    carve(bone, 0.3, egg([23.9, 118.9, -5.7], [0.9, 1.0, 0.75]), egg([24.2, 119.0, -2.9], [0.9, 0.8, 0.45])),
    0.03,
    1,
  );
}

/**
 * The ball carved out near the top is the notch that holds the humerus's lower end: its centre
 * (23.8, 116.9, -3.9) lies beside the middle of the humerus's cross rod, (23.7, 117.1, -4.0). Move
 * both together.
 */
const ulna = (): Shape =>
  rough(
    carve(
      melt(
        0.5,
        rods([
          [23.7, 118.0, -5.9, 0.95],
          [23.8, 115.2, -5.2, 1.15],
          [24.2, 111.8, -4.4, 0.88],
          [25.6, 104, -3.4, 0.68],
          [27.6, 96.6, -2.1, 0.52],
          [28.6, 93.1, -1.5, 0.82],
        ]),
        egg([23.8, 115.2, -4.1], [1.0, 0.75, 1.0]),
        rods([
          [28.2, 93, -1.8, 0.34],
          [28.3, 91.9, -1.8, 0.22],
        ]),
      ),
      0.2,
      ball([23.8, 116.9, -3.9], 1.1),
    ),
    0.03,
    0.8,
  );

function radius(): Shape {
  const shaft = rods([
    [26.1, 115, -3.7, 0.7],
    [26.2, 113.2, -3.6, 0.62],
    [26.6, 111.2, -3.3, 0.78],
    [28.2, 104, -2.5, 0.72],
    [29.8, 97, -1.6, 0.8],
    [30.4, 94.4, -1.3, 1],
  ]);
  // The disc lies 1.6 below the small ball at the outer side of the humerus's lower end.
  const head = drum([26, 115.7, -3.65], [1.1, 0.5, 1.1], 0.3);
  const tuberosity = egg([25.9, 112.2, -3.1], [0.55, 0.9, 0.55]);
  const end = melt(
    0.6,
    block([30.6, 93.2, -1.2], [1.4, 0.95, 0.95], 0.7, [0, 0, 6]),
    rods([
      [31.4, 93.6, -1.1, 0.6],
      [32, 92.5, -1, 0.3],
    ]),
  );
  // The wrist's socket takes the scaphoid and the lunate.
  const socket = egg([30.7, 91.5, -1.1], [1.7, 1.05, 1.1], [0, 0, 8]);
  // Head and tuberosity join the shaft with a smaller melt than the wide wrist end, hence the
  // nesting. The socket is cut last, so that it goes through the finished end.
  return rough(carve(melt(0.9, melt(0.3, shaft, head, tuberosity), end), 0.2, socket), 0.03, 0.8);
}

/**
 * Bones are handed over as functions, not as finished shapes. Each pair gives a list, and flat
 * makes one list of them.
 */
export function upperArmBones(): Part[] {
  return [
    pair("clavicle", "Clavicle", "Clavicula", "f", "bone", solid(clavicle, 0.22)),
    pair("scapula", "Scapula", "Scapula", "f", "bone", solid(scapula, 0.24)),
    pair("humerus", "Humerus", "Humerus", "m", "bone", solid(humerus, 0.3)),
  ].flat();
}

export function forearmBones(): Part[] {
  return [
    pair("radius", "Radius", "Radius", "m", "bone", solid(radius, 0.22)),
    pair("ulna", "Ulna", "Ulna", "f", "bone", solid(ulna, 0.22)),
  ].flat();
}
