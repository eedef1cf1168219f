import { vec3 } from "gl-matrix";
import { AABB, boxCenter, boxPool, surfaceArea } from "./aabb";

export enum BVHSplitMethod {
  /** At the middle of the widest extent of the centroids. */
  Center = "center",
  /** At the median along that axis. */
  EqualCounts = "equal",
  /** At the median along the axis whose halves have the least surface. */
  SurfaceArea = "sah",
}

export type BoundsCallback<T> = (box: AABB, object: T) => void;

/** One object of a dynamic hierarchy. */
export class BVHEntry<T> {
  readonly box = new AABB();
  readonly centroid: vec3 = vec3.create();
  /** The leaf that holds the entry. */
  node: DynamicBVHNode<T> | null = null;

  constructor(
    readonly getBounds: BoundsCallback<T>,
    readonly object: T,
  ) {
    this.update();
  }

  update(): void {
    this.getBounds(this.box, this.object);
    for (let axis = 0; axis < 3; axis++) this.centroid[axis] = boxCenter(this.box, axis);
  }
}

export class DynamicBVHNode<T> {
  readonly box = new AABB();
  parent: DynamicBVHNode<T> | undefined;
  axis = 0;
  private leftNode: DynamicBVHNode<T> | undefined;
  private rightNode: DynamicBVHNode<T> | undefined;

  constructor(
    /** The entries of a leaf; absent for an inner node. */
    public objects: BVHEntry<T>[] | undefined,
  ) {
    this.adoptObjects();
    recomputeLeafBox(this);
  }

  get left(): DynamicBVHNode<T> | undefined {
    return this.leftNode;
  }

  set left(node: DynamicBVHNode<T> | undefined) {
    this.leftNode = node;
    if (node) node.parent = this;
  }

  get right(): DynamicBVHNode<T> | undefined {
    return this.rightNode;
  }

  set right(node: DynamicBVHNode<T> | undefined) {
    this.rightNode = node;
    if (node) node.parent = this;
  }

  /** Steps from the root. */
  get depth(): number {
    return this.parent ? this.parent.depth + 1 : 0;
  }

  adoptObjects(): void {
    for (const entry of this.objects ?? []) entry.node = this;
  }
}

export function nodeSurfaceArea({ box }: { box: AABB }): number {
  return surfaceArea(box);
}

/** The surface area of the smallest box that holds all entries from `start` to `end`. */
export function unionSurfaceArea<T>(entries: readonly BVHEntry<T>[], start = 0, end = entries.length): number {
  const box = boxPool.get();
  for (let i = start; i < end; i++) box.expand(entries[i].box);
  const area = surfaceArea(box);
  boxPool.release(box);
  return area;
}

/** Fits an inner node to its children and climbs as long as a box changes. */
export function refitUpward<T>(node: DynamicBVHNode<T>, climb = true): void {
  for (let next: DynamicBVHNode<T> | undefined = node; next; next = next.parent) {
    const changed = next.box.join(next.left!.box, next.right!.box);
    if (!climb || !changed) return;
  }
}

export function recomputeLeafBox<T>(leaf: DynamicBVHNode<T>): void {
  leaf.box.clear();
  for (const entry of leaf.objects ?? []) leaf.box.expand(entry.box);
}

/** Fits a leaf and, when its box changed, the nodes above it; returns whether it did. */
export function updateLeaf<T>(leaf: DynamicBVHNode<T>): boolean {
  const previous = boxPool.get().copy(leaf.box);
  recomputeLeafBox(leaf);
  const changed = !leaf.box.equals(previous);
  boxPool.release(previous);
  if (changed && leaf.parent) refitUpward(leaf.parent);
  return changed;
}

/** Puts an entry as a new leaf beside the pair of children that an inner node has. */
export function insertSibling<T>(node: DynamicBVHNode<T>, entry: BVHEntry<T>): void {
  const pair = new DynamicBVHNode<T>(undefined);
  pair.axis = node.axis;
  pair.left = node.left;
  pair.right = node.right;
  refitUpward(pair, false);
  node.left = pair;
  node.right = new DynamicBVHNode([entry]);
  refitUpward(node);
}
