import type { Distance } from "./field.ts";
import { joined, type Mesh, type Numbers } from "./mesh.ts";
import { add, cross, dot, type Point, sideways, unit } from "./vectors.ts";

type Sheet = Record<keyof Mesh, number[]>;

/** That part of a surface where `region` is below 0. Its edge is found by halving, `halvings` times. */
export function clipped(mesh: Numbers, region: Distance, halvings = 30): Sheet {
  const positions = Array.from(mesh.positions);
  const normals = Array.from(mesh.normals);
  const uvs = Array.from(mesh.uvs);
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
    for (let i = 0; i < halvings; i++) {
      const middle = (low + high) / 2;
      if (region(...at(middle, positions)) < 0) low = middle;
      else high = middle;
    }
    const [point, normal] = [at(low, positions), at(low, normals)];
    const vertex = positions.length / 3;
    positions.push(...point);
    normals.push(...normal.map((v) => v / Math.hypot(...normal)));
    for (const k of [0, 1]) uvs.push(uvs[from * 2 + k] * (1 - low) + uvs[to * 2 + k] * low);
    crossings.set(key, vertex);
    return vertex;
  };

  const faces: number[] = [];
  for (let t = 0; t < mesh.indices.length; t += 3) {
    const corners = [mesh.indices[t], mesh.indices[t + 1], mesh.indices[t + 2]];
    const outline = corners.flatMap((a, k) => {
      const b = corners[(k + 1) % 3];
      return [...(inside[a] ? [a] : []), ...(inside[a] === inside[b] ? [] : [crossing(a, b)])];
    });
    for (let k = 2; k < outline.length; k++) faces.push(outline[0], outline[k - 1], outline[k]);
  }

  const used = [...new Set(faces)];
  const number = new Map(used.map((vertex, i) => [vertex, i]));
  const own = (of: readonly number[], size: number): number[] =>
    used.flatMap((vertex) => of.slice(vertex * size, vertex * size + size));
  return {
    positions: own(positions, 3),
    normals: own(normals, 3),
    uvs: own(uvs, 2),
    indices: faces.map((vertex) => number.get(vertex)!),
  };
}

/** The edges that belong to one triangle only, in its direction. */
export function rimOf({ positions, indices }: Sheet): [number, number][] {
  const count = positions.length / 3;
  const edges = new Set<number>();
  for (let i = 0; i < indices.length; i++) edges.add(indices[i] * count + indices[i % 3 === 2 ? i - 2 : i + 1]);
  return [...edges]
    .map((edge): [number, number] => [Math.floor(edge / count), edge % count])
    .filter(([a, b]) => !edges.has(b * count + a));
}

/**
 * What stays of a closed surface where `region` is below 0. The new face is lit like a flat one with sharp edges, and has
 * one colour: that in the middle of the texture.
 */
export function cut(mesh: Mesh, region: Distance): Mesh {
  const rest = clipped(mesh, region);
  const place = (vertex: number): Point => rest.positions.slice(vertex * 3, vertex * 3 + 3) as unknown as Point;
  // Earlier cuts have vertices of their own along their edges.
  const vertexAt = new Map(rest.indices.map((vertex) => [String(place(vertex)), vertex]));
  const rim = rimOf({ ...rest, indices: rest.indices.map((vertex) => vertexAt.get(String(place(vertex)))!) });
  const up = unit(rim.reduce<Point>((sum, [a, b]) => add(sum, cross(place(b), place(a))), [0, 0, 0]));
  const across = sideways([1, 0, 0], up);
  const along = cross(up, across);
  const outlines: Corner[][] = [];
  while (rim.length) {
    const start = rim[0][1];
    const outline: Corner[] = [];
    let from = start;
    do {
      const corner = place(from);
      outline.push({ vertex: rest.positions.length / 3, x: dot(corner, across), y: dot(corner, along) });
      rest.positions.push(...corner);
      rest.normals.push(...up);
      rest.uvs.push(0.5, 0.5);
      const next = rim.findIndex(([, vertex]) => vertex === from);
      [[from]] = rim.splice(next, 1);
    } while (from !== start);
    outlines.push(outline);
  }
  for (const { vertex } of filled(outlines.reduce(bridged))) rest.indices.push(vertex);
  return joined([rest]);
}

interface Corner {
  vertex: number;
  x: number;
  y: number;
}

const gap = (a: Corner, b: Corner): number => Math.hypot(a.x - b.x, a.y - b.y);

/** Two outlines as one, which runs to and fro between them where they are closest. */
function bridged(one: readonly Corner[], other: readonly Corner[]): Corner[] {
  let [from, to] = [0, 0];
  one.forEach((a, i) =>
    other.forEach((b, k) => {
      if (gap(a, b) < gap(one[from], other[to])) [from, to] = [i, k];
    }),
  );
  return [...one.slice(0, from + 1), ...other.slice(to), ...other.slice(0, to + 1), ...one.slice(from)];
}

/**
 * Triangles that fill an outline, which runs counter-clockwise. Its corners are cut off one by one, the shortest
 * cut first. One that points inwards goes only when no other is left, as where an outline touches itself.
 */
function filled(outline: readonly Corner[]): Corner[] {
  const turn = (a: Corner, b: Corner, c: Corner): number => (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
  const rest = [...outline];
  const triangles: Corner[] = [];
  while (rest.length > 2) {
    let least = Infinity;
    let corner = 0;
    rest.forEach((b, i) => {
      const [a, c] = [rest.at(i - 1)!, rest[(i + 1) % rest.length]];
      const cost = gap(a, c) + (turn(a, b, c) > 0 ? 0 : 1e6);
      if (cost >= least || rest.some((p) => turn(a, b, p) > 0 && turn(b, c, p) > 0 && turn(c, a, p) > 0)) return;
      [least, corner] = [cost, i];
    });
    triangles.push(rest.at(corner - 1)!, rest[corner], rest[(corner + 1) % rest.length]);
    rest.splice(corner, 1);
  }
  return triangles;
}
