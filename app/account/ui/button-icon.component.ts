/*
 * Composes an icon, an optional small arrow and a label, where the placement sets both the
 * direction of the layout and the size of the label.
 */
import { Component, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";

/** The content of a button: an icon with a label under or beside it. */
@Component({
  selector: "app-button-icon",
  imports: [IconComponent],
  template: `
    <span class="flex items-center gap-1">
      <app-icon [class]="icon() === 'arrow-left' ? 'rtl:-scale-x-100' : ''" [icon]="icon()" />
      @if (arrow() === "down" || arrow() === "up") {
        <app-icon size="xs" [icon]="'angle-' + arrow()" />
      }
    </span>
    <span
      [class]="iconPlacement() === 'left' ? 'text-xs' : 'text-[8px] uppercase'"
      [class.text-white]="color() === 'light'"
      [class.text-gray-950]="color() === 'dark'"
      [class.text-ink]="!color()"
    >
      {{ label() }}
    </span>
  `,
  host: {
    class: "inline-flex items-center whitespace-nowrap",
    "[class]": "iconPlacement() === 'left' ? 'gap-2' : 'flex-col gap-0.5'",
  },
})
export class ButtonIconComponent {
  /**
   * `arrow-left` is mirrored in right-to-left pages; other icons keep their direction.
   */
  readonly icon = input.required<string>();
  /** Accepted from callers; the icon font has one style. */
  readonly iconType = input("solid");
  readonly iconPlacement = input<"bottom" | "left">("bottom");
  /**
   * Completes an icon name: "down" shows `angle-down`.
   */
  readonly arrow = input<"" | "down" | "up">("");
  /**
   * Names the colour of the label, not of its background: "light" gives white text, and no value
   * the theme's normal ink.
   */
  readonly color = input<"" | "light" | "dark">("");
  readonly label = input("");
}
