/*
 * Walks through a list of questions, rendering only the one at `selectedIndex`. A click on a card
 * and the submit button both end in the same output, which carries the answer together with its
 * question. The parent stores the answer and then decides whether to call `nextQuestion`, while
 * the way back is handled here. The index survives a change of the list, so the parent can
 * exchange later questions after an answer.
 */
import {
  Component,
  ElementRef,
  Injector,
  afterNextRender,
  booleanAttribute,
  inject,
  input,
  output,
  signal,
} from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ButtonIconComponent } from "../ui/button-icon.component";
import { AccountQuestionComponent } from "./account-question.component";
import type { AccountQuestion, AccountQuestionResponse } from "./account-questions";

/**
 * The question comes along so that the parent knows which setting the response belongs to.
 */
export interface AnsweredQuestion {
  question: AccountQuestion;
  response: AccountQuestionResponse;
}

/** Shows questions one at a time. It moves forward only when the page calls `nextQuestion`. */
@Component({
  selector: "app-account-question-wizard",
  imports: [AccountQuestionComponent, ButtonComponent, ButtonIconComponent],
  template: `
    @for (question of questions(); track question.account_setting) {
      @if ($index === selectedIndex()) {
        <app-account-question
          shown
          [question]="question"
          [other]="question.other"
          [isLast]="$last"
          [advanceLabel]="advanceLabel()"
          [responsive]="responsive()"
          (responseSelected)="handleQuestionResponse.emit({ question, response: $event })"
          (advanceSelected)="handleQuestionResponse.emit({ question, response: $event })"
        />
      }
    }
    @if (selectedIndex() > 0) {
      <button
        type="button"
        class="mt-3 w-full"
        app-button
        buttonType="ghost"
        buttonSize="lg"
        (click)="previousQuestion()"
      >
        <app-button-icon icon="arrow-left" iconPlacement="left" label="Go Back" i18n-label />
      </button>
    }
  `,
})
export class AccountQuestionWizardComponent {
  readonly questions = input<AccountQuestion[]>([]);
  readonly advanceLabel = input($localize`Continue`);
  readonly responsive = input(false, { transform: booleanAttribute });
  readonly handleQuestionResponse = output<AnsweredQuestion>();
  /**
   * Readable from outside because the parent compares it with its number of questions to recognise
   * the last one.
   */
  readonly selectedIndex = signal(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  nextQuestion(): void {
    // Stays on the last question: of three, index 2 remains 2. An empty list gives -1 here, which
    // `show` raises to 0.
    this.show(Math.min(this.selectedIndex() + 1, this.questions().length - 1));
  }

  protected previousQuestion(): void {
    this.show(this.selectedIndex() - 1);
  }

  /** The focused control is removed with its question, so the new heading takes the focus. */
  private show(index: number): void {
    this.selectedIndex.set(Math.max(0, index));
    // The new heading exists only after the next render, so the focus has to wait for it. An input
    // that already has the focus keeps it, for example a text box that focused itself. The
    // injector is passed because this runs in an event, outside an injection context.
    afterNextRender(() => document.activeElement?.matches("input") || this.element.querySelector("h1")?.focus(), {
      injector: this.injector,
    });
  }
}
