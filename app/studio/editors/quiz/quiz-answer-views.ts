/*
 * Read-only views of the correct answers, one component for each kind of question that has
 * answers. Each takes its question from the shared base class and derives what it shows from
 * `question().data`, so a changed question updates the view without further calls. Two of them
 * reduce their data to a list of names and leave the drawing to `QuizObjectListComponent`.
 */
import { Component, computed, input } from "@angular/core";
import type {
  LabelAnatomyQuestion,
  MultipleChoiceQuestion,
  SelectAnatomyQuestion,
} from "@app/story/quiz/quiz-question";
import { IconComponent } from "@app/ui/icon.component";
import { AbstractQuizControlComponent } from "./abstract-quiz-control.component";
import { ObjectListDirective, injectObjectLabels } from "./object-list.directive";

/** A bulleted list of names. */
@Component({
  selector: "app-quiz-object-list",
  template: `
    <ul class="list-disc ps-5">
      @for (label of labels(); track $index) {
        <li>{{ label }}</li>
      }
    </ul>
  `,
  host: { class: "block" },
})
export class QuizObjectListComponent {
  readonly objectIds = input<readonly string[]>([]);
  /**
   * One bullet each, in the given order. The template tracks them by index, so equal or empty
   * names may occur more than once.
   */
  readonly labels = input<readonly string[]>([]);
  readonly objectLabels = injectObjectLabels(this.objectIds);
}

/**
 * An option is marked by comparing its `value`, not its label, with the correct answer. The hidden
 * text tells screen readers what the icon and the bold type show.
 */
@Component({
  selector: "app-quiz-multiple-choice-view",
  imports: [IconComponent],
  template: `
    <ul class="list-disc ps-5">
      @for (option of question().data.options; track $index) {
        @let isCorrect = option.value === question().data.correctAnswer;
        <li [class.font-semibold]="isCorrect">
          {{ option.label }}
          @if (isCorrect) {
            <app-icon class="ms-1 text-green-600 dark:text-green-400" icon="check-circle" />
            <span class="sr-only" i18n>Correct answer</span>
          }
        </li>
      }
    </ul>
  `,
  host: { class: "block" },
})
export class QuizMultipleChoiceViewComponent extends AbstractQuizControlComponent<MultipleChoiceQuestion> {}

/**
 * `#list` refers to the directive on the same element, which turns the ids into names that are
 * then passed to `labels`.
 */
@Component({
  selector: "app-quiz-select-anatomy-view",
  imports: [ObjectListDirective, QuizObjectListComponent],
  template: `
    <app-quiz-object-list
      #list="objectList"
      [appObjectList]="question().data.correctAnswer"
      [labels]="list.objectLabels()"
    />
  `,
  host: { class: "block" },
})
export class QuizSelectAnatomyViewComponent extends AbstractQuizControlComponent<SelectAnatomyQuestion> {}

@Component({
  selector: "app-quiz-label-anatomy-view",
  imports: [QuizObjectListComponent],
  template: `<app-quiz-object-list [labels]="titles()" />`,
  host: { class: "block" },
})
export class QuizLabelAnatomyViewComponent extends AbstractQuizControlComponent<LabelAnatomyQuestion> {
  protected readonly titles = computed(() => this.question().data.options.map(({ label }) => label.title));
}
