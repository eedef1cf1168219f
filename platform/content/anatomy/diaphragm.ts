/** The diaphragm: a thin sheet over the organs of the belly, with its tendon, its openings and its crura. */
import { blades, type Distance, egg, melt, rods } from "../shapes/field.ts";
import { joined, type Mesh } from "../shapes/mesh.ts";
import { peeled } from "../shapes/peel.ts";
import { surface } from "../shapes/surface.ts";
import { clamp, curveAt } from "../shapes/vectors.ts";
import { part, type Part } from "./parts.ts";
import { bellyRoom } from "./thorax.ts";

/** Height of its rim on the ribs' inner faces, every 15 degrees from the front to the back. */
const RIM = [128.2, 127.8, 126.6, 124.6, 122.4, 120.2, 118.6, 118.4, 119, 119.8, 121, 124.4, 126].map((y) => [y]);
const rim: Distance = (x, y, z) => curveAt(RIM, Math.atan2(Math.abs(x), z - 1.5) / Math.PI)[0] - y;

/** Where the inferior vena cava and the oesophagus pass. */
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

/** Two straps from the hindmost fibres down the front of the spine, on both sides of the aorta. */
const crura = (): Mesh =>
  surface(
    melt(
      0,
      blades(
        [
          [-0.5, 128.6, -0.3, 0.7, 0.12],
          [-0.8, 126.6, -0.3, 1, 0.28],
          [-1.2, 123.4, -1.2, 1, 0.36],
          [-1.2, 119.6, -1.5, 0.85, 0.32],
          [-1, 113.6, -1.1, 0.6, 0.22],
        ],
        [1, 0, -0.4],
      ),
      blades(
        [
          [1.9, 128.2, -0.9, 0.6, 0.12],
          [1.9, 126.4, -0.7, 1, 0.28],
          [2.3, 123.4, -1.9, 0.95, 0.36],
          [2, 119.8, -2, 0.8, 0.32],
          [1.7, 116.8, -1.7, 0.6, 0.22],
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
