/*
 * Backs the buttons that zoom, pan and recenter the camera. Zooming goes straight to the camera
 * service, recentering is a store action, and the pan mode is switched by the view service and
 * read back from the store. Only whether the bar is open is kept here. Zooming and recentering are
 * also announced to screen readers.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { ChangeDetectionStrategy, Component, computed, inject, signal } from "@angular/core";
import { MatTooltipModule } from "@angular/material/tooltip";
import { CameraService } from "@app/engine/camera.service";
import { SetCamera } from "@app/engine/engine-camera.actions";
import { EngineCameraState } from "@app/engine/engine-camera.state";
import { CanvasHeightBreakpoint } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersSelectors } from "@app/story/story-chapters.selectors";
import { ButtonComponent } from "@app/ui/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { PillboxComponent } from "@app/ui/pillbox.component";
import { Store } from "@ngxs/store";
import { PreventFadeoutDirective } from "./prevent-fadeout.directive";
import { ViewService } from "./view.service";

type ZoomDirection = "in" | "out";

/** Zoom velocity of one press; it dies away over the following frames. */
const ZOOM_PUSH = 8;

/** Buttons for whoever doesn't move the camera by pointer or keys. */
@Component({
  selector: "app-engine-camera-bar",
  imports: [ButtonComponent, IconComponent, MatTooltipModule, PillboxComponent, PreventFadeoutDirective],
  templateUrl: "./engine-camera-bar.component.html",
  host: { class: "flex" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class EngineCameraBarComponent {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly viewService = inject(ViewService);
  private readonly announcer = inject(LiveAnnouncer);

  private readonly panMode = this.store.selectSignal(EngineCameraState.getPanMode);
  private readonly heightClass = this.store.selectSignal(EngineSelectors.getCanvasHeightBreakpoint);

  /**
   * Belongs to this instance, so a newly created bar starts closed.
   */
  protected readonly collapsed = signal(true);
  protected readonly isPanning = computed(() => this.panMode() === "pan");
  /**
   * Relies on the order of the breakpoints' values: zooming is offered for every one above Tiny.
   */
  protected readonly zoomEnabled = computed(() => this.heightClass() > CanvasHeightBreakpoint.Tiny);
  protected readonly toggleTooltip = computed(() =>
    this.collapsed() ? $localize`Open 3D Controls` : $localize`Close 3D Controls`,
  );
  protected readonly modeTooltip = computed(() =>
    this.isPanning() ? $localize`Change to Rotate Mode` : $localize`Change to Pan Mode`,
  );

  protected toggleCameraBar(): void {
    this.collapsed.update((collapsed) => !collapsed);
  }

  protected togglePan(): void {
    this.viewService.togglePan();
  }

  protected returnToChapterCamera(): void {
    const camera = this.store.selectSnapshot(StoryChaptersSelectors.getChapterCamera);
    // A chapter without a camera of its own leaves the view as it is, and nothing is announced.
    if (!camera) return;
    // The dispatch runs without a subscriber too; the subscription is there so that the
    // announcement waits until the action has been handled.
    this.store.dispatch(new SetCamera(camera, true)).subscribe(() => void this.announcer.announce("recenter complete"));
  }

  protected setZoomFixed(direction: ZoomDirection): void {
    // Negative velocity moves closer: "in" pushes with -8, "out" with 8.
    this.cameraService.setCameraZoomWithVelocity(direction === "in" ? -ZOOM_PUSH : ZOOM_PUSH);
    // The zoom is a factor and is spoken as a whole percentage: 0.756 becomes 76%.
    const percent = Math.round(100 * this.cameraService.getCameraZoom());
    void this.announcer.announce(`zoomed ${direction} to ${percent}%`);
  }

  /** A touch also sends mouse events afterwards: it must not count twice. */
  protected handleTouchEnd(event: Event, direction: ZoomDirection): void {
    event.preventDefault();
    this.setZoomFixed(direction);
  }
}
