/*
 * Runs the quiz service against the real quiz and view states, while the viewer and the event
 * service are replaced by mocks. Each test starts with one question, "a", so a single submission
 * is enough to reach the end of the quiz. The outcome is read from two places: the state in the
 * store and the recorded calls of the mocks.
 */
import { TestBed } from "@angular/core/testing";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { ViewUIActions } from "@app/core/view/view-ui.actions";
import { ViewUIElement, type ViewUIEntries, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { createQuestion } from "@app/story/quiz/create-question";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizService } from "./quiz.service";
import { QuizState } from "@app/story/quiz/quiz.state";

describe("the steps of a quiz", () => {
  let store: Store;
  let quiz: QuizService;
  const fireEvent = vi.fn();
  const clearSelectedNodes = vi.fn();
  const toggleColumn = vi.fn();
  const [toggleLabels, toggleLayers, toggleDrawer, setContentMode] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()];
  const panels = { toggleColumn, toggleLabels, toggleLayers, toggleDrawer, setContentMode };
  // Counts the reports, because a finished quiz must be reported once and a mere check for a call
  // would miss a second one.
  const countCompleted = () =>
    fireEvent.mock.calls.filter(([event]) => event === ApplicationEvent.QuizCompleted).length;
  const getLifecycle = () => store.selectSnapshot(QuizState.getLifecycle);
  // The id is overridden because submitQuestion finds a question by its id.
  const ask = (id: string) =>
    ({ ...createQuestion(QuizQuestionType.MultipleChoice)!, id, chapterId: "one" }) as QuizQuestion;

  beforeEach(() => {
    // The mocks are made once for the whole group, so calls from an earlier test would count here
    // too. toggleColumn keeps its calls, so its exact call list below holds only while no earlier
    // test toggles the column.
    fireEvent.mockClear();
    clearSelectedNodes.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideStore([QuizState, ViewUIState], { developmentMode: false }),
        { provide: ViewService, useValue: { ...panels, clearFadedNodes: vi.fn(), clearSelectedNodes } },
        { provide: ApplicationEventService, useValue: { fireEvent } },
      ],
    });
    store = TestBed.inject(Store);
    quiz = TestBed.inject(QuizService);
    store.dispatch([new QuizActions.SetQuestions([ask("a")]), new QuizActions.SetActiveQuestion("a")]);
  });

  it("explains the last answer, then reviews and reports the quiz", () => {
    quiz.submitQuestion("unknown", ["x"]);
    expect(fireEvent).not.toHaveBeenCalled();
    // The default settings allow a review, so this last explanation reports nothing yet; the step
    // to the review does.
    quiz.submitQuestion("a", ["x"]);
    expect([getLifecycle(), countCompleted()]).toEqual([QuizLifecycle.Explanation, 0]);
    quiz.nextQuestion();
    expect([getLifecycle(), countCompleted()]).toEqual([QuizLifecycle.Review, 1]);
  });

  it("reports a quiz without a review once, with its last explanation", () => {
    store.dispatch(new QuizActions.SetQuizSettings({ showSummary: false, showExplanation: true }));
    store.dispatch(new QuizActions.SetQuizLocked(true));
    quiz.submitQuestion("a", ["x"]);
    expect([getLifecycle(), countCompleted()]).toEqual([QuizLifecycle.Explanation, 1]);
    // The lifecycle is still Explanation when this call begins, which tells nextQuestion that the
    // report has gone out.
    quiz.nextQuestion();
    expect(countCompleted()).toBe(1);
  });

  it("leaves the model alone when no quiz runs", () => {
    quiz.exitQuiz();
    expect(clearSelectedNodes).not.toHaveBeenCalled();
  });

  it("closes an info panel again that it had to open", () => {
    const column = { ...store.selectSnapshot(ViewUIState.getUI)[ViewUIElement.Column], status: ViewUIStatus.Collapse };
    // startQuiz reads this status before it opens the column, and exitQuiz closes the column
    // because of it.
    store.dispatch(new ViewUIActions.SetUI({ [ViewUIElement.Column]: column } as ViewUIEntries));
    quiz.startQuiz();
    // No story is open to whose camera the end would return.
    vi.useFakeTimers();
    // The camera callback lands on the fake clock, which nothing advances, so it doesn't run.
    quiz.exitQuiz();
    vi.useRealTimers();
    expect(toggleColumn.mock.calls).toEqual([[true], [false]]);
  });

  it("asks questions that replaced answered ones", () => {
    quiz.submitQuestion("a", ["x"]);
    store.dispatch(new QuizActions.SetQuestions([ask("b")]));
    expect(store.selectSnapshot(QuizState.hasQuestionRemaining)).toBe(true);
  });
});
