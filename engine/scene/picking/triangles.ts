import { type mat4, vec3, type ReadonlyMat4, type ReadonlyVec3 } from "gl-matrix";
import type { ArrayAttribute, Geometry, KestrovaneGeometry, MorphKey } from "../geometry";
import type { MeshNode } from "../mesh-node";
import { vec3Pool } from "../../core/pool";

/** What the triangle helpers read of a mesh node. */
export interface MorphState {
  morphKeyIndex?: number;
  morphFactor?: number;
}

/** Reads a point at an element offset, undoing quantization. */
export function positionFromArray(out: vec3, data: ArrayLike<number>, offset: number, decodeMat?: ReadonlyMat4): vec3 {
  const x = data[offset],
    y = data[offset + 1],
    z = data[offset + 2];
  if (!decodeMat) return vec3.set(out, x, y, z);
  return vec3.set(
    out,
    x * decodeMat[0] + decodeMat[12],
    y * decodeMat[5] + decodeMat[13],
    z * decodeMat[10] + decodeMat[14],
  );
}

export function positionsOf(geometry: Geometry): ArrayAttribute {
  return geometry.attributes["position"] as ArrayAttribute;
}

/**
 * The corners of a triangle in the mesh's model space, at its present morph state. `first` is the position of the
 * triangle's first index in the index list, or of its first coordinate in the positions when there is no list.
 */
export function getTrianglePositions(node: MeshNode & MorphState, first: number, a: vec3, b: vec3, c: vec3): void {
  const geometry = node.geometry as KestrovaneGeometry;
  const { indices, morphKeys = [] } = geometry;
  const ia = indices ? indices[first] : first / 3;
  const ib = indices ? indices[first + 1] : ia + 1;
  const ic = indices ? indices[first + 2] : ia + 2;
  const keyIndex = node.morphKeyIndex ?? -1;
  const key: MorphKey | undefined = keyIndex >= 0 ? morphKeys[keyIndex] : undefined;
  readCorners(key ? key.attributes.position : positionsOf(geometry), ia, ib, ic, a, b, c);
  const factor = node.morphFactor ?? 0;
  const next = key && factor > 0 ? morphKeys[keyIndex + 1] : undefined;
  if (next) blendCorners(next.attributes.position, factor, ia, ib, ic, a, b, c);
}

function readCorners(
  { data, decodeMat }: ArrayAttribute,
  ia: number,
  ib: number,
  ic: number,
  a: vec3,
  b: vec3,
  c: vec3,
): void {
  positionFromArray(a, data, 3 * ia, decodeMat as mat4);
  positionFromArray(b, data, 3 * ib, decodeMat as mat4);
  positionFromArray(c, data, 3 * ic, decodeMat as mat4);
}

function blendCorners(
  next: ArrayAttribute,
  factor: number,
  ia: number,
  ib: number,
  ic: number,
  a: vec3,
  b: vec3,
  c: vec3,
): void {
  const na = vec3Pool.get(),
    nb = vec3Pool.get(),
    nc = vec3Pool.get();
  readCorners(next, ia, ib, ic, na, nb, nc);
  vec3.lerp(a, a, na, factor);
  vec3.lerp(b, b, nb, factor);
  vec3.lerp(c, c, nc, factor);
  vec3Pool.release(na);
  vec3Pool.release(nb);
  vec3Pool.release(nc);
}

/** Writes the hit point; only a side whose corners run counter-clockwise as seen from the ray is hit. */
export function rayIntersectTriangle(
  out: vec3,
  origin: ReadonlyVec3,
  direction: ReadonlyVec3,
  a: ReadonlyVec3,
  b: ReadonlyVec3,
  c: ReadonlyVec3,
): boolean {
  const e1x = b[0] - a[0],
    e1y = b[1] - a[1],
    e1z = b[2] - a[2];
  const e2x = c[0] - a[0],
    e2y = c[1] - a[1],
    e2z = c[2] - a[2];
  const nx = e1y * e2z - e1z * e2y,
    ny = e1z * e2x - e1x * e2z,
    nz = e1x * e2y - e1y * e2x;
  const dx = direction[0],
    dy = direction[1],
    dz = direction[2];
  const det = -(dx * nx + dy * ny + dz * nz);
  if (!(det > 0)) return false;
  const qx = origin[0] - a[0],
    qy = origin[1] - a[1],
    qz = origin[2] - a[2];
  // direction × q serves both weights: −d·(q × e2) = e2·(d × q) up to sign, and −d·(e1 × q) = −e1·(d × q).
  const mx = dy * qz - dz * qy,
    my = dz * qx - dx * qz,
    mz = dx * qy - dy * qx;
  const u = -(e2x * mx + e2y * my + e2z * mz);
  if (u < 0) return false;
  const v = e1x * mx + e1y * my + e1z * mz;
  if (v < 0 || u + v > det) return false;
  const t = qx * nx + qy * ny + qz * nz;
  if (t < 0) return false;
  const distance = t / det;
  vec3.set(out, origin[0] + dx * distance, origin[1] + dy * distance, origin[2] + dz * distance);
  return true;
}

