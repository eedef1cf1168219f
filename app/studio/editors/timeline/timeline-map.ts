import type { TimelineEntry } from "@app/story/open/story.records";

/** One clip: a stretch of a named animation at a place on the chapter's timeline. Times are seconds. */
export type TimelineMap = TimelineEntry;

export type TimelineFormat = "frames" | "seconds";
