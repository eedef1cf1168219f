/*
 * Maps pixel format names to the GL codes that upload them, with one table for each WebGL version.
 * The tables are built once, when the module loads, by spreading smaller ones together, so a name
 * that occurs twice keeps the entry spread last. Compressed formats are listed by family, and that
 * list feeds both the format tables and the map from name to family. A found entry is not yet a
 * usable one: its extension and its `supported` test must also be met by the context.
 */
import type { TypedArray } from "../../core/functions";
import { ASTC_SIZES } from "../../scene/pixel-formats";
import { isWebGL2, type GLContext } from "./webgl-context";

/** How a named pixel format is uploaded. */
export interface GLTextureFormat {
  /** The pixel layout; for a compressed format its only code. */
  format: number;
  /** Absent: the same as `format`. */
  internalFormat?: number;
  /** Absent for compressed formats. */
  type?: number;
  /** Extension that the context must support. */
  extension?: string;
  /**
   * A further test for formats that the extension alone doesn't guarantee; absent means that
   * nothing more is asked.
   */
  supported?: (gl: GLContext) => boolean;
}

/**
 * Any string is a valid key to the compiler, so a lookup of an unknown name is typed as an entry
 * but gives undefined. Callers must test for it.
 */
type FormatTable = Record<string, GLTextureFormat>;

// Numbers instead of the context's constants: a browser without WebGL 2 has no class to read them from.
const BYTE = 0x1400,
  UNSIGNED_BYTE = 0x1401,
  SHORT = 0x1402,
  UNSIGNED_SHORT = 0x1403;
const INT = 0x1404,
  UNSIGNED_INT = 0x1405,
  FLOAT = 0x1406,
  HALF_FLOAT = 0x140b,
  HALF_FLOAT_OES = 0x8d61;
/**
 * Packed types: one 16-bit element holds all channels of a pixel, so their data comes in a
 * `Uint16Array`.
 */
const UNSIGNED_SHORT_4_4_4_4 = 0x8033,
  UNSIGNED_SHORT_5_5_5_1 = 0x8034,
  UNSIGNED_SHORT_5_6_5 = 0x8363;
/**
 * Packed into 32 bits per pixel, so their data comes in a `Uint32Array`.
 */
const UNSIGNED_INT_2_10_10_10_REV = 0x8368,
  UNSIGNED_INT_24_8 = 0x84fa,
  UNSIGNED_INT_10F_11F_11F_REV = 0x8c3b;
/**
 * The second type here has no row in `TYPED_ARRAYS_BY_TYPE`, so arrays for it pass without a check
 * of their kind.
 */
const UNSIGNED_INT_5_9_9_9_REV = 0x8c3e,
  FLOAT_32_UNSIGNED_INT_24_8_REV = 0x8dad;
const DEPTH_COMPONENT = 0x1902,
  DEPTH_STENCIL = 0x84f9;
const RED = 0x1903,
  RGB = 0x1907,
  RGBA = 0x1908,
  RG = 0x8227;
/**
 * GL accepts integer internal formats only with these layouts. Shaders read them through integer
 * samplers, and they can't be filtered linearly.
 */
const RED_INTEGER = 0x8d94,
  RG_INTEGER = 0x8228,
  RGBA_INTEGER = 0x8d99;

/**
 * Internal format and format are equal here, as WebGL 1 demands. Under WebGL 2 both names are
 * replaced by the sized entries, which are spread later.
 */
const commonTextureFormats: FormatTable = {
  rgba8unorm: { format: RGBA, internalFormat: RGBA, type: UNSIGNED_BYTE },
  rgba16uint: { format: RGBA, internalFormat: RGBA, type: UNSIGNED_SHORT_4_4_4_4 },
};

/**
 * Spread after the compressed formats, so under WebGL 1 `etc2-rgb8unorm` means the ETC1 code and
 * extension given here and not the entry from `COMPRESSED`. Half floats have their own type code
 * in the WebGL 1 extension, different from the one in WebGL 2.
 */
const webgl1TextureFormats: FormatTable = {
  "etc2-rgb8unorm": { format: 0x8d64, extension: "WEBGL_compressed_texture_etc1" },
  rgba16float: { format: RGBA, internalFormat: RGBA, type: HALF_FLOAT_OES, extension: "OES_texture_half_float" },
  rgba32float: { format: RGBA, internalFormat: RGBA, type: FLOAT, extension: "OES_texture_float" },
};

