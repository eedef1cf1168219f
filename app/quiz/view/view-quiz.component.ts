/*
 * Leads a learner through the quiz by tying a form control to the quiz state in the store. When
 * the active question id changes, openQuestion resets the control to an unfinished answer or to
 * null. Each change of the control passes through composeAnswer, which stores the answer and
 * announces it to listeners. Submitting and moving on go to QuizService, and the lifecycle in the
 * store then decides what is shown. Clicks in the scene are handed to answerWithClick, which works
 * on the store and not on the control.
 */
import {
  Component,
  ElementRef,
  afterRenderEffect,
  type OnDestroy,
  type OnInit,
  computed,
  inject,
  input,
  signal,
} from "@angular/core";
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  ReactiveFormsModule,
  type ValidationErrors,
} from "@angular/forms";
import { injectFollow } from "@app/core/events/follow";
import { ClickNode } from "@app/engine/engine.actions";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { Tool } from "@app/core/records/tool";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { distinctUntilChanged } from "rxjs";
import { type QuestionSubmission, type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { hasCorrectAnswer } from "@app/story/quiz/quiz-score";
import { QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizService } from "../quiz.service";
import { QuizStage } from "../quiz-stage.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import { answerWithClick, getPickMode } from "./scene-answers";
import { ViewQuizAnswerComponent } from "./view-quiz-answer.component";
import { TEXT_BLOCK_ANSWER, ViewQuizQuestionComponent } from "./view-quiz-question.component";
import { ViewQuizReviewComponent } from "./view-quiz-review.component";

type Answer = QuestionSubmission["answer"] | null;

/**
 * Lets single and multiple answers be checked alike: "b" becomes ["b"] and null becomes [null],
 * whose one entry counts as missing.
 */
function listAnswers(value: Answer): (string | null | undefined)[] {
  return Array.isArray(value) ? value : [value];
}

/** The quiz as learners take it: question, explanation, review. */
@Component({
  selector: "app-view-quiz",
  imports: [
    ButtonComponent,
    ReactiveFormsModule,
    ViewQuizAnswerComponent,
    ViewQuizQuestionComponent,
    ViewQuizReviewComponent,
  ],
  templateUrl: "./view-quiz.component.html",
  host: { "[class]": "look()", class: "outline-0", tabindex: "-1" },
})
export class ViewQuizComponent implements OnInit, OnDestroy {
  private readonly store = inject(Store);
  private readonly follow = injectFollow();
  private readonly viewService = inject(ViewService);
  private readonly viewQuizService = inject(QuizService);
  private readonly stage = inject(QuizStage);
  private readonly applicationEvents = inject(ApplicationEventService);

  readonly mode = input<"column" | "drawer">("column");

  protected readonly QuizLifecycle = QuizLifecycle;
  protected readonly question = this.store.selectSignal(QuizState.getActiveQuestion);
  protected readonly submission = this.store.selectSignal(QuizState.getActiveSubmission);
  protected readonly lifecycle = this.store.selectSignal(QuizState.getLifecycle);
  protected readonly settings = this.store.selectSignal(QuizState.getQuizSettings);
  protected readonly hasRemaining = this.store.selectSignal(QuizState.hasQuestionRemaining);
  protected readonly hasReview = this.store.selectSignal(QuizState.getQuizReviewEnabled);
  protected readonly total = this.store.selectSignal(QuizState.getQuestionTotal);
  private readonly isLast = this.store.selectSignal(QuizState.isLastQuestion);

  protected readonly look = computed(() =>
    this.mode() === "drawer" ? "flex flex-col gap-5 pt-2" : "flex flex-col gap-5 pb-6",
  );
  protected readonly isTextBlock = computed(() => this.question()?.type === QuizQuestionType.Instructions);
  /**
   * An empty label falls back to the default text, as a missing one does.
   */
  protected readonly nextText = computed(() => this.question()?.nextLabel || $localize`Next Question`);
  /**
   * A text block has nothing to submit, so its button names the next step: the results after the
   * last question, otherwise the next question.
   */
  protected readonly submitText = computed(() => {
    if (!this.isTextBlock()) return $localize`Submit`;
    return this.isLast() ? $localize`See Results` : this.nextText();
  });
  /** Shown at the end of a quiz that has neither a review nor an explanation to show. */
  protected readonly showsClosing = computed(
    () =>
      !this.hasRemaining() &&
      !this.hasReview() &&
      (this.settings().showExplanation !== true || this.lifecycle() === QuizLifecycle.Review),
  );

  /**
   * Angular runs the validator while the control is being built, and the validator reads the
   * store. The store field must therefore stay above this one.
   */
  protected readonly control = new FormControl<Answer>("", (control) => this.validateAnswer(control));
  protected readonly form = new FormGroup({ question: this.control });
  /**
   * Copy of the control's validity as a signal, because control.valid does not notify signal
   * readers. It has to be set wherever the validity may have changed.
   */
  protected readonly isValid = signal(false);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const questionId = this.store.selectSignal(QuizState.getActiveQuestionId);
    // Each step removes the button that was pressed, and the focus would fall to the top of the page.
    afterRenderEffect(() => {
      // These two reads only make the effect run again after a new question or a new step.
      questionId();
      this.lifecycle();
      // Focus is taken only if it fell to the body or is already inside the panel, so a field
      // elsewhere on the page keeps it. The check of document.hasFocus keeps an embedded quiz from
      // pulling focus out of the surrounding page.
      const focused = document.activeElement;
      if (document.hasFocus() && (focused === document.body || element.contains(focused)))
        element.focus({ preventScroll: true });
    });
  }

  /**
   * Chooses a question if none is active, then starts following the store, the control and clicks
   * in the scene.
   */
  ngOnInit(): void {
    if (!this.getQuestion()) {
      // An empty quiz gives undefined here, so the active id stays unset instead of failing.
      const [first] = this.store.selectSnapshot(QuizState.getAllQuestions) as (QuizQuestion | undefined)[];
      this.store.dispatch(new QuizActions.SetActiveQuestion(first?.id));
    }
    // Follows the id and not the question object: replacing a question under the same id, as
    // dragging a tag does, must not reset the answer.
    this.follow(this.store.select(QuizState.getActiveQuestionId).pipe(distinctUntilChanged()), () => {
      const question = this.getQuestion();
      if (question) this.openQuestion(question);
      // Also sent when there is no question, so the pick mode of an earlier one does not remain.
      this.store.dispatch(new QuizActions.SetQuizPickMode(getPickMode(question)));
    });
    // Value changes are followed only from the next line on, so the validity reached so far is
    // copied by hand.
    this.isValid.set(this.control.valid);
    this.follow(this.control.valueChanges, (value) => this.composeAnswer(value));
    this.viewService.selectTool(Tool.Quiz);
    this.follow(ClickNode, (click) => answerWithClick(this.store, this.viewService, click));
  }

  /**
   * Gives the ordinary tool back. The stored answer is left alone, so a panel created later can
   * restore it.
   */
  ngOnDestroy(): void {
    this.viewService.selectTool(Tool.Select);
  }

  /** Only an embedding page that hears the answers can submit them in the button's place. */
  protected showsSubmit(): boolean {
    // Asked on each call, because a listener can come or go while the panel is open.
    const isHeard = this.applicationEvents.hasSubscribers(ApplicationEvent.QuizAnswerSelected);
    // The button is missing only if showSubmit is false and somebody listens; a setting that was
    // never given keeps it.
    return this.settings().showSubmit !== false || !isHeard;
  }

  protected handleSubmit(): void {
    const question = this.getQuestion();
    // A text block may go on whatever the control says, while other questions need a valid answer.
    if (!question || !(this.control.valid || this.isTextBlock())) return;
    // The service gets a list for every kind of question, so "b" is passed as ["b"].
    this.viewQuizService.submitQuestion(question.id, listAnswers(this.control.value) as string[]);
  }

  protected nextQuestion(): void {
    this.viewQuizService.nextQuestion();
  }

  /**
   * The stored step changes before the event is fired, so a listener that reads the store already
   * finds the review.
   */
  protected showResults(): void {
    this.store.dispatch(new QuizActions.SetQuizLifecycle(QuizLifecycle.Review));
    this.applicationEvents.fireEvent(ApplicationEvent.QuizCompleted, true);
  }

  private openQuestion(question: QuizQuestion): void {
    // With each question: the panel stays when a quiz is left and entered again at once.
    this.stage.enter();
    // The reset reports a value change, so once changes are followed composeAnswer also gives the
    // new question its submission in the store.
    this.control.reset(this.getUnfinishedAnswer(question));
    // Replaces the null that the reset may have left, so a text block counts as answered from the
    // start.
    if (question.type === QuizQuestionType.Instructions) this.control.setValue(TEXT_BLOCK_ANSWER);
  }

  /** Keeps an unfinished answer when the panel was closed, or created again after the device was rotated. */
  private getUnfinishedAnswer({ id }: QuizQuestion): Answer {
    const submission = this.store.selectSnapshot(QuizState.getActiveSubmission);
    const isSubmitted = !!this.store.selectSnapshot(QuizState.getActiveSubmitted);
    // A stored answer is taken over only if it belongs to this question and has not been
    // submitted. In all other cases the question starts with null.
    return submission?.questionId === id && !isSubmitted ? (submission.answer ?? null) : null;
  }

  /**
   * Updates the validity first, since the returns below must not leave the button with an outdated
   * state. Then it stores the answer if it is new and fires the event if anything was chosen.
   */
  private composeAnswer(value: Answer): void {
    this.isValid.set(this.control.valid);
    const question = this.getQuestion();
    // A submitted answer is final: later changes of the control neither alter it nor are
    // announced.
    if (!question || this.store.selectSnapshot(QuizState.getActiveSubmitted)) return;
    // Null becomes undefined, so a cleared control equals a submission that has no answer yet.
    const answer = value ?? undefined;
    const submission = this.store.selectSnapshot(QuizState.getActiveSubmission);
    // Storing only real changes ends the circle in which the pin list emits an answer, the store
    // takes it and the list reacts to the store again.
    if (!submission || !deepEqual(submission.answer, answer)) {
      this.store.dispatch(new QuizActions.SetActiveSubmission({ questionId: question.id, answer }));
    }
    // Questions with several fields start with a list of empty answers, and a text answers itself.
    if (!this.isTextBlock() && answer !== undefined && listAnswers(answer).some(Boolean)) {
      // One filled entry is enough: ["valve", ""] is announced although it cannot be submitted
      // yet, while ["", ""] is not.
      const selected = { questionId: question.id, answerId: answer };
      this.applicationEvents.fireEvent(ApplicationEvent.QuizAnswerSelected, selected);
    }
  }

  /**
   * An answer is needed only for questions that have a correct one, and then each entry must be
   * filled: ["valve", ""] is invalid, ["valve", "aorta"] is valid. Without an active question
   * nothing is missing.
   */
  private validateAnswer({ value }: AbstractControl<Answer>): ValidationErrors | null {
    const question = this.getQuestion();
    const isMissing = !!question && hasCorrectAnswer(question) && listAnswers(value).some((entry) => !entry);
    return isMissing ? { invalidValues: true } : null;
  }

  /**
   * Reads the store at the moment of the call, so the validator and the callbacks work with the
   * current question.
   */
  private getQuestion(): QuizQuestion | undefined {
    return this.store.selectSnapshot(QuizState.getActiveQuestion);
  }
}
