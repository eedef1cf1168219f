/*
 * Keeps a tree of transforms whose matrices are computed on demand. Changes only set flags: a
 * local change marks the node's own matrix, and the world flag spreads down to its descendants. An
 * update climbs to the ancestors first and recomputes just what is flagged. The opposite way,
 * setting a matrix splits it into position, rotation and scale. Tree links change in the parent
 * setter alone, through which adding, removing and destroying go.
 */
import { mat4, quat, vec3, type ReadonlyMat4 } from "gl-matrix";
import { EventEmitter } from "../core/event-emitter";
import type { TypedArray } from "../core/functions";
import {
  eulerZYXFromMatrix,
  getRotation,
  getTranslation,
  quatFromEulerZYX,
  setVectorOption,
  type VectorSource,
} from "../core/math";
import { ObservableArray } from "../core/observable-array";

export type RotationSource = "euler" | "quaternion";

export interface NodeConstraint {
  type: "copyPosition" | "copyRotation" | (string & {});
}

export interface SceneNodeOptions {
  name?: string;
  position?: VectorSource;
  origin?: VectorSource;
  scale?: VectorSource;
  /** Euler angles x, y, z in radians. */
  rotation?: VectorSource;
  quaternion?: ArrayLike<number> | { x: number; y: number; z: number; w: number };
  rotationSource?: RotationSource;
  constraints?: Iterable<NodeConstraint>;
  /** Existing arrays that the node uses as its storage. */
  arrays?: Partial<
    Record<
      "position" | "origin" | "scale" | "quaternion" | "rotation" | "matrix" | "worldMatrix",
      TypedArray | number[]
    >
  >;
}

/**
 * Scratch matrix shared by all nodes; its content means nothing outside `setWorldMatrix`.
 */
const inverse = mat4.create();

/**
 * A placed thing in the tree under the engine's root. Nothing watches the vectors: whoever changes one in place
 * calls `dirtyMatrix`, and whoever reads a matrix between frames calls `updateWorldMatrix` first.
 */
export class SceneNode extends EventEmitter {
  name: string;
  readonly children = new Set<SceneNode>();
  readonly position: vec3;
  /** Pivot about which the node rotates and scales. */
  readonly origin: vec3;
  readonly scale: vec3;
  readonly quaternion: quat;
  /** The same rotation as angles of Rz(z)·Ry(y)·Rx(x). */
  readonly rotation: vec3;
  readonly matrix: mat4;
  readonly worldMatrix: mat4;

  private parentNode: SceneNode | undefined;
  private source: RotationSource;
  private localDirty = true;
  /**
   * While this is set, it is set on all descendants too. `dirtyWorldMatrix` relies on that to stop
   * early, and updating ancestors first keeps it true.
   */
  private worldDirty = true;
  private announcement: { readonly node: SceneNode } | undefined;
  private constraintList: ObservableArray<NodeConstraint> | undefined;

  constructor(options: SceneNodeOptions = {}) {
    super();
    const { arrays } = options;
    this.name = options.name ?? "";
    this.position = (arrays?.position as vec3) ?? vec3.create();
    this.origin = (arrays?.origin as vec3) ?? vec3.create();
    this.scale = (arrays?.scale as vec3) ?? vec3.create();
    this.rotation = (arrays?.rotation as vec3) ?? vec3.create();
    this.quaternion = (arrays?.quaternion as quat) ?? quat.create();
    this.matrix = (arrays?.matrix as mat4) ?? mat4.create();
    this.worldMatrix = (arrays?.worldMatrix as mat4) ?? mat4.create();
    // These four vectors are overwritten even when the caller supplied the arrays, with 1 as the
    // starting value for scale and 0 for the others. A supplied quaternion array keeps its content
    // unless a quaternion option is given.
    placeVector(this.position, options.position, 0);
    placeVector(this.origin, options.origin, 0);
    placeVector(this.scale, options.scale, 1);
    placeVector(this.rotation, options.rotation, 0);
    if (options.quaternion) setQuaternion(this.quaternion, options.quaternion);
    // Angles lead only when they come without a quaternion; with both or neither, the quaternion
    // leads.
    this.source = options.rotationSource ?? (options.rotation && !options.quaternion ? "euler" : "quaternion");
    if (options.constraints) this.constraintList = this.watchConstraints(options.constraints);
  }

  get parent(): SceneNode | undefined {
    return this.parentNode;
  }

  set parent(parent: SceneNode | undefined) {
    const previous = this.parentNode;
    // Turns null into undefined, so that clearing an absent parent counts as no change.
    parent ??= undefined;
    if (parent === previous) return;
    previous?.children.delete(this);
    parent?.children.add(this);
    // Both child sets and the link are final before the first event, so listeners see the finished
    // tree. The new parent's "add" must precede the child's "parent": SceneGraphMonitor has then
    // already met the new place when it decides whether the node left.
    this.parentNode = parent;
    previous?.emit("remove", { node: previous, child: this });
    parent?.emit("add", { node: parent, child: this });
    this.emit("parent", { node: this, parent });
    this.dirtyWorldMatrix();
  }

  get rotationSource(): RotationSource {
    return this.source;
  }

  set rotationSource(source: RotationSource) {
    if (source === this.source) return;
    this.source = source;
    this.dirtyMatrix();
  }

  /** Followed each frame by the constraints updater. */
  get constraints(): ObservableArray<NodeConstraint> {
    return (this.constraintList ??= this.watchConstraints([]));
  }

  /** Asks without making the list: most nodes never have one. */
  get hasConstraints(): boolean {
    return (this.constraintList?.length ?? 0) > 0;
  }

