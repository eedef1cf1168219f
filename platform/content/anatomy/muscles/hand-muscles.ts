/** The small muscles of the hand, in its own frame: those of the two balls, and those between the metacarpals. */
import { grown } from "../../shapes/field.ts";
import { mix } from "../../shapes/vectors.ts";
import { JOINTS, metacarpals, pointInHand } from "../bones/hand.ts";
import { packed } from "./packed-muscles.ts";
import type { Drawn, Head } from "./packed-muscles.ts";
import type { Part } from "../parts.ts";
import { handOutline } from "../skin.ts";

/** Between two neighbouring metacarpals, deeper than wide. */
const between = (f: number): Head => [
  [0.02, 0.08],
  ...[
    [0.08, 0.15, 0.3],
    [0.3, 0.3, 0.55],
    [0.6, 0.38, 0.6],
    [0.85, 0.3, 0.45],
    [1.02, 0.12, 0.2],
  ].map(([t, wide, thick]) => {
    // Goes the share `t` along both bones and takes the point halfway between them, so at 0.3 the
    // muscle is 0.3 wide and 0.55 thick. A `t` of 1.02 runs just past the far joint. Since `f + 1`
    // is read too, `f` must stop one short of the last entry in `JOINTS`.
    const [x, y, z] = mix(mix(JOINTS[f][0], JOINTS[f][1], t), mix(JOINTS[f + 1][0], JOINTS[f + 1][1], t), 0.5);
    return [x, y, z + 0.05, wide, thick];
  }),
];

/**
 * In each head the first row holds measures of the ends, not a place; the rows after it are x, y,
 * z and two sizes. `between` runs while this table is being built, so `JOINTS` must be ready when
 * the module loads.
 */
const HAND: readonly Drawn[] = [
  [
    "thenar-muscles",
    "Thenar muscles",
    "Musculi thenaris",
    // The abductor, and the flexor on its inner side.
    [
      [0.08, 0.12, 15],
      [1.7, -1.9, 1.2, 0.3, 0.15],
      [2.6, -3.5, 1.9, 0.7, 0.45],
      [3.7, -5.4, 2.5, 0.65, 0.42],
      [4.7, -7.1, 2.6, 0.25, 0.15],
    ],
    [
      [0.08, 0.12, -35],
      [0.9, -2.3, 1.4, 0.3, 0.15],
      [1.8, -3.9, 1.8, 0.65, 0.42],
      [2.9, -5.6, 2.1, 0.6, 0.42],
      [4.1, -7.0, 2.1, 0.25, 0.15],
    ],
  ],
  [
    "hypothenar-muscles",
    "Hypothenar muscles",
    "Musculi hypothenaris",
    [
      [0.08, 0.12, -55],
      [-1.45, -1.6, 1.1, 0.25, 0.15],
      [-2.2, -3.3, 0.95, 0.6, 0.4],
      [-2.95, -5.7, 0.7, 0.55, 0.38],
      [-3.3, -8.3, 0.35, 0.2, 0.12],
    ],
    [
      [0.08, 0.12, -10],
      [-0.85, -2.4, 1.3, 0.25, 0.15],
      [-1.75, -3.9, 1.25, 0.5, 0.38],
      [-2.7, -6, 0.95, 0.45, 0.38],
      [-3.2, -8.3, 0.55, 0.2, 0.12],
    ],
  ],
  [
    "interossei-of-hand",
    "Interossei of the hand",
    "Musculi interossei manus",
    [
      [0.04, 0.1, 20],
      [2.2, -3.6, 0.3, 0.25, 0.2],
      [2.6, -5.2, 0.5, 0.75, 0.45],
      [2.85, -7.1, 0.4, 0.65, 0.45],
      [3.05, -9.3, 0.2, 0.2, 0.15],
    ],
    between(1),
    between(2),
    between(3),
  ],
];

/**
 * Only the first three numbers of a point pass through `pointInHand`; the sizes after them and the
 * row of ends stay as written.
 */
const placed = ([ends, ...points]: Head): Head => [
  ends,
  ...points.map(([x, y, z, ...size]) => [...pointInHand([x, y, z]), ...size]),
];

/**
 * All the muscles go to `packed` in one call, so that neighbours can make room for each other.
 * Bones and skin are handed over as functions, and the skin is the hand's outline drawn in by 0.2,
 * which keeps the flesh below the surface.
 */
export const handMuscles = (): Part[] =>
  packed(
    HAND.map(([id, name, latin, ...heads]) => [id, name, latin, ...heads.map(placed)]),
    metacarpals,
    () => grown(handOutline(), -0.2),
  );
