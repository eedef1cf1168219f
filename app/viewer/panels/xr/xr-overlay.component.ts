/*
 * Turns touches during an AR session into placements, model changes and clicks on objects. While a
 * location is being selected, a click on the host asks for a placement, and pans and pinches are
 * ignored. Afterwards a pan turns the model, a pinch scales or moves it, and a tap outside the
 * overlay's own elements becomes a ClickNode for the last reported hit. The model helper limits
 * the scale and hands back what it applied, which the scale signal then shows. A change of chapter
 * and the end of the component both put the model back where it stood.
 */
import { NgTemplateOutlet, PercentPipe } from "@angular/common";
import {
  Component,
  DestroyRef,
  ElementRef,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  signal,
} from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { MatSnackBar } from "@angular/material/snack-bar";
import { ClickNode } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { PickHit } from "@app/engine/pick-hit";
import { SceneService } from "@app/engine/scene/scene.service";
import { injectRequest } from "@app/core/events/inject-request";
import { XRActions } from "@app/engine/xr/xr.actions";
import { XrPlacementState } from "@app/engine/xr/xr.records";
import { XrService } from "@app/engine/xr/xr.service";
import { XrState } from "@app/engine/xr/xr.state";
import { getArLinks } from "@app/core/util/links";
import { LabelsComponent } from "@app/story/labels/view/labels.component";
import { ViewContextLabelComponent } from "@app/story/labels/view/view-context-label.component";
import { LabelsState } from "@app/story/labels/labels.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { AnimationPresets } from "@app/ui/animation-presets";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { type Gesture, GestureRecognizer } from "@app/ui/gesture-recognizer";
import { IconComponent } from "@app/ui/icon.component";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { ViewTitleOnlyComponent } from "@app/viewer/page/controls/view-title-only.component";
import { ViewToolbarComponent } from "@app/viewer/page/controls/view-toolbar.component";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewUndoComponent } from "@app/viewer/page/controls/view-undo.component";
import { XRMode } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { Subject, debounceTime, distinctUntilChanged, filter, switchMap, tap, timer } from "rxjs";
import { EnginePlayComponent } from "../playback/engine-play.component";
import { hideSiteHeader } from "../info/hidden-header";
import { ViewXrButtonComponent } from "@app/engine/xr/view-xr-button.component";
import { ViewZonesComponent } from "@app/viewer/page/view-zones.component";
import { XrControlsBarComponent } from "./xr-controls-bar.component";
import { XrModelTransform } from "./xr-model-transform";

/**
 * Milliseconds for which a new selection counts as pending.
 */
const PENDING_TIME = 5000;
/**
 * Milliseconds without a further tap or gesture after which the interaction counts as over.
 */
const INTERACTION_TIME = 2000;
/**
 * Milliseconds between a tap and the reading of its hit.
 */
const TAP_PAUSE = 50;
/**
 * The literal types matter: without "as const" the positions would widen to string, which the
 * snack bar's options reject.
 */
const MESSAGE = { duration: 2000, horizontalPosition: "left", verticalPosition: "top" } as const;

/** Controls and gestures over the camera image during an AR session. */
@Component({
  selector: "app-xr-overlay",
  imports: [
    ButtonComponent,
    EnginePlayComponent,
    EventFenceDirective,
    IconComponent,
    LabelsComponent,
    NgTemplateOutlet,
    PercentPipe,
    PillboxComponent,
    ViewContextLabelComponent,
    ViewTitleOnlyComponent,
    ViewToolbarComponent,
    ViewUndoComponent,
    ViewXrButtonComponent,
    ViewZonesComponent,
    XrControlsBarComponent,
  ],
  providers: [XrModelTransform],
  templateUrl: "./xr-overlay.component.html",
  host: {
    class: "theme-light fixed inset-0 z-50 flex items-end justify-center",
    "[class.pointer-events-none]": "!isSelecting()",
    "(click)": "handleOverlayClick()",
  },
})
export class XrOverlayComponent {
  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly destroyRef = inject(DestroyRef);
  private readonly sceneService = inject(SceneService);
  private readonly snackBar = inject(MatSnackBar);
  /**
   * Provided by this component, so it lives as long as the overlay. It records the placement of
   * the scene's root objects while it is being created, and reset() returns to that record.
   */
  private readonly model = inject(XrModelTransform);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Keeps the latest hit, so that the tap handler can read it after its pause. It is undefined
   * until a first hit arrives.
   */
  private readonly hit = toSignal(inject(XrService).getObjectSelecting());

