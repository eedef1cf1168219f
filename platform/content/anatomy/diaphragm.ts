/** The diaphragm: a thin sheet over the organs of the belly, with its tendon, its openings and its crura. */
import { blades, block, type Distance, egg, melt, rods } from "../shapes/field.ts";
import { joined, type Mesh } from "../shapes/mesh.ts";
import { peeled } from "../shapes/peel.ts";
import { surface } from "../shapes/surface.ts";
import { clamp, curveAt } from "../shapes/vectors.ts";
import { part, type Part } from "./parts.ts";
import { bellyRoom } from "./thorax.ts";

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
  // Between the crura and behind them.
  block([0.7, 120, -2.4], [2, 7, 2.6], 0.8),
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
    surface(bellyRoom(), 0.5, 0.05, {
      inside: (x, y, z) => Math.min(Math.abs(LEAVES.at(x, y, z)), OPENINGS.at(x, y, z)) < 0.5,
      rounds: 1,
    }),
    region,
    0.3,
  );

/** Two straps that cross in front of the aorta and run down the spine on both sides of it. */
const crura = (): Mesh =>
  surface(
    melt(
      0.2,
      blades(
        [
          [-0.7, 126.9, -0.9, 0.7, 0.16],
          [0.8, 127.3, -1.15, 0.7, 0.16],
          [2.2, 126.8, -1.1, 0.7, 0.16],
        ],
        [0, 1, 0],
      ),
      blades(
        [
          [-0.5, 127.8, -0.75, 0.9, 0.14],
          [-0.8, 125.6, -1.05, 0.75, 0.25],
          [-0.95, 123, -1.9, 0.65, 0.32],
          [-0.95, 119.6, -1.65, 0.55, 0.3],
          [-0.8, 113.6, -0.6, 0.4, 0.18],
        ],
        [1, 0, -0.4],
      ),
      blades(
        [
          [2.2, 127.6, -0.95, 0.8, 0.14],
          [2.4, 125.4, -1.4, 0.75, 0.25],
          [2.6, 123, -2.5, 0.65, 0.32],
          [2.15, 119.6, -2.05, 0.55, 0.3],
          [1.7, 116.8, -1.4, 0.4, 0.18],
        ],
        [1, 0, 0.4],
      ),
    ),
    0.22,
  );

/** Its fibres run from the rim up to the tendon. */
function fibred(mesh: Mesh): Mesh {
  const uvs = mesh.uvs.slice();
  for (let i = 0; i < uvs.length / 2; i++) {
    const [x, y, z] = mesh.positions.subarray(i * 3, i * 3 + 3);
    uvs.set([(Math.atan2(Math.abs(x), z - 0.5) / Math.PI) * 2.5, clamp(0.36 + (y - 118) * 0.02, 0.3, 0.7)], i * 2);
  }
  return { ...mesh, uvs };
}

export const diaphragm = (): Part[] => [
  part("diaphragm", "Diaphragm", "Diaphragma", "muscle", () => fibred(joined([sheet(muscular), crura()]))),
  part("central-tendon", "Central tendon of the diaphragm", "Centrum tendineum diaphragmatis", "tendon", () =>
    sheet(tendinous),
  ),
];
