import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { ResetPublishing, SetDimensions, SetPublishing, SetWidgetURL } from "./publish.actions";
import type { ViewerDimensions } from "@app/core/view/publish.records";

const WIDGET_URL = "/viewer";

export interface PublishStateModel {
  /** A publish panel is open. */
  publishing: boolean;
  /** Path of the page that shows published models: the team's own, or the platform's. */
  widgetURL: string;
  /** Size of a fixed embed in pixels. */
  dimensions: ViewerDimensions;
  minDimensions: ViewerDimensions;
  /** Of an embed that fills its page's width. */
  aspectRatio: ViewerDimensions;
}

export const publishDefaults: PublishStateModel = {
  publishing: false,
  widgetURL: WIDGET_URL,
  dimensions: { width: 700, height: 550 },
  minDimensions: { width: 300, height: 400 },
  aspectRatio: { width: 4, height: 3 },
};

type Context = StateContext<PublishStateModel>;

/** What all publishing screens share. */
@State<PublishStateModel>({ name: "publish", defaults: publishDefaults })
@Injectable()
export class PublishState {
  @Selector()
  static getPublishing({ publishing }: PublishStateModel): boolean {
    return publishing;
  }

  @Selector()
  static getWidgetURL({ widgetURL }: PublishStateModel): string {
    return widgetURL;
  }

  @Selector()
  static getDimensions({ dimensions }: PublishStateModel): ViewerDimensions {
    return dimensions;
  }

  @Selector()
  static getMinDimensions({ minDimensions }: PublishStateModel): ViewerDimensions {
    return minDimensions;
  }

  @Selector()
  static getAspectRatio({ aspectRatio }: PublishStateModel): ViewerDimensions {
    return aspectRatio;
  }

  @Action(SetWidgetURL)
  setWidgetURL({ patchState }: Context, { widgetURL }: SetWidgetURL) {
    patchState({ widgetURL: widgetURL || WIDGET_URL });
  }

  @Action(SetDimensions)
  setDimensions({ patchState }: Context, { dimensions }: SetDimensions) {
    patchState({ dimensions });
  }

  @Action(SetPublishing)
  setPublishing({ patchState }: Context, { publishing }: SetPublishing) {
    patchState({ publishing });
  }

  @Action(ResetPublishing)
  reset({ setState }: Context) {
    setState(publishDefaults);
  }
}
