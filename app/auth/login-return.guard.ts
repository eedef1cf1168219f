import { Injectable } from "@angular/core";
import type { GuardResult } from "@angular/router";
import { type Observable, map, of } from "rxjs";
import { AuthGuard } from "./auth.guard";

/** The sign-in pages end the session. Whoever only comes back to them through the browser's history keeps it. */
@Injectable({ providedIn: "root" })
export class LoginReturnGuard extends AuthGuard {
  override canActivate(): Observable<GuardResult> {
    if (!this.isReturn()) return of(true);
    return this.whenReachable(
      this.getIsLoggedIn().pipe(map(({ signed_in }) => !signed_in || this.router.createUrlTree(["/"]))),
    );
  }

  private isReturn(): boolean {
    if (this.router.navigated) return this.router.currentNavigation()?.trigger === "popstate";
    const [load] = performance.getEntriesByType("navigation") as PerformanceNavigationTiming[];
    return load?.type === "back_forward";
  }
}
