/*
 * Keeps a form with one control per label of the active question and ties it to the quiz state in
 * both directions. The labels' ids decide when controls are made; effects then put them into the
 * form array, enable or disable them and load the stored answer. What the learner picks comes out
 * of the array's value changes and is dispatched as the active submission. Everything goes by
 * position: the control, the option, the answer's entry and the pin number share one index. Label
 * edits take a separate path and replace the option inside the question.
 */
import { Component, DestroyRef, computed, effect, inject, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormArray, FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { Router } from "@angular/router";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import type { Label } from "../label";
import { LabelsState } from "../labels.state";
import { type QuestionOption, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { isQuestionType } from "@app/story/quiz/quiz-score";
import { type QuizLabelMode, QuizLabelComponent } from "./quiz-label.component";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { isStudioUrl } from "@app/core/util/studio-url";

/** The labels of the question that is answered, or written, on the model itself. */
@Component({
  selector: "app-quiz-labels",
  imports: [QuizLabelComponent, ReactiveFormsModule],
  template: `
    @for (control of controls(); track control; let i = $index) {
      @if (options()[i]; as option) {
        <app-quiz-label
          [mode]="mode()"
          [control]="control"
          [option]="option"
          [options]="options()"
          [sequence]="i + 1"
          [correct]="isCorrect(i)"
          [collapsed]="collapsed()"
          (labelUpdated)="updateLabel(i, $event)"
        />
      }
    }
  `,
  host: { class: "contents" },
})
export class QuizLabelsComponent {
  private readonly store = inject(Store);
  private readonly router = inject(Router);

  private readonly activeLabels = this.store.selectSignal(QuizState.getActiveQuestionLabels);
  private readonly quizModeActive = this.store.selectSignal(QuizState.getQuizModeActive);
  private readonly activeSubmission = this.store.selectSignal(QuizState.getActiveSubmission);
  private readonly submitted = this.store.selectSignal(QuizState.getActiveSubmitted);
  protected readonly collapsed = this.store.selectSignal(LabelsState.getLabelsCollapsed);
  protected readonly options = computed(() => this.activeLabels() as QuestionOption<Label>[]);

  /** Edits of a label's name or place leave the choices alone. */
  private readonly optionIds = computed(() => this.options().map(({ value }) => value), { equal: deepEqual });
  /**
   * New controls are made only when the ids differ in content or order. Moving a tag gives a new
   * options array with equal ids, so the controls and their choices stay.
   */
  protected readonly controls = computed(() => {
    const ids = this.optionIds();
    // Learners have to choose; authors see each label's own name.
    const isAsked = untracked(this.quizModeActive);
    return ids.map((id) => new FormControl(isAsked ? "" : id, { nonNullable: true }));
  });

  protected readonly mode = computed((): QuizLabelMode => {
    // Tested first, so that a submitted answer shows its result on a studio address too.
    if (this.quizModeActive() && this.submitted()) return "summary";
    return isStudioUrl(this.router.url) ? "edit" : "view";
  });

  constructor() {
    // The array gives all controls a single stream of changes; the controls themselves are drawn
    // straight from the signal.
    const form = new FormGroup({ options: new FormArray<FormControl<string>>([]) });
    const { options } = form.controls;
    effect(() => {
      const controls = this.controls();
      // Refilling must stay silent, or swapping the question's controls would be taken for an
      // answer.
      options.clear({ emitEvent: false });
      for (const control of controls) options.push(control, { emitEvent: false });
    });
    effect(() => {
      // Outside the quiz the lists only show names, so their controls are disabled. This too is
      // silent, as a change of status would otherwise emit a value.
      const isEnabled = this.quizModeActive();
      for (const control of this.controls()) {
        if (isEnabled) control.enable({ emitEvent: false });
        else control.disable({ emitEvent: false });
      }
    });
    effect(() => {
      const controls = this.controls();
      // A submitted answer goes before one still in progress.
      const given = this.submitted() ?? this.activeSubmission();
      // A retake and a duplicated question reuse the controls, which must start empty.
      const answer = given?.answer ?? (this.quizModeActive() ? controls.map(() => "") : undefined);
      // Leaves the controls alone when there is nothing to load, as for authors, and when the
      // answer doesn't fit: two entries for three controls can't be matched by position.
      if (!Array.isArray(answer) || answer.length !== controls.length) return;
      // Controls that already hold the value are skipped, and the others are set without an event,
      // so that loading a stored answer doesn't send it back to the store.
      controls.forEach(
        (control, i) => control.value !== answer[i] && control.setValue(answer[i], { emitEvent: false }),
      );
    });
    // The raw value includes disabled controls, which the plain value leaves out; without it the
    // answer could be shorter than the list of labels and its positions would shift.
    options.valueChanges
      .pipe(takeUntilDestroyed(inject(DestroyRef)))
      .subscribe(() => this.answer(options.getRawValue()));
  }

  /** Undefined until the answer is submitted. */
  protected isCorrect(index: number): boolean | undefined {
    // Compared by position: the second pin is right only if the second entry is the id of the
    // second option.
    const answer = this.submitted()?.answer;
    return answer === undefined ? undefined : answer[index] === this.options()[index]?.value;
  }

  protected updateLabel(index: number, label: Label): void {
    const question = this.store.selectSnapshot(QuizState.getActiveQuestion);
    // Narrows the type for the lines below, and drops the edit if the active question is of
    // another type.
    if (!isQuestionType(question, QuizQuestionType.LabelAnatomy)) return;
    // Only the label is replaced. The option keeps its id, so the controls survive the edit.
    const options = question.data.options.map((option, i) => (i === index ? { ...option, label } : option));
    this.store.dispatch(new QuizActions.SetQuestion({ ...question, data: { ...question.data, options } }));
  }

  private answer(answer: string[]): void {
    const questionId = this.store.selectSnapshot(QuizState.getActiveQuestionId);
    // A submitted answer is final, and an unchanged one is not sent again. With no submission yet
    // the comparison is with an empty array, so a full set of entries counts as new even if each
    // is empty.
    if (!questionId || this.submitted() || deepEqual(answer, this.activeSubmission()?.answer ?? [])) return;
    this.store.dispatch(new QuizActions.SetActiveSubmission({ questionId, answer }));
  }
}
