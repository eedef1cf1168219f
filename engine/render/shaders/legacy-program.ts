/*
 * Connects legacy materials to their shaders and uniforms. A mesh is first reduced to switches,
 * which name the program variant and decide its source; plain values such as opacity or shine go
 * into the uniform record by a separate path, so changing them needs no new program. The
 * material's type steers both paths: it selects the texture channels and shading model as well as
 * the uniforms that are written.
 */
import type { LegacyMaterial } from "../../scene/materials";
import { legacyLightingChunks } from "./chunks/legacy-lighting-chunks";
import { legacyFragmentEnd } from "./legacy-fragment";
import {
  fresnelOptions,
  hasTexCoords,
  meshOptions,
  setFresnelUniforms,
  setSampler,
  textureColorSpace,
  type MaterialProgram,
  type UniformRecord,
} from "./material-program";
import { shaderOptionsKey } from "./object-key";
import { shaderWriter } from "./program-stages";
import {
  DEFAULT_COMMON_OPTIONS,
  DEFAULT_LEGACY_OPTIONS,
  LEGACY_FRESNELS,
  type LegacyTextureLayerOptions,
} from "./shader-options";

/**
 * Where both sets name an option, the legacy default wins because it is spread last.
 */
const DEFAULTS = { ...DEFAULT_COMMON_OPTIONS, ...DEFAULT_LEGACY_OPTIONS };

const SHARED_CHANNELS = ["alpha", "transparency", "occlusion", "normals", "baseColor", "emit"];
const METALLIC_CHANNELS = new Set([...SHARED_CHANNELS, "metallic", "roughness"]);
const PHONG_CHANNELS = new Set([...SHARED_CHANNELS, "specular", "shine"]);

/**
 * Drops layers whose channel the material's kind doesn't use, such as "shine" on a metallic one,
 * and keeps the others in order. A layer without a texture stays, as "top-down" and "linear". Only
 * base colour and emission of a metallic material can be sRGB, since its other channels hold data.
 */
function legacyLayers({ type, textures }: LegacyMaterial): LegacyTextureLayerOptions[] {
  const metallic = type === "metallic";
  const channels = metallic ? METALLIC_CHANNELS : PHONG_CHANNELS;
  return textures
    .filter(({ applyTo }) => channels.has(applyTo))
    .map(({ applyTo, blendMode, texture }) => ({
      applyTo,
      blendMode,
      rowOrder: texture?.rowOrder ?? "top-down",
      colorSpace:
        metallic && texture && (applyTo === "baseColor" || applyTo === "emit") ? textureColorSpace(texture) : "linear",
    }));
}

/** One array for each uniform record, made once and refilled. */
function setMetallicValues(uniforms: UniformRecord, { metallic, roughness, specularf0 }: LegacyMaterial): void {
  const values = (uniforms["metalRoughSpecularf0"] ??= new Float32Array(3)) as Float32Array;
  // The order is fixed: metallic, roughness, specularf0. Roughness goes in unchanged, as the
  // shader takes the square root.
  values[0] = metallic;
  values[1] = roughness;
  values[2] = specularf0;
}

/** Draws `LegacyMaterial`, both the "phong" and the "metallic" kind. */
export const legacyMaterialProgram: MaterialProgram<LegacyMaterial> = {
  textureKeys: ["textures"],
  optionalKeys: [...LEGACY_FRESNELS, "reflectionMap"],
  key: shaderOptionsKey(DEFAULTS),

  options(mesh) {
    const { geometry } = mesh;
    const material = mesh.material as LegacyMaterial | undefined;
    if (!geometry || !material) return null;
    // Later spreads override earlier ones, so the defaults only fill gaps. Geometry without
    // texture coordinates gets the default layer list, whatever textures the material has.
    return {
      ...DEFAULTS,
      ...meshOptions(mesh, geometry),
      metallicMaterial: material.type === "metallic",
      textureLayers: hasTexCoords(geometry) ? legacyLayers(material) : DEFAULTS.textureLayers,
      reflectionMap: Boolean(material.reflectionMap),
      ...fresnelOptions(material, LEGACY_FRESNELS),
    };
  },

  shader: shaderWriter(DEFAULTS, legacyLightingChunks, legacyFragmentEnd),

  setMaterialUniforms(uniforms, material, textures) {
    uniforms["opacity"] = material.opacity;
    uniforms["baseColor"] = material.baseColor;
    uniforms["emitColor"] = material.emitColor;
    uniforms["glassFactor"] = material.glassFactor;
    uniforms["murkiness"] = material.murkiness;
    if (material.type === "metallic") {
      setMetallicValues(uniforms, material);
    } else {
      uniforms["specularColor"] = material.specularColor;
      uniforms["phongShine"] = material.shine;
    }
    material.textures.forEach(({ texture, blendFactor }, i) => {
      uniforms[`textureBlendFactor${i}`] = blendFactor;
      // A missing texture or entry arrives as undefined, and `setSampler` then deletes the sampler
      // from the record, so that no earlier texture stays there.
      setSampler(uniforms, i, texture && textures.get(texture));
    });
    setFresnelUniforms(uniforms, material, LEGACY_FRESNELS);
    if (material.reflectionMap) {
      uniforms["reflectionMapIntensity"] = material.reflectionMap.intensity;
      // Levels count from 0, so 9 mip levels give 8; the lower bound keeps a count of 0 from
      // giving -1.
      uniforms["reflectionMapMaxMipLevel"] = Math.max(0, material.reflectionMap.mipLevels - 1);
    }
  },
};