  get matrixDirty(): boolean {
    return this.localDirty;
  }

  get worldMatrixDirty(): boolean {
    return this.worldDirty;
  }

  get dirty(): boolean {
    return this.localDirty || this.worldDirty;
  }

  add(child: SceneNode | undefined): void {
    if (child && !this.children.has(child)) child.parent = this;
  }

  remove(child: SceneNode | undefined): void {
    if (child && this.children.has(child)) child.parent = undefined;
  }

  dirtyMatrix(): void {
    this.localDirty = true;
    this.dirtyWorldMatrix();
  }

  dirtyWorldMatrix(): void {
    // A dirty node has dirty descendants, so the walk can end here. Repeated changes between two
    // updates cost one walk and one event.
    if (this.worldDirty) return;
    this.worldDirty = true;
    if (this.children.size > 0) for (const child of this.children) child.dirtyWorldMatrix();
    this.announce("dirty");
  }

  updateMatrix(): void {
    if (!this.localDirty) return;
    const { matrix, position, origin, scale, quaternion, rotation } = this;
    // The leading form overwrites the other, so a change written to the form that doesn't lead is
    // lost at the next rebuild.
    if (this.source === "euler") quatFromEulerZYX(quaternion, rotation[0], rotation[1], rotation[2]);
    mat4.fromRotationTranslationScaleOrigin(matrix, quaternion, position, scale, origin);
    // The angles are read from the finished matrix to keep them in step with the quaternion.
    if (this.source === "quaternion") eulerZYXFromMatrix(rotation, matrix);
    this.localDirty = false;
    this.announce("updateMatrix");
  }

  /** `after` runs between the computation and its event, for what derives from the world matrix. */
  updateWorldMatrix(after?: () => void): void {
    this.updateMatrix();
    if (!this.worldDirty) return;
    const parent = this.parentNode;
    if (parent) {
      // Must come before the multiplication, as the parent's world matrix may be out of date as
      // well.
      parent.updateWorldMatrix();
      mat4.multiply(this.worldMatrix, parent.worldMatrix, this.matrix);
    } else {
      mat4.copy(this.worldMatrix, this.matrix);
    }
    this.deriveFromWorldMatrix();
    after?.();
    // Cleared after the derived values are done. Neither the hook nor `after` may move this node:
    // the flag is still set while they run, so their change would be dropped here.
    this.worldDirty = false;
    this.announce("updateWorldMatrix");
  }

  setMatrix(matrix: ReadonlyMat4): void {
    // `setWorldMatrix` passes the node's own matrix, already filled in, which needs no copy.
    if (matrix !== this.matrix) mat4.copy(this.matrix, matrix);
    getTranslation(this.position, this.matrix, this.origin);
    getRotation(this.quaternion, this.matrix);
    eulerZYXFromMatrix(this.rotation, this.matrix);
    mat4.getScaling(this.scale, this.matrix);
    // The matrix stays as given instead of being rebuilt from its parts. A shear, which the parts
    // can't hold, therefore lasts only until the next `dirtyMatrix`.
    this.localDirty = false;
    this.dirtyWorldMatrix();
  }

  setWorldMatrix(matrix: ReadonlyMat4): void {
    if (matrix !== this.worldMatrix) mat4.copy(this.worldMatrix, matrix);
    const parent = this.parentNode;
    if (parent) {
      parent.updateWorldMatrix();
      // A parent scaled to 0 on an axis has no inverse. The identity then stands in, and the local
      // matrix becomes equal to the requested world matrix.
      if (!mat4.invert(inverse, parent.worldMatrix)) mat4.identity(inverse);
      mat4.multiply(this.matrix, inverse, this.worldMatrix);
    } else {
      mat4.copy(this.matrix, this.worldMatrix);
    }
    this.setMatrix(this.matrix);
  }

  /** Detaches the node and its children; the children live on. */
  override destroy(): void {
    this.parent = undefined;
    // Walks a copy, since each detachment takes the child out of the set.
    for (const child of [...this.children]) child.parent = undefined;
    this.announce("destroy");
    this.constraintList?.destroy();
    super.destroy();
  }

  /** For subclasses: updates values derived from the world matrix, before the event is emitted. */
  protected deriveFromWorldMatrix(): void {}

  /** Emits an event whose payload is just this node, made once and only when there is a listener. */
  protected announce(name: string): void {
    // The payload object is reused for later events, so listeners must not change it.
    if (this.hasListeners(name)) this.emit(name, (this.announcement ??= { node: this }));
  }

  private watchConstraints(items: Iterable<NodeConstraint>): ObservableArray<NodeConstraint> {
    const list = new ObservableArray(items);
    list.on("change", () => this.emit("change", { node: this, property: "constraints" }));
    return list;
  }
}

/** Visits the node, then each child's subtree in child order. */
export function traverseSceneNodes(node: SceneNode, visit: (node: SceneNode) => void): void {
  // The node comes before its children are read, so children that the visitor adds to it are
  // visited too.
  visit(node);
  for (const child of node.children) traverseSceneNodes(child, visit);
}

function placeVector(out: vec3, source: VectorSource | undefined, initial: number): void {
  vec3.set(out, initial, initial, initial);
  setVectorOption(out, source);
}

function setQuaternion(out: quat, source: NonNullable<SceneNodeOptions["quaternion"]>): void {
  // Arrays have no "x" property, which tells them from objects with named parts.
  if ("x" in source) quat.set(out, source.x, source.y, source.z, source.w);
  else quat.set(out, source[0], source[1], source[2], source[3]);
}
