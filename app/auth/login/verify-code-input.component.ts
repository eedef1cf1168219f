/*
 * Wraps one text input as a form control, so that a parent can bind the whole code with
 * `formControlName`. What is typed runs from the inner form's `valueChanges` to the `value` of the
 * base class; in the other direction `setFormValues` puts a value into the inner form.
 */
import { Component, type ElementRef, forwardRef, input, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, NG_VALUE_ACCESSOR, ReactiveFormsModule, Validators } from "@angular/forms";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { distinctUntilChanged } from "rxjs";

/** The one field for the letters of a code. */
@Component({
  selector: "app-verify-code-input",
  imports: [FormFieldComponent, InputDirective, ReactiveFormsModule],
  template: `
    <form [formGroup]="form">
      <app-form-field label="Enter code" i18n-label>
        <input
          #field
          appInput
          formControlName="value"
          autocomplete="off"
          autocapitalize="characters"
          spellcheck="false"
          aria-label="Enter code"
          i18n-aria-label
          class="!w-[140px] text-center !font-mono tracking-wider uppercase"
          [maxlength]="length()"
          [style.height.px]="size() === 'small' ? 60 : 64"
          [style.font-size.px]="size() === 'large' ? 32 : 24"
        />
      </app-form-field>
    </form>
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => VerifyCodeInputComponent), multi: true }],
  host: { class: "block" },
})
export class VerifyCodeInputComponent extends AbstractInputControlComponent<string> {
  readonly length = input.required<number>();
  /**
   * Only pixels differ: small is 60 high and the others 64, while the font is 32 for large and 24
   * otherwise.
   */
  readonly size = input<"small" | "medium" | "large">("medium");

  protected readonly form = new FormGroup({
    value: new FormControl("", { nonNullable: true, validators: Validators.required }),
  });
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>("field");

  constructor() {
    super();
    // `takeUntilDestroyed` without an argument needs an injection context, so this has to stay in
    // the constructor.
    this.form.controls.value.valueChanges
      .pipe(distinctUntilChanged(), takeUntilDestroyed())
      .subscribe((value) => (this.value = value));
  }

  /**
   * Works only once the view exists: a required `viewChild` throws when it is read earlier.
   */
  focus(): void {
    this.field().nativeElement.focus();
  }

  override setDisabledState(isDisabled: boolean): void {
    super.setDisabledState(isDisabled);
    // Switching the state would otherwise emit `valueChanges`, as if the user had typed something.
    if (isDisabled) this.form.disable({ emitEvent: false });
    else this.form.enable({ emitEvent: false });
  }

  protected override setFormValues(value: string | null): void {
    // `setValue` emits, so the value also runs through the subscription in the constructor. Null
    // becomes the empty text.
    this.form.setValue({ value: value ?? "" });
  }
}
