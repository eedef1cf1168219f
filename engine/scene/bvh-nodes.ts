import { vec3 } from "gl-matrix";
import { AABB, boxCenter, boxPool, jointArea, surfaceArea, type Box, type ReadonlyBox } from "./aabb";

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
    public objects: BVHEntry<T>[] | undefined = [],
    public depth = 0,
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

  adoptObjects(): void {
    for (const entry of this.objects ?? []) entry.node = this;
  }

  /** Sets the depths below from this node's own; returns the greatest. */
  updateDepths(): number {
    let deepest = this.depth;
    for (const child of [this.leftNode, this.rightNode]) {
      if (!child) continue;
      child.depth = this.depth + 1;
      deepest = Math.max(deepest, child.updateDepths());
    }
    return deepest;
  }
}

export function nodeCenter(node: { box: Box; axis: number }, axis = node.axis): number {
  return boxCenter(node.box, axis);
}

export function nodeSurfaceArea({ box }: { box: Box }): number {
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
export function insertSibling<T>(node: DynamicBVHNode<T>, entry: BVHEntry<T>): number {
  const pair = new DynamicBVHNode<T>(undefined, node.depth + 1);
  pair.objects = undefined;
  pair.axis = node.axis;
  pair.left = node.left;
  pair.right = node.right;
  refitUpward(pair, false);
  node.left = pair;
  node.right = new DynamicBVHNode([entry], node.depth + 1);
  const deepest = node.updateDepths();
  refitUpward(node);
  return deepest;
}

type Path = "L" | "R" | "LL" | "LR" | "RL" | "RR";
export type RotationSide = readonly [Path] | readonly [Path, Path];

/** The ways to re-arrange a node's grandchildren: what comes left, what comes right. */
export const BVH_ROTATION_CANDIDATES: readonly { left: RotationSide; right: RotationSide }[] = [
  { left: ["RL"], right: ["L", "RR"] },
  { left: ["RR"], right: ["RL", "L"] },
  { left: ["R", "LR"], right: ["LL"] },
  { left: ["LL", "R"], right: ["LR"] },
  { left: ["RR", "LR"], right: ["RL", "LL"] },
  { left: ["RL", "LR"], right: ["LL", "RR"] },
];

function follow<T>(node: DynamicBVHNode<T>, path: Path): DynamicBVHNode<T> | undefined {
  const child = path[0] === "L" ? node.left : node.right;
  if (path.length === 1) return child;
  return path[1] === "L" ? child?.left : child?.right;
}

/** Less than this share of the children's surface isn't worth the change. */
const MIN_GAIN = 0.1;

/**
 * How much one side of a candidate changes the surface of the tree: a pair gets a node that takes the old child's place,
 * a single subtree keeps its nodes and makes the old child's needless. Infinite when a subtree that it names is missing.
 */
export function rotationCost<T>(node: DynamicBVHNode<T>, [first, second]: RotationSide, replaced: ReadonlyBox): number {
  const a = follow(node, first);
  if (!second) return a ? 0 : Infinity;
  const b = follow(node, second);
  return a && b ? jointArea(a.box, b.box) - surfaceArea(replaced) : Infinity;
}

/** Re-arranges the grandchildren in the way that saves most surface, if any; returns the greatest depth below, or −1. */
export function rotateBVHNode<T>(node: DynamicBVHNode<T>): number {
  const { left, right } = node;
  if (!left || !right || (left.objects && right.objects)) return -1;
  let best = -MIN_GAIN * (surfaceArea(left.box) + surfaceArea(right.box));
  let chosen: (typeof BVH_ROTATION_CANDIDATES)[number] | undefined;
  for (const candidate of BVH_ROTATION_CANDIDATES) {
    const cost = rotationCost(node, candidate.left, left.box) + rotationCost(node, candidate.right, right.box);
    if (cost >= best) continue;
    best = cost;
    chosen = candidate;
  }
  if (!chosen) return -1;
  const newLeft = chosen.left.map((path) => follow(node, path)!);
  const newRight = chosen.right.map((path) => follow(node, path)!);
  node.left = joinSide(left, newLeft);
  node.right = joinSide(right, newRight);
  return node.updateDepths();
}

function joinSide<T>(joint: DynamicBVHNode<T>, [first, second]: DynamicBVHNode<T>[]): DynamicBVHNode<T> {
  if (!second) return first;
  joint.left = first;
  joint.right = second;
  refitUpward(joint, false);
  return joint;
}
