import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable, inject, signal } from "@angular/core";
import { LockCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineEvent } from "@app/engine/engine-event";
import { ResetProgress } from "@app/engine/loading/engine-progress.actions";
import { SetActiveTool, SetDisplayOf3DScene, SetVisibilityOf3DScene } from "@app/engine/engine.actions";
import { EngineService } from "@app/engine/engine.service";
import { ErrorRedirectService, UNREACHABLE } from "@app/engine/error-redirect.service";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { ErrorType } from "@app/core/environment/shared-enums";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LoadFail } from "@app/story/open/story.actions";
import { LoadStoryChunkSuccess } from "@app/engine/loading/engine-progress.actions";
import { Tool } from "@app/core/records/tool";
import { Actions, Store, ofActionCompleted } from "@ngxs/store";
import { combineLatest, distinctUntilChanged, filter, map, scan, take } from "rxjs";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";
import { EngineSelectors } from "@app/engine/engine.selectors";

/** Shows how far the model has loaded, and ends every load: with the model or with a plain message. */
@Injectable()
export class LoadWatcher {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly engineService = inject(EngineService);
  private readonly errorRedirect = inject(ErrorRedirectService);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly follow = injectFollow();

  /** Of the selected chapter, 0 to 100. */
  readonly chapterLoadProgress = signal(0);

  /** The canvas is laid out at once but stays invisible until the new model's first asset is there. */
  resetScene(): void {
    this.chapterLoadProgress.set(0);
    this.store.dispatch(new SetDisplayOf3DScene(true));
    this.store.dispatch(new SetVisibilityOf3DScene(false));
    this.store.dispatch(new SetActiveTool(Tool.Select));
    this.store.dispatch(new ResetProgress());
    this.store.dispatch(new LockCamera(false));
    this.follow(this.engineService.getEvent(EngineEvent.AssetsLoadProgress).pipe(take(1)), () =>
      this.store.dispatch(new SetVisibilityOf3DScene(true)),
    );
  }

  /** Shows the error page when the engine's loaded event comes without an engine: the device has no WebGL. */
  watchEngine(): void {
    this.follow(this.engineService.getEvent(EngineEvent.Loaded), () => {
      if (this.engineService.engine) return;
      const message = $localize`This browser can't show 3D graphics. Please update it, switch on hardware acceleration, or use another device.`;
      this.errorRedirect.redirectToErrorPage(ErrorType.Engine, null, { message });
    });
  }

  initLoadProgressObserver(): void {
    // Nothing once the selected chapter has loaded. Until then the engine goes on showing the former one.
    const percent$ = combineLatest([
      this.store.select(LoadProgressState.getChaptersLoadProgress),
      this.store.select(StoryChaptersSelectors.getSelectedChapter).pipe(filter((chapter) => chapter !== null)),
    ]).pipe(
      map(([progress, { id, readyState }]) => (readyState.model ? null : 100 * (progress[id] ?? 0))),
      distinctUntilChanged(),
    );
    this.follow(percent$, (percent) => this.showProgress(percent));
    // Chapters that load side by side report in turn, each its own share. A new load begins with 0.
    const rising$ = this.store.select(LoadProgressState.getStoryLoadProgress).pipe(
      scan((highest, progress) => progress && Math.max(highest, progress), 0),
      distinctUntilChanged(),
    );
    this.follow(rising$, (progress) => this.engineService.fireEvent(EngineEvent.XanduProgress, { progress }));
    this.follow(this.actions.pipe(ofActionCompleted(LoadStoryChunkSuccess)), ({ action }) =>
      this.announceLoaded(action.chapter.chapterId),
    );
    this.follow(LoadFail, ({ unreachable }) => this.fail(unreachable));
  }

  private showProgress(percent: number | null): void {
    this.chapterLoadProgress.set(percent ?? 100);
    const isFree = this.store.selectSnapshot(ViewState.getOpenWindow) !== ViewWindow.XRLoader;
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Loader, percent !== null && isFree));
  }

  /** The chapters that load behind the open one would each interrupt its reader. */
  private announceLoaded(chapterId: string): void {
    if (chapterId !== this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId)) return;
    void this.announcer.announce($localize`Loading complete`, "polite");
  }

  private fail(unreachable = false): void {
    void this.announcer.announce($localize`The model could not be loaded`, "assertive");
    // An embedding page asked for another model: the open one stays.
    if (this.store.selectSnapshot(EngineSelectors.getChapter)) return;
    this.errorRedirect.redirectToErrorPage(ErrorType.Content, unreachable ? UNREACHABLE : undefined);
  }
}
