/*
 * Reads a PVR file into a list of mip levels for each face. The header and metadata decide the
 * format first, because two of the codes store colours that must be expanded to half floats with a
 * range taken from the metadata. PVRImages then turns each stretch of the file into a typed array,
 * as a view of the file's buffer where alignment allows and as a copy otherwise. If some image was
 * copied, the remaining views are copied too.
 */
import type { TypedArray } from "../../core/functions";
import { pixelFormats } from "../../scene/pixel-formats";
import type { MipLevel } from "../../scene/texture-source";
import { AssetReader } from "../asset-reader";
import {
  checkFaces,
  checkFormat,
  codeText,
  levelSizes,
  sizeOf,
  type ChannelType,
  type DecodedTexture,
  type LevelSize,
} from "./container";
import { ColourExpander } from "./half-floats";
import { findPVRFormat, PVR_CHANNEL_TYPES } from "./pvr-formats";

const VERSION = 0x03525650;
const HEADER_SIZE = 52;
const PREMULTIPLIED = 2;

/** Colours of great range in four bytes: times the fourth, or divided by it. */
const MULTIPLIED = 53;
const DIVIDED = 54;

export function readPVR(buffer: ArrayBuffer): DecodedTexture {
  const reader = new AssetReader(buffer, "Invalid PVR File");
  const version = reader.u32(0);
  if (version !== VERSION) reader.fail(`Magic number invalid (0x${version.toString(16)} "${codeText(version)}").`);
  const low = reader.u32(8);
  const srgb = reader.u32(16) === 1;
  const typeIndex = reader.u32(20);
  const type = PVR_CHANNEL_TYPES[typeIndex];
  if (!type) throw new Error(`Unrecognized PVR channel type Enum: ${typeIndex}`);
  const metadataSize = reader.u32(48);
  const metadata = readMetadata(reader, metadataSize);

  const ranged = low === MULTIPLIED || low === DIVIDED;
  // The two ranged codes have no format of their own here; their pixels are expanded to
  // rgba16float.
  const format = ranged ? "rgba16float" : findPVRFormat({ low, high: reader.u32(12), type, srgb });
  if (!format) {
    throw new Error(`Unrecognized PVR format: ${low} ("${codeText(low)}"), ${type.name}, sRGB: ${srgb}`);
  }
  checkFormat(format);

  const expander = ranged ? makeExpander(low, (metadata["maxRange"] as number | undefined) ?? 1) : undefined;
  const images = new PVRImages(reader, format, type, expander);
  const numFaces = checkFaces(reader, reader.u32(40));
  const faces: MipLevel[][] = Array.from({ length: numFaces }, () => []);
  // Image data follows the metadata: with 16 bytes of it, the first image starts at 52 + 16 = 68.
  let offset = HEADER_SIZE + metadataSize;
  for (const size of levelSizes(reader, reader.u32(28), reader.u32(24), reader.u32(44))) {
    // All faces of one level come before the next level, so the loops can't be swapped.
    for (const face of faces) {
      face.push({ ...size, src: images.read(offset, size) });
      offset += images.byteSize(size);
    }
  }
  // Without copies, all images share the file's buffer and may stay views of it.
  if (images.copied) ownEveryImage(faces, buffer);
  return {
    format,
    levels: faces[0],
    faces,
    preMultiplied: (reader.u32(4) & PREMULTIPLIED) !== 0,
    transferFunction: srgb ? "srgb" : "linear",
    channelType: type,
    depth: reader.u32(32),
    numSurfaces: reader.u32(36),
    numFaces,
    metadata,
  };
}

/**
 * maxRange is fixed when the expander is made, so the metadata must have been read by then.
 */
function makeExpander(code: number, maxRange: number): ColourExpander {
  return code === MULTIPLIED
    ? new ColourExpander((channel, alpha) => channel * maxRange * alpha)
    : new ColourExpander((channel, alpha) => (channel * (maxRange / 255)) / alpha);
}

class PVRImages {
  /** Whether some image got a buffer of its own. */
  copied = false;

  constructor(
    private readonly reader: AssetReader,
    private readonly format: string,
    private readonly type: ChannelType,
    private readonly expander: ColourExpander | undefined,
  ) {}

  /**
   * Counts bytes in the file, not in the result: a ranged 4 x 4 image takes 64 bytes, though as
   * rgba16float it fills 128.
   */
  byteSize(size: LevelSize): number {
    return this.expander ? size.width * size.height * 4 : sizeOf(this.format, size);
  }

  read(offset: number, size: LevelSize): TypedArray {
    const bytes = this.reader.bytes(`level ${size.level}`, offset, this.byteSize(size));
    if (this.expander) return this.own(this.expander.expand(bytes));
    const ArrayType = this.elementType();
    // A typed array must start at a multiple of its element size. After 15 bytes of metadata the
    // data starts at 67, so 32-bit elements need a copy.
    if (offset % ArrayType.BYTES_PER_ELEMENT !== 0) return this.own(new ArrayType(bytes.slice().buffer));
    // The file offset is used directly, which holds as long as the reader returns views of the
    // file's own buffer.
    return new ArrayType(bytes.buffer, offset, bytes.length / ArrayType.BYTES_PER_ELEMENT);
  }

  private own<T>(image: T): T {
    this.copied = true;
    return image;
  }

  private elementType() {
    const { compressed, bits = 8, channels } = pixelFormats[this.format];
    if (compressed) return Uint8Array;
    if (this.format === "rgb9e5ufloat") return Uint32Array;
    const { name, signed } = this.type;
    // bits counts all channels together: 64 bits in 4 channels make 16 for each.
    const width = bits / channels;
    if (width === 32 && name === "Float") return Float32Array;
    if (width === 32) return signed ? Int32Array : Uint32Array;
    // Half floats are kept as their raw 16 bits, in a Uint16Array.
    if (width === 16) return signed && name !== "Float" ? Int16Array : Uint16Array;
    return signed ? Int8Array : Uint8Array;
  }
}

/** Once the file's buffer moves, an image that still refers into it would hold all of it. */
function ownEveryImage(faces: MipLevel[][], file: ArrayBuffer): void {
  for (const image of faces.flat()) if (image.src.buffer === file) image.src = image.src.slice();
}

function readMetadata(reader: AssetReader, size: number): Record<string, unknown> {
  const metadata: Record<string, unknown> = {};
  const end = HEADER_SIZE + size;
  // Each entry is a 12-byte head (owner, key, length) and its data. Even an empty entry moves on
  // by 12, so the loop ends.
  for (let offset = HEADER_SIZE; offset < end;) {
    const [owner, key, length] = [0, 4, 8].map((at) => reader.u32(offset + at));
    const data = reader.bytes("metadata", offset + 12, length);
    // Keys have meaning within their owner, so entries of other owners are skipped.
    if (owner === VERSION) interpretEntry(metadata, key, data);
    offset += 12 + length;
  }
  return metadata;
}

function interpretEntry(metadata: Record<string, unknown>, key: number, data: Uint8Array): void {
  // The copy starts at byte 0 of its own buffer, which the views on copy.buffer below depend on.
  const copy = data.slice();
  if (key === 0 || key === 1 || key === 7) metadata[key] = copy;
  else if (key === 2) metadata["cubeFaces"] = new TextDecoder().decode(copy);
  else if (key === 3) metadata["orientation"] = copy;
  else if (key === 4) metadata["border"] = new Uint32Array(copy.buffer, 0, copy.length >> 2);
  else if (key === 6) metadata["channelFormats"] = copy;
  else if (key === 8) metadata["maxRange"] = new DataView(copy.buffer).getFloat32(0, true);
}
