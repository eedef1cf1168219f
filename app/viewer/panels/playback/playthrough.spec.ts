/*
 * Checks the timers, the countdown and the audio loading of a playthrough on a fake clock, with
 * fake media and animation services. The store is real, so the minimum time and the countdown
 * lengths come from its settings, and the expected times depend on them. Tests set the shared
 * player and duration before they start a chapter, then advance the clock or fire player events
 * and read the service's subjects.
 */
import { TestBed } from "@angular/core/testing";
import { AnimationService } from "@app/story/chapters/animation.service";
import { engineStates } from "@app/engine/engine-states";
import type { Chapter } from "@app/story/chapters/chapter";
import { richTextBlocksFromMarkdown } from "@app/story/blocks/content-blocks";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { provideStore } from "@ngxs/store";
import { Subject } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { AudioEvent } from "@app/media/media.records";
import { MediaService } from "@app/media/media.service";
import { findLongestRemaining, getReadingTime } from "./playthrough-timer";
import { ViewPlaythroughService } from "./view-playthrough.service";

/**
 * Holds one handler for each event, so a later registration replaces the earlier one. Firing an
 * event without a handler does nothing, and the position stays 0 unless a test changes it.
 */
class FakePlayer {
  position = 0;
  private readonly handlers = new Map<string, () => void>();
  on = (event: string, handler: () => void) => this.handlers.set(event, handler);
  fire = (event: string) => this.handlers.get(event)?.();
  seek = () => this.position;
}

const chapterWith = (words: number) =>
  ({ id: "one", contentBlocks: richTextBlocksFromMarkdown(Array(words).fill("word").join(" ")) }) as unknown as Chapter;

