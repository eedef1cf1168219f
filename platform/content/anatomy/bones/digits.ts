/** The small long bones of fingers and toes. */
import { carve, egg, melt, placed, stack, within } from "../../shapes/field.ts";
import type { Shape } from "../../shapes/field.ts";
import { cross, length, sideways, subtract, unit } from "../../shapes/vectors.ts";
import type { Point } from "../../shapes/vectors.ts";

/** Sets a bone that was made upright from the origin, its palm's side to the front, between two joints. */
function between(from: Point, to: Point, palm: Point, make: (reach: number) => Shape): Shape {
  const way = subtract(to, from);
  const along = unit(way);
  const front = sideways(palm, along);
  const side = cross(along, front);
  const degrees = (angle: number): number => (angle * 180) / Math.PI;
  return placed(make(length(way)), from, [
    degrees(Math.atan2(along[2], front[2])),
    degrees(Math.asin(-side[2])),
    degrees(Math.atan2(side[1], side[0])),
  ]);
}

/** Two condyles side by side with a groove between them; their far sides lie at this height. */
const condyles = (end: number, radius: number, apart: number): Shape =>
  melt(radius * 0.7, ...[-apart, apart].map((x) => egg([x, end - radius, 0], [radius * 0.85, radius, radius])));

/**
 * A phalanx from joint to joint, flat on the palm's (or the sole's) side and round on its back. `wide` is half the
 * width of its base; `place` says whether it begins at the knuckle, follows another one, or ends the finger.
 */
export function phalanx(from: Point, to: Point, palm: Point, wide: number, place: "first" | "middle" | "last"): Shape {
  return between(from, to, palm, (reach) => {
    const levels = [
      [-0.26 * wide, 0.72, 0.5],
      [-0.05 * wide, 0.97, 0.72],
      [0.28 * wide, 1, 0.75],
      ...(place === "last"
        ? [
            [0.3 * reach, 0.74, 0.54],
            [0.58 * reach, 0.5, 0.36],
            [0.9 * reach, 0.52, 0.24],
          ]
        : [
            [0.25 * reach, 0.76, 0.6],
            [0.5 * reach, 0.61, 0.52],
            [0.72 * reach, 0.6, 0.46],
            [reach - 0.45 * wide, 0.7, 0.42],
          ]),
    ].map(([y, x, z]) => [y, 0, 0, x * wide, z * wide]);
    const shaft = within(
      stack(levels),
      (_x, y, z) => z - wide * (0.24 + 0.55 * Math.abs((2 * y) / reach - 1) ** 3),
      0.2 * wide,
    );
    const end =
      place === "last"
        ? egg([0, 0.85 * reach, 0], [0.78 * wide, 0.16 * reach, 0.3 * wide])
        : condyles(reach, 0.5 * wide, 0.36 * wide);
    // The hollow lies on the head of the bone before.
    const hollow =
      place === "first"
        ? egg([0, 0.05 - 1.15 * wide, 0], [1.3 * wide, 1.15 * wide, 1.15 * wide])
        : condyles(0.05, 0.7 * wide, 0.5 * wide);
    return carve(melt(0.3 * wide, shaft, end), 0.22 * wide, hollow);
  });
}

/** A metacarpal: a block that its neighbours touch, a slender shaft and a round head; `base` and `head` are half their widths. */
export function metacarpal(from: Point, to: Point, palm: Point, base: number, head: number): Shape {
  return between(from, to, palm, (reach) => {
    const levels = [
      [0.01, 0, base * 0.64, head * 0.62],
      [0.025 * reach, 0, base * 0.9, head * 0.88],
      [0.065 * reach, 0, base, head],
      [0.12 * reach, 0, base * 0.98, head * 0.98],
      [0.24 * reach, -0.04, head * 0.68, head * 0.76],
      [0.48 * reach, -0.1, head * 0.58, head * 0.64],
      [0.75 * reach, -0.06, head * 0.68, head * 0.66],
      [reach - head, 0, head * 0.8, head * 0.7],
    ];
    return melt(
      0.6 * head,
      stack(
        levels.map(([y, z, wide, deep]) => [y, 0, z, wide, deep]),
        2.6,
      ),
      egg([0, reach - head, 0.06], [head * 0.9, head, head]),
    );
  });
}
