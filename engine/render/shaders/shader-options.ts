import type { RowOrder } from "../../scene/textures";

/** Empty: no fog. */
export type FogMode = "" | "linear" | "exp" | "exp2";
export type LayerColorSpace = "srgb" | "linear";

/** One distinct texture of a material. */
export interface SamplerOptions {
  rowOrder: RowOrder;
}

/** One texture layer of a physical or unlit material, without its texture. */
export interface TextureLayerOptions {
  samplerIndex: number;
  colorSpace: LayerColorSpace;
  blendMode?: string;
  blendFactor?: number;
  /** Single-value layers only: the component to read. */
  channel?: string;
  invert?: boolean;
}

export interface LegacyTextureLayerOptions {
  applyTo: string;
  blendMode?: string;
  rowOrder: RowOrder;
  colorSpace: LayerColorSpace;
}

export interface ModifierOptions {
  applyTo: string;
  range: boolean;
  fresnel: boolean;
}

type FresnelOptions<Name extends string> = Record<Name, boolean> &
  Record<`${Name}BlendMode`, string> &
  Record<`${Name}GradientStopsLength`, number>;

/** Switches of the vertex stage and of what every program shares. */
export interface CommonOptions {
  webGlVersion: number;
  /** WebGL 1 with explicit-level cube lookups. */
  textureLODext: boolean;
  /** Both eyes of a headset in one draw call. */
  multiView: boolean;
  topology: string;
  normals: boolean;
  tangents: boolean;
  vertexColors: boolean;
  octNormals: boolean;
  quantizedPositions: boolean;
  quantizedUVs: boolean;
  morphTarget: boolean;
  uvRotate: boolean;
  uvTranslate: boolean;
  scaleAttr: boolean;
  roundPoints: boolean;
  perspectivePoints: boolean;
  maxPointSize: number;
  modifiers: readonly ModifierOptions[];
  alphaMode: string;
  clips: number;
  maxClipDistances: number;
}

export interface SurfaceOptions extends FresnelOptions<"baseColorFresnel" | "opacityFresnel"> {
  samplers: readonly SamplerOptions[];
  baseColorTextureLayers: readonly TextureLayerOptions[];
  opacityTextureLayers: readonly TextureLayerOptions[];
}

export interface LightOptions {
  lights: number;
  fog: FogMode;
}

export interface PhysicalOptions extends LightOptions, FresnelOptions<"emissiveFresnel"> {
  metallicTextureLayers: readonly TextureLayerOptions[];
  roughnessTextureLayers: readonly TextureLayerOptions[];
  occlusionTextureLayers: readonly TextureLayerOptions[];
  emissiveTextureLayers: readonly TextureLayerOptions[];
  specularFactorTextureLayers: readonly TextureLayerOptions[];
  specularColorTextureLayers: readonly TextureLayerOptions[];
  normalTextureLayers: readonly TextureLayerOptions[];
  toneMap: string;
  computeBRDF: boolean;
  /** "parametric", "image" or empty. */
  imageLightIrradianceMode: string;
  imageLightSpecularTexture: boolean;
}

export type LegacyFresnelName =
  "baseFresnel" | "emitFresnel" | "alphaFresnel" | "reflectionFresnel" | "specularFresnel" | "transparencyFresnel";

/** The members of a legacy light's uniform that decide which arithmetic it needs. */
export interface LegacyLightSwitches {
  /** 0 directional, 1 point, 2 spot. */
  type: number;
  viewSpace: boolean;
  diffuse: boolean;
  specular: boolean;
}

export interface LegacyOptions extends LightOptions, FresnelOptions<LegacyFresnelName> {
  /** One entry for each light. Without an entry the shader reads these values from the light's uniform. */
  lightSwitches: readonly LegacyLightSwitches[];
  metallicMaterial: boolean;
  textureLayers: readonly LegacyTextureLayerOptions[];
  reflectionMap: boolean;
  environmentReflectionMap: boolean;
  /** "world", "view" or empty. */
  lightMapSpace: string;
}

/** Every switch that any chunk reads. A program fills those that its own chunks know. */
export interface ShaderOptions extends CommonOptions, SurfaceOptions, PhysicalOptions, LegacyOptions {}

const noList: readonly never[] = Object.freeze([]);

export const DEFAULT_COMMON_OPTIONS: Readonly<CommonOptions> = {
  webGlVersion: 2,
  textureLODext: false,
  multiView: false,
  topology: "triangles",
  normals: true,
  tangents: false,
  vertexColors: false,
  octNormals: false,
  quantizedPositions: false,
  quantizedUVs: false,
  morphTarget: false,
  uvRotate: false,
  uvTranslate: false,
  scaleAttr: false,
  roundPoints: false,
  perspectivePoints: false,
  maxPointSize: 256,
  modifiers: noList,
  alphaMode: "opaque",
  clips: 0,
  maxClipDistances: 0,
};

export const DEFAULT_SURFACE_OPTIONS: Readonly<SurfaceOptions> = {
  samplers: noList,
  baseColorTextureLayers: noList,
  opacityTextureLayers: noList,
  ...noFresnels("baseColorFresnel", "opacityFresnel"),
};

export const DEFAULT_PHYSICAL_OPTIONS: Readonly<PhysicalOptions> = {
  lights: 0,
  fog: "",
  metallicTextureLayers: noList,
  roughnessTextureLayers: noList,
  occlusionTextureLayers: noList,
  emissiveTextureLayers: noList,
  specularFactorTextureLayers: noList,
  specularColorTextureLayers: noList,
  normalTextureLayers: noList,
  toneMap: "linear",
  computeBRDF: false,
  imageLightIrradianceMode: "",
  imageLightSpecularTexture: false,
  ...noFresnels("emissiveFresnel"),
};

export const LEGACY_FRESNELS: readonly LegacyFresnelName[] = [
  "baseFresnel",
  "emitFresnel",
  "alphaFresnel",
  "reflectionFresnel",
  "specularFresnel",
  "transparencyFresnel",
];

export const DEFAULT_LEGACY_OPTIONS: Readonly<LegacyOptions> = {
  lights: 0,
  fog: "",
  lightSwitches: noList,
  metallicMaterial: false,
  textureLayers: noList,
  reflectionMap: false,
  environmentReflectionMap: false,
  lightMapSpace: "",
  ...noFresnels(...LEGACY_FRESNELS),
};

function noFresnels<Name extends string>(...names: Name[]): FresnelOptions<Name> {
  const options: Record<string, boolean | string | number> = {};
  for (const name of names) {
    options[name] = false;
    options[`${name}BlendMode`] = "multiply";
    options[`${name}GradientStopsLength`] = 0;
  }
  return options as FresnelOptions<Name>;
}
