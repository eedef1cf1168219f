/** The lungs with their lobes, and the bronchi that branch in them. */
import {
  block,
  bothSides,
  carve,
  type Distance,
  egg,
  grown,
  melt,
  rods,
  rough,
  type Shape,
  within,
} from "../../shapes/field.ts";
import { joined, type Mesh } from "../../shapes/mesh.ts";
import { tube } from "../../shapes/sweep.ts";
import { add, curveAt, mix, type Point, scale, sideways, subtract, unit } from "../../shapes/vectors.ts";
import { phrenicNerves, VAGUS_NERVES } from "../nerves/chest-nerves.ts";
import { heartBody } from "./heart-form.ts";
import { group, type Group, part, type Part, solid } from "../parts.ts";
import { chestRoom, domes } from "./thorax.ts";

/** Height of the lungs' lower edge every 30 degrees from the front to the back: two ribs above the diaphragm's rim. */
const EDGE = [131.4, 129, 126.6, 125.2, 125.2, 127, 128.6].map((y) => [y]);
/** The base rises from this sharp edge; `deep` says how far a place lies inside the ribs. */
const aboveEdge = (x: number, y: number, z: number, deep: number): number =>
  (curveAt(EDGE, Math.atan2(Math.abs(x), z - 1.5) / Math.PI)[0] + 1.6 * (1 - Math.exp(-Math.max(0, deep) * 0.6)) - y) *
  0.6;

/** Between the lungs: the spine, the great vessels, the windpipe and what lies behind the sternum. */
const mediastinum = (): Shape =>
  melt(
    0.8,
    grown(heartBody(), 0.35),
    rods([
      [0, 152, -1, 2.3],
      [0, 145, -3.9, 2.5],
      [0, 138, -5.6, 2.3],
      [0, 131, -5.6, 2.2],
      [0, 124, -4.8, 2.5],
    ]),
    rods([
      [1.6, 144.6, 1.7, 1.5],
      [2.8, 143.6, -1.2, 1.5],
      [2.8, 138, -3.8, 1.45],
      [2.2, 131, -3.9, 1.4],
      [0.9, 124, -2, 1.4],
    ]),
    rods([
      [0.1, 154, 0.8, 1.5],
      [0.2, 146.5, 1.6, 2.5],
      [0.4, 141, 1.6, 2.9],
      [0.2, 132, -1.4, 2.4],
      [0.2, 127, -1, 2.4],
    ]),
    block([0, 133, -2], [2.4, 14, 5], 1),
    egg([0, 124.5, -4], [5.8, 7, 7]),
    rods([
      [-3.2, 148.6, 3.4, 0.8],
      [-2.9, 145.4, 3.8, 1.15],
      [-3, 140, 2.9, 1.25],
      [-2.4, 131, 1, 1.4],
      [-2.2, 127, -0.4, 1.4],
    ]),
    egg([0, 142, 6], [2.4, 12, 4]),
    rods([
      [2.2, 138.8, 4.2, 1.6],
      [2.5, 140.8, 1.2, 1.5],
    ]),
    // The vessels that cross the top of the lungs press shallow grooves in it.
    bothSides(
      melt(
        0.4,
        rods([
          [2, 145.2, 1.4, 0.55],
          [2.7, 148, 1.1, 0.55],
          [3.4, 149.4, 1.3, 0.55],
          [5.4, 149.9, 1.6, 0.55],
          [6.4, 149.6, 1.6, 0.55],
        ]),
        rods([
          [1, 146.9, 4.3, 0.8],
          [3.4, 148.4, 3.5, 0.7],
          [6.4, 148.9, 3.2, 0.6],
        ]),
      ),
    ),
    ...[...phrenicNerves(), ...VAGUS_NERVES].map((line, i) =>
      rods(line.map(([x, y, z]) => [i % 2 ? -x : x, y, z, 0.3])),
    ),
    egg([1.8, 130.4, 2.6], [5.6, 3, 5.2]),
  );

/** The apex: a dome within the first rib, steep towards the windpipe and sloping to the front under the vessels. */
const apex: Distance = (x, y, z) => {
  const across = Math.abs(x) - 5;
  const below = Math.max(0, 141.5 - y) * 0.5;
  const wide = (across < 0 ? 3.4 : 7) + below;
  return (Math.hypot(across / wide, Math.max(0, y - 141.5) / 8.1, (z + 0.8) / (10 + below)) - 1) * 3.4;
};

