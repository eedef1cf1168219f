/**
 * Turns a distance field into triangles: one vertex for each grid cell that the surface
 * crosses (surface nets), pulled onto the true surface, with normals from the field.
 */
import type { Shape } from "./field.ts";
import type { Mesh } from "./mesh.ts";
import { refined } from "./refine.ts";
import type { Triangles } from "./refine.ts";
import { simplified } from "./simplify.ts";
import { slantedUvs } from "./uvs.ts";

/**
 * Grid steps along the side of a block that is sampled or skipped as a whole.
 */
const BLOCK = 4;

/** Samples only where the surface can be: far blocks are recognised by their centre's distance. */
function sampleNear(shape: Shape, step: number, origin: number[], size: number[]): Float32Array {
  const [nx, ny, nz] = size;
  // NaN marks points that weren't sampled; `netOf` makes no vertex in a cell that has one.
  const values = new Float32Array(nx * ny * nz).fill(NaN);
  // From centre to corner a block measures 4 · 0.87 = 3.48 steps. The factor 1.7 and the extra
  // step make about 6.9, which leaves room for fields that change faster than the true distance.
  const reach = step * BLOCK * 0.87 * 1.7 + step;
  for (let bz = 0; bz < nz; bz += BLOCK)
    for (let by = 0; by < ny; by += BLOCK)
      for (let bx = 0; bx < nx; bx += BLOCK) {
        const middle = (BLOCK / 2) * step;
        const far = shape.at(
          origin[0] + bx * step + middle,
          origin[1] + by * step + middle,
          origin[2] + bz * step + middle,
        );
        if (Math.abs(far) > reach) continue;
        // The far border is included, so every cell of the block has all eight corners.
        // Neighbouring blocks share these points.
        for (let z = bz; z <= Math.min(bz + BLOCK, nz - 1); z++)
          for (let y = by; y <= Math.min(by + BLOCK, ny - 1); y++)
            for (let x = bx; x <= Math.min(bx + BLOCK, nx - 1); x++) {
              const i = x + nx * (y + ny * z);
              // Only NaN differs from itself, so this skips points that another block has sampled.
              if (values[i] === values[i]) continue;
              values[i] = shape.at(origin[0] + x * step, origin[1] + y * step, origin[2] + z * step);
            }
      }
  return values;
}

/** One quick step towards the surface; grid vertices lie on inner chords otherwise. */
function pull(shape: Shape, point: Float64Array, step: number): void {
  const [x, y, z] = point;
  const e = step * 0.2;
  const here = shape.at(x, y, z);
  const gx = (shape.at(x + e, y, z) - here) / e;
  const gy = (shape.at(x, y + e, z) - here) / e;
  const gz = (shape.at(x, y, z + e) - here) / e;
  // Dividing by the squared slope makes the step right for fields that aren't true distances:
  // value 0.2 at slope 2 gives 0.05, and times the slope a way of 0.1. The lower bound keeps a
  // nearly level field from throwing the point far off.
  const slope = Math.max(gx * gx + gy * gy + gz * gz, 0.1);
  const move = Math.max(-step * 0.5, Math.min(step * 0.5, here / slope));
  point[0] -= gx * move;
  point[1] -= gy * move;
  point[2] -= gz * move;
}

/** Moves a point that lies near the surface onto it; `out` gets the place and the outward normal. */
function settle(shape: Shape, out: Float64Array, step: number): void {
  const e = step * 0.15;
  const [x, y, z] = out;
  const sides = [
    shape.at(x + e, y, z),
    shape.at(x - e, y, z),
    shape.at(x, y + e, z),
    shape.at(x, y - e, z),
    shape.at(x, y, z + e),
    shape.at(x, y, z - e),
  ];
  const gx = sides[0] - sides[1];
  const gy = sides[2] - sides[3];
  const gz = sides[4] - sides[5];
  const size = Math.sqrt(gx * gx + gy * gy + gz * gz) || 1;
  // The mean of the six samples stands in for the value at the point itself and saves a seventh
  // call.
  const here = (sides[0] + sides[1] + sides[2] + sides[3] + sides[4] + sides[5]) / 6;
  // The value over the slope is the distance to go, at most 0.4 steps either way. Without any
  // slope the normal is zero and the point stays.
  const move = Math.max(-step * 0.4, Math.min(step * 0.4, here / Math.max(size / (2 * e), 0.3)));
  out.set([x - (gx / size) * move, y - (gy / size) * move, z - (gz / size) * move, gx / size, gy / size, gz / size]);
}

/** How often a surface's triangles are halved at a place, where it has finer forms than its grid. */
export type Detail = (x: number, y: number, z: number) => number;

/**
 * A detail above this splits no further, but still tightens the tolerance and shortens the last
 * step onto the surface.
 */
const MOST_HALVINGS = 2;

/**
 * The surface of a shape, found on a grid of `step` centimetres and then thinned out where it
 * is flat. `tolerance` is how far thinning may move it.
 */
