/** What each tissue looks like: its material in the engine's form, and its texture. */
import { noise } from "./shapes/noise.ts";
import { clamp, smoothstep } from "./shapes/vectors.ts";
import type { Point } from "./shapes/vectors.ts";

export interface Tissue {
  color: Point;
  /** Specular exponent and strength of the highlight. */
  shine: number;
  gloss: number;
  opacity?: number;
  /** Name of the texture in TEXTURES that is laid over the colour. */
  texture?: keyof typeof TEXTURES;
  /** Brighter rims, as thin or wet surfaces have them. */
  rim?: number;
}

export const TISSUES = {
  bone: { color: [0.93, 0.87, 0.74], shine: 18, gloss: 0.12, texture: "bone" },
  tooth: { color: [0.97, 0.95, 0.89], shine: 70, gloss: 0.4 },
  cartilage: { color: [0.72, 0.82, 0.86], shine: 40, gloss: 0.25 },
  disc: { color: [0.66, 0.76, 0.8], shine: 30, gloss: 0.2 },
  muscle: { color: [0.68, 0.2, 0.17], shine: 26, gloss: 0.2, texture: "muscle" },
  "deep-muscle": { color: [0.58, 0.15, 0.14], shine: 26, gloss: 0.18, texture: "muscle" },
  tendon: { color: [0.92, 0.89, 0.8], shine: 45, gloss: 0.3, texture: "tendon" },
  "heart-muscle": { color: [0.62, 0.15, 0.13], shine: 40, gloss: 0.32, texture: "flesh" },
  atrium: { color: [0.7, 0.27, 0.24], shine: 40, gloss: 0.32, texture: "flesh" },
  valve: { color: [0.93, 0.84, 0.72], shine: 50, gloss: 0.3 },
  fat: { color: [0.93, 0.78, 0.42], shine: 40, gloss: 0.3, texture: "flesh" },
  artery: { color: [0.8, 0.1, 0.1], shine: 50, gloss: 0.35 },
  vein: { color: [0.2, 0.3, 0.62], shine: 50, gloss: 0.35 },
  "lung-artery": { color: [0.3, 0.38, 0.68], shine: 50, gloss: 0.35 },
  nerve: { color: [0.96, 0.84, 0.38], shine: 40, gloss: 0.25 },
  brain: { color: [0.87, 0.68, 0.63], shine: 45, gloss: 0.32, texture: "flesh" },
  cerebellum: { color: [0.8, 0.58, 0.53], shine: 45, gloss: 0.3 },
  brainstem: { color: [0.92, 0.8, 0.68], shine: 40, gloss: 0.25 },
  lung: { color: [0.87, 0.58, 0.57], shine: 22, gloss: 0.15, texture: "lung" },
  airway: { color: [0.84, 0.88, 0.86], shine: 40, gloss: 0.25 },
  liver: { color: [0.48, 0.17, 0.13], shine: 60, gloss: 0.4, texture: "flesh" },
  gallbladder: { color: [0.36, 0.5, 0.24], shine: 60, gloss: 0.45 },
  stomach: { color: [0.86, 0.55, 0.48], shine: 50, gloss: 0.35, texture: "flesh" },
  gullet: { color: [0.78, 0.45, 0.4], shine: 45, gloss: 0.3, texture: "muscle" },
  "small-intestine": { color: [0.89, 0.62, 0.54], shine: 55, gloss: 0.38 },
  "large-intestine": { color: [0.74, 0.5, 0.42], shine: 50, gloss: 0.35, texture: "flesh" },
  pancreas: { color: [0.9, 0.73, 0.47], shine: 40, gloss: 0.25, texture: "flesh" },
  spleen: { color: [0.42, 0.13, 0.2], shine: 55, gloss: 0.35, texture: "flesh" },
  kidney: { color: [0.5, 0.18, 0.15], shine: 60, gloss: 0.4, texture: "flesh" },
  gland: { color: [0.88, 0.66, 0.38], shine: 40, gloss: 0.25 },
  bladder: { color: [0.85, 0.64, 0.52], shine: 50, gloss: 0.35 },
  eyeball: { color: [0.97, 0.96, 0.94], shine: 120, gloss: 0.7 },
  iris: { color: [0.25, 0.4, 0.45], shine: 120, gloss: 0.7 },
  "skin-light": { color: [0.9, 0.7, 0.58], shine: 20, gloss: 0.12, texture: "skin" },
  "skin-medium": { color: [0.72, 0.5, 0.36], shine: 22, gloss: 0.14, texture: "skin" },
  "skin-dark": { color: [0.4, 0.25, 0.18], shine: 26, gloss: 0.2, texture: "skin" },
  "skin-clear": { color: [0.75, 0.82, 0.9], shine: 60, gloss: 0.3, opacity: 0.22 },
} satisfies Record<string, Tissue>;

