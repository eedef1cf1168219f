/*
 * Hands the calls that Angular's forms make on this component to the value accessor of the inner
 * element, and so keeps no value itself. `control` looks up the shared form control on each
 * access.
 */
import { Component, Input, ViewChild, inject } from "@angular/core";
import { ControlContainer, type ControlValueAccessor, FormControl, FormControlDirective } from "@angular/forms";

/**
 * Base of a control whose view holds one inner element with `[formControl]="control"`: the caller's binding and
 * the inner element share one form control. Needs a form around it.
 */
@Component({ selector: "app-base-accessor-control", template: "" })
export class BaseAccessorControlComponent implements ControlValueAccessor {
  @Input() formControl?: FormControl;
  @Input() formControlName?: string;
  @ViewChild(FormControlDirective, { static: true }) protected innerControl?: FormControlDirective;

  private readonly container = inject(ControlContainer);

  get control(): FormControl {
    const control = this.formControl ?? this.container.control?.get(this.formControlName ?? "");
    // Turns away a group or an array of that name as well as an unknown name.
    if (!(control instanceof FormControl)) {
      throw new Error(
        `The form has no control named "${this.formControlName}": give formControl or an existing formControlName.`,
      );
    }
    return control;
  }

  registerOnTouched(callback: () => void): void {
    this.innerControl?.valueAccessor?.registerOnTouched(callback);
  }

  registerOnChange(callback: (value: unknown) => void): void {
    this.innerControl?.valueAccessor?.registerOnChange(callback);
  }

  writeValue(value: unknown): void {
    this.innerControl?.valueAccessor?.writeValue(value);
  }

  setDisabledState(isDisabled: boolean): void {
    // The second `?.` is there because `setDisabledState` is optional for a value accessor.
    this.innerControl?.valueAccessor?.setDisabledState?.(isDisabled);
  }
}
