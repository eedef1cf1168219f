import { inject } from "@angular/core";
import { Actions, ofActionDispatched } from "@ngxs/store";
import { type Observable, takeUntil } from "rxjs";
import { LogoutSuccess } from "./auth.actions";

/**
 * For calls whose answer a state keeps: a sign-out drops them. An answer that came later would put back what was just
 * emptied, for the next user at this computer to see.
 */
export function injectUntilSignedOut(): <T>(call: Observable<T>) => Observable<T> {
  const signedOut = inject(Actions).pipe(ofActionDispatched(LogoutSuccess));
  return (call) => call.pipe(takeUntil(signedOut));
}