describe("playthrough", () => {
  let player: FakePlayer | null;
  let getDuration: () => Promise<number>;
  let audioEvents: Subject<AudioEvent>;
  let playthrough: ViewPlaythroughService;

  beforeEach(() => {
    vi.useFakeTimers();
    player = null;
    getDuration = async () => 25;
    const animation = {
      getTime: () => 0,
      getChapterDuration: () => 0,
      isChapterAnimated: () => false,
      isChapterLooped: () => false,
      hasChapterFinished: () => false,
    };
    audioEvents = new Subject();
    // These functions read the outer variables when they are called, so a test can swap the player
    // or the duration after the service was created.
    const media = {
      getAudioEvents: () => audioEvents,
      chapterHasAudio: () => !!player,
      getChapterAudioPlayer: async () => player,
      getDuration: () => getDuration(),
    };
    TestBed.configureTestingModule({
      providers: [
        provideStore([...engineStates, ReducedMotionState], { developmentMode: false }),
        { provide: AnimationService, useValue: animation },
        { provide: MediaService, useValue: media },
      ],
    });
    // The constructor subscribes to the audio events, and a plain subject replays nothing, so the
    // service must exist before a test emits one.
    playthrough = TestBed.inject(ViewPlaythroughService);
  });

  // The intervals belong to the fake clock and must be cleared before the real one returns.
  afterEach(() => {
    playthrough.clearChapterTimers();
    playthrough.clearCountdown();
    vi.useRealTimers();
  });

  const areComplete = () =>
    [
      playthrough.audioSubject,
      playthrough.animationSubject,
      playthrough.readingSubject,
      playthrough.minimumSubject,
    ].map(({ value }) => value.complete);

  // At 200 words a minute, 7 words take 2.1 seconds, which are cut to 2000 ms.
  it("gives readers a minute for 200 words, in whole seconds", () => {
    expect([0, 7, 200].map((words) => getReadingTime(chapterWith(words)))).toEqual([0, 2000, 60000]);
  });

  it("shows a chapter without audio, animation or text for the minimum time", async () => {
    await playthrough.startChapterTimers(chapterWith(0));
    // After 200 ticks of 50 ms the minimum timer stands at 10,000, but a timer judges its value
    // from before the step, so it needs one more tick to complete.
    vi.advanceTimersByTime(10_000);
    expect(areComplete()).toEqual([true, true, true, false]);
    vi.advanceTimersByTime(50);
    expect(areComplete()).toEqual([true, true, true, true]);
  });

  it("waits for the end of the narration, even if all else is complete", async () => {
    player = new FakePlayer();
    await playthrough.startChapterTimers(chapterWith(0));
    // The fake position stays at 0, so all 25 seconds are still left after a minute. Ticks copy
    // the position; completion has to come from the event.
    vi.advanceTimersByTime(60_000);
    expect(areComplete()).toEqual([false, true, true, true]);
    expect(playthrough.calculateMaximumRemainingTime()).toMatchObject({ type: "audio", duration: 25_000 });
    player.fire("end");
    expect(areComplete()).toEqual([true, true, true, true]);
  });

  it("doesn't wait for a narration that the browser refuses", async () => {
    player = new FakePlayer();
    await playthrough.startChapterTimers(chapterWith(0));
    player.fire("playerror");
    expect(playthrough.audioSubject.value.complete).toBe(true);
  });

  it.each<[AudioEvent["event"][], boolean]>([
    [["play", "end"], true],
    [["playerror"], true],
    [["play", "end", "stop"], false],
  ])("counts events of the narration that came while its chapter loaded: %s", async (events, complete) => {
    player = new FakePlayer();
    // No handler is on the player yet, so the service must remember these events by chapter id
    // until the start asks for them. A stop after the end makes it forget.
    for (const event of events) audioEvents.next({ event, id: "one" });
    await playthrough.startChapterTimers(chapterWith(0));
    expect(playthrough.audioSubject.value.complete).toBe(complete);
  });

  it("moves on past a narration that can't be loaded", async () => {
    player = new FakePlayer();
    getDuration = () => Promise.reject(new Error("gone"));
    await playthrough.startChapterTimers(chapterWith(0));
    expect(playthrough.audioSubject.value.complete).toBe(true);
  });

  it("goes on loading ahead after a narration that can't be loaded", async () => {
    const load = vi.spyOn(TestBed.inject(MediaService), "getChapterAudioPlayer").mockRejectedValue(new Error("gone"));
    await playthrough.preloadAudio([chapterWith(0), chapterWith(1)]);
    expect(load).toHaveBeenCalledTimes(2);
  });

  it("ignores a start whose narration loads after the next start", async () => {
    player = new FakePlayer();
    let load = (_duration: number) => {};
    getDuration = () => new Promise((resolve) => (load = resolve));
    const late = playthrough.startChapterTimers(chapterWith(0));
    // Lets the promises settle up to the duration request, so that load holds its resolver before
    // it is called.
    await vi.advanceTimersByTimeAsync(0);
    // Stopping changes the same counter as a new start, so the pending start is outdated and must
    // not set the minimum duration or begin to tick.
    playthrough.clearChapterTimers();
    load(25);
    await late;
    vi.advanceTimersByTime(1000);
    expect(playthrough.minimumSubject.value).toEqual({ current: 0, duration: 0, complete: false });
  });

  it("counts down, and restarts after user activity", () => {
    const completions = vi.fn();
    playthrough.countdownComplete.subscribe(completions);
    playthrough.delayCountdown();
    expect(playthrough.countdownStatus.value).toBe("inactive");
    playthrough.startCountdown();
    vi.advanceTimersByTime(2950);
    playthrough.delayCountdown();
    expect(playthrough.countdownStatus.value).toBe("delay");
    // The pause takes 2000 ms, then the countdown begins again at its full 3000 ms, so 50 ms are
    // left here.
    vi.advanceTimersByTime(2000 + 2950);
    expect(completions).not.toHaveBeenCalled();
    vi.advanceTimersByTime(50);
    expect(completions).toHaveBeenCalledOnce();
    expect(playthrough.countdownStatus.value).toBe("inactive");
  });

  it("names the timer with the most time left", () => {
    const timer = (duration: number, complete = false) => ({ current: 0, duration, complete });
    // The timer of 9 is passed over because it is complete.
    expect(findLongestRemaining([timer(5), timer(9, true), timer(7), timer(7)])).toEqual(timer(7));
    expect(findLongestRemaining([timer(0)])).toEqual({ current: 0, duration: 0, complete: true });
  });
});
