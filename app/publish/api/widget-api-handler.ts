/*
 * Fills the RPC registry with procedures and events and, on request, reports which calls were
 * made. `listen` registers everything and opens the subscriptions, which `close` ends together.
 * Calls arrive through `WindowClient`, which starts listening as soon as it is injected here; it
 * runs them through the registry and logs their names. A timer then turns that log into developer
 * analytics.
 */
import { Injectable, type Type, inject } from "@angular/core";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { environment } from "@app/core/environment/environment";
import { Subscription, interval } from "rxjs";
import { ApplicationEvent } from "@app/core/events/application-event";
import { RpcService } from "./rpc.service";
import { WindowClient } from "./window-client";
import { ApiEventsService } from "./api-events.service";
import { registerApiProcedure } from "./procedure";
import type { ProcedureFamily } from "./procedures/procedure-family";
import { XanduProcedures } from "./procedures/xandu-procedures";
import { SceneInfoProcedures } from "./procedures/scene-info-procedures";
import { StoryProcedures } from "./procedures/story-procedures";
import { ObjectProcedures } from "./procedures/object-procedures";
import { ToolProcedures } from "./procedures/tool-procedures";
import { CameraProcedures } from "./procedures/camera-procedures";
import { TimelineProcedures } from "./procedures/timeline-procedures";
import { InterfaceProcedures } from "./procedures/interface-procedures";
import { PictureProcedures } from "./procedures/picture-procedures";
import { AnnotationProcedures } from "./procedures/annotation-procedures";
import { HotspotProcedures } from "./procedures/hotspot-procedures";
import { LabelProcedures } from "./procedures/label-procedures";
import { QuizProcedures } from "./procedures/quiz-procedures";
import { AnalyticPlatform, AppActivity, type WidgetAnalyticsContext } from "./widget-analytics.records";
import { WidgetAnalyticsService } from "./widget-analytics.service";

/**
 * A family listed here is both instantiated and registered; nothing else in this class names the
 * families.
 */
const FAMILIES: Type<ProcedureFamily>[] = [
  XanduProcedures,
  SceneInfoProcedures,
  StoryProcedures,
  ObjectProcedures,
  ToolProcedures,
  CameraProcedures,
  TimelineProcedures,
  InterfaceProcedures,
  PictureProcedures,
  AnnotationProcedures,
  HotspotProcedures,
  LabelProcedures,
  QuizProcedures,
];

/** Milliseconds between two usage reports. */
const REPORT_INTERVAL = 10000;

/** Starts what embedding pages and the phone app may call. */
@Injectable({ providedIn: "root" })
export class WidgetAPIHandler {
  readonly rpcService = inject(RpcService);
  readonly windowClient = inject(WindowClient);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly analyticsService = inject(WidgetAnalyticsService);
  private readonly apiEvents = inject(ApiEventsService);
  /**
   * `inject` works only while the instance is being built, so the families are resolved here and
   * not in `listen`.
   */
  private readonly families = FAMILIES.map((family) => inject(family));
  private subscriptions?: Subscription;

  /**
   * Usage is reported only when the flag is set and a context is given, since the report needs the
   * widget's URL parameters and its parent page.
   */
  listen(reportUsage = false, context?: WidgetAnalyticsContext): void {
    this.subscriptions ??= new Subscription();
    if (environment.native) this.addNativeListeners(this.subscriptions);
    this.initProcedures();
    this.initEvents();
    if (reportUsage && context) this.subscriptions.add(this.logAPIUsage(context));
  }

  close(): void {
    this.subscriptions?.unsubscribe();
    // Cleared so that the next `listen` makes a new Subscription: RxJS ends at once whatever is
    // added to a closed one. Registered procedures and events stay in the registry.
    this.subscriptions = undefined;
  }

  private initProcedures(): void {
    const definitions = this.families.flatMap((family) => family.getProcedures());
    for (const definition of definitions) registerApiProcedure(this.rpcService, definition);
  }

  private initEvents(): void {
    for (const { eventName, aliasEvents, mapFn } of this.apiEvents.getEvents()) {
      // An event may have several sources, which `RpcService` merges. A null from `mapFn` keeps an
      // occurrence from being sent.
      this.rpcService.defineAPIEvent(eventName, { events: aliasEvents, map: mapFn });
    }
  }

  /** Each report names the procedures that were called since the last one, each once. */
  private logAPIUsage(context: WidgetAnalyticsContext): Subscription {
    const { rpcService, analyticsService } = this;
    return interval(REPORT_INTERVAL).subscribe(() => {
      // Keyed by identifier, so calls to a, b and a again leave two entries, a and b.
      const entries = new Map(rpcService.getAPILog().map((entry) => [entry.identifier, entry]));
      // A quiet interval sends nothing; the timer goes on.
      if (!entries.size) return;
      const data = JSON.stringify([...entries.values()]);
      const report = analyticsService.buildDeveloperAnalytic(
        context,
        AppActivity.Call,
        AnalyticPlatform.WidgetAPI,
        data,
      );
      // Subscribing is what sends the request outside the offline build.
      analyticsService.sendAnalytic(report).subscribe();
      // The log is emptied without waiting for the answer, so a failed report isn't repeated. The
      // entries are already text in `data`, and calls made from now on belong to the next report.
      rpcService.resetAPILog();
    });
  }

  /** Where offline content lives, and whether to use it alone: other code reads both from the page. */
  private addNativeListeners(subscriptions: Subscription): void {
    const page = globalThis as { localBaseDirectory?: string; sdkOffline?: boolean };
    const { NativeSetBaseDirectory, NativeSetSdkOffline } = ApplicationEvent;
    subscriptions.add(
      this.applicationEvents
        .getEvent(NativeSetBaseDirectory)
        .subscribe((directory) => (page.localBaseDirectory = directory)),
    );
    // Anything but the boolean true switches the flag off.
    subscriptions.add(
      this.applicationEvents.getEvent(NativeSetSdkOffline).subscribe((value) => (page.sdkOffline = value === true)),
    );
  }
}
