/*
 * Shows the options of an answered question, each with a verdict worked out from the correct value
 * and the one given.
 */
import { Component, input } from "@angular/core";
import type { MultipleChoiceQuestion } from "@app/story/quiz/quiz-question";
import { ViewQuizAnswerOptionComponent } from "./view-quiz-answer-option.component";

/** The options of an answered question, with the correct one and a wrong choice marked. */
@Component({
  selector: "app-view-quiz-multiple-choice-answer",
  imports: [ViewQuizAnswerOptionComponent],
  template: `
    @for (option of question().data.options; track option.value) {
      <app-view-quiz-answer-option [correct]="getVerdict(option.value)">{{ option.label }}</app-view-quiz-answer-option>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class ViewQuizMultipleChoiceAnswerComponent {
  readonly question = input.required<MultipleChoiceQuestion>();
  readonly answer = input.required<readonly string[]>();
  readonly summary = input(false);

  /**
   * With correct answer "b" and answer ["a"], "b" gives true, "a" gives false and "c" gives
   * undefined, which leaves it unmarked. The correct option is tested first, so a right choice is
   * never reported as false.
   */
  protected getVerdict(option: string): boolean | undefined {
    if (option === this.question().data.correctAnswer) return true;
    return option === this.answer()[0] ? false : undefined;
  }
}
