/*
 * Listens to the engine, the media service and loading actions, and passes what happened to the
 * store and to three signals. `bind` sets up the subscriptions, through `on` where the source is
 * an engine event. Some events are thinned out first: play and pause are debounced, and small
 * steps of progress are dropped. Changes of visibility from tweens go two ways, to the store and
 * then to the node state applier.
 */
import { inject, Injectable, signal } from "@angular/core";
import { Store } from "@ngxs/store";
import { debounceTime, filter, merge } from "rxjs";
import { injectFollow } from "@app/core/events/follow";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { LoadStoryChunkSuccess } from "@app/engine/loading/engine-progress.actions";
import { StoryState } from "@app/story/open/story.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { StoryVideoState } from "@app/media/story-video.state";
import { SetCurrentVideo } from "@app/media/video.actions";
import type { VideoEvent } from "@app/media/media.records";
import { MediaService } from "@app/media/media.service";
import type { EngineEventPayloads } from "@app/engine/engine-event-payloads";
import { AnimationService } from "@app/story/chapters/animation.service";
import { type ChapterLoadProgress, EngineEvent } from "@app/engine/engine-event";
import { UpdateNodeVariants, UpdateTweenNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { SetProgress } from "@app/engine/loading/engine-progress.actions";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { SetAnimationPlaying, SetReady } from "@app/engine/engine.actions";
import { EngineService } from "@app/engine/engine.service";
import { NodeStateApplier } from "./node-state-applier";

/** Smaller steps of a chapter's progress stay out of the store, which a body with hundreds of objects would keep busy. */
const PROGRESS_STEP = 0.02;

/** How much of the story has loaded when one of its chapters has loaded so far; late reports count as the last's. */
export function getStoryProgress(chapterProgress: number, chapters: number, remaining: number): number {
  // `remaining` includes the chapter that is loading. With 4 chapters, 2 remaining and this one
  // half loaded, the result is (0.5 + 4 - 2) / 4 = 0.625. Once none remain, the minimum of 1 keeps
  // a late report of 1 at (1 + 4 - 1) / 4 = 1 instead of 1.25. Without any chapters the chapter's
  // own progress stands for the whole.
  return chapters > 0 ? (chapterProgress + chapters - Math.max(remaining, 1)) / chapters : chapterProgress;
}

/** Turns engine events into store actions. */
@Injectable()
export class EngineEventBindings {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly animationService = inject(AnimationService);
  private readonly mediaService = inject(MediaService);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly nodeStates = inject(NodeStateApplier);
  private readonly follow = injectFollow();

  readonly loadProgress = signal("0");
  readonly chapterReady = signal(false);
  readonly cameraAnimating = signal(false);

  bind(): void {
    this.on(EngineEvent.Loaded, () => {
      // The event also comes when the device can't show 3D.
      if (this.engineService.engine) this.store.dispatch(new SetReady(true));
    });
    this.on(EngineEvent.TimelineChapterTransition, () => {
      const labels = this.store.selectSnapshot(LabelsState.getChapterLabels);
      this.applicationEvents.fireEvent(ApplicationEvent.LabelsChapterInfo, labels);
    });
    this.on(EngineEvent.TweenVisibilityUpdate, (shown: Record<string, boolean>) => this.followTweens(shown));
    this.on(EngineEvent.VariantsUpdate, (variants: Record<string, number>) => {
      // An empty update would change nothing, so it stays out of the store.
      if (Object.keys(variants).length > 0) this.store.dispatch(new UpdateNodeVariants(variants, false));
    });
    this.on(EngineEvent.AssetsLoadProgress, (progress: ChapterLoadProgress) => this.reportProgress(progress));
    this.on(EngineEvent.CameraUpdated, () => this.cameraAnimating.set(true));
    this.on(EngineEvent.CameraRested, () => this.cameraAnimating.set(false));
    this.followPlaying();
    this.follow(this.mediaService.getVideoEvents(), (event) => this.noteVideo(event));
    // Turns true with the first chunk that loads; nothing in this class sets it back.
    this.follow(LoadStoryChunkSuccess, () => this.chapterReady.set(true));
  }

  /**
   * The type parameter ties the handler's argument to the event's name, so a handler for another
   * payload doesn't compile.
   */
  private on<Name extends EngineEvent>(event: Name, act: (data: EngineEventPayloads[Name]) => void): void {
    this.follow(this.engineService.getEvent(event), act);
  }

  /** Debounced, since a restart emits pause and play in quick succession. */
  private followPlaying(): void {
    const played = this.engineService.getEvent(EngineEvent.TimelinePlayed);
    const paused = this.engineService.getEvent(EngineEvent.TimelinePaused);
    const changes = merge(played, paused).pipe(
      filter(() => !!this.store.selectSnapshot(StoryChaptersState.getSelectedChapterId)),
      debounceTime(50),
    );
    // Asks the player for its state once events have been quiet for 50 ms. A pause followed by a
    // play 10 ms later thus gives one action, with true.
    this.follow(changes, () => this.store.dispatch(new SetAnimationPlaying(this.animationService.isPlaying())));
  }

  private noteVideo({ id, event }: VideoEvent): void {
    // A video that starts takes over at once. When the former one then reports its pause, it is no
    // longer current, and the new video's id stays.
    const isCurrent = id === this.store.selectSnapshot(StoryVideoState.getCurrentVideo);
    if (event === "play") this.store.dispatch(new SetCurrentVideo(id));
    else if (isCurrent && (event === "pause" || event === "ended")) this.store.dispatch(new SetCurrentVideo());
  }

  private followTweens(changes: Record<string, boolean>): void {
    const isAnimated = this.store.selectSnapshot(StoryChaptersState.getIsChapterAnimated);
    const isReady = this.store.selectSnapshot(StoryChaptersState.getSelectedChapterModelReady);
    // Tween changes count only for an animated chapter whose model is ready; others are dropped,
    // not kept for later.
    if (!isAnimated || !isReady) return;
    // The action takes one visibility for a list of ids, so the changes are split. From a: true,
    // b: false, c: true come one action showing a and c and another hiding b.
    for (const show of [true, false]) {
      const ids = Object.keys(changes).filter((id) => changes[id] === show);
      if (ids.length > 0) this.store.dispatch(new UpdateTweenNodesShown(show, ids));
    }
    this.nodeStates.applyShown(changes, false);
  }

  private reportProgress({ chapterId, chapterProgress }: ChapterLoadProgress): void {
    // Compares with the progress in the store, not with the last report, so small steps add up:
    // with 0.40 stored, 0.41 is skipped and 0.43 goes through. A finished chapter passes however
    // small its last step.
    const shown = this.store.selectSnapshot(LoadProgressState.getChaptersLoadProgress)[chapterId] ?? 0;
    if (chapterProgress < 1 && Math.abs(chapterProgress - shown) < PROGRESS_STEP) return;
    const { length } = this.store.selectSnapshot(StoryState.getLoadChapters);
    const { length: remaining } = this.store.selectSnapshot(StoryState.getLoadChaptersRemaining);
    const progress = getStoryProgress(chapterProgress, length, remaining);
    // The signal holds text with two decimals, while the store gets the unrounded number.
    this.loadProgress.set(progress.toFixed(2));
    this.store.dispatch(new SetProgress(progress, chapterId, chapterProgress));
  }
}
