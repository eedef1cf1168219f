/*
 * Writes the blending statements for the texture layers of legacy materials, one maker per
 * channel. Each maker returns GLSL text that changes a variable the program has already declared.
 * Scalar channels read the red component and colour channels rgb, while alpha and normals need
 * steps of their own. The first layer of a channel is treated differently from those after it, so
 * callers must pass isFirst correctly.
 */
import type { LegacyTextureLayerOptions, ShaderOptions } from "../shader-options";
import type { ChunkResolver } from "../shader-source";
import { blendStatement, legacyLayerBlend, legacyLayerCoordinate, legacyLayerTexel } from "../texture-layer-blends";

/**
 * Writes the statements of one texture layer of a legacy material. They change the variables
 * `color`, `transparency` and `emitRGB` of the program, or the chunk that the channel is named after.
 */
export type TextureChannelMaker = (
  layer: LegacyTextureLayerOptions,
  index: number,
  isFirst: boolean,
  resolve: ChunkResolver,
  options: ShaderOptions,
) => string;

/**
 * The target is a function because a chunk's name is known only once resolve is at hand. What it
 * returns is assigned to, so it must be a variable and not an expression.
 */
function scalarChannel(target: (resolve: ChunkResolver) => string): TextureChannelMaker {
  return (layer, index, isFirst, resolve) => legacyLayerBlend(target(resolve), "r", resolve, layer, index, isFirst);
}

function colorChannel(target: string): TextureChannelMaker {
  return (layer, index, isFirst, resolve, { metallicMaterial }) => {
    // Only sRGB layers of a metallic material are converted here; the others take the common path
    // with their texels as they are.
    if (!metallicMaterial || layer.colorSpace !== "srgb") {
      return legacyLayerBlend(target, "rgb", resolve, layer, index, isFirst);
    }
    // Conversion comes before blending, so that the mix happens in linear light.
    const value = `${resolve("sRGBToLinear")}(${legacyLayerTexel(layer, index, resolve)}).rgb`;
    // The first layer is written as "over" whatever its own mode says; later layers use theirs.
    return blendStatement(isFirst ? "over" : layer.blendMode, target, value, resolve("textureBlendFactor", index));
  };
}

const alpha: TextureChannelMaker = (layer, index, isFirst, resolve) => {
  const value = `${legacyLayerTexel(layer, index, resolve)}.r`;
  const blend = blendStatement(
    isFirst ? "over" : layer.blendMode,
    "layerAlpha",
    value,
    resolve("textureBlendFactor", index),
  );
  // Blending works on opacity, though the program stores transparency. A transparency of 0.3
  // enters as 0.7; if the blend yields 0.5, 0.5 is stored. The braces let the next layer declare
  // layerAlpha again.
  return `{\n  float layerAlpha = 1.0 - transparency;\n  ${blend}\n  transparency = 1.0 - layerAlpha;\n}`;
};

const normals: TextureChannelMaker = (layer, index, isFirst, resolve, { tangents }) => {
  const target = resolve("texturedViewNormal");
  const texel = `${legacyLayerTexel(layer, index, resolve)}.xyz`;
  // With tangents the texel is stretched from 0..1 to -1..1 and turned by the frame. Without them
  // the perturbing function gets the raw texel along with position, normal and coordinate.
  const normal = tangents
    ? `normalize(${resolve("TBN")} * (${texel} * 2.0 - 1.0))`
    : `${resolve("perturbNormal2Arb")}(${texel}, ${resolve("viewPosition")}, ${resolve("viewNormal")}, ${legacyLayerCoordinate(layer, resolve)})`;
  const factor = resolve("textureBlendFactor", index);
  if (layer.blendMode !== "add") return `${target} = mix(${target}, ${normal}, ${factor});`;
  // A first layer in "add" mode assigns, so the unperturbed normal drops out; later ones
  // accumulate on it.
  return `${target} ${isFirst ? "=" : "+="} ${factor} * ${normal};`;
};

export const textureChannelChunks: Readonly<Record<string, TextureChannelMaker>> = {
  transparency: scalarChannel(() => "transparency"),
  occlusion: scalarChannel((resolve) => resolve("occlusion")),
  metallic: scalarChannel((resolve) => resolve("metallic")),
  roughness: scalarChannel((resolve) => resolve("roughness")),
  shine: scalarChannel((resolve) => resolve("shine")),
  specular: scalarChannel((resolve) => resolve("specular")),
  baseColor: colorChannel("color"),
  emit: colorChannel("emitRGB"),
  alpha,
  normals,
};
