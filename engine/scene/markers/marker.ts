/*
 * Keeps a world-space point attached to an anatomy object, either fixed in the object's frame or
 * lying on one triangle of its mesh. The constructor checks the options, then binds to the node or
 * mesh at once or waits for the events that make it possible. After that, events only mark the
 * marker as outdated or recompute its visibility. The position is worked out in `update`, which
 * does nothing while the marker is hidden or up to date. All subscriptions go through `listen`, so
 * `destroy` can end them, including those still waiting.
 */
import { mat4, vec3, type ReadonlyMat4, type ReadonlyVec3 } from "gl-matrix";
import type { KestrovaneAnatomyObject } from "../story/anatomy-object";
import type { KestrovaneChapter } from "../story/chapter";
import type { AnatomyMesh } from "../story/renderable";
import { cartesianCoord, getTrianglePositions, triangleNormal } from "../picking/triangles";

export type MarkerTracking = "object" | "primitive";

export interface MarkerOptions {
  object: KestrovaneAnatomyObject;
  /** A point in the object's frame, or a point on one triangle of its surface. */
  trackingMode: MarkerTracking;
  worldPosition?: ReadonlyVec3;
  renderableIndex?: number;
  /** Position of the triangle's first index in the geometry's index list. */
  primitiveIndex?: number;
  variantIndex?: number;
  /** Weights of the triangle's corners. */
  barycenter?: ReadonlyVec3;
  title?: string;
  shown?: boolean;
}

function checkOptions(
  options: Required<Pick<MarkerOptions, "renderableIndex" | "primitiveIndex" | "variantIndex">> & MarkerOptions,
): void {
  const { trackingMode, object, renderableIndex, primitiveIndex, variantIndex, barycenter, worldPosition } = options;
  if (trackingMode === "primitive") {
    // Written as a negated comparison so that NaN is refused too. The constructor turns a missing
    // index into −1, which ends up here as well.
    if (!(renderableIndex >= 0)) throw new Error("Primitive-tracked marker must have a renderableIndex >= 0.");
    if (!(primitiveIndex >= 0)) throw new Error("Primitive-tracked marker must have a primitiveIndex >= 0.");
    if (!(variantIndex >= 0)) throw new Error("Primitive-tracked marker must have a variantIndex >= 0.");
    if (!(variantIndex < object.variantCount))
      throw new Error("Primitive-tracked marker must have a variantIndex < object variant count.");
    if (!barycenter) throw new Error("Primitive-tracked marker must have a barycenter.");
  } else if (trackingMode !== "object") {
    throw new Error(`Unknown marker tracking mode: ${String(trackingMode)}`);
  } else if (!worldPosition) {
    throw new Error("Object-tracked marker must have a position.");
  }
}

/**
 * Scratch storage shared by all markers. Its content holds only within one synchronous calculation
 * and must not be kept.
 */
const inverse = mat4.create();
const corners = [vec3.create(), vec3.create(), vec3.create()] as const;

/** A point that stays with an anatomy object as it moves and changes its shape. */
export class KestrovaneMarker {
  title: string;
  readonly trackingMode: MarkerTracking;
  readonly anatomyObject: KestrovaneAnatomyObject;
  readonly renderableIndex: number;
  readonly primitiveIndex: number;
  readonly variantIndex: number;
  readonly barycenter: ReadonlyVec3 | undefined;
  /** World space, as of the last `update`. */
  readonly position = vec3.create();
  /** The surface's normal, for a marker on a surface. */
  readonly direction = vec3.fromValues(0, 0, 1);

  /**
   * What the caller wishes; `isVisible` is the outcome once the object, the chapter and the mesh
   * have had their say.
   */
  private shownValue: boolean;
  private isVisible = false;
  private dirty = true;
  /**
   * Stays undefined until a surface marker is bound, and for good when tracking the object.
   */
  private mesh: AnatomyMesh | undefined;
  private readonly localPoint = vec3.create();
  /** What ends the subscriptions, in the order they were made. */
  private readonly endings = new Set<() => void>();

  constructor(
    private readonly chapter: KestrovaneChapter,
    options: MarkerOptions,
  ) {
    const { renderableIndex = -1, primitiveIndex = -1, variantIndex = 0 } = options;
    checkOptions({ ...options, renderableIndex, primitiveIndex, variantIndex });
    this.title = options.title ?? "";
    this.trackingMode = options.trackingMode;
    this.anatomyObject = options.object;
    this.renderableIndex = renderableIndex;
    this.primitiveIndex = primitiveIndex;
    this.variantIndex = variantIndex;
    // Has to be set before binding, which may succeed at once and then computes the visibility
    // from it.
    this.shownValue = options.shown ?? true;
    if (this.trackingMode === "primitive") {
      // Copied, so the caller may reuse the vector.
      this.barycenter = vec3.clone(options.barycenter!);
      this.bindToMesh();
    } else {
      this.bindToNode(options.worldPosition!);
    }
    this.listen(this.anatomyObject, "change", this.updateVisibility);
    this.listen(chapter, "activate", this.updateVisibility);
    this.listen(chapter, "deactivate", this.updateVisibility);
    this.updateVisibility();
    this.update();
  }

  get shown(): boolean {
    return this.shownValue;
  }

  set shown(shown: boolean) {
    if (shown === this.shownValue) return;
    this.shownValue = shown;
    this.updateVisibility();
  }

  get visible(): boolean {
    return this.isVisible;
  }

  update(): void {
    // A hidden marker stays marked, so its position may be old until it is visible again.
    if (!this.isVisible || !this.dirty) return;
    const node = this.trackingMode === "primitive" ? this.mesh : this.anatomyObject.sceneNode;
    node?.updateWorldMatrix();
    // Only now: the update of the matrix marks the marker once more.
    this.dirty = false;
    if (this.trackingMode === "primitive") this.followTriangle();
    else vec3.transformMat4(this.position, this.localPoint, this.anatomyObject.sceneNode.worldMatrix);
  }

