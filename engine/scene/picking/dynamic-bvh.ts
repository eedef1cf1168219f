import { boundsSphereDistance, copyBox, jointArea, type AABB, type ReadonlyBox } from "./aabb";
import {
  BVHEntry,
  BVHSplitMethod,
  DynamicBVHNode,
  insertSibling,
  nodeSurfaceArea,
  recomputeLeafBox,
  refitUpward,
  updateLeaf,
  type BoundsCallback,
} from "./bvh-nodes";
import { BoxRay } from "./box-ray";
import { queryLimit, type BVHHit, type BVHQuery } from "./bvh-query";
import { rotateBVHNode } from "./bvh-rotation";
import { splitBVHNode } from "./bvh-split";
import { EPSILON } from "../../core/constants";

/**
 * A hierarchy of boxes that changes with its objects: one that appears, moves or goes costs a walk along its own
 * branch, never a rebuild. Don't change it while a query runs.
 */
export class DynamicBVH<T> {
  root = new DynamicBVHNode<T>([]);
  readonly maxLeafObjects: number;
  private readonly entries = new Map<T, BVHEntry<T>>();
  private readonly splitMethod: BVHSplitMethod;
  /** Inner nodes that may profit from rotations. */
  private readonly changed = new Set<DynamicBVHNode<T>>();

  constructor(
    private readonly getBounds: BoundsCallback<T>,
    objects: Iterable<T> = [],
    { maxLeafObjects = 1 }: { maxLeafObjects?: number } = {},
  ) {
    this.maxLeafObjects = maxLeafObjects;
    for (const object of objects)
      if (!this.entries.has(object)) this.entries.set(object, new BVHEntry(getBounds, object));
    this.splitMethod = this.entries.size > 0 ? BVHSplitMethod.Center : BVHSplitMethod.SurfaceArea;
    if (this.entries.size > 0) {
      this.root = new DynamicBVHNode([...this.entries.values()]);
      splitBVHNode(this.root, maxLeafObjects, this.splitMethod);
    }
  }

  get size(): number {
    return this.entries.size;
  }

  get maxDepth(): number {
    return deepest(this.root);
  }

  get bounds(): AABB {
    return this.root.box;
  }

  /** Takes an object in, or reads the bounds of one that is held anew. */
  add(object: T): void {
    const known = this.entries.get(object);
    if (known) return this.refresh(known);
    const entry = new BVHEntry(this.getBounds, object);
    this.entries.set(object, entry);
    this.insert(entry);
  }

  delete(object: T): void {
    const entry = this.entries.get(object);
    if (!entry) return;
    this.entries.delete(object);
    this.removeFromLeaf(entry);
  }

  clear(): void {
    this.entries.clear();
    this.changed.clear();
    this.root = new DynamicBVHNode<T>([]);
  }

  forEach(visit: (object: T) => void): void {
    for (const object of this.entries.keys()) visit(object);
  }

  /** Tightens the tree after many moves, from the deepest changed nodes up. */
  optimize(): void {
    if (this.maxLeafObjects !== 1) {
      console.warn("Optimize only works if maxLeafObjects = 1");
      return;
    }
    while (this.changed.size > 0) {
      const depth = Math.max(...[...this.changed].map((node) => node.depth));
      for (const node of [...this.changed].filter((candidate) => candidate.depth === depth)) {
        this.changed.delete(node);
        if (!node.left || !node.right) continue;
        if (node.parent) this.changed.add(node.parent);
        rotateBVHNode(node);
      }
    }
  }

  /** The nearest hit, or nothing. Extra arguments reach the inspect callback. */
  query<H extends BVHHit<T>>(query: BVHQuery<T, H>, ...extra: unknown[]): H | undefined {
    return queryDynamicBVH(this.root, query, extra);
  }

  private refresh(entry: BVHEntry<T>): void {
    entry.update();
    const leaf = entry.node!;
    if (!leaf.box.overlaps(entry.box)) {
      // An object that moved far away would stretch the boxes of all its ancestors.
      this.removeFromLeaf(entry);
      this.insert(entry);
    } else if (updateLeaf(leaf) && leaf.parent) {
      this.changed.add(leaf.parent);
    }
  }

  /** Inserts an entry where the boxes grow least, then rotates the nodes above it. */
  private insert(entry: BVHEntry<T>): void {
    let node = this.root;
    while (node.left && node.right) {
      const joint = jointArea(node.box, entry.box);
      const growth = joint - nodeSurfaceArea(node);
      const left = descentCost(node.left, entry.box) + 2 * growth;
      const right = descentCost(node.right, entry.box) + 2 * growth;
      if (2 * joint < Math.min(left, right)) {
        insertSibling(node, entry);
        return this.settle(node);
      }
      node = left < right ? node.left : node.right;
    }
    node.objects!.push(entry);
    entry.node = node;
    updateLeaf(node);
    this.splitIfFull(node);
    this.settle(node);
  }

