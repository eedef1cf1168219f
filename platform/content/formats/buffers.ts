/**
 * The engine's binary shapes: geometry in the quantized and in the float layout, and morph
 * buffers. All numbers are little-endian; each buffer carries its own asset path, which is how
 * the asset channel's client finds the request that it answers.
 */
import { createHash } from "node:crypto";
import { boundsOf, type Mesh } from "../shapes/mesh.ts";

const FLOAT_LAYOUT = 17;
const QUANTIZED_LAYOUT = 18;

/** The path as bytes, with blanks up to the next multiple of 4 counted from `start`. */
function pathBytes(path: string, start: number): Buffer {
  const text = Buffer.from(path);
  return Buffer.concat([text, Buffer.alloc((4 - ((start + text.length) % 4)) % 4, " ")]);
}

/** A geometry or morph buffer under another asset path. */
export function withPath(buffer: Buffer, path: string): Buffer {
  const isQuantized = buffer.readUInt32LE(0) === QUANTIZED_LAYOUT;
  const start = isQuantized ? buffer.readUInt32LE(12) : 44;
  const [id, oldLength] = [pathBytes(path, start), buffer.readUInt32LE(4)];
  const renamed = Buffer.concat([buffer.subarray(0, start), id, buffer.subarray(start + oldLength)]);
  renamed.writeUInt32LE(id.length, 4);
  // Quantized geometry also says where its indices begin.
  const indices = isQuantized ? buffer.readUInt32LE(16) : 0;
  if (indices) renamed.writeUInt32LE(indices + id.length - oldLength, 16);
  return renamed;
}

/**
 * The path with a hash of the buffer behind it, and the buffer under that path. Labels of saved models name a triangle by
 * its number, so a path never gets another shape.
 */
export function underOwnPath(path: string, buffer: Buffer): [string, Buffer] {
  const ownPath = `${path}.${createHash("sha256").update(buffer).digest("hex").slice(0, 8)}`;
  return [ownPath, withPath(buffer, ownPath)];
}

const bytesOf = (data: ArrayBufferView): Buffer => Buffer.from(data.buffer, data.byteOffset, data.byteLength);

export function floatGeometry(path: string, mesh: Mesh): Buffer {
  const id = pathBytes(path, 44);
  const header = Buffer.alloc(44);
  [
    FLOAT_LAYOUT,
    id.length,
    0,
    mesh.positions.byteLength,
    mesh.normals.byteLength,
    mesh.indices.byteLength,
    mesh.uvs.byteLength,
  ].forEach((value, i) => header.writeUInt32LE(value, i * 4));
  return Buffer.concat([header, id, ...[mesh.positions, mesh.normals, mesh.indices, mesh.uvs].map(bytesOf)]);
}

/** Two signed bytes for a unit vector: the octahedron unfolded onto a square. */
export function octahedral(normals: Float32Array): Int8Array {
  const out = new Int8Array((normals.length / 3) * 2);
  for (let i = 0; i < out.length / 2; i++) {
    const [x, y, z] = normals.subarray(i * 3, i * 3 + 3);
    const size = Math.abs(x) + Math.abs(y) + Math.abs(z) || 1;
    let u = x / size;
    let v = y / size;
    if (z < 0) [u, v] = [(1 - Math.abs(v)) * (u >= 0 ? 1 : -1), (1 - Math.abs(u)) * (v >= 0 ? 1 : -1)];
    out[i * 2] = Math.round(u * 127);
    out[i * 2 + 1] = Math.round(v * 127);
  }
  return out;
}

/** Centimetres between two places. Nobody sees finer steps, and they compress worse. */
const PLACE_STEP = 0.004;

