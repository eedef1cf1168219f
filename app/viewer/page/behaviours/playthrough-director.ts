/*
 * Keeps a tour going by turning store state into starts and stops. The observer decides whether
 * the playthrough runs; a start subscribes to the chapter's four timers, their completion starts a
 * countdown, and its end leads through advance to the next chapter, back to the first one, or to
 * the closing dialog. isRunning, isCovered and wasMuted carry the previous state from one store
 * change to the next, so that the user's own mute can be told from the one a pause sets.
 */
import type { DialogRef } from "@angular/cdk/dialog";
import { DestroyRef, Injectable, inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { QuizService } from "@app/quiz/quiz.service";
import { watchOpening } from "@app/story/open/opening";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { BuildStorySuccess } from "@app/story/open/story.actions";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { MediaService } from "@app/media/media.service";
import { ViewPlaythroughService } from "@app/viewer/panels/playback/view-playthrough.service";
import { Store } from "@ngxs/store";
import {
  type Subscription,
  asyncScheduler,
  combineLatest,
  distinctUntilChanged,
  filter,
  fromEvent,
  map,
  merge,
  throttleTime,
} from "rxjs";
import { MediaActions } from "@app/media/media.actions";
import type { PlaythroughChoice } from "@app/viewer/panels/playback/playthrough-modal.component";
import { ViewUIActions } from "@app/core/view/view-ui.actions";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { MediaState } from "../state/media.state";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";

/** Shortest interval in milliseconds at which timers and mouse moves are evaluated. */
const PACE = 50;

/** Runs the playthrough: advances from chapter to chapter, and opens the dialog at the end. */
@Injectable()
export class PlaythroughDirector {
  private readonly store = inject(Store);
  private readonly getDialogs = injectDialogs();
  private readonly mediaService = inject(MediaService);
  private readonly viewService = inject(ViewService);
  private readonly viewQuizService = inject(QuizService);
  private readonly viewPlaythroughService = inject(ViewPlaythroughService);
  private readonly follow = injectFollow();

  private playthroughMonitor$?: Subscription;
  private playthroughCountdown$?: Subscription;
  private playthroughInterrupt$?: Subscription;
  private isRunning = false;
  /** A quiz or a window such as the whiteboard has taken the chapter's place. */
  private isCovered = false;
  /** Whether the user had muted the sound when the playthrough paused. */
  private wasMuted = false;
  /**
   * An empty field lets a new dialog open, and tells the closed handler that the closing was no
   * choice of the reader's.
   */
  private playthroughDialog?: DialogRef<PlaythroughChoice>;

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.stopPlaythroughMonitoring();
      this.viewPlaythroughService.clearChapterTimers();
      this.playthroughDialog?.close();
    });
    // An embedding page can open another story, which then plays through as well.
    this.follow(BuildStorySuccess, () => {
      // The field is emptied before closing, so that the closed handler returns early. Otherwise
      // it would act on an undefined choice and switch off the playthrough, which the new story is
      // to continue.
      const dialog = this.playthroughDialog;
      this.playthroughDialog = undefined;
      dialog?.close();
    });
  }

  initPlaythroughObserver(): void {
    const sources = combineLatest([
      this.store.select(EngineSelectors.getPlaythroughEnabled),
      this.store.select(ViewState.getOpenWindow),
      this.store.select(QuizState.getQuizModeActive),
    ]);
    this.follow(sources, ([enabled, openWindow, isQuiz]) => {
      // The old values make a stop happen on a change only: when a run ends, or when a cover newly
      // appears, which also silences narration outside a playthrough.
      const [wasRunning, wasCovered] = [this.isRunning, this.isCovered];
      this.isRunning = enabled && openWindow === null && !isQuiz;
      // The loader comes with every chapter, and leaves narration that the user started alone.
      this.isCovered = isQuiz || (openWindow !== null && openWindow !== ViewWindow.Loader);
      // Noted before stopPlaythrough mutes, and left alone during a pause, when the mute in the
      // store may be the director's own. Example: the user mutes and opens the whiteboard, so true
      // is noted; when it closes, true and still muted give a muted start. Switching the
      // playthrough off notes false, so the next one starts with sound.
      if (wasRunning || !enabled) this.wasMuted = enabled && this.isMuted();
      // A pause mutes: sound that is on at its end was switched on by the user.
      if (this.isRunning) this.startPlaythrough(this.wasMuted && this.isMuted());
      else if (wasRunning || (this.isCovered && !wasCovered)) this.stopPlaythrough();
    });
  }

  /**
   * Starts the timers for the given chapter and preloads the audio of the one after it, if there
   * is one. The force setting comes from ViewState, where startPlaythrough has put it.
   */
  enterChapter(chapter: Chapter): void {
    if (!this.store.selectSnapshot(EngineSelectors.getPlaythroughEnabled)) return;
    const isForced = this.store.selectSnapshot(ViewState.getForceAudio);
    void this.viewPlaythroughService.startChapterTimers(chapter, isForced);
    const next = this.store.selectSnapshot(StoryChaptersSelectors.getNextChapter);
    if (next) void this.viewPlaythroughService.preloadAudio([next], isForced);
  }

  private isMuted(): boolean {
    return !!this.store.selectSnapshot(MediaState.getAudioMuted);
  }

  private startPlaythrough(muted: boolean): void {
    this.startPlaythroughMonitoring();
    const { forceAudio } = this.store.selectSnapshot(EngineSelectors.getPlaythroughSettings);
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
    this.store.dispatch(new ViewActions.SetForceAudio(forceAudio));
    // Without a selected chapter, the monitoring and the force setting are in place, but no timers
    // start.
    if (!chapter) return;
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    const hasAudio = this.mediaService.chapterHasAudio(chapter, lang, forceAudio);
    // With neither narration nor forced audio, the mute and the audio bar stay as they are and
    // only the timers pace the chapter. Forced audio without narration still goes to playback, but
    // hides the bar.
    if (forceAudio || hasAudio) {
      this.store.dispatch(new MediaActions.SetAudioMuted(muted));
      void this.viewService.playChapterAudio(forceAudio);
      this.store.dispatch(new ViewUIActions.ToggleVisible({ [ViewUIElement.Audio]: hasAudio }));
    }
    void this.viewPlaythroughService.startChapterTimers(chapter, forceAudio);
  }

  private stopPlaythrough(): void {
    this.stopPlaythroughMonitoring();
    this.viewPlaythroughService.clearChapterTimers();
    this.mediaService.stopAllAudio();
    this.mediaService.muteAudio();
    this.store.dispatch(new MediaActions.SetAudioMuted(true));
  }

  private startPlaythroughMonitoring(): void {
    this.stopPlaythroughMonitoring();
    const { audioSubject, animationSubject, readingSubject, minimumSubject, countdownComplete } =
      this.viewPlaythroughService;
    const timers = [audioSubject, animationSubject, readingSubject, minimumSubject];
    const areComplete = () => timers.every((timer) => timer.value.complete);
    // Only the state at the end of each 50 millisecond window counts, so timers that change in
    // quick succession are judged together. Passing on changes alone gives one countdown per
    // completion: false, true, true, false, true starts two.
    const completion = combineLatest(timers).pipe(
      throttleTime(PACE, asyncScheduler, { leading: false, trailing: true }),
      map(areComplete),
      distinctUntilChanged(),
      filter(Boolean),
    );
    // A mouse moved with no button held is no interruption; a drag is.
    const drags = fromEvent<MouseEvent>(document, "mousemove").pipe(
      filter(({ buttons }) => buttons > 0),
      throttleTime(PACE),
    );
    const presses = ["mousedown", "keydown", "wheel"].map((name) => fromEvent(document, name));
    this.playthroughMonitor$ = completion.subscribe(() => this.viewPlaythroughService.startCountdown());
    this.playthroughCountdown$ = countdownComplete.subscribe(() => this.advance());
    // Input delays the countdown only once all four timers are complete. Before that there is no
    // countdown to put off.
    this.playthroughInterrupt$ = merge(drags, ...presses)
      .pipe(filter(areComplete))
      .subscribe(() => this.viewPlaythroughService.delayCountdown());
  }

  private stopPlaythroughMonitoring(): void {
    this.playthroughMonitor$?.unsubscribe();
    this.playthroughCountdown$?.unsubscribe();
    this.playthroughInterrupt$?.unsubscribe();
  }

  private advance(): void {
    const { enabled, loop } = this.store.selectSnapshot(EngineSelectors.getPlaythroughSettings);
    // A reader who turns a page just now gets there without a second step.
    if (!enabled || this.viewService.isChangingChapter()) return;
    if (!this.store.selectSnapshot(StoryChaptersSelectors.isLastChapter)) this.viewService.nextChapter("playthrough");
    else if (loop) this.startOver("Playthrough Loop");
    else void this.openPlaythroughDialog();
  }

  /** Returns to the first chapter. Selecting a story's only chapter changes nothing, so that one is restarted here. */
  private startOver(source: string): void {
    this.viewService.firstChapter(source);
    if (this.store.selectSnapshot(StoryChaptersSelectors.getChapterCount) !== 1) return;
    this.viewService.playChapterFromStart();
    // No pause comes before this start, so the present mute is passed on instead of wasMuted.
    this.startPlaythrough(this.isMuted());
  }

  private async openPlaythroughDialog(): Promise<void> {
    const isOpen = watchOpening(this.store);
    const [dialogs, { PlaythroughModalComponent }] = await Promise.all([
      this.getDialogs(),
      import("@app/viewer/panels/playback/playthrough-modal.component"),
    ]);
    // While the code came, the reader may have gone on by themselves.
    const isAtEnd = isOpen() && this.isRunning && this.store.selectSnapshot(StoryChaptersSelectors.isLastChapter);
    // Tested after the wait, since two calls may overlap in it. From here to the assignment
    // nothing waits, so a second call finds the dialog of the first.
    if (this.playthroughDialog || !isAtEnd) return;
    this.playthroughDialog = dialogs.openCustom<PlaythroughChoice>(
      PlaythroughModalComponent,
      { width: "100%", height: "100%", maxWidth: "100%", ariaLabel: $localize`End of the tour` },
      { disableStyling: true },
    );
    this.playthroughDialog.closed.subscribe((choice) => {
      if (!this.playthroughDialog) return;
      this.playthroughDialog = undefined;
      this.act(choice);
    });
  }

  private act(choice: PlaythroughChoice | undefined): void {
    if (choice === "playAgain") {
      this.viewService.togglePlaythrough(true, true);
      this.startOver("Playthrough Modal - Play Again");
      return;
    }
    // Every result but playAgain comes here, also undefined when the dialog closes without a
    // choice. The tour is ended before the first chapter or the quiz is opened.
    this.stopPlaythrough();
    this.viewService.togglePlaythrough(false, false);
    if (choice === "explore") this.viewService.firstChapter("Playthrough Modal - Explore");
    if (choice === "takeQuiz") this.viewQuizService.startQuiz();
  }
}
