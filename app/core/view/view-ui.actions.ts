/*
 * Actions that change the viewer interface's state: settings need hold only the flags to change,
 * while an entry in ui replaces that element's whole entry.
 */
import type { ViewUIElement, ViewUIEntries } from "./view-ui.elements";

export namespace ViewUIActions {
  export class ToggleVisible {
    static readonly type = "[ViewUI] Toggle Visible";
    constructor(readonly settings: Partial<Record<ViewUIElement, boolean>>) {}
  }

  export class SetUI {
    static readonly type = "[ViewUI] Set UI";
    constructor(readonly ui: ViewUIEntries) {}
  }

  export class SetInitialUI {
    static readonly type = "[ViewUI] Set Initial UI";
    constructor(readonly ui: ViewUIEntries) {}
  }
}
