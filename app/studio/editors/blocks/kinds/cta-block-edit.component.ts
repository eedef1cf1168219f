/*
 * Edits the link type, label and address of a call-to-action block. The three inputs are bound
 * directly to the controls of the form, and the base class takes care of filling it from a block.
 */
import { Component } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import type { CTABlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ContentBlockEditBaseComponent } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import type { RecordGroup } from "../record-forms";

@Component({
  selector: "app-cta-block-edit",
  imports: [FormFieldComponent, InputDirective, ReactiveFormsModule],
  template: `
    <app-form-field isCompact label="Link Type" i18n-label>
      <select appInput size="md" [formControl]="form.controls.action">
        <option value="link" i18n>Link</option>
        <option value="ar-link" i18n>AR Link</option>
      </select>
    </app-form-field>
    <app-form-field isCompact label="Label" i18n-label>
      <input appInput size="md" placeholder="Learn More" i18n-placeholder [formControl]="form.controls.label" />
    </app-form-field>
    <app-form-field isCompact label="URL" i18n-label>
      <input appInput size="md" inputmode="url" placeholder="https://example.com" [formControl]="form.controls.url" />
    </app-form-field>
  `,
  host: { class: "flex flex-col gap-3" },
  providers: [provideValueAccessor(() => CtaBlockEditComponent)],
})
export class CtaBlockEditComponent extends ContentBlockEditBaseComponent<CTABlock, RecordGroup<CTABlock>> {
  protected createForm() {
    // The controls and their initial values are derived from a newly created block of this type. A
    // field that the template binds must therefore be present in that new block, or it would have
    // no control.
    return this.createTypedFormGroup(ContentBlockType.CTA);
  }
}
