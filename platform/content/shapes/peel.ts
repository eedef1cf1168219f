import { clipped, rimOf } from "./clip.ts";
import type { Distance } from "./field.ts";
import type { Mesh } from "./mesh.ts";

/**
 * A thin sheet from that part of a surface where `region` is below 0. It reaches from the surface `thick` centimetres
 * inwards.
 */
export function peeled(mesh: Mesh, region: Distance, thick: number): Mesh {
  // Finer edges would rename every sheet that saved models use.
  const outer = clipped(mesh, region, 8);
  const { positions, normals, indices } = outer;
  const count = positions.length / 3;
  // The same triangles once more on the inner side, and a rim between the two.
  const inner = indices.map((_, i) => indices[i - (i % 3) + [0, 2, 1][i % 3]] + count);
  const rim = rimOf(outer).flatMap(([a, b]) => [b, a, a + count, b, a + count, b + count]);
  return {
    positions: Float32Array.from([...positions, ...positions.map((v, i) => v - normals[i] * thick)]),
    normals: Float32Array.from([...normals, ...normals.map((v) => -v)]),
    uvs: new Float32Array(count * 4),
    indices: Uint32Array.from([...indices, ...inner, ...rim]),
  };
}
