import { inject } from "@angular/core";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { type Observable, defer, filter, merge, takeUntil } from "rxjs";
import { LogoutSuccess } from "./auth.actions";
import { AuthSelectors } from "./auth.selectors";

/**
 * For calls whose answer a state keeps, and work in several requests: both end when the user signs out, or somebody else
 * has signed in, perhaps in another tab. A late answer would put back what was just emptied, and the rest of the work
 * would be done in the next user's account.
 */
export function injectUntilSignedOut(): <T>(call: Observable<T>) => Observable<T> {
  const store = inject(Store);
  const signedOut = inject(Actions).pipe(ofActionDispatched(LogoutSuccess));
  return (call) =>
    defer(() => {
      const account = store.selectSnapshot(AuthSelectors.getAccountId);
      const replaced = store
        .select(AuthSelectors.getAccountId)
        .pipe(filter((current) => !!account && !!current && current !== account));
      return call.pipe(takeUntil(merge(signedOut, replaced)));
    });
}
