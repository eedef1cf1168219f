/*
 * Subscribes the engine to the story for as long as the page lives. Each init method sets up one
 * concern: load failures, chapter changes, the root-node setting and the canvas size. The handlers
 * take the selected chapter from the store when they run and do nothing without one, while edits
 * to the engine go through EditService or dispatched actions.
 */
import { DestroyRef, Injectable, inject, signal } from "@angular/core";
import { SetEnginePosition, SetGraph, SetVisibilityOf3DScene } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ResetProgress } from "@app/engine/loading/engine-progress.actions";
import { SceneService } from "@app/engine/scene/scene.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LoadFail } from "@app/story/open/story.actions";
import { injectChapterAppearing } from "@app/stage/chapter-shown";
import { injectFollow } from "@app/core/events/follow";
import { TreeState } from "@app/viewer/panels/tree/tree.state";
import { Store } from "@ngxs/store";
import { Subject, combineLatest, filter, skip } from "rxjs";
import { computeEnginePosition } from "../state/canvas-size";
import { EditService } from "../state/edit.service";
import { EditState } from "../state/edit.state";

/** Keeps the engine's graph, chapter and canvas in step with the store. */
@Injectable()
export class StoryFollower {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly editService = inject(EditService);
  private readonly sceneService = inject(SceneService);
  private readonly chapterAppearing = injectChapterAppearing();
  private readonly follow = injectFollow();

  /** Why no model was opened. */
  readonly failure = signal("");

  initStoryListeners(): void {
    // A viewer page that was left while loading leaves the scene hidden and its progress in the store.
    this.store.dispatch([new SetVisibilityOf3DScene(true), new ResetProgress()]);
    // The message depends on whether the server was reached, since only an unreachable server
    // makes trying again worthwhile.
    this.follow(LoadFail, ({ unreachable }) =>
      this.failure.set(
        unreachable
          ? $localize`We couldn't reach the server. Please try again.`
          : $localize`This model could not be opened.`,
      ),
    );
  }

  initChapterChange(): void {
    // The engine's chapter is only the signal here, and empty values are filtered out; the data
    // applied comes from the story's selected chapter.
    this.follow(this.store.select(EngineSelectors.getChapter).pipe(filter(Boolean)), () => {
      const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
      if (!chapter) return;
      this.editService.applyChapterState(
        chapter,
        this.store.selectSnapshot(TreeState.getShowRootNodes),
        this.store.selectSnapshot(EngineSelectors.getViewGraphMetadata),
      );
    });
    // After the chapter's zoom limits.
    this.follow(this.chapterAppearing, () => {
      // A chapter without a camera leaves the current view as it is.
      const camera = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter)?.camera;
      if (camera) this.editService.applyChapterCamera(camera);
    });
  }

  initViewGraphListeners(): void {
    // A store selection emits its present value on subscribing. Skipping that one avoids building
    // a graph before the setting has changed, as initChapterChange already passes the setting
    // along.
    this.follow(this.store.select(TreeState.getShowRootNodes).pipe(skip(1)), (includeRoot) => {
      const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
      if (!chapter) return;
      const { availableObjects } = chapter;
      const viewGraphMetadata = this.store.selectSnapshot(EngineSelectors.getViewGraphMetadata);
      this.store.dispatch(
        new SetGraph(this.sceneService.createViewGraph({ includeRoot, availableObjects, viewGraphMetadata })),
      );
    });
  }

  initCanvasListeners(viewport: HTMLElement): void {
    const resized = new Subject<void>();
    const observer = new ResizeObserver(() => resized.next());
    observer.observe(viewport);
    this.destroyRef.onDestroy(() => observer.disconnect());
    // Waits for a first value from both sides. The observer reports once when it starts to
    // observe, so the position is set without a real resize, and later a change on either side
    // recomputes it from the viewport's current measurements.
    this.follow(combineLatest([resized, this.store.select(EditState.getCanvasSize)]), ([, size]) =>
      this.store.dispatch(new SetEnginePosition(computeEnginePosition(viewport.getBoundingClientRect(), size))),
    );
  }
}
