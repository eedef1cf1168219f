/*
 * Keeps one animation player for the chapter that the engine shows, and ties it to the engine's
 * frames, its events and the store. setChapter activates a chapter and hands it to initPlayer,
 * which replaces the old player; from then on the renderer's animate event moves the player, and
 * the player's own events go out as engine events. The playback controls act on whichever player
 * is current. Times are local to a chapter, except in the methods that convert to or from a time
 * through the whole story.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import type { KestrovaneAnimationPlayer, KestrovaneChapter, KestrovaneStory, TimelineMap } from "@engine";
import type { Chapter } from "./chapter";
import { getAnimationName, isChapterAnimated } from "./chapter-animation";
import { SetChapterTimelineWithDataFromTheEngine, SetReadystate } from "./story-chapters.actions";
import { StoryChaptersState } from "./story-chapters.state";
import type { TimelineEntry } from "../open/story.records";
import { EngineEvent } from "@app/engine/engine-event";
import { engineLibrary } from "@app/engine/engine-library";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import * as time from "@app/engine/animation/timeline-time";

/** How long a chapter's clips run on a time axis through the whole story, in seconds. */
function getClipLength({ timelineMap }: Pick<Chapter, "timelineMap">): number {
  // The latest end counts, not the sum: ends of 2, 7 and 5 give 7. The leading 0 covers a chapter
  // without clips, for which Math.max would otherwise return -Infinity.
  return Math.max(0, ...(timelineMap ?? []).map(({ end = 0 }) => end));
}

