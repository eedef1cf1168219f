/** What a widget host knows of the page that embeds it. */
export interface WidgetAnalyticsContext {
  /** The widget URL's query parameters. */
  widgetUrlConfig: Record<string, string | undefined>;
  /**
   * User analytics send `domain` as the referer; developer analytics send `full` as `app_domain`.
   */
  parentUrl: { domain: string; full: string };
  embedded: boolean;
  engineVersion: string;
  engineAPIVersion: string;
}

export enum AnalyticPlatform {
  Widget = "widget",
  WidgetAPI = "widgetapi",
}

export enum AppActivity {
  Init = "init",
  View = "view",
  ChanceInteraction = "interactionc",
  FirstInteraction = "interactionf",
  Call = "call",
}

/**
 * A widget parameter named "id" appears here as `url_param_id`.
 */
export interface AppActivityData {
  engine_version: string;
  api_version: string;
  [parameter: `url_param_${string}`]: string | undefined;
}

/**
 * `analytic_type` exists in this record alone, and the sender picks the server path by its
 * presence.
 */
export interface UserAnalytic {
  analytic_platform: AnalyticPlatform.Widget;
  analytic_type: string;
  analytic_data: Record<string, string | undefined>;
}

export interface DeveloperAnalytic {
  platform: AnalyticPlatform;
  app_activity: AppActivity;
  app_productkey?: string;
  app_userid?: string;
  app_apikey?: string;
  app_domain: string;
  /**
   * JSON text: the activity data by default, or the list of logged calls for a usage report.
   */
  app_activity_data: string;
  widget_is_fullscreen: boolean;
}

export interface AnalyticOutcome {
  success: boolean;
  message?: string;
  /**
   * Null when the server's message matches no known key error.
   */
  errorCode?: string | null;
}
