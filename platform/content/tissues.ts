/** What each tissue looks like: its material in the engine's form, and its texture. */
import { noise } from "./shapes/noise.ts";
import { clamp, smoothstep } from "./shapes/vectors.ts";
import type { Point } from "./shapes/vectors.ts";

/**
 * The materials take colour, shine, gloss and opacity from here as far as their shading model has
 * a use for them; `colorAt` takes colour and texture.
 */
export interface Tissue {
  /**
   * Red, green and blue from 0 to 1, as displayed. The metallic and physical materials raise them
   * to the power 2.2 to get roughly linear light.
   */
  color: Point;
  /** Specular exponent and strength of the highlight. */
  shine: number;
  gloss: number;
  /**
   * Opaque when left out. Only `phongMaterial` heeds it; the other materials are always opaque.
   */
  opacity?: number;
  /** The pattern of its texture; a tissue without one has a plain colour. */
  texture?: keyof typeof PATTERNS | "muscle" | "lined";
}

/**
 * The keys become part of material ids and texture file names, so renaming a tissue renames those
 * too. `satisfies` checks the rows but keeps their exact keys, which is what makes `TissueName` a
 * closed list.
 */
export const TISSUES = {
  bone: { color: [0.93, 0.87, 0.74], shine: 18, gloss: 0.12, texture: "bone" },
  tooth: { color: [0.97, 0.95, 0.89], shine: 70, gloss: 0.4 },
  cartilage: { color: [0.8, 0.86, 0.86], shine: 40, gloss: 0.25 },
  disc: { color: [0.74, 0.8, 0.8], shine: 30, gloss: 0.2 },
  muscle: { color: [0.66, 0.25, 0.2], shine: 26, gloss: 0.2, texture: "muscle" },
  "deep-muscle": { color: [0.56, 0.2, 0.17], shine: 26, gloss: 0.18, texture: "muscle" },
  tendon: { color: [0.92, 0.89, 0.8], shine: 45, gloss: 0.3, texture: "fibre" },
  "heart-muscle": { color: [0.62, 0.15, 0.13], shine: 40, gloss: 0.32, texture: "flesh" },
  "lined-muscle": { color: [0.55, 0.2, 0.17], shine: 40, gloss: 0.25, texture: "lined" },
  atrium: { color: [0.7, 0.27, 0.24], shine: 40, gloss: 0.32, texture: "flesh" },
  conduction: { color: [1, 0.85, 0.3], shine: 40, gloss: 0.2 },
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
  gullet: { color: [0.78, 0.45, 0.4], shine: 45, gloss: 0.3, texture: "fibre" },
  "small-intestine": { color: [0.89, 0.62, 0.54], shine: 55, gloss: 0.38 },
  "large-intestine": { color: [0.74, 0.5, 0.42], shine: 50, gloss: 0.35, texture: "flesh" },
  pancreas: { color: [0.9, 0.73, 0.47], shine: 40, gloss: 0.25, texture: "flesh" },
  spleen: { color: [0.42, 0.13, 0.2], shine: 55, gloss: 0.35, texture: "flesh" },
  kidney: { color: [0.5, 0.18, 0.15], shine: 60, gloss: 0.4, texture: "flesh" },
  gland: { color: [0.88, 0.66, 0.38], shine: 40, gloss: 0.25 },
  lymph: { color: [0.55, 0.62, 0.4], shine: 40, gloss: 0.25 },
  bladder: { color: [0.85, 0.64, 0.52], shine: 50, gloss: 0.35 },
  eyeball: { color: [0.9, 0.87, 0.84], shine: 120, gloss: 0.7 },
  iris: { color: [0.33, 0.22, 0.13], shine: 120, gloss: 0.7 },
  pupil: { color: [0.03, 0.03, 0.04], shine: 120, gloss: 0.8 },
  "skin-light": { color: [0.9, 0.7, 0.58], shine: 20, gloss: 0.12, texture: "skin" },
  "skin-medium": { color: [0.72, 0.5, 0.36], shine: 22, gloss: 0.14, texture: "skin" },
  "skin-dark": { color: [0.4, 0.25, 0.18], shine: 26, gloss: 0.2, texture: "skin" },
  "lip-light": { color: [0.8, 0.5, 0.45], shine: 34, gloss: 0.2 },
  "lip-medium": { color: [0.62, 0.36, 0.3], shine: 34, gloss: 0.2 },
  "lip-dark": { color: [0.38, 0.2, 0.17], shine: 34, gloss: 0.22 },
  nail: { color: [0.93, 0.78, 0.7], shine: 70, gloss: 0.3 },
  hair: { color: [0.32, 0.23, 0.17], shine: 30, gloss: 0.12, texture: "fibre" },
  "skin-clear": { color: [0.75, 0.82, 0.9], shine: 60, gloss: 0.3, opacity: 0.22 },
  steel: { color: [0.72, 0.76, 0.81], shine: 100, gloss: 0.7 },
  "red-cell": { color: [0.8, 0.14, 0.13], shine: 45, gloss: 0.3 },
  "white-cell": { color: [0.9, 0.88, 0.94], shine: 30, gloss: 0.2 },
  nucleus: { color: [0.45, 0.3, 0.66], shine: 40, gloss: 0.25 },
  coat: { color: [0.82, 0.86, 0.94], shine: 50, gloss: 0.3 },
  microbe: { color: [0.4, 0.66, 0.36], shine: 50, gloss: 0.3 },
  lipid: { color: [0.95, 0.72, 0.42], shine: 45, gloss: 0.3 },
  protein: { color: [0.3, 0.55, 0.78], shine: 35, gloss: 0.25 },
  "second-protein": { color: [0.36, 0.72, 0.68], shine: 35, gloss: 0.25 },
  sodium: { color: [0.62, 0.34, 0.85], shine: 80, gloss: 0.5 },
  potassium: { color: [0.95, 0.42, 0.22], shine: 80, gloss: 0.5 },
} satisfies Record<string, Tissue>;

