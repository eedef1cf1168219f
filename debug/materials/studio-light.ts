import { ImageLight } from "../../engine/scene/image-light";
import { CubeTexture } from "../../engine/scene/textures";

type Vector = [number, number, number];

interface Lamp {
  direction: Vector;
  /** Cosine of the angle at which the lamp ends. */
  edge: number;
  color: Vector;
}

const LAMPS: Lamp[] = [
  { direction: [-0.55, 0.65, 0.52], edge: 0.9, color: [3.6, 3.5, 3.3] },
  { direction: [0.85, 0.25, 0.45], edge: 0.95, color: [1.6, 1.9, 2.4] },
  { direction: [0.2, 0.4, -0.9], edge: 0.93, color: [2.6, 2.2, 1.8] },
];

/** Texels hold a quarter of the radiance, so that lamps brighter than white fit into bytes. */
const RANGE = 4;
const SIZE = 64;
const LEVELS = 7;

const smoothstep = (low: number, high: number, x: number): number => {
  const t = Math.min(Math.max((x - low) / (high - low), 0), 1);
  return t * t * (3 - 2 * t);
};

/** The light of a room with three soft lamps, as a surface of some roughness gathers it. */
function radiance([x, y, z]: Vector, roughness: number): Vector {
  const sky = 0.28 + 0.22 * smoothstep(-0.4 - roughness, 0.4 + roughness, y);
  const color: Vector = [sky, sky * 1.02, sky * 1.05];
  for (const { direction, edge, color: light } of LAMPS) {
    const cosine = x * direction[0] + y * direction[1] + z * direction[2];
    const softness = 0.02 + roughness * 0.9;
    // The same lamp spread over a wider spot is dimmer.
    const level = smoothstep(edge - softness, edge + 0.02, cosine) / (1 + 12 * roughness * roughness);
    for (let i = 0; i < 3; i++) color[i] += light[i] * level;
  }
  return color;
}

/** The direction of a texel, u and v from −1 to 1, in the order +X, −X, +Y, −Y, +Z, −Z. */
function directionOf(face: number, u: number, v: number): Vector {
  const direction: Vector = (
    [
      [1, -v, -u],
      [-1, -v, u],
      [u, 1, v],
      [u, -1, -v],
      [u, -v, 1],
      [-u, -v, -1],
    ] as Vector[]
  )[face];
  const length = Math.hypot(...direction);
  return direction.map((value) => value / length) as Vector;
}

function forEachTexel(size: number, visit: (face: number, texel: number, u: number, v: number) => void): void {
  for (let face = 0; face < 6; face++) {
    for (let texel = 0; texel < size * size; texel++) {
      const u = (2 * ((texel % size) + 0.5)) / size - 1;
      const v = (2 * (Math.floor(texel / size) + 0.5)) / size - 1;
      visit(face, texel, u, v);
    }
  }
}

/** A cube of which each level shows the room as one roughness sees it. */
function roomTexture(firstSize: number, roughnesses: number[]): CubeTexture {
  const faces = Array.from({ length: 6 }, () =>
    roughnesses.map((_, level) => {
      const size = firstSize >> level;
      return { level, width: size, height: size, src: new Uint8Array(4 * size * size) };
    }),
  );
  roughnesses.forEach((roughness, level) => {
    forEachTexel(firstSize >> level, (face, texel, u, v) => {
      const color = radiance(directionOf(face, u, v), roughness).map((value) => Math.min((value / RANGE) * 255, 255));
      faces[face][level].src.set([...color, 255], 4 * texel);
    });
  });
  return new CubeTexture(faces, { format: "rgba8unorm", min: "linear", mipmapFilter: "linear" });
}

/** The diffuse light as spherical harmonics of the second order. */
function irradianceCoefficients(): Vector[] {
  const coefficients = Array.from({ length: 9 }, (): Vector => [0, 0, 0]);
  const size = 32;
  forEachTexel(size, (face, _texel, u, v) => {
    const [x, y, z] = directionOf(face, u, v);
    const solidAngle = 4 / (size * size) / (u * u + v * v + 1) ** 1.5;
    const color = radiance([x, y, z], 0);
    const basis = [
      0.282095,
      0.488603 * y,
      0.488603 * z,
      0.488603 * x,
      1.092548 * x * y,
      1.092548 * y * z,
      0.315392 * (3 * z * z - 1),
      1.092548 * x * z,
      0.546274 * (x * x - y * y),
    ];
    basis.forEach((value, i) => {
      for (let c = 0; c < 3; c++) coefficients[i][c] += (color[c] / RANGE) * value * solidAngle;
    });
  });
  return coefficients;
}

/** The room without any sharp light, for diffuse surfaces. */
export function makeSoftRoom(): CubeTexture {
  return roomTexture(16, [1]);
}

export function makeStudioLight(): ImageLight {
  // The shader reads level roughness · (2 − roughness) of the highest.
  const roughnesses = Array.from({ length: LEVELS }, (_, level) => 1 - Math.sqrt(1 - level / (LEVELS - 1)));
  return new ImageLight({
    intensity: RANGE,
    specularTexture: roomTexture(SIZE, roughnesses),
    irradianceCoefficients: irradianceCoefficients(),
  });
}
