/*
 * Finds the nearest object to a ray's origin or a sphere's centre by walking a packed tree of
 * boxes. The constructor gathers one box per object and builds the tree from them; a query then
 * descends from node 0, carrying one record of the best hit and its distance. Each accepted hit
 * lowers that limit, which prunes the boxes still to come. An inspect callback can replace the
 * plain box test with an exact one, and only queries without it need the objects' own boxes after
 * the build.
 */
import { AABB, boundsRayDistance, boundsSphereDistance, boxPool } from "./aabb";
import type { BoundsCallback } from "./bvh-nodes";
import { queryLimit, type BVHHit, type BVHQuery } from "./bvh-query";
import { EPSILON } from "../../core/constants";
import { NODE_WORDS, PackedTree, StaticBVHNode } from "./packed-tree";

export interface StaticBVHOptions {
  maxLeafObjects?: number;
  maxNodeDepth?: number;
  /** Keep each object's box after the build; queries without an inspect callback need them. */
  preserveBounds?: boolean;
}

/** A list whose objects may be made on demand. */
export interface ObjectList<T> {
  readonly length: number;
  at(index: number): T | undefined;
}

/** A hierarchy of boxes over objects that never change. */
export class StaticBVH<T> {
  readonly bounds = new AABB();
  readonly maxLeafObjects: number;
  protected readonly tree: PackedTree;
  private readonly objectBounds: Float32Array | undefined;

  constructor(
    /** Fills an object's box; or all boxes, six numbers each. */
    getBounds: BoundsCallback<T> | Float32Array,
    protected readonly objects: ObjectList<T>,
    { maxLeafObjects = 1, maxNodeDepth, preserveBounds = true }: StaticBVHOptions = {},
  ) {
    const bounds = getBounds instanceof Float32Array ? getBounds : collectBounds(getBounds, objects);
    this.maxLeafObjects = maxLeafObjects;
    this.tree = new PackedTree(bounds, maxLeafObjects, maxNodeDepth);
    // Without these the tree still works, since its nodes carry their own boxes, but `query` then
    // insists on an inspect callback.
    this.objectBounds = preserveBounds ? bounds : undefined;
    if (objects.length > 0) {
      const { floats } = this.tree;
      this.bounds.copy({ min: floats.subarray(0, 3), max: floats.subarray(3, 6) });
    }
  }

  get size(): number {
    return this.objects.length;
  }

  get maxDepth(): number {
    return this.tree.maxDepth;
  }

  forEach(visit: (object: T) => void): void {
    for (let i = 0; i < this.objects.length; i++) visit(this.objects.at(i)!);
  }

  /** The nearest hit, or nothing. Extra arguments reach the inspect callback. */
  query<H extends BVHHit<T>>(query: BVHQuery<T, H>, ...extra: unknown[]): H | undefined {
    if (!query.inspect && !this.objectBounds) {
      throw new Error("KdTree queries without preserved object bounds require an inspect callback function.");
    }
    const best: Best<H> = { hit: undefined, limit: queryLimit(query) };
    if (this.size > 0) this.queryStaticBVH(0, this.boxDistance(query, 0, best.limit), query, best, extra);
    return best.hit;
  }

  private boxDistance<H extends BVHHit<T>>(
    { origin, direction }: BVHQuery<T, H>,
    at: number,
    limit: number,
    boxes = this.tree.floats,
  ): number {
    return direction
      ? boundsRayDistance(boxes, boxes, origin, direction, at, at + 3)
      : boundsSphereDistance(boxes, boxes, origin, limit, at, at + 3);
  }

  /** Walks the tree below a node, nearest box first, and leaves out all that lies beyond the best hit so far. */
  private queryStaticBVH<H extends BVHHit<T>>(
    node: number,
    distance: number,
    query: BVHQuery<T, H>,
    best: Best<H>,
    extra: unknown[],
  ): void {
    // A negative distance is a miss. The limit is compared here, at the visit, because it may have
    // dropped since the box was measured: with boxes at 2 and 5, a hit at 3 in the first rules out
    // the second.
    if (distance < 0 || distance > best.limit) return;
    const { words, order } = this.tree;
    const at = node * NODE_WORDS;
    const count = words[at + StaticBVHNode.count];
    if (count > 0) {
      const first = words[at + StaticBVHNode.first];
      // Leaves hold a range of `order`, which gives the object numbers. Each object is handed the
      // distance of the whole leaf's box, which may be less than that of its own.
      for (let i = first; i < first + count; i++) this.test(order[i], distance, query, best, extra);
      return;
    }
    // The left child directly follows its parent, so only the right child's number is stored.
    // `TriangleBVH` walks the same layout by itself.
    const left = node + 1;
    const right = words[at + StaticBVHNode.right];
    const leftDistance = this.boxDistance(query, left * NODE_WORDS, best.limit);
    const rightDistance = this.boxDistance(query, right * NODE_WORDS, best.limit);
    // The nearer child goes first, as its hits may spare the other. A missed child has a negative
    // distance, so it sorts first and returns at once.
    if (leftDistance <= rightDistance) this.queryStaticBVH(left, leftDistance, query, best, extra);
    this.queryStaticBVH(right, rightDistance, query, best, extra);
    if (leftDistance > rightDistance) this.queryStaticBVH(left, leftDistance, query, best, extra);
  }

  private test<H extends BVHHit<T>>(
    index: number,
    boxDistance: number,
    query: BVHQuery<T, H>,
    best: Best<H>,
    extra: unknown[],
  ): void {
    const object = this.objects.at(index)!;
    if (query.filter && !query.filter(object)) return;
    // `query` has made sure that the object boxes exist here. Were they undefined, the parameter's
    // default would step in and node boxes would be read as object boxes.
    const distance = query.inspect ? boxDistance : this.boxDistance(query, 6 * index, best.limit, this.objectBounds);
    if (distance < 0) return;
    const hit = query.inspect
      ? query.inspect(object, query.origin, distance, best.limit, query, ...(extra as never[]))
      : ({ object, distance } as H);
    // A hit exactly at the limit is accepted, so of two equally distant objects the one tested
    // later wins.
    if (!hit || hit.distance > best.limit || hit.distance < (query.near ?? 0) - EPSILON) return;
    best.hit = hit;
    best.limit = hit.distance;
  }
}

interface Best<H> {
  hit: H | undefined;
  limit: number;
}

function collectBounds<T>(getBounds: BoundsCallback<T>, objects: ObjectList<T>): Float32Array {
  const bounds = new Float32Array(6 * objects.length);
  const box = boxPool.get();
  for (let i = 0; i < objects.length; i++) {
    getBounds(box.clear(), objects.at(i)!);
    bounds.set(box.min, 6 * i);
    bounds.set(box.max, 6 * i + 3);
  }
  boxPool.release(box);
  return bounds;
}
