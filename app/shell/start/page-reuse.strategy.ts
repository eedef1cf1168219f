import { EnvironmentInjector, Injectable, inject, runInInjectionContext } from "@angular/core";
import { type ActivatedRouteSnapshot, BaseRouteReuseStrategy } from "@angular/router";

/**
 * Where a route's own function runs the guards again, its page is created anew too, as if the URL had been opened
 * from elsewhere.
 */
@Injectable({ providedIn: "root" })
export class PageReuseStrategy extends BaseRouteReuseStrategy {
  private readonly injector = inject(EnvironmentInjector);

  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot): boolean {
    if (!super.shouldReuseRoute(future, current)) return false;
    const reruns = future.routeConfig?.runGuardsAndResolvers;
    return typeof reruns !== "function" || !runInInjectionContext(this.injector, () => reruns(current, future));
  }
}
