/*
 * Keeps the settings shared by the publishing screens and turns requests for a URL or an embed
 * code into follow-up actions. GetURL and GetIFrame combine the action's model and options with
 * the stored page path and a snapshot of the publisher, then hand them to the publish service,
 * which is fetched when needed. The outcome comes back as a success or fail action; the handlers
 * below track successes and report a failed URL. The generated texts travel in those actions and
 * aren't stored in the state.
 */
import { Injectable, inject } from "@angular/core";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { reportOutcome } from "@app/core/http/report-outcome";
import { type ViewerDimensions, WidgetShareType } from "@app/core/view/publish.records";
import { MessageService } from "@app/core/events/message.service";
import { Action, Selector, State, type StateContext, Store } from "@ngxs/store";
import { from, switchMap } from "rxjs";
import { injectPublishService } from "./inject-publish-service";
import {
  GetIFrame,
  GetIFrameFail,
  GetIFrameSuccess,
  GetURL,
  GetURLFail,
  GetURLSuccess,
  ResetPublishing,
  SetDimensions,
  SetPublishing,
  SetWidgetURL,
} from "./publish.actions";
import { getPublisher } from "./publisher";

/**
 * Both the initial path and the one that SetWidgetURL falls back to.
 */
const WIDGET_URL = "/viewer";

export interface PublishStateModel {
  /** A publish panel is open. */
  publishing: boolean;
  /** Path of the page that shows published models: the team's own, or the platform's. */
  widgetURL: string;
  /** Size of a fixed embed in pixels. */
  dimensions: ViewerDimensions;
  /**
   * Like aspectRatio, it keeps its default here, as no handler in this class writes it.
   */
  minDimensions: ViewerDimensions;
  /** Of an embed that fills its page's width. */
  aspectRatio: ViewerDimensions;
}

/**
 * Serves as the initial state and as the target of a reset, so a new field needs a value here for
 * both.
 */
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
  private readonly store = inject(Store);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly messages = inject(MessageService);
  /**
   * Holds a function, not the service; each request calls it and waits for the service through
   * from().
   */
  private readonly publishService = injectPublishService();

  /**
   * NGXS passes the selectors this class's part of the store, so they are static and use no
   * injected field.
   */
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
    // An empty or missing path brings back "/viewer", so widgetURL is never empty after this
    // action.
    patchState({ widgetURL: widgetURL || WIDGET_URL });
  }

  @Action(SetDimensions)
  setDimensions({ patchState }: Context, { dimensions }: SetDimensions) {
    // Replaces the size as a whole, with its type, which decides between a pixel and a responsive
    // embed.
    patchState({ dimensions });
  }

  @Action(GetURL)
  getURL(context: Context, action: GetURL) {
    const { model, widgetOptions, camera } = action;
    // Path and publisher are read when the action arrives; changing them later doesn't affect a
    // request already under way.
    const { widgetURL } = context.getState();
    const publisher = getPublisher(this.store);
    const request = from(this.publishService()).pipe(
      switchMap((service) =>
        service.generateWidgetURL(model, widgetURL, widgetOptions, camera, WidgetShareType.Single, publisher),
      ),
    );
    // Has to be returned, because NGXS subscribes to what a handler returns and treats the action
    // as done when that completes.
    return reportOutcome(
      context,
      action,
      request,
      (url) => new GetURLSuccess(model, url),
      () => new GetURLFail(model),
    );
  }

  @Action(GetURLSuccess)
  getURLSuccess() {
    // Tracked on the success action, so an attempt that fails isn't counted.
    this.analytics.track("Publish - Success", { type: "url", source: "publish" });
  }

  @Action(GetURLFail)
  getURLFail() {
    void this.messages.show($localize`Unable to generate URL.`);
  }

  @Action(GetIFrame)
  getIFrame(context: Context, action: GetIFrame) {
    const { model, widgetOptions, camera, dimensions } = action;
    const state = context.getState();
    // The action's own size wins; without one the stored size applies. A size therefore always
    // reaches the service, and its built-in default isn't used on this way.
    const size = dimensions ?? state.dimensions;
    const publisher = getPublisher(this.store);
    const request = from(this.publishService()).pipe(
      switchMap((service) =>
        service.generateWidgetEmbed(
          model,
          state.widgetURL,
          widgetOptions,
          size,
          camera,
          WidgetShareType.Single,
          publisher,
        ),
      ),
    );
    return reportOutcome(
      context,
      action,
      request,
      (embed) => new GetIFrameSuccess(embed),
      () => new GetIFrameFail(),
    );
  }

  @Action(GetIFrameSuccess)
  getIFrameSuccess() {
    this.analytics.track("Publish - Success", { type: "iframe", source: "publish" });
  }

  @Action(SetPublishing)
  setPublishing({ patchState }: Context, { publishing }: SetPublishing) {
    patchState({ publishing });
  }

  @Action(ResetPublishing)
  reset({ setState }: Context) {
    // Replaces the whole state instead of patching it, so a team's own path and a chosen size are
    // lost along with the publishing flag.
    setState(publishDefaults);
  }
}
