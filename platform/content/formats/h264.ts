/**
 * H.264 video without a transform: a macroblock is either stored as it is (I_PCM) or taken from the frame before.
 * That needs no encoder worth the name, and is small enough for a short clip in which little moves.
 */
import type { Picture } from "./png.ts";

const [PROFILE, CONSTRAINTS, LEVEL] = [66, 0xc0, 40];
export const CODEC = `avc1.${Buffer.from([PROFILE, CONSTRAINTS, LEVEL]).toString("hex")}`;

const BLOCK_BYTES = 384;

class Bits {
  readonly #bytes: number[] = [];
  #used = 8;

  fixed(value: number, count: number): this {
    for (let i = count - 1; i >= 0; i--) {
      if (this.#used === 8) this.#bytes.push((this.#used = 0));
      this.#bytes[this.#bytes.length - 1] |= ((value >> i) & 1) << (7 - this.#used++);
    }
    return this;
  }

  /** Unsigned Exp-Golomb codes; 0 is also the code of a signed 0. */
  coded(...values: number[]): this {
    for (const value of values) this.fixed(value + 1, 2 * (31 - Math.clz32(value + 1)) + 1);
    return this;
  }

  /** From the next byte boundary on. */
  raw(bytes: Uint8Array): void {
    for (const byte of bytes) this.#bytes.push(byte);
    this.#used = 8;
  }

  /** Ends a NAL unit, with nothing in it that could be taken for a start code. */
  unit(header: number): Buffer {
    this.fixed(1, 1);
    const out = [header];
    for (const byte of this.#bytes) {
      if (byte <= 3 && out[out.length - 1] === 0 && out[out.length - 2] === 0) out.push(3);
      out.push(byte);
    }
    return Buffer.from(out);
  }
}

/** The sequence and the picture parameter set. Width and height are multiples of 16. */
export function parameterSets(width: number, height: number): [Buffer, Buffer] {
  const sequence = new Bits().fixed(PROFILE, 8).fixed(CONSTRAINTS, 8).fixed(LEVEL, 8);
  // Frame numbers of 8 bits, frames shown in their coded order, one reference frame; no fields, cropping or VUI.
  sequence
    .coded(0, 4, 2, 1)
    .fixed(0, 1)
    .coded(width / 16 - 1, height / 16 - 1)
    .fixed(0b1100, 4);
  // CAVLC and defaults throughout, but that slices may switch the deblocking filter off.
  const picture = new Bits().coded(0, 0).fixed(0, 2).coded(0, 0, 0).fixed(0, 3).coded(0, 0, 0).fixed(0b100, 3);
  return [sequence.unit(0x67), picture.unit(0x68)];
}

/** The picture's macroblocks one after the other: 256 luma samples, then 64 of each chroma (BT.601). */
export function macroblocks({ width, height, pixels }: Picture): Uint8Array {
  const out = new Uint8Array((width * height * 3) / 2);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const i = (y * width + x) * 4;
      const block = ((y >> 4) * (width >> 4) + (x >> 4)) * BLOCK_BYTES;
      out[block + (y & 15) * 16 + (x & 15)] = 16.5 + 0.257 * pixels[i] + 0.504 * pixels[i + 1] + 0.098 * pixels[i + 2];
      if ((x | y) & 1) continue;
      const [r, g, b] = [0, 1, 2].map((k) => (pixels[i + k] + pixels[i + width * 4 + 4 + k]) / 2);
      const chroma = block + 256 + (y & 15) * 4 + ((x & 15) >> 1);
      out[chroma] = 128.5 - 0.148 * r - 0.291 * g + 0.439 * b;
      out[chroma + 64] = 128.5 + 0.439 * r - 0.368 * g - 0.071 * b;
    }
  return out;
}

/** One NAL unit for each frame of macroblocks; the first is a key frame. `group` tells runs of frames apart. */
export function codedFrames(frames: readonly Uint8Array[], group: number): Buffer[] {
  return frames.map((frame, number) => {
    const bits = new Bits().coded(0, number ? 5 : 7, 0).fixed(number, 8);
    if (number) bits.fixed(0, 3);
    else bits.coded(group).fixed(0, 2);
    bits.coded(0, 1);
    let skipped = 0;
    for (let at = 0; at < frame.length; at += BLOCK_BYTES) {
      const block = frame.subarray(at, at + BLOCK_BYTES);
      if (!number) bits.coded(25).raw(block);
      else if (!Buffer.compare(block, frames[number - 1].subarray(at, at + BLOCK_BYTES))) skipped++;
      else {
        bits.coded(skipped, 30).raw(block);
        skipped = 0;
      }
    }
    if (skipped) bits.coded(skipped);
    return bits.unit(number ? 0x41 : 0x65);
  });
}
