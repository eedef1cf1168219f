/*
 * Plays a colour over the view for each `Fade` action and reports its end with `FadeComplete`. The
 * action fills the signals that render the cover; an effect then finds the element and animates it
 * in, holds it and fades it out. A fade that ends undisturbed removes the cover again.
 */
import { Component, type ElementRef, effect, inject, signal, untracked, viewChild } from "@angular/core";
import { injectFollow } from "@app/core/events/follow";
import { Store } from "@ngxs/store";
import { Fade, FadeComplete } from "@app/engine/engine.actions";

const HOLD = 500;
const RETURN = 250;

/** Covers the view with a colour between two chapters. */
@Component({
  selector: "app-engine-fade",
  host: { class: "pointer-events-none" },
  template: `
    @if (isVisible()) {
      <div #cover class="absolute inset-0 z-50 opacity-0" [style.background-color]="color()"></div>
    }
  `,
})
export class EngineFadeComponent {
  private readonly store = inject(Store);
  private readonly cover = viewChild<ElementRef<HTMLElement>>("cover");

  readonly color = signal("#FFFFFF");
  /** milliseconds */
  readonly duration = signal(2000);
  readonly isVisible = signal(false);
  /**
   * Counts fades so that the effect also runs for one with the same colour and length, when no
   * other signal changes.
   */
  private readonly fades = signal(0);

  constructor() {
    const follow = injectFollow();
    follow(Fade, ({ color, duration }) => {
      this.color.set(color);
      this.duration.set(duration * 1000);
      this.isVisible.set(true);
      this.fades.update((count) => count + 1);
    });
    effect(() => {
      this.fades();
      const element = this.cover()?.nativeElement;
      // `fade` reads `duration` before its first await; untracked, that read doesn't become a
      // dependency of the effect.
      if (element) untracked(() => void this.fade(element));
    });
  }

  /** A later fade replaces the one that runs. */
  private async fade(element: HTMLElement): Promise<void> {
    element.getAnimations().forEach((animation) => animation.cancel());
    // For a fade of 2000 ms the total is 2750 ms, and the cover is opaque from 0.727 to 0.909 of
    // it.
    const duration = this.duration() + HOLD + RETURN;
    const frames = [
      { opacity: 0, offset: 0, easing: "ease-out" },
      { opacity: 1, offset: this.duration() / duration },
      { opacity: 1, offset: (this.duration() + HOLD) / duration, easing: "ease-in" },
      { opacity: 0, offset: 1 },
    ];
    const isOver = await element.animate(frames, { duration }).finished.catch(() => null);
    // Cancelling rejects `finished`, which becomes null here: a replaced fade must neither report
    // completion nor hide the cover that its successor is using.
    if (!isOver) return;
    this.store.dispatch(new FadeComplete());
    this.isVisible.set(false);
  }
}
