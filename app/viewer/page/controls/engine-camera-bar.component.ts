/*
 * Turns button presses into camera changes and tells screen readers about recentering and zooming.
 * Pan mode and canvas height come from the store as signals, from which the icon, the texts and
 * the zoom's availability are computed. Panning goes through the view service, recentering through
 * a store action and zooming straight to the camera service. Only the collapsed state is kept
 * here.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Component, computed, inject, signal } from "@angular/core";
import { CameraService } from "@app/engine/camera/camera.service";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { CanvasHeightBreakpoint } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { Store } from "@ngxs/store";
import { PreventFadeoutDirective } from "./prevent-fadeout.directive";
import { ViewService } from "../state/view.service";

type ZoomDirection = "in" | "out";

/** Zoom velocity of one press; it dies away over the following frames. */
const ZOOM_PUSH = 8;

/** Camera controls as buttons: reset, pan or rotate, and zoom. */
@Component({
  selector: "app-engine-camera-bar",
  imports: [PillboxButtonComponent, PillboxComponent, PreventFadeoutDirective],
  templateUrl: "./engine-camera-bar.component.html",
  host: { class: "flex" },
})
export class EngineCameraBarComponent {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly viewService = inject(ViewService);
  private readonly announcer = inject(LiveAnnouncer);

  private readonly panMode = this.store.selectSignal(EngineCameraState.getPanMode);
  private readonly heightClass = this.store.selectSignal(EngineSelectors.getCanvasHeightBreakpoint);

  protected readonly collapsed = signal(true);
  protected readonly isPanning = computed(() => this.panMode() === "pan");
  /**
   * Strictly above Tiny: on a canvas of that height class the zoom counts as disabled.
   */
  protected readonly zoomEnabled = computed(() => this.heightClass() > CanvasHeightBreakpoint.Tiny);
  protected readonly toggleTooltip = computed(() =>
    this.collapsed() ? $localize`Open 3D Controls` : $localize`Close 3D Controls`,
  );
  /**
   * The icon shows the mode that is active, while the tooltip names the one a press changes to.
   * The spoken text gives both, since the icon says nothing to a screen reader.
   */
  protected readonly mode = computed(() =>
    this.isPanning()
      ? {
          icon: "arrows-up-down-left-right",
          tooltip: $localize`Change to Rotate Mode`,
          spoken: $localize`Pan mode active, change to rotate mode`,
        }
      : {
          icon: "rotate",
          tooltip: $localize`Change to Pan Mode`,
          spoken: $localize`Rotate mode active, change to pan mode`,
        },
  );
  /**
   * With as const, direction keeps the literal types "in" and "out", which setZoomFixed accepts;
   * as plain strings they would not fit ZoomDirection.
   */
  protected readonly zooms = [
    { direction: "in", icon: "plus", label: $localize`Zoom In` },
    { direction: "out", icon: "minus", label: $localize`Zoom Out` },
  ] as const;

  protected toggleCameraBar(): void {
    this.collapsed.update((collapsed) => !collapsed);
  }

  protected togglePan(): void {
    this.viewService.togglePan();
  }

  protected returnToChapterCamera(): void {
    // Without a camera for the chapter nothing moves and nothing is announced.
    const camera = this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera);
    if (!camera) return;
    // The announcement waits until the action has been handled, so it isn't made if the dispatch
    // fails.
    this.store
      .dispatch(new SetCamera(camera, true))
      .subscribe(() => void this.announcer.announce($localize`recenter complete`));
  }

  protected setZoomFixed(direction: ZoomDirection): void {
    // A negative velocity zooms in: "in" pushes with -8, "out" with 8.
    this.cameraService.setCameraZoomWithVelocity(direction === "in" ? -ZOOM_PUSH : ZOOM_PUSH);
    // The zoom is a factor, so 1.5 is spoken as 150%. In the messages, :percent: only names the
    // placeholder for translators and is not part of the text.
    const percent = Math.round(100 * this.cameraService.getCameraZoom());
    void this.announcer.announce(
      direction === "in" ? $localize`zoomed in to ${percent}:percent:%` : $localize`zoomed out to ${percent}:percent:%`,
    );
  }

  /** A touch also sends mouse events afterwards: it must not count twice. */
  protected handleTouchEnd(event: Event, direction: ZoomDirection): void {
    // Cancelling the touchend stops the browser from sending the emulated click, so the zoom has
    // to be carried out here.
    event.preventDefault();
    this.setZoomFixed(direction);
  }
}
