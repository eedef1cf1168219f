/*
 * Hosts the engine in the page, from loading its library to taking it down. After the first render
 * `start` binds the listeners, waits for the library, creates the engine and places the canvas;
 * `end` runs on destruction, possibly while `start` is still waiting. Meanwhile selectors from the
 * store feed computed signals that style the container and inform the template. Engine ticks pass
 * through here to the camera, and input goes through helpers that live as long as the component.
 */
import { CdkDrag } from "@angular/cdk/drag-drop";
import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { Store } from "@ngxs/store";
import { filter, fromEvent, map, merge, take } from "rxjs";
import { getBackgroundCss, isBackgroundLight, isBackgroundTransparent } from "@app/core/color/background-gradient";
import { environment } from "@app/core/environment/environment";
import { ScrollCaptureMode } from "@app/core/view/view.records";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { EngineContextmenuComponent } from "@app/story/labels/view/engine-contextmenu.component";
import { InnerScrollDirective } from "@app/story/labels/view/inner-scroll.directive";
import { LabelsComponent } from "@app/story/labels/view/labels.component";
import { StoryState } from "@app/story/open/story.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { Application } from "@app/core/environment/application";
import { Tool } from "@app/core/records/tool";
import { Deploy } from "@app/core/environment/deploy";
import { AnimationService } from "@app/story/chapters/animation.service";
import { EngineEvent } from "@app/engine/engine-event";
import { engineLibrary } from "@app/engine/engine-library";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { type EnginePosition, EngineVisibility } from "@app/engine/engine.records";
import { CameraMotion } from "@app/engine/camera/camera.records";
import { ChapterViewFitter } from "@app/engine/camera/chapter-view-fitter";
import { MoveCamera } from "@app/engine/camera/engine-camera.actions";
import { HoverNode, SetAnimationPlaying, SetContextmenu, SetReady } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { FirstPictureService } from "@app/engine/loading/first-picture.service";
import { ParticleStateListener } from "./particle-state-listener";
import { ParticleSystemsService } from "@app/engine/particles/particle-systems.service";
import { XrService } from "@app/engine/xr/xr.service";
import { XrState } from "@app/engine/xr/xr.state";
import { CameraDrive } from "./camera-drive";
import { CameraMover } from "./camera-mover";
import { CanvasGestures } from "./canvas-gestures";
import { CanvasPicker } from "./canvas-picker";
import { ChapterFollower } from "./chapter-follower";
import { EngineCameraPositionComponent } from "./engine-camera-position.component";
import { EngineEventBindings } from "./engine-event-bindings";
import { EngineFadeComponent } from "./engine-fade.component";
import { EngineProgressComponent } from "./engine-progress.component";
import { EngineScrollComponent } from "./engine-scroll.component";
import { ChapterLoadTimes } from "../stats/chapter-load-times";
import { EngineStatsComponent } from "../stats/engine-stats.component";
import { KeyboardInput } from "./keyboard-input";
import { MouseInput } from "./mouse-input";
import { NodeStateApplier } from "./node-state-applier";
import { parseDisableTextureCompression } from "./texture-compression";
import { ProgramMemory } from "./program-memory";
import { WheelInput } from "./wheel-input";

/**
 * A tool without an entry gets "default" in `cursor`, so a new tool needs a line here just when
 * its cursor differs.
 */
const TOOL_CURSORS: Partial<Record<Tool, string>> = {
  [Tool.Fade]: "fade",
  [Tool.Hide]: "hide",
  [Tool.Label]: "label",
  [Tool.Paint]: "paint",
  [Tool.Eyedropper]: "eyedropper",
  [Tool.Quiz]: "crosshair",
};

/**
 * Turns the stored position into inline styles. The numeric value of `visibility` doubles as the
 * z-index, so changing the enum's values also changes the stacking.
 */
