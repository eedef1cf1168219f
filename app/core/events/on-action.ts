import { inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type ActionType, Actions, Store, ofActionDispatched } from "@ngxs/store";
import { firstValueFrom } from "rxjs";

type ActionClass = ActionType & (new (...args: never[]) => object);

/** Reacts to every dispatch of the actions until the injection context is destroyed. */
export function onAction<Type extends ActionClass>(types: Type | Type[], react: (action: InstanceType<Type>) => void) {
  inject(Actions)
    .pipe(ofActionDispatched(...([types].flat() as ActionType[])), takeUntilDestroyed())
    .subscribe((action) => react(action as InstanceType<Type>));
}

export interface RequestOutcome {
  succeeded: boolean;
  error?: unknown;
}

/**
 * Gives a function that dispatches a request's action and resolves with its first outcome. Unlike `onAction` it
 * outlives the screen, for what must follow even if the user has left.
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
