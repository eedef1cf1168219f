/*
 * Presents the finished quiz from store data and hands the actions on to services. The score is
 * derived from the questions and submissions, and the same result goes into the PDF. Two local
 * signals hold what the store does not: whether the summary is open and whether a download is
 * running. Repeating and leaving the quiz are left to QuizService.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { MessageService } from "@app/core/events/message.service";
import { StoryState } from "@app/story/open/story.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { ProgressCircleComponent } from "@app/ui/feedback/progress-circle.component";
import { Store } from "@ngxs/store";
import { scoreQuiz } from "@app/story/quiz/quiz-score";
import { QuizService } from "../quiz.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import { QuizPDFService } from "./quiz-pdf.service";
import { ViewQuizAnswerComponent } from "./view-quiz-answer.component";

/** The end of a quiz: the score, all answers, and the buttons to repeat or leave it. */
@Component({
  selector: "app-view-quiz-review",
  imports: [ButtonComponent, IconComponent, ProgressCircleComponent, SpinnerComponent, ViewQuizAnswerComponent],
  templateUrl: "./view-quiz-review.component.html",
  host: { class: "flex flex-col gap-6" },
})
export class ViewQuizReviewComponent {
  private readonly store = inject(Store);
  private readonly quizService = inject(QuizService);
  private readonly quizPDFService = inject(QuizPDFService);
  private readonly messageService = inject(MessageService);

  private readonly fullName = this.store.selectSignal(AuthState.getUserFullName);
  private readonly email = this.store.selectSignal(AuthState.getUserEmail);
  private readonly story = this.store.selectSignal(StoryState.getStory);
  private readonly submissions = this.store.selectSignal(QuizState.getAllSubmissions);
  private readonly settings = this.store.selectSignal(QuizState.getQuizSettings);
  protected readonly questions = this.store.selectSignal(QuizState.getAllQuestions);
  protected readonly canRetake = this.store.selectSignal(QuizState.getEnableQuizRetake);
  protected readonly isLocked = this.store.selectSignal(QuizState.getQuizModeLocked);

  /**
   * Scored again when the questions or the submissions change, so after a reset no old score
   * remains.
   */
  protected readonly score = computed(() => scoreQuiz(this.questions(), this.submissions()));
  /**
   * Only an explicit false turns the summary off; a setting that was never given counts as on. The
   * explanations below follow the same rule.
   */
  protected readonly hasSummary = computed(() => this.settings().showSummary !== false);
  protected readonly hasExplanations = computed(() => this.settings().showExplanation !== false);
  /**
   * Starts closed and is not kept in the store, so each new review begins with a closed summary.
   */
  protected readonly isSummaryOpen = signal(false);
  protected readonly isFetching = signal(false);

  protected toggleSummary(): void {
    this.isSummaryOpen.update((isOpen) => !isOpen);
  }

  /**
   * Marks the download as running until the service reports its result, then shows a message if
   * that result is false.
   */
  protected downloadResults(): void {
    this.isFetching.set(true);
    // A story named "Heart" gives the title "HEART"; without a story or a display name the title
    // is empty. Name and email also fall back to empty text, so the download does not depend on a
    // signed-in user.
    const title = (this.story()?.displayName ?? "").toUpperCase();
    this.quizPDFService
      .downloadResultsPDF(this.fullName() ?? "", this.email() ?? "", title, this.questions(), this.score())
      .subscribe((isDownloaded) => {
        // Cleared before the result is looked at, so a reported failure ends the running state as
        // well.
        this.isFetching.set(false);
        if (!isDownloaded) void this.messageService.show($localize`Error opening the results PDF.`);
      });
  }

  /**
   * The reset has to come first: starting and then resetting would undo the start.
   */
  protected takeAgain(): void {
    this.quizService.resetQuiz();
    this.quizService.startQuiz();
  }

  protected exitQuiz(): void {
    this.quizService.exitQuiz();
  }
}
