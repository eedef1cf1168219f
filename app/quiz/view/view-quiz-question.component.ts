/*
 * Acts as a form control whose input depends on the question's type. Radio buttons and the pin
 * list call write directly, while structures checked in the scene and text blocks are turned into
 * answers by effects. Everything answered here passes through write, which updates the value and
 * tells the form; values coming from the form enter through writeValue and are not reported back.
 */
import { Component, effect, forwardRef, inject, input, model, signal, untracked } from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { type QuestionSubmission, type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { ViewQuizLabelAnatomyComponent } from "./view-quiz-label-anatomy.component";
import { ViewQuizObjectTreeComponent } from "./view-quiz-object-tree.component";

/**
 * One id, a list of ids, or null while the form holds no answer.
 */
type Answer = QuestionSubmission["answer"] | null;

/** The answer that is stored for a text block. */
export const TEXT_BLOCK_ANSWER = "-";

/** A question with the controls to answer it. */
@Component({
  selector: "app-view-quiz-question",
  imports: [ContentBlocksComponent, ViewQuizLabelAnatomyComponent, ViewQuizObjectTreeComponent],
  template: `
    @if (question(); as question) {
      <app-content-blocks [contentBlocks]="question.questionPrompt" />
      @switch (question.type) {
        @case (QuizQuestionType.MultipleChoice) {
          <div class="flex flex-col gap-2" role="radiogroup" aria-label="Answers" i18n-aria-label>
            @for (option of question.data.options; track option.value) {
              <label
                class="flex cursor-pointer items-center gap-3 rounded border border-line px-3 py-2.5 text-sm text-ink transition-colors hover:bg-surface-sunken has-checked:border-blue-600 has-checked:bg-surface-sunken has-focus-visible:outline-2 has-focus-visible:outline-blue-600"
                [class.opacity-60]="disabled()"
              >
                <input
                  class="size-4 shrink-0 accent-blue-600 outline-0"
                  type="radio"
                  [name]="question.id"
                  [value]="option.value"
                  [checked]="value() === option.value"
                  [disabled]="disabled()"
                  (change)="write(option.value)"
                  (blur)="reportTouched()"
                />
                <span class="min-w-0 wrap-break-word">{{ option.label }}</span>
              </label>
            }
          </div>
        }
        @case (QuizQuestionType.SelectAnatomy) {
          @if (question.data.showAnswerList) {
            <app-view-quiz-object-tree [objectIds]="question.data.correctAnswer" />
          }
        }
        @case (QuizQuestionType.LabelAnatomy) {
          <!-- A new list for each question: a duplicated question has the same options as its source. -->
          @for (asked of [question]; track asked.id) {
            <app-view-quiz-label-anatomy [options]="question.data.options" (valueChange)="write($event)" />
          }
        }
      }
    }
  `,
  host: { class: "flex flex-col gap-4" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ViewQuizQuestionComponent), multi: true }],
})
export class ViewQuizQuestionComponent implements ControlValueAccessor {
  private readonly checkedIds = inject(Store).selectSignal(EngineNodesState.getCheckedNodeIds);

  readonly question = input<QuizQuestion>();
  readonly value = model<Answer>(null);

  protected readonly QuizQuestionType = QuizQuestionType;
  protected readonly disabled = signal(false);
  /**
   * Does nothing until the form registers its callback, so a write before that changes only the
   * local value.
   */
  private reportChange: (value: Answer) => void = () => undefined;
  protected reportTouched: () => void = () => undefined;

  constructor() {
    // The question whose checked ids were written last. It lives in the constructor because only
    // the effect below needs it.
    let written: QuizQuestion | undefined;
    effect(() => {
      const question = this.question();
      if (question?.type !== QuizQuestionType.SelectAnatomy) return;
      // Read after the type check, so other kinds of question do not depend on the checked
      // structures.
      const ids = this.checkedIds();
      // A question object seen for the first time is written even if the ids equal the current
      // value, so the form hears of it. After that only a real change is written. The value is
      // read untracked, or each write from the form would run this effect too.
      if (question === written && deepEqual(ids, untracked(this.value))) return;
      written = question;
      untracked(() => this.write(ids));
    });
    effect((onCleanup) => {
      if (this.question()?.type !== QuizQuestionType.Instructions) return;
      // Writes after the current pass has finished rather than inside the effect. The cleanup
      // cancels the timer when the question changes or the component is destroyed, so a late
      // placeholder cannot land on the next question.
      const timer = setTimeout(() => this.write(TEXT_BLOCK_ANSWER));
      onCleanup(() => clearTimeout(timer));
    });
  }

  /**
   * Called by the form. It must not call reportChange, or the form would be told of its own value
   * as if the user had entered it.
   */
  writeValue(value: Answer): void {
    this.value.set(value);
  }

  registerOnChange(callback: (value: Answer) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(callback: () => void): void {
    this.reportTouched = callback;
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled.set(isDisabled);
  }

  /**
   * The single way out for answers given here: the local value is set before the form is told, so
   * both agree when the form's listeners run.
   */
  protected write(value: Answer): void {
    this.value.set(value);
    this.reportChange(value);
  }
}
