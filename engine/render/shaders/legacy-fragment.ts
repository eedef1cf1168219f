/*
 * Builds the closing statements of the legacy fragment shader as GLSL text. Its parts hand values
 * on through shader locals: `color`, `emit`, `emitRGB` and `transparency` are declared first,
 * glass and texture layers follow, and shading turns the result into `fragColor` for the steps
 * after it. A part moved ahead of the locals it reads would no longer compile.
 */
import { legacyMetallicShading } from "./legacy-metallic-shading";
import { legacyPhongShading } from "./legacy-phong-shading";
import { legacyModifierChunks } from "./chunks/modifier-chunks";
import { clipDiscard, fog, joinStatements, modifyFragment, output, roundPoints, toGamma } from "./program-stages";
import type { ShaderOptions } from "./shader-options";
import type { ChunkResolver } from "./shader-source";
import { textureChannelChunks } from "./chunks/texture-channel-chunks";

/** Thin glass looks denser where it is seen edge-on. */
function glass({ normals, alphaMode }: ShaderOptions, resolve: ChunkResolver): string {
  if (!normals || alphaMode === "opaque") return "";
  const facing = `abs(dot(${resolve("viewNormal")}, vec3(0.0, 0.0, -1.0)))`;
  // `max` lets glass lower transparency but not raise it. With transparency 0.8, factor 1 and
  // murkiness 0.5, a facing of 1 gives max(0.2, -0.5) and keeps 0.8, while a facing of 0.1 gives
  // max(0.2, 0.4) and leaves 0.6.
  return `if (transparency > 0.0) {
  transparency = 1.0 - max(1.0 - transparency, ${resolve("glassFactor")} * (${resolve("murkiness")} - ${facing}));
}`;
}

function textureLayers(options: ShaderOptions, resolve: ChunkResolver): string {
  const met = new Set<string>();
  const statements = options.textureLayers.map((layer, i) => {
    if (!Object.hasOwn(textureChannelChunks, layer.applyTo)) return "";
    // Both names act on one value, so a transparency layer after an alpha layer doesn't count as
    // the first.
    const group = layer.applyTo === "transparency" ? "alpha" : layer.applyTo;
    const isFirst = !met.has(group);
    met.add(group);
    return textureChannelChunks[layer.applyTo](layer, i, isFirst, resolve, options);
  });
  if (met.has("normals")) {
    // Layers with a blend factor of 0 leave the zero vector, which can't be normalised.
    const normal = resolve("texturedViewNormal");
    statements.push(`${normal} = dot(${normal}, ${normal}) > 0.0 ? normalize(${normal}) : ${resolve("viewNormal")};`);
  }
  return joinStatements(...statements);
}

function shading(options: ShaderOptions, resolve: ChunkResolver): string {
  if (!options.normals) {
    // Lights need a normal, so only the ambient colour brightens here: colour 0.5, emit 0 and
    // ambient 0.2 give 0.6.
    return `vec4 fragColor = vec4((color + emit * color) * (1.0 + ${resolve("ambientLightColor")}), 1.0 - transparency);`;
  }
  return options.metallicMaterial ? legacyMetallicShading(options, resolve) : legacyPhongShading(options, resolve);
}

export function legacyFragmentEnd(options: ShaderOptions, resolve: ChunkResolver): string {
  const color = options.vertexColors ? `${resolve("vertexColor")}.rgb` : resolve("baseColor");
  const opacity = options.alphaMode === "opaque" ? "1.0" : resolve("opacity");
  // Opacity 0.5 with a vertex alpha of 0.5 gives 0.25, so transparency starts at 0.75.
  const alpha = options.vertexColors ? `${opacity} * ${resolve("vertexColor")}.a` : opacity;
  // Only the metallic model needs the gamma step, because Phong shading works on encoded colours
  // throughout.
  return joinStatements(
    roundPoints(options),
    `vec3 color = ${color};`,
    clipDiscard(options, resolve),
    `float emit = ${resolve("emitColor")}.a;`,
    `vec3 emitRGB = ${resolve("emitColor")}.rgb;`,
    `float transparency = 1.0 - ${alpha};`,
    glass(options, resolve),
    textureLayers(options, resolve),
    shading(options, resolve),
    modifyFragment(legacyModifierChunks, options, resolve),
    fog(options, resolve),
    options.metallicMaterial ? toGamma(resolve) : "",
    output(resolve),
  );
}
