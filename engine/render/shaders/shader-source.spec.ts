/*
 * Checks how the builder gathers and orders chunks, using tiny made-up tables. The assertions look
 * at text positions and counts, so the GLSL needn't compile and no WebGL context is needed.
 */
import { describe, expect, it } from "vitest";
import type { ShaderOptions } from "./shader-options";
import { buildShaderSources, ShaderStage, type ChunkTable, type ShaderEntry } from "./shader-source";

/**
 * The builder itself reads just the version, and the chunks in these tests ignore their options.
 */
const webGl2 = { webGlVersion: 2 } as ShaderOptions;

function build(chunks: ChunkTable, entry: Partial<ShaderEntry>, options = webGl2) {
  return buildShaderSources(chunks, { vert: () => "", frag: () => "", ...entry }, options);
}

/** The order in which the texts stand in the source. */
function orderOf(source: string, texts: string[]): string[] {
  return [...texts].sort((a, b) => source.indexOf(a) - source.indexOf(b));
}

describe("buildShaderSources", () => {
  it("adds each chunk once per stage and index, after what it uses", () => {
    const made: string[] = [];
    const chunks: ChunkTable = {
      scale: (stage, index) => {
        made.push(`${stage}${index ?? ""}`);
        return { symbol: `scale${index ?? ""}`, declare: `uniform float scale${index ?? ""};` };
      },
      // The chunk names itself as a requirement and helper requires it back. The build still ends,
      // because its own name is skipped and its symbol is recorded before its requirements are
      // resolved.
      size: (_stage, _index, _options, resolve) => ({
        requires: ["size", "helper"],
        main: `float size = ${resolve("scale", 0)} * ${resolve("scale", 1)} * ${resolve("scale")};`,
      }),
      helper: { requires: "size", main: "helper();" },
    };
    const { frag } = build(chunks, {
      vert: (resolve) => resolve("scale", 0),
      frag: (resolve) => `use(${resolve("size")}, ${resolve("size")}, ${resolve("scale", 0)});`,
    });
    // Each stage keeps its own symbols, so scale 0 is made twice. Without an index the key is
    // "scale", apart from "scale[0]", which gives the last entry.
    expect(made).toEqual(["vert0", "frag0", "frag1", "frag"]);
    expect(frag.match(/uniform float scale0;/g)).toHaveLength(1);
    expect(frag.indexOf("helper();")).toBeLessThan(frag.indexOf("float size"));
    expect(frag).toContain("use(size, size, scale0);");
  });

  it("orders declarations by kind", () => {
    const texts = [
      "float half(float x) {}",
      "struct Fog {};",
      "uniform Fog fog;",
      "#define ONE 1.0",
      "in vec3 position;",
    ];
    const chunks = Object.fromEntries(texts.map((text, i) => [`chunk${i}`, text]));
    const { vert } = build(chunks, { vert: (resolve) => texts.map((_, i) => resolve(`chunk${i}`)).join() });
    // The ranks are -1 for the macro, 0 for struct, 2 for in, 3 for uniform and 7 for the
    // function, whose first word is no listed keyword.
    expect(orderOf(vert, texts)).toEqual([texts[3], texts[1], texts[4], texts[2], texts[0]]);
  });

  it("puts the vertex end last, after what the fragment stage asks of the vertex stage", () => {
    const chunks: ChunkTable = { carried: { main: "carried = 1.0;" } };
    const { vert } = build(chunks, {
      vert: () => "gl_Position = end;",
      // The third argument sends the chunk to the vertex stage, whose entry has already run by
      // then.
      frag: (resolve) => resolve("carried", undefined, ShaderStage.vert),
    });
    expect(vert.indexOf("carried = 1.0;")).toBeLessThan(vert.indexOf("gl_Position = end;"));
  });

  it("begins with the version for WebGL 2 only", () => {
    const chunks: ChunkTable = { derivatives: { extensions: "#extension GL_OES_standard_derivatives : enable" } };
    const frag = (resolve: (name: string) => string) => `// ${resolve("derivatives")}`;
    expect(build(chunks, { frag }).frag).toMatch(/^#version 300 es\n#extension/);
    expect(build(chunks, { frag }, { webGlVersion: 1 } as ShaderOptions).frag).toMatch(/^#extension/);
  });

  it("names a chunk that the table lacks", () => {
    // Every plain object inherits "constructor", so a lookup that isn't limited to own keys would
    // find a function here.
    expect(() => build({}, { frag: (resolve) => resolve("constructor", 2) })).toThrow(
      "Unknown reference: 'constructor'",
    );
  });
});
