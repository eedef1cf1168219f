/*
 * Merges the selected timeline clips into one set of form values, and applies edited form values
 * to the clips again. A value on which the clips differ becomes undefined, and an undefined field
 * leaves each clip's own value alone, so differences survive an edit of another field. Times
 * travel as text and are read once per clip, so "+=15" moves each clip from its own time.
 */
import { deepCopy } from "@app/core/util/deep-copy";
import { parseFormattedTime } from "@app/engine/animation/timeline-time";
import { type TimelineFormat, type TimelineMap, formatClipTime } from "./timeline-map";

export type TimeField = "start" | "end" | "dataStart" | "dataEnd";

/** The values of the clip form. A field is undefined where the selected clips differ; times are formatted text. */
export interface ClipFields extends Partial<Record<TimeField, string>> {
  name?: string;
  color?: string;
  fit?: boolean;
  onEnd?: string;
}

const operators: Record<string, (current: number, operand: number) => number> = {
  "+": (current, operand) => current + operand,
  "-": (current, operand) => current - operand,
  "*": (current, operand) => current * operand,
  "/": (current, operand) => current / operand,
};

/** Reads a time, or a change such as "+=15". An empty text, or a negative or infinite result, keeps `current`. */
export function parseTimeInput(text: string | undefined, current: number | undefined): number | undefined {
  if (!text) return current;
  const [, operator, operand] = /^([-+*/])=(.+)$/.exec(text) ?? [];
  // A missing current time counts as 0 here. With a current time of 20, "-=5" gives 15; a text
  // without operator and equals sign is read as a time as a whole.
  const time = operator ? operators[operator](current ?? 0, parseFormattedTime(operand)) : parseFormattedTime(text);
  // "-=30" on 20 gives -10 and keeps 20, and a division by zero is rejected as not finite.
  // Math.abs matters only for -0, which passes the comparison.
  return Number.isFinite(time) && time >= 0 ? Math.abs(time) : current;
}

export function buildAggregateTimelineMap(clips: readonly TimelineMap[], format: TimelineFormat): ClipFields {
  const shared = <Value>(read: (clip: TimelineMap) => Value): Value | undefined => {
    const values = new Set(clips.map(read));
    // Without clips the set is empty, so the result is undefined as well.
    return values.size === 1 ? [...values][0] : undefined;
  };
  const sharedTime = (read: (clip: TimelineMap) => number | undefined) => {
    // Compares the numbers, not the texts: times that differ only beyond the displayed precision
    // still count as different.
    const time = shared(read);
    return time === undefined ? undefined : formatClipTime(time, format);
  };
  return {
    name: shared(({ name }) => name),
    color: shared(({ color }) => color ?? ""),
    start: sharedTime(({ start }) => start),
    end: sharedTime(({ end }) => end),
    dataStart: sharedTime(({ data }) => data.start),
    dataEnd: sharedTime(({ data }) => data.end),
    fit: shared(({ data }) => data.fit ?? false),
    onEnd: shared(({ data }) => data.onEnd),
  };
}

/** Returns copies of the clips with all defined fields applied. */
export function buildUpdates(clips: readonly TimelineMap[], fields: ClipFields): TimelineMap[] {
  // With ??, an empty name or color and a false value are applied, and only undefined keeps the
  // old one. An empty time differs: parseTimeInput keeps the clip's time.
  return deepCopy(clips).map((clip) => ({
    ...clip,
    name: fields.name ?? clip.name,
    color: fields.color ?? clip.color,
    start: parseTimeInput(fields.start, clip.start),
    end: parseTimeInput(fields.end, clip.end),
    data: {
      ...clip.data,
      start: parseTimeInput(fields.dataStart, clip.data.start),
      end: parseTimeInput(fields.dataEnd, clip.data.end),
      fit: fields.fit ?? clip.data.fit,
      onEnd: fields.onEnd ?? clip.data.onEnd,
    },
  }));
}