const room = (right: boolean): Shape => {
  const side = right ? -1 : 1;
  const round = egg([4.2 * side, 132, 1.2], [11, 17.9, 10.2]);
  const ribs = grown(chestRoom(), -0.36);
  const half: Shape = { ...ribs, low: [right ? -14 : 0, 119, -11], high: [right ? 0 : 14, 153, 12] };
  const midriff = grown(domes(), 0.06);
  const inside = within(
    within(
      half,
      (x, y, z) => {
        const deep = -half.at(x, y, z);
        // Where the midriff nears the ribs, the lung ends before it gets too thin.
        return Math.max(aboveEdge(x, y, z, deep), 0.3 - x * side, 0.5 - deep - midriff.at(x, y, z));
      },
      0.5,
    ),
    (x, y, z) => Math.max(round.at(x, y, z), apex(x, y, z)),
    1.2,
  );
  const notch = melt(1, egg([1.8, 135.4, 9], [4.4, 3.7, 4], [0, 0, 20]), egg([0.6, 131, 8], [3.2, 4, 5]));
  return carve(carve(inside, 0.4, midriff), 0.7, mediastinum(), ...(right ? [] : [notch]));
};

/** From the back (y 146, z -9.5) down to the front edge of the base. */
const OBLIQUE: Distance = (_x, y, z) =>
  (y - 137 + z * 0.945 + 0.07 * Math.max(0, z - 1) ** 2 + 0.25 * Math.sin(z * 0.8)) * 0.75;
const HORIZONTAL: Distance = (_x, y) => y - 138.5;

function lobe(right: boolean, ...sides: readonly (readonly [Distance, 1 | -1])[]): Shape {
  return rough(
    within(room(right), (x, y, z) => Math.max(...sides.map(([f, sign]) => f(x, y, z) * sign + 0.07)), 0.5),
    0.05,
    1.4,
  );
}

/** Each lung's main bronchus and the trunks of its lobes: points with the radius of the lumen's wall. */
const TRUNKS = {
  right: [
    [
      [-0.4, 141.4, -0.5, 0.78],
      [-1.3, 139.3, -1, 0.74],
      [-2.5, 137.2, -1.9, 0.6],
      [-3.9, 135.4, -2.4, 0.52],
    ],
    [
      [-1.1, 139.8, -0.9, 0.52],
      [-3.2, 140.1, -1.1, 0.48],
    ],
    [
      [-2.8, 136.8, -1.9, 0.42],
      [-4.4, 135.6, -0.4, 0.36],
    ],
  ],
  left: [
    [
      [0, 141.4, -0.5, 0.64],
      [1.6, 139.6, -1.3, 0.6],
      [3.6, 138, -2, 0.58],
      [4.9, 135.8, -2.7, 0.48],
    ],
    [
      [3.3, 138.2, -1.9, 0.5],
      [5, 138.9, -1.2, 0.44],
    ],
  ],
};

/** The bronchi of the segments, each from its lobe's trunk to the middle of its segment. */
const SEGMENTS: Record<keyof typeof TRUNKS, readonly (readonly Point[])[]> = {
  right: [
    [
      [-3.2, 140.1, -1.1],
      [-3.9, 143.6, -1.6],
    ],
    [
      [-3.2, 140.1, -1.1],
      [-6.2, 142.4, -4],
    ],
    [
      [-3.2, 140.1, -1.1],
      [-6.2, 141.1, 2.6],
    ],
    [
      [-4.4, 135.6, -0.4],
      [-8.4, 135.2, 2.4],
    ],
    [
      [-4.4, 135.6, -0.4],
      [-6.9, 133.6, 5],
    ],
    [
      [-3.3, 136.2, -2.2],
      [-5.8, 138, -5.2],
    ],
    [
      [-3.9, 135.4, -2.4],
      [-4.6, 133, -3.6],
    ],
    [
      [-3.9, 135.4, -2.4],
      [-8.2, 133.2, -0.6],
    ],
    [
      [-3.9, 135.4, -2.4],
      [-8.8, 132, -3.4],
    ],
    [
      [-3.9, 135.4, -2.4],
      [-6, 131.6, -5.8],
    ],
  ],
  left: [
    [
      [5, 138.9, -1.9],
      [5.6, 143.6, -4],
    ],
    [
      [5, 138.9, -1.2],
      [7, 141.4, 2.6],
    ],
    [
      [5, 138.9, -1.2],
      [9.4, 137.2, 3.6],
    ],
    [
      [5, 138.9, -1.2],
      [9.9, 134.4, 4.6],
    ],
    [
      [4.2, 137, -2.3],
      [6, 138.2, -5.4],
    ],
    [
      [4.9, 135.8, -2.7],
      [9.6, 133, -0.4],
    ],
    [
      [4.9, 135.8, -2.7],
      [9.2, 132, -3.4],
    ],
    [
      [4.9, 135.8, -2.7],
      [6, 131.8, -6],
    ],
  ],
};

