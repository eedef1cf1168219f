/*
 * Shows one slide at a time while the page itself is shown, and moves to the next when a slide
 * reports its trigger as complete. The page owns the index, and its effects write the slides'
 * shown state from it.
 */
import { Component, contentChildren, effect, linkedSignal, model } from "@angular/core";
import { ViewTourSlideComponent } from "./view-tour-slide.component";

/** A step of the tour: the task, then further slides with tips. */
@Component({
  selector: "app-view-tour-page",
  template: `
    @if (shown()) {
      <ng-content />
    }
  `,
  host: { class: "block", "[hidden]": "!shown()" },
})
export class ViewTourPageComponent {
  readonly shown = model(false);

  private readonly slides = contentChildren(ViewTourSlideComponent);
  /** Returning to a step shows its first slide again. */
  private readonly slideIndex = linkedSignal({ source: this.shown, computation: () => 0 });

  constructor() {
    effect(() => {
      this.slides().forEach((slide, index) => slide.shown.set(this.shown() && index === this.slideIndex()));
    });
    effect((onCleanup) => {
      const last = this.slides().length - 1;
      // Stops at the last slide: with two slides the index goes from 0 to 1, and then min(2, 1)
      // keeps it at 1.
      const next = () => this.slideIndex.update((index) => Math.min(index + 1, last));
      const listeners = this.slides().map((slide) => slide.triggerComplete.subscribe(next));
      // When the set of slides changes, the old listeners must go, or one completion would advance
      // the index twice.
      onCleanup(() => listeners.forEach((listener) => listener.unsubscribe()));
    });
  }
}
