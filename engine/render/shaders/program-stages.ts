import { colorModifierStatements, opacityModifierStatements, type ModifierTable } from "./chunks/modifier-chunks";
import type { ShaderOptions } from "./shader-options";
import { buildShaderSources, type ChunkResolver, type ChunkTable, type ShaderSources } from "./shader-source";

/** A program's `shader`: writes both stages for the given options, completed by the program's defaults. */
export function shaderWriter(
  defaults: Partial<ShaderOptions>,
  chunks: ChunkTable,
  fragmentEnd: (options: ShaderOptions, resolve: ChunkResolver) => string,
): (options: Partial<ShaderOptions>) => ShaderSources {
  return (given) => {
    const options = { ...defaults, ...given } as ShaderOptions;
    return buildShaderSources(
      chunks,
      { vert: vertexEnd(options), frag: (resolve) => fragmentEnd(options, resolve) },
      options,
    );
  };
}

/** The vertex stage's end, the same for every program. */
function vertexEnd(options: ShaderOptions): (resolve: ChunkResolver) => string {
  return (resolve) => {
    const statements: string[] = [];
    if (options.topology === "points") statements.push(`gl_PointSize = ${resolve("glPointSize")};`);
    statements.push(`gl_Position = ${resolve("screenPosition")};`);
    for (let i = 0; i < Math.min(options.clips, options.maxClipDistances); i++) {
      const distance = `dot(${resolve("worldPosition4")}, ${resolve("clippingPlane", i)}.plane)`;
      statements.push(`${resolve("gl_ClipDistance", i)} = ${distance};`);
    }
    return statements.join("\n");
  };
}

/** Cuts sprites to discs. */
export function roundPoints({ roundPoints, topology }: ShaderOptions): string {
  if (!roundPoints || topology !== "points") return "";
  return "vec2 discPoint = gl_PointCoord * 2.0 - 1.0;\nif (dot(discPoint, discPoint) > 1.0) discard;";
}

/** Drops early what lies behind planes that the hardware doesn't cut. */
export function clipDiscard({ clips, maxClipDistances, alphaMode }: ShaderOptions, resolve: ChunkResolver): string {
  if (clips <= maxClipDistances || alphaMode === "opaque") return "";
  return `if (${resolve("clippingPlaneAlpha")} <= 0.0) discard;`;
}

function clipAlpha({ clips, alphaMode }: ShaderOptions, resolve: ChunkResolver): string {
  return clips > 0 && alphaMode !== "opaque" ? `fragColor.a *= ${resolve("clippingPlaneAlpha")};` : "";
}

/** A partly opaque mesh is drawn twice; each pass keeps its own share of the fragments. */
function alphaTest({ alphaMode }: ShaderOptions, resolve: ChunkResolver): string {
  if (alphaMode !== "test") return "";
  return [
    "if (fragColor.a <= 0.0) discard;",
    `if (${resolve("discardOpaque")} ? fragColor.a >= 1.0 : fragColor.a < 1.0) discard;`,
  ].join("\n");
}

/** What modifiers and clipping planes do to the shaded `fragColor`; its alpha decides whether the pass keeps it. */
export function modifyFragment(table: ModifierTable, options: ShaderOptions, resolve: ChunkResolver): string {
  return joinStatements(
    opacityModifierStatements(table, options, resolve),
    clipAlpha(options, resolve),
    alphaTest(options, resolve),
    colorModifierStatements(table, options, resolve),
  );
}

export function fog(options: ShaderOptions, resolve: ChunkResolver): string {
  return options.fog ? `fragColor.rgb = ${resolve("applyFog")}(fragColor.rgb);` : "";
}

export function toGamma(resolve: ChunkResolver): string {
  return `fragColor = ${resolve("linearToGamma")}(fragColor, 2.2);`;
}

/** Writes the colour multiplied by its alpha, as blending expects it. */
export function output(resolve: ChunkResolver): string {
  return [
    "fragColor.rgb *= fragColor.a;",
    "fragColor = clamp(fragColor, 0.0, 1.0);",
    "fragColor.a = max(max(fragColor.r, fragColor.g), max(fragColor.b, fragColor.a));",
    `${resolve("gl_FragColor")} = fragColor;`,
  ].join("\n");
}

export function joinStatements(...statements: string[]): string {
  return statements.filter(Boolean).join("\n");
}
