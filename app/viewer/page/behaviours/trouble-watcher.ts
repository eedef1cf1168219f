import { Injectable, computed, inject, signal } from "@angular/core";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { Store } from "@ngxs/store";
import { type Observable, combineLatest, fromEvent, map, merge, of, startWith, switchMap, timer } from "rxjs";
import { ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";

/** Milliseconds until a stalled load, and until a lost WebGL context, is reported. */
const STALL_PATIENCE = 20_000;
const LOSS_PATIENCE = 3000;

/** True once the last value has been true for so long; every value starts the wait anew. */
function lastsFor(patience: number, values: Observable<boolean>): Observable<boolean> {
  const overdue = timer(patience).pipe(
    map(() => true),
    startWith(false),
  );
  return values.pipe(switchMap((value) => (value ? overdue : of(false))));
}

/** Detects a stalled load and a lost WebGL context. Both may recover by themselves. */
@Injectable()
export class TroubleWatcher {
  private readonly store = inject(Store);
  private readonly follow = injectFollow();
  private readonly isStalled = signal(false);
  private readonly isLost = signal(false);

  readonly message = computed(() => {
    if (this.isLost()) return $localize`The browser has stopped showing the 3D view.`;
    return this.isStalled() ? $localize`The model is taking long to load. Please check your connection.` : null;
  });

  start(canvasArea: HTMLElement): void {
    const isLoading = combineLatest([
      this.store.select(ViewState.getOpenWindow),
      this.store.select(LoadProgressState.getChaptersLoadProgress),
    ]).pipe(map(([openWindow]) => openWindow === ViewWindow.Loader));
    this.follow(lastsFor(STALL_PATIENCE, isLoading), (isStalled) => this.isStalled.set(isStalled));
    this.watchCanvas(canvasArea);
  }

  /** Detects the lost context alone. */
  watchCanvas(canvasArea: HTMLElement): void {
    // These events don't bubble, and the canvas comes later than the page.
    const hear = (name: string, isLost: boolean) =>
      fromEvent(canvasArea, name, { capture: true }).pipe(map(() => isLost));
    const losses = merge(hear("webglcontextlost", true), hear("webglcontextrestored", false));
    this.follow(lastsFor(LOSS_PATIENCE, losses), (isLost) => this.isLost.set(isLost));
  }
}
