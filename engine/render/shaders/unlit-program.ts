import type { UnlitMaterial } from "../../scene/materials";
import {
  fresnelOptions,
  hasTexCoords,
  meshOptions,
  setFresnelUniforms,
  setTextureUniforms,
  textureLayerOptions,
  type MaterialProgram,
} from "./material-program";
import { colorModifierStatements, modifierChunks, opacityModifierStatements } from "./modifier-chunks";
import { shaderOptionsKey } from "./object-key";
import {
  alphaTest,
  clipAlpha,
  clipDiscard,
  joinStatements,
  output,
  roundPoints,
  toGamma,
  vertexEnd,
} from "./program-stages";
import { DEFAULT_COMMON_OPTIONS, DEFAULT_SURFACE_OPTIONS, type ShaderOptions } from "./shader-options";
import { buildShaderSources, type ChunkResolver } from "./shader-source";
import { unlitChunks } from "./surface-chunks";

const DEFAULTS = { ...DEFAULT_COMMON_OPTIONS, ...DEFAULT_SURFACE_OPTIONS };
const CHANNELS = ["baseColor", "opacity"];
const FRESNELS = ["baseColorFresnel", "opacityFresnel"];

function fragmentEnd(options: ShaderOptions): (resolve: ChunkResolver) => string {
  return (resolve) =>
    joinStatements(
      roundPoints(options),
      clipDiscard(options, resolve),
      `vec4 fragColor = vec4(${resolve("color")}, ${resolve("alpha")});`,
      opacityModifierStatements(modifierChunks, options, resolve),
      clipAlpha(options, resolve),
      alphaTest(options, resolve),
      colorModifierStatements(modifierChunks, options, resolve),
      toGamma(resolve),
      output(resolve),
    );
}

/** Draws `UnlitMaterial`: the surface's own colour, without lights and fog. */
export const unlitMaterialProgram: MaterialProgram<UnlitMaterial> = {
  textureKeys: CHANNELS.map((channel) => `${channel}Maps`),
  key: shaderOptionsKey(DEFAULTS),

  options(mesh) {
    const { geometry, material } = mesh;
    if (!geometry || !material) return null;
    return {
      ...DEFAULTS,
      ...meshOptions(mesh, geometry),
      normals: DEFAULTS.normals,
      tangents: DEFAULTS.tangents,
      ...(hasTexCoords(geometry) && textureLayerOptions(material, CHANNELS)),
      ...fresnelOptions(material, FRESNELS),
    };
  },

  shader(given) {
    const options = { ...DEFAULTS, ...given } as ShaderOptions;
    return buildShaderSources(unlitChunks, { vert: vertexEnd(options), frag: fragmentEnd(options) }, options);
  },

  setMaterialUniforms(uniforms, material, textures) {
    uniforms["opacity"] = material.opacity;
    uniforms["baseColor"] = material.baseColor;
    setTextureUniforms(uniforms, material, CHANNELS, textures);
    setFresnelUniforms(uniforms, material, FRESNELS);
  },
};
