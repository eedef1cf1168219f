/*
 * Assembles the chunk table of a program that lights surfaces with GGX highlights, cube-map
 * reflections and ambient cubes. Inputs are copied into local variables that later statements can
 * change, then travel to the GLSL functions in structs. The lighting functions add their share to
 * one `ReflectedLight`, so its fields must be set to a start value before the first call. Tables
 * are spread in sequence at the end, and on equal names the later entry wins.
 */
import { samplerUniformChunk, uniformChunks, varyingChunk } from "../chunk-factories";
import { clippingChunks, commonChunks } from "./common-chunks";
import { colorSpaceChunks } from "./color-space-chunks";
import { analyticEnvironmentBRDF } from "../environment-brdf";
import { fogChunks } from "./fog-chunks";
import { fresnelChunks } from "./fresnel-chunks";
import { modifierUniformChunks } from "./modifier-chunks";
import { pointSizeChunks, pointUVChunks } from "./point-chunks";
import type { ChunkMaker, ChunkTable } from "../shader-source";
import { viewNormal } from "./surface-chunks";

/**
 * GLSL needs a struct declared before its first use, so uniforms and functions name the structs
 * they need in `requires`, directly or through another chunk. The fields of a uniform struct are
 * set by name from outside the shader, so renaming one here also affects the code that uploads it.
 */
const structs: ChunkTable = {
  Light: `struct Light {
  int type;
  vec3 direction;
  vec3 position;
  vec3 color;
  vec3 attenuation;
  float innerCone;
  float outerCone;
  bool diffuse;
  bool specular;
  bool viewSpace;
};`,
  IncidentLight: "struct IncidentLight {\n  vec3 color;\n  vec3 direction;\n};",
  ReflectedLight: "struct ReflectedLight {\n  vec3 diffuse;\n  vec3 specular;\n};",
  Geometry: "struct Geometry {\n  vec3 position;\n  vec3 viewNormal;\n  vec3 worldNormal;\n  vec3 viewEyeDir;\n};",
  Material:
    "struct Material {\n  vec3 diffuseColor;\n  float specularRoughness;\n  vec3 specularColor;\n  float shine;\n};",
};

/** A value that texture layers may change before it is used. */
function scalarInput(name: string, initial: string, uniform?: string): ChunkMaker {
  // `initial` is a whole literal when no uniform is given, and a suffix when there is one:
  // "metalRoughSpecularf0" with ".x" reads the first component. The copy into a local is needed
  // because GLSL forbids writing to a uniform.
  return (_stage, _index, _options, resolve) => ({
    main: `float ${name} = ${uniform ? resolve(uniform) : ""}${initial};`,
  });
}

/**
 * `ambientLightColor` stands here for a uniform with another name, `legacyAmbientLightColor`. It
 * replaces the entry of `commonChunks` because `inputs` is spread after it in the final table;
 * swapping the two would bring the common uniform back.
 */
const inputs: ChunkTable = {
  // Lights are separate numbered uniforms, not an array, so the index has to be given: without one
  // the name would end in "undefined".
  lightSource: (_stage, index) => ({
    symbol: `legacyLightSource${index}`,
    requires: "Light",
    declare: `uniform Light legacyLightSource${index};`,
  }),
  ...samplerUniformChunk("vec3", "legacyAmbientLightColor", "ambientLightColor"),
  ...uniformChunks({
    baseColor: "vec3",
    emitColor: "vec4",
    specularColor: "vec3",
    metalRoughSpecularf0: "vec3",
    phongShine: "float",
    glassFactor: "float",
    murkiness: "float",
    reflectionMap: "samplerCube",
    reflectionMapIntensity: "float",
    reflectionMapMaxMipLevel: "float",
    lightMap: "samplerCube",
    lightMapIntensity: "float",
    textureSampler: "sampler2D",
    textureBlendFactor: "float",
  }),
  metallic: scalarInput("metallic", ".x", "metalRoughSpecularf0"),
  roughness: scalarInput("roughness", ".y", "metalRoughSpecularf0"),
  // Metalness, roughness and F0 share one vec3 as x, y and z. Unlike the first two, F0 gets no
  // local variable, so shader statements can read it but not assign to it.
  specularF0: (_stage, _index, _options, resolve) => ({ symbol: `${resolve("metalRoughSpecularf0")}.z` }),
  specular: scalarInput("specular", "1.0"),
  occlusion: scalarInput("occlusion", "1.0"),
  shine: scalarInput("shine", "", "phongShine"),
};

