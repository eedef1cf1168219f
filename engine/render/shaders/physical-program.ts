/*
 * Turns a physical material and its mesh into shader options, a variant name, shader sources and
 * uniform values. The options start from one merged default record, which also limits what enters
 * the variant name and completes the options when the shader is written. The channel and fresnel
 * lists feed both the options and the uniforms, so the two sides must keep using the same lists.
 */
import type { PhysicalMaterial } from "../../scene/materials";
import {
  fresnelOptions,
  hasTexCoords,
  meshOptions,
  setFresnelUniforms,
  setTextureUniforms,
  textureLayerOptions,
  type MaterialProgram,
} from "./material-program";
import { modifierChunks } from "./chunks/modifier-chunks";
import { shaderOptionsKey } from "./object-key";
import { physicalLightingChunks } from "./chunks/physical-lighting-chunks";
import {
  clipDiscard,
  fog,
  joinStatements,
  modifyFragment,
  output,
  roundPoints,
  shaderWriter,
  toGamma,
} from "./program-stages";
import {
  DEFAULT_COMMON_OPTIONS,
  DEFAULT_PHYSICAL_OPTIONS,
  DEFAULT_SURFACE_OPTIONS,
  type ShaderOptions,
} from "./shader-options";
import type { ChunkResolver } from "./shader-source";

/**
 * An option missing from this record does not enter the variant name, so two variants that differ
 * only in it would share a key.
 */
const DEFAULTS = { ...DEFAULT_COMMON_OPTIONS, ...DEFAULT_SURFACE_OPTIONS, ...DEFAULT_PHYSICAL_OPTIONS };
const FRESNELS = ["baseColorFresnel", "opacityFresnel", "emissiveFresnel"];

/** In the order in which their textures are numbered. */
const CHANNELS = [
  "baseColor",
  "opacity",
  "metallic",
  "roughness",
  "occlusion",
  "emissive",
  "specularFactor",
  "specularColor",
  "normal",
];

/**
 * Maps the option's value to the function chunk that does the work; a value not listed here adds
 * no tone mapping statement.
 */
const TONE_MAPS: Readonly<Record<string, string | undefined>> = {
  acesNarkowicz: "ACESNarkowicz",
  granTurismo: "GranTurismoToneMap",
  pbrNeutral: "PBRNeutralToneMapping",
};

/**
 * The order matters: discards come first, `fragColor` must be declared before the modifiers change
 * it, and tone mapping works on linear colour, so it precedes gamma. The output step comes last
 * because it multiplies the finished colour by alpha.
 */
function fragmentEnd(options: ShaderOptions, resolve: ChunkResolver): string {
  const color = ["emissiveOutput", "diffuse", "specular"].map((name) => resolve(name)).join(" + ");
  const toneMap = TONE_MAPS[options.toneMap];
  return joinStatements(
    roundPoints(options),
    clipDiscard(options, resolve),
    `vec4 fragColor = vec4(${color}, ${resolve("alpha")});`,
    modifyFragment(modifierChunks, options, resolve),
    "fragColor.a = clamp(fragColor.a, 0.0, 1.0);",
    fog(options, resolve),
    toneMap ? `fragColor.rgb = ${resolve(toneMap)}(fragColor.rgb);` : "",
    toGamma(resolve),
    output(resolve),
  );
}

/** Draws `PhysicalMaterial`: metallic-roughness shading with punctual lights and image-based lighting. */
export const physicalMaterialProgram: MaterialProgram<PhysicalMaterial> = {
  textureKeys: CHANNELS.map((channel) => `${channel}Maps`),
  optionalKeys: FRESNELS,
  key: shaderOptionsKey(DEFAULTS),

  options(mesh) {
    const { geometry, material } = mesh;
    if (!geometry || !material) return null;
    // Later spreads win over the defaults. Without texture coordinates the spread value is false,
    // which adds nothing, so the texture layers keep their defaults even if the material has maps.
    return {
      ...DEFAULTS,
      ...meshOptions(mesh, geometry),
      ...(hasTexCoords(geometry) && textureLayerOptions(material, CHANNELS)),
      ...fresnelOptions(material, FRESNELS),
    };
  },

  shader: shaderWriter(DEFAULTS, physicalLightingChunks, fragmentEnd),

  setMaterialUniforms(uniforms, material, textures) {
    uniforms["baseColor"] = material.baseColor;
    uniforms["opacity"] = material.opacity;
    uniforms["metallic"] = material.metallic;
    uniforms["roughness"] = material.roughness;
    uniforms["emissive"] = material.emissive;
    uniforms["ior"] = material.ior;
    uniforms["specularFactor"] = material.specularFactor;
    uniforms["specularColor"] = material.specularColor;
    // Takes the channels in the same order as `options` does, which keeps texture numbers and
    // shader layers in step.
    setTextureUniforms(uniforms, material, CHANNELS, textures);
    setFresnelUniforms(uniforms, material, FRESNELS);
  },
};
