/*
 * A form control whose text field opens `ColorPickerComponent` in a CDK overlay. Typed text and
 * picked colours meet in `changeColor`, which stores the hex in `hexValue` and reports it to the
 * form in the shape that `type` asks for. Values from the form come in through `writeValue`
 * without being reported back. `isOpen` drives the overlay, and `open` and `close` are the two
 * places that change it, so their events fire once for each change of state.
 */
import { CdkConnectedOverlay, CdkOverlayOrigin, type ConnectedPosition } from "@angular/cdk/overlay";
import {
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  forwardRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { ColorUtils, type RecipeColor } from "@app/core/color/color-utils";
import { ColorPickerComponent } from "./color-picker.component";
import type { ControlSize } from "../forms/control-size";
import { InputDirective } from "../forms/input.directive";
import { SwatchComponent } from "./swatch.component";

export type ColorValueType = "hex" | "rgb" | "rgba" | "rgbColor";
export type ColorValue = string | number[] | RecipeColor;

/** Room for the swatch at the field's start. */
const insets: Record<ControlSize, number> = { xs: 28, sm: 32, md: 36, lg: 44, xl: 56 };

/**
 * Three, six or eight digits after a required "#": "#fff" passes, while "fff" and "#ffff" do not.
 */
const HEX_COLOR = /^#(?:[\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i;

/**
 * In a left-to-right page, `left` puts the picker's right edge at the field's left edge, and the
 * offset of -8 leaves a gap of 8 pixels between them.
 */
const positions: Record<string, ConnectedPosition> = {
  left: { originX: "start", originY: "top", overlayX: "end", overlayY: "top", offsetX: -8 },
  right: { originX: "end", originY: "top", overlayX: "start", overlayY: "top", offsetX: 8 },
  top: { originX: "start", originY: "top", overlayX: "start", overlayY: "bottom", offsetY: -8 },
  bottom: { originX: "start", originY: "bottom", overlayX: "start", overlayY: "top", offsetY: 8 },
};

/**
 * Shared by all instances on the page, so that no two pickers get the same element id.
 */
let nextPickerId = 0;

/** A colour as text with a swatch; opens a colour picker and gives the form the colour as `type` says. */
@Component({
  selector: "app-color-picker-input",
  imports: [CdkConnectedOverlay, CdkOverlayOrigin, ColorPickerComponent, InputDirective, SwatchComponent],
  template: `
    <input
      appInput
      cdkOverlayOrigin
      #origin="cdkOverlayOrigin"
      type="text"
      autocomplete="off"
      role="combobox"
      aria-haspopup="dialog"
      [attr.aria-controls]="isOpen() ? pickerId : null"
      [attr.aria-expanded]="isOpen()"
      [attr.aria-label]="label() || null"
      [size]="size()"
      [value]="hexValue()"
      [disabled]="disabled()"
      [attr.data-test]="dataTestAttributeVal() || null"
      [style.padding-left.px]="inset()"
      (click)="open()"
      (keydown)="handleKey($event)"
      (input)="takeText($event)"
      (change)="dropUnfinishedText($event)"
    />
    <app-swatch
      class="pointer-events-none absolute! top-1 left-1"
      [highlightSelected]="false"
      [size]="size()"
      [color]="hexValue() || 'transparent'"
    />
    <ng-template
      cdkConnectedOverlay
      [cdkConnectedOverlayOrigin]="origin"
      [cdkConnectedOverlayOpen]="isOpen()"
      [cdkConnectedOverlayPositions]="pickerPositions()"
      [cdkConnectedOverlayPush]="true"
      [cdkConnectedOverlayViewportMargin]="8"
      (overlayOutsideClick)="closeFromOutside($event)"
      (overlayKeydown)="closeByKey($event)"
      (detach)="close()"
    >
      <app-color-picker [id]="pickerId" [alpha]="alpha()" [color]="pickerColor()" (colorChange)="changeColor($event)" />
    </ng-template>
  `,
  host: { class: "relative block" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ColorPickerInputComponent), multi: true }],
})
export class ColorPickerInputComponent implements ControlValueAccessor {
  readonly size = input<ControlSize>("lg");
  readonly type = input<ColorValueType>("hex");
  /**
   * One of the keys of `positions`; an unknown name counts as "left".
   */
  readonly colorPosition = input("left");
  /** Accepted from callers: the picker always opens above the page, so no container cuts it off. */
  readonly useRootContainer = input(true, { transform: booleanAttribute });
  /** Channels as fractions instead of 0 to 255. */
  readonly decimal = input(true, { transform: booleanAttribute });
  readonly alpha = input(false, { transform: booleanAttribute });
  readonly dataTestAttributeVal = input("");
  /** Name for screen readers where no label stands around the field. */
  readonly label = input("");

  readonly colorPickerOpen = output();
  readonly colorPickerClose = output<ColorValue>();

