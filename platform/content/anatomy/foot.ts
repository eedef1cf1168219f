import { block, drum, egg, melt, placed, placedPoint, rods, rough } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { add, scale, subtract } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import { longBone } from "./hand.ts";
import { group, pair, solid } from "./parts.ts";
import type { Group, Part } from "./parts.ts";

/** The foot is described with the ankle above the origin, toes to the front, little toe to the left. */
const ANKLE: Point = [10.6, 0, -2.6];
const TURN: Point = [0, 9, 0];
export const inFoot = (shape: Shape): Shape => placed(shape, ANKLE, TURN);
export const pointInFoot = (point: Point): Point => placedPoint(point, ANKLE, TURN);

const TOES = ["great", "second", "third", "fourth", "little"] as const;
const LATIN = ["hallucis", "digiti secundi pedis", "digiti tertii pedis", "digiti quarti pedis", "digiti minimi pedis"];

export const TOE_JOINTS: readonly (readonly Point[])[] = [
  [
    [-1.7, 3.3, 7.5],
    [-2.55, 1.7, 13.6],
    [-2.5, 1.35, 16.9],
    [-2.3, 1.1, 19.3],
  ],
  [
    [-0.55, 3.9, 7.3],
    [-0.65, 1.7, 14.3],
    [-0.45, 1.6, 17.0],
    [-0.4, 1.15, 18.4],
    [-0.35, 0.8, 19.5],
  ],
  [
    [0.5, 3.7, 7.0],
    [0.85, 1.5, 13.7],
    [1.15, 1.5, 16.2],
    [1.2, 1.1, 17.5],
    [1.25, 0.75, 18.5],
  ],
  [
    [1.65, 3.1, 6.6],
    [2.25, 1.3, 12.8],
    [2.6, 1.35, 15.1],
    [2.7, 1.0, 16.2],
    [2.75, 0.7, 17.2],
  ],
  [
    [2.6, 2.3, 5.9],
    [3.55, 1.1, 11.5],
    [3.95, 1.2, 13.5],
    [4.05, 0.9, 14.5],
    [4.1, 0.7, 15.4],
  ],
];

/** The roller on the talus that turns between the malleoli. */
const pulley = (): Shape => placed(drum([0, 0, 0], [2.05, 1.5, 2.05], 0.3, 0.04), [-0.1, 5.3, 0.1], [0, 0, 90]);
export const talarPulley = (): Shape => inFoot(pulley());

const talus = (): Shape =>
  melt(
    0.6,
    egg([-0.1, 6.0, 0.2], [1.55, 1.3, 2.1]),
    rods([
      [-0.3, 5.6, 1.2, 1.2],
      [-0.9, 5.0, 3.3, 1.15],
    ]),
    egg([-0.1, 5.2, -1.6], [1.3, 0.8, 1.0]),
  );
const calcaneus = (): Shape =>
  melt(
    0.8,
    rods([
      [0.3, 3.1, -4.1, 1.75],
      [0.4, 3.7, -1.8, 1.4],
      [0.9, 3.6, 0.4, 1.35],
      [1.5, 3.2, 2.9, 1.15],
    ]),
    egg([0.2, 2.0, -4.2], [1.4, 1.1, 1.3]),
    egg([-0.9, 4.2, 0.8], [0.9, 0.45, 1.0]),
  );

const TARSALS: readonly (readonly [string, string, string, () => Shape])[] = [
  ["talus", "Talus", "Talus", talus],
  ["calcaneus", "Calcaneus", "Calcaneus", calcaneus],
  ["navicular", "Navicular", "Os naviculare", () => egg([-1.1, 4.7, 4.75], [1.75, 1.25, 0.65], [0, -12, 12])],
  ["cuboid", "Cuboid", "Os cuboideum", () => block([2.1, 2.9, 4.9], [1.2, 1.1, 1.5], 0.9, [8, 10, -12])],
  [
    "medial-cuneiform",
    "Medial cuneiform",
    "Os cuneiforme mediale",
    () => block([-1.85, 3.9, 6.5], [0.75, 1.2, 1.1], 0.62, [6, 0, -14]),
  ],
  [
    "intermediate-cuneiform",
    "Intermediate cuneiform",
    "Os cuneiforme intermedium",
    () => block([-0.55, 4.45, 6.35], [0.58, 0.88, 0.85], 0.48, [8, 0, 0]),
  ],
  [
    "lateral-cuneiform",
    "Lateral cuneiform",
    "Os cuneiforme laterale",
    () => block([0.6, 4.1, 6.2], [0.58, 0.92, 0.95], 0.48, [8, 0, 10]),
  ],
];

const small = (shape: () => Shape, step: number): ReturnType<typeof solid> =>
  solid(() => inFoot(rough(shape(), 0.025, 0.5)), step);

function toe(t: number): Part[] {
  const joints = TOE_JOINTS[t];
  const parts = pair(
    `metatarsal-${t + 1}`,
    `Metatarsal of the ${TOES[t]} toe`,
    `Os metatarsale ${["primum", "secundum", "tertium", "quartum", "quintum"][t]}`,
    "n",
    "bone",
    small(() => longBone(joints[0], joints[1], t ? 0.72 : 1.0, t ? 0.66 : 1.05), 0.17),
  );
  const titles = t
    ? [
        ["proximal", "Proximal", "proximalis"],
        ["middle", "Middle", "media"],
        ["distal", "Distal", "distalis"],
      ]
    : [
        ["proximal", "Proximal", "proximalis"],
        ["distal", "Distal", "distalis"],
      ];
  titles.forEach(([id, title, latin], i) => {
    const from = joints[i + 1];
    const to = joints[i + 2];
    const size = t ? [0.52, 0.44, 0.36][i] : [0.85, 0.72][i];
    const tip = subtract(to, scale(subtract(to, from), 0.1));
    parts.push(
      ...pair(
        `${TOES[t]}-toe-${id}-phalanx`,
        `${title} phalanx of the ${TOES[t]} toe`,
        `Phalanx ${latin} ${LATIN[t]}`,
        "f",
        "bone",
        small(() => longBone(add(from, scale(subtract(to, from), 0.04)), tip, size, size * 0.84), 0.13),
      ),
    );
  });
  return parts;
}

export function footBones(): Group {
  return group(
    "foot-bones",
    "Foot bones",
    "Ossa pedis",
    group(
      "tarsals",
      "Tarsal bones",
      "Ossa tarsi",
      TARSALS.flatMap(([id, name, latin, shape]) =>
        pair(id, name, latin, /^(Talus|Calc)/.test(latin) ? "m" : "n", "bone", small(shape, 0.19)),
      ),
    ),
    ...TOES.map((name, t) =>
      group(`${name}-toe-bones`, `${name[0].toUpperCase()}${name.slice(1)} toe bones`, `Ossa ${LATIN[t]}`, toe(t)),
    ),
  );
}
