import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { ScrollCaptureMode } from "@app/core/view/view.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { SetScrollAlertShwon } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { CameraDrive, MAX_ZOOM } from "./camera-drive";

type ScrollType = "trackpad" | "wheel";

/** A burst of events that begins with so small a step comes from a trackpad. */
const TRACKPAD_STEP = 10;
/** Milliseconds without events that end a burst. */
const BURST_GAP = 500;

/** Zooms with wheel and trackpad, or leaves them to the page. */
@Injectable()
export class WheelInput {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly drive = inject(CameraDrive);
  private scrollType?: ScrollType;
  private timer?: ReturnType<typeof setTimeout>;

  onWheel(event: WheelEvent): void {
    const mode = this.store.selectSnapshot(EngineSelectors.getScrollMode);
    if (event.ctrlKey || mode === ScrollCaptureMode.Capture) {
      event.preventDefault();
      this.zoom(event);
    } else if (mode === ScrollCaptureMode.DoNotCaptureShowMessage) {
      this.store.dispatch(new SetScrollAlertShwon(true));
    }
  }

  /** Reads `deltaY` first: where a page reads `deltaMode` before it, Firefox gives the distance in lines, not in pixels. */
  private zoom({ deltaY, deltaMode }: WheelEvent): void {
    const { zoom, pinchZoom } = this.store.selectSnapshot(EngineCameraState.getMouseVelocity);
    let delta = deltaY * zoom;
    if (deltaMode === WheelEvent.DOM_DELTA_PIXEL) {
      this.scrollType ??= Math.abs(deltaY) < TRACKPAD_STEP ? "trackpad" : "wheel";
      delta = this.scrollType === "trackpad" ? deltaY * pinchZoom : Math.sign(deltaY) * zoom;
    } else {
      this.scrollType = "wheel";
    }
    clearTimeout(this.timer);
    this.timer = setTimeout(() => (this.scrollType = undefined), BURST_GAP);
    if (this.scrollType === "trackpad") this.drive.move({ zoom: delta });
    else this.cameraService.setCameraZoomWithVelocity(Math.min(Math.max(delta, -MAX_ZOOM), MAX_ZOOM));
  }
}
