/*
 * Runs single shader functions with known inputs and compares the numbers that come back. Most
 * rows go through one helper that wraps a call into a vec4, while the fresnel ramp gets its own
 * evaluation because it also depends on options. Where a test needs something the chunk tables
 * don't offer, it spreads a table and adds or replaces entries, leaving the original as it was.
 */
import { describe, expect, it } from "vitest";
import { fresnelChunks, fresnelFunction } from "./chunks/fresnel-chunks";
import { legacyLightingChunks } from "./chunks/legacy-lighting-chunks";
import { physicalLightingChunks } from "./chunks/physical-lighting-chunks";
import type { ShaderOptions } from "./shader-options";
import type { ChunkTable } from "./shader-source";
import { evaluateShader } from "./testing/evaluate-shader";

/** Each row: a function chunk, its arguments, how its result fills a vec4, and the numbers expected. */
function check(chunks: ChunkTable, rows: [name: string, args: string, wrap: string, expected: number[]][]): void {
  for (const [name, args, wrap, expected] of rows) {
    // `wrap` pads a result to four components: "vec4($, 0.0)" suits a vec3 and "vec4($)" repeats a
    // float. Only the first "$" is replaced.
    const result = evaluateShader(chunks, (resolve) => wrap.replace("$", `${resolve(name)}(${args})`));
    // Compares just the components listed, so a row for a float needs one number.
    expected.forEach((value, i) => expect(result[i], `${name}(${args})[${i}]`).toBeCloseTo(value, 4));
  }
}

