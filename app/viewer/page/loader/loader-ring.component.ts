/*
 * Draws a progress ring as two SVG circles of the same size, a faint track and a bright ring above
 * it. The bright one is a single dash as long as the whole circle, and the percent decides how far
 * that dash is shifted out of sight.
 */
import { Component, booleanAttribute, computed, input } from "@angular/core";

/** Measures on the drawing, which scales with the circle around it. */
const SIZE = 160;
/**
 * 80 - 6 = 74. The stroke is 4 wide and reaches 2 beyond the radius, to 76, so the drawing's edge
 * doesn't cut it.
 */
const RADIUS = SIZE / 2 - 6;
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

/** A ring that closes with the percent; a pulsing one has nothing to count. */
@Component({
  selector: "app-loader-ring",
  template: `
    <svg [attr.viewBox]="viewBox" aria-hidden="true">
      <circle class="track" [attr.cx]="center" [attr.cy]="center" [attr.r]="radius" />
      <circle
        class="ring"
        [class.view-progress__ring--pulse]="pulse()"
        [attr.cx]="center"
        [attr.cy]="center"
        [attr.r]="radius"
        [attr.stroke-dasharray]="circumference"
        [attr.stroke-dashoffset]="offset()"
      />
    </svg>
  `,
  styles: `
    :host {
      position: absolute;
      inset: 0;
    }

    svg {
      width: 100%;
      height: 100%;
      fill: none;
      stroke-width: 4;
      transform: rotate(-90deg);
    }

    .track {
      stroke: rgb(255 255 255 / 0.14);
    }

    .ring {
      stroke: #fff;
      transition: stroke-dashoffset 0.3s;
    }

    .view-progress__ring--pulse {
      animation: pulse 2s ease-in-out infinite;
    }

    @keyframes pulse {
      50% {
        stroke-width: 1;
      }
    }
  `,
})
export class LoaderRingComponent {
  readonly percent = input(0);
  readonly pulse = input(false, { transform: booleanAttribute });

  protected readonly viewBox = `0 0 ${SIZE} ${SIZE}`;
  protected readonly center = SIZE / 2;
  protected readonly radius = RADIUS;
  protected readonly circumference = CIRCUMFERENCE;
  /**
   * The hidden part of the ring: at 25 percent three quarters of the circumference, about 349 of
   * 465, and at 100 nothing. Values above 100 are capped, as a negative offset would shift the
   * dash past its start.
   */
  protected readonly offset = computed(() => CIRCUMFERENCE * (1 - Math.min(this.percent(), 100) / 100));
}