/** Plays the active chapter's timeline. Times are seconds. */
@Injectable({ providedIn: "root" })
export class AnimationService {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);

  readonly fps = time.FPS;
  readonly secondsToFrames = time.secondsToFrames;
  readonly framesToSeconds = time.framesToSeconds;
  readonly getNearestFrameTime = time.getNearestFrameTime;
  readonly formatTime = time.formatTime;
  readonly formatFrames = time.formatFrames;
  readonly parseFormattedTime = time.parseFormattedTime;
  readonly isChapterAnimated = isChapterAnimated;

  /**
   * Set by initPlayer and cleared by destroyPlayer. Code that runs after a wait has to read this
   * field again, as the delayed unpause in scrubRelative does, because the player may have been
   * replaced.
   */
  private _animationPlayer?: KestrovaneAnimationPlayer;
  /** Ends what drives the player. */
  private stopFollowing?: () => void;

  /**
   * Loads the chapter and shows it in the engine if it is still the selected one by then. A later call wins, whichever
   * chapter has loaded first.
   */
  async setChapter(chapterId: string, force = false): Promise<string> {
    const { story } = this;
    if (!story || !chapterId) return chapterId;
    const index = story.chapters.findIndex(({ id }) => id === chapterId);
    const isSelected = () => this.store.selectSnapshot(StoryChaptersState.getSelectedChapterId) === chapterId;
    // The check is handed over as a function, not as a result, because the selection can change
    // while the chapter loads.
    const chapter = await story.activateChapter(index, isSelected);
    const isPlayed = this._animationPlayer?.animationSystem === chapter.animationSystem;
    // A player that already runs this animation system is kept along with its current time, unless
    // force is set. A chapter that isn't active after the wait leaves the player as it is.
    if (chapter.active && (force || !isPlayed)) this.initPlayer(chapter);
    return chapter.id;
  }

  initPlayer(chapter: KestrovaneChapter): void {
    // Has to come first: drive overwrites stopFollowing, so the old player's listeners could no
    // longer be taken off, and a later call would destroy the new player.
    this.destroyPlayer();
    const player = new (engineLibrary().KestrovaneAnimationPlayer)(chapter.animationSystem);
    this._animationPlayer = player;
    this.drive(player, chapter);
    this.forwardEvents(player);
    // An embedding page can store a speed that players refuse; the rate then stays as it was.
    const speed = this.store.selectSnapshot(EngineSelectors.getPlaybackSpeed);
    // A stored speed of 1.5 is used as it is; with 0, a negative or a missing one, the story's
    // rate applies, or 1 if it has none. The listeners are attached by now, so a ratechange event
    // from this assignment also reaches the story.
    player.playBackRate = speed > 0 ? speed : (this.story?.playBackRate ?? 1);
    this.announce(chapter, player);
  }

  /**
   * Can be called without a player or twice in a row: each step is skipped if there is nothing to
   * end.
   */
  destroyPlayer(): void {
    this._animationPlayer?.pause();
    this._animationPlayer?.destroy();
    this._animationPlayer = undefined;
    this.stopFollowing?.();
    this.stopFollowing = undefined;
  }

  /**
   * Either mark is enough: the loop flag, or a play count of -1. A count of 3 is not a loop.
   */
  isChapterLooped({ loop, ui }: Pick<Chapter, "loop" | "ui">): boolean {
    return loop === true || ui?.play?.count === -1;
  }

  /**
   * The player and the engine's active chapter are started together; pause stops the same two, so
   * neither should be switched alone.
   */
  play(): void {
    this._animationPlayer?.play();
    this.story?.activeChapter?.start();
  }

  pause(): void {
    this._animationPlayer?.pause();
    this.story?.activeChapter?.stop();
  }

  /** Resumes playback, from 0 if the chapter has finished. */
  unpause(): void {
    if (this.hasChapterFinished()) this.scrub(0);
    this.play();
  }

  restart(): void {
    const player = this._animationPlayer;
    if (!player) return;
    // Read before the pause, which changes it. A player that was paused is only moved to 0 and
    // stays paused.
    const wasPlaying = !player.paused;
    if (wasPlaying) this.pause();
    player.currentTime = 0;
    if (wasPlaying) this.play();
  }

  /** Starts over, and stops there unless the store says that the animation plays. */
  replay(): void {
    this.restart();
    // restart resumes a player that was running, so it is stopped again here if the store says
    // otherwise.
    if (!this.store.selectSnapshot(EngineSelectors.getAnimationPlaying)) this.pause();
  }

  scrub(seconds: number): void {
    const player = this._animationPlayer;
    // NaN is turned away here because Math.min and Math.max would pass it on to the player.
    if (!player || Number.isNaN(seconds)) return;
    // Keeps the time within the chapter: with a duration of 10, -2 becomes 0 and 12 becomes 10.
    player.currentTime = Math.min(Math.max(seconds, 0), player.duration);
    // The time is read back from the player, so listeners don't get the requested value from
    // before the clamping.
    this.engineService.fireEvent(EngineEvent.TimelineScrubbed, { time: player.currentTime });
  }

  scrubRelative(delta: number, resume = false): void {
    // Noted before the pause, which changes the answer. Playback goes on through unpause rather
    // than play, so a jump that lands on the chapter's end continues from 0.
    const goesOn = resume && this.isPlaying();
    if (goesOn) this.pause();
    this.scrub(this.getTime() + delta);
    // The jump has to show before the clock moves on.
    if (goesOn) setTimeout(() => this.unpause());
  }

  scrubFrame(direction: "next" | "previous" | (string & {})): void {
    // Any direction other than "next" steps back. The step is taken in whole frames and turned
    // back into seconds; scrub then stops it at either end of the chapter.
    const step = direction === "next" ? 1 : -1;
    this.scrub(time.framesToSeconds(time.secondsToFrames(this.getTime()) + step));
  }

  setPlaybackRate(rate: number): void {
    if (this._animationPlayer) this._animationPlayer.playBackRate = rate;
  }

  setAnimationLoop(loop: boolean): void {
    if (!this._animationPlayer) throw new Error("Animation player is not initialized");
    this._animationPlayer.loop = loop;
  }

  getTime(): number {
    return this._animationPlayer?.currentTime ?? 0;
  }

  isPlaying(): boolean {
    // The comparison with false makes a missing player count as not playing; negating paused would
    // turn undefined into true.
    return this._animationPlayer?.paused === false;
  }

  hasChapterFinished(): boolean {
    const player = this._animationPlayer;
    return !!player && player.currentTime === player.duration;
  }

  getChapterDuration(chapterId?: string): number {
    // Without an id the current player answers, with one the engine's story. Without a player, or
    // for an id that the story lacks, the result is 0.
    if (chapterId === undefined) return this._animationPlayer?.duration ?? 0;
    return this.story?.chapters.find(({ id }) => id === chapterId)?.animationSystem?.duration ?? 0;
  }

  getChapterTimeFrame(chapterId?: string): { firstTime: number; lastTime: number } {
    return { firstTime: 0, lastTime: this.getChapterDuration(chapterId) };
  }

  updateTimelineClips(clips: readonly TimelineEntry[]): void {
    // Works on the engine's own timeline map, not on the store's clips. Without an active chapter
    // the clips are passed over.
    const timelineMap = this.story?.activeChapter?.timelineMap;
    for (const clip of clips) timelineMap?.set(clip.id, clip as TimelineMap);
  }

  deleteTimelineClips(clipIds: readonly string[]): void {
    const timelineMap = this.story?.activeChapter?.timelineMap;
    for (const id of clipIds) timelineMap?.delete(id);
  }

  /** Those that clips play come first; the others had none, or have lost their last one. */
  getStoryAnimationNames(): string[] {
    const clips = this.chapters.flatMap(({ timelineMap }) => timelineMap ?? []);
    const tweens = this.story?.module.assetLibraries?.tweens ?? [];
    const objects = [...(this.story?.anatomySceneGraph.anatomyObjects.values() ?? [])];
    // flatMap flattens the empty array away, so renderables without a morph leave no gap in the
    // list.
    const morphs = objects.flatMap(({ renderables }) => renderables.flatMap(({ morphId }) => morphId || []));
    // A Set keeps the first occurrence, which puts the clips' names in front: clips "b" and "a"
    // with the assets "a/1" and "c/1" give b, a, c.
    return [...new Set([...clips.map(({ data }) => data.timeline), ...[...tweens, ...morphs].map(getAnimationName)])];
  }

  // A global time runs through all chapters, one after the other.

  mapChapterGlobalTime(chapterId: string, globalTime?: number): number {
    if (globalTime === undefined) return 0;
    const index = this.chapters.findIndex(({ id }) => id === chapterId);
    // With clip lengths of 5 and 8, a global time of 9 is 4 in the second chapter. The result
    // isn't clamped, so a time before the chapter comes out negative.
    return globalTime - this.sumClipLengths(index);
  }

  mapGlobalTimeToChapterId(globalTime: number): string | undefined {
    let start = 0;
    for (const { id } of this.chapters) {
      const end = start + this.getChapterDuration(id);
      // A chapter includes its start but not its end: with durations of 5 and 8, the time 5
      // belongs to the second chapter.
      if (start <= globalTime && globalTime < end) return id;
      start = end;
    }
    // After the loop, start is the total duration. Only a time exactly there, 13 in the same
    // example, still goes to the last chapter; later or negative times have none.
    return globalTime === start ? this.chapters.at(-1)?.id : undefined;
  }

  getGlobalTime(): number {
    return this.getTime() + this.sumClipLengths(this.store.selectSnapshot(StoryChaptersState.getSelectedChapterIndex));
  }

  private get story(): KestrovaneStory | undefined {
    return this.engineService.engine?.story;
  }

  private get chapters(): Chapter[] {
    return this.store.selectSnapshot(StoryChaptersState.getStoryChapters);
  }

  private sumClipLengths(before: number): number {
    // An index of -1 stands for a chapter that wasn't found. Passed to slice, it would take all
    // chapters but the last, so it is raised to 0 and the sum is 0.
    return this.chapters.slice(0, Math.max(before, 0)).reduce((sum, chapter) => sum + getClipLength(chapter), 0);
  }

  /** The player has no clock of its own: it moves with the engine's frames. */
  private drive(player: KestrovaneAnimationPlayer, { timelineMap }: KestrovaneChapter): void {
    const { engineService } = this;
    const renderer = engineService.engine?.renderer;
    const update = (): void => {
      // The two events enclose the player's update, so listeners can act right before and right
      // after the timeline has moved within a frame.
      engineService.fireEvent(EngineEvent.TimelineAnimatingStart);
      player.update();
      engineService.fireEvent(EngineEvent.TimelineAnimatingEnd);
    };
    const announceClips = (): void => engineService.fireEvent(EngineEvent.TimelineTimeFrameUpdated);
    renderer?.on("animate", update);
    timelineMap.on("change", announceClips);
    // Holds the very functions, renderer and timeline map used above, so the right listeners come
    // off even if the engine has another story by then.
    this.stopFollowing = () => {
      renderer?.off("animate", update);
      timelineMap.off("change", announceClips);
    };
  }

  private forwardEvents(player: KestrovaneAnimationPlayer): void {
    const forward = (
      name: string,
      event: EngineEvent.TimelinePlaying | EngineEvent.TimelinePlayed | EngineEvent.TimelinePaused,
    ): void => player.on(name, () => this.engineService.fireEvent(event, { time: player.currentTime }));
    forward("timeupdate", EngineEvent.TimelinePlaying);
    forward("play", EngineEvent.TimelinePlayed);
    forward("pause", EngineEvent.TimelinePaused);
    player.on("ended", () => this.engineService.fireEvent(EngineEvent.TimelineCompleted));
    player.on("ratechange", () => {
      // initPlayer falls back to this rate when the store has no usable speed, which carries it
      // over to the next chapter's player.
      if (this.story) this.story.playBackRate = player.playBackRate;
    });
  }

  /** Reports the activated chapter to the store and fires the transition event. */
  private announce({ id, timelineMap }: KestrovaneChapter, player: KestrovaneAnimationPlayer): void {
    // The id comes after the spread, so the map's key wins over an id that the clip itself
    // carries.
    const clips = Array.from(timelineMap.entries(), ([key, clip]) => ({ ...clip, id: key }) as TimelineEntry);
    this.store.dispatch(new SetChapterTimelineWithDataFromTheEngine(clips, id));
    this.store.dispatch(new SetReadystate(id, { model: true, animation: true }));
    const { chapters } = this;
    // Has to be read before SetEngineChapter goes out at the end, while the store still names the
    // chapter shown before.
    const previousId = this.store.selectSnapshot(EngineSelectors.getChapter);
    const oldChapterIndex = chapters.findIndex((chapter) => chapter.id === previousId);
    const newChapterIndex = chapters.findIndex((chapter) => chapter.id === id);
    player.loop = chapters[newChapterIndex]?.ui?.play?.count === -1;
    // Building the player again for the same chapter, as setChapter does with force, fires no
    // transition.
    if (oldChapterIndex !== newChapterIndex) {
      const transition = { oldChapterIndex, newChapterIndex, time: 0 };
      this.engineService.fireEvent(EngineEvent.TimelineChapterTransition, transition);
    }
    this.store.dispatch(new SetEngineChapter(id));
  }
}
