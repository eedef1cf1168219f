/** Surfaces drawn along curves: tubes for vessels and nerves, lofts between fibres for muscles. */
import { smoothNormals } from "./mesh.ts";
import { onSurface } from "./field.ts";
import type { Shape } from "./field.ts";
import type { Mesh } from "./mesh.ts";
import { add, clamp, cross, curve, curveAt, length, scale, sideways, subtract, unit } from "./vectors.ts";
import type { Point } from "./vectors.ts";

/** Rings of equal size, closed round and capped at both ends. `flat` rings are closed from side to side. */
function rings(rows: Point[][], uAround: number, vPerRing: number[], flat = false): Mesh {
  const sides = rows[0].length;
  const positions: number[] = [];
  const uvs: number[] = [];
  const indices: number[] = [];
  rows.forEach((row, r) =>
    row.forEach((point, s) => {
      positions.push(...point);
      uvs.push((1 - Math.abs((2 * s) / sides - 1)) * uAround, vPerRing[r]);
    }),
  );
  for (let r = 0; r < rows.length - 1; r++)
    for (let s = 0; s < sides; s++) {
      const a = r * sides + s;
      const b = r * sides + ((s + 1) % sides);
      indices.push(a, b, b + sides, a, b + sides, a + sides);
    }
  for (const [r, flip] of [
    [0, true],
    [rows.length - 1, false],
  ] as const) {
    if (flat) {
      // A fan round the middle would span the hollow of a curved ring like a sail.
      for (let [low, high] = [r * sides, (r + 1) * sides - 1]; high - low > 1;) {
        const [a, b, c] = (high - low) % 2 ? [low, ++low, high] : [low, high - 1, high--];
        indices.push(...(flip ? [b, a, c] : [a, b, c]));
      }
      continue;
    }
    const middle = rows[r].reduce<Point>((sum, p) => add(sum, scale(p, 1 / sides)), [0, 0, 0]);
    const tip = positions.length / 3;
    positions.push(...middle);
    uvs.push(0, vPerRing[r]);
    for (let s = 0; s < sides; s++) {
      const a = r * sides + s;
      const b = r * sides + ((s + 1) % sides);
      indices.push(...(flip ? [b, a, tip] : [a, b, tip]));
    }
  }
  const place = Float32Array.from(positions);
  const faces = Uint32Array.from(indices);
  return { positions: place, normals: smoothNormals(place, faces), uvs: Float32Array.from(uvs), indices: faces };
}

export interface TubeOptions {
  /** Points round the section; by default from the radius. */
  sides?: number;
  /** Centimetres between rings; by default from the radius. */
  step?: number;
  /** Flattens the section: its thickness in this direction is `flat` times the width, where a point names none. */
  flat?: { direction: Point | ((at: Point) => Point); by: number };
  /** Whether the start and the end are cut open. */
  cut?: readonly [boolean, boolean];
  /** Makes the wall wavy: a factor for the radius by angle and by the way travelled. */
  wave?: (angle: number, travelled: number) => number;
  /** How far a point of a section really lies from its middle, as a share of its drawn way there. */
  reach?: (middle: Point, way: Point) => number;
}

const reachOf = (points: readonly (readonly number[])[]): number =>
  points
    .slice(1)
    .reduce((sum, p, i) => sum + Math.hypot(p[0] - points[i][0], p[1] - points[i][1], p[2] - points[i][2]), 0);