  readonly labelsEnabled = input(false, { transform: booleanAttribute });

  protected readonly XRMode = XRMode;
  protected readonly presets = AnimationPresets;
  protected readonly chapter = this.store.selectSignal(StoryChaptersState.getSelectedChapter);
  /**
   * The chapter's first AR link, or undefined if there is none. The empty list stands in while no
   * chapter is selected.
   */
  protected readonly modelUrl = computed(() => getArLinks(this.chapter()?.contentBlocks ?? [])[0]);
  protected readonly hasToolbar = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Toolbar));
  protected readonly hasUndo = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Undo));
  protected readonly hasMedia = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Media));
  protected readonly contextLabel = this.store.selectSignal(LabelsState.getContextLabel);
  /**
   * Also drives the host's class: outside a selection the host takes no pointer events, so touches
   * reach what lies beneath it.
   */
  protected readonly isSelecting = this.store.selectSignal(XrState.getSelectingLocation);
  private readonly placementState = this.store.selectSignal(XrState.getPlacementState);

  private readonly isPending = signal(false);
  /**
   * "Pending" masks the real state for display. Code that decides on a placement must read
   * placementState instead.
   */
  protected readonly placement = computed(() => (this.isPending() ? "Pending" : this.placementState()));
  /** Number of placements since the session began. */
  protected readonly placementCount = signal(0);
  /**
   * The scale after limiting, not the raw factor of the gesture.
   */
  protected readonly sceneScale = signal(1);
  protected readonly isInteracting = signal(false);

  private readonly interactions = new Subject<void>();
  /**
   * Carries the tapped element, which tells a tap on the overlay's controls from one on the scene.
   */
  private readonly taps = new Subject<EventTarget | null>();

  constructor() {
    // It would cover the button that ends the session.
    hideSiteHeader();
    this.followPlacement();
    this.followTaps();
    // Each interaction restarts the wait: with gestures at 0 and 1500 ms, the flag stays true
    // until 3500 ms.
    this.interactions
      .pipe(
        tap(() => this.isInteracting.set(true)),
        debounceTime(INTERACTION_TIME),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.isInteracting.set(false));
    // The subscription also delivers the current chapter, so a first reset may run at once. It
    // changes little, as the model still has its recorded placement.
    this.store
      .select(StoryChaptersState.getSelectedChapterId)
      .pipe(distinctUntilChanged(), takeUntilDestroyed())
      .subscribe(() => this.resetSceneTransform());

    const gestures = this.listenForGestures();
    // The recognizer goes first, so that no late gesture moves the model after it has been
    // restored.
    this.destroyRef.onDestroy(() => {
      gestures.destroy();
      this.resetSceneTransform();
    });
  }

  /** Places the model on a valid surface, even while the hint to move the phone still shows. */
  protected handleOverlayClick(): void {
    // Clicks on child elements bubble up to the host too, and must not place the model outside a
    // selection.
    if (!this.isSelecting()) return;
    if (this.placementState() === XrPlacementState.Valid) void this.place();
    else this.showRefusal();
  }

  protected async place(): Promise<void> {
    const { SetARLocation, SetARLocationSuccess, SetARLocationFail } = XRActions;
    const { success, failure } = await this.request(new SetARLocation(), SetARLocationSuccess, SetARLocationFail);
    // The session may have ended meanwhile.
    if (this.destroyRef.destroyed) return;
    // Removes a refusal that an earlier attempt left on screen.
    if (success) this.snackBar.dismiss();
    if (failure) this.showRefusal();
  }

  protected cancel(event: Event): void {
    // Otherwise the same click would bubble to the host, whose handler could place the model that
    // the user wanted to leave.
    event.stopPropagation();
    this.store.dispatch(new XRActions.SetARSelectingLocation(false));
  }

  protected resetScale(): void {
    this.sceneScale.set(this.model.resetScale());
  }

  private resetSceneTransform(): void {
    this.model.reset();
    // reset() returns no scale, so the displayed one is set here.
    this.sceneScale.set(1);
  }

  private showRefusal(): void {
    // A new message replaces the one on screen, so repeated refusals don't pile up. The undefined
    // argument means no action button.
    this.snackBar.open($localize`You cannot place the object here.`, undefined, MESSAGE);
  }

  private followPlacement(): void {
    // Depends on isSelecting alone, since update() and set() do not track what they change. It
    // runs again when a selection starts or ends.
    effect((onCleanup) => {
      if (!this.isSelecting()) return;
      this.placementCount.update((count) => count + 1);
      this.isPending.set(true);
      const end = setTimeout(() => this.isPending.set(false), PENDING_TIME);
      // Stops the timer of a selection that ended early. If one ended after 2 s and another began
      // at once, the old timer would cut the new pending time to 3 s.
      onCleanup(() => {
        clearTimeout(end);
        this.isPending.set(false);
      });
    });
    // Also reports true while no selection runs, because isPending is false then.
    effect(() => void this.store.dispatch(new XRActions.SetARSelectingLocationVisible(!this.isPending())));
  }

  /** The session reports the object that a tap hit a moment after the tap. */
  private followTaps(): void {
    // A second tap within the pause replaces the first, so two quick taps give one click. A null
    // target counts as outside the overlay, as contains(null) is false.
    this.taps
      .pipe(
        switchMap((target) => timer(TAP_PAUSE).pipe(filter(() => !this.element.contains(target as Node | null)))),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        const hit = this.hit();
        if (hit) this.clickObject(hit);
      });
  }

  private clickObject(hit: PickHit): void {
    const graph = this.store.selectSnapshot(EngineSelectors.getViewGraph);
    // A hit without an object id still leads to a ClickNode, with null as its node.
    const node = hit.objectId ? this.sceneService.getViewNode(graph, hit.objectId) : null;
    this.store.dispatch(new ClickNode(node, null, hit));
  }

  private listenForGestures(): GestureRecognizer {
    // Wraps the handlers that change the model: during a selection they do nothing and don't count
    // as an interaction. A single tap is not wrapped and counts in both cases.
    const whilePlaced = (act: (gesture: Gesture) => void) => (gesture: Gesture) => {
      if (this.isSelecting()) return;
      act(gesture);
      this.interactions.next();
    };
    // Listens on the body because the host lets touches through once the model is placed. The end
    // of a pinch is handled even during a selection, so that no mode is left over. If the pinch
    // never got a mode, the stored factor stays as it was.
    return new GestureRecognizer(document.body, { pinch: true, capture: false })
      .on("singletap", ({ target }) => {
        this.interactions.next();
        this.taps.next(target);
      })
      .on(
        "pan",
        whilePlaced((gesture) => {
          gesture.preventDefault();
          this.model.applySceneRotate(gesture);
        }),
      )
      .on(
        "pinchstart",
        whilePlaced(() => this.model.startPinch()),
      )
      .on(
        "pinchmove",
        whilePlaced((gesture) => {
          gesture.preventDefault();
          const scale = this.model.pinch(gesture);
          // A two-finger move yields undefined and leaves the shown scale alone. With an earlier
          // factor of 2 and a gesture scale of 3, the product 6 is limited to 4, and 4 is shown.
          if (scale !== undefined) this.sceneScale.set(scale);
        }),
      )
      .on("pinchend", (gesture) => this.model.endPinch(gesture));
  }
}
