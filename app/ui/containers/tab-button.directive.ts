/*
 * Builds the class list for a tab's button from its theme, type, size and state. One computed
 * string is bound to the host, so a change of any input replaces the whole look at once.
 */
import { Directive, booleanAttribute, computed, input } from "@angular/core";
import type { Theme } from "../forms/control-size";

export type TabButtonType = "default" | "underline";
export type TabButtonSize = "sm" | "md";

const sizes: Record<TabButtonSize, string> = { sm: "px-2 py-1.5 text-xs", md: "px-4 py-2.5 text-sm" };

/**
 * The default type marks the selected tab by filling it, alike in both themes.
 */
const fills: Record<Theme, { rest: string; selected: string }> = {
  light: { rest: "text-ink hover:bg-ink/10", selected: "bg-blue-600 text-white" },
  dark: { rest: "text-gray-100 hover:bg-gray-800", selected: "bg-blue-600 text-white" },
};

/**
 * The underline type keeps a transparent border at rest, so the label doesn't shift when the bar
 * gets its colour.
 */
const bars: Record<Theme, { rest: string; selected: string }> = {
  light: { rest: "text-ink border-transparent hover:border-ink/10", selected: "text-ink border-blue-600" },
  dark: { rest: "text-gray-100 border-transparent hover:border-gray-800", selected: "text-gray-100 border-blue-600" },
};

/** The look of a tab's button, for any element. */
@Directive({ selector: "[appTabButton], [app-tab-button]", host: { "[class]": "hostClass()" } })
export class TabButtonDirective {
  readonly buttonTheme = input<Theme>("light");
  readonly buttonType = input<TabButtonType>("default");
  readonly buttonSize = input<TabButtonSize>("sm");
  readonly buttonSelected = input(false, { transform: booleanAttribute });
  readonly buttonUppercase = input(false, { transform: booleanAttribute });

  /**
   * Exactly one of `rest` and `selected` is used, so their colours never compete. A selected light
   * underline button in "sm" gets "text-ink border-blue-600" and "px-2 py-1.5 text-xs".
   */
  protected readonly hostClass = computed(() => {
    const theme = this.buttonTheme();
    const look = this.buttonType() === "underline" ? bars[theme] : fills[theme];
    return [
      "text-center font-semibold whitespace-nowrap transition-colors outline-0",
      "focus-visible:outline-2 focus-visible:-outline-offset-1",
      theme === "light" ? "focus-visible:outline-blue-800" : "focus-visible:outline-blue-700",
      this.buttonType() === "underline" ? "rounded-t border-b-3" : "rounded",
      this.buttonSelected() ? look.selected : look.rest,
      sizes[this.buttonSize()],
      this.buttonUppercase() ? "uppercase" : "",
    ].join(" ");
  });
}