export type TissueName = keyof typeof TISSUES;

/** Noise that repeats after `period` units, so that textures tile. */
function tiled(u: number, v: number, across: number, along: number, layer: number): number {
  // Only the place within the tile counts, also below zero: u = -0.25 gives 0.75.
  const fu = u - Math.floor(u);
  const fv = v - Math.floor(v);
  const a = fu * across;
  const b = fv * along;
  // The layer is the third coordinate of the noise, so that patterns laid over each other differ.
  const at = (x: number, y: number): number => noise(x, y, layer);
  // Blends the noise with copies shifted by one tile. At fu = 0 the sample at a = 0 has all the
  // weight; as fu nears 1 the weight moves to a - across, which nears 0 as well, so both edges
  // meet in the same value. The same holds along v.
  return (
    (at(a, b) * (1 - fu) + at(a - across, b) * fu) * (1 - fv) +
    (at(a, b - along) * (1 - fu) + at(a - across, b - along) * fu) * fv
  );
}

/**
 * The clamp keeps a shade at 1 or below, so a pattern can darken a tissue's colour but never
 * brighten it.
 */
const grey = (value: number, tint: Point = [1, 1, 1]): Point =>
  tint.map((t) => clamp(value * t, 0, 1)) as unknown as Point;

type Pattern = (u: number, v: number) => Point;

