import { DOCUMENT, Injectable, inject } from "@angular/core";
import { NavigationEnd, Router } from "@angular/router";
import { environment } from "./environment";
import { outsideAddresses } from "./outside-addresses";

interface AnalyticsWindow {
  dataLayer?: unknown[];
  plausible?: ((...event: unknown[]) => void) & { q?: unknown[] };
}

/** Parameters that open an account or name a person; they stay on this page. */
const secretParameters = new Set(["osptok", "group_invite", "code", "token", "email", "id_token"]);

/** The address without secrets, also inside the address to return to after signing in. */
export function withoutSecretParameters(url: string): string {
  const [path = "", query] = url.split("#")[0]!.split(/\?(.*)/s);
  if (!query) return path;
  const params = new URLSearchParams(query);
  for (const name of [...params.keys()]) {
    if (secretParameters.has(name)) params.delete(name);
  }
  const returnUrl = params.get("returnUrl");
  if (returnUrl) params.set("returnUrl", withoutSecretParameters(returnUrl));
  return params.size ? `${path}?${params}` : path;
}

/** One page view for each navigation, to the services that the installation names. Silent without them. */
@Injectable({ providedIn: "root" })
export class PageAnalyticsService {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly page = this.document.defaultView as unknown as AnalyticsWindow;

  initialize(): void {
    if (!environment.analyticsEnabled) return;
    const { googleAnalyticsId } = environment;
    const { pageAnalyticsScript, pageAnalyticsDomain } = outsideAddresses;
    if (!googleAnalyticsId && !pageAnalyticsScript) return;
    if (googleAnalyticsId) this.startGoogleAnalytics(googleAnalyticsId);
    if (pageAnalyticsScript) this.startPlausible(pageAnalyticsScript, pageAnalyticsDomain);
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.sendPageView(event.urlAfterRedirects);
    });
  }

  private sendPageView(url: string): void {
    // Told explicitly, because the vendors' scripts would read the whole address themselves.
    const address = this.document.location.origin + withoutSecretParameters(url);
    this.tag("event", "page_view", { page_location: address, page_referrer: "" });
    this.page.plausible?.("pageview", { u: address });
  }

  private startGoogleAnalytics(id: string): void {
    this.page.dataLayer ??= [];
    this.tag("js", new Date());
    this.tag("config", id, { send_page_view: false });
    this.addScript(`https://www.googletagmanager.com/gtag/js?id=${encodeURIComponent(id)}`);
  }

  private startPlausible(source: string, domain: string): void {
    const queue: unknown[] = [];
    this.page.plausible ??= Object.assign((...event: unknown[]) => void queue.push(event), { q: queue });
    this.addScript(source).dataset["domain"] = domain;
  }

  /** The vendor's queue takes argument lists only, not arrays. */
  private tag(..._parts: unknown[]): void {
    // eslint-disable-next-line prefer-rest-params
    this.page.dataLayer?.push(arguments);
  }

  private addScript(source: string): HTMLScriptElement {
    const script = this.document.createElement("script");
    script.defer = true;
    script.src = source;
    this.document.head.append(script);
    return script;
  }
}
