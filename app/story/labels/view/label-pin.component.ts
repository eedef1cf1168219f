/*
 * Turns a pin's inputs into its look and holds no state of its own. Pin type and selection choose
 * the glyph, while theme, size and the state flags become class names on the host. Colours are
 * handed to the stylesheet as custom properties. It reads no store and emits nothing, so whoever
 * places it passes the selection in and handles the clicks.
 */
import { Component, computed, input } from "@angular/core";
import { ColorUtils } from "@app/core/color/color-utils";
import { LabelTheme, PinType } from "../label";

export type PinContentType = "plus" | "minus" | "text" | "none";

const sizeClasses = { sm: "label-pin--small", md: "label-pin--medium", lg: "label-pin--large" };

/**
 * Partial because the context theme has no entry: its lookup gives undefined, which `classes`
 * drops.
 */
const themeClasses: Partial<Record<LabelTheme, string>> = {
  [LabelTheme.StudioNext]: "label-pin--light",
  [LabelTheme.Annotation]: "label-pin--dark",
  // Drawn like annotations everywhere else; without colours of its own only a ring would show.
  [LabelTheme.Classic]: "label-pin--dark",
  [LabelTheme.Custom]: "label-pin--custom",
};

function getPinContent(pinType: PinType, selected: boolean): PinContentType {
  switch (pinType) {
    case PinType.Plus:
      return "plus";
    case PinType.Minus:
      return "minus";
    // The only type that follows the selection: plus while unselected, minus once selected.
    case PinType.PlusMinus:
      return selected ? "minus" : "plus";
    case PinType.Sequential:
      return "text";
    // Covers `PinType.None`; the disc then stays empty.
    default:
      return "none";
  }
}

/** The round pin by which a label is known, on the model and in lists. */
@Component({
  selector: "app-label-pin",
  template: `
    @if (glow()) {
      <span class="glow" data-testid="glow"></span>
    }
    <span class="disc">
      @switch (pinContentType()) {
        @case ("plus") {
          <svg viewBox="0 0 10 10" width="10" height="10">
            <path d="M3.75 0h2.5v3.75H10v2.5H6.25V10h-2.5V6.25H0v-2.5h3.75z" />
          </svg>
        }
        @case ("minus") {
          <svg viewBox="0 0 10 4" width="10" height="4"><path d="M0 0.8h10v2.4H0z" /></svg>
        }
        @case ("text") {
          {{ sequence() }}
        }
      }
    </span>
  `,
  styleUrl: "./label-pin.component.css",
  host: {
    "[class]": "classes()",
    "[style.--label-pin-color]": "customColor(backgroundColor())",
    "[style.--label-pin-border-color]": "customColor(foregroundColor())",
    "[style.--label-pin-text-color]": "customColor(foregroundColor())",
  },
})
export class LabelPinComponent {
  readonly labelTheme = input.required<LabelTheme>();
  readonly pinType = input.required<PinType>();
  readonly size = input<"sm" | "md" | "lg">("md");
  readonly selected = input(false);
  readonly hovered = input(false);
  readonly glow = input(false);
  /** What a sequential pin shows. */
  readonly sequence = input<string | number>();
  /** Lists show an empty disc for labels without a pin. */
  readonly showOnNone = input(false);
  /** Colour of glyph and border. Both colours apply to the custom theme only. */
  readonly foregroundColor = input<string>();
  readonly backgroundColor = input<string>();

  protected readonly pinContentType = computed(() => getPinContent(this.pinType(), this.selected()));

  /**
   * Conditions that fail leave false or undefined in the list, and the filter removes them before
   * joining. A selected studio pin of default size gives "label-pin label-pin--light
   * label-pin--medium label-pin--selected".
   */
  protected readonly classes = computed(() => {
    const isHidden = this.pinType() === PinType.None && !this.showOnNone();
    return [
      "label-pin",
      themeClasses[this.labelTheme()],
      sizeClasses[this.size()],
      isHidden && "label-pin--none",
      this.selected() && "label-pin--selected",
      this.hovered() && "label-pin--hovered",
    ]
      .filter(Boolean)
      .join(" ");
  });

  /**
   * Null makes Angular remove the custom property from the host, so the stylesheet decides again.
   * That happens for every theme but the custom one, and for a missing, empty or invalid colour.
   */
  protected customColor(color?: string): string | null {
    return this.labelTheme() === LabelTheme.Custom && color && ColorUtils.isCSSColor(color) ? color : null;
  }
}
