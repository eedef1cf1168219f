/*
 * Derives tangents straight from stored positions and texture coordinates, applying the scales of
 * their matrices on the way. Each triangle's tangent is solved from its edges in both spaces and
 * added to its three corners, so shared vertices gather a sum.
 */
import type { IndexArray } from "../../scene/geometry";
import type { DecodedAttribute } from "./decoded";
import { scaleAndTranslation } from "./quantization";

/** For each vertex the sum of its triangles' tangents, neither normalised nor made square to the normal. */
export function computeTangents(
  position: DecodedAttribute,
  texcoord: DecodedAttribute,
  indices: IndexArray | undefined,
): DecodedAttribute {
  const p = position.data;
  const t = texcoord.data;
  // Differences alone count, so translations don't matter.
  const [sx, sy, sz] = scaleAndTranslation(position).scale;
  const [su, sv] = scaleAndTranslation(texcoord).scale;
  const tangents = new Float32Array(p.length);
  const count = indices ? indices.length : p.length / 3;
  // One or two vertices left over at the end are ignored.
  for (let i = 0; i + 2 < count; i += 3) {
    const a = indices ? indices[i] : i;
    const b = indices ? indices[i + 1] : i + 1;
    const c = indices ? indices[i + 2] : i + 2;
    const u1 = (t[2 * b] - t[2 * a]) * su;
    const v1 = (t[2 * b + 1] - t[2 * a + 1]) * sv;
    const u2 = (t[2 * c] - t[2 * a]) * su;
    const v2 = (t[2 * c + 1] - t[2 * a + 1]) * sv;
    // A triangle without area in texture space gives 0, and 0.001 takes its place to avoid
    // dividing by zero. Edges of (1, 0) and (0, 1) give a factor of 1.
    const factor = 1 / (u1 * v2 - v1 * u2 || 0.001);
    const x = ((p[3 * b] - p[3 * a]) * v2 - (p[3 * c] - p[3 * a]) * v1) * sx * factor;
    const y = ((p[3 * b + 1] - p[3 * a + 1]) * v2 - (p[3 * c + 1] - p[3 * a + 1]) * v1) * sy * factor;
    const z = ((p[3 * b + 2] - p[3 * a + 2]) * v2 - (p[3 * c + 2] - p[3 * a + 2]) * v1) * sz * factor;
    addTo(tangents, 3 * a, x, y, z);
    addTo(tangents, 3 * b, x, y, z);
    addTo(tangents, 3 * c, x, y, z);
  }
  return { numComponents: 3, data: tangents };
}

function addTo(sums: Float32Array, at: number, x: number, y: number, z: number): void {
  sums[at] += x;
  sums[at + 1] += y;
  sums[at + 2] += z;
}
