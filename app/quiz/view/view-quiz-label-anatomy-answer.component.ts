/*
 * Turns an answered label question into rows that show, pin by pin, whether the given name was
 * right. The question's options double as the pins: position i in the options, in the correct
 * answer and in the given answer all mean the same pin.
 */
import { Component, computed, input } from "@angular/core";
import type { LabelAnatomyQuestion } from "@app/story/quiz/quiz-question";
import { ViewQuizAnswerNumberComponent } from "./view-quiz-answer-number.component";
import { ViewQuizAnswerOptionComponent } from "./view-quiz-answer-option.component";

/** The pins of an answered question with the names they were given. */
@Component({
  selector: "app-view-quiz-label-anatomy-answer",
  imports: [ViewQuizAnswerNumberComponent, ViewQuizAnswerOptionComponent],
  template: `
    @for (pin of pins(); track $index) {
      <div class="flex items-center gap-3">
        <app-view-quiz-answer-number [number]="$index + 1" />
        <app-view-quiz-answer-option class="flex-1" [correct]="pin.correct">
          @if (pin.correct) {
            {{ pin.title }}
          } @else {
            <div i18n>You selected {{ pin.chosen }}.</div>
            <div i18n>This is the {{ pin.title }}.</div>
          }
        </app-view-quiz-answer-option>
      </div>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class ViewQuizLabelAnatomyAnswerComponent {
  readonly question = input.required<LabelAnatomyQuestion>();
  readonly answer = input.required<readonly string[]>();
  readonly summary = input(false);

  /**
   * With correct answer ["aorta", "valve"] and answer ["valve", "valve"], pin 1 is wrong with
   * chosen set to the valve's title, and pin 2 is correct. An id that matches no option, such as
   * one left unanswered, gives an empty chosen text instead of failing.
   */
  protected readonly pins = computed(() => {
    const { options, correctAnswer } = this.question().data;
    const answer = this.answer();
    return options.map(({ label }, i) => ({
      correct: answer[i] === correctAnswer[i],
      title: label.title.trim(),
      chosen: options.find(({ value }) => value === answer[i])?.label.title.trim() ?? "",
    }));
  });
}
