import type { ViewUIConfig } from "./view-ui.records";

export namespace WidgetActions {
  export class SetInputEnabled {
    static readonly type = "[Widget] Set Input Enabled";
    constructor(readonly enabled: boolean) {}
  }

  /** Adds to what the embedding page has asked of the interface; null forgets all of it. */
  export class SetAPIConfig {
    static readonly type = "[Widget] Set API Config";
    constructor(readonly config: ViewUIConfig | null) {}
  }

  /** What a widget's URL asks of the interface. */
  export class SetURLConfig {
    static readonly type = "[Widget] Set URL Config";
    constructor(readonly config: ViewUIConfig) {}
  }

  export class ResetFirstInteraction {
    static readonly type = "[Analytics] Reset First Interaction";
  }
}
