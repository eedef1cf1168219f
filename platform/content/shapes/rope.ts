/** Ways through points: rounded, evenly spaced, or packed into a room. */
import type { Shape } from "./field.ts";

/** Rounds the corners of a way. */
export function softened(points: number[][], rounds: number): number[][] {
  const between = (before: number[], here: number[], after: number[]): number[] =>
    here.map((value, k) => (before[k] + 2 * value + after[k]) / 4);
  return rounds === 0
    ? points
    : softened(
        points.map((point, i) => between(points[i - 1] ?? point, point, points[i + 1] ?? point)),
        rounds - 1,
      );
}

/** The way with its points `step` centimetres apart. */
export function evenly(points: number[][], step: number): number[][] {
  const result = [points[0]];
  let rest = step;
  for (let i = 1; i < points.length; i++) {
    const size = Math.hypot(...[0, 1, 2].map((k) => points[i][k] - points[i - 1][k]));
    for (; rest <= size; rest += step)
      result.push(points[i].map((value, k) => points[i - 1][k] + ((value - points[i - 1][k]) * rest) / size));
    rest -= size;
  }
  return result;
}

/**
 * Packs a long tube into a room. Starting from a rough way, its loops push each other aside until none runs through
 * another or through the walls. The ends stay where they are. `gap` is the distance between neighbouring points.
 */
export function packed(way: readonly (readonly number[])[], radius: number, gap: number, room: Shape): number[][] {
  const count = way.length;
  const p = Float64Array.from(way.flatMap(([x, y, z]) => [x, y, z]));
  const free = (i: number): boolean => i > 0 && i < count - 1;
  const pushApart = (i: number, k: number, wanted: number, share: number): void => {
    const [a, b] = [i * 3, k * 3];
    const [dx, dy, dz] = [p[b] - p[a], p[b + 1] - p[a + 1], p[b + 2] - p[a + 2]];
    const size = Math.sqrt(dx * dx + dy * dy + dz * dz) || 1e-6;
    const by = ((wanted - size) / size) * share;
    const [own, other] = [free(i) ? by : 0, free(k) ? by : 0];
    p[a] -= dx * own;
    p[a + 1] -= dy * own;
    p[a + 2] -= dz * own;
    p[b] += dx * other;
    p[b + 1] += dy * other;
    p[b + 2] += dz * other;
  };
  const apart = 2 * radius;
  const bend = 1.6 * radius;
  const near = Math.ceil((apart * 1.6) / gap);
  const e = 0.1;
  for (let round = 0; round < 160; round++) {
    for (let i = 0; i < count; i++)
      for (let k = i + near; k < count; k++) {
        const dx = p[k * 3] - p[i * 3];
        if (dx > apart || dx < -apart) continue;
        const dy = p[k * 3 + 1] - p[i * 3 + 1];
        if (dy > apart || dy < -apart) continue;
        if (dx * dx + dy * dy + (p[k * 3 + 2] - p[i * 3 + 2]) ** 2 < apart * apart) pushApart(i, k, apart, 0.4);
      }
    for (let i = 1; i < count - 1; i++) {
      const o = i * 3;
      const over = room.at(p[o], p[o + 1], p[o + 2]) + radius;
      if (over > 0) {
        const [x, y, z] = [p[o], p[o + 1], p[o + 2]];
        const slope = [
          room.at(x + e, y, z) - room.at(x - e, y, z),
          room.at(x, y + e, z) - room.at(x, y - e, z),
          room.at(x, y, z + e) - room.at(x, y, z - e),
        ];
        const size = Math.hypot(...slope) || 1;
        for (let c = 0; c < 3; c++) p[o + c] -= (slope[c] / size) * Math.min(over, 0.5) * 0.5;
      }
      // A tube bends softly.
      for (let c = 0; c < 3; c++) p[o + c] += ((p[o - 3 + c] + p[o + 3 + c]) / 2 - p[o + c]) * 0.12;
    }
    // No bend is tighter than a circle of this radius.
    for (const steps of [3, 5]) {
      const chord = 2 * bend * Math.sin((steps * gap) / (2 * bend));
      for (let i = steps; i < count; i++) {
        const [a, b] = [(i - steps) * 3, i * 3];
        if (Math.hypot(p[b] - p[a], p[b + 1] - p[a + 1], p[b + 2] - p[a + 2]) < chord)
          pushApart(i - steps, i, chord, 0.35);
      }
    }
    for (let i = 1; i < count; i++) pushApart(i - 1, i, gap, 0.5);
  }
  return way.map((_, i) => [p[i * 3], p[i * 3 + 1], p[i * 3 + 2]]);
}
