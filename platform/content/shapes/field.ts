/**
 * Shapes described by their distance: a field tells for each place how far the surface is
 * (negative inside). Fields melt into each other, which is how bones and organs get their
 * soft transitions. Every shape knows a box that holds it, so that far parts are skipped.
 */
import { noise } from "./noise.ts";
import { clamp, cross, curve, curveAt, patchAt, sideways, subtract, unit } from "./vectors.ts";
import type { Point } from "./vectors.ts";

export type Distance = (x: number, y: number, z: number) => number;

export interface Shape {
  at: Distance;
  low: Point;
  high: Point;
}

const around = (points: readonly (readonly number[])[], margin: number[]): Pick<Shape, "low" | "high"> => {
  const low = [Infinity, Infinity, Infinity];
  const high = [-Infinity, -Infinity, -Infinity];
  points.forEach((point, i) => {
    for (let k = 0; k < 3; k++) {
      low[k] = Math.min(low[k], point[k] - margin[i]);
      high[k] = Math.max(high[k], point[k] + margin[i]);
    }
  });
  return { low: low as unknown as Point, high: high as unknown as Point };
};

const reaching = (center: Point, reach: readonly number[]): Pick<Shape, "low" | "high"> => ({
  low: center.map((v, k) => v - reach[k]) as unknown as Point,
  high: center.map((v, k) => v + reach[k]) as unknown as Point,
});

export function ball(center: Point, radius: number): Shape {
  const [cx, cy, cz] = center;
  return {
    at: (x, y, z) => Math.sqrt((x - cx) ** 2 + (y - cy) ** 2 + (z - cz) ** 2) - radius,
    ...around([center], [radius]),
  };
}

/** The three rows of a turn by degrees about x, then y, then z. */
function turn(degrees: Point): number[] {
  const [a, b, c] = degrees.map((d) => (d * Math.PI) / 180);
  const [sa, ca, sb, cb, sc, cc] = [Math.sin(a), Math.cos(a), Math.sin(b), Math.cos(b), Math.sin(c), Math.cos(c)];
  return [
    cc * cb,
    cc * sb * sa - sc * ca,
    cc * sb * ca + sc * sa,
    sc * cb,
    sc * sb * sa + cc * ca,
    sc * sb * ca - cc * sa,
    -sb,
    cb * sa,
    cb * ca,
  ];
}

/** An ellipsoid, turned by degrees about its centre. */
export function egg(center: Point, radii: Point, degrees: Point = [0, 0, 0]): Shape {
  const [cx, cy, cz] = center;
  const [a, b, c] = radii;
  const m = turn(degrees);
  const least = Math.min(a, b, c);
  return {
    at: (x, y, z) => {
      const px = x - cx;
      const py = y - cy;
      const pz = z - cz;
      const u = (m[0] * px + m[3] * py + m[6] * pz) / a;
      const v = (m[1] * px + m[4] * py + m[7] * pz) / b;
      const w = (m[2] * px + m[5] * py + m[8] * pz) / c;
      const size = Math.sqrt(u * u + v * v + w * w);
      const slope = Math.sqrt((u / a) ** 2 + (v / b) ** 2 + (w / c) ** 2);
      return slope < 1e-9 ? -least : (size * (size - 1)) / slope;
    },
    ...reaching(
      center,
      [0, 1, 2].map((k) => Math.hypot(m[k * 3] * a, m[k * 3 + 1] * b, m[k * 3 + 2] * c)),
    ),
  };
}

/** A box with rounded edges, turned by degrees about its centre. */
export function block(center: Point, half: Point, round: number, degrees: Point = [0, 0, 0]): Shape {
  const [cx, cy, cz] = center;
  const m = turn(degrees);
  const [a, b, c] = half.map((h) => h - round);
  return {
    at: (x, y, z) => {
      const px = x - cx;
      const py = y - cy;
      const pz = z - cz;
      const u = Math.abs(m[0] * px + m[3] * py + m[6] * pz) - a;
      const v = Math.abs(m[1] * px + m[4] * py + m[7] * pz) - b;
      const w = Math.abs(m[2] * px + m[5] * py + m[8] * pz) - c;
      const outside = Math.sqrt(Math.max(u, 0) ** 2 + Math.max(v, 0) ** 2 + Math.max(w, 0) ** 2);
      return outside + Math.min(Math.max(u, v, w), 0) - round;
    },
    ...reaching(
      center,
      [0, 1, 2].map((k) => half.reduce((sum, h, i) => sum + Math.abs(m[k * 3 + i]) * h, 0)),
    ),
  };
}

