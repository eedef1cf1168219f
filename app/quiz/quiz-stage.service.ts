import { Injectable, inject } from "@angular/core";
import { type BackgroundGradient, defaultBackground } from "@app/core/color/background-gradient";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { ResetCamera, SetCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { injectChapterAppearing } from "@app/stage/chapter-shown";
import { SelectChapterByChapterId, SetChapterBackground } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ReorderLoadChunks } from "@app/story/open/story.actions";
import type { QuizQuestion } from "@app/story/quiz/quiz-question";
import { QuizState } from "@app/story/quiz/quiz.state";
import { Store } from "@ngxs/store";
import { EMPTY, type Observable, type Subscription, delay, filter, map, switchMap, take } from "rxjs";

/** Seconds that the camera takes to a question's view. */
const FLIGHT_DURATION = 1;

/**
 * Shows each question's chapter with the question's camera and background. It belongs to the quiz and not to the panel,
 * which is made anew when a device is turned.
 */
@Injectable({ providedIn: "root" })
export class QuizStage {
  private readonly store = inject(Store);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly chapterAppearing = injectChapterAppearing();
  private questions?: Subscription;
  /** Undoes the shown question's background. */
  private ownBackground?: SetChapterBackground;

  enter(): void {
    if (this.questions) return;
    this.questions = this.store
      .select(QuizState.getActiveQuestionId)
      .pipe(switchMap(() => this.show(this.store.selectSnapshot(QuizState.getActiveQuestion))))
      .subscribe((camera) => this.store.dispatch(camera));
    this.applicationEvents.fireEvent(ApplicationEvent.QuizEntered, true);
  }

  leave(): void {
    if (!this.questions) return;
    this.questions.unsubscribe();
    this.questions = undefined;
    this.returnBackground();
    this.applicationEvents.fireEvent(ApplicationEvent.QuizExited, true);
  }

  /** Emits the question's camera when its chapter has come into view and set its own. */
  private show(question: QuizQuestion | undefined): Observable<SetCamera> {
    this.returnBackground();
    if (!question) return EMPTY;
    const { chapterId, sceneConfig } = question;
    const { camera, background } = sceneConfig ?? {};
    if (chapterId !== this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId)) {
      this.store.dispatch([new ReorderLoadChunks(chapterId), new SelectChapterByChapterId(chapterId)]);
      // Back from a chapter that never showed: the engine has nothing to change, so the camera would stay where it is.
      const isReturn = this.store.selectSnapshot(EngineSelectors.getChapter) === chapterId;
      if (isReturn && !camera) this.store.dispatch(new ResetCamera());
    }
    if (background) this.lendBackground(chapterId, background);
    this.applicationEvents.fireEvent(ApplicationEvent.QuizQuestionLoaded, question);
    if (!camera) return EMPTY;
    return this.chapterAppearing.pipe(
      filter(({ id }) => id === chapterId),
      take(1),
      delay(0),
      map(() => new SetCamera(camera.location, true, FLIGHT_DURATION)),
    );
  }

  private lendBackground(chapterId: string, background: BackgroundGradient): void {
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getChapter(chapterId));
    // A chapter's background can't be removed, so a missing one is restored as the default.
    this.ownBackground = new SetChapterBackground(chapterId, chapter?.background ?? defaultBackground);
    this.store.dispatch(new SetChapterBackground(chapterId, background));
  }

  private returnBackground(): void {
    if (this.ownBackground) this.store.dispatch(this.ownBackground);
    this.ownBackground = undefined;
  }
}
