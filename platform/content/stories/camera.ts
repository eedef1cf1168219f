import { add, cross, dot, scale, subtract, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";

export interface Camera {
  eye: Point;
  look: Point;
}

/** Vertical, in degrees. */
export const FIELD_OF_VIEW = 40;
/** Half the height of the view at a distance of 1. */
export const HALF_HEIGHT = Math.tan((FIELD_OF_VIEW * Math.PI) / 360);

/** A camera that looks at a place from an angle: degrees round the body (0 is in front) and upwards. */
export function seenFrom(look: Point, distance: number, round: number, up = 0): Camera {
  const [a, b] = [(round * Math.PI) / 180, (up * Math.PI) / 180];
  return { look, eye: add(look, scale([Math.sin(a) * Math.cos(b), Math.sin(b), Math.cos(a) * Math.cos(b)], distance)) };
}

export function axesOf({ eye, look }: Camera): { right: Point; up: Point; ahead: Point } {
  const ahead = unit(subtract(look, eye));
  const right = unit(cross(ahead, [0, 1, 0]));
  return { right, up: cross(right, ahead), ahead };
}

/**
 * The nearest camera at these angles that has the points in its middle. `room` is the width and the height
 * that they may take, both as shares of the view's height.
 */
export function framing(
  points: readonly Point[],
  [round, above]: readonly [number, number],
  room: readonly [number, number],
): Camera {
  const { right, up, ahead } = axesOf(seenFrom([0, 0, 0], 1, round, above));
  const middle = (axis: Point): Point => {
    let [low, high] = [Infinity, -Infinity];
    for (const point of points) [low, high] = [Math.min(low, dot(point, axis)), Math.max(high, dot(point, axis))];
    return scale(axis, (low + high) / 2);
  };
  const look = add(add(middle(right), middle(up)), middle(ahead));
  let distance = 0;
  for (const point of points) {
    const p = subtract(point, look);
    const reach = Math.max(Math.abs(dot(p, right)) / room[0], Math.abs(dot(p, up)) / room[1]);
    distance = Math.max(distance, reach / HALF_HEIGHT - dot(p, ahead));
  }
  return seenFrom(look, distance, round, above);
}
