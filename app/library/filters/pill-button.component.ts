/*
 * Gives a native button or link the look of a pill, with its content projected and its colours
 * switched by one input.
 */
import { Component, booleanAttribute, input } from "@angular/core";

/** A pill-shaped filter button. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "button[app-pill-button], a[app-pill-button]",
  template: `<ng-content />`,
  host: {
    class:
      "inline-flex h-8 items-center justify-center gap-2 rounded-full border px-3.5 text-xs font-medium whitespace-nowrap transition-colors duration-100 disabled:opacity-45",
    "[class]":
      "selected() ? 'border-blue-600 bg-blue-600 text-white' : 'border-gray-300 bg-white enabled:hover:bg-gray-100'",
  },
})
export class PillButtonComponent {
  /**
   * The transform lets the bare attribute count as true, and the text "false" as false.
   */
  readonly selected = input(false, { transform: booleanAttribute });
}
