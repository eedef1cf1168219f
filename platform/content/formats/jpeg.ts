/** A plain baseline JPEG encoder for the maker's own pictures. */
import type { Picture } from "./png.ts";

/**
 * Entry k is the place, in row order, of the k-th stored frequency. Low frequencies come first, so
 * the zeros gather at the end, where one symbol covers them.
 */
const ZIGZAG = [
  0, 1, 8, 16, 9, 2, 3, 10, 17, 24, 32, 25, 18, 11, 4, 5, 12, 19, 26, 33, 40, 48, 41, 34, 27, 20, 13, 6, 7, 14, 21, 28,
  35, 42, 49, 56, 57, 50, 43, 36, 29, 22, 15, 23, 30, 37, 44, 51, 58, 59, 52, 45, 38, 31, 39, 46, 53, 60, 61, 54, 47,
  55, 62, 63,
];

/** How coarsely each frequency is stored: finer for brightness than for colour. */
function steps(colour: boolean): number[] {
  // Steps grow with the distance from the flat part: brightness runs from 3 to 34, colour from 5
  // to 61.
  return Array.from({ length: 64 }, (_, i) =>
    Math.round(Math.min(255, (colour ? 5 : 3) + ((i >> 3) + (i & 7)) * (colour ? 4 : 2.2))),
  );
}

interface Codes {
  counts: number[];
  symbols: number[];
  code: Uint16Array;
  size: Uint8Array;
}

/** Prefix codes of at most 16 bits: the rarer a symbol, the longer its code. */
function codesFor(frequencies: Uint32Array): Codes {
  const symbols = [...frequencies.keys()]
    .filter((s) => frequencies[s] > 0)
    .sort((a, b) => frequencies[b] - frequencies[a]);
  // One more than there are, because the format keeps the code of all ones free.
  const total = frequencies.reduce((sum, count) => sum + count, 1);
  const counts = new Array<number>(17).fill(0);
  const code = new Uint16Array(256);
  const size = new Uint8Array(256);
  let next = 0;
  let before = 1;
  for (const symbol of symbols) {
    // Lengths never shrink along the sorted symbols, which the shift below and the order of the
    // written table rely on. With frequencies 6 and 1 the total is 8, the lengths are 1 and 3, and
    // the codes are 0 and 100.
    const length = Math.min(16, Math.max(before, Math.ceil(Math.log2(total / frequencies[symbol]))));
    next <<= length - before;
    before = length;
    counts[length]++;
    code[symbol] = next++;
    size[symbol] = length;
  }
  return { counts, symbols, code, size };
}

/**
 * Row u holds the wave of frequency u at eight samples. The factor 0.5 applies once per pass, so
 * twice per block.
 */
const COSINES = Float64Array.from({ length: 64 }, (_, i) => {
  const u = i >> 3;
  return Math.cos((((i & 7) * 2 + 1) * u * Math.PI) / 16) * (u === 0 ? Math.SQRT1_2 : 1) * 0.5;
});

/** Frequencies of one 8 × 8 block, rounded to the steps and in reading order. */
function transform(block: Float64Array, quant: number[], out: Int16Array, o: number): void {
  // Rows first, then columns, which takes far fewer products than summing all 64 samples for each
  // frequency. A flat block of 10 gives 80 at place 0, which a step of 3 stores as 27.
  const half = new Float64Array(64);
  for (let y = 0; y < 8; y++)
    for (let u = 0; u < 8; u++) {
      let sum = 0;
      for (let x = 0; x < 8; x++) sum += block[y * 8 + x] * COSINES[u * 8 + x];
      half[y * 8 + u] = sum;
    }
  for (let k = 0; k < 64; k++) {
    const place = ZIGZAG[k];
    const v = place >> 3;
    const u = place & 7;
    let sum = 0;
    for (let y = 0; y < 8; y++) sum += half[y * 8 + u] * COSINES[v * 8 + y];
    out[o + k] = Math.round(sum / quant[place]);
  }
}

/**
 * The bits needed for the size without its sign: 0 takes none, -5 takes 3, 8 takes 4.
 */
const bitsOf = (value: number): number => 32 - Math.clz32(Math.abs(value));

