/*
 * Edits a multiple-choice question: a draggable list of text choices with a radio button on each
 * row that marks the correct one. The form has the same fields as the stored data, so this class
 * adds no conversion and leaves loading and saving to its base class. The radio group stores the
 * id of a choice, not its position, so reordering rows keeps the right answer marked. Adding and
 * removing both go through the same EntryList, and removal keeps a minimum number of rows.
 */
import { Component } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { MatRadioModule } from "@angular/material/radio";
import { createQuestionOption } from "@app/story/quiz/create-question";
import type { MultipleChoiceData, QuestionOption } from "@app/story/quiz/quiz-question";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { provideValueAccessor } from "../blocks/record-control";
import { EntryList } from "../blocks/record-forms";
import { DragListImports } from "../dragging/drag-list-imports";
import { QuizDataComponent } from "./quiz-data.component";

/**
 * At this count or below, removing a row swaps in a blank one, so the length stays the same.
 */
const MIN_OPTIONS = 2;

/**
 * A function rather than inline code in createForm, so that the class can take its form type from
 * the return type. With nonNullable, a reset restores the empty string instead of null.
 */
const createChoicesForm = () =>
  new FormGroup({
    options: new EntryList<QuestionOption<string>>({ value: "", label: "" }),
    correctAnswer: new FormControl("", { nonNullable: true }),
  });

@Component({
  selector: "app-quiz-multiple-choice-edit",
  imports: [
    ButtonComponent,
    DragListImports,
    FormFieldComponent,
    IconButtonComponent,
    IconComponent,
    InputDirective,
    MatRadioModule,
    ReactiveFormsModule,
  ],
  template: `
    <app-form-field isCompact label="Answer Choices" i18n-label [labelElement]="false">
      <mat-radio-group
        class="block"
        cdkDropList
        [formControl]="form.controls.correctAnswer"
        (cdkDropListDropped)="options.move($event)"
      >
        @for (option of options.controls; track option; let index = $index) {
          <div cdkDrag class="group/row -ms-2 flex items-center gap-0.5 py-1">
            <button app-drag-handle aria-label="Drag to move" i18n-aria-label></button>
            <mat-radio-button aria-label="Correct answer" i18n-aria-label [value]="option.controls.value.value" />
            <!-- Selecting text with the pointer must not drag the row. -->
            <input
              appInput
              size="md"
              aria-label="Choice"
              i18n-aria-label
              placeholder="e.g. Heart"
              i18n-placeholder
              [formControl]="option.controls.label"
              (mousedown)="$event.stopPropagation()"
            />
            <button app-icon-button icon="times" label="Remove" i18n-label (click)="removeOption(index)"></button>
            <div *cdkDragPlaceholder class="drag-placeholder"></div>
          </div>
        }
      </mat-radio-group>
      <button type="button" app-button buttonType="secondary" class="mt-1 w-full" (click)="addOption()">
        <app-icon icon="plus" /><ng-container i18n>Add Choice</ng-container>
      </button>
    </app-form-field>
  `,
  styleUrl: "../dragging/drag-list.css",
  host: { class: "block" },
  providers: [provideValueAccessor(() => QuizMultipleChoiceEditComponent)],
})
export class QuizMultipleChoiceEditComponent extends QuizDataComponent<
  MultipleChoiceData,
  ReturnType<typeof createChoicesForm>
> {
  protected readonly options = this.form.controls.options;

  protected createForm() {
    return createChoicesForm();
  }

  protected addOption(): void {
    this.options.add(createQuestionOption());
  }

  /** Clears the row instead when only two are left. The cleared option needs a new id, or it can't be chosen. */
  protected removeOption(index: number): void {
    // Inserts the blank row first and silently, so listeners hear of the change from removeAt,
    // with the final list. With rows a and b and index 0, the list becomes a, blank, b and then
    // blank, b. With three rows this step is skipped and the list shrinks to two.
    if (this.options.length <= MIN_OPTIONS) this.options.add(createQuestionOption(), index + 1, { emitEvent: false });
    this.options.removeAt(index);
  }
}
