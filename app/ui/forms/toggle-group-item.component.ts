import { Component, input } from "@angular/core";

/** One choice of a toggle group: the group reads it and draws the toggle. */
@Component({ selector: "app-toggle-group-item", template: "", host: { hidden: "" } })
export class ToggleGroupItemComponent {
  readonly value = input<unknown>();
  readonly icon = input<string>();
  readonly label = input<string>();
  readonly tooltip = input<string>();
}
