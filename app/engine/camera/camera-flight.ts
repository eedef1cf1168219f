import { type BoundaryBox, boundaryToBox, easeOutQuart, vectorDistance, vectorMidpoint } from "./boundary";
import { normalizeVector, toPoint, toVector } from "./camera-points";
import type { BoundaryModel, CameraLocation, Point } from "./camera.records";

export interface FramingOptions {
  /** 0 to 1 */
  backOff: number;
  stopFOV: number;
  dist: number;
}

export const framingDefaults: FramingOptions = { backOff: 0, stopFOV: 55, dist: 2.5 };

/** How far from a box's centre the camera stands to show the whole box. */
export function framingDistance(
  { min, max }: BoundaryBox,
  lookLength: number,
  options: Partial<FramingOptions> = {},
): number {
  const { backOff, stopFOV, dist } = { ...framingDefaults, ...options };
  const closeness = 1 - Math.min(Math.max(backOff, 0), 1);
  // The half angle goes in as it is, not in radians: cameras saved over the years were framed this way.
  const reach = vectorDistance(min, max) / (1 + 0.8 * closeness) / Math.tan(stopFOV / 2);
  return (Math.abs(reach) / lookLength) * dist;
}

/** The camera that shows the boundary from the same side as the given one. */
export function frameBoundary(
  { eye, look }: CameraLocation,
  boundary: BoundaryModel,
  options?: Partial<FramingOptions>,
): CameraLocation {
  const box = boundaryToBox(boundary);
  const direction = normalizeVector([eye.x - look.x, eye.y - look.y, eye.z - look.z]);
  const distance = framingDistance(box, Math.hypot(...direction), options);
  const center = vectorMidpoint(box.min, box.max);
  const [x, y, z] = center.map((value, axis) => value + direction[axis] * distance);
  return { eye: { x, y, z }, look: toPoint(center), up: { x: 0, y: 1, z: 0 } };
}

/**
 * How much farther away a camera must stand so that the edges of the canvas don't cut the boundary off. Both halves are
 * those of the canvas at a distance of 1.
 */
export function getNarrowStep(
  { eye, look }: CameraLocation,
  boundary: BoundaryModel,
  halfWidth: number,
  halfHeight: number,
): number {
  const way = [eye.x - look.x, eye.y - look.y, eye.z - look.z];
  const { min, max } = boundaryToBox(boundary);
  const [width, height, depth] = max.map((value, axis) => (value - min[axis]) / 2);
  const [x, y, z] = normalizeVector(way).map(Math.abs);
  // Of the corners that are farthest to the side, the nearest.
  const side = (z * width + x * depth) / (Math.hypot(x, z) || 1);
  const front = Math.abs(x * width - z * depth) + y * height;
  return Math.max(front + Math.max(side / halfWidth, height / halfHeight) - Math.hypot(...way), 0);
}

export interface FlightOptions extends Partial<FramingOptions> {
  targetCamera?: CameraLocation;
  targetBoundary?: BoundaryModel;
  /** seconds; by distance when absent or 0 */
  animationDuration?: number;
  velocity?: number;
  onComplete: () => void;
}

/** Model units per second. */
const FLIGHT_SPEED = 200;

function between(from: Point, to: Point, share: number): Point {
  return {
    x: from.x + share * (to.x - from.x),
    y: from.y + share * (to.y - from.y),
    z: from.z + share * (to.z - from.z),
  };
}

/** One animated move from the present camera to another. */
export class CameraFlight {
  /** May be replaced while the flight is under way. */
  target: CameraLocation;
  /** milliseconds */
  readonly duration: number;
  private start?: number;
  private done = false;

  constructor(
    private readonly initial: CameraLocation,
    private readonly options: FlightOptions,
  ) {
    const { targetCamera, targetBoundary, animationDuration, velocity } = options;
    this.target = targetCamera ?? (targetBoundary ? frameBoundary(initial, targetBoundary, options) : initial);
    const way = Math.max(
      vectorDistance(toVector(initial.look), toVector(this.target.look)),
      vectorDistance(toVector(initial.eye), toVector(this.target.eye)),
    );
    this.duration = 1000 * (animationDuration || way / (FLIGHT_SPEED * (velocity || 1)) + 1);
  }

  update(now: number, setCamera: (camera: CameraLocation) => void): void {
    this.start ??= now;
    if (this.done) return;
    const { initial, target, duration, start } = this;
    if (now > start + duration) {
      setCamera(target);
      this.done = true;
      this.options.onComplete();
      return;
    }
    const share = easeOutQuart((now - start) / duration, 0, 1);
    setCamera({
      eye: between(initial.eye, target.eye, share),
      look: between(initial.look, target.look, share),
      up: target.up,
    });
  }
}
