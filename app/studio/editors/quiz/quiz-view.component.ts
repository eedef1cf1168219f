/*
 * Renders a question read-only, choosing the answer view by the question's type. Prompt and
 * explanation are stored as content blocks and turned into text by computed signals, which follow
 * the inherited question. A type without a matching branch, such as Instructions, shows just its
 * text, and an empty explanation leaves out its box.
 */
import { Component, computed } from "@angular/core";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { QuizQuestionType } from "@app/story/quiz/quiz-question";
import { HtmlComponent } from "@app/ui/html.component";
import { AbstractQuizControlComponent } from "./abstract-quiz-control.component";
import {
  QuizLabelAnatomyViewComponent,
  QuizMultipleChoiceViewComponent,
  QuizSelectAnatomyViewComponent,
} from "./quiz-answer-views";

/** A question that is not being edited: prompt, answers and explanation. */
@Component({
  selector: "app-quiz-view",
  imports: [
    HtmlComponent,
    QuizLabelAnatomyViewComponent,
    QuizMultipleChoiceViewComponent,
    QuizSelectAnatomyViewComponent,
  ],
  template: `
    @let shown = question();
    <app-html [markdownText]="prompt()" />
    @if (shown.type === Type.LabelAnatomy) {
      <app-quiz-label-anatomy-view [question]="shown" />
    } @else if (shown.type === Type.MultipleChoice) {
      <app-quiz-multiple-choice-view [question]="shown" />
    } @else if (shown.type === Type.SelectAnatomy) {
      <app-quiz-select-anatomy-view [question]="shown" />
    }
    @if (explanation()) {
      <app-html class="border-s-2 border-line ps-2 text-xs text-ink-muted" [markdownText]="explanation()" />
    }
  `,
  host: { class: "flex flex-col gap-2 text-sm wrap-anywhere" },
})
export class QuizViewComponent extends AbstractQuizControlComponent {
  /**
   * Exposes the enum to the template, which can reach members of the class but not the file's
   * imports.
   */
  protected readonly Type = QuizQuestionType;
  protected readonly prompt = computed(() => getContentBlocksText(this.question().questionPrompt));
  protected readonly explanation = computed(() => getContentBlocksText(this.question().explanation));
}
