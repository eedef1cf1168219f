/*
 * Paints two square RGBA textures when the module loads, by asking a function for the colour at
 * each texel and scaling its 0 to 1 values to bytes.
 */
import { Texture } from "../../engine/scene/textures";

const SIZE = 128;

function makeTexture(texel: (u: number, v: number) => [number, number, number]): Texture {
  const data = new Uint8Array(4 * SIZE * SIZE);
  for (let i = 0; i < SIZE * SIZE; i++) {
    const color = texel((i % SIZE) / SIZE, Math.floor(i / SIZE) / SIZE);
    data.set([...color.map((value) => value * 255), 255], 4 * i);
  }
  return new Texture(data, { width: SIZE, height: SIZE, format: "rgba8unorm" });
}

export const checks = makeTexture((u, v) => (u < 0.5 === v < 0.5 ? [1, 1, 1] : [0.25, 0.25, 0.25]));

/** Round bumps, as a normal map: green points up in the picture, whose first row is its top. */
export const bumps = makeTexture((u, v) => {
  const x = ((u * 4) % 1) * 2 - 1;
  const y = ((v * 4) % 1) * 2 - 1;
  const distance = Math.hypot(x, y);
  // The tilt is 0 at the centre, peaks at 0.6 at distance 0.4 and is 0 again at 0.8, so the ground
  // between bumps stays flat.
  const slope = distance < 0.8 ? Math.sin((distance / 0.8) * Math.PI) * 0.6 : 0;
  // The centre has no direction, and dividing by its distance of 0 would give NaN.
  const [nx, ny] = distance > 0 ? [(x / distance) * slope, (y / distance) * slope] : [0, 0];
  return [0.5 + nx / 2, 0.5 - ny / 2, 0.5 + Math.sqrt(1 - slope * slope) / 2];
});