/** Patterns by place (0 to 1 both ways) that multiply a tissue's colour. */
const PATTERNS = {
  // Broad clouds with small pores on top.
  bone: (u, v) => {
    const cloud = tiled(u, v, 4, 4, 1) * 0.5 + tiled(u, v, 11, 11, 2) * 0.3;
    // Just the peaks of the fine noise make pores: none below 0.62, full depth from 0.8.
    const pore = smoothstep(0.62, 0.8, tiled(u, v, 38, 38, 3));
    // A full pore without cloud gives 0.97 - 0.13 = 0.84, and its green is cut further to 0.84 *
    // 0.95 = 0.798, so pores look warmer as well as darker.
    return grey(0.97 + cloud * 0.08 - pore * 0.13, [1, 0.99 - pore * 0.04, 0.97 - cloud * 0.04]);
  },
  // With 46 cells across and 3 along, the noise is drawn out about 15 times along v, which makes
  // streaks.
  fibre: (u, v) => grey(0.97 + tiled(u, v, 46, 3, 1) * 0.1 + tiled(u, v, 20, 2, 2) * 0.05),
  flesh: (u, v) => {
    const cloud = tiled(u, v, 5, 5, 1) * 0.6 + tiled(u, v, 14, 14, 2) * 0.4;
    // The tint falls with the cloud, so hollows turn redder: a cloud of -0.5 gives 0.905 for red
    // and 0.905 * 0.95 = 0.86 for green and blue.
    return grey(0.97 + cloud * 0.13, [1, 0.98 + cloud * 0.06, 0.98 + cloud * 0.06]);
  },
  lung: (u, v) => {
    // The absolute value folds the noise at zero, which leaves narrow dark creases between
    // brighter patches.
    const lobule = Math.abs(tiled(u, v, 9, 9, 1)) + Math.abs(tiled(u, v, 17, 17, 2)) * 0.5;
    // Creases start at 0.86. The cap at 0.4 evens out the patches, where 0.86 + 0.168 = 1.028 is
    // clamped to 1 in red.
    return grey(0.86 + Math.min(lobule, 0.4) * 0.42, [1, 0.97, 0.98]);
  },
  skin: (u, v) => {
    const cloud = tiled(u, v, 4, 4, 1);
    const pore = tiled(u, v, 50, 50, 2);
    // Brighter clouds lose a little green and blue, so they are also redder. The weights are small
    // because the pattern lies over large plain areas.
    return grey(0.98 + cloud * 0.035 + pore * 0.03, [1, 0.985 - cloud * 0.02, 0.98 - cloud * 0.025]);
  },
} satisfies Record<string, Pattern>;

/**
 * A colour of its own: changing the `tendon` tissue doesn't change the ends of muscles.
 */
const TENDON: Point = [0.9, 0.86, 0.77];

/** Muscles run from tendon (v = 0) over the red belly to tendon (v = 1), fibre by fibre. */
function muscleColor(color: Point, u: number, v: number): Point {
  // Fine and finer streaks along v, mixed so that their weights add up to 1.
  const fibre = tiled(u, v, 40, 3, 1) * 0.6 + tiled(u, v, 84, 5, 2) * 0.4;
  const bundle = smoothstep(0.2, 0.7, tiled(u, v, 12, 1, 3));
  // Distance to the nearer end. The noise shifts it from streak to streak, so that tendon and
  // belly meet in a ragged line.
  const end = Math.min(v, 1 - v) + tiled(u, v, 36, 1, 4) * 0.05;
  // Pure tendon up to 0.08 from an end, pure belly from 0.2. At 0.14 it is half of each, so a red
  // of 0.66 becomes (0.9 + 0.66) / 2 = 0.78.
  const red = smoothstep(0.08, 0.2, end);
  // Applied after the mixing, so the fibres run on through the tendon.
  const light = 1 + fibre * 0.3 - bundle * 0.18;
  return color.map((c, k) => clamp((TENDON[k] * (1 - red) + c * red) * light, 0, 1)) as unknown as Point;
}

/**
 * In the opened heart's texture the muscle lies within this much of u = 0.5. Below it lies the lining where blood is
 * rich in oxygen, above it that where blood is poor.
 */
export const LINING = 0.2;

/** The colour of a tissue at a place of its texture. */
export function colorAt(name: TissueName, u: number, v: number): Point {
  // The cast widens the row's exact type, in which `texture` is missing for plain tissues.
  const { color, texture } = TISSUES[name] as Tissue;
  // "muscle" and "lined" have no entry in `PATTERNS`, so both must return before the lookup below.
  // They also give finished colours, not shades to multiply.
  if (texture === "muscle") return muscleColor(color, u, v);
  // At u = 0.2 the distance from the middle is 0.3, which is beyond the muscle and gives the red
  // lining; u = 0.8 gives the blue one.
  if (texture === "lined") return Math.abs(u - 0.5) < LINING ? color : u < 0.5 ? [0.9, 0.27, 0.24] : [0.36, 0.45, 0.76];
  const shade: Point = texture ? PATTERNS[texture](u, v) : [1, 1, 1];
  return color.map((c, k) => clamp(c * shade[k], 0, 1)) as unknown as Point;
}

/**
 * Asks for the key and not for its value, so a plain tissue has to leave `texture` out.
 */
export const hasTexture = (name: TissueName): boolean => "texture" in TISSUES[name];

const colorOf = ([r, g, b]: readonly number[]): { r: number; g: number; b: number } => ({ r, g, b });

