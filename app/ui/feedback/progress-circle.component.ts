/*
 * Draws two SVG circles of equal radius: a full ring, and over it an arc made of one dash as long
 * as the circumference. Computed signals derive the geometry from `diameter` and `strokeWidth`,
 * and `progress` only shifts the dash. The arc is rotated by -90 degrees because an SVG circle
 * starts at three o'clock.
 */
import { Component, booleanAttribute, computed, input } from "@angular/core";

/** A ring that fills clockwise from the top. Without a percent label it shows what the host puts inside. */
@Component({
  selector: "app-progress-circle",
  template: `
    <svg
      class="block"
      aria-hidden="true"
      [class.animated]="animate()"
      [attr.width]="diameter()"
      [attr.height]="diameter()"
    >
      <circle
        [attr.cx]="center()"
        [attr.cy]="center()"
        [attr.r]="radius()"
        [attr.stroke-width]="strokeWidth()"
        [attr.stroke]="ringColor()"
        [attr.fill]="fillColor()"
      />
      <circle
        class="arc"
        [attr.cx]="center()"
        [attr.cy]="center()"
        [attr.r]="radius()"
        [attr.stroke-width]="strokeWidth()"
        [attr.stroke]="strokeColor()"
        [attr.fill]="arcFill()"
        [attr.stroke-dasharray]="circumference() + ' ' + circumference()"
        [style.stroke-dashoffset]="offset()"
        [attr.transform]="'rotate(-90 ' + center() + ' ' + center() + ')'"
      />
    </svg>
    <div class="absolute inset-0 flex items-center justify-center font-bold">
      @if (showPercent()) {
        {{ progress() }}%
      } @else {
        <ng-content />
      }
    </div>
  `,
  host: { class: "relative inline-block" },
  styles: `
    .animated .arc {
      transition:
        stroke-dashoffset 0.35s,
        fill 0.35s;
    }
  `,
})
export class ProgressCircleComponent {
  /** Percent. */
  readonly progress = input(0);
  readonly showPercent = input(true, { transform: booleanAttribute });
  readonly strokeColor = input("#2d72dc");
  readonly fillColor = input("#ffffff");
  readonly ringColor = input("#eaeff5");
  readonly strokeWidth = input(8);
  readonly diameter = input(120);
  readonly fillOnComplete = input(false, { transform: booleanAttribute });
  readonly animate = input(true, { transform: booleanAttribute });

  protected readonly center = computed(() => this.diameter() / 2);
  /**
   * A stroke lies half on each side of its radius. With 120 and 8 the radius is 52 and the ring
   * ends at 56, inside the 60 available.
   */
  protected readonly radius = computed(() => this.center() - this.strokeWidth());
  protected readonly circumference = computed(() => 2 * Math.PI * this.radius());
  /**
   * At 0 the dash is shifted out of sight, at 100 not at all. With the default sizes the
   * circumference is about 326.7, so 25 percent gives an offset of about 245.
   */
  protected readonly offset = computed(() => this.circumference() * (1 - this.progress() / 100));
  protected readonly arcFill = computed(() =>
    this.progress() === 100 && this.fillOnComplete() ? this.strokeColor() : "transparent",
  );
}
