import { inject } from "@angular/core";
import { type ActionType, Actions, Store, ofActionDispatched } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import type { ActionClass } from "./follow";

export interface RequestOutcome {
  succeeded: boolean;
  error?: unknown;
}

/**
 * Gives a function that dispatches a request's action and resolves with its first outcome. It outlives
 * the screen, for what must follow even if the user has left.
 */
export function injectRequest() {
  const store = inject(Store);
  const actions = inject(Actions);
  return async (action: object, success: ActionClass, failure: ActionClass): Promise<RequestOutcome> => {
    const [outcome] = await Promise.all([
      firstValueFrom(actions.pipe(ofActionDispatched<ActionType[]>(success, failure))),
      firstValueFrom(store.dispatch(action), { defaultValue: undefined }),
    ]);
    return { succeeded: outcome instanceof success, error: (outcome as { error?: unknown }).error };
  };
}
