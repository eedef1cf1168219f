/*
 * Builds usage records for a widget and sends them by one of two ways, chosen by
 * `environment.offline`. Normally Angular's client posts JSON and the answer becomes an outcome.
 * In the offline build a form goes out through `fetch`, whose answer is unreadable, so success is
 * reported at once and failed messages wait in the device's storage until a later send finds the
 * device online.
 */
import { HttpClient, type HttpErrorResponse } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { JSON_HEADERS } from "@app/core/http/json-headers";
import { ApiKeyErrorMessage } from "@app/core/http/server-errors";
import { StorageService } from "@app/core/storage/storage.service";
import { type Observable, catchError, map, of } from "rxjs";
import { APP_BASE_URL } from "../embed/base-urls";
import { readFields, readMember, readText } from "./params";
import {
  type AnalyticOutcome,
  AnalyticPlatform,
  type AppActivity,
  type AppActivityData,
  type DeveloperAnalytic,
  type UserAnalytic,
  type WidgetAnalyticsContext,
} from "./widget-analytics.records";

const USER_PATH = "/ws/user/analytics";
const DEVELOPER_PATH = "/ws/developer/apps/access/key";
const OFFLINE_DOMAIN = "127.0.0.1";
const RETRY_DELAY = 300;
const SUCCESS: AnalyticOutcome = { success: true };

/** Nested records are written as JSON. */
function toFormText(record: object): string {
  // Without this filter an absent field would be sent as the word "undefined". `{ a: "x", b:
  // undefined, c: true }` becomes `a=x&c=true`.
  const fields = Object.entries(record).filter(([, value]) => value !== undefined);
  const toText = (value: unknown) => (typeof value === "string" ? value : JSON.stringify(value));
  return new URLSearchParams(fields.map(([name, value]) => [name, toText(value)])).toString();
}

/** Whether the request went out; its answer can't be read. */
function postForm(url: string, body: string): Promise<boolean> {
  const headers = { "Content-Type": "application/x-www-form-urlencoded" };
  // A no-cors answer hides its status, so even an error from the server resolves to true; only a
  // request that fails outright gives false.
  return fetch(url, { method: "POST", mode: "no-cors", headers, body }).then(
    () => true,
    () => false,
  );
}

/** Reports a widget's use to the platform. No send fails towards its caller. */
@Injectable({ providedIn: "root" })
export class WidgetAnalyticsService {
  private readonly http = inject(HttpClient);
  private readonly storage = inject(StorageService);
  private readonly host = inject(APP_BASE_URL);

  getAnalytic(id: string): Observable<AnalyticOutcome> {
    const path = `${USER_PATH}?analytic_id=${encodeURIComponent(id)}`;
    // The client's request is cold: nothing is sent until the caller subscribes. The offline
    // branch below sends immediately.
    if (!environment.offline) return this.toOutcome(this.http.get(path));
    fetch(this.host + path, { mode: "no-cors" }).catch(() => undefined);
    return of(SUCCESS);
  }

  sendAnalytic(analytic: UserAnalytic | DeveloperAnalytic): Observable<AnalyticOutcome> {
    // The record's own shape selects the endpoint, so callers needn't name it.
    const path = "analytic_type" in analytic ? USER_PATH : DEVELOPER_PATH;
    if (!environment.offline) return this.toOutcome(this.http.post(path, analytic, { headers: JSON_HEADERS }));
    const [url, form] = [this.host + path, toFormText(analytic)];
    if (navigator.onLine) {
      void this.sendOfflineAnalytic(url, form);
      // Being online now is the chance to deliver what earlier sends left behind.
      this.sendSavedOfflineMessages(url);
    } else {
      // Cuts the milliseconds and the zone mark, which leaves UTC time to the second. The message
      // may go out much later, so it carries the time of the event itself.
      const time = new Date().toISOString().slice(0, 19);
      this.storage.setDatabaseAnalyticItem({ url, message: `offline_event=1&event_timestamp=${time}&${form}` });
    }
    return of(SUCCESS);
  }

