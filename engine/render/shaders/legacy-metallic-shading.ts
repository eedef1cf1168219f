/*
 * Writes the GLSL that lights a metallic-roughness surface. The surface part declares `material`,
 * `geometry` and a `reflected` record that starts at zero; the environment and each light then
 * pass that record to their lighting functions, and the last statements add up its diffuse and
 * specular parts. The text relies on `color`, `emit`, `emitRGB` and `transparency` being declared
 * before it, and it leaves the result in `fragColor`.
 */
import { legacyFresnels, legacyLight } from "./legacy-light";
import { joinStatements } from "./program-stages";
import type { ShaderOptions } from "./shader-options";
import type { ChunkResolver } from "./shader-source";
import { throughFresnel } from "./chunks/surface-chunks";

function surface(resolve: ChunkResolver): string {
  const metallic = resolve("metallic");
  const specularF0 = resolve("specularF0");
  // These three calls are made for their effect on the resolver: the text below spells the struct
  // names itself, so the returned symbols aren't used.
  resolve("Geometry");
  resolve("Material");
  resolve("ReflectedLight");
  // A specularF0 of 0.5 gives a dielectric reflectance of 0.16 * 0.25 = 0.04. At metallic 1 the
  // diffuse colour is black and the specular colour is `color` itself. The camera is the origin of
  // view space, so the negated view position points to the eye.
  return `
float dielectric = 0.16 * ${specularF0} * ${specularF0};
Material material;
material.diffuseColor = (1.0 - dielectric) * (1.0 - ${metallic}) * color;
material.specularRoughness = clamp(sqrt(${resolve("roughness")}), 0.04, 1.0);
material.specularColor = mix(vec3(dielectric), color, ${metallic});
Geometry geometry;
geometry.position = ${resolve("viewPosition")};
geometry.viewNormal = ${resolve("texturedViewNormal")};
geometry.viewEyeDir = -${resolve("normalizedViewPosition")};
ReflectedLight reflected = ReflectedLight(vec3(0.0), vec3(0.0));`;
}

function environment(options: ShaderOptions, resolve: ChunkResolver): string {
  const statements: string[] = [];
  const view = resolve("viewMatrix");
  if (options.environmentReflectionMap) {
    const cube = `${resolve("reflectionMap")}, ${resolve("reflectionMapIntensity")}`;
    const level = resolve("reflectionMapMaxMipLevel");
    statements.push(
      `${resolve("computePBRReflectionMapping")}(${cube}, ${view}, geometry, material, reflected, ${level});`,
    );
  }
  if (options.lightMapSpace) {
    // The view-space normal is turned back only for a light map in world space; with another space
    // it is used as it is.
    const normal =
      options.lightMapSpace === "world"
        ? `${resolve("inverseTransformDirection")}(geometry.viewNormal, ${view})`
        : "geometry.viewNormal";
    const cube = `${resolve("lightMap")}, ${resolve("lightMapIntensity")}`;
    statements.push(`${resolve("computePBRLightMapping")}(${cube}, ${normal}, material, reflected);`);
  }
  return statements.join("\n");
}

function light(index: number, options: ShaderOptions, resolve: ChunkResolver): string {
  const incident = `IncidentLight(${resolve("lightSource", index)}.color * attenuation, lightVector)`;
  // The braces give each light a scope of its own, since every light declares `lightVector` and
  // `attenuation` again. The lighting call must follow those declarations because `incident` reads
  // both.
  return `{
${legacyLight(index, options, resolve)}
${resolve("computePBRLighting")}(${incident}, geometry, material, reflected);
}`;
}

/** Microfacet shading of metallic-roughness surfaces in view space. */
export function legacyMetallicShading(options: ShaderOptions, resolve: ChunkResolver): string {
  const lights = Array.from({ length: options.lights }, (_, i) => light(i, options, resolve));
  // The fresnels come after all lights and so act on the finished sums. Occlusion dims reflected
  // light but not emission.
  return joinStatements(
    surface(resolve),
    environment(options, resolve),
    ...lights,
    options.baseFresnel ? throughFresnel("reflected.diffuse", "baseFresnelColor", resolve) : "",
    options.specularFresnel ? throughFresnel("reflected.specular", "specularFresnelColor", resolve) : "",
    ...legacyFresnels(options, resolve),
    `vec3 litColor = ${resolve("occlusion")} * (reflected.diffuse + reflected.specular) + emit * emitRGB;`,
    "vec4 fragColor = vec4(litColor, 1.0 - transparency);",
  );
}
