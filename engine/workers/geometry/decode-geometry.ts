/*
 * Turns a geometry buffer into attributes, optional indices and a bounding box. The first 32-bit
 * number picks the reader: 17 is the float layout, 19 is refused, and anything else is read as
 * quantized. Both readers return the same shape, which is validated, then measured, then expanded
 * as the switches ask. Data that needs no conversion stays a view on the buffer, so the buffer
 * must not be changed while the result is in use. Morph decoding shares the layout number, the
 * boundary check and the reading of decode matrices.
 */
import { bigEnoughUintArray, type IndexArray } from "../../scene/geometry";
import {
  countVertices,
  type Boundary,
  type DecodedAttribute,
  type DecodedAttributes,
  type DecodedGeometry,
  type DecodingSwitches,
} from "./decoded";
import { decodeNormals, dequantize, makeDecodeMatrix, measure } from "./quantization";
import { AssetReader, SectionCursor } from "../asset-reader";
import { computeTangents } from "./tangents";

export const FLOAT_LAYOUT = 17;
const DRACO_LAYOUT = 19;

/**
 * What both readers produce. The indices are left out when the index section is empty.
 */
interface Shape {
  attributes: DecodedAttributes;
  indices?: IndexArray;
}

/** Decodes a geometry buffer. Attributes stay quantized unless the switches ask otherwise. */
export function decodeGeometry(
  buffer: ArrayBuffer,
  geometryId: string,
  switches: DecodingSwitches = {},
): DecodedGeometry {
  const reader = new AssetReader(buffer, `Geometry error '${geometryId}'`);
  const layout = reader.u32(0);
  if (layout === DRACO_LAYOUT) throw new Error("Draco geometry compression not supported");
  const shape = layout === FLOAT_LAYOUT ? readFloatLayout(reader) : readQuantizedLayout(reader);
  // Must come before the tangents are computed, as they look up vertices by index.
  validate(reader, shape);
  const boundary = measure(shape.attributes.position);
  checkBoundary(reader, boundary);
  expand(shape, switches);
  return { primitive: "triangles", ...shape, boundary };
}

/**
 * An infinite position shows up in the box, so six numbers are tested instead of the whole array.
 * Quantized positions are integers, so there the cause lies in the decode matrix.
 */
export function checkBoundary(reader: AssetReader, { min, max }: Boundary): void {
  if (![...min, ...max].every(Number.isFinite)) reader.fail("positions must be finite numbers.");
}

function readFloatLayout(reader: AssetReader): Shape {
  // The lengths are in bytes. The sections start after 44 bytes of header, the id and the text,
  // and are taken below in the order in which they are stored.
  const [idLength, textLength, positionLength, normalLength, indexLength, texcoordLength] = [4, 8, 12, 16, 20, 24].map(
    (offset) => reader.u32(offset),
  );
  const cursor = new SectionCursor(reader, 44 + idLength + textLength);
  const position: DecodedAttribute = {
    numComponents: 3,
    data: cursor.take(Float32Array, "position", positionLength),
  };
  const attributes: DecodedAttributes = { position };
  const normals = cursor.take(Float32Array, "normal", normalLength);
  // An empty section leaves the attribute out, so validate doesn't compare its count with the
  // positions.
  if (normals.length > 0) attributes.normal = { numComponents: 3, data: normals, normalize: true };
  const indices = cursor.take(Uint32Array, "index", indexLength);
  const texcoords = cursor.take(Float32Array, "texture coordinate", texcoordLength);
  if (texcoords.length > 0) attributes.texcoord = { numComponents: 2, data: texcoords };
  // If an index is out of range, the wide array is kept as it is, and validate can then report the
  // true number.
  return indices.length > 0 ? { attributes, indices: narrowIndices(indices, countVertices(position)) } : { attributes };
}

/** Indices must stay below the largest value of their width, which would end the primitive on the GPU. */
function narrowIndices(indices: Uint32Array, vertexCount: number): IndexArray {
  // Checked before the copy, which would cut off the high bytes of an index that is too large.
  return vertexCount < 65536 && largest(indices) < vertexCount ? bigEnoughUintArray(vertexCount, indices) : indices;
}

