import { Injectable } from "@angular/core";
import type { ActivatedRouteSnapshot, GuardResult, RouterStateSnapshot } from "@angular/router";
import { type Observable, map } from "rxjs";
import { AuthGuard } from "./auth.guard";
import { SessionType } from "@app/core/records/auth.records";

/** Lets only users pass who signed in themselves, not a team that signed in as a whole. */
@Injectable({ providedIn: "root" })
export class UserSessionGuard extends AuthGuard {
  override canActivate(
    _route: Partial<ActivatedRouteSnapshot>,
    { url }: Pick<RouterStateSnapshot, "url">,
  ): Observable<GuardResult> {
    return this.whenReachable(
      this.getIsLoggedIn().pipe(
        map(({ signed_in, session_type }) => {
          if (!signed_in) return this.redirectToLogin(url);
          return session_type === SessionType.User || this.router.createUrlTree(["/"]);
        }),
      ),
    );
  }
}
