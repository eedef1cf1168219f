import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { type Gesture, GestureRecognizer } from "@app/ui/gesture-recognizer";
import type { CameraMotion } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { MoveCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { ClickNode, FlyToObject } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { FRAME_INTERVAL_MS } from "@app/engine/units";
import { CameraDrive } from "./camera-drive";
import { CanvasPicker } from "./canvas-picker";

type PinchMode = "" | "pan" | "pinch";

/** Pixels from which two fingers count as moved. */
const MOVED = 60;
const LARGER = 1.25;
const SMALLER = 0.75;

/** Whether a two-finger gesture counts as pan or pinch, given what it counted as so far. */
export function nextPinchMode(mode: PinchMode, { deltaX, deltaY, scale }: Gesture): PinchMode {
  const moved = Math.abs(deltaX) > MOVED || Math.abs(deltaY) > MOVED;
  const scaled = scale > LARGER || scale < SMALLER;
  if (mode === "") return scaled ? "pinch" : "pan";
  if (mode === "pan") return scaled && !moved ? "pinch" : "pan";
  return moved && !scaled ? "pan" : "pinch";
}

/** Rotates, pans, zooms and picks with touch or the primary mouse button. */
@Injectable()
export class CanvasGestures {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly picker = inject(CanvasPicker);
  private readonly drive = inject(CameraDrive);

  private recognizer?: GestureRecognizer;
  /** How far the running gesture has moved the camera. */
  private covered = { x: 0, y: 0 };
  private pinchMode: PinchMode = "";
  private pinchScale = 1;
  private pinchDirection = 0;

  bindXanduInteractions(canvas: HTMLCanvasElement): void {
    this.recognizer = new GestureRecognizer(canvas, { pinch: true, doubleTapDistance: 50 })
      .on("doubletap", (gesture) => this.flyTo(gesture))
      .on("singletap", (gesture) => this.click(gesture))
      .on("panstart", () => (this.covered = { x: 0, y: 0 }))
      .on("pan", (gesture) => this.pan(gesture))
      .on("panend", (gesture) => this.endPan(gesture))
      .on("pinchstart", ({ scale }) => this.startPinch(scale))
      .on("pinchmove", (gesture) => this.pinch(gesture))
      .on("pinchend", (gesture) => this.endPinch(gesture))
      .on("press", (gesture) => {
        gesture.preventDefault();
        gesture.srcEvent.stopPropagation();
        this.flyTo(gesture);
      });
  }

  /**
   * For the keyboard: clicks where the grid's lines cross when Enter is released. A key that is still held would write
   * into the editor of the label that the click places.
   */
  clickMiddle(event: Event): void {
    const view = event.target as Element;
    const click = (srcEvent: Event) => {
      const { left, top, width, height } = view.getBoundingClientRect();
      const center = { x: left + width / 2, y: top + height / 2 };
      // The whiteboard and other layers cover the view, but leave it the focus.
      if (view.parentElement?.contains(document.elementFromPoint(center.x, center.y))) this.click({ center, srcEvent });
    };
    if (!(event as KeyboardEvent).repeat) view.addEventListener("keyup", click, { once: true });
  }

  destroy(): void {
    this.recognizer?.destroy();
  }

  private get camera() {
    return this.store.selectSnapshot(EngineCameraState.getState);
  }

  private click({ center, srcEvent }: Pick<Gesture, "center"> & { srcEvent: Event }): void {
    if (!this.store.selectSnapshot(EngineSelectors.getClickPickEnabled)) return;
    const { node, hit } = this.picker.pick(center.x, center.y, { click: true });
    this.store.dispatch(new ClickNode(node, srcEvent, hit));
  }

  private flyTo({ center }: Gesture): void {
    const { node } = this.picker.pick(center.x, center.y);
    if (node) this.store.dispatch(new FlyToObject(node.id));
  }

  private movesSideways({ srcEvent }: Gesture): boolean {
    return srcEvent.shiftKey || this.camera.panMode === "pan";
  }

  private pan(gesture: Gesture): void {
    gesture.preventDefault();
    const { x, y } = this.takeStep(gesture);
    if (this.drive.isAfterPinch) return;
    const { orbit, pan } = this.camera.touchVelocity;
    if (this.movesSideways(gesture)) this.drive.move({ panX: x * pan, panY: y * pan });
    else this.drive.move({ rotateX: x * orbit, rotateY: y * orbit });
  }

  /** What the fingers have covered since the last step, as pixels per millisecond of one frame at 60 Hz. */
  private takeStep({ deltaX, deltaY }: Gesture): { x: number; y: number } {
    const { x, y } = this.covered;
    this.covered = { x: deltaX, y: deltaY };
    return { x: (deltaX - x) / FRAME_INTERVAL_MS, y: (deltaY - y) / FRAME_INTERVAL_MS };
  }

  /** Keeps the velocity at which the finger was lifted, until friction ends it. */
  private endPan(gesture: Gesture): void {
    const { velocityX, velocityY } = gesture;
    const { cameraMotion, touchVelocity } = this.camera;
    const isAtRest = cameraMotion.panX === velocityX && cameraMotion.panY === velocityY;
    if (this.drive.isAfterPinch || isAtRest) return;
    const { orbit, pan } = touchVelocity;
    this.glide(
      this.movesSideways(gesture)
        ? { panX: velocityX * pan, panY: velocityY * pan }
        : { rotateX: velocityX * orbit, rotateY: velocityY * orbit },
    );
  }

  private startPinch(scale: number): void {
    this.covered = { x: 0, y: 0 };
    this.pinchScale = scale;
    this.pinchMode = "";
  }

  private pinch(gesture: Gesture): void {
    const { x, y } = this.takeStep(gesture);
    if (this.drive.isAfterPinch) return;
    this.pinchMode = nextPinchMode(this.pinchMode, gesture);
    const { pan, zoom } = this.camera.touchVelocity;
    const step = gesture.scale - this.pinchScale;
    const direction = Math.sign(step);
    // Ignores fingers that only tremble: their scale goes back and forth.
    const isSteady = direction + this.pinchDirection !== 0;
    this.pinchScale = gesture.scale;
    this.pinchDirection = direction;
    this.drive.move({ panX: x * pan, panY: y * pan });
    if (isSteady) this.cameraService.setRelativeZoom(step * zoom);
  }

  private endPinch({ velocityX, velocityY }: Gesture): void {
    const { pan, zoom } = this.camera.touchVelocity;
    this.glide(
      this.pinchMode === "pan"
        ? { panX: velocityX * pan, panY: velocityY * pan }
        : // Goes on as the fingers spread or closed, wherever they moved meanwhile.
          { zoom: Math.hypot(velocityX, velocityY) * this.pinchDirection * zoom },
    );
    this.drive.endPinch();
  }

  private glide(velocities: Partial<CameraMotion>): void {
    this.store.dispatch(new MoveCamera({ ...this.camera.cameraMotion, ...velocities, applyFriction: true }));
  }
}
