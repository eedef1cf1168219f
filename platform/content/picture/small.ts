/** Little pictures that stories use beside the 3D shapes. */
import type { Picture } from "../formats/png.ts";
import { clamp, smoothstep } from "../shapes/vectors.ts";

/** Height of the heart's electric signal at a share of one beat. */
function signal(t: number): number {
  const bump = (at: number, wide: number, high: number): number => high * Math.exp(-(((t - at) / wide) ** 2));
  return (
    bump(0.2, 0.028, 0.13) -
    bump(0.33, 0.008, 0.14) +
    bump(0.352, 0.011, 1) -
    bump(0.375, 0.01, 0.26) +
    bump(0.58, 0.05, 0.24)
  );
}

/** From the point (0, y) to the line from (left, from) to (left + 1, to). */
function distanceToPiece(y: number, left: number, from: number, to: number): number {
  const rise = to - from;
  const share = clamp((-left + (y - from) * rise) / (1 + rise * rise), 0, 1);
  return Math.hypot(left + share, from + share * rise - y);
}

/** Paper with a fine grid and `beats` beats; left and right ends fit together. */
export function ekgStrip(width: number, height: number, beats: number): Picture {
  const pixels = new Uint8Array(width * height * 4).fill(255);
  const level = (x: number): number => height * (0.74 - 0.56 * signal((((x + width) / width) * beats) % 1));
  for (let x = 0; x < width; x++)
    for (let y = 0; y < height; y++) {
      let gap = Infinity;
      // To the pieces of the line, not to points on it: these lie far apart where the line is steep.
      for (let k = -3; k < 3; k++) gap = Math.min(gap, distanceToPiece(y, k, level(x + k), level(x + k + 1)));
      const line = 1 - smoothstep(0.9, 2.2, gap);
      const grid = (x % 50 === 0 || y % 50 === 0 ? 0.3 : 0) + (x % 10 === 0 || y % 10 === 0 ? 0.16 : 0);
      const paper = [255 - grid * 30, 250 - grid * 150, 250 - grid * 140];
      pixels.set(
        paper.map((v, c) => Math.round(v * (1 - line) + [28, 36, 48][c] * line)),
        (y * width + x) * 4,
      );
    }
  return { width, height, pixels };
}

/** A red blood cell: a disc with a dent. */
export function bloodCell(size: number): Picture {
  const pixels = new Uint8Array(size * size * 4).fill(255);
  for (let i = 0; i < size * size; i++) {
    const r = Math.hypot((i % size) + 0.5 - size / 2, Math.floor(i / size) + 0.5 - size / 2) / (size / 2);
    const shade = clamp(0.72 + 0.34 * smoothstep(0.1, 0.62, r) - 0.5 * smoothstep(0.72, 1, r), 0, 1);
    pixels.set([shade * 235, shade * 38, shade * 32], i * 4);
  }
  return { width: size, height: size, pixels };
}
