/*
 * Holds a camera's position and target in world space and keeps the scene node in step with them.
 * A move alters these vectors, brings the distance within its limits where it may have changed,
 * and writes the node: placeNode converts the point to the parent's space, lookAt turns the
 * camera. The up vector is the node's own, so there is no second copy to keep equal. The scratch
 * vectors are shared by all instances, and nothing in them may be relied on after a call.
 */
import { mat4, quat, vec3, type ReadonlyVec3 } from "gl-matrix";
import type { CameraNode } from "../cameras";
import { KESTROVANE_SCENE_SCALE } from "../../core/constants";
import { clamp, getTranslation, setVectorOption, type VectorSource } from "../../core/math";

export interface CameraControllerOptions {
  distance?: number;
  minDistance?: number;
  maxDistance?: number;
  dollyScale?: number;
  position?: VectorSource;
  target?: VectorSource;
  up?: VectorSource;
  center?: VectorSource;
}

const Y_AXIS: ReadonlyVec3 = [0, 1, 0];

const toPosition = vec3.create();
const toTarget = vec3.create();
const axis = vec3.create();
const offset = vec3.create();
const point = vec3.create();
const tilt = quat.create();
const turn = quat.create();
const inverse = mat4.create();

/** Orbits, pans and dollies a camera around a target; world coordinates in engine units, angles in radians. */
export class CameraController {
  readonly position = vec3.create();
  readonly target = vec3.create();
  /** What the camera orbits around; callers write into it. */
  readonly center = vec3.create();
  dollyScale: number;
  private distanceValue: number;
  private minValue: number;
  private maxValue: number;

  constructor(
    readonly camera: CameraNode,
    options: CameraControllerOptions = {},
  ) {
    this.distanceValue = options.distance ?? 80 * KESTROVANE_SCENE_SCALE;
    this.minValue = options.minDistance ?? 0.01 * KESTROVANE_SCENE_SCALE;
    this.maxValue = options.maxDistance ?? 150 * KESTROVANE_SCENE_SCALE;
    this.dollyScale = options.dollyScale ?? 24 * KESTROVANE_SCENE_SCALE;
    camera.updateWorldMatrix();
    if (options.up) {
      setVectorOption(camera.up, options.up);
      vec3.normalize(camera.up, camera.up);
    }
    if (options.position) {
      setVectorOption(this.position, options.position);
      this.placeCamera();
    } else {
      getTranslation(this.position, camera.worldMatrix);
    }
    if (options.target) {
      setVectorOption(this.target, options.target);
      camera.lookAt(this.target);
      // With a target given, the measured distance takes the place of options.distance.
      this.distanceValue = vec3.distance(this.position, this.target);
    } else {
      vec3.transformMat4(this.target, [0, 0, -1], camera.worldMatrix);
      vec3.scale(this.target, vec3.normalize(this.target, this.target), this.distanceValue);
    }
    // A copy: later changes of the target leave the centre where it is, so orbit keeps turning
    // about the old point until a caller writes a new one.
    vec3.copy(this.center, this.target);
    setVectorOption(this.center, options.center);
  }

  /** The camera's own vector. */
  get up(): vec3 {
    return this.camera.up;
  }

  /** From position to target; stays within the limits. */
  get distance(): number {
    return this.distanceValue;
  }

  set distance(value: number) {
    const distance = clamp(value, this.minValue, this.maxValue);
    // An unchanged value ends here, so the setters of the limits can assign the distance to itself
    // and move the camera only when it falls outside. With a maximum of 3, a 5 goes on as 3. The
    // direction from the target stays, which is why no lookAt follows.
    if (distance === this.distanceValue || Number.isNaN(distance)) return;
    this.distanceValue = distance;
    vec3.subtract(offset, this.position, this.target);
    vec3.normalize(offset, offset);
    vec3.scaleAndAdd(this.position, this.target, offset, distance);
    this.placeCamera();
  }

  get minDistance(): number {
    return this.minValue;
  }

  set minDistance(value: number) {
    this.minValue = value;
    this.distance = this.distanceValue;
  }

  get maxDistance(): number {
    return this.maxValue;
  }

  set maxDistance(value: number) {
    this.maxValue = value;
    this.distance = this.distanceValue;
  }

  /** 1 at the closest, 0 at the farthest. */
  get zoom(): number {
    return 1 - (this.distanceValue - this.minValue) / (this.maxValue - this.minValue);
  }

  set zoom(zoom: number) {
    this.distance = this.minValue + (1 - zoom) * (this.maxValue - this.minValue);
  }

