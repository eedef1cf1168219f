/*
 * Translates glTF samplers and textures into the engine's `Texture` and its options, using tables
 * from GL numbers to enum values. Numbers that a table lacks fall back to a default, so an odd
 * sampler doesn't stop the import. A texture without an image gives undefined, which the material
 * builders accept in their list.
 */
import type { TextureSourceInput } from "../texture-source";
import { Texture, TextureFilter, TextureWrap, type TextureOptions } from "../textures";
import type { GLTFSampler, GLTFTexture } from "./gltf-document";

const { Nearest, Linear } = TextureFilter;

/** Keys of a sampler's parameters, and the values of all its settings, are GL numbers. */
const MIN_FILTER = 10241;
const MAG_FILTER = 10240;
const WRAP_S = 10242;
const WRAP_T = 10243;

const FILTERS: Partial<Record<number, TextureFilter>> = {
  9728: Nearest,
  9729: Linear,
  9984: Nearest,
  9985: Linear,
  9986: Nearest,
  9987: Linear,
};

/**
 * A minification number holds two choices: 9986 is nearest within a level, from `FILTERS`, and
 * linear between levels, from here.
 */
const MIPMAP_FILTERS: Partial<Record<number, TextureFilter>> = { 9986: Linear, 9987: Linear };

const WRAPS: Partial<Record<number, TextureWrap>> = {
  33071: TextureWrap.ClampToEdge,
  10497: TextureWrap.Repeat,
  33648: TextureWrap.MirrorRepeat,
};

export function samplerOptions(sampler: GLTFSampler = {}): TextureOptions {
  // Without `parameters` the sampler itself is searched for the GL number keys.
  const parameters = sampler.parameters ?? (sampler as Partial<Record<number, number>>);
  // 0 is in neither filter table, so a missing setting ends at the defaults below.
  const min = sampler.minFilter ?? parameters[MIN_FILTER] ?? 0;
  const mag = sampler.magFilter ?? parameters[MAG_FILTER] ?? 0;
  return {
    min: FILTERS[min] ?? Linear,
    mag: FILTERS[mag] ?? Linear,
    mipmapFilter: MIPMAP_FILTERS[min] ?? Nearest,
    wrapU: WRAPS[parameters[WRAP_S] ?? 0] ?? TextureWrap.Repeat,
    wrapV: WRAPS[parameters[WRAP_T] ?? 0] ?? TextureWrap.Repeat,
  };
}

const SRGB = "rgba8unorm-srgb";

export function makeTexture(
  { id, source, sampler }: GLTFTexture,
  textureFormats?: Iterable<string>,
): Texture | undefined {
  if (!source?.image) return undefined;
  // Without a list of formats the sRGB one is taken as available.
  const format = !textureFormats || new Set(textureFormats).has(SRGB) ? SRGB : "rgba8unorm";
  return new Texture(source.image as TextureSourceInput, {
    ...samplerOptions(sampler),
    name: source.name ?? id,
    rowOrder: "top-down",
    format,
  });
}
