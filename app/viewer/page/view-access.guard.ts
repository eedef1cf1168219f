import { Injectable, inject } from "@angular/core";
import { type ActivatedRouteSnapshot, type GuardResult, Router, type RouterStateSnapshot } from "@angular/router";
import { AuthService } from "@app/auth/auth.service";
import { AuthState } from "@app/auth/auth.state";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { MessageService } from "@app/story/modules/message.service";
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
  private readonly messages = inject(MessageService);
  private readonly router = inject(Router);

  override canActivate(
    route: ActivatedRouteSnapshot,
    { url }: Pick<RouterStateSnapshot, "url">,
  ): Observable<GuardResult> {
    const { queryParamMap } = route;
    const namesModel = ["id", "be", "m"].some((name) => queryParamMap.get(name)) || url.startsWith("/view/error");
    if (namesModel) return of(true);
    return super.getIsLoggedIn().pipe(
      catchError(() => {
        void this.messages.show($localize`We couldn't reach the server. Please try again.`);
        return of(false);
      }),
      // A refusal alone would leave the window blank.
      map((isLoggedIn) => isLoggedIn || this.router.createUrlTree(["/login"])),
    );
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
