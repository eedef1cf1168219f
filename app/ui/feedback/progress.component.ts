/*
 * Shows a bar whose width is a percentage in a writable linked signal. A change of `value`
 * computes it anew, and the start of a navigation sets it to 0. Completion is derived from the
 * same percentage and adds the class that plays the fading animation.
 */
import { Component, booleanAttribute, computed, inject, input, linkedSignal, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NavigationStart, Router } from "@angular/router";
import { filter } from "rxjs";
import type { Theme } from "../forms/control-size";

export type ProgressSize = "small" | "medium" | "large";

const heights: Record<ProgressSize, string> = { small: "h-1", medium: "h-2", large: "h-3" };

/** A bar filled to `value` of `total`; a full one turns green and fades, unless `disableComplete` is on. */
@Component({
  selector: "app-progress",
  template: `
    <div
      role="progressbar"
      aria-label="content loading progress"
      i18n-aria-label
      aria-valuemin="0"
      aria-valuemax="100"
      [attr.aria-valuenow]="percent()"
      [class]="heights[size()]"
    >
      <div
        class="h-full transition-[width] duration-200"
        [class]="theme() === 'light' ? 'bg-white' : 'bg-[#de3535]'"
        [class.complete]="isComplete()"
        [style.width.%]="percent()"
      ></div>
    </div>
  `,
  styles: `
    :host {
      display: block;
      width: 100%;
    }

    .complete {
      background: #22c55e;
      opacity: 0;
      animation: complete 2s linear;
    }

    @keyframes complete {
      0%,
      50% {
        opacity: 1;
      }

      100% {
        opacity: 0;
      }
    }
  `,
})
export class ProgressComponent {
  readonly total = input(100);
  readonly value = input(0);
  readonly size = input<ProgressSize>("small");
  readonly disableComplete = input(false, { transform: booleanAttribute });
  readonly theme = input<Theme>("dark");

  protected readonly heights = heights;
  /** Follows `value` alone: a new `total` counts from the next value on. */
  protected readonly percent = linkedSignal(() => (this.value() / untracked(this.total)) * 100);
  /**
   * Only exactly 100 counts: 50 of 50 is complete, while 60 of 50 gives 120 and is not.
   */
  protected readonly isComplete = computed(() => this.percent() === 100 && !this.disableComplete());

  constructor() {
    // After this reset the bar stays empty until `value` changes; binding the same number again
    // does not refill it. `takeUntilDestroyed` without an argument needs the injection context of
    // the constructor, and ends the subscription with the component, which the router outlives.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationStart),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.percent.set(0));
  }
}
