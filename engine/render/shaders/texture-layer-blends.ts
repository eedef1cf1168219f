import { capitalize } from "./chunk-factories";
import type { LegacyTextureLayerOptions, ShaderOptions, TextureLayerOptions } from "./shader-options";
import type { ChunkResolver } from "./shader-source";

/** Blends a sampled value into a variable: "over" replaces it, "multiply" scales it, anything else adds. */
export function blendStatement(blendMode: string | undefined, target: string, value: string, factor: string): string {
  if (blendMode === "over") return `${target} = mix(${target}, ${value}, ${factor});`;
  if (blendMode === "multiply") return `${target} *= 1.0 - ${factor} * (1.0 - ${value});`;
  return `${target} += ${factor} * ${value};`;
}

/** One layer of a colour channel, such as the third base colour map, blended into the target. */
export function colorLayerBlend(
  channel: string,
  target: string,
  index: number,
  layer: TextureLayerOptions,
  resolve: ChunkResolver,
): string {
  const texel = resolve(`sample${capitalize(channel)}Texture`, index);
  const color = layer.colorSpace === "srgb" ? `${resolve("sRGBToLinear")}(${texel})` : texel;
  return blendStatement(layer.blendMode, target, `${color}.rgb`, resolve(`${channel}TextureBlendFactor`, index));
}

/** One layer of a single-value channel, such as a roughness map, blended into the target. */
export function scalarLayerBlend(
  channel: string,
  target: string,
  index: number,
  layer: TextureLayerOptions,
  resolve: ChunkResolver,
): string {
  const texel = `${resolve(`sample${capitalize(channel)}Texture`, index)}.${layer.channel ?? "r"}`;
  const value = layer.invert ? `(1.0 - ${texel})` : texel;
  return blendStatement(layer.blendMode, target, value, resolve(`${channel}TextureBlendFactor`, index));
}

export function legacyLayerCoordinate(layer: LegacyTextureLayerOptions, resolve: ChunkResolver): string {
  return resolve(layer.rowOrder === "bottom-up" ? "flippedTexCoord" : "texCoord");
}

export function legacyLayerTexel(layer: LegacyTextureLayerOptions, index: number, resolve: ChunkResolver): string {
  return `${resolve("texture2D")}(${resolve("textureSampler", index)}, ${legacyLayerCoordinate(layer, resolve)})`;
}

/** The first layer of a kind has nothing below it to multiply or add to, so it always blends over. */
export function legacyLayerBlend(
  target: string,
  component: "r" | "rgb",
  resolve: ChunkResolver,
  layer: LegacyTextureLayerOptions,
  index: number,
  isFirst: boolean,
): string {
  const value = `${legacyLayerTexel(layer, index, resolve)}.${component}`;
  return blendStatement(isFirst ? "over" : layer.blendMode, target, value, resolve("textureBlendFactor", index));
}

/** Picks a sprite's own part of the texture and turns it with the sprite. */
export function pointSpriteTransform(options: ShaderOptions, resolve: ChunkResolver, coordinate: string): string {
  const scale = resolve("pointUVScale");
  const statements = [`${coordinate} *= ${scale};`];
  const translation = options.uvTranslate ? resolve("uvTranslate") : "";
  if (translation) statements.push(`${coordinate} += ${translation};`);
  if (options.uvRotate) {
    const center = translation ? `(${translation} + 0.5 * ${scale})` : "vec2(0.5)";
    const cos = resolve("cosPointRotation");
    const sin = resolve("sinPointRotation");
    statements.push(
      `${coordinate} -= ${center};`,
      `${coordinate} = vec2(${cos} * ${coordinate}.x + ${sin} * ${coordinate}.y, ${cos} * ${coordinate}.y - ${sin} * ${coordinate}.x) + ${center};`,
    );
  }
  return statements.join("\n");
}
