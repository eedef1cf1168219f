/*
 * Drives a quiz through its lifecycle by dispatching quiz actions and switching the viewer's
 * panels. A submitted answer leads either to its explanation or straight on to nextQuestion, which
 * asks the next question or ends in the review. Progress is kept in the store and read again at
 * each step, so the order of dispatches and reads matters. The service itself remembers only
 * whether it has to close the info panel at the end.
 */
import { Injectable, inject } from "@angular/core";
import { ClearChapterCameraPositions, ResetCamera, SetCamera } from "@app/engine/camera/engine-camera.actions";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ContentMode } from "@app/core/view/view.records";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store } from "@ngxs/store";
import { type QuestionSubmission, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { settleNamesakes } from "@app/story/quiz/quiz-score";
import { QuizLaunchMode, QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { QuizStage } from "./quiz-stage.service";

/** Starts a quiz in the viewer, submits its answers, moves to the next question, and ends the quiz. */
@Injectable({ providedIn: "root" })
export class QuizService {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly stage = inject(QuizStage);

  /** The quiz opens the info panel; one that was closed before is closed again at its end. */
  private closesColumn = false;

  startQuiz(): void {
    // Without questions nothing is touched, so the panels and the scene stay as they are.
    const [first] = this.store.selectSnapshot(QuizState.getAllQuestions);
    if (!first) return;
    // Must be read before toggleColumn(true) opens the panel. A restart without an exit finds the
    // panel open, and the ||= then keeps the true from the first start, so the panel is still
    // closed at the end.
    this.closesColumn ||=
      this.store.selectSnapshot(ViewUIState.getUI)[ViewUIElement.Column]?.status === ViewUIStatus.Collapse;
    this.viewService.toggleColumn(true);
    this.viewService.toggleLabels(false);
    this.viewService.toggleLayers(false);
    this.clearScene();
    this.store.dispatch(new ClearChapterCameraPositions());
    this.viewService.setContentMode(ContentMode.Quiz);
    this.store.dispatch(new QuizActions.SetQuizActive(true));
    this.store.dispatch(new QuizActions.SetActiveQuestion(first.id));
  }

  resetQuiz(): void {
    // The list of questions and the active question are left alone here; only the answers, the
    // active flag and the lifecycle go back to their start.
    this.clearScene();
    this.store.dispatch(new QuizActions.SetQuizActive(false));
    this.store.dispatch(new QuizActions.SetActiveSubmission());
    this.store.dispatch(new QuizActions.ClearSubmissions());
    this.store.dispatch(new QuizActions.SetQuizLifecycle(QuizLifecycle.Question));
  }

  exitQuiz(): void {
    // Comes before the check below, since the stage has its own guard and may have been entered
    // although no quiz is active. It also stops following the active question before the state is
    // reset.
    this.stage.leave();
    // resetQuiz clears this flag, so a second call ends here and doesn't toggle the panels again.
    if (!this.store.selectSnapshot(QuizState.getQuizModeActive)) return;
    this.resetQuiz();
    this.viewService.setContentMode(ContentMode.ChapterInfo);
    this.viewService.toggleLabels(true);
    this.viewService.toggleDrawer(ViewUIStatus.Hide);
    if (this.closesColumn) this.viewService.toggleColumn(false);
    this.closesColumn = false;
    // Runs after the current task, so this camera follows the ResetCamera that resetQuiz has
    // dispatched, and the chapter is the one selected by then.
    setTimeout(() => {
      // Undefined if the story was closed meanwhile.
      const camera = this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera);
      if (camera) this.store.dispatch(new SetCamera(camera, false));
    });
  }

  submitQuestion(questionId: string, answer: QuestionSubmission["answer"]): void {
    const question = this.store.selectSnapshot(QuizState.getAllQuestions).find(({ id }) => id === questionId);
    if (!question) return;
    const isLabelling = question.type === QuizQuestionType.LabelAnatomy && Array.isArray(answer);
    const submission = { questionId, answer: isLabelling ? settleNamesakes(question, answer) : answer };
    // Stored before the checks below, because hasQuestionRemaining has to take this answer into
    // account.
    this.store.dispatch(new QuizActions.SubmitQuestionAnswer(submission));
    this.store.dispatch(new QuizActions.SetActiveSubmission(submission));
    this.applicationEvents.fireEvent(ApplicationEvent.QuizAnswerSubmitted, submission);
    // An unset showExplanation counts as true; only an explicit false skips the explanation.
    // Instructions have no result to explain, so they lead straight to the next question.
    const explains =
      this.store.selectSnapshot(QuizState.getQuizLaunchMode) === QuizLaunchMode.Learning &&
      question.type !== QuizQuestionType.Instructions &&
      this.store.selectSnapshot(QuizState.getQuizSettings).showExplanation !== false;
    if (!explains) {
      this.nextQuestion();
      return;
    }
    // endsWithExplanation reads the lifecycle from the store, so it must be set first.
    this.store.dispatch(new QuizActions.SetQuizLifecycle(QuizLifecycle.Explanation));
    if (this.endsWithExplanation()) this.applicationEvents.fireEvent(ApplicationEvent.QuizCompleted, true);
  }

  nextQuestion(): void {
    this.store.dispatch(new QuizActions.SetActiveSubmission());
    if (!this.store.selectSnapshot(QuizState.hasQuestionRemaining)) {
      // Must be read before the lifecycle changes to Review, or it would be false in every case.
      // For a last question without a review, submitQuestion has fired QuizCompleted, this is
      // true, and no second event follows. If the explanation was skipped, the lifecycle isn't
      // Explanation, this is false, and the event is fired here.
      const isReported = this.endsWithExplanation();
      this.store.dispatch(new QuizActions.SetQuizLifecycle(QuizLifecycle.Review));
      if (!isReported) this.applicationEvents.fireEvent(ApplicationEvent.QuizCompleted, true);
      return;
    }
    this.store.dispatch(new QuizActions.SetQuizLifecycle(QuizLifecycle.Question));
    // The old selection and camera are cleared before the next question becomes active, so that
    // the reset can't undo the camera which the stage sets for that question.
    this.clearScene();
    this.store.dispatch(new QuizActions.NextQuestion());
  }

  /** Without a review, the quiz ends with the explanation of its last question. */
  private endsWithExplanation(): boolean {
    return (
      this.store.selectSnapshot(QuizState.getLifecycle) === QuizLifecycle.Explanation &&
      !this.store.selectSnapshot(QuizState.hasQuestionRemaining) &&
      !this.store.selectSnapshot(QuizState.getQuizReviewEnabled)
    );
  }

  /** Shows the chapter as its author made it. */
  private clearScene(): void {
    this.viewService.clearFadedNodes();
    this.viewService.clearSelectedNodes();
    this.store.dispatch(new ResetCamera());
  }
}
