/*
 * Builds base colour and opacity from uniforms, vertex colours, texture layers and fresnel terms,
 * and holds the texture sampling that other channels share. A channel's layer points to a sampler
 * by index, and the sample belongs to the sampler rather than the layer. The view-space normal is
 * computed per vertex, carried over and normalised again per fragment for the fresnel functions.
 * The unlit table is merged from these chunks and the common ones.
 */
import { capitalize, samplerUniformChunk, uniformChunks, varyingChunk } from "../chunk-factories";
import { clippingChunks, commonChunks } from "./common-chunks";
import { colorSpaceChunks } from "./color-space-chunks";
import { fresnelChunks, fresnelFunction } from "./fresnel-chunks";
import { modifierUniformChunks } from "./modifier-chunks";
import { pointSizeChunks, pointUVChunks } from "./point-chunks";
import type { TextureLayerOptions } from "../shader-options";
import { type ChunkMaker, type ChunkTable, ShaderStage } from "../shader-source";
import { colorLayerBlend, scalarLayerBlend } from "../texture-layer-blends";

/**
 * Ties a channel name to its option list: "opacity" stands for opacityTextureLayers.
 */
type LayerList<Name extends string> = Record<`${Name}TextureLayers`, readonly TextureLayerOptions[]>;

/** The sample and the blend factor of each of a channel's texture layers. */
export function textureChannel<Name extends string>(channel: Name): ChunkTable {
  return {
    ...samplerUniformChunk("float", `${channel}TextureBlendFactor`),
    // The key is made from the channel, so "normal" yields sampleNormalTexture, which the normal
    // mapping asks for by that name.
    [`sample${capitalize(channel)}Texture`]: (_stage, index, options, resolve) => {
      // The cast switches off type checking for this lookup. A channel name without a matching
      // list in the options compiles and then fails when the chunk is written.
      const layers = (options as unknown as LayerList<Name>)[`${channel}TextureLayers`];
      // Only a symbol is returned, with no statement. Two layers with sampler index 1 both resolve
      // to textureSample1.
      return { symbol: resolve("textureSample", layers[index ?? 0].samplerIndex) };
    },
  };
}

/** Reads a texture once, however many layers use it. */
const textureSample: ChunkMaker = (_stage, index, { samplers }, resolve) => {
  // The sampler's row order picks the coordinate, so images of either orientation can be mixed in
  // one material.
  const coordinate = resolve(samplers[index ?? 0].rowOrder === "bottom-up" ? "flippedTexCoord" : "texCoord");
  return {
    symbol: `textureSample${index}`,
    declare: `uniform sampler2D textureSampler${index};`,
    main: `vec4 textureSample${index} = ${resolve("texture2D")}(textureSampler${index}, ${coordinate});`,
  };
};

export const viewNormal: ChunkMaker = (stage, _index, options, resolve) => {
  // Without normals there is nothing to normalise: a zero vector stays finite.
  if (!options.normals) return { symbol: "vec3(0.0)" };
  // In the vertex stage w is 0.0, so the camera's position doesn't shift the direction.
  const value =
    stage === ShaderStage.frag
      ? resolve("vViewNormal")
      : `(${resolve("viewMatrix")} * vec4(${resolve("normal")}, 0.0)).xyz`;
  // Interpolation between vertices shortens a unit vector, so the fragment stage has to normalise
  // again.
  return { main: `vec3 viewNormal = normalize(${value});` };
};

const color: ChunkMaker = (_stage, _index, options, resolve) => {
  const vertexColor = options.vertexColors ? ` * ${resolve("vertexColor")}.rgb` : "";
  const main = [`vec3 color = ${resolve("baseColor")}${vertexColor};`];
  options.baseColorTextureLayers.forEach((layer, i) =>
    main.push(colorLayerBlend("baseColor", "color", i, layer, resolve)),
  );
  // Fresnel comes after the layers and so acts on the textured colour; before them, an opaque
  // layer could cover its effect.
  if (options.baseColorFresnel) main.push(throughFresnel("color", "baseColorFresnelColor", resolve));
  return { main };
};

/**
 * Runs parallel to color, but with one component: the vertex colour's alpha scales opacity here,
 * while its rgb scales the colour there.
 */
const alpha: ChunkMaker = (_stage, _index, options, resolve) => {
  const vertexAlpha = options.vertexColors ? ` * ${resolve("vertexColor")}.a` : "";
  const main = [`float alpha = ${resolve("opacity")}${vertexAlpha};`];
  options.opacityTextureLayers.forEach((layer, i) =>
    main.push(scalarLayerBlend("opacity", "alpha", i, layer, resolve)),
  );
  if (options.opacityFresnel) main.push(throughFresnel("alpha", "opacityFresnelValue", resolve));
  return { main };
};

/** Applies a fresnel function to a variable. */
export function throughFresnel(variable: string, name: string, resolve: (name: string) => string): string {
  // The variable is both argument and target, so it must already be declared. The normal is asked
  // for by key, which lets each program decide whether normal maps count.
  return `${variable} = ${resolve(name)}(${variable}, ${resolve("surfaceToView")}, ${resolve("texturedViewNormal")});`;
}

/** Base colour and opacity, as the unlit and the physical program take them. */
export const surfaceChunks: ChunkTable = {
  ...uniformChunks({ baseColor: "vec3" }),
  textureSample,
  ...textureChannel("baseColor"),
  ...textureChannel("opacity"),
  fresnel: fresnelFunction,
  ...fresnelChunks("baseColorFresnel", "vec3"),
  ...fresnelChunks("opacityFresnel", "float"),
  vViewNormal: varyingChunk("vec3", "viewNormal"),
  viewNormal,
  // Here the textured normal is just the view normal. The physical table replaces this entry with
  // one that includes normal maps.
  texturedViewNormal: (_stage, _index, _options, resolve) => ({ symbol: resolve("viewNormal") }),
  color,
  alpha,
};

/** Every chunk of the unlit program. */
export const unlitChunks: ChunkTable = {
  ...commonChunks,
  ...surfaceChunks,
  ...clippingChunks,
  ...modifierUniformChunks,
  ...colorSpaceChunks,
  ...pointUVChunks,
  ...pointSizeChunks,
};
