/*
 * Shows a question after it was answered: the prompt, the result in the component for its type,
 * and the explanation if it has text. The answer is turned into a list once and handed to
 * whichever of the three components fits. A type without a case, such as instructions, shows only
 * its prompt and explanation. On creation it also stops picking in the 3D view.
 */
import { Component, type OnInit, computed, inject, input } from "@angular/core";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import { hasContentBlocksText } from "@app/story/blocks/content-blocks";
import { Store } from "@ngxs/store";
import { type QuestionSubmission, type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { toAnswerList } from "@app/story/quiz/quiz-score";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { ViewQuizLabelAnatomyAnswerComponent } from "./view-quiz-label-anatomy-answer.component";
import { ViewQuizMultipleChoiceAnswerComponent } from "./view-quiz-multiple-choice-answer.component";
import { ViewQuizSelectAnatomyAnswerComponent } from "./view-quiz-select-anatomy-answer.component";

/** An answered question with its result and explanation. */
@Component({
  selector: "app-view-quiz-answer",
  imports: [
    ContentBlocksComponent,
    ViewQuizLabelAnatomyAnswerComponent,
    ViewQuizMultipleChoiceAnswerComponent,
    ViewQuizSelectAnatomyAnswerComponent,
  ],
  template: `
    @let asked = question();
    <div class="flex gap-2 text-sm text-ink">
      @if (questionNumber(); as number) {
        <span class="font-bold">{{ number }}.</span>
      }
      <app-content-blocks class="min-w-0 flex-1" [contentBlocks]="asked.questionPrompt" />
    </div>
    @switch (asked.type) {
      @case (QuizQuestionType.MultipleChoice) {
        <app-view-quiz-multiple-choice-answer [question]="asked" [answer]="answerList()" [summary]="summary()" />
      }
      @case (QuizQuestionType.SelectAnatomy) {
        <app-view-quiz-select-anatomy-answer [question]="asked" [answer]="answerList()" [summary]="summary()" />
      }
      @case (QuizQuestionType.LabelAnatomy) {
        <app-view-quiz-label-anatomy-answer [question]="asked" [answer]="answerList()" [summary]="summary()" />
      }
    }
    @if (hasExplanation()) {
      <app-content-blocks [contentBlocks]="asked.explanation" />
    }
  `,
  host: { class: "flex flex-col gap-4" },
})
export class ViewQuizAnswerComponent implements OnInit {
  private readonly store = inject(Store);

  readonly question = input.required<QuizQuestion>();
  /**
   * Without a number, or with 0, the template leaves out the numbering.
   */
  readonly questionNumber = input<number>();
  /**
   * May be undefined, which toAnswerList receives as it is.
   */
  readonly answer = input<QuestionSubmission["answer"]>();
  /** Set in the review, which leaves the 3D view unchanged. */
  readonly summary = input(false);

  /**
   * Templates can reach only members of the class, so the enum is repeated here for the cases of
   * the switch.
   */
  protected readonly QuizQuestionType = QuizQuestionType;
  protected readonly answerList = computed(() => toAnswerList(this.answer()));
  /**
   * Keeps an empty explanation from adding a blank block and its gap to the column.
   */
  protected readonly hasExplanation = computed(() => hasContentBlocksText(this.question().explanation));

  /**
   * Runs once per instance, in the review as well. From then on answerWithClick reads "none" from
   * the store and returns before it changes a node, until another action sets the mode again.
   */
  ngOnInit(): void {
    // Clicks on the model must not change an answer whose result is shown.
    this.store.dispatch(new QuizActions.SetQuizPickMode("none"));
  }
}