/** A smooth tube through [x, y, z, radius] points with rounded ends; a fifth number is half the thickness there. */
export function tube(points: readonly (readonly number[])[], options: TubeOptions = {}): Mesh {
  const widest = Math.max(...points.map((p) => p[3]));
  const reach = reachOf(points);
  const sides = options.sides ?? clamp(Math.round(6 + widest * 8), 6, 20);
  const step = options.step ?? clamp(widest * 1.6, 0.35, 1.4);
  const count = clamp(Math.ceil(reach / step), 4, 400);
  const line = curve(points, count);
  const place = (p: number[]): Point => [p[0], p[1], p[2]];
  const rows: Point[][] = [];
  const heights: number[] = [];
  const facing = options.flat?.direction;
  let side: Point = [0.3, 0.2, 1];
  let travelled = 0;
  const ring = (center: Point, along: Point, radius: number, thin: number): void => {
    side = sideways(typeof facing === "function" ? facing(center) : (facing ?? side), along);
    const other = cross(along, side);
    rows.push(
      Array.from({ length: sides }, (_, s) => {
        const angle = (2 * Math.PI * s) / sides;
        const r = radius * (options.wave?.(angle, travelled) ?? 1);
        const way = add(scale(side, Math.cos(angle) * r * thin), scale(other, Math.sin(angle) * r));
        return add(center, options.reach ? scale(way, options.reach(center, way)) : way);
      }),
    );
    heights.push(travelled / 4);
  };
  line.forEach((p, i) => {
    const along = unit(subtract(place(line[Math.min(i + 1, count)]), place(line[Math.max(i - 1, 0)])));
    const radius = Math.max(p[3], 0.01);
    const thin = p.length > 4 ? p[4] / radius : (options.flat?.by ?? 1);
    if (i > 0) travelled += length(subtract(place(p), place(line[i - 1])));
    // A cut end shows the wall and the hollow behind it, a closed one is round.
    const cut = (inwards: number): void => {
      const steps = [
        [1.5, 0.7],
        [0, 0.8],
        [0, 1],
      ];
      for (const [deep, size] of inwards > 0 ? steps : steps.toReversed())
        ring(add(place(p), scale(along, deep * radius * inwards)), along, radius * size, thin);
    };
    const cap = (side: number): void => {
      for (const a of side < 0 ? [0.25, 0.7] : [0.7, 0.25])
        ring(
          add(place(p), scale(along, side * radius * Math.cos(a * 1.57) * 0.8)),
          along,
          radius * Math.sin(a * 1.57),
          thin,
        );
    };
    if (i === 0) (options.cut?.[0] ? cut : cap)(options.cut?.[0] ? 1 : -1);
    ring(place(p), along, radius, thin);
    if (i === count) (options.cut?.[1] ? cut : cap)(options.cut?.[1] ? -1 : 1);
  });
  return rings(rows, 1, heights);
}

/** Where on a muscle's texture, from tendon (0) over the belly to tendon (1), a share of its length lies. */
function fibrePlace(t: number, first: number, last: number): number {
  if (t < first) return (t / first) * 0.15;
  if (t > 1 - last) return 1 - ((1 - t) / last) * 0.15;
  return 0.15 + ((t - first) / (1 - first - last)) * 0.7;
}

/**
 * A muscle that is drawn place by place: [x, y, z, half width, half thickness] points, the thickness lying in the
 * direction `facing`. `tendons` are the shares of its length that are tendon at the start and at the end.
 */
export function strap(
  points: readonly (readonly number[])[],
  facing: Point,
  tendons: readonly [number, number] = [0.08, 0.16],
  reach?: TubeOptions["reach"],
): Mesh {
  const widest = Math.max(...points.map((p) => p[3]));
  // Three rings to a piece are enough for a long muscle.
  const step = Math.max(clamp(widest, 0.5, 1.5), reachOf(points) / (points.length - 1) / 3);
  const mesh = tube(points, { sides: widest > 1 ? 16 : 12, step, flat: { direction: facing, by: 1 }, reach });
  const whole = mesh.uvs.reduce((most, value, i) => (i % 2 ? Math.max(most, value) : most), 0);
  const uvs = mesh.uvs.map((value, i) => (i % 2 ? fibrePlace(value / whole, ...tendons) : value * widest * 0.5));
  return { ...mesh, uvs };
}

export interface MuscleOptions {
  /** Greatest thickness of the belly in centimetres. */
  thick: number;
  /** Half width where one fibre alone is given. */
  wide?: number;
  /** Share of the length that is tendon at the start and at the end. */
  tendons?: readonly [number, number];
  /** The share of the length at which the belly is thickest; by default the middle. */
  peak?: number;
  /** Thickness of the tendons as a share of the belly. */
  tendon?: number;
  /** How deep below the body's outline the outer face lies; absent for muscles that others cover. */
  depth?: number;
  /** Lays the whole muscle this deep below the outline, whatever the fibres' own depth; or from and to, along it. */
  hug?: number | readonly [number, number];
  rows?: number;
  sides?: number;
}

