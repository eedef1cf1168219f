/*
 * Edits a select-anatomy question, whose answers are object ids picked on the 3D model. The ids
 * live in two places, the form's correctAnswer and the checked marks of the engine's nodes, and
 * setSelected changes both together. A click on an object toggles it, a click on a list entry
 * removes it, and markAnswers restores the marks from the form when the editor becomes active,
 * when picking starts, or when a click on nothing has cleared them.
 */
import { Component, effect, untracked } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import { MatRadioModule } from "@angular/material/radio";
import { MatTooltip } from "@angular/material/tooltip";
import { UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { SelectAnatomyData } from "@app/story/quiz/quiz-question";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { IconComponent } from "@app/ui/icon.component";
import { provideValueAccessor } from "../blocks/record-control";
import { type RecordGroup, createRecordGroup } from "../blocks/record-forms";
import { AddAnswersComponent } from "./add-answers.component";
import { ObjectListDirective } from "./object-list.directive";
import { QuizDataComponent } from "./quiz-data.component";

@Component({
  selector: "app-quiz-select-anatomy-edit",
  imports: [
    AddAnswersComponent,
    FormFieldComponent,
    IconComponent,
    MatCheckbox,
    MatRadioModule,
    MatTooltip,
    ObjectListDirective,
    ReactiveFormsModule,
  ],
  template: `
    @let objectIds = answer.value;
    @if (objectIds.length) {
      <mat-checkbox [formControl]="form.controls.showAnswerList" i18n
        >Show selected structure names in question text</mat-checkbox
      >
    }
    <app-form-field
      #list="objectList"
      isCompact
      label="Answer Choices"
      i18n-label
      [labelElement]="false"
      [appObjectList]="objectIds"
    >
      @for (id of objectIds; track id; let index = $index) {
        <button
          type="button"
          class="flex w-full items-center gap-2 rounded px-2 py-1.5 text-start text-sm -outline-offset-2 hover:bg-ink/5"
          (click)="setSelected([id], false)"
        >
          <span class="sr-only" i18n>Remove</span>
          <span class="min-w-0 flex-1 wrap-anywhere">{{ list.objectLabels()[index] }}</span>
          <app-icon class="text-xs text-ink-muted" icon="times" matTooltip="Remove" i18n-matTooltip />
        </button>
      }
      <app-add-answers [isPicking]="isPicking()" (requested)="markAnswers(); startPicking()" />
    </app-form-field>
    <app-form-field isCompact label="Selection Rule" i18n-label [labelElement]="false">
      <mat-radio-group class="flex flex-col" [formControl]="form.controls.selectType">
        <mat-radio-button value="all" i18n>Must select all answers listed</mat-radio-button>
        <mat-radio-button value="any" i18n>Can select any of the answers listed</mat-radio-button>
      </mat-radio-group>
    </app-form-field>
  `,
  host: { class: "flex flex-col gap-3" },
  providers: [provideValueAccessor(() => QuizSelectAnatomyEditComponent)],
})
export class QuizSelectAnatomyEditComponent extends QuizDataComponent<
  SelectAnatomyData,
  RecordGroup<SelectAnatomyData>
> {
  protected readonly answer = this.form.controls.correctAnswer;

  constructor() {
    super();
    // Depends on isActive alone, so edits to the answers don't mark them a second time.
    effect(() => this.isActive() && untracked(() => this.markAnswers()));
    this.clicks$.subscribe(({ node, hit }) => {
      // The edit page clears all checked nodes when a click hits nothing.
      if (!node) queueMicrotask(() => this.markAnswers());
      else if (hit?.objectId) this.toggle(hit.objectId);
    });
  }

  protected createForm() {
    return createRecordGroup<SelectAnatomyData>({ showAnswerList: false, selectType: "all", correctAnswer: [] });
  }

  /**
   * Only adds marks and leaves those of other nodes alone, so stale marks must be cleared
   * beforehand, as StudioQuizzingComponent does when the active question changes.
   */
  protected markAnswers(): void {
    if (this.answer.value.length) this.store.dispatch(new UpdateNodesChecked(true, this.answer.value));
  }

  protected setSelected(objectIds: string[], isSelected: boolean): void {
    this.store.dispatch(new UpdateNodesChecked(isSelected, objectIds));
    const current = this.answer.value;
    // Adding goes through a Set, so an id already listed keeps its place and isn't repeated: [a,
    // b] plus b stays [a, b]. Removing an id that isn't listed leaves the ids as they were.
    this.answer.setValue(
      isSelected ? [...new Set([...current, ...objectIds])] : current.filter((id) => !objectIds.includes(id)),
    );
  }

  private toggle(objectId: string): void {
    // Decides by the engine's mark, not by the answer list, which is why existing answers have to
    // be marked before picking. With a marked and listed, clicking a yields [] and clicking an
    // unmarked b yields [a, b]. A node the engine state doesn't know counts as unmarked.
    this.setSelected([objectId], !this.store.selectSnapshot(EngineNodesState.getNodes)[objectId]?.checked);
  }
}
