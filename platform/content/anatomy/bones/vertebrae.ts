/** The shapes of the vertebrae and of the discs between them. */
import {
  blades,
  block,
  bothSides,
  carve,
  drum,
  egg,
  melt,
  placed,
  placedPoint,
  rods,
  rough,
  swollen,
} from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { clamp, dot, mix, subtract } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";

/** Height and depth of each vertebral body's middle, from the second neck vertebra down. */
export const LEVELS: readonly (readonly [string, number, number])[] = [
  ["C2", 162.95, 1.0],
  ["C3", 160.9, 1.35],
  ["C4", 159.1, 1.5],
  ["C5", 157.3, 1.45],
  ["C6", 155.5, 1.2],
  ["C7", 153.6, 0.75],
  ["T1", 151.6, 0.05],
  ["T2", 149.5, -0.85],
  ["T3", 147.3, -1.85],
  ["T4", 145.1, -2.85],
  ["T5", 142.8, -3.7],
  ["T6", 140.5, -4.35],
  ["T7", 138.1, -4.85],
  ["T8", 135.7, -5.15],
  ["T9", 133.2, -5.25],
  ["T10", 130.6, -5.15],
  ["T11", 127.9, -4.85],
  ["T12", 125.1, -4.4],
  ["L1", 122.0, -3.85],
  ["L2", 118.6, -3.2],
  ["L3", 115.1, -2.65],
  ["L4", 111.5, -2.4],
  ["L5", 107.8, -2.75],
];

/** Middle of a vertebral body, by its usual short name. */
export function bodyOf(level: string): Point {
  const found = LEVELS.find(([name]) => name === level);
  if (!found) throw new Error(`No vertebra is called ${level}; use C2 to L5`);
  return [0, found[1], found[2]];
}

/** Upper face of the sacrum: its middle, and how far it slopes to the front. */
export const SACRAL_FACE = { middle: [0, 105.5, -3.5] as Point, slope: 36 };

/** Degrees by which a vertebra leans to the front. The last two turn towards the sacrum. */
const lean = (i: number): number => {
  if (i > 20) return i === 21 ? 6 : 17;
  const above = LEVELS[Math.max(i - 1, 0)];
  const below = LEVELS[Math.min(i + 1, LEVELS.length - 1)];
  return (Math.atan2(above[2] - below[2], above[1] - below[1]) * 180) / Math.PI;
};

/** Sizes that change smoothly down the column: C2, C7, T1, T6, T12, L1, L5. */
const grade = (i: number, values: readonly number[]): number => {
  const marks = [0, 5, 6, 11, 17, 18, 22];
  const at = marks.findIndex((mark, k) => i <= marks[k + 1]);
  const share = (i - marks[at]) / (marks[at + 1] - marks[at]);
  return values[at] + (values[at + 1] - values[at]) * share;
};

const bodySize = (i: number): Point => [
  grade(i, [1.05, 1.45, 1.5, 1.5, 2.1, 2.2, 2.6]),
  i === 0 ? 0.93 : grade(i, [0.75, 0.72, 0.82, 0.98, 1.18, 1.32, 1.38]),
  grade(i, [0.85, 0.95, 1.0, 1.4, 1.6, 1.65, 1.8]),
];

/** Length of each spinous process and how steeply it falls, in degrees. In the chest they overlap like tiles. */
const SPINES: readonly (readonly [number, number])[] = [
  [2.0, 25],
  [1.6, 20],
  [1.6, 20],
  [1.8, 18],
  [2.4, 15],
  [3.3, 12],
  [3.4, 16],
  [3.5, 26],
  [3.8, 38],
  [4.2, 48],
  [4.8, 57],
  [5.0, 60],
  [4.9, 60],
  [4.6, 58],
  [4.0, 50],
  [3.3, 40],
  [2.7, 26],
  [2.4, 14],
  [2.5, 6],
  [2.6, 5],
  [2.6, 5],
  [2.4, 5],
  [2.0, 6],
];

/** A place on a spinous process, from its root (0) to its tip (1), in the vertebra's own frame. */
function alongSpine(i: number, [, h, b]: Point, share: number): Point {
  const [size, droop] = SPINES[i];
  const angle = ((droop + lean(i)) * Math.PI) / 180;
  return [0, -h * 0.2 - Math.sin(angle) * size * share, -b - 2.0 - Math.cos(angle) * size * share];
}

