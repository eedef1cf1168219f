import { MessageService } from "@app/core/events/message.service";
import {
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  computed,
  forwardRef,
  input,
  output,
  signal,
  viewChild,
  inject,
} from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import type { ControlSize, Theme } from "./control-size";
import { InputDirective } from "./input.directive";

/** A number as a slider and a number field side by side, both editing one value. */
@Component({
  selector: "app-slider",
  imports: [InputDirective],
  template: `
    <input
      #range
      type="range"
      class="app-range min-w-0 flex-1"
      [min]="min()"
      [max]="max()"
      [step]="step()"
      [disabled]="disabled()"
      [attr.aria-label]="label()"
      [style.--filled]="filled()"
      (input)="handleInput($event)"
      (focus)="focused.emit()"
      (blur)="blurred.emit()"
      (mouseup)="mouseUp.emit()"
    />
    <input
      #field
      type="number"
      appInput
      data-test="sliderNumberInput"
      class="shrink-0 grow-0"
      [theme]="theme()"
      [size]="size()"
      [min]="min()"
      [max]="max()"
      [step]="step()"
      [disabled]="disabled()"
      [attr.aria-label]="label()"
      [style.width.px]="numberWidth()"
      (input)="handleInput($event)"
      (change)="explainRange()"
      (focus)="focused.emit()"
      (blur)="blurred.emit()"
    />
  `,
  host: { class: "flex items-center gap-2" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => SliderComponent), multi: true }],
})
export class SliderComponent implements ControlValueAccessor {
  readonly theme = input<Theme>("dark");
  readonly size = input<ControlSize>("lg");
  readonly min = input(0);
  readonly max = input(100);
  readonly step = input(1);
  /** How many digits the number field is sized for. */
  readonly digitSize = input(5);
  readonly label = input("");
  /** Set where the editor stores any number: entering one beyond the slider's ends then shows no message. */
  readonly allowOutOfRange = input(false, { transform: booleanAttribute });

  readonly focused = output();
  readonly blurred = output();
  readonly mouseUp = output();

  protected readonly value = signal<number | null>(0);
  protected readonly disabled = signal(false);
  protected readonly numberWidth = computed(() => 40 + 8 * this.digitSize());
  protected readonly filled = computed(() => {
    const share = ((this.value() ?? this.min()) - this.min()) / (this.max() - this.min());
    return Math.min(Math.max(share, 0), 1);
  });

  private readonly range = viewChild.required<ElementRef<HTMLInputElement>>("range");
  private readonly field = viewChild.required<string, ElementRef<HTMLInputElement>>("field", { read: ElementRef });
  private readonly messages = inject(MessageService);
  private reportChange: (value: number | null) => void = () => undefined;

  constructor() {
    // After the bindings: a range input clamps its value to the limits that it has at that moment.
    afterRenderEffect(() => {
      const value = this.value();
      const [range, field] = [this.range().nativeElement, this.field().nativeElement];
      const [min] = [this.min(), this.max(), this.step()];
      range.value = String(value ?? min);
      // "-0" and ".0" already mean the value: rewriting them would spoil the number that is being typed.
      if (value === null ? !field.validity.badInput : field.valueAsNumber !== value) field.value = String(value ?? "");
    });
  }

  writeValue(value: number | null): void {
    this.value.set(value);
  }

  registerOnChange(callback: (value: number | null) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(): void {
    // The slider never counts as touched.
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled.set(isDisabled);
  }

  /** Passes on what was typed, in or out of range; a cleared field gives no number. */
  protected handleInput(event: Event): void {
    const { valueAsNumber } = event.target as HTMLInputElement;
    const value = Number.isNaN(valueAsNumber) ? null : valueAsNumber;
    this.value.set(value);
    this.reportChange(value);
  }

  /** The editors around the field put another number in place of one that they can't take. */
  protected explainRange(): void {
    if (this.allowOutOfRange()) return;
    const [value, min, max] = [this.value(), this.min(), this.max()];
    if (value === null || value < min || value > max)
      void this.messages.show($localize`Enter a number from ${min}:MIN: to ${max}:MAX:.`);
  }
}
