import { Location } from "@angular/common";
import { Injectable, inject } from "@angular/core";
import { MissingCodeWatcher } from "@app/core/util/missing-code";
import { CoverHistory } from "@app/core/view/cover-history";
import { injectFollow } from "@app/core/events/follow";
import { QuizService } from "@app/quiz/quiz.service";
import { QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizState } from "@app/story/quiz/quiz.state";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { Store } from "@ngxs/store";
import { distinctUntilChanged, finalize, fromEvent } from "rxjs";

/** Asks before a quiz is left with its answers. The browser's Back leaves the quiz before it leaves the page. */
@Injectable()
export class QuizExit {
  private readonly location = inject(Location);
  private readonly store = inject(Store);
  private readonly coverHistory = inject(CoverHistory);
  private readonly quizService = inject(QuizService);
  private readonly getDialogs = injectDialogs();
  private readonly isCodeMissing = inject(MissingCodeWatcher).isIncomplete;
  private readonly follow = injectFollow();
  private uncover?: () => void;

  watchQuiz(): void {
    const isActive = this.store.select(QuizState.getQuizModeActive).pipe(
      distinctUntilChanged(),
      finalize(() => this.uncover?.()),
    );
    this.follow(isActive, (active) => {
      this.uncover?.();
      this.uncover = active ? this.coverHistory.open(() => void this.leave()) : undefined;
    });
    // The message about missing code offers to reload the page.
    this.follow(fromEvent(window, "beforeunload"), (event) => {
      if (this.isCodeMissing() && this.hasOpenAnswers()) event.preventDefault();
    });
  }

  mayLeavePage(): boolean | Promise<boolean> {
    return !this.hasOpenAnswers() || this.isSure();
  }

  private async leave(): Promise<void> {
    if (this.hasOpenAnswers() && !(await this.isSure())) return;
    if (!this.store.selectSnapshot(QuizState.getQuizModeLocked)) {
      this.quizService.exitQuiz();
      return;
    }
    // Behind a quiz that was published alone, there is nothing else to show. With answers, the quiz still has its entry
    // of the history, and going back leads here again.
    if (this.hasOpenAnswers()) {
      this.quizService.resetQuiz();
      this.quizService.startQuiz();
    } else this.uncover?.();
    this.location.back();
  }

  /** The review is the end: whoever has seen it has lost nothing. */
  private hasOpenAnswers(): boolean {
    return (
      this.store.selectSnapshot(QuizState.getAllSubmissions).length > 0 &&
      this.store.selectSnapshot(QuizState.getLifecycle) !== QuizLifecycle.Review
    );
  }

  private async isSure(): Promise<boolean> {
    const dialogs = await this.getDialogs();
    // The quiz may have been left by its button meanwhile.
    return !this.hasOpenAnswers() || dialogs.confirmExit($localize`Exit Quiz`, $localize`Your answers will be lost.`);
  }
}
