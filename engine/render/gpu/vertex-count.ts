import type { Geometry } from "../../scene/geometry";

/**
 * Distinct vertices that a draw of the geometry touches. Without `exact` a draw of the whole index list counts
 * every position instead of looking through the indices.
 */
export function vertexCount(geometry: Geometry | undefined, exact = true): number {
  if (!geometry) return 0;
  const { indices, offset, count, attributes } = geometry;
  if (indices && (exact || count !== indices.length)) return new Set(indices.subarray(offset, offset + count)).size;
  const position = attributes["position"];
  return Math.min(position?.data ? position.data.length / 3 : 0, count);
}
