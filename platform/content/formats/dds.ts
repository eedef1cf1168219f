/*
 * Writes a picture as a DDS texture. `dds` packs a level into blocks of 8 bytes, halves the
 * picture and repeats down to 1 × 1, then sets the header in front. Alpha is not stored.
 */
import type { Picture } from "./png.ts";

const packed = ([r, g, b]: readonly number[]): number => ((r >> 3) << 11) | ((g >> 2) << 5) | (b >> 3);
/**
 * Stretches the 5 and 6 bits back to bytes: 31 * 8.2258 and 63 * 4.0476 are both about 255.
 */
const unpacked = (c: number): number[] => [((c >> 11) & 31) * 8.2258, ((c >> 5) & 63) * 4.0476, (c & 31) * 8.2258];

/** One 4 × 4 block: two end colours and two bits for each texel. */
function packBlock(picture: Picture, bx: number, by: number, out: Buffer, o: number): void {
  const texels: number[][] = [];
  for (let i = 0; i < 16; i++) {
    // Repeats the last column where a block reaches past the edge, as on levels narrower than 4.
    const x = Math.min(bx * 4 + (i & 3), picture.width - 1);
    const y = Math.min(by * 4 + (i >> 2), picture.height - 1);
    const p = (y * picture.width + x) * 4;
    texels.push([picture.pixels[p], picture.pixels[p + 1], picture.pixels[p + 2]]);
  }
  const light = (c: readonly number[]): number => c[0] * 2 + c[1] * 4 + c[2];
  const sorted = texels.toSorted((a, b) => light(b) - light(a));
  let first = packed(sorted[0]);
  let second = packed(sorted[15]);
  // DXT1 gives four colours only if the first number is larger; otherwise the fourth index means
  // transparent black.
  if (first < second) [first, second] = [second, first];
  const a = unpacked(first);
  const b = unpacked(second);
  const palette = [a, b, a.map((v, k) => (2 * v + b[k]) / 3), a.map((v, k) => (v + 2 * b[k]) / 3)];
  let bits = 0;
  // With equal ends all indices stay 0, which avoids that fourth index.
  if (first !== second)
    texels.forEach((texel, i) => {
      const gaps = palette.map((c) => c.reduce((sum, v, k) => sum + (v - texel[k]) ** 2, 0));
      bits |= gaps.indexOf(Math.min(...gaps)) << (i * 2);
    });
  out.writeUInt16LE(first, o);
  out.writeUInt16LE(second, o + 2);
  // Texel 15 can set the sign bit, and a negative number would make the write throw.
  out.writeUInt32LE(bits >>> 0, o + 4);
}

/** Half the size, for the next mip level. */
export function halved({ width, height, pixels }: Picture): Picture {
  const w = Math.max(1, width >> 1);
  const h = Math.max(1, height >> 1);
  const out = new Uint8Array(w * h * 4);
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++)
      for (let c = 0; c < 4; c++) {
        let sum = 0;
        // On a side of length 1 the clamp counts the same texel twice, so dividing by 4 still
        // holds.
        for (const [dx, dy] of [
          [0, 0],
          [1, 0],
          [0, 1],
          [1, 1],
        ])
          sum += pixels[(Math.min(y * 2 + dy, height - 1) * width + Math.min(x * 2 + dx, width - 1)) * 4 + c];
        out[(y * w + x) * 4 + c] = Math.round(sum / 4);
      }
  return { width: w, height: h, pixels: out };
}

/** A DDS file with DXT1 blocks and all mip levels. */
export function dds(picture: Picture): Buffer {
  const levels: Buffer[] = [];
  for (let level = picture; ; level = halved(level)) {
    const wide = Math.ceil(level.width / 4);
    const high = Math.ceil(level.height / 4);
    const data = Buffer.alloc(wide * high * 8);
    for (let y = 0; y < high; y++) for (let x = 0; x < wide; x++) packBlock(level, x, y, data, (y * wide + x) * 8);
    levels.push(data);
    // The only way out of the loop, as `halved` never goes below 1.
    if (level.width === 1 && level.height === 1) break;
  }
  const header = Buffer.alloc(128);
  header.write("DDS ", 0, "latin1");
  [
    [4, 124],
    [8, 0x000a1007],
    [12, picture.height],
    [16, picture.width],
    [20, levels[0].length],
    [28, levels.length],
    [76, 32],
    [80, 4],
    [108, 0x00401008],
  ].forEach(([at, value]) => header.writeUInt32LE(value, at));
  header.write("DXT1", 84, "latin1");
  return Buffer.concat([header, ...levels]);
}