/** An upright oval drum with rounded edges and a slight waist: radii in x and z, half height in y. */
export function drum(center: Point, radii: Point, round: number, waist = 0): Shape {
  const [cx, cy, cz] = center;
  const [a, h, b] = radii;
  return {
    at: (x, y, z) => {
      const py = y - cy;
      const thin = 1 - waist * (1 - Math.min(1, (py / h) ** 2));
      const u = (x - cx) / (a * thin - round);
      const v = (z - cz) / (b * thin - round);
      const k = Math.sqrt(u * u + v * v);
      const slope = Math.sqrt((u / a) ** 2 + (v / b) ** 2);
      const side = slope < 1e-9 ? -Math.min(a, b) : (k * (k - 1)) / slope;
      const top = Math.abs(py) - h + round;
      const outside = Math.sqrt(Math.max(side, 0) ** 2 + Math.max(top, 0) ** 2);
      return outside + Math.min(Math.max(side, top), 0) - round;
    },
    low: [cx - a, cy - h, cz - b],
    high: [cx + a, cy + h, cz + b],
  };
}

const smoothMinimum = (a: number, b: number, soft: number): number => {
  const h = soft - Math.abs(a - b);
  return h > 0 ? Math.min(a, b) - (h * h) / (4 * soft) : Math.min(a, b);
};

/** A round rod along the smooth curve through [x, y, z, radius] points. */
export function rods(through: readonly (readonly number[])[]): Shape {
  const points = through.length > 2 ? curve(through, (through.length - 1) * 6) : through;
  const count = points.length - 1;
  // For each piece: its start, its span, one over the span's squared length, the radius as a cubic
  // (so that light runs smoothly over the joints), then its middle and reach for skipping it.
  const flat = new Float64Array(count * 15);
  const slope = (i: number): number =>
    count === 1
      ? points[1][3] - points[0][3]
      : (points[Math.min(i + 1, count)][3] - points[Math.max(i - 1, 0)][3]) / (i === 0 || i === count ? 1 : 2);
  for (let i = 0; i < count; i++) {
    const [a, b] = [points[i], points[i + 1]];
    const span = [b[0] - a[0], b[1] - a[1], b[2] - a[2]];
    const size = span[0] ** 2 + span[1] ** 2 + span[2] ** 2;
    const [m0, m1] = [slope(i), slope(i + 1)];
    const rise = b[3] - a[3];
    flat.set(
      [a[0], a[1], a[2], ...span, 1 / (size + 1e-12), a[3], m0, 3 * rise - 2 * m0 - m1, m0 + m1 - 2 * rise],
      i * 15,
    );
    flat.set(
      [a[0] + span[0] / 2, a[1] + span[1] / 2, a[2] + span[2] / 2, Math.sqrt(size) / 2 + Math.max(a[3], b[3]) * 1.05],
      i * 15 + 11,
    );
  }
  return {
    at: (x, y, z) => {
      let best = Infinity;
      for (let o = 0; o < flat.length; o += 15) {
        const reach = best + flat[o + 14];
        if (
          reach < Infinity &&
          (reach < 0 || (x - flat[o + 11]) ** 2 + (y - flat[o + 12]) ** 2 + (z - flat[o + 13]) ** 2 > reach * reach)
        )
          continue;
        const dx = flat[o + 3];
        const dy = flat[o + 4];
        const dz = flat[o + 5];
        const px = x - flat[o];
        const py = y - flat[o + 1];
        const pz = z - flat[o + 2];
        const t = clamp((px * dx + py * dy + pz * dz) * flat[o + 6], 0, 1);
        const gap = Math.sqrt((px - t * dx) ** 2 + (py - t * dy) ** 2 + (pz - t * dz) ** 2);
        best = Math.min(best, gap - flat[o + 7] - t * (flat[o + 8] + t * (flat[o + 9] + t * flat[o + 10])));
      }
      return best;
    },
    ...around(
      points,
      points.map((p) => p[3]),
    ),
  };
}

