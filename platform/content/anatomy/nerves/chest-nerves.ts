/** The two pairs of nerves that run down from the neck through the chest. Right ones are written as on the left. */
import { onSurface } from "../../shapes/field.ts";
import type { Point } from "../../shapes/vectors.ts";
import { heartBody } from "../organs/heart-form.ts";

type Line = readonly (readonly number[])[];

/** On the heart's outer face, under the pleura. */
const onHeart = (...places: Point[]): number[][] =>
  places.map((place) => [...onSurface(heartBody(), place, 0.2), 0.09]);

/** Round the front scalene muscle's outer edge and down its face, then between the subclavian artery and its vein. */
const PHRENIC_ROOT: Line = [
  [2.3, 158.8, -0.1, 0.11],
  [3.6, 158, 0.1, 0.11],
  [3.85, 156.8, 0.9, 0.11],
  [4.35, 154, 1.6, 0.11],
  [4.5, 152, 2.15, 0.11],
  [4.4, 150, 2.4, 0.11],
  [3.9, 148.4, 2.4, 0.11],
];

/** The left one runs over the arch of the aorta and the left ventricle, the right one beside the venae cavae. */
export const phrenicNerves = (): readonly [left: Line, right: Line] => [
  [
    ...PHRENIC_ROOT,
    [3, 145.8, 2.6, 0.1],
    [4.1, 141.4, 2.8, 0.1],
    ...onHeart([5.6, 138, 3.2], [7.6, 135.6, 2.8], [8.8, 132.8, 3.6], [8, 130.4, 4]),
    [7.4, 129, 3.8, 0.06],
  ],
  [
    ...PHRENIC_ROOT,
    [4, 146, 3.2, 0.1],
    [4.5, 141.6, 2.9, 0.1],
    ...onHeart([-5, 136.6, 2.4], [-5, 133.6, 2.2]).map(([x, ...rest]) => [-x, ...rest]),
    [3.9, 130.4, 1.1, 0.06],
  ],
];

/** Between the carotid artery and the jugular vein. */
const VAGUS_IN_NECK: Line = [
  [2.3, 166.8, 0.3, 0.15],
  [2.75, 165, 1.1, 0.15],
  [3.4, 161.6, 1.2, 0.16],
  [3.6, 155, 1.6, 0.16],
  [3.6, 151, 1.7, 0.16],
];

/** Both reach the oesophagus behind the root of the lung: the left one in front of it, the right one behind. */
export const VAGUS_NERVES: readonly [left: Line, right: Line] = [
  [
    ...VAGUS_IN_NECK,
    [3.3, 147.6, 2.2, 0.16],
    [4.2, 143.6, 0.4, 0.15],
    [3, 139.8, -2.2, 0.15],
    [0.9, 135, -2.2, 0.14],
    [0.8, 130.6, -1.6, 0.13],
    [1.8, 128, -0.2, 0.12],
    [2.3, 126.6, 1.1, 0.1],
    [2.5, 125, 2.8, 0.06],
  ],
  [
    ...VAGUS_IN_NECK,
    [3, 147.6, 2, 0.16],
    [1.6, 143.6, 0.4, 0.15],
    [1.5, 140.4, -2, 0.15],
    [0.1, 135, -3.8, 0.14],
    [0.1, 130.6, -3, 0.13],
    [-0.2, 128.2, -1.5, 0.12],
    [-0.4, 125.6, -0.6, 0.1],
    [-1, 123.8, 0, 0.06],
  ],
];