const texturedViewNormal: ChunkMaker = (_stage, _index, { textureLayers }, resolve) => {
  // Normal layers are blended into a zero vector.
  const layered = textureLayers.some(({ applyTo }) => applyTo === "normals");
  // Without a normal layer the variable just copies the view normal, so code that reads
  // `texturedViewNormal` need not know whether layers exist.
  return { main: `vec3 texturedViewNormal = ${layered ? "vec3(0.0)" : resolve("viewNormal")};` };
};

const TBN: ChunkMaker = (_stage, _index, _options, resolve) => {
  // The w of 0 drops the translation, as a tangent is a direction. The brackets make two products
  // of matrix and vector, which cost less than multiplying the matrices first.
  const tangent = `(${resolve("viewMatrix")} * (${resolve("modelMatrix")} * vec4(${resolve("tangent")}, 0.0))).xyz`;
  // The normal is the third column, so a normal-map vector of (0, 0, 1) yields the view normal
  // itself.
  const normal = resolve("viewNormal");
  return {
    main: [
      `vec3 viewTangent = normalize(${tangent});`,
      `mat3 TBN = mat3(viewTangent, cross(${normal}, viewTangent), ${normal});`,
    ],
  };
};

/**
 * The key `vViewNormal` must match the name that `varyingChunk` derives from "viewNormal", because
 * its fragment stage resolves that name in the vertex stage. `perturbNormal2Arb` builds its
 * tangent frame from screen derivatives of position and uv, so it needs no tangent attribute.
 * Where the uv area is almost zero there is no such frame and the surface normal is returned; a
 * texel of (0.5, 0.5, 1) decodes to (0, 0, 1) and also leaves it as it is.
 */
const normalChunks: ChunkTable = {
  vViewNormal: varyingChunk("vec3", "viewNormal"),
  viewNormal,
  texturedViewNormal,
  TBN,
  perturbNormal2Arb: {
    requires: "extStandardDerivatives",
    declare: `
vec3 perturbNormal2Arb(vec3 texel, vec3 eyePosition, vec3 surfaceNormal, vec2 uv) {
  vec3 q0 = dFdx(eyePosition);
  vec3 q1 = dFdy(eyePosition);
  vec2 st0 = dFdx(uv);
  vec2 st1 = dFdy(uv);
  float uvArea = st0.s * st1.t - st1.s * st0.t;
  if (abs(uvArea) < 1e-16) return surfaceNormal;
  vec3 S = normalize(q0 * st1.t - q1 * st0.t);
  vec3 T = normalize(q1 * st0.s - q0 * st1.s);
  return normalize(mat3(S, T, surfaceNormal) * (texel * 2.0 - 1.0));
}`,
  },
};

/**
 * The geometry term already contains the division by 4 * dotNL * dotNV, so `BRDF_Specular_GGX`
 * just multiplies its three factors. Roughness is squared to alpha there, and the helpers square
 * alpha again. `computePBRLighting` leaves 1/π out of the diffuse part and multiplies the specular
 * part by π to match; changing one without the other shifts their balance.
 */
