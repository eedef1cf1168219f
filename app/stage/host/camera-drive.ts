import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import type { CameraMotion, Momentum } from "@app/engine/camera/camera.records";
import { CameraService, ZOOM_RATE } from "@app/engine/camera/camera.service";
import { MoveCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { EngineService } from "@app/engine/engine.service";
import { FRAME_INTERVAL_MS } from "@app/engine/units";

/** After a stall, input counts for at most this many frames. */
const MAX_FRAMES = 15;
/** The most that input may zoom in one frame at 60 Hz. */
export const MAX_ZOOM = 40;
const PAN_DISTANCE = 80;
const MIN_PAN_SCALE = 0.01;
const MAX_FRICTION = 0.99;
/** Frames after a pinch in which moves are ignored: the fingers rarely leave the screen together. */
const PINCH_FRAMES = 10;

const velocities = ["rotateX", "rotateY", "panX", "panY", "zoom"] as const;

type Distances = Record<(typeof velocities)[number], number>;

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
  private readonly engineService = inject(EngineService);

  /** When the last tick was, on the page's high-resolution clock. */
  private deltaTime = performance.now();
  private pinchFrames = 0;
  /** What pointers have covered since the last tick. It counts whole, however long the frame takes. */
  private readonly distances: Distances = { rotateX: 0, rotateY: 0, panX: 0, panY: 0, zoom: 0 };

  get isAfterPinch(): boolean {
    return this.pinchFrames > 0;
  }

  /** Moves the camera with the next tick as far as the same velocities do in one frame at 60 Hz. */
  move(distances: Partial<Distances>): void {
    if (!this.engineService.engine?.story) return;
    for (const name of velocities) this.distances[name] += distances[name] ?? 0;
  }

  endPinch(): void {
    this.pinchFrames = PINCH_FRAMES;
  }

  tick(time: number, inputEnabled: boolean): void {
    const frames = this.elapsedFrames;
    if (inputEnabled) this.applyInput(Math.min(frames, MAX_FRAMES));
    for (const name of velocities) this.distances[name] = 0;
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
    const { distances } = this;
    const pitch = lockPitch ? 0 : frames * rotation.vx + distances.rotateY;
    const yaw = lockYaw ? 0 : frames * rotation.vy - distances.rotateX;
    if (pitch || yaw) this.cameraService.rotateCameraStatic(pitch * mouseVelocity.orbit, yaw * mouseVelocity.orbit);
    const panX = frames * pan.x + distances.panX;
    const panY = frames * pan.y + distances.panY;
    if (panX || panY) {
      const speed = mouseVelocity.pan * Math.max(this.cameraService.getLookDistance() / PAN_DISTANCE, MIN_PAN_SCALE);
      this.cameraService.panCameraStatic(panX * speed, panY * speed, 0);
    }
    const most = frames * MAX_ZOOM;
    const zoom =
      frames * this.cameraService.tickCameraZoom() +
      this.cameraService.tickCameraGlide(frames) +
      ZOOM_RATE * Math.min(Math.max(distances.zoom, -most), most);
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
