/*
 * Hosts the 3D view beside a column of controls and connects the two through the store. Most
 * handlers turn one user input into one action, and the results come back as signals selected from
 * the engine, node and story states. The constructor has to tell the engine where the view lies,
 * and does so again whenever the window changes size. When the engine reports a chapter, the
 * object tree and the camera are set from the selected chapter. Peeling layers and taking a
 * picture go through services instead of a single action.
 */
import { Component, computed, DestroyRef, inject, signal } from "@angular/core";
import { Store } from "@ngxs/store";
import { AnimationService } from "@app/story/chapters/animation.service";
import {
  ResetCamera,
  RotateCameraStatic,
  SetCamera,
  SetCameraMode,
  ZoomCameraStatic,
} from "@app/engine/camera/engine-camera.actions";
import { UpdateNodesPaint, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import {
  Fade,
  FlyToObject,
  PlayAnimation,
  SetActiveTool,
  SetEnginePosition,
  SetEngineStatsEnabled,
  SetGraph,
  SetXrayMode,
} from "@app/engine/engine.actions";
import { EngineVisibility } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineHostComponent } from "@app/stage/host/engine-host.component";
import { LegacyVisibilityLayersService } from "@app/stage/layers/legacy-visibility-layers.service";
import { NodeService } from "@app/engine/nodes/node.service";
import { ParticleSystemsService } from "@app/engine/particles/particle-systems.service";
import { SceneService } from "@app/engine/scene/scene.service";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";
import { XRActions } from "@app/engine/xr/xr.actions";
import type { XrSessionMode } from "@app/engine/xr/xr.records";
import { ExportType } from "@app/core/environment/environment.types";
import { SelectChapter } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { LoadCurrentStory } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { UndoService } from "@app/story/undo/undo.service";
import { BLUE_RECIPE, GREEN_RECIPE } from "@app/core/color/recipe-presets";
import { Tool } from "@app/core/records/tool";
import { StoryControlsComponent } from "./story-controls.component";

/** The 3D view with a plain control for everything that the store can ask of it. */
@Component({
  selector: "app-model-bench",
  imports: [EngineHostComponent, StoryControlsComponent],
  templateUrl: "./model-bench.component.html",
  host: { class: "grid h-screen grid-cols-[20rem_1fr]" },
})
export class ModelBenchComponent {
  /**
   * Angular templates can read protected members but not private ones, which is what divides these
   * injected services into two groups.
   */
  protected readonly store = inject(Store);
  protected readonly animation = inject(AnimationService);
  protected readonly nodes = inject(NodeService);
  protected readonly particles = inject(ParticleSystemsService);
  protected readonly undo = inject(UndoService);
  private readonly layers = inject(LegacyVisibilityLayersService);
  private readonly scene = inject(SceneService);
  private readonly snapshots = inject(SnapshotService);

  /**
   * Builds full story ids from short names, for instance "heart" becomes
   * "production/maleAdult/heart", the form that open() passes on.
   */
  protected readonly stories = ["human-body", "heart", "skeleton-tour"].map((name) => `production/maleAdult/${name}`);
  /**
   * Read from Tool at run time, so a tool added there appears here without a second list to
   * maintain.
   */
  protected readonly tools = Object.values(Tool);
  protected readonly ready = this.store.selectSignal(EngineSelectors.getReady);
  protected readonly chapters = this.store.selectSignal(StoryChaptersState.getStoryChapters);
  /**
   * The chapter selected in the story, as a whole record. It comes from a different state than
   * shownChapter, which is what the engine reports, so the two need not change at the same moment.
   */
  protected readonly selectedChapter = this.store.selectSignal(StoryChaptersState.getSelectedChapter);
  protected readonly shownChapter = this.store.selectSignal(EngineSelectors.getChapter);
  protected readonly graph = this.store.selectSignal(EngineSelectors.getViewGraph);
  protected readonly hovered = this.store.selectSignal(EngineSelectors.getHoveredNode);
  protected readonly isPlaying = this.store.selectSignal(EngineSelectors.getAnimationPlaying);
  protected readonly storyId = this.store.selectSignal(StoryState.getStoryId);
  protected readonly checkedCount = this.store.selectSignal(EngineNodesState.getCheckedNodesCount);
  /**
   * Turns the graph's node collection into an array. The result is cached and rebuilt when the
   * graph signal changes, so replacing the graph refreshes it, while altering the same collection
   * in place would not.
   */
  protected readonly objects = computed(() => [...this.graph().nodes.values()]);
  /**
   * The target shared by fly, show and paint, which pass it on as it stands. It must hold an
   * object's id before they are called.
   */
  protected readonly picked = signal("");
  /**
   * Object URL of the latest picture, filled by takePicture once the image has arrived.
   */
  protected readonly picture = signal("");

