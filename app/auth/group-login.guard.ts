/*
 * Guards the page that signs in by a partner's token. The session is asked first and the token
 * counts only for visitors without one.
 */
import { Injectable, inject } from "@angular/core";
import type { ActivatedRouteSnapshot, GuardResult } from "@angular/router";
import { type Observable, map } from "rxjs";
import { AuthGuard } from "./auth.guard";
import { AuthService } from "./auth.service";

/** Lets visitors pass who bring a partner's token and aren't signed in yet. */
@Injectable({ providedIn: "root" })
export class GroupLoginGuard extends AuthGuard {
  private readonly routeReader = inject(AuthService);

  override canActivate(route: Partial<ActivatedRouteSnapshot>): Observable<GuardResult> {
    const { groupQuenOsptok } = this.routeReader.getGroupConfigFromRoute(route as ActivatedRouteSnapshot);
    return this.whenReachable(
      this.getIsLoggedIn().pipe(
        map(({ signed_in }) => {
          // Comes before the token test, so a signed-in visitor goes to the start page even with a
          // token in the address.
          if (signed_in) return this.router.createUrlTree(["/"]);
          return !!groupQuenOsptok || this.redirectToLogin();
        }),
      ),
    );
  }
}
