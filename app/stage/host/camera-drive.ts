import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import type { CameraMotion, Momentum } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { MoveCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { FRAME_INTERVAL_MS } from "@app/engine/units";

/** After a stall, input counts for at most this many frames. */
const MAX_FRAMES = 15;
const PAN_DISTANCE = 80;
const MIN_PAN_SCALE = 0.01;
const MAX_FRICTION = 0.99;
/** Frames after a pinch in which moves are ignored: the fingers rarely leave the screen together. */
const PINCH_FRAMES = 10;

const velocities = ["rotateX", "rotateY", "panX", "panY", "zoom"] as const;

/** What is left of a velocity after so many frames; late frames take more of it. */
export function decay(value: number, frames: number, { friction, frictionThreshold }: Momentum): number {
  if (value === 0) return 0;
  const factor = Math.min(Math.max(friction + 0.1 * (1 - frames), 0), MAX_FRICTION);
  const rest = value * factor;
  return Math.abs(rest) < frictionThreshold ? 0 : rest;
}

/** Moves the camera on every tick by what input and momentum ask for. */
@Injectable()
export class CameraDrive {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);

  /** When the last tick was, on the page's high-resolution clock. */
  private deltaTime = performance.now();
  private pinchFrames = 0;

  get isAfterPinch(): boolean {
    return this.pinchFrames > 0;
  }

  /**
   * The velocity of input that has covered this distance since the last tick. A late frame reports the distance of all
   * the frames it replaces, and the next tick multiplies velocities by their number.
   */
  toVelocity(distance: number): number {
    return distance / Math.min(Math.max(this.elapsedFrames, 1), MAX_FRAMES);
  }

  endPinch(): void {
    this.pinchFrames = PINCH_FRAMES;
  }

  tick(time: number, inputEnabled: boolean): void {
    const frames = this.elapsedFrames;
    if (inputEnabled) this.applyInput(Math.min(frames, MAX_FRAMES));
    this.moveOn(time, frames);
    this.deltaTime = performance.now();
  }

  private get elapsedFrames(): number {
    return (performance.now() - this.deltaTime) / FRAME_INTERVAL_MS;
  }

  private applyInput(frames: number): void {
    const { lockPitch, lockYaw, mouseVelocity } = this.store.selectSnapshot(EngineCameraState.getState);
    const rotation = this.cameraService.tickCameraRotation();
    const pan = this.cameraService.tickCameraPan();
    const zoom = frames * this.cameraService.tickCameraZoom() + this.cameraService.tickCameraGlide(frames);
    const pitch = lockPitch ? 0 : rotation.vx;
    const yaw = lockYaw ? 0 : rotation.vy;
    if (pitch || yaw) {
      const speed = frames * mouseVelocity.orbit;
      this.cameraService.rotateCameraStatic(pitch * speed, yaw * speed);
    }
    if (pan.x || pan.y) {
      const scale = Math.max(this.cameraService.getLookDistance() / PAN_DISTANCE, MIN_PAN_SCALE);
      const speed = frames * scale * mouseVelocity.pan;
      this.cameraService.panCameraStatic(pan.x * speed, pan.y * speed, pan.z * speed);
    }
    if (zoom) this.cameraService.setRelativeZoom(zoom * mouseVelocity.zoom);
  }

  private moveOn(time: number, frames: number): void {
    if (this.pinchFrames > 0) this.pinchFrames -= Math.max(frames, 1);
    const { panX, panY, rotateX, rotateY, zoom } = this.slowDown(frames);
    this.cameraService.setCameraPan(panX, panY);
    this.cameraService.setCameraRotation(rotateX, rotateY);
    this.cameraService.setCameraZoom(zoom);
    this.cameraService.tickCamera(time);
  }

  private slowDown(frames: number): CameraMotion {
    const { cameraMotion, momentum } = this.store.selectSnapshot(EngineCameraState.getState);
    const isStill = velocities.every((name) => cameraMotion[name] === 0);
    if (momentum.enabled ? !cameraMotion.applyFriction : isStill && !cameraMotion.applyFriction) return cameraMotion;
    const motion = { ...cameraMotion };
    for (const name of velocities) motion[name] = momentum.enabled ? decay(motion[name], frames, momentum) : 0;
    motion.applyFriction = velocities.some((name) => motion[name] !== 0);
    this.store.dispatch(new MoveCamera(motion));
    return motion;
  }
}
