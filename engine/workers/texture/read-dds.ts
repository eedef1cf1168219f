/*
 * Reads a DDS file whose format is given by a four-character code, and returns its mip levels. The
 * format is checked before the levels are sized, since their byte lengths depend on it.
 */
import { AssetReader } from "../asset-reader";
import { checkFormat, codeText, levelSizes, sizeOf, type DecodedTexture } from "./container";

const MAGIC = 0x20534444;
const HAS_MIP_COUNT = 0x20000;
const DATA_START = 128;

const FORMATS: Partial<Record<string, string>> = {
  DXT1: "bc1-rgba-unorm",
  DXT2: "bc2-rgba-unorm",
  DXT3: "bc2-rgba-unorm",
  DXT4: "bc3-rgba-unorm",
  DXT5: "bc3-rgba-unorm",
  ETC1: "etc2-rgb8unorm",
};

export function readDDS(buffer: ArrayBuffer): DecodedTexture {
  const reader = new AssetReader(buffer, "Invalid DDS File");
  if (reader.u32(0) !== MAGIC) reader.fail("Magic number invalid.");
  const code = reader.u32(84);
  const format = FORMATS[codeText(code)];
  if (!format) throw new Error(`Unrecognized DDS format code: 0x${code.toString(16)} ("${codeText(code)}")`);
  checkFormat(format);
  // The count field is used when its flag is set; otherwise the file is taken to hold one level.
  const count = reader.u32(8) & HAS_MIP_COUNT ? reader.u32(28) : 1;
  let offset = DATA_START;
  // The header stores height before width. Levels lie back to back, so each start is the sum of
  // the lengths before it and the map must run in file order.
  const levels = levelSizes(reader, reader.u32(16), reader.u32(12), count).map((size) => {
    const src = reader.bytes(`level ${size.level}`, offset, sizeOf(format, size));
    offset += src.length;
    return { ...size, src };
  });
  return { format, levels };
}