const lightingFunctions: ChunkTable = {
  // Schlick's approximation with a spherical Gaussian for the power.
  F_Schlick: `
vec3 F_Schlick(vec3 specularColor, float dotLH) {
  float f = exp2((-5.55473 * dotLH - 6.98316) * dotLH);
  return (1.0 - specularColor) * f + specularColor;
}`,
  G_GGX_SmithCorrelated: {
    requires: ["pow2", "EPSILON"],
    declare: `
float G_GGX_SmithCorrelated(float alpha, float dotNL, float dotNV) {
  float a2 = pow2(alpha);
  float light = dotNL * sqrt(a2 + (1.0 - a2) * pow2(dotNV));
  float view = dotNV * sqrt(a2 + (1.0 - a2) * pow2(dotNL));
  return 0.5 / max(light + view, EPSILON);
}`,
  },
  D_GGX: {
    requires: ["pow2", "RECIPROCAL_PI"],
    declare: `
float D_GGX(float alpha, float dotNH) {
  float a2 = pow2(alpha);
  return RECIPROCAL_PI * a2 / pow2(pow2(dotNH) * (a2 - 1.0) + 1.0);
}`,
  },
  BRDF_Specular_GGX: {
    requires: ["IncidentLight", "Geometry", "saturate", "F_Schlick", "G_GGX_SmithCorrelated", "D_GGX"],
    declare: `
vec3 BRDF_Specular_GGX(IncidentLight light, Geometry geometry, vec3 specularColor, float roughness) {
  float alpha = roughness * roughness;
  vec3 halfway = normalize(light.direction + geometry.viewEyeDir);
  float dotNL = saturate(dot(geometry.viewNormal, light.direction));
  float dotNV = saturate(dot(geometry.viewNormal, geometry.viewEyeDir));
  float dotNH = saturate(dot(geometry.viewNormal, halfway));
  float dotLH = saturate(dot(light.direction, halfway));
  return F_Schlick(specularColor, dotLH) * (G_GGX_SmithCorrelated(alpha, dotNL, dotNV) * D_GGX(alpha, dotNH));
}`,
  },
  computePBRLighting: {
    requires: ["Material", "ReflectedLight", "PI", "BRDF_Specular_GGX"],
    declare: `
void computePBRLighting(IncidentLight light, Geometry geometry, Material material, inout ReflectedLight reflected) {
  vec3 irradiance = saturate(dot(geometry.viewNormal, light.direction)) * light.color;
  reflected.diffuse += irradiance * material.diffuseColor;
  reflected.specular += irradiance * PI
    * BRDF_Specular_GGX(light, geometry, material.specularColor, material.specularRoughness);
  reflected.specular = max(reflected.specular, vec3(0.0));
}`,
  },
};

/**
 * Reflection turns roughness into a Blinn exponent and that into a mip level: roughness 0.5 gives
 * about 6, and with 8 levels 8 - 0.79 - 2.6 = 4.6. The added 0.0001 avoids a division by zero at
 * roughness 0, where the level clamps to 0. `inverseTransformDirection` puts the vector left of
 * the matrix, which multiplies by the transpose; that equals the inverse only for a pure rotation.
 */
