/*
 * Wraps a compact rich text editor in a labelled form field and binds it to a control that the
 * parent owns.
 */
import { Component, input } from "@angular/core";
import { type FormControl, ReactiveFormsModule } from "@angular/forms";
import type { ControlSize } from "@app/ui/forms/control-size";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { RichTextEditComponent } from "../../rich-text/rich-text-edit.component";

/** The caption of an image or a video. */
@Component({
  selector: "app-caption-field",
  imports: [FormFieldComponent, ReactiveFormsModule, RichTextEditComponent],
  template: `
    <app-form-field isCompact label="Caption" i18n-label>
      <app-rich-text-edit
        compact
        mode="basic"
        [inline]="false"
        [size]="size()"
        [placeholder]="placeholder()"
        [formControl]="control()"
      />
    </app-form-field>
  `,
  host: { class: "block" },
})
export class CaptionFieldComponent {
  /**
   * Edits go straight into this control and so into the parent's form, which is why the component
   * has no output. The parent must pass the control itself, not its value.
   */
  readonly control = input.required<FormControl<string>>();
  readonly placeholder = input.required<string>();
  readonly size = input<ControlSize>("md");
}
