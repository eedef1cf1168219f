/** The bones that hang below the skull: the mandible and the hyoid. Both are described in full, not by halves. */
import { ball, blades, bothSides, carve, egg, melt, placed, rods } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { HEAD } from "./skull-form.ts";
import { ARCH } from "./teeth.ts";

/**
 * The coordinates are in the head's own frame, with y running below zero, until the last line
 * places the result by HEAD. Any new piece must be added before that step and in the same frame.
 */
export function mandible(): Shape {
  const half = melt(
    0.7,
    blades(
      [
        [0, -7.15, 7.9, 1.2, 0.5],
        [1.6, -7.15, 7.5, 1.2, 0.5],
        [2.75, -7.0, 6.0, 1.15, 0.5],
        [3.75, -6.7, 4.1, 1.15, 0.5],
        [4.6, -6.1, 2.3, 1.2, 0.45],
      ],
      [0, 1, 0],
    ),
    blades(
      [
        [4.55, -5.9, 2.3, 1.3, 0.42],
        [4.85, -4.2, 1.95, 1.45, 0.36],
        [5.05, -2.4, 1.75, 1.35, 0.3],
      ],
      [0, 0, 1],
    ),
    egg([4.7, -6.2, 1.9], [0.42, 1.1, 1.2]),
    // The ridge that holds the teeth.
    rods(ARCH.slice(0, -1).map(([x, z], i) => [x * 0.97, -6.55, z - 0.3, 0.5 + i * 0.03])),
    rods([
      [5.05, -2.6, 0.8, 0.45],
      [5.2, -1.0, 0.95, 0.42],
    ]),
    egg([5.2, -0.6, 1.0], [0.95, 0.42, 0.48]),
    rods([
      [4.95, -2.5, 2.7, 0.42],
      [4.9, -0.9, 3.1, 0.2],
    ]),
    egg([0.4, -8.0, 7.95], [1.3, 0.65, 0.62]),
  );
  // The order matters: mirroring comes first so that both halves meet at x = 0, then the mirrored
  // ball cuts one small hole at x = 2.35 and another at -2.35, and only then is the whole moved.
  return placed(carve(bothSides(half), 0.15, bothSides(ball([2.35, -7.3, 7.45], 0.3))), HEAD);
}

/**
 * Unlike the mandible, this is written straight in body coordinates, so a change to HEAD leaves it
 * where it is.
 */
export function hyoid(): Shape {
  return bothSides(
    melt(
      0.2,
      egg([0, 159.2, 5.3], [1.2, 0.5, 0.45]),
      rods([
        [1.0, 159.2, 5.2, 0.32],
        [2.2, 159.5, 3.8, 0.2],
        [2.6, 159.7, 2.6, 0.22],
      ]),
    ),
  );
}
