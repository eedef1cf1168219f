/*
 * Shows one checkbox per collection and offers the checked ids as the value of a form control. A
 * change of a checkbox goes through toggle, which builds a new array from the rows instead of
 * editing the old one.
 */
import { Component, forwardRef, input } from "@angular/core";
import { NG_VALUE_ACCESSOR } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import type { OrganizationCollection } from "@app/core/records/team.records";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";

/** A checklist of collections; its value is the checked ids, in row order. */
@Component({
  selector: "app-collections-input",
  imports: [MatCheckbox],
  template: `
    @for (collection of collections(); track collection.collection_id) {
      <mat-checkbox
        [checked]="!!value?.includes(collection.collection_id)"
        [disabled]="disabled"
        (change)="toggle(collection.collection_id, $event.checked)"
      >
        {{ collection.collection_name }}
      </mat-checkbox>
    }
  `,
  host: { class: "flex flex-col gap-1" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => CollectionsInputComponent), multi: true }],
})
export class CollectionsInputComponent extends AbstractInputControlComponent<number[]> {
  readonly collections = input<readonly OrganizationCollection[]>([]);

  protected toggle(toggled: number, checked: boolean): void {
    const ids = this.collections().map(({ collection_id }) => collection_id);
    // Filtering the rows keeps their order: with the rows 1, 2, 3 and the value [3], checking 1
    // gives [1, 3]. Ids without a row are dropped, and a missing value counts as nothing checked.
    this.value = ids.filter((id) => (id === toggled ? checked : this.value?.includes(id)));
  }

  /** The template reads the value itself. */
  protected setFormValues(): void {}
}