/** Name → [format, internal format, type]. */
const webgl2TextureFormats = uncompressed({
  rgba8unorm: [RGBA, 0x8058, UNSIGNED_BYTE],
  rgba8snorm: [RGBA, 0x8f97, BYTE],
  "rgba8unorm-srgb": [RGBA, 0x8c43, UNSIGNED_BYTE],
  rgba16uint: [RGBA_INTEGER, 0x8d76, UNSIGNED_SHORT],
  r8unorm: [RED, 0x8229, UNSIGNED_BYTE],
  r8snorm: [RED, 0x8f94, BYTE],
  r8uint: [RED_INTEGER, 0x8232, UNSIGNED_BYTE],
  r8sint: [RED_INTEGER, 0x8231, BYTE],
  r16uint: [RED_INTEGER, 0x8234, UNSIGNED_SHORT],
  r16sint: [RED_INTEGER, 0x8233, SHORT],
  r16float: [RED, 0x822d, HALF_FLOAT],
  rg8unorm: [RG, 0x822b, UNSIGNED_BYTE],
  rg8snorm: [RG, 0x8f95, BYTE],
  rg8uint: [RG_INTEGER, 0x8238, UNSIGNED_BYTE],
  rg8sint: [RG_INTEGER, 0x8237, BYTE],
  r32uint: [RED_INTEGER, 0x8236, UNSIGNED_INT],
  r32sint: [RED_INTEGER, 0x8235, INT],
  r32float: [RED, 0x822e, FLOAT],
  rg16uint: [RG_INTEGER, 0x823a, UNSIGNED_SHORT],
  rg16sint: [RG_INTEGER, 0x8239, SHORT],
  rg16float: [RG, 0x822f, HALF_FLOAT],
  rgba8uint: [RGBA_INTEGER, 0x8d7c, UNSIGNED_BYTE],
  rgba8sint: [RGBA_INTEGER, 0x8d8e, BYTE],
  rgb9e5ufloat: [RGB, 0x8c3d, UNSIGNED_INT_5_9_9_9_REV],
  rgb10a2uint: [RGBA_INTEGER, 0x906f, UNSIGNED_INT_2_10_10_10_REV],
  rgb10a2unorm: [RGBA, 0x8059, UNSIGNED_INT_2_10_10_10_REV],
  rg11b10ufloat: [RGB, 0x8c3a, UNSIGNED_INT_10F_11F_11F_REV],
  rg32uint: [RG_INTEGER, 0x823c, UNSIGNED_INT],
  rg32sint: [RG_INTEGER, 0x823b, INT],
  rg32float: [RG, 0x8230, FLOAT],
  rgba16sint: [RGBA_INTEGER, 0x8d88, SHORT],
  rgba16float: [RGBA, 0x881a, HALF_FLOAT],
  rgba32uint: [RGBA_INTEGER, 0x8d70, UNSIGNED_INT],
  rgba32sint: [RGBA_INTEGER, 0x8d82, INT],
  rgba32float: [RGBA, 0x8814, FLOAT],
  depth16unorm: [DEPTH_COMPONENT, 0x81a5, UNSIGNED_SHORT],
  depth24plus: [DEPTH_COMPONENT, 0x81a6, UNSIGNED_INT],
  "depth24plus-stencil8": [DEPTH_STENCIL, 0x88f0, UNSIGNED_INT_24_8],
  depth32float: [DEPTH_COMPONENT, 0x8cac, FLOAT],
  "depth32float-stencil8": [DEPTH_STENCIL, 0x8cad, FLOAT_32_UNSIGNED_INT_24_8_REV],
});

/**
 * Names the columns of each row: `r8unorm` becomes format `RED`, internal format 0x8229 and type
 * `UNSIGNED_BYTE`. As a function declaration it is hoisted, so the table above can call it while
 * the module loads.
 */
function uncompressed(rows: Record<string, [number, number, number]>): FormatTable {
  return Object.fromEntries(
    Object.entries(rows).map(([name, [format, internalFormat, type]]) => [name, { format, internalFormat, type }]),
  );
}

/**
 * Must stand before `COMPRESSED`, which reads it while the module loads.
 */
const ASTC = "WEBGL_compressed_texture_astc";

/** Families by extension; a family is what the engine's users can switch off by name. */
const COMPRESSED: { extension: string; family: string; codes: Record<string, number> }[] = [
  {
    extension: "WEBGL_compressed_texture_s3tc",
    family: "s3",
    codes: { "bc1-rgba-unorm": 0x83f0, "bc2-rgba-unorm": 0x83f2, "bc3-rgba-unorm": 0x83f3 },
  },
  {
    extension: "WEBGL_compressed_texture_s3tc_srgb",
    family: "s3",
    codes: { "bc1-rgba-unorm-srgb": 0x8c4c, "bc2-rgba-unorm-srgb": 0x8c4e, "bc3-rgba-unorm-srgb": 0x8c4f },
  },
  {
    extension: "EXT_texture_compression_rgtc",
    family: "rgtc",
    codes: { "bc4-r-unorm": 36283, "bc4-r-snorm": 36284, "bc5-rg-unorm": 36285, "bc5-rg-snorm": 36286 },
  },
  {
    extension: "EXT_texture_compression_bptc",
    family: "bptc",
    codes: {
      "bc6h-rgb-ufloat": 0x8e8f,
      "bc6h-rgb-float": 0x8e8e,
      "bc7-rgba-unorm": 0x8e8c,
      "bc7-rgba-unorm-srgb": 0x8e8d,
    },
  },
  { extension: "WEBGL_compressed_texture_etc", family: "etc1", codes: { "etc2-rgb8unorm": 0x9274 } },
  {
    extension: "WEBGL_compressed_texture_etc",
    family: "etc",
    codes: {
      "etc2-rgb8unorm-srgb": 0x9275,
      "etc2-rgb8a1unorm": 0x9276,
      "etc2-rgb8a1unorm-srgb": 0x9277,
      "etc2-rgba8unorm": 0x9278,
      "etc2-rgba8unorm-srgb": 0x9279,
      "eac-r11unorm": 0x9270,
      "eac-r11snorm": 0x9271,
      "eac-rg11unorm": 0x9272,
      "eac-rg11snorm": 0x9273,
    },
  },
  {
    extension: "WEBGL_compressed_texture_pvrtc",
    family: "pvrtc",
    codes: {
      "pvrtc-rgb4unorm": 0x8c00,
      "pvrtc-rgb2unorm": 0x8c01,
      "pvrtc-rgba4unorm": 0x8c02,
      "pvrtc-rgba2unorm": 0x8c03,
    },
  },
  {
    extension: ASTC,
    family: "astc",
    codes: Object.fromEntries(
      ASTC_SIZES.flatMap((size, n) => [
        [`astc-${size}-unorm`, 0x93b0 + n],
        [`astc-${size}-unorm-srgb`, 0x93d0 + n],
      ]),
    ),
  },
];

