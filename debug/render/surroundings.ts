import type { KestrovaneEngine } from "@engine";
import { CubeTexture, ImageLight } from "@engine/extras";

const SIZE = 64;

/** Where each face's texel looks: one function for +X, −X, +Y, −Y, +Z and −Z. */
const FACES: ((u: number, v: number) => [number, number, number])[] = [
  (u, v) => [1, -v, -u],
  (u, v) => [-1, -v, u],
  (u, v) => [u, 1, v],
  (u, v) => [u, -1, -v],
  (u, v) => [u, -v, 1],
  (u, v) => [-u, -v, -1],
];

/** A bright ceiling lamp and a window in a grey room; `softness` spreads their edges. */
function roomLight(x: number, y: number, z: number, softness: number): number {
  const length = Math.hypot(x, y, z);
  const glow = (toward: number, size: number) => {
    const edge = (toward / length - size) / (0.02 + softness);
    return 1 / (1 + Math.exp(-4 * edge));
  };
  return 0.16 + 0.12 * (y / length) + 0.7 * glow(y, 0.86) + 0.5 * glow((x * 0.8 + z * 0.6) * 0.97, 0.8);
}

function face(direction: (typeof FACES)[number]) {
  const levels = [];
  for (let level = 0; SIZE >> level >= 1; level++) {
    const size = SIZE >> level;
    const src = new Uint8Array(size * size * 4);
    for (let i = 0; i < size * size; i++) {
      const u = (((i % size) + 0.5) / size) * 2 - 1;
      const v = ((Math.floor(i / size) + 0.5) / size) * 2 - 1;
      const value = 255 * Math.min(1, roomLight(...direction(u, v), level / 8));
      src.set([value, value, value * 1.02, 255], i * 4);
    }
    levels.push({ level, src, width: size, height: size });
  }
  return levels;
}

/** Puts a plain room around the scene, for what materials reflect, or takes it away. */
export function setSurroundings({ renderer }: KestrovaneEngine, on: boolean): void {
  const { environment } = renderer;
  const texture = on ? new CubeTexture(FACES.map(face)) : null;
  for (const map of [environment.lightMap, environment.reflectionMap]) {
    map.texture = texture;
    map.intensity = 0.6;
    map.mipLevels = Math.log2(SIZE) + 1;
  }
  // Nine coefficients of an even grey that is lighter from above.
  const irradianceCoefficients = [0.28, 0.08, 0, 0, 0, 0, 0, 0, 0].map((value) => [value, value, value]);
  renderer.physicalImageLight = texture && new ImageLight({ specularTexture: texture, irradianceCoefficients });
}
