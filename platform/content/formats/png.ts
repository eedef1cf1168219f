/*
 * Writes pixels as an 8-bit PNG: `png` first looks for transparency to settle the channels, then
 * filters the rows and deflates them into a single data chunk framed by `chunk`.
 */
import { crc32, deflateSync } from "node:zlib";

export interface Picture {
  width: number;
  height: number;
  /** Four bytes per pixel, top row first. */
  pixels: Uint8Array;
}

function chunk(name: string, data: Uint8Array): Buffer {
  const out = Buffer.alloc(data.length + 12);
  out.writeUInt32BE(data.length, 0);
  out.write(name, 4, "latin1");
  out.set(data, 8);
  // The checksum covers the name and the data, but not the length.
  out.writeUInt32BE(crc32(out.subarray(4, data.length + 8)), data.length + 8);
  return out;
}

/** A PNG file; the alpha channel is left out when every pixel is solid. */
export function png({ width, height, pixels }: Picture): Buffer {
  let solid = true;
  for (let i = 3; i < pixels.length && solid; i += 4) solid = pixels[i] === 255;
  const channels = solid ? 3 : 4;
  const raw = Buffer.alloc(height * (width * channels + 1));
  let o = 0;
  for (let y = 0; y < height; y++) {
    // Each row opens with its filter type; 1 means differences from the pixel to the left.
    raw[o++] = 1;
    for (let x = 0; x < width; x++)
      for (let c = 0; c < channels; c++) {
        const i = (y * width + x) * 4 + c;
        // Differences wrap at 256: 10 after 250 is stored as 16. The source always has four bytes
        // per pixel, hence `i - 4` even when three are written.
        raw[o++] = pixels[i] - (x > 0 ? pixels[i - 4] : 0);
      }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, solid ? 2 : 6, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]),
    chunk("IHDR", header),
    chunk("IDAT", deflateSync(raw, { level: 6 })),
    chunk("IEND", new Uint8Array()),
  ]);
}