/** Calls back with (table, symbol, extra bits, their number) for each step of a block. */
function walk(
  blocks: Int16Array,
  o: number,
  before: number,
  emit: (ac: boolean, symbol: number, value: number, bits: number) => void,
): void {
  // The flat part is stored as the change from the same plane's previous block.
  const change = blocks[o] - before;
  emit(false, bitsOf(change), change, bitsOf(change));
  let zeros = 0;
  for (let k = 1; k < 64; k++) {
    const value = blocks[o + k];
    if (value === 0) {
      zeros++;
      continue;
    }
    // A symbol has room for 15 zeros, so 0xf0 stands for 16. Twenty zeros before a 5 give 0xf0,
    // then 0x43: four zeros and three bits.
    for (; zeros > 15; zeros -= 16) emit(true, 0xf0, 0, 0);
    emit(true, (zeros << 4) | bitsOf(value), value, bitsOf(value));
    zeros = 0;
  }
  // Ends the block early; a block whose last frequency is not zero must go without it.
  if (zeros) emit(true, 0, 0, 0);
}

export function jpeg({ width, height, pixels }: Picture): Buffer {
  const wide = Math.ceil(width / 8);
  const high = Math.ceil(height / 8);
  const quants = [steps(false), steps(true)];
  const planes = [0, 1, 2].map(() => new Int16Array(wide * high * 64));
  const parts = [0, 1, 2].map(() => new Float64Array(64));
  for (let by = 0; by < high; by++)
    for (let bx = 0; bx < wide; bx++) {
      for (let i = 0; i < 64; i++) {
        // Blocks that reach past the picture repeat its last row and column: at width 10, columns
        // 10 to 15 copy column 9.
        const p = (Math.min(by * 8 + (i >> 3), height - 1) * width + Math.min(bx * 8 + (i & 7), width - 1)) * 4;
        const [r, g, b] = [pixels[p], pixels[p + 1], pixels[p + 2]];
        parts[0][i] = 0.299 * r + 0.587 * g + 0.114 * b - 128;
        parts[1][i] = -0.168736 * r - 0.331264 * g + 0.5 * b;
        parts[2][i] = 0.5 * r - 0.418688 * g - 0.081312 * b;
      }
      parts.forEach((part, c) => transform(part, quants[c ? 1 : 0], planes[c], (by * wide + bx) * 64));
    }
  const eachBlock = (visit: (c: number, o: number, before: number) => void): void => {
    for (let i = 0; i < wide * high; i++) for (let c = 0; c < 3; c++) visit(c, i * 64, i ? planes[c][(i - 1) * 64] : 0);
  };
  const counts = [0, 1, 2, 3].map(() => new Uint32Array(256));
  // A first walk only counts symbols and a second writes them. Both must visit the same blocks in
  // the same order, so that each symbol written has a code.
  eachBlock((c, o, before) => walk(planes[c], o, before, (ac, symbol) => counts[(c ? 2 : 0) + (ac ? 1 : 0)][symbol]++));
  const tables = counts.map(codesFor);

  const out: number[] = [0xff, 0xd8];
  const segment = (marker: number, ...data: number[]): void =>
    void out.push(0xff, marker, (data.length + 2) >> 8, (data.length + 2) & 255, ...data);
  segment(0xe0, 0x4a, 0x46, 0x49, 0x46, 0, 1, 1, 0, 0, 1, 0, 1, 0, 0);
  quants.forEach((quant, i) => segment(0xdb, i, ...ZIGZAG.map((place) => quant[place])));
  segment(0xc0, 8, height >> 8, height & 255, width >> 8, width & 255, 3, 1, 0x11, 0, 2, 0x11, 1, 3, 0x11, 1);
  // Tables alternate between flat part and frequencies, brightness before colour. The high half of
  // the id byte tells the kind, the low half the plane group: table 3 becomes 0x11.
  tables.forEach((table, i) => segment(0xc4, ((i & 1) << 4) | (i >> 1), ...table.counts.slice(1), ...table.symbols));
  segment(0xda, 3, 1, 0, 2, 0x11, 3, 0x11, 0, 63, 0);
  let held = 0;
  let room = 0;
  const put = (value: number, bits: number): void => {
    for (let i = bits - 1; i >= 0; i--) {
      held = (held << 1) | ((value >> i) & 1);
      if (++room === 8) {
        out.push(held);
        // In the picture data, 255 would begin a marker unless a zero follows.
        if (held === 255) out.push(0);
        held = room = 0;
      }
    }
  };
  eachBlock((c, o, before) =>
    walk(planes[c], o, before, (ac, symbol, value, bits) => {
      const table = tables[(c ? 2 : 0) + (ac ? 1 : 0)];
      put(table.code[symbol], table.size[symbol]);
      // Negative numbers are stored one lower, so their first bit is 0: -5 becomes the low three
      // bits of -6, 010, where 5 is 101.
      put(value < 0 ? value - 1 : value, bits);
    }),
  );
  // Fills the last byte with ones; bits that do not complete a byte are dropped.
  put(127, 7);
  out.push(0xff, 0xd9);
  return Buffer.from(out);
}
