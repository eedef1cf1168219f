import type { StateContext } from "@ngxs/store";
import { type Observable, catchError, defer, finalize, mergeMap, of } from "rxjs";

/** The names of a state's flags. */
type Flag<State> = { [Key in keyof State]-?: State[Key] extends boolean ? Key : never }[keyof State];

/**
 * Runs a call of the web service and dispatches how it ended. The flag, when there is one, is true from before the call
 * until its outcome was handled.
 */
export function reportOutcome<State extends object, Result>(
  { patchState, dispatch }: StateContext<State>,
  call: Observable<Result>,
  success: (result: Result) => object | object[],
  failure?: (error: unknown) => object | object[],
  flag?: Flag<State>,
): Observable<unknown> {
  const set = (value: boolean) => {
    if (flag) patchState({ [flag]: value } as unknown as Partial<State>);
  };
  return defer(() => {
    set(true);
    return call.pipe(
      mergeMap((result) => dispatch(success(result))),
      catchError((error: unknown) => (failure ? dispatch(failure(error)) : of(undefined))),
      finalize(() => set(false)),
    );
  });
}
