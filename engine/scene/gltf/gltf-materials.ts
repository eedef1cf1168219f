/*
 * Builds legacy, unlit or physical materials from the same glTF description. Each builder takes
 * the material and a list of textures in document order, fills in defaults, and passes an options
 * object to the material class. A texture that is missing from the list leads to a warning and a
 * material without that map, not to an error.
 */
import {
  LegacyMaterial,
  PhysicalMaterial,
  UnlitMaterial,
  type LegacyChannel,
  type LegacyMaterialOptions,
  type MapLayerOptions,
  type PhysicalMaterialOptions,
} from "../materials";
import type { Texture } from "../textures";
import type { GLTFMaterial, GLTFTexture, GLTFTextureReference } from "./gltf-document";

/**
 * Entries may be undefined, so that a texture that couldn't be made doesn't shift the indices of
 * those after it.
 */
type TextureList = readonly (Texture | undefined)[];

interface BaseColor {
  baseColor?: number[];
  opacity?: number;
}

function readBaseColor(factor: number[] | undefined): BaseColor {
  // [1, 0.5, 0, 0.25] gives the colour [1, 0.5, 0] and opacity 0.25. Without a factor the result
  // has no keys, so spreading it leaves both options unset.
  return factor ? { baseColor: factor.slice(0, 3), opacity: factor[3] } : {};
}

function findTexture(
  textures: TextureList,
  { index }: GLTFTextureReference,
  message = `Texture '${index}' missing from GLTF`,
): Texture | undefined {
  const texture = textures[index];
  if (!texture) console.warn(message);
  return texture;
}

export function gltfBuildLegacyMaterial(material: GLTFMaterial, textures: TextureList): LegacyMaterial {
  const { pbrMetallicRoughness: pbr, emissiveFactor, extensions } = material;
  const specular = extensions?.KHR_materials_specular;
  const { specularFactor = 1 } = specular ?? {};
  if (specularFactor < 1) console.warn(`GLTF specularFactor (${specularFactor}) not supported`);
  if (specular?.specularTexture) console.warn("GLTF specularTexture not supported");

  // The order here is the order of the layers in the material, because `flatMap` below keeps it.
  const references: [GLTFTextureReference | undefined, LegacyChannel][] = [
    [material.emissiveTexture, "emit"],
    [material.normalTexture, "normals"],
    [material.occlusionTexture, "occlusion"],
    [pbr?.baseColorTexture, "baseColor"],
    [specular?.specularColorTexture, "specular"],
  ];
  // Metallic and roughness fall back to 1, the default in glTF, even without a metallic-roughness
  // block; `type` is then left unset. The emissive colour gets a fourth value of 1, so [0, 0, 1]
  // becomes [0, 0, 1, 1].
  const options: LegacyMaterialOptions = {
    name: material.name,
    type: pbr ? "metallic" : undefined,
    ...readBaseColor(pbr?.baseColorFactor),
    emitColor: emissiveFactor && [...emissiveFactor.slice(0, 3), 1],
    metallic: pbr?.metallicFactor ?? 1,
    roughness: pbr?.roughnessFactor ?? 1,
    specularColor: specular?.specularColorFactor,
    textures: references.flatMap(([reference, applyTo]) => {
      const texture = reference && findTexture(textures, reference);
      // An empty list makes `flatMap` drop the entry, whether the reference is absent or its
      // texture is missing.
      return texture ? [{ texture, applyTo, blendMode: "over" as const, blendFactor: 1 }] : [];
    }),
  };
  return new LegacyMaterial(options);
}

/** A JPEG has no alpha channel to read opacity from. */
function isJpeg({ source }: GLTFTexture, texture: Texture): boolean {
  // Only an image element has an address to look at; for other sources the MIME type decides.
  const address = texture.source instanceof HTMLImageElement ? texture.source.src : "";
  return source?.mimeType === "image/jpeg" || /\.jpg$/i.test(address);
}

