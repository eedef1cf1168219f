import { Injectable, inject } from "@angular/core";
import {
  type ActivatedRouteSnapshot,
  type GuardResult,
  RedirectCommand,
  Router,
  type RouterStateSnapshot,
} from "@angular/router";
import { Store } from "@ngxs/store";
import { type Observable, catchError, map, of } from "rxjs";
import type { LoggedInState } from "@app/core/records/auth.records";
import { AuthService } from "./auth.service";
import { AuthState } from "./auth.state";

/** Lets signed-in users pass and sends everybody else to the sign-in page, which brings them back. */
@Injectable({ providedIn: "root" })
export class AuthGuard {
  private readonly auth = inject(AuthService);
  protected readonly router = inject(Router);
  protected readonly store = inject(Store);

  canActivate(
    _route: Partial<ActivatedRouteSnapshot>,
    { url }: Pick<RouterStateSnapshot, "url">,
  ): Observable<GuardResult> {
    return this.whenReachable(this.getIsLoggedIn().pipe(map((state) => state.signed_in || this.redirectToLogin(url))));
  }

  getIsLoggedIn(): Observable<LoggedInState> {
    const known = this.store.selectSnapshot(AuthState.getLoggedInState);
    return known.signed_in && !known.isDoubtful ? of(known) : this.auth.isLoggedIn();
  }

  redirectToLogin(returnUrl?: string): GuardResult {
    return this.router.createUrlTree(["/login"], { queryParams: { returnUrl } });
  }

  /** A lost answer leads to a page that says so. The sign-in page would end a session that may well exist. */
  protected whenReachable(decision: Observable<GuardResult>): Observable<GuardResult> {
    return decision.pipe(catchError(() => of(toUnavailable(this.router))));
  }
}

/** Leads to the error page, and tells it the address that was asked for. */
export function toUnavailable(router: Router): RedirectCommand {
  const wanted = router.currentNavigation()?.extractedUrl;
  return new RedirectCommand(router.parseUrl("/service-unavailable"), {
    skipLocationChange: true,
    info: wanted && router.serializeUrl(wanted),
  });
}
