/*
 * Renders a pill of fixed shape whose colours come from `theme`. The label must be bound but may
 * be empty, in which case just the icon is drawn.
 */
import { Component, computed, input } from "@angular/core";
import { IconComponent } from "../icon.component";

export type BadgeTheme = "green" | "blue" | "pastel";

const colors: Record<BadgeTheme, string> = {
  green: "bg-green-700 text-white",
  blue: "bg-blue-600 text-white",
  pastel: "bg-blue-100 text-blue-900",
};

/** A small coloured pill with an icon, a label or both. */
@Component({
  selector: "app-badge",
  imports: [IconComponent],
  template: `
    <span [class]="badgeClass()">
      @if (icon(); as name) {
        <app-icon class="text-xs leading-none" [icon]="name" />
      }
      @if (label()) {
        <span>{{ label() }}</span>
      }
    </span>
  `,
  host: { class: "inline-flex" },
})
export class BadgeComponent {
  readonly theme = input.required<BadgeTheme>();
  readonly label = input.required<string>();
  readonly icon = input<string>();

  /**
   * A theme outside the type can still arrive at run time; the fallback then keeps the word
   * "undefined" out of the class list.
   */
  protected readonly badgeClass = computed(
    () =>
      `inline-flex h-6 items-center gap-1.5 rounded-full px-2.5 text-xs font-semibold whitespace-nowrap ${colors[this.theme()] ?? ""}`,
  );
}