/**
 * A muscle between its origin and its insertion. Each fibre is a list of points from one to the
 * other; the muscle spans all of them, is thickest in the belly and thins out to its edges. Its
 * outer face looks to the body's outline and, for muscles under the skin, fills it.
 */
export function muscle(outline: Shape, fibres: readonly (readonly Point[])[], options: MuscleOptions): Mesh {
  const { thick, wide = 1, tendon = 0.2, depth, hug, peak = 0.5 } = options;
  const [first, last] = options.tendons ?? [0.08, 0.16];
  const rowCount = options.rows ?? 24;
  const sides = options.sides ?? (fibres.length > 1 ? 24 : 16);
  const rows: Point[][] = [];
  const heights: number[] = [];
  for (let r = 0; r <= rowCount; r++) {
    const t = r / rowCount;
    const belly = bellyAt(t, peak, first, last);
    const end = clamp(Math.min(t, 1 - t) * rowCount * 0.8, 0.2, 1);
    const height = thick * (tendon + (1 - tendon) * belly) * end;
    const across = fibres.map((fibre) => curveAt(fibre, t) as unknown as Point);
    const along = fibres.map((fibre) =>
      unit(
        subtract(
          curveAt(fibre, Math.min(t + 0.02, 1)) as unknown as Point,
          curveAt(fibre, Math.max(t - 0.02, 0)) as unknown as Point,
        ),
      ),
    );
    const pick = (list: Point[], share: number): Point =>
      list.length > 1 ? (curveAt(list, share) as unknown as Point) : list[0];
    rows.push(
      Array.from({ length: sides }, (_, s) => {
        const angle = (2 * Math.PI * s) / sides;
        const share = (1 - Math.cos(angle)) / 2;
        const ahead = unit(pick(along, share));
        const middle = pick(across, share);
        const out = sideways(slope(outline, middle), ahead);
        const over =
          fibres.length > 1
            ? undefined
            : scale(cross(out, ahead), Math.cos(angle) * wide * (tendon * 1.5 + (1 - tendon * 1.5) * belly) * end);
        let center = over ? add(middle, over) : middle;
        if (hug !== undefined)
          center = onSurface(outline, center, -(typeof hug === "number" ? hug : hug[0] + (hug[1] - hug[0]) * t * t));
        const rise = Math.sin(angle);
        if (depth === undefined || rise <= 0) return add(center, scale(out, height * rise * 0.5));
        // The outer face follows the outline and dips at the muscle's edges and ends.
        const below = -depth - (1 - rise ** 0.7 * (0.35 + 0.65 * belly)) * 0.85;
        let lift = height * 0.5 * rise;
        for (let i = 0; i < 5; i++) {
          const p = add(center, scale(out, lift));
          lift = clamp(lift + (below - outline.at(p[0], p[1], p[2])) * 0.9, height * 0.12 * rise, thick * 1.5);
        }
        // The ends go to the bone, not to the skin.
        const own = height * 0.5 * rise;
        return add(center, scale(out, own + (lift - own) * Math.sqrt(belly)));
      }),
    );
    heights.push(fibrePlace(t, first, last));
  }
  const half = rows[rowCount >> 1];
  const uAround = Math.max(0.5, length(subtract(half[0], half[sides >> 1])) / 5);
  return facingOut(rings(rows, uAround, heights, fibres.length > 1));
}

function slope(outline: Shape, [x, y, z]: Point): Point {
  const e = 0.4;
  return unit([
    outline.at(x + e, y, z) - outline.at(x - e, y, z),
    outline.at(x, y + e, z) - outline.at(x, y - e, z),
    outline.at(x, y, z + e) - outline.at(x, y, z - e),
  ]);
}

/** 0 in the tendons, 1 in the belly, with soft shoulders. */
function bellyAt(t: number, peak: number, first: number, last: number): number {
  const rise = clamp((t - first * 0.4) / Math.max(peak - first * 0.4, 0.05), 0, 1);
  const fall = clamp((1 - last * 0.6 - t) / Math.max(1 - peak - last * 0.6, 0.05), 0, 1);
  const shape = Math.min(rise, fall);
  return Math.sin(shape * Math.PI * 0.5) ** 1.15;
}

