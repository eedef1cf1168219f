/*
 * Reads a KTX2 container into a list of mip levels for each face. Identifier, pixel format and
 * compression scheme are checked before any level is touched. Each level is then found through its
 * index entry, unpacked if it is zstd data, and cut into equal images, one for each face. Colour
 * information comes from the descriptor, and the file's key/value pairs join the metadata.
 */
import { decompress } from "fzstd";
import type { MipLevel } from "../../scene/texture-source";
import { AssetReader } from "../asset-reader";
import { checkFaces, checkFormat, levelSizes, sizeOf, type DecodedTexture, type LevelSize } from "./container";
import { COLOR_PRIMARIES, findKTX2Format, TRANSFER_FUNCTIONS } from "./ktx2-formats";

const IDENTIFIER = [0xab, 0x4b, 0x54, 0x58, 0x20, 0x32, 0x30, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a];
const ZSTD_MAGIC = [0x28, 0xb5, 0x2f, 0xfd];
const LEVEL_INDEX = 80;
const UNCOMPRESSED = 0;
const ZSTD = 2;

/** Four bytes of packed data can stand for one block of 128 KiB, never for more. */
const MAX_RATIO = 32768;

export function readKTX2(buffer: ArrayBuffer): DecodedTexture {
  const reader = new AssetReader(buffer, "Invalid KTX2 File");
  if (IDENTIFIER.some((byte, i) => reader.u8(i) !== byte)) reader.fail("Invalid identifier.");
  const code = reader.u32(12);
  const format = findKTX2Format(code);
  if (!format) throw new Error(`Unrecognized KTX2 format code: ${code}`);
  checkFormat(format);
  const scheme = reader.u32(44);
  if (scheme !== UNCOMPRESSED && scheme !== ZSTD) throw new Error(`Supercompression scheme not supported. (${scheme})`);

  const descriptor = readDescriptor(reader, reader.u32(48), reader.u32(52));
  const numFaces = checkFaces(reader, reader.u32(36));
  const faces: MipLevel[][] = Array.from({ length: numFaces }, () => []);
  for (const size of levelSizes(reader, reader.u32(20), reader.u32(24), reader.u32(40))) {
    const length = sizeOf(format, size);
    const images = readLevel(reader, size, length, numFaces, scheme === ZSTD);
    // Faces of a level are stored in sequence, so face 2 with images of 64 bytes takes bytes 128
    // to 192.
    faces.forEach((face, i) =>
      face.push({ ...size, src: typed(images.subarray(i * length, (i + 1) * length), format) }),
    );
  }
  // levels is the same array as faces[0], so a change to one shows in the other. A header depth of
  // 0 is reported as 1.
  return {
    format,
    levels: faces[0],
    faces,
    preMultiplied: (descriptor.flags & 1) !== 0,
    transferFunction: TRANSFER_FUNCTIONS[descriptor.transfer] ?? "",
    colorPrimaries: COLOR_PRIMARIES[descriptor.primaries] ?? "",
    depth: Math.max(1, reader.u32(28)),
    numFaces,
    metadata: { colorModel: descriptor.model, ...readKeyValues(reader, reader.u32(56), reader.u32(60)) },
  };
}

/** The images of all faces of one level, one after the other. */
function readLevel(
  reader: AssetReader,
  { level }: LevelSize,
  faceLength: number,
  numFaces: number,
  packed: boolean,
): Uint8Array {
  const expected = faceLength * numFaces;
  const entry = LEVEL_INDEX + 24 * level;
  // An index entry is three 64-bit numbers, 24 bytes in all; level 1 has its entry at 80 + 24 =
  // 104.
  const [offset, length, unpackedLength] = [0, 8, 16].map((at) => readLong(reader, entry + at));
  const name = `level ${level}`;
  const data = reader.bytes(name, offset, length);
  const actual = packed ? unpackedLength : length;
  if (actual < expected) reader.fail(`${name} needs ${expected} bytes but has ${actual}.`);
  if (!packed) return data;
  // Checked before memory is taken: no data unpacks to more than this.
  if (expected > MAX_RATIO * length) reader.fail(`${name} can't hold ${expected} bytes in ${length}.`);
  const images = new Uint8Array(expected);
  const frames = splitFrames(data, numFaces);
  // One frame covers all faces, while one frame for each face covers a single image.
  const frameLength = expected / frames.length;
  frames.forEach((frame, i) => {
    const image = decompress(frame, new Uint8Array(frameLength));
    // A frame that unpacks to less than its share would leave part of the images zero, so it is an
    // error.
    if (image.length < frameLength) reader.fail(`${name} can't be unpacked.`);
    images.set(image.subarray(0, frameLength), i * frameLength);
  });
  return images;
}

/** A level is one zstd frame or, from older tools, equal slices with one frame for each face. */
function splitFrames(data: Uint8Array, numFaces: number): Uint8Array[] {
  const length = Math.floor(data.length / numFaces);
  const slices = Array.from({ length: numFaces }, (_, i) => data.subarray(i * length, (i + 1) * length));
  // A single frame has the magic number at its start but not at each further slice, so it is
  // passed on whole. With one face both results cover the same bytes.
  return slices.every((slice) => ZSTD_MAGIC.every((byte, i) => slice[i] === byte)) ? slices : [data];
}

function readLong(reader: AssetReader, offset: number): number {
  // Multiplied, not shifted, because bitwise operators work on 32 bits; the sum is exact up to 2
  // ** 53.
  return reader.u32(offset) + 2 ** 32 * reader.u32(offset + 4);
}

function typed(image: Uint8Array, format: string): Uint8Array | Float32Array {
  if (!format.endsWith("32float")) return image;
  // A Float32Array can't start at an offset that isn't a multiple of 4; slice() copies the bytes
  // into a buffer where they start at 0.
  if (image.byteOffset % 4 !== 0) return new Float32Array(image.slice().buffer);
  return new Float32Array(image.buffer as ArrayBuffer, image.byteOffset, image.length / 4);
}

interface Descriptor {
  model: number;
  primaries: number;
  transfer: number;
  flags: number;
}

/** Finds the basic block among the data-format descriptor's blocks. */
function readDescriptor(reader: AssetReader, start: number, length: number): Descriptor {
  // The first four bytes hold the descriptor's total size, so blocks start after them. Each block
  // gives its own size at byte 6, which leads to the next.
  for (let offset = start + 4; offset + 8 <= start + length;) {
    const basic = reader.u32(offset) === 0 && reader.u16(offset + 4) === 2;
    const size = reader.u16(offset + 6);
    if (basic) {
      const [model, primaries, transfer, flags] = reader.bytes("descriptor", offset + 8, 4);
      return { model, primaries, transfer, flags };
    }
    // A size below the 8-byte block head can't be right, and a size of 0 would keep the loop in
    // place forever.
    if (size < 8) break;
    offset += size;
  }
  return { model: 0, primaries: 0, transfer: 0, flags: 0 };
}

function readKeyValues(reader: AssetReader, start: number, length: number): Record<string, string> {
  const entries: [string, string][] = [];
  for (let offset = start; offset + 4 <= start + length;) {
    const size = reader.u32(offset);
    const [key, value = ""] = reader.text("key/value", offset + 4, size).split("\0");
    entries.push([key, value]);
    // Entries are padded to four bytes, but their size doesn't count the padding: size 5 moves on
    // by 4 + 8 = 12.
    offset += 4 + Math.ceil(size / 4) * 4;
  }
  return Object.fromEntries(entries);
}
