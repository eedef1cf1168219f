/*
 * Turns scene nodes towards points in world space and keeps a camera's projection matrix and
 * inverse world matrix. The look-at is worked out in world space, then the parent's transform is
 * taken out of it, because a node's quaternion is relative to its parent. Projection is lazy: a
 * change marks it stale, and `updateProjectionMatrix` has the subclass fill the matrix. The
 * module-level vectors and matrices are scratch space shared by all calls, so their contents hold
 * for one call at most.
 */
import { mat4, quat, vec3, type ReadonlyVec3 } from "gl-matrix";
import { EPSILON } from "../core/constants";
import { eulerZYXFromMatrix, getRotation, setVectorOption, type VectorSource } from "../core/math";
import { SceneNode, type SceneNodeOptions } from "./scene-node";

/**
 * `usableUp` reads `eye` without taking it as a parameter, so `objectLookAt` must fill it first.
 */
const eye = vec3.create();
const direction = vec3.create();
const side = vec3.create();
const spareUp = vec3.create();
const lookMatrix = mat4.create();
const parentInverse = mat4.create();

/** `up`, or another axis when the view runs along it: the look-at matrix would be degenerate. */
function usableUp(target: ReadonlyVec3, up: ReadonlyVec3): ReadonlyVec3 {
  vec3.normalize(direction, vec3.subtract(direction, target, eye));
  // With a unit direction, the cross product is as long as `up` times the sine of the angle
  // between them: near zero when they are parallel or `up` itself is zero. The length is squared,
  // so the limit is too.
  if (vec3.squaredLength(vec3.cross(side, up, direction)) > EPSILON * EPSILON) return up;
  // Looking straight down, (0, −1, 0) has z 0 and gets (0, 0, −1). Looking along z that axis would
  // be parallel again, so y takes its place.
  return Math.abs(direction[2]) < 0.9 ? vec3.set(spareUp, 0, 0, -1) : vec3.set(spareUp, 0, 1, 0);
}

/**
 * Turns a node so that its −z axis points at a world-space point and its y axis towards `up`.
 * A node that stands on the point keeps its turn.
 */
export function objectLookAt(node: SceneNode, target: ReadonlyVec3, up: ReadonlyVec3): void {
  node.updateWorldMatrix();
  const parent = node.parent;
  // This sum is in the parent's space, and the parent's world matrix then takes it to world space.
  // For a root node the two are the same.
  vec3.add(eye, node.position, node.origin);
  if (parent) vec3.transformMat4(eye, eye, parent.worldMatrix);
  if (vec3.exactEquals(eye, target)) return;
  mat4.targetTo(lookMatrix, eye, target, usableUp(target, up));
  // The inverse goes on the left to turn a world matrix into a local one. If the parent has none,
  // for example with a scale of 0, `invert` returns null and the world-space turn is used as it
  // is.
  if (parent && mat4.invert(parentInverse, parent.worldMatrix)) mat4.multiply(lookMatrix, parentInverse, lookMatrix);
  getRotation(node.quaternion, lookMatrix);
  quat.normalize(node.quaternion, node.quaternion);
  if (node.rotationSource === "euler") eulerZYXFromMatrix(node.rotation, lookMatrix);
  node.dirtyMatrix();
  node.updateWorldMatrix();
}

/**
 * Separate from `eye`, which `objectLookAt` overwrites while it still needs the target.
 */
const targetPosition = vec3.create();

/** `objectLookAt` towards another node. */
export function lookAtObject(node: SceneNode, target: SceneNode, up: ReadonlyVec3): void {
  if (target.parent) {
    target.updateWorldMatrix();
    mat4.getTranslation(targetPosition, target.worldMatrix);
  } else {
    vec3.copy(targetPosition, target.position);
  }
  objectLookAt(node, targetPosition, up);
}

export interface CameraOptions extends SceneNodeOptions {
  up?: VectorSource;
  near?: number;
  far?: number;
}