/** The weights of a, b and c for a point, seen along the triangle's normal; undefined for a degenerate triangle. */
export function barycentricCoord(
  out: vec3,
  point: ReadonlyVec3,
  a: ReadonlyVec3,
  b: ReadonlyVec3,
  c: ReadonlyVec3,
): vec3 | undefined {
  const k0 = vec3.subtract(vec3Pool.get(), c, a);
  const k1 = vec3.subtract(vec3Pool.get(), b, a);
  const k2 = vec3.subtract(vec3Pool.get(), point, a);
  const d00 = vec3.dot(k0, k0),
    d01 = vec3.dot(k0, k1),
    d02 = vec3.dot(k0, k2);
  const d11 = vec3.dot(k1, k1),
    d12 = vec3.dot(k1, k2);
  vec3Pool.release(k0);
  vec3Pool.release(k1);
  vec3Pool.release(k2);
  const denominator = d00 * d11 - d01 * d01;
  if (denominator === 0) return undefined;
  const u = (d11 * d02 - d01 * d12) / denominator;
  const v = (d00 * d12 - d01 * d02) / denominator;
  return vec3.set(out, 1 - u - v, v, u);
}

/** The point that has these weights of a, b and c. */
export function cartesianCoord(
  out: vec3,
  weights: ReadonlyVec3,
  a: ReadonlyVec3,
  b: ReadonlyVec3,
  c: ReadonlyVec3,
): vec3 {
  const wa = weights[0],
    wb = weights[1],
    wc = weights[2];
  return vec3.set(
    out,
    a[0] * wa + b[0] * wb + c[0] * wc,
    a[1] * wa + b[1] * wb + c[1] * wc,
    a[2] * wa + b[2] * wb + c[2] * wc,
  );
}

/** The unit normal on the side that can be picked; null for a degenerate triangle, whose `out` stays as it is. */
export function triangleNormal(out: vec3, a: ReadonlyVec3, b: ReadonlyVec3, c: ReadonlyVec3): vec3 | null {
  const ab = vec3.subtract(vec3Pool.get(), b, a);
  const ac = vec3.subtract(vec3Pool.get(), c, a);
  vec3.cross(ab, ab, ac);
  const valid = vec3.squaredLength(ab) > 0;
  if (valid) vec3.normalize(out, ab);
  vec3Pool.release(ab);
  vec3Pool.release(ac);
  return valid ? out : null;
}

/** The point of a triangle that lies closest to another point. */
export function closestPointOnTriangle(
  out: vec3,
  p: ReadonlyVec3,
  a: ReadonlyVec3,
  b: ReadonlyVec3,
  c: ReadonlyVec3,
): vec3 {
  const ab = vec3.subtract(vec3Pool.get(), b, a);
  const ac = vec3.subtract(vec3Pool.get(), c, a);
  const offset = vec3.subtract(vec3Pool.get(), p, a);
  const weights = vec3Pool.get();
  const d1 = vec3.dot(ab, offset),
    d2 = vec3.dot(ac, offset);
  vec3.subtract(offset, p, b);
  const d3 = vec3.dot(ab, offset),
    d4 = vec3.dot(ac, offset);
  vec3.subtract(offset, p, c);
  const d5 = vec3.dot(ab, offset),
    d6 = vec3.dot(ac, offset);
  closestWeights(weights, d1, d2, d3, d4, d5, d6);
  cartesianCoord(out, weights, a, b, c);
  for (const vector of [ab, ac, offset, weights]) vec3Pool.release(vector);
  return out;
}

/** Finds the corner, edge or face whose region holds the point, from its offsets along both edges at each corner. */
function closestWeights(out: vec3, d1: number, d2: number, d3: number, d4: number, d5: number, d6: number): vec3 {
  if (d1 <= 0 && d2 <= 0) return vec3.set(out, 1, 0, 0);
  if (d3 >= 0 && d4 <= d3) return vec3.set(out, 0, 1, 0);
  const vc = d1 * d4 - d3 * d2;
  if (vc <= 0 && d1 >= 0 && d3 <= 0) {
    const t = d1 / (d1 - d3);
    return vec3.set(out, 1 - t, t, 0);
  }
  if (d6 >= 0 && d5 <= d6) return vec3.set(out, 0, 0, 1);
  const vb = d5 * d2 - d1 * d6;
  if (vb <= 0 && d2 >= 0 && d6 <= 0) {
    const t = d2 / (d2 - d6);
    return vec3.set(out, 1 - t, 0, t);
  }
  const va = d3 * d6 - d5 * d4;
  if (va <= 0 && d4 >= d3 && d5 >= d6) {
    const t = (d4 - d3) / (d4 - d3 + (d5 - d6));
    return vec3.set(out, 0, 1 - t, t);
  }
  const sum = va + vb + vc;
  return vec3.set(out, va / sum, vb / sum, vc / sum);
}
