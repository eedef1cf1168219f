import { Component } from "@angular/core";

/** A vertical line between controls in a row. */
@Component({
  selector: "app-divider",
  template: "",
  host: { class: "inline-block h-[1em] w-px shrink-0 bg-gray-300 align-middle" },
})
export class DividerComponent {}
