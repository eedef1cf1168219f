import type { ViewerDimensions } from "@app/core/view/publish.records";

export class SetWidgetURL {
  static readonly type = "[Publish] Set Widget URL";
  /** Path of a team's own widget page; without one the platform's own is used. */
  constructor(readonly widgetURL?: string) {}
}

export class SetDimensions {
  static readonly type = "[Publish] Set Dimensions";
  constructor(readonly dimensions: ViewerDimensions) {}
}

export class SetPublishing {
  static readonly type = "[Publish] Set Publishing";
  constructor(readonly publishing: boolean) {}
}

export class ResetPublishing {
  static readonly type = "[Publish] Reset Publishing";
}
