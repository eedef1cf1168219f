/** Shapes like organs, of any number and size, so that the benchmark needs no files. */

export interface Shape {
  positions: Float32Array;
  indices: Uint32Array;
}

const COLUMNS = 60;

/** A closed, dented surface of about `triangles` triangles; `seed` decides its form. */
export function makeShape(triangles: number, seed: number): Shape {
  const rows = Math.max(2, Math.round(triangles / COLUMNS / 2));
  const positions = new Float32Array(3 * (rows + 1) * (COLUMNS + 1));
  const indices = new Uint32Array(6 * rows * COLUMNS);
  let p = 0;
  let i = 0;
  for (let row = 0; row <= rows; row++) {
    const polar = (row / rows) * Math.PI;
    for (let column = 0; column <= COLUMNS; column++) {
      const angle = (column / COLUMNS) * 2 * Math.PI;
      const radius = 1 + 0.25 * Math.sin((2 + (seed % 4)) * angle + seed) * Math.sin((1 + (seed % 3)) * polar);
      positions[p++] = radius * Math.sin(polar) * Math.cos(angle);
      positions[p++] = radius * Math.cos(polar);
      positions[p++] = -radius * Math.sin(polar) * Math.sin(angle);
      if (row === rows || column === COLUMNS) continue;
      const a = row * (COLUMNS + 1) + column;
      const b = a + COLUMNS + 1;
      indices.set([a, b, a + 1, a + 1, b, b + 1], i);
      i += 6;
    }
  }
  return { positions, indices };
}

/** The shape as the asset service sends it, with its path inside. */
export function encodeShape({ positions, indices }: Shape, path: string): ArrayBuffer {
  const id = new TextEncoder().encode(path.padEnd(Math.ceil(path.length / 4) * 4));
  const header = Uint32Array.of(
    17,
    id.length,
    0,
    positions.byteLength,
    positions.byteLength,
    indices.byteLength,
    0,
    0,
    0,
    0,
    0,
  );
  const buffer = new Uint8Array(44 + id.length + 2 * positions.byteLength + indices.byteLength);
  let offset = 0;
  for (const part of [header, id, positions, positions, indices]) {
    buffer.set(new Uint8Array(part.buffer, part.byteOffset, part.byteLength), offset);
    offset += part.byteLength;
  }
  return buffer.buffer;
}

/** Numbers from 0 to 1, the same in every run. */
export function makeRandom(seed = 1): () => number {
  let state = seed;
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}
