/** The skull as one shape, before the sutures part it into bones. */
import { blades, block, bothSides, carve, egg, grown, melt, rods, within } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import { smoothstep } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";

/** Middle between the ear openings; the skull is described around it. */
export const HEAD: Point = [0, 168.6, 0.8];
/** The jaw turns about a line below its joints, so that its heads glide forward as it opens. */
export const JAW_AXIS: Point = [0, 165.3, 0.6];

/** The vault from inside. It also shapes the head as seen from outside. */
export function braincase(): Shape {
  return melt(
    2.5,
    egg([0, 4.3, -0.4], [6.7, 6.9, 8.5]),
    egg([0, 4.9, -2.8], [6.8, 6.0, 5.8]),
    egg([0, 4.4, 3.4], [5.2, 5.6, 5.3]),
    egg([0, 0.2, -4.4], [5.0, 3.3, 4.2]),
  );
}

/** The hollow behind the cheek and the eye that the temporalis fills. */
const temple = egg([8.6, 0.6, 3.6], [3.3, 3.9, 3.6]);

/** Its inner wall runs straight to the front, its outer one slants. */
export const orbit = melt(
  0.6,
  egg([3.25, 1.8, 6.9], [1.95, 1.72, 3.7], [0, 18, 0]),
  egg([2.55, 1.75, 8.6], [1.15, 1.35, 1.6]),
);

/** Height of the skull's lowest part: level over the atlas, then rising to the back of the head. */
const underside = (z: number): number => -2.95 + 0.05 * Math.min(0, z + 3) ** 2;

/**
 * Height of the floor under the brain. From the back: the steep rear of the petrous bones and the clivus between them,
 * the hollows of the temporal lobes with the saddle of the pituitary in the middle, and the roofs of the orbits.
 */
function floorAt(x: number, z: number): number {
  const a = Math.abs(x);
  const aside = a - 1.1;
  const past = z - 2.1 + 0.3 * (aside + Math.sqrt(aside * aside + 0.3));
  const crest = 1.2 + 0.5 * smoothstep(1.3, 0.5, a);
  const rear = past - Math.sqrt(past * past + 0.05);
  if (past < 0) return Math.max(crest + rear, underside(z) + 0.5);
  const hollow = 0.35 + (crest - 0.35) * smoothstep(2.2, 0, past);
  const saddle = 0.8 + 0.95 * Math.min(1, ((z - 3) / 0.75) ** 2);
  const middle = hollow + (saddle - hollow) * smoothstep(1.6, 0.9, a);
  const front = 3.4 + 0.5 * smoothstep(0.3, 1.8, a);
  const edge = 3.7 + 0.36 * Math.max(0, aside);
  return middle + rear + (front - middle) * smoothstep(edge - 0.3, edge + 0.8, z);
}

const aboveFloor: Distance = (x, y, z) => {
  if (y > 5) return 4 - y;
  const floor = floorAt(x, z);
  const e = 0.05;
  return (floor - y) / Math.hypot(1, (floorAt(x + e, z) - floor) / e, (floorAt(x, z + e) - floor) / e);
};

/** The room of the brain. */
export const cranialCavity = (): Shape =>
  carve(within(braincase(), aboveFloor, 0.3), 0.4, bothSides(grown(orbit, 0.4)), bothSides(grown(temple, 0.5)));

/** Cheeks, brows and the upper jaw. */
const face = (): Shape =>
  bothSides(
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
        [3.05, -3.6, 3.9, 0.66],
      ]),
      // The hard palate
      block([0, -3.15, 6], [2.9, 0.36, 2.3], 0.25),
      rods([
        [4.0, -1.1, 6.6, 0.85],
        [5.2, -0.75, 5.4, 0.75],
        [6.2, -0.45, 3.7, 0.42],
        [6.55, -0.1, 1.8, 0.42],
        [6.2, 0.3, 0.2, 0.5],
      ]),
    ),
  );

