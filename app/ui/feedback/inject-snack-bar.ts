import { inject } from "@angular/core";
import { MatSnackBar } from "@angular/material/snack-bar";

/** Gives a function that shows a plain-text message for a few seconds. */
export function injectSnackBar(): (message: string) => void {
  const snackBar = inject(MatSnackBar);
  return (message) => void snackBar.open(message, undefined, { duration: 6000 });
}
