import type { ViewUIConfig } from "./view-ui.records";

export namespace WidgetActions {
  export class SetInputEnabled {
    static readonly type = "[Widget] Set Input Enabled";
    constructor(readonly enabled: boolean) {}
  }

  /** Merges interface settings of the embedding page into the earlier ones; null removes them all. */
  export class SetAPIConfig {
    static readonly type = "[Widget] Set API Config";
    constructor(readonly config: ViewUIConfig | null) {}
  }

  /** Sets the interface settings of the widget's URL. */
  export class SetURLConfig {
    static readonly type = "[Widget] Set URL Config";
    constructor(readonly config: ViewUIConfig) {}
  }

  export class ResetFirstInteraction {
    static readonly type = "[Analytics] Reset First Interaction";
  }
}
