/*
 * Lets the author choose whether a block lists all labels of the chapter or a selection of them.
 * The labels come from the store, not from the block: `rows` pairs each one with its sequence for
 * display, while the form keeps just the mode and the ids of the ticked labels. Ticking a box goes
 * through `onCheckboxChange`, which writes a new id list to the form.
 */
import { Component, computed, inject } from "@angular/core";
import { NgTemplateOutlet } from "@angular/common";
import { ReactiveFormsModule } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import { MatRadioModule } from "@angular/material/radio";
import { Store } from "@ngxs/store";
import type { LabelsBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { LabelsState } from "@app/story/labels/labels.state";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { LabelPinComponent } from "@app/story/labels/view/label-pin.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { HtmlComponent } from "@app/ui/html.component";
import { ContentBlockEditBaseComponent } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import type { RecordGroup } from "../record-forms";

/**
 * Both modes render the same `entry` template, with a checkbox around it unless the mode is "all".
 * Switching the mode leaves `labelIds` untouched, so a selection reappears when the author returns
 * to "selected".
 */
@Component({
  selector: "app-labels-block-edit",
  imports: [
    AlertComponent,
    FormFieldComponent,
    HtmlComponent,
    LabelPinComponent,
    MatCheckbox,
    MatRadioModule,
    NgTemplateOutlet,
    ReactiveFormsModule,
  ],
  template: `
    <app-form-field isCompact label="Include" i18n-label [labelElement]="false">
      <mat-radio-group class="flex flex-col" [formControl]="form.controls.mode">
        <mat-radio-button value="all" i18n>All labels in chapter</mat-radio-button>
        <mat-radio-button value="selected" i18n>Selected labels only</mat-radio-button>
      </mat-radio-group>
    </app-form-field>
    <app-form-field isCompact label="Labels" i18n-label [labelElement]="false">
      @for (row of rows(); track row.label.id) {
        @let label = row.label;
        <ng-template #entry>
          <span class="flex items-center gap-2 py-1 text-sm">
            <app-label-pin
              size="sm"
              [pinType]="label.pinType"
              [labelTheme]="label.theme"
              [sequence]="row.sequence"
              [showOnNone]="true"
              [foregroundColor]="label.themeStyles?.pinForegroundColor"
              [backgroundColor]="label.themeStyles?.pinBackgroundColor"
            />
            <app-html class="min-w-0 wrap-anywhere" [markdownText]="label.title" />
          </span>
        </ng-template>
        @if (form.controls.mode.value === "all") {
          <ng-container [ngTemplateOutlet]="entry" />
        } @else {
          <mat-checkbox
            class="block!"
            [checked]="form.controls.labelIds.value.includes(label.id)"
            (change)="onCheckboxChange($event.checked, label.id)"
          >
            <ng-container [ngTemplateOutlet]="entry" />
          </mat-checkbox>
        }
      } @empty {
        <app-alert size="sm" i18n
          >Select the label icon in the toolbar, then begin adding labels to the 3D canvas.</app-alert
        >
      }
    </app-form-field>
  `,
  host: { class: "small-choices flex flex-col gap-3" },
  providers: [provideValueAccessor(() => LabelsBlockEditComponent)],
})
export class LabelsBlockEditComponent extends ContentBlockEditBaseComponent<LabelsBlock, RecordGroup<LabelsBlock>> {
  private readonly studioLabelsService = inject(StudioLabelsService);
  private readonly labels = inject(Store).selectSignal(LabelsState.getChapterLabels);

  /**
   * Recomputed when the chapter's labels change. The sequence is worked out here once per label,
   * so that the template doesn't call the service on each change detection.
   */
  protected readonly rows = computed(() =>
    this.labels().map((label) => ({ label, sequence: this.studioLabelsService.getLabelSequence(label) })),
  );

  protected createForm() {
    return this.createTypedFormGroup(ContentBlockType.Labels);
  }

  /**
   * Removes the id before appending it, so that ticking can't store it twice. The list keeps the
   * order of ticking, not that of the rows: with ["a", "b"], unticking "a" gives ["b"], and
   * ticking it again gives ["b", "a"]. Ids without a row in the current chapter stay in the list.
   */
  protected onCheckboxChange(ticked: boolean, labelId: string): void {
    const { labelIds } = this.form.controls;
    const others = labelIds.value.filter((id) => id !== labelId);
    // Sets a new array instead of changing the old one in place, because `setValue` is what
    // announces the edit to the form.
    labelIds.setValue(ticked ? [...others, labelId] : others);
  }
}
