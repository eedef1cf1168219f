import type { LegacyLightSwitches, ShaderOptions } from "./shader-options";
import type { ChunkResolver } from "./shader-source";

/**
 * A switch of light i, as a constant where it is known, so that the compiler drops the branches that are never taken.
 * A software renderer runs them all otherwise, and takes nearly three times as long for the first frame.
 */
export function lightSwitch(
  index: number,
  name: keyof LegacyLightSwitches,
  { lightSwitches }: ShaderOptions,
  resolve: ChunkResolver,
): string {
  return String(lightSwitches[index]?.[name] ?? `${resolve("lightSource", index)}.${name}`);
}

/**
 * Statements that leave in `lightVector` the direction to light i in view space,
 * and in `attenuation` how much of the light arrives.
 */
export function legacyLight(index: number, options: ShaderOptions, resolve: ChunkResolver): string {
  const light = resolve("lightSource", index);
  const view = resolve("viewMatrix");
  const type = lightSwitch(index, "type", options, resolve);
  const viewSpace = lightSwitch(index, "viewSpace", options, resolve);
  const toView = (direction: string) => `(${viewSpace} ? ${direction} : (${view} * vec4(${direction}, 0.0)).xyz)`;
  return `
vec3 lightVector;
float attenuation = 1.0;
if (${type} == 0) {
  lightVector = normalize(${toView(`${light}.position`)});
} else {
  vec3 toLight = ${light}.position - ${resolve("worldPosition")};
  float lightDistance = length(toLight);
  lightVector = normalize(${toView("toLight")});
  attenuation -= dot(${light}.attenuation, vec3(1.0, lightDistance, lightDistance * lightDistance));
  if (${type} == 2) {
    vec3 spotDirection = normalize((${view} * vec4(${light}.direction, 0.0)).xyz);
    float offAxis = 1.0 - max(dot(spotDirection, -lightVector), 0.0);
    attenuation *= 1.0 - clamp((offAxis - ${light}.innerCone) / max(${light}.outerCone - ${light}.innerCone, 0.0001), 0.0, 1.0);
  }
}`;
}

/** The fresnels of alpha, transparency and emission, which both legacy models end with. */
export function legacyFresnels(options: ShaderOptions, resolve: ChunkResolver): string[] {
  const through = (name: string, value: string) =>
    `${resolve(name)}(${value}, ${resolve("surfaceToView")}, ${resolve("texturedViewNormal")})`;
  return [
    options.alphaFresnel ? `transparency = 1.0 - ${through("alphaFresnelValue", "1.0 - transparency")};` : "",
    options.transparencyFresnel ? `transparency = ${through("transparencyFresnelValue", "transparency")};` : "",
    options.emitFresnel ? `emitRGB = ${through("emitFresnelColor", "emitRGB")};` : "",
  ];
}
