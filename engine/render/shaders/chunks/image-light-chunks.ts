/*
 * Generates the GLSL for light from the surroundings. The diffuse part adds the ambient colour to
 * spherical harmonics or an irradiance cube; the specular part reads a cube map at a level that
 * follows roughness and weights it by a reflectance term. Makers pull one another in through
 * `resolve`, so the options decide which functions and uniforms are asked for.
 */
import { samplerUniformChunk, uniformChunks } from "../chunk-factories";
import { analyticEnvironmentBRDF } from "../environment-brdf";
import type { ChunkMaker, ChunkTable } from "../shader-source";

const environmentBRDF: ChunkMaker = (_stage, _index, { computeBRDF }, resolve) => {
  // The lookup texture has NdotV across and roughness up, while the analytic function takes
  // roughness first. Either way x scales the reflectance and y is added to it.
  const [NdotV, roughness] = [resolve("NdotV"), resolve("perceptualRoughness")];
  const value = computeBRDF
    ? `${resolve("analyticEnvironmentBRDF")}(${roughness}, ${NdotV})`
    : `${resolve("texture2D")}(${resolve("brdfLookUpTexture")}, clamp(vec2(${NdotV}, ${roughness}), 0.0, 1.0)).rg`;
  return { main: `vec2 environmentBRDF = ${value};` };
};

/** Rough surfaces reflect less at grazing angles (Fdez-Agüera 2019). */
const FssEss: ChunkMaker = (_stage, _index, _options, resolve) => {
  // Subtracting f0 after the `max` keeps the grazing gain from going below zero. With f0 0.04 and
  // roughness 0.3 the gain is 0.7 - 0.04 = 0.66, so reflectance rises from 0.04 head-on to 0.7 at
  // the edge; at roughness 1 the gain is 0.
  const f0 = resolve("f0");
  const roughness = resolve("perceptualRoughness");
  const grazing = `${resolve("pow5")}(1.0 - ${resolve("NdotV")})`;
  const brdf = resolve("environmentBRDF");
  return {
    main: [
      `vec3 grazingReflectance = max(vec3(1.0 - ${roughness}), ${f0}) - ${f0};`,
      `vec3 FssEss = (${f0} + grazingReflectance * ${grazing}) * ${brdf}.x + ${brdf}.y;`,
    ],
  };
};

const iblDiffuse: ChunkMaker = (_stage, _index, { imageLightIrradianceMode }, resolve) => {
  const terms = [resolve("ambientLightColor")];
  // Without a mode only the ambient colour remains and neither irradiance source is resolved. A
  // mode other than "parametric" reads the cube.
  if (imageLightIrradianceMode) {
    terms.push(resolve(imageLightIrradianceMode === "parametric" ? "sphericalHarmonicAmbient" : "irradianceSample"));
  }
  return { main: `vec3 iblDiffuse = (${terms.join(" + ")}) * ${resolve("diffuseColor")};` };
};

const iblRadianceGGX: ChunkMaker = (_stage, _index, _options, resolve) => {
  // `reflect` expects a vector that points towards the surface, hence the minus sign.
  const reflection = `reflect(-${resolve("surfaceToCamera")}, ${resolve("N")})`;
  const radiance = `${resolve("getSpecularSample")}(${reflection}, ${resolve("perceptualRoughness")}).rgb`;
  return { main: `vec3 iblRadianceGGX = ${resolve("specularWeight")} * ${radiance} * ${resolve("FssEss")};` };
};

/** Image-based lighting. */
export const imageLightChunks: ChunkTable = {
  ...samplerUniformChunk("vec3", "irradianceCoefficients[9]", "irradianceCoefficients"),
  ...uniformChunks({
    imageLightLODScale: "float",
    // HDR values exceed the range of the default lowp sampler precision.
    imageLightSpecularTexture: "mediump samplerCube",
    imageLightIrradianceTexture: "mediump samplerCube",
    imageLightIntensity: "float",
    imageLightRotation: "mat3",
    brdfLookUpTexture: "mediump sampler2D",
  }),
  // Ramamoorthi and Hanrahan 2001.
  sampleSphericalHarmonic: `
vec3 sampleSphericalHarmonic(vec3 n, vec3 c[9]) {
  return 0.886227 * c[0]
    + 2.0 * 0.511664 * (c[1] * n.y + c[2] * n.z + c[3] * n.x)
    + 2.0 * 0.429043 * (c[4] * n.x * n.y + c[5] * n.y * n.z + c[7] * n.x * n.z)
    + c[6] * (0.743125 * n.z * n.z - 0.247708)
    + 0.429043 * c[8] * (n.x * n.x - n.y * n.y);
}`,
  // The factor 1/π turns irradiance into the light a diffuse surface sends out. N goes in
  // unrotated, so `imageLightRotation` has no effect on this term.
  sphericalHarmonicAmbient: (_stage, _index, _options, resolve) => {
    const irradiance = `${resolve("sampleSphericalHarmonic")}(${resolve("N")}, ${resolve("irradianceCoefficients")})`;
    return {
      main: `vec3 sphericalHarmonicAmbient = ${irradiance} * ${resolve("RECIPROCAL_PI")} * ${resolve("imageLightIntensity")};`,
    };
  },
  // Here the texel is used without the factor 1/π that the harmonics get, and the normal is
  // rotated into the cube's space first.
  irradianceSample: (_stage, _index, _options, resolve) => {
    const direction = `${resolve("imageLightRotation")} * ${resolve("N")}`;
    const irradiance = `${resolve("textureCube")}(${resolve("imageLightIrradianceTexture")}, ${direction}).rgb`;
    return { main: `vec3 irradianceSample = ${irradiance} * ${resolve("imageLightIntensity")};` };
  },
  getSpecularSample: (_stage, _index, _options, resolve) => {
    const direction = `${resolve("imageLightRotation")} * reflection`;
    // Roughness 0.5 gives 0.5 * 1.5 = 0.75 of the level scale and roughness 1 the whole of it.
    // `roughness` and `reflection` are parameters of the GLSL function, not resolved chunks.
    const level = `roughness * (2.0 - roughness) * ${resolve("imageLightLODScale")}`;
    const cube = resolve("imageLightSpecularTexture");
    return `
vec4 getSpecularSample(vec3 reflection, float roughness) {
  return ${resolve("textureCubeLod")}(${cube}, ${direction}, ${level}) * ${resolve("imageLightIntensity")};
}`;
  },
  analyticEnvironmentBRDF,
  environmentBRDF,
  FssEss,
  iblDiffuse,
  iblRadianceGGX,
  diffuseAmbient: (_stage, _index, _options, resolve) => ({
    main: `vec3 diffuseAmbient = ${resolve("iblDiffuse")} * ${resolve("ambientOcclusion")};`,
  }),
};
