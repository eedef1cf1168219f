import { blades, block, bothSides, carve, egg, melt, placed, rods, type Shape } from "../../shapes/field.ts";
import { curveAt } from "../../shapes/vectors.ts";

/** Middle line of the tooth row as x and z in the skull's frame, from the front to the last molar. */
export const ARCH = [
  [0, 8.55],
  [0.85, 8.5],
  [1.65, 8.15],
  [2.3, 7.4],
  [2.75, 6.4],
  [3.05, 5.3],
  [3.2, 4.2],
  [3.2, 3.2],
];

// A tooth has its neck at the origin, its crown upwards, the row along x and the cheek towards z.

const root = (x: number, z: number, radius: number, length: number): Shape =>
  rods([
    [x * 0.7, 0, z * 0.7, radius],
    [x, -length * 0.55, z - 0.08, radius * 0.75],
    [x * 0.8, -length, z - 0.22, radius * 0.3],
  ]);

const incisor = (half: number): Shape =>
  melt(
    0.1,
    blades(
      [
        [0, 0, 0, half * 0.68, 0.26],
        [0, 0.45, 0.04, half, 0.22],
        [0, 0.88, 0.08, half, 0.1],
      ],
      [1, 0, 0],
    ),
    root(0, 0, half * 0.62, 1.2),
  );

const canine = (half: number): Shape =>
  melt(
    0.1,
    rods([
      [0, 0, 0, half * 0.75],
      [0, 0.42, 0.03, half],
      [0, 0.95, 0.08, 0.11],
    ]),
    root(0, 0, half * 0.72, 1.5),
  );

const premolar = (half: number): Shape =>
  melt(
    0.14,
    egg([0, 0.36, 0], [half, 0.42, 0.44]),
    egg([0, 0.58, 0.2], [half * 0.66, 0.33, 0.2]),
    egg([0, 0.55, -0.2], [half * 0.66, 0.27, 0.2]),
    root(0, 0, half * 0.75, 1.3),
  );

function molar(half: number): Shape {
  const cusps = [-1, 1].flatMap((x) =>
    [-1, 1].map((z) => egg([x * half * 0.46, 0.52, z * 0.23], [half * 0.5, 0.29, 0.25])),
  );
  const crown = carve(
    melt(0.06, block([0, 0.3, 0], [half * 0.96, 0.36, 0.48], 0.32), ...cusps),
    0.1,
    egg([0, 0.8, 0], [0.2, 0.18, 0.14]),
  );
  return melt(0.12, crown, root(-half * 0.5, 0, 0.26, 1.15), root(half * 0.5, 0, 0.26, 1.15));
}

const KINDS = [incisor, incisor, canine, premolar, premolar, molar, molar, molar];
/** Half the width of each crown. */
const UPPER = [0.45, 0.35, 0.39, 0.36, 0.35, 0.53, 0.49, 0.44];
const LOWER = [0.29, 0.31, 0.36, 0.36, 0.37, 0.56, 0.53, 0.5];

/** The point of the arch that lies this far along it, and the arch's direction there in degrees. */
function alongArch(distance: number): { x: number; z: number; degrees: number } {
  let [x, z] = ARCH[0];
  for (let t = 0.002, gone = 0; ; t += 0.002) {
    const [nextX, nextZ] = curveAt(ARCH, t);
    gone += Math.hypot(nextX - x, nextZ - z);
    if (gone >= distance || t >= 1) return { x, z, degrees: (-Math.atan2(nextZ - z, nextX - x) * 180) / Math.PI };
    [x, z] = [nextX, nextZ];
  }
}

/** One jaw's sixteen teeth in the skull's frame. The upper ones bite just outside the lower. */
export function teeth(upper: boolean): Shape {
  const widths = upper ? UPPER : LOWER;
  const row = widths.map((half, i) => {
    const { x, z, degrees } = alongArch(widths.slice(0, i).reduce((sum, w) => sum + 2 * w, half));
    const tooth = upper ? placed(KINDS[i](half), [0, 0, 0], [0, 0, 180]) : KINDS[i](half);
    return placed(tooth, upper ? [x, -4.45, z] : [x * 0.96, -6, z - (i < 3 ? 0.28 : 0.12)], [0, degrees, 0]);
  });
  return bothSides(melt(0, ...row));
}
