/*
 * Connects the store and the address to the view page rendered in its outlet. Three subscriptions
 * set up in the constructor do the work: one turns chapter, quiz and the API's and URL's settings
 * into interface layers, one takes over an organization's setting, and one waits for a quiz that
 * should start by itself. When the page is destroyed, the view state and the scene are reset, so
 * that neither leaks into the next page.
 */
import { Component, DestroyRef, inject } from "@angular/core";
import { ActivatedRoute, RouterOutlet } from "@angular/router";
import { OrganizationsState } from "@app/teams/organizations.state";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizService } from "@app/quiz/quiz.service";
import { QuizState } from "@app/story/quiz/quiz.state";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import type { NodeInfoSource } from "@app/core/records/node-info-source";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { CleanupService } from "@app/stage/cleanup.service";
import { Store } from "@ngxs/store";
import { combineLatest, delay, filter, map, switchMap, take } from "rxjs";
import { injectFollow } from "@app/core/events/follow";
import { type PreviewQuiz, pickQuestions, readPreviewQuiz } from "./preview-quiz";
import { allUIConfig, chapterUIConfig, quizUIConfig } from "./state/view-ui-config";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewService } from "./state/view.service";
import { ViewState } from "./state/view.state";

/** Wraps the view page: supplies its UI configuration, and starts the quiz when the URL or the model asks for it. */
@Component({
  selector: "app-view-internal-page",
  imports: [RouterOutlet],
  template: `<router-outlet />`,
})
export class ViewInternalPageComponent {
  private readonly store = inject(Store);
  private readonly route = inject(ActivatedRoute);
  private readonly viewService = inject(ViewService);
  private readonly quizService = inject(QuizService);
  private readonly cleanupService = inject(CleanupService);
  private readonly follow = injectFollow();

  constructor() {
    this.initDynamicLayout();
    this.initOrganizationViewConfig();
    this.initQuizAutoStart();
    inject(DestroyRef).onDestroy(() => {
      this.store.dispatch(new ViewActions.ResetViewState());
      this.cleanupService.resetScene();
    });
  }

  private initDynamicLayout(): void {
    const sources = combineLatest([
      this.store.select(StoryChaptersSelectors.getSelectedChapter),
      this.store.select(QuizState.getQuizModeActive),
      this.store.select(QuizState.getActiveQuestion),
      this.store.select(ViewState.getAPIUIConfig),
      this.store.select(ViewState.getURLUIConfig),
    ]);
    // Any change of the five sources hands over the complete set of layers again. The quiz layer
    // is null while no quiz runs, so leaving the quiz withdraws its settings.
    this.follow(sources, ([chapter, isQuizActive, question, apiUIConfig, urlUIConfig]) => {
      // A widget chooses its loader before there is a chapter.
      if (!chapter && !apiUIConfig && !urlUIConfig) return;
      this.viewService.setUI({
        apiUIConfig,
        urlUIConfig,
        baseUIConfig: allUIConfig(true),
        chapterUIConfig: chapterUIConfig(chapter?.ui as Parameters<typeof chapterUIConfig>[0]),
        quizUIConfig: isQuizActive ? quizUIConfig(question) : null,
      });
    });
  }

  private initOrganizationViewConfig(): void {
    // Without the attribute the service isn't called, and its own fallback stays in force.
    this.follow(this.store.select(OrganizationsState.getOrganization), (organization) => {
      const fallback = organization?.group_attributes?.find(
        ({ type, name }) => type === "app_settings" && name === "anatomy_description_fallback",
      );
      if (fallback) this.viewService.setAnatomyDescriptionFallback(fallback.value as NodeInfoSource);
    });
  }

  /** A link may lead to another model while this page stays. */
  private initQuizAutoStart(): void {
    // New query parameters make switchMap drop a wait that is still going on, so a quiz meant for
    // the former link can't start in the new model.
    const start = this.route.queryParams.pipe(
      // By then the former model is closed.
      delay(0),
      switchMap((params) => this.waitForQuiz(!!params["quiz"], readPreviewQuiz(params))),
    );
    this.follow(start, ({ locked, preview }) => {
      // Narrowing has to precede the start, which then begins with the first question of the
      // chosen range.
      if (preview) this.narrowQuiz(preview);
      this.quizService.startQuiz();
      if (locked) this.store.dispatch(new QuizActions.SetQuizLocked(true));
    });
  }

  /**
   * Emits once, when the model is ready, questions exist and a quiz is wanted. Until then it keeps
   * listening, since bookmark, model and questions arrive in no fixed order. Taking one value
   * keeps later store changes from starting the quiz again.
   */
  private waitForQuiz(isAsked: boolean, preview: PreviewQuiz | null) {
    return combineLatest([
      this.store.select(BookmarksSelectors.getSelectedBookmark),
      this.store.select(StoryChaptersSelectors.getSelectedChapterReadyState),
      this.store.select(QuizState.hasQuiz),
    ]).pipe(
      filter(([, { model }, hasQuiz]) => model && hasQuiz),
      map(([bookmark]) => {
        const locked = bookmark?.viewMode === BookmarkViewMode.Quiz || !!preview?.locked;
        // A locked quiz starts even without a bookmark, as in a preview; the "quiz" parameter
        // needs one. Any non-empty text counts as asking, even "0".
        return { locked, preview, isWanted: locked || (!!bookmark && isAsked) };
      }),
      filter(({ isWanted }) => isWanted),
      take(1),
    );
  }

  private narrowQuiz(preview: PreviewQuiz): void {
    const questions = pickQuestions(this.store.selectSnapshot(QuizState.getAllQuestions), preview);
    // If the range matches nothing, the full set of questions and its mode stay as they are.
    if (!questions.length) return;
    this.store.dispatch(new QuizActions.SetQuestions(questions));
    // Both ends must be given; a range with only a start or only an end still runs in the mode
    // "all".
    const isRestricted = preview.start !== undefined && preview.end !== undefined;
    this.store.dispatch(new QuizActions.SetQuizQuestionsMode(isRestricted ? "restricted" : "all"));
  }
}
