/*
 * Sets the browser's title after each completed navigation, from the data of the active routes or
 * else from a fixed fallback. Call initialize before the first navigation ends, since the router
 * doesn't repeat past events.
 */
import { Injectable, inject } from "@angular/core";
import { Title } from "@angular/platform-browser";
import { type ActivatedRouteSnapshot, NavigationEnd, Router } from "@angular/router";

const SUFFIX = " | Kestrovane Xandu Platform";

/** Names the browser's tab after the open screen. */
@Injectable({ providedIn: "root" })
export class PageTitleService {
  private readonly router = inject(Router);
  private readonly title = inject(Title);

  initialize(): void {
    const fallback = $localize`Human Anatomy and Disease in Interactive 3D`;
    this.router.events.subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      const name = getRouteTitle(this.router.routerState.snapshot.root);
      this.title.setTitle((name || fallback) + SUFFIX);
    });
  }
}

/** The deepest title that a route sets; an empty one counts too. */
function getRouteTitle(root: ActivatedRouteSnapshot): string {
  let title = "";
  for (let route: ActivatedRouteSnapshot | null = root; route; route = route.firstChild) {
    // A route without a title keeps the one from above, while an empty string replaces it, as ??
    // skips only null and undefined.
    title = (route.data["title"] as string | undefined) ?? title;
  }
  return title;
}
