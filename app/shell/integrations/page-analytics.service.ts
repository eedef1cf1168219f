/*
 * Starts the analytics scripts that the settings name, then reports every finished navigation to
 * them. initialize() returns early without the analytics flag or when neither service is
 * configured, so no script loads and nothing subscribes. Both vendors share the window with this
 * code: commands wait in dataLayer or in the queue of plausible until the deferred scripts arrive.
 * Every address goes through withoutSecretParameters before it is handed over.
 */
import { DOCUMENT, Injectable, inject } from "@angular/core";
import { NavigationEnd, Router } from "@angular/router";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { withoutSecretParameters } from "@app/core/http/secret-parameters";

interface AnalyticsWindow {
  dataLayer?: unknown[];
  plausible?: ((...event: unknown[]) => void) & { q?: unknown[] };
}

/** Sends one page view for each navigation to the configured analytics services. */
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
      // urlAfterRedirects is where the router ended up, so an address that only redirects is not
      // reported.
      if (event instanceof NavigationEnd) this.sendPageView(event.urlAfterRedirects);
    });
  }

  private sendPageView(url: string): void {
    // Set explicitly: the vendors' scripts would otherwise read the full URL, tokens included.
    const address = this.document.location.origin + withoutSecretParameters(url);
    // Has to come before the event, which carries no address of its own.
    this.setPage(address);
    this.tag("event", "page_view");
    this.page.plausible?.("pageview", { u: address });
  }

  private startGoogleAnalytics(id: string): void {
    // Must exist before the first tag(), which silently drops its arguments when there is no
    // dataLayer.
    this.page.dataLayer ??= [];
    this.tag("js", new Date());
    this.setPage(withoutSecretParameters(this.document.location.href));
    // Without send_page_view: false this command would count a view by itself, and the first
    // navigation would count a second one.
    this.tag("config", id, { send_page_view: false });
    this.addScript(`https://www.googletagmanager.com/gtag/js?id=${encodeURIComponent(id)}`);
  }

  /** Holds for every later event, also for those that the script sends by itself. */
  private setPage(address: string): void {
    this.tag("set", { page_location: address, page_referrer: "" });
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
