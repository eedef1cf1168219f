/*
 * Three faces for the overlay that stands in front of a model: a pill button, a hand and a play
 * button with a progress ring. They only draw. None of them handles a click or emits an event, so
 * a press bubbles up to the element that holds the face, which has to act on it.
 */
import { Component, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";
import { lastPercent } from "./last-percent";
import { LoaderRingComponent } from "./loader-ring.component";

const IMAGES = "assets/shared/images/widget/loading_experience";

/** The start overlay's "Interact in 3D" button. */
@Component({
  selector: "app-button-loader",
  template: `
    <button type="button" class="face" aria-label="Interact in 3D" i18n-aria-label>
      <span class="pill">
        <img [src]="arrow" alt="" width="24" height="24" />
        <ng-container i18n>Interact in 3D</ng-container>
      </span>
    </button>
  `,
  styleUrl: "./loader-faces.component.css",
})
export class ButtonLoaderComponent {
  /**
   * A field, because the template reaches class members but not the constants of the module.
   */
  protected readonly arrow = `${IMAGES}/interact-in-3d-arrow.svg`;
}

/** The start overlay's pulsing hand. */
@Component({
  selector: "app-hand-loader",
  template: `
    <button type="button" class="face" aria-label="Interact in 3D" i18n-aria-label>
      <span class="hand"><img [src]="hand" alt="" width="72" height="72" /></span>
      <span class="hand-label" i18n>Interact in 3D</span>
    </button>
  `,
  styleUrl: "./loader-faces.component.css",
})
export class HandLoaderComponent {
  protected readonly hand = `${IMAGES}/interact-in-3d-hand.svg`;
}

/** A play button that also tells how far the chapter has loaded. */
@Component({
  selector: "app-play-loader",
  imports: [IconComponent, LoaderRingComponent],
  template: `
    <button type="button" class="face" aria-label="Interact in 3D" i18n-aria-label>
      <span class="circle">
        <app-loader-ring [percent]="shownPercent()" />
        <app-icon icon="play" size="2x" />
        <span i18n>3D</span>
      </span>
    </button>
  `,
  styleUrl: "./loader-faces.component.css",
})
export class PlayLoaderComponent {
  /**
   * Without a value the ring starts at 0, so a host may leave this out.
   */
  readonly percent = input<number>();
  /**
   * Keeps the last known percent when the input becomes undefined: after 40, a missing value still
   * shows 40 instead of emptying the ring.
   */
  protected readonly shownPercent = lastPercent(this.percent);
}
