/*
 * Puts projected buttons in a row and squares the corners where they meet. The first keeps its
 * rounded start, the last its rounded end, a middle one loses all four corners, and a lone button,
 * being first and last, keeps them. Positions come from `:first-of-type` and `:last-of-type`, so
 * the buttons must be siblings. Start and end follow the text direction, so right-to-left layouts
 * work too.
 */
import { Component, ViewEncapsulation, input } from "@angular/core";

/** Joins adjacent buttons into one segmented control. */
@Component({
  selector: "app-button-group",
  template: `<div class="inline-flex w-full"><ng-content /></div>`,
  host: { class: "app-button-group flex" },
  // The rules reach the buttons that a screen puts into the group.
  encapsulation: ViewEncapsulation.None,
  styles: `
    .app-button-group button.app-button:not(:last-of-type),
    .app-button-group button.app-button:not(:last-of-type) > .app-button-face {
      border-start-end-radius: 0;
      border-end-end-radius: 0;
    }

    .app-button-group button.app-button:not(:first-of-type),
    .app-button-group button.app-button:not(:first-of-type) > .app-button-face {
      border-start-start-radius: 0;
      border-end-start-radius: 0;
    }

    .app-button-group button.app-button:not(:first-of-type) {
      position: relative;
      inset-inline-start: 1px;
    }

    /* Neighbours share one border line. */
    .app-button-group button.app-button[data-button-type="secondary"]:not(:first-of-type) {
      inset-inline-start: -1px;
    }

    .app-button-group button.app-button:focus-visible {
      z-index: 1;
    }
  `,
})
export class ButtonGroupComponent {
  readonly render = input<"inline" | "block">("inline");
}
