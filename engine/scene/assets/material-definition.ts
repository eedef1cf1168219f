/*
 * Gives types to the JSON of materials and turns its colours into the arrays that materials take.
 * One definition type covers all workflows, and each loader picks the members it knows. Nothing
 * here checks the JSON at run time, so the readers must still expect null and unknown names.
 */
import type { LayerBlendMode, LegacyChannel } from "../materials";

/** A colour in JSON: a grey as one number, or its parts. */
export type ColorValue = number | { r: number; g: number; b: number; a?: number };

/**
 * Serves number and colour fresnels alike: a stop carries `value` for the one and `color` for the
 * other.
 */
export interface FresnelDefinition {
  blendMode?: string;
  power?: number;
  edge?: ColorValue;
  center?: ColorValue;
  gradientStops?: { value?: number; color?: ColorValue; position: number; power: number }[];
}

export interface LayerDefinition {
  /** Path under the base URL. */
  src?: string;
  /** File in the material's own folder. */
  uri?: string;
  applyTo: LegacyChannel | "color";
  /**
   * "forceAdd" is the mode that really adds; the legacy loader reads "add" as "over".
   */
  blendMode?: LayerBlendMode | "forceAdd";
  blendFactor?: number;
}

export interface MaterialNode {
  /**
   * The odd intersection admits any string, yet keeps the two literals as suggestions in editors.
   */
  type: "flags" | "texture" | (string & {});
  flags?: { transparent?: boolean; addBlend?: boolean };
  layers?: LayerDefinition[];
}

export interface MapDefinition {
  uri: string;
  blendFactor?: number;
  blendMode?: LayerBlendMode;
  channel?: "r" | "g" | "b" | "a";
  invert?: boolean;
}

/**
 * `as const` keeps the literal names, from which the fresnel members of MaterialDefinition are
 * derived.
 */
export const COLOR_FRESNELS = ["baseFresnel", "emitFresnel", "specularFresnel"] as const;
export const VALUE_FRESNELS = ["alphaFresnel", "reflectionFresnel", "transparencyFresnel"] as const;

/** Maps of physical and unlit materials, each with the kind of texture that it takes. */
export const MAP_KINDS = {
  baseColorMaps: "color",
  opacityMaps: "gradient",
  emissiveMaps: "color",
  metallicMaps: "gradient",
  normalMaps: "normal",
  occlusionMaps: "gradient",
  roughnessMaps: "gradient",
  specularColorMaps: "color",
  specularFactorMaps: "gradient",
} as const;

export type MapName = keyof typeof MAP_KINDS;

/**
 * Similar members belong to different workflows: the legacy loader reads `alpha`, `emitColor` and
 * `baseFresnel`, the physical one `opacity`, `emissive` and `baseColorFresnel`.
 */
export interface MaterialDefinition
  extends
    Partial<Record<(typeof COLOR_FRESNELS)[number] | (typeof VALUE_FRESNELS)[number], FresnelDefinition>>,
    Partial<Record<MapName, MapDefinition[]>> {
  id?: string;
  workflow?: "metallic" | "physical" | "unlit" | (string & {});
  baseColor?: ColorValue;
  alpha?: number;
  opacity?: number;
  blendMode?: string;
  emit?: number;
  emitColor?: ColorValue;
  emissive?: ColorValue;
  metallic?: number;
  roughness?: number;
  ior?: number;
  specularf0?: number;
  specularColor?: ColorValue;
  specularFactor?: number;
  shine?: number;
  glassFactor?: number;
  murkiness?: number;
  reflectionId?: string;
  nodes?: MaterialNode[];
  opacityFresnel?: FresnelDefinition;
  baseColorFresnel?: FresnelDefinition;
  emissiveFresnel?: FresnelDefinition;
}

/**
 * This overload spares callers with a definite colour the check for undefined.
 */
export function colorArray(value: ColorValue): number[];
export function colorArray(value: ColorValue | undefined): number[] | undefined;
export function colorArray(value: ColorValue | undefined): number[] | undefined {
  if (value === undefined || value === null) return undefined;
  // Zero is a colour, not an absent one: 0 gives [0, 0, 0] and 0.5 gives [0.5, 0.5, 0.5].
  if (typeof value === "number") return [value, value, value];
  const { r, g, b, a } = value;
  // The array has four parts only when an alpha is given, so its length varies.
  return a === undefined ? [r, g, b] : [r, g, b, a];
}