describe("shader functions", () => {
  it("decode normals and colours", () => {
    // The third row takes the folded lower half: z = 1 - 0.75 - 0.5 = -0.25, the folded vector is
    // (-0.5, 0.25, -0.25), and dividing by its length 0.6124 gives the expected values. The colour
    // rows also hold alpha at 0.3 and turn a negative channel into 0.
    check(physicalLightingChunks, [
      ["octDecode", "vec2(0.0)", "vec4($, 0.0)", [0, 0, 1]],
      ["octDecode", "vec2(1.0, 1.0)", "vec4($, 0.0)", [0, 0, -1]],
      ["octDecode", "vec2(-0.75, 0.5)", "vec4($, 0.0)", [-0.8165, 0.4082, -0.4082]],
      ["sRGBToLinear", "vec4(0.04045, 0.5, 1.0, 0.3)", "$", [0.04045 / 12.92, 0.21404, 1, 0.3]],
      ["linearToGamma", "vec4(-1.0, 0.5, 1.0, 0.3), 2.2", "$", [0, 0.5 ** (1 / 2.2), 1, 0.3]],
    ]);
  });

  it("bring bright colours into range", () => {
    // The neutral curve subtracts an offset: 0.04 from 0.5, and 0.04 - 6.25 * 0.04² = 0.03 from
    // the dark value, which leaves 0.01.
    check(physicalLightingChunks, [
      ["ACESNarkowicz", "vec3(0.0, 0.5, 100.0)", "vec4($, 0.0)", [0, 0.61626, 1]],
      ["GranTurismoToneMap", "vec3(0.0, 0.4, 50.0)", "vec4($, 0.0)", [0, 0.4, 1]],
      ["PBRNeutralToneMapping", "vec3(0.5)", "vec4($, 0.0)", [0.46, 0.46, 0.46]],
      ["PBRNeutralToneMapping", "vec3(0.04)", "vec4($, 0.0)", [0.01, 0.01, 0.01]],
    ]);
  });

  it("light surfaces by physical rules", () => {
    // In the third row the cosine is 0.8, halfway between 0.6 and 1.0, hence 0.5. Equal limits and
    // zero cosines are included because they could otherwise divide by zero.
    check(physicalLightingChunks, [
      ["getSpotAttenuation", "vec3(0, 0, 1), vec3(0, 0, -1), 0.5, 1.0", "vec4($)", [1]],
      ["getSpotAttenuation", "vec3(0, 0, 1), vec3(0, 0, -1), 1.0, 1.0", "vec4($)", [0]],
      ["getSpotAttenuation", "vec3(0, 0.6, 0.8), vec3(0, 0, -1), 0.6, 1.0", "vec4($)", [0.5]],
      ["V_GGX", "0.0, 0.0, 0.0", "vec4($)", [0]],
      ["V_GGX", "1.0, 1.0, 0.3", "vec4($)", [0.25]],
      ["fresnelSchlick", "vec3(0.04), vec3(1.0), 0.0", "vec4($, 0.0)", [1, 1, 1]],
      ["fresnelSchlick", "vec3(0.04), vec3(1.0), 1.0", "vec4($, 0.0)", [0.04, 0.04, 0.04]],
    ]);
  });

  it("light legacy surfaces", () => {
    const level = (roughness: string) => `GGXRoughnessToBlinnExponent(${roughness}), 8.0`;
    // `check` resolves one function per row, so this wrapper names both functions in `requires`;
    // that also makes the conversion called inside the arguments available.
    const chunks: ChunkTable = {
      ...legacyLightingChunks,
      mipLevel: {
        requires: ["GGXRoughnessToBlinnExponent", "getSpecularMIPLevel"],
        declare: "float mipLevel(float exponent, float levels) { return getSpecularMIPLevel(exponent, levels); }",
      },
    };
    check(chunks, [
      ["mipLevel", level("0.0"), "vec4($)", [0]],
      ["mipLevel", level("1.0"), "vec4($)", [8 - 0.79248]],
      ["G_GGX_SmithCorrelated", "0.5, 0.0, 0.0", "vec4($)", [500000]],
      ["F_Schlick", "vec3(0.2), 0.0", "vec4($, 0.0)", [1, 1, 1]],
      ["inverseTransformDirection", "vec3(0, 2, 0), mat4(1.0)", "vec4($, 0.0)", [0, 1, 0]],
    ]);
  });

  it("follow a fresnel ramp", () => {
    const chunks: ChunkTable = {
      fresnel: fresnelFunction,
      ...fresnelChunks("alphaFresnel", "float"),
      // The ramp's uniforms as constants: from 2 at the edge, over a hard step, to 6 in the centre.
      alphaFresnelGradientValue: (_stage, i = 0) => ({ symbol: ["2.0", "4.0", "6.0"][i] }),
      // Two stops at 0.5 make the hard step: just below it the ramp nears 4, above it the value is
      // 6.
      alphaFresnelGradientPosition: (_stage, i = 0) => ({ symbol: ["0.0", "0.5", "0.5"][i] }),
      alphaFresnelGradientPower: { symbol: "1.0" },
      alphaFresnelCenter: { symbol: "10.0" },
      alphaFresnelEdge: { symbol: "20.0" },
      alphaFresnelBiasCenter: { symbol: "1.0" },
      alphaFresnelBiasEdge: { symbol: "0.0" },
      alphaFresnelPower: { symbol: "2.0" },
    };
    // Only the z of the second vector varies, so `facing` is the cosine between the two
    // directions. The stop count chooses between the ramp and the plain centre-to-edge blend.
    const at = (facing: number, stops: number, blendMode: string) =>
      evaluateShader(
        chunks,
        (resolve) => `vec4(${resolve("alphaFresnelValue")}(3.0, vec3(0.0, 0.0, 1.0), vec3(0.0, 0.0, ${facing})))`,
        { alphaFresnelGradientStopsLength: stops, alphaFresnelBlendMode: blendMode } as Partial<ShaderOptions>,
      )[0];
    // At 0.25 the ramp is halfway from 2 to 4, so 3 * 3 = 9. Facing -0.75 counts as 0.75 and gives
    // 3 + 6 = 9, and a single stop gives 3 + 2 = 5.
    expect(at(0.25, 3, "multiply")).toBeCloseTo(9);
    expect(at(-0.75, 3, "add")).toBeCloseTo(9);
    expect(at(0.9, 1, "add")).toBeCloseTo(5);
    // Without stops, 0.5 to the power 2 is 0.25, a quarter of the way from edge 20 to centre 10,
    // which is 17.5.
    expect(at(0.5, 0, "multiply")).toBeCloseTo(3 * 17.5);
    expect(at(0.5, 0, "add")).toBeCloseTo(20.5);
  });
});
