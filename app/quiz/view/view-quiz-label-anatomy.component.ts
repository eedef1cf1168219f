/*
 * Keeps one select per pin in step with the answer in the store, which may also be changed from
 * outside this list. A choice made here goes through choose, is shown at once and is emitted to
 * the parent. An answer arriving from the store goes through follow, which settles it with the
 * earlier choices, updates the slots and emits the result when needed.
 */
import { Component, computed, effect, inject, input, output, signal, untracked } from "@angular/core";
import { FormsModule } from "@angular/forms";
import type { Label } from "@app/story/labels/label";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import type { QuestionOption } from "@app/story/quiz/quiz-question";
import { QuizLabelAnatomySelectComponent } from "@app/story/labels/view/quiz-label-anatomy-select.component";
import { QuizState } from "@app/story/quiz/quiz.state";
import { type PinChoices, keepLatestChoice } from "./pin-choices";
import { ViewQuizAnswerNumberComponent } from "./view-quiz-answer-number.component";

/** The list in which users name the pins of a question. Shows choices made at the pins, too. */
@Component({
  selector: "app-view-quiz-label-anatomy",
  imports: [FormsModule, QuizLabelAnatomySelectComponent, ViewQuizAnswerNumberComponent],
  template: `
    @for (slot of slots(); track $index) {
      <div class="flex items-center gap-3">
        <app-view-quiz-answer-number [number]="$index + 1" />
        <app-quiz-label-anatomy-select
          class="min-w-0 flex-1"
          [options]="options()"
          [pinNumber]="$index + 1"
          [ngModel]="slot"
          [ngModelOptions]="{ standalone: true }"
          (ngModelChange)="choose($index, $event)"
        />
      </div>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class ViewQuizLabelAnatomyComponent {
  private readonly activeSubmission = inject(Store).selectSignal(QuizState.getActiveSubmission);

  readonly options = input.required<readonly QuestionOption<Label>[]>();
  /** For each pin the id of the chosen option, or an empty string. */
  readonly valueChange = output<string[]>();

  protected readonly slots = signal<readonly string[]>([]);
  /** Compared by value, because dragging a label's tag replaces the options and must not reset the choices. */
  private readonly optionIds = computed(() => this.options().map(({ value }) => value), { equal: deepEqual });
  /**
   * Result of the last keepLatestChoice call, handed to the next one. It is undefined until a
   * store answer has been followed.
   */
  private choices?: PinChoices;

  constructor() {
    effect(() => {
      // A new set of ids starts empty, so two options give ["", ""]. This also sets the length
      // that follow expects.
      this.choices = undefined;
      this.slots.set(this.optionIds().map(() => ""));
    });
    effect(() => {
      const answer = this.activeSubmission()?.answer;
      // Untracked because follow reads slots; otherwise each choice made here would run this
      // effect again.
      if (Array.isArray(answer)) untracked(() => this.follow(answer));
      else this.choices = undefined;
    });
  }

  protected choose(index: number, choice: string): void {
    const slots = this.slots().map((held, i) => (i === index ? choice : held));
    this.slots.set(slots);
    this.valueChange.emit(slots);
  }

  private follow(answer: readonly string[]): void {
    // An answer with another number of entries belongs to other options and is ignored.
    if (answer.length !== this.slots().length) return;
    const earlier = this.choices;
    this.choices = keepLatestChoice(answer, earlier);
    const slots = [...this.choices.answer];
    const isNew = !deepEqual(slots, this.slots());
    if (isNew) this.slots.set(slots);
    // The first followed answer is emitted only if it changes the slots; later ones are emitted
    // even when the slots stay the same.
    if (earlier || isNew) this.valueChange.emit(slots);
  }
}