  destroy(): void {
    for (const end of this.endings) end();
    this.endings.clear();
  }

  private followTriangle(): void {
    const { mesh } = this;
    if (!mesh) return;
    const [a, b, c] = corners;
    getTrianglePositions(mesh, this.primitiveIndex, a, b, c);
    // The corners go to world space before the normal is taken. That way the normal is right under
    // uneven scaling too, without a separate normal matrix.
    for (const corner of corners) vec3.transformMat4(corner, corner, mesh.worldMatrix as ReadonlyMat4);
    // The point is the weighted sum of the corners: weights of (0, 1, 0) give b, and a third each
    // gives the centre.
    cartesianCoord(this.position, this.barycenter!, a, b, c);
    // Mirroring turns the order of the corners round.
    if (mesh.reflected) triangleNormal(this.direction, c, b, a);
    else triangleNormal(this.direction, a, b, c);
  }

  /** The point is taken in the node's frame as soon as the node stands where the chapter puts it. */
  private bindToNode(worldPosition: ReadonlyVec3): void {
    const { anatomyObject, chapter } = this;
    // Binding may happen much later, when the caller could have changed the vector.
    const point = vec3.clone(worldPosition);
    const bind = (): boolean => {
      if (!anatomyObject.transformLoaded || !chapter.active) return false;
      const { sceneNode } = anatomyObject;
      sceneNode.updateWorldMatrix();
      // For a node at x = 2, a world point at x = 5 becomes 3 in the node's frame; once the node
      // moves to 4, the marker stands at 7. A matrix without an inverse, such as one with zero
      // scale, leaves the local point at the origin.
      if (mat4.invert(inverse, sceneNode.worldMatrix)) vec3.transformMat4(this.localPoint, point, inverse);
      this.listen(sceneNode, "updateWorldMatrix", this.markDirty);
      this.listen(sceneNode, "dirty", this.markDirty);
      this.onBound();
      return true;
    };
    this.bindWhenReady(bind, [anatomyObject, "loadtransform"], [chapter, "activate"]);
  }

  private bindToMesh(): void {
    const { anatomyObject, variantIndex, renderableIndex } = this;
    // Every load and change of the object tries again, so without this flag the same warning would
    // repeat.
    let warned = false;
    const bind = (): boolean => {
      // The mesh is looked up only while the marker's own variant is the current one. A switch of
      // variant arrives as "change" and tries again.
      if (!anatomyObject.loaded || anatomyObject.variant !== variantIndex) return false;
      this.mesh = anatomyObject.variants[variantIndex][renderableIndex]?.meshNode;
      if (!this.mesh) {
        if (!warned) console.warn("Missing meshNode on marker target object", anatomyObject, renderableIndex);
        warned = true;
        // The object's next load may bring the mesh.
        return false;
      }
      this.listen(this.mesh, "updateWorldMatrix", this.markDirty);
      this.listen(this.mesh, "change", this.onMeshChange);
      this.onBound();
      return true;
    };
    this.bindWhenReady(bind, [anatomyObject, "load"], [anatomyObject, "change"]);
  }

  /** Binds now or at the first of the events after which it is possible. */
  private bindWhenReady(bind: () => boolean, ...events: [Emitter, string][]): void {
    // When this succeeds there is nothing to wait for, and no listener for the events is added.
    if (bind()) return;
    // Holds the waiting subscriptions alone, so that success ends these and leaves the ones that
    // `bind` has just made.
    const endings: (() => void)[] = [];
    const tryAgain = (): void => {
      // Once bound, the listeners must go: another `bind` would subscribe to the node or mesh a
      // second time.
      if (!bind()) return;
      for (const end of endings) {
        end();
        this.endings.delete(end);
      }
    };
    for (const [emitter, name] of events) endings.push(this.listen(emitter, name, tryAgain));
  }

  private onBound(): void {
    // Whatever position was worked out before binding doesn't count, so the next update has to
    // compute it.
    this.dirty = true;
    this.updateVisibility();
  }

  private listen(emitter: Emitter, name: string, listener: () => void): () => void {
    // Keeps the emitter, name and listener together, since `off` needs the very function that `on`
    // was given.
    const end = (): void => emitter.off(name, listener);
    emitter.on(name, listener);
    this.endings.add(end);
    return end;
  }

  private readonly markDirty = (): void => {
    this.dirty = true;
  };

  private readonly onMeshChange = (): void => {
    this.dirty = true;
    this.updateVisibility();
  };

  private readonly updateVisibility = (): void => {
    const { anatomyObject, chapter, mesh } = this;
    const wasVisible = this.isVisible;
    // All conditions have to hold together. A surface marker without a mesh is hidden, because
    // undefined is not true, whereas object tracking needs no mesh.
    this.isVisible =
      this.shownValue &&
      anatomyObject.shown &&
      chapter.active &&
      anatomyObject.transformLoaded &&
      anatomyObject.variant === this.variantIndex &&
      (this.trackingMode === "object" || mesh?.visible === true);
    // Updates are skipped while hidden, so the position is brought up to date on appearing, before
    // anyone reads it. Staying visible doesn't force this.
    if (this.isVisible && !wasVisible) {
      this.dirty = true;
      this.update();
    }
  };
}

/**
 * The little that `listen` needs, so that objects, chapters, nodes and meshes can all be passed to
 * it.
 */
interface Emitter {
  on(name: string, listener: () => void): void;
  off(name: string, listener: () => void): void;
}