export function gltfBuildUnlitMaterial(
  { name, pbrMetallicRoughness: pbr }: GLTFMaterial,
  textures: TextureList,
): UnlitMaterial {
  const reference = pbr?.baseColorTexture;
  const texture = reference && findTexture(textures, reference, `Texture [${reference.index}] missing from GLTF`);
  if (!reference || !texture) return new UnlitMaterial({ name, ...readBaseColor(pbr?.baseColorFactor) });
  // A reference may come without its resolved texture. The substitute has no source, which leaves
  // the decision to the image's address.
  const opaque = isJpeg(reference.texture ?? { id: "" }, texture);
  // In glTF the colour is the factor times the texel, hence "multiply". The same texture also
  // supplies opacity through its alpha channel, except for a JPEG.
  return new UnlitMaterial({
    name,
    ...readBaseColor(pbr.baseColorFactor),
    baseColorMaps: [{ texture, blendMode: "multiply", blendFactor: 1 }],
    opacityMaps: opaque ? [] : [{ texture, blendMode: "multiply", channel: "a" }],
  });
}

export function gltfBuildPhysicalMaterial(material: GLTFMaterial, textures: TextureList): PhysicalMaterial {
  const { name, pbrMetallicRoughness: pbr, emissiveFactor, alphaMode, extensions } = material;
  const specular = extensions?.KHR_materials_specular;
  // Returns undefined rather than an empty list when there is no texture, so the option stays
  // unset. `settings` may replace the blend factor, but `texture` comes last and can't be
  // replaced. The two "unsupported" warnings don't drop the map.
  const map = (
    reference: GLTFTextureReference | undefined,
    settings: Partial<MapLayerOptions> = {},
  ): MapLayerOptions[] | undefined => {
    if (!reference) return undefined;
    const { index, texCoord = 0, extensions: used } = reference;
    if (texCoord > 0) console.warn(`Texture '${index}' unsupported multiple UVs`);
    if (used?.["KHR_texture_transform"]) console.warn(`Texture '${index}' unsupported KHR_texture_transform`);
    const texture = findTexture(textures, reference);
    return texture && [{ blendFactor: 1, ...settings, texture }];
  };
  // MASK is handled like BLEND: in both, the texture's alpha multiplies the opacity.
  const blended = alphaMode === "BLEND" || alphaMode === "MASK";
  // One metallic-roughness texture feeds two maps, as glTF keeps roughness in green and metalness
  // in blue. The base colour texture is also looked up twice, for colour and for opacity, so a
  // missing one is warned about twice.
  const options: PhysicalMaterialOptions = {
    name,
    ...readBaseColor(pbr?.baseColorFactor),
    emissive: emissiveFactor,
    metallic: pbr?.metallicFactor ?? 1,
    roughness: pbr?.roughnessFactor ?? 1,
    ior: extensions?.KHR_materials_ior?.ior,
    specularFactor: specular?.specularFactor,
    specularColor: specular?.specularColorFactor,
    baseColorMaps: map(pbr?.baseColorTexture),
    opacityMaps: map(pbr?.baseColorTexture, { channel: "a", ...(blended && { blendMode: "multiply" }) }),
    normalMaps: map(material.normalTexture, { blendMode: "over" }),
    emissiveMaps: map(material.emissiveTexture),
    occlusionMaps: map(material.occlusionTexture),
    metallicMaps: map(pbr?.metallicRoughnessTexture, { blendMode: "multiply", channel: "b" }),
    roughnessMaps: map(pbr?.metallicRoughnessTexture, { blendMode: "multiply", channel: "g" }),
    specularFactorMaps: map(specular?.specularTexture, { blendMode: "multiply", channel: "a" }),
    specularColorMaps: map(specular?.specularColorTexture, { blendMode: "multiply" }),
  };
  return new PhysicalMaterial(options);
}
