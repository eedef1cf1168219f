/*
 * Decodes a geometry and, where a morph is requested, lays the decoded morph's properties over it.
 */
import { decodeGeometry } from "./decode-geometry";
import { decodeMorph } from "./decode-morph";
import type { DecodedGeometry, GeometryRequest } from "./decoded";

export function handleGeometry({ geometryId, morphId, buffers, options }: GeometryRequest): DecodedGeometry {
  const geometry = decodeGeometry(buffers.geometry, geometryId, options);
  // An empty id or no morph buffer leaves the geometry alone.
  if (!morphId || !buffers.morph) return geometry;
  return { ...geometry, ...decodeMorph(buffers.morph, morphId, geometry, options) };
}
