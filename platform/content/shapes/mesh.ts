/*
 * Combines, mirrors, bends, shifts and measures triangle meshes held as flat number lists. A
 * vertex owns three numbers in positions and normals and two in uvs, while indices name vertices
 * in groups of three per triangle. Functions that change a mesh return a new one and leave their
 * input as it was, yet lists they don't alter are shared between both, so writing into a result
 * can reach its source.
 */
import { add, cross, type Point, scale, subtract, unit } from "./vectors.ts";

/** A closed surface: triangles run counter-clockwise when seen from outside. */
export interface Mesh {
  positions: Float32Array;
  normals: Float32Array;
  uvs: Float32Array;
  indices: Uint32Array;
}

/** A mesh whose numbers may stand in any kind of list. */
export type Numbers = Readonly<Record<keyof Mesh, ArrayLike<number>>>;

export function joined(meshes: readonly Numbers[]): Mesh {
  const total = (key: keyof Mesh): number => meshes.reduce((sum, mesh) => sum + mesh[key].length, 0);
  const result: Mesh = {
    positions: new Float32Array(total("positions")),
    normals: new Float32Array(total("normals")),
    uvs: new Float32Array(total("uvs")),
    indices: new Uint32Array(total("indices")),
  };
  let vertex = 0;
  let index = 0;
  for (const mesh of meshes) {
    result.positions.set(mesh.positions, vertex * 3);
    result.normals.set(mesh.normals, vertex * 3);
    result.uvs.set(mesh.uvs, vertex * 2);
    // Each mesh counts its vertices from 0, so its indices move up by the vertices already placed:
    // after a mesh of 4 vertices, index 2 becomes 6.
    for (let i = 0; i < mesh.indices.length; i++) result.indices[index + i] = mesh.indices[i] + vertex;
    vertex += mesh.positions.length / 3;
    index += mesh.indices.length;
  }
  return result;
}

/** The right side's twin of a left structure. */
export function reflected(mesh: Mesh): Mesh {
  const positions = mesh.positions.slice();
  const normals = mesh.normals.slice();
  const indices = mesh.indices.slice();
  for (let i = 0; i < positions.length; i += 3) {
    positions[i] = -positions[i];
    normals[i] = -normals[i];
  }
  // Negating x reverses the winding, so two corners of each triangle trade places to keep it
  // counter-clockwise from outside.
  for (let i = 0; i < indices.length; i += 3) {
    const kept = indices[i + 1];
    indices[i + 1] = indices[i + 2];
    indices[i + 2] = kept;
  }
  return { positions, normals, uvs: mesh.uvs, indices };
}

/** The mesh after a deformation of space, which tells where each place comes to lie. */
export function reshaped(mesh: Mesh, reshape: (place: Point) => Point): Mesh {
  const [positions, normals] = [new Float32Array(mesh.positions.length), new Float32Array(mesh.normals.length)];
  for (let i = 0; i < positions.length; i += 3) {
    const [x, y, z] = [mesh.positions[i], mesh.positions[i + 1], mesh.positions[i + 2]];
    const to = reshape([x, y, z]);
    // Small steps along each axis show how space stretches here; their length needs no dividing
    // out, as the normal is brought to unit length below.
    const u = subtract(reshape([x + 0.01, y, z]), to);
    const v = subtract(reshape([x, y + 0.01, z]), to);
    const w = subtract(reshape([x, y, z + 0.01]), to);
    // Cross products keep normals upright under uneven stretching: doubling x turns the direction
    // (1, 1, 0) into (1, 2, 0), not (2, 1, 0). The indices stay as they are, so a mirroring
    // `reshape` would turn the triangles inside out.
    const normal = add(
      add(scale(cross(v, w), mesh.normals[i]), scale(cross(w, u), mesh.normals[i + 1])),
      scale(cross(u, v), mesh.normals[i + 2]),
    );
    positions.set(to, i);
    normals.set(unit(normal), i);
  }
  return { ...mesh, positions, normals };
}

/** Normals from the triangles, larger ones counting more. */
export function smoothNormals(positions: Float32Array, indices: Uint32Array): Float32Array {
  const normals = new Float32Array(positions.length);
  for (let i = 0; i < indices.length; i += 3) {
    const a = indices[i] * 3;
    const b = indices[i + 1] * 3;
    const c = indices[i + 2] * 3;
    const ux = positions[b] - positions[a];
    const uy = positions[b + 1] - positions[a + 1];
    const uz = positions[b + 2] - positions[a + 2];
    const vx = positions[c] - positions[a];
    const vy = positions[c + 1] - positions[a + 1];
    const vz = positions[c + 2] - positions[a + 2];
    // Left unscaled, this cross product is twice the triangle's area long, which gives the
    // weighting.
    const nx = uy * vz - uz * vy;
    const ny = uz * vx - ux * vz;
    const nz = ux * vy - uy * vx;
    for (const o of [a, b, c]) {
      normals[o] += nx;
      normals[o + 1] += ny;
      normals[o + 2] += nz;
    }
  }
  for (let i = 0; i < normals.length; i += 3) {
    // A vertex without any triangle area keeps a zero normal instead of NaN.
    const size = Math.hypot(normals[i], normals[i + 1], normals[i + 2]) || 1;
    normals[i] /= size;
    normals[i + 1] /= size;
    normals[i + 2] /= size;
  }
  return normals;
}

export interface Bounds {
  low: [number, number, number];
  high: [number, number, number];
}

export function boundsOf(positions: Float32Array): Bounds {
  // With no positions these infinities are returned unchanged, low above high.
  const low: Bounds["low"] = [Infinity, Infinity, Infinity];
  const high: Bounds["high"] = [-Infinity, -Infinity, -Infinity];
  for (let i = 0; i < positions.length; i++) {
    const k = i % 3;
    if (positions[i] < low[k]) low[k] = positions[i];
    if (positions[i] > high[k]) high[k] = positions[i];
  }
  return { low, high };
}

export const moved = (mesh: Mesh, by: readonly number[]): Mesh => ({
  ...mesh,
  positions: mesh.positions.map((v, i) => v + by[i % 3]),
});
