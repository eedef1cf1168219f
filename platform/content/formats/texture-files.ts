import { dds } from "./dds.ts";
import { astcTexture } from "./ktx2.ts";
import { png } from "./png.ts";
import type { Picture } from "./png.ts";

/** Paints a square picture from a colour for each place; v = 0 is its bottom row. */
export function painted(size: number, color: (u: number, v: number) => readonly number[]): Picture {
  const pixels = new Uint8Array(size * size * 4).fill(255);
  for (let i = 0; i < size * size; i++) {
    const place = color(((i % size) + 0.5) / size, 1 - (Math.floor(i / size) + 0.5) / size);
    pixels.set(
      place.map((v) => Math.round(v * 255)),
      i * 4,
    );
  }
  return { width: size, height: size, pixels };
}

/**
 * A picture with the packed twins that graphics cards take as they are. `decoded` marks colours
 * that are turned into light before they are used.
 */
export const textureFiles = (name: string, picture: Picture, decoded = false): (readonly [string, Buffer])[] => [
  [`${name}.png`, png(picture)],
  [`${name}-dxt1.dds`, dds(picture)],
  [`${name}.astc-8x8-unorm${decoded ? "-srgb" : ""}.z.ktx2`, astcTexture(picture, decoded)],
];
