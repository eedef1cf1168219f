/*
 * Turns a loading percentage into a ring, a number and a label. One cleaned whole number feeds all
 * three, so they can't disagree.
 */
import { ChangeDetectionStrategy, Component, computed, input } from "@angular/core";

/** The ring's measures on its drawing, which scales with the circle. */
const SIZE = 160;
/**
 * 80 - 6 = 74, which keeps the stroke inside the drawing; the circumference is then about 465.
 */
const RADIUS = SIZE / 2 - 6;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

/** How far the model has loaded, while nothing can be done with it yet. */
@Component({
  selector: "app-view-progress",
  template: `
    <div class="view-progress__circle">
      <svg class="view-progress__drawing" [attr.viewBox]="viewBox" aria-hidden="true">
        <circle class="view-progress__track" [attr.cx]="center" [attr.cy]="center" [attr.r]="radius" />
        <circle
          class="view-progress__ring"
          [class.view-progress__ring--pulse]="isPulsing()"
          [attr.cx]="center"
          [attr.cy]="center"
          [attr.r]="radius"
          [attr.stroke-dasharray]="circumference"
          [attr.stroke-dashoffset]="offset()"
        />
      </svg>
      @if (!isPulsing()) {
        <span class="view-progress__percent">{{ shownPercent() }}%</span>
      }
      <span class="view-progress__label">{{ label() }}</span>
    </div>
  `,
  host: {
    class: "view-progress",
    role: "status",
    "aria-live": "polite",
    "[attr.aria-busy]": "show()",
    "[class.view-progress--active]": "show()",
  },
  styleUrl: "./view-progress.component.css",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewProgressComponent {
  readonly show = input(false);
  readonly percent = input<number | null>();

  protected readonly viewBox = `0 0 ${SIZE} ${SIZE}`;
  protected readonly center = SIZE / 2;
  protected readonly radius = RADIUS;
  protected readonly circumference = CIRCUMFERENCE;

  /**
   * Null or undefined counts as 0 and 104 as 100. Rounding down keeps 99.9 at 99, so
   * "Launching..." waits for a full 100.
   */
  protected readonly shownPercent = computed(() => Math.min(Math.floor(this.percent() ?? 0), 100));
  /** Nothing to count: not known yet, or done. */
  protected readonly isPulsing = computed(() => this.shownPercent() % 100 === 0);
  /**
   * The offset is the part of the ring left undrawn: 25 percent gives 465 × 0.75, about 349. Zero
   * is treated as 100, so the pulsing ring is drawn whole instead of vanishing.
   */
  protected readonly offset = computed(() => CIRCUMFERENCE * (1 - (this.shownPercent() || 100) / 100));
  protected readonly label = computed(() =>
    this.shownPercent() === 100 ? $localize`Launching...` : $localize`Loading...`,
  );
}
