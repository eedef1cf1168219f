import { Directive, input } from "@angular/core";
import type { QuizQuestion } from "@app/story/quiz/quiz-question";

/** Base of the editor and the views of one question. */
@Directive({ selector: "app-abstract-quiz-control" })
export abstract class AbstractQuizControlComponent<Question extends QuizQuestion = QuizQuestion> {
  readonly question = input.required<Question>();
}
