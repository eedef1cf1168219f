/**
 * Scale and bias of the specular reflection of an evenly lit environment,
 * by the analytic fit that Karis published for mobile shading in 2014.
 */
export const analyticEnvironmentBRDF = `
vec2 analyticEnvironmentBRDF(float roughness, float NdotV) {
  vec4 r = roughness * vec4(-1.0, -0.0275, -0.572, 0.022) + vec4(1.0, 0.0425, 1.04, -0.04);
  float a = min(r.x * r.x, exp2(-9.28 * NdotV)) * r.x + r.y;
  return vec2(-1.04, 1.04) * a + r.zw;
}`;
