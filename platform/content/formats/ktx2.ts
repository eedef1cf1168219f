/** KTX 2.0 containers with the two block formats that the samples need: ASTC 8 × 8 and BC6H. */
import { zstdCompressSync } from "node:zlib";
import type { Point } from "../shapes/vectors.ts";
import { halved } from "./dds.ts";
import type { Picture } from "./png.ts";

const ASTC_8X8_UNORM = 171;
const BC6H_UFLOAT = 143;

interface Format {
  code: number;
  /** Colour model number of the format's description. */
  model: number;
  blockSide: number;
}

/** Each level holds its faces one after the other. */
function container(
  format: Format,
  size: readonly [number, number],
  faces: number,
  levels: Buffer[],
  pack: boolean,
): Buffer {
  const description = Buffer.alloc(44);
  description.writeUInt32LE(44, 0);
  description.writeUInt32LE(2 | (40 << 16), 8);
  description.set([format.model, 1, 1, 0, format.blockSide - 1, format.blockSide - 1, 0, 0, 16], 12);
  description.writeUInt16LE(0, 28);
  description.set([127, 0], 30);
  description.writeUInt32LE(0xffffffff, 40);

  const packed = levels.map((level) => (pack ? zstdCompressSync(level) : level));
  const header = Buffer.alloc(80 + 24 * levels.length);
  header.set([0xab, 0x4b, 0x54, 0x58, 0x20, 0x32, 0x30, 0xbb, 0x0d, 0x0a, 0x1a, 0x0a]);
  [format.code, 1, ...size, 0, 0, faces, levels.length, pack ? 2 : 0, header.length, description.length].forEach(
    (value, i) => header.writeUInt32LE(value, 12 + i * 4),
  );
  const parts: Buffer[] = [header, description];
  let offset = header.length + description.length;
  // Small levels come first, so that a reader has something to show early.
  for (let i = levels.length - 1; i >= 0; i--) {
    const gap = (16 - (offset % 16)) % 16;
    parts.push(Buffer.alloc(gap), packed[i]);
    offset += gap;
    [offset, packed[i].length, levels[i].length].forEach((value, k) =>
      header.writeBigUInt64LE(BigInt(value), 80 + i * 24 + k * 8),
    );
    offset += packed[i].length;
  }
  return Buffer.concat(parts);
}

const GRID = [6, 5] as const;
/** One colour pair, and a 6 × 5 grid of weights with two bits each. */
const BLOCK_MODE = 354;
const RGB_PAIR = 8;

function astcBlock(picture: Picture, bx: number, by: number, out: Buffer, o: number): void {
  const texel = (x: number, y: number): Uint8Array => {
    const p = (Math.min(by * 8 + y, picture.height - 1) * picture.width + Math.min(bx * 8 + x, picture.width - 1)) * 4;
    return picture.pixels.subarray(p, p + 3);
  };
  const light = (c: Uint8Array): number => c[0] + c[1] + c[2];
  let dark = texel(0, 0);
  let bright = dark;
  for (let i = 1; i < 64; i++) {
    const c = texel(i & 7, i >> 3);
    if (light(c) < light(dark)) dark = c;
    if (light(c) > light(bright)) bright = c;
  }
  const put = (value: number, bits: number, at: number): void => {
    for (let i = 0; i < bits; i++) out[o + ((at + i) >> 3)] |= ((value >> i) & 1) << ((at + i) & 7);
  };
  put(BLOCK_MODE, 11, 0);
  put(RGB_PAIR, 4, 13);
  for (let c = 0; c < 3; c++) {
    put(dark[c], 8, 17 + c * 16);
    put(bright[c], 8, 25 + c * 16);
  }
  const span = [0, 1, 2].map((c) => bright[c] - dark[c]);
  const size = span.reduce((sum, v) => sum + v * v, 0) || 1;
  // Weights stand at the block's end, last bit first.
  for (let i = 0; i < GRID[0] * GRID[1]; i++) {
    const c = texel(
      Math.round(((i % GRID[0]) * 7) / (GRID[0] - 1)),
      Math.round((Math.floor(i / GRID[0]) * 7) / (GRID[1] - 1)),
    );
    const share = span.reduce((sum, v, k) => sum + v * (c[k] - dark[k]), 0) / size;
    const weight = Math.round(Math.min(1, Math.max(0, share)) * 3);
    put(weight & 1, 1, 127 - i * 2);
    put(weight >> 1, 1, 126 - i * 2);
  }
}

