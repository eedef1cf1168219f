/*
 * Runs the quiz panel together with the pin labels on a real store and checks that both show the
 * same choices. The HTTP backend and ViewService are replaced, so neither a server nor a 3D view
 * is needed. Before each test a label question and its duplicate are loaded and both pins are
 * named through the list. The tests then drag a tag, close the panel, change settings, restart the
 * quiz or submit, and check what is kept, shown or reported.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { Component, signal } from "@angular/core";
import { type ComponentFixture, TestBed } from "@angular/core/testing";
import { By } from "@angular/platform-browser";
import { provideRouter } from "@angular/router";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { rootStates } from "@app/shell/start/root-states";
import { Label } from "@app/story/labels/label";
import { QuizLabelsComponent } from "@app/story/labels/view/quiz-labels.component";
import type { QuizLabelComponent } from "@app/story/labels/view/quiz-label.component";
import { copyQuestion, createQuestion } from "@app/story/quiz/create-question";
import { type LabelAnatomyQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { QuizStage } from "../quiz-stage.service";
import { ViewQuizComponent } from "./view-quiz.component";

/**
 * The pin labels stand outside the condition, so closing the panel destroys only the panel while
 * the pins and the store live on.
 */
@Component({
  imports: [QuizLabelsComponent, ViewQuizComponent],
  template: `
    <app-quiz-labels />
    @if (isPanelOpen()) {
      <app-view-quiz />
    }
  `,
})
class HostComponent {
  readonly isPanelOpen = signal(true);
}

/**
 * Calls with different offsets give the same question with new option objects, which is how a
 * dragged tag is imitated.
 */
function createPinQuestion(offset = [32, 0]): LabelAnatomyQuestion {
  const ids = ["aorta", "valve"];
  const options = ids.map((value) => ({ value, label: Object.assign(new Label(value), { id: value, offset }) }));
  // The ids serve as option values and as the correct answer, so pin 1 is "aorta" and pin 2 is
  // "valve". The fixed id "pins" lets a later call stand for the same question.
  return { ...createQuestion(QuizQuestionType.LabelAnatomy)!, id: "pins", data: { options, correctAnswer: ids } };
}