/**
 * Like `rods` with flat sections: points are [x, y, z, half width, half thickness], and
 * `wide` is the direction in which the width lies.
 */
export function blades(through: readonly (readonly number[])[], wide: Point): Shape {
  const points = through.length > 2 ? curve(through, (through.length - 1) * 3) : through;
  const parts = points.slice(1).map((end, i) => {
    const start = points[i];
    const from = start as unknown as Point;
    const span = subtract(end as unknown as Point, from);
    const side = sideways(wide, unit(span));
    return { start, end, span, side, flat: unit(cross(unit(span), side)), size: Math.hypot(...span) };
  });
  return {
    at: (x, y, z) => {
      let best = Infinity;
      for (const { start, end, span, side, flat, size } of parts) {
        const px = x - start[0];
        const py = y - start[1];
        const pz = z - start[2];
        const along = (px * span[0] + py * span[1] + pz * span[2]) / size;
        const t = clamp(along / size, 0, 1);
        const w = start[3] + t * (end[3] - start[3]);
        const d = start[4] + t * (end[4] - start[4]);
        const u = px * side[0] + py * side[1] + pz * side[2];
        const v = px * flat[0] + py * flat[1] + pz * flat[2];
        const over = along < 0 ? along : along > size ? along - size : 0;
        const least = Math.min(w, d);
        const ku = u / w;
        const kv = v / d;
        const ko = over / least;
        const k = Math.sqrt(ku * ku + kv * kv + ko * ko);
        const slope = Math.sqrt((ku / w) ** 2 + (kv / d) ** 2 + (ko / least) ** 2);
        best = Math.min(best, slope < 1e-9 ? -least : (k * (k - 1)) / slope);
      }
      return best;
    },
    ...around(
      points,
      points.map((p) => Math.max(p[3], p[4])),
    ),
  };
}

/** Thick triangles side by side; `half` is half their thickness. */
export function plates(triangles: readonly (readonly [Point, Point, Point])[], half: number): Shape {
  const parts = triangles.map(([a, b, c]) => {
    const sides = [subtract(b, a), subtract(c, b), subtract(a, c)];
    const normal = unit(cross(sides[0], sides[2]));
    const middle = [0, 1, 2].map((k) => (a[k] + b[k] + c[k]) / 3);
    const reach = Math.max(...[a, b, c].map((corner) => Math.hypot(...corner.map((v, k) => v - middle[k])))) + half;
    return { corners: [a, b, c], sides, normal, middle, reach, walls: sides.map((side) => cross(side, normal)) };
  });
  const corners = triangles.flat();
  return {
    at: (x, y, z) => {
      let best = Infinity;
      for (const { corners: at, sides, normal, middle, reach, walls } of parts) {
        const near = best + reach;
        if (
          near < Infinity &&
          (near < 0 || (x - middle[0]) ** 2 + (y - middle[1]) ** 2 + (z - middle[2]) ** 2 > near * near)
        )
          continue;
        let over = false;
        let gap = Infinity;
        for (let i = 0; i < 3; i++) {
          const px = x - at[i][0];
          const py = y - at[i][1];
          const pz = z - at[i][2];
          const side = sides[i];
          if (px * walls[i][0] + py * walls[i][1] + pz * walls[i][2] < 0) over = true;
          const t = clamp(
            (px * side[0] + py * side[1] + pz * side[2]) / (side[0] ** 2 + side[1] ** 2 + side[2] ** 2),
            0,
            1,
          );
          gap = Math.min(gap, (px - t * side[0]) ** 2 + (py - t * side[1]) ** 2 + (pz - t * side[2]) ** 2);
        }
        const flat = Math.abs((x - at[0][0]) * normal[0] + (y - at[0][1]) * normal[1] + (z - at[0][2]) * normal[2]);
        best = Math.min(best, (over ? Math.sqrt(gap) : flat) - half);
      }
      return best;
    },
    ...around(
      corners,
      corners.map(() => half),
    ),
  };
}