  /** Swings position and target around the centre: `first` tilts, `second` turns about the vertical. */
  orbit(first = 0, second = 0): void {
    if (first === 0 && second === 0) return;
    const { center, up } = this;
    vec3.subtract(toPosition, this.position, center);
    vec3.subtract(toTarget, this.target, center);
    // The centre cancels out, which leaves the view direction. The cross product of up with it
    // points to the camera's left, so a positive tilt lifts the camera.
    vec3.normalize(axis, vec3.subtract(axis, toTarget, toPosition));
    vec3.normalize(axis, vec3.cross(axis, up, axis));
    quat.setAxisAngle(tilt, axis, first);
    // With up pointing down the turn is reversed, so the picture still moves the same way; an up
    // vector that lies flat counts as upright.
    quat.setAxisAngle(turn, Y_AXIS, (Math.sign(up[1]) || 1) * second);
    // The tilt applies first, then the turn. When the view runs along up, the axis is zero and the
    // tilt isn't a unit quaternion; normalizing the product leaves the turn alone.
    quat.multiply(turn, turn, tilt);
    quat.normalize(turn, turn);
    vec3.add(this.position, center, vec3.transformQuat(toPosition, toPosition, turn));
    vec3.add(this.target, center, vec3.transformQuat(toTarget, toTarget, turn));
    vec3.normalize(up, vec3.transformQuat(up, up, turn));
    this.placeAndLook();
  }

  /** Moves position and target together: sideways, along `up`, and forward. */
  pan(dx: number, dy: number, dz = 0): void {
    if (dx === 0 && dy === 0 && dz === 0) return;
    vec3.subtract(toPosition, this.position, this.target);
    // Points to the picture's left: from [0, 0, 1] with up along y it is [-1, 0, 0], so a positive
    // dx takes the camera left. Both points shift alike, so the distance stays and needs no new
    // limit.
    vec3.normalize(axis, vec3.cross(axis, toPosition, this.up));
    vec3.scale(offset, axis, dx);
    vec3.scaleAndAdd(offset, offset, this.up, dy);
    vec3.scaleAndAdd(offset, offset, vec3.normalize(toPosition, toPosition), -dz);
    vec3.add(this.position, this.position, offset);
    vec3.add(this.target, this.target, offset);
    this.placeAndLook();
  }

  /** Moves away for positive amounts, faster the farther the camera is. */
  dolly(amount = 0): void {
    if (amount === 0) return;
    const { distanceValue: distance, minValue, maxValue } = this;
    // With the default options the scene scale cancels out and a step is 0.16 of the distance per
    // unit: from 50, an amount of 1 leads to 58. If either limit is zero, the amount is taken as a
    // plain distance.
    const step = minValue && maxValue ? (amount * distance * this.dollyScale) / maxValue : amount;
    // A step inwards past the target gives a negative sum; its size is used, so the camera stays
    // on its side.
    this.distance = Math.abs(distance + step);
  }

  setPosition(x: number, y: number, z: number): void;
  setPosition(position: ReadonlyVec3): void;
  setPosition(x: number | ReadonlyVec3, y = 0, z = 0): void {
    setPoint(this.position, x, y, z);
    // The order matters: measure gives limitDistance the true distance, and placeCamera is needed
    // because limitDistance writes nothing when that lies within the limits.
    this.measure();
    this.placeCamera();
    this.limitDistance();
    this.camera.lookAt(this.target);
  }

  setTarget(x: number, y: number, z: number): void;
  setTarget(target: ReadonlyVec3): void;
  setTarget(x: number | ReadonlyVec3, y = 0, z = 0): void {
    setPoint(this.target, x, y, z);
    // The position stays unless the new target puts it outside the limits; then it slides along
    // the line between the two.
    this.measure();
    this.limitDistance();
    this.camera.lookAt(this.target);
  }

  setUp(x: number, y: number, z: number): void;
  setUp(up: ReadonlyVec3): void;
  setUp(x: number | ReadonlyVec3, y = 0, z = 0): void {
    setPoint(this.up, x, y, z);
    this.camera.lookAt(this.target);
  }

  setCamera(position: ReadonlyVec3, target: ReadonlyVec3, up?: ReadonlyVec3): void {
    vec3.copy(this.position, position);
    vec3.copy(this.target, target);
    if (up) vec3.copy(this.up, up);
    this.measure();
    this.placeCamera();
    this.limitDistance();
    this.camera.lookAt(this.target);
  }

  private measure(): void {
    this.distanceValue = vec3.distance(this.position, this.target);
  }

  private limitDistance(): void {
    this.distance = this.distanceValue;
  }

  private placeAndLook(): void {
    this.placeCamera();
    this.camera.lookAt(this.target);
  }

  private placeCamera(): void {
    placeNode(this.camera, this.position);
  }
}

function setPoint(out: vec3, x: number | ReadonlyVec3, y: number, z: number): void {
  if (typeof x === "number") vec3.set(out, x, y, z);
  else vec3.copy(out, x);
}

/** Moves a camera to a world-space point without touching its turn. */
export function placeNode(camera: CameraNode, worldPoint: ReadonlyVec3): void {
  const { parent } = camera;
  vec3.copy(point, worldPoint);
  if (parent) {
    parent.updateWorldMatrix();
    // Under a parent at [5, 0, 0], the world point [0, 0, 1] becomes [-5, 0, 1]. A matrix without
    // an inverse, as from a scale of 0, leaves the point unconverted.
    if (mat4.invert(inverse, parent.worldMatrix)) vec3.transformMat4(point, point, inverse);
  }
  vec3.subtract(camera.position, point, camera.origin);
  camera.dirtyMatrix();
}
