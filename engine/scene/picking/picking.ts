/*
 * Tests rays and spheres against mesh nodes, down to single triangles. The callback made here
 * carries a world-space query into the mesh's model space, searches the geometry's triangle tree
 * there, then maps the hit back and measures it again in the world. The trees come from a lookup
 * function whose shape the cache's `get` fits; the cache keeps its answers until a geometry is
 * released or destroyed. Inverse matrix, origin and direction sit in scratch arrays shared by all
 * calls, so one mesh test must end before another begins.
 */
import { mat4, type ReadonlyVec3 } from "gl-matrix";
import type { BVHHit, BVHQuery, InspectCallback } from "./bvh-query";
import { EPSILON } from "../../core/constants";
import { EventEmitter } from "../../core/event-emitter";
import { MeshTopology, type Geometry } from "../geometry";
import { clamp, squaredLength } from "../../core/math";
import type { StaticBVH } from "./static-bvh";
import { TriangleBVH, type Triangle, type TriangleHit } from "./triangle-bvh";
import type { PickedMesh } from "./triangle-ray";

export { triangleInspectCallback, type Triangle, type TriangleHit } from "./triangle-bvh";
export type { PickedMesh } from "./triangle-ray";

/** The nearest hit on a mesh node, in world space. */
export type MeshHit = BVHHit<PickedMesh>;
export type MeshQuery = BVHQuery<PickedMesh, MeshHit>;
export type MeshInspectCallback = InspectCallback<PickedMesh, MeshHit>;

/** The triangle trees of geometries: built when first asked for, dropped with their geometry. */
export class TrianglePickingCache extends EventEmitter {
  /**
   * A stored undefined means the geometry was examined and has no tree, which differs from a
   * missing key.
   */
  private readonly trees = new Map<Geometry, TriangleBVH | undefined>();

  /** The triangle tree of a geometry; undefined unless its topology is "triangles". */
  readonly get = (geometry: Geometry): TriangleBVH | undefined => {
    const known = this.trees.get(geometry);
    // Without the second lookup, a geometry that has no tree would go through `build`, and
    // subscribe again, on each call.
    return known || this.trees.has(geometry) ? known : this.build(geometry);
  };

  release(geometry: Geometry): void {
    if (this.trees.delete(geometry)) geometry.off("destroy", this.onGeometryDestroy);
  }

  override destroy(): void {
    for (const geometry of [...this.trees.keys()]) this.release(geometry);
    super.destroy();
  }

  private build(geometry: Geometry): TriangleBVH | undefined {
    const pickable = geometry.topology === MeshTopology.triangles && Boolean(geometry.attributes["position"]?.data);
    const tree = pickable ? new TriangleBVH(geometry) : undefined;
    this.trees.set(geometry, tree);
    geometry.on("destroy", this.onGeometryDestroy);
    // Comes after the map entry is set, so a listener that calls `get` receives this tree instead
    // of starting another build.
    if (tree) this.emit("create", { geometry });
    return tree;
  }

  /**
   * An arrow field, so that `on` and `off` are given the very same function and `this` stays
   * bound.
   */
  private readonly onGeometryDestroy = ({ geometry }: { geometry: Geometry }): void => this.release(geometry);
}

const toModel: mat4 = new Float64Array(16);
const modelOrigin = new Float64Array(3);
const modelDirection = new Float64Array(3);

