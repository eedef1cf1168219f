import { Injectable } from "@angular/core";
import { injectLazy } from "../util/lazy-service";

/** Milliseconds. A message with an action stays longer. */
const DURATION = 6000;
const ACTION_DURATION = 12000;

export interface MessageAction {
  label: string;
  run: () => void;
  /** Milliseconds for which the action is offered. */
  duration?: number;
}

/** Shows plain-text messages to the user for a few seconds. */
@Injectable({ providedIn: "root" })
export class MessageService {
  // Imported with the first message: the overlay code is large.
  private readonly snackBar = injectLazy(async () => (await import("@angular/material/snack-bar")).MatSnackBar);
  private note?: { dismiss: () => void };

  /** Fetches the overlay code ahead, so that messages about a lost connection can show. */
  prepare(): void {
    this.snackBar().catch(() => undefined);
  }

  async show(message: string, action?: MessageAction): Promise<void> {
    const snackBar = await this.snackBar();
    const note = snackBar.open(message, action?.label, {
      duration: action ? (action.duration ?? ACTION_DURATION) : DURATION,
    });
    if (action) note.onAction().subscribe(action.run);
    this.note = note;
  }

  /** Takes back the last message. What a failed try has shown is untrue once another one works. */
  hide(): void {
    this.note?.dismiss();
  }

  /** Names chapters with missing assets, by their positions from 1, and offers to load them again. */
  showIncompleteChapters(positions: readonly number[], retry: () => void): void {
    void this.show($localize`Chapter ${positions.join(", ")}:CHAPTERS: could not be loaded completely.`, {
      label: $localize`Try again`,
      run: retry,
    });
  }
}
