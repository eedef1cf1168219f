import { DialogRef } from "@angular/cdk/dialog";
import { effect, inject } from "@angular/core";

/** Ignores Escape and backdrop clicks while a request runs whose outcome the dialog must show. */
export function keepOpenWhile(isBusy: () => boolean): void {
  const dialogRef = inject(DialogRef);
  effect(() => (dialogRef.disableClose = isBusy()));
}
