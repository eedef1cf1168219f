/** Texture files for tests, as small as their formats allow. */

export interface SampleImage {
  width: number;
  height: number;
  levels: number;
  /**
   * Counts as 1 when left out.
   */
  faces?: number;
}

/**
 * Reads the first four bytes as a little-endian number, so "DXT1" becomes 0x31545844; a shorter
 * text throws.
 */
const fourCC = (text: string): number => new DataView(new TextEncoder().encode(text).buffer).getUint32(0, true);

/** Bytes that tell the images apart: each holds its number throughout. */
function numberedImages(sizes: number[]): Uint8Array {
  const bytes = new Uint8Array(sizes.reduce((sum, size) => sum + size, 0));
  let offset = 0;
  // The start argument is evaluated before the end argument moves offset on: sizes 8 and 4 fill
  // bytes 0 to 8 with 1 and 8 to 12 with 2.
  sizes.forEach((size, number) => bytes.fill(number + 1, offset, (offset += size)));
  return bytes;
}

function concat(...parts: ArrayBufferView[]): ArrayBuffer {
  const bytes = new Uint8Array(parts.reduce((sum, { byteLength }) => sum + byteLength, 0));
  let offset = 0;
  // Respects byteOffset, so a view of a larger buffer adds just its own part.
  for (const { buffer, byteOffset, byteLength } of parts) {
    bytes.set(new Uint8Array(buffer, byteOffset, byteLength), offset);
    offset += byteLength;
  }
  return bytes.buffer;
}

export function makeDDS(
  code: string,
  { width, height, levels }: SampleImage,
  imageSizes: number[],
  counted = true,
): ArrayBuffer {
  // 32 words make the 128 bytes before the image data; word 7 is byte 28 and word 21 is byte 84.
  // With counted false the level count is still written but its flag isn't, so a reader should
  // find one level.
  const header = new Uint32Array(32);
  header.set([fourCC("DDS "), 124, counted ? 0x20000 : 0, height, width]);
  header[7] = levels;
  header[21] = fourCC(code);
  return concat(header, numberedImages(imageSizes));
}

export interface PVRFormat {
  low: number;
  high?: number;
  colourSpace?: number;
  channelType?: number;
  maxRange?: number;
}

export function makePVR(format: PVRFormat, image: SampleImage, data: number[] | Uint8Array): ArrayBuffer {
  const { low, high = 0, colourSpace = 0, channelType = 0, maxRange } = format;
  // One metadata entry of 16 bytes: owner, key 8, length 4 and a value, which is then written as a
  // float over the last word.
  const metadata = Uint32Array.from(maxRange === undefined ? [] : [0x03525650, 8, 4, 0]);
  if (maxRange !== undefined) new Float32Array(metadata.buffer)[3] = maxRange;
  const { width, height, levels, faces = 1 } = image;
  const words = [
    0x03525650,
    0,
    low,
    high,
    colourSpace,
    channelType,
    height,
    width,
    1,
    1,
    faces,
    levels,
    metadata.byteLength,
  ];
  // A list of numbers gives image sizes to fill; a Uint8Array is used as the image data itself.
  return concat(Uint32Array.from(words), metadata, data instanceof Uint8Array ? data : numberedImages(data));
}

/** A zstd frame that stores its content as it is. */
function storeAsZstd(content: Uint8Array): Uint8Array {
  const frame = new Uint8Array(12 + content.length);
  const view = new DataView(frame.buffer);
  view.setUint32(0, 0xfd2fb528, true);
  view.setUint8(4, 0b10100000);
  view.setUint32(5, content.length, true);
  // A zstd block head has the last-block bit, two type bits (0 for raw) and the size above them:
  // 16 bytes give 1 | 128 = 129, stored low byte first. Raw blocks end at 128 KiB, so content must
  // stay within that.
  const block = 1 | (content.length << 3);
  [0, 8, 16].forEach((shift, i) => view.setUint8(9 + i, (block >> shift) & 255));
  frame.set(content, 12);
  return frame;
}

export function makeKTX2(
  vkFormat: number,
  image: SampleImage,
  levelSizes: number[],
  scheme = 0,
  framesPerLevel = 1,
): ArrayBuffer {
  const { width, height, levels, faces = 1 } = image;
  const identifier = Uint8Array.of(0xab, 0x4b, 0x54, 0x58, 0x20, 0x32, 0x30, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a);
  const plain = levelSizes.map((size, level) => new Uint8Array(size).fill(level + 1));
  const pack = (level: Uint8Array) => {
    const frame = storeAsZstd(level.subarray(0, level.length / framesPerLevel));
    // Every byte of a level is the same, so one packed slice can be repeated for each frame; the
    // level's size must divide evenly by framesPerLevel.
    return Uint8Array.from({ length: frame.length * framesPerLevel }, (_, i) => frame[i % frame.length]);
  };
  const stored = scheme === 2 ? plain.map(pack) : plain;
  const keyValue = new TextEncoder().encode("k\0v\0\0\0\0\0");
  const indexEnd = 80 + 24 * levels;
  const descriptor = new Uint8Array(28);
  const view = new DataView(descriptor.buffer);
  view.setUint32(0, 28, true);
  view.setUint16(8, 2, true);
  view.setUint16(10, 24, true);
  // Model, primaries, transfer and flags, which the reader reports as 162, "srgb", "srgb" and
  // premultiplied.
  descriptor.set([162, 1, 2, 1], 12);
  const keyValueStart = indexEnd + descriptor.length;
  // With one level the index ends at 104, the descriptor at 132 and the key/value data at 144,
  // where the first image starts.
  let offset = keyValueStart + 4 + keyValue.length;
  const header = Uint32Array.from([
    vkFormat,
    1,
    width,
    height,
    0,
    0,
    faces,
    levels,
    scheme,
    indexEnd,
    28,
    keyValueStart,
    8,
    0,
    0,
    0,
    0,
  ]);
  const index = stored.flatMap((data, level) => {
    // Three 64-bit numbers as low and high words; the high ones stay 0 for files this small.
    const entry = [offset, 0, data.length, 0, plain[level].length, 0];
    offset += data.length;
    return entry;
  });
  return concat(identifier, header, Uint32Array.from(index), descriptor, Uint32Array.of(4), keyValue, ...stored);
}
