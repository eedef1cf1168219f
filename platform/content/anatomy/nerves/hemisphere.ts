/** The left hemisphere of the cerebrum: its folds, and the limits of its lobes. All in the skull's frame. */
import { carve, egg, grown, melt, rods, within } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import { noise } from "../../shapes/noise.ts";
import { clamp, smoothstep } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";
import { corpusCallosum, overTent } from "./brain-core.ts";
import { cranialCavity } from "../bones/skull-form.ts";

/** Without folds, flat towards the other half, and hollow where the core of the brain lies. */
function smooth(): Shape {
  const room = within(grown(cranialCavity(), -0.3), overTent, 0.9);
  // The temporal lobe ends in a round pole.
  const pole = egg([4.1, 2.2, 0.9], [2.9, 2.35, 2.9], [0, -8, 0]);
  // So does the frontal lobe, which lies flat on the orbits.
  const underFront = (z: number): number =>
    3.1 + 0.7 * smoothstep(1.5, 4.6, z) + 3 - Math.sqrt(9 - clamp(z - 6.3, 0, 3) ** 2);
  const rounded = within(room, (x, y, z) => Math.min(pole.at(x, y, z), underFront(z) - y, z - 1.3), 0.5);
  const half = within({ ...rounded, low: [0, room.low[1], room.low[2]] }, (x) => 0.1 - x, 0.04);
  const core = melt(
    0.8,
    egg([0, 3.7, 0.7], [2.1, 1.7, 2.9]),
    egg([0, 1.9, 0.2], [1.9, 2.0, 2.2]),
    egg([0, 2.6, 3], [0.9, 1.1, 1.2]),
  );
  return carve(half, 0.1, core, grown(corpusCallosum(), 0.05));
}

/** Where the lobes meet; the named furrows run along the same lines. */
const centralAt = (y: number): number => 0.6 + (7 - y) * 0.32 + 0.12 * Math.sin(y * 2);
const fissureAt = (z: number): number => 4.9 - Math.max(z - 1.2, -4.2) * (z > 1.2 ? 0.5 : 0.25);
/** Towards the midline the temporal lobe is lower. */
const innerLimitAt = (z: number): number => 3.2 - z * (z > 0 ? 0.06 : 0.42) + Math.max(0, -z - 3) * 0.25;
const central: Distance = (_x, y, z) => z - centralAt(y);
const belowFissure: Distance = (x, y, z) => {
  const [inner, outer] = [innerLimitAt(z), fissureAt(z)];
  return y - inner - (outer - inner) * smoothstep(2.2, 4.8, x) + Math.max(0, z - 3.9) * 3;
};
const parietalBack: Distance = (_x, y, z) => z + 5.0 + (y - 5) * 0.35;

export const LOBES = {
  frontal: (x, y, z) => Math.max(-central(x, y, z), -belowFissure(x, y, z)),
  parietal: (x, y, z) => Math.max(central(x, y, z), -belowFissure(x, y, z), -parietalBack(x, y, z)),
  temporal: (x, y, z) => Math.max(belowFissure(x, y, z), -parietalBack(x, y, z)),
  occipital: parietalBack,
} satisfies Record<string, Distance>;

/** Furrows of the outer face as a view from the side draws them: z, then y, of each point. */
const OUTER: readonly (readonly (readonly [number, number])[])[] = [
  // Round the central furrow
  [10.2, 9, 7.6, 6.4, 5.6].map((y) => [centralAt(y), y]),
  [9.6, 8.6, 7.5].map((y) => [centralAt(y) + 1.3, y]),
  [6.7, 5.9, 5.2].map((y) => [centralAt(y) + 1.25, y]),
  [9.6, 8.4, 7.3, 6.4].map((y) => [centralAt(y) - 1.3, y]),
  // Frontal lobe
  [
    [2, 8.4],
    [3.6, 8.3],
    [5.2, 7.5],
    [6.6, 6.2],
  ],
  [
    [2.9, 5.9],
    [4.3, 6.1],
    [5.6, 5.5],
    [6.7, 4.7],
  ],
  [
    [3, 4.1],
    [3.4, 5.1],
  ],
  // Parietal lobe
  [
    [-1.4, 6.3],
    [-2.8, 7.2],
    [-4.4, 7.4],
    [-5.8, 6.8],
  ],
  [
    [-5.4, 10],
    [-6, 8.6],
  ],
  // Temporal lobe
  [
    [3.2, 2.7],
    [1.6, 3.3],
    [-0.6, 3.9],
    [-2.4, 4.4],
    [-3.8, 5.2],
    [-4.1, 6.4],
  ],
  [
    [2.6, 1.4],
    [1, 1.9],
    [-0.8, 2.5],
    [-2.8, 3],
    [-4.6, 3.5],
  ],
  // Occipital lobe
  [
    [-6.2, 5.9],
    [-6.1, 4.6],
    [-6.4, 3.2],
  ],
  [
    [-6.3, 4.6],
    [-7.6, 4.4],
  ],
];
const SYLVIAN = [3.6, 2.4, 1, -0.6, -2, -3].map((z): [number, number] => [z, fissureAt(z)]);

