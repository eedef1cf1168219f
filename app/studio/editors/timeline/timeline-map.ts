import { deepCopy } from "@app/core/util/deep-copy";
import { getUuid } from "@app/core/util/ids";
import { formatFrames, formatTime } from "@app/engine/animation/timeline-time";
import type { TimelineEntry } from "@app/story/open/story.records";

/** One clip: a stretch of a named animation at a place on the chapter's timeline. Times are seconds. */
export type TimelineMap = TimelineEntry;

export type TimelineFormat = "frames" | "seconds";

/** The name of placeholder clips, or of their animation. */
const PLACEHOLDER = "dummy";

const startOf = ({ start = 0 }: TimelineMap) => start;
const endOf = ({ end = 0 }: TimelineMap) => end;

export function isPlaceholder({ name, data }: TimelineMap): boolean {
  return name === PLACEHOLDER || data.timeline === PLACEHOLDER;
}

export function formatClipTime(seconds: number, format: TimelineFormat): string {
  return format === "frames" ? formatFrames(seconds) : formatTime(seconds, true);
}

function copyAt(clip: TimelineMap, start: number): TimelineMap {
  return { ...deepCopy(clip), id: getUuid(), start, end: start + (endOf(clip) - startOf(clip)) };
}

/** Repeats the row's last clip right after itself; on an empty row, the whole animation from the start. */
export function createNextClip(clips: readonly TimelineMap[], timeline: string, animationEnd = 1): TimelineMap {
  const last = clips
    .filter(({ data }) => data.timeline === timeline)
    .toSorted((a, b) => endOf(a) - endOf(b))
    .at(-1);
  if (last) return copyAt(last, endOf(last));
  const span = { start: 0, end: animationEnd };
  return { id: getUuid(), name: "", ...span, data: { timeline, ...span, fit: false, onEnd: "freeze" } };
}

export function copyClipsToRow(clips: readonly TimelineMap[], timeline: string): TimelineMap[] {
  return clips.map((clip) => ({ ...deepCopy(clip), id: getUuid(), data: { ...deepCopy(clip.data), timeline } }));
}

/** The offset in seconds that moves the selection behind the last clip of its rows. */
function getSelectionOffset(clips: readonly TimelineMap[], selected: readonly TimelineMap[]): number {
  const rows = new Set(selected.map(({ data }) => data.timeline));
  const ends = clips.filter(({ data }) => rows.has(data.timeline)).map(endOf);
  return Math.max(...ends) - Math.min(...selected.map(startOf));
}

export function duplicateClips(clips: readonly TimelineMap[], selected: readonly TimelineMap[]): TimelineMap[] {
  const offset = getSelectionOffset(clips, selected);
  return selected.map((clip) => copyAt(clip, startOf(clip) + offset));
}

/** The ids of the clips of one row that overlap another. Clips that only touch don't. */
export function findOverlappingIds(row: readonly TimelineMap[]): string[] {
  const overlap = (a: TimelineMap, b: TimelineMap) =>
    startOf(a) < startOf(b) ? endOf(a) > startOf(b) : startOf(a) < endOf(b);
  return row.flatMap((a, index) => row.slice(index + 1).flatMap((b) => (overlap(a, b) ? [a.id, b.id] : [])));
}
