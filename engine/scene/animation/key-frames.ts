import { clamp } from "../../core/math";

/** A value that is reached along a cubic Bézier curve; the control values shape the value, not the timing. */
export interface EasedValue {
  value: number;
  controlPoints: { y: [number, number] };
}

export type KeyValue = number | EasedValue;

/**
 * Index of the last entry whose time is at most `time`, or 0 before the first. Starting at the index used last
 * makes forward playback cost one or two comparisons.
 */
export function findKeyFrameIndex(entries: readonly { time: number }[], time: number, hint: number): number {
  if (entries.length === 0) return 0;
  let index = clamp(hint, 0, entries.length - 1);
  while (index > 0 && entries[index].time > time) index--;
  while (index < entries.length - 1 && entries[index + 1].time <= time) index++;
  return index;
}

export function plainValue(value: KeyValue): number {
  return typeof value === "object" ? value.value : value;
}

export type Interpolator = (time: number) => number;

/** From `start` at t0 to `end` at t1; holds both values outside. */
export function makeKeyFrameInterpolator(t0: number, t1: number, start: KeyValue, end: KeyValue): Interpolator {
  const from = plainValue(start);
  const to = plainValue(end);
  const duration = t1 - t0;
  if (duration === 0) return () => to;
  if (typeof end === "number") return (time) => from + clamp((time - t0) / duration) * (to - from);
  const [c1, c2] = end.controlPoints.y;
  return (time) => {
    const s = clamp((time - t0) / duration);
    return (1 - s) * quadratic(from, c1, c2, s) + s * quadratic(c1, c2, to, s);
  };
}

function quadratic(a: number, b: number, c: number, s: number): number {
  return b + (1 - s) ** 2 * (a - b) + s ** 2 * (c - b);
}
