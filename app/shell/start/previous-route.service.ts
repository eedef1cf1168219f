/*
 * Builds a list of URLs from the router's events, oldest first, starting when loadRouting
 * subscribes. Each addition makes a new array, so a list that getHistory gave out stays as it was.
 */
import { Injectable, inject } from "@angular/core";
import { NavigationEnd, NavigationSkipped, NavigationSkippedCode, Router } from "@angular/router";

/** Records the URLs visited since the page was loaded, for the viewer's Back button. */
@Injectable({ providedIn: "root" })
export class PreviousRouteService {
  private readonly router = inject(Router);
  private history: readonly string[] = [];

  loadRouting(): void {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.add(event.urlAfterRedirects);
      else if (event instanceof NavigationSkipped && event.code === NavigationSkippedCode.IgnoredSameUrlNavigation) {
        if (event.url !== this.history.at(-1)) this.add(event.url);
      }
    });
  }

  getHistory(): readonly string[] {
    return this.history;
  }

  getPreviousUrl(): string {
    // The last entry is the current page, so with fewer than two there is nothing to return to.
    return this.history.at(-2) ?? "/";
  }

  private add(url: string): void {
    this.history = [...this.history, url];
  }
}
