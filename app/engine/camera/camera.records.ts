export interface Point {
  x: number;
  y: number;
  z: number;
}

/** Eye and look in model units, up a direction. */
export interface CameraLocation {
  eye: Point;
  look: Point;
  up: Point;
}

/** How a chapter's camera is applied. */
export enum CameraAction {
  JumpTo = "jumpTo",
  FlyTo = "flyTo",
}

/** What happens to the camera when a label changes its state. */
export enum ErrandType {
  flyToChapter = "flyToChapter",
  flyToObject = "flyToObject",
  flyToCamera = "flyToCamera",
}

export class FlyToCameraErrand {
  readonly type = ErrandType.flyToCamera;

  constructor(public value: CameraLocation) {}
}

/** A camera with how near it stands: 0 at the farthest distance allowed, 1 at the nearest. */
export interface CameraCapture {
  lookAt: CameraLocation;
  zoom: number;
}

/** Payload of the camera events; `dist` is the distance from eye to look point in model units. */
export interface CameraUpdate extends CameraLocation {
  dist: number;
}

/** A camera kept for a chapter, with the point that dragging turns the view around. */
export interface CameraPosition {
  location: CameraLocation;
  rotationCenter?: Point;
}

/** Velocities, not positions: the canvas host applies them on every tick and lets friction end them. */
export class CameraMotion {
  constructor(
    public zoom = 0,
    public panX = 0,
    public panY = 0,
    public rotateX = 0,
    public rotateY = 0,
    public applyFriction = false,
  ) {}
}

/** What dragging with one finger or the main button does. */
export type CameraMode = "rotate" | "pan";

export interface Momentum {
  enabled: boolean;
  /** factor per tick */
  friction: number;
  /** velocity below which motion ends */
  frictionThreshold: number;
}

export interface MouseVelocity {
  orbit: number;
  pan: number;
  zoom: number;
  pinchZoom: number;
}

export interface KeyboardVelocity {
  pan: number;
  zoom: number;
  orbit: number;
  /** factor while Shift is held */
  slowModifier: number;
}

export interface TouchVelocity {
  orbit: number;
  pan: number;
  zoom: number;
}

/** An axis-aligned box in model units. */
export interface BoundaryModel {
  xmin: number;
  ymin: number;
  zmin: number;
  xmax: number;
  ymax: number;
  zmax: number;
}