export function surface(shape: Shape, step: number, tolerance = Math.max(step * 0.13, 0.024), detail?: Detail): Mesh {
  // The order matters: refining needs the dense net, thinning moves vertices off the surface, and
  // only then are they settled and given normals.
  let dense = netOf(shape, step);
  for (let round = 1; detail && round <= MOST_HALVINGS; round++)
    dense = refined(
      dense,
      (x, y, z) => detail(x, y, z) >= round,
      (point) => pull(shape, point, step / 2 ** round),
    );
  // Each level of detail divides the tolerance by 1.5, so at level 2 it is 2.25 times stricter and
  // thinning doesn't undo the refinement.
  const allowed = detail ? (x: number, y: number, z: number): number => tolerance / 1.5 ** detail(x, y, z) : tolerance;
  const thin = simplified(dense.positions, dense.indices, allowed, step * 9);
  const { positions } = thin;
  const normals = new Float32Array(positions.length);
  const point = new Float64Array(6);
  for (let i = 0; i < positions.length; i += 3) {
    // `settle` reads the first three numbers and overwrites all six: the place, then the normal.
    point.set(positions.subarray(i, i + 3));
    settle(shape, point, step / 2 ** (detail?.(point[0], point[1], point[2]) ?? 0));
    positions.set(point.subarray(0, 3), i);
    normals.set(point.subarray(3), i);
  }
  return { positions, normals, uvs: slantedUvs(positions), indices: thin.indices };
}

function netOf(shape: Shape, step: number): Triangles {
  // The grid starts 1.5 steps before the box and ends at least 2 steps behind it, so the surface
  // can close within the grid. From 0 to 10 with step 1 it has 15 points, from -1.5 to 12.5.
  const origin = shape.low.map((v) => v - step * 1.5);
  const size = shape.high.map((v, k) => Math.ceil((v - origin[k]) / step) + 3);
  const [nx, ny, nz] = size;
  const values = sampleNear(shape, step, origin, size);
  const vertexOf = new Int32Array(values.length).fill(-1);
  const positions: number[] = [];
  // The bits of a corner's number are its place in the cell: 1 for x, 2 for y, 4 for z. Corner 5
  // is thus one step along x and one along z.
  const corner = [0, 1, nx, nx + 1, nx * ny, nx * ny + 1, nx * ny + nx, nx * ny + nx + 1];
  // Pairs of corners: four edges along x, then four along y and four along z.
  const edges = [0, 1, 2, 3, 4, 5, 6, 7, 0, 2, 1, 3, 4, 6, 5, 7, 0, 4, 1, 5, 2, 6, 3, 7];
  const point = new Float64Array(6);

  for (let z = 0; z < nz - 1; z++)
    for (let y = 0; y < ny - 1; y++)
      for (let x = 0; x < nx - 1; x++) {
        const i = x + nx * (y + ny * z);
        let inside = 0;
        let known = true;
        for (let c = 0; c < 8; c++) {
          const value = values[i + corner[c]];
          if (value !== value) {
            known = false;
            break;
          }
          if (value < 0) inside++;
        }
        if (!known || inside === 0 || inside === 8) continue;
        let sx = 0;
        let sy = 0;
        let sz = 0;
        let crossings = 0;
        for (let e = 0; e < 24; e += 2) {
          const a = edges[e];
          const b = edges[e + 1];
          const va = values[i + corner[a]];
          const vb = values[i + corner[b]];
          if (va < 0 === vb < 0) continue;
          // The share of the edge at which the value crosses zero: from -1 to 3 it is 0.25. The
          // signs differ here, so the divisor can't be 0.
          const t = va / (va - vb);
          sx += (a & 1) + t * ((b & 1) - (a & 1));
          sy += ((a >> 1) & 1) + t * (((b >> 1) & 1) - ((a >> 1) & 1));
          sz += (a >> 2) + t * ((b >> 2) - (a >> 2));
          crossings++;
        }
        // The vertex starts at the mean of the crossings and is then pulled onto the surface.
        point[0] = origin[0] + (x + sx / crossings) * step;
        point[1] = origin[1] + (y + sy / crossings) * step;
        point[2] = origin[2] + (z + sz / crossings) * step;
        vertexOf[i] = positions.length / 3;
        pull(shape, point, step);
        positions.push(point[0], point[1], point[2]);
      }

  const indices: number[] = [];
  const quad = (a: number, b: number, c: number, d: number): void => {
    if (a < 0 || b < 0 || c < 0 || d < 0) return;
    const gap = (p: number, q: number): number =>
      (positions[p * 3] - positions[q * 3]) ** 2 +
      (positions[p * 3 + 1] - positions[q * 3 + 1]) ** 2 +
      (positions[p * 3 + 2] - positions[q * 3 + 2]) ** 2;
    // Splitting along the shorter diagonal avoids slivers; both ways keep the turning sense of a,
    // b, c, d.
    if (gap(a, c) <= gap(b, d)) indices.push(a, b, c, a, c, d);
    else indices.push(a, b, d, b, c, d);
  };
  const steps = [1, nx, nx * ny];
  // Starting at 1 keeps the cells before this one, which are read below, inside the grid.
  for (let z = 1; z < nz - 1; z++)
    for (let y = 1; y < ny - 1; y++)
      for (let x = 1; x < nx - 1; x++) {
        const i = x + nx * (y + ny * z);
        // A crossed edge from this point would have given its cell a vertex, so without one there
        // is nothing to join.
        if (vertexOf[i] < 0) continue;
        const here = values[i] < 0;
        for (let axis = 0; axis < 3; axis++) {
          if (here === values[i + steps[axis]] < 0) continue;
          const u = steps[(axis + 1) % 3];
          const v = steps[(axis + 2) % 3];
          // The four cells round the crossed grid edge, in turn; their vertices make one quad.
          const [a, b, c, d] = [vertexOf[i], vertexOf[i - u], vertexOf[i - u - v], vertexOf[i - v]];
          // This order faces along the axis, which is outward when this point is inside; otherwise
          // it is reversed.
          if (here) quad(a, b, c, d);
          else quad(a, d, c, b);
        }
      }
  return { positions: Float32Array.from(positions), indices: Uint32Array.from(indices) };
}