function spinousProcess(i: number, size: Point): Shape {
  const loin = i >= 18;
  const at = (share: number): Point => alongSpine(i, size, share);
  const tall = loin ? [1.15, 1.05, 0.95] : i <= 5 ? [0.42, 0.36, 0.36] : [0.68, 0.5, 0.42];
  const blade = blades(
    [
      [...at(0), tall[0], 0.4],
      [...at(0.55), tall[1], 0.26],
      [...at(1), tall[2], 0.3],
    ],
    [0, 1, 0.1],
  );
  if (i > 4) return blade;
  // In the neck the tips are forked.
  const [, y, z] = at(1);
  return melt(0.2, blade, bothSides(egg([0.34, y - 0.05, z - 0.12], [0.27, 0.3, 0.36])));
}

/** The process at each side; in the neck it has a hole for the vertebral artery. */
function transverseProcess(i: number, [a, h, b]: Point): Shape {
  const back = -b - 0.75;
  const reach = grade(i, [2.1, 3.2, 3.7, 3.2, 2.3, 3.6, 4.2]);
  if (i <= 5) {
    // Two bars end in a tubercle each; a gutter between them carries the nerve and closes the hole for the artery.
    const hole = a + (i ? 0.42 : 0.68);
    const tip = Math.max(reach * 0.86, hole + 0.5);
    // The artery enters at the sixth vertebra and passes before the seventh.
    const front = i === 5 ? -0.35 : 0.1;
    return carve(
      melt(
        0.35,
        rods([
          [a * 0.9, 0, -0.1, 0.34],
          [tip, -0.3, front, 0.3],
        ]),
        rods([
          [1.45, 0, back + 0.2, 0.35],
          [tip + 0.1, -0.3, -0.8, 0.34],
        ]),
        rods([
          [tip, -0.42, front, 0.2],
          [tip + 0.1, -0.42, -0.8, 0.2],
        ]),
      ),
      0.1,
      egg([hole, 0, -0.35], [0.27, 2, 0.27]),
    );
  }
  if (i >= 18)
    return blades(
      [
        [1.2, h * 0.3, back - 0.1, 0.42, 0.3],
        [reach * 0.65, h * 0.4, back - 0.4, 0.42, 0.22],
        [reach, h * 0.45, back - 0.6, 0.36, 0.24],
      ],
      [0, 1, 0],
    );
  return rods([
    [1.25, h * 0.3, back - 0.1, 0.44],
    [reach * 0.7, h * 0.4, back - 0.9, 0.38],
    [reach, h * 0.45, back - 1.5, 0.48],
  ]);
}

/** Degrees by which the faces between atlas and axis fall outwards. */
const SHOULDER_SLOPE = 20;

/** Half the width of the spinal canal. */
const canalOf = (i: number): number => (i <= 5 ? 1.15 : 0.95);

/** Where ligaments hold on to a vertebra's arch: beside the joint, in the midline, and at the spinous process's tip. */
export function archPlaces(i: number): Point[] {
  const size = bodySize(i);
  const [, h, b] = size;
  const [, y, z] = LEVELS[i];
  return ([[canalOf(i) + 0.25, h * 0.1, -b - 0.85], [0, -h * 0.3, -b - 2.2], alongSpine(i, size, 1)] as const).map(
    (place) => placedPoint(place, [0, y, z], [lean(i), 0, 0]),
  );
}

export function vertebra(i: number): Shape {
  const size = bodySize(i);
  const [a, h, b] = size;
  const canal = canalOf(i);
  const back = -b - 0.75;
  const chest = i > 5 && i < 17;
  const arch = bothSides(
    melt(
      0.35,
      rods([
        [a * 0.62, h * 0.35, -b * 0.7, 0.42],
        [canal + 0.35, h * 0.3, back, 0.42],
      ]),
      blades(
        [
          [canal + 0.25, h * (chest ? -0.1 : 0.1), back - (chest ? 0.3 : 0.1), h * (chest ? 1.1 : 0.85), 0.26],
          [0.1, -h * 0.3, back - (chest ? 1.6 : 1.45), h * (chest ? 1.1 : 0.8), 0.3],
        ],
        // In the chest the arches overlap, the upper one behind the lower.
        [0, 1, chest ? 0.25 : 0],
      ),
      // The axis carries the atlas on two broad shoulders, the others have upright joints.
      i === 0
        ? melt(
            0.4,
            placed(drum([0, 0, 0], [0.74, 0.25, 0.88], 0.16), [1.58, 1.2, -0.12], [-lean(0), 0, -SHOULDER_SLOPE]),
            egg([1.25, 0.6, -0.1], [0.75, 0.6, 0.7], [0, 0, -SHOULDER_SLOPE]),
          )
        : egg([canal + 0.35, h * 1.05, back - 0.25], [0.48, 0.65, 0.42]),
      egg([canal + 0.2, -h * 1.1, back - 0.45], [0.48, 0.7, 0.42]),
      transverseProcess(i, size),
    ),
  );
  const parts = [drum([0, 0, 0], [a, h, b], 0.24, 0.15), arch, spinousProcess(i, size)];
  if (i === 0)
    parts.push(
      // The dens, close behind the front arch of the atlas.
      rods([
        [0, 0.5, 0.12, 0.6],
        [0, 1.5, 0.42, 0.42],
        [0, 2.25, 0.54, 0.42],
      ]),
    );
  const solidBone = carve(melt(0.25, ...parts), 0.1, egg([0, 0, back - 0.15], [canal * 0.92, 9, 0.78]));
  return placed(rough(solidBone, 0.025, 0.5), [0, LEVELS[i][1], LEVELS[i][2]], [lean(i), 0, 0]);
}