function getPlacement(position: EnginePosition): Record<string, string> {
  const { left, top, width, height, scale, visibility } = position;
  // Left out for "static", where the page's layout decides the size. A stored width or height has
  // no effect then.
  const edges = { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` };
  return {
    position: position.position,
    ...(position.position === "static" ? {} : edges),
    transform: `scale(${scale})`,
    "z-index": `${visibility}`,
    visibility: visibility === EngineVisibility.Shown ? "visible" : "hidden",
  };
}

/** The 3D view: lives as long as the engine, which it starts and ends. */
@Component({
  selector: "app-engine",
  imports: [
    CdkDrag,
    EngineCameraPositionComponent,
    EngineFadeComponent,
    EngineProgressComponent,
    EngineContextmenuComponent,
    EngineScrollComponent,
    EngineStatsComponent,
    InnerScrollDirective,
    LabelsComponent,
  ],
  providers: [
    CameraDrive,
    CameraMover,
    CanvasGestures,
    CanvasPicker,
    ChapterFollower,
    EngineEventBindings,
    KeyboardInput,
    MouseInput,
    NodeStateApplier,
    WheelInput,
  ],
  templateUrl: "./engine-host.component.html",
  styleUrl: "./engine-host.component.css",
})
export class EngineHostComponent {
  /** Whether input reaches the camera. */
  readonly inputEnabled = input(true);
  /**
   * When false, `onContextMenu` ignores the event, so nothing here keeps the browser from showing
   * its own menu.
   */
  readonly contextMenuEnable = input(true);
  /**
   * For readers, a narrow canvas shows views from farther away, and clicks pass faint parts. Authors store what they see,
   * and see on a checkerboard that a background is transparent.
   */
  readonly forReaders = input(false, { transform: booleanAttribute });
  /** Name of the view for assistive technology. */
  readonly label = input<string>();

  private readonly store = inject(Store);
  /**
   * Null where no route is provided; the query parameter then counts as absent in `start`.
   */
  private readonly route = inject(ActivatedRoute, { optional: true });
  private readonly destroyRef = inject(DestroyRef);
  private readonly animationService = inject(AnimationService);
  private readonly engineService = inject(EngineService);
  private readonly particleSystemsService = inject(ParticleSystemsService);
  private readonly rendererService = inject(EngineRendererService);
  private readonly storageService = inject(StorageService);
  private readonly xrService = inject(XrService);
  private readonly cameraDrive = inject(CameraDrive);
  private readonly cameraMover = inject(CameraMover);
  private readonly chapterFollower = inject(ChapterFollower);
  private readonly chapterViews = inject(ChapterViewFitter);
  private readonly picker = inject(CanvasPicker);
  private readonly nodeStates = inject(NodeStateApplier);
  private readonly programMemory = inject(ProgramMemory);
  protected readonly events = inject(EngineEventBindings);
  protected readonly firstPicture = inject(FirstPictureService);
  protected readonly gestures = inject(CanvasGestures);
  /**
   * Has to stay above `hasFocus`, whose initializer reads it: fields are initialized in the order
   * they are written.
   */
  protected readonly keyboard = inject(KeyboardInput);
  protected readonly mouse = inject(MouseInput);
  protected readonly wheel = inject(WheelInput);

  /** The last click landed in the 3D view, or the keyboard's focus is there. */
  readonly hasFocus = this.keyboard.hasFocus.asReadonly();

  /**
   * Reading it before the view exists throws, which is why `start` waits for the first render.
   */
  private readonly container = viewChild.required<ElementRef<HTMLElement>>("engine");
  /**
   * Stays undefined until `placeCanvas`, so `end` must cope with a host that never got that far.
   */
  private canvas?: HTMLCanvasElement;
  private particleStateListener?: ParticleStateListener;
  /**
   * Tells `start`, once its wait for the library is over, that `end` has already run.
   */
  private isDestroyed = false;

  protected readonly defaultLabel = $localize`3D scene`;
  /**
   * Null until the library has loaded. A value therefore also means that `engineLibrary()` can be
   * called, which the effect for `showBuild` relies on.
   */
  protected readonly version = signal<string | null>(null);
  /**
   * Evaluated once per component: a change of the stored flag takes effect when the view is next
   * created.
   */
  protected readonly showDebug =
    environment.application === Application.Vond ||
    this.storageService.getLocalItem(LocalStorageKey.CameraDebug) === "true";

  protected readonly storyId = this.store.selectSignal(StoryState.getStoryId);
  protected readonly xrActive = this.store.selectSignal(XrState.getXRActive);
  protected readonly contextMenu = this.store.selectSignal(EngineSelectors.getContextMenu);
  protected readonly overlayType = this.store.selectSignal(XrState.getXROverlayType);
  protected readonly watermarkEnabled = this.store.selectSignal(EngineSelectors.getWatermarkEnabled);
  protected readonly showProgressBar = this.store.selectSignal(EngineSelectors.getShowProgressBar);
  protected readonly statsEnabled = this.store.selectSignal(EngineSelectors.getStatsEnabled);
  protected readonly showAdvancedTools = this.store.selectSignal(EngineSelectors.getShowAdvancedStatsTools);
  private readonly position = this.store.selectSignal(EngineSelectors.getEnginePosition);
  private readonly background = this.store.selectSignal(StoryChaptersState.getSelectedChapterBackground);
  private readonly activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
  private readonly display = this.store.selectSignal(EngineSelectors.getDisplay);
  private readonly visible = this.store.selectSignal(EngineSelectors.getVisible);
  private readonly scrollMode = this.store.selectSignal(EngineSelectors.getScrollMode);

  protected readonly cursor = computed(() => TOOL_CURSORS[this.activeTool()] ?? "default");
  protected readonly isBackgroundLight = computed(() => isBackgroundLight(this.background()));
  /**
   * Authors alone get the checkerboard; for readers a transparent background goes through
   * `getBackgroundCss` like the others.
   */
  protected readonly isCheckered = computed(() => !this.forReaders() && isBackgroundTransparent(this.background()));
  /**
   * True just inside a frame whose scroll mode doesn't capture the wheel. In a top-level window
   * `window.parent` is the window itself, so the result is false in every mode.
   */
  protected readonly scrollsPage = computed(
    () => window.parent !== window && this.scrollMode() !== ScrollCaptureMode.Capture,
  );
  /**
   * Pinch zoom changes the visual viewport, not the window's layout size, hence the listener
   * there. Without that API the scale counts as 1.
   */
  protected readonly isPageZoomed = toSignal(
    fromEvent(window.visualViewport ?? window, "resize").pipe(map(() => (window.visualViewport?.scale ?? 1) > 1)),
  );
  /**
   * An 800 by 600 view in a viewport of the same size at scale 1 isn't scaled; a different width,
   * height or scale makes it so.
   */
  protected readonly isScaled = computed(() => {
    const { viewportWidth, viewportHeight, width, height, scale } = this.position();
    return viewportWidth !== width || viewportHeight !== height || scale !== 1;
  });
  /**
   * The border width makes up for the shrinking by `transform`: at scale 0.25 it is 4px, drawn as
   * one. At scale 2 the division rounds down to 0, so the minimum of 1 applies. For a checkered
   * view the inline image is left out, as it would override one from the stylesheet.
   */
  protected readonly containerStyle = computed(() => ({
    ...getPlacement(this.position()),
    "--engine-border-width": `${Math.max(1, Math.floor(1 / this.position().scale))}px`,
    ...(this.isCheckered() ? {} : { "background-image": getBackgroundCss(this.background()) }),
    ...(this.display() ? {} : { display: "none" }),
    opacity: this.visible() ? "1" : "0",
  }));

  constructor() {
    // Injected so that the service gets created; nothing here calls it.
    inject(ChapterLoadTimes);
    // Passes the input on to the keyboard helper, whose own effect then ends the motion of keys
    // still held.
    effect(() => this.keyboard.inputEnabled.set(this.inputEnabled()));
    effect(() => {
      // The bare read makes the effect run again for each new position; the value itself isn't
      // needed.
      this.position();
      this.engineService.fireEvent(EngineEvent.CanvasResized);
    });
    effect(() => {
      // Both conditions are signals, so the effect waits for whichever comes last: the library's
      // version or the first picture.
      if (!this.version() || !this.firstPicture.isPast()) return;
      this.showBuild();
      const { engine } = this.engineService;
      if (engine) this.programMemory.remember(engine.renderer);
    });
    // By now the container is in the page and can be measured. The promise can be dropped because
    // `start` handles a failed load itself.
    afterNextRender(() => void this.start());
    this.destroyRef.onDestroy(() => this.end());
  }

  protected onContextMenu(event: MouseEvent): void {
    if (this.contextMenuEnable()) this.mouse.onContextMenu(event);
  }

  /**
   * Can end early in three ways: the load fails, the component is gone after the wait, or no
   * engine could be created. The listeners from `bind` then stay until the component is destroyed.
   */
  private async start(): Promise<void> {
    this.bind();
    try {
      await this.engineService.loadLibrary();
    } catch (error) {
      // The user may have left the page meanwhile, and must not be redirected then.
      if (!this.isDestroyed) this.engineService.fireEvent(EngineEvent.XanduError, error);
      return;
    }
    // `end` has already run in this case, so an engine created now would never be destroyed.
    if (this.isDestroyed) return;
    this.version.set(engineLibrary().VERSION);
    const engine = this.engineService.initEngine({
      canvas: this.createCanvas(),
      // Its authors can add clips of animations that no chapter plays yet.
      loadAllMorphs: environment.application === Application.Vond,
      contextName: this.store.selectSnapshot(EngineSelectors.getWebGLContextName),
      disableTextureCompression: parseDisableTextureCompression(
        this.route?.snapshot.queryParamMap.get("disableTextureCompression"),
      ),
    });
    // Without an engine, `initEngine` has redirected to the error page.
    if (!engine) return;
    if (this.forReaders()) this.chapterViews.enable(engine);
    this.picker.forReaders = this.forReaders();
    // Gets the renderer before the canvas is in the page; `remember` gets it once the first
    // picture is past.
    this.programMemory.rehearse(engine.renderer);
    this.placeCanvas();
  }

  /** Starts in its final size: resizing a canvas that has a context waits for the GPU. */
  private createCanvas(): HTMLCanvasElement {
    const canvas = document.createElement("canvas");
    const { clientWidth, clientHeight } = this.container().nativeElement;
    // A container with `display: none` measures 0 by 0, and the canvas then starts with one pixel.
    // `clientWidth` ignores the scale of `transform`, so a view of 800px at scale 0.5 still gets
    // 800.
    canvas.width = Math.max(clientWidth, 1);
    canvas.height = Math.max(clientHeight, 1);
    return canvas;
  }

  /** Subscribes before the engine is created, so that no event of its start is missed. */
  private bind(): void {
    // The keyboard helper asks the service for this element to decide whether a click or key is
    // meant for the model. `end` sets it back to null.
    this.engineService.setElement(this.container().nativeElement);
    // Created by hand rather than injected, so Angular doesn't clean it up and `end` must call its
    // `destroy`.
    this.particleStateListener = new ParticleStateListener(this.store, this.particleSystemsService);
    this.events.bind();
    this.chapterFollower.bind();
    this.cameraMover.bind();
    this.keyboard.bind();
    this.nodeStates.bind();
    // `takeUntilDestroyed` gets the `DestroyRef` explicitly because this runs after construction,
    // outside an injection context.
    this.engineService
      .getEvent(EngineEvent.Tick)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((time) => this.tick(time));
    // Firefox prints a canvas that wasn't just drawn empty, and Safari shows it so after the way back from another site.
    merge(fromEvent(window, "beforeprint"), fromEvent(window, "pageshow"))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.engineService.engine?.renderer.render());
  }

  private tick(time: number): void {
    const isShown = this.position().visibility === EngineVisibility.Shown;
    // Ticks before a story is there, or while the view isn't shown, don't reach the camera.
    // Disabled input doesn't stop them; it is handed on as a flag.
    if (isShown && this.engineService.engine?.story) this.cameraDrive.tick(time, this.inputEnabled());
  }

  private placeCanvas(): void {
    // Takes the canvas that the renderer service holds instead of passing on the one from
    // `createCanvas`, and keeps it for removal in `end`.
    const canvas = this.rendererService.getCanvas();
    canvas.style.zIndex = "1";
    canvas.dataset["testid"] = "engineCanvas";
    // Put in front of the children that the template rendered, so that it comes first in document
    // order.
    this.container().nativeElement.prepend(canvas);
    this.canvas = canvas;
    // `select` emits the current value at once, so XR that is already enabled starts here. With
    // `take(1)`, switching it off and on later doesn't initialize it again.
    this.store
      .select(XrState.getXREnabled)
      .pipe(filter(Boolean), take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.engineService.engine && this.xrService.initXR(this.engineService.engine));
    this.gestures.bindXanduInteractions(canvas);
  }

  private showBuild(): void {
    const { COMMIT, TIMESTAMP, VERSION } = engineLibrary();
    const { application, deploy } = environment;
    // Studio and Viewer stay silent in production; other applications log their build there too.
    if (deploy === Deploy.Production && (application === Application.Studio || application === Application.Viewer))
      return;
    // eslint-disable-next-line no-console -- the one place where developers see which build they look at
    console.table({ Commit: COMMIT, Time: new Date(TIMESTAMP).toLocaleString(), Version: VERSION });
  }

  /**
   * Also runs when `start` failed or is still waiting, hence the optional calls for what may not
   * exist yet. The flag comes first so that a waiting `start` stops.
   */
  private end(): void {
    this.isDestroyed = true;
    this.gestures.destroy();
    this.particleStateListener?.destroy();
    // Follows the gestures and the particle listener, which are thus detached while the engine
    // still exists.
    this.engineService.destroyEngine();
    // The store outlives the engine: the next page must not inherit its readiness, motion, playback or picked nodes.
    this.store.dispatch([
      new SetReady(false),
      new MoveCamera(new CameraMotion()),
      new SetAnimationPlaying(false),
      new HoverNode(null),
      new SetContextmenu(null, null),
    ]);
    this.engineService.setElement(null);
    this.animationService.destroyPlayer();
    this.xrService.destroyXR();
    this.canvas?.remove();
  }
}