/** Sixteen bits for each number, in steps of about this size, and the move and scale that bring it back. */
function quantized(values: Float32Array, width: number, step = 0): { data: Uint16Array; decode: Float32Array } {
  const low = new Array<number>(width).fill(Infinity);
  const high = new Array<number>(width).fill(-Infinity);
  for (let i = 0; i < values.length; i++) {
    low[i % width] = Math.min(low[i % width], values[i]);
    high[i % width] = Math.max(high[i % width], values[i]);
  }
  const scales = high.map((v, k) => Math.max((v - low[k]) / 65535, step, 1e-10));
  return {
    data: Uint16Array.from(values, (v, i) => Math.round((v - low[i % width]) / scales[i % width])),
    decode: Float32Array.from([...low, ...scales]),
  };
}

const even = (data: Buffer, to: number): Buffer => Buffer.concat([data, Buffer.alloc((to - (data.length % to)) % to)]);

/** `uvStep` is what a texture of the known size can do without. */
export function quantizedGeometry(path: string, mesh: Mesh, uvStep = 0): Buffer {
  const { low, high } = boundsOf(mesh.positions);
  const size = Math.max(...high.map((v, k) => v - low[k]));
  const positions = quantized(mesh.positions, 3, Math.min(PLACE_STEP, size / 8192));
  const uvs = quantized(mesh.uvs, 2, uvStep);
  const vertices = mesh.positions.length / 3;
  const indices =
    vertices <= 256 ? Uint8Array.from(mesh.indices) : vertices < 65536 ? Uint16Array.from(mesh.indices) : mesh.indices;
  const idOffset = 36 + 6;
  const id = pathBytes(path, idOffset);
  const body = even(
    Buffer.concat([positions.decode, uvs.decode, positions.data, uvs.data, octahedral(mesh.normals)].map(bytesOf)),
    4,
  );
  const header = Buffer.alloc(idOffset);
  [
    QUANTIZED_LAYOUT,
    id.length,
    0,
    idOffset,
    idOffset + id.length + body.length,
    positions.data.byteLength,
    vertices * 2,
    indices.byteLength,
  ].forEach((value, i) => header.writeUInt32LE(value, i * 4));
  header.writeUInt16LE(positions.decode.byteLength, 32);
  header.writeUInt8(indices.BYTES_PER_ELEMENT, 34);
  header.writeUInt8(1, 35);
  header.writeUInt32LE(uvs.data.byteLength, 36);
  return Buffer.concat([header, id, body, bytesOf(indices)]);
}

/** One full set of places and normals for each key time. */
export interface Morph {
  times: number[];
  positions: Float32Array[];
  normals: Float32Array[];
}

export function floatMorph(path: string, morph: Morph): Buffer {
  const id = pathBytes(path, 44);
  const times = pathBytes(JSON.stringify(morph.times), 0);
  const header = Buffer.alloc(44);
  const size = (parts: Float32Array[]): number => parts.reduce((sum, part) => sum + part.byteLength, 0);
  [FLOAT_LAYOUT, id.length, times.length, size(morph.positions), size(morph.normals)].forEach((value, i) =>
    header.writeUInt32LE(value, i * 4),
  );
  return Buffer.concat([header, id, times, ...[...morph.positions, ...morph.normals].map(bytesOf)]);
}

export function quantizedMorph(path: string, morph: Morph): Buffer {
  const idOffset = 36;
  const id = pathBytes(path, idOffset);
  const times = pathBytes(JSON.stringify({ keys: morph.times }), 0);
  const keys = morph.positions.map((key) => quantized(key, 3));
  const normals = morph.normals.map(octahedral);
  const header = Buffer.alloc(idOffset);
  const size = (parts: ArrayBufferView[]): number => parts.reduce((sum, part) => sum + part.byteLength, 0);
  [QUANTIZED_LAYOUT, id.length, times.length, idOffset, 0, size(keys.map((k) => k.data)), size(normals)].forEach(
    (value, i) => header.writeUInt32LE(value, i * 4),
  );
  header.writeUInt16LE(24 * keys.length, 32);
  return Buffer.concat([
    header,
    id,
    times,
    ...[...keys.map((k) => k.decode), ...keys.map((k) => k.data), ...normals].map(bytesOf),
  ]);
}
