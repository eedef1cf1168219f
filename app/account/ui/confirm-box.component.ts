import { Component, input } from "@angular/core";
import { type FormControl, ReactiveFormsModule } from "@angular/forms";

/** The checkbox with which a user confirms a step that can't be undone; the content is its label. */
@Component({
  selector: "app-confirm-box",
  imports: [ReactiveFormsModule],
  template: `
    <label class="flex cursor-pointer items-start gap-2.5">
      <input type="checkbox" class="mt-0.5 size-4 shrink-0 accent-blue-600" [formControl]="control()" />
      <span><ng-content /></span>
    </label>
  `,
  host: { class: "mt-4 block" },
})
export class ConfirmBoxComponent {
  readonly control = input.required<FormControl<boolean>>();
}
