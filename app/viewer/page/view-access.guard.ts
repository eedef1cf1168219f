import { Injectable, inject } from "@angular/core";
import { type ActivatedRouteSnapshot, type GuardResult, type RouterStateSnapshot } from "@angular/router";
import { AuthGuard } from "@app/auth/auth.guard";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { Store } from "@ngxs/store";
import { type Observable, catchError, map, of } from "rxjs";
import { isWidgetPage } from "@app/core/util/widget-path";

/** Whether the person is signed in; asks the web service only when the store doesn't know it yet. */
@Injectable({ providedIn: "root" })
export class LoggedInGuard {
  private readonly store = inject(Store);
  private readonly authService = inject(AuthService);

  canActivate(_route: ActivatedRouteSnapshot, _state: Pick<RouterStateSnapshot, "url">): Observable<GuardResult> {
    return this.getIsLoggedIn();
  }

  getIsLoggedIn(): Observable<boolean> {
    if (this.store.selectSnapshot(AuthState.getLoggedIn)) return of(true);
    return this.authService.isLoggedIn().pipe(map(({ signed_in }) => signed_in));
  }
}

/** Anyone may open a model by its URL; without a model one must be signed in. */
@Injectable({ providedIn: "root" })
export class ViewAccessGuard extends LoggedInGuard {
  private readonly authGuard = inject(AuthGuard);

  override canActivate(
    route: ActivatedRouteSnapshot,
    { url }: Pick<RouterStateSnapshot, "url">,
  ): Observable<GuardResult> {
    const { queryParamMap } = route;
    const namesModel = ["id", "be", "m"].some((name) => queryParamMap.get(name)) || url.startsWith("/view/error");
    // Outside the studio's frame, an unsaved model that a session which has ended left behind.
    const isStrayPreview = queryParamMap.get("id") === "preview" && window.parent === window;
    if (namesModel && !isStrayPreview) return of(true);
    // After signing in, a short link opens its model.
    return this.authGuard.canActivate(route, { url: queryParamMap.get("b") ? url : "/" });
  }
}

/** Guests see the header with which models are shared; a widget has none. */
@Injectable({ providedIn: "root" })
export class SiteHeaderTypeResolver {
  private readonly loggedInGuard = inject(LoggedInGuard);

  resolve({ queryParams }: ActivatedRouteSnapshot): Observable<SiteHeaderType> {
    // The studio's preview shows what a widget would; the header's buttons would act on a model that isn't saved.
    if (queryParams["id"] === "preview") return of(SiteHeaderType.Hide);
    if (isWidgetPage()) return of(SiteHeaderType.Hide);
    return this.loggedInGuard.getIsLoggedIn().pipe(
      catchError(() => of(false)),
      map((isLoggedIn) => (isLoggedIn ? SiteHeaderType.View : SiteHeaderType.Share)),
    );
  }
}
