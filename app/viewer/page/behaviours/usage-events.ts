/*
 * Reports a model's loading, the first counted click and the quiz milestones to the analytics
 * service. The two public methods work independently: one listens to clicks on the document, the
 * other waits for a story id and then starts the load and quiz watchers. These subscriptions run
 * through follow, and the figures sent along are store snapshots taken when the event fires, not
 * when watching began.
 */
import { Injectable, inject } from "@angular/core";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { Actions, Store, ofActionSuccessful } from "@ngxs/store";
import { filter, fromEvent, take } from "rxjs";
import { injectFollow } from "@app/core/events/follow";

/** Tells the usage analytics how far people get with a model. */
@Injectable()
export class UsageEvents {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly follow = injectFollow();

  /**
   * Looks at each click rather than just the first, since clicks in the header or before loading
   * ends don't qualify and a later one still has to count. trackOncePerPage is what limits the
   * reporting.
   */
  watchFirstClick(): void {
    this.follow(fromEvent(document, "click"), (event) => this.handleFirstClickTracking(event));
  }

  /** Starts tracking once the story id is known; previews are not tracked. */
  initVendorAnalyticsEvents(): void {
    // An empty id is skipped and take(1) ends the wait at the first real one, so a later change of
    // id can't set up the watchers a second time.
    const storyId = this.store.select(StoryState.getStoryId).pipe(
      filter((id) => !!id),
      take(1),
    );
    this.follow(storyId, (id) => {
      if (id === "preview") return;
      this.watchLoaded();
      this.watchQuiz();
    });
  }

  /** Clicks on the site's header don't count. */
  private handleFirstClickTracking(event: Event): void {
    // The path also holds the document and the window, which have no localName: for them the
    // comparison is simply false, despite the cast.
    const isInHeader = event.composedPath().some((target) => (target as Element).localName === "app-site-header");
    // Progress has to be exactly 1; a click at 0.99 is not reported.
    const isLoaded = this.store.selectSnapshot(LoadProgressState.getStoryLoadProgress) === 1;
    if (!isInHeader && isLoaded) this.analytics.trackOncePerPage("First Click");
  }

  private watchLoaded(): void {
    // Selecting another chapter later makes no second report, because take(1) ends the stream at
    // the first ready model.
    const ready = this.store.select(StoryChaptersSelectors.getSelectedChapterModelReady).pipe(filter(Boolean), take(1));
    this.follow(ready, () => {
      const tags = this.store.selectSnapshot(StoryState.getStoryTags);
      this.analytics.trackOncePerPage("View - Loaded", {
        id: this.store.selectSnapshot(StoryState.getStoryId),
        chapters: this.store.selectSnapshot(StoryState.getStory)?.chapters.length,
        tour: tags.includes("tour"),
        animated: tags.includes("animated"),
        quiz: this.store.selectSnapshot(QuizState.hasQuiz),
        edit: false,
      });
    });
  }

  private watchQuiz(): void {
    // There is no take(1) here: leaving the quiz and entering it again sends the event again.
    this.follow(this.store.select(QuizState.getQuizModeActive).pipe(filter(Boolean)), () => {
      if (this.store.selectSnapshot(QuizState.hasQuiz)) this.trackQuiz("Quiz - Entered");
    });
    this.follow(this.actions.pipe(ofActionSuccessful(QuizActions.SubmitQuestionAnswer)), () => {
      // The action has been handled by now, so both snapshots already include the answer. In a
      // quiz of one question, index 0 and 0 remaining send both events, the first answer before
      // the completion.
      const isFirst = this.store.selectSnapshot(QuizState.getActiveQuestionIndex) === 0;
      if (isFirst) this.trackQuiz("Quiz - First Question Answered");
      if (this.store.selectSnapshot(QuizState.getQuestionsRemaining) === 0) this.trackQuiz("Quiz - Completed");
    });
  }

  private trackQuiz(event: string): void {
    this.analytics.track(event, { totalQuestions: this.store.selectSnapshot(QuizState.getQuestionTotal) });
  }
}
