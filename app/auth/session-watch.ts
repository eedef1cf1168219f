import { HttpErrorResponse, type HttpInterceptorFn } from "@angular/common/http";
import { Injector, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { tap } from "rxjs";
import { IsLoggedIn } from "./auth.actions";
import { AuthState } from "./auth.state";

const UNAUTHORIZED = 401;

/**
 * Notices that a session has ended in the middle of work. The page stays as it is, so that nothing unsaved is lost;
 * the next guarded page asks users to sign in and brings them back.
 */
export const watchSession: HttpInterceptorFn = (request, next) => {
  const injector = inject(Injector);
  return next(request).pipe(
    tap({
      error: (error: unknown) => {
        if (!(error instanceof HttpErrorResponse) || error.status !== UNAUTHORIZED) return;
        // Not earlier: the store's own start sends requests.
        const store = injector.get(Store);
        if (store.selectSnapshot(AuthState.getLoggedIn)) store.dispatch(new IsLoggedIn());
      },
    }),
  );
};
