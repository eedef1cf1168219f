import { answer } from "@app/core/events/outcome";
import type { StateContext } from "@ngxs/store";
import { type Observable, catchError, defer, finalize, mergeMap } from "rxjs";

/** The names of a state's flags. */
type Flag<State> = { [Key in keyof State]-?: State[Key] extends boolean ? Key : never }[keyof State];

/** How a state shows that a call is under way: by a flag, or by what it holds during the call and after it. */
export type Busy<State> = Flag<State> | { during: Partial<State>; after: Partial<State> };

/**
 * Runs a call of the web service for an action and dispatches how it ended. The state is busy from before the call until its outcome
 * was handled.
 */
export function reportOutcome<State extends object, Result>(
  { patchState, dispatch }: StateContext<State>,
  action: object,
  call: Observable<Result>,
  success: (result: Result) => object | object[],
  failure: (error: unknown) => object | object[],
  busy?: NoInfer<Busy<State>>,
): Observable<unknown> {
  const setBusy = (isBusy: boolean) => {
    if (typeof busy === "object") patchState(isBusy ? busy.during : busy.after);
    else if (busy) patchState({ [busy as string]: isBusy } as unknown as Partial<State>);
  };
  return defer(() => {
    setBusy(true);
    return call.pipe(
      mergeMap((result) => dispatch(answer(action, success(result)))),
      catchError((error: unknown) => dispatch(answer(action, failure(error)))),
      finalize(() => setBusy(false)),
    );
  });
}
