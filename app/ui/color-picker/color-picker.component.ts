/*
 * Keeps the colour as hue, saturation, value and alpha, and lets pointer, keys, sliders and
 * eyedropper change it. Their handlers end in `change`, which merges the new channels into `hsva`
 * and emits the colour as hex. The parent may hand that hex back through `color`, and `hsva` then
 * keeps its finer values instead of reading the rounded text.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import {
  Component,
  type ElementRef,
  booleanAttribute,
  computed,
  input,
  linkedSignal,
  output,
  viewChild,
} from "@angular/core";
import { clamp } from "@app/core/util/clamp";
import { ButtonComponent } from "../buttons/button.component";
import { IconComponent } from "../icon.component";
import { type Hsva, hexToHsva, hsvaToHex } from "./hsva";

/** The browser's own tool for taking a colour from the screen; not every browser has it. */
declare const EyeDropper: new () => { open(): Promise<{ sRGBHex: string }> };

const STEP = 0.01;
const WIDE_STEP = 0.1;

/**
 * Directions only; `changeByKey` multiplies them by the step size. Keys that are not listed keep
 * their normal effect.
 */
const keySteps: Partial<Record<string, { saturation?: number; value?: number }>> = {
  ArrowLeft: { saturation: -1 },
  ArrowRight: { saturation: 1 },
  ArrowUp: { value: 1 },
  ArrowDown: { value: -1 },
};

/** Panel of a colour field: an area for saturation and brightness, sliders for hue and opacity, an eyedropper. */
@Component({
  selector: "app-color-picker",
  imports: [ButtonComponent, CdkTrapFocus, IconComponent],
  templateUrl: "./color-picker.component.html",
  styleUrl: "./color-picker.component.css",
})
export class ColorPickerComponent {
  readonly color = input.required<string>();
  readonly alpha = input(false, { transform: booleanAttribute });
  readonly colorChange = output<string>();

  private readonly area = viewChild.required<ElementRef<HTMLElement>>("area");
  protected readonly hsva = linkedSignal<string, Hsva>({
    source: this.color,
    // The comparison is by text, so a colour that differs from the last one emitted is read anew.
    // The previous value still goes along, to supply the hue for a grey and the saturation for
    // black.
    computation: (color, previous) =>
      // The parent passes back the colour that was just emitted. Its hex text is rounded: keep the exact values.
      previous && hsvaToHex(previous.value, this.alpha()) === color
        ? previous.value
        : hexToHsva(color, previous?.value),
  });
  protected readonly opaqueColor = computed(() => hsvaToHex(this.hsva(), false));
  protected readonly areaText = computed(() => {
    const { saturation, value } = this.hsva();
    return $localize`Saturation ${Math.round(saturation * 100)}:saturation: %, brightness ${Math.round(value * 100)}:brightness: %`;
  });
  protected readonly canPickFromScreen = "EyeDropper" in window;

  focus(): void {
    this.area().nativeElement.focus();
  }

  /**
   * The signal is updated first, so the emitted hex already includes the change. Channels that are
   * not named keep their values.
   */
  protected change(changes: Partial<Hsva>): void {
    this.hsva.update((hsva) => ({ ...hsva, ...changes }));
    this.colorChange.emit(hsvaToHex(this.hsva(), this.alpha()));
  }

  protected changeByPointer(event: PointerEvent): void {
    const area = event.currentTarget as HTMLElement;
    if (event.type === "pointerdown") {
      // Capture keeps the moves coming while the pointer is dragged beyond the area; the clamps
      // below then hold the colour at its edge.
      area.setPointerCapture(event.pointerId);
    }
    // Zero while the pointer merely hovers, so only a drag or a press changes the colour.
    if (event.buttons) {
      const { left, top, width, height } = area.getBoundingClientRect();
      // Brightness grows upwards while `clientY` grows downwards, hence the subtraction. In an
      // area of 200 by 100 pixels, a point 50 from the left and 25 from the top gives saturation
      // 0.25 and value 0.75.
      this.change({
        saturation: clamp((event.clientX - left) / width, 0, 1),
        value: clamp(1 - (event.clientY - top) / height, 0, 1),
      });
    }
  }

  protected changeByKey(event: KeyboardEvent): void {
    const steps = keySteps[event.key];
    if (steps) {
      // Otherwise the arrow keys would also scroll the page.
      event.preventDefault();
      // With Shift, ArrowUp at a value of 0.95 reaches 1.05, which is clamped to 1.
      const size = event.shiftKey ? WIDE_STEP : STEP;
      const { saturation, value } = this.hsva();
      this.change({
        saturation: clamp(saturation + (steps.saturation ?? 0) * size, 0, 1),
        value: clamp(value + (steps.value ?? 0) * size, 0, 1),
      });
    }
  }

  /**
   * The number is stored unscaled, so the sliders must use the units of `Hsva`: hue up to 360,
   * alpha up to 1.
   */
  protected changeBySlider(channel: "hue" | "alpha", event: Event): void {
    this.change({ [channel]: (event.target as HTMLInputElement).valueAsNumber });
  }

  protected async pickFromScreen(): Promise<void> {
    try {
      const { sRGBHex } = await new EyeDropper().open();
      // The eyedropper gives no opacity, so the current alpha is put back over the one read from
      // its hex.
      this.change({ ...hexToHsva(sRGBHex, this.hsva()), alpha: this.hsva().alpha });
    } catch {
      // Escape leaves the colour as it is.
    }
  }
}