function readQuantizedLayout(reader: AssetReader): Shape {
  // Unlike the other sections, the indices have an offset of their own in the header, so the
  // cursor doesn't pass over them.
  const [idLength, textLength, idOffset, indexOffset, positionLength, normalLength, indexLength] = [
    4, 8, 12, 16, 20, 24, 28,
  ].map((offset) => reader.u32(offset));
  const decodeLength = reader.u16(32);
  const indexWidth = reader.u8(34);
  // The entries for the sets are 6 bytes apart, at 36, 42 and so on, and the first 4 bytes of each
  // hold the length. DataView can read them at offsets that aren't multiples of 4.
  const setLengths = Array.from({ length: reader.u8(35) }, (_, set) => reader.u32(36 + 6 * set));

  const cursor = new SectionCursor(reader, idOffset + idLength + textLength);
  const decodeMat = takeDecodeMatrix(reader, cursor, decodeLength);
  // Four floats for each set. They are taken for all sets, though just the first four are used,
  // because the positions come next.
  const texcoordDecodes = cursor.take(Float32Array, "texture coordinate decode", 16 * setLengths.length);
  const position: DecodedAttribute = { numComponents: 3, data: cursor.take(Uint16Array, "position", positionLength) };
  if (decodeMat) position.decodeMat = decodeMat;
  const attributes: DecodedAttributes = { position };
  // All sets are taken, even if one is kept, to bring the cursor to the normals.
  const sets = setLengths.map((length, set) => cursor.take(Uint16Array, `texture coordinate ${set}`, length));
  const normals = cursor.take(Int8Array, "normal", normalLength);
  if (normals.length > 0) attributes.normal = { numComponents: 2, data: normals };
  // With no sets at all, sets[0] is undefined and the comparison is false.
  if (sets[0]?.length > 0) {
    attributes.texcoord = {
      numComponents: 2,
      data: sets[0],
      decodeMat: makeDecodeMatrix(texcoordDecodes.subarray(0, 4)),
    };
  }
  if (indexLength === 0) return { attributes };
  return { attributes, indices: readIndices(reader, indexOffset, indexLength, indexWidth, countVertices(position)) };
}

export function takeDecodeMatrix(
  reader: AssetReader,
  cursor: SectionCursor,
  byteLength: number,
): Float32Array | undefined {
  // No block means that the positions carry no matrix.
  if (byteLength === 0) return undefined;
  const block = cursor.take(Float32Array, "position decode", byteLength);
  // A block of 16 bytes holds 4 floats and is refused. A longer one passes: the first six floats
  // are used and the cursor moves past the rest.
  if (block.length < 6) reader.fail(`the position decode block needs 24 bytes but has ${byteLength}.`);
  return makeDecodeMatrix(block.subarray(0, 6));
}

function readIndices(
  reader: AssetReader,
  offset: number,
  length: number,
  width: number,
  vertexCount: number,
): IndexArray {
  switch (width) {
    case 1:
      // Copied to 16 bits, since the byte 255 would be taken for the end of a primitive.
      return new Uint16Array(reader.section(Uint8Array, "index", offset, length));
    case 2: {
      const indices = reader.section(Uint16Array, "index", offset, length);
      // From 65536 vertices on, 65535 is a valid index and needs 32 bits. Below that, validate
      // refuses 65535, so the view can be used without a copy.
      return vertexCount >= 65536 ? new Uint32Array(indices) : indices;
    }
    case 4:
      return reader.section(Uint32Array, "index", offset, length);
    default:
      return reader.fail(`an index takes 1, 2 or 4 bytes, not ${width}.`);
  }
}

const COUNTED = { normal: "normals", texcoord: "texcoords", tangent: "tangents" } as const;

function validate(reader: AssetReader, { attributes, indices }: Shape): void {
  const count = countVertices(attributes.position);
  // Written as a negation so that NaN is refused too.
  if (!(count >= 3)) reader.fail("geometry must have at least 3 positions.");
  if (!Number.isInteger(count)) reader.fail("the last position is cut short.");
  for (const [name, plural] of Object.entries(COUNTED)) {
    const attribute = attributes[name as keyof typeof COUNTED];
    if (attribute && countVertices(attribute) !== count) reader.fail(`${plural} and positions don't match.`);
  }
  // Without indices 0 stands in, which passes because there are at least 3 positions by now.
  const highest = indices ? largest(indices) : 0;
  if (highest >= count) reader.fail(`index ${highest} names none of the ${count} positions.`);
}

/**
 * A loop, because spreading a large array into Math.max can overflow the stack. An empty array
 * gives 0.
 */
function largest(indices: IndexArray): number {
  let highest = 0;
  for (const index of indices) if (index > highest) highest = index;
  return highest;
}

/**
 * Changes the shape in place. The tangents come last and so are computed from the attributes in
 * their final form.
 */
function expand(shape: Shape, switches: DecodingSwitches): void {
  const { attributes, indices } = shape;
  if (switches.decompressPositions) attributes.position = dequantize(attributes.position);
  // Float normals have three components already and are left as they are.
  if (switches.decompressNormals && attributes.normal?.numComponents === 2) {
    attributes.normal = decodeNormals(attributes.normal);
  }
  if (switches.decompressUVs && attributes.texcoord) attributes.texcoord = dequantize(attributes.texcoord);
  // Without texture coordinates the switch has no effect and raises no error.
  if (switches.computeTangents && attributes.texcoord) {
    attributes.tangent = computeTangents(attributes.position, attributes.texcoord, indices);
  }
}
