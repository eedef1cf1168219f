/*
 * A form control that shows a colour as hex text and leaves the picking to the ngx-color-picker
 * directive. Whatever shape the form uses, the colour is held as hex in `hexValue`, which feeds
 * the field, the picker and the swatch. Values from the form pass through `toHex`; picked colours
 * pass through `changeColor`, which stores them and reports the result of `convert`. Closing the
 * picker emits the converted colour as an event but reports nothing to the form.
 */
import { Component, booleanAttribute, computed, forwardRef, input, output, signal } from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { ColorPickerDirective } from "ngx-color-picker";
import { ColorUtils, type RecipeColor } from "@app/studio/editors/color-utils";
import type { ControlSize } from "./control-size";
import { InputDirective } from "./input.directive";
import { SwatchComponent } from "./swatch.component";

/**
 * The shape handed out: `rgb` is an array of three channels, `rgbColor` an object with `r`, `g`
 * and `b`, and `rgba` what `ColorUtils.hexToRgba` returns.
 */
export type ColorValueType = "hex" | "rgb" | "rgba" | "rgbColor";
export type ColorValue = string | number[] | RecipeColor;

/** Room for the swatch at the field's start. */
const insets: Record<ControlSize, number> = { xs: 28, sm: 32, md: 36, lg: 44, xl: 56 };

/** A colour as text with a swatch; opens a colour picker and gives the form the colour as `type` says. */
@Component({
  selector: "app-color-picker-input",
  imports: [ColorPickerDirective, InputDirective, SwatchComponent],
  template: `
    <input
      appInput
      type="text"
      autocomplete="off"
      aria-label="Color"
      i18n-aria-label
      [size]="size()"
      [value]="hexValue()"
      [disabled]="disabled()"
      [attr.data-test]="dataTestAttributeVal() || null"
      [style.padding-left.px]="inset()"
      [colorPicker]="hexValue()"
      cpOutputFormat="hex"
      [cpEyeDropper]="true"
      [cpAlphaChannel]="alpha() ? 'always' : 'disabled'"
      [cpUseRootViewContainer]="useRootContainer()"
      [cpPosition]="$any(colorPosition())"
      [cpDisabled]="disabled()"
      (colorPickerOpen)="colorPickerOpen.emit()"
      (colorPickerChange)="changeColor($event)"
      (colorPickerClose)="colorPickerClose.emit(convert($event))"
    />
    <app-swatch
      class="pointer-events-none absolute! top-1 left-1"
      [highlightSelected]="false"
      [size]="size()"
      [color]="hexValue() || 'transparent'"
    />
  `,
  host: { class: "relative block" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ColorPickerInputComponent), multi: true }],
})
export class ColorPickerInputComponent implements ControlValueAccessor {
  readonly size = input<ControlSize>("lg");
  readonly type = input<ColorValueType>("hex");
  readonly colorPosition = input("left");
  readonly useRootContainer = input(true, { transform: booleanAttribute });
  /** Channels as fractions instead of 0 to 255. */
  readonly decimal = input(true, { transform: booleanAttribute });
  readonly alpha = input(false, { transform: booleanAttribute });
  readonly dataTestAttributeVal = input("");

  readonly colorPickerOpen = output();
  readonly colorPickerClose = output<ColorValue>();

  /**
   * An empty string stands for no colour; the swatch then shows `transparent`.
   */
  protected readonly hexValue = signal("");
  protected readonly disabled = signal(false);
  protected readonly inset = computed(() => insets[this.size()]);
  /**
   * Does nothing until Angular's forms register a callback, so the component also works outside a
   * form.
   */
  private reportChange: (value: ColorValue) => void = () => undefined;

  /**
   * Doesn't call `reportChange`, as the form already holds this value.
   */
  writeValue(value: ColorValue | null | undefined): void {
    this.hexValue.set(this.toHex(value));
  }

  registerOnChange(callback: (value: ColorValue) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(): void {
    // The field never counts as touched.
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled.set(isDisabled);
  }

  protected changeColor(hex: string): void {
    this.hexValue.set(hex);
    this.reportChange(this.convert(hex));
  }

  /**
   * An empty text is returned as it is for every `type`, so the form gets "" and not an array or
   * object. For example, "#ff0000" as `rgb` gives [1, 0, 0] with `decimal` and [255, 0, 0]
   * without.
   */
  protected convert(hex: string): ColorValue {
    if (this.type() === "hex" || !hex) {
      return hex;
    }
    if (this.type() === "rgba") {
      return ColorUtils.hexToRgba(hex, this.decimal());
    }
    const [r, g, b] = ColorUtils.hexToRgb(hex, this.decimal());
    return this.type() === "rgb" ? [r, g, b] : { r, g, b };
  }

  /**
   * Goes by the shape of the value, not by `type`, so a form may start with a different shape from
   * the one it gets back. Channels must be on the scale that `decimal` names. Null and undefined
   * become an empty string.
   */
  private toHex(value: ColorValue | null | undefined): string {
    if (!value || typeof value === "string") {
      return value ?? "";
    }
    if (!Array.isArray(value)) {
      return ColorUtils.rgbToHex([value.r, value.g, value.b], this.decimal());
    }
    // Four entries include alpha: [1, 0, 0, 0.5] keeps its opacity. Otherwise the first three are
    // used.
    return value.length === 4
      ? ColorUtils.rgbaToHex(value, this.decimal())
      : ColorUtils.rgbToHex(value.slice(0, 3), this.decimal());
  }
}
