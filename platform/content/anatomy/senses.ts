/*
 * Builds eyeball, iris and pupil of the left eye in the head's own frame, moves them to HEAD and
 * lets `pair` mirror them.
 */
import { egg, melt, placed } from "../shapes/field.ts";
import type { Shape } from "../shapes/field.ts";
import { group, pair, solid } from "./parts.ts";
import type { Group } from "./parts.ts";
import { HEAD } from "./skull-form.ts";

export function senses(): Group {
  const eye = (shape: () => Shape, step: number): (() => ReturnType<ReturnType<typeof solid>>) =>
    solid(() => placed(shape(), HEAD), step);
  // Each egg must reach further forward than the one around it to be seen: z is about 8.21 for the
  // eyeball, 8.26 for the iris, 8.29 for the pupil.
  return group(
    "sense-organs",
    "Eyes",
    "Oculi",
    pair(
      "eyeball",
      "Eyeball",
      "Bulbus oculi",
      "m",
      "eyeball",
      eye(() => melt(0.2, egg([3.2, 1.85, 6.9], [1.2, 1.2, 1.2]), egg([3.25, 1.85, 7.55], [0.62, 0.62, 0.66])), 0.14),
    ),
    pair(
      "iris",
      "Iris",
      "Iris",
      "f",
      "iris",
      eye(() => egg([3.25, 1.85, 7.92], [0.6, 0.6, 0.34]), 0.07),
    ),
    pair(
      "pupil",
      "Pupil",
      "Pupilla",
      "f",
      "pupil",
      eye(() => egg([3.25, 1.85, 8.1], [0.25, 0.25, 0.19]), 0.05),
    ),
  );
}