/** The same for the flat inner face. */
const INNER: readonly (readonly (readonly [number, number])[])[] = [
  // Round the corpus callosum, then up to the edge
  [
    [3.4, 3],
    [4.9, 3.4],
    [5.9, 4.7],
    [5.7, 6.3],
    [4.2, 7.4],
    [2, 7.8],
    [0, 7.6],
    [-1.6, 7.8],
    [-2.3, 8.8],
    [-2.5, 11.6],
  ],
  // Frontal lobe: along the edge, with side furrows up to it
  [
    [1.9, 9.1],
    [3.6, 9.2],
    [5.2, 8.3],
    [6.7, 7],
    [7.3, 5.6],
    [7, 4.6],
  ],
  [
    [0.7, 7.7],
    [1.1, 9],
    [0.6, 10.2],
    [0.9, 11.6],
  ],
  [
    [3.4, 9.2],
    [3.9, 10],
    [3.6, 11.4],
  ],
  [
    [5.8, 7.9],
    [6.6, 8.5],
    [8, 9.8],
  ],
  [
    [7.3, 5.9],
    [8.3, 6.1],
    [9.8, 6.9],
  ],
  // Parietal lobe
  [
    [-1.4, 7.2],
    [-2.6, 7.1],
    [-3.5, 6.4],
    [-3.7, 5.6],
  ],
  [
    [-3.1, 6.8],
    [-3.9, 8.1],
    [-3.7, 9.3],
    [-4.3, 11.4],
  ],
  // Occipital lobe
  [
    [-7.4, 10.2],
    [-5.6, 7],
    [-4.6, 5.2],
    [-3.8, 4.2],
  ],
  [
    [-3.8, 4.2],
    [-5.4, 3.7],
    [-6.8, 4.1],
    [-8.2, 3.6],
    [-9.8, 3.9],
  ],
  [
    [-5.7, 5.2],
    [-6.9, 5.5],
    [-7.6, 6.5],
    [-9.4, 7],
  ],
  [
    [-4.9, 2.6],
    [-6.3, 2.5],
    [-7.7, 2.6],
  ],
];

/** How far a place lies from the nearest named furrow. */
function furrowsOn(surface: Shape): Distance {
  const outside = ([z, y]: readonly [number, number]): number[] => {
    let x = 7.4;
    while (x > 0.3 && surface.at(x, y, z) > 0) x -= 0.05;
    return [x, y, z, 0.01];
  };
  const line = (places: readonly (readonly number[])[]) => rods(places);
  const all = melt(
    0,
    rods(SYLVIAN.map((place, i) => [...outside(place).slice(0, 3), 0.12 - i * 0.02])),
    ...OUTER.map((places) => line(places.map(outside))),
    // Their ends run out.
    ...INNER.map((places) => line(places.map(([z, y], i) => [0.1, y, z, i % (places.length - 1) ? 0.01 : -0.2]))),
  );
  return all.at;
}

let made: Shape | undefined;

/** With its folds: the named furrows, and between them winding ones, the zero places of a bent gyroid. */
export function hemisphere(): Shape {
  if (made) return made;
  const plain = smooth();
  const furrow = furrowsOn(plain);
  const bent = (x: number, y: number, z: number, layer: number): number =>
    noise(x * 0.45 + layer, y * 0.45, z * 0.45 + layer * 7);
  const at: Distance = (x, y, z) => {
    const d = plain.at(x, y, z);
    if (d > 0.8 || d < -1) return d;
    const flat = smoothstep(0.55, 0.25, x);
    const wave = 0.32 * (1 - flat * 0.2);
    const p: Point = [x, y + wave * bent(x, y, z, 1), z + wave * bent(x, y, z, 2)];
    const gap = furrow(...p);
    const width = 0.17 - 0.04 * flat;
    const named = (0.55 - 0.05 * flat) * Math.exp(-((gap / width) ** 2));
    const [u, v, w] = [p[0] + bent(x, y, z, 3), p[1] + bent(x, y, z, 4), p[2] + bent(x, y, z, 5)].map((s) => s * 2);
    const fold = Math.abs(Math.sin(u) * Math.cos(v) + Math.sin(v) * Math.cos(w) + Math.sin(w) * Math.cos(u));
    // Too thin for more folds: the pole of the temporal lobe.
    const calm = y < 3 ? smoothstep(4.2, 2.6, z) : 1;
    const winding = 0.42 * Math.exp(-((fold / 0.45) ** 2)) * smoothstep(0.4, 0.75, gap) * (1 - flat) * calm;
    return d + named + winding - 0.12 * (1 - flat) * clamp(gap / 0.4, 0, 1);
  };
  return (made = { ...grown(plain, 0.12), at });
}