/** Turns a closed surface right side out. */
function facingOut(mesh: Mesh): Mesh {
  const { positions: p, indices, normals } = mesh;
  let volume = 0;
  for (let i = 0; i < indices.length; i += 3) {
    const [a, b, c] = [indices[i] * 3, indices[i + 1] * 3, indices[i + 2] * 3];
    volume +=
      p[a] * (p[b + 1] * p[c + 2] - p[b + 2] * p[c + 1]) +
      p[a + 1] * (p[b + 2] * p[c] - p[b] * p[c + 2]) +
      p[a + 2] * (p[b] * p[c + 1] - p[b + 1] * p[c]);
  }
  if (volume >= 0) return mesh;
  const turned = indices.slice();
  for (let i = 0; i < turned.length; i += 3) [turned[i + 1], turned[i + 2]] = [turned[i + 2], turned[i + 1]];
  return { ...mesh, indices: turned, normals: normals.map((v) => -v) };
}

/** Joins the first ring with the last one instead of closing each for itself. */
function throughHole(mesh: Mesh, sides: number): Mesh {
  const last = mesh.positions.length / 3 - 2 - sides;
  const faces = Array.from(mesh.indices.subarray(0, -6 * sides));
  for (let s = 0; s < sides; s++) {
    const next = (s + 1) % sides;
    faces.push(last + s, last + next, next, last + s, next, s);
  }
  const indices = Uint32Array.from(faces);
  return { ...mesh, indices, normals: smoothNormals(mesh.positions, indices) };
}

/**
 * A thin skin over a round frame: `at` gives the place for a share of the radius (0 in the
 * middle) and an angle. Valves and the diaphragm are made of these. With a hole, the share 0 is
 * an opening's edge.
 */
export function membrane(
  at: (share: number, angle: number) => Point,
  half: number,
  rows = 8,
  sides = 36,
  hole = false,
): Mesh {
  const grid: Point[][] = Array.from({ length: rows + 1 }, (_, r) =>
    Array.from({ length: sides }, (_, s) => at(Math.max(r / rows, 0.002), (2 * Math.PI * s) / sides)),
  );
  const normal = (r: number, s: number): Point => {
    const across = subtract(grid[Math.min(r + 1, rows)][s], grid[Math.max(r - 1, 0)][s]);
    const round = subtract(grid[Math.max(r, 1)][(s + 1) % sides], grid[Math.max(r, 1)][(s + sides - 1) % sides]);
    return unit(cross(round, across));
  };
  const face = (side: number): Point[][] =>
    grid.map((row, r) => row.map((p, s) => add(p, scale(normal(r, s), side * half * (r === rows ? 0.4 : 1)))));
  const upper = face(1);
  const shares = upper.map((_, r) => (r / rows) * 0.5);
  const mesh = rings([...upper, ...face(-1).reverse()], 4, [...shares, ...shares.toReversed()]);
  return facingOut(hole ? throughHole(mesh, sides) : mesh);
}

/** A number, or one for each place across (u) and along (v) a patch. */
export type ByPlace = number | ((u: number, v: number) => number);

/** A thin patch with two faces: `at` gives its place across (u) and along (v), both from 0 to 1. */
export function sheet(at: (u: number, v: number) => Point, half: ByPlace, across = 16, along = 8): Mesh {
  const e = 0.02;
  const face = (u: number, v: number, side: number): Point => {
    const [cu, cv] = [clamp(u, e, 1 - e), clamp(v, e, 1 - e)];
    const normal = unit(cross(subtract(at(cu + e, cv), at(cu - e, cv)), subtract(at(cu, cv + e), at(cu, cv - e))));
    return add(at(u, v), scale(normal, side * (typeof half === "number" ? half : half(u, v))));
  };
  const shares = (count: number): number[] => Array.from({ length: count + 1 }, (_, i) => i / count);
  const rows = shares(along).map((v) => [
    ...shares(across).map((u) => face(u, v, 1)),
    ...shares(across).map((u) => face(1 - u, v, -1)),
  ]);
  return facingOut(rings(rows, 1, shares(along), true));
}