/** The nasal bones, and the sides of the pear-shaped opening below them. */
const noseBridge = (): Shape =>
  melt(
    0.35,
    blades(
      [
        [0, 3.7, 8.5, 0.8, 0.5],
        [0, 2.5, 9.15, 0.72, 0.4],
        [0, 1.2, 10.1, 0.66, 0.2],
      ],
      [1, 0, 0],
    ),
    bothSides(
      rods([
        [0.7, 3.2, 8.4, 0.45],
        [0.85, 1.75, 9.35, 0.4],
        [1.2, 0.7, 9.1, 0.38],
        [1.45, -0.4, 8.6, 0.36],
        [1.6, -1.8, 8.1, 0.4],
        [1.2, -2.9, 8.2, 0.35],
      ]),
    ),
  );

/** The underside: mastoid and styloid processes, condyles, and the plates of the sphenoid behind the jaw. */
const base = (): Shape =>
  bothSides(
    melt(
      0.7,
      egg([0, -1.0, 2.0], [2.6, 1.2, 2.6]),
      egg([5.15, -1.7, -1.1], [1.1, 2.0, 1.25]),
      egg([1.6, -2.7, -0.35], [0.62, 0.62, 1.05], [0, 25, 0]),
      rods([
        [4.0, -1.8, 0.7, 0.34],
        [3.7, -4.3, 1.5, 0.17],
      ]),
      // The ridge across the back of the head, for the muscles of the neck.
      rods([
        [0, 0.15, -9.36, 0.3],
        [1.4, 0.34, -9.26, 0.19],
        [3.0, 0.1, -8.64, 0.17],
        [4.65, -0.32, -7.28, 0.15],
        [5.75, -0.7, -4.95, 0.1],
      ]),
    ),
  );

/** Two plates on each side, with the medial pterygoid muscle between them. */
const pterygoids = (): Shape =>
  bothSides(
    melt(
      0.15,
      ...[1.45, 2.15].map((x) =>
        blades(
          [
            [x * 0.9, -0.9, 3.0, 0.75, 0.16],
            [x, -3.5, 2.9, 0.6, 0.14],
          ],
          [0, 0, 1],
        ),
      ),
      rods([
        [1.7, -1.0, 3.6, 0.35],
        [1.9, -3.3, 3.55, 0.3],
      ]),
    ),
  );

/** The braincase from outside, hollowed at the temples and below them, and flat where the atlas carries it. */
export const vault = (): Shape =>
  within(
    carve(grown(braincase(), 0.6), 0.9, bothSides(temple), bothSides(egg([4.4, -2.5, 3.0], [2.3, 2.0, 2.3]))),
    (_x, y, z) => underside(z) - y,
    0.8,
  );

/** Without its hollows, for what lies on the bones. */
export const outerSkull = (): Shape => melt(0.8, vault(), face(), noseBridge(), base());

export function cranium(): Shape {
  const outside = melt(0.15, outerSkull(), pterygoids());
  const airway = melt(
    0.5,
    egg([0, -1.5, 8.6], [1.3, 1.35, 3.2]),
    egg([0, -0.4, 9.0], [0.8, 1.3, 2.8]),
    bothSides(egg([0.72, -1.8, 5.4], [0.64, 1.25, 3.8])),
    egg([0, -2.3, 3.1], [1.3, 1.6, 0.95]),
  );
  return carve(
    outside,
    0.25,
    cranialCavity(),
    bothSides(orbit),
    airway,
    // The hole for the spinal cord, the ear canals, and the sockets of the jaw before them.
    egg([0, -3.4, -1.95], [1.5, 2.6, 1.8]),
    egg([0, -3.6, 0], [0.9, 0.95, 1]),
    bothSides(
      rods([
        [7.4, -0.25, -0.45, 0.52],
        [4.9, -0.15, -0.25, 0.34],
      ]),
    ),
    bothSides(egg([5.2, -0.75, 1.0], [1.1, 0.62, 0.7])),
    bothSides(egg([3.1, -1.05, 8.3], [0.25, 0.2, 0.8])),
    // Below the hard palate.
    egg([0, -5.35, 4.4], [2.3, 1.9, 3.4]),
  );
}