/** A thick curved plate through rows of points; each row has the same number of them. */
export function curvedPlate(rows: readonly (readonly Point[])[], half: number, across = 4, along = 14): Shape {
  const at = (u: number, v: number): Point => patchAt(rows, u, v);
  const triangles: [Point, Point, Point][] = [];
  for (let i = 0; i < across; i++)
    for (let k = 0; k < along; k++) {
      const [a, b, c, d] = [
        at(i / across, k / along),
        at((i + 1) / across, k / along),
        at((i + 1) / across, (k + 1) / along),
        at(i / across, (k + 1) / along),
      ];
      triangles.push([a, b, c], [a, c, d]);
    }
  return plates(triangles, half);
}

/** Lower bound of the distance to a box; 0 inside. */
function toBox(shape: Shape, x: number, y: number, z: number): number {
  const { low, high } = shape;
  const dx = x < low[0] ? low[0] - x : x > high[0] ? x - high[0] : 0;
  const dy = y < low[1] ? low[1] - y : y > high[1] ? y - high[1] : 0;
  const dz = z < low[2] ? low[2] - z : z > high[2] ? z - high[2] : 0;
  return dx + dy + dz === 0 ? 0 : Math.sqrt(dx * dx + dy * dy + dz * dz);
}

/** All shapes as one, the seams filled over a width of `soft`. */
export function melt(soft: number, ...shapes: Shape[]): Shape {
  const low = [0, 1, 2].map((k) => Math.min(...shapes.map((s) => s.low[k])) - soft / 4);
  const high = [0, 1, 2].map((k) => Math.max(...shapes.map((s) => s.high[k])) + soft / 4);
  return {
    at: (x, y, z) => {
      let best = Infinity;
      for (const shape of shapes) {
        if (best < Infinity) {
          const gap = toBox(shape, x, y, z);
          if (gap > 0 && gap > best + soft) continue;
        }
        const d = shape.at(x, y, z);
        best = soft > 0 ? smoothMinimum(best, d, soft) : Math.min(best, d);
      }
      return best;
    },
    low: low as unknown as Point,
    high: high as unknown as Point,
  };
}

/** The shape without the others; the new edges are rounded over `soft`. */
export function carve(shape: Shape, soft: number, ...cuts: Shape[]): Shape {
  return {
    ...shape,
    at: (x, y, z) => {
      let d = shape.at(x, y, z);
      for (const cut of cuts) {
        const gap = toBox(cut, x, y, z);
        if (gap > 0 && -gap < d - soft) continue;
        d = -smoothMinimum(-d, cut.at(x, y, z), soft);
      }
      return d;
    },
  };
}

/** What the shape has in common with a region; only the first shape's box counts. */
export function within(shape: Shape, region: Distance, soft = 0.05): Shape {
  return { ...shape, at: (x, y, z) => -smoothMinimum(-shape.at(x, y, z), -region(x, y, z), soft) };
}

/** The same shape with its surface moved out by `by` (in, when negative). */
export function grown(shape: Shape, by: number): Shape {
  const more = Math.max(by, 0);
  return {
    at: (x, y, z) => shape.at(x, y, z) - by,
    low: shape.low.map((v) => v - more) as unknown as Point,
    high: shape.high.map((v) => v + more) as unknown as Point,
  };
}

/** Hills are looked up by height, in bands of this many centimetres. */
const BAND = 1.5;

/** The shape with soft hills on it: [x, y, z, radius, height]. Where hills overlap, their heights add up. */
export function swollen(shape: Shape, hills: readonly (readonly number[])[]): Shape {
  const bottom = Math.min(...hills.map(([, y, , radius]) => y - radius));
  const top = Math.max(...hills.map(([, y, , radius]) => y + radius));
  const bands = Array.from({ length: Math.ceil((top - bottom) / BAND) }, (_, i) => {
    const from = bottom + i * BAND;
    return Float64Array.from(hills.filter(([, y, , r]) => y + r > from && y - r < from + BAND).flat());
  });
  const highest = Math.max(0, ...hills.map((hill) => hill[4]));
  return {
    ...grown(shape, highest),
    at: (x, y, z) => {
      let d = shape.at(x, y, z);
      const table = bands[Math.floor((y - bottom) / BAND)];
      if (!table || Math.abs(d) > 6) return d;
      for (let i = 0; i < table.length; i += 5) {
        const squared = (x - table[i]) ** 2 + (y - table[i + 1]) ** 2 + (z - table[i + 2]) ** 2;
        const near = 1 - squared / (table[i + 3] * table[i + 3]);
        if (near > 0) d -= table[i + 4] * near * near * near;
      }
      return d;
    },
  };
}