/** Materials as the asset service answers them; their ids have the form that finds reflections. */
export function phongMaterial(owner: string, name: TissueName, reflectionId?: string): object {
  const tissue: Tissue = TISSUES[name] as Tissue;
  // One switch for glass, murkiness and the transparent flag, so that they agree with `alpha`.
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
    ...(reflectionId
      ? { reflectionId, reflectionFresnel: { blendMode: "multiply", power: 3, center: 0.02, edge: 0.5 } }
      : {}),
    nodes: [
      { type: "flags", flags: { transparent: clear, addBlend: false } },
      ...(tissue.texture
        ? [{ type: "texture", layers: [{ uri: `${name}.png`, applyTo: "color", blendMode: "over", blendFactor: 1 }] }]
        : []),
    ],
  };
}

/**
 * Uses the same id as the other materials would for this owner and tissue, so one owner can have
 * just one of them per tissue.
 */
export function metallicMaterial(owner: string, name: TissueName): object {
  // Shine turns into roughness: 18 gives 1 - 18 / 90 = 0.8, and from 72 upwards it stays at the
  // floor of 0.2.
  const { color, shine } = TISSUES[name];
  return {
    id: `${owner}/materials.${name}`,
    workflow: "metallic",
    baseColor: colorOf(color.map((v) => v ** 2.2)),
    alpha: 1,
    emit: 0,
    metallic: 0,
    roughness: clamp(1 - shine / 90, 0.2, 1),
    specularf0: 0.5,
    nodes: [{ type: "flags", flags: { transparent: false } }],
  };
}

/** Height of the fine folds in thin skins such as valves. */
const folds = (u: number, v: number): number => tiled(u, v, 7, 5, 1) * 0.6 + tiled(u, v, 18, 13, 2) * 0.3;

/** Maps of a physically shaded skin: its colour, its normals, and its roughness in the green channel. */
export const SKIN_MAPS = {
  // The tint comes from the caller and not from the table; thicker folds are slightly brighter, up
  // to the tint itself.
  color: (u: number, v: number, tint: readonly number[]): Point =>
    grey(0.97 + folds(u, v) * 0.1, tint as unknown as Point),
  // Derives the normal from the same folds as the colour and the roughness, so that the three maps
  // line up.
  normal: (u: number, v: number): Point => {
    const e = 1 / 256;
    // The height before minus the height after, so the normal leans away from the rising side. The
    // factor sets how deep the folds look. Steps over the edge are harmless because `tiled` wraps
    // around.
    const [x, y] = [folds(u - e, v) - folds(u + e, v), folds(u, v - e) - folds(u, v + e)].map((slope) => slope * 2.2);
    const size = Math.hypot(x, y, 1);
    // Packs components from -1 to 1 into 0 to 1. A flat place gives 0.5, 0.5, 1.
    return [0.5 + x / size / 2, 0.5 + y / size / 2, 0.5 + 0.5 / size];
  },
  // Higher folds are smoother: a height of 0 gives 0.45, one of 0.5 gives 0.275. The material
  // below reads the green channel.
  surface: (u: number, v: number): Point => [1, clamp(0.45 - folds(u, v) * 0.35, 0, 1), 0],
};

/**
 * The endings of the three file names match the keys of `SKIN_MAPS`, and shine and gloss aren't
 * used.
 */
export function physicalMaterial(owner: string, name: TissueName): object {
  const { color } = TISSUES[name];
  return {
    id: `${owner}/materials.${name}`,
    workflow: "physical",
    baseColor: colorOf(color.map((v) => v ** 2.2)),
    opacity: 1,
    blendMode: "normal",
    metallic: 0,
    roughness: 0.5,
    ior: 1.45,
    specularFactor: 1,
    baseColorMaps: [{ uri: `${name}-color.png`, blendMode: "over", blendFactor: 1 }],
    normalMaps: [{ uri: `${name}-normal.png`, blendMode: "over", blendFactor: 1 }],
    roughnessMaps: [{ uri: `${name}-surface.png`, channel: "g", blendMode: "over", blendFactor: 1 }],
  };
}

/**
 * Passes the colour on as displayed, without the power of 2.2, since no light is computed on it.
 */
export function unlitMaterial(owner: string, name: TissueName): object {
  return {
    id: `${owner}/materials.${name}`,
    workflow: "unlit",
    baseColor: colorOf(TISSUES[name].color),
    opacity: 1,
    blendMode: "normal",
  };
}
