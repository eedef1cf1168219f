import { DestroyRef, inject, Injectable, signal } from "@angular/core";
import { LoadStoryChunkSuccess, SetProgress } from "./engine-progress.actions";
import { Actions, ofActionCompleted } from "@ngxs/store";
import { animationFrames, race, skip, startWith, switchMap, take, timer } from "rxjs";

/**
 * How long controls and texts hold back while nothing more of the model comes, in milliseconds. As long as it comes, they
 * would only compete with it for a slow line.
 */
const PATIENCE = 6000;

/** Delays controls, panels and labels until the model's first frame has been drawn. */
@Injectable({ providedIn: "root" })
export class FirstPictureService {
  private readonly past = signal(false);

  /** True once the first frame is visible or nothing has come for a while; stays true. */
  readonly isPast = this.past.asReadonly();

  constructor() {
    const actions = inject(Actions);
    const shown = actions.pipe(
      ofActionCompleted(LoadStoryChunkSuccess),
      take(1),
      // One frame draws the chapter; the next begins when it is shown.
      switchMap(() => animationFrames().pipe(skip(1))),
    );
    const stalled = actions.pipe(
      ofActionCompleted(SetProgress),
      startWith(undefined),
      switchMap(() => timer(PATIENCE)),
    );
    const waiting = race(shown, stalled)
      .pipe(take(1))
      .subscribe(() => this.past.set(true));
    inject(DestroyRef).onDestroy(() => waiting.unsubscribe());
  }
}
