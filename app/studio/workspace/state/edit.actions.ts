/*
 * Carries the requests that change the `edit` state, which `EditState` handles. Actions with a
 * payload replace one field by it, and the two stepping actions start from the view that is
 * current when they are handled.
 */
import type { CanvasSize, EditView } from "./edit.records";

export class SetView {
  static readonly type = "[Edit] Set view";
  constructor(readonly view: EditView) {}
}

export class NextView {
  static readonly type = "[Edit] Next view";
}

export class PreviousView {
  static readonly type = "[Edit] Previous view";
}

export class SetLeftColumnCollapsed {
  static readonly type = "[Edit] Set Left Column Collapsed";
  constructor(readonly collapsed: boolean) {}
}

export class SetOutlineLeftViewArea {
  static readonly type = "[Edit] Set Outline Left View Area";
  constructor(readonly outline: boolean) {}
}

export class ShowTimelineEditor {
  static readonly type = "[Edit] Show Timeline Editor";
  constructor(readonly show: boolean) {}
}

/**
 * Restores all fields of the state and makes its handler reset the paint editor too.
 */
export class EditReset {
  static readonly type = "[Edit] Reset";
}

export class SetCanvasSize {
  static readonly type = "[Edit] Set Canvas Size";
  constructor(readonly size: CanvasSize) {}
}
