export interface RulerMark {
  /** Pixels from the start of the chapter. */
  left: number;
  /** Primary marks stand at whole seconds and have a label. */
  primaryMark: boolean;
  time: number;
}

const PIXELS_PER_SECOND = 300;

export function timeToPixels(seconds: number, scale: number): number {
  return seconds * PIXELS_PER_SECOND * scale;
}

export function pixelsToTime(pixels: number, scale: number): number {
  return pixels / (PIXELS_PER_SECOND * scale);
}

function getRulerMarksPerSecond(scale: number): number {
  if (scale === 0.1) return 1;
  return scale === 0.25 ? 2 : 3;
}

/** Creates only the marks between two pixel positions, so that the cost doesn't grow with the chapter's duration. */
export function createRulerMarks(duration: number, scale: number, from = 0, to = Infinity): RulerMark[] {
  const perSecond = getRulerMarksPerSecond(scale);
  const spacing = (PIXELS_PER_SECOND / perSecond) * scale;
  const first = Math.max(0, Math.ceil(from / spacing));
  const last = Math.floor(Math.min(duration * perSecond, to / spacing));
  return Array.from({ length: last - first + 1 }, (_, offset) => {
    const index = first + offset;
    return { left: index * spacing, primaryMark: index % perSecond === 0, time: index / perSecond };
  });
}