  protected readonly hexValue = signal("");
  protected readonly disabled = signal(false);
  protected readonly inset = computed(() => insets[this.size()]);
  /**
   * Given to the picker in the overlay. `aria-controls` names it only while the picker is open, as
   * the element doesn't exist otherwise.
   */
  protected readonly pickerId = `color-picker-${nextPickerId++}`;
  protected readonly isOpen = signal(false);
  /**
   * `hexValue` can be empty or hold a string from the form in another notation, which the picker
   * could not read as hex. It then starts from white, and the form's value stays as it is.
   */
  protected readonly pickerColor = computed(() => (HEX_COLOR.test(this.hexValue()) ? this.hexValue() : "#ffffff"));
  /**
   * The CDK tries the positions in order and takes the first that fits. For "top" the list is top,
   * left, right, bottom.
   */
  protected readonly pickerPositions = computed(() => {
    const first = positions[this.colorPosition()] ?? positions["left"];
    return [first, ...Object.values(positions).filter((position) => position !== first)];
  });
  /**
   * Undefined while the overlay is closed.
   */
  private readonly picker = viewChild(ColorPickerComponent);
  /**
   * The host element, which holds both the input and the swatch.
   */
  private readonly field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private reportChange: (value: ColorValue) => void = () => undefined;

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

  /**
   * Clicking a field that is already open changes nothing and emits no second event.
   */
  protected open(): void {
    if (!this.isOpen() && !this.disabled()) {
      this.isOpen.set(true);
      this.colorPickerOpen.emit();
    }
  }

  /**
   * Reached by an outside click, Escape, Tab and the overlay's own `detach`. The check keeps a
   * `detach` that follows one of the others from emitting twice. The form needs no report here,
   * since `changeColor` made it with each change.
   */
  protected close(): void {
    if (this.isOpen()) {
      this.isOpen.set(false);
      this.colorPickerClose.emit(this.convert(this.hexValue()));
    }
  }

  /**
   * The overlay counts the field as outside. Without this check, a click into the text to edit it
   * would close the picker.
   */
  protected closeFromOutside(event: MouseEvent): void {
    if (!this.field.contains(event.target as Node)) {
      this.close();
    }
  }

  protected closeByKey(event: KeyboardEvent): void {
    if (event.key === "Escape") {
      event.preventDefault();
      this.close();
      // The focus may be inside the picker, which is about to vanish; going back to the input
      // keeps the keyboard's place on the page.
      this.field.querySelector("input")?.focus();
    }
  }

  /** Enter and ArrowDown move the focus into the picker, whose overlay is the last element of the page. */
  protected handleKey(event: KeyboardEvent): void {
    // Preventing the default keeps Enter from submitting a surrounding form.
    if (event.key === "Enter" || event.key === "ArrowDown") {
      event.preventDefault();
      this.open();
      // The picker exists only after Angular has rendered the opened overlay, so the focus has to
      // wait for a later task. In a disabled field nothing opens, and `?.` skips the call.
      setTimeout(() => this.picker()?.focus());
    } else if (event.key === "Tab" && this.isOpen()) {
      // The default is not prevented, so the focus still moves on to the next element.
      this.close();
    }
  }

  /**
   * Stores a text only when it is a complete colour. While "#112233" is typed, "#112" is already
   * reported as a colour, "#1122" and "#11223" are passed over, and the full text is reported
   * last.
   */
  protected takeText(event: Event): void {
    const text = (event.target as HTMLInputElement).value.trim();
    if (HEX_COLOR.test(text)) {
      this.changeColor(text);
    }
  }

  /** Restores the form's colour when the typed text is no valid one. */
  protected dropUnfinishedText(event: Event): void {
    // Written straight to the element: `hexValue` did not change with the rejected text, so the
    // `[value]` binding would not refresh the field.
    (event.target as HTMLInputElement).value = this.hexValue();
  }

  protected changeColor(hex: string): void {
    this.hexValue.set(hex);
    this.reportChange(this.convert(hex));
  }

  /**
   * With `decimal` off, "#00ff00" becomes [0, 255, 0] for `rgb` and { r: 0, g: 255, b: 0 } for
   * `rgbColor`. Empty text stays empty for every `type`.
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
   * A string is taken over unchecked, which is why `pickerColor` tests it again. Objects and
   * arrays are read on the scale set by `decimal`, the same one that `convert` writes.
   */
  private toHex(value: ColorValue | null | undefined): string {
    if (!value || typeof value === "string") {
      return value ?? "";
    }
    if (!Array.isArray(value)) {
      return ColorUtils.rgbToHex([value.r, value.g, value.b], this.decimal());
    }
    return value.length === 4
      ? ColorUtils.rgbaToHex(value, this.decimal())
      : ColorUtils.rgbToHex(value.slice(0, 3), this.decimal());
  }
}
