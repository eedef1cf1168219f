/*
 * Pins down the clip arithmetic, the time entry syntax, the shared form fields and the ruler
 * marks, as plain functions without Angular.
 */
import { describe, expect, it } from "vitest";
import { buildAggregateTimelineMap, buildUpdates, parseTimeInput } from "./clip-fields";
import { type TimelineMap, copyClipsToRow, createNextClip, duplicateClips, findOverlappingIds } from "./timeline-map";
import { createRulerMarks } from "./timeline-ruler";

/**
 * The animation stretch is 0 to 1 s in each clip, whatever its place on the timeline.
 */
function clip(id: string, start: number, end: number, timeline = "A", color?: string): TimelineMap {
  return { id, name: id, color, start, end, data: { timeline, start: 0, end: 1, fit: false, onEnd: "loop" } };
}

const spans = (clips: TimelineMap[]) => clips.map(({ start, end, data }) => `${data.timeline} ${start}-${end}`);

describe("new clips", () => {
  it("repeat the row's last clip, or play the whole animation on an empty row", () => {
    // Clip "a" comes first in the list but ends last on row A, so it is the one repeated: 3 s
    // long, from 5 to 8. The clip on row B ends later and must not count.
    const clips = [clip("a", 2, 5), clip("b", 0, 1), clip("c", 0, 9, "B")];
    expect(createNextClip(clips, "A")).toMatchObject({ name: "a", start: 5, end: 8, data: { onEnd: "loop" } });
    expect(createNextClip(clips, "C", 4.2)).toMatchObject({ name: "", end: 4.2, data: { end: 4.2, onEnd: "freeze" } });
    expect(createNextClip(clips, "C").end).toBe(1);
  });

  it("keep their times when pasted, and their spacing when duplicated", () => {
    const selected = [clip("a", 1, 2), clip("b", 3, 4, "B")];
    // The last clip on rows A and B ends at 6 and the selection starts at 1, so both clips move by
    // 5 s. The clip ending at 50 is on row C and has no influence.
    const duplicates = duplicateClips([...selected, clip("c", 5, 6), clip("d", 0, 50, "C")], selected);
    const pasted = copyClipsToRow(selected, "C");
    expect(spans(duplicates)).toEqual(["A 6-7", "B 8-9"]);
    expect(spans(pasted)).toEqual(["C 1-2", "C 3-4"]);
    // Two originals, two duplicates and two pasted clips, each with an id of its own.
    expect(new Set([...selected, ...duplicates, ...pasted].map(({ id }) => id)).size).toBe(6);
  });
});

// Touching ends don't count as overlap, nor does an empty clip at the other one's start, as in the
// last case.
it.each([
  [0, 2, 2, 3, false],
  [2, 3, 0, 2, false],
  [0, 2, 1.9, 3, true],
  [1, 2, 0, 5, true],
  [1, 2, 1, 1, false],
])("clips %d-%d and %d-%d overlap: %s", (start, end, otherStart, otherEnd, overlap) => {
  expect(findOverlappingIds([clip("a", start, end), clip("b", otherStart, otherEnd)])).toEqual(
    overlap ? ["a", "b"] : [],
  );
});

// Plain numbers are frames at 30 per second, so "+=30" adds 1 s. Entries that would lead below
// zero leave the 3 s as they are.
it.each([
  ["45f", 1.5],
  ["00:01:15", 1.5],
  ["+=30", 4],
  ["-=00:01:00", 2],
  ["*=2", 0.2],
  ["/=60", 1.5],
  ["1.5", 1 / 30],
  ["+=", 0],
  ["soon", 0],
  ["/=0", 3],
  ["-=00:05:00", 3],
  ["-1", 3],
  ["", 3],
])("the entry %j turns 3 s into %d", (text, time) => expect(parseTimeInput(text, 3)).toBeCloseTo(time));

it("the clip form shows shared values, and keeps values that differ between clips", () => {
  const clips = [clip("a", 1, 3, "A", "#FFB1B1"), clip("b", 2, 3)];
  // Start, name and color differ between the clips and are therefore absent from the result.
  const fields = buildAggregateTimelineMap(clips, "seconds");
  expect(fields).toEqual({ end: "00:03:00", dataStart: "00:00:00", dataEnd: "00:01:00", fit: false, onEnd: "loop" });
  // The relative entry applies to each clip's own start: 15 frames are 0.5 s, so 1 and 2 become
  // 1.5 and 2.5.
  expect(buildUpdates(clips, { ...fields, start: "+=15" })).toEqual([
    { ...clips[0], start: 1.5 },
    { ...clips[1], start: 2.5 },
  ]);
  // An empty text is a value to be set, unlike an absent field.
  expect(buildUpdates(clips, { name: "", color: "" })[0]).toMatchObject({ name: "", color: "" });
});

// The case of 1e9 s expects just the three marks inside the window, and a window behind the
// ruler's end expects none.
it.each([
  [0, 1, 0, Infinity, [0]],
  [2.5, 1, 0, Infinity, [0, 100, 200, 300, 400, 500, 600, 700]],
  [1, 0.25, 0, Infinity, [0, 37.5, 75]],
  [2, 0.1, 0, Infinity, [0, 30, 60]],
  [1e9, 1, 250, 500, [300, 400, 500]],
  [1, 1, 1000, 2000, []],
])("a ruler of %d s at scale %d has its marks between %d and %d px", (duration, scale, from, to, lefts) => {
  const marks = createRulerMarks(duration, scale, from, to);
  expect(marks.map(({ left }) => left)).toEqual(lefts);
  expect(marks.every(({ primaryMark, time }) => primaryMark === Number.isInteger(time))).toBe(true);
});