export function atlas(): Shape {
  const ring = bothSides(
    melt(
      0.3,
      blades(
        [
          [0, 0, 1.65, 0.52, 0.3],
          [1.2, 0, 1.2, 0.46, 0.34],
          [1.95, -0.1, 0, 0.45, 0.5],
          [1.75, -0.1, -1.3, 0.34, 0.36],
          [0.95, -0.25, -2.35, 0.42, 0.24],
          [0, -0.3, -2.75, 0.45, 0.28],
        ],
        [0, 1, 0],
      ),
      // The tubercles in front and behind.
      egg([0, -0.1, 1.95], [0.34, 0.4, 0.26]),
      egg([0, -0.3, -3.0], [0.3, 0.34, 0.34]),
      egg([1.75, -0.05, 0.2], [0.85, 1.2, 1.0], [0, 20, 0]),
      rods([
        [2.3, 0, -0.2, 0.5],
        [3.7, -0.15, -0.5, 0.45],
      ]),
    ),
  );
  // Dishes for the skull above, flat faces for the axis below, and a hole for the vertebral artery at each side.
  const hollows = bothSides(
    melt(
      0,
      egg([1.65, 1.1, 0.1], [0.75, 0.75, 1.1], [0, 20, 0]),
      block([1.5, -1.2, 0.2], [1.4, 0.6, 1.3], 0.1, [0, 0, -SHOULDER_SLOPE]),
      egg([2.85, 0, -0.35], [0.27, 2, 0.27]),
    ),
  );
  return placed(rough(carve(ring, 0.15, hollows), 0.025, 0.5), [0, 165.1, 0.4]);
}

/** Middle and upward direction of a vertebra's upper (1) or lower (-1) face. */
function face(i: number, side: 1 | -1): { middle: Point; up: Point } {
  const sacral = i === LEVELS.length;
  const degrees: Point = [sacral ? SACRAL_FACE.slope : lean(i), 0, 0];
  const up = placedPoint([0, 1, 0], [0, 0, 0], degrees);
  if (sacral) return { middle: SACRAL_FACE.middle, up };
  return { middle: placedPoint([0, side * (bodySize(i)[1] - 0.03), 0], [0, LEVELS[i][1], LEVELS[i][2]], degrees), up };
}

/** Fills the space between two neighbouring faces, which makes a wedge of the last one. */
export function disc(i: number): Shape {
  const [above, below] = [face(i, -1), face(i + 1, 1)];
  const [a, , b] = bodySize(i);
  const middle = mix(above.middle, below.middle, 0.5);
  const round = 0.15;
  return {
    at: (x, y, z) => {
      const over = dot(subtract([x, y, z], above.middle), above.up) + round;
      const under = -dot(subtract([x, y, z], below.middle), below.up) + round;
      // The wall follows the line between the two middles.
      const share = clamp((y - below.middle[1]) / (above.middle[1] - below.middle[1]), -1, 2);
      const depth = z - (below.middle[2] + (above.middle[2] - below.middle[2]) * share);
      const k = Math.hypot(x / a, depth / b);
      const slope = Math.hypot(x / a ** 2, depth / b ** 2) / Math.max(k, 1e-6);
      const side = (k - 1) / Math.max(slope, 1e-6) + round;
      const outside = Math.hypot(Math.max(over, 0), Math.max(under, 0), Math.max(side, 0));
      return outside + Math.min(Math.max(over, under, side), 0) - round;
    },
    low: [-a - 0.1, middle[1] - 2, middle[2] - b - 0.6],
    high: [a + 0.1, middle[1] + 1.5, middle[2] + b + 0.6],
  };
}

/** The disc below the fourth lumbar vertebra with its core bulging backward and to the left. */
export const herniatedDisc = (): Shape => swollen(disc(21), [[1.2, 109.65, -4.1, 1.05, 1.05]]);
