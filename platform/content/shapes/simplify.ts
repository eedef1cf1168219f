/**
 * Takes triangles away where the surface is flat. Each vertex remembers the planes it has stood
 * for (as a quadric), and an edge closes only while the new place stays near all of them.
 */

interface Quadrics {
  /** Ten numbers for each vertex: the upper half of a symmetric 4 × 4 matrix. */
  sums: Float64Array;
}

const SIZE = 10;

/**
 * Adds to each corner the squared distance from its triangle's plane, written as a quadratic form.
 * The normals have unit length, so large and small triangles weigh the same.
 */
function planes(positions: Float32Array | number[], indices: Uint32Array, count: number): Quadrics {
  const sums = new Float64Array(count * SIZE);
  for (let t = 0; t < indices.length; t += 3) {
    const [a, b, c] = [indices[t] * 3, indices[t + 1] * 3, indices[t + 2] * 3];
    const ux = positions[b] - positions[a];
    const uy = positions[b + 1] - positions[a + 1];
    const uz = positions[b + 2] - positions[a + 2];
    const vx = positions[c] - positions[a];
    const vy = positions[c + 1] - positions[a + 1];
    const vz = positions[c + 2] - positions[a + 2];
    let nx = uy * vz - uz * vy;
    let ny = uz * vx - ux * vz;
    let nz = ux * vy - uy * vx;
    // A triangle without area keeps a zero normal and so adds nothing, instead of spreading NaN.
    const size = Math.sqrt(nx * nx + ny * ny + nz * nz) || 1;
    nx /= size;
    ny /= size;
    nz /= size;
    const d = -(nx * positions[a] + ny * positions[a + 1] + nz * positions[a + 2]);
    // The order is xx, xy, xz, xd, yy, yz, yd, zz, zd, dd; `offPlanes` reads the sums by these
    // positions and doubles the mixed terms.
    const q = [nx * nx, nx * ny, nx * nz, nx * d, ny * ny, ny * nz, ny * d, nz * nz, nz * d, d * d];
    for (const corner of [a, b, c]) {
      const o = (corner / 3) * SIZE;
      for (let k = 0; k < SIZE; k++) sums[o + k] += q[k];
    }
  }
  return { sums };
}

/**
 * The sum of squared distances from a point to all planes gathered by `a` and `b`. With the single
 * plane z = 0, a point at z = 0.1 gives 0.01. A plane that both ends hold counts twice.
 */
function offPlanes(s: Float64Array, a: number, b: number, x: number, y: number, z: number): number {
  const i = a * SIZE;
  const j = b * SIZE;
  const q = (k: number): number => s[i + k] + s[j + k];
  return (
    q(0) * x * x +
    2 * q(1) * x * y +
    2 * q(2) * x * z +
    2 * q(3) * x +
    q(4) * y * y +
    2 * q(5) * y * z +
    2 * q(6) * y +
    q(7) * z * z +
    2 * q(8) * z +
    q(9)
  );
}

/** The triangles round each vertex, as start offsets into one list. */
function fans(indices: Uint32Array, count: number): { start: Uint32Array; list: Uint32Array } {
  // A counting sort: counts go one place to the right, so that the running sum turns them into
  // starts. Triangles 0 1 2 and 0 2 3 give starts 0, 2, 3, 5, 6, and vertex 2 finds its two
  // triangles at 3 and 4.
  const start = new Uint32Array(count + 1);
  for (const v of indices) start[v + 1]++;
  for (let i = 0; i < count; i++) start[i + 1] += start[i];
  const fill = start.slice();
  const list = new Uint32Array(indices.length);
  for (let i = 0; i < indices.length; i++) list[fill[indices[i]]++] = Math.floor(i / 3);
  return { start, list };
}

export interface Simplified {
  positions: Float32Array;
  indices: Uint32Array;
}

/** How far the surface may move, in centimetres: everywhere the same, or by place. */
export type Tolerance = number | ((x: number, y: number, z: number) => number);

