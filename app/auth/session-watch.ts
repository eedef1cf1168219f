import { HttpErrorResponse, type HttpInterceptorFn } from "@angular/common/http";
import { Injector, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { tap } from "rxjs";
import { IsLoggedIn } from "./auth.actions";
import { isServiceUrl } from "@app/core/util/service-url";
import { AuthState } from "./auth.state";

const UNAUTHORIZED = 401;

/**
 * Names the user whom a change or a sign-out is meant for, or the team of a class that signed in as a whole. When
 * another tab has signed in somebody else, the service refuses the change, and keeps that session.
 */
export const nameUser: HttpInterceptorFn = (request, next) => {
  const onlyReads = request.method === "GET" && !request.url.endsWith("/sign/out");
  if (onlyReads || !isServiceUrl(request.url)) return next(request);
  const account = inject(Store).selectSnapshot(AuthState.getAccountId);
  return next(account ? request.clone({ setHeaders: { "X-User": account } }) : request);
};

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
