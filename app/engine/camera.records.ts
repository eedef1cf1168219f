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
