import type { Distance } from "./field.ts";
import type { Mesh } from "./mesh.ts";

/**
 * A thin sheet from that part of a surface where `region` is below 0. It reaches from the surface `thick` centimetres
 * inwards.
 */
export function peeled(mesh: Mesh, region: Distance, thick: number): Mesh {
  const positions = Array.from(mesh.positions);
  const normals = Array.from(mesh.normals);
  const place = (vertex: number): [number, number, number] => [
    positions[vertex * 3],
    positions[vertex * 3 + 1],
    positions[vertex * 3 + 2],
  ];
  const inside = Uint8Array.from({ length: positions.length / 3 }, (_, i) => Number(region(...place(i)) < 0));

  /** Where the region's edge crosses a triangle's edge; both triangles on that edge share the vertex. */
  const crossings = new Map<string, number>();
  const crossing = (a: number, b: number): number => {
    const key = a < b ? `${a} ${b}` : `${b} ${a}`;
    const known = crossings.get(key);
    if (known !== undefined) return known;
    const [from, to] = inside[a] ? [a, b] : [b, a];
    const at = (share: number, of: readonly number[]): [number, number, number] =>
      [0, 1, 2].map((k) => of[from * 3 + k] + (of[to * 3 + k] - of[from * 3 + k]) * share) as [number, number, number];
    let [low, high] = [0, 1];
    for (let i = 0; i < 8; i++) {
      const middle = (low + high) / 2;
      if (region(...at(middle, positions)) < 0) low = middle;
      else high = middle;
    }
    const [point, normal] = [at(low, positions), at(low, normals)];
    const vertex = positions.length / 3;
    positions.push(...point);
    normals.push(...normal.map((v) => v / Math.hypot(...normal)));
    crossings.set(key, vertex);
    return vertex;
  };

  const faces: number[] = [];
  for (let t = 0; t < mesh.indices.length; t += 3) {
    const corners = Array.from(mesh.indices.subarray(t, t + 3));
    const outline = corners.flatMap((a, k) => {
      const b = corners[(k + 1) % 3];
      return [...(inside[a] ? [a] : []), ...(inside[a] === inside[b] ? [] : [crossing(a, b)])];
    });
    for (let k = 2; k < outline.length; k++) faces.push(outline[0], outline[k - 1], outline[k]);
  }

  // The same triangles once more on the inner side, and a rim between the two.
  const used = [...new Set(faces)];
  const number = new Map(used.map((vertex, i) => [vertex, i]));
  const outer = faces.map((vertex) => number.get(vertex)!);
  const edges = new Set<number>();
  for (let i = 0; i < outer.length; i++) edges.add(outer[i] * used.length + outer[i % 3 === 2 ? i - 2 : i + 1]);
  const rim = [...edges].flatMap((edge) => {
    const [a, b] = [Math.floor(edge / used.length), edge % used.length];
    return edges.has(b * used.length + a) ? [] : [b, a, a + used.length, b, a + used.length, b + used.length];
  });
  const inner = outer.map((_, i) => outer[i - (i % 3) + [0, 2, 1][i % 3]] + used.length);
  const own = (of: readonly number[], inward: number): number[] =>
    used.flatMap((vertex) => [0, 1, 2].map((k) => of[vertex * 3 + k] - normals[vertex * 3 + k] * inward));
  const turned = own(normals, 0);
  return {
    positions: Float32Array.from([...own(positions, 0), ...own(positions, thick)]),
    normals: Float32Array.from([...turned, ...turned.map((v) => -v)]),
    uvs: new Float32Array(used.length * 4),
    indices: Uint32Array.from([...outer, ...inner, ...rim]),
  };
}