/** A picture with all its mip levels, packed. */
export function astcTexture(picture: Picture, decoded = false): Buffer {
  const levels: Buffer[] = [];
  for (let level = picture; ; level = halved(level)) {
    const wide = Math.ceil(level.width / 8);
    const high = Math.ceil(level.height / 8);
    const data = Buffer.alloc(wide * high * 16);
    for (let y = 0; y < high; y++) for (let x = 0; x < wide; x++) astcBlock(level, x, y, data, (y * wide + x) * 16);
    levels.push(data);
    if (level.width === 1 && level.height === 1) break;
  }
  return container(
    { code: ASTC_8X8_UNORM + Number(decoded), model: 162, blockSide: 8 },
    [picture.width, picture.height],
    1,
    levels,
    true,
  );
}

const float = new Float32Array(1);
const floatBits = new Uint32Array(float.buffer);

/** A light value in the ten bits of a BC6H end colour: the top of its half-precision form. */
function tenBits(value: number): number {
  float[0] = Math.min(Math.max(value, 2 ** -14), 65_000);
  const half = (floatBits[0] >>> 13) - (112 << 10);
  return Math.min(1023, Math.round(half / 31));
}

/** Two end colours of ten bits and four bits for each texel. */
function bc6hBlock(texels: (x: number, y: number) => Point, out: Buffer, o: number): void {
  const all = Array.from({ length: 16 }, (_, i) => texels(i & 3, i >> 2));
  const light = (c: Point): number => c[0] + c[1] + c[2];
  let low = all.reduce((a, b) => (light(b) < light(a) ? b : a)).map(tenBits);
  let high = all.reduce((a, b) => (light(b) > light(a) ? b : a)).map(tenBits);
  const weigh = (c: Point): number => {
    const bits = c.map(tenBits);
    const size = low.reduce((sum, v, k) => sum + (high[k] - v) ** 2, 0);
    return size
      ? Math.min(
          15,
          Math.max(0, Math.round((low.reduce((sum, v, k) => sum + (high[k] - v) * (bits[k] - v), 0) / size) * 15)),
        )
      : 0;
  };
  // The first texel has only three bits, so it must lie nearer to the first colour.
  if (weigh(all[0]) > 7) [low, high] = [high, low];
  let at = o * 8;
  const put = (value: number, bits: number): void => {
    for (let i = 0; i < bits; i++, at++) out[at >> 3] |= ((value >> i) & 1) << (at & 7);
  };
  put(3, 5);
  for (const value of [...low, ...high]) put(value, 10);
  all.forEach((c, i) => put(i ? weigh(c) : Math.min(7, weigh(c)), i ? 4 : 3));
}

/** A cube map with high dynamic range; `levels` from large to small, six faces each. */
export function bc6hCube(levels: Point[][][]): Buffer {
  const data = levels.map((faces) =>
    Buffer.concat(
      faces.map((face) => {
        const side = Math.sqrt(face.length);
        const blocks = Math.ceil(side / 4);
        const out = Buffer.alloc(blocks * blocks * 16);
        for (let by = 0; by < blocks; by++)
          for (let bx = 0; bx < blocks; bx++)
            bc6hBlock(
              (x, y) => face[Math.min(by * 4 + y, side - 1) * side + Math.min(bx * 4 + x, side - 1)],
              out,
              (by * blocks + bx) * 16,
            );
        return out;
      }),
    ),
  );
  const size = Math.sqrt(levels[0][0].length);
  return container({ code: BC6H_UFLOAT, model: 133, blockSide: 4 }, [size, size], 6, data, false);
}