/** Two twigs at the end of a branch, and two at the end of each of these; they stay inside the lung. */
function twigs(lung: Shape, from: Point, way: Point, size: number, turn: number): number[][][] {
  if (size < 1.1) return [];
  const side = sideways([Math.cos(turn), Math.sin(turn * 1.7), Math.sin(turn)], way);
  return [1, -1].flatMap((sign) => {
    const on = unit(add(way, scale(side, 0.62 * sign)));
    let reach = size;
    while (reach > 0.4 && lung.at(...add(from, scale(on, reach))) > -0.5) reach *= 0.8;
    const end = add(from, scale(on, reach));
    const bend = add(add(from, scale(on, reach * 0.5)), scale(side, -0.06 * size * sign));
    return [
      [
        [...from, size * 0.1],
        [...bend, size * 0.085],
        [...end, size * 0.06],
      ],
      ...twigs(lung, end, on, size * 0.72, turn + 1.9),
    ];
  });
}

function bronchialTree(side: keyof typeof TRUNKS): Mesh {
  const lung = room(side === "right");
  const rings = (_angle: number, travelled: number): number =>
    1 + 0.05 * Math.max(-0.4, Math.sin((travelled * 2 * Math.PI) / 0.5));
  const trunks = TRUNKS[side].map((line) => tube(line, { sides: 12, step: 0.15, wave: rings }));
  const branches = SEGMENTS[side].flatMap(([from, to], i) => {
    const way = unit(subtract(to, from));
    const bend = add(mix(from, to, 0.5), [0, 0.12, 0.1]);
    const branch = [
      [...from, 0.32],
      [...bend, 0.27],
      [...to, 0.21],
    ];
    return [branch, ...twigs(lung, to, way, 2.1, i * 1.3)];
  });
  return joined([...trunks, ...branches.map((line) => tube(line, { sides: 6, step: 0.7 }))]);
}

export const bronchi = (): Part[] => [
  part("left-bronchi", "Left bronchi", "Bronchi sinistri", "airway", () => bronchialTree("left")),
  part("right-bronchi", "Right bronchi", "Bronchi dextri", "airway", () => bronchialTree("right")),
];

export const lungs = (): Group[] => [
  group(
    "left-lung",
    "Left lung",
    "Pulmo sinister",
    part(
      "left-upper-lobe",
      "Upper lobe of the left lung",
      "Lobus superior pulmonis sinistri",
      "lung",
      solid(() => lobe(false, [OBLIQUE, -1]), 0.4),
    ),
    part(
      "left-lower-lobe",
      "Lower lobe of the left lung",
      "Lobus inferior pulmonis sinistri",
      "lung",
      solid(() => lobe(false, [OBLIQUE, 1]), 0.4),
    ),
  ),
  group(
    "right-lung",
    "Right lung",
    "Pulmo dexter",
    part(
      "right-upper-lobe",
      "Upper lobe of the right lung",
      "Lobus superior pulmonis dextri",
      "lung",
      solid(() => lobe(true, [OBLIQUE, -1], [HORIZONTAL, -1]), 0.4),
    ),
    part(
      "right-middle-lobe",
      "Middle lobe of the right lung",
      "Lobus medius pulmonis dextri",
      "lung",
      solid(() => lobe(true, [OBLIQUE, -1], [HORIZONTAL, 1]), 0.4),
    ),
    part(
      "right-lower-lobe",
      "Lower lobe of the right lung",
      "Lobus inferior pulmonis dextri",
      "lung",
      solid(() => lobe(true, [OBLIQUE, 1]), 0.4),
    ),
  ),
];