  private settle(from: DynamicBVHNode<T>): void {
    for (let node: DynamicBVHNode<T> | undefined = from; node; node = node.parent) {
      rotateBVHNode(node);
    }
  }

  private splitIfFull(leaf: DynamicBVHNode<T>): void {
    if (leaf.objects!.length > this.maxLeafObjects) splitBVHNode(leaf, this.maxLeafObjects, this.splitMethod);
  }

  private removeFromLeaf(entry: BVHEntry<T>): void {
    const leaf = entry.node!;
    entry.node = null;
    leaf.objects!.splice(leaf.objects!.indexOf(entry), 1);
    if (leaf.objects!.length > 0) updateLeaf(leaf);
    else if (leaf.parent) this.collapse(leaf.parent, leaf);
    else recomputeLeafBox(leaf);
  }

  /** The parent of an emptied leaf takes over what the leaf's sibling is. */
  private collapse(parent: DynamicBVHNode<T>, emptied: DynamicBVHNode<T>): void {
    const sibling = (parent.left === emptied ? parent.right : parent.left)!;
    copyBox(parent.box, sibling.box);
    parent.axis = sibling.axis;
    parent.objects = sibling.objects;
    parent.left = sibling.left;
    parent.right = sibling.right;
    parent.adoptObjects();
    this.changed.delete(sibling);
    if (parent.objects) this.changed.delete(parent);
    if (parent.parent) refitUpward(parent.parent);
  }
}

function deepest<T>({ left, right }: DynamicBVHNode<T>): number {
  return left && right ? 1 + Math.max(deepest(left), deepest(right)) : 0;
}

/** How much surface a subtree gains by taking a box in; a leaf gets a new parent as well. */
function descentCost<T>(node: DynamicBVHNode<T>, added: ReadonlyBox): number {
  return jointArea(node.box, added) - (node.objects ? 0 : nodeSurfaceArea(node));
}

function queryDynamicBVH<T, H extends BVHHit<T>>(
  root: DynamicBVHNode<T>,
  query: BVHQuery<T, H>,
  extra: unknown[],
): H | undefined {
  const search = new Search(query, extra);
  search.visit(root, search.boxDistance(root.box));
  return search.hit;
}

/** One walk through the tree, nearest box first, that leaves out all that lies beyond the best hit so far. */
class Search<T, H extends BVHHit<T>> {
  hit: H | undefined;
  private limit: number;
  private readonly near: number;
  private readonly ray: BoxRay | undefined;

  constructor(
    private readonly query: BVHQuery<T, H>,
    private readonly extra: unknown[],
  ) {
    this.limit = queryLimit(query);
    this.near = query.near ?? 0;
    if (query.direction) this.ray = new BoxRay().aim(query.origin, query.direction);
  }

  /** Infinite for a box that is missed or too far off. */
  boxDistance({ min, max }: AABB): number {
    if (this.ray) return this.ray.enter(min, max);
    const distance = boundsSphereDistance(min, max, this.query.origin, this.limit);
    return distance < 0 ? Infinity : distance;
  }

  visit(node: DynamicBVHNode<T>, distance: number): void {
    if (distance === Infinity || distance > this.limit) return;
    const { left, right, objects } = node;
    if (objects) {
      for (const entry of objects) this.test(entry, objects.length > 1 ? this.boxDistance(entry.box) : distance);
      return;
    }
    const leftDistance = this.boxDistance(left!.box);
    const rightDistance = this.boxDistance(right!.box);
    if (leftDistance <= rightDistance) {
      this.visit(left!, leftDistance);
      this.visit(right!, rightDistance);
    } else {
      this.visit(right!, rightDistance);
      this.visit(left!, leftDistance);
    }
  }

  private test({ object }: BVHEntry<T>, distance: number): void {
    const { query, limit, near } = this;
    if (distance === Infinity || distance > limit + EPSILON || (query.filter && !query.filter(object))) return;
    const hit = query.inspect
      ? query.inspect(object, query.origin, distance, limit, query, ...(this.extra as never[]))
      : ({ object, distance } as H);
    if (!hit || hit.distance > limit || hit.distance < near - EPSILON) return;
    this.hit = hit;
    this.limit = hit.distance;
  }
}
