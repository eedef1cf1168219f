/*
 * Declares the messages through which the app steers the camera. NGXS finds the handlers of an
 * instance by the static `type` text of its class, so each text must stay unique, and the
 * constructor's arguments travel along as readonly fields. `EngineCameraState` turns most of them
 * into stored settings or motion values. It has no handler for `SetCameraSuccess` or the three
 * `Static` actions, and on `SetCamera` it only drops its `zoomed` flag.
 */
import type { Patch } from "immer";
import type {
  CameraLocation,
  CameraMode,
  CameraMotion,
  CameraPosition,
  KeyboardVelocity,
  Momentum,
  MouseVelocity,
  Point,
  TouchVelocity,
} from "./camera.records";

/** Flies or jumps to a camera; the canvas host does it. */
export class SetCamera {
  static readonly type = "[Engine Camera] Set Camera";
  /**
   * The camera may be absent because a chapter need not have one: undoing an isolate passes on
   * whatever the chapter gives.
   */
  constructor(
    readonly camera: CameraLocation | null | undefined,
    readonly animate = true,
    /** seconds; by distance when absent */
    readonly animationDuration?: number,
    readonly rotationCenter?: Point,
  ) {}
}

export class SetCameraSuccess {
  static readonly type = "[Engine Camera] Set Camera Success";
}

export class SetChapterCameraEnabled {
  static readonly type = "[Engine Camera] Set Chapter Camera Enabled";
  constructor(readonly enabled: boolean) {}
}

/**
 * A second position for the same chapter replaces the first.
 */
export class SetChapterCameraPosition {
  static readonly type = "[Engine Camera] Set Chapter Camera Position";
  constructor(
    readonly chapterId: string,
    readonly position: CameraPosition,
  ) {}
}

export class ClearChapterCameraPositions {
  static readonly type = "[Engine Camera] Clear Chapter Camera Positions";
}

/**
 * Replaces the whole motion, whereas `ZoomCamera` or `PanCameraX` changes one field and keeps the
 * rest.
 */
export class MoveCamera {
  static readonly type = "[Engine Camera] Move Camera";
  constructor(readonly cameraMotion: CameraMotion) {}
}

export class ResetCamera {
  static readonly type = "[Engine Camera] Reset Camera";
}

/**
 * The value overwrites the stored zoom and isn't added to it: sending 2 twice leaves 2.
 */
export class ZoomCamera {
  static readonly type = "[Engine Camera] Zoom Camera";
  constructor(readonly value: number) {}
}

/** 0 (farthest) to 1 (nearest), at once. */
export class ZoomCameraStatic {
  static readonly type = "[Engine Camera] Zoom Camera Static";
  constructor(readonly value: number) {}
}

export class PanCameraX {
  static readonly type = "[Engine Camera] Pan Camera X";
  constructor(readonly value: number) {}
}

export class PanCameraY {
  static readonly type = "[Engine Camera] Pan Camera Y";
  constructor(readonly value: number) {}
}

/** In model units, at once. */
export class PanCameraStatic {
  static readonly type = "[Engine Camera] Pan Camera Static";
  constructor(
    readonly x: number,
    readonly y: number,
    readonly z: number,
  ) {}
}

export class RotateCameraX {
  static readonly type = "[Engine Camera] Rotate Camera X";
  constructor(readonly value: number) {}
}

export class RotateCameraY {
  static readonly type = "[Engine Camera] Rotate Camera Y";
  constructor(readonly value: number) {}
}

/** In degrees, at once. */
export class RotateCameraStatic {
  static readonly type = "[Engine Camera] Rotate Camera Static";
  constructor(
    /** pitch */
    readonly x: number,
    /** yaw */
    readonly y: number,
  ) {}
}

export class SetCameraMode {
  static readonly type = "[Engine Camera] Set Camera Mode";
  constructor(readonly mode: CameraMode) {}
}

export class SetZoomed {
  static readonly type = "[Engine Camera] Set Zoomed";
  constructor(readonly zoomed: boolean) {}
}

export class LockCamera {
  static readonly type = "[Engine Camera] Lock camera";
  constructor(readonly lock: boolean) {}
}

/**
 * Sent without a camera, it clears the remembered one.
 */
export class SetCameraFlyTo {
  static readonly type = "[Engine Camera] Set Camera Fly To";
  constructor(readonly camera?: CameraLocation) {}
}

/**
 * Paths in the patches must start at `cameraFlyTo`, since they are applied to an object that holds
 * nothing else.
 */
export class PatchCameraState {
  static readonly type = "[Engine Camera] Patch Camera State";
  constructor(readonly patches: Patch[]) {}
}

export class LockPitch {
  static readonly type = "[Engine Camera] Lock Pitch";
  constructor(readonly lock: boolean) {}
}

export class LockYaw {
  static readonly type = "[Engine Camera] Lock Yaw";
  constructor(readonly lock: boolean) {}
}

/**
 * Fields left out keep their values, and a field whose type differs from the stored one is
 * ignored. The velocity actions below work alike.
 */
export class SetMomentum {
  static readonly type = "[Engine Camera] Set Momentum";
  constructor(readonly momentum: Partial<Momentum>) {}
}

export class SetTouchVelocity {
  static readonly type = "[Engine Camera] Set Touch Velocity";
  constructor(readonly velocity: Partial<TouchVelocity>) {}
}

export class SetMouseVelocity {
  static readonly type = "[Engine Camera] Set Mouse Velocity";
  constructor(readonly velocity: Partial<MouseVelocity>) {}
}

export class SetKeyboardVelocity {
  static readonly type = "[Engine Camera] Set Keyboard Velocity";
  constructor(readonly velocity: Partial<KeyboardVelocity>) {}
}
