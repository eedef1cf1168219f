/** Surroundings as cube maps: six faces in the order +x, −x, +y, −y, +z, −z. */
import { dot, scale, unit } from "../shapes/vectors.ts";
import type { Point } from "../shapes/vectors.ts";
import type { Picture } from "./png.ts";

export type Surroundings = (direction: Point) => Point;

/** Where a texel of a face looks; u and v run from −1 to 1, v downwards. */
function lookingAt(face: number, u: number, v: number): Point {
  return unit(
    (
      [
        [1, -v, -u],
        [-1, -v, u],
        [u, 1, v],
        [u, -1, -v],
        [u, -v, 1],
        [-u, -v, -1],
      ] as const
    )[face],
  );
}

export function cubeFaces(size: number, color: Surroundings): Point[][] {
  return [0, 1, 2, 3, 4, 5].map((face) =>
    Array.from({ length: size * size }, (_, i) =>
      color(lookingAt(face, (((i % size) + 0.5) / size) * 2 - 1, ((Math.floor(i / size) + 0.5) / size) * 2 - 1)),
    ),
  );
}

/** A face as an ordinary picture. */
export function facePicture(texels: Point[]): Picture {
  const side = Math.sqrt(texels.length);
  const pixels = new Uint8Array(texels.length * 4).fill(255);
  texels.forEach((texel, i) =>
    pixels.set(
      texel.map((v) => Math.round(Math.min(1, v) ** (1 / 2.2) * 255)),
      i * 4,
    ),
  );
  return { width: side, height: side, pixels };
}

/** What a surface of the given roughness sees: the surroundings smeared round the direction. */
export function smeared(color: Surroundings, spread: number, samples: number): Surroundings {
  return (direction) => {
    let sum: Point = [0, 0, 0];
    let weight = 0;
    for (let i = 0; i < samples; i++) {
      // Points evenly over the sphere, weighted by how well they face the direction.
      const height = 1 - (2 * i + 1) / samples;
      const radius = Math.sqrt(1 - height * height);
      const angle = i * 2.399963;
      const to: Point = [Math.cos(angle) * radius, height, Math.sin(angle) * radius];
      const facing = Math.max(0, dot(to, direction)) ** spread;
      if (facing < 0.001) continue;
      const seen = color(to);
      sum = [sum[0] + seen[0] * facing, sum[1] + seen[1] * facing, sum[2] + seen[2] * facing];
      weight += facing;
    }
    return scale(sum, 1 / weight);
  };
}

/** Three 9-bit numbers with a common exponent. */
function sharedExponent([r, g, b]: Point): number {
  const most = Math.max(r, g, b, 1e-6);
  let exponent = Math.max(-16, Math.floor(Math.log2(most))) + 16;
  if (Math.round(most / 2 ** (exponent - 24)) > 511) exponent++;
  const part = (v: number): number => Math.min(511, Math.round(v / 2 ** (exponent - 24)));
  return ((exponent << 27) | (part(b) << 18) | (part(g) << 9) | part(r)) >>> 0;
}

/** Three bytes and the number that they are to be divided by. */
function withDivisor([r, g, b]: Point): number {
  const divisor = Math.max(1, Math.floor(255 / Math.max(r, g, b, 1)));
  const part = (v: number): number => Math.min(255, Math.round(v * divisor));
  return ((divisor << 24) | (part(b) << 16) | (part(g) << 8) | part(r)) >>> 0;
}

/** The file's code for each kind of texel. */
const TEXELS = {
  rgb9e5: { code: 19, write: sharedExponent },
  /** For WebGL 1, which knows no shared exponent. */
  rgbd: { code: 54, write: withDivisor },
};

/** A PVR container of a cube map with high dynamic range; levels from large to small. */
export function cubeContainer(levels: Point[][][], kind: keyof typeof TEXELS): Buffer {
  const { code, write } = TEXELS[kind];
  const size = Math.sqrt(levels[0][0].length);
  // Divided colours name their range.
  const range = kind === "rgbd" ? Buffer.alloc(16) : Buffer.alloc(0);
  if (range.length) {
    [0x03525650, 8, 4].forEach((value, i) => range.writeUInt32LE(value, i * 4));
    range.writeFloatLE(255, 12);
  }
  const header = Buffer.alloc(52);
  [0x03525650, 0, code, 0, 0, 0, size, size, 1, 1, 6, levels.length, range.length].forEach((value, i) =>
    header.writeUInt32LE(value, i * 4),
  );
  const texels = Uint32Array.from(levels.flat(2).map(write));
  return Buffer.concat([header, range, Buffer.from(texels.buffer)]);
}