/**
 * Ridges and furrows for `swollen`, as a sculptor's thumb adds and takes clay: each runs along the smooth curve through
 * [x, y, z, radius, height] points, as a chain of hills so close that they can't be told apart.
 */
export function ridges(strokes: readonly (readonly (readonly number[])[])[]): number[][] {
  return strokes.flatMap((stroke) => {
    if (stroke.length === 1) return [[...stroke[0]]];
    const reach = Math.min(...stroke.map((point) => point[3]));
    const lengths = stroke
      .slice(1)
      .map(([x, y, z], i) => Math.hypot(x - stroke[i][0], y - stroke[i][1], z - stroke[i][2]));
    const count = Math.max(2, Math.ceil((lengths.reduce((sum, part) => sum + part, 0) / reach) * 2.2));
    const chain = curve(stroke, count);
    return chain.map(([x, y, z, radius, height], i) => {
      const [before, after] = [chain[Math.max(i - 1, 0)], chain[Math.min(i + 1, count)]];
      const step = Math.hypot(after[0] - before[0], after[1] - before[1], after[2] - before[2]) / 2;
      // A row of such hills rises by this much more than each of them.
      return [x, y, z, radius, (height * step) / (0.914 * radius)];
    });
  });
}

/** Both sides of the body from the left one. Where they meet in the middle, `soft` rounds the seam. */
export function bothSides(shape: Shape, soft = 0): Shape {
  const reach = Math.max(Math.abs(shape.low[0]), Math.abs(shape.high[0]));
  return {
    at: (x, y, z) => shape.at(soft ? Math.hypot(x, soft) : Math.abs(x), y, z),
    low: [-reach, shape.low[1], shape.low[2]],
    high: [reach, shape.high[1], shape.high[2]],
  };
}

/** Bumps of the given height and size, for surfaces that aren't machined. */
export function rough(shape: Shape, height: number, size: number): Shape {
  const f = 1 / size;
  return {
    ...grown(shape, height),
    at: (x, y, z) => {
      const d = shape.at(x, y, z);
      return Math.abs(d) > height * 4 ? d : d + height * noise(x * f, y * f, z * f);
    },
  };
}

/** Where a point of a placed shape's own frame comes to lie. */
export function placedPoint([x, y, z]: Point, place: Point, degrees: Point): Point {
  const m = turn(degrees);
  return [0, 1, 2].map((k) => place[k] + m[k * 3] * x + m[k * 3 + 1] * y + m[k * 3 + 2] * z) as unknown as Point;
}

/** A shape made around the origin, turned by degrees and set down at a place. */
export function placed(shape: Shape, place: Point, degrees: Point = [0, 0, 0], size = 1): Shape {
  const m = turn(degrees);
  const corners: number[][] = [];
  for (const x of [shape.low[0], shape.high[0]])
    for (const y of [shape.low[1], shape.high[1]])
      for (const z of [shape.low[2], shape.high[2]])
        corners.push([0, 1, 2].map((k) => place[k] + size * (m[k * 3] * x + m[k * 3 + 1] * y + m[k * 3 + 2] * z)));
  return {
    at: (x, y, z) => {
      const px = (x - place[0]) / size;
      const py = (y - place[1]) / size;
      const pz = (z - place[2]) / size;
      return (
        size *
        shape.at(
          m[0] * px + m[3] * py + m[6] * pz,
          m[1] * px + m[4] * py + m[7] * pz,
          m[2] * px + m[5] * py + m[8] * pz,
        )
      );
    },
    ...around(
      corners,
      corners.map(() => 0),
    ),
  };
}

