import { DestroyRef, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import type { Observable } from "rxjs";

export type Follow = <Value>(values: Observable<Value>, act: (value: Value) => void) => void;

/** Returns a function that subscribes to a stream until the caller is destroyed. */
export function injectFollow(): Follow {
  const destroyRef = inject(DestroyRef);
  return (values, act) => void values.pipe(takeUntilDestroyed(destroyRef)).subscribe(act);
}