/** The exact test of mesh nodes: carries a query into the mesh's model space and asks its triangle tree. */
export function meshInspectCallback(
  findTree: (geometry: Geometry) => StaticBVH<Triangle> | undefined,
  testTriangle: InspectCallback<Triangle, TriangleHit>,
): MeshInspectCallback {
  return (mesh, origin, boxDistance, maxDistance, query) => {
    const { geometry } = mesh;
    if (geometry?.topology !== MeshTopology.triangles) return undefined;
    const { direction, near = 0 } = query;
    const tree = findTree(geometry);
    if (!tree) return direction ? boxHit(mesh, origin, direction, boxDistance) : undefined;
    // A matrix that flattens the mesh, say with a scale of 0 on one axis, has no inverse; such a
    // mesh is never hit.
    if (!mat4.invert(toModel, mesh.worldMatrix)) return undefined;
    transformPoint(modelOrigin, toModel, origin);
    // From distances in the world to distances in the model.
    const factor = direction ? carryDirection(direction) : 1 / longestAxis(mesh.worldMatrix);
    const radius = maxDistance * factor;
    // The mesh goes along as an extra argument because the triangle test needs its morph state.
    // The caller's filter stays behind: it judges meshes, not triangles.
    const found = tree.query<TriangleHit>(
      {
        origin: modelOrigin as unknown as ReadonlyVec3,
        direction: direction ? (modelDirection as unknown as ReadonlyVec3) : undefined,
        near: direction ? (near - EPSILON) * factor : 0,
        radius: direction ? radius : Math.max(1e-4, radius),
        inspect: testTriangle,
      },
      mesh,
    );
    return found ? worldHit(mesh, origin, found, boxDistance, maxDistance) : undefined;
  };
}

function boxHit(object: PickedMesh, origin: ReadonlyVec3, direction: ReadonlyVec3, distance: number): MeshHit {
  return { object, distance, intersection: [0, 1, 2].map((axis) => origin[axis] + direction[axis] * distance) };
}

function worldHit(
  object: PickedMesh,
  origin: ReadonlyVec3,
  found: TriangleHit,
  least: number,
  most: number,
): MeshHit | undefined {
  const intersection = transformPoint([0, 0, 0], object.worldMatrix, found.intersection as [number, number, number]);
  const distance = length(intersection[0] - origin[0], intersection[1] - origin[1], intersection[2] - origin[2]);
  // Rounding on the way through model space may push a hit slightly past the limits. Within
  // EPSILON it is kept and clamped, so that `StaticBVH` doesn't reject it for exceeding its limit.
  if (distance < least - EPSILON || distance > most + EPSILON) return undefined;
  return { object, distance: clamp(distance, least, most), intersection, triIndex: found.object.index };
}

/** Sets `modelDirection` to the direction in model space, and returns the length of a world unit there. */
function carryDirection(direction: ReadonlyVec3): number {
  const m = toModel;
  const x = direction[0],
    y = direction[1],
    z = direction[2];
  modelDirection[0] = m[0] * x + m[4] * y + m[8] * z;
  modelDirection[1] = m[1] * x + m[5] * y + m[9] * z;
  modelDirection[2] = m[2] * x + m[6] * y + m[10] * z;
  // For a mesh scaled by 2, the inverse halves a unit direction: the factor is 0.5, and a limit of
  // 10 in the world becomes 5 in the model. The division then restores the unit length that
  // `TriangleRay` relies on.
  const factor = length(modelDirection[0], modelDirection[1], modelDirection[2]);
  for (let axis = 0; axis < 3; axis++) modelDirection[axis] /= factor;
  return factor;
}

/** Much quicker than the standard function, which guards against overflow. */
function length(x: number, y: number, z: number): number {
  return Math.sqrt(squaredLength(x, y, z));
}

function longestAxis(m: mat4): number {
  return Math.max(length(m[0], m[1], m[2]), length(m[4], m[5], m[6]), length(m[8], m[9], m[10]));
}

/** In double precision, unlike the vector library's own vectors. */
function transformPoint<T extends Record<number, number>>(out: T, m: mat4, point: ReadonlyVec3): T {
  // All three coordinates are read before the first write, so `out` may be the point itself.
  const x = point[0],
    y = point[1],
    z = point[2];
  out[0] = m[0] * x + m[4] * y + m[8] * z + m[12];
  out[1] = m[1] * x + m[5] * y + m[9] * z + m[13];
  out[2] = m[2] * x + m[6] * y + m[10] * z + m[14];
  return out;
}
