/*
 * Works out where the model stands when no anchor can hold it, and finds a floor to measure from.
 * The chapter's camera is converted to scene units first, and its eye and look points then give
 * the turn, distance and height of the model.
 */
import type { KestrovaneEngine } from "@engine";
import type { CameraLocation, Point } from "../camera/camera.records";
import { SCENE_SCALE } from "../units";

const EYE_HEIGHT = 1.6;
const MIN_DISTANCE = 0.6;

interface CameraDefinitions {
  jumpTo?: CameraLocation;
  flyTo?: CameraLocation;
  camera?: CameraLocation;
}

export interface SceneBox {
  min: ArrayLike<number>;
  max: ArrayLike<number>;
}

export interface ModelPlacement {
  position: Point;
  /** rotation about the vertical axis */
  orientation: { x: 0; y: number; z: 0; w: number };
}

/** Puts the model in front of the user, turned as the chapter's camera sees it; lengths in scene units. */
export function placeModel(eye: Point, look: Point, { min, max }: SceneBox, isOnScreen: boolean): ModelPlacement {
  const [dx, dz] = [eye.x - look.x, eye.z - look.z];
  // Turns the side that the camera sees towards the user. With the eye 3 to the +x side of the
  // look point, atan2(3, 0) is 90°, so the yaw is -90° and the model's +x side faces +z, where the
  // user stands.
  const yaw = -Math.atan2(dx, dz);
  const diagonal = Math.hypot(max[0] - min[0], max[1] - min[1], max[2] - min[2]);
  // The largest wins: a box of 3 × 4 × 12 has a diagonal of 13, so 7.8 beats a camera 5 away.
  const distance = Math.max(MIN_DISTANCE, 0.6 * diagonal, Math.hypot(dx, dz));
  // Brings the camera's eye to standing height, but never sinks the box below the floor. An eye at
  // 1 lifts the model by 0.6; an eye at 2 would give -0.4, and a box that starts at 0 keeps it at
  // 0.
  const y = Math.max(isOnScreen ? 0 : EYE_HEIGHT - eye.y, -min[1]);
  return {
    position: { x: 0, y, z: -distance },
    orientation: { x: 0, y: Math.sin(yaw / 2), z: 0, w: Math.cos(yaw / 2) },
  };
}

function toScene({ x, y, z }: Point): Point {
  return { x: x * SCENE_SCALE, y: y * SCENE_SCALE, z: z * SCENE_SCALE };
}

/** Eye and look point of the active chapter, in scene units. */
export function getChapterView({ story }: KestrovaneEngine): { eye: Point; look: Point } {
  const chapter = story?.activeChapter?.definition as CameraDefinitions | undefined;
  const fallback = (story?.module as CameraDefinitions | undefined)?.camera;
  const camera = chapter?.jumpTo ?? chapter?.flyTo ?? fallback;
  const origin = { x: 0, y: 0, z: 0 };
  // Eye and look fall back separately, and both end at the origin when no camera is defined.
  return {
    eye: toScene(camera?.eye ?? fallback?.eye ?? origin),
    look: toScene(camera?.look ?? fallback?.look ?? origin),
  };
}

export async function requestFloorSpace(session: XRSession): Promise<XRReferenceSpace> {
  try {
    // The await matters: without it a rejection would pass the catch and "local-floor" would never
    // be tried.
    return await session.requestReferenceSpace("bounded-floor");
  } catch {
    return session.requestReferenceSpace("local-floor");
  }
}
