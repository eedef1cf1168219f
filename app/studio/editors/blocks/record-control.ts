import { ChangeDetectorRef, Directive, type Provider, type Type, forwardRef, inject } from "@angular/core";
import { type AbstractControl, NG_VALUE_ACCESSOR } from "@angular/forms";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";
import { silently } from "./record-forms";

export function provideValueAccessor(getComponent: () => Type<unknown>): Provider {
  return { provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(getComponent), multi: true };
}

/** Base class of form controls that edit a record with an inner form. Every inner change emits a new record. */
@Directive()
export abstract class RecordControl<T, Form extends AbstractControl> extends AbstractInputControlComponent<T> {
  protected readonly form: Form = this.createForm();

  private readonly changeDetector = inject(ChangeDetectorRef);

  constructor() {
    super();
    // Unsubscribes with the form.
    this.form.valueChanges.subscribe(() => this.handleEdit());
  }

  /** Called before the subclass's fields are initialised. */
  protected abstract createForm(): Form;

  /** Fills the form without change events, which would count as edits. */
  protected abstract valueToForm(value: T): void;

  protected formToValue(): T {
    return this.form.getRawValue() as T;
  }

  protected handleEdit(): void {
    this.value = this.formToValue();
    this.changeDetector.markForCheck();
  }

  protected setFormValues(value: T): void {
    if (value === null || value === undefined) return;
    this.valueToForm(value);
    this.changeDetector.markForCheck();
  }

  override setDisabledState(isDisabled: boolean): void {
    if (isDisabled === this.disabled) return;
    super.setDisabledState(isDisabled);
    if (isDisabled) this.form.disable(silently);
    else this.form.enable(silently);
  }
}