const environmentFunctions: ChunkTable = {
  inverseTransformDirection: `
vec3 inverseTransformDirection(vec3 direction, mat4 matrix) {
  return normalize((vec4(direction, 0.0) * matrix).xyz);
}`,
  GGXRoughnessToBlinnExponent: `
float GGXRoughnessToBlinnExponent(float roughness) {
  float r = roughness + 0.0001;
  return 2.0 / (r * r) - 2.0;
}`,
  getSpecularMIPLevel: `
float getSpecularMIPLevel(float blinnExponent, float maxMipLevels) {
  float level = maxMipLevels - 0.79248 - 0.5 * log2(blinnExponent * blinnExponent + 1.0);
  return clamp(level, 0.0, maxMipLevels);
}`,
  // This is a maker because the name of the lookup function depends on the WebGL version. Helpers
  // with fixed names are written out directly and listed in `requires`.
  getLightProbeIndirectRadiance: (_stage, _index, _options, resolve) => ({
    requires: ["getSpecularMIPLevel", "sRGBToLinear"],
    declare: `
vec3 getLightProbeIndirectRadiance(samplerCube cube, vec3 direction, float blinnExponent, float maxMipLevels) {
  float level = getSpecularMIPLevel(blinnExponent, maxMipLevels);
  return sRGBToLinear(${resolve("textureCubeLod")}(cube, direction, level)).rgb;
}`,
  }),
  analyticEnvironmentBRDF,
  BRDF_Specular_GGX_Environment: {
    requires: ["Geometry", "saturate", "analyticEnvironmentBRDF"],
    declare: `
vec3 BRDF_Specular_GGX_Environment(Geometry geometry, vec3 specularColor, float roughness) {
  float dotNV = saturate(dot(geometry.viewNormal, geometry.viewEyeDir));
  vec2 scaleBias = analyticEnvironmentBRDF(roughness, dotNV);
  return specularColor * scaleBias.x + scaleBias.y;
}`,
  },
  computePBRReflectionMapping: {
    requires: [
      "Material",
      "ReflectedLight",
      "inverseTransformDirection",
      "GGXRoughnessToBlinnExponent",
      "getLightProbeIndirectRadiance",
      "BRDF_Specular_GGX_Environment",
    ],
    declare: `
void computePBRReflectionMapping(samplerCube cube, float intensity, mat4 view, Geometry geometry, Material material, inout ReflectedLight reflected, float maxMipLevel) {
  vec3 reflection = reflect(-geometry.viewEyeDir, geometry.viewNormal);
  vec3 direction = inverseTransformDirection(reflection, view);
  float exponent = GGXRoughnessToBlinnExponent(material.specularRoughness);
  vec3 radiance = getLightProbeIndirectRadiance(cube, direction, exponent, maxMipLevel);
  reflected.specular += radiance * intensity
    * BRDF_Specular_GGX_Environment(geometry, material.specularColor, material.specularRoughness);
}`,
  },
  // The normal reaches the cube as given, without the change from view to world space that the
  // reflection goes through, so the caller has to pass it in the cube's space.
  computePBRLightMapping: (_stage, _index, _options, resolve) => ({
    requires: ["Material", "ReflectedLight", "sRGBToLinear"],
    declare: `
void computePBRLightMapping(samplerCube cube, float intensity, vec3 normal, Material material, inout ReflectedLight reflected) {
  vec3 light = sRGBToLinear(${resolve("textureCube")}(cube, normal)).rgb;
  reflected.diffuse += light * material.diffuseColor * intensity;
}`,
  }),
};

/**
 * The type also sets the function's name: "baseFresnel" gives `baseFresnelColor`, "alphaFresnel"
 * gives `alphaFresnelValue`. Ramps without gradient stops resolve `fresnel`, which comes from
 * `modifierUniformChunks` in the full table.
 */
export const legacyFresnelChunks: ChunkTable = {
  ...fresnelChunks("baseFresnel", "vec3"),
  ...fresnelChunks("alphaFresnel", "float"),
  ...fresnelChunks("specularFresnel", "vec3"),
  ...fresnelChunks("emitFresnel", "vec3"),
  ...fresnelChunks("transparencyFresnel", "float"),
  ...fresnelChunks("reflectionFresnel", "float"),
};

/** Every chunk of the legacy program. It shades in view space. */
export const legacyLightingChunks: ChunkTable = {
  ...commonChunks,
  ...clippingChunks,
  ...colorSpaceChunks,
  ...pointUVChunks,
  ...fogChunks,
  ...modifierUniformChunks,
  ...legacyFresnelChunks,
  ...pointSizeChunks,
  ...structs,
  ...inputs,
  ...normalChunks,
  ...lightingFunctions,
  ...environmentFunctions,
};
