/*
 * Brings the engine to the chapter selected in the store and decides whether its animation plays.
 * `bind` sets up separate subscriptions: a change of the selected chapter runs `activate`, while
 * others pass on clipping planes, playback and speed. `activate` waits for the animation service,
 * asks the store again whether the chapter is still selected, and only then makes it active,
 * leaves x-ray mode and moves the camera. If loading fails, `reportFailure` shows a message from
 * which `activate` can be run again.
 */
import { DestroyRef, inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { combineLatest, debounceTime, distinctUntilChanged, filter, pairwise } from "rxjs";
import { injectFollow } from "@app/core/events/follow";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { MessageService } from "@app/core/events/message.service";
import { StoryState } from "@app/story/open/story.state";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { AnimationService } from "@app/story/chapters/animation.service";
import { ClippingPlanesService } from "@app/engine/scene/clipping-planes.service";
import { SetCameraFlyTo } from "@app/engine/camera/engine-camera.actions";
import { SetActiveChapter } from "@app/engine/nodes/engine-nodes.actions";
import { PlayAnimation, PlayChapterAnimation, PlayChapterFromStart } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { exitXrayMode } from "@app/engine/nodes/xray-mode";

/** Keeps the engine's chapter, clipping planes and playback in step with the store's selected chapter. */
@Injectable()
export class ChapterFollower {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly animationService = inject(AnimationService);
  private readonly clippingPlanesService = inject(ClippingPlanesService);
  private readonly messages = inject(MessageService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly follow = injectFollow();

  /** The chapter that the engine is about to show. */
  private pendingChapter?: string;

  bind(): void {
    const { store } = this;
    const readyState = store.select(StoryChaptersState.getSelectedChapterReadyState);

    // The first chapter has no predecessor to pair with, so nothing is activated until the
    // selector emits again. That may be another chapter or the same one with a new ready state,
    // which is why `activate` compares the ids.
    this.follow(
      store.select(StoryChaptersState.getSelectedChapter).pipe(
        filter((chapter) => chapter !== null),
        pairwise(),
      ),
      ([previous, current]) => void this.activate(previous, current),
    );
    // `combineLatest` builds a new array each time, so only a deep comparison recognises equal
    // values. The zero debounce lets a burst of synchronous store changes settle, and just the
    // last planes are set.
    this.follow(
      combineLatest([store.select(StoryChaptersState.getSelectedChapterClippingPlanes), readyState]).pipe(
        filter(([planes, { model }]) => !!planes && model),
        distinctUntilChanged(deepEqual),
        debounceTime(0),
      ),
      ([planes]) => planes && this.clippingPlanesService.setClippingPlanes(planes),
    );
    this.follow(
      combineLatest([
        store.select(StoryChaptersState.getSelectedChapterId),
        readyState,
        store.select(EngineSelectors.getAutoplay),
        store.select(ReducedMotionState.getPrefersReducedMotion),
      ]).pipe(distinctUntilChanged(deepEqual)),
      ([id]) => {
        // The other values only trigger this; `startsByItself` reads them from the store. If one
        // turns against autoplay, such as reduced motion being switched on, PlayAnimation goes out
        // with false.
        if (id) this.playChapter(this.startsByItself());
      },
    );
    this.follow(store.select(EngineSelectors.getPlaybackSpeed), (speed) => {
      if (this.isAnimationReady()) this.animationService.setPlaybackRate(speed);
    });
    this.follow(PlayChapterFromStart, () => {
      // Asked for explicitly, so neither the autoplay setting nor reduced motion is consulted.
      if (this.isAnimationReady()) this.playChapter(true);
    });
  }

  private isAnimationReady(): boolean {
    return this.store.selectSnapshot(StoryChaptersState.getSelectedChapterAnimationReady);
  }

  private startsByItself(): boolean {
    const play = this.store.selectSnapshot(StoryChaptersState.getSelectedChapter)?.ui?.play as
      { autoplay?: boolean } | undefined;
    // Each condition can hold playback back. A chapter without an `autoplay` entry counts as true,
    // so only an explicit false in its `ui.play` opts out.
    return (
      this.isAnimationReady() &&
      this.store.selectSnapshot(EngineSelectors.getAutoplay) &&
      !this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion) &&
      (play?.autoplay ?? true)
    );
  }

  private playChapter(play: boolean): void {
    this.store.dispatch(new PlayChapterAnimation());
    this.store.dispatch(new PlayAnimation(play));
  }

  private async activate(previous: Chapter, current: Chapter): Promise<void> {
    const { id, readyState } = current;
    // A chapter without its model is left alone here; once its ready state changes, the selector's
    // next chapter brings it back. One that is already being loaded isn't started twice.
    if (!readyState?.model || this.pendingChapter === id) return;
    const shown = this.store.selectSnapshot(EngineSelectors.getChapter);
    // The same id again matters only while the engine shows something else, for instance when the
    // model has just become ready.
    if (previous.id === id && shown === id) return;
    this.pendingChapter = id;
    try {
      await this.animationService.setChapter(id);
    } catch (error) {
      console.warn(`Chapter "${id}" could not be shown`, error);
      this.reportFailure(id, () => void this.activate(previous, current));
      return;
    } finally {
      // Runs after a failure too, or a retry would be turned away as pending. If chapter B was
      // started while A loaded, the mark is B's by now and has to stay.
      if (this.pendingChapter === id) this.pendingChapter = undefined;
    }
    // The user may have selected another chapter while this one loaded.
    if (this.store.selectSnapshot(StoryChaptersState.getSelectedChapterId) !== id) return;
    this.store.dispatch(new SetActiveChapter(id));
    exitXrayMode(this.store, this.engineService);
    this.store.dispatch(new SetCameraFlyTo());
    // A chapter that was already loaded got its autoplay while the previous chapter's player was still in place.
    if (this.startsByItself()) this.store.dispatch(new PlayAnimation(true));
  }

  /** Without a message the former chapter's picture would pass for that of the selected one. */
  private reportFailure(id: string, retry: () => void): void {
    const { store } = this;
    // Checked now and again when the user retries, since by then another chapter may be selected
    // or this object destroyed.
    const isWanted = () =>
      !this.destroyRef.destroyed && store.selectSnapshot(StoryChaptersState.getSelectedChapterId) === id;
    // While chapters are loading, their queue retries and reports those that fail.
    if (!isWanted() || store.selectSnapshot(StoryState.getLoadChaptersRemaining).length > 0) return;
    // Counts from one: the third chapter has index 2 and is reported as 3.
    const position = store.selectSnapshot(StoryChaptersState.getStoryChapterIds).indexOf(id) + 1;
    this.messages.showIncompleteChapters([position], () => {
      if (isWanted()) retry();
    });
  }
}