  /**
   * Starts the layer observables before anything else is dispatched, then reports XR support, the
   * position of the view and finally follows the engine's chapter. The test for "xr" shows that
   * the browser has the WebXR interface, not that a headset is connected.
   */
  constructor() {
    this.layers.initObservables();
    this.store.dispatch(new XRActions.SetEnabled("xr" in navigator));
    // The page that hosts the view says where it lies.
    const place = (): void => {
      // Must equal the first grid column of the host: 20rem is 320 pixels at a root font size of
      // 16. A window of 1280 by 800 therefore leaves a view of 960 by 800 that starts at x = 320.
      // Changing the column means changing this number too.
      const left = 320;
      const [width, height] = [window.innerWidth - left, window.innerHeight];
      const size = { width, height, viewportWidth: width, viewportHeight: height };
      const placement = { position: "fixed", left, top: 0, scale: 1, visibility: EngineVisibility.Shown };
      this.store.dispatch(new SetEnginePosition({ ...size, ...placement }));
    };
    // The resize event does not fire on load, so the first position has to be sent by hand.
    place();
    addEventListener("resize", place);
    // A selection emits its current value on subscribing and later ones as they change. The check
    // skips the time before the engine has a chapter id, when there is no tree to build.
    this.store.select(EngineSelectors.getChapter).subscribe((id) => id && this.showTree());
    // Removal works because it gets the same function object that was registered; a new arrow
    // function here would leave the old listener in place.
    inject(DestroyRef).onDestroy(() => removeEventListener("resize", place));
  }

  protected open(id: string): void {
    this.store.dispatch(new LoadCurrentStory(id, ExportType.Module));
  }

  /**
   * Takes a position in the chapters signal, not a chapter id, and looks the record up at the
   * moment of the call.
   */
  protected selectChapter(index: number): void {
    this.store.dispatch(new SelectChapter(this.chapters()[index]));
  }

  protected fly(): void {
    this.store.dispatch(new FlyToObject(this.picked()));
  }

  protected show(show: boolean): void {
    this.store.dispatch(new UpdateNodesShown(show, [this.picked()]));
  }

  protected paint(isBlue: boolean): void {
    this.store.dispatch(new UpdateNodesPaint(isBlue ? BLUE_RECIPE : GREEN_RECIPE, [this.picked()]));
  }

  /**
   * The cast checks nothing at run time, so callers have to pass one of the values in tools.
   */
  protected setTool(tool: string): void {
    this.store.dispatch(new SetActiveTool(tool as Tool));
  }

  protected setXray(enabled: boolean): void {
    this.store.dispatch(new SetXrayMode(enabled));
  }

  protected enterXr(mode: XrSessionMode): void {
    this.store.dispatch(new XRActions.EnterXR(mode));
  }

  protected exitXr(): void {
    this.store.dispatch(new XRActions.ExitXR());
  }

  protected setStats(enabled: boolean): void {
    this.store.dispatch(new SetEngineStatsEnabled(enabled, true));
  }

  protected setPanMode(pan: boolean): void {
    this.store.dispatch(new SetCameraMode(pan ? "pan" : "rotate"));
  }

  protected play(play: boolean): void {
    this.store.dispatch(new PlayAnimation(play));
  }

  protected rotate(): void {
    this.store.dispatch(new RotateCameraStatic(0, 30));
  }

  protected zoom(value: number): void {
    this.store.dispatch(new ZoomCameraStatic(value));
  }

  protected resetCamera(): void {
    this.store.dispatch(new ResetCamera());
  }

  protected fade(): void {
    this.store.dispatch(new Fade("#000000", 1));
  }

  /** Peels in the scene while the slider moves, and in the store when it rests. */
  protected peel(percent: number, rests: boolean): void {
    const chapter = this.selectedChapter();
    // Without a selected chapter the calculation below runs on an empty list instead of failing.
    const layers = chapter?.sliderLayers.currentLayers.layers ?? [];
    // The three conversions build on each other: the percentage becomes a fraction, the fraction
    // picks a layer index, and fraction and index together give the position.
    const fraction = this.layers.percentToFraction(percent);
    const index = this.layers.fractionToIndex(layers, fraction);
    const position = this.layers.fractionToPosition(layers, fraction, index);
    // Writing to the state needs a chapter id, so a missing chapter takes the scene branch even
    // when the slider rests. Keeping the moving slider out of the state avoids a store update per
    // step.
    if (chapter && rests) this.layers.syncLayersToState(chapter.id, index, position);
    else this.layers.syncLayersToScene(layers, index, position, false);
  }

  protected takePicture(): void {
    // Read once as a snapshot, because the logo and the picture itself must be based on the same
    // background.
    const background = this.store.selectSnapshot(StoryChaptersState.getSelectedChapterBackground);
    const copyrightImagePath = this.snapshots.getLogoFromBackground(background).logo_url;
    // The picture arrives later as a blob, and an object URL makes it usable as an image source
    // without encoding it into text.
    this.snapshots
      .takeSnapshot({
        width: 900,
        height: 600,
        forceResize: true,
        background,
        copyrightEnabled: true,
        copyrightImagePath,
      })
      .subscribe((blob) => this.picture.set(URL.createObjectURL(blob)));
  }

  /**
   * Runs from the constructor's subscription. The empty object lets the destructuring succeed when
   * no chapter is selected; the objects and the camera location are then undefined. The graph is
   * dispatched before the camera.
   */
  private showTree(): void {
    const { availableObjects, camera } = this.selectedChapter() ?? {};
    this.store.dispatch(new SetGraph(this.scene.createViewGraph({ availableObjects })));
    this.store.dispatch(new SetCamera(camera?.location, false));
  }
}
