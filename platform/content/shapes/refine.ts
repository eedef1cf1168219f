/** Splits triangles where a shape has finer forms than the grid on which it was found. */

export interface Triangles {
  positions: Float32Array;
  indices: Uint32Array;
}

/**
 * Every edge with both ends in the region gets a new vertex, which `place` puts on the surface.
 * Triangles with one or two such edges are split to fit, so no gaps open at the region's rim.
 */
export function refined(
  { positions, indices }: Triangles,
  inside: (x: number, y: number, z: number) => boolean,
  place: (point: Float64Array) => void,
): Triangles {
  const count = positions.length / 3;
  const fine = Uint8Array.from({ length: count }, (_, i) =>
    Number(inside(positions[i * 3], positions[i * 3 + 1], positions[i * 3 + 2])),
  );
  const places = Array.from(positions);
  const middles = new Map<number, number>();
  const point = new Float64Array(3);
  const middle = (a: number, b: number): number => {
    if (!fine[a] || !fine[b]) return -1;
    const key = Math.min(a, b) * count + Math.max(a, b);
    let vertex = middles.get(key);
    if (vertex === undefined) {
      for (let k = 0; k < 3; k++) point[k] = (positions[a * 3 + k] + positions[b * 3 + k]) / 2;
      place(point);
      vertex = places.length / 3;
      places.push(...point);
      middles.set(key, vertex);
    }
    return vertex;
  };
  const out: number[] = [];
  for (let i = 0; i < indices.length; i += 3) {
    let [a, b, c] = [indices[i], indices[i + 1], indices[i + 2]];
    const split = [middle(a, b), middle(b, c), middle(c, a)];
    // All three corners in the region split all edges; otherwise at most one edge has both its ends there.
    if (split.every((vertex) => vertex >= 0)) {
      const [ab, bc, ca] = split;
      out.push(a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca);
      continue;
    }
    const at = split.findIndex((vertex) => vertex >= 0);
    if (at === 1) [a, b, c] = [b, c, a];
    if (at === 2) [a, b, c] = [c, a, b];
    if (at < 0) out.push(a, b, c);
    else out.push(a, split[at], c, split[at], b, c);
  }
  return { positions: Float32Array.from(places), indices: Uint32Array.from(out) };
}
