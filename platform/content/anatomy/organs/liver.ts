/** Liver, gallbladder, bile ducts and pancreas. */
import { carve, type Distance, egg, grown, melt, rods, rough, type Shape, within } from "../../shapes/field.ts";
import { joined } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { curveAt, smoothstep } from "../../shapes/vectors.ts";
import { duodenum, stomach } from "./gut.ts";
import { group, type Group, part, type Part, solid } from "../parts.ts";
import { bellyRoom } from "./thorax.ts";
import { rightKidneys } from "./urinary.ts";
import { MESENTERIC_ARTERY, MESENTERIC_VEIN } from "../vessels/vessels.ts";

const gallbladder = (): Shape =>
  rods([
    [-6.6, 120.3, 8.2, 1.1],
    [-6.2, 121, 7, 1.35],
    [-5.3, 122.2, 5.3, 0.9],
    [-4.4, 122.9, 4.4, 0.35],
  ]);

/** Height of the liver's lower edge every 3 cm from the right (x -12) to the left. */
const LOWER_EDGE = [114.6, 118, 120.4, 121, 121.4, 123.6, 128].map((y) => [y]);

/** How far the inner face of the belly's wall lies from the upright axis every 20 degrees from the front to the back. */
const WALL = [10, 9.9, 10.7, 11.5, 11.9, 11.6, 10.9, 10.5, 10.5, 10.5].map((away) => [away]);
/** It bulges a little at the height of the last ribs. */
const wall: Distance = (x, y, z) =>
  Math.hypot(x, z - 1.5) - curveAt(WALL, Math.atan2(Math.abs(x), z - 1.5) / Math.PI)[0] + 0.012 * (y - 122) ** 2;

/** It fills the right dome and reaches over the stomach. Below it is hollowed by its neighbours. */
function liver(): Shape {
  const room = grown(bellyRoom(), -0.34);
  const body: Shape = { ...room, low: [-14, 113, -10], high: [8, 134, 11] };
  // Behind this edge the underside rises, more so on the left, where stomach and pancreas lie.
  const under: Distance = (x, y, z) => {
    const rise =
      Math.max(0, 3 - z) * Math.max(0, x + 10) * 0.05 +
      Math.max(0, 8 - Math.max(z, 2)) * 0.5 * smoothstep(-5, -1, x) +
      Math.max(0, z - 1) ** 2 * 0.04 * (1 - smoothstep(-10, -6, x));
    return (curveAt(LOWER_EDGE, (x + 12) / 18)[0] + rise - y) * 0.7;
  };
  const round = egg([-4.6, 121.8, 0.6], [9.4, 11.4, 10], [0, 0, -4]);
  const left = egg([0, 126.2, 4.6], [7, 6, 5.5]);
  const outline = melt(2, round, left);
  const tip: Distance = (x, _y, z) => Math.min(x + 1.8, 0.6 - z);
  return carve(
    within(
      within(within(body, wall, 1.5), (x, y, z) => outline.at(x, y, z), 1.5),
      (x, y, z) => Math.max(under(x, y, z), tip(x, y, z)),
      1.4,
    ),
    0.7,
    grown(stomach(), 0.15),
    grown(gallbladder(), 0.05),
    grown(duodenum(), 0.2),
    grown(rightKidneys(), 0.15),
    // The bend of the colon, the inferior vena cava and the gate for vessels and ducts.
    egg([-9.2, 113.8, 4.4], [2.6, 2.8, 3]),
    rods([
      [-2.3, 130, 0.4, 1.2],
      [-2.7, 126, -0.8, 1.3],
      [-3, 119, -1, 1.3],
    ]),
    rods([
      [-3.1, 123.4, 2.5, 1.3],
      [-2.8, 120.6, 1.6, 1.2],
    ]),
    rods([
      [-5.4, 124.4, 2.2, 0.8],
      [-3, 123.2, 2.6, 1.2],
      [-1.4, 124.4, 6, 0.4],
      [-1.7, 121.4, 9, 0.2],
    ]),
  );
}

const FALCIFORM: Distance = (x, _y, z) => x + 0.6 + z * 0.12;
const lobe = (sign: 1 | -1): Shape =>
  within(rough(liver(), 0.04, 1.5), (x, y, z) => FALCIFORM(x, y, z) * sign - 0.03, 0.4);

const pancreas = (): Shape =>
  rough(
    rough(
      carve(
        melt(
          0.8,
          rods([
            [-0.8, 117.4, 2.2, 1.1],
            [-1.7, 119.2, 2.7, 1.9],
            [-1, 121, 3.4, 1.4],
            [0.4, 121.6, 3.6, 1],
            [2.4, 121.8, 2.1, 1.1],
            [5, 122.5, -0.7, 1],
            [7.6, 123.3, -2.6, 0.65],
          ]),
        ),
        0.3,
        grown(duodenum(), 0.03),
        grown(rods(MESENTERIC_ARTERY), 0.06),
        grown(rods(MESENTERIC_VEIN), 0.06),
        rods([
          [-0.8, 120, 1.3, 0.55],
          [-2.6, 122.4, 2, 0.62],
        ]),
        // The notch that they come out of, open to the left.
        rods([
          [0.4, 120.1, 1.4, 0.9],
          [0.9, 118.4, 3.2, 0.8],
          [0.9, 117, 4.4, 0.8],
        ]),
      ),
      0.14,
      0.55,
    ),
    0.06,
    0.25,
  );

export const liverAndPancreas = (): (Part | Group)[] => [
  group(
    "liver",
    "Liver",
    "Hepar",
    part(
      "right-lobe-of-liver",
      "Right lobe of the liver",
      "Lobus hepatis dexter",
      "liver",
      solid(() => lobe(1), 0.38),
    ),
    part(
      "left-lobe-of-liver",
      "Left lobe of the liver",
      "Lobus hepatis sinister",
      "liver",
      solid(() => lobe(-1), 0.34),
    ),
  ),
  part("gallbladder", "Gallbladder", "Vesica biliaris", "gallbladder", solid(gallbladder, 0.22)),
  part("hepatic-ducts", "Hepatic ducts", "Ductus hepatici", "gallbladder", () =>
    joined([
      tube([
        [-5, 124.9, 2.6, 0.2],
        [-4, 124.4, 3, 0.22],
        [-3.5, 123.6, 3.1, 0.26],
        [-3.4, 122.4, 2.8, 0.26],
      ]),
      tube([
        [-1.6, 125, 3.6, 0.2],
        [-2.7, 124.5, 3.5, 0.22],
        [-3.5, 123.6, 3.1, 0.24],
      ]),
    ]),
  ),
  part("cystic-duct", "Cystic duct", "Ductus cysticus", "gallbladder", () =>
    tube(
      [
        [-4.5, 122.8, 4.5, 0.24],
        [-4.2, 123.2, 3.9, 0.17],
        [-3.8, 122.8, 3.3, 0.17],
        [-3.4, 122.2, 2.7, 0.17],
      ],
      { step: 0.2 },
    ),
  ),
  part("bile-duct", "Bile duct", "Ductus choledochus", "gallbladder", () =>
    tube([
      [-3.4, 122.5, 2.8, 0.28],
      [-3.1, 120.9, 2, 0.28],
      [-2.8, 119.2, 1.2, 0.27],
      [-3.3, 117.9, 1.7, 0.24],
    ]),
  ),
  part("pancreas", "Pancreas", "Pancreas", "pancreas", solid(pancreas, 0.2)),
];