/**
 * The `hdr` formats share their codes with the `unorm` ones of the same block size, so only the
 * profile tells whether a device decodes them. A missing extension or a missing profile method
 * gives false.
 */
const supportsHDR = (gl: GLContext) =>
  (gl.getExtension(ASTC)?.getSupportedProfiles?.() as string[] | undefined)?.includes("hdr") ?? false;

/**
 * ASTC codes follow the order of `ASTC_SIZES`: the size at index 2 gets 0x93b2 for `unorm` and
 * again for `hdr`, but 0x93d2 for `unorm-srgb`. Reordering that list would shift the codes.
 */
const compressedTextureFormats: FormatTable = {
  ...Object.fromEntries(
    COMPRESSED.flatMap(({ extension, codes }) =>
      Object.entries(codes).map(([name, format]) => [name, { format, extension }]),
    ),
  ),
  ...Object.fromEntries(
    ASTC_SIZES.map((size, n) => [`astc-${size}-hdr`, { format: 0x93b0 + n, extension: ASTC, supported: supportsHDR }]),
  ),
};

/** Pixel format name → GL format, for each WebGL version. */
export const glTextureFormats: Record<1 | 2, FormatTable> = {
  1: { ...commonTextureFormats, ...compressedTextureFormats, ...webgl1TextureFormats },
  2: { ...commonTextureFormats, ...compressedTextureFormats, ...webgl2TextureFormats },
};

/** Compressed format name → the family that `disableTextureCompression` can name. */
export const TEXTURE_COMPRESSION_FAMILIES: Readonly<Record<string, string>> = Object.fromEntries(
  COMPRESSED.flatMap(({ family, codes }) => Object.keys(codes).map((name) => [name, family])),
);

/** The array kinds that hold source data of each GL type; any other type takes what it gets. */
export const TYPED_ARRAYS_BY_TYPE: Readonly<Record<number, (new (length: number) => TypedArray)[]>> = {
  [BYTE]: [Int8Array],
  [UNSIGNED_BYTE]: [Uint8Array, Uint8ClampedArray],
  [SHORT]: [Int16Array],
  [UNSIGNED_SHORT]: [Uint16Array],
  [UNSIGNED_SHORT_4_4_4_4]: [Uint16Array],
  [UNSIGNED_SHORT_5_5_5_1]: [Uint16Array],
  [UNSIGNED_SHORT_5_6_5]: [Uint16Array],
  [HALF_FLOAT_OES]: [Uint16Array],
  [HALF_FLOAT]: [Uint16Array],
  [INT]: [Int32Array],
  [UNSIGNED_INT]: [Uint32Array],
  [UNSIGNED_INT_5_9_9_9_REV]: [Uint32Array],
  [UNSIGNED_INT_2_10_10_10_REV]: [Uint32Array],
  [UNSIGNED_INT_10F_11F_11F_REV]: [Uint32Array],
  [UNSIGNED_INT_24_8]: [Uint32Array],
  [FLOAT]: [Float32Array],
};

/** Whether the context can upload the format, given the extensions that it grants. */
export function isTextureFormatSupported(gl: GLContext, name: string, extensions: readonly string[]): boolean {
  const entry = glTextureFormats[isWebGL2(gl) ? 2 : 1][name];
  // An unknown name is simply unsupported here, whereas building a binding with it throws.
  if (!entry) return false;
  // Relies on the caller's list and not on the context, so an extension left out of the list rules
  // out its formats even if the device has it.
  if (entry.extension && !extensions.includes(entry.extension)) return false;
  // This test does ask the context. It runs last, so only a format whose extension was listed gets
  // here.
  return entry.supported?.(gl) ?? true;
}
