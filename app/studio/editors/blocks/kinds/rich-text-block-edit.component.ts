/*
 * Edits the markdown of a text block and shows a character counter beside it. The length limit is
 * an input, so the validator is attached in an effect rather than when the form is created, and an
 * invalid control brings up the message next to the counter.
 */
import { Component, effect, input, untracked } from "@angular/core";
import { ReactiveFormsModule, Validators } from "@angular/forms";
import type { RichTextBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { RichTextEditComponent } from "../../rich-text/rich-text-edit.component";
import { ContentBlockEditBaseComponent } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import { type RecordGroup, silently } from "../record-forms";

@Component({
  selector: "app-rich-text-block-edit",
  imports: [CharacterCounterComponent, FormFieldComponent, ReactiveFormsModule, RichTextEditComponent],
  template: `
    <app-form-field isCompact>
      <app-rich-text-edit
        #field
        compact
        placeholder="Type and format text"
        i18n-placeholder
        [formControl]="form.controls.markdown"
        [maxLength]="maxLength()"
      />
      <span form-field-help class="flex">
        @if (form.controls.markdown.invalid) {
          <span class="text-red-700 dark:text-red-300" i18n>Maximum characters</span>
        }
        <app-character-counter class="ms-auto" display="inline" [field]="field" [padded]="false" />
      </span>
    </app-form-field>
  `,
  host: { class: "block" },
  providers: [provideValueAccessor(() => RichTextBlockEditComponent)],
})
export class RichTextBlockEditComponent extends ContentBlockEditBaseComponent<
  RichTextBlock,
  RecordGroup<RichTextBlock>
> {
  /**
   * Inclusive: with the default, 10000 characters are valid and 10001 are not.
   */
  readonly maxLength = input(10000);

  constructor() {
    super();
    // Runs again whenever the limit changes, replacing the previous validator.
    effect(() => {
      const { markdown } = this.form.controls;
      markdown.setValidators(Validators.maxLength(this.maxLength()));
      // `setValidators` doesn't recheck the current text by itself. The recheck is silent because
      // a new limit isn't an edit, and untracked so that the effect depends on no signal read
      // along the way.
      untracked(() => markdown.updateValueAndValidity(silently));
    });
  }

  protected createForm() {
    return this.createTypedFormGroup(ContentBlockType.RichText);
  }
}
