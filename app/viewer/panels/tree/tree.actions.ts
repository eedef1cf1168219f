/*
 * Messages that change the tree settings; `TreeState` handles them. Nearly all carry the new value
 * of one setting, and the reset carries a mode from which a whole preset is chosen. NGXS finds the
 * handlers by the static `type`, so these strings must stay unique.
 */
import type { TreeDisplayMode, TreeFilter } from "./tree.records";

export class SetDisplayMode {
  static readonly type = "[Tree] Set Display Mode";
  constructor(readonly mode: TreeDisplayMode) {}
}

export class ShowUnavailableNodes {
  static readonly type = "[Tree] Show Unavailable Nodes";
  constructor(readonly show: boolean) {}
}

export class ShowLayerOrderMode {
  static readonly type = "[Tree] Show Layer Order Mode";
  constructor(readonly show: boolean) {}
}

export class ShowTreeNodeIDs {
  static readonly type = "[Tree] Show Tree Node IDs";
  constructor(readonly show: boolean) {}
}

export class ShowTreeActions {
  static readonly type = "[Tree] Show Tree Actions";
  constructor(readonly show: boolean) {}
}

export class ShowLatinLabel {
  static readonly type = "[Tree] Show Latin Label";
  constructor(readonly show: boolean) {}
}

export class ShowRootNodes {
  static readonly type = "[Tree] Show Root Nodes";
  constructor(readonly show: boolean) {}
}

export class ShowPopupButton {
  static readonly type = "[Tree] Show Popup Button";
  constructor(readonly show: boolean) {}
}

export class SetTreeFilter {
  static readonly type = "[Tree] Set Tree Filter";
  constructor(readonly filter: TreeFilter) {}
}

/** Replaces all settings by those of a page. */
export class TreeReset {
  /**
   * The mode alone does not settle the result: for "edit", the handler also looks at the running
   * application.
   */
  static readonly type = "[Tree] Reset";
  constructor(readonly mode: "edit" | "view") {}
}