export type TissueName = keyof typeof TISSUES;

/** For pictures drawn by the maker itself. */
export const tissueColors: Record<string, Point> = Object.fromEntries(
  Object.entries(TISSUES).map(([name, tissue]) => [name, tissue.color as unknown as Point]),
);

/** Noise that repeats after `period` units, so that textures tile. */
function tiled(u: number, v: number, across: number, along: number, layer: number): number {
  const a = u * across;
  const b = v * along;
  const fu = u;
  const fv = v;
  const at = (x: number, y: number): number => noise(x, y, layer);
  return (
    (at(a, b) * (1 - fu) + at(a - across, b) * fu) * (1 - fv) +
    (at(a, b - along) * (1 - fu) + at(a - across, b - along) * fu) * fv
  );
}

const grey = (value: number, tint: Point = [1, 1, 1]): Point =>
  tint.map((t) => clamp(value * t, 0, 1)) as unknown as Point;

/** Texture colours by place (0 to 1 both ways); they multiply the material's colour. */
export const TEXTURES = {
  bone: (u: number, v: number) => {
    const cloud = tiled(u, v, 4, 4, 1) * 0.5 + tiled(u, v, 11, 11, 2) * 0.3;
    const pore = smoothstep(0.62, 0.8, tiled(u, v, 38, 38, 3));
    return grey(0.95 + cloud * 0.07 - pore * 0.13, [1, 0.99 - pore * 0.04, 0.96 - cloud * 0.03]);
  },
  muscle: (u: number, v: number) => {
    const fibre = tiled(u, v, 46, 3, 1) * 0.6 + tiled(u, v, 90, 6, 2) * 0.4;
    const bundle = smoothstep(0.25, 0.7, tiled(u, v, 13, 1, 3));
    return grey(0.92 + fibre * 0.2 - bundle * 0.14, [1, 0.95 + fibre * 0.12, 0.95 + fibre * 0.12]);
  },
  tendon: (u: number, v: number) => grey(0.95 + tiled(u, v, 60, 3, 1) * 0.1),
  flesh: (u: number, v: number) => {
    const cloud = tiled(u, v, 5, 5, 1) * 0.6 + tiled(u, v, 14, 14, 2) * 0.4;
    return grey(0.95 + cloud * 0.11, [1, 0.98 + cloud * 0.05, 0.98 + cloud * 0.05]);
  },
  lung: (u: number, v: number) => {
    const lobule = Math.abs(tiled(u, v, 9, 9, 1)) + Math.abs(tiled(u, v, 17, 17, 2)) * 0.5;
    return grey(0.84 + Math.min(lobule, 0.4) * 0.4, [1, 0.97, 0.98]);
  },
  skin: (u: number, v: number) => {
    const cloud = tiled(u, v, 4, 4, 1);
    const pore = tiled(u, v, 50, 50, 2);
    return grey(0.965 + cloud * 0.03 + pore * 0.025, [1, 0.985 - cloud * 0.015, 0.975 - cloud * 0.02]);
  },
} satisfies Record<string, (u: number, v: number) => Point>;

const colorOf = ([r, g, b]: readonly number[]): { r: number; g: number; b: number } => ({ r, g, b });

/** The material as the asset service answers it; its id has the form that finds reflections. */
export function phongMaterial(owner: string, name: TissueName): object {
  const tissue: Tissue = TISSUES[name] as Tissue;
  const clear = (tissue.opacity ?? 1) < 1;
  return {
    id: `${owner}/materials.${name}`,
    baseColor: colorOf(tissue.color),
    alpha: tissue.opacity ?? 1,
    emit: 0,
    shine: tissue.shine,
    specularColor: colorOf([tissue.gloss, tissue.gloss, tissue.gloss * 1.04]),
    glassFactor: clear ? 0.75 : 0,
    murkiness: clear ? 0.9 : 0,
    nodes: [
      { type: "flags", flags: { transparent: clear, addBlend: false } },
      ...(tissue.texture
        ? [
            {
              type: "texture",
              layers: [{ uri: `${tissue.texture}.png`, applyTo: "color", blendMode: "multiply", blendFactor: 1 }],
            },
          ]
        : []),
    ],
  };
}
