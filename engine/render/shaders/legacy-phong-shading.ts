/*
 * Writes the GLSL of the Phong model. The reflection is mixed into `color` first, then each light
 * adds to `lightSum` and `specularSum`, and the last statements combine these with ambient light
 * and emission into `fragColor`. Both sums are declared outside the light blocks, so they outlive
 * the scope of each light.
 */
import { legacyFresnels, legacyLight, lightSwitch } from "./legacy-light";
import { joinStatements } from "./program-stages";
import type { ShaderOptions } from "./shader-options";
import type { ChunkResolver } from "./shader-source";
import { throughFresnel } from "./chunks/surface-chunks";

function reflection(options: ShaderOptions, resolve: ChunkResolver): string {
  if (!options.reflectionMap) return "";
  const [toView, normal] = [resolve("surfaceToView"), resolve("texturedViewNormal")];
  const fresnel = options.reflectionFresnel ? `${resolve("reflectionFresnelValue")}(1.0, ${toView}, ${normal})` : "1.0";
  const environment = `${resolve("textureCube")}(${resolve("reflectionMap")}, reflect(-${toView}, ${normal})).rgb`;
  // Mixing into `color` before the lights run means that the reflection is lit like the base
  // colour. Without a fresnel, specular 0.5 and intensity 0.4 give a weight of 0.2, which keeps
  // 80% of the colour.
  return `color = mix(color, ${environment}, ${fresnel} * ${resolve("specular")} * ${resolve("reflectionMapIntensity")});`;
}

function light(index: number, options: ShaderOptions, resolve: ChunkResolver): string {
  const source = resolve("lightSource", index);
  const normal = resolve("texturedViewNormal");
  const shine = resolve("shine");
  // This is 1 where the mirrored light ray runs straight to the eye. At shine 10 an alignment of
  // 0.9 gives a highlight of about 0.35; at shine 0 the highlight is 1 for every alignment.
  const alignment = `dot(reflect(-lightVector, ${normal}), -${resolve("normalizedViewPosition")})`;
  // pow(0, 0) is undefined, and a small base in place of 0 would light the far side where a texture makes the shine low.
  const highlight = `(alignment > 0.0 ? pow(alignment, ${shine}) : step(${shine}, 0.0))`;
  return `{
${legacyLight(index, options, resolve)}
if (${lightSwitch(index, "diffuse", options, resolve)}) {
  lightSum += max(dot(${normal}, lightVector), 0.0) * attenuation * ${source}.color;
}
if (${lightSwitch(index, "specular", options, resolve)}) {
  float alignment = ${alignment};
  specularSum += ${resolve("specularColor")} * ${source}.color * ${resolve("specular")} * ${highlight} * attenuation;
}
}`;
}

/** Lambert's diffuse light and Phong's highlight, on gamma-encoded colours. */
export function legacyPhongShading(options: ShaderOptions, resolve: ChunkResolver): string {
  const lights = Array.from({ length: options.lights }, (_, i) => light(i, options, resolve));
  // Base colour tints the diffuse and ambient light but not the highlight: colour 0.5, light 0.6,
  // ambient 0.2 and highlight 0.1 give 0.1 + 0.5 * 0.8 = 0.5 without emission.
  return joinStatements(
    reflection(options, resolve),
    "vec3 lightSum = vec3(0.0);",
    "vec3 specularSum = vec3(0.0);",
    ...lights,
    options.baseFresnel ? throughFresnel("color", "baseFresnelColor", resolve) : "",
    options.specularFresnel ? throughFresnel("specularSum", "specularFresnelColor", resolve) : "",
    ...legacyFresnels(options, resolve),
    `vec3 litColor = specularSum + color * (lightSum + ${resolve("ambientLightColor")}) + emit * emitRGB;`,
    "vec4 fragColor = vec4(litColor, 1.0 - transparency);",
  );
}
