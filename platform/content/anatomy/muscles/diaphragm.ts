/** The diaphragm: a thin sheet over the organs of the belly, with its tendon, its openings and its crura. */
import { block, carve, curvedPlate, type Distance, egg, melt, rods } from "../../shapes/field.ts";
import { joined, type Mesh } from "../../shapes/mesh.ts";
import { peeled } from "../../shapes/peel.ts";
import { surface } from "../../shapes/surface.ts";
import { clamp, curveAt, type Point } from "../../shapes/vectors.ts";
import { part, type Part } from "../parts.ts";
import { bellyRoom } from "../organs/thorax.ts";

/** Height of its rim on the ribs' inner faces, every 15 degrees from the front to the back. */
const RIM = [128.2, 127.8, 126.6, 124.6, 122.4, 120.2, 118.6, 118.4, 119, 119.8, 121, 124.4, 126].map((y) => [y]);
const rim: Distance = (x, y, z) => curveAt(RIM, Math.atan2(Math.abs(x), z - 1.5) / Math.PI)[0] - y;

/** Where the inferior vena cava, the oesophagus and the aorta pass. */
const OPENINGS = melt(
  0,
  rods([
    [-2.4, 132, 1.6, 1.4],
    [-2.4, 129.8, 0.7, 1.4],
    [-2.3, 126, -0.4, 1.4],
  ]),
  rods([
    [0.6, 131, -2.4, 1.0],
    [1.2, 128, -1.4, 1.0],
    [2.2, 126, -0.8, 1.0],
  ]),
  // The crura close the muscle before the spine.
  block([0.3, 119.5, -0.4], [3.1, 6.6, 2.1], 0.8),
);

/** The tendon's three leaves, the middle one in front. */
const LEAVES = melt(
  1.4,
  egg([0.6, 129, 2.6], [3.4, 9, 2.3]),
  egg([-3.9, 130, -0.2], [2.9, 9, 1.7], [0, -24, 0]),
  egg([4.2, 130, -0.4], [2.6, 9, 1.5], [0, 24, 0]),
);

const muscular: Distance = (x, y, z) => Math.max(rim(x, y, z), -OPENINGS.at(x, y, z), -LEAVES.at(x, y, z));
const tendinous: Distance = (x, y, z) => Math.max(LEAVES.at(x, y, z), -OPENINGS.at(x, y, z));

const sheet = (region: Distance): Mesh =>
  peeled(
    surface(bellyRoom(), 0.5, 0.05, (x, y, z) =>
      Math.min(Math.abs(LEAVES.at(x, y, z)), OPENINGS.at(x, y, z)) < 0.5 ? 1 : 0,
    ),
    region,
    0.3,
  );

/** A place before a vertebral body: height, depth of its middle, and degrees to the left of the front. */
const onSpine = (y: number, z: number, degrees: number): Point => {
  const turn = (degrees * Math.PI) / 180;
  return [2.36 * Math.sin(turn), y, z + 2.06 * Math.cos(turn)];
};

const LEFT_CRUS: readonly (readonly Point[])[] = [
  [
    [0.7, 127.8, -1.1],
    [1.7, 127.6, -1.2],
    [2.7, 127.4, -1.5],
  ],
  [
    [1.9, 125.7, -0.95],
    [2.5, 126, -1.5],
    [2.9, 126.1, -2.5],
  ],
  [
    [2.1, 123.9, -1.3],
    [2.3, 124.2, -2],
    [2.5, 124.4, -2.9],
  ],
  [35, 57, 78].map((turn) => onSpine(122, -3.85, turn)),
  [24, 46, 68].map((turn) => onSpine(119, -3.25, turn)),
  [26, 36, 46].map((turn) => onSpine(116, -2.8, turn)),
];
const RIGHT_CRUS: readonly (readonly Point[])[] = [
  [
    [1, 127.8, -1.1],
    [-0.3, 127.6, -1.1],
    [-1.3, 127.2, -1.6],
  ],
  [
    [0, 125.7, -0.9],
    [-0.9, 125.8, -1.6],
    [-2, 125.8, -2.3],
  ],
  [
    [-0.5, 123.8, -1.15],
    [-1.2, 124, -1.9],
    [-2, 124, -2.7],
  ],
  [-6, -30, -54].map((turn) => onSpine(122, -3.85, turn)),
  [-6, -29, -52].map((turn) => onSpine(119, -3.25, turn)),
  [-8, -26, -44].map((turn) => onSpine(116, -2.8, turn)),
  [-14, -20, -26].map((turn) => onSpine(113.6, -2.5, turn)),
];

/** Two straps that cross in front of the aorta and lie down on the spine on both sides of it. */
const crura = (): Mesh =>
  surface(
    carve(
      melt(0.3, curvedPlate(LEFT_CRUS, 0.3), curvedPlate(RIGHT_CRUS, 0.3)),
      0.2,
      rods([
        [2.1, 130, -3.15, 1.14],
        [0.9, 124.6, -1.9, 1.09],
        [0.5, 118, -0.45, 0.99],
        [0.3, 110.8, 0.35, 0.89],
      ]),
    ),
    0.2,
  );

/** Fibres run lengthwise; `across` numbers them. */
function fibred(mesh: Mesh, across: Distance): Mesh {
  const uvs = mesh.uvs.slice();
  for (let i = 0; i < uvs.length / 2; i++) {
    const [x, y, z] = mesh.positions.subarray(i * 3, i * 3 + 3);
    uvs.set([across(x, y, z), clamp(0.36 + (y - 118) * 0.02, 0.3, 0.7)], i * 2);
  }
  return { ...mesh, uvs };
}

/** From the rim up to the tendon. */
const fromRim: Distance = (x, _y, z) => (Math.atan2(x, z - 0.5) / Math.PI) * 2.5;

export const diaphragm = (): Part[] => [
  part("diaphragm", "Diaphragm", "Diaphragma", "muscle", () =>
    joined([fibred(sheet(muscular), fromRim), fibred(crura(), (x) => x * 0.25)]),
  ),
  part("central-tendon", "Central tendon of the diaphragm", "Centrum tendineum diaphragmatis", "tendon", () =>
    sheet(tendinous),
  ),
];
