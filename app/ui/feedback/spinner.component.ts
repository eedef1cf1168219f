/*
 * Draws the ring in CSS alone: a round element with a conic gradient, whose middle a radial mask
 * cuts out. The size picks the outer diameter and the hole, and the hole reaches the stylesheet as
 * a custom property.
 */
import { Component, computed, input } from "@angular/core";

export type SpinnerSize = "sm" | "md" | "lg" | "xl";
export type SpinnerColor = "blue" | "white";

const diameters: Record<SpinnerSize, number> = { sm: 12, md: 16, lg: 28, xl: 44 };
/**
 * Radii in pixels, whereas `diameters` holds full widths. "lg" is 28 wide, so 14 from the centre
 * to the edge, and a hole of 12 leaves a ring of 2; the other sizes come to 2 as well. Change both
 * tables together.
 */
const holes: Record<SpinnerSize, number> = { sm: 4, md: 6, lg: 12, xl: 20 };

/** The loading indicator: a turning ring. */
@Component({
  selector: "app-spinner",
  template: `
    <span
      class="spinner-ring"
      role="status"
      aria-label="Loading"
      i18n-aria-label
      data-essential-motion
      [class.white]="color() === 'white'"
      [style.width.px]="diameter()"
      [style.height.px]="diameter()"
      [style.--hole]="hole()"
    ></span>
  `,
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      justify-content: center;
    }

    .spinner-ring {
      flex: none;
      border-radius: 50%;
      background: conic-gradient(
        from 90deg,
        rgba(36, 114, 233, 1) 0deg,
        rgba(36, 114, 233, 1) 180deg,
        rgba(217, 217, 217, 0) 360deg
      );
      mask: radial-gradient(transparent var(--hole), #000 calc(var(--hole) + 1px));
      animation: spin 0.4s linear infinite;
      forced-color-adjust: none;
    }

    .white {
      background: conic-gradient(
        from 90deg,
        rgba(255, 255, 255, 1) 0deg,
        rgba(255, 255, 255, 0.5) 180deg,
        rgba(255, 255, 255, 0) 360deg
      );
    }

    @keyframes spin {
      to {
        transform: rotate(1turn);
      }
    }

    /* Slower instead of still: a ring at rest would look like a frozen page. */
    @media (prefers-reduced-motion: reduce) {
      .spinner-ring {
        animation-duration: 2.4s;
      }
    }
  `,
})
export class SpinnerComponent {
  readonly size = input.required<SpinnerSize>();
  readonly color = input.required<SpinnerColor>();

  protected readonly diameter = computed(() => diameters[this.size()]);
  /**
   * The unit has to be part of the value: the stylesheet adds 1px to it in `calc`, which is
   * invalid for a bare number.
   */
  protected readonly hole = computed(() => `${holes[this.size()]}px`);
}
