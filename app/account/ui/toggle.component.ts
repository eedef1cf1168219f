/*
 * Wraps a native checkbox, laid invisibly over a drawn switch, as a form control. User changes and
 * form writes both pass through `writeValue`, which updates the state and reports it to the
 * registered callbacks. It also works without a form, from its `value` input.
 */
import { Component, booleanAttribute, forwardRef, input, linkedSignal } from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { IconComponent } from "@app/ui/icon.component";

/** An on/off switch for forms. It reports every new value, also one that the form wrote; name it with `<label for>`. */
@Component({
  selector: "app-toggle",
  imports: [IconComponent],
  template: `
    <input
      type="checkbox"
      role="switch"
      class="peer absolute inset-0 z-1 size-full cursor-pointer opacity-0 disabled:cursor-default"
      [attr.id]="id() || null"
      [value]="current()"
      [checked]="!!current()"
      [attr.aria-checked]="!!current()"
      [disabled]="disabled()"
      (change)="writeValue(!current())"
    />
    <span
      class="flex h-6 w-11 items-center rounded-full p-0.5 outline-offset-2 outline-blue-600 transition-colors peer-focus-visible:outline-2"
      [class]="current() ? 'bg-blue-600' : 'bg-gray-400'"
    >
      <span
        class="flex size-5 items-center justify-center rounded-full bg-white text-2xs text-gray-800 shadow-card transition-[margin]"
        [class.ms-5]="current()"
      >
        @if (current() ? checkedIcon() : uncheckedIcon(); as icon) {
          <app-icon [icon]="icon" />
        }
      </span>
    </span>
  `,
  host: { class: "relative inline-block shrink-0", "[class.opacity-50]": "disabled()", "[attr.id]": "null" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ToggleComponent), multi: true }],
})
export class ToggleComponent implements ControlValueAccessor {
  /**
   * Goes to the inner checkbox and is removed from the host, so a label finds the control and the
   * id isn't there twice.
   */
  readonly id = input("");
  readonly value = input<unknown>(false);
  /** The form's own disabled state is not applied. */
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly checkedIcon = input("check");
  readonly uncheckedIcon = input("minus");

  /**
   * Holds what was last written until the `value` input changes, which then takes over without a
   * report to the form.
   */
  protected readonly current = linkedSignal(() => this.value());
  private onChange?: (value: unknown) => void;
  private onTouched?: () => void;

  writeValue(value: unknown): void {
    // Stops repeated reports of the same value. The comparison is strict: on a fresh toggle,
    // writing false ends here, while null is stored and reported although the switch still looks
    // off.
    if (value === this.current()) return;
    this.current.set(value);
    // Forms write the initial value before they register their callbacks, so both may still be
    // missing here.
    this.onChange?.(value);
    this.onTouched?.();
  }

  registerOnChange(callback: (value: unknown) => void): void {
    this.onChange = callback;
  }

  registerOnTouched(callback: () => void): void {
    this.onTouched = callback;
  }
}
