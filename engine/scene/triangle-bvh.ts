import type { ReadonlyVec3 } from "gl-matrix";
import { queryLimit, type BVHHit, type BVHQuery } from "./bvh-query";
import type { Geometry } from "./geometry";
import { MAX_DEPTH, NODE_WORDS } from "./packed-tree";
import { vec3Pool } from "./pool";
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
    const triangle = this.size > 0 ? this.walk(origin, direction, queryLimit(query)) : -1;
    if (triangle < 0) return undefined;
    const distance = this.ray.distanceTo(triangle);
    const intersection = [0, 1, 2].map((axis) => origin[axis] + direction[axis] * distance);
    return { object: this.objects.at(triangle)!, distance, intersection } as TriangleHit as H;
  }

  /** The number of the nearest triangle on the ray, or −1. */
  private walk(origin: ReadonlyVec3, direction: ReadonlyVec3, limit: number): number {
    const { ray } = this;
    const { floats, words, order } = this.tree;
    const ox = origin[0],
      oy = origin[1],
      oz = origin[2];
    const ix = reciprocal(direction[0]),
      iy = reciprocal(direction[1]),
      iz = reciprocal(direction[2]);
    let best = -1;
    let size = 0;
    let at = 0;
    let distance = boxEntry(floats, 0, ox, oy, oz, ix, iy, iz);
    for (;;) {
      while (distance <= limit) {
        const count = words[at + 7];
        if (count > 0) {
          for (let i = words[at + 6], end = i + count; i < end; i++) {
            const t = ray.distanceTo(order[i]);
            if (t > limit || t === Infinity) continue;
            limit = t;
            best = order[i];
          }
          break;
        }
        const left = at + NODE_WORDS;
        const right = words[at + 6] * NODE_WORDS;
        const l = boxEntry(floats, left, ox, oy, oz, ix, iy, iz);
        const r = boxEntry(floats, right, ox, oy, oz, ix, iy, iz);
        const leftFirst = l <= r;
        stackNodes[size] = leftFirst ? right : left;
        stackDistances[size] = leftFirst ? r : l;
        if (stackDistances[size] < Infinity) size++;
        at = leftFirst ? left : right;
        distance = leftFirst ? l : r;
        if (distance === Infinity) break;
      }
      do {
        if (size === 0) return best;
        at = stackNodes[--size];
        distance = stackDistances[size];
      } while (distance > limit);
    }
  }
}

/** A finite stand-in for 1 / 0 keeps "not a number" out of the slab test. */
function reciprocal(component: number): number {
  return component === 0 ? 1e30 : 1 / component;
}

/** Where the ray enters the box at this place of the tree; infinity for a miss. */
function boxEntry(
  boxes: Float32Array,
  at: number,
  ox: number,
  oy: number,
  oz: number,
  ix: number,
  iy: number,
  iz: number,
): number {
  const x0 = (boxes[at] - ox) * ix,
    x1 = (boxes[at + 3] - ox) * ix;
  const y0 = (boxes[at + 1] - oy) * iy,
    y1 = (boxes[at + 4] - oy) * iy;
  const z0 = (boxes[at + 2] - oz) * iz,
    z1 = (boxes[at + 5] - oz) * iz;
  let near = x0 < x1 ? x0 : x1;
  let far = x0 < x1 ? x1 : x0;
  const nearY = y0 < y1 ? y0 : y1,
    farY = y0 < y1 ? y1 : y0;
  const nearZ = z0 < z1 ? z0 : z1,
    farZ = z0 < z1 ? z1 : z0;
  if (nearY > near) near = nearY;
  if (nearZ > near) near = nearZ;
  if (farY < far) far = farY;
  if (farZ < far) far = farZ;
  // Rounding must not lose a ray that runs along the border of two boxes.
  if (far < 0 || near > far + Math.abs(far) * 1e-6) return Infinity;
  return near > 0 ? near : 0;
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
