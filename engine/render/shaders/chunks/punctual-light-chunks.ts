/*
 * Turns each light uniform into the intensity and cosines that the diffuse and specular sums
 * multiply together, and supplies the BRDF functions they call. Distance weakens point and spot
 * lights but not directional ones. The spot function returns early outside the outer cone and at
 * or inside the inner one, so smoothstep runs only strictly between two different edges; equal
 * edges would leave its result undefined. V_GGX likewise tests its denominator before dividing,
 * since both cosines can be zero.
 */
import type { ChunkMaker, ChunkTable } from "../shader-source";

/**
 * Each index declares a uniform of its own, so light 2 is lightSource2. The struct is required
 * first because the declaration uses its type.
 */
const lightSource: ChunkMaker = (_stage, index) => ({
  symbol: `lightSource${index}`,
  requires: "LightSource",
  declare: `uniform LightSource lightSource${index};`,
});

/** One light as it meets the fragment; the diffuse and the specular sum share it. */
export const punctualLight: ChunkMaker = (_stage, index, _options, resolve) => {
  // The index keeps several lights apart in one program; diffuse and specular read the fields
  // under this same name.
  const name = `punctualLight${index}`;
  // getLightIntensity branches on the light's type. A point light at distance 2 keeps a quarter of
  // its intensity. A spot with cone cosines 0.8 and 0.9 also halves it where the angle's cosine is
  // 0.85, midway through the smoothstep.
  const light = resolve("lightSource", index);
  // Must be a unit vector, as the fragment stage makes it: the halfway vector bisects two
  // directions only when both have the same length.
  const toCamera = resolve("surfaceToCamera");
  const normal = resolve("N");
  // Clamping makes NdotL zero for a light behind the surface, which cancels that light in both
  // sums instead of subtracting from them.
  const clampedDot = resolve("clampedDot");
  // The braces in the GLSL keep pointToLight, lightDirection and halfway local, so the next light
  // can declare them again. Only the struct is declared outside and outlives the block. A
  // directional light has no position, so its reversed direction stands in for the vector to the
  // light.
  return {
    symbol: name,
    requires: "ComputedLight",
    main: `
ComputedLight ${name};
{
  vec3 pointToLight = ${light}.type == 0 ? -${light}.direction : ${light}.position - ${resolve("worldPosition")};
  vec3 lightDirection = normalize(pointToLight);
  vec3 halfway = normalize(lightDirection + ${toCamera});
  ${name}.intensity = ${resolve("getLightIntensity")}(${light}, pointToLight, lightDirection);
  ${name}.NdotL = ${clampedDot}(${normal}, lightDirection);
  ${name}.NdotH = ${clampedDot}(${normal}, halfway);
  ${name}.VdotH = ${clampedDot}(${toCamera}, halfway);
}`,
  };
};

/** Directional (type 0), point (1) and spot (2) lights, and the reflection of their light. */
export const punctualLightChunks: ChunkTable = {
  LightSource: `struct LightSource {
  int type;
  vec3 position;
  vec3 direction;
  vec3 color;
  float intensity;
  float innerConeCos;
  float outerConeCos;
};`,
  ComputedLight: "struct ComputedLight {\n  vec3 intensity;\n  float NdotL;\n  float NdotH;\n  float VdotH;\n};",
  lightSource,
  punctualLight,
  getSpotAttenuation: `
float getSpotAttenuation(vec3 pointToLightDirection, vec3 spotDirection, float outerConeCos, float innerConeCos) {
  float angleCos = dot(spotDirection, -pointToLightDirection);
  if (angleCos <= outerConeCos) return 0.0;
  return angleCos < innerConeCos ? smoothstep(outerConeCos, innerConeCos, angleCos) : 1.0;
}`,
  getLightIntensity: {
    requires: ["LightSource", "EPSILON", "getSpotAttenuation"],
    declare: `
vec3 getLightIntensity(LightSource light, vec3 pointToLight, vec3 pointToLightDirection) {
  float attenuation = 1.0;
  if (light.type != 0) attenuation /= max(dot(pointToLight, pointToLight), EPSILON);
  if (light.type == 2) {
    attenuation *= getSpotAttenuation(pointToLightDirection, light.direction, light.outerConeCos, light.innerConeCos);
  }
  return attenuation * light.intensity * light.color;
}`,
  },
  fresnelSchlick: {
    requires: "pow5",
    declare: `
vec3 fresnelSchlick(vec3 facing, vec3 grazing, float VdotH) {
  return facing + (grazing - facing) * pow5(clamp(1.0 - VdotH, 0.0, 1.0));
}`,
  },
  BRDF_Lambertian: {
    requires: ["RECIPROCAL_PI", "fresnelSchlick"],
    declare: `
vec3 BRDF_Lambertian(vec3 facing, vec3 grazing, vec3 surfaceColor, float weight, float VdotH) {
  return (1.0 - weight * fresnelSchlick(facing, grazing, VdotH)) * surfaceColor * RECIPROCAL_PI;
}`,
  },
  V_GGX: `
float V_GGX(float NdotL, float NdotV, float roughness) {
  float a2 = roughness * roughness;
  float view = NdotL * sqrt(NdotV * NdotV * (1.0 - a2) + a2);
  float light = NdotV * sqrt(NdotL * NdotL * (1.0 - a2) + a2);
  return view + light > 0.0 ? 0.5 / (view + light) : 0.0;
}`,
  D_GGX: {
    requires: "PI",
    declare: `
float D_GGX(float NdotH, float roughness) {
  float a2 = roughness * roughness;
  float f = NdotH * NdotH * (a2 - 1.0) + 1.0;
  return a2 / (PI * f * f);
}`,
  },
  BRDF_specularGGX: {
    requires: ["ComputedLight", "fresnelSchlick", "V_GGX", "D_GGX"],
    declare: `
vec3 BRDF_specularGGX(vec3 facing, vec3 grazing, float roughness, float weight, float NdotV, ComputedLight light) {
  return weight * fresnelSchlick(facing, grazing, light.VdotH)
    * V_GGX(light.NdotL, NdotV, roughness) * D_GGX(light.NdotH, roughness);
}`,
  },
};
