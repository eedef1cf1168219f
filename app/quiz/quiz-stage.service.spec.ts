import { provideHttpClient } from "@angular/common/http";
import { provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { defaultBackground } from "@app/core/color/background-gradient";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { CameraAction, type CameraLocation } from "@app/engine/camera/camera.records";
import { ResetCamera, SetCamera } from "@app/engine/camera/engine-camera.actions";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { engineStates } from "@app/engine/engine-states";
import { SelectChapterByChapterId, SetChapterBackground } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ReorderLoadChunks } from "@app/story/open/story.actions";
import { createQuestion } from "@app/story/quiz/create-question";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { KestrovaneChapter } from "@engine";
import { Actions, Store, ofActionDispatched, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it } from "vitest";
import { QuizStage } from "./quiz-stage.service";

const at = (x: number): CameraLocation => ({
  eye: { x, y: 0, z: 0 },
  look: { x: 0, y: 0, z: 0 },
  up: { x: 0, y: 1, z: 0 },
});
const red = { ...defaultBackground, colors: [1, 0, 0, 1, 1, 0, 0, 1] };

/** A question about the chapter of the same name. */
const ask = (id: string, x: number) =>
  ({
    ...createQuestion(QuizQuestionType.MultipleChoice)!,
    id,
    chapterId: id,
    sceneConfig: { camera: { action: CameraAction.FlyTo, location: at(x) }, background: red },
  }) as QuizQuestion;

describe("QuizStage", () => {
  let store: Store;
  let stage: QuizStage;
  const show = (id: string) =>
    TestBed.inject(EngineService).fireEvent(EngineEvent.ChapterPreviewed, { id } as KestrovaneChapter);
  const dispatched: object[] = [];
  const events: string[] = [];
  const settle = () => new Promise((resolve) => setTimeout(resolve, 1));

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideStore([...engineStates, QuizState, StoryChaptersState], { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([]),
        { provide: ApplicationEventService, useValue: { fireEvent: (name: string) => events.push(name) } },
      ],
    });
    store = TestBed.inject(Store);
    stage = TestBed.inject(QuizStage);
    for (const list of [dispatched, events]) list.length = 0;
    TestBed.inject(Actions)
      .pipe(ofActionDispatched(SetCamera, SetChapterBackground))
      .subscribe((action: object) => dispatched.push(action));
    store.dispatch([
      new QuizActions.SetQuestions([ask("one", 1), ask("two", 2)]),
      new QuizActions.SetActiveQuestion("one"),
    ]);
  });

  it("flies to a question's view when its chapter has come, however late, unless another question was asked since", async () => {
    const cameras = () => dispatched.flatMap((action) => (action instanceof SetCamera ? action.camera?.eye.x : []));
    stage.enter();
    await settle();
    store.dispatch(new QuizActions.SetActiveQuestion("two"));
    show("one");
    await settle();
    expect(cameras()).toEqual([]);
    show("two");
    await settle();
    expect(cameras()).toEqual([2]);
  });

  it("returns from a chapter that never showed to the former one's own view and background", () => {
    const followed: object[] = [];
    TestBed.inject(Actions)
      .pipe(ofActionDispatched(ReorderLoadChunks, ResetCamera, SetChapterBackground))
      .subscribe((action: object) => followed.push(action));
    const plain = { ...ask("plain", 0), chapterId: "one", sceneConfig: {} };
    store.dispatch([
      new QuizActions.SetQuestions([ask("one", 1), { ...ask("two", 2), sceneConfig: {} }, plain]),
      new SelectChapterByChapterId("one"),
      new SetEngineChapter("one"),
    ]);
    stage.enter();
    for (const id of ["two", "plain"]) store.dispatch(new QuizActions.SetActiveQuestion(id));
    expect(followed).toEqual([
      new SetChapterBackground("one", red),
      new SetChapterBackground("one", defaultBackground),
      new ReorderLoadChunks("two"),
      new ReorderLoadChunks("one"),
      new ResetCamera(),
    ]);
  });

  it("stays with the quiz when its panel opens again, and gives the chapter its background back at the end", () => {
    const { QuizEntered, QuizQuestionLoaded, QuizExited } = ApplicationEvent;
    stage.enter();
    stage.enter();
    expect(events).toEqual([QuizQuestionLoaded, QuizEntered]);
    stage.leave();
    stage.leave();
    expect(events).toEqual([QuizQuestionLoaded, QuizEntered, QuizExited]);
    expect(dispatched).toEqual([
      new SetChapterBackground("one", red),
      new SetChapterBackground("one", defaultBackground),
    ]);
  });
});
