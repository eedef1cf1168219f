/*
 * Checks when a quiz starts by itself, with the real page component and store states but a
 * replaced route. The component is created before each test and then stays, while the helper
 * changes questions, bookmark and query parameters around it, just as a link to another model
 * would. What the quiz state says afterwards tells whether the quiz started, whether it is locked
 * and how many questions it has.
 */
import { provideHttpClient } from "@angular/common/http";
import { provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { ActivatedRoute, type Params, provideRouter } from "@angular/router";
import { OrganizationsState } from "@app/teams/organizations.state";
import { engineStates } from "@app/engine/engine-states";
import { PositionsService } from "@app/stage/positions.service";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { SelectBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";
import { SelectChapter, SetChapters } from "@app/story/chapters/story-chapters.actions";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { Store, provideStore } from "@ngxs/store";
import { BehaviorSubject } from "rxjs";
import { beforeEach, describe, expect, it } from "vitest";
import { LayoutState } from "./state/layout.state";
import { MediaState } from "./state/media.state";
import { ViewInternalPageComponent } from "./view-internal-page.component";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { ViewState } from "./state/view.state";

const pageStates = [
  BreakpointState,
  LayoutState,
  MediaState,
  OrganizationsState,
  ReducedMotionState,
  ViewState,
  ViewUIState,
];
/**
 * The ready state already reports the model as loaded; the page would otherwise wait and no quiz
 * would start.
 */
const chapter = { id: "one", contentBlocks: [], labels: [], readyState: { model: true }, ui: {} } as never;
const questions = ["a", "b", "c"].map((id) => ({ id, chapterId: "one", type: "multiple-choice" }) as never);

describe("a quiz that the address or the model asks for", () => {
  let store: Store;
  // Takes the router's place: a new value reaches the living component without creating it again.
  const queryParams = new BehaviorSubject<Params>({});

  const open = async (params: Params, viewMode?: BookmarkViewMode) => {
    // Several openings share one store within a test, so the quiz is reset and gets its three
    // questions back, which an earlier range may have cut down.
    store.dispatch([new QuizActions.ResetQuizState(), new QuizActions.SetQuestions(questions)]);
    // Without a view mode no bookmark is selected, as for a model that isn't saved.
    store.dispatch(new SelectBookmarkSuccess(viewMode ? ({ id: params["id"], viewMode } as never) : null));
    queryParams.next(params);
    // The page delays new parameters by a timer of its own, so this waits for a later timer rather
    // than a microtask.
    await new Promise((resolve) => setTimeout(resolve, 10));
    return {
      active: store.selectSnapshot(QuizState.getActiveQuestionId),
      locked: store.selectSnapshot(QuizState.getQuizModeLocked),
      total: store.selectSnapshot(QuizState.getQuestionTotal),
    };
  };

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideStore([...engineStates, ...storyStates, BookmarksState, ...pageStates], { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([]),
        { provide: PositionsService, useValue: { getCamera: () => ({}), clearAllClipboards: () => undefined } },
        { provide: ActivatedRoute, useValue: { queryParams } },
      ],
    });
    store = TestBed.inject(Store);
    store.dispatch([new SetChapters([chapter]), new SelectChapter(chapter)]);
    // Creating it is enough, since the constructor subscribes; no change detection has to run.
    TestBed.createComponent(ViewInternalPageComponent);
  });

  it("shows the studio one question, and everybody else the whole quiz", async () => {
    // Positions count from 1 and include both ends: 2 to 2 leaves only "b". With an id other than
    // "preview" the same range has no effect.
    const range = { "ui-quiz-locked": "true", "ui-quiz-start": "2", "ui-quiz-end": "2" };
    expect(await open({ id: "preview", ...range })).toEqual({ active: "b", locked: true, total: 1 });
    expect(await open({ id: "heart", ...range })).toEqual({ active: undefined, locked: false, total: 3 });
  });

  it("starts also in a model to which a link leads from another one", async () => {
    expect((await open({ id: "heart" }, BookmarkViewMode.Content)).active).toBeUndefined();
    // The quiz mode of the bookmark both starts and locks the quiz without a parameter; in content
    // mode it takes the "quiz" parameter.
    expect(await open({ id: "exam" }, BookmarkViewMode.Quiz)).toEqual({ active: "a", locked: true, total: 3 });
    expect((await open({ id: "heart", quiz: "1" }, BookmarkViewMode.Content)).active).toBe("a");
  });
});
