/*
 * Measures how far along a ray the triangles of one geometry lie, without making an object for
 * each. `aim` stores the ray and the mesh's morph choice, and `distanceTo` may then be called for
 * many triangles until the next `aim`. Unmorphed corners are decoded straight from the arrays,
 * morphed ones go through the shared helper, and both end in the same intersection test.
 */
import { vec3, type ReadonlyVec3 } from "gl-matrix";
import type { Geometry } from "../geometry";
import type { MeshNode } from "../mesh-node";
import { getTrianglePositions, positionsOf, type MorphState } from "./triangles";

export type PickedMesh = MeshNode & MorphState;

const a = vec3.create(),
  b = vec3.create(),
  c = vec3.create();

/** Tests one ray against many triangles of a geometry, reading its arrays directly. */
export class TriangleRay {
  private readonly data: ArrayLike<number>;
  private readonly indices: ArrayLike<number> | undefined;
  /** Quantized positions: factor and addend of each axis. */
  private sx = 1;
  private sy = 1;
  private sz = 1;
  private tx = 0;
  private ty = 0;
  private tz = 0;
  private ox = 0;
  private oy = 0;
  private oz = 0;
  private dx = 0;
  private dy = 0;
  private dz = 0;
  private near = 0;
  private morphing: PickedMesh | undefined;

  constructor(geometry: Geometry) {
    const { data, decodeMat } = positionsOf(geometry);
    this.data = data;
    this.indices = geometry.indices;
    if (!decodeMat) return;
    // Only the diagonal and the translation are used. A stored 100 with factor 0.01 and addend 2
    // decodes to 3.
    [this.sx, this.sy, this.sz] = [decodeMat[0], decodeMat[5]!, decodeMat[10]!];
    [this.tx, this.ty, this.tz] = [decodeMat[12]!, decodeMat[13]!, decodeMat[14]!];
  }

  /** The direction is a unit vector; hits nearer than `near` don't count. */
  aim(origin: ReadonlyVec3, direction: ReadonlyVec3, near: number, mesh: PickedMesh | undefined): void {
    this.ox = origin[0];
    this.oy = origin[1];
    this.oz = origin[2];
    this.dx = direction[0];
    this.dy = direction[1];
    this.dz = direction[2];
    this.near = near;
    // Only the mesh is kept, and its morph index and factor are read at each test, so they must
    // not change between `aim` and the last `distanceTo`.
    this.morphing = (mesh?.morphKeyIndex ?? -1) >= 0 ? mesh : undefined;
  }

  /** How far off the ray meets the front of triangle number `triangle`; infinity for a miss. */
  distanceTo(triangle: number): number {
    if (this.morphing) return this.distanceToMorphed(this.morphing, triangle);
    const { data, indices, sx, sy, sz, tx, ty, tz } = this;
    const first = 3 * triangle;
    // Triangle 2 takes entries 6, 7 and 8 of the index list, or vertices 6, 7 and 8 when there is
    // none; times 3 gives the offset of a vertex's x.
    const i = 3 * (indices ? indices[first] : first);
    const j = 3 * (indices ? indices[first + 1] : first + 1);
    const k = 3 * (indices ? indices[first + 2] : first + 2);
    return this.meet(
      data[i] * sx + tx,
      data[i + 1] * sy + ty,
      data[i + 2] * sz + tz,
      data[j] * sx + tx,
      data[j + 1] * sy + ty,
      data[j + 2] * sz + tz,
      data[k] * sx + tx,
      data[k + 1] * sy + ty,
      data[k + 2] * sz + tz,
    );
  }

  private distanceToMorphed(mesh: PickedMesh, triangle: number): number {
    getTrianglePositions(mesh, (this.indices ? 3 : 9) * triangle, a, b, c);
    return this.meet(a[0], a[1], a[2], b[0], b[1], b[2], c[0], c[1], c[2]);
  }

  private meet(
    ax: number,
    ay: number,
    az: number,
    bx: number,
    by: number,
    bz: number,
    cx: number,
    cy: number,
    cz: number,
  ): number {
    const { dx, dy, dz } = this;
    const e1x = bx - ax,
      e1y = by - ay,
      e1z = bz - az;
    const e2x = cx - ax,
      e2y = cy - ay,
      e2z = cz - az;
    const nx = e1y * e2z - e1z * e2y,
      ny = e1z * e2x - e1x * e2z,
      nz = e1x * e2y - e1y * e2x;
    const det = -(dx * nx + dy * ny + dz * nz);
    // Zero or less means a ray parallel to the triangle, one that meets its back, or a degenerate
    // triangle. The negated test also turns NaN away.
    if (!(det > 0)) return Infinity;
    const qx = this.ox - ax,
      qy = this.oy - ay,
      qz = this.oz - az;
    const mx = dy * qz - dz * qy,
      my = dz * qx - dx * qz,
      mz = dx * qy - dy * qx;
    // The weights of b and c, still multiplied by `det`, which saves a division for misses. With a
    // = (0,0,0), b = (2,0,0), c = (0,2,0) and a ray from (0.5,1,3) along −z, `det` is 4, u is 1, v
    // is 2 and the distance is 12 / 4 = 3.
    const u = -(e2x * mx + e2y * my + e2z * mz);
    if (u < 0) return Infinity;
    const v = e1x * mx + e1y * my + e1z * mz;
    if (v < 0 || u + v > det) return Infinity;
    const distance = (qx * nx + qy * ny + qz * nz) / det;
    return distance >= this.near ? distance : Infinity;
  }
}