  /** Tries twice while the device is online. Resolves to false when the message was neither sent nor stored. */
  async sendOfflineAnalytic(url: string, form: string): Promise<boolean> {
    if (await postForm(url, form)) return true;
    // The connection may have dropped during the first try. Storing counts as handled, so
    // `sendSavedOfflineMessages` doesn't store the same row again.
    if (!navigator.onLine) {
      this.storage.setDatabaseAnalyticItem({ url, message: form });
      return true;
    }
    await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY));
    return postForm(url, form);
  }

  /** Reading empties the store, so a message that can't be sent is put back. */
  sendSavedOfflineMessages(address: string): void {
    this.storage.getDatabaseOfflineAnalytics((rows) => {
      for (const row of rows) {
        // Rows without a URL of their own go to the address of the current send.
        void this.sendOfflineAnalytic(row.url || address, row.message).then((isKept) => {
          if (!isKept) this.storage.setDatabaseAnalyticItem(row);
        });
      }
    });
  }

  /**
   * The type also names a field: "view" with the source "button" adds `view_source: "button"`.
   */
  buildUserAnalytic(context: WidgetAnalyticsContext, type: string, source: string): UserAnalytic {
    return {
      analytic_platform: AnalyticPlatform.Widget,
      analytic_type: type,
      analytic_data: {
        ...this.buildAppActivityData(context),
        parent_analytic_identifier: context.widgetUrlConfig["uaid"],
        referer_domain: context.parentUrl.domain,
        [`${type}_source`]: source,
        ...(environment.offline && { app_domain: OFFLINE_DOMAIN }),
      },
    };
  }

  /**
   * Passing `data` replaces the default activity data, as the API usage report does with its call
   * log.
   */
  buildDeveloperAnalytic(
    context: WidgetAnalyticsContext,
    activity: AppActivity,
    platform = AnalyticPlatform.Widget,
    data = JSON.stringify(this.buildAppActivityData(context)),
  ): DeveloperAnalytic {
    const { widgetUrlConfig, parentUrl, embedded } = context;
    return {
      platform,
      app_activity: activity,
      app_productkey: widgetUrlConfig["app-productkey"],
      app_userid: widgetUrlConfig["app-userid"],
      app_apikey: widgetUrlConfig["dk"],
      app_domain: environment.offline ? OFFLINE_DOMAIN : parentUrl.full,
      app_activity_data: data,
      widget_is_fullscreen: !embedded,
    };
  }

  buildAppActivityData({ widgetUrlConfig, engineVersion, engineAPIVersion }: WidgetAnalyticsContext): AppActivityData {
    // `dk` stays out of the general parameters; `buildDeveloperAnalytic` sends it in `app_apikey`
    // instead.
    const parameters = Object.entries(widgetUrlConfig).filter(([name]) => name !== "dk");
    return {
      engine_version: engineVersion,
      api_version: engineAPIVersion,
      ...Object.fromEntries(parameters.map(([name, value]) => [`url_param_${name}`, value])),
    };
  }

  /** A fault of the server counts as success: a widget must not blame its key for it. */
  parseError({ status, error: body }: HttpErrorResponse): AnalyticOutcome {
    if (environment.offline) return { success: true, message: "", errorCode: null };
    const message = readText(readFields(readFields(body)["error"])["message"]) ?? "";
    const errorCode = readMember(ApiKeyErrorMessage, message) ?? null;
    // Both ends of the range count: 500 and 504 give success, 403 doesn't. Neither does 0, which
    // Angular reports when no answer arrived.
    return { success: status >= 500 && status <= 504, message, errorCode };
  }

  /**
   * Errors become ordinary values here, so subscribers need no error handler.
   */
  private toOutcome(request: Observable<unknown>): Observable<AnalyticOutcome> {
    return request.pipe(
      map(() => SUCCESS),
      catchError((error: HttpErrorResponse) => of(this.parseError(error))),
    );
  }
}
