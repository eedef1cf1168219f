/*
 * Keeps a live count of the open story's leaf objects, shown and in total. Engine events become
 * streams: a new engine replaces the watch on stories, and a new story replaces the watch on
 * objects. The last stage fills two signals, from which the bar and the message are derived. Each
 * switch, and the end of the component, runs the teardown that removes the old listeners.
 */
import { DecimalPipe } from "@angular/common";
import { Component, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { EngineService } from "@app/engine/engine.service";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import type { KestrovaneAnatomyObject, KestrovaneEngine } from "@engine";
import { Observable, debounceTime, switchMap } from "rxjs";

/**
 * The comparison is strict, so exactly 1500 shown objects still count as under the limit.
 */
const VISIBLE_LIMIT = 1500;

type Objects = readonly KestrovaneAnatomyObject[];

/** Emits the anatomy objects of the engine's story, and again whenever the engine opens another one. */
function watchStories(engine: KestrovaneEngine): Observable<Objects> {
  return new Observable((subscriber) => {
    // Copies the values into an array, so objects added later aren't counted before the next
    // "changestory". Without a story the list is empty, which brings both counts to zero.
    const emit = () => subscriber.next([...(engine.story?.anatomySceneGraph.anatomyObjects.values() ?? [])]);
    engine.on("changestory", emit);
    emit();
    return () => engine.off("changestory", emit);
  });
}

/** Emits the list now and whenever one of its objects is shown or hidden. */
function watchShown(objects: Objects): Observable<Objects> {
  return new Observable((subscriber) => {
    const onChange = ({ property }: { property: string }) => {
      if (property === "shown") subscriber.next(objects);
    };
    // All objects share one listener function, because off() has to be given the same function as
    // on().
    for (const object of objects) object.on("change", onChange);
    subscriber.next(objects);
    return () => objects.forEach((object) => object.off("change", onChange));
  });
}

/** Counts the shown leaf objects against what a headset draws well. */
@Component({
  selector: "app-object-count-panel",
  imports: [AlertComponent, DecimalPipe],
  template: `
    <div class="flex justify-between text-xs">
      <span i18n>{{ totalVisibleLeafObjects() | number }} shown</span>
      <span class="text-ink-muted" i18n>{{ totalLeafObjects() | number }} total</span>
    </div>
    <div class="h-1.5 overflow-hidden rounded-full bg-line">
      <div class="h-full" [class]="isOverLimit() ? 'bg-yellow-400' : 'bg-blue-500'" [style.width.%]="percent()"></div>
    </div>
    @if (isOverLimit()) {
      <app-alert type="warning" size="sm">
        <ng-container i18n
          >This model exceeds the <strong>recommended limit of {{ limit | number }} visible objects</strong>, which
          could result in performance issues in VR.</ng-container
        >
      </app-alert>
    } @else {
      <app-alert type="success" size="sm">
        <ng-container i18n
          >This model is under the <strong>recommended limit of {{ limit | number }} visible objects</strong> and is
          expected to perform well in VR.</ng-container
        >
      </app-alert>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class ObjectCountPanelComponent {
  protected readonly limit = VISIBLE_LIMIT;
  protected readonly totalLeafObjects = signal(0);
  protected readonly totalVisibleLeafObjects = signal(0);
  protected readonly isOverLimit = computed(() => this.totalVisibleLeafObjects() > VISIBLE_LIMIT);
  /**
   * 300 shown of 1200 gives 25. The bar measures against the total and not the limit, so 1600 of
   * 3200 fills half of it, in yellow. Without leaves the divisor becomes 1, as 0 / 0 would be NaN.
   */
  protected readonly percent = computed(() => (100 * this.totalVisibleLeafObjects()) / (this.totalLeafObjects() || 1));

  constructor() {
    // Hiding a group can fire one event for each object; debounceTime(0) waits for such a burst to
    // end, so the list is counted once.
    inject(EngineService)
      .engineCreated$.pipe(switchMap(watchStories), switchMap(watchShown), debounceTime(0), takeUntilDestroyed())
      .subscribe((objects) => {
        // Parents are left out, so a group isn't counted on top of its parts.
        const leaves = objects.filter(({ children }) => !children?.length);
        this.totalLeafObjects.set(leaves.length);
        this.totalVisibleLeafObjects.set(leaves.filter(({ shown }) => shown).length);
      });
  }
}
