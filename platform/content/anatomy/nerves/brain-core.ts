/** What lies between and below the hemispheres, in the skull's frame. The slit of the third ventricle stays free. */
import { blades, block, bothSides, carve, egg, grown, melt, rods, within } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import { smoothstep } from "../../shapes/vectors.ts";
import { cranialCavity } from "../bones/skull-form.ts";

/** Behind the petrous bones the hemispheres end on the tent over the cerebellum, which rises to the middle. */
const tent = (x: number, z: number): number =>
  1.9 - 0.4 * smoothstep(-5, -0.5, z) + 1.5 * Math.exp(-((x / 2.4) ** 2)) * smoothstep(-7.5, -2, z);
export const overTent: Distance = (x, y, z) => Math.min(tent(x, z) - y, 0.4 - (Math.abs(x) - 3.4) * 0.5 - z);
const underTent: Distance = (x, y, z) => y - tent(x, z) + 0.3;

/** A C that is open below: y, z and half the thickness. */
const CALLOSUM = [
  [4.0, 2.7, 0.14],
  [3.95, 3.5, 0.28],
  [4.7, 4.15, 0.55],
  [5.55, 3.4, 0.44],
  [5.9, 1.8, 0.36],
  [5.9, 0.2, 0.34],
  [5.6, -1.2, 0.4],
  [5.0, -2.1, 0.66],
];
export const corpusCallosum = (): Shape =>
  blades(
    CALLOSUM.map(([y, z, half]) => [0, y, z, 1.3, half]),
    [1, 0, 0],
  );

/** An arch below the corpus callosum. */
export const fornix = (): Shape =>
  bothSides(
    rods([
      [0.3, 4.75, -1.5, 0.2],
      [0.16, 5.0, -0.2, 0.2],
      [0.14, 4.9, 1.2, 0.2],
      [0.14, 4.2, 2.1, 0.2],
      [0.2, 3.2, 2.25, 0.15],
    ]),
  );

/** The thin wall that hangs between the two. */
export function septum(): Shape {
  const overArch: Distance = (_x, y, z) => Math.max(4.85 - Math.max(0, z - 1.1) * 0.9 - y, 0.2 - z);
  const wall = within(block([0, 4.9, 1.9], [0.12, 1, 2], 0.02), overArch, 0.05);
  return carve(wall, 0.02, corpusCallosum(), fornix());
}

export const thalamus = (): Shape => egg([1.12, 3.65, 0.5], [0.95, 0.95, 1.75], [0, -10, 0]);
export const hypothalamus = (): Shape =>
  melt(0.4, egg([0.55, 2.5, 1.9], [0.42, 0.75, 0.8]), egg([0.3, 1.95, 1.5], [0.24, 0.24, 0.26]));

export const midbrain = (): Shape =>
  melt(
    0.35,
    egg([0, 2.2, -0.1], [1.05, 1.0, 0.8]),
    bothSides(
      rods([
        [0.95, 2.9, 0.75, 0.5],
        [0.6, 1.5, 0.6, 0.5],
      ]),
    ),
    // The four hills of its roof
    bothSides(melt(0.1, egg([0.42, 2.65, -0.95], [0.4, 0.33, 0.34]), egg([0.42, 2.05, -1.0], [0.38, 0.3, 0.32]))),
  );
export const pons = (): Shape =>
  melt(
    0.4,
    egg([0, 0.25, -0.05], [1.6, 1.35, 1.05]),
    bothSides(
      rods([
        [1.2, 0.3, -0.3, 0.7],
        [2.2, -0.1, -1.8, 0.6],
      ]),
    ),
  );
export const medulla = (): Shape =>
  melt(
    0.2,
    rods([
      [0, -0.9, -0.75, 0.72],
      [0, -2.2, -1.25, 0.7],
      [0, -3.5, -1.75, 0.58],
    ]),
    bothSides(egg([0.28, -1.6, -0.45], [0.22, 0.75, 0.24], [14, 0, 0])),
    bothSides(egg([0.66, -1.4, -0.7], [0.2, 0.6, 0.26], [14, 0, 0])),
  );

/** A hollow like a tent between the pons and the cerebellum. */
const fourthVentricle = (): Shape =>
  melt(
    0.2,
    egg([0, -0.2, -1.5], [0.75, 1.5, 0.45]),
    rods([
      [0, -0.2, -1.5, 0.5],
      [0, 0, -2.3, 0.12],
    ]),
  );

/** Fills the back of the skull below the tent; its leaves lie across. */
export function cerebellum(): Shape {
  const body = melt(
    0.9,
    bothSides(egg([2.7, -0.05, -4.3], [3.2, 2.2, 3.4], [0, 12, 0])),
    egg([0, 0.3, -3.9], [1.5, 2.5, 2.6]),
  );
  const fitted = within(within(body, underTent, 0.3), grown(cranialCavity(), -0.3).at, 0.3);
  const free = carve(fitted, 0.2, fourthVentricle(), grown(pons(), 0.02), grown(midbrain(), 0.05));
  const leaves: Distance = (x, y, z) => Math.abs(Math.sin((y + 0.06 * x * x - 0.35 * (z + 4)) * 7));
  return { ...free, at: (x, y, z) => free.at(x, y, z) + 0.09 * (1 - leaves(x, y, z)) };
}

/** The white tree that a cut through the cerebellum shows. */
export function whiteTree(): Shape {
  const root = [0, -0.1, -2.5];
  const branches = [
    [1.9, -2.9],
    [1.9, -4.4],
    [1.0, -5.9],
    [-0.2, -5.9],
    [-1.2, -5.2],
    [-1.6, -4.0],
    [-1.3, -2.9],
  ].flatMap(([y, z]) => {
    const fork = [0, root[1] + (y - root[1]) * 0.55, root[2] + (z - root[2]) * 0.55, 0.13];
    const twig = (turn: number): number[] => [0, y + (z + 3.6) * 0.14 * turn, z - (y - 0.2) * 0.16 * turn, 0.05];
    return [rods([[...root, 0.24], fork]), ...[-1, 1].map((turn) => rods([fork, twig(turn)]))];
  });
  return melt(0.1, ...branches);
}

export const pituitary = (): Shape =>
  melt(
    0.15,
    egg([0, 1.25, 3.0], [0.66, 0.4, 0.46]),
    rods([
      [0, 1.4, 2.95, 0.12],
      [0, 2.1, 2.3, 0.14],
    ]),
  );
export const pineal = (): Shape => egg([0, 3.45, -1.5], [0.26, 0.22, 0.42], [-15, 0, 0]);
