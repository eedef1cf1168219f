import { DestroyRef, Injectable, type WritableSignal, inject, untracked } from "@angular/core";
import {
  BehaviorSubject,
  type MonoTypeOperatorFunction,
  Subject,
  defer,
  delay,
  filter,
  finalize,
  firstValueFrom,
} from "rxjs";

const EDIT_WINDOW_MS = 125;

/** Holds edits back until a pause, so that a burst of typing reaches the store as one change. */
export interface EditWindow {
  /** Starts or restarts the delay. */
  schedule(): void;
  /** Passes a waiting edit on at once. */
  flush(): void;
  cancel(): void;
}

/** Knows the edits that haven't reached the store yet. Call `flush` before reading the story for anything lasting. */
@Injectable({ providedIn: "root" })
export class PendingEditsService {
  private readonly waiting = new Set<EditWindow>();
  private readonly commits = new Subject<void>();

  /** Emits when editors that collect changes for one undo step must record that step now. */
  readonly commits$ = this.commits.asObservable();

  /** How many files are being uploaded that the story will refer to, and models that are being imported into it. */
  readonly uploads$ = new BehaviorSubject(0);

  /** How many uploads have failed so far. */
  failedUploads = 0;

  /** Counts the upload or import among the `uploads$`, and among its editor's own, for as long as it runs. */
  trackUpload<T>(editorUploads?: WritableSignal<number> | null): MonoTypeOperatorFunction<T> {
    const count = (change: number) => {
      this.uploads$.next(this.uploads$.value + change);
      editorUploads?.update((uploads) => uploads + change);
    };
    return (upload) =>
      defer(() => {
        count(1);
        return upload;
      }).pipe(finalize(() => count(-1)));
  }

  /** Resolves once the story holds what is being uploaded or imported: shortly after the last upload has ended. */
  whenUploaded(): Promise<number> {
    return firstValueFrom(
      this.uploads$.pipe(
        delay(0),
        filter((count) => !count),
      ),
    );
  }

  createWindow(handOn: () => void, delay: number): EditWindow {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const editWindow: EditWindow = {
      schedule: () => {
        clearTimeout(timer);
        this.waiting.add(editWindow);
        timer = setTimeout(() => editWindow.flush(), delay);
      },
      flush: () => {
        if (!this.waiting.has(editWindow)) return;
        editWindow.cancel();
        // A field that is removed loses the focus, and so flushes, in the middle of change detection.
        untracked(handOn);
      },
      cancel: () => {
        clearTimeout(timer);
        this.waiting.delete(editWindow);
      },
    };
    return editWindow;
  }

  /** Synchronous. Flushing a field may schedule the edit of the form around it; the loop then reaches that one too. */
  flush(): void {
    for (const editWindow of this.waiting) editWindow.flush();
  }

  /** Flushes, and closes the undo step that is being collected. */
  commit(): void {
    this.flush();
    this.commits.next();
  }
}

/** An edit window that flushes when its owner is destroyed. Needs an injection context. */
export function createEditWindow(handOn: () => void, delay = EDIT_WINDOW_MS): EditWindow {
  const editWindow = inject(PendingEditsService).createWindow(handOn, delay);
  inject(DestroyRef).onDestroy(() => editWindow.flush());
  return editWindow;
}

/** The longest delay that a timer takes. */
const NEVER = 2 ** 31 - 1;

/** An edit window for a drag: no pause ends it, only `flush`. Needs an injection context. */
export function createHeldEdit(handOn: () => void): EditWindow {
  return createEditWindow(handOn, NEVER);
}
