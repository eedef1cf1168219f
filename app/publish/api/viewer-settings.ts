// The changes that both the embed API and a widget's URL can ask for.
import { ViewActions } from "@app/core/view/view.actions";
import { InteractType, ViewWindow } from "@app/core/view/view.records";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { getQuestionsFromChapters } from "@app/story/quiz/quiz-order";
import type { QuizSettings } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { Store } from "@ngxs/store";

export interface QuizSetup {
  settings?: QuizSettings;
  /** Places of the first and the last question, counted from 1. */
  startNumber?: number;
  endNumber?: number;
  locked?: boolean;
}

export function setUpQuiz(store: Store, { settings, startNumber, endNumber, locked }: QuizSetup): void {
  if (settings) {
    const current = store.selectSnapshot(QuizState.getQuizSettings);
    store.dispatch(new QuizActions.SetQuizSettings({ ...current, ...settings }));
  }
  if (startNumber !== undefined || endNumber !== undefined) {
    const questions = getQuestionsFromChapters(store.selectSnapshot(StoryChaptersSelectors.getStoryChapters));
    store.dispatch(new QuizActions.SetQuestions(questions.slice(Math.max((startNumber ?? 1) - 1, 0), endNumber)));
  }
  if (locked !== undefined) store.dispatch(new QuizActions.SetQuizLocked(locked));
  const isRestricted = startNumber !== undefined && endNumber !== undefined;
  store.dispatch(new QuizActions.SetQuizQuestionsMode(isRestricted ? "restricted" : "all"));
}

/** "none" has no face to click away, so its window stays closed. */
export function setLoadingExperience(store: Store, type: InteractType): void {
  const Toggle = type === InteractType.None ? ViewActions.CloseWindow : ViewActions.OpenWindow;
  store.dispatch([new ViewActions.SetInteractType(type), new Toggle(ViewWindow.Interact)]);
}

export function setTutorial(store: Store, enabled: boolean): void {
  store.dispatch([new ViewActions.ToggleWindow(ViewWindow.Tutorial, enabled), new ViewActions.StartTutorial(enabled)]);
}

/** A camera needs a line of sight and an up vector that doesn't lie along it; any other would spoil the view. */
export function isUsableCamera({ eye, look, up }: CameraLocation): boolean {
  const [x, y, z] = [look.x - eye.x, look.y - eye.y, look.z - eye.z];
  const side = Math.hypot(y * up.z - z * up.y, z * up.x - x * up.z, x * up.y - y * up.x);
  return side > 1e-9 && side < 1e12;
}
