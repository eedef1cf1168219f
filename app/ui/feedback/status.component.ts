/*
 * Renders no content: the host element itself is the dot, and a style binding looks up its
 * background.
 */
import { Component, computed, input } from "@angular/core";

export enum StatusColor {
  Green = "green",
  Yellow = "yellow",
  Red = "red",
}

const colors: Record<StatusColor, string> = {
  [StatusColor.Green]: "#22c55e",
  [StatusColor.Yellow]: "#eab308",
  [StatusColor.Red]: "#dc2626",
};

/** A coloured dot. */
@Component({
  selector: "app-status",
  template: "",
  host: { class: "inline-block size-2 rounded-full", "[style.background-color]": "background()" },
})
export class StatusComponent {
  /**
   * Accepts the plain strings too, so a template can write "red" without access to the enum.
   */
  readonly color = input<StatusColor | `${StatusColor}`>(StatusColor.Green);
  protected readonly background = computed(() => colors[this.color()]);
}
