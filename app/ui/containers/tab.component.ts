import { Component, computed, input, model, output } from "@angular/core";
import type { StatusColor } from "../feedback/status.component";

let nextTabId = 0;

/** One tab of a tab set: its content is the tab's panel, created at once and hidden while another tab is active. */
@Component({
  selector: "app-tab",
  template: `<ng-content />`,
  host: {
    class: "block h-full outline-offset-[-2px]",
    role: "tabpanel",
    tabindex: "0",
    "[hidden]": "!isActive()",
    "[attr.aria-labelledby]": "buttonId()",
    "[style.padding-left.px]": "leftGutter()",
    "[style.padding-right.px]": "rightGutter()",
  },
  styles: `
    :host([hidden]) {
      display: none;
    }
  `,
})
export class TabComponent {
  readonly label = input("");
  readonly tabId = input<string>();
  readonly leftGutter = input<number>();
  readonly rightGutter = input<number>();
  /** Shows a dot of this colour on the tab's button. */
  readonly statusColor = input<StatusColor | `${StatusColor}`>();
  readonly isActive = model(false);
  readonly tabSelected = output();

  private readonly ownId = `tab-${nextTabId++}`;
  readonly buttonId = computed(() => this.tabId() || this.ownId);
}
