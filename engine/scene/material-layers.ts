/*
 * Plain data types for how a surface is coloured, where a `TextureLayer` names its target in
 * `applyTo` and a map layer gets its target from the list that holds it.
 */
import type { CubeTexture, Texture } from "./textures";

export type MaterialType = "phong" | "metallic" | "physical" | "unlit";
/**
 * The intersection with `{}` keeps the union from collapsing to `string`, so editors still suggest
 * the two names.
 */
export type BlendMode = "add" | "normal" | (string & {});

export interface GradientStop {
  position: number;
  power: number;
}

/** A factor that depends on the angle of view: from `center` (facing the viewer) to `edge`. */
export interface ValueFresnel {
  blendMode: "add" | "multiply";
  power?: number;
  edge?: number;
  center?: number;
  edgeBias?: number;
  centerBias?: number;
  biasEdge?: number;
  biasCenter?: number;
  gradientStops?: (GradientStop & { value: number })[];
}

/**
 * The three omitted fields are declared anew, since an interface can't extend a number field as a
 * list of numbers.
 */
export interface ColorFresnel extends Omit<ValueFresnel, "edge" | "center" | "gradientStops"> {
  edge?: number[];
  center?: number[];
  gradientStops?: (GradientStop & { color: number[] })[];
}

export type LegacyChannel =
  | "baseColor"
  | "alpha"
  | "transparency"
  | "specular"
  | "emit"
  | "normals"
  | "metallic"
  | "shine"
  | "roughness"
  | "occlusion";

export type LayerBlendMode = "add" | "multiply" | "over";

/**
 * A layer without a texture stays in the material's list, but `watchTextures` passes it over.
 */
export interface TextureLayer {
  texture?: Texture;
  applyTo: LegacyChannel;
  blendMode: LayerBlendMode;
  blendFactor: number;
}

export interface ColorMapLayer {
  texture: Texture;
  blendFactor: number;
  blendMode: LayerBlendMode;
}

export interface ChannelMapLayer extends ColorMapLayer {
  channel: "r" | "g" | "b" | "a";
  invert: boolean;
}

/** A map as given: what is left out takes its default. */
export type MapLayerOptions = Partial<ChannelMapLayer> & { texture: Texture };

export interface ReflectionMap {
  texture: CubeTexture;
  intensity: number;
  mipLevels: number;
}
