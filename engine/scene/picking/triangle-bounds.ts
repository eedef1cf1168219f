import type { ArrayAttribute, Geometry, KestrovaneGeometry, MorphKey } from "../geometry";
import { positionsOf } from "./triangles";

/**
 * The boxes of all triangles of a geometry, six numbers each: min x, y, z, max x, y, z. They hold the triangle as it
 * is and in every morph key, and so in every state between two keys.
 */
export function triangleBounds(geometry: Geometry): Float32Array {
  const { indices, morphKeys = [] } = geometry as KestrovaneGeometry;
  const base = positionsOf(geometry);
  const count = Math.floor((indices ? indices.length : base.data.length / 3) / 3);
  const bounds = new Float32Array(6 * count);
  measureInto(bounds, base, indices);
  if (morphKeys.length > 0) morphTriangleBounds(bounds, morphKeys, indices);
  return bounds;
}

/** Widens the boxes by their triangles in every key. */
function morphTriangleBounds(
  bounds: Float32Array,
  morphKeys: readonly MorphKey[],
  indices: ArrayLike<number> | undefined,
): void {
  const keyBounds = new Float32Array(bounds.length);
  for (const { attributes } of morphKeys) {
    measureInto(keyBounds, attributes.position, indices);
    for (let i = 0; i < bounds.length; i++) {
      const low = i % 6 < 3;
      if (low ? keyBounds[i] < bounds[i] : keyBounds[i] > bounds[i]) bounds[i] = keyBounds[i];
    }
  }
}

function measureInto(
  out: Float32Array,
  { data, decodeMat }: ArrayAttribute,
  indices: ArrayLike<number> | undefined,
): void {
  for (let axis = 0; axis < 3; axis++) {
    const scale = decodeMat ? decodeMat[5 * axis]! : 1;
    const translation = decodeMat ? decodeMat[12 + axis]! : 0;
    for (let low = axis, corner = 0; low < out.length; low += 6, corner += 3) {
      const a = data[3 * (indices ? indices[corner] : corner) + axis];
      const b = data[3 * (indices ? indices[corner + 1] : corner + 1) + axis];
      const c = data[3 * (indices ? indices[corner + 2] : corner + 2) + axis];
      const least = (a < b ? (a < c ? a : c) : b < c ? b : c) * scale + translation;
      const most = (a > b ? (a > c ? a : c) : b > c ? b : c) * scale + translation;
      out[low] = scale < 0 ? most : least;
      out[low + 3] = scale < 0 ? least : most;
    }
  }
}
