/*
 * Declares the store actions that change labels, their selection and their display switches. NGXS
 * matches an action to its handlers by the static `type` string, so these strings must stay
 * unique. Constructor parameters form the payload, and their defaults decide what a short call
 * means.
 */
import { type Label, LabelCollapsedMode, type LabelState, type LabelsDraggable } from "./label";
import type { StatePatch } from "@app/core/undo/state-patch";

/** Replays a recorded change, forwards or backwards. */
export class PatchLabels {
  static readonly type = "[Story Labels] Patch Labels";
  constructor(public patches: readonly StatePatch[]) {}
}

/** The offset in pixels at label scale 1. */
export class SetLabelOffset {
  static readonly type = "[Story Labels] Set label Offset";
  constructor(
    public labelId: string,
    public offset: number[],
  ) {}
}

export class SetLabels {
  static readonly type = "[Story Labels] Set Labels";
  constructor(public labels: Label[]) {}
}

/**
 * The label brings its own id and `chapterId`, so no chapter is passed beside it.
 */
export class AddLabel {
  static readonly type = "[Story Labels] Add Label";
  constructor(
    public label: Label,
    public record = false,
  ) {}
}

export class SetContextLabel {
  /** Misspelt, but listeners know it by this name. */
  static readonly type = "[Story Labels] Set Contexdt Label";
  constructor(public label: Label) {}
}

export class RemoveLabel {
  static readonly type = "[Story Labels] Remove Label";
  /**
   * The id is enough, so a caller that holds nothing else of the label can remove it.
   */
  constructor(public label: Pick<Label, "id"> & Partial<Label>) {}
}

/**
 * Needs no payload, because the state holds at most one context label.
 */
export class RemoveContextLabel {
  static readonly type = "[Story Labels] Remove Context Label";
}

export class RemoveAllChapterLabels {
  static readonly type = "[Story Labels] Remove All Chapter Labels";
  constructor(
    public chapter: { id: string },
    public record = false,
  ) {}
}

export class SetLabel {
  static readonly type = "[Story Labels] Set Label";
  constructor(
    public label: Label,
    public record = false,
  ) {}
}

/**
 * Order matters: the closed state comes first, and `getLabelActiveState` reads the open one at
 * index 1.
 */
export class SetLabelStates {
  static readonly type = "[Story Labels] Set Label States";
  constructor(
    public id: string,
    public states: LabelState[],
  ) {}
}

export class SetLabelScale {
  static readonly type = "[Story Labels] Set Label Scale";
  constructor(public scale: number) {}
}

/** Without a label the selection is cleared. */
export class SelectLabel {
  static readonly type = "[Story Labels] Select Label";
  constructor(public label?: Pick<Label, "id"> | null) {}
}

export class StoryLabelsReset {
  static readonly type = "[Story Labels] Reset";
}

/** Copies the fields over each of the labels. */
export class Convert {
  static readonly type = "[Story Labels] Convert";
  constructor(
    public labels: Label[],
    public fields: Partial<Label>,
  ) {}
}

/**
 * The parts default to true even when `enable` is false, so whoever reads them must look at
 * `enable` too.
 */
export class EnableContextLabel {
  static readonly type = "[Story Labels] Enable Context Label";
  constructor(
    public enable: boolean,
    public enableInfo = true,
    public enableActions = true,
    public enableAudio = true,
  ) {}
}

/**
 * Concerns the listed labels and is published per label, whereas SetAllLabelsShown is published as
 * one switch.
 */
export class SetLabelsShown {
  static readonly type = "[Story Labels] Set Labels Shown";
  constructor(
    public labels: Label[],
    public shown: boolean,
  ) {}
}

export class SetAllLabelsShown {
  static readonly type = "[Story Labels] Set All Labels Shown";
  constructor(public show: boolean) {}
}

/**
 * Without a second argument the mode is None; labels that should open while selected need Toggle.
 */
export class SetLabelsCollapsed {
  static readonly type = "[Story Labels] Set Labels Collapsed";
  constructor(
    public collapsed: boolean,
    public collapsedMode = LabelCollapsedMode.None,
  ) {}
}

/**
 * Pin and tag are both required, so changing one means repeating the other's value.
 */
export class SetDraggable {
  static readonly type = "[Story Labels] Set Draggable";
  constructor(public draggable: LabelsDraggable) {}
}
