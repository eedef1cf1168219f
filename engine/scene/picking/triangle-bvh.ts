import type { ReadonlyVec3 } from "gl-matrix";
import { BoxRay } from "./box-ray";
import { queryLimit, type BVHHit, type BVHQuery } from "./bvh-query";
import type { Geometry } from "../geometry";
import { MAX_DEPTH, NODE_WORDS, StaticBVHNode } from "./packed-tree";
import { vec3Pool } from "../../core/pool";
import { StaticBVH, type ObjectList } from "./static-bvh";
import { triangleBounds } from "./triangle-bounds";
import { TriangleRay, type PickedMesh } from "./triangle-ray";
import { closestPointOnTriangle, getTrianglePositions, positionsOf, rayIntersectTriangle } from "./triangles";

export interface Triangle {
  geometry: Geometry;
  /** Where the triangle begins in the index list, or in the positions when there is none. */
  index: number;
}

export type TriangleHit = BVHHit<Triangle>;

/** Finds where a ray or sphere meets one triangle, in the mesh's model space. */
export function triangleInspectCallback(
  triangle: Triangle,
  origin: ReadonlyVec3,
  _boxDistance: number,
  maxDistance: number,
  { direction }: BVHQuery<Triangle, TriangleHit>,
  mesh: PickedMesh,
): TriangleHit | null {
  const a = vec3Pool.get(),
    b = vec3Pool.get(),
    c = vec3Pool.get(),
    point = vec3Pool.get();
  getTrianglePositions(mesh, triangle.index, a, b, c);
  const met = direction
    ? rayIntersectTriangle(point, origin, direction, a, b, c)
    : Boolean(closestPointOnTriangle(point, origin, a, b, c));
  const intersection = [point[0], point[1], point[2]];
  for (const vector of [a, b, c, point]) vec3Pool.release(vector);
  const distance = Math.hypot(...intersection.map((value, axis) => value - origin[axis]));
  return met && distance <= maxDistance ? { object: triangle, distance, intersection } : null;
}

const boxRay = new BoxRay();
const stackNodes = new Uint32Array(MAX_DEPTH);
const stackDistances = new Float64Array(MAX_DEPTH);

/** The triangles of a geometry, boxed for every state of its morph keys. */
export class TriangleBVH extends StaticBVH<Triangle> {
  private readonly ray: TriangleRay;

  constructor(private readonly geometry: Geometry) {
    super(triangleBounds(geometry), new TriangleList(geometry), { maxLeafObjects: 8, preserveBounds: false });
    this.ray = new TriangleRay(geometry);
  }

  /** The first extra argument is the mesh node whose morph state counts. */
  override query<H extends TriangleHit>(query: BVHQuery<Triangle, H>, ...extra: unknown[]): H | undefined {
    const plain = query.direction && !query.filter && (query.inspect as unknown) === triangleInspectCallback;
    if (!plain) return super.query(query, ...extra);
    // Nearly all queries are plain rays: they need no record for each triangle on their way.
    const { origin, near = 0 } = query;
    const direction = query.direction!;
    this.ray.aim(origin, direction, near, extra[0] as PickedMesh);
    boxRay.aim(origin, direction);
    const triangle = this.size > 0 ? this.walk(queryLimit(query)) : -1;
    if (triangle < 0) return undefined;
    const distance = this.ray.distanceTo(triangle);
    const intersection = [0, 1, 2].map((axis) => origin[axis] + direction[axis] * distance);
    return { object: this.objects.at(triangle)!, distance, intersection } as TriangleHit as H;
  }

  /** The number of the nearest triangle on the ray, or −1. */
  private walk(limit: number): number {
    const { ray } = this;
    const { floats, words, order } = this.tree;
    let best = -1;
    let size = 0;
    let at = 0;
    let distance = boxRay.enter(floats, floats, 0, 3);
    for (;;) {
      while (distance <= limit && distance !== Infinity) {
        const count = words[at + StaticBVHNode.count];
        if (count > 0) {
          for (let i = words[at + StaticBVHNode.first], end = i + count; i < end; i++) {
            const t = ray.distanceTo(order[i]);
            if (t > limit || t === Infinity) continue;
            limit = t;
            best = order[i];
          }
          break;
        }
        const left = at + NODE_WORDS;
        const right = words[at + StaticBVHNode.right] * NODE_WORDS;
        const l = boxRay.enter(floats, floats, left, left + 3);
        const r = boxRay.enter(floats, floats, right, right + 3);
        const leftFirst = l <= r;
        stackNodes[size] = leftFirst ? right : left;
        stackDistances[size] = leftFirst ? r : l;
        if (stackDistances[size] !== Infinity) size++;
        at = leftFirst ? left : right;
        distance = leftFirst ? l : r;
      }
      do {
        if (size === 0) return best;
        at = stackNodes[--size];
        distance = stackDistances[size];
      } while (distance > limit);
    }
  }
}

/** Makes the records of a geometry's triangles when they are asked for. */
class TriangleList implements ObjectList<Triangle> {
  readonly length: number;
  private readonly step: number;

  constructor(private readonly geometry: Geometry) {
    const { indices } = geometry;
    this.step = indices ? 3 : 9;
    this.length = Math.floor((indices?.length ?? positionsOf(geometry).data.length) / this.step);
  }

  at(index: number): Triangle {
    return { geometry: this.geometry, index: this.step * index };
  }
}