/**
 * A body given by its level sections: [y, middle x, middle z, half width, half depth]. Two more numbers say how far it
 * reaches to the right and to the back, where that differs. `square` above 2 makes the sections boxier. The ends close
 * with what the last sections leave.
 */
export function stack(levels: readonly (readonly number[])[], square = 2): Shape {
  const sorted = levels
    .map(([y, x, z, left, front, right = left, back = front]) => [y, x, z, left, front, right, back])
    .sort((a, b) => a[0] - b[0]);
  const bottom = sorted[0][0];
  const top = sorted[sorted.length - 1][0];
  const steps = 160;
  const rise = (top - bottom) / steps;
  const table = new Float64Array((steps + 1) * 6);
  let place = 0;
  for (let i = 0; i <= steps; i++) {
    const y = bottom + ((top - bottom) * i) / steps;
    while (place < sorted.length - 2 && sorted[place + 1][0] < y) place++;
    const share = (y - sorted[place][0]) / (sorted[place + 1][0] - sorted[place][0]);
    table.set(curveAt(sorted, (place + share) / (sorted.length - 1)).slice(1), i * 6);
  }
  return {
    at: (x, y, z) => {
      // Three neighbours weigh in, so that the surface has no creases between the table's rows.
      const level = clamp(((y - bottom) / (top - bottom)) * steps, 0.5, steps - 0.501) + 0.5;
      const o = (Math.floor(level) - 1) * 6;
      const f = level - Math.floor(level);
      const p = 0.5 * (1 - f) * (1 - f);
      const q = 0.5 + f * (1 - f);
      const r = 0.5 * f * f;
      const dx = x - table[o] * p - table[o + 6] * q - table[o + 12] * r;
      const dz = z - table[o + 1] * p - table[o + 7] * q - table[o + 13] * r;
      const i = o + (dx > 0 ? 2 : 4);
      const k = o + (dz > 0 ? 3 : 5);
      const a = Math.max(table[i] * p + table[i + 6] * q + table[i + 12] * r, 0.05);
      const b = Math.max(table[k] * p + table[k + 6] * q + table[k + 12] * r, 0.05);
      const u = Math.abs(dx) / a;
      const v = Math.abs(dz) / b;
      const size = square === 2 ? Math.sqrt(u * u + v * v) : (u ** square + v ** square) ** (1 / square);
      const slope =
        size < 1e-6 ? 1 / Math.min(a, b) : Math.sqrt((u / a) ** 2 + (v / b) ** 2) / Math.max(Math.hypot(u, v), 1e-6);
      // Where the body narrows quickly, its surface is nearer than a level section tells.
      const change = (c: number): number =>
        ((1 - f) * (table[c + 6] - table[c]) + f * (table[c + 12] - table[c + 6])) / rise;
      const narrowing = ((u * change(i)) ** 2 + (v * change(k)) ** 2) / (u * u + v * v + 1e-9);
      const side = (size - 1) / slope / (1 + narrowing * narrowing) ** 0.25;
      const over = Math.max(bottom - y, y - top);
      return over > 0 ? Math.sqrt(Math.max(side, 0) ** 2 + over ** 2) : Math.max(side, over);
    },
    ...around(
      sorted.map((l): number[] => [l[1], l[0], l[2]]),
      sorted.map((l) => Math.max(...l.slice(3)) * 1.1),
    ),
  };
}

/** The nearest place on a shape's surface, moved out by `lift`. */
export function onSurface(shape: Shape, from: Point, lift = 0): Point {
  let [x, y, z] = from;
  const e = 0.02;
  for (let i = 0; i < 12; i++) {
    const gx = shape.at(x + e, y, z) - shape.at(x - e, y, z);
    const gy = shape.at(x, y + e, z) - shape.at(x, y - e, z);
    const gz = shape.at(x, y, z + e) - shape.at(x, y, z - e);
    const size = Math.hypot(gx, gy, gz) || 1;
    // Where the field is steeper than a true distance, a full step would overshoot.
    const gap = ((shape.at(x, y, z) - lift) * 0.8) / Math.max(1, size / (2 * e));
    x -= (gx / size) * gap;
    y -= (gy / size) * gap;
    z -= (gz / size) * gap;
  }
  return [x, y, z];
}
