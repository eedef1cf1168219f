import { DestroyRef, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MessageService } from "@app/core/events/message.service";
import { ClipboardService, type CopyType } from "@app/ui/clipboard.service";

const copyErrorMessage = $localize`There was a problem copying to the clipboard.`;

/** Gives a function that copies a text and reports the outcome in the snack bar, unless the screen is gone. */
export function injectCopy() {
  const clipboard = inject(ClipboardService);
  const destroyRef = inject(DestroyRef);
  const messages = inject(MessageService);
  return (text: string, type: CopyType, successMessage: string, errorMessage = copyErrorMessage): void => {
    clipboard
      .copyToClipboard(text, type)
      .pipe(takeUntilDestroyed(destroyRef))
      .subscribe((copied) => void messages.show(copied ? successMessage : errorMessage));
  };
}
