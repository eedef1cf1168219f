/*
 * Tracks how long a chapter still has to be shown and runs the countdown that may follow. A start
 * resets everything, waits for the narration to load, then fills four timers that one interval
 * advances every 50 ms. A loaded narration is completed by events of its player, the other timers
 * by the tick. Starting a chapter stops a running countdown but doesn't begin a new one: that
 * takes a separate call.
 */
import { Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { AnimationService } from "@app/story/chapters/animation.service";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { Chapter } from "@app/story/chapters/chapter";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { BehaviorSubject, Subject } from "rxjs";
import type { AudioPlayer } from "@app/media/audio-player";
import { MediaService } from "@app/media/media.service";
import {
  type PlaythroughTimer,
  type RemainingTime,
  TICK,
  completeTimer,
  countUp,
  findLongestRemaining,
  getReadingTime,
  idleTimer,
} from "./playthrough-timer";

/**
 * Derived from the function, because the handle is a number in browsers but an object in Node.
 */
type Interval = ReturnType<typeof setInterval>;
type CountdownStatus = "inactive" | "active" | "delay";

/** Tracks a chapter's narration, animation and reading time, then counts down. The page selects the next chapter. */
@Injectable({ providedIn: "root" })
export class ViewPlaythroughService {
  /** Seconds. */
  readonly audioSubject = new BehaviorSubject<PlaythroughTimer>(idleTimer);
  /** Seconds. */
  readonly animationSubject = new BehaviorSubject<PlaythroughTimer>(idleTimer);
  /** Milliseconds. */
  readonly readingSubject = new BehaviorSubject<PlaythroughTimer>(idleTimer);
  /** Milliseconds. */
  readonly minimumSubject = new BehaviorSubject<PlaythroughTimer>(idleTimer);

  readonly countdownStatus = new BehaviorSubject<CountdownStatus>("inactive");
  /** Milliseconds left. */
  readonly countdownChanged = new Subject<number>();
  readonly countdownComplete = new Subject<void>();

  private readonly store = inject(Store);
  private readonly media = inject(MediaService);
  private readonly animation = inject(AnimationService);

  /**
   * The narration that the timers follow now. Handlers of earlier players compare themselves with
   * it, and the tick treats its absence as complete audio.
   */
  private audioPlayer?: AudioPlayer;
  private chapterTick?: Interval;
  private countdownTick?: Interval;
  private countdownDelay?: ReturnType<typeof setTimeout>;
  /** Incremented by each start and stop, to detect a start that is outdated when its audio has loaded. */
  private latestStart = 0;
  /** Ids of narrations that ended or were refused. That may happen while their chapter still loads. */
  private readonly finishedAudio = new Set<string>();

  constructor() {
    this.media
      .getAudioEvents()
      .pipe(takeUntilDestroyed())
      .subscribe(({ event, id }) => {
        // A narration that plays again or is stopped no longer counts as finished, so its next
        // start has to wait for it.
        if (event === "end" || event === "playerror") this.finishedAudio.add(id);
        else if (event === "play" || event === "stop") this.finishedAudio.delete(id);
      });
  }

  async startChapterTimers(chapter: Chapter, forceAudio = false): Promise<void> {
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    const isStill = this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
    // Clearing increments the counter, so it must come before the counter is read below; otherwise
    // this start would take itself for outdated.
    this.clearChapterTimers();
    this.clearCountdown();
    const start = this.latestStart;
    const audio = await this.loadAudio(chapter, lang, forceAudio);
    // Another start or a stop came while the audio loaded. Going on would overwrite its timers and
    // leave a second interval running.
    if (start !== this.latestStart) return;

    // The end may have been reported before the handlers are attached, and it would not be
    // reported to them again, so the remembered events decide the initial state.
    if (audio) this.followAudio(audio.player, audio.duration, this.finishedAudio.has(chapter.id));
    else this.audioSubject.next(completeTimer);
    this.animationSubject.next({
      current: this.animation.getTime(),
      duration: this.animation.getChapterDuration(),
      complete: false,
    });
    this.readingSubject.next({ ...idleTimer, duration: this.calculateChapterReadingTime(chapter) });
    this.minimumSubject.next({ ...idleTimer, duration: this.settings.minimum });
    this.chapterTick = setInterval(() => this.tick(chapter, isStill), TICK);
  }

  clearChapterTimers(): void {
    // Also makes a start that still waits for its audio give up.
    this.latestStart++;
    clearInterval(this.chapterTick);
    // Cuts off the handlers that remain registered on the old player, so that its late events
    // can't change the timers reset below.
    this.audioPlayer = undefined;
    for (const timer of [this.audioSubject, this.animationSubject, this.readingSubject, this.minimumSubject]) {
      timer.next(idleTimer);
    }
  }

  /** In milliseconds. */
  calculateMaximumRemainingTime(): RemainingTime {
    const inMilliseconds = ({ current, duration, complete }: PlaythroughTimer) => ({
      current: current * 1000,
      duration: duration * 1000,
      complete,
    });
    // The order settles ties: with equal time left, audio is named before animation, reading and
    // minimum.
    return findLongestRemaining([
      { ...inMilliseconds(this.audioSubject.value), type: "audio" },
      { ...inMilliseconds(this.animationSubject.value), type: "animation" },
      { ...this.readingSubject.value, type: "reading" },
      { ...this.minimumSubject.value, type: "minimum" },
    ]);
  }

  calculateChapterReadingTime(chapter: Pick<Chapter, "contentBlocks">): number {
    return getReadingTime(chapter);
  }

  /** Loads the narration of chapters that come next, so that their length is known in time. */
  async preloadAudio(chapters: readonly Chapter[], forceAudio = false): Promise<void> {
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    for (const chapter of chapters) {
      // After a failure, the audio is requested again when its chapter starts.
      await this.media.getChapterAudioPlayer(chapter, lang, forceAudio).catch(() => undefined);
    }
  }

  startCountdown(): void {
    this.clearCountdown();
    this.countdownStatus.next("active");
    let left = this.settings.countdown;
    this.countdownTick = setInterval(() => {
      // A countdown of 3000 ms thus reports 2950 first and 0 after 60 ticks, when it completes.
      left -= TICK;
      this.countdownChanged.next(left);
      if (left > 0) return;
      // Subscribers are told while the status is still active; clearing then stops the interval
      // and reports the full time again.
      this.countdownComplete.next();
      this.clearCountdown();
    }, TICK);
  }

  /**
   * Cancels both a running countdown and a pending restart, and resets the displayed time to the
   * full length. The handles keep their old values, which the delay relies on.
   */
  clearCountdown(): void {
    clearInterval(this.countdownTick);
    clearTimeout(this.countdownDelay);
    this.countdownChanged.next(this.settings.countdown);
    this.countdownStatus.next("inactive");
  }

  /** Restarts the countdown after a pause, because of user activity. Does nothing before the first countdown. */
  delayCountdown(): void {
    // Since clearing keeps the handle, this tells whether a countdown was ever started, not
    // whether one is running.
    if (this.countdownTick === undefined) return;
    this.clearCountdown();
    this.countdownStatus.next("delay");
    // Further activity during the pause cancels this timeout through the clearing above, so the
    // pause begins anew.
    this.countdownDelay = setTimeout(() => this.startCountdown(), this.settings.countdownDelay);
  }

  private get settings() {
    return this.store.selectSnapshot(EngineSelectors.getPlaythroughSettings);
  }

  /** A narration that can't be loaded counts as none: it must not hold the viewer at this chapter for ever. */
  private async loadAudio(chapter: Chapter, lang: string, force: boolean) {
    // With force, the player is requested even if the chapter is not known to have audio.
    if (!force && !this.media.chapterHasAudio(chapter, lang)) return undefined;
    try {
      const player = await this.media.getChapterAudioPlayer(chapter, lang, force);
      // The duration is awaited inside the try block, so that a file that fails at this point is
      // caught as well.
      return player ? { player, duration: await this.media.getDuration(player) } : undefined;
    } catch {
      return undefined;
    }
  }

  private followAudio(player: AudioPlayer, duration: number, complete: boolean): void {
    this.audioPlayer = player;
    // Wraps a change so that it applies only while this player is the followed one, and keeps the
    // timer fields that the change doesn't name.
    const whileCurrent = (change: () => Partial<PlaythroughTimer>) => () => {
      if (this.audioPlayer === player) this.audioSubject.next({ ...this.audioSubject.value, ...change() });
    };
    this.audioSubject.next({ current: 0, duration, complete });
    // If the browser blocks audio, only the reading time counts.
    for (const event of ["end", "playerror"] as const) {
      player.on(
        event,
        whileCurrent(() => ({ complete: true })),
      );
    }
    player.on(
      "stop",
      whileCurrent(() => ({ complete: false })),
    );
    // Playing again after the end makes the timer incomplete, from the position where the player
    // now stands.
    player.on(
      "play",
      whileCurrent(() => ({ current: player.seek(), duration, complete: false })),
    );
  }

  private tick(chapter: Chapter, isStill: boolean): void {
    const audio = this.audioSubject.value;
    // Updates just the position. Reaching the duration doesn't complete the narration, as the
    // player's own events decide that.
    this.audioSubject.next(this.audioPlayer ? { ...audio, current: this.audioPlayer.seek() } : completeTimer);
    this.animationSubject.next(this.stepAnimation(chapter, isStill));
    this.readingSubject.next(countUp(this.readingSubject.value, TICK));
    this.minimumSubject.next(countUp(this.minimumSubject.value, TICK));
  }

  private stepAnimation(chapter: Chapter, isStill: boolean): PlaythroughTimer {
    // This timer is in seconds, so a looped chapter advances by 0.05 for each tick, starting from
    // the animation time at the chapter's start.
    const timer = this.animationSubject.value;
    if (isStill || !this.animation.isChapterAnimated(chapter)) return completeTimer;
    // A loop has no end: one round counts.
    if (this.animation.isChapterLooped(chapter)) return countUp(timer, TICK / 1000);
    // For an animation that isn't looped, the animation service supplies both the position and the
    // completion, so it is not counted here.
    return { ...timer, current: this.animation.getTime(), complete: this.animation.hasChapterFinished() };
  }
}
