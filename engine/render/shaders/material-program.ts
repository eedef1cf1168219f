import type { KestrovaneGeometry } from "../../scene/geometry";
import type { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import type { Material } from "../../scene/materials";
import type { Texture } from "../../scene/textures";
import { fresnelUniformValues, type FresnelRecord } from "./chunks/fresnel-chunks";
import { sortModifiers } from "./chunks/modifier-chunks";
import type {
  CommonOptions,
  LayerColorSpace,
  ModifierOptions,
  SamplerOptions,
  ShaderOptions,
  TextureLayerOptions,
} from "./shader-options";
import type { ShaderSources } from "./shader-source";

/** The GPU binding of a texture. */
export interface TextureEntry {
  readonly webglTexture: WebGLTexture | null;
  update(): unknown;
}

export type TextureEntries = ReadonlyMap<Texture, TextureEntry>;
export type UniformRecord = Record<string, unknown>;

/** How the meshes of one material class are drawn. */
export interface MaterialProgram<M extends Material = Material> {
  /** The switches that a mesh needs; null when it has no material or no geometry. */
  options(mesh: KestrovaneMeshNode): Partial<ShaderOptions> | null;
  /** Names the variant: equal switches give equal names. */
  key(options: Partial<ShaderOptions>): string;
  shader(options: Partial<ShaderOptions>): ShaderSources;
  /** Writes the material's values into an existing uniform record. */
  setMaterialUniforms(uniforms: UniformRecord, material: M, textures: TextureEntries): void;
  /** The material's lists of layers whose textures the shader samples. */
  textureKeys: readonly string[];
  /** The material's optional members, such as fresnels, for which the shader has code of its own. */
  optionalKeys: readonly string[];
}

/** The program options that follow from a mesh's geometry, morph state and modifiers. */
export function meshOptions(mesh: KestrovaneMeshNode, geometry: KestrovaneGeometry): Partial<CommonOptions> {
  const { normal, tangent, color, position, texcoord, uvRotate, uvTranslate, scale } = geometry.attributes;
  const morphKeys = geometry.morphKeys ?? [];
  const morphTarget = morphKeys.length > 1 && mesh.morphKeyIndex >= 0;
  const points = mesh as { roundPoints?: boolean; perspectivePoints?: boolean };
  return {
    topology: geometry.topology,
    normals: normal !== undefined,
    tangents: tangent !== undefined && (!morphTarget || morphKeys[0].attributes.tangent !== undefined),
    vertexColors: color !== undefined,
    octNormals: normal?.data !== undefined && normal.numComponents === 2,
    quantizedPositions: position?.data !== undefined && position.decodeMat !== undefined,
    quantizedUVs: texcoord?.data !== undefined && texcoord.decodeMat !== undefined,
    morphTarget,
    uvRotate: uvRotate !== undefined,
    uvTranslate: uvTranslate !== undefined,
    scaleAttr: scale !== undefined,
    roundPoints: points.roundPoints === true,
    perspectivePoints: points.perspectivePoints === true,
    modifiers: modifierOptions(mesh),
  };
}

function modifierOptions(mesh: KestrovaneMeshNode): ModifierOptions[] {
  return sortModifiers(mesh.modifiers.values() as Iterable<ModifierOptions>).map(({ applyTo, range, fresnel }) => ({
    applyTo,
    range: Boolean(range),
    fresnel: Boolean(fresnel),
  }));
}

/** Textures reach a shader only where there are coordinates to read them at. */
export function hasTexCoords(geometry: KestrovaneGeometry): boolean {
  return geometry.attributes["texcoord"] !== undefined || geometry.topology === "points";
}

const LINEAR_SAMPLED_SRGB = new Set([
  "bc1-rgba-unorm",
  "etc2-rgb8unorm",
  "pvrtc-rgb2unorm",
  "pvrtc-rgba2unorm",
  "pvrtc-rgb4unorm",
  "pvrtc-rgba4unorm",
]);

/** Decoded images and the compressed formats made from them hold sRGB; other data is linear. */
export function textureColorSpace({ format, source }: Texture): LayerColorSpace {
  if (LINEAR_SAMPLED_SRGB.has(format)) return "srgb";
  const isImage =
    source instanceof ImageBitmap || (typeof HTMLImageElement !== "undefined" && source instanceof HTMLImageElement);
  return format === "rgba8unorm" && isImage ? "srgb" : "linear";
}

interface MapLayer {
  texture?: Texture;
  blendFactor?: number;
}

type MapLists = Record<string, readonly MapLayer[] | undefined>;

/** Numbers each distinct texture of the named lists and describes their layers, under "<channel>TextureLayers". */
export function textureLayerOptions(
  material: Material,
  channels: readonly string[],
): Record<string, TextureLayerOptions[]> & { samplers: SamplerOptions[] } {
  const numbers = new Map<Texture, number>();
  const samplers: SamplerOptions[] = [];
  const layerLists: Record<string, TextureLayerOptions[]> = {};
  for (const channel of channels) {
    layerLists[`${channel}TextureLayers`] = mapsOf(material, channel).flatMap(({ texture, ...layer }) => {
      if (!texture) return [];
      const known = numbers.get(texture);
      const samplerIndex = known ?? samplers.length;
      if (known === undefined) {
        numbers.set(texture, samplerIndex);
        samplers.push({ rowOrder: texture.rowOrder });
      }
      return [{ ...layer, samplerIndex, colorSpace: "channel" in layer ? "linear" : textureColorSpace(texture) }];
    });
  }
  return Object.assign(layerLists, { samplers }) as ReturnType<typeof textureLayerOptions>;
}

function mapsOf(material: Material, channel: string): readonly MapLayer[] {
  return (material as unknown as MapLists)[`${channel}Maps`] ?? [];
}

/** Writes blend factors and samplers, numbered as `textureLayerOptions` does. */
export function setTextureUniforms(
  uniforms: UniformRecord,
  material: Material,
  channels: readonly string[],
  textures: TextureEntries,
): void {
  samplerNumbers.clear();
  for (const channel of channels) {
    let position = 0;
    for (const { texture, blendFactor } of mapsOf(material, channel)) {
      if (!texture) continue;
      uniforms[`${channel}TextureBlendFactor${position++}`] = blendFactor ?? 1;
      if (samplerNumbers.has(texture)) continue;
      setSampler(uniforms, samplerNumbers.size, textures.get(texture));
      samplerNumbers.add(texture);
    }
  }
  samplerNumbers.clear();
}

/** Scratch: the textures met so far, whose count is the next number. */
const samplerNumbers = new Set<Texture>();

export function setSampler(uniforms: UniformRecord, number: number, entry: TextureEntry | undefined): void {
  if (entry) {
    entry.update();
    uniforms[`textureSampler${number}`] = entry.webglTexture;
  } else {
    delete uniforms[`textureSampler${number}`];
  }
}

/** The switches of those named fresnels that a material has. */
export function fresnelOptions(material: Material, names: readonly string[]): Partial<ShaderOptions> {
  const options: Record<string, unknown> = {};
  for (const name of names) {
    const fresnel = (material as unknown as Record<string, FresnelRecord | undefined>)[name];
    if (!fresnel) continue;
    options[name] = true;
    options[`${name}BlendMode`] = fresnel.blendMode ?? "multiply";
    if (fresnel.gradientStops) options[`${name}GradientStopsLength`] = fresnel.gradientStops.length;
  }
  return options;
}

export function setFresnelUniforms(uniforms: UniformRecord, material: Material, names: readonly string[]): void {
  const fresnels = material as unknown as Record<string, FresnelRecord | undefined>;
  if (names.some((name) => fresnels[name])) Object.assign(uniforms, fresnelUniformValues(material, names));
}