/** `longest` is the length of the longest new edge in centimetres. */
export function simplified(
  from: Float32Array,
  triangles: Uint32Array,
  tolerance: Tolerance,
  longest: number,
): Simplified {
  // The caller's points stay untouched. Vertex numbers hold through all passes; closed ones merely
  // fall out of use until `packed` drops them.
  const positions = from.slice();
  const count = positions.length / 3;
  let indices = triangles;
  // Planes are taken once, from the untouched surface, and later only added together. Errors are
  // thus measured against the original and can't creep from pass to pass.
  const { sums } = planes(positions, indices, count);
  // A vertex stands for several planes by then, and their gaps add up.
  const limitAt = (x: number, y: number, z: number): number =>
    6 * (typeof tolerance === "number" ? tolerance : tolerance(x, y, z)) ** 2;
  const tooLong = longest * longest;

  // Tells whether moving `v` would spoil one of its triangles: by an edge that is too long, a
  // normal that swings too far or a sliver. It has to be asked for both ends of an edge, since
  // both move to the new place.
  const turnsOver = (
    fan: ReturnType<typeof fans>,
    v: number,
    other: number,
    x: number,
    y: number,
    z: number,
  ): boolean => {
    for (let f = fan.start[v]; f < fan.start[v + 1]; f++) {
      const t = fan.list[f] * 3;
      const k = indices[t] === v ? 0 : indices[t + 1] === v ? 1 : 2;
      const b = indices[t + ((k + 1) % 3)];
      const c = indices[t + ((k + 2) % 3)];
      // Triangles that hold both ends vanish with the edge, so their shape doesn't matter.
      if (b === other || c === other) continue;
      const bx = positions[b * 3];
      const by = positions[b * 3 + 1];
      const bz = positions[b * 3 + 2];
      const ex = positions[c * 3] - bx;
      const ey = positions[c * 3 + 1] - by;
      const ez = positions[c * 3 + 2] - bz;
      if ((x - bx) ** 2 + (y - by) ** 2 + (z - bz) ** 2 > tooLong) return true;
      const px = positions[v * 3] - bx;
      const py = positions[v * 3 + 1] - by;
      const pz = positions[v * 3 + 2] - bz;
      const ox = ey * pz - ez * py;
      const oy = ez * px - ex * pz;
      const oz = ex * py - ey * px;
      const nx = ey * (z - bz) - ez * (y - by);
      const ny = ez * (x - bx) - ex * (z - bz);
      const nz = ex * (y - by) - ey * (x - bx);
      const before = Math.sqrt(ox * ox + oy * oy + oz * oz);
      const after = Math.sqrt(nx * nx + ny * ny + nz * nz);
      // The dot product is below half the product of the lengths when the normal turns by more
      // than 60°.
      if (ox * nx + oy * ny + oz * nz < 0.5 * before * after) return true;
      // `after` is base times height, so the height must be at least 0.12 of the base. This also
      // stops a triangle flattened to nothing, which passes the test above because 0 < 0 is false.
      if (after < 0.12 * (ex * ex + ey * ey + ez * ez)) return true;
    }
    return false;
  };

  for (let pass = 0; pass < 14; pass++) {
    // The limit grows from 1/729 in the first pass to its full size in the ninth, so the flattest
    // places are thinned first.
    const patience = Math.min(1, ((pass + 1) / 9) ** 3);
    const fan = fans(indices, count);
    // Fans and indices aren't updated within a pass. Locking every vertex round a closed edge
    // keeps later edges away from triangles that have already changed.
    const busy = new Uint8Array(count);
    const moved = new Int32Array(count).fill(-1);
    let closed = 0;
    for (let i = 0; i < indices.length; i++) {
      const a = indices[i];
      const b = indices[i % 3 === 2 ? i - 2 : i + 1];
      // In a closed surface each edge appears once in either direction; only the one from the
      // lower number is tried.
      if (a > b || busy[a] || busy[b]) continue;
      const ax = positions[a * 3];
      const ay = positions[a * 3 + 1];
      const az = positions[a * 3 + 2];
      const bx = positions[b * 3];
      const by = positions[b * 3 + 1];
      const bz = positions[b * 3 + 2];
      if ((ax - bx) ** 2 + (ay - by) ** 2 + (az - bz) ** 2 > tooLong) continue;
      let best = Infinity;
      let share = 0;
      // The middle comes first and only a smaller error replaces it, so it wins ties.
      for (const t of [0.5, 0, 1]) {
        const error = offPlanes(sums, a, b, ax + (bx - ax) * t, ay + (by - ay) * t, az + (bz - az) * t);
        if (error < best) {
          best = error;
          share = t;
        }
      }
      if (best > limitAt(ax, ay, az) * patience) continue;
      const x = ax + (bx - ax) * share;
      const y = ay + (by - ay) * share;
      const z = az + (bz - az) * share;
      // For a neighbour of both ends, two triangles at `a` times two at `b` make 4. The two
      // corners opposite the edge give 8, and a third common neighbour would give 12.
      let shared = 0;
      for (let f = fan.start[a]; f < fan.start[a + 1]; f++) {
        const t = fan.list[f] * 3;
        for (let k = 0; k < 3; k++) {
          const c = indices[t + k];
          if (c === a || c === b) continue;
          for (let g = fan.start[b]; g < fan.start[b + 1]; g++) {
            const u = fan.list[g] * 3;
            if (indices[u] === c || indices[u + 1] === c || indices[u + 2] === c) shared++;
          }
        }
      }
      // Two triangles on the edge count each opposite corner four times; more would pinch the surface.
      if (shared !== 8 || turnsOver(fan, a, b, x, y, z) || turnsOver(fan, b, a, x, y, z)) continue;
      positions[a * 3] = x;
      positions[a * 3 + 1] = y;
      positions[a * 3 + 2] = z;
      // The merged vertex answers for the planes of both, so later passes can't forget what `b`
      // stood for.
      for (let k = 0; k < SIZE; k++) sums[a * SIZE + k] += sums[b * SIZE + k];
      moved[b] = a;
      closed++;
      for (const v of [a, b])
        for (let f = fan.start[v]; f < fan.start[v + 1]; f++)
          for (let k = 0; k < 3; k++) busy[indices[fan.list[f] * 3 + k]] = 1;
    }
    const kept = new Uint32Array(indices.length);
    let length = 0;
    for (let t = 0; t < indices.length; t += 3) {
      // One lookup is enough: `a` is locked once it has taken in `b`, so it can't itself be moved
      // in the same pass.
      const corners = [0, 1, 2].map((k) => (moved[indices[t + k]] >= 0 ? moved[indices[t + k]] : indices[t + k]));
      if (corners[0] === corners[1] || corners[1] === corners[2] || corners[0] === corners[2]) continue;
      kept.set(corners, length);
      length += 3;
    }
    indices = kept.subarray(0, length);
    // When little closes, the early passes are cut short: setting 7 lets the loop go on with pass
    // 8, where the full limit applies. From there on, a pass with so little gain ends the work.
    if (closed < count * 0.001) {
      if (pass < 8) pass = Math.max(pass, 7);
      else break;
    }
  }
  return packed(positions, indices);
}

/** Drops vertices that no triangle uses. */
function packed(positions: Float32Array, indices: Uint32Array): Simplified {
  const places = new Int32Array(positions.length / 3).fill(-1);
  const kept: number[] = [];
  // New numbers follow the order of first use, and each is read from the length of `kept` before
  // the point is added.
  const renumbered = indices.map((v) => {
    if (places[v] < 0) {
      places[v] = kept.length / 3;
      kept.push(positions[v * 3], positions[v * 3 + 1], positions[v * 3 + 2]);
    }
    return places[v];
  });
  return { positions: Float32Array.from(kept), indices: renumbered };
}
