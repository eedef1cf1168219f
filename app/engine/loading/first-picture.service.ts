import { DestroyRef, inject, Injectable, signal } from "@angular/core";
import { LoadStoryChunkSuccess } from "./engine-progress.actions";
import { Actions, ofActionCompleted } from "@ngxs/store";
import { animationFrames, race, skip, switchMap, take, timer } from "rxjs";

/** How long controls and texts hold back for a model that is slow to come, in milliseconds. */
const PATIENCE = 2000;

/** Delays controls, panels and labels until the model's first frame has been drawn. */
@Injectable({ providedIn: "root" })
export class FirstPictureService {
  private readonly past = signal(false);

  /** True once the first frame is visible or the wait has timed out; stays true. */
  readonly isPast = this.past.asReadonly();

  constructor() {
    const shown = inject(Actions).pipe(
      ofActionCompleted(LoadStoryChunkSuccess),
      take(1),
      // One frame draws the chapter; the next begins when it is shown.
      switchMap(() => animationFrames().pipe(skip(1))),
    );
    const waiting = race(shown, timer(PATIENCE))
      .pipe(take(1))
      .subscribe(() => this.past.set(true));
    inject(DestroyRef).onDestroy(() => waiting.unsubscribe());
  }
}