/** A viewpoint that looks along its −z axis. Whoever changes a projection setting calls `dirtyProjection`. */
export class CameraNode extends SceneNode {
  readonly up: vec3 = vec3.fromValues(0, 1, 0);
  near: number;
  far: number;
  /**
   * Identity until the first `updateProjectionMatrix`, and out of date while `projectionDirty` is
   * true.
   */
  readonly projectionMatrix: mat4 = mat4.create();
  /** Kept in step with `worldMatrix`. */
  readonly worldMatrixInverse: mat4 = mat4.create();
  /**
   * Starts true so that the first update builds the matrix. The constructor would be too early, as
   * a subclass sets the fields that `buildProjection` reads after `super` returns.
   */
  private projectionStale = true;

  constructor(options: CameraOptions = {}) {
    super(options);
    setVectorOption(this.up, options.up);
    this.near = options.near ?? 0.5;
    this.far = options.far ?? 100;
  }

  get projectionDirty(): boolean {
    return this.projectionStale;
  }

  override get dirty(): boolean {
    return this.projectionStale || super.dirty;
  }

  dirtyProjection(): void {
    // Read before the flag is set, because `dirty` includes it. Several changes in a row thus emit
    // one event, and a camera that is already dirty emits none.
    const wasClean = !this.dirty;
    this.projectionStale = true;
    if (wasClean) this.emit("dirty", { node: this });
  }

  updateProjectionMatrix(): void {
    if (!this.projectionStale) return;
    this.buildProjection(this.projectionMatrix);
    this.projectionStale = false;
  }

  lookAt(target: ReadonlyVec3): void {
    objectLookAt(this, target, this.up);
  }

  override updateWorldMatrix(after?: () => void): void {
    // The caller's callback waits in a field while the base class is given `refreshInverse`, so
    // that it finds the inverse already matching the new world matrix.
    this.afterUpdate = after;
    super.updateWorldMatrix(this.refreshInverse);
    this.afterUpdate = undefined;
  }

  /** Writes the projection of the current settings; the base class has none. */
  protected buildProjection(_out: mat4): void {}

  private afterUpdate: (() => void) | undefined;
  private readonly refreshInverse = (): void => {
    // A world matrix without an inverse leaves the previous inverse in place, since `invert` then
    // returns before writing.
    mat4.invert(this.worldMatrixInverse, this.worldMatrix);
    this.afterUpdate?.();
  };
}

export interface PerspectiveCameraOptions extends CameraOptions {
  aspect?: number;
  fov?: number;
}

/**
 * A new `aspect`, say 1 instead of 2 after a resize, reaches the matrix only through
 * `dirtyProjection` and the next `updateProjectionMatrix`.
 */
export class PerspectiveCameraNode extends CameraNode {
  /** Width divided by height. */
  aspect: number;
  /** Vertical field of view in radians. */
  fov: number;

  constructor(options: PerspectiveCameraOptions = {}) {
    super(options);
    this.aspect = options.aspect ?? 1;
    this.fov = options.fov ?? Math.PI / 6;
  }

  protected override buildProjection(out: mat4): void {
    mat4.perspective(out, this.fov, this.aspect, this.near, this.far);
  }
}

export interface OrthographicCameraOptions extends CameraOptions {
  left?: number;
  right?: number;
  top?: number;
  bottom?: number;
}

export class OrthographicCameraNode extends CameraNode {
  left: number;
  right: number;
  top: number;
  bottom: number;

  constructor(options: OrthographicCameraOptions = {}) {
    super(options);
    this.left = options.left ?? -1;
    this.right = options.right ?? 1;
    this.top = options.top ?? 1;
    this.bottom = options.bottom ?? -1;
  }

  protected override buildProjection(out: mat4): void {
    // `ortho` takes bottom before top; swapping them would turn the picture upside down.
    mat4.ortho(out, this.left, this.right, this.bottom, this.top, this.near, this.far);
  }
}
