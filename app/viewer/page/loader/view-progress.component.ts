/*
 * Shows loading progress as a ring, a number and a label, and tells screen readers about it
 * through a polite status region. The raw percent is first held at its last known value, then
 * rounded and capped, and the ring, number and label all follow from that result.
 */
import { Component, booleanAttribute, computed, input } from "@angular/core";
import { LoaderRingComponent } from "./loader-ring.component";
import { lastPercent } from "./last-percent";

/** How far the model has loaded, while nothing can be done with it yet. */
@Component({
  selector: "app-view-progress",
  imports: [LoaderRingComponent],
  template: `
    <div class="circle">
      <app-loader-ring [percent]="shownPercent() || 100" [pulse]="show() && isPulsing()" />
      @if (!isPulsing()) {
        <span class="percent" aria-hidden="true">{{ shownPercent() }}%</span>
      }
      <span class="label">{{ label() }}</span>
    </div>
  `,
  host: {
    role: "status",
    "aria-live": "polite",
    "[attr.aria-busy]": "show()",
    "[class.view-progress--active]": "show()",
  },
  styleUrl: "./view-progress.component.css",
})
export class ViewProgressComponent {
  readonly show = input(false, { transform: booleanAttribute });
  readonly percent = input<number | null>();

  private readonly lastPercent = lastPercent(this.percent);
  /**
   * Rounded down, so 99.9 stays at 99 and "Launching..." waits for a full 100; 104 is capped to
   * 100.
   */
  protected readonly shownPercent = computed(() => Math.min(Math.floor(this.lastPercent()), 100));
  /** Nothing to count: not known yet, or done. */
  protected readonly isPulsing = computed(() => this.shownPercent() % 100 === 0);
  /**
   * Unlike the ring, which pulses at both 0 and 100, the label tells these two apart.
   */
  protected readonly label = computed(() =>
    this.shownPercent() === 100 ? $localize`Launching...` : $localize`Loading...`,
  );
}
