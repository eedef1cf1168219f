/*
 * Turns a morph buffer into a list of keys, each with a time and its own positions, and a box
 * around all of them. Both readers parse the times first, because their number tells into how many
 * equal parts the positions and normals are cut. The keys are then checked against the decoded
 * geometry, whose vertices they must match one for one. Texture coordinates and indices for the
 * tangents come from that geometry too.
 */
import { checkBoundary, FLOAT_LAYOUT, takeDecodeMatrix } from "./decode-geometry";
import {
  countVertices,
  type Boundary,
  type DecodedAttribute,
  type DecodedGeometry,
  type DecodedMorphKey,
  type DecodingSwitches,
} from "./decoded";
import { joinBoundaries, measure } from "./quantization";
import { AssetReader, SectionCursor } from "../asset-reader";
import { computeTangents } from "./tangents";

/** Decodes a morph buffer: complete sets of positions for the geometry's vertices, each at its time. */
export function decodeMorph(
  buffer: ArrayBuffer,
  morphId: string,
  geometry: DecodedGeometry,
  switches: DecodingSwitches = {},
): { morphKeys: DecodedMorphKey[]; boundary: Boundary } {
  const reader = new AssetReader(buffer, `Morph error '${morphId}'`);
  // A layout number other than 17 is read as quantized.
  const morphKeys = reader.u32(0) === FLOAT_LAYOUT ? readFloatLayout(reader) : readQuantizedLayout(reader);
  validate(reader, morphKeys, geometry);
  // Joined over the keys, so that the box holds the shape at each key's time and not just at the
  // first.
  const boundary = joinBoundaries(morphKeys.map(({ attributes }) => measure(attributes.position)));
  checkBoundary(reader, boundary);
  const { texcoord } = geometry.attributes;
  if (switches.computeTangents && texcoord) {
    for (const { attributes } of morphKeys) {
      // Tangents depend on the positions, so each key needs its own set, while the texture
      // coordinates and indices are shared.
      attributes.tangent = computeTangents(attributes.position, texcoord, geometry.indices);
    }
  }
  return { morphKeys, boundary };
}

function readFloatLayout(reader: AssetReader): DecodedMorphKey[] {
  const [idLength, textLength, positionLength, normalLength] = [4, 8, 12, 16].map((offset) => reader.u32(offset));
  // The text between the id and the position section holds the times, so its byte length is needed
  // here and again for the cursor's start.
  const times = readTimes(reader, 44 + idLength, textLength);
  const cursor = new SectionCursor(reader, 44 + idLength + textLength);
  // One section holds the positions of all keys in a row: for 2 keys of 4 vertices, 24 floats are
  // cut into two runs of 12.
  const positions = cut(reader, cursor.take(Float32Array, "position", positionLength), times.length);
  // An empty section is cut into empty arrays without an error; the test of normalLength below
  // then leaves the attribute out.
  const normals = cut(reader, cursor.take(Float32Array, "normal", normalLength), times.length);
  return times.map((time, key) => ({
    time,
    attributes: {
      position: { numComponents: 3, data: positions[key] },
      ...(normalLength > 0 && { normal: { numComponents: 3, data: normals[key], normalize: true } }),
    },
  }));
}

function readQuantizedLayout(reader: AssetReader): DecodedMorphKey[] {
  const [idLength, textLength, idOffset, positionLength, normalLength] = [4, 8, 12, 20, 24].map((offset) =>
    reader.u32(offset),
  );
  const times = readTimes(reader, idOffset + idLength, textLength);
  const cursor = new SectionCursor(reader, idOffset + idLength + textLength);
  // The header gives the bytes for all keys together: 48 bytes for 2 keys are 24 each. An uneven
  // share leaves a fraction, which the section checks refuse, and 0 means no matrices.
  const decodeLength = reader.u16(32) / times.length;
  // The matrices of all keys lie before the first positions, so this must finish before the cursor
  // takes anything else.
  const matrices = times.map(() => takeDecodeMatrix(reader, cursor, decodeLength));
  const positions = cut(reader, cursor.take(Uint16Array, "position", positionLength), times.length);
  const normals = cut(reader, cursor.take(Int8Array, "normal", normalLength), times.length);
  return times.map((time, key) => {
    const position: DecodedAttribute = { numComponents: 3, data: positions[key] };
    // Set only where there is a matrix, so that the member is absent rather than undefined.
    if (matrices[key]) position.decodeMat = matrices[key];
    const attributes: DecodedMorphKey["attributes"] = { position };
    if (normalLength > 0) attributes.normal = { numComponents: 2, data: normals[key], normalize: true };
    return { time, attributes };
  });
}

/** The times come as a plain list or as the member "keys" of a record. */
function readTimes(reader: AssetReader, offset: number, length: number): number[] {
  const text = reader.text("key time", offset, length);
  let times: unknown;
  try {
    times = JSON.parse(text);
  } catch (cause) {
    // The parser's error doesn't know the asset, so it is wrapped and kept as the cause.
    throw new Error(`${reader.subject}: the key times aren't JSON.`, { cause });
  }
  // For a JSON null the optional access gives undefined, which the next check refuses.
  const list = Array.isArray(times) ? times : (times as { keys?: unknown } | null)?.keys;
  // Number.isFinite converts nothing, so the string "1" or a null in the list is refused.
  if (!Array.isArray(list) || !list.every(Number.isFinite)) return reader.fail("the key times must be numbers.");
  if (list.length < 2) return reader.fail("morph must have at least two keys.");
  return list as number[];
}

/**
 * The parts are views on the same memory, not copies. The count is at least 2, as readTimes
 * refuses shorter lists, so the division is sound.
 */
function cut<T extends Int8Array | Uint16Array | Float32Array>(reader: AssetReader, values: T, count: number): T[] {
  const length = values.length / count;
  if (!Number.isInteger(length)) reader.fail(`${values.length} values can't be shared out evenly to ${count} keys.`);
  return Array.from({ length: count }, (_, key) => values.subarray(key * length, (key + 1) * length) as T);
}

/**
 * Looking at the first key is enough, since cut gives all keys the same length.
 */
function validate(reader: AssetReader, [{ attributes }]: DecodedMorphKey[], geometry: DecodedGeometry): void {
  const count = countVertices(attributes.position);
  if (count < 3) reader.fail("morph must have at least 3 positions.");
  if (attributes.normal && countVertices(attributes.normal) !== count)
    reader.fail("normals and positions don't match.");
  const expected = countVertices(geometry.attributes.position);
  // Also catches positions that end in the middle of a vertex: their count is a fraction, while
  // that of a validated geometry is whole.
  if (count !== expected) reader.fail(`a key has ${count} positions, but the geometry has ${expected}.`);
}
