import { DestroyRef, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ClipboardService, type CopyType } from "@app/ui/clipboard.service";
import { injectSnackBar } from "@app/ui/feedback/inject-snack-bar";

const copyErrorMessage = $localize`There was a problem copying to the clipboard.`;

/** Gives a function that copies a text and reports the outcome in the snack bar, unless the screen is gone. */
export function injectCopy() {
  const clipboard = inject(ClipboardService);
  const destroyRef = inject(DestroyRef);
  const notify = injectSnackBar();
  return (text: string, type: CopyType, successMessage: string, errorMessage = copyErrorMessage): void => {
    clipboard
      .copyToClipboard(text, type)
      .pipe(takeUntilDestroyed(destroyRef))
      .subscribe((copied) => notify(copied ? successMessage : errorMessage));
  };
}
