/*
 * Turns the inputs of a button into two class strings, one for the host element and one for the
 * span inside it. The host gets size, width and focus outline; the face gets colours, text size,
 * padding and cursor. Both are computed signals, so they follow a change of the inputs they read.
 * Subclasses replace some inputs with other defaults and put `faceClass` into templates of their
 * own.
 */
import { Component, booleanAttribute, computed, input } from "@angular/core";
import { type ButtonType, buttonLooks } from "./button-looks";
import { type ControlSize, type Theme, heightClasses, textClasses } from "../forms/control-size";

/**
 * Whole class names are written out because Tailwind finds classes by scanning the source text; a
 * name put together from the size would not be found.
 */
const squareClasses: Record<ControlSize, string> = {
  xs: "w-control-xs",
  sm: "w-control-sm",
  md: "w-control-md",
  lg: "w-control-lg",
  xl: "w-control-xl",
};

const paddingClasses: Record<ControlSize, string> = { xs: "px-3", sm: "px-3", md: "px-4", lg: "px-4", xl: "px-6" };

/**
 * `group` lets the face react to the focus of the host through its `group-focus-visible` classes.
 */
const outerClasses =
  "app-button group inline-flex items-stretch outline-0 " +
  "focus-visible:outline-2 focus-visible:-outline-offset-2 focus-visible:outline-blue-600";

// The light ring inside the outline keeps the keyboard's place visible on red and blue buttons too.
const faceClasses =
  "app-button-face flex flex-1 items-center gap-2 border border-solid font-sans font-medium whitespace-nowrap " +
  "transition-colors duration-100 group-focus-visible:inset-ring-3 group-focus-visible:inset-ring-white/90";

/** The themed button: an attribute of a button or a link, whose content stands inside one inner face. */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "button[app-button], a[app-button]",
  template: `<span [class]="faceClass()"><ng-content /></span>`,
  host: {
    "[class]": "hostClass()",
    "[attr.disabled]": "disabled() ? '' : null",
    "[attr.aria-disabled]": "disabled()",
    "[attr.data-button-type]": "buttonType()",
  },
})
export class ButtonComponent {
  readonly buttonType = input.required<ButtonType>();
  readonly buttonTheme = input<Theme>("light");
  readonly buttonSize = input<ControlSize>("md");
  readonly square = input(false, { transform: booleanAttribute });
  readonly rounded = input(true, { transform: booleanAttribute });
  readonly uppercase = input(false, { transform: booleanAttribute });
  readonly padded = input(true, { transform: booleanAttribute });
  /** The look of a pressed toggle or a chosen tool. */
  readonly active = input(false, { transform: booleanAttribute });
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly alignment = input<"center" | "start">("center");

  /**
   * Reads the inputs through `this` when it is evaluated, not when it is created, so it sees the
   * inputs a subclass has overridden. An option that is off leaves an empty string, which adds
   * nothing but a space.
   */
  protected readonly hostClass = computed(() =>
    [
      outerClasses,
      heightClasses[this.buttonSize()],
      this.square() ? `${squareClasses[this.buttonSize()]} shrink-0` : "",
      this.rounded() ? "rounded" : "",
    ].join(" "),
  );

  /**
   * A square button gets no padding even when `padded` is true, since its width is fixed: `md`
   * gives `px-4` normally and nothing when square. `rounded` is repeated here because the face
   * draws the border and background, while the host draws the outline.
   */
  protected readonly faceClass = computed(() =>
    [
      faceClasses,
      this.alignment() === "center" ? "justify-center" : "justify-start",
      this.colorClass(),
      textClasses[this.buttonSize()],
      this.padded() && !this.square() ? paddingClasses[this.buttonSize()] : "",
      this.rounded() ? "rounded" : "",
      this.uppercase() ? "uppercase tracking-wide" : "",
      this.disabled() ? "cursor-default opacity-60" : "cursor-pointer",
    ].join(" "),
  );

  /**
   * `active` wins over `disabled`: a pressed button keeps its pressed colours when disabled and is
   * only dimmed by `faceClass`. A disabled button at rest loses the hover classes, so it doesn't
   * respond to the pointer.
   */
  private readonly colorClass = computed(() => {
    const look = buttonLooks[this.buttonTheme()][this.buttonType()];
    if (this.active()) {
      return look.active;
    }
    return this.disabled() ? look.rest : `${look.rest} ${look.hover}`;
  });
}
