/**
 * Expands compact tables of format names into one lookup, built once when the module loads, and
 * computes from it how many bytes an image takes. Names that share a row are split and given an
 * entry each: plain formats carry a bit count, compressed ones a size function. The byte-size
 * lookup chooses its calculation by whether that function is there, so a new entry needs exactly
 * one of the two.
 */
export interface PixelFormat {
  channels: number;
  compressed: boolean;
  /** Bits per texel of an uncompressed format. */
  bits?: number;
  /** Byte size of one image of a compressed format. */
  size?: (width: number, height: number) => number;
}

type ImageSize = (width: number, height: number) => number;

/**
 * Rounds both sides up to whole blocks. With 4x4 blocks of 8 bytes, a 5x5 image takes 2 × 2
 * blocks, or 32 bytes, and a 1x1 image still takes 8.
 */
const blocks =
  (blockWidth: number, blockHeight: number, bytes: number): ImageSize =>
  (width, height) =>
    Math.floor((width + blockWidth - 1) / blockWidth) * Math.floor((height + blockHeight - 1) / blockHeight) * bytes;

const blocks8 = blocks(4, 4, 8);
const blocks16 = blocks(4, 4, 16);
/**
 * Sides below 8 count as 8, so a 4x4 image takes 8 × 8 / 2 = 32 bytes.
 */
const pvrtc4: ImageSize = (width, height) => (Math.max(width, 8) * Math.max(height, 8)) / 2;
const pvrtc2: ImageSize = (width, height) => (Math.max(width, 16) * Math.max(height, 8)) / 4;

/**
 * One space must separate the names in a row: they are split on it, and a second space would add a
 * format with an empty name.
 */
const PLAIN: [names: string, channels: number, bits: number][] = [
  ["r8unorm r8snorm r8uint r8sint", 1, 8],
  ["r16uint r16sint r16float", 1, 16],
  ["rg8unorm rg8snorm rg8uint rg8sint", 2, 16],
  ["r32uint r32sint r32float", 1, 32],
  ["rg16uint rg16sint rg16float", 2, 32],
  ["rgba8unorm rgba8unorm-srgb rgba8snorm rgba8uint rgba8sint bgra8unorm bgra8unorm-srgb", 4, 32],
  ["rgb9e5ufloat", 3, 32],
  ["rgb10a2uint rgb10a2unorm", 4, 32],
  ["rg11b10ufloat", 3, 32],
  ["rg32uint rg32sint rg32float", 2, 64],
  ["rgba16uint rgba16sint rgba16float", 4, 64],
  ["rgba32uint rgba32sint rgba32float", 4, 128],
  ["stencil8", 1, 8],
  ["depth16unorm", 1, 16],
  ["depth24plus", 1, 24],
  ["depth24plus-stencil8", 2, 32],
  ["depth32float", 1, 32],
  ["depth32float-stencil8", 2, 40],
];

const COMPRESSED: [names: string, channels: number, size: ImageSize][] = [
  ["bc1-rgba-unorm bc1-rgba-unorm-srgb", 4, blocks8],
  ["bc2-rgba-unorm bc2-rgba-unorm-srgb bc3-rgba-unorm bc3-rgba-unorm-srgb", 4, blocks16],
  ["bc4-r-unorm bc4-r-snorm", 1, blocks8],
  ["bc5-rg-unorm bc5-rg-snorm", 2, blocks16],
  ["bc6h-rgb-ufloat bc6h-rgb-float", 3, blocks16],
  ["bc7-rgba-unorm bc7-rgba-unorm-srgb", 4, blocks16],
  ["etc2-rgb8unorm etc2-rgb8unorm-srgb", 3, blocks8],
  ["etc2-rgb8a1unorm etc2-rgb8a1unorm-srgb", 4, blocks8],
  ["etc2-rgba8unorm etc2-rgba8unorm-srgb", 4, blocks16],
  ["eac-r11unorm eac-r11snorm", 1, blocks8],
  ["eac-rg11unorm eac-rg11snorm", 2, blocks16],
];

/** The sizes of ASTC blocks, in the order in which WebGL and the container formats number them. */
export const ASTC_SIZES = "4x4 5x4 5x5 6x5 6x6 8x5 8x6 8x8 10x5 10x6 10x8 10x10 12x10 12x12".split(" ");

/**
 * A block takes 16 bytes whatever its size. A 12x12 image therefore needs 144 bytes in 4x4 blocks
 * but 16 in one 12x12 block.
 */
const ASTC = ASTC_SIZES.map((name) => {
  const [width, height] = name.split("x").map(Number);
  return { name, size: blocks(width, height, 16) };
});

const PVRTC: [name: string, channels: number, size: ImageSize][] = [
  ["pvrtc-rgb4unorm", 3, pvrtc4],
  ["pvrtc-rgb2unorm", 3, pvrtc2],
  ["pvrtc-rgba4unorm", 4, pvrtc4],
  ["pvrtc-rgba2unorm", 4, pvrtc2],
];

function listFormats(): [string, PixelFormat][] {
  const compressed = (names: string, channels: number, size: ImageSize): [string, PixelFormat][] =>
    names.split(" ").map((name) => [name, { channels, compressed: true, size }]);
  // The order of these groups becomes the key order of the finished table.
  return [
    ...PLAIN.flatMap(([names, channels, bits]) =>
      names.split(" ").map((name): [string, PixelFormat] => [name, { channels, compressed: false, bits }]),
    ),
    ...COMPRESSED.flatMap((row) => compressed(...row)),
    ...ASTC.flatMap(({ name, size }) => compressed(`astc-${name}-unorm astc-${name}-unorm-srgb`, 4, size)),
    ...ASTC.flatMap(({ name, size }) => compressed(`astc-${name}-hdr`, 4, size)),
    ...PVRTC.flatMap((row) => compressed(...row)),
  ];
}

/** Every pixel format by its name (as WebGPU names them), in order of the table that the GPU report follows. */
export const pixelFormats: Readonly<Record<string, PixelFormat>> = Object.fromEntries(listFormats());

/** The byte size of one image, or undefined for a name that isn't a format. */
export function imageByteSize(format: string, width: number, height: number): number | undefined {
  // The own-property test keeps inherited names such as "toString" from passing as formats.
  const row = Object.hasOwn(pixelFormats, format) ? pixelFormats[format] : undefined;
  // Rows without a size function come from the plain table, so their bits are set. A 4x4 image of
  // rgba8unorm gives 16 × 32 / 8 = 64 bytes.
  return row && (row.size ? row.size(width, height) : (width * height * row.bits!) / 8);
}
