/*
 * Defines the messages that change the timeline editor's NGXS state. Each class carries its new
 * data in a readonly field, and its static type identifies it to the store, so every type must be
 * unique.
 */
import type { TimelineFormat, TimelineMap } from "./timeline-map";

export class SetScale {
  static readonly type = "[Studio Timeline] Set Scale";
  constructor(readonly scale: number) {}
}

export class SetFormat {
  static readonly type = "[Studio Timeline] Set format";
  constructor(readonly format: TimelineFormat) {}
}

/**
 * Replaces the whole selection; an empty list clears it. The two actions below change only the ids
 * they carry.
 */
export class SetSelectedTimelineMapIds {
  static readonly type = "[Studio Timeline] Set selectedTimelineMapIds";
  constructor(readonly selectedTimelineMapIds: readonly string[]) {}
}

export class AddToSelectedTimelineMapIds {
  static readonly type = "[Studio Timeline] Add to selectedTimelineMapIds";
  constructor(readonly selectedTimelineMapIds: readonly string[]) {}
}

export class RemoveFromSelectedTimelineMapIds {
  static readonly type = "[Studio Timeline] Remove from selectedTimelineMapIds";
  constructor(readonly selectedTimelineMapIds: readonly string[]) {}
}

/**
 * Carries the complete new set, as there is no action to add or remove single ids.
 */
export class SetOverlappingTimelineMapIds {
  static readonly type = "[Studio Timeline] Set overlappingTimelineMapIds";
  constructor(readonly overlappingTimelineMapIds: readonly string[]) {}
}

/** Pass deep copies: the state stores the list itself. */
export class SetCopiedTimelineMaps {
  static readonly type = "[Studio Timeline] Set copiedTimelineMaps";
  constructor(readonly copiedTimelineMaps: TimelineMap[]) {}
}
