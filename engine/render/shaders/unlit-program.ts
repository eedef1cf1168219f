/*
 * Turns an `UnlitMaterial` into a shader: `options` reads the mesh, the key and the shader text
 * are made from those options, and `setMaterialUniforms` supplies the values. These steps share
 * one set of defaults and the same lists of channels and fresnels, so that the options and the
 * uniforms written stay in agreement.
 */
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
import { modifierChunks } from "./chunks/modifier-chunks";
import { shaderOptionsKey } from "./object-key";
import {
  clipDiscard,
  joinStatements,
  modifyFragment,
  output,
  roundPoints,
  shaderWriter,
  toGamma,
} from "./program-stages";
import { DEFAULT_COMMON_OPTIONS, DEFAULT_SURFACE_OPTIONS, type ShaderOptions } from "./shader-options";
import type { ChunkResolver } from "./shader-source";
import { unlitChunks } from "./chunks/surface-chunks";

const DEFAULTS = { ...DEFAULT_COMMON_OPTIONS, ...DEFAULT_SURFACE_OPTIONS };
const CHANNELS = ["baseColor", "opacity"];
const FRESNELS = ["baseColorFresnel", "opacityFresnel"];

/**
 * The order counts: the modifiers change `fragColor` after it is declared and before `toGamma`, so
 * they work on the unconverted colour.
 */
function fragmentEnd(options: ShaderOptions, resolve: ChunkResolver): string {
  return joinStatements(
    roundPoints(options),
    clipDiscard(options, resolve),
    `vec4 fragColor = vec4(${resolve("color")}, ${resolve("alpha")});`,
    modifyFragment(modifierChunks, options, resolve),
    toGamma(resolve),
    output(resolve),
  );
}

/** Draws `UnlitMaterial`: the surface's own colour, without lights and fog. */
export const unlitMaterialProgram: MaterialProgram<UnlitMaterial> = {
  textureKeys: CHANNELS.map((channel) => `${channel}Maps`),
  optionalKeys: FRESNELS,
  key: shaderOptionsKey(DEFAULTS),

  // Later entries win: normals and tangents go back to the defaults after `meshOptions`, so these
  // two never tell meshes apart here. Texture layers count only if the geometry has coordinates to
  // sample them with. The result is null without geometry or material.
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

  shader: shaderWriter(DEFAULTS, unlitChunks, fragmentEnd),

  setMaterialUniforms(uniforms, material, textures) {
    uniforms["opacity"] = material.opacity;
    uniforms["baseColor"] = material.baseColor;
    setTextureUniforms(uniforms, material, CHANNELS, textures);
    setFresnelUniforms(uniforms, material, FRESNELS);
  },
};
