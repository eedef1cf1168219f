/*
 * Checks the playthrough director against real NGXS states, with stubs for the media, quiz, timer
 * and view services. Each test gets its director from direct, dispatches actions to the store, and
 * reads the outcome from the store or from the dialog in the document. After the observer has
 * started, no test calls the director itself, so what they see is its reaction to the store and to
 * countdownComplete.
 */
import { TestBed } from "@angular/core/testing";
import { provideHttpClient } from "@angular/common/http";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ExportType } from "@app/core/environment/environment.types";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { engineStates } from "@app/engine/engine-states";
import { SetPlaythroughEnabled } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { MediaActions } from "@app/media/media.actions";
import { MediaService } from "@app/media/media.service";
import { QuizService } from "@app/quiz/quiz.service";
import { SelectChapter, SetChapters } from "@app/story/chapters/story-chapters.actions";
import { BuildStorySuccess } from "@app/story/open/story.actions";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { storyStates } from "@app/story/story-states";
import { ViewPlaythroughService } from "@app/viewer/panels/playback/view-playthrough.service";
import { Store, provideStore } from "@ngxs/store";
import { BehaviorSubject, Subject } from "rxjs";
import { expect, it, vi } from "vitest";
import { MediaState } from "../state/media.state";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { PlaythroughDirector } from "./playthrough-director";

/** A director whose story has one chapter. */
function direct(hasAudio = true) {
  const timer = () => new BehaviorSubject({ complete: false });
  // The stub leaves out startCountdown and delayCountdown: none of the four timers ever completes,
  // so the director has no reason to call them. A test that needs the end of a chapter emits
  // countdownComplete itself.
  const timers = {
    ...{ audioSubject: timer(), animationSubject: timer(), readingSubject: timer(), minimumSubject: timer() },
    ...{ countdownComplete: new Subject<void>(), startChapterTimers: vi.fn(), clearChapterTimers: vi.fn() },
  };
  const media = { stopAllAudio: vi.fn(), muteAudio: vi.fn(), chapterHasAudio: () => hasAudio };
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideStore([...engineStates, ...storyStates, MediaState, ViewState, ViewUIState], { developmentMode: false }),
      PlaythroughDirector,
      { provide: MediaService, useValue: media },
      { provide: QuizService, useValue: {} },
      { provide: ViewPlaythroughService, useValue: timers },
      { provide: ViewService, useValue: { playChapterAudio: vi.fn(), isChangingChapter: () => false } },
    ],
  });
  const store = TestBed.inject(Store);
  const chapter = { id: "one", contentBlocks: [], ui: {}, readyState: {} } as never;
  // The director runs only while no window is open, so the list of windows is emptied before the
  // observer first looks.
  store.dispatch([new SetChapters([chapter]), new SelectChapter(chapter), new ViewActions.SetWindows([])]);
  TestBed.inject(PlaythroughDirector).initPlaythroughObserver();
  return { store, countdownComplete: timers.countdownComplete };
}

it("starts a playthrough with sound, and keeps it muted when the user has muted it", () => {
  const { store } = direct();
  const isMuted = () => store.selectSnapshot(MediaState.getAudioMuted);
  const looks: unknown[] = [isMuted()];
  const steps = [
    [new SetPlaythroughEnabled(true)],
    // The next chapter loads, or somebody draws.
    [new ViewActions.OpenWindow(ViewWindow.Loader), new ViewActions.CloseWindow(ViewWindow.Loader)],
    [new MediaActions.SetAudioMuted(true), new ViewActions.OpenWindow(ViewWindow.Whiteboard)],
    [new ViewActions.CloseWindow(ViewWindow.Whiteboard)],
    [new ViewActions.OpenWindow(ViewWindow.Loader), new MediaActions.SetAudioMuted(false)],
    [new ViewActions.CloseWindow(ViewWindow.Loader)],
    [new MediaActions.SetAudioMuted(true), new SetPlaythroughEnabled(false), new SetPlaythroughEnabled(true)],
  ];
  for (const actions of steps) {
    for (const action of actions) store.dispatch(action);
    looks.push(isMuted());
  }
  // The first value is the state before any playthrough. A mute made while running survives the
  // whiteboard (fourth and fifth value), unmuting behind the loader wins over it (sixth and
  // seventh), and switching the playthrough off forgets it, so the last start has sound.
  expect(looks).toEqual([true, false, false, true, true, false, false, false]);
});

it.each([true, false])("shows the audio bar only where there is narration: %s", (hasAudio) => {
  const { store } = direct(hasAudio);
  store.dispatch(new SetPlaythroughEnabled(true));
  // The double negation lets an unset visibility count as hidden.
  expect(!!store.selectSnapshot(ViewUIState.getVisible(ViewUIElement.Audio))).toBe(hasAudio);
});

it("ends with a dialog, which offers the quiz unless it is off and closes when another story opens", async () => {
  const { store, countdownComplete } = direct();
  const getDialog = () => document.querySelector("app-view-playthrough-modal");
  // Gives undefined rather than false when there is no dialog, so the later wait for false also
  // proves that the dialog is still open, only without the quiz.
  const offersQuiz = () => getDialog()?.textContent.includes("Take Quiz");
  store.dispatch([new QuizActions.SetQuestions([{ id: "a" } as never]), new SetPlaythroughEnabled(true)]);
  // With a single chapter this is already the end of the story. The dialog appears only after its
  // code has been imported, hence the polling.
  countdownComplete.next();
  await expect.poll(offersQuiz).toBe(true);
  store.dispatch(new QuizActions.SetQuizSettings({ enabled: false }));
  await expect.poll(offersQuiz).toBe(false);
  store.dispatch(new BuildStorySuccess({} as never, "next", ExportType.Module));
  await expect.poll(getDialog).toBeNull();
  // Closing for a new story must not count as a choice, because that would switch the playthrough
  // off.
  expect(store.selectSnapshot(EngineSelectors.getPlaythroughEnabled)).toBe(true);
});