describe("answering a label question", () => {
  let fixture: ComponentFixture<HostComponent>;
  let store: Store;
  // Queries the page afresh on each call, because elements are replaced when the panel or the
  // question changes.
  const findAll = <T extends Element>(selector: string) => [
    ...(fixture.nativeElement as HTMLElement).querySelectorAll<T>(selector),
  ];
  const submitButton = () => findAll<HTMLButtonElement>("button[type=submit]")[0];
  // Repeats the comparison until it holds or times out, since the list and the pins may settle at
  // different moments. One list of choices is expected in both places, so a difference between
  // them fails the test.
  const expectShown = (choices: string[], canSubmit: boolean) =>
    vi.waitFor(() =>
      expect({
        list: findAll<HTMLSelectElement>("app-view-quiz select").map(({ value }) => value),
        pins: fixture.debugElement
          .queryAll(By.css("app-quiz-label"))
          .map((pin) => (pin.componentInstance as QuizLabelComponent).control().value),
        canSubmit: !submitButton().disabled,
      }).toEqual({ list: choices, pins: choices, canSubmit }),
    );

  beforeEach(async () => {
    // Holds only the methods that these tests reach.
    const viewService = { selectTool: vi.fn(), clearFadedNodes: vi.fn(), clearSelectedNodes: vi.fn() };
    TestBed.configureTestingModule({
      providers: [
        provideStore(rootStates, { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([]),
        { provide: ViewService, useValue: viewService },
      ],
    });
    await TestBed.compileComponents();
    store = TestBed.inject(Store);
    // Answers the requests that are already waiting as a visitor who is not signed in.
    for (const request of TestBed.inject(HttpTestingController).match(() => true)) request.flush({ signed_in: false });
    // The duplicate comes second and has the same options, so only its id tells it from the first.
    // With explanations off, submitting leads straight to it.
    store.dispatch(
      new QuizActions.SetQuizState({
        quizModeActive: true,
        activeQuestionId: "pins",
        questions: [createPinQuestion(), copyQuestion(createPinQuestion(), "copy", "")],
        quizSettings: { showSubmit: true, showExplanation: false },
      }),
    );
    fixture = TestBed.createComponent(HostComponent);
    await fixture.whenStable();
    // Both names are deliberately swapped against the correct answer. The panel settles after each
    // choice, so the second one builds on a stored first one.
    for (const [index, value] of ["valve", "aorta"].entries()) {
      const select = findAll<HTMLSelectElement>("app-view-quiz select")[index];
      // Setting a value from a script fires no event, so the change event is sent by hand.
      Object.assign(select, { value }).dispatchEvent(new Event("change"));
      await fixture.whenStable();
    }
    // Confirms the starting point, so a later failure belongs to the test itself and not to this
    // preparation.
    await expectShown(["valve", "aorta"], true);
  });

  it("keeps the choices when a tag is dragged, and when the panel opens again", async () => {
    // Same id and option ids, other tag position: the choices must survive although the option
    // objects are new.
    store.dispatch(new QuizActions.SetQuestion(createPinQuestion([80, 20])));
    await fixture.whenStable();
    await expectShown(["valve", "aorta"], true);
    // The first pass destroys the panel and the second creates a new one, which can find the
    // choices only in the store.
    for (const isOpen of [false, true]) {
      fixture.componentInstance.isPanelOpen.set(isOpen);
      await fixture.whenStable();
    }
    await expectShown(["valve", "aorta"], true);
  });

  it("keeps a chosen option when the panel opens again", async () => {
    const question = createQuestion(QuizQuestionType.MultipleChoice)!;
    store.dispatch([new QuizActions.SetQuestions([question]), new QuizActions.SetActiveQuestion(question.id)]);
    await fixture.whenStable();
    // Picks the second option, so a panel that fell back to the first option or to none would be
    // noticed.
    findAll<HTMLInputElement>("input[type=radio]")[1].click();
    for (const isOpen of [false, true]) {
      fixture.componentInstance.isPanelOpen.set(isOpen);
      await fixture.whenStable();
    }
    expect(findAll<HTMLInputElement>("input[type=radio]").map(({ checked }) => checked)).toEqual([false, true]);
    expect(submitButton().disabled).toBe(false);
  });

  // Covers both halves of the rule: showSubmit set to false is not enough by itself, a subscriber
  // to QuizAnswerSelected is needed too.
  it("leaves the button out only where somebody hears the answers and can submit them", async () => {
    store.dispatch(new QuizActions.SetQuizSettings({ showSubmit: false }));
    await fixture.whenStable();
    expect(submitButton()).toBeDefined();
    const hearing = TestBed.inject(ApplicationEventService).getEvent(ApplicationEvent.QuizAnswerSelected).subscribe();
    // Sends the same setting again; the only difference from the first time is the subscription
    // made just before.
    store.dispatch(new QuizActions.SetQuizSettings({ showSubmit: false }));
    await fixture.whenStable();
    expect(submitButton()).toBeUndefined();
    // Ends the subscription so that it does not outlast the test.
    hearing.unsubscribe();
  });

  // Nothing is awaited between the steps, so the panel is still in place when the question is set
  // again.
  it("tells of a quiz that begins again before the panel has closed", () => {
    const fireEvent = vi.spyOn(TestBed.inject(ApplicationEventService), "fireEvent");
    TestBed.inject(QuizStage).leave();
    store.dispatch([new QuizActions.SetActiveSubmission(), new QuizActions.SetActiveQuestion()]);
    store.dispatch(new QuizActions.SetActiveQuestion("pins"));
    const { QuizExited, QuizQuestionLoaded, QuizEntered } = ApplicationEvent;
    // Compares the complete list, so order counts and an extra event, such as a selected answer,
    // would fail as well.
    expect(fireEvent.mock.calls.map(([event]) => event)).toEqual([QuizExited, QuizQuestionLoaded, QuizEntered]);
  });

  it("starts a duplicate of the question without choices, and reports none", async () => {
    // Set up after the choices of the preparation, so their events are not counted here.
    const fireEvent = vi.spyOn(TestBed.inject(ApplicationEventService), "fireEvent");
    submitButton().click();
    await fixture.whenStable();
    await expectShown(["", ""], false);
    expect(fireEvent).toHaveBeenCalledWith(ApplicationEvent.QuizQuestionLoaded, expect.anything());
    // The duplicate's list of empty answers must not be announced as a selection.
    expect(fireEvent).not.toHaveBeenCalledWith(ApplicationEvent.QuizAnswerSelected, expect.anything());
  });
});
