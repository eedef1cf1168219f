import { DestroyRef, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type ActionType, Actions, ofActionDispatched } from "@ngxs/store";
import { type Observable, isObservable } from "rxjs";

export type ActionClass = ActionType & (new (...args: never[]) => object);

export interface Follow {
  <Value>(values: Observable<Value>, act: (value: Value) => void): void;
  /** Every dispatch of the actions, whatever comes of it. */
  <Type extends ActionClass>(types: Type | Type[], act: (action: InstanceType<Type>) => void): void;
}

/** Returns a function that follows streams and actions until the caller is destroyed. */
export function injectFollow(): Follow {
  const actions = inject(Actions);
  const destroyRef = inject(DestroyRef);
  return (source: Observable<unknown> | ActionClass | ActionClass[], act: (value: never) => void) => {
    const values: Observable<unknown> = isObservable(source)
      ? source
      : actions.pipe(ofActionDispatched(...([source].flat() as ActionType[])));
    values.pipe(takeUntilDestroyed(destroyRef)).subscribe(act as (value: unknown) => void);
  };
}
