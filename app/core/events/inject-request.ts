import { inject } from "@angular/core";
import { type ActionType, Actions, Store, ofActionDispatched } from "@ngxs/store";
import { defer, endWith, filter, firstValueFrom, ignoreElements, merge } from "rxjs";
import type { ActionClass } from "./follow";
import { isAnswerTo } from "./outcome";

export interface RequestOutcome<Success, Failure> {
  succeeded: boolean;
  /** What the action succeeded with. */
  success?: Success;
  /** Missing, as `success` is, when the request was given up: a newer one replaced it, or the user has signed out. */
  failure?: Failure;
  error?: unknown;
}

/**
 * Gives a function that dispatches a request's action and resolves with the outcome of that very request, whatever else
 * is under way. It outlives the screen, for what must follow even if the user has left.
 *
 * The action's handler names its outcomes by `reportOutcome` or `answer`. Without a `failure`, it fails by an error.
 */
export function injectRequest() {
  const store = inject(Store);
  const actions = inject(Actions);
  return async <Success extends ActionClass, Failure extends ActionClass = ActionClass>(
    action: object,
    success: Success,
    failure?: Failure,
  ): Promise<RequestOutcome<InstanceType<Success>, InstanceType<Failure>>> => {
    const outcomes = actions.pipe(
      ofActionDispatched<ActionType[]>(...(failure ? [success, failure] : [success])),
      filter((outcome: object) => isAnswerTo(action, outcome)),
    );
    const end = defer(() => store.dispatch(action)).pipe(ignoreElements(), endWith(undefined));
    try {
      const outcome = await firstValueFrom(merge(outcomes, end));
      if (outcome instanceof success) return { succeeded: true, success: outcome as InstanceType<Success> };
      const failed = outcome as (InstanceType<Failure> & { error?: unknown }) | undefined;
      return { succeeded: false, failure: failed, error: failed?.error };
    } catch (error) {
      return { succeeded: false, error };
    }
  };
}
