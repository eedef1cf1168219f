import { Directive, Input, booleanAttribute, signal } from "@angular/core";
import type { ControlValueAccessor } from "@angular/forms";
import { deepEqual } from "fast-equals";

/**
 * Base of a control that keeps its own value and usually shows it in an inner form. Setting `value` is an edit, which the
 * form around the control hears of; `writeValue` only shows what that form holds.
 */
@Directive({ selector: "app-abstract-input-control" })
export abstract class AbstractInputControlComponent<T> implements ControlValueAccessor {
  private readonly currentValue = signal<T | undefined>(undefined);
  private readonly isDisabled = signal(false);
  private reportChange: (value: T) => void = () => undefined;
  protected reportTouched: () => void = () => undefined;

  @Input()
  get value(): T | undefined {
    return this.currentValue();
  }

  set value(value: T) {
    if (this.take(value)) this.reportChange(value);
  }

  @Input({ transform: booleanAttribute })
  get disabled(): boolean {
    return this.isDisabled();
  }

  set disabled(disabled: boolean) {
    this.isDisabled.set(disabled);
  }

  /** Puts the value into the subclass's own view or inner form. */
  protected abstract setFormValues(value: T): void;

  writeValue(value: T): void {
    this.take(value);
  }

  registerOnChange(callback: (value: T) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(callback: () => void): void {
    this.reportTouched = callback;
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled = isDisabled;
  }

  /** False for a value that equals the present one. */
  private take(value: T): boolean {
    if (deepEqual(value, this.currentValue())) return false;
    this.currentValue.set(value);
    this.setFormValues(value);
    return true;
  }
}
