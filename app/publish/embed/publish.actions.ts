/*
 * Declares the NGXS actions for publishing a model: settings to store, requests for an iframe or a
 * URL, and their outcomes. NGXS finds the handlers of an action by its static `type`, so each of
 * these strings must stay unique.
 */
import type { ViewerDimensions } from "@app/core/view/publish.records";
import type { WidgetOptions } from "@app/core/view/view-ui.records";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import type { Bookmark } from "@app/story/open/bookmark";

export class SetWidgetURL {
  static readonly type = "[Publish] Set Widget URL";
  /** Path of a team's own widget page; without one the platform's own is used. */
  constructor(readonly widgetURL?: string) {}
}

export class SetDimensions {
  static readonly type = "[Publish] Set Dimensions";
  constructor(readonly dimensions: ViewerDimensions) {}
}

export class GetIFrame {
  static readonly type = "[Publish] Get iFrame";
  constructor(
    readonly model: Bookmark,
    readonly widgetOptions: WidgetOptions,
    readonly camera?: CameraLocation | null,
    readonly dimensions?: ViewerDimensions,
  ) {}
}

/**
 * Carries no model, so a listener can't tell from it alone which request it answers.
 */
export class GetIFrameSuccess {
  static readonly type = "[Publish] Get iFrame Success";
  constructor(readonly embed: string) {}
}

export class GetIFrameFail {
  static readonly type = "[Publish] Get iFrame Fail";
}

export class GetURL {
  static readonly type = "[Publish] Get URL";
  constructor(
    readonly model: Bookmark,
    readonly widgetOptions: WidgetOptions,
    readonly camera?: CameraLocation | null,
  ) {}
}

/**
 * Brings the model along, so a listener can match the URL to its request when several are under
 * way.
 */
export class GetURLSuccess {
  static readonly type = "[Publish] Get URL Success";
  constructor(
    readonly model: Bookmark,
    readonly url: string,
  ) {}
}

/**
 * Names the model whose request failed, but not the reason.
 */
export class GetURLFail {
  static readonly type = "[Publish] Get URL Fail";
  constructor(readonly model: Bookmark) {}
}

export class SetPublishing {
  static readonly type = "[Publish] Set Publishing";
  constructor(readonly publishing: boolean) {}
}

export class ResetPublishing {
  static readonly type = "[Publish] Reset Publishing";
}
