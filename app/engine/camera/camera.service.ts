import { inject, Injectable } from "@angular/core";
import type { CameraController } from "@engine";
import { NumberService } from "@app/core/util/number.service";
import { isBoundaryValid, type Vector3 } from "./boundary";
import { announceCamera } from "./camera-announcer";
import { CameraFlight, type FlightOptions } from "./camera-flight";
import { normalizeVector, toModelPoint, toPoint, toScenePoint, toVector } from "./camera-points";
import type { BoundaryModel, CameraCapture, CameraLocation, Point } from "./camera.records";
import { ChapterViewFitter } from "./chapter-view-fitter";
import { EngineService } from "../engine.service";
import type { PickHit } from "../pick-hit";
import { SceneService } from "../scene/scene.service";
import { DEGREE, MODEL_SCALE, SCENE_SCALE } from "../units";

/** Velocities below it count as standing still. */
const EPSILON = 0.001;
export const ZOOM_RATE = 0.03;
/** What is left of a zoom's velocity after one frame at 60 Hz. */
const GLIDE = 0.85;

function checkEpsilon(value: number): number {
  return Math.abs(value) < EPSILON ? 0 : value;
}

export function compareXYZ(a: Point, b: Point): boolean {
  return a.x === b.x && a.y === b.y && a.z === b.z;
}

/** All access to the engine's camera goes through here; positions are in model units. */
@Injectable({ providedIn: "root" })
export class CameraService {
  private readonly engineService = inject(EngineService);
  private readonly sceneService = inject(SceneService);
  private readonly numberService = inject(NumberService);
  private readonly chapterViews = inject(ChapterViewFitter);

  private readonly rotation = { vx: 0, vy: 0 };
  private readonly pan = { x: 0, y: 0, z: 0 };
  private zoom = 0;
  /** Velocity of a zoom that goes on by itself. */
  private glide = 0;
  private flight?: CameraFlight;
  private animationCallbacks: (() => void)[] = [];

  constructor() {
    announceCamera(this.engineService, () => ({ ...this.getCamera(), dist: this.getLookDistance() }));
    // A flight or velocity that outlived its engine would move the next model's camera.
    this.engineService.engineDestroyed$.subscribe(() => {
      this.finishAnimation();
      this.chapterViews.forget();
      this.setCameraRotation(0, 0);
      this.setCameraPan(0, 0);
      this.setCameraZoom(0);
      this.setCameraZoomWithVelocity(0);
    });
  }

  get cameraController(): CameraController {
    const controller = this.engineService.engine?.story?.cameraController;
    if (!controller) throw new Error("Story not instantiated, cannot get camera controller");
    return controller;
  }

  get isFlying(): boolean {
    return this.flight !== undefined;
  }

  getCamera(): CameraLocation {
    const { position, target, up } = this.cameraController;
    return { eye: toModelPoint(position), look: toModelPoint(target), up: toPoint(up) };
  }

  getLookDirection(): Vector3 {
    const { position, target } = this.cameraController;
    return normalizeVector([target[0] - position[0], target[1] - position[1], target[2] - position[2]]);
  }

  getLookDistance(): number {
    return this.cameraController.distance * MODEL_SCALE;
  }

  getCameraZoom(): number {
    return this.cameraController.zoom;
  }

  /** The chapter's own view while the camera shows it, whatever the canvas's shape; else where the camera stands. */
  getViewedCamera(): CameraLocation {
    const { fitted } = this.chapterViews;
    const isOwn = fitted && this.chapterViews.isOwn(fitted.view) && this.standsAt(fitted.shown);
    return isOwn ? fitted.view : this.getCamera();
  }

  captureCamera(): CameraCapture {
    return { lookAt: this.getCamera(), zoom: this.getCameraZoom() };
  }

  /** From a picked point towards the camera. */
  getDirection({ worldPos = [0, 0, 0] }: PickHit): Vector3 {
    const eye = toVector(this.getCamera().eye);
    return normalizeVector([eye[0] - worldPos[0], eye[1] - worldPos[1], eye[2] - worldPos[2]]);
  }

  getCameraRotationCenter(): Point {
    return toModelPoint(this.cameraController.center);
  }

  getCameraAfterFlyTo(boundary: BoundaryModel): CameraLocation {
    return this.chapterViews.frame(this.getCamera(), boundary);
  }

  areCamerasEqual(first: CameraLocation, second: CameraLocation): boolean {
    return compareXYZ(first.eye, second.eye) && compareXYZ(first.look, second.look) && compareXYZ(first.up, second.up);
  }

  roundCamera({ eye, look, up }: CameraLocation, digits: number): CameraLocation {
    const round = (point: Point) => this.numberService.roundModel(point, digits);
    return { eye: round(eye), look: round(look), up: round(up) };
  }

  /** Absent points stay as they are. A new look point also becomes the rotation centre, unless that is kept. */
  setCamera({ eye, look, up }: Partial<CameraLocation>, keepRotationCenter = false): void {
    const controller = this.cameraController;
    controller.setCamera(
      eye ? toScenePoint(eye) : controller.position,
      look ? toScenePoint(look) : controller.target,
      up && toVector(up),
    );
    if (look && !keepRotationCenter) this.setCameraRotationCenter(look);
  }

  setCameraRotationCenter(center: Point | Vector3): void {
    const target = this.cameraController.center;
    [target[0], target[1], target[2]] = toScenePoint(Array.isArray(center) ? toPoint(center) : center);
  }

  /** In degrees. */
  rotateCameraStatic(pitch: number, yaw: number): void {
    this.cameraController.orbit(pitch * DEGREE, yaw * DEGREE);
  }

