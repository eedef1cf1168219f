/** A point or direction in story units (centimetres): x to the body's left, y up, z to the front. */
export type Point = readonly [number, number, number];

export const add = (a: Point, b: Point): Point => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
export const subtract = (a: Point, b: Point): Point => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const scale = (a: Point, by: number): Point => [a[0] * by, a[1] * by, a[2] * by];
export const dot = (a: Point, b: Point): number => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const length = (a: Point): number => Math.hypot(a[0], a[1], a[2]);
export const cross = (a: Point, b: Point): Point => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
export const mix = (a: Point, b: Point, by: number): Point => [
  a[0] + (b[0] - a[0]) * by,
  a[1] + (b[1] - a[1]) * by,
  a[2] + (b[2] - a[2]) * by,
];

export function unit(a: Point): Point {
  const size = length(a);
  return size > 1e-12 ? scale(a, 1 / size) : [0, 0, 1];
}

/** The part of `a` at right angles to the unit vector `along`, made a unit vector. */
export function sideways(a: Point, along: Point): Point {
  const rest = subtract(a, scale(along, dot(a, along)));
  if (length(rest) > 1e-6) return unit(rest);
  return unit(cross(along, Math.abs(along[1]) < 0.9 ? [0, 1, 0] : [1, 0, 0]));
}

export const clamp = (value: number, low: number, high: number): number =>
  value < low ? low : value > high ? high : value;

export function smoothstep(from: number, to: number, value: number): number {
  const t = clamp((value - from) / (to - from), 0, 1);
  return t * t * (3 - 2 * t);
}

/** Catmull-Rom through lists of equal length (points, or points with radii); `t` runs from 0 to 1. */
export function curveAt(points: readonly (readonly number[])[], t: number): number[] {
  const last = points.length - 1;
  const place = clamp(t, 0, 1) * last;
  const i = Math.min(Math.floor(place), last - 1);
  const f = place - i;
  const p1 = points[i];
  const p2 = points[i + 1];
  const p0 = points[i - 1] ?? p1.map((v, k) => 2 * v - p2[k]);
  const p3 = points[i + 2] ?? p2.map((v, k) => 2 * v - p1[k]);
  return p1.map((v, k) => {
    const a = p0[k];
    const c = p2[k];
    const d = p3[k];
    return v + 0.5 * f * (c - a + f * (2 * a - 5 * v + 4 * c - d + f * (3 * (v - c) + d - a)));
  });
}

/** `count` + 1 samples of the curve through the points. */
export function curve(points: readonly (readonly number[])[], count: number): number[][] {
  return Array.from({ length: count + 1 }, (_, i) => curveAt(points, i / count));
}

/** A place on the smooth patch through lines of points: across them (u) and along them (v), both from 0 to 1. */
export const patchAt = (lines: readonly (readonly Point[])[], u: number, v: number): Point =>
  curveAt(
    lines.map((line) => curveAt(line, v)),
    u,
  ) as unknown as Point;
