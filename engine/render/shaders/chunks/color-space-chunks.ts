import type { ChunkTable } from "../shader-source";

/** Colour decoding and encoding, and the curves that bring bright colours into the range of the screen. */
export const colorSpaceChunks: ChunkTable = {
  sRGBToLinear: `
vec4 sRGBToLinear(vec4 value) {
  vec3 dark = value.rgb * 0.0773993808;
  vec3 light = pow(value.rgb * 0.9478672986 + 0.0521327014, vec3(2.4));
  return vec4(mix(light, dark, vec3(lessThanEqual(value.rgb, vec3(0.04045)))), value.a);
}`,
  linearToGamma: `
vec4 linearToGamma(vec4 value, float gammaFactor) {
  return vec4(pow(max(value.rgb, vec3(0.0)), vec3(1.0 / gammaFactor)), value.a);
}`,
  // Narkowicz 2015.
  ACESNarkowicz: `
vec3 ACESNarkowicz(vec3 x) {
  return clamp((x * (2.51 * x + 0.03)) / (x * (2.43 * x + 0.59) + 0.14), 0.0, 1.0);
}`,
  // Uchimura 2017, with a maximum brightness and a contrast of 1 and no pedestal.
  GranTurismoToneMap: `
vec3 GranTurismoToneMap(vec3 x) {
  const float linearStart = 0.22;
  const float linearEnd = linearStart + (1.0 - linearStart) * 0.4;
  const float blackTightness = 1.33;
  vec3 toeWeight = 1.0 - smoothstep(0.0, linearStart, x);
  vec3 shoulderWeight = step(linearEnd, x);
  vec3 linearWeight = 1.0 - toeWeight - shoulderWeight;
  vec3 toe = linearStart * pow(max(x, 0.0) / linearStart, vec3(blackTightness));
  vec3 shoulder = 1.0 - (1.0 - linearEnd) * exp(-(x - linearEnd) / (1.0 - linearEnd));
  return toe * toeWeight + x * linearWeight + shoulder * shoulderWeight;
}`,
  // The Khronos PBR Neutral curve: colours stay as they are up to the start of the compression.
  PBRNeutralToneMapping: `
vec3 PBRNeutralToneMapping(vec3 color) {
  const float startCompression = 0.8 - 0.04;
  const float desaturation = 0.15;
  float smallest = min(color.r, min(color.g, color.b));
  color -= smallest < 0.08 ? smallest - 6.25 * smallest * smallest : 0.04;
  float peak = max(color.r, max(color.g, color.b));
  if (peak < startCompression) return color;
  float range = 1.0 - startCompression;
  float newPeak = 1.0 - range * range / (peak + range - startCompression);
  float grey = 1.0 - 1.0 / (desaturation * (peak - newPeak) + 1.0);
  return mix(color * (newPeak / peak), vec3(newPeak), grey);
}`,
};