  panCameraStatic(x: number, y: number, z: number): void {
    this.cameraController.pan(x * SCENE_SCALE, y * SCENE_SCALE, z * SCENE_SCALE);
  }

  setRelativeZoom(amount: number): void {
    this.cameraController.dolly(amount);
  }

  /** 0 (farthest) to 1 (nearest). */
  setAbsoluteZoom(zoom: number): void {
    this.cameraController.zoom = zoom;
  }

  // Pending velocities: the canvas host reads them once per tick.

  /** Sideways motion turns the view about the vertical axis, so the two swap. */
  setCameraRotation(x: number, y: number): void {
    this.rotation.vx = y;
    this.rotation.vy = -x;
  }

  setCameraPan(x: number, y: number): void {
    this.pan.x = x;
    this.pan.y = y;
  }

  setCameraZoom(velocity: number): void {
    this.zoom = ZOOM_RATE * velocity;
  }

  /** Zooms on, ever slower. */
  setCameraZoomWithVelocity(velocity: number): void {
    this.glide = velocity;
  }

  /** The returned record is reused: it is valid until the next velocity is set. */
  tickCameraRotation(): Readonly<{ vx: number; vy: number }> {
    const { rotation } = this;
    rotation.vx = checkEpsilon(rotation.vx);
    rotation.vy = checkEpsilon(rotation.vy);
    return rotation;
  }

  /** The returned record is reused: it is valid until the next velocity is set. */
  tickCameraPan(): Readonly<Point> {
    const { pan } = this;
    pan.x = checkEpsilon(pan.x);
    pan.y = checkEpsilon(pan.y);
    return pan;
  }

  tickCameraZoom(): number {
    return (this.zoom = checkEpsilon(this.zoom));
  }

  /** How far the camera glides in so many frames: a late one covers no more than those that it replaces. */
  tickCameraGlide(frames: number): number {
    let distance = 0;
    for (let rest = frames; rest > 0 && this.glide !== 0; rest--) {
      const part = Math.min(rest, 1);
      distance += part * this.glide;
      this.glide *= GLIDE ** part;
      if (Math.abs(this.glide) <= 1) this.glide = 0;
    }
    return ZOOM_RATE * distance;
  }

  tickCamera(_tick?: number): void {
    this.followCanvas();
    this.flight?.update(performance.now(), (camera) => {
      // A flight to where the camera stands would otherwise draw the same picture for a second.
      if (this.standsAt(camera)) this.setCameraRotationCenter(camera.look);
      else this.setCamera(camera);
    });
  }

  flyToCamera(targetCamera: CameraLocation, animationDuration?: number): Promise<void> {
    const center = this.chapterViews.getRotationCenter(targetCamera);
    return this.fly({ targetCamera: this.chapterViews.fit(targetCamera), animationDuration }, center);
  }

  async flyToObject(objectId: string, animationDuration?: number): Promise<void> {
    const boundary = this.getBoundary(objectId);
    if (boundary) await this.flyToCamera(this.getCameraAfterFlyTo(boundary), animationDuration);
  }

  async jumpToCamera(camera: CameraLocation): Promise<void> {
    this.finishAnimation();
    this.setCamera(this.chapterViews.fit(camera));
    const center = this.chapterViews.getRotationCenter(camera);
    if (center) this.setCameraRotationCenter(center);
  }

  async jumpToObject(objectId: string): Promise<void> {
    const boundary = this.getBoundary(objectId);
    if (boundary) await this.jumpToCamera(this.getCameraAfterFlyTo(boundary));
  }

  /** Ends the running flight and resolves all flight promises, the latest first. */
  finishAnimation(): void {
    this.flight = undefined;
    for (let done = this.animationCallbacks.pop(); done; done = this.animationCallbacks.pop()) done();
  }

  /** Whether the camera is at this location, compared in the engine's 32-bit precision. */
  private standsAt({ eye, look, up }: CameraLocation): boolean {
    const { position, target, up: currentUp } = this.cameraController;
    const same = (wanted: Vector3, kept: ArrayLike<number>) =>
      wanted.every((value, axis) => Math.fround(value) === Math.fround(kept[axis]));
    return same(toScenePoint(eye), position) && same(toScenePoint(look), target) && same(toVector(up), currentUp);
  }

  /** When a phone is turned or a panel opens, a view that nobody has moved is fitted anew. */
  private followCanvas(): void {
    const { chapterViews, flight } = this;
    const { outdated } = chapterViews;
    if (!outdated) return;
    const isComing = flight?.target === outdated.shown;
    if (!isComing && !this.standsAt(outdated.shown)) {
      chapterViews.fitted = undefined;
      return;
    }
    const shown = chapterViews.show(outdated);
    if (isComing) flight.target = shown;
    else this.setCamera(shown, true);
  }

  private getBoundary(objectId: string): BoundaryModel | undefined {
    const object = this.sceneService.getObjectById(objectId);
    const boundary = object && this.sceneService.getObjectBoundary([object]);
    return isBoundaryValid(boundary) ? boundary : undefined;
  }

  private fly(options: Omit<FlightOptions, "onComplete">, rotationCenter?: Point): Promise<void> {
    const onComplete = () => {
      if (rotationCenter) this.setCameraRotationCenter(rotationCenter);
      this.finishAnimation();
    };
    const flight = new CameraFlight(this.getCamera(), { ...options, onComplete });
    const landed = new Promise<void>((resolve) => this.animationCallbacks.push(resolve));
    this.flight = flight;
    this.tickCamera();
    return landed;
  }
}
