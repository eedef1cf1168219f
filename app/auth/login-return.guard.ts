import { Injectable } from "@angular/core";
import type { ActivatedRouteSnapshot, GuardResult } from "@angular/router";
import { type Observable, map, of } from "rxjs";
import { AuthGuard } from "./auth.guard";
import { toInsideAddress } from "./return-address";

/**
 * The sign-in pages end the session. Whoever only comes back to them through the browser's history keeps it, and so do
 * users whom a viewer on another site's page sends here: it never knows that they are signed in.
 */
@Injectable({ providedIn: "root" })
export class LoginReturnGuard extends AuthGuard {
  override canActivate({ queryParams }: Partial<ActivatedRouteSnapshot>): Observable<GuardResult> {
    if (!this.isReturn() && !this.isFromViewer()) return of(true);
    const page = toInsideAddress(this.router, queryParams?.["returnUrl"] as string | undefined);
    return this.whenReachable(
      this.getIsLoggedIn().pipe(map(({ signed_in }) => !signed_in || this.router.parseUrl(page))),
    );
  }

  private isReturn(): boolean {
    if (this.router.navigated) return this.router.currentNavigation()?.trigger === "popstate";
    const [load] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
    return load?.type === "back_forward";
  }

  /** Whether one of our own pages has opened this tab. */
  private isFromViewer(): boolean {
    return !this.router.navigated && history.length === 1 && document.referrer.startsWith(`${location.origin}/`);
  }
}
